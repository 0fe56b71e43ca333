/*
 * Builds the parts that tool pages are made of: boxes, labels, buttons, sliders, pictures and
 * scroll views. Box lies under buttons, sliders and picture frames, and it places itself through
 * Place, so they share one way of measuring. Callers get the component back and set the rest on
 * it.
 */
#include "devtools/ToolParts.h"

#include "engine/canvas/Canvas.h"
#include "kit/UiKit.h"

namespace Marrowvane {

// Rectangles are measured from the parent's upper left corner with y going down, so y changes its
// sign: a place at 10, 20 hangs at 10, −20.
Node* ToolParts::Place(Node* node, Rect place) {
    UiKit::Hang(*node, {0, 1}, {place.x, -place.y}, place.Size());
    return node;
}

Node* ToolParts::Box(Node* parent, std::string name, Rect place, Color color) {
    Image* box = UiKit::MakeImage(parent, std::move(name), nullptr, color);
    box->takesPointers = true;
    return Place(&box->GetNode(), place);
}

Label* ToolParts::Text(Node* parent, Rect place, std::string_view text, TextRole role) {
    Label* label = UiKit::MakeText(parent, text, role, TextAnchor::UpperLeft, Ink);
    label->SetWrap(true);
    label->SetCut(true);
    Place(&label->GetNode(), place);
    return label;
}

Button* ToolParts::MakeButton(Image* plate, std::function<void()> action) {
    plate->takesPointers = true;
    auto* button = plate->GetNode().Add<Button>();
    button->target = plate;
    button->tinted = true;
    button->OnClick.Add(button, std::move(action));
    return button;
}

void ToolParts::Pressed::Mark(bool chosen) const {
    plate->SetColor(chosen ? Selected : Control);
    title->SetColor(chosen ? Accent : Color::White());
}

ToolParts::Pressed ToolParts::Press(Node* parent, Rect place, std::string_view title, std::function<void()> action, TextRole role) {
    Node* node = Box(parent, "Button", place, Control);
    auto* plate = node->Get<Image>();
    Button* button = MakeButton(plate, std::move(action));
    // The empty place is just a start: the stretch below ties the title to the plate, less Inset
    // on each side.
    Label* label = Text(node, {}, title, role);
    label->SetAnchor(TextAnchor::MiddleCenter);
    label->GetNode().Stretch(Inset, Inset, Inset, Inset);
    return {button, plate, label};
}

Slider* ToolParts::Slide(Node* parent, Vec2 corner, float width, Vec2 range, std::function<void(float)> changed) {
    constexpr float Height = 42, Margin = 14, HandleWidth = 24;
    Node* node = Box(parent, "Slider", {corner.x, corner.y, width, Height}, Control);
    Node* track = Node::CreateRect("Track", node);
    // The margins leave a track 14 high, 42 less twice 14, and the taller handle stands out above
    // and below it.
    track->Stretch(Margin, Margin, Margin, Margin);
    auto* slider = node->Add<Slider>();
    Image* fill = UiKit::MakeImage(track, "Fill", nullptr, Accent);
    fill->GetNode().Stretch();
    slider->fill = &fill->GetNode();
    Image* handle = UiKit::MakeImage(track, "Handle", nullptr, {1, 0.9f, 0.6f});
    handle->GetNode().SetAnchors({0, 0.5f}, {0, 0.5f});
    handle->GetNode().SetSizeDelta({HandleWidth, Height - Inset});
    slider->handle = &handle->GetNode();
    slider->minimum = range.x;
    slider->maximum = range.y;
    slider->SetValue(range.y, false);
    // Added after the start value is set, so changed doesn't hear of that one.
    slider->OnChanged.Add(slider, std::move(changed));
    return slider;
}

RawImage* ToolParts::Show(Node* node, Texture* texture) {
    auto* picture = node->Add<RawImage>();
    picture->SetTexture(texture);
    picture->takesPointers = false;
    return picture;
}

RawImage* ToolParts::Picture(Node* parent, Rect place) {
    constexpr float Frame = 3;
    Node* frame = Box(parent, "Frame", place, {0.52f, 0.55f, 0.51f});
    frame->Get<Image>()->takesPointers = false;
    Node* node = Node::CreateRect("Picture", frame);
    node->Stretch(Frame, Frame, Frame, Frame);
    return Show(node, nullptr);
}

ScrollView* ToolParts::Scroll(Node* view, float wheelStep) {
    view->Add<RectClip>();
    Node* content = Node::CreateRect("Content", view);
    // Anchored along the top edge with its pivot there, the content is as wide as the view and
    // grows downwards. Its height begins at 0, so whoever fills it has to set one.
    content->SetAnchors({0, 1}, {1, 1});
    content->SetPivot({0.5f, 1});
    content->SetSizeDelta({});
    auto* scroll = view->Add<ScrollView>();
    scroll->content = content;
    scroll->wheelStep = wheelStep;
    return scroll;
}

} // namespace Marrowvane
