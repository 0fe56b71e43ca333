/*
 * Paints the signals over the bar's plate: a tooth at the threshold with its zone to the left,
 * above the strip, and a fuse below it. Show turns the state into a record of whole texels and
 * repaints only when the record differs from the last one drawn. ToothTexel and FuseTexel choose
 * their colours from that record alone.
 */
#include "hud/HpBarSignals.h"

#include "hud/HpBarFill.h"
#include "kit/UiMotion.h"

namespace Marrowvane {

namespace {

constexpr int StripWidth = HpBarFill::StripWidth, PlateWidth = HpBarFill::PlateWidth, PlateHeight = HpBarFill::PlateHeight;
constexpr double GrainPeriod = 1.6, GrainSpeed = 70;  // a light that runs through the armed zone, in texels a second
constexpr Color32 ToothArmed{255, 250, 242}, ToothCalm{240, 222, 204}, ZoneArmed{222, 210, 198}, ZoneCalm{109, 99, 97}, ZoneCalmBoss{122, 104, 94},
    GrainInk{255, 255, 255}, FuseHot{255, 222, 160}, FuseTip{255, 168, 110}, FuseBody{255, 154, 102};

} // namespace

void HpBarSignals::Build(Node* plate) {
    texture = Texture::Create(PlateWidth, PlateHeight);
    texture->name = "HpBarSignals";
    image = Node::CreateRect("Signals", plate)->Add<RawImage>();
    image->SetTexture(texture);
    image->takesPointers = false;
    image->GetNode().Stretch();
    image->SetEnabled(false);
}

void HpBarSignals::Show(const State& state, bool boss, double clock) {
    Drawn next;
    if (state.threshold > 0) {
        next.tooth = FloorToInt(double(state.threshold) * StripWidth + 0.5);
        next.armed = state.armed;
        // An armed zone looks the same for a boss, so the flag is dropped and can't cause a
        // repaint.
        next.boss = boss && !state.armed;
        const int head = FloorToInt(Repeat(clock, GrainPeriod) * GrainSpeed);
        // The head runs from 0 to 111, but counts only until its three texels have passed the
        // tooth: with the tooth at 51, up to 53.
        if (state.armed && !UiMotion::Off() && head < next.tooth + 3) next.grain = head;
    }
    // Rounded up, so that the least frenzy still lights a texel at each end; 0.5 gives 42.5, thus
    // 43 of 85.
    if (state.frenzy > 0) next.fuse = CeilToInt(double(std::min(state.frenzy, 1.f)) * StripWidth / 2);

    const bool shown = next.tooth >= 0 || next.fuse > 0;
    if (image->EnabledSelf() != shown) image->SetEnabled(shown);
    if (!shown || next == drawn) return;
    drawn = next;
    const std::span<Color32> pixels = texture->Pixels();
    // Rows count from the top here, and the 2 skips the plate's margin left of the strip.
    const auto texel = [&](int row, int column) -> Color32& { return pixels[std::size_t((PlateHeight - 1 - row) * PlateWidth + 2 + column)]; };
    for (int i = 0; i < StripWidth; ++i) {
        texel(0, i) = ToothTexel(drawn, 0, i);
        texel(1, i) = ToothTexel(drawn, 1, i);
        texel(13, i) = FuseTexel(drawn, i);
    }
    texture->Apply();
}

// Through the outline and the margin above the fill; left of it the margin shows the zone.
Color32 HpBarSignals::ToothTexel(const Drawn& d, int row, int column) {
    if (d.tooth < 0 || column > d.tooth) return {};
    if (column == d.tooth) return d.armed ? ToothArmed : ToothCalm;
    if (row == 0) return {};
    if (!d.armed) return d.boss ? ZoneCalmBoss : ZoneCalm;
    return d.grain >= 0 && column > d.grain - 3 && column <= d.grain ? GrainInk : ZoneArmed;
}

// It burns from the middle to both ends.
Color32 HpBarSignals::FuseTexel(const Drawn& d, int column) {
    // With a fuse of 43, columns 0 to 42 and 127 to 169 burn, hottest at 42 and 127.
    const int fromEnd = std::min(column, StripWidth - 1 - column);
    if (fromEnd >= d.fuse) return {};
    return fromEnd == d.fuse - 1 ? FuseHot : fromEnd == d.fuse - 2 ? FuseTip : FuseBody;
}

} // namespace Marrowvane
