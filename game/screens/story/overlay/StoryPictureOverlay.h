#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <functional>
#include <memory>
#include <optional>

namespace Marrowvane {

class StoryFeed;

// Shows one living picture of the story over a black veil, until the player closes it.
class StoryPictureOverlay final : public Component {
public:
    static constexpr int CanvasOrder = 70;

    // One at a time: while there is one, a request is dropped together with its callback. The callback runs once it was closed.
    // As soon as nothing else fills the screen; the game pauses meanwhile.
    static void Reveal(int picture, std::function<void()> closed);
    // At once, above that canvas.
    static void View(int picture, Canvas* above, std::function<void()> closed);

    static void Hurry() { if (active) active->patient = false; }  // one that waits is shown at once

    static bool Busy() { return active; }  // asked for or on screen
    static bool IsOpen() { return active && active->shownAt; }

    // Out of line: the feed is known only there.
    StoryPictureOverlay();
    ~StoryPictureOverlay() override;
    void Update() override;
    void Destroyed() override;

private:
    static void Request(int picture, bool patient, std::function<void()> closed);
    void Build();
    void Fit();
    void TryShow();
    void Fade();
    bool ClosedByPlayer() const;
    void Finish();

    static inline Ref<StoryPictureOverlay> active;

    std::unique_ptr<StoryFeed> feed;
    Ref<Image> dim;
    Ref<RawImage> picture;
    std::function<void()> onClosed;
    bool patient = false;  // waits for a free screen and pauses the game
    double requestedAt = 0;
    std::optional<double> closeAt;
    std::optional<double> shownAt;
};

} // namespace Marrowvane
