#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "hud/PotAscend.h"

namespace Marrowvane {

class AscensionSystem;
class LevelController;
class SkillTreeSystem;

// The strip beside the field: the jam pot with its hamster, the garden's shelf, and a place for the boons. It shows how far the
// jam goes towards the next goal, what the half eaten fruit would add to it, and when it pays to begin anew.
class KitchenStripController final : public Component {
public:
    static constexpr Color JamColor{1, 0.69f, 0.74f};  // of amounts of jam, everywhere
    static constexpr const char* TrayName = "BoonTray";
    static constexpr float TrayWidth = 240, TrayHeight = 150, ShelfHeight = 522, PotHeight = 225;

    // What the scene sets.
    Ref<AscensionSystem> ascension;
    Ref<SkillTreeSystem> skillTree;
    Ref<Node> jamPot, shelf;
    Ref<Node> jamCounter;  // over the pot: its jar and the way to the next goal hop together
    PotAscend::Pictures pictures;  // of the pot, as far as it can be held
    float artHeight = 0;           // of pot and hamster together
    Ref<Canvas> hostCanvas;  // of the other status displays, where this strip has a canvas of its own

    // The canvas of the other status displays, wherever the strip itself hangs.
    Canvas* HostCanvas() const { return hostCanvas ? hostCanvas.Get() : GetNode().GetCanvas(); }
    float FitScale() const { return fitScale; }      // of its blocks, where they are too high for the screen
    float TrayBottom() const { return trayBottom; }  // of the boons' place, from the strip's lower edge

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Update() override;

private:
    void BuildParts();
    void LayOut();
    void Refresh();
    void PlaceCaption();
    void RefreshPending();
    std::int64_t CheapestNextNodeCost() const;
    void ShowWay();

    Ref<Label> targetText;
    Ref<Image> jamIcon, way, held, promised;  // the way to the goal: its track, what is held, and with the bitten fruit
    float fitScale = 1, trayBottom = 24, fittedHeight = -1, jamTop = 0;

    std::int64_t target = 0, ifAscend = 0;  // jam that the next goal costs, and that an ascension would leave
    double pendingAt = 0;
    std::int64_t shownWall = -1;
    int shownPercent = -1;
    bool shownSignal = false, signalOn = false, full = false;
};

} // namespace Marrowvane
