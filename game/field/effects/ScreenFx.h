#pragma once

#include "Engine.h"
#include "effects/FxFatigue.h"
#include "effects/ScreenBanner.h"
#include "effects/ScreenToast.h"
#include "text/Hearing.h"
#include "text/Topic.h"

#include <optional>
#include <string>
#include <vector>

namespace Marrowvane {

// The later ones matter more. Those from Unlock on are never small.
enum class BannerPriority {
    HotTime, Legendary, Unlock, Mythic,
    Ascension,  // a ceremony's own: they also stand over the new tree
    Warning,    // what the player would lose: above every window, and in the void
};

// What is said over the whole screen: a flash of light, a banner, a toast. Words wait for each other, and for windows and cards;
// what had to go before it could be read comes again, as long as its moment lasts.
class ScreenFx final : public Component {
public:
    static inline Ref<ScreenFx> Instance;

    float flashDuration = 0.22f, bannerQueueMinGap = 1.7f;  // seconds

    // The peak of its opacity; without a duration the usual one. A weaker one never covers one that still shows.
    void Flash(Color color, float alpha, float duration, FxWeight weight);

    // At once, if nothing hushes it. Whoever shows several in a row replaces his own for good.
    void ShowBanner(const std::string& title, const std::string& subtitle, BannerPriority priority = BannerPriority::HotTime, Topic topic = {});
    void QueueBanner(const std::string& title, const std::string& subtitle, BannerPriority priority, Topic topic = {});
    void ShowToast(const std::string& text, float seconds = ScreenToast::Usual, BannerPriority priority = BannerPriority::Unlock, Topic topic = {});

    bool Speaking() const { return saying.has_value(); }
    bool BannerBusy() const { return saying || !queue.empty(); }  // or something waits
    bool Unheard() const { return !queue.empty() || (saying && !saying->hearing.Done()); }
    bool BannerOutranks(BannerPriority priority) const { return saying && saying->queued && saying->priority > priority; }
    // Whether somebody who announces at a pace of his own may go on.
    bool Free() const;

    void Silence();   // nothing more is seen; what wasn't heard out comes again
    void ClearAll();  // nor that
    // A banner or toast lies on it, or is about to. Every chip on the field stays out of sight until then.
    static bool SpeaksOver(const Node& node);
    // To be called in every frame for what the player has opened to read: nobody talks over it.
    static void GiveWay(const Node& read);

    const ScreenBanner& Banner() const { return banner; }
    float FlashOpacity() const;

    void Created() override;
    void Update() override;

private:
    struct Words {
        Words(std::string title, std::string subtitle, BannerPriority priority, Topic topic, float least = 0);
        std::string title, subtitle;  // a toast has no title
        BannerPriority priority;
        Topic topic;
        float seconds;    // for which they stand
        Hearing hearing;  // goes on when they come again
        bool queued = false;
    };
    void Forget();
    void Wait(Words words, bool first = false);
    void Say(Words words);
    void PumpQueue();
    void Listen(float dt);
    bool Hushed(BannerPriority priority) const;
    void EndRun();
    void EndFlash();

    ScreenBanner banner;
    ScreenToast toast;

    Ref<Canvas> canvas;
    Ref<Image> flash;
    FxFatigue fatigue{2.5f, 4, 0.05f};
    Color flashColor;
    float flashAlpha = 0, flashSeconds = 0.22f;
    double flashStart = Time::LongAgo;

    std::optional<Words> saying;
    std::vector<Words> queue;  // in order of arrival
    double quietUntil = 0;
    Rect read;  // on the screen
    double readAt = Time::LongAgo;
};

} // namespace Marrowvane
