#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"
#include "platform/Moment.h"

#include <functional>
#include <vector>

namespace Marrowvane {

class AscensionSystem;
class SkillTreeSystem;

// Hold the jam pot until its bar is full, and the run ends. A tip tells what the hold does, or how much jam the first time
// takes.
class PotAscend final : public Component {
public:
    static inline Ref<PotAscend> Instance;
    static inline std::function<void()> HoldAction;  // while set, a full hold does this instead …
    static inline Fresh<bool> HoldReady{false};            // … and is possible only then

    static inline Event<> Held;                      // a full hold that nobody else wanted: the run ends
    static inline Event<PointerEvent&> FaceTapped;   // the hamster's

    struct Pictures { Ref<Node> pot, stove, hamster; };
    void Init(AscensionSystem* ascension, SkillTreeSystem* skillTree, Node* jamPot, const Pictures& pictures);
    bool CanAscend() const;
    bool FirstAscensionReady() const;  // only the first one ever needs enough jam for something
    Node* SpotRect();                  // around what is held; none while it isn't there
    Node* Spot() const { return spot; }
    float Progress() const { return progress; }
    void StartAscension();             // what a full hold does

    void Update() override;
    void Disabled() override;

    // Lies on each picture that can be held.
    class Target final : public Component {
    public:
        Ref<PotAscend> owner;
        void PointerEnter(PointerEvent&) override { if (owner) ++owner->hovers; }
        void PointerExit(PointerEvent&) override { if (owner) owner->hovers = std::max(0, owner->hovers - 1); }
        void PointerDown(PointerEvent& event) override { if (owner) owner->Press(event); }
        void PointerUp(PointerEvent& event) override;
        void PointerClick(PointerEvent&) override { if (owner) owner->tapped = true; }
        // A drag that begins here goes nowhere else.
        void PossibleDrag(PointerEvent&) override {}
        void BeginDrag(PointerEvent&) override {}
        void Drag(PointerEvent&) override {}
        void EndDrag(PointerEvent&) override {}
    };

    // Lies on the hamster, which looks out of the pot.
    class Face final : public Component {
    public:
        void PointerClick(PointerEvent& event) override;
    };

private:
    void AddTarget(Node* picture);
    void BuildSpot(Node* hamster);
    void BuildBar(Node* under);
    void Press(const PointerEvent& event);
    static int FingerOf(const PointerEvent& event);
    bool Holds();
    bool WatchTouch(bool able);
    void Fill(float dt);
    void Drain(float dt);
    void PaintBar();
    void UpdateTip();

    Ref<AscensionSystem> ascension;
    Ref<SkillTreeSystem> skillTree;
    Ref<Node> tipAnchor, spot, bar;
    Ref<Image> barFill, frameTouch;  // everything within the frame
    std::vector<Ref<Target>> targets;

    int hovers = 0, pressFinger = -1;  // −1: a mouse
    bool pressed = false, pressSpoiled = false, pressFresh = false, ableShown = false;
    bool tapped = false;  // and not answered yet
    float progress = 0;
    int ticks = 0;  // sounded in this hold

    struct Tip {
        int state = -1;
        std::int64_t value = 0;
        int percent = 0;
        bool operator==(const Tip&) const = default;
    } shownTip;
    double tipAt = 0;
};

} // namespace Marrowvane
