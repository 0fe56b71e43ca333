/*
 * Writes the multiplier as a stamp near the sword, with a second stamp that swells and fades
 * behind a flip. Build makes both, switched off. Punch and Echo merely note the time; Show, called
 * while the number is to be seen, works out place, size, pop and echo from those times and from
 * the camera. Hide switches both off until the next Show.
 */
#include "bonus/FlipLabel.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "engine/core/Text.h"
#include "engine/picture/Camera.h"
#include "bonus/FlipArt.h"
#include "bonus/FlipBlade.h"
#include "kit/HideWhenCovered.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"

namespace Marrowvane {
namespace {

constexpr int CanvasOrder = 55;
constexpr float ScreenShare = 0.075f;  // of the screen's height
constexpr float Above = 0.6f;          // blade heights
constexpr float TopShare = 0.86f;      // of the screen; higher up it goes below the sword
constexpr float PunchSeconds = 0.22f, EchoSeconds = 0.4f;
constexpr int JitterFrom = 14;         // flips

} // namespace

void FlipLabel::Build(Node& parent) {
    Canvas* canvas = Canvas::Make("FlipSwordHud", CanvasOrder, &parent);  // its units are screen pixels
    // The number floats close to the sword, and the sword ignores a pointer that is over UI, so
    // this canvas must not catch pointers.
    canvas->takesPointers = false;
    HideWhenCovered::Attach(canvas);
    echo = MakeStamp(canvas->GetNode(), "Ghost");
    number = MakeStamp(canvas->GetNode(), "Mult");
}

FlipLabel::Stamp FlipLabel::MakeStamp(Node& canvas, const char* name) {
    Label* text = UiKit::MakeLine(&canvas, {}, TextRole::Stamp, TextAnchor::MiddleCenter, Color::White());
    Node& node = text->GetNode();
    node.name = name;
    // Anchored to the lower left corner, so a position in screen pixels can be used as it is. The
    // pivot in the middle lets the stamp grow from its centre.
    node.SetAnchor({0, 0});
    node.SetPivot({0.5f, 0.5f});
    node.SetSizeDelta({420, 120});
    node.GetOrAdd<PixelOutline>();
    node.SetActive(false);
    return {text};
}

void FlipLabel::Stamp::Write(const std::string& shown, float size, Color color, Color outline, float width, Vec2 at, float scale) const {
    Node& node = text->GetNode();
    node.SetActive(true);
    text->SetFont(UiFonts::Get(TextRole::Stamp));
    text->SetText(shown);
    text->SetSize(size);
    text->SetColor(color.WithAlpha(1));
    // The text colour is written opaque, and the fade goes through the render alpha instead.
    text->SetRenderAlpha(color.a);
    node.SetAnchoredPosition(at);
    node.SetLocalScale(scale);
    node.Get<PixelOutline>()->Configure(outline, width);
}

void FlipLabel::Hide() {
    echo.text->GetNode().SetActive(false);
    number.text->GetNode().SetActive(false);
}

void FlipLabel::Show(Vec2 swordCentre, double multiplier, int flips) {
    const Camera* camera = Camera::Main();
    // Without a camera there is no place to work out, so the number stays as it was last written.
    if (!camera) return number.text->GetNode().SetActive(true);
    const Vec2 screen = camera->PixelRect().Size(), sword = camera->WorldToScreen(swordCentre);
    const auto size = float(UiFonts::ScreenSize(TextRole::Stamp, UiScale::RefHeight() * ScreenShare));
    // Whole screen pixels to one pixel of the font, at least 1: a size of 40 with an em of 16
    // gives 2.
    const float pixel = std::max(1.f, std::floor(size / float(UiFonts::Em(TextRole::Stamp))));
    // World units to screen pixels. With a blade of 3.6 units, a screen 2000 pixels high and a
    // half height of 10, it is 2.16 × 2000 / 20 = 216.
    const float offset = FlipBlade::Height() * Above * screen.y / (2 * camera->halfHeight);
    // On that screen the limit is 1720: a sword at 1600 would have its number at 1816, so it goes
    // to 1384.
    const float y = sword.y + (sword.y + offset > TopShare * screen.y ? -offset : offset);
    // Whole pixels keep the letters crisp; the margins keep the number on the screen near its
    // edges.
    const Vec2 at{Round(Clamp(sword.x, 1.5f * size, screen.x - 1.5f * size)), Round(Clamp(y, size, screen.y - size))};

    const std::string shown = "x" + Text::Number(multiplier, "0.0");
    const Color color = Lerp(FlipArt::Heat(flips), Color::White(), 0.45f);
    const double now = Time::Real();
    const bool calm = UiMotion::Reduced();
    const float punched = float(now - punchAt) / PunchSeconds;
    // Swells to about 1.45 at half time and is back at 1 at the end. With reduced motion it stays
    // at 1.
    const float scale = punched < 1 && !calm ? 1 + 0.55f * std::sin(Pi * punched) * (1 - 0.35f * punched) : 1;
    Vec2 jitter;
    if (flips >= JitterFrom && !calm) {
        const float x = Random::Range(-pixel / 2, pixel / 2);
        // Rounded to whole pixels: with a font pixel of 2 the number moves by at most 1 either
        // way.
        jitter = {Round(x), Round(Random::Range(-pixel / 2, pixel / 2))};
    }
    number.Write(shown, size, color, {0.07f, 0.03f, 0.02f}, pixel, at + jitter, scale);

    const float echoed = float(now - echoAt) / EchoSeconds;
    // Grows from 1 to 2.1 times while it fades from 0.6 to nothing, without outline and without
    // the jitter. After that it must be switched off, as the alpha would go below 0.
    if (echoed < 1) echo.Write(shown, size, color.WithAlpha(0.6f * (1 - echoed)), {0.12f, 0.05f, 0.02f, 0}, pixel, at, 1 + 1.1f * echoed);
    else echo.text->GetNode().SetActive(false);
}

} // namespace Marrowvane
