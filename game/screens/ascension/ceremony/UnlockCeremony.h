#pragma once

#include "Engine.h"

#include <set>
#include <vector>

namespace Marrowvane {

struct TreeNodeDef;

// Announces what is new when a run begins after the skill tree: a banner for each of the tree's big nodes that came to the
// player since the last time. They wait for windows and for whatever else is said; those left over come first in the next run.
class UnlockCeremony final : public Component {
public:
    static inline Ref<UnlockCeremony> Instance;
    bool Waiting() const { return !queue.empty(); }
    // The pause after a banner while so many still wait.
    static float SpacingFor(int remaining);

    void Created() override { Instance = this; }
    void Enabled() override;
    void Disabled() override;
    void Update() override;

private:
    void OnEnterGame();
    void Announce(const TreeNodeDef& node);

    std::set<const TreeNodeDef*> announced;  // or owned from the start
    std::vector<const TreeNodeDef*> queue;
    float wait = 0;  // until the next one; it stands still while nobody would see that
    double lastChimeAt = Time::LongAgo;
    bool baselineTaken = false, warnedNoScreenFx = false;
};

} // namespace Marrowvane
