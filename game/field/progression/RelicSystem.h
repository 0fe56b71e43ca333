#pragma once

#include "Engine.h"
#include "progression/LevelsById.h"
#include "progression/RelicCatalog.h"

#include <array>
#include <string>
#include <vector>

namespace Marrowvane {

struct SaveData;

// A relic that was handed out.
struct RelicGrant {
    const RelicDef* def = nullptr;  // none when it was refused
    int index = -1;                 // in the catalogue
    int stacks = 0;                 // owned now
    bool isNew = false;             // the first of its kind
    bool first = false;             // the first relic at all
    int slotIndex = -1;             // the garden slot that it came from
};

// The relics that tickets buy: drawn with odds that grow kinder the longer nothing good comes, kept for good, and added up
// into what the run reads. It also remembers which tips and lines of the game were seen.
class RelicSystem final : public Component {
public:
    static inline Ref<RelicSystem> Instance;

    const RelicCatalog* catalog = nullptr;  // none: the game's own

    Event<> OnChanged;  // tickets, relics, counters or seen keys
    Event<const std::vector<RelicGrant>&> OnPulled;
    Event<const RelicGrant&> OnGranted;  // outside the draws

    // What all of them add up to.
    static inline Fresh<double> GoldLayer{1}, DamageLayer{1};
    double Stat(RelicStat stat) const;
    int DistinctOwned() const { return distinctOwned; }
    int TotalOwned() const { return totalOwned; }

    // The collection, by place in the catalogue or by id.
    const std::vector<RelicDef>& Defs() const { return catalog->relics; }
    int IndexOf(std::string_view id) const;  // −1 for none
    const RelicDef* Get(std::string_view id) const;
    int Stacks(int index) const { return index >= 0 && index < int(state.stacks.size()) ? state.stacks[std::size_t(index)] : 0; }
    int Stacks(std::string_view id) const { return Stacks(IndexOf(id)); }
    bool IsCapped(int index) const { return Stacks(index) > 0 && Defs()[std::size_t(index)].IsFullAt(Stacks(index)); }
    int FirstAscensionOf(std::string_view id) const { return state.firstAscension.Get(id, -1); }

    // Tickets and draws (RelicPulls.cpp).
    static constexpr int MostAtOnce = 100'000;  // draws of one pull
    int Tickets() const { return state.tickets; }
    int AddTickets(int count);  // answers how many were added
    bool CanPull(int count) const { return count >= 1 && count <= state.tickets && !Defs().empty(); }
    const std::vector<RelicGrant>& Pull(int count);  // the same list every time
    int TotalDraws() const { return state.draws; }
    int SinceLegend() const { return state.sinceLegend; }
    int SinceMythic() const { return state.sinceMythic; }
    int LegendaryPity() const;  // draws until one is certain
    int MythicPity() const;
    std::string RollRelicId(RelicRarity rarity) const;  // empty when nothing up to this rarity can be drawn
    RelicGrant Grant(std::string_view id, int slot);    // outside the draws; for developers

    // Texts (RelicTexts.cpp).
    static std::string RarityName(RelicRarity rarity);
    static Color RarityColor(RelicRarity rarity);
    std::string EffectText(const RelicDef* def, int stacks) const;
    std::string ShortEffectText(const RelicDef* def, int stacks) const;
    std::string StatLine(RelicStat stat, double value) const;
    std::string PerStackValue(const RelicDef* def) const;  // empty for the eternal pot

    // What the player has seen once, for whoever shows things only once.
    bool SeenTip(std::string_view key) const { return state.seen.Has(key); }
    void MarkTip(std::string_view key);

    // Its part of a save.
    void Import(const SaveData& save);
    void Export(SaveData& save) const;

    // For developers: all of it, to put aside and bring back.
    struct Snapshot {
        std::vector<int> stacks;    // by place in the catalogue
        IdLevels unknown;           // owned, but no longer in the catalogue: without effect, and saved again
        LevelsById firstAscension;  // how many ascensions had been made when the first one came
        LevelsById seen;            // the keys of tips; their levels mean nothing
        int tickets = 0, draws = 0, sinceLegend = 0, sinceMythic = 0;
    };
    const Snapshot& Capture() const { return state; }
    void Restore(const Snapshot& snapshot);
    void DebugClear();

    void Created() override;
    void Destroyed() override;

private:
    void Rebake();
    void Changed();
    RelicGrant AddStack(int index);

    RelicRarity RollRarity() const;
    int RollRelic(RelicRarity rarity) const;
    float DrawWeight(int index) const;
    float DrawWeight(int index, RelicRarity rarity) const;
    bool CanDraw(RelicRarity rarity) const;

    std::string PotLine(double units) const;
    std::string TotalValue(const RelicDef& def, int stacks) const;

    Snapshot state;
    std::array<double, RelicStatCount> sums{};
    int distinctOwned = 0, totalOwned = 0;
    std::vector<RelicGrant> pulled;
};

} // namespace Marrowvane
