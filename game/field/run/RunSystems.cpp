#include "run/RunSystems.h"

#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/AutoBuyer.h"
#include "run/EconomyManager.h"
#include "run/LevelController.h"
#include "run/UpgradeSystem.h"

namespace Marrowvane {

RunSystems RunSystems::Create(Node* parent) {
    return Create(LevelTable::Shared(), CutleryTable::Shared(), SkillTreeDef::Shared(), parent);
}

RunSystems RunSystems::Create(const LevelTable& levels, const CutleryTable& cutlery, const SkillTreeDef& tree, Node* parent) {
    // Wired while the node sleeps, so that each finds the others when it is created.
    Node* node = Node::Create("Run", parent);
    node->SetActive(false);
    const RunSystems run{node->Add<LevelController>(), node->Add<EconomyManager>(), node->Add<UpgradeSystem>(),
                         node->Add<AscensionSystem>(), node->Add<SkillTreeSystem>(), node->Add<AutoBuyer>()};
    run.level->levels = &levels;
    run.upgrades->cutlery = &cutlery;
    run.upgrades->economy = run.economy;
    run.tree->tree = &tree;
    run.tree->ascension = run.ascension;
    run.ascension->economy = run.economy;
    run.ascension->upgrades = run.upgrades;
    run.ascension->fruit = run.level;
    run.autoBuyer->upgrades = run.upgrades;
    run.autoBuyer->economy = run.economy;
    node->SetActive(true);
    return run;
}

} // namespace Marrowvane
