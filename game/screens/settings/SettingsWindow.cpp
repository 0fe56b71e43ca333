#include "settings/SettingsWindow.h"

#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "kit/UiSfx.h"
#include "platform/GameSettings.h"
#include "settings/WindowParts.h"
#include "story/overlay/StoryPictureOverlay.h"
#include "story/overlay/StoryRecord.h"
#include "title/transition/TiledSceneTransition.h"

namespace Marrowvane {

SettingsWindow* SettingsWindow::Open(Canvas* canvas, std::function<void()> onClosed) {
    if (!canvas) return nullptr;
    SettingsWindow* window = Bring(canvas, "Settings Window", std::move(onClosed));
    window->Build();
    window->PlaceMobile();
    window->RefreshAll();
    window->Show(Tab::Sound);
    UiSfx::WindowOpen();
    return window;
}

void SettingsWindow::Show(Tab tab) {
    shown = tab;
    const auto index = std::size_t(tab);
    for (std::size_t i = 0; i < pages.size(); ++i) {
        pages[i]->SetActive(i == index);
        UiKit::PaintButton(tabPlates[i], i == index ? UiKit::ButtonKind::Primary : UiKit::ButtonKind::Neutral);
    }
    // On phones the window keeps its size; on the desktop a short page shortens it.
    const bool scrolls = bodyCap < pageHeights[index];
    body->preferredHeight = scrolls || MobileFrame() ? bodyCap : pageHeights[index];
    body->Changed();

    scroll->SetEnabled(false);
    scroll->content = pages[index];
    pages[index]->SetAnchoredPosition({pages[index]->AnchoredPosition().x, 0});
    scroll->SetEnabled(scrolls);
    scroll->bar->GetNode().SetActive(scrolls);
}

void SettingsWindow::RefreshAll() {
    for (const auto& refresh : refreshers) refresh();
    if (!built) return;
    // The companion's page comes with the first story picture, and its rows with the ending.
    tabPlates[std::size_t(Tab::DiVir)]->GetNode().SetActive(StoryRecord::AnySeen() || StoryRecord::EndingSeen());
    MeasurePage(int(Tab::DiVir));
}

void SettingsWindow::Enabled() { GameSettings::ScreenModeAdopted.Add(this, &SettingsWindow::RefreshAll); }

void SettingsWindow::Disabled() {
    GameSettings::ScreenModeAdopted.Remove(this, &SettingsWindow::RefreshAll);
    CloseCredits();
    CanvasWindow::Disabled();
}

void SettingsWindow::Update() {
    if (shown == Tab::DiVir) PollStoryThumbs();
    if (!BackKey::Pressed() || TiledSceneTransition::IsRunning() || StoryPictureOverlay::IsOpen()) return;
    BackKey::Take();
    if (CreditsOpen()) CloseCredits();
    else Close();
}

void SettingsWindow::LateUpdate() {
    WindowParts::RestOnTexels(scroll);
    if (CreditsOpen()) WindowParts::RestOnTexels(creditsScroll);
}

} // namespace Marrowvane
