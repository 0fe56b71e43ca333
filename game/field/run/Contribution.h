#pragma once

#include "Engine.h"

#include <string>
#include <string_view>

namespace Marrowvane {

class CutleryTable;

// Who earns and who hurts right now: smoothed rates for each tier of cutlery and for the special sources.
struct Contribution {
    enum class Kind { Damage, Gold };

    // The special sources. Every other id is a tier's.
    static constexpr std::string_view Garden = "garden", Flip = "flip", Crepe = "crepe", Kill = "kill", Shards = "shards",
                                      Zap = "zap", Mine = "mine", Other = "other";
    static constexpr double DamageTau = 3, GoldTau = 8;  // seconds in which a rate fades
    static constexpr int MaxSources = 16;

    static void Add(Kind kind, std::string_view id, double amount);
    static double Read(Kind kind, int slot);  // a second
    static int Count();
    static std::string_view IdAt(int slot);  // in the order of first appearance

    static std::string DisplayName(std::string_view id, const CutleryTable* table);
    static Color ColorOf(std::string_view id, const CutleryTable* table);

    static void Clear();   // at an ascension: the rates, not the sources
    static void Forget();  // when the game scene starts: all of it
    static void ResetStatics();
};

} // namespace Marrowvane
