/*
 * Covers the lower edge of a list with a sill and an arrow while something is hidden below, and
 * glides on at a click. The list calls Tell each frame with its own reference, which Tell fills
 * when a sill is first needed; Place then shows, hides and moves it. CutALine picks a height at
 * which a line is visibly cut, a sign that more follows.
 */
#include "kit/ListEnd.h"

#include "engine/canvas/Layout.h"
#include "kit/ClickFirstScrollRect.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"

namespace Marrowvane {
namespace {

constexpr float LeastHeight = 18, MostHeight = 54;
constexpr float LeastShown = 21, LeastHidden = 9;  // of the line that is cut
constexpr Color Ground{0.1f, 0.08f, 0.08f}, ArrowInk{0.96f, 0.93f, 0.86f};

// Whether one of the lines is cut at this way from the contents' upper edge.
bool CutsALine(const Node& lines, float top, float unit, float at) {
    for (const Node* line : lines.Children()) {
        if (!line->ActiveSelf()) continue;
        if (line->Get<LinearLayout>()) {
            if (CutsALine(*line, top, unit, at)) return true;
            continue;
        }
        // Measured in the contents' own units. A line that starts at 100 and is 60 high counts as
        // cut from 121 to 151; nearer to its edges the cut would be hard to see.
        const float from = (top - line->WorldRect().Top()) / unit;
        if (at >= from + LeastShown && at <= from + line->Size().y - LeastHidden) return true;
    }
    return false;
}

} // namespace

void ListEnd::Tell(ClickFirstScrollRect& list, Ref<ListEnd>& sill) {
    if (!list.content || !list.vertical) return;
    const float range = list.Range();
    // A list with a bar gets no sill; its bar is shown only while there is something to scroll.
    if (list.bar) {
        if (Node& bar = list.bar->GetNode(); bar.ActiveSelf() != (range > 0)) bar.SetActive(range > 0);
        return;
    }
    float hidden = range - list.Scrolled();
    if (hidden < UiMotion::Texel) hidden = 0;  // a list that rests on whole texels goes no farther
    if (!sill && hidden > 0) sill = Make(list);
    if (sill) sill->Place(hidden);
}

ListEnd* ListEnd::Make(ClickFirstScrollRect& list) {
    Image* ground = UiKit::MakeImage(list.View(), "ListEnd", PixelSprites::Solid(), Ground);
    ground->takesPointers = true;
    Node& node = ground->GetNode();
    node.Add<LayoutElement>()->ignore = true;
    node.SetAnchors({0, 0}, {1, 0});
    node.SetPivot({0.5f, 1});
    Image* arrow = UiKit::MakeImage(&node, "Arrow", PixelSprites::ArrowDown(), ArrowInk);
    UiKit::Hang(arrow->GetNode(), {0.5f, 1}, {0, -UiMotion::Texel}, PixelSprites::ArrowDown()->PixelRect().Size() * UiMotion::Texel);
    auto* end = node.Add<ListEnd>();
    end->owner = &list;
    return end;
}

// Near the end of the list it leaves together with the last line.
void ListEnd::Place(float hidden) {
    Node& node = GetNode();
    if (node.ActiveSelf() != (hidden > 0)) node.SetActive(hidden > 0);
    if (hidden <= 0) return;
    CutALine();
    // The pivot is the sill's upper edge, so this is how much of it stands above the view's lower
    // edge. With a height of 30 and about 6 hidden, only those 6 show.
    const float seen = std::min(height, UiMotion::SnapUp(hidden));
    if (node.AnchoredPosition().y != seen) node.SetAnchoredPosition({0, seen});
    if (node.SizeDelta().y != height) node.SetSizeDelta({0, height});
}

// The list that stands at its top.
void ListEnd::CutALine() {
    const Node& contents = *owner->content;
    // The cut is searched again only when the height of the view or of the contents changes, not
    // at each scroll.
    const Vec2 now{owner->View()->Size().y, contents.Size().y};
    if (now == cutFor) return;
    cutFor = now;
    const float top = contents.WorldRect().Top(), unit = contents.WorldScale().y;
    for (height = LeastHeight; height <= MostHeight; height += UiMotion::Texel)
        if (CutsALine(contents, top, unit, now.x - height)) return;
    height = LeastHeight;
}

void ListEnd::PointerClick(PointerEvent&) {
    constexpr float Page = 0.7f;
    // Less than a whole view, so that some lines stay in sight; GlideTo keeps the place within the
    // range.
    if (owner) owner->GlideTo(owner->Scrolled() + Page * owner->View()->Size().y);
}

} // namespace Marrowvane
