#pragma once

#include "Engine.h"
#include "effects/FxFatigue.h"
#include "effects/ScreenBanner.h"
#include "effects/ScreenToast.h"

#include <string>
#include <vector>

namespace Marrowvane {

// The later ones matter more.
enum class BannerPriority { HotTime, Legendary, Unlock, Mythic, Ascension };

// What is said over the whole screen: a flash of light, a banner, a toast.
class ScreenFx final : public Component {
public:
    static inline Ref<ScreenFx> Instance;

    float flashDuration = 0.22f, bannerQueueMinGap = 1.7f;  // seconds

    // The peak of its opacity; without a duration the usual one. A weaker one never covers one that still shows.
    void Flash(Color color, float alpha, float duration, FxWeight weight);

    void ShowBanner(const std::string& title, const std::string& subtitle, bool important = false);  // now
    void QueueBanner(const std::string& title, const std::string& subtitle, BannerPriority priority);
    bool BannerBusy() const { return banner.Shown() || !queue.empty(); }
    bool BannerOutranks(BannerPriority priority) const { return banner.Shown() && fromQueue && shownPriority > priority; }
    void ShowToast(const std::string& text, float seconds = ScreenToast::Usual) { toast.Show(text, banner.fromTop, seconds); }
    void ClearAll();
    // A banner or toast lies on it, or is about to. Every chip and tip on the field stays out of sight until then.
    static bool SpeaksOver(const Node& node);

    const ScreenBanner& Banner() const { return banner; }
    float FlashOpacity() const;

    void Created() override;
    void Update() override;

private:
    void PumpQueue();

    ScreenBanner banner;
    ScreenToast toast;

    Ref<Image> flash;
    FxFatigue fatigue{2.5f, 4, 0.05f};
    Color flashColor;
    float flashAlpha = 0, flashSeconds = 0.22f;
    double flashStart = Time::LongAgo;

    struct Queued {
        std::string title, subtitle;
        BannerPriority priority;
    };
    std::vector<Queued> queue;  // in order of arrival
    bool fromQueue = false;
    BannerPriority shownPriority{};
};

} // namespace Marrowvane
