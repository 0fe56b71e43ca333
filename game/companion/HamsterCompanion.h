#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The hamster that lives in the jam pot on the stove. So far it only sits there.
class HamsterCompanion final : public Component {
public:
    static inline Ref<HamsterCompanion> Instance;
    static inline Event<> Petted, Landed, PettedAway;  // at home; on the ground after a drop; while it is gone
    static inline Event<int> Bumped;                   // its run home ended; how many pieces it knocked over

    Ref<Node> artRoot;  // holds "Stove", "Shadow", "Hamster", "Pot" and "Spoon"
    Node* ArtRoot() const { return artRoot; }
    Node* PotArt() const { return artRoot ? artRoot->Find("Pot") : nullptr; }

    // Puts the still art under a node. Its parts stand on whole texels, as high as ArtTexels.
    static constexpr Vec2 ArtTexels{47, 64};
    static HamsterCompanion* Build(Node* jamPot);

    void Created() override { Instance = this; }
};

} // namespace Marrowvane
