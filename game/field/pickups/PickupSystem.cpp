/*
 * Carries payments over the field as small pieces and credits them on arrival. The spawning
 * methods roll a piece's course once and append it to pickups; Update then takes it through hop,
 * rest and flight, gathers what has finished in arrived and pays that out after the list has
 * settled. Jam goes a longer way: kills in quick succession are pooled in group, and a piece with
 * a shard may be taken over by JamPot. Pooling runs on Time::Real, movement on Time::Now, so times
 * of the two must not be compared.
 */
#include "pickups/PickupSystem.h"

#include "engine/picture/Camera.h"
#include "audio/AudioPool.h"
#include "cutlery/CutleryInstance.h"
#include "effects/NumberPopup.h"
#include "garden/Garden.h"
#include "garden/GardenView.h"
#include "pickups/JamPot.h"
#include "pickups/JamShards.h"
#include "pickups/PickupSink.h"
#include "run/AscensionSystem.h"
#include "run/EconomyManager.h"
#include "run/Homeward.h"
#include "run/JamMath.h"
#include "run/PlayfieldBounds.h"
#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {
namespace {

constexpr double JamChainGap = 0.4;       // a kill's jam this soon after another's joins a group …
constexpr double JamGroupMaxWait = 0.35;  // … which flies this long after it began
constexpr double DropSeconds = 0.18, FlipHopping = 0.07, FlipFlying = 0.05;
constexpr std::size_t MaxDrops = 64;

Vec2 OntoField(Vec2 p) {
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    return {Clamp(p.x, field.Left(), field.Right()), Clamp(p.y, field.Bottom(), field.Top())};
}
float In(Vec2 range) { return Random::Range(range.x, range.y); }

// The point of the world below a counter.
Vec2 Below(const Node* counter) {
    // Without a counter or a camera the point falls back to the world's origin.
    const Camera* camera = Camera::Main();
    return counter && camera ? camera->ScreenToWorld(counter->Position().XY()) : Vec2{};
}

} // namespace

void PickupSystem::Created() {
    Instance = this;
    pickups.reserve(512);
    arrived.reserve(512);
    drops.reserve(MaxDrops);
    MakeLook();
}

// --- Paying ---

PickupSystem::Pickup PickupSystem::Hopping(Kind kind, Vec2 from, Vec2 radius, float seconds, Vec2 height) const {
    Pickup pickup{.kind = kind, .start = from, .spawnTime = Time::Now()};
    const Vec2 way = Random::Direction();
    // The landing point is clamped, so a hop that begins near an edge still ends on the field.
    pickup.land = OntoField(from + way * In(radius));
    // With a variance of 0.15 a hop of 0.3 s takes between 0.255 and 0.345 s, so pieces born
    // together land apart.
    pickup.hopDuration = seconds * Random::Range(1 - hopVariance, 1 + hopVariance);
    pickup.hopHeight = In(height);
    return pickup;
}

Vec2 PickupSystem::RandomCurve() const {
    const float x = Random::Range(-flyCurve, flyCurve);
    return {x, Random::Range(-flyCurve, flyCurve)};
}

void PickupSystem::SpawnGold(Vec2 at, double gold) {
    // Written as a negation so that NaN is turned away too, which gold <= 0 would let through.
    if (!(gold > 0) || Homeward::NoRewards()) return;
    // Gold that can't be shown is credited on the spot, so a full list costs a coin but no money.
    if (Room() < 1 || !goldTarget) return CreditGold(gold);
    // On a full field a coin stands for all landings of a moment, or coins would cover the fruit.
    constexpr std::size_t Crowd = 100;  // pieces
    constexpr double Moment = 0.04;
    // Looking at the last entry is enough, since spawning appends and erasing keeps the order. The
    // moment counts from that coin's birth and not from the last merge: landings at 0 and 0.03 s
    // share a coin, one at 0.05 s gets its own.
    if (CutleryInstance::Active.size() >= Crowd && !pickups.empty())
        if (Pickup& last = pickups.back(); last.kind == Kind::Gold && Time::Now() - last.spawnTime < Moment) {
            last.gold = Finite(last.gold + gold);
            return;
        }
    Pickup coin = Hopping(Kind::Gold, at, goldHopRadius, hopDuration, goldHopHeight);
    coin.gold = gold;
    coin.color = goldSprite ? Color::White() : goldColor;
    coin.size = goldSize;
    coin.restDuration = goldRest;
    coin.control = RandomCurve();
    pickups.push_back(coin);
}

void PickupSystem::PayGold(Vec2 at, double gold, int coins, float scatter) {
    if (!Instance) {
        if (EconomyManager::Instance) EconomyManager::Instance->AddGold(gold);
        return;
    }
    coins = std::max(1, coins);
    // The whole parts are shared out and the first coin takes the rest: 10 gold in 3 coins makes
    // 4, 3 and 3. From 1e15 on the shares are no longer rounded down.
    const double share = gold < 1e15 ? std::floor(gold / coins) : gold / coins;
    for (int coin = 0; coin < coins; ++coin) {
        const double amount = coin == 0 ? share + (gold - coins * share) : share;
        // Empty shares make no coin: 2 gold in 5 coins gives a share of 0, so the first coin
        // carries both and the others are skipped.
        if (amount > 0) Instance->SpawnGold(scatter > 0 ? at + Random::InUnitDisc() * scatter : at, amount);
    }
}

bool PickupSystem::SpawnSeed(Vec2 at, int slot, bool fertilize) {
    // Unlike gold, a refused seed isn't credited here; the caller learns of it from the result.
    if (Room() < 1 || !GardenView::Instance) return false;
    Pickup seed = Hopping(Kind::Seed, at, goldHopRadius, hopDuration, goldHopHeight);
    seed.slot = slot;
    seed.fertilize = fertilize;
    seed.color = seedColor;
    seed.size = seedSize;
    seed.restDuration = seedRest;
    pickups.push_back(seed);
    return true;
}

void PickupSystem::SpawnJam(Vec2 at, std::int64_t jam, Color fruitColor, const FruitDef* fruit) {
    if (jam < 1) return;
    // The time is stamped before the decision, so each kill restarts the gap, whether it sprays at
    // once or joins. Kills at 0, 0.3 and 0.6 s: the first sprays, the second opens a group, the
    // third joins it, and the group flies from 0.65 s on.
    const double now = Time::Real(), before = std::exchange(lastJam, now);
    if (now - before >= JamChainGap) return SprayJam(at, jam, fruitColor, fruit);
    // The group takes place, colour and fruit from its latest kill but keeps the time of its
    // first, so a long chain can't put off its flight forever.
    group = {JamMath::Add(group.jam, jam), at, fruitColor, fruit, group.jam == 0 ? now : group.since};
    jamInFlight = JamMath::Add(jamInFlight, jam);
}

void PickupSystem::ReleaseGroup() {
    if (group.jam <= 0) return;
    // The group is emptied before it is sprayed, so the next kill of the chain begins a new one.
    const Group released = std::exchange(group, {});
    jamInFlight = std::max<std::int64_t>(0, jamInFlight - released.jam);  // its pieces add it again
    SprayJam(released.at, released.jam, released.color, released.fruit);
}

int PickupSystem::JamIconCount(std::int64_t jam) const {
    // Each doubling of the amount adds the same number of pieces. With the defaults 7 jam is
    // log2(8) = 3 doublings, so 3 × 3 + 4 = 13 pieces.
    const float doublings = std::log2(float(std::max<std::int64_t>(0, jam)) + 1);
    return Clamp(RoundToInt(jamIconsPerDoubling * doublings + float(jamIconMin)), jamIconMin, jamIconMax);
}

void PickupSystem::SprayJam(Vec2 at, std::int64_t jam, Color fruitColor, const FruitDef* fruit) {
    // Room is tested first because the clamp needs an upper end of at least 1. No more pieces than
    // jam are made, so none is empty: 5 jam would ask for 12 pieces and gets 5.
    const std::int64_t pieces = Room() < 1 || !jamTarget ? 0 : std::min<std::int64_t>(Clamp(JamIconCount(jam), 1, Room()), jam);
    const JamShards::Set* set = pieces ? &JamShards::For(fruit, fruitColor) : nullptr;
    // The pot hears of the kill before any piece or direct credit, even when there are no pieces.
    // Its number goes along with each piece.
    const int kill = JamPot::Instance ? JamPot::Instance->BeginKill(jam, int(pieces), set ? set->jam : Color32(fruitColor)) : 0;
    if (!pieces) return GrantJam(jam, true);

    for (std::int64_t i = 0; i < pieces; ++i) {
        Pickup piece = Hopping(Kind::Jam, at, jamScatterRadius, jamHopDuration, jamHopHeight);
        // The remainder goes to the first pieces, one each: 10 jam in 4 pieces makes 3, 3, 2 and
        // 2.
        piece.jam = jam / pieces + (i < jam % pieces);
        piece.kill = kill;
        // Six shards in ten are chunks when the set has both sorts; otherwise the sort that exists
        // is taken. With neither, shard stays −1 and the piece neither tumbles nor is offered to
        // the pot.
        const bool chunk = !set->chunks.empty() && (set->blobs.empty() || Random::Value() < 0.6f);
        const std::vector<int>& shards = chunk ? set->chunks : set->blobs;
        if (!shards.empty()) piece.shard = shards[std::size_t(Random::Range(0, int(shards.size())))];
        piece.color = Lerp(fruitColor, Color::White(), 0.25f).WithAlpha(1);
        piece.size = jamSize;
        piece.restDuration = In(jamRest);
        piece.control = RandomCurve();
        piece.orient = Random::Range(0, JamShards::Orientations);
        piece.light = set->light;
        piece.trail = chunk ? set->light : set->jam;
        jamInFlight = JamMath::Add(jamInFlight, piece.jam);
        pickups.push_back(piece);
    }
}

// --- On the way ---

void PickupSystem::HookSurface() {
    // Asked each frame until the renderer exists, then no more, so the handler is added once.
    if (hookedSurface || !SurfaceRenderer::Instance) return;
    hookedSurface = SurfaceRenderer::Instance;
    hookedSurface->OnChainBreak.Add(this, &PickupSystem::OnChainBreak);
}

void PickupSystem::Update() {
    HookSurface();
    // This must come before the early return: a waiting group isn't in pickups, and on an empty
    // field it would never be released.
    if (group.jam > 0 && Time::Real() - group.since >= JamGroupMaxWait) ReleaseGroup();
    if (pickups.empty() && drops.empty()) return;

    const double now = Time::Now();
    // Both points are worked out before the steps, which read them through TargetOf to measure the
    // flight.
    goldPoint = Below(goldTarget);
    jamPoint = Below(jamTarget);
    std::erase_if(pickups, [&](Pickup& pickup) {
        const bool ends = Step(pickup, now);
        // A jam of −1 marks a piece that the pot has taken, which leaves the list without arriving
        // here. Coins and seeds have 0 and pass.
        if (ends && pickup.jam >= 0) arrived.push_back(pickup);
        return ends;
    });
    std::erase_if(drops, [&](const Drop& drop) { return now - drop.born > DropSeconds; });

    // Whoever hears of the gold may pay out more: by now the list stands still. The youngest come first.
    while (!arrived.empty()) {
        const Pickup pickup = arrived.back();
        arrived.pop_back();
        Arrive(pickup);
    }
}

bool PickupSystem::Step(Pickup& pickup, double now) {
    if (pickup.shard >= 0) Tumble(pickup, now);
    if (now < pickup.FlyStart()) return false;
    // A seed's way ends with its rest; it has no flight of its own here.
    if (pickup.kind == Kind::Seed) return true;

    // Runs once, in the first frame after the rest, and fixes the flight's length: jam 10 units
    // from its counter takes 0.25 + 0.02 × 10 = 0.45 s. That is also the one time the pot is
    // asked; if it declines, the piece flies on from here.
    if (pickup.flyDuration <= 0) {
        const float least = pickup.kind == Kind::Gold ? flyDuration : jamFlyDuration;
        pickup.flyDuration = least + flyDurationPerUnit * Distance(pickup.land, TargetOf(pickup));
        if (pickup.shard >= 0 && JamPot::Instance
            && JamPot::Instance->TryFly(pickup.land, pickup.shard, pickup.orient, pickup.jam, pickup.kill, pickup.flyDuration, pickup.trail)) {
            // The real amount stays in jamInFlight until CompleteJamFlight is called for it.
            pickup.jam = -1;  // the pot brings it home
            return true;
        }
    }
    return now >= pickup.FlyStart() + double(pickup.flyDuration);
}

// A shard turns over and over in the air, and splashes where it lands.
void PickupSystem::Tumble(Pickup& pickup, double now) {
    const bool hopping = now < pickup.spawnTime + double(pickup.hopDuration), flying = now >= pickup.FlyStart();
    if ((hopping || flying) && now >= pickup.nextFlip) {
        // Adding at least 1 and less than the full number means the shard never keeps its
        // orientation. Of four, 3 could become 0, 1 or 2.
        pickup.orient = (pickup.orient + Random::Range(1, JamShards::Orientations)) % JamShards::Orientations;
        pickup.nextFlip = now + (flying ? FlipFlying : FlipHopping);
    }
    // Tests for the end of the hop and not for the rest, so a long frame that skips the rest still
    // splashes, and landed keeps it to once.
    if (hopping || pickup.landed) return;
    pickup.landed = true;
    Splash(pickup, now);
}

void PickupSystem::Splash(const Pickup& pickup, double now) {
    constexpr float Texels = JamShards::TexelsPerUnit;
    // Snapped to the field's texel grid, so drops start on whole texels.
    const Vec2 at{RoundHalfUp(pickup.land.x * Texels) / Texels, RoundHalfUp(pickup.land.y * Texels) / Texels};
    for (int i = 0; i < 2 && drops.size() < MaxDrops; ++i) {
        const float sideways = Random::Range(-1.f, 1.f) * 0.56f;
        drops.push_back({at, {sideways, Random::Range(1.11f, 1.67f)}, now, pickup.light});
    }
}

// --- Arriving ---

void PickupSystem::Arrive(const Pickup& pickup) {
    switch (pickup.kind) {
        case Kind::Seed: return HandOffSeed(pickup);
        case Kind::Jam: return CompleteJamFlight(pickup.jam, true);
        case Kind::Gold:
            // Punch and sound belong to the arrival alone; gold credited at once through
            // CreditGold gets neither.
            CreditGold(pickup.gold);
            if (goldSink) goldSink->Punch();
            if (AudioPool::Instance && !AudioPool::AsmrQuiet()) AudioPool::Instance->PlayCoin();
    }
}

void PickupSystem::CreditGold(double gold) {
    if (EconomyManager::Instance) EconomyManager::Instance->AddGold(gold);
    if (NumberPopup::Instance) NumberPopup::Instance->ReportGold(gold);
}

void PickupSystem::CompleteJamFlight(std::int64_t jam, bool animate) {
    if (jam < 1) return;
    // Kept from going below zero, as the count may have been reset by FlushJam in the meantime.
    jamInFlight = std::max<std::int64_t>(0, jamInFlight - jam);
    GrantJam(jam, animate);
    if (animate && jamSink) jamSink->Punch();
}

void PickupSystem::GrantJam(std::int64_t jam, bool animate) {
    if (JamPot::Instance) JamPot::Instance->Receive(jam, {.animate = animate});
    else if (AscensionSystem::Instance) AscensionSystem::Instance->GrantJam(jam);
}

void PickupSystem::HandOffSeed(const Pickup& seed) {
    GardenView* view = GardenView::Instance;
    if (seed.slot < 0) {
        if (view) view->TryLaunchReserve(seed.land, 0);
    } else if (seed.fertilize) {
        // If the view is absent or declines, the garden is told directly, so the slot still gets
        // what was sent to it.
        if (!(view && view->TryLaunchFertilize(seed.land, seed.slot, 0)) && Garden::Instance) Garden::Instance->ArriveFertilize(seed.slot);
    } else {
        if (!(view && view->TryLaunchSeed(seed.land, seed.slot, SeedSource::Landing, 0)) && Garden::Instance) Garden::Instance->ArriveSeed(seed.slot);
    }
}

// --- At an ascension ---

void PickupSystem::FlushJam() {
    // Adds up the three places where unpaid jam can be: the waiting group, the pieces here and
    // those with the pot. Each is emptied as it is counted, so nothing is paid twice.
    std::int64_t jam = std::exchange(group, {}).jam;
    // The predicate may add up because erase_if calls it exactly once for each element.
    std::erase_if(pickups, [&](const Pickup& pickup) {
        if (pickup.kind == Kind::Jam) jam = JamMath::Add(jam, pickup.jam);
        return pickup.kind == Kind::Jam;
    });
    if (JamPot::Instance) jam = JamMath::Add(jam, JamPot::Instance->TakeFlights());
    drops.clear();
    jamInFlight = 0;
    if (jam > 0) GrantJam(jam, false);
}

double PickupSystem::GoldInFlight() const {
    double gold = 0;
    for (const Pickup& pickup : pickups)
        if (pickup.kind == Kind::Gold) gold += pickup.gold;
    return gold;
}

void PickupSystem::DiscardGold() {
    // These coins are not credited. Whoever needs their sum has to ask GoldInFlight first.
    std::erase_if(pickups, [](const Pickup& pickup) { return pickup.kind == Kind::Gold; });
}

void PickupSystem::DiscardSeeds() {
    std::erase_if(pickups, [](const Pickup& pickup) {
        if (pickup.kind != Kind::Seed) return false;
        // The garden is told for each slot, so it stops expecting the seed; one for the reserve
        // has no slot to cancel.
        if (pickup.slot >= 0 && Garden::Instance) {
            if (pickup.fertilize) Garden::Instance->CancelFertilize(pickup.slot);
            else Garden::Instance->CancelSeed(pickup.slot);
        }
        return true;
    });
}

} // namespace Marrowvane
