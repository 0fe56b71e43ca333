#pragma once

#include "Engine.h"
#include "effects/art/TreeNodeIcons.h"
#include "run/CachedText.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

enum class BoonRarity { Common, Rare, Legendary };
constexpr int BoonRarityCount = 3;

// What a card does; `value` is its measure unless something else is said.
enum class BoonEffect {
    DamagePercent, GoldPercent, DamageMult,
    AgingDamage, AgingGold,  // percent more in every period since the pick, up to the cap
    StallDamage,             // the same since the last kill
    SupplyCrate,             // pieces of the best cutlery
    LegionCall,              // pieces of every cutlery
    CursorSize, JumpSpeed,
    HoneyNow,                // a jar, and seconds for every honey time
    SuperMinion,
    CritChance, ProjectileChance, LightningChance,  // in points
    FlipNow, CrepeNow,       // the event, and percent on its chance
    DoublePick,
    BossSpoils,              // percent on gold and damage
    TicketBundle,
    GoldMult,
    ExecuteDamage,           // a factor below `value2` percent of the hit points
    CrackedFruit,            // percent of each new fruit's hit points, up to the cap
    KillGoldMult, BossDamage, CritDamageMult, MineDamageMult,
    MinionNoRest,            // a factor on their rest
    TopTierMult,
    Frenzy,                  // a factor for `period` seconds after a kill
    LightningStorm,          // points of chance, and the factor `value2` on its damage
};
constexpr int BoonEffectCount = 31;

// What the skill tree must have opened before a card is offered.
enum class BoonNeed { None, Honey, Crit, Projectile, Lightning, Flip, Crepe, Garden, Minion, KillGold, Mine };

struct BoonDef {
    std::string id, displayName, description, details;
    BoonRarity rarity{};
    BoonEffect effect{};
    BoonNeed need{};
    float value = 0, value2 = 0, cap = 0, period = 0;
    float weight = 1;   // among those of its rarity; 0: never offered
    int maxPerRun = 0;  // 0 for no limit
    TreeNodeIcons::Glyph glyph = TreeNodeIcons::Glyph::Star;
    TreeNodeIcons::Corner corner = TreeNodeIcons::Corner::None;

    // How a royal boon grows: everything by the factor, of a multiplier what lies above 1, of `Add` the cap too.
    enum class Royal { None, Add, Mult, Chance, Instant } royal = Royal::None;
    float royalFactor = 1;

    // As they count now, royal or not.
    float Value() const;
    float Cap() const;

    const std::string& Name() const;
    const std::string& Desc() const;
    const std::string& Detail() const;

private:
    CachedText name, desc, detail;
};

// All boons in the order of their table, and how they are dealt.
class BoonCatalog {
public:
    using Weights = std::array<float, BoonRarityCount>;
    std::vector<BoonDef> boons;
    Weights weights{70, 25, 5}, royalWeights{20, 50, 30};
    float offerDelaySeconds = 1;
    int extraCutleryCap = 40;  // pieces from crates in one run
    int royalCadence = 3;      // royal boons come only with every so many bosses

    const BoonDef* Find(std::string_view id) const;

    // The game's own, read once. Rows that break a rule are named in the log and left out.
    static const BoonCatalog& Shared();
    bool Read(std::string_view text);

    BoonCatalog() = default;
    BoonCatalog(const BoonCatalog&) = delete;
    BoonCatalog& operator=(const BoonCatalog&) = delete;
};

} // namespace Marrowvane
