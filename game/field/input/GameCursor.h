#pragma once

#include "Engine.h"

#include <array>

namespace Engine {
class Texture;
}

namespace Marrowvane {

// The pointing hand of the mouse: it wiggles over what can be clicked, presses, lifts what hangs from it, and holds the sickle
// at a harvest. Touch play has none.
class GameCursor final : public Component {
public:
    static constexpr int ExecutionOrder = 10000;  // after everything that may hide it or change what lies under it
    static inline Ref<GameCursor> Instance;
    static inline bool Hidden = false;          // as long as no popup needs it
    static inline bool Lifting = false;         // something hangs between its fingers: it comes from above
    static inline bool OverActionable = false;  // the pointer rests on something that can be clicked

    static void SetHarvest(Texture* image, Vec2 hotspot);  // replaces the hand; none gives it back
    static void Boot();
    static void ResetStatics();

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void LateUpdate() override;
    void Focused(bool focused) override;

private:
    static bool IsActionable(Node* node);
    void Show(bool visible);
    void Refresh(bool pressed);
    void Apply(Texture* image, Vec2 hotspot);

    std::array<Ref<Texture>, 4> normal;
    Ref<Texture> pressedImage, liftingImage, harvest;
    Vec2 harvestHotspot;
    bool wasPressed = false, wasActionable = false, focused = true, touchPlay = false, hidden = false;
    double stateStarted = 0;

    // What the system shows, so that it is told only of changes.
    struct Look {
        std::int64_t image = 0;
        Vec2 hotspot;
        bool software = false, valid = false;
    } applied;
};

} // namespace Marrowvane
