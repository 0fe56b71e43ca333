#include "bonus/CrepeStamp.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "engine/picture/Camera.h"
#include "bonus/CrepeColors.h"
#include "bonus/CrepeDoor.h"
#include "kit/HideWhenCovered.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "platform/Platform.h"

namespace Marrowvane {
namespace {

constexpr int CanvasOrder = 55;
constexpr float DoorTexels = 23;               // from the portal's middle to its edge …
constexpr float Gap = 30, ArrowGap = 32;       // … and on from there, in pixels of a screen of 1080
constexpr float TopShare = 0.96f;              // of the screen; higher up the stamp goes below the portal
constexpr float SwingsPerSecond = 1.6f, SwingDegrees = 8;

constexpr Vec2 ArrowSize{10, 7};
constexpr std::string_view ArrowRows[] = {"PPPPPPPPPP", "PCCCCCCCCP", "PPCCCCCCPP", ".PPCCCCPP.", "..PPCCPP..", "...PPPP...", "....PP...."};

Texture* PaintArrow() {
    Texture* picture = Texture::Create(int(ArrowSize.x), int(ArrowSize.y));
    picture->name = "CrepeClickArrow";
    std::vector<Color32> texels;
    for (std::string_view row : ArrowRows)
        for (char letter : row) texels.push_back(letter == 'P' ? CrepeColors::Ink : letter == 'C' ? CrepeColors::Cream : Color32());
    picture->UploadTopFirst(texels);
    return picture;
}

} // namespace

CrepeStamp::CrepeStamp() = default;
CrepeStamp::~CrepeStamp() = default;

void CrepeStamp::Build(Node& parent) {
    Canvas* canvas = Canvas::Make("CrepeHud", CanvasOrder, &parent);  // its units are screen pixels
    canvas->takesPointers = false;
    HideWhenCovered::Attach(canvas);
    text = UiKit::MakeLine(&canvas->GetNode(), Platform::IsMobile() ? "TAP!" : "CLICK!", TextRole::Stamp, TextAnchor::MiddleCenter, CrepeColors::Cream);
    text->GetNode().name = "Click";
    text->GetNode().GetOrAdd<PixelOutline>();
    arrowPicture = PaintArrow();
    arrowSprite = Sprite::Create(arrowPicture);
    arrow = UiKit::MakeImage(&canvas->GetNode(), "ClickArrow", arrowSprite, Color::White());
    for (Node* part : {&text->GetNode(), &arrow->GetNode()}) {
        part->SetAnchor({0, 0});
        part->SetPivot({0.5f, 0.5f});
        part->SetSizeDelta({420, 120});
        part->SetActive(false);
    }
}

void CrepeStamp::Hide() {
    text->GetNode().SetActive(false);
    arrow->GetNode().SetActive(false);
}

void CrepeStamp::Show(Vec2 portal, float height, float alpha) {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    const Vec2 screen = camera->PixelRect().Size(), door = camera->WorldToScreen(portal);
    const auto size = float(UiFonts::ScreenSize(TextRole::Stamp, UiScale::RefHeight() * height));
    const float pixel = UiScale::RefHeight() / 1080;
    const float away = Gap * pixel + screen.y / (2 * camera->halfHeight) * DoorTexels / CrepeDoor::TexelsPerUnit();
    const bool below = door.y + away + size > TopShare * screen.y;
    const float side = below ? -1 : 1, y = door.y + side * away;
    const Vec2 at{Round(Clamp(door.x, 2 * size, screen.x - 2 * size)), Round(Clamp(y, size, screen.y - size))};

    Node& word = text->GetNode();
    word.SetActive(true);
    word.SetAnchoredPosition(at);
    text->SetFont(UiFonts::Get(TextRole::Stamp));
    text->SetSize(size);
    text->SetRenderAlpha(alpha);
    word.Get<PixelOutline>()->Configure(CrepeColors::Ink, std::max(1.f, std::floor(size / float(UiFonts::Em(TextRole::Stamp)))));
    const double swing = UiMotion::Reduced() ? 0 : Time::Real() * 2 * double(Pi) * double(SwingsPerSecond);
    word.SetLocalAngle(UiMotion::Reduced() ? 0 : SwingDegrees * float(std::sin(swing)));
    word.SetLocalScale(UiMotion::Reduced() ? 1 : 1 + 0.1f * float(std::sin(swing + 1.3)));

    Node& pointer = arrow->GetNode();
    pointer.SetActive(true);
    pointer.SetSizeDelta(ArrowSize * std::max(1.f, Round(3 * pixel)));
    pointer.SetAnchoredPosition({at.x, Round(y - side * ArrowGap * pixel)});
    pointer.SetLocalAngle(below ? 180 : 0);
    arrow->SetRenderAlpha(alpha);
}

} // namespace Marrowvane
