#include "surfaces/CrowdShade.h"

#include "bonus/CrepeDimension.h"
#include "cutlery/CutleryInstance.h"
#include "platform/GameSettings.h"

namespace Marrowvane {
namespace {

constexpr float Few = 60, Crowd = 180;  // pieces that hop at once

// Of "Dark fruit". On a ground that is as dark as the pieces they are hard to see, and flicker as bright spots.
constexpr float Darkest = 0.6f;

// A second. It comes softly, and outlasts the pauses of a hand that sweeps: the ground would breathe with it.
constexpr float Darker = 1.5f, Lighter = 0.04f, Alone = 0.5f;
constexpr float DarkerInside = 6;  // the crepe dimension has another ground anyway, and soon all hop on it

float Wanted() {
    if (!GameSettings::ReduceFlashing()) return 0;
    const auto hopping = std::ranges::count_if(CutleryInstance::Active, [](const CutleryInstance* piece) {
        return !piece->IsGrounded() || CrepeDimension::Active();
    });
    return Clamp01((float(hopping) - Few) / (Crowd - Few));
}

} // namespace

float CrowdShade::Step() {
    const float wanted = Wanted(), seconds = Time::Delta();
    if (wanted > crowd) return crowd = std::min(wanted, crowd + (CrepeDimension::Active() ? DarkerInside : Darker) * seconds);
    const bool crowded = GameSettings::ReduceFlashing() && float(CutleryInstance::Active.size()) > Few;
    return crowd = std::max(wanted, crowd - (crowded ? Lighter : Alone) * seconds);
}

float CrowdShade::Dark() const { return Darkest * crowd; }
Color CrowdShade::Light() const { return Lerp(Color::White(), Color{0.6f, 0.6f, 0.68f}, Dark()); }

} // namespace Marrowvane
