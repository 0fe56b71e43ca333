#pragma once
#include "engine/canvas/Controls.h"
#include "engine/canvas/Graphic.h"
#include "Engine.h"

namespace Marrowvane {

enum class SpringPreset { Snap, Pop, Chew, Juice, Roll, Glide };

// How much the interface may swing, and the springs that move it.
struct UiMotion {
    static constexpr float Texel = 3;  // canvas units

    static bool Off();      // everything jumps to its end
    static bool Reduced();  // reduced or off
    // The nearest whole texel.
    static float Snap(float canvasUnits) { return std::floor(canvasUnits / Texel + 0.5f) * Texel; }
    static Vec2 Snap(Vec2 at) { return {Snap(at.x), Snap(at.y)}; }
    static float SnapDown(float canvasUnits) { return std::floor(canvasUnits / Texel) * Texel; }
    static float SnapUp(float canvasUnits) { return std::ceil(canvasUnits / Texel) * Texel; }

    // One exact step of a damped spring: x' = target + (x − target) pp + v pv, v' = (x − target) vp + v vv.
    struct Step { float pp, pv, vp, vv; };
    static const Step& Coefficients(SpringPreset preset, float dt);
    static Step Compute(float w, float z, float dt);

    // How far springs move on in this frame: after a long one they don't leap.
    static float FrameStep() { return Time::RealStep(1 / 30.f); }

    // One element has the stage for some seconds; decorative kicks elsewhere are halved.
    static void ClaimProtagonist(float seconds);
    static float Impulse(bool protagonist = false);
    static void ResetStatics();
};

// A value that swings to its target.
struct UiSpring {
    float Value = 0, Velocity = 0, Target = 0;
    SpringPreset Preset = SpringPreset::Snap;

    UiSpring() = default;
    explicit UiSpring(SpringPreset preset, float value = 0) : Value(value), Target(value), Preset(preset) {}
    bool Resting() const { return std::abs(Value - Target) < 0.001f && std::abs(Velocity) < 0.01f; }
    void Kick(float velocity) { Velocity += velocity; }
    void SnapToTarget() { Value = Target; Velocity = 0; }
    float Step(float dt);             // by the player's motion setting
    float Step(float dt, int motion);  // 0 full, 1 reduced, 2 off
};

// Moves, squashes, widens and brightens a graphic's mesh without touching its layout.
class MotionOffset final : public MeshEffect {
public:
    bool IsText() const;
    void Set(Vec2 newOffset, float newTopInset, float newBrighten, float newSideOutset);
    void Set(Vec2 newOffset, float newTopInset, float newBrighten) { Set(newOffset, newTopInset, newBrighten, sideOutset); }
    // A second offset that belongs to an enclosing button.
    void SetOuter(Vec2 value);
    Vec2 Offset() const { return offset + outer; }
    void Modify(MeshBuilder& mesh) override;

private:
    Vec2 offset, outer;
    float topInset = 0, brighten = 0, sideOutset = 0;
};

// Knows whether a button is under the pointer and pressed. Whoever derives from it shows that.
class ButtonFeel : public Component {
public:
    bool Live() const { return !control || control->Interactable(); }

    void PointerEnter(PointerEvent&) override;
    void PointerExit(PointerEvent&) override;
    void PointerDown(PointerEvent& event) override;
    void PointerUp(PointerEvent& event) override;

protected:
    virtual void Retarget() = 0;  // any of it changed
    virtual void Land() = 0;      // a press shows at once; only the release springs
    virtual void Clicked() {}

    Ref<Control> control;
    UiSpring lift{SpringPreset::Pop}, glow{SpringPreset::Snap};
    bool hover = false, pressed = false, dirty = false;
};

// Lets a button lift under the pointer, sink under the press and spring back.
class PressFeel final : public ButtonFeel {
public:
    static constexpr float HoverLiftTexels = 2, PressSinkTexels = 1, PressSquashTexels = 1, HoverBrighten = 0.12f;

    // `visual` is the node whose graphics move; none: the pressed one itself.
    static PressFeel* Attach(Node* node, Node* visual = nullptr);
    void Collect();  // again after graphics were added

    void Update() override;
    void Disabled() override;

private:
    void Retarget() override;
    void Land() override;
    void Apply();

    std::vector<Ref<MotionOffset>> targets, nested;  // nested ones belong to a button inside this one
    Ref<Node> visualRoot;
    UiSpring squash{SpringPreset::Pop};
    bool collected = false;
};

// Pops a node up from nothing, a little past its size.
class PopIn final : public Component {
public:
    float seconds = 0.34f;
    void Play();
    void Update() override;

private:
    double start = Time::LongAgo;
};

// Slides a rectangle sideways.
class SpringSlide final : public Component {
public:
    void To(float targetX);  // jumps the first time and while hidden
    void Update() override;

private:
    UiSpring x{SpringPreset::Pop};
    bool placed = false;
};

} // namespace Marrowvane
