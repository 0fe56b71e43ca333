#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "ascension/tree/TreeGraph.h"
#include "kit/UiMotion.h"

#include <optional>
#include <vector>

namespace Marrowvane {

class AscensionSystem;
class CounterText;
class SkillTreeNodeView;
class SkillTreeSystem;
class TreeCamera;
class TreeControlBar;
class TreeDialog;
class TreeHeader;
class TreeLinkUI;
class TreeOpenButton;
class TreeRetrace;
class TreeSelection;
class TreeTouch;
struct RunSystems;

// The screen of the skill tree. Between two runs the player buys here and starts the next run; during a run it is open for
// a look. This class opens, closes and refreshes it; its parts stand beside it on the same node, each with a duty of its own. What
// hangs them together is TreeWindowScene.cpp.
class SkillTreeWindow final : public Component {
public:
    static inline Ref<SkillTreeWindow> Instance;
    static constexpr int CanvasOrder = 20;  // above the shop and the bars, below tips, banners and ceremonies

    // What the scene sets. Whatever is missing is left out.
    Ref<Node> panelRoot, viewport;
    Ref<AscensionSystem> ascension;
    Ref<SkillTreeSystem> skillTree;
    Ref<Label> titleText, jamText, ascendButtonText;
    Ref<Button> ascendButton, closeButton;
    Ref<Button> openButton;  // on the shop's panel
    float positionScale = 1.3f;             // canvas units a unit of a node's place
    int nodeTexels = 24, bigNodeTexels = 32;

    // Puts the window into the game's scene. `column`: where its button goes to, at the end; may be none.
    static SkillTreeWindow* AddToScene(const RunSystems& run, Node* column);

    // Opening and closing.
    static bool PanelOpen() { return Instance && Instance->Shown(); }
    static bool CardOpen();  // beside one of its nodes
    static bool CardLiesOn(const Rect& place);
    bool Shown() const { return panelRoot && panelRoot->Active() && !prewarmed; }
    bool Closing() const { return closing; }
    void Open();
    void Close();             // not between runs: there the start button is the way out
    void Prewarm();           // makes all that it shows ready, unseen
    bool PreviewLocked() const;  // before the first ascension it opens for nobody
    void OnOpenButton();
    void OnAscendClicked();   // the next run begins

    // What guides and ceremonies point at; none while it isn't there.
    static Node* CheapestBuyableNode();
    Node* StartButtonRect() const { return ascendButton ? &ascendButton->GetNode() : nullptr; }
    Node* RetraceButtonRect() const;
    bool Retracing() const;
    bool RetraceWouldBuy() const;
    Node* TranscendNodeRect() const;
    bool TryRootScreenPoint(Vec2& point) const;
    float HeaderBottomScreenY() const;
    static Rect ScreenRectOf(const Node* node);  // of none: the whole screen
    // What is seen of the tree, in screen pixels: squares and the lines between them, from x, y to z, w.
    struct Blueprint { Rect panel, viewport; std::vector<Rect> nodes; std::vector<Vec4> edges; };
    Blueprint CollectBlueprint() const;

    // For its parts.
    void RefreshAll();
    bool RunAwaited() const;       // the player stands between two runs: only then the tree sells
    std::int64_t Jam() const;
    const std::vector<Ref<SkillTreeNodeView>>& Views() const { return views; }  // in the order of the tree's nodes
    const TreeNodeDef* NextKey() const { return graph.NextKey(); }
    bool Buy(SkillTreeNodeView& view, bool sound);  // a rank, and the light that runs into the node
    float NodeSize() const { return float(nodeTexels) * UiMotion::Texel; }
    // While it lives, purchases cause no refresh; at its end there is one for all.
    class Batch {
    public:
        explicit Batch(SkillTreeWindow& window) : window(window) { window.holdRefresh = true; }
        ~Batch() {
            window.holdRefresh = false;
            if (std::exchange(window.refreshPending, false)) window.RefreshAll();
        }
        Batch(const Batch&) = delete;
    private:
        SkillTreeWindow& window;
    };

    Ref<TreeHeader> header;
    Ref<TreeCamera> camera;
    Ref<TreeSelection> selection;
    Ref<TreeDialog> dialog;
    Ref<TreeControlBar> controls;
    Ref<TreeTouch> touch;  // on phones
    Ref<TreeRetrace> retrace;
    Ref<TreeOpenButton> hudButton;

    void Created() override;
    void Enabled() override;
    void Start() override;
    void Update() override;
    void Disabled() override;

private:
    void AddParts();
    void Build();
    void BuildTree();
    void PrewarmFonts() const;
    void ScreenResized();
    void OnStartPressed();

    // Opening and closing.
    void EnsureGroups();
    void SetGroups(float alpha, bool usable);
    void SetPanelOffset(float y);
    void Hide();
    void UpdatePrewarm();
    void UpdateIntro();
    void StepIntro();
    void StepClosing();

    // A refresh (SkillTreeRefresh.cpp).
    void RefreshJam();
    void RefreshViews();
    void PlaceSprouts();
    void RefreshLinks();

    // The tree as it is drawn.
    struct Link { Ref<TreeLinkUI> line; int parent, child; };
    std::vector<Ref<SkillTreeNodeView>> views;
    std::vector<Link> links;
    TreeGraph graph;
    std::vector<TreeNodeState> states;
    std::vector<SkillTreeNodeView*> sproutBuffer;  // of one refresh
    float sproutLead = 0;    // seconds that new nodes wait for the light of a purchase
    bool openSettle = false;  // opening: nodes stand there at once
    bool holdRefresh = false, refreshPending = false, lastForkDoorTree = false;
    Ref<CounterText> jamChip;
    bool jamChipJump = true;

    // How it opens and closes.
    Ref<CanvasGroup> panelGroup, contentGroup;
    bool prewarmed = false, closing = false, panelBaseKnown = false;
    double prewarmedAt = 0, closeStart = 0;
    double coveredAt = 0;  // when something was last in front of it as a whole
    std::optional<double> introElapsed;
    std::int64_t introFrame = 0;
    UiSpring introLift{SpringPreset::Chew};
    Vec2 panelBasePos;
};

// One of the window's parts.
class TreePart : public Component {
public:
    void Created() override { window = Get<SkillTreeWindow>(); }
protected:
    SkillTreeWindow* window = nullptr;  // on the same node
};

} // namespace Marrowvane
