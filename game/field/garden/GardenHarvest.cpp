// The harvest: what fruit pays, who picks it, and what special fruit does when it is picked.

#include "bonus/HotTime.h"
#include "garden/Garden.h"
#include "garden/GardenFieldFx.h"
#include "garden/GardenView.h"
#include "landing/LandingResolver.h"
#include "landing/LandingSpecials.h"
#include "pickups/JamPot.h"
#include "platform/TimeDirector.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/Contribution.h"
#include "run/EconomyManager.h"
#include "run/Homeward.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "run/RunRecord.h"
#include "run/SpecialKeys.h"

namespace Marrowvane {
namespace {

constexpr double HarvestSeconds = 48;                     // of landing income, of which a fruit pays its share
constexpr double BaseGold = 25, GoldPerLevel = 0.35;      // but never less than this
constexpr double GoldenMultiplier = 6;
constexpr float AutoHarvestInterval = 0.12f, BumperInterval = 0.08f;

// Relic values are in percent: 5 adds 0.05 to the share.
double HarvestShare() { return Garden::BaseHarvestShare + double(SkillTreeSystem::Relic(RelicStat::HarvestShare)) / 100; }
bool RollRelic(RelicStat stat) { return Random::Roll(SkillTreeSystem::Relic(stat) / 100); }

} // namespace

// --- Gold ---

void Garden::SampleLandingGold() {
    // Gold gathered before a resync is taken and thrown away, or it would count as the income of a
    // single frame.
    if (std::exchange(resync, false)) {
        LandingResolver::TakeLandingGold();
        return;
    }
    const double seconds = double(Time::Delta());
    // While time stands still the gold is left where it is and goes into the next sample.
    if (seconds > 0) income.Sample(LandingResolver::TakeLandingGold(), seconds);
}

// How many times more a fruit pays if the given fraction is added to its part of the best income.
// If the usual share is worth 2.4 s of income and the raised part 3 s, that is 1.25; it never
// falls below 1.
double Garden::HarvestFactor(double ofBestIncome) {
    const double usual = std::max(HarvestShare() * HarvestSeconds, BestIncomeFraction);
    return std::max(usual, BestIncomeFraction + ofBestIncome) / usual;
}

// The highest of three: a share of the present income, a floor that grows with the level, and a
// part of the best income so far. The floor at level index 10 is 25 * 4.5 = 112.5; without a level
// it is 25.
double Garden::HarvestGoldNow() const {
    const SkillTreeSystem* skills = SkillTreeSystem::Instance;
    const double least = BaseGold * (1 + GoldPerLevel * (level ? level->LevelIndex() : 0));
    const double ofBest = income.Best() * (BestIncomeFraction + double(skills ? skills->GardenBaseGoldFraction() : 0));
    return std::max({HarvestShare() * HarvestSeconds * LandingGoldPerSecond(), least, ofBest});
}

// --- Who picks ---

bool Garden::TryHarvest(int slot) {
    // A plant that a bumper wave has marked can't be picked by hand while its time is set.
    if (!unlocked || Homeward::Quiet() || !IsRipe(slot) || GetPlant(slot).waveAt) return false;
    Pick(slot, true);
    return true;
}

void Garden::CollectTicket(int slot) {
    if (!Homeward::Quiet()) Pick(slot, false);
}

// One fruit at a time, going on where it stopped, so that every plant gets its turn.
void Garden::TickAutoHarvest(float seconds) {
    const SkillTreeSystem* skills = SkillTreeSystem::Instance;
    if (!skills || !skills->GardenAutoHarvest() || !autoHarvestEnabled || Homeward::Quiet()) return;
    autoHarvestTimer -= seconds;
    if (autoHarvestTimer > 0) return;
    // The time by which the timer ran over shortens the next wait, as far as Unseen passes it on.
    // The timer restarts even if nothing is ripe, so the search doesn't run every frame.
    autoHarvestTimer = AutoHarvestInterval - float(TimeDirector::Unseen(-double(autoHarvestTimer)));
    for (int i = 0; i < MaxPlants; ++i) {
        const int slot = (autoHarvestSlot + i) % MaxPlants;
        const Plant& plant = GetPlant(slot);
        if (!plant.Ripe() || plant.waveAt || plant.kind == FruitKind::Ticket) continue;
        // May equal MaxPlants; the modulo above brings it back to 0.
        autoHarvestSlot = slot + 1;
        return Pick(slot, false);
    }
}

// --- What it pays ---

void Garden::Pick(int slot, bool byHand) {
    Plant& plant = state.plants[std::size_t(slot)];
    TranscendSystem::Split(TranscendSystem::SplitGarden);
    // Has to come before the kind is read, so that a change it makes to the plant counts for this
    // pick.
    MakeFirstGolden(plant);
    const FruitKind kind = plant.kind;
    const bool golden = kind == FruitKind::Golden;

    // A golden fruit pays six times as much, and the relic adds to the six: a value of 2 makes it
    // 8.
    const double factor = golden ? GoldenMultiplier + double(SkillTreeSystem::Relic(RelicStat::GoldenFruitMultiplier)) : 1;
    const double gold = EconomyManager::ToGold(HarvestGoldNow() * factor);
    if (gold > 0) {
        Contribution::Add(Contribution::Kind::Gold, Contribution::Garden, gold);
        RunRecord::AddGold(RunRecord::Source::Garden, gold);
        if (EconomyManager::Instance) EconomyManager::Instance->AddGold(gold);
    }
    if (kind == FruitKind::Ticket) PayTickets(slot);
    const std::int64_t jam = golden ? PayJam(slot) : 0;
    CountTowardsTicket();
    // Listeners still find the plant in its slot, since it is removed only further down.
    OnHarvestPaid({slot, gold, jam, golden, byHand});
    OnHarvest(slot);

    // Kept now because the neighbour is sought around this place after the plant is gone.
    const Vec2 pixel = PixelOf(plant);
    if (IsSpecial(kind)) {
        state.lastSpecialAt = state.clock;
        // Must run before RemovePlant: the effect starts from the plant's place, and a bumper wave
        // measures its distances from it.
        FireSpecial(slot, kind, false);
        FireSecondSpecial(slot, kind);
    }
    // Removed before the neighbour is sought, so that the picked plant isn't among those looked
    // at.
    RemovePlant(slot);
    RipenNeighbour(pixel);
}

void Garden::PayTickets(int slot) {
    RelicSystem* relics = RelicSystem::Instance;
    // The event reports what AddTickets returns. Without a RelicSystem there is neither a ticket
    // nor an event.
    if (relics) OnTicketHarvested(slot, relics->AddTickets(RollRelic(RelicStat::TicketDouble) ? 2 : 1));
}

// A part of a kill's jam. What is less than one waits for the next golden fruit.
std::int64_t Garden::PayJam(int slot) {
    const SkillTreeSystem* skills = SkillTreeSystem::Instance;
    // The plant's own amount counts if it is higher than the level's present reward: with 40 on
    // the plant and 30 from the level, 40.
    const std::int64_t kill = std::max(GetPlant(slot).jam, level ? level->JamReward() : 0);
    // With a bonus of 5, a kill worth 50 and 0.7 carried over, 3.2 is owed: 3 is paid and 0.2
    // waits.
    const double owed = jamCarry + double(skills ? skills->GardenJamBonus() : 0) / 100 * double(kill);
    const std::int64_t jam = ToLong(owed);
    jamCarry = std::fmod(owed, 1);
    // Either the flight carries the jam and pays it at landing, or it is paid here; never both.
    // With no view, or no place for another flight, it is paid here.
    if (jam >= 1 && !(GardenView::Instance && GardenView::Instance->TryLaunchJam(slot, jam))) GiveGardenJam(jam, true);
    if (RelicSystem::Instance) RelicSystem::Instance->MarkTip("firstGolden");
    return jam;
}

void Garden::GiveGardenJam(std::int64_t jam, bool animate) {
    // The pot takes the jam if there is one, and only without it does the AscensionSystem get it
    // directly.
    if (jam < 1) return;
    if (JamPot::Instance) JamPot::Instance->Receive(jam, {.animate = animate, .countsForJars = false});
    else if (AscensionSystem::Instance) AscensionSystem::Instance->GrantJam(jam);
}

// --- Special fruit ---

// A relic can add a second effect to a fruit; that one does without a honey jar if none can come at once.
void Garden::FireSpecial(int slot, FruitKind kind, bool second) {
    const Vec2 from = WorldPlaceOf(slot);
    GardenFieldFx* flights = GardenFieldFx::Instance;
    LandingSpecials* field = LandingSpecials::Instance;
    switch (kind) {
        case FruitKind::Sugar:
        case FruitKind::Frost: {
            const GardenZoneKind zone = kind == FruitKind::Frost ? GardenZoneKind::Frost : GardenZoneKind::Sugar;
            // With GardenFieldFx the patch opens when the lump lands, without it at once.
            if (flights) flights->LaunchZoneFruit(zone, from);
            else if (field) field->zones.Open(zone, field->zones.PickCentre());
            break;
        }
        case FruitKind::Honey: {
            if (GardenView::Instance) GardenView::Instance->EndTip(kind);  // the jar comes out where it stands
            HotTime* honey = HotTime::Instance;
            Vec2 jar;
            // The jar is reserved before anything flies, because the honey needs its place as a
            // target. Whoever reserves must see to the release: the flight does so when it lands,
            // and the branch without flights right away.
            if (honey && honey->TryReserveGardenJar(from.y, jar)) {
                if (flights) flights->LaunchHoney(from, jar);
                else honey->ReleaseGardenJar();
            } else if (second) {
                // Leaves before the event and the tip, as nothing has happened.
                return;
            } else if (honey) {
                // The fruit's own effect isn't lost when no jar can come now; it is queued.
                honey->QueueGardenJar();
            }
            break;
        }
        case FruitKind::Fizzy:
            if (flights) flights->LaunchFizz(from);
            else if (field) field->fizz.Fire(PlayfieldBounds::PlayfieldRect.Centre());
            break;
        case FruitKind::Bumper: StartBumper(slot); break;
        default: return;
    }
    OnSpecialFired(slot, kind);
    ShowTipOnce(fmt::format("fruit_{}", SpecialKeys::GardenFruits[std::size_t(SpecialIndex(kind))]), TipKeyOf(kind), slot);
}

void Garden::FireSecondSpecial(int slot, FruitKind kind) {
    // The second effect comes from FireSpecial directly, so it can't roll for a third.
    if (!SkillTreeSystem::Instance || !RollRelic(RelicStat::DoubleSpecial)) return;
    std::array<FruitKind, SpecialFruits> others;
    int count = 0;
    // Only kinds that are open, and not the one just picked, can be drawn. If there are none, the
    // roll has no effect.
    for (int i = 0; i < SpecialFruits; ++i)
        if (const FruitKind other = SpecialFruit(i); other != kind && IsOpen(other)) others[std::size_t(count++)] = other;
    if (count > 0) FireSpecial(slot, others[std::size_t(Random::Range(0, count))], true);
}

// Everything that grows ripens in a wave, the nearest plant first.
void Garden::StartBumper(int from) {
    const Vec2 centre = PixelOf(GetPlant(from));
    std::array<Plant*, MaxPlants> wave;
    std::size_t count = 0;
    // The bumper itself is still in its slot at this point, so it is left out by its address. A
    // plant that is growing gets a new time even if an earlier wave had set one.
    for (Plant& plant : state.plants)
        if (plant.Growing() && &plant != &state.plants[std::size_t(from)]) wave[count++] = &plant;
    const auto distance = [&](const Plant* plant) { return (PixelOf(*plant) - centre).SqrLength(); };
    // At equal distance the address decides, which is the order of the slots, so the wave runs the
    // same way each time.
    std::sort(wave.begin(), wave.begin() + count, [&](const Plant* a, const Plant* b) { return std::pair(distance(a), a) < std::pair(distance(b), b); });
    // The nearest gets its turn after 0.08 s, the third after 0.24 s.
    for (std::size_t i = 0; i < count; ++i) wave[i]->waveAt = Time::Now() + double(BumperInterval) * double(i + 1);
}

void Garden::RipenNeighbour(Vec2 pixel) {
    if (!RollRelic(RelicStat::ChainHarvest)) return;
    int nearest = -1;
    const auto distance = [&](int slot) { return (PixelOf(GetPlant(slot)) - pixel).SqrLength(); };
    for (int slot = 0; slot < MaxPlants; ++slot) {
        const Plant& plant = GetPlant(slot);
        // Special fruit and tickets are passed over; only normal and golden plants can be ripened
        // by the chain.
        if (!plant.Growing() || (plant.kind != FruitKind::Normal && plant.kind != FruitKind::Golden)) continue;
        // Only a smaller distance replaces the find, so of two equally near plants the lower slot
        // wins.
        if (nearest < 0 || distance(slot) < distance(nearest)) nearest = slot;
    }
    if (nearest >= 0) Ripen(nearest);
}

} // namespace Marrowvane
