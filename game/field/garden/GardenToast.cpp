/*
 * Puts a short text on a plate beside the shelf and runs its whole life from one clock. Show sizes
 * the plate and sets the clock, and Update turns the age since then into fade in, stay, fade out
 * and hiding. Stay and End change nothing but that clock, so Update alone decides how the toast
 * looks. Build must come first, as Show does nothing without a root.
 */
#include "garden/GardenToast.h"

#include "effects/ScreenFx.h"
#include "hud/DepthDrawer.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "platform/Moment.h"

namespace Marrowvane {
namespace {

constexpr float Beside = 30, BesideDrawer = 12, Widest = 504, FadeOut = 0.3f;
constexpr Vec2 Margins{30, 18};

} // namespace

void GardenToast::Build(Node* shelf) {
    Image* plate = UiKit::MakePlate(shelf, "Toast", PixelSprites::PlateFlat(), UiKit::ToastPlate);
    plate->takesPointers = false;
    root = &plate->GetNode();
    root->SetAnchor({1, 0});
    root->SetPivot({0, 0.5f});
    group = root->Add<CanvasGroup>();
    group->blocksPointers = group->interactable = false;
    label = UiKit::MakeText(root, {}, UiFonts::Read(TextRole::Body), TextAnchor::MiddleLeft, Color::White());
    label->SetWrap(true);
    label->GetNode().Stretch(Margins.x / 2, Margins.y / 2, Margins.x / 2, Margins.y / 2);
    root->SetActive(false);
}

void GardenToast::Show(std::string_view text, float up, float seconds, std::function<void()> heard) {
    if (!root || text.empty()) return;
    label->SetText(text);
    // The height is asked for this final width, because the text wraps and a narrower plate needs
    // more lines.
    const float width = std::min(Widest, UiMotion::SnapUp(label->PreferredWidth(Widest)) + UiMotion::Texel);
    root->SetSizeDelta(Vec2{width, UiMotion::SnapUp(label->PreferredHeight(width))} + Margins);
    root->SetAnchoredPosition({Beside, UiMotion::Snap(up)});
    root->SetActive(true);
    KeepClear();
    group->SetAlpha(0);
    start = Time::Real();
    stays = seconds;
    hearing = Hearing(text);
    onHeard = std::move(heard);
}

void GardenToast::Stay() { start = Time::Real() - FadeIn; }

void GardenToast::End(std::string_view text) {
    if (!Says(text)) return;
    const double now = Time::Real();
    if (now - start < FadeIn) return Hide();
    // Sets the age to where the fade out begins: with 2.2 seconds that is 1.9. The minimum keeps a
    // fade that is already further on from starting over.
    start = std::min(start, now - double(stays - FadeOut));
}

// The drawer with the road slides out from the same edge.
void GardenToast::KeepClear() {
    const Rect drawer = DepthDrawer::Instance ? DepthDrawer::Instance->Place() : Rect{}, words = root->WorldRect();
    float left = Beside;
    if (drawer.width > 0 && drawer.Top() > words.Bottom() && drawer.Bottom() < words.Top()) {
        left = std::max(left, UiMotion::SnapUp((drawer.Right() - root->Parent()->WorldRect().Right()) / root->WorldScale().x) + BesideDrawer);
    }
    root->SetAnchoredPosition({left, root->AnchoredPosition().y});
}

void GardenToast::Update() {
    if (!root || !root->ActiveSelf()) return;
    KeepClear();
    // The clock restarts in every such frame and the hearing stands still, so afterwards the toast
    // fades in again and has its full time.
    if (ScreenFx::SpeaksOver(*root) || Moment::Window() || Moment::Is(Moment::Minimised)) {
        group->SetAlpha(0);
        start = Time::Real();
        return;
    }
    hearing.Seen(Time::RealDelta());
    // Emptied before the call, so it runs once and may itself show another toast.
    if (const auto heard = hearing.Done() ? std::exchange(onHeard, nullptr) : nullptr) heard();
    const float age = float(Time::Real() - start);
    if (age >= stays) return Hide();
    group->SetAlpha(std::min(age / float(FadeIn), (stays - age) / FadeOut));
}

void GardenToast::Hide() {
    if (root) root->SetActive(false);
}

} // namespace Marrowvane
