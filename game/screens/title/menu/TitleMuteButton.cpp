#include "title/menu/TitleMuteButton.h"

#include "engine/canvas/Controls.h"
#include "engine/device/Device.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "platform/AudioMute.h"
#include "settings/MuteIconArt.h"
#include "title/menu/TitleButtonFeel.h"
#include "title/menu/TitleGates.h"

namespace Marrowvane {

TitleMuteButton* TitleMuteButton::Create(Canvas* canvas) {
    if (!canvas) return nullptr;
    Node& root = canvas->Root()->GetNode();
    if (root.Find("Mute Button")) return nullptr;

    Image* hit = UiKit::MakeImage(&root, "Mute Button", nullptr, {1, 1, 1, 0});
    hit->takesPointers = true;
    Node& node = hit->GetNode();
    node.SetAnchor({1, 1});
    node.SetPivot({1, 1});
    node.SetSizeDelta({HitSize, HitSize});
    Image* plate = UiKit::MakeImage(&node, "Plate", PixelSprites::PlateFlat(), UiKit::ToastPlate);
    plate->SetType(Image::Type::Sliced);
    plate->GetNode().SetSizeDelta({PlateSize, PlateSize});
    Image* icon = UiKit::MakeImage(&node, "Icon", MuteIconArt::For(false), UiKit::TitleInk);
    icon->GetNode().SetSizeDelta({MuteIconArt::Width * DotsToCanvas, MuteIconArt::Height * DotsToCanvas});

    auto* button = node.Add<Button>();
    button->target = hit;
    auto* mute = node.Add<TitleMuteButton>();
    mute->icon = icon;
    UiKit::OnSwitch(button, [mute] { mute->OnClick(); });
    TitleButtonFeel::Attach(&node);
    mute->Place();
    mute->Sync(true);
    return mute;
}

void TitleMuteButton::LateUpdate() {
    if (Screen::Size() != placedFor || UiScale::Safe() != placedSafe) Place();
    Sync(false);
}

void TitleMuteButton::Place() {
    placedFor = Screen::Size();
    placedSafe = UiScale::Safe();
    const float k = placedFor.y < 1 ? 1 : 1080 / placedFor.y;
    const auto inset = [&](float pixels) { return -std::ceil((std::max(0.f, pixels) * k + Margin) / DotsToCanvas) * DotsToCanvas; };
    GetNode().SetAnchoredPosition({inset(placedFor.x - placedSafe.Right()), inset(placedFor.y - placedSafe.Top())});
}

void TitleMuteButton::Sync(bool force) {
    const bool muted = AudioMute::IsMuted();
    if (!force && muted == shownMuted) return;
    shownMuted = muted;
    icon->SetSprite(MuteIconArt::For(muted));
}

void TitleMuteButton::OnClick() {
    if (TitleGates::WindowOpen()) return;
    AudioMute::Toggle();
    Sync(false);
}

} // namespace Marrowvane
