// The bed: its slots, what grows in them, and the order of a frame.

#include "garden/Garden.h"

#include "engine/picture/Sprite.h"
#include "garden/GardenView.h"
#include "kit/UiSprites.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "text/Loc.h"

namespace Marrowvane {
namespace {

constexpr int BaseCapacity = 40;  // the skill tree widens it to all of its slots
constexpr float GrowSeconds = 24;

// The next run finds some plants half grown, never two of the same height.
constexpr int StartPlants = 2;
constexpr Vec2 StartProgress{0.3f, 0.7f};

// Plants keep off the rim of the bed, and off each other where there is room.
constexpr float InsetSide = 18, InsetTop = 40, InsetBottom = 6;
constexpr Vec2 Spacing{36, 24};  // about a fruit
constexpr int PlaceTries = 12, CandidateTries = 16;

// In pixels of the bed. Without a skin the soil is the whole bed, which leaves x from 18 to 222
// and y from 6 to 278. Should the insets be wider than the soil, the area shrinks to its low edge
// instead of turning inside out.
Rect PlantableArea() {
    const UiSkin* skin = UiSprites::Skin();
    const Rect soil = skin && skin->gardenSoil ? skin->gardenSoilRect : Rect{0, 0, 1, 1};
    const Vec2 low = soil.Min() * Garden::Bed + Vec2{InsetSide, InsetBottom};
    const Vec2 high = Vec2{soil.Right(), std::min(soil.Top(), 1.f)} * Garden::Bed - Vec2{InsetSide, InsetTop};
    return Rect::FromEdges(low.x, low.y, std::max(low.x, high.x), std::max(low.y, high.y));
}

template <class Test> int Count(const std::array<Plant, Garden::MaxPlants>& plants, Test test) {
    return int(std::count_if(plants.begin(), plants.end(), test));
}

} // namespace

// Reads the tree directly, not through OnTreeChanged, so a garden that is already open here
// doesn't count as newly opened and queues no starting plants.
void Garden::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &Garden::OnRunReset);
    EnsureHooks();
    RefreshTreeCache();
    SyncKnownKinds(false);
    ResetGauge();
}

void Garden::Update() {
    EnsureHooks();
    SampleLandingGold();
    // The flag is cleared even while the garden is closed; OnTreeChanged sets it again on opening.
    // This comes before the time check, so the first plants also appear while time stands still.
    if (std::exchange(startPending, false) && unlocked) PlantRunStart();
    const float seconds = Time::Delta() * std::max<float>(0, DebugTimeScale);
    if (!unlocked || seconds <= 0) return;
    state.clock += double(seconds);
    TickAutoHarvest(seconds);
    Grow(seconds);
    FillGauge(seconds);
    PlantReserve();
}

// --- What the run tells it ---

void Garden::EnsureHooks() {
    // Each system is compared with the one last heard, as it may appear or be replaced between
    // frames. The old one is unsubscribed if it still exists; without the comparison every frame
    // would add another handler.
    if (SkillTreeSystem* now = SkillTreeSystem::Instance; now != tree.Get()) {
        if (tree) tree->OnTreeChanged.Remove(this, &Garden::OnTreeChanged);
        if (now) now->OnTreeChanged.Add(this, &Garden::OnTreeChanged);
        tree = now;
    }
    if (LevelController* now = LevelController::Instance; now != level.Get()) {
        if (level) level->OnLevelKilled.Remove(this, &Garden::OnLevelKilled);
        if (now) now->OnLevelKilled.Add(this, &Garden::OnLevelKilled);
        level = now;
    }
    if (RelicSystem* now = RelicSystem::Instance; now != relics.Get()) {
        if (relics) relics->OnChanged.Remove(this, &Garden::RefreshTreeCache);
        if (now) now->OnChanged.Add(this, &Garden::RefreshTreeCache);
        relics = now;
    }
}

void Garden::RefreshTreeCache() {
    const SkillTreeSystem* skills = SkillTreeSystem::Instance;
    unlocked = !skills || skills->GardenUnlockedCached();
    rank = skills ? skills->GardenFieldRank() : 0;
    const int relics = ToInt(double(SkillTreeSystem::Relic(RelicStat::GardenCapacity)));
    // Rank 2 and 5 from relics give 40 + 40 + 5 = 85 before the clamp. The saturating sum keeps a
    // huge relic bonus from wrapping round to a negative.
    capacity = Clamp(AddSat(BaseCapacity + CapacityPerRank * rank, relics), 1, MaxPlants);
}

void Garden::OnTreeChanged() {
    const bool wasUnlocked = unlocked;
    const int oldRank = rank;
    RefreshTreeCache();
    if (unlocked && !wasUnlocked) startPending = true;
    SyncKnownKinds(true);
    if (unlocked != wasUnlocked || rank != oldRank) OnLayoutChanged();
}

void Garden::OnRunReset() {
    // The garden's clock runs on across runs, so the wait since the last ticket restarts from its
    // present time, not from zero.
    state.lastTicketAt = state.clock;
    state.plants.fill({});
    ++plantsVersion;
    forcedNext.reset();
    state.reserve = 0;
    ResetGauge();
    income.Restart();
    resync = true;
    startPending = true;
}

void Garden::ClearNow() {
    // The plants stay. One that waited for its wave goes on growing from its progress in Grow.
    for (Plant& plant : state.plants) {
        plant.waveAt.reset();
        plant.fertilizer = 0;
    }
}

// --- Questions ---

int Garden::AliveCount() const { return Count(state.plants, [](const Plant& plant) { return plant.alive; }); }
int Garden::IncomingCount() const { return Count(state.plants, [](const Plant& plant) { return plant.incoming; }); }
int Garden::RipeCount() const { return Count(state.plants, [](const Plant& plant) { return plant.Ripe(); }); }
// Falls below zero when capacity drops under what is in use, since no plant is removed for that;
// ReserveSlot therefore refuses at zero and below.
int Garden::FreeSlots() const { return capacity - Count(state.plants, [](const Plant& plant) { return !plant.Free(); }); }

const Plant& Garden::GetPlant(int slot) const {
    static const Plant none;
    return slot >= 0 && slot < MaxPlants ? state.plants[std::size_t(slot)] : none;
}

float Garden::CycleSeconds() const {
    const SkillTreeSystem* skills = SkillTreeSystem::Instance;
    // A multiplier of 1.5 gives 16 seconds. The floor of 0.2 caps a cycle at 120 and rules out a
    // division by zero.
    return GrowSeconds / std::max(0.2f, skills ? skills->GardenGrowMultiplier() : 1);
}

// --- Places ---

// How far the nearest plant is, in its own size: below 1 they overlap.
float Garden::Crowding(Vec2 pixel) const {
    // Squared distance, which compares with 1 just as the distance would: 18 aside and 12 up gives
    // 0.25 + 0.25 = 0.5, too close. An empty bed gives the largest float, so the first spot tried
    // will do.
    float nearest = std::numeric_limits<float>::max();
    for (const Plant& plant : state.plants) {
        if (plant.Free()) continue;
        const Vec2 away = pixel - PixelOf(plant);
        nearest = std::min(nearest, Vec2{away.x / Spacing.x, away.y / Spacing.y}.SqrLength());
    }
    return nearest;
}

Vec2 Garden::PickPlace() const {
    const Rect area = PlantableArea();
    const auto any = [&] {
        const float x = Random::Range(area.Left(), area.Right());
        return Vec2{x, Random::Range(area.Bottom(), area.Top())};
    };
    const auto normal = [](Vec2 pixel) { return Vec2{pixel.x / Bed.x, pixel.y / Bed.y}; };
    for (int i = 0; i < PlaceTries; ++i)
        if (const Vec2 pixel = any(); Crowding(pixel) >= 1) return normal(pixel);

    Vec2 best;
    // No spot was roomy enough, so the roomiest of 16 more is taken. Starting at −1 lets the first
    // candidate win even if it lies right on another plant, at 0.
    float most = -1;
    for (int i = 0; i < CandidateTries; ++i) {
        const Vec2 pixel = any();
        const float room = Crowding(pixel);
        if (room > most) {
            best = pixel;
            most = room;
        }
    }
    return normal(best);
}

Vec2 Garden::KeptInBed(Vec2 place) const {
    // Clamping can't mend a NaN, so such a place is drawn anew. Others move to the nearest edge:
    // with the whole bed as soil, an x of 0.02 is pixel 4.8 and comes back as 18 / 240 = 0.075.
    if (!std::isfinite(place.x) || !std::isfinite(place.y)) return PickPlace();
    const Rect area = PlantableArea();
    const Vec2 pixel = place * Bed;
    return {Clamp(pixel.x, area.Left(), area.Right()) / Bed.x, Clamp(pixel.y, area.Bottom(), area.Top()) / Bed.y};
}

// Without a screen: about where the shelf would be, left of the field.
Vec2 Garden::WorldPlaceOf(int slot) const {
    if (Vec2 at; GardenView::Instance && GardenView::Instance->TryGetPlantWorldPoint(slot, at)) return at;
    const Plant& plant = GetPlant(slot);
    const Vec2 corner{PlayfieldBounds::PlayfieldRect.Left() - 2.71f, -2.28f};
    return corner + (plant.placed ? plant.place : Vec2{0.5f, 0.3f}) * Vec2{2.22f, 2.94f};
}

// --- Planting and ripening ---

// The fruit on the field also grows here. One without a picture lets another take its place.
const FruitDef* Garden::PickFruit(int slot) const {
    if (!level || !level->Table()) return nullptr;
    if (const LevelDef* now = level->CurrentLevel(); now && now->fruit && now->fruit->icon) return now->fruit;
    std::vector<const FruitDef*> drawn;
    for (const FruitDef& fruit : level->Table()->Fruits())
        if (fruit.icon) drawn.push_back(&fruit);
    // Slots take turns, shifted by the level: slot 7 at level index 3 with four pictures gives 10
    // % 4 = 2. A negative index counts as 0, or the sum could turn into a huge unsigned number.
    return drawn.empty() ? nullptr : drawn[std::size_t(slot + std::max(0, level->LevelIndex())) % drawn.size()];
}

// Takes the slot that has been empty for the longest time. −1 when the garden is full.
int Garden::ReserveSlot(SeedSource source) {
    if (FreeSlots() <= 0) return -1;
    int slot = -1;
    // The number in freed comes from RemovePlant's running count, so it is smaller for slots
    // emptied earlier; ties go to the lowest slot. The search covers all slots, as capacity limits
    // how many are in use, not which.
    for (int i = 0; i < MaxPlants; ++i)
        if (GetPlant(i).Free() && (slot < 0 || GetPlant(i).freed < GetPlant(slot).freed)) slot = i;
    if (slot < 0) return -1;
    Plant& plant = state.plants[std::size_t(slot)];
    plant.place = PickPlace();
    plant.placed = true;
    plant.incoming = true;
    plant.source = source;
    plant.fruit = PickFruit(slot);
    return slot;
}

void Garden::PlantAt(int slot, SeedSource source, bool notify) {
    Plant& plant = state.plants[std::size_t(slot)];
    plant.alive = true;
    plant.incoming = false;
    plant.progress = 0;
    plant.waveAt.reset();
    plant.plantedAt = state.clock;
    plant.jam = level ? level->JamReward() : 0;
    plant.place = plant.placed ? KeptInBed(plant.place) : PickPlace();
    plant.placed = true;
    // ReserveSlot may have found no fruit, for want of a level or a picture; the arrival tries
    // again.
    if (!plant.fruit) plant.fruit = PickFruit(slot);
    plant.kind = FruitKind::Normal;
    // All but the kind is settled before the roll, so RollKind finds a living, plain plant in this
    // slot and not what grew here earlier.
    ++plantsVersion;
    plant.kind = RollKind(slot);
    if (notify) OnPlanted(slot, source);
}

// Its place stays known: fertilizer that is still on its way plants a new seed there.
void Garden::RemovePlant(int slot) {
    Plant& plant = state.plants[std::size_t(slot)];
    plant.alive = plant.incoming = false;
    plant.fruit = nullptr;
    plant.kind = FruitKind::Normal;
    plant.progress = 0;
    plant.waveAt.reset();
    plant.freed = ++state.removals;
    ++plantsVersion;
}

void Garden::Ripen(int slot) {
    Plant& plant = state.plants[std::size_t(slot)];
    if (!plant.alive) return;
    plant.progress = 1;
    plant.waveAt.reset();
    OnRipened(slot);
    ShowTipOnce("harvestTip", "garden.tip.ripe", slot);
}

void Garden::Grow(float seconds) {
    const float step = seconds / CycleSeconds();
    for (int slot = 0; slot < MaxPlants; ++slot) {
        Plant& plant = state.plants[std::size_t(slot)];
        if (!plant.alive) continue;
        if (plant.waveAt) {
            // A plant in a wave stops growing and ripens by Time::Now, which DebugTimeScale
            // doesn't touch.
            if (Time::Now() >= *plant.waveAt) Ripen(slot);
            continue;
        }
        if (plant.progress < 1) {
            plant.progress += step;
            if (plant.progress < 1) continue;
            Ripen(slot);
        }
        // Reached by a ticket that was ripe before, not just by one that ripened now, so one
        // ripened by its wave is collected in the next frame.
        if (plant.kind == FruitKind::Ticket) CollectTicket(slot);
    }
}

void Garden::PlantRunStart() {
    const int count = std::min(StartPlants, capacity), first = Random::Range(0, count);
    for (int i = 0; i < count; ++i) {
        const int slot = ReserveSlot(SeedSource::Natural);
        if (slot < 0) break;
        PlantAt(slot, SeedSource::Natural, false);
        // Two plants get a half of the range each, with a gap between: heights of 0.075 to 0.425
        // and 0.575 to 0.925 become progress of 0.33 to 0.47 and 0.53 to 0.67. The random first
        // decides which one is taller.
        const float height = (Random::Range(0.15f, 0.85f) + float((first + i) % count)) / float(count);
        state.plants[std::size_t(slot)].progress = Lerp(StartProgress.x, StartProgress.y, height);
    }
    AssignFirstGolden();
    AssignFirstTicket();
    ResetGauge();
}

// A tip that can't be shown now, or goes before it could be read, comes at the next occasion.
void Garden::ShowTipOnce(std::string_view key, std::string_view text, int slot) {
    RelicSystem* relics = RelicSystem::Instance;
    GardenView* view = GardenView::Instance;
    if (!relics || relics->SeenTip(key) || !view || !view->CanShowToast() || view->Says(Loc::T(text))) return;
    // Only the callback marks the tip as seen. It may outlive this call, so it owns a copy of the
    // key and looks the relic system up again, which may be gone by then.
    view->ShowToast(Loc::T(text), slot, [key = std::string(key)] {
        if (RelicSystem::Instance) RelicSystem::Instance->MarkTip(key);
    });
}

} // namespace Marrowvane
