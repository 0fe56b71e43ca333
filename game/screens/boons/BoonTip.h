#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "kit/UnfoldingPlate.h"

#include <string>
#include <vector>

namespace Marrowvane {

struct BoonDef;

// The tip of one boon. One that the player owns tells what all its cards do now; one on offer explains what its card has no
// room for. It also answers what the whole interface asks: does a window cover the field?
class BoonTip final : public Component {
public:
    static inline Ref<BoonTip> Instance;
    static constexpr int SortingOrder = 59;
    static constexpr Color LiveInk{1, 0.95f, 0.86f}, DetailInk{0.84f, 0.81f, 0.74f};

    static bool IsCovered();

    // `live`: of an owned boon. Who asks with one of them never closes a tip of the other.
    static void Show(const BoonDef* def, bool live);
    static void Hide();
    static void Hide(bool live) { if (IsShowing(live)) Hide(); }
    static bool IsShowing(bool live);
    static bool Visible() { return Instance && Instance->plate.Open(); }
    static void Ensure();

    // Texts that the tip and the list share.
    static std::string Terms(const BoonDef& def);   // the game's own words in it, explained
    static std::string LiveText(const BoonDef& def);  // what the owned cards do now; may be empty
    static std::vector<std::string> AllTexts();  // to make the glyphs ahead

    void Created() override;
    void Update() override;

private:
    struct Subject {
        const BoonDef* def = nullptr;
        bool live = false;
        bool operator==(const Subject&) const = default;
    };
    void Build();
    void Ask(Subject wanted);
    void Reveal(Subject wanted);
    bool ShowLines();
    void ShowLive();
    void Place();
    void FitWidth(Vec2 room);
    void HideNow();
    float Scale() const;

    Ref<Canvas> mainCanvas, canvas;
    Ref<Node> panel;
    UnfoldingPlate plate;
    Ref<Label> nameText, effectText, liveText, detailText, termsText, ownedText;
    Subject shown, pending;
    double showAt = 0, nextPollAt = 0;
    Vec2 placedFor;  // the screen's size
};

} // namespace Marrowvane
