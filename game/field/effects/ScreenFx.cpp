/*
 * Decides which words may use the one banner and the one toast, and runs the flash beside them.
 * Words are said at once by ShowBanner or wait in a queue of at most eight; each Update drops what
 * is out of date, follows what is being said and then lets the strongest in the queue speak. Say
 * is the one place that starts words and fills saying, while Silence takes them down and puts back
 * what was not heard out.
 */
#include "effects/ScreenFx.h"

#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "platform/GameSettings.h"
#include "platform/Moment.h"
#include "run/AscensionSystem.h"

namespace Marrowvane {

namespace {
constexpr int SortingOrder = 60, AboveWindows = 64;
constexpr std::size_t LongestQueue = 8;
constexpr double Calm = 1;  // after a window or a card has closed: another one may follow
}

void ScreenFx::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &ScreenFx::EndRun);
    canvas = Canvas::Make("ScreenFxCanvas", SortingOrder, &GetNode());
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
    toast.Step(Time::RealDelta());
    Forget();
    Listen(Time::RealDelta());
    PumpQueue();
}

void ScreenFx::ClearAll() {
    EndFlash();
    // Silence may put words back into the queue, so the queue is cleared after it.
    Silence();
    queue.clear();
}

// The next run tells what this one had no time for.
void ScreenFx::EndRun() {
    EndFlash();
    Silence();
}

bool ScreenFx::SpeaksOver(const Node& node) {
    const auto at = [&](const auto& words) { return words.Place().Overlaps(node.WorldRect()); };
    if (!Instance) return false;
    // Waiting words count as soon as the quiet is over, at the place where the latest banner
    // stood.
    const bool soon = !Instance->queue.empty() && Time::Real() >= Instance->quietUntil;
    return ((Instance->banner.Shown() || soon) && at(Instance->banner)) || (Instance->toast.Shown() && at(Instance->toast));
}

// --- Flashes ---

void ScreenFx::EndFlash() {
    flashStart = Time::LongAgo;
    flashColor = Color::White();
    flash->SetColor(flashColor.WithAlpha(0));
}

float ScreenFx::FlashOpacity() const {
    // Falls with the square of the time left: halfway through, a quarter of the peak remains. The
    // lower bound keeps a duration of 0 from dividing by zero.
    const auto left = float(1 - (Time::Real() - flashStart) / double(std::max(flashSeconds, 0.01f)));
    return left > 0 ? left * left * flashAlpha : 0;
}

void ScreenFx::Flash(Color color, float alpha, float duration, FxWeight weight) {
    if (GameSettings::ReduceFlashing()) return;
    alpha = fatigue.Tire(alpha, weight);
    // Compared with what still shows, not with the old peak: a flash of 0.8 is down to 0.2 at half
    // its time, so one of 0.3 replaces it.
    if (alpha <= 0 || alpha < FlashOpacity()) return;
    flashColor = color;
    flashAlpha = alpha;
    flashStart = Time::Real();
    flashSeconds = duration > 0 ? duration : flashDuration;
}

// --- Words ---

ScreenFx::Words::Words(std::string title, std::string subtitle, BannerPriority priority, Topic topic, float least)
    : title(std::move(title)), subtitle(std::move(subtitle)), priority(priority), topic(topic) {
    // Through this, because the parameters of the same names have been moved from.
    const float reading = Hearing::Seconds(this->title + this->subtitle);
    seconds = std::max(least, reading);
    // Counts as heard before its time is up: with 2 seconds of reading and at least 6 on the
    // screen, after 3.
    hearing = Hearing(std::max(reading, least / 2));
}

void ScreenFx::ShowBanner(const std::string& title, const std::string& subtitle, BannerPriority priority, Topic topic) {
    if (Hushed(priority)) return QueueBanner(title, subtitle, priority, topic);
    // Words from the queue go back there if they weren't heard out. A banner shown directly is
    // overwritten in Say and doesn't return.
    if (saying && saying->queued) Silence();
    Say({title, subtitle, priority, topic});
}

void ScreenFx::QueueBanner(const std::string& title, const std::string& subtitle, BannerPriority priority, Topic topic) {
    Wait({title, subtitle, priority, topic});
}

void ScreenFx::ShowToast(const std::string& text, float seconds, BannerPriority priority, Topic topic) {
    if (!text.empty()) Wait({"", text, priority, topic, seconds});
}

// What speaks of a moment that is over goes, and never comes again.
void ScreenFx::Forget() {
    std::erase_if(queue, [](const Words& words) { return words.topic.Over(); });
    if (!saying || !saying->topic.Over()) return;
    // Without this, Silence would put it back into the queue.
    saying->hearing = Hearing();
    banner.Leave();
    toast.Leave();
}

// A full queue lets its weakest go, the oldest of them first, unless the new one is weaker still.
void ScreenFx::Wait(Words words, bool first) {
    const auto warns = [](const Words& each) { return each.priority == BannerPriority::Warning; };
    // One warning waits at a time; a further one is dropped, even if Silence hands it back.
    if (warns(words) && std::ranges::any_of(queue, warns)) return;
    words.queued = true;
    if (queue.size() >= LongestQueue) {
        const auto weakest = std::ranges::min_element(queue, {}, &Words::priority);
        if (words.priority < weakest->priority) return;
        queue.erase(weakest);
    }
    queue.insert(first ? queue.begin() : queue.end(), std::move(words));
}

void ScreenFx::PumpQueue() {
    if (queue.empty()) return;
    // Among equals the first in the queue is taken, so words put back at the front go before later
    // ones of their rank.
    const auto strongest = std::ranges::max_element(queue, {}, &Words::priority);
    // Pushed on in each frame while the strongest is hushed, so the queue speaks again a second
    // after that has ended.
    if (Hushed(strongest->priority)) quietUntil = Time::Real() + Calm;
    // The gap counts from the start of the last banner, not from its end.
    if (saying || Time::Real() < quietUntil || Time::Real() - banner.ShownAt() < double(bannerQueueMinGap)) return;
    Words next = std::move(*strongest);
    queue.erase(strongest);
    Say(std::move(next));
}

void ScreenFx::Say(Words words) {
    // Set with each new words, so the canvas drops below the windows again after a warning.
    canvas->order = words.priority == BannerPriority::Warning ? AboveWindows : SortingOrder;
    toast.Hide();  // the newer words count
    if (words.title.empty()) toast.Show(words.subtitle, banner.fromTop, words.seconds);
    else if (!banner.Show(words.title, words.subtitle, words.priority > BannerPriority::Legendary, words.seconds))
        toast.Show(words.subtitle, banner.fromTop, std::max(words.seconds, ScreenToast::Usual));
    saying = std::move(words);
}

void ScreenFx::Listen(float dt) {
    constexpr float longestStep = 1 / 30.f;
    if (!saying) return;
    // Comes before the test for hidden words, so that what is cut off returns to the queue and
    // isn't taken for finished.
    if (Hushed(saying->priority)) return Silence();
    if (!banner.Shown() && !toast.Shown()) return saying.reset();
    saying->hearing.Seen(std::min(dt, longestStep));
    // A warning's toast moves to the screen's edge while something hushes ordinary words.
    toast.Raise(saying->priority == BannerPriority::Warning && Hushed(BannerPriority::Legendary));
}

void ScreenFx::Silence() {
    banner.Hide();
    toast.Hide();
    // Goes to the front and keeps what was already heard, so it needn't be read from the start.
    if (saying && !saying->hearing.Done()) Wait(std::move(*saying), true);
    saying.reset();
}

// --- Who comes first ---

bool ScreenFx::Hushed(BannerPriority priority) const {
    constexpr double still = 0.1;
    // Minimised, even warnings wait. Otherwise a warning yields just to a ceremony that covers it,
    // and the rest also to what GiveWay named within the last 0.1 seconds, if it reaches into the
    // banner's zone.
    if (Moment::Is(Moment::Minimised)) return true;
    if (priority == BannerPriority::Warning) return Moment::CeremonyCovers();
    return Moment::Hushed(priority == BannerPriority::Ascension) || (Time::Real() - readAt < still && read.Overlaps(banner.Zone()));
}

bool ScreenFx::Free() const {
    // A banner shown directly doesn't stand in the way, unless it is of Ascension rank.
    return queue.empty() && !(saying && (saying->queued || saying->priority == BannerPriority::Ascension)) && !Hushed(BannerPriority::Legendary);
}

void ScreenFx::GiveWay(const Node& node) {
    if (!Instance) return;
    Instance->read = node.WorldRect();
    Instance->readAt = Time::Real();
}

} // namespace Marrowvane
