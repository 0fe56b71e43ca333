/*
 * Builds and places a framed panel with a close button and a scrolling view. Build creates the
 * nodes once and leaves them hidden, Open shows them and notes the time, and Fit sets size and
 * position for the given room. The owner hides the panel itself, through the callback or directly.
 */
#include "boons/BoonPanel.h"

#include "hud/ScrollSnap.h"
#include "kit/PixelSprites.h"
#include "kit/Reading.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "kit/UiSprites.h"
#include "run/PlayfieldBounds.h"
#include "settings/WindowParts.h"

namespace Marrowvane {

namespace {
constexpr Vec2 CloseSize{BoonPanel::CloseWidth, 54};
constexpr float CloseTop = 12, CloseMm = 8;  // below the frame
} // namespace

BoonPanel::Room BoonPanel::FreeField() {
    // The field is given in fractions of the screen, so its sides are multiplied by the canvas
    // width.
    const Rect field = PlayfieldBounds::VisibleFieldFrac;
    const float width = UiScale::CanvasWidth(), bottom = UiScale::BottomCanvas();
    return {width * field.Left(), width * field.Right(), bottom, UiScale::CanvasHeight() - UiScale::TopCanvas() - bottom};
}

void BoonPanel::Build(Node* canvas, const char* name, std::function<void()> onClose) {
    node = Node::CreateRect(name, canvas);
    node->SetAnchor({0, 0});
    node->SetPivot({0, 0});
    UiSprites::Paint(node->Add<Image>(), UiSprites::SkinPanel(), PixelSprites::PlateFlat(), UiKit::PanelColor);

    // Ignores a press that comes too soon after opening. It captures "this", so the panel must
    // stay at its address after Build.
    const auto press = [this, onClose = std::move(onClose)] { if (Reading::Stood(openedAt)) onClose(); };
    Button* button = UiKit::MakeButton(node, {}, press, UiKit::ButtonKind::Neutral);
    button->GetNode().name = "Close";
    close = button->Get<Image>();
    Image* cross = UiKit::MakeImage(&button->GetNode(), "X", PixelSprites::Cross(), UiKit::LabelOnSkin);
    cross->GetNode().SetSizeDelta(PixelSprites::Cross()->PixelRect().Size() * UiMotion::Texel);
    cross->GetNode().SetAnchoredPosition({0, UiMotion::Texel});
    PressFeel::Attach(&button->GetNode());  // the cross too

    view = Node::CreateRect("Viewport", node);
    content = Node::CreateRect("Content", view);
    content->SetAnchors({0, 1}, {1, 1});
    content->SetPivot({0.5f, 1});
    WindowParts::Scroll(view, content, false);
    view->Add<ScrollSnap>();
    node->SetActive(false);
}

void BoonPanel::Open() {
    node->MoveToFront();
    node->SetActive(true);
    openedAt = Time::Real();
}

void BoonPanel::Fit(const Room& room, float left, float width, float side, float head, float contents, float foot) {
    // In a room 600 high with head 66 and foot 12, contents of 300 fit whole: the panel is 378
    // high and sits 111 above the bottom. Contents of 800 are cut to a view of about 498, and the
    // rest scrolls.
    const float seen = std::max(UiMotion::Texel, UiMotion::SnapDown(std::min(contents, room.height - 2 * Gap - head - foot))), height = head + seen + foot;
    node->SetSizeDelta({width, height});
    node->SetAnchoredPosition({UiMotion::Snap(left), UiMotion::Snap(room.bottom + std::max(Gap, (room.height - height) / 2))});
    UiKit::Hang(close->GetNode(), {1, 1}, {-side, -CloseTop}, CloseSize);
    UiKit::PressAtLeast(close, CloseSize, CloseMm);
    UiKit::Hang(*view, {0, 1}, {side, -head}, {width - 2 * side, seen});
    content->SetSizeDelta({0, contents});
    // Each fit scrolls back to the top, also when an open panel is laid out again.
    view->Get<ScrollSnap>()->ToTop();
}

} // namespace Marrowvane
