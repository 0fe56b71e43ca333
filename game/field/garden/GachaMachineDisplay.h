#pragma once

#include "engine/canvas/Controls.h"
#include "Engine.h"
#include "garden/GachaCapsulePhysics.h"
#include "garden/GachaMachineParts.h"
#include "kit/UiMotion.h"

#include <array>
#include <optional>

namespace Marrowvane {

// Makes a picture of the ticket machine come alive: capsules tumble in its glass, it gives way when it is jostled or fed, and
// its crank sways, waits for a hand, or is turned by a pull. Places in its art are pixels of 48 × 48 from the lower left.
class GachaMachineDisplay final : public Component {
public:
    static constexpr float ArtSize = 48;

    // None unless the image shows the machine. A clickable one is jostled by a tap anywhere on it.
    static GachaMachineDisplay* Attach(Image* body, bool clickable);

    // The crank can be pulled. Live means that there is something to pull.
    void EnableHandleButton();
    void SetHandleLive(bool value);
    Event<> HandlePulled, HandleDenied;

    // What happens to it.
    void BounceTickets(int count);    // they fell in
    void KickCapsules(float strength);  // 0 to 1
    void Jostle(float direction);       // −1 to 1

    // While a pull is shown, the machine stands as it is told.
    struct Pose {
        float handle = 0, handleSpeed = 0;  // clockwise
        float squash = 0, tilt = 0;
        float age = -1;                     // seconds since the pull began
    };
    void SetPresentationActive(bool active);
    void SetPresentationPose(const Pose& given) { pose = given; }
    void ResetPresentation();
    const UiSpring& Handle() const { return handleSpring; }
    const UiSpring& Squash() const { return squashSpring; }

    Vec2 ArtPointIn(const Node& target, Vec2 artPoint) const;  // in the target's own space
    Sprite* CapsuleSprite(int index) const;                    // their colours take turns

    void LateUpdate() override { Tick(Time::RealDelta()); }
    void Tick(float unscaledDelta);
    void Disabled() override;

private:
    class HandleInput;
    void Build(Image* image, bool clickable);
    void BuildCapsules();
    GachaMachinePartImage* MakePart(Node* parent, std::string name, Sprite* sprite);

    // The crank under the pointer.
    void Press();
    void Click();

    // Every frame.
    void StepSprings(float dt);
    void FeelTickets();
    float HandleTarget() const;
    void LayOut();
    void ApplyBodyPose(float tilt, float squash, float lift);
    void ShowHandle(float angle);
    void ShowRings(float angle);
    void ShowGhosts(float angle);

    Ref<Image> body, hit, handleHit;
    Ref<Node> motionRoot, glass;
    Ref<GachaMachinePartImage> backWall;
    std::array<Ref<GachaMachinePartImage>, 6> capsules;
    std::array<Owned<Sprite>, 4> frames;
    Ref<GachaMachinePartImage> handle, ring, flashRing;
    std::array<Ref<GachaMachinePartImage>, 2> ghosts;
    Ref<Sprite> handleArt;
    const GachaHandleArt* art = nullptr;  // with the handle's button
    std::optional<GachaCapsulePhysics> physics;

    UiSpring wobble{SpringPreset::Pop}, bounce{SpringPreset::Pop}, handleSpring{SpringPreset::Chew}, squashSpring{SpringPreset::Pop};
    Pose pose;
    bool presenting = false, live = false, hover = false, held = false, armed = false, settled = false;
    int pendingTickets = 0;
    double clock = 0, heldAt = 0;

    // Where the art lies in the parent's space, found anew in every frame.
    Vec2 origin, scale;
    Vec2 At(Vec2 artPoint) const { return origin + artPoint * scale; }
};

} // namespace Marrowvane
