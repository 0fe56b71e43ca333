#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"

namespace Marrowvane {

// The studio's logo, once at the start of the program: it comes out of the black and leaves with it. A press cuts it short.
// Phones are switched to and from all day; there it shows at most every six hours.
class BootLogo final : public Component {
public:
    static constexpr int SortingOrder = 32750, LogoWidth = 128, LogoHeight = 72;
    static constexpr float FadeIn = 0.5f, Hold = 1.2f, FadeOut = 0.5f, Lift = 0.35f, SkipAfter = 0.25f;
    static constexpr const char* MobileLastShownKey = "mobile.bootLogo.lastShownUtcTicks";
    static constexpr std::int64_t MobileSkipHours = 6;

    static bool Showing() { return instance; }
    static double GoneAt() { return Showing() ? Time::Real() : goneAt; }
    static bool IsAutomation();  // a run that nobody watches
    static void Boot();
    static void ResetStatics() {
        shownThisRun = false;
        goneAt = Time::LongAgo;
    }

    static bool RecentlyShown(std::int64_t lastTicks, std::int64_t nowTicks, std::int64_t hours);
    static bool ShouldSkip(bool isMobile);
    static void MarkShown(bool isMobile);
    static float LogoAlpha(float clock);
    static float BackdropAlpha(float clock);
    static float SkippedClock(float clock);  // where a press leads: the logo fades from the brightness that it has

    void Build(Texture* picture);
    void Update() override;
    void Destroyed() override { goneAt = Time::Real(); }

private:
    void Place();
    bool SkipPressed() const;

    static inline Ref<BootLogo> instance;
    static inline bool shownThisRun = false;
    static inline double goneAt = Time::LongAgo;
    Ref<Image> backdrop;
    Ref<RawImage> logo;
    float clock = 0;
    bool fingerMarked = false;
    int liftMark = -1;  // the finger that was down before there was anything to skip
    Vec2 placedFor;
};

} // namespace Marrowvane
