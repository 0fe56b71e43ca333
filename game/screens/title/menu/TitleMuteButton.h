#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "Engine.h"

namespace Marrowvane {

// Sound on or off, in the upper right corner of a phone's title.
class TitleMuteButton final : public Component {
public:
    static constexpr float HitSize = 150, PlateSize = 120, Margin = 30, DotsToCanvas = 5;

    static TitleMuteButton* Create(Canvas* canvas);  // none when the canvas has one
    void LateUpdate() override;

private:
    void Place();
    void Sync(bool force);
    void OnClick();

    Ref<Image> icon;
    bool shownMuted = false;
    Vec2 placedFor;   // size and safe area of the screen
    Rect placedSafe;
};

} // namespace Marrowvane
