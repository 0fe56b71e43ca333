#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "Engine.h"
#include "boons/BoonCardTouchGate.h"
#include "boons/LegendBoonFx.h"
#include "kit/UiMotion.h"

#include <string>

namespace Marrowvane {

struct BoonDef;

// One card of an offer: its face (BoonCardFace.cpp), how it moves (BoonCardMotion.cpp), and whose finger may pick it.
class BoonCard final : public Component {
public:
    static constexpr Vec2 Size{330, 180};
    static constexpr double InputLock = 0.25;  // seconds after it popped up in which it can't be picked

    // The light behind a legendary card. It lies below all cards, so it is made before them.
    struct Rays {
        Ref<Image> inner, outer;
        static Rays Make(Node* layer, const std::string& label);
        void Show(bool shown) const;
    };
    static BoonCard* Create(Node* layer, const std::string& label, const Rays& rays);

    Event<> OnChosen;  // by a click or a finger

    const BoonDef* Def() const { return def; }
    double PopAt() const { return popAt; }  // real time
    bool Live() const { return live; }      // belongs to the offer and may be picked
    bool Legendary() const;
    bool Hovered() const { return hovered; }
    std::pair<int, int> Fingers() const { return {pressedBy, hoveredBy}; }  // the one that came down on it counts more than one that passes

    // How it comes, and how it goes.
    void Deal(const BoonDef& card, double at, bool best);  // the best of an offer swing more
    void StandThere(const BoonDef& card);                  // at once
    void LeavePicked(const std::optional<LegendBoonFx::Launched>& scene);
    void Drop();
    void Clear();

    void PlaceAt(float x);  // from the middle of the canvas
    bool TitleIsLarge() const { return titleLarge; }
    void NarrowTitle();     // beside cards whose names need narrow letters
    void RefreshRoom();     // what still fits under a limit changes while the card lies there
    bool Animate(double now, float dt);  // false when it isn't there (any more)

    // For the icon's flight into the tray.
    Sprite* IconSprite() const;
    Sprite* CornerSprite() const;
    Vec2 IconOnScreen() const;
    void HideIcon();
    Rect OnScreen() const { return GetNode().WorldRect(); }

    void PointerEnter(PointerEvent& event) override;
    void PointerExit(PointerEvent& event) override;
    void PointerDown(PointerEvent& event) override;
    void PointerUp(PointerEvent& event) override;
    void Disabled() override;

private:
    // The face.
    void Build(const std::string& label);
    void BuildKey(const std::string& label);
    void Fill(const BoonDef& card);
    void FillBody(const std::string& line);
    void FitTitle(bool large);
    float FitEffect();
    bool FitDescription(float top);

    Ref<CanvasGroup> group;
    Ref<Image> plate, glow, band, shine, corner;
    Ref<Node> iconBox;
    Ref<Label> title, effect, description, rarity;
    Ref<Button> button;
    Rays rays;
    const BoonDef* def = nullptr;
    std::string effectLine;
    bool titleLarge = true;

    // Its motion.
    enum class Exit { None, Picked, Struck, Dropped };
    struct Pose {
        float y, alpha, scale = 1, rays = 1;
    };
    void Begin(const BoonDef& card);
    void Settle(double now);
    void Leave(Exit how);
    bool MoveOut(double now, Pose& pose) const;
    void ShowGlow(double now, float dt);
    void Tilt(float dt);
    Vec2 Lean() const;
    void SweepShine(double now);
    void TurnRays(double now, const Pose& pose);

    bool live = false, risen = false;
    double popAt = 0, shineAt = Time::LongAgo, leftAt = Time::LongAgo;
    float baseX = 0, goneAfter = 0, bobPhase = 0;
    Exit exit = Exit::None;
    UiSpring rise, fade, glowing, leanX, leanY;

    // Its pointers.
    void Chosen();
    bool hovered = false, pressed = false;
    int hoveredBy = 0, pressedBy = 0;  // the newest fingers
    BoonCardTouchGate touch;
    std::int64_t touchUpFrame = -1;
    bool explained = false, touchMayPick = false;
};

} // namespace Marrowvane
