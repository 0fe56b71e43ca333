/*
 * Builds a switch out of a plate, a framed box with a check and a label, and paints it from the
 * getter it was given. No value is stored here: a click hands the opposite to the setter, and the
 * picture then follows whatever the getter says. Frames, hovering and clicks all lead to Paint,
 * which does work only when its two state bits have changed.
 */
#include "kit/AutoSwitch.h"

#include "engine/canvas/Pointer.h"
#include "kit/PixelSprites.h"
#include "kit/Reading.h"
#include "kit/RunningBorder.h"
#include "kit/UiKit.h"
#include "kit/UiSfx.h"

namespace Marrowvane {

namespace {
constexpr Color PlateInk{0.1f, 0.12f, 0.14f, 0.92f}, PlateHover{0.17f, 0.2f, 0.23f, 0.95f}, Paper{0.95f, 0.95f, 0.92f}, Mid{0.52f, 0.55f, 0.57f},
    Deep{0.3f, 0.33f, 0.35f};
}

AutoSwitch* AutoSwitch::Create(Node* parent, std::string name, std::string_view text, TextRole role, Vec2 size, std::function<bool()> get,
                               std::function<void(bool)> set) {
    Image* plate = UiKit::MakeImage(parent, std::move(name), PixelSprites::Plate(), PlateInk);
    plate->SetType(Image::Type::Sliced);
    plate->takesPointers = true;
    Node* node = &plate->GetNode();
    node->SetSizeDelta(size);
    auto* result = node->Add<AutoSwitch>();
    result->get = std::move(get);
    result->set = std::move(set);
    result->plate = plate;

    // Sizes are counted in steps of 3 units. A height of 60 gives 20 steps, so box 7 and inset 4:
    // the box is 21 high and 27 wide, 12 from the edge.
    int box = RoundToInt(size.y / 3 * 0.36f), inset = RoundToInt(size.y / 3 * 0.22f);
    if (box < 6) box = 5;
    if (inset < 4) inset = 3;
    const float right = 3 * float(inset), boxWidth = 3 * float(box) + 6;
    const auto place = [](Image* image, Vec2 anchor, Vec2 size, Vec2 position) {
        Node& at = image->GetNode();
        UiKit::Hang(at, anchor, position, size);
        return image;
    };
    Image* outer = place(UiKit::MakeImage(node, "Box", PixelSprites::Solid(), Deep), {1, 0.5f}, {boxWidth, 3 * float(box)}, {-right, 1.5f});
    Image* inner = UiKit::MakeImage(&outer->GetNode(), "Inner", PixelSprites::Solid(), PlateInk);
    inner->GetNode().Stretch(3, 3, 3, 3);
    // With box 7 the margin is 3, which centres the 21 by 15 check in 27 by 21; with box 5 it is 0
    // and the check fills the box.
    const float margin = std::floor(float(box - 5) / 2) * 3;
    result->mark = place(UiKit::MakeImage(&outer->GetNode(), "Check", PixelSprites::Check(), PlateInk), {0, 0}, {21, 15}, {margin, margin});
    result->boxOuter = outer;
    result->boxInner = inner;

    result->label = UiKit::MakeText(node, text, role, TextAnchor::MiddleLeft, Mid);
    result->label->GetNode().name = "Label";
    result->label->GetNode().Stretch(right, 3, right + boxWidth + 6, 0);
    // The width that the stretch above leaves to the label. SetText fits the text into it, so it
    // has to be known first.
    result->room = size.x - 2 * right - boxWidth - 6;
    result->SetText(text);
    result->border = RunningBorder::Attach(node);
    result->Paint();
    return result;
}

void AutoSwitch::SetText(std::string_view text) {
    if (!label) return;
    label->SetText(text);
    UiKit::FitLine(label, room, {TextRole::Label, TextRole::Small, TextRole::Caption});
}

void AutoSwitch::Paint() {
    const bool on = On();
    const int state = (on ? 1 : 0) + (hover ? 2 : 0);
    if (state == painted || !plate) return;
    painted = state;
    plate->SetColor(hover ? PlateHover : PlateInk);
    label->SetColor(on ? Paper : Mid);
    boxOuter->SetColor(on ? Paper : hover ? Mid : Deep);
    boxInner->SetColor(on ? Paper : hover ? PlateHover : PlateInk);
    mark->SetEnabled(on);
}

void AutoSwitch::PointerEnter(PointerEvent&) { hover = true; Paint(); }
void AutoSwitch::PointerExit(PointerEvent&) { hover = false; Paint(); }

void AutoSwitch::PointerClick(PointerEvent& event) {
    if (event.button != 0 || !set || !Reading::Stood(turnedAt)) return;  // whoever presses twice means it once
    turnedAt = Time::Real();
    const bool on = !On();
    set(on);
    UiSfx::Toggle(on);
    // No state equals -1, so the repaint happens even if the setter kept the old value.
    painted = -1;
    Paint();
}

} // namespace Marrowvane
