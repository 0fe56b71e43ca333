#pragma once

#include "Engine.h"

#include <vector>

namespace Marrowvane {

class MiniFruitController;
class SkillTreeSystem;

// Keeps as many minion fruits on the field as the skill tree sends, and the super minion of a boon. Where the field has no
// room for all of them, fewer come, who work the faster.
class MiniFruitManager final : public Component {
public:
    static inline Ref<MiniFruitManager> Instance;
    static inline Fresh<float> SpeedFactor{1};       // of each one
    static inline Fresh<bool> HomewardGone{false};   // they said goodbye; none comes back in this game

    // What the scene sets.
    Ref<MiniFruitController> minionPrefab;  // under an inactive node
    Ref<Node> spawnPoint;
    Ref<SkillTreeSystem> skillTree;
    float spawnScatter = 1.2f;

    void Refresh();  // as many as there should be

    // The giant one, of which there is one at most.
    bool HasSuper() const { return bool(super); }
    MiniFruitController* SpawnSuper();
    void DespawnSuper();

    std::vector<MiniFruitController*> Minions() const;  // the super one last
    void FarewellAll(bool instant);                     // on the way home

    void Created() override;
    void Start() override;

private:
    MiniFruitController* Spawn();

    std::vector<Ref<MiniFruitController>> active;
    Ref<MiniFruitController> super;
};

} // namespace Marrowvane
