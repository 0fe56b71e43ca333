// What a new plant will bear: mostly plain fruit, sometimes golden or special ones, and tickets for those who waited.

#include "garden/Garden.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/WeightedPick.h"
#include "run/SpecialKeys.h"

namespace Marrowvane {
namespace {

// SpecialCap does two jobs in RollSpecial: it is the highest chance a single roll may have, and
// the sum of weights from which on the pause gets shorter.
constexpr float TicketBaseChance = 0.0025f, GoldenBaseChance = 0.04f, SpecialCap = 0.25f;
constexpr double TicketPitySeconds = 10, SpecialGateSeconds = 20;  // on the garden's clock
constexpr int DroughtLimit = 12, MostInARow = 2;

constexpr std::string_view FirstGolden = "firstGolden", FirstTicket = "firstTicket";

} // namespace

// The switch has no default, so a compiler that warns about unhandled enum values points here when
// a kind is added. The empty key means there is no tip to look up here; the one for tickets is
// shown by BecomeTicket.
std::string_view Garden::TipKeyOf(FruitKind kind) {
    switch (kind) {
        case FruitKind::Sugar: return "garden.tip.sugar";
        case FruitKind::Frost: return "garden.tip.frost";
        case FruitKind::Honey: return "garden.tip.honey";
        case FruitKind::Fizzy: return "garden.tip.fizzy";
        case FruitKind::Bumper: return "garden.tip.bumper";
        case FruitKind::Normal:
        case FruitKind::Golden:
        case FruitKind::Ticket: break;
    }
    return {};
}

// The relic's value is in percent, the other two are shares of one. With a relic of 2 and nothing
// from the skills this gives 0.0025 + 0.02 = 0.0225. A sum below zero counts as no chance.
float Garden::TicketChance() const {
    const SkillTreeSystem* skills = SkillTreeSystem::Instance;
    return std::max(0.f, TicketBaseChance + (skills ? skills->TicketChance() : 0) + SkillTreeSystem::Relic(RelicStat::TicketChance) / 100);
}

// The order is the rank: a forced kind, then an owed ticket, a ticket by waiting or luck, a
// special fruit, and at last golden or normal. The caller has to write the result into the plant,
// but the bookkeeping for tickets and special fruit is already done when this returns.
FruitKind Garden::RollKind(int slot) {
    if (forcedNext) {
        // The exchange empties forcedNext, so it holds for one roll. The kind still goes through
        // BecomeTicket or CommitSpecial, which keeps the ticket clock, drought and streak as after
        // a natural roll.
        const FruitKind kind = *std::exchange(forcedNext, std::nullopt);
        return kind == FruitKind::Ticket ? BecomeTicket(slot) : IsSpecial(kind) ? CommitSpecial(kind) : kind;
    }
    // Without a RelicSystem the debt stays as it is and the roll goes on below.
    if (ticketsOwed > 0 && RelicSystem::Instance) {
        --ticketsOwed;
        return BecomeTicket(slot);
    }
    // Once the waiting time is over the ticket is certain and no random number is drawn.
    if (state.clock - state.lastTicketAt >= TicketPitySeconds || Random::Roll(TicketChance())) return BecomeTicket(slot);
    if (const auto special = RollSpecial()) return *special;
    const SkillTreeSystem* skills = SkillTreeSystem::Instance;
    // The skill tree's chance replaces the base chance, it isn't added to it.
    return Random::Roll(skills ? skills->GoldenFruitChance() : GoldenBaseChance) ? FruitKind::Golden : FruitKind::Normal;
}

// Rolled, owed, forced and first tickets all pass through here, so each of them starts the wait
// for the next one anew. The plant itself isn't changed: the kind is only returned.
FruitKind Garden::BecomeTicket(int slot) {
    state.lastTicketAt = state.clock;
    OnTicketPlanted(slot);
    ShowTipOnce("ticketTip", "garden.tip.ticket", slot);
    return FruitKind::Ticket;
}

// --- Special fruit ---

bool Garden::IsOpen(FruitKind kind) const {
    const SkillTreeSystem* skills = SkillTreeSystem::Instance;
    // IsSpecial has to come before SpecialIndex, since other kinds have no place in GardenFruits.
    // Import relies on this when it asks about numbers from a save.
    return skills && IsSpecial(kind) && skills->SpecialFruitChance(SpecialKeys::GardenFruits[std::size_t(SpecialIndex(kind))]) > 0;
}

// One at a time, with a pause between them, which is the shorter the further all chances go beyond their limit. A kind that was just opened comes first, none comes three times in a row while
// there are others, and after a long drought one is certain.
std::optional<FruitKind> Garden::RollSpecial() {
    const SkillTreeSystem* skills = SkillTreeSystem::Instance;
    if (!skills) return {};
    const float relics = SkillTreeSystem::Relic(RelicStat::SpecialFruitChance) / 100;
    std::array<float, SpecialFruits> weights{};
    float total = 0;
    bool any = false;
    for (std::size_t i = 0; i < weights.size(); ++i) {
        const float chance = skills->SpecialFruitChance(SpecialKeys::GardenFruits[i]);
        // The relic bonus goes only to kinds the skill tree has opened; it can't open one by
        // itself.
        if (chance <= 0) continue;
        any = true;
        total += weights[i] = chance + relics;
    }
    // A single special plant alive in the bed blocks the next one, however long the pause has been
    // over.
    const bool growing = std::any_of(state.plants.begin(), state.plants.end(), [](const Plant& plant) { return plant.alive && IsSpecial(plant.kind); });
    // Up to a total of 0.25 the pause is the full 20 seconds. With 0.5 it is 20 * 0.25 / 0.5 = 10
    // seconds, so chances above the cap still count for something.
    const double pause = SpecialGateSeconds * double(SpecialCap / std::max(total, SpecialCap));
    if (!any || growing || state.clock - state.lastSpecialAt < pause) return {};

    // Newly opened kinds skip the roll but not the gate above. Each entry leaves the queue before
    // it is judged, so one that has been closed again since is dropped and the next gets its turn.
    while (!state.newKinds.empty()) {
        const FruitKind kind = state.newKinds.front();
        state.newKinds.erase(state.newKinds.begin());
        if (weights[std::size_t(SpecialIndex(kind))] > 0) return CommitSpecial(kind);
    }
    // Only rolls that got past the gate count as misses. After twelve of them drought is 12, the
    // roll is skipped and the thirteenth try goes on to pick a kind.
    if (state.drought < DroughtLimit && !Random::Roll(std::min(total, SpecialCap))) {
        ++state.drought;
        return {};
    }
    // After an import lastSpecial is Normal, which has no weight, hence the check before the index
    // is taken. If one kind alone is open, total equals its weight, the difference is zero and it
    // may come again.
    if (state.streak >= MostInARow && IsSpecial(state.lastSpecial)) {
        float& again = weights[std::size_t(SpecialIndex(state.lastSpecial))];
        if (total - again > 0) again = 0;
    }
    const int picked = PickByWeight(SpecialFruits, [&](int i) { return weights[std::size_t(i)]; }, Random::Value);
    // A negative result picks nothing and leaves drought and streak untouched.
    if (picked < 0) return {};
    return CommitSpecial(SpecialFruit(picked));
}

// Forced and queued kinds are counted here too, though the limit on repeats isn't applied to them.
FruitKind Garden::CommitSpecial(FruitKind kind) {
    state.drought = 0;
    // This has to compare with the previous kind before the next line overwrites it. Sugar after a
    // single Sugar makes the streak 2, and then the next weighted pick leaves Sugar out if others
    // are open.
    state.streak = kind == state.lastSpecial ? state.streak + 1 : 1;
    state.lastSpecial = kind;
    return kind;
}

// Remembers which special kinds are open and queues those that were closed at the last call.
// Import passes false, so that what a loaded skill tree already has open isn't taken for new.
void Garden::SyncKnownKinds(bool enqueue) {
    std::vector<FruitKind>& queue = state.newKinds;
    for (int i = 0; i < SpecialFruits; ++i) {
        const FruitKind kind = SpecialFruit(i);
        // The exchange runs whether or not anything is queued, so known is up to date after each
        // call.
        const bool open = IsOpen(kind), wasOpen = std::exchange(state.known[std::size_t(i)], open);
        if (enqueue && open && !wasOpen && std::find(queue.begin(), queue.end(), kind) == queue.end()) queue.push_back(kind);
    }
}

// --- What every player meets early ---

// The plant that ripens first is golden until the first golden fruit was picked …
void Garden::AssignFirstGolden() {
    // The tip isn't marked here, so this may run several times. A golden plant that is still alive
    // ends it below, which prevents a second gift.
    if (!RelicSystem::Instance || RelicSystem::Instance->SeenTip(FirstGolden)) return;
    Plant* highest = nullptr;
    for (Plant& plant : state.plants) {
        if (!plant.alive) continue;
        if (plant.kind == FruitKind::Golden) return;
        // Strictly greater, so among equals the one in the lowest slot wins.
        if (plant.kind == FruitKind::Normal && (!highest || plant.progress > highest->progress)) highest = &plant;
    }
    if (highest) highest->kind = FruitKind::Golden;
}

// … and if that didn't work out, the first fruit of all becomes it in the player's hand.
void Garden::MakeFirstGolden(Plant& picked) {
    if (picked.kind != FruitKind::Normal || !RelicSystem::Instance || RelicSystem::Instance->SeenTip(FirstGolden)) return;
    // Golden plants that haven't been revealed turn normal again, so that the gift moves to the
    // picked fruit instead of being doubled.
    for (Plant& plant : state.plants)
        if (plant.alive && plant.kind == FruitKind::Golden && !plant.Revealed()) plant.kind = FruitKind::Normal;
    picked.kind = FruitKind::Golden;
}

// Gives the least grown normal plant the first ticket. If a ticket already grows, it returns
// without marking the tip, so a later call can still hand out the gift.
void Garden::AssignFirstTicket() {
    RelicSystem* relics = RelicSystem::Instance;
    if (!relics || relics->SeenTip(FirstTicket)) return;
    int lowest = -1;
    for (int slot = 0; slot < MaxPlants; ++slot) {
        const Plant& plant = GetPlant(slot);
        if (!plant.alive) continue;
        if (plant.kind == FruitKind::Ticket) return;
        if (plant.kind == FruitKind::Normal && (lowest < 0 || plant.progress < GetPlant(lowest).progress)) lowest = slot;
    }
    if (lowest < 0) return;
    // The kind is written here because BecomeTicket doesn't do it; that call adds the clock, the
    // planting event and the tip.
    state.plants[std::size_t(lowest)].kind = FruitKind::Ticket;
    relics->MarkTip(FirstTicket);
    BecomeTicket(lowest);
}

// Whoever owns the skill gets a ticket for every so many harvests.
void Garden::CountTowardsTicket() {
    const SkillTreeSystem* skills = SkillTreeSystem::Instance;
    // The count goes up only when both checks before it pass, so harvests without the skill don't
    // count.
    if (!skills || !skills->InstantHarvestUnlocked() || ++harvestsToTicket < HarvestsToTicket) return;
    // The debt is paid by RollKind with the next plant that isn't forced, not at the harvest
    // itself.
    harvestsToTicket -= HarvestsToTicket;
    ++ticketsOwed;
}

} // namespace Marrowvane
