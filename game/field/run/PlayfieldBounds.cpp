#include "run/PlayfieldBounds.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "hud/LevelHpBarController.h"
#include "kit/LinearBlend.h"
#include "kit/UiHush.h"
#include "kit/UiScale.h"
#include "platform/Platform.h"

#include <optional>

namespace Marrowvane {
namespace {

// The crop of a frame; everyone who asks gets the same.
struct Crop {
    std::int64_t frame = -1;
    bool ok = false;
    float x0 = 0, x1 = 1;
};
Crop crop;

float SetX(Node* node, float x) {
    if (node) node->SetAnchoredPosition({x, node->AnchoredPosition().y});
    return x;
}

// Something that fades shows the floor behind it.
bool IsOpaque(const Node& node) {
    for (const Node* at = &node; at; at = at->Parent()) {
        const auto* group = at->Get<CanvasGroup>();
        const auto* dissolve = at->Get<DitherDissolve>();
        if ((group && group->Alpha() < 0.999f) || (dissolve && dissolve->Gone())) return false;
        if (group && group->ignoresParents) break;
    }
    return true;
}

// The pixels that a panel covers when it hides everything from the screen's bottom to its top.
std::optional<Rect> Covered(const Node* panel) {
    if (!panel || !panel->Active() || !IsOpaque(*panel)) return {};
    const Rect area = panel->WorldRect();
    if (area.Bottom() > 0.5f || area.Top() < float(Screen::Height()) - 0.5f) return {};
    return area;
}

} // namespace

void PlayfieldBounds::Created() {
    instance = this;
    if (Platform::IsMobile()) {
        UiScale::AdoptCanvas(canvas);
        UiScale::InsetsChanged.Add(this, &PlayfieldBounds::PlacePanels);
        PlacePanels();
    }
    UiScale::InsetsChanged.Add(this, &PlayfieldBounds::MeasureField);  // before anybody places himself by it
    MeasureField();
}

void PlayfieldBounds::Destroyed() {
    if (instance.Get() == this) instance = nullptr;
}

void PlayfieldBounds::ResetStatics() {
    PlayfieldRect = {-6, -4.3f, 10.6f, 8.6f};
    UnderBar = UnderCards = {};
    VisibleFieldFrac = {0.146f, 0, 0.69f, 1};
    crop = {};
}

void PlayfieldBounds::Update() { MeasureField(); }

void PlayfieldBounds::MeasureField() {
    Camera* camera = Camera::Main();
    if (!camera) return;
    const bool scaled = UiScale::Active();
    if (scaled) {
        UiScale::AdoptCamera(camera);
        baseOrtho = UiScale::Ortho();
        basePos = UiScale::CameraRest().XY();
    } else if (baseOrtho < 0) {
        baseOrtho = camera->halfHeight;
        basePos = camera->GetNode().Position().XY();
    }

    // How far the panels reach in, in pixels.
    const float width = float(std::max(Screen::Width(), 1)), height = float(std::max(Screen::Height(), 1));
    const float pixelsAUnit = canvas ? canvas->ScaleFactor() : 1;
    float left = 0, right = 0;
    if (leftPanel) left = scaled ? leftPanel->WorldRect().Right() : pixelsAUnit * leftPanel->Size().x;
    if (rightPanel) right = scaled ? width - rightPanel->WorldRect().Left() : pixelsAUnit * rightPanel->Size().x;

    const float halfWidth = baseOrtho * width / height, unitsAPixel = 2 * halfWidth / width;
    PlayfieldRect = Rect::FromEdges(basePos.x - halfWidth + unitsAPixel * left + horizontalMargin, basePos.y - baseOrtho + verticalMargin,
                                    basePos.x + halfWidth - unitsAPixel * right - horizontalMargin, basePos.y + baseOrtho - verticalMargin);
    VisibleFieldFrac = {left / width, 0, std::max(0.05f, 1 - (left + right) / width), 1};

    const Vec2 corner = basePos - Vec2{halfWidth, baseOrtho};
    const auto inWorld = [&](const Rect& onScreen) {
        if (onScreen.height <= 0) return Rect();
        return Rect{corner.x + onScreen.x * unitsAPixel, corner.y + onScreen.y * unitsAPixel, onScreen.width * unitsAPixel, onScreen.height * unitsAPixel};
    };
    UnderBar = inWorld(LevelHpBarController::Instance ? LevelHpBarController::Instance->Covered() : Rect());
    UnderCards = inWorld(Platform::IsMobile() ? Offer() : Rect());
}

Vec2 PlayfieldBounds::InSight(Vec2 at, Vec2 half) {
    const Rect& field = PlayfieldRect;
    const float x = Clamp(at.x, field.Left(), field.Right()), middle = field.Centre().y;
    const auto meets = [&](const Rect& hidden) { return hidden.height > 0 && x + half.x > hidden.Left() && x - half.x < hidden.Right(); };
    const float top = meets(UnderBar) ? Clamp(UnderBar.Bottom() - half.y, middle, field.Top()) : field.Top();
    const float bottom = meets(UnderCards) ? Clamp(UnderCards.Top() + half.y, field.Bottom(), middle) : field.Bottom();
    return {x, Clamp(at.y, bottom, top)};
}

// --- Phones ---

void PlayfieldBounds::PlacePanels() {
    SetX(leftPanel, UiScale::StripLeft());
    SetX(rightPanel, -UiScale::RightCanvas());
    if (LevelHpBarController::Instance) SetX(LevelHpBarController::Instance->BarRect(), UiScale::CentreShift());
    Shade(shadeLeft, false, UiScale::LeftCanvas());
    Shade(shadeRight, true, UiScale::RightCanvas());
}

void PlayfieldBounds::Shade(Ref<Node>& band, bool right, float width) {
    constexpr int BehindTheHud = -4;
    constexpr float Strength = 0.55f;
    if (!band) {
        if (width <= 0) return;
        if (!shadeCanvas) {
            shadeCanvas = Canvas::Make("FieldShade", BehindTheHud, &GetNode());
            shadeCanvas->takesPointers = false;
            UiScale::AdoptCanvas(shadeCanvas);
        }
        band = Node::CreateRect(right ? "ShadeRight" : "ShadeLeft", &shadeCanvas->GetNode());
        const float side = right ? 1 : 0;
        band->SetAnchors({side, 0}, {side, 1});
        band->SetPivot({side, 0.5f});
        band->SetAnchoredPosition({});
        auto* image = band->Add<Image>();
        image->SetColor(Color::Black().WithAlpha(LinearBlend::Dark(Strength)));
        image->takesPointers = false;
    }
    band->SetSizeDelta({width, 0});
}

// --- The floor behind the panels ---

bool PlayfieldBounds::FloorCropSpan(float& x0, float& x1) {
    if (crop.frame != Time::Frame()) {
        crop = {Time::Frame()};
        crop.ok = instance && instance->ComputeCrop(crop.x0, crop.x1);
    }
    x0 = crop.x0;
    x1 = crop.x1;
    return crop.ok;
}

bool PlayfieldBounds::ComputeCrop(float& x0, float& x1) {
    if (!Platform::IsMobile() || !canvas || !canvas->GetNode().Active() || UiHush::Worn()) return false;
    // The panels need a moment to follow a new screen.
    const int width = Screen::Width(), height = Screen::Height();
    if (width != cropScreenW || height != cropScreenH) {
        cropScreenW = width;
        cropScreenH = height;
        cropHold = 2;
    }
    if (cropHold > 0) {
        --cropHold;
        return false;
    }

    const auto left = Covered(leftPanel), right = Covered(rightPanel);
    const float screen = float(width), safeLeft = UiScale::LeftPx(), safeRight = UiScale::RightPx();
    if (!left || !right || left->Left() > safeLeft + 0.5f || right->Right() < screen - safeRight - 0.5f) return false;
    x0 = safeLeft > 0 ? 0 : left->Right() / screen;
    x1 = right->Left() / screen;
    if (safeRight > 0) {
        x1 = 1;
        return x0 > 0 && x0 < 1;
    }
    return (x0 > 0 || x1 < 1) && x0 < x1;
}

} // namespace Marrowvane
