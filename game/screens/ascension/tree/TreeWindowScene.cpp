// The nodes that the game's scene holds for the window of the skill tree.

#include "engine/canvas/Layout.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "kit/UiKit.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/RunSystems.h"

namespace Marrowvane {

namespace {

Button* MakeButton(Node* parent, const char* name) {
    Node* node = Node::CreateRect(name, parent);
    auto* image = node->Add<Image>();
    auto* button = node->Add<Button>();
    button->target = image;
    button->tinted = true;
    UiKit::MakeText(node, "", TextRole::Heading, TextAnchor::MiddleCenter, Color::White());
    return button;
}

} // namespace

SkillTreeWindow* SkillTreeWindow::AddToScene(const RunSystems& run, Node* column) {
    Node* host = Node::CreateRect("SkillTreeWindow");
    host->SetActive(false);
    UiKit::MakeOverlayCanvas(host, CanvasOrder, true);
    auto* window = host->Add<SkillTreeWindow>();
    window->ascension = run.ascension;
    window->skillTree = run.tree;

    Node* panel = Node::CreateRect("Panel", host);
    panel->Stretch();
    window->panelRoot = panel;
    window->viewport = Node::CreateRect("Viewport", panel);
    window->positionScale = 1.5f;  // nodes stand on whole texels
    window->titleText = UiKit::MakeText(panel, "", TextRole::Title, TextAnchor::MiddleLeft, Color::White());
    window->jamText = UiKit::MakeText(panel, "", TextRole::Heading, TextAnchor::MiddleLeft, Color::White());
    window->ascendButton = MakeButton(panel, "StartButton");
    window->ascendButtonText = window->ascendButton->GetNode().InChildren<Label>(true);
    window->closeButton = MakeButton(panel, "CloseButton");
    if (column) {
        Node* slot = Node::CreateRect("TreeSlot", column);
        slot->Add<LayoutElement>()->preferredHeight = 60;
        window->openButton = MakeButton(slot, "TreeButton");
        window->openButton->GetNode().SetActive(false);
    }
    host->SetActive(true);
    return window;
}

} // namespace Marrowvane
