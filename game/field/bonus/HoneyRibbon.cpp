/*
 * Turns the start and end of honey time into numbers for the border's material: how far the honey
 * has run in, how much is left and where the glint stands. Step runs in every frame and hides the
 * ribbon outside honey time and during its first 0.34 s.
 */
#include "bonus/HoneyRibbon.h"

#include "engine/picture/Material.h"
#include "bonus/CrepeDimension.h"
#include "surfaces/SurfaceTier.h"

namespace Marrowvane {
namespace {

constexpr int SortingOrder = -869;
constexpr double GlintEvery = 2.6, GlintSeconds = 1.2, FirstGlint = 0.8;

} // namespace

void HoneyRibbon::Build(Node& parent) {
    if (frame.Build(parent, "HoneyRibbon", SortingOrder)) return;
    Log::Error("HotTime: Materials/HoneyRibbon도 Marrowvane/HoneyRibbon 셰이더도 없다 — 허니타임 꿀 리본(남은 시간)이 안 그려진다.");
}

void HoneyRibbon::Step(bool active, double start, double until) {
    static const ShaderId Edges("_RibbonRect"), Anim("_RibbonAnim"), Crepe("_Crepe"), CrepeOn("_CrepeOn"), Motion("_Motion");
    const double now = Time::Now(), fillAt = start + double(Delay), full = fillAt + double(FillSeconds);
    if (!active || now < fillAt) return Hide();
    if (!frame.Show(Edges)) return;

    const double age = now - start, sweep = std::fmod(age, GlintEvery) / GlintSeconds;
    // The drain counts from when the ribbon is full, 0.62 s after the start, so filling and
    // draining don't overlap: of 10 s, half is left at 5.31 s.
    const float drain = now < full ? 1 : float(Clamp01((until - now) / std::max(until - full, 0.01)));
    const float fill = float(Clamp01((now - fillAt) / double(FillSeconds)));
    Material& look = *frame.Look();
    look.SetVector(Anim, {float(age), drain, fill, sweep < 1 && age > FirstGlint ? float(sweep) : -1});
    look.SetVector(Crepe, CrepeDimension::BorderAnim);
    look.SetFloat(CrepeOn, CrepeDimension::BorderShown ? 1 : 0);
    look.SetFloat(Motion, std::min(SurfaceTier::EffectiveMotion(), 1.f));
    frame.Paint();
}

} // namespace Marrowvane
