// Tickets, and what they draw.

#include "progression/RelicSystem.h"
#include "progression/VoidPerks.h"
#include "progression/WeightedPick.h"
#include "run/AscensionSystem.h"

namespace Marrowvane {

using enum RelicRarity;

int RelicSystem::AddTickets(int count) {
    if (count < 1) return 0;
    const int before = state.tickets;
    // A count of 3 at a multiplier of 2 adds 6. Near the int limit the sum stops there, and the
    // return value is what was really added.
    state.tickets = AddSat(before, MulSat(count, VoidPerks::TicketMultiplier()));
    OnChanged();
    return state.tickets - before;
}

RelicGrant RelicSystem::AddStack(int index) {
    const RelicDef& def = Defs()[std::size_t(index)];
    int& stacks = state.stacks[std::size_t(index)];
    // Taken before the increment, because stacks is a reference to the saved number.
    const bool isNew = stacks == 0;
    stacks = AddSat(stacks, 1);
    if (isNew && !state.firstAscension.Has(def.id))
        state.firstAscension[def.id] = AscensionSystem::Instance ? AscensionSystem::Instance->TotalAscensions() : 0;
    return {&def, index, stacks, isNew, false, -1};
}

const std::vector<RelicGrant>& RelicSystem::Pull(int count) {
    pulled.clear();
    if (Defs().empty()) {
        Log::Error("[RelicSystem] 뽑을 유물이 없다 — relics.json을 못 읽었다. 티켓을 쓰지 않았다.");
        return pulled;
    }
    // Bounded by the tickets held and by MostAtOnce. They are paid up front, and what is left when
    // a draw finds nothing is given back: of 7 paid, two draws and a failed third return 5.
    int left = std::min({count, state.tickets, MostAtOnce});
    if (left < 1) return pulled;
    state.tickets -= left;
    for (; left > 0; --left) {
        const int index = RollRelic(RollRarity());
        if (index < 0) break;
        const RelicRarity rarity = Defs()[std::size_t(index)].rarity;
        state.draws = AddSat(state.draws, 1);
        // Legendary and Mythic both restart this count; only Mythic restarts the other.
        state.sinceLegend = rarity >= Legendary ? 0 : AddSat(state.sinceLegend, 1);
        state.sinceMythic = rarity == Mythic ? 0 : AddSat(state.sinceMythic, 1);
        pulled.push_back(AddStack(index));
        // AddStack doesn't touch totalOwned, so it stays 0 throughout the first pull; the size
        // check keeps the mark to its first relic.
        pulled.back().first = totalOwned == 0 && pulled.size() == 1;
    }
    state.tickets += left;  // of the draws that found nothing
    Changed();
    OnPulled(pulled);
    return pulled;
}

RelicGrant RelicSystem::Grant(std::string_view id, int slot) {
    const int index = IndexOf(id);
    if (index < 0) {
        Log::Error("[RelicSystem] 모르는 유물 id '{}' — relics.json에 없다. 지급하지 않았다.", id);
        RelicGrant refused;
        refused.slotIndex = slot;
        return refused;
    }
    // Read before the stack is added and Changed runs. A grant costs no ticket and leaves the draw
    // counts alone.
    const bool first = totalOwned == 0;
    RelicGrant grant = AddStack(index);
    grant.first = first;
    grant.slotIndex = slot;
    Changed();
    OnGranted(grant);
    return grant;
}

// --- Odds ---

int RelicSystem::LegendaryPity() const { return std::max(2, AddSat(catalog->legendaryPity, -ToInt(Stat(RelicStat::PityCut)))); }
// Stays at least one above the legendary limit, however large the cut: at 70 with a cut of 5 it is
// 65.
int RelicSystem::MythicPity() const { return std::max(LegendaryPity() + 1, AddSat(catalog->mythicPity, -ToInt(Stat(RelicStat::PityCut)))); }

// A full relic is never drawn; one that isn't owned yet comes more easily.
float RelicSystem::DrawWeight(int index) const {
    const RelicDef& def = Defs()[std::size_t(index)];
    const int stacks = Stacks(index);
    if (def.IsFullAt(stacks)) return 0;
    if (stacks < 1) return catalog->unownedWeight;
    // A fill count above the relic's cap is lowered to the cap.
    const int fill = def.cap > 0 ? std::min(def.cap, catalog->legendaryFillCount) : catalog->legendaryFillCount;
    return def.rarity == Legendary && stacks < fill ? catalog->legendaryFillWeight : catalog->ownedWeight;
}

float RelicSystem::DrawWeight(int index, RelicRarity rarity) const { return Defs()[std::size_t(index)].rarity == rarity ? DrawWeight(index) : 0; }

bool RelicSystem::CanDraw(RelicRarity rarity) const {
    for (int i = 0; i < int(Defs().size()); ++i) if (DrawWeight(i, rarity) > 0) return true;
    return false;
}

RelicRarity RelicSystem::RollRarity() const {
    if (state.draws < 1) return catalog->firstRarity;
    // The draw being made counts too: at a limit of 70, it is forced once 69 have passed without a
    // Mythic. If no Mythic can be drawn, the roll goes on below.
    if (AddSat(state.sinceMythic, 1) >= MythicPity() && CanDraw(Mythic)) return Mythic;
    const bool good = AddSat(state.sinceLegend, 1) >= LegendaryPity() && (CanDraw(Legendary) || CanDraw(Mythic));
    const int lowest = good ? int(Legendary) : int(Common);
    const float boost = 1 + float(std::max(0.0, Stat(RelicStat::HighRarityChance))) / 100;
    // The picker counts from 0, so lowest is added back: with a lowest of 3, its 0 and 1 mean
    // Legendary and Mythic. If it finds nothing, lowest itself is returned.
    const int rolled = PickByWeight(RelicRarityCount - lowest, [&](int i) {
        return catalog->rarities[std::size_t(lowest + i)].weight * (lowest + i >= int(Legendary) ? boost : 1);
    }, Random::Value);
    return RelicRarity(lowest + std::max(0, rolled));
}

// One of this rarity, or of the next lower one that has something left.
int RelicSystem::RollRelic(RelicRarity rarity) const {
    // The relic found may be of a lower rarity than asked, which is why Pull reads the rarity from
    // the relic.
    for (int r = int(rarity); r >= 0; --r) {
        const int index = PickByWeight(int(Defs().size()), [&](int i) { return DrawWeight(i, RelicRarity(r)); }, Random::Value);
        if (index >= 0) return index;
    }
    Log::Error("[RelicSystem] {} 이하 등급에 뽑을 유물이 없다(전부 상한). relics.json에 상한 없는 유물이 있어야 한다.", RarityName(rarity));
    return -1;
}

std::string RelicSystem::RollRelicId(RelicRarity rarity) const {
    const int index = RollRelic(rarity);
    return index < 0 ? std::string() : Defs()[std::size_t(index)].id;
}

} // namespace Marrowvane
