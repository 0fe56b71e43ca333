/*
 * Builds the layout nodes, arrow buttons and scrolling lists of the windows, and keeps their texts
 * and positions tidy. Most helpers create a child under the given parent and return its component,
 * which the caller may adjust further. Sizes go through a node's LayoutElement, which Hold and
 * Prefer share, so a later call changes what an earlier one set. Nothing is kept between calls.
 */
#include "settings/WindowParts.h"

#include "engine/core/Text.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "text/Loc.h"
#include "text/NumberFormat.h"

namespace Marrowvane {

LinearLayout* WindowParts::Row(Node* parent, std::string name, float spacing) {
    auto* row = Node::CreateRect(std::move(name), parent)->Add<LinearLayout>();
    row->direction = LinearLayout::Direction::Row;
    row->spacing = spacing;
    return row;
}

LinearLayout* WindowParts::Column(Node* parent, std::string name, float spacing) {
    auto* column = Node::CreateRect(std::move(name), parent)->Add<LinearLayout>();
    column->spacing = spacing;
    column->expandWidth = true;
    return column;
}

void WindowParts::Spacer(Node* row) { Node::CreateRect("Spacer", row)->Add<LayoutElement>()->flexibleWidth = 1; }

// Minimum and preferred size are equal and the flexible share is 0, so the layout has no room to
// shrink or stretch that side. A side given as 0 isn't reset: what an earlier call held stays
// held.
LayoutElement* WindowParts::Hold(Node& node, float width, float height) {
    auto* element = node.GetOrAdd<LayoutElement>();
    if (width > 0) {
        element->minWidth = element->preferredWidth = width;
        element->flexibleWidth = 0;
    }
    if (height > 0) {
        element->minHeight = element->preferredHeight = height;
        element->flexibleHeight = 0;
    }
    element->Changed();
    return element;
}

void WindowParts::Prefer(Node& node, float height) {
    auto* element = node.GetOrAdd<LayoutElement>();
    element->preferredHeight = height;
    element->Changed();
}

// Tries the steps in the order given, each on all lines, and stops at the first where every line
// fits. With a width of 100, lines of 120 and 80 at the first step and 95 and 64 at the second
// both stay at the second. Without lines the first step counts as fitting; without steps each line
// goes straight to FitLine.
void WindowParts::FitTogether(std::span<Label* const> lines, float width, std::initializer_list<TextRole> steps) {
    for (const TextRole role : steps) {
        for (Label* line : lines) {
            UiFonts::Apply(line, role)->SetWrap(false);
            // Only a line that already has a LayoutElement gets the new height; one without it
            // isn't given one here.
            if (line->GetNode().Get<LayoutElement>()) Prefer(line->GetNode(), UiFonts::LineHeight(role));
        }
        if (std::ranges::all_of(lines, [&](Label* line) { return line->PreferredWidth() <= width; })) return;
    }
    for (Label* line : lines) UiKit::FitLine(line, width, {});
}

Button* WindowParts::ArrowButton(Node* parent, const char* name, bool left, Vec2 size) {
    Button* button = UiKit::MakeButton(parent, name, {}, UiKit::ButtonKind::Neutral);
    Node& node = button->GetNode();
    node.InChildren<Label>(true)->SetEnabled(false);
    Hold(node, size.x, size.y);
    Image* arrow = UiKit::MakeImage(&node, "Arrow", PixelSprites::ArrowRight(), UiKit::LabelOnSkin);
    arrow->GetNode().SetSizeDelta(PixelSprites::ArrowRight()->PixelRect().Size() * UiMotion::Texel);
    // One picture serves both directions: the left arrow is the right one mirrored.
    if (left) arrow->GetNode().SetLocalScale({-1, 1});
    PressFeel::Attach(&node);  // the arrow too
    return button;
}

static ScrollBar* MakeBar(Node* view) {
    constexpr float width = 9;
    Image* ground = UiKit::MakeImage(view, "ScrollBar", PixelSprites::Solid(), {0.1f, 0.08f, 0.08f});
    ground->takesPointers = true;
    Node& node = ground->GetNode();
    node.SetAnchors({1, 0}, {1, 1});
    // The pivot lies on the right edge as the anchors do, so the bar's 9 units reach inward and
    // stay within the view's clip.
    node.SetPivot({1, 0.5f});
    node.SetSizeDelta({width, 0});
    Node* area = Node::CreateRect("Sliding Area", &node);
    area->Stretch();
    Image* handle = UiKit::MakeImage(area, "Handle", PixelSprites::Solid(), {0.96f, 0.93f, 0.86f});
    handle->takesPointers = true;
    handle->GetNode().Stretch();
    auto* bar = node.Add<ScrollBar>();
    bar->handle = &handle->GetNode();
    return bar;
}

ClickFirstScrollRect* WindowParts::Scroll(Node* view, Node* content, bool withBar) {
    view->Add<RectClip>();
    view->Add<Image>()->SetColor({1, 1, 1, 0});  // can be grabbed between its rows
    auto* scroll = view->Add<ClickFirstScrollRect>();
    scroll->viewport = view;
    scroll->content = content;
    scroll->EnableTouchInertia();
    if (withBar) scroll->bar = MakeBar(view);
    return scroll;
}

void WindowParts::RestOnTexels(ScrollView* scroll) {
    if (!scroll || !scroll->ActiveAndEnabled() || !scroll->content) return;
    // The cast is unchecked, so the list must be one that Scroll made, or another
    // ClickFirstScrollRect. While it still flows it is left alone, as snapping would work against
    // the movement.
    if (static_cast<ClickFirstScrollRect*>(scroll)->Flowing()) return;
    const Vec2 at = scroll->content->AnchoredPosition();
    const float rest = UiMotion::Snap(at.y);
    if (!Approximately(at.y, rest)) scroll->content->SetAnchoredPosition({at.x, rest});
}

std::string WindowParts::Term(std::string_view key) { return Text::Capitalized(Loc::T(key)); }

std::string WindowParts::Percent(double share) { return NumberFormat::Percent(RoundToInt(share * 100)); }

} // namespace Marrowvane
