/*
 * Lays down a magnet for 6 s and bends hops towards it. TryPlace sets its place, Step redraws it
 * until its life is over, and Redirect, which is static, is asked for each hop's new target and
 * works from the placed instance. The pull stops before the picture has quite gone.
 */
#include "toys/VoidMagnet.h"

#include "engine/core/Ease.h"
#include "persistence/PlayLog.h"
#include "progression/VoidPerks.h"
#include "run/PlayfieldBounds.h"
#include "toys/VoidToys.h"

namespace Marrowvane {
namespace {

using Rules = ToyRules::Magnet;
constexpr float SwellSeconds = 0.12f;
constexpr int Width = 112, Height = 80, Order = -860;
constexpr VoidToys::Margins FieldMargins{0.2f, 0.1f, 0.1f};

} // namespace

VoidMagnet::VoidMagnet() : VoidToy(VoidPerks::MagnetOwned, Rules::Charging) {}

void VoidMagnet::Build() {
    view.Build(GetNode(), "VoidMagnet", Width, Height, Order);
    placeCue = AudioPool::Sfx("toy_magnet");
    endCue = AudioPool::Sfx("toy_magnet_end");
}

bool VoidMagnet::TryPlace(Vec2 target) {
    if (!Begin()) return false;
    at = VoidToys::IntoField(target, FieldMargins);
    Draw();
    PlayLog::Count(PlayLog::Feature::MagnetPlaced);
    Say(placeCue, AudioPool::Channel::UI, {.volume = 0.7f, .force = true});
    return true;
}

// Leaves target untouched when it returns false. The pull lasts 5.6 s, until the magnet is half
// faded.
bool VoidMagnet::Redirect(Vec2 from, Vec2& target) {
    const VoidMagnet* magnet = Instance;
    if (!magnet || !magnet->Acting() || magnet->Age() >= Rules::PullSeconds) return false;
    if (Distance(magnet->at, from) >= PlayfieldBounds::PlayfieldRect.width * Rules::Reach) return false;
    // A random point of the pile, not the magnet itself, so that pieces don't all land on one
    // spot.
    target = magnet->at + VoidToys::OnGround(Random::InUnitDisc() * Rules::PileRadius);
    return true;
}

void VoidMagnet::Step() {
    if (!Acting()) return;
    if (Age() < Rules::LifeSeconds) return Draw();
    ClearNow();
    Say(endCue, AudioPool::Channel::UI, {.volume = 0.4f});
}

// A dark diamond, on which rings close in.
void VoidMagnet::Draw() {
    constexpr float Wide = 1.4f;
    const float age = Age(), faded = Ease::Seg(age, Rules::LifeSeconds - Rules::FadeSeconds, Rules::LifeSeconds);
    // Swells once when placed: from 5 texels to 7 after 0.06 s and back to 5 after 0.12 s.
    const int half = 5 + (age < SwellSeconds ? RoundToInt(double(2 * std::sin(age * Pi / SwellSeconds))) : 0);
    view.Clear();
    for (int y = -half - 1; y <= half + 1; ++y)
        for (int x = -2 * half; x <= 2 * half; ++x) {
            const float out = float(std::abs(y)) + float(std::abs(x)) / Wide;
            // Dividing x by 1.4 makes the diamond wider than high. It dissolves texel by texel, as
            // faded climbs past each one's threshold.
            if (out <= float(half + 1) && TT::BayAt(x, y) >= faded) view.Put(x, y, out <= float(half) ? TT::Ink : TT::Paper);
        }
    for (const float offset : {0.f, 0.5f}) {
        // Two rings, half a cycle apart, each shrink from 42 to 8 in about 1.1 s and darken on the
        // way, so one is well under way when the other starts again.
        const float closed = Repeat(0.9f * age + offset, 1), radius = 34 * (1 - closed) + 8;
        view.Ring({1.4f * radius, 0.7f * radius}, TT::Ink, (1 - faded) * (0.4f * closed + 0.45f), 1);
    }
    view.Show(at);
}

} // namespace Marrowvane
