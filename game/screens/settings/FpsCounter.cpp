#include "settings/FpsCounter.h"

#include "ascension/tree/SkillTreeWindow.h"
#include "hud/KitchenStripController.h"
#include "hud/LevelHpBarController.h"
#include "kit/UiKit.h"
#include "platform/GameSettings.h"
#include "platform/Moment.h"
#include "text/Loc.h"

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
        shownAverage = shownLow = -1;
        return StartWindow();
    }
    if (Moment::Covered() != covered) {
        Place();
        if (shownAverage >= 0) Write();
    }
    ++frames;
    slowest = std::max(slowest, Time::RealDelta());
    const double seconds = Time::Real() - windowStart;
    if (seconds < double(WindowSeconds)) return;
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
    Place();
    if (average == shownAverage && low == shownLow) return;
    shownAverage = average;
    shownLow = low;
    Write();
}

// Beside a window there is little room: two short lines.
void FpsCounter::Write() {
    constexpr std::string_view Between = " · ";
    std::string text = Loc::F("settings.fps.counter", shownAverage, shownLow);
    if (const std::size_t at = text.find(Between); covered && at != text.npos) text.replace(at, Between.size(), "\n");
    label->SetText(text);
}

// In the field's upper left corner, below the level's bar where both don't stand side by side. Elsewhere, and while something lies
// over the field, in the screen's corner, but for the tree, whose title stands there.
void FpsCounter::Place() {
    covered = Moment::Covered();
    Vec2 at{Margin, -Margin};
    const auto* strip = FindFirst<KitchenStripController>();
    if (const LevelHpBarController* bar = LevelHpBarController::Instance; strip && bar && !covered) {
        const Rect screen = view->LocalRect();
        const Vec2 low = view->ToLocal(bar->GetNode().WorldRect().Min());
        at.x += view->ToLocal(strip->GetNode().WorldRect().Max()).x - screen.Left();
        if (at.x + label->PreferredWidth() + Margin > low.x - screen.Left()) at.y = low.y - screen.Top() - UnderBar;
    }
    if (Moment::Is(Moment::Tree) && !Moment::OverTree()) at.y -= view->LocalRect().Top() - view->ToLocal({0, SkillTreeWindow::Instance->HeaderBottomScreenY()}).y;
    label->GetNode().SetAnchoredPosition(at);
}

void FpsCounter::BuildView() {
    view = Node::CreateRect("FpsView", &GetNode());
    view->SetActive(false);
    UiKit::MakeOverlayCanvas(view, SortingOrder, false);
    label = UiKit::MakeText(view, "", TextRole::Small, TextAnchor::UpperLeft, Color::White());
    UiFonts::Outline(label, Color::Black().WithAlpha(0.85f), TextRole::Small);
    UiKit::Hang(label->GetNode(), {0, 1}, {Margin, -Margin}, {600, UiFonts::LineHeight(TextRole::Small)});
}

} // namespace Marrowvane
