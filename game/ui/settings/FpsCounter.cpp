/*
 * Counts frames over a window of WindowSeconds and shows the average rate beside the rate of the
 * slowest single frame. Bootstrap makes one counter; its Update builds the view on first showing
 * and ends each full window with Show and StartWindow. While the counter is hidden the window
 * restarts each frame, so hidden time never enters a reading.
 */
#include "game/ui/settings/FpsCounter.h"

#include "game/platform/GameSettings.h"
#include "game/ui/kit/PixelSprites.h"
#include "game/ui/kit/UiKit.h"
#include "game/ui/text/Loc.h"

namespace Marrowvane {

void FpsCounter::Bootstrap() {
    if (instance) return;
    Node* node = Node::Create("FpsCounter");
    node->KeepOverLoads();
    instance = node->Add<FpsCounter>();
}

void FpsCounter::Update() {
    if (!GameSettings::ShowFps()) {
        if (view) view->SetActive(false);
        return StartWindow();
    }
    if (!view) BuildView();
    if (!view->Active()) {
        view->SetActive(true);
        // Values of -1 make the next Show write its text even if the numbers are as before.
        shownAverage = shownLow = -1;
        return StartWindow();
    }
    ++frames;
    slowest = std::max(slowest, Time::RealDelta());
    const double seconds = Time::Real() - windowStart;
    if (seconds < double(WindowSeconds)) return;
    // 30 frames in 0.5 seconds give 60; a slowest frame of 0.05 seconds gives a low of 20.
    const int average = RoundToInt(frames / seconds);
    Show(average, slowest > 0 ? RoundToInt(1 / slowest) : average);
    StartWindow();
}

void FpsCounter::StartWindow() {
    windowStart = Time::Real();
    frames = 0;
    slowest = 0;
}

void FpsCounter::Show(int average, int low) {
    if (average == shownAverage && low == shownLow) return;
    shownAverage = average;
    shownLow = low;
    label->SetText(Loc::F("settings.fps.counter", average, low));
}

void FpsCounter::BuildView() {
    view = Node::CreateRect("FpsView", &GetNode());
    // Inactive, so that Update takes the first showing through the same fresh start as later ones.
    view->SetActive(false);
    UiKit::MakeOverlayCanvas(view, SortingOrder, false);
    label = UiKit::MakeText(view, "", TextRole::Small, TextAnchor::UpperLeft, Color::White());
    UiFonts::Outline(label, Color::Black().WithAlpha(0.85f), TextRole::Small);
    UiKit::Hang(label->GetNode(), {0, 1}, {Margin, -Margin}, {600, UiFonts::LineHeight(TextRole::Small)});
}

} // namespace Marrowvane
