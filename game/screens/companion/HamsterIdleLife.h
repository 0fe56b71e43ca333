#pragma once

#include "Engine.h"
#include "companion/HamsterFrame.h"
#include "kit/Mulberry.h"

#include <array>

namespace Marrowvane {

// What the hamster does while nobody does anything with it: it breathes, an ear twitches, and every half minute or so it hops
// for joy, and a heart or two rise and pop.
class HamsterIdleLife {
public:
    void Build(const HamsterFrame& frame, float pixelsPerUnit, Mulberry& chance);
    bool Built() const { return !cells.empty(); }

    // `seated`: in its pot. `engaged`: something else has the player's ear, so a hop would disturb.
    void Step(bool seated, bool engaged);
    float HopTexels() const;  // how high it is now
    void CancelHop() { hopAt.reset(); }
    void ClearHearts();
    Sprite* Picture(Sprite* breathedIn) const;  // of the seated hamster
    void SetMaterial(Material* material);

private:
    bool Hopping() const { return hopAt.has_value(); }
    void StartHop();
    void Breathe();
    void StepHearts(bool shown);

    HamsterFrame frame;
    HamsterFrame::Cells cells;
    Mulberry* chance = nullptr;

    bool breathedOut = false;
    int twitch = 0;  // which ear
    double nextBreath = 0, twitchUntil = 0, nextTwitch = 0;
    std::optional<double> hopAt;  // when the hop under way began
    double nextHop = 0;

    struct Heart {
        Ref<Image> image, lightDot, pinkDot;
        bool alive = false, big = false;
        double born = 0;
        int dx = 0;
    };
    void Place(Image& image, int x, int y) const;  // in pixels from where hearts begin, y downwards
    void Show(Heart& heart, double age);
    static void Hide(Heart& heart);
    std::array<Heart, 2> hearts;
    Owned<Sprite> bigHeart, smallHeart;
    Vec2 heartOrigin;
};

} // namespace Marrowvane
