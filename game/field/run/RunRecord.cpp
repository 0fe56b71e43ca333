#include "run/RunRecord.h"

#include "persistence/SaveSlots.h"
#include "persistence/SaveSystem.h"
#include "progression/TranscendSystem.h"
#include "run/AscensionSystem.h"
#include "run/CutleryTable.h"

namespace Marrowvane {

namespace {

struct Totals {
    double bySource[RunRecord::SourceCount], byTier[RunRecord::TierSlots], all;
};
Totals totals[RunRecord::Kinds];
std::string runKey;
bool hooked = false;

void Grow(double& sum, double value) { sum = Finite(sum + value); }

} // namespace

// Under whose name the record keeps a landing.
static RunRecord::Source Booked(HopSource hop) {
    switch (hop) {
        case HopSource::Manual: return RunRecord::Source::Hand;
        case HopSource::Minion: return RunRecord::Source::Minion;
        case HopSource::Chain: return RunRecord::Source::Chain;
        case HopSource::Auto:
        case HopSource::CursorStand:
        case HopSource::CursorDrift: return RunRecord::Source::Auto;
    }
    return RunRecord::Source::Hand;
}

void RunRecord::Landing(Kind kind, const CutleryDef* def, HopSource hop, double value) {
    if (!(value > 0) || !def) return;
    Other(kind, Booked(hop), value);
    if (def->tier >= 1 && def->tier <= TierSlots) Grow(totals[int(kind)].byTier[def->tier - 1], value);
}

void RunRecord::Other(Kind kind, Source source, double value) {
    if (!(value > 0)) return;
    Hook();
    Grow(totals[int(kind)].bySource[int(source)], value);
    Grow(totals[int(kind)].all, value);
}

double RunRecord::TotalOf(Kind kind) { return totals[int(kind)].all; }
double RunRecord::Of(Kind kind, Source source) { return totals[int(kind)].bySource[int(source)]; }
double RunRecord::OfTier(Kind kind, int tier) { return tier >= 1 && tier <= TierSlots ? totals[int(kind)].byTier[tier - 1] : 0; }

void RunRecord::Clear() {
    for (Totals& kind : totals) kind = {};
}

void RunRecord::Hook() {
    if (std::exchange(hooked, true)) return;
    AscensionSystem::OnEnterGame.Add(&RunRecord::OnEnterGame);
}

void RunRecord::OnEnterGame() {
    Clear();
    runKey = CurrentKey();
    whole = true;
}

void RunRecord::OnSaveLoaded() {
    Hook();
    if (CurrentKey() == runKey) return;
    OnEnterGame();
    whole = SaveSystem::LoadedFresh();
}

std::string RunRecord::CurrentKey() {
    const AscensionSystem* ascension = AscensionSystem::Instance;
    const SaveSystem* save = SaveSystem::Instance;
    return fmt::format("{}|{}|{}|{}", SaveSlots::CurrentKey(), save ? save->LineageId() : std::string(), TranscendSystem::Count(),
                       ascension ? ascension->TotalAscensions() : -1);
}

void RunRecord::ResetStatics() {
    Clear();
    runKey.clear();
    AscensionSystem::OnEnterGame.Remove(&RunRecord::OnEnterGame);
    hooked = false;
}

} // namespace Marrowvane
