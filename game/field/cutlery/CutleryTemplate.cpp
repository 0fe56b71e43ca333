/*
 * Builds in code the node tree of one piece: a root with its CutleryInstance, and under it a
 * shadow and a body whose renderers are handed to that instance.
 */
#include "cutlery/CutleryTemplate.h"

#include "engine/core/Assets.h"
#include "engine/picture/Renderer.h"
#include "cutlery/CutleryInstance.h"

namespace Marrowvane {

CutleryInstance* BuildCutleryTemplate() {
    Node* shelf = Node::Create("Templates");
    // The shelf is off before the root goes under it, so the template isn't active even for a
    // moment.
    shelf->SetActive(false);
    Node* root = Node::Create("Cutlery", shelf);
    auto* piece = root->Add<CutleryInstance>();
    piece->motion.landWiggleDegrees = 14;  // the handle sways over the tip
    piece->shadowRenderer = Node::Create("Shadow", root)->Add<SpriteRenderer>();
    piece->visual = Node::Create("Visual", root);
    piece->visualRenderer = piece->visual->Add<SpriteRenderer>();
    piece->visualRenderer->SetMaterial(Assets::Load<Material>("Materials/Cutlery"));
    return piece;
}

} // namespace Marrowvane
