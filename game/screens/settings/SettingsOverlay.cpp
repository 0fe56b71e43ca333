/*
 * Runs the pause menu: opening and closing it, the actions of its rows, and the back key for the
 * game around it. Open shows the popup and pauses time in this object's name; Close shuts the
 * windows above it, hides it and resumes. Settings and records replace the panel while they are
 * open and bring it back through the callback from HidePanel. Over the void the same menu is
 * lifted to a higher canvas order, and overStage remembers this until Close. Update reads the keys
 * once per frame and hands them to GoBack only if BackIsFree agrees.
 */
#include "settings/SettingsOverlay.h"

#include "engine/device/Input.h"
#include "Scenes.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "audio/AudioPool.h"
#include "boons/BoonListPopup.h"
#include "companion/TutorialSpot.h"
#include "effects/ScreenFx.h"
#include "input/BackKey.h"
#include "input/PadCursor.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "persistence/PlayLog.h"
#include "persistence/SaveSystem.h"
#include "platform/FieldExit.h"
#include "platform/Platform.h"
#include "platform/TimeDirector.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidDoors.h"
#include "relics/RelicCollectionWindow.h"
#include "settings/RecordWindow.h"
#include "settings/SettingsWindow.h"
#include "story/overlay/StoryPictureOverlay.h"
#include "text/Loc.h"
#include "title/startup/SurfaceTierPicker.h"
#include "title/transition/TiledSceneTransition.h"
#include "transcend/TranscendCeremony.h"
#include "transcend/void/TranscendVoid.h"

namespace Marrowvane {

void SettingsOverlay::Start() {
    canvas = UiKit::FindMainCanvas();
    // Without a canvas the popup stays null, which Open, IsOpen and BackIsFree all check, so the
    // menu simply never opens.
    if (!canvas) {
        Log::Warning("[SettingsOverlay] Canvas가 없어 설정 버튼을 못 만든다.");
        return;
    }
    BuildButton();
    BuildPopup();
    // Registered last, so the handler finds the button and the popup already built.
    UiScale::InsetsChanged.Add(this, &SettingsOverlay::OnScreenChanged);
}

void SettingsOverlay::OnScreenChanged() {
    PlaceButton();
    if (IsOpen()) RefreshAll();
}

void SettingsOverlay::Destroyed() {
    // The pause is held in this object's name; if it went away with the menu open, nobody else
    // would lift it. The static overStage would outlive it too.
    TimeDirector::Resume(this);
    overStage = false;
}

// --- Open and closed ---

void SettingsOverlay::Open() {
    // While the field is being left the menu stays shut, unless OpenOverStage has set overStage
    // just before.
    if (!popup || IsOpen() || (FieldExit::UnderWay() && !overStage)) return;
    popup->SetActive(true);
    if (AudioPool::Instance) AudioPool::Instance->PlayWindowOpen();
    TimeDirector::Pause(this);
    RefreshAll();
    PlayLog::RecordNextFrame("load.settings");
}

void SettingsOverlay::Close() {
    if (!IsOpen()) return;
    // The windows go first, while the popup is still up, so that the panel they hid is back before
    // the menu is next opened.
    SettingsWindow::CloseIfOpen();
    RecordWindow::CloseIfOpen();
    if (overStage) LeaveStage();
    popup->SetActive(false);
    TimeDirector::Resume(this);
}

void SettingsOverlay::RefreshAll() {
    for (const auto& refresh : refreshers) refresh();
}

void SettingsOverlay::OpenOverVoid() {
    if (TranscendCeremony::VoidMenuReady() && Instance) Instance->OpenOverStage();
}

void SettingsOverlay::OpenOverStage() {
    constexpr int aboveStage = 63;
    if (!popup || IsOpen()) return;
    // Set before Open, which would otherwise refuse while the field is being left.
    overStage = true;
    menuCanvas->order = aboveStage;
    Open();
}

void SettingsOverlay::LeaveStage() {
    overStage = false;
    menuCanvas->order = UiKit::WindowOrder;
}

// --- What the rows do ---

// The window closes onto the panel that it hid.
std::function<void()> SettingsOverlay::HidePanel() {
    panel->SetActive(false);
    // The window may outlive this menu, so the callback holds a Ref and checks it instead of
    // trusting a bare this.
    return [self = Ref(this)] {
        if (!self || !self->panel) return;
        self->panel->SetActive(true);
        self->RefreshAll();  // the screen may have changed meanwhile
    };
}

void SettingsOverlay::OpenSettings() { SettingsWindow::Open(menuCanvas, HidePanel()); }
void SettingsOverlay::OpenCodex() {
    // Closes the menu before the collection opens, so unlike the settings it does not return to
    // the panel.
    Close();
    if (RelicCollectionWindow::Instance) RelicCollectionWindow::Instance->Open(-1);
}

void SettingsOverlay::OpenRecord() { RecordWindow::Open(menuCanvas, HidePanel()); }

void SettingsOverlay::GiveUpDoor() {
    // Fetched before giving up, as the door may not be the active one afterwards and the toast
    // still needs its name.
    const auto* door = VoidDoors::Active();
    if (!VoidDoors::GiveUp()) return;
    Close();
    if (ScreenFx::Instance && door) ScreenFx::Instance->ShowToast(Loc::F("transcend.door.gave_up", TranscendVoid::DoorName(*door)));
}

void SettingsOverlay::ToTitle() {
    // A second press during the transition would save and leave once more.
    if (TiledSceneTransition::IsRunning()) return;
    SaveSystem::SaveAndLeave();
    if (PlayLog::Instance) PlayLog::Instance->Save();
    Close();
    // Lifts pauses held by others as well, so none of them follows the player into the title
    // scene.
    TimeDirector::ReleaseAll();
    TiledSceneTransition::TryLoadScene(TitleScene);
}

// --- The back key ---

struct SettingsOverlay::BackKeys {
    // The order of the members matters: menu and inVoid read escape, which therefore has to be set
    // first.
    bool escape = Input::Down(Key::Escape), menu = escape || PadCursor::MenuDown(), back = PadCursor::BackDown();
    // In the void the key belongs to this menu, unless the void's own dialog took it.
    bool inVoid = escape && Platform::IsMobile() && TranscendCeremony::VoidMenuReady() && !BackKey::Taken();
};

void SettingsOverlay::Update() {
    if (buttonCanvas) KeepButtonInSight();
    if (giveUp && giveUp->Active() && !VoidDoors::CanGiveUp()) RefreshAll();  // the door's last boss fell behind the menu
    const BackKeys keys;
    if ((keys.menu || keys.back) && BackIsFree(keys)) GoBack(keys);
}

// Nothing else wants it, or took it in this frame.
bool SettingsOverlay::BackIsFree(const BackKeys& keys) const {
    if (TranscendSystem::ResumeVoidPending) return false;  // in a moment the void is there
    // Leaving the field blocks the key, except for a press that belongs to the void's menu.
    if (!popup || (FieldExit::UnderWay() && !keys.inVoid) || SurfaceTierPicker::IsOpen() || TutorialSpot::Blocking()) return false;
    return !BackKey::Taken() && !BoonListPopup::IsOpen() && !StoryPictureOverlay::IsOpen();
}

// Closes the topmost window, or opens the menu when there is none. Between two runs nothing leads back out of the tree.
void SettingsOverlay::GoBack(const BackKeys& keys) {
    const bool tree = SkillTreeWindow::PanelOpen() && !SkillTreeWindow::Instance->RunAwaited();
    // One press closes one thing, the first that is open in this order. On Android, escape over an
    // open tree skips the menu and closes the tree; the pad's menu button leaves escape false and
    // opens the menu there. A pad's back press with nothing open does nothing.
    if (RelicCollectionWindow::IsOpen() && RelicCollectionWindow::Instance) RelicCollectionWindow::Instance->Close();
    else if (SettingsWindow::IsOpen()) SettingsWindow::CloseIfOpen();
    else if (RecordWindow::IsOpen()) RecordWindow::CloseIfOpen();
    else if (IsOpen()) Close();
    else if (keys.inVoid) OpenOverStage();
    else if (keys.menu && !(Platform::IsAndroid() && tree && keys.escape)) Open();
    else if (tree) SkillTreeWindow::Instance->Close();
}

} // namespace Marrowvane
