/*
 * Shows a short text on a plate that fades in, stands for the given seconds and fades out. Build
 * makes the nodes once; Show measures the text, fits the plate around it and stores its usual
 * place; Step runs the time and the fade. Raise switches between that place and the top of the
 * safe area.
 */
#include "effects/ScreenToast.h"

#include "engine/device/Device.h"
#include "effects/ScreenField.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"

namespace Marrowvane {

namespace {
constexpr float FontScreen = 0.032f, BelowBanner = 0.1f, WidestShare = 0.6f;
constexpr Color Ink{1, 0.93f, 0.75f};
}

void ScreenToast::Build(Node* canvas) {
    Image* plate = UiKit::MakeImage(canvas, "Toast", PixelSprites::PlateFlat(), UiKit::ToastPlate);
    plate->SetType(Image::Type::Sliced);
    root = &plate->GetNode();
    root->SetAnchor({0, 0});
    group = root->Add<CanvasGroup>();
    group->blocksPointers = group->interactable = false;
    text = UiKit::MakeText(root, {}, TextRole::Body, TextAnchor::MiddleCenter, Ink);
    root->SetActive(false);
}

void ScreenToast::Show(std::string_view line, float fromTop, float seconds) {
    if (line.empty()) return;
    const float texel = ScreenField::Texel(), screen = float(Screen::Height());
    const ScreenField field = ScreenField::Now();
    const Vec2 margins{12 * texel, 6 * texel};
    text->SetFont(UiFonts::Get(TextRole::Body));
    text->SetSize(float(UiFonts::ScreenSize(TextRole::Body, UiScale::RefHeight() * FontScreen)));
    text->SetText(line);
    const float widest = Round(field.width * WidestShare) - margins.x;
    text->SetWrap(text->PreferredWidth() > widest);
    const float width = text->PreferredWidth(widest);
    // Halves are rounded so that the full size is even and the edges fall on whole pixels. A text
    // 201.4 wide with margins of 36 gives 119, so the plate is 238.
    const Vec2 half{Round((margins.x + width) / 2), Round((margins.y + text->PreferredHeight(std::ceil(width))) / 2)};
    root->SetSizeDelta(half * 2);
    root->Get<Image>()->SetPixelMultiplier(UiMotion::Texel / texel);
    text->GetNode().SetSizeDelta(half * 2 - margins);
    // Hangs from its upper edge: on a screen 1000 high, with the same reference height and fromTop
    // 0.24, that edge is at 660 however many lines there are.
    usual = {field.centre, Round((1 - fromTop) * screen - BelowBanner * UiScale::RefHeight() - half.y)};
    root->SetAnchoredPosition(usual);

    fade = UiSpring(SpringPreset::Snap);
    fade.Target = 1;
    elapsed = 0;
    shownFor = seconds;
    group->SetAlpha(0);
    root->SetActive(true);
}

void ScreenToast::Raise(bool up) {
    const Rect safe = Screen::SafeArea();
    const Vec2 edge{Round(safe.Centre().x), Round(safe.Top() - root->Size().y / 2 - 2 * ScreenField::Texel())}, at = up ? edge : usual;
    if (at != root->AnchoredPosition()) root->SetAnchoredPosition(at);
}

void ScreenToast::Step(float dt) {
    if (!Shown()) return;
    dt = std::min(dt, 1 / 30.f);
    elapsed += dt;
    if (elapsed >= shownFor) fade.Target = 0;
    fade.Step(dt);
    group->SetAlpha(Clamp01(fade.Value));
    // The target is tested too, as the opacity is also near 0 while the toast fades in.
    if (fade.Target == 0 && fade.Value <= 0.01f) Hide();
}

void ScreenToast::Hide() {
    elapsed = -1;
    if (root) root->SetActive(false);
}

} // namespace Marrowvane
