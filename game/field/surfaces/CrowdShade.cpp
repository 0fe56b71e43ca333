#include "surfaces/CrowdShade.h"

#include "cutlery/CutleryInstance.h"
#include "platform/GameSettings.h"

namespace Marrowvane {
namespace {

// Never darker than "Dark fruit": on a ground that is darker than the pieces, they would flicker as bright spots.
constexpr float Few = 60, Crowd = 180;       // pieces that hop at once
constexpr float Darker = 2, Lighter = 0.2f;  // a second: it comes softly, and goes so slowly that it never flashes itself

float Wanted() {
    if (!GameSettings::ReduceFlashing()) return 0;
    const auto hopping = std::ranges::count_if(CutleryInstance::Active, [](const CutleryInstance* piece) { return !piece->IsGrounded(); });
    return Clamp01((float(hopping) - Few) / (Crowd - Few));
}

} // namespace

float CrowdShade::Step() {
    const float wanted = Wanted(), seconds = Time::Delta();
    return shade = wanted > shade ? std::min(wanted, shade + Darker * seconds) : std::max(wanted, shade - Lighter * seconds);
}

Color CrowdShade::Light() const { return Lerp(Color::White(), Color{0.6f, 0.6f, 0.68f}, shade); }

} // namespace Marrowvane
