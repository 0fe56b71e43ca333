/*
 * Show starts a clock, and Tick uses it to lift the sign out of the pile; once it is up, Tick
 * measures how long a ready hamster stays there and draws that in the gauge. Reached turns the
 * measured time into the answer whether the credits may end. Without a picture of the sign nothing
 * rises.
 */
#include "story/ending/CreditsSign.h"

#include "kit/PixelSprites.h"
#include "story/ending/CreditsHamster.h"
#include "story/ending/CreditsStage.h"

namespace Marrowvane {
namespace {

constexpr float FromEdge = 34, Buried = 12, RiseSeconds = 0.6f, Reach = 9;
constexpr Vec2 Gauge{20, 4};
constexpr Color32 GaugeWood{58, 36, 24}, GaugeLight{244, 234, 210};

} // namespace

void CreditsSign::Build(CreditsStage& onStage, Node* layer) {
    stage = &onStage;
    sign = stage->Add(layer, "Sign", stage->art.sign, {0, 0});
    if (sign) size = stage->art.sign->Size();
    x = float(stage->width) - FromEdge;
}

void CreditsSign::BuildGauge(Node* layer) {
    gauge = stage->Add(layer, "Sign Gauge", PixelSprites::Solid(), Gauge, {0, 0});
    gauge->SetColor(GaugeWood);
    gaugeFill = stage->Add(&gauge->GetNode(), "Fill", PixelSprites::Solid(), {0, Gauge.y - 2}, {0, 0});
    gaugeFill->SetColor(GaugeLight);
    gaugeFill->GetNode().SetActive(true);
    stage->Place(gaugeFill->GetNode(), {1, 1});
}

void CreditsSign::Show() {
    // Tests whether the clock exists, not its value, so a second call does not restart the rise.
    if (!sign || since) return;
    since = 0;
    sign->GetNode().SetActive(true);
    stage->art.Play(EndingCreditsArt::Sound::SignRises, 0.45f);
}

void CreditsSign::Tick(float dt, const CreditsHamster& hamster) {
    if (!sign || !since) return;
    *since += dt;
    // Squared below, this makes the rise slow down: after half the time only a quarter of the way
    // is left.
    const float below = 1 - Clamp01(*since / RiseSeconds);
    const float bottom = float(CreditsStage::Px(CreditsStage::Ground(x) - Buried - below * below * (size.y + 4)));
    stage->Place(sign->GetNode(), {x - std::floor(size.x / 2), bottom});
    if (below > 0) return;

    const bool there = hamster.Now() == CreditsHamster::State::Ready && hamster.X() >= x - Reach;  // or past it, where its arrow points
    // Drains twice as fast as it fills: one second there fills 9 of the gauge's 18 pixels, and
    // half a second away empties them.
    dwell = there ? std::min(DwellSeconds, dwell + dt) : std::max(0.f, dwell - 2 * dt);
    gauge->GetNode().SetActive(dwell > 0);
    stage->Place(gauge->GetNode(), {x - Gauge.x / 2, bottom + size.y + 3});
    gaugeFill->GetNode().SetSizeDelta(Vec2{Round(dwell / DwellSeconds * (Gauge.x - 2)), Gauge.y - 2} * stage->unit);
}

bool CreditsSign::Reached(const CreditsHamster& hamster) const {
    return !sign || hamster.Now() == CreditsHamster::State::Hidden || dwell >= DwellSeconds;
}

} // namespace Marrowvane
