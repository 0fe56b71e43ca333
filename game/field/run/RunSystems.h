#pragma once

namespace Engine { class Node; }

namespace Marrowvane {

class AscensionSystem;
class AutoBuyer;
class CutleryTable;
class EconomyManager;
class LevelController;
class LevelTable;
class SkillTreeDef;
class SkillTreeSystem;
class UpgradeSystem;

// The rules of a run, wired together. The game scene stands on them, and so do the simulated player and the tests.
struct RunSystems {
    LevelController* level;
    EconomyManager* economy;
    UpgradeSystem* upgrades;
    AscensionSystem* ascension;
    SkillTreeSystem* tree;
    AutoBuyer* autoBuyer;

    // On a node of their own, below `parent` or at the top of the scene. Without tables: the game's own.
    static RunSystems Create(Engine::Node* parent = nullptr);
    static RunSystems Create(const LevelTable& levels, const CutleryTable& cutlery, const SkillTreeDef& tree, Engine::Node* parent = nullptr);
};

} // namespace Marrowvane
