#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "kit/UiMotion.h"
#include "text/UiFonts.h"

#include <string_view>

namespace Marrowvane {

class PixelOutline;

// A title in large letters over the upper part of the field, with a line below it. It rises, stays until it can be read and
// goes. One that follows another closely is smaller, unless it is important.
class ScreenBanner {
public:
    // Sizes are shares of the screen's height.
    float fontScreen = 0.07f, subFontScreen = 0.032f, fromTop = 0.24f;
    Color ink{1, 0.85f, 0.3f}, outline{0.16f, 0.08f, 0.13f};

    void Build(Node* canvas);
    // For so many seconds at least. Answers whether the subtitle found room; without it the title stands alone.
    bool Show(std::string_view title, std::string_view subtitle, bool important, float seconds);
    bool Fit();  // to the screen as it is now; answers as Show does
    void Step(float dt);
    void Leave() { elapsed = std::max(elapsed, stays); }  // as if its time were over
    void Hide();
    bool Shown() const { return root && root->ActiveSelf(); }
    bool Lite() const { return lite; }
    double ShownAt() const { return shownAt; }
    Rect Place() const { return plate->WorldRect(); }  // on the screen, of the latest one
    Rect Zone() const;  // where any of them and a toast below it may stand

private:
    float Room() const;
    float Write(Label& text, PixelOutline& rim, TextRole role, float height);
    void LayOut(float titleSize, float subSize, float texel);
    void Move();

    Ref<Node> root, strip, plate;
    Ref<CanvasGroup> group;
    Ref<Label> title, sub;
    Ref<PixelOutline> titleRim, subRim;
    Ref<MotionOffset> plateMotion;

    UiSpring rise{SpringPreset::Chew}, fade{SpringPreset::Snap, 1}, lift{SpringPreset::Snap};
    Vec2 base;          // in pixels
    float texel = 3, elapsed = 0, stays = 0;
    bool lite = false, leaving = false;
    std::int64_t shownFrame = -1;
    double shownAt = Time::LongAgo;
};

} // namespace Marrowvane
