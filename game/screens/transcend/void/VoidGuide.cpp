/*
 * Darkens the screen but for a hole around one star, and points there with a panel of words and an
 * arrow. Open builds the nodes once, sets the words, starts the closing frame and has LayOut work
 * out the hole, the panel and the area for skipping. Tick animates from those rectangles, so after
 * a new LayOut the next Tick brings the moving parts along. Presses are left to the owner, who can
 * ask for Hole and Skip.
 */
#include "transcend/void/VoidGuide.h"

#include "engine/core/Ease.h"
#include "kit/UiMotion.h"
#include "text/Loc.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/VoidTexts.h"

namespace Marrowvane {

constexpr int Texel = VoidShapes::Texel;

void VoidGuide::Build(bool touch) {
    root = Node::CreateRect("StarGuide", parent);
    root->Stretch();
    veilTexels = VoidShapes::MakeVeil();
    for (auto& veil : veils) veil = VoidShapes::Picture(root, "Veil", veilTexels);
    pull.Make(root, "Pull", TT::Paper);
    ring.Make(root, "Ring", TT::Paper);
    frame.Make(root);
    shaft = VoidShapes::Fill(root, "Shaft", TT::Paper);
    for (auto& part : head) part = VoidShapes::Fill(root, "Head", TT::Paper);
    what = TranscendStage::MakeLabel(root, "What", TextRole::Body, TT::Paper, TextAnchor::UpperLeft);
    price = TranscendStage::MakeLabel(root, "Price", UiFonts::Fine(), TT::Mid, TextAnchor::UpperLeft);
    // Only touch has a chip behind the word. LayOut reaches for skipFill whenever its room is
    // touch, so that must agree with the first Open.
    if (touch) {
        skipFill = VoidShapes::Fill(root, "SkipFill", TT::Ink);
        skipRim.Make(root, "SkipEdge", TT::Mid);
    }
    skip = TranscendStage::MakeLabel(root, "Skip", UiFonts::Fine(), TT::Mid, TextAnchor::UpperRight);
}

void VoidGuide::Open(const Words& words, const TexelRect& star, int right, const VoidRoom& room) {
    if (!root) Build(room.touch);
    open = true;
    openedAt = Time::Real();
    what->SetText(words.what);
    price->SetText(words.price);
    skip->SetText(Loc::T("tut.skip"));
    Pull(UiMotion::Reduced() ? 1 : 3);
    LayOut(star, right, room);
    // Places the ring, the closing frame and the arrow before the root is shown, with a pointer
    // that lies off the screen.
    Tick({-1, -1});
    root->MoveToFront();
    VoidShapes::Show(*root, true);
}

void VoidGuide::Close() {
    open = false;
    if (root) VoidShapes::Show(*root, false);
}

void VoidGuide::LayOut(const TexelRect& star, int right, const VoidRoom& room) {
    constexpr int AroundStar = 3, PanelH = 30, Pad = 6;
    hole = star.Grown(AroundStar);
    const int middle = star.Middle().y, width = std::max(VoidShapes::WidthOf(*what), VoidShapes::WidthOf(*price)) + 2 * Pad;
    // Ends at `right` unless that would push it out on the left: with right = 200 a width of 90
    // begins at 110, but never nearer than 2 texels to the safe area's edge.
    panel = {std::max(right - width, room.safe.x + 2), middle - PanelH / 2, width, PanelH};
    const int skipW = VoidShapes::WidthOf(*skip);
    skipHit = room.touch ? TexelRect{panel.Right() - skipW - 12, middle + 19, skipW + 12, 36}
                         : TexelRect{panel.Right() - skipW - 2, middle + 23, skipW + 4, 10};

    // Above and below span the whole width, left and right are only as tall as the hole. So no two
    // overlap, which would darken the veil twice.
    const TexelRect parts[] = {{0, 0, room.width, hole.y}, {0, hole.Bottom(), room.width, room.height - hole.Bottom()},
                               {0, hole.y, hole.x, hole.height}, {hole.Right(), hole.y, room.width - hole.Right(), hole.height}};
    for (std::size_t i = 0; i < veils.size(); ++i) VoidShapes::PlaceVeil(*veils[i], parts[i], room.height);

    frame.Place(float(Texel * panel.x), float(Texel * panel.y), float(Texel * panel.width), float(Texel * panel.height));
    const auto at = [](Label& label, int x, int y) { label.GetNode().SetAnchoredPosition({float(Texel * x), -float(Texel * y)}); };
    at(*what, panel.x + Pad, panel.y + VoidTexts::NameRow());
    at(*price, panel.x + Pad, panel.y + VoidTexts::EffectRow());
    if (!room.touch) return at(*skip, skipHit.Right() - 2, skipHit.y);
    // The chip is drawn 24 tall in the middle of a press area of 36, leaving 6 above and below for
    // the finger.
    const TexelRect chip{skipHit.x, skipHit.y + 6, skipHit.width, 24};
    VoidShapes::PlaceTexels(skipFill->GetNode(), chip);
    skipRim.PlaceTexels(chip);
    at(*skip, skipHit.Right() - 6, skipHit.y + 13);
}

void VoidGuide::Pull(int times) {
    // With no pulls DrawPull returns false at once, and Tick shows the ring from the start.
    pulls = UiMotion::Off() ? 0 : times;
    pulledAt = Time::Real();
}

void VoidGuide::Tick(Vec2 pointer) {
    const bool pulling = DrawPull();
    pull.Show(pulling);
    ring.Show(!pulling);
    if (!pulling) {
        constexpr double Breath = 0.7;
        const bool out = !UiMotion::Reduced() && FloorToInt((Time::Real() - openedAt) / Breath) % 2 == 1;
        ring.PlaceTexels(hole.Grown(out));
    }
    DrawArrow();
    skip->SetColor(skipHit.Contains(pointer) ? TT::Paper : TT::Mid);
}

// A frame that closes in on the star.
bool VoidGuide::DrawPull() {
    constexpr double Shrink = 0.5, Gap = 0.15;
    // `since` is cut down to the present round of 0.65 s, and u is the part of its 0.5 s of
    // shrinking that has passed. At 0.9 s the second round is 0.25 s old and u is 0.5. In the
    // pause u passes 1, and the ring takes over until the next round.
    const double since = Time::Real() - pulledAt, u = (since - FloorToInt(since / (Shrink + Gap)) * (Shrink + Gap)) / Shrink;
    if (since < 0 || since >= pulls * (Shrink + Gap) || u >= 1) return false;
    // Starts 60 % of the hole's longer side away, within limits: a hole of 18 gives 11, raised to
    // 24. The square makes it slow down on arrival, with 6 of the 24 left at half time.
    const int reach = Clamp(RoundToInt(float(std::max(hole.width, hole.height)) * 0.6f), 24, 100);
    pull.PlaceTexels(hole.Grown(RoundToInt((1 - u) * (1 - u) * reach)), 2);
    return true;
}

void VoidGuide::DrawArrow() {
    constexpr double Bob = 0.6;
    const int bob = !UiMotion::Reduced() && FloorToInt((Time::Real() - openedAt) / Bob) % 2 == 1;
    const int middle = hole.Middle().y, tip = hole.x + bob - 3;
    // The shaft stops where the head begins, whose three columns, 1, 3 and 5 tall, fill tip back
    // to tip − 2. If the panel comes too close, the shaft's width is held at 0.
    VoidShapes::PlaceTexels(shaft->GetNode(), {panel.Right(), middle, std::max(0, tip - 2 - panel.Right()), 1});
    for (int i = 0; i < int(head.size()); ++i) VoidShapes::PlaceTexels(head[std::size_t(i)]->GetNode(), {tip - i, middle - i, 1, 2 * i + 1});
}

} // namespace Marrowvane
