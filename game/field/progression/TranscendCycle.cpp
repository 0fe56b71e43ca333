// The course of a cycle: its clock, its depth, its end and the next one's beginning.

#include "progression/TranscendSystem.h"

#include "persistence/PlayLog.h"
#include "platform/TimeDirector.h"
#include "progression/VoidDoors.h"
#include "progression/VoidPerks.h"
#include "run/LevelTable.h"

namespace Marrowvane {

// State is emptied before the perks are refreshed; Commit and Import also change the record first
// and refresh afterwards.
void TranscendSystem::ResetStatics() {
    VoidDoors::ForgetPending();
    ResumeVoidPending = false;
    State = {};
    VoidPerks::Refresh();
}

void TranscendSystem::TickCycle(float realSeconds) {
    // Frames of zero or negative length, and those that reach the stall limit, don't count towards
    // the cycle's time.
    if (realSeconds > 0 && realSeconds < TimeDirector::StallSeconds) State.cycleSeconds += double(realSeconds);
}

namespace {

bool Has(const std::vector<SplitEntry>& splits, std::string_view id) {
    return std::any_of(splits.begin(), splits.end(), [&](const SplitEntry& split) { return split.id == id; });
}

} // namespace

int TranscendSystem::FirstBossIndex(const LevelTable* table) { return table ? table->NextBossAfter(-1) : -1; }

void TranscendSystem::OnProgressKill(int index, bool boss, bool final, const LevelTable* table) {
    // Without a table the first boss has index -1, which no killed level matches.
    if (boss && index == FirstBossIndex(table)) Split(SplitFirstBoss);
    if (final) Split(SplitTableEnd);
    // cycleBest is an index from 0, with -1 for no kill, while bestDepth counts from 1: a kill at
    // index 99 gives depth 100.
    State.cycleBest = std::max(State.cycleBest, index);
    State.bestDepth = std::max(State.bestDepth, index + 1);
    VoidDoors::OnProgressKill(index);
}

void TranscendSystem::Split(std::string_view id) {
    // Only the first occurrence in a cycle is kept, so callers may report the same split
    // repeatedly. Nothing is recorded in the void.
    if (State.inVoid || Has(State.splits, id)) return;
    State.splits.push_back({std::string(id), State.cycleSeconds});
    PlayLog::RecordEvent("split." + std::string(id), float(State.cycleSeconds));
}

bool TranscendSystem::SplitSeen(std::string_view id) { return Has(State.splits, id) || Has(State.prevSplits, id); }

// --- The path through the skill tree ---

void TranscendSystem::RecordPurchase(std::string_view id) {
    // The list keeps the order of purchases and gets one entry per rank, so a node bought three
    // times stands in it three times.
    if (!State.inVoid && !id.empty()) State.path.emplace_back(id);
}

void TranscendSystem::SetAutoTree(bool on) {
    // The exchange yields the old value, so Changed is called only when the setting really
    // differs.
    if (std::exchange(State.autoTree, on) != on) Changed();
}

bool TranscendSystem::FlowingTree() { return VoidDoors::IsCleared(BladeDoor) && AutoTree(); }

// --- Dust ---

// Every boss multiplies it, and those behind the table's end less. The first cycle is scaled so that all bosses of the table
// pay 11.

double TranscendSystem::DustForCycle(const LevelTable* table) { return DustSteps(table, State.cycleBest, State.count == 0); }

// Returns the dust for a cycle whose deepest killed index is cycleBest and, if asked, lists the
// running amount after each boss. The list is cleared even when the result is 0.
double TranscendSystem::DustSteps(const LevelTable* table, int cycleBest, bool first, std::vector<DustStep>* into) {
    if (into) into->clear();
    if (cycleBest < 0 || !table || table->Count() == 0) return 0;
    constexpr double Base = 4, PerBoss = 1.5, PerLaterBoss = 1.3, PerDeepBoss = 1.25, FirstDust = 11;
    constexpr int BossOffset = 10;
    const int levels = table->Count(), bosses = int(std::ranges::count(table->levels, true, &LevelDef::isBoss));
    // The negative power cancels the bosses still to come. In a first cycle with two bosses in the
    // table, the amount starts at about 4.89 and goes through 7.33 to 11. Later cycles start at
    // about 0.07 and reach 4 at the tenth boss, if the table has that many. A cycle that passed no
    // boss is paid the starting amount.
    double dust = first ? FirstDust * std::pow(PerBoss, -bosses) : Base * std::pow(PerBoss, -BossOffset);
    for (int i = 0; i <= cycleBest; ++i) {
        // Behind its end the table repeats: with 50 levels, index 57 takes its boss flag from
        // entry 7.
        if (!table->levels[std::size_t(i % levels)].isBoss) continue;
        dust = Finite(dust * (i < levels ? PerBoss : i < HomewardLevel ? PerLaterBoss : PerDeepBoss));
        if (into) into->push_back({i, dust});
    }
    return dust;
}

// --- The end of a cycle ---

TranscendSystem::CommitResult TranscendSystem::Commit(const LevelTable* table) {
    CommitResult result;
    // inVoid is set at the end of a commit and cleared by Leave, so a second call in between gets
    // an empty result and pays nothing.
    if (State.inVoid) return result;  // it was paid already
    const int litBefore = TrunkLit();
    result.starsGained = 1;
    // Must be worked out before the count rises and cycleBest is reset, since both decide the
    // amount.
    result.dustGained = DustForCycle(table);
    result.cycleSeconds = State.cycleSeconds;
    result.firstTranscend = State.count == 0;
    result.prevBestDepth = State.bestDepth;

    const VoidDoors::Outcome door = VoidDoors::EndCycle();
    result.doorCleared = door.cleared;
    result.firstClear = door.first;
    // The first clear of a door brings a second star, except for the homeward door.
    if (door.first && door.cleared != HomewardDoor) result.starsGained = 2;

    // What was won.
    State.count = AddSat(State.count, 1);
    State.stars = AddSat(State.stars, result.starsGained);
    State.dust = Finite(State.dust + result.dustGained);
    State.gainStars = result.starsGained;
    State.gainDust = result.dustGained;

    // The cycle becomes the last one.
    State.prevCycleSeconds = State.lastCycleSeconds;
    // The former last time was moved to prevCycleSeconds just above; in the other order it would
    // be lost.
    State.lastCycleSeconds = std::exchange(State.cycleSeconds, 0);
    State.prevSplits = std::exchange(State.splits, {});
    // A cycle without purchases leaves the path of an earlier one in place.
    if (!State.path.empty()) State.lastPath = std::exchange(State.path, {});
    // Turns the index into a depth: 99 becomes 100, and -1, for no kill, becomes 0.
    const int depth = std::exchange(State.cycleBest, -1) + 1;
    result.prevRecordDepth = std::exchange(State.lastDepth, depth);
    result.recordDepth = depth;
    State.bestDepth = std::max(State.bestDepth, depth);

    // What lights up.
    const int litNow = TrunkLit();
    // Clearing a door can light more than one star node at once: if 2 were lit before and 4 are
    // now, the new ones run from 3 to 4. Zero means that none is new.
    result.newSegment = litNow > litBefore && !State.gate ? litNow : 0;
    result.newSegmentFrom = litBefore + 1;
    result.depthFrom = DepthLit();
    if (State.gate) LightDepth();
    result.depthTo = DepthLit();

    State.inVoid = true;
    VoidPerks::Refresh();
    Changed();
    return result;
}

void TranscendSystem::Leave() {
    State.inVoid = ResumeVoidPending = false;
    // TickCycle also runs the clock in the void, so that time is dropped before the next cycle
    // starts.
    State.cycleSeconds = 0;
    VoidDoors::EnterNext();
    Changed();
}

// --- Loading ---

// The record comes from a file, so that every number is held to what the game could have written.

namespace {

constexpr int MostDepth = 100'000, MostTranscends = 1'000'000, HighestShopLevel = 1'000'000;

double Amount(double value) { return std::max(0.0, Finite(value)); }

// Branches and items that the board no longer has are paid back.
void Refund(TranscendSave& record) {
    // One star is paid back for each of these ids that is found. The id is erased with it, so the
    // next load doesn't pay again.
    for (std::string_view removed : {"keep", "gacha", "rain", "jam1", "jam2", "weight", "tail"}) {
        const auto found = std::find(record.owned.begin(), record.owned.end(), removed);
        if (found == record.owned.end()) continue;
        record.owned.erase(found);
        record.stars = AddSat(record.stars, 1);
    }
    std::erase_if(record.shop, [&](const IdLevelEntry& item) {
        if (item.id != "start") return false;
        constexpr double FirstPrice = 20;  // doubled with every level
        // This is the sum of the doubling prices: level 3 cost 20 + 40 + 80 = 140, which is 20 *
        // (8 - 1). The cap of 1000 keeps the power within the range of a double.
        record.dust = Finite(record.dust + FirstPrice * (std::pow(2, std::min(item.level, 1000)) - 1));
        return true;
    });
}

} // namespace

void TranscendSystem::Import(TranscendSave record) {
    record.count = Clamp(record.count, 0, MostTranscends);
    record.stars = std::max(0, record.stars);
    record.gainStars = std::max(0, record.gainStars);
    for (double* amount : {&record.dust, &record.gainDust, &record.cycleSeconds, &record.lastCycleSeconds, &record.prevCycleSeconds}) *amount = Amount(*amount);
    for (int* depth : {&record.bestDepth, &record.lastDepth}) *depth = Clamp(*depth, 0, MostDepth);
    record.cycleBest = Clamp(record.cycleBest, -1, MostDepth);
    record.trunkGrant = Clamp(record.trunkGrant, 0, CountSegments);
    record.homeward = Clamp(record.homeward, 0, 2);
    record.homewardSeed = Clamp(record.homewardSeed, -1, MostDepth);
    record.homewardPieces = Clamp(record.homewardPieces, 0, MostDepth);
    for (IdLevelEntry& item : record.shop) item.level = Clamp(item.level, 0, HighestShopLevel);
    for (DoorRecord& door : record.doorRecords) {
        door.best = Clamp(door.best, 0, MostDepth);
        door.clear = Amount(door.clear);
    }
    for (auto* splits : {&record.splits, &record.prevSplits}) for (SplitEntry& split : *splits) split.t = Amount(split.t);
    // A negative depthLit marks a record without that number, so it is derived from the best
    // depth, which was clamped above: with the gate broken, depth 160 gives 3.
    if (record.depthLit < 0) record.depthLit = record.gate ? DepthReached(record.bestDepth) : 0;
    // Runs after the clamping, so that the refund is added to valid stars and dust and no shop
    // level is negative.
    Refund(record);

    State = std::move(record);
    VoidDoors::Resume();
    ResumeVoidPending = State.inVoid;
    VoidPerks::Refresh();
    Changed();
}

} // namespace Marrowvane
