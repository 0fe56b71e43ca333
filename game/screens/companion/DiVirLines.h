#pragma once

#include "Engine.h"
#include "kit/Mulberry.h"

#include <initializer_list>
#include <string_view>
#include <vector>

namespace Marrowvane {

// What the hamster may say, by occasion and by how far the story has come: in stage 0 it prattles, from stage to stage it
// remembers more and says less, and in stage 4 it is silent. Lines are keys of texts.
struct DiVirLines {
    enum class Group {
        // Reactions to play.
        Honey, HoneyMiss, Jar, Sword, Portal, Crepe, Fast, PotFull, Wall, Crowd, Boss, Sweep, Run, BoonBig, Boon, PullLegend, Pull,
        Harvest, Golden, Flip, FlipMiss, Merge, Away, Back,
        // Answers to the hand.
        Pet, PetMany, Lift, Drop, Bump,
        Count
    };
    using Keys = std::vector<std::string_view>;

    struct Occasion {
        float chance = 1, cooldown = 0;  // seconds
        float life = 12;                 // for how long it may still be said
        Keys stages[4];                  // the second stage says the first one's lines too
    };
    static const Occasion& Of(Group group);
    static std::string_view Pick(Group group, int stage, Mulberry& chance);  // empty when it has nothing to say
    static Keys Idle(int stage);
    static Keys Cycle(int stage);            // at the start of the first run after a transcend
    static std::string_view Enter(int stage);  // at the very first such run of a stage; may be empty

    // Said once in a game.
    static constexpr std::string_view Materials[] = {"tanghulu", "jelly", "glass", "soda", "gilded", "knit", "stained", "wax", "nacre", "popit",
                                                     "frozen", "pixel", "stone", "crystal", "cosmic"};
    static constexpr std::string_view Tiers[] = {"spatula", "knife", "kunai", "machete", "chainsaw", "trident"};
    static constexpr std::string_view Features[] = {"divir.sys.honey", "divir.sys.garden", "divir.sys.flip", "divir.sys.crepe", "divir.sys.merge"};
    static constexpr std::string_view Pictures[] = {"divir.pic.1", "divir.pic.2", "divir.pic.3"};

    static bool IsPrattle(std::string_view key);  // may be interrupted by a petting hand
};

} // namespace Marrowvane
