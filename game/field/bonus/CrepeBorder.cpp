/*
 * Drives the crepe frame around the field from the times of the stay, and mirrors its state in
 * CrepeDimension's BorderShown and BorderAnim. Step is meant for each frame of the stay; whenever
 * the frame can't be shown it ends in Hide, so that BorderShown doesn't stay on.
 */
#include "bonus/CrepeBorder.h"

#include "engine/picture/Material.h"
#include "bonus/CrepeDimension.h"
#include "surfaces/SurfaceTier.h"

namespace Marrowvane {
namespace {

constexpr float LivelySeconds = 0.4f, GrowSeconds = 0.15f;

} // namespace

void CrepeBorder::Build(Node& parent, int order) {
    if (frame.Build(parent, "CrepeBorder", order)) return;
    Log::Error("CrepeDimension: Materials/CrepeBorder가 없고 Marrowvane/CrepeBorder 셰이더도 빌드에 없다 — 크레이프 차원 테두리가 안 그려진다.");
}

void CrepeBorder::Hide() {
    frame.Hide();
    CrepeDimension::BorderShown = false;
}

void CrepeBorder::Step(double enteredAt, double until, float seconds) {
    static const ShaderId Edges("_BorderRect"), Anim("_BorderAnim"), Cycles("_Cyc");
    if (!frame.Show(Edges)) return Hide();
    const double now = Time::Now(), whole = double(std::max(seconds, 0.01f));
    // The start is counted back from `until`, not taken from `enteredAt`. With 5 seconds until
    // 105, at 100.2 `since` is 0.2: liveliness is 2, then 1 from 100.4 on, and it sinks to 0 over
    // the last second.
    const auto since = float(now - (until - whole)), left = float(until - now);
    const float liveliness = since < LivelySeconds ? 2 : Clamp01(left);
    CrepeDimension::BorderShown = true;
    CrepeDimension::BorderAnim = {float(now - enteredAt), Clamp01(left / float(whole)), liveliness * std::min(SurfaceTier::EffectiveMotion(), 1.f),
                                  Clamp01(since / GrowSeconds)};
    frame.Look()->SetVector(Anim, CrepeDimension::BorderAnim);
    frame.Look()->SetFloat(Cycles, SurfaceTier::CurrentId() == SurfaceTierId::C ? 0 : 1);
    frame.Paint();
}

} // namespace Marrowvane
