#include "game/boons/BoonTip.h"

namespace Marrowvane {

// Each window that can cover the field adds its question here.
bool BoonTip::IsCovered() { return false; }

} // namespace Marrowvane
