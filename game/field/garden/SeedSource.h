#pragma once

namespace Marrowvane {

// Where a seed of the garden came from. Saves know these numbers.
enum class SeedSource { Kill, BossKill, Landing, Minion, Natural };

} // namespace Marrowvane
