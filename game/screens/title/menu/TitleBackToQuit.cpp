#include "title/menu/TitleBackToQuit.h"

#include "engine/device/Input.h"
#include "input/BackKey.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "settings/SettingsWindow.h"
#include "story/overlay/StoryPictureOverlay.h"
#include "text/Loc.h"
#include "title/menu/TitleGates.h"
#include "title/menu/TitleSceneController.h"
#include "title/startup/SurfaceTierPicker.h"

namespace Marrowvane {

TitleBackToQuit::BackPress TitleBackToQuit::OnBack(double now, double& armedUntil) {
    if (now < armedUntil) {
        if (now < armedUntil - WindowSeconds + BounceSeconds) return BackPress::Ignored;
        armedUntil = Time::LongAgo;
        return BackPress::Quit;
    }
    armedUntil = now + WindowSeconds;
    return BackPress::Armed;
}

bool TitleBackToQuit::Blocked() {
    return TitleGates::Covered() || StoryPictureOverlay::Busy() || SurfaceTierPicker::IsOpen() || BackKey::Taken();
}

void TitleBackToQuit::Update() {
    if (Blocked()) return Disarm();
    const double now = Time::Real();
    if (armedUntil > 0 && now >= armedUntil) Disarm();
    if (!Input::Down(Key::Escape)) return;
    switch (OnBack(now, armedUntil)) {
        case BackPress::Ignored: break;
        case BackPress::Armed: ShowToast(); break;
        case BackPress::Quit:
            Disarm();
            Get<TitleSceneController>()->QuitGame();
            break;
    }
}

void TitleBackToQuit::Disarm() {
    armedUntil = Time::LongAgo;
    if (toast) toast->SetActive(false);
}

void TitleBackToQuit::ShowToast() {
    if (!toast) toast = BuildToast();
    toast->SetActive(true);
}

Node* TitleBackToQuit::BuildToast() {
    constexpr float toastY = 324, padX = 24, padY = 12;
    const auto even = [](float size) { return std::ceil(size / 6) * 6; };
    Node* root = Node::CreateRect("Title Back Toast");
    UiKit::MakeOverlayCanvas(root, SortingOrder, false);
    Image* plate = UiKit::MakeImage(root, "Plate", PixelSprites::PlateFlat(), UiKit::ToastPlate);
    plate->SetType(Image::Type::Sliced);
    Node& node = plate->GetNode();
    node.SetAnchor({0.5f, 0});
    node.SetAnchoredPosition({0, toastY});
    Label* text = UiKit::MakeText(&node, Loc::T("title.back.again"), TextRole::Body, TextAnchor::MiddleCenter, UiKit::TitleInk);
    text->GetNode().Stretch();
    node.SetSizeDelta({even(text->PreferredWidth() + 2 * padX), even(UiFonts::LineHeight(TextRole::Body) + 2 * padY)});
    return root;
}

} // namespace Marrowvane
