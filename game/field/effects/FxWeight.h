#pragma once

namespace Marrowvane {

// How much a shake or a flash matters. Small and big ones tire when they come too often, essential ones never.
enum class FxWeight { Small, Big, Essential };

} // namespace Marrowvane
