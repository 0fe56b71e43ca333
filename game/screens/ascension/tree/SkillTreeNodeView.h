#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "ascension/tree/TreeGraph.h"
#include "input/Usable.h"
#include "kit/UiMotion.h"

#include <array>
#include <optional>
#include <vector>

namespace Marrowvane {

struct TreeNodeDef;

// A node of the skill tree on its screen: a plate in a socket with a picture, its rank, its price, and how near the player is
// to affording it. It shows what it is told and moves by itself; it decides nothing.
// Its pieces are made when it is first seen, so that a young tree costs little.
class SkillTreeNodeView final : public Usable {
public:
    using State = TreeNodeState;
    static constexpr float PastScale = 0.8f;
    static constexpr Color FrameAffordable{0.48f, 0.88f, 0.65f};

    static SkillTreeNodeView* Build(Node* parent, const TreeNodeDef& def, float size);

    const TreeNodeDef& Def() const { return *def; }
    State Current() const { return state; }
    int Level() const { return level; }
    bool CanUse() const override { return CanPurchase(); }
    bool CanPurchase() const { return ActiveAndEnabled() && state == State::Open && affordable; }

    // A refresh, in this order.
    void Refresh(State newState, int newLevel, bool sproutOk);
    void SetAffordable(bool value, bool visualNext, double progress);  // the next rank changes how things look; jam ÷ cost
    void SetPrice(std::int64_t cost, std::int64_t jam, bool show);
    bool SproutQueued() const { return sproutQueued; }  // it appears, and waits to hear when
    void SetSproutDelay(float delay);
    double SproutStart() const { return sproutStart; }

    void SetHovered(bool value);
    void Punch(float delay);  // bought, or looked for
    void Deny(bool strong);

    Event<SkillTreeNodeView*> OnClicked, OnPressed, OnHoverEnter, OnHoverExit;
    int EventTouchId() const { return eventTouchId; }  // of the last press or click; −1 for the mouse
    static int TouchIdOf(const PointerEvent& event);

    void Update() override;
    void Disabled() override;
    void PointerClick(PointerEvent& event) override;
    void PointerDown(PointerEvent& event) override;
    void PointerUp(PointerEvent& event) override;
    void PointerEnter(PointerEvent& event) override;
    void PointerExit(PointerEvent& event) override;

private:
    // A short text on a dark pill that is as wide as it needs.
    struct Pill {
        Ref<Image> plate;
        Ref<Label> text;
        void Show(bool shown) { if (plate) plate->GetNode().SetActive(shown); }
        void Write(std::string_view value);
    };

    // Building (SkillTreeNodeBuild.cpp).
    void BuildLooks();
    void BuildIcon();
    void AddIcon(Graphic* part);
    void AddCorner(Sprite* badge);
    Pill MakePill(std::string name, Vec2 anchor, Vec2 pivot, Vec2 position, Color ink);
    void BuildGauge();
    void BuildSparks();

    void SetIconTint(Color tint);
    void StartSprout();
    void ShowRank();
    void FillGauge(double progress);
    void RetargetLift();

    // A frame.
    bool Idle(double now) const;
    bool Breathing(double now) const;
    void FirePunch(double now);
    void ApplyPunch();
    void ApplyFrameColor(double now);
    void ApplySparks(double now);
    void ApplyScale(double now, float dt);
    void ApplyPlace(double now);
    void SetScale(float body, float rest);

    const TreeNodeDef* def = nullptr;
    float size = 72;

    // What it is made of. All that moves hangs on the body.
    Ref<Node> body;
    Ref<Image> shadow, frame, plate, gauge, gaugeFill, buyDot, bracket, star;
    std::vector<Ref<Graphic>> icon;  // the picture and its badge, or a letter
    Pill price, rank;
    std::array<Ref<Image>, 4> sparks;
    Ref<MotionOffset> plateFx, frameFx;
    std::vector<Ref<MotionOffset>> iconFx;

    // What it was told.
    State state = State::Hidden;
    int level = 0, eventTouchId = -1;
    bool known = false;  // it was told at all
    bool affordable = false, hovered = false, pressed = false, priceOn = false;
    Color frameTint;
    float gaugeRatio = -1;
    std::int64_t priceShown = -1;
    int priceBand = -1;

    // How it moves.
    UiSpring lift{SpringPreset::Pop}, glow{SpringPreset::Snap}, juice{SpringPreset::Juice}, sproutSpring{SpringPreset::Pop};
    double affordableSince = Time::LongAgo, punchStart = Time::LongAgo, denyStart = Time::LongAgo, sproutStart = Time::LongAgo;
    std::optional<double> punchAt;
    float denyAmplitude = 0, kickSign = 1;
    bool sprouting = false, sproutSounded = true, sproutQueued = false;
    bool restApplied = false;  // it shows itself at rest: nothing to do until something changes
};

} // namespace Marrowvane
