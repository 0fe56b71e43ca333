#include "effects/ScreenFx.h"

#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "platform/GameSettings.h"
#include "platform/Moment.h"
#include "run/AscensionSystem.h"

namespace Marrowvane {

namespace {
constexpr int SortingOrder = 60;
constexpr std::size_t LongestQueue = 8;
}

void ScreenFx::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &ScreenFx::ClearAll);
    Canvas* canvas = Canvas::Make("ScreenFxCanvas", SortingOrder, &GetNode());
    canvas->takesPointers = false;
    flash = UiKit::MakeImage(&canvas->GetNode(), "Flash", nullptr, Color::White().WithAlpha(0));
    flash->GetNode().Stretch();
    banner.Build(&canvas->GetNode());
    toast.Build(&canvas->GetNode());
    UiScale::InsetsChanged.Add(this, [this] { banner.Fit(); });  // when the field is measured
}

void ScreenFx::Update() {
    flash->SetColor(flashColor.WithAlpha(FlashOpacity()));
    banner.Step(Time::RealDelta());
    PumpQueue();
    toast.Step(Time::RealDelta());
}

void ScreenFx::ClearAll() {
    flashStart = Time::LongAgo;
    flashColor = Color::White();
    flash->SetColor(flashColor.WithAlpha(0));
    banner.Hide();
    toast.Hide();
    queue.clear();
}

bool ScreenFx::SpeaksOver(const Node& node) {
    const auto at = [&](const auto& words) { return words.Place().Overlaps(node.WorldRect()); };
    return Instance && ((Instance->BannerBusy() && at(Instance->banner)) || (Instance->toast.Shown() && at(Instance->toast)));
}

// --- Flashes ---

float ScreenFx::FlashOpacity() const {
    const auto left = float(1 - (Time::Real() - flashStart) / double(std::max(flashSeconds, 0.01f)));
    return left > 0 ? left * left * flashAlpha : 0;
}

void ScreenFx::Flash(Color color, float alpha, float duration, FxWeight weight) {
    if (GameSettings::ReduceFlashing()) return;
    alpha = fatigue.Tire(alpha, weight);
    if (alpha <= 0 || alpha < FlashOpacity()) return;
    flashColor = color;
    flashAlpha = alpha;
    flashStart = Time::Real();
    flashSeconds = duration > 0 ? duration : flashDuration;
}

// --- Banners ---

void ScreenFx::ShowBanner(const std::string& title, const std::string& subtitle, bool important) {
    fromQueue = false;
    if (!banner.Show(title, subtitle, important)) ShowToast(subtitle);
    else if (toast.Shown() && toast.Place().Overlaps(banner.Place())) toast.Hide();  // the newer words count
}

// A full queue lets its weakest go, the oldest of them first, unless the new one is weaker still.
void ScreenFx::QueueBanner(const std::string& title, const std::string& subtitle, BannerPriority priority) {
    if (queue.size() >= LongestQueue) {
        const auto weakest = std::ranges::min_element(queue, {}, &Queued::priority);
        if (priority < weakest->priority) return;
        queue.erase(weakest);
    }
    queue.push_back({title, subtitle, priority});
}

// Banners wait while the player reads a window.
void ScreenFx::PumpQueue() {
    if (queue.empty() || Moment::OverTree()) return;
    if (banner.Shown() || Time::Real() - banner.ShownAt() < double(bannerQueueMinGap)) return;
    const auto strongest = std::ranges::max_element(queue, {}, &Queued::priority);
    const Queued next = *strongest;
    queue.erase(strongest);
    ShowBanner(next.title, next.subtitle, next.priority > BannerPriority::Legendary);
    fromQueue = true;
    shownPriority = next.priority;
}

} // namespace Marrowvane
