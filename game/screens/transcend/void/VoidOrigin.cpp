#include "transcend/void/VoidOrigin.h"

#include "engine/core/Ease.h"
#include "text/Loc.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/VoidShapes.h"

namespace Marrowvane {

VoidOrigin::VoidOrigin(Node* parent, const VoidState& state, const VoidMap& map)
    : s(state), map(map), text(TranscendStage::MakeLabel(parent, "PillLabel", TextRole::Body, TT::Paper, TextAnchor::UpperCenter)) {}

// How far it has opened into a pill.
float VoidOrigin::Open() const {
    constexpr double Seconds = 0.3;
    if (!s.pillOpenAt) return 0;
    const float open = Ease::OutCubic(Time::Share(s.now, *s.pillOpenAt, Seconds));
    return s.pillShut > 0 ? std::min(open, 1 - Ease::InCubic(Clamp01(s.pillShut))) : open;
}

VoidOrigin::Pill VoidOrigin::At(float open) const {
    const auto up = [](float v) { return FloorToInt(v + 0.5f); };
    const float swell = Ease::Seg(open, 0, 0.35f), stretch = Ease::Seg(open, 0.35f, 1);
    return {up(6 + 2 * swell), up(Ease::OutCubic(stretch) * float(TextHalf())), up((1 - swell) * 3)};
}

// After the first transcend, once something was bought: there is a table to go back to.
bool VoidOrigin::Calls() const {
    if (TranscendSystem::Count() != 1 || TranscendSystem::State.owned.empty()) return false;
    int levels = 0;
    for (const IdLevelEntry& item : TranscendSystem::State.shop) levels += item.level;
    return levels > 1;
}

void VoidOrigin::Draw(TexelBuffer& to) const {
    const float k = Open();
    const int x = map.TX + Sway(), y = VoidMap::OriginRow;
    const bool calls = Calls();
    if (k <= 0) {
        to.RegMark(x, y, 6, s.outHolding || calls ? TT::Paper : TT::Mid);
        to.Dot({x, y}, TT::Paper);
        if (calls && !s.outHolding) to.Ring(x, y, 12, TT::Paper);
        return;
    }
    const Pill pill = At(k);
    const int r = pill.radius, half = pill.half, end = half + r;
    const Color32 tone = k > 0.2f ? TT::Paper : TT::Mid;
    const int filled = x - end + FloorToInt(float(2 * end) * Clamp01(s.pillFill) + 0.5f);
    for (int row = 1 - r; row < r; ++row) {
        const int reach = half + FloorToInt(std::sqrt(float((r + row) * (r - row))) + 0.5f) - 1;
        for (int px = x - reach; px <= x + reach; ++px) to.Plot(px, y + row, px < filled ? TT::Deep : TT::Ink);
    }
    to.HalfRing(x - half, y, r, tone, -1);
    to.HalfRing(x + half, y, r, tone, 1);
    for (int edge : {y - r, y + r}) to.Rect(x - half, edge, 2 * half + 1, 1, tone);
    for (int arm : {x - end - pill.arm, x + end + 1}) to.Rect(arm, y, pill.arm, 1, tone);
    to.Rect(x, y + r + 1, 1, pill.arm, tone);
    if (k < 0.5f && half == 0) to.Dot({x, y}, TT::Paper);
}

bool VoidOrigin::Contains(Vec2 world) const {
    const Vec2 off{std::abs(world.x - float(map.TX)), std::abs(world.y - float(VoidMap::OriginRow))};
    const float k = Open();
    if (k <= 0) return off.x + off.y < 14;
    const Pill pill = At(k);
    return off.y <= float(pill.radius) && off.x <= float(pill.half + pill.radius);
}

TexelRect VoidOrigin::Pic() const {
    constexpr int Mark = 9;
    const float open = Open();
    const Pill pill = open > 0 ? At(open) : Pill{Mark, 0, 0};
    return {map.TX - pill.half - pill.radius, VoidMap::OriginRow - pill.radius, 2 * (pill.half + pill.radius) + 1, 2 * pill.radius + 1};
}

// --- The word ---

int VoidOrigin::TextHalf() const {
    const int width = CeilToInt(text->PreferredWidth() / float(VoidShapes::Texel * textScale));
    return std::max(0, (width + 1) / 2 - 2);
}

void VoidOrigin::UpdateText() {
    text->SetText(Loc::T(s.peek ? "void.peek.back" : "void.origin.hold"));
    if (std::exchange(textScale, map.TextScale()) != map.TextScale()) UiFonts::Apply(text, TextRole::Body, textScale);
    const float alpha = TranscendStage::InThirds(Ease::Seg(Open(), 0.7f, 1));
    const Vec2 at = map.WorldToScreen(Vec2{float(map.TX + Sway()), float(VoidShapes::TopFor(TextRole::Body, VoidMap::OriginRow + 5))});
    const bool on = alpha > 0 && TextFits(at);
    VoidShapes::Show(text->GetNode(), on);
    if (!on) return;
    text->SetColor(Color(TT::Paper).WithAlpha(TranscendStage::OverInk(alpha)));
    text->GetNode().SetAnchoredPosition(VoidShapes::OnCanvas(at));
}

bool VoidOrigin::TextFits(Vec2 at) const {
    constexpr float Height = 12, Free = 8;
    if (!map.touch) return at.y > -Height && at.y < float(map.H) + Height;
    const TexelRect view = map.layout.View(), drawer = map.layout.DrawerRect(int(TranscendBoard::Doors.size()));
    return at.y >= float(view.y + 2) && at.y + Height * float(map.layout.zoom) <= float(view.Bottom())
        && (!map.layout.drawer || at.y >= float(drawer.Bottom()) + Free);
}

} // namespace Marrowvane
