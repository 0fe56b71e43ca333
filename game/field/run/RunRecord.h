#pragma once

#include "Engine.h"
#include "cutlery/HopSource.h"

#include <string>

namespace Marrowvane {

struct CutleryDef;

// What this run's gold and damage came from. It is never saved; it outlives a visit to the title, not the run.
struct RunRecord {
    enum class Source {
        Hand, Auto, Minion, Chain, Shards, Zap, Mine, Flip, CrepeSlam, VoidFork, VoidHand, GoldBurst, Garden, Crepe, Kill,
    };
    enum class Kind { Damage, Gold };
    static constexpr int SourceCount = Enum::Count<Source>(), TierSlots = 7, Kinds = 2;

    static void AddLanding(const CutleryDef* def, HopSource hop, double damage) { Landing(Kind::Damage, def, hop, damage); }
    static void AddLandingGold(const CutleryDef* def, HopSource hop, double gold) { Landing(Kind::Gold, def, hop, gold); }
    static void Add(Source source, double damage) { Other(Kind::Damage, source, damage); }
    static void AddGold(Source source, double gold) { Other(Kind::Gold, source, gold); }

    static double Total() { return TotalOf(Kind::Damage); }
    static double TotalOf(Kind kind);
    static double Of(Source source) { return Of(Kind::Damage, source); }
    static double Of(Kind kind, Source source);
    static double OfTier(int tier) { return OfTier(Kind::Damage, tier); }
    static double OfTier(Kind kind, int tier);

    static bool Whole() { return whole; }  // false: the run had begun before this start of the program

    static void Clear();
    static void OnSaveLoaded();  // keeps the record when it is the same run
    static void ResetStatics();

private:
    static void Landing(Kind kind, const CutleryDef* def, HopSource hop, double value);
    static void Other(Kind kind, Source source, double value);
    static void Hook();
    static void OnEnterGame();
    static std::string CurrentKey();
    static inline Fresh<bool> whole{true};
};

} // namespace Marrowvane
