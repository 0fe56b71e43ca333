// The workbench with everything it needs: a fruit that nobody plays, and the panel.

#include "engine/core/Assets.h"
#include "engine/core/Scene.h"
#include "engine/picture/Camera.h"
#include "Scenes.h"
#include "devtools/workbench/SurfaceArtWorkbench.h"
#include "devtools/workbench/WorkbenchPanel.h"
#include "platform/DevArgs.h"
#include "run/LevelTable.h"
#include "surfaces/ErosionMask.h"
#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {

void BuildWorkbenchScene() {
    Node* fruit = Node::Create("Fruit");
    // The fruit stays inactive while it is put together, so neither component is active before its
    // material, size and surface are set.
    fruit->SetActive(false);
    auto* surface = fruit->Add<SurfaceRenderer>();
    surface->surfaceMaterial = Assets::Load<Material>("Materials/FruitSurface");
    // Also the area that takes clicks: 14 to either side of the middle, 8 up and down.
    surface->quadSize = {28, 16};
    auto* mask = fruit->Add<ErosionMask>();
    mask->surface = surface;
    mask->stampMaterial = Assets::Load<Material>("Materials/ErosionStamp");
    fruit->SetActive(true);

    auto* bench = Node::Create("Workbench")->Add<SurfaceArtWorkbench>();
    bench->surface = surface;
    bench->erosion = mask;
    bench->camera = AddMainCamera();
    // Taken from the renderer's own value instead of a number repeated here, so scale 1 keeps the
    // tiles as the renderer has them.
    bench->baselineTilesPerUnit = surface->tilesPerUnit;  // as in the game
    auto* panel = Node::Create("WorkbenchPanel")->Add<WorkbenchPanel>();
    panel->bench = bench;
    // The panel keeps pointers to the shared table's fruits, not copies, so these must stay in
    // place as long as the panel lives.
    for (const FruitDef& def : LevelTable::Shared().Fruits()) panel->fruits.push_back(&def);
}

void OpenWorkbenchIfWanted() {
    if (DevArgs::Has("-workbench")) Scenes::Load("Workbench");
}

} // namespace Marrowvane
