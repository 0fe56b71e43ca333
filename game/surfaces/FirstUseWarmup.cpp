#include "game/surfaces/FirstUseWarmup.h"

namespace Marrowvane {

void FirstUseWarmup::Run(Material*, Mesh*, std::string_view) {}
void FirstUseWarmup::WarmTier(Material*, Mesh*, std::string_view, bool) {}

} // namespace Marrowvane
