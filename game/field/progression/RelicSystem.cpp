// The collection: what it adds up to, and how it is kept.

#include "progression/RelicSystem.h"

#include "persistence/SaveData.h"

namespace Marrowvane {

// The catalogue must be chosen before Defs() is read, and stacks needs one entry per definition
// before Rebake() indexes it.
void RelicSystem::Created() {
    Instance = this;
    if (!catalog) catalog = &RelicCatalog::Shared();
    state.stacks.assign(Defs().size(), 0);
    Rebake();
}

void RelicSystem::Destroyed() {
    // The layers are static and outlive the component, so they return to a neutral 1, unless
    // another instance has taken over.
    if (Instance == this) GoldLayer = DamageLayer = 1;
}

double RelicSystem::Stat(RelicStat stat) const { return int(stat) >= 0 && int(stat) < RelicStatCount ? sums[std::size_t(stat)] : 0; }

int RelicSystem::IndexOf(std::string_view id) const {
    const auto found = std::find_if(Defs().begin(), Defs().end(), [&](const RelicDef& def) { return def.id == id; });
    return found == Defs().end() ? -1 : int(found - Defs().begin());
}

const RelicDef* RelicSystem::Get(std::string_view id) const {
    const int index = IndexOf(id);
    return index < 0 ? nullptr : &Defs()[std::size_t(index)];
}

// Sums up anew from state.stacks, so running it again counts nothing twice. With 30 gold percent,
// 2 pot units and eternalPotGoldPercent at 5, GoldLayer is 1 + (30 + 2 * 5) / 100 = 1.4.
void RelicSystem::Rebake() {
    sums = {};
    distinctOwned = totalOwned = 0;
    for (std::size_t i = 0; i < Defs().size(); ++i) {
        const RelicDef& def = Defs()[i];
        if (state.stacks[i] < 1) continue;
        sums[std::size_t(def.stat)] += double(def.perStack * float(def.Counted(state.stacks[i])));
        ++distinctOwned;
        totalOwned = AddSat(totalOwned, state.stacks[i]);
    }
    const double pots = Stat(RelicStat::EternalPot);
    GoldLayer = 1 + (Stat(RelicStat::GoldPercent) + pots * double(catalog->eternalPotGoldPercent)) / 100;
    DamageLayer = 1 + (Stat(RelicStat::DamagePercent) + pots * double(catalog->eternalPotDamagePercent)) / 100;
}

void RelicSystem::Changed() {
    // Comes before the event, so that listeners read the new sums.
    Rebake();
    OnChanged();
}

void RelicSystem::MarkTip(std::string_view key) {
    if (key.empty() || SeenTip(key)) return;
    state.seen[key];
    // Tips add nothing to the sums, so no Rebake() is needed.
    OnChanged();
}

// --- Saving ---

void RelicSystem::Export(SaveData& save) const {
    // Saved by id, not by place, so a reordered catalogue doesn't mix up relics. The lists are
    // appended to, so they should arrive empty.
    for (std::size_t i = 0; i < Defs().size(); ++i)
        if (state.stacks[i] > 0) save.relics.push_back({Defs()[i].id, state.stacks[i]});
    save.relics.insert(save.relics.end(), state.unknown.begin(), state.unknown.end());
    const IdLevels& firsts = state.firstAscension.Entries();
    save.relicFirstAscension.insert(save.relicFirstAscension.end(), firsts.begin(), firsts.end());
    for (const IdLevelEntry& seen : state.seen.Entries()) save.seenTips.push_back(seen.id);
    save.relicTickets = state.tickets;
    save.relicDraws = state.draws;
    save.relicSinceLegend = state.sinceLegend;
    save.relicSinceMythic = state.sinceMythic;
}

// Replaces the whole state. A known relic listed twice keeps its last level, and negative counters
// become 0.
void RelicSystem::Import(const SaveData& save) {
    state = {};
    state.stacks.assign(Defs().size(), 0);
    for (const IdLevelEntry& relic : save.relics) {
        if (relic.id.empty() || relic.level < 1) continue;
        if (const int index = IndexOf(relic.id); index >= 0) {
            state.stacks[std::size_t(index)] = relic.level;
            continue;
        }
        Log::Warning("[RelicSystem] 세이브의 유물 '{}' ×{}이 relics.json에 없다. 효과 없이 보관하고 다시 저장한다.", relic.id, relic.level);
        state.unknown.push_back(relic);
    }
    for (const IdLevelEntry& first : save.relicFirstAscension)
        if (!first.id.empty()) state.firstAscension[first.id] = first.level;
    for (const std::string& key : save.seenTips)
        if (!key.empty()) state.seen[key];
    state.tickets = std::max(0, save.relicTickets);
    state.draws = std::max(0, save.relicDraws);
    state.sinceLegend = std::max(0, save.relicSinceLegend);
    state.sinceMythic = std::max(0, save.relicSinceMythic);
    Changed();
}

// Capture() gives a reference to the live state, so whoever wants to come back after DebugClear()
// must hold a copy.
void RelicSystem::Restore(const Snapshot& snapshot) {
    // Stacks go by place. If the snapshot's catalogue had another size they would land on the
    // wrong relics, so the current ones stay and only the rest is taken over.
    std::vector<int> stacks = snapshot.stacks.size() == state.stacks.size() ? snapshot.stacks : state.stacks;
    state = snapshot;
    state.stacks = std::move(stacks);
    Changed();
}

void RelicSystem::DebugClear() {
    // Moved out before the state is emptied, so that seen tips survive the reset.
    LevelsById seen = std::move(state.seen);
    state = {};
    state.stacks.assign(Defs().size(), 0);
    state.seen = std::move(seen);
    Changed();
}

} // namespace Marrowvane
