/*
 * Hands arriving jam to AscensionSystem and lets the pot show it. BeginKill opens a kill, fixing
 * its swirl and how much jam makes a jar; TryFly passes shards to JamFlights, and ArriveFlight
 * takes what lands. From there the jam reaches the credit either through PickupSystem or straight
 * through Receive. Update plays the delayed gulp and moves the boil on.
 */
#include "pickups/JamPot.h"

#include "engine/picture/Camera.h"
#include "audio/AudioPool.h"
#include "pickups/JamFlights.h"
#include "pickups/PickupSystem.h"
#include "pickups/PotBoilFx.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/JamMath.h"

namespace Marrowvane {

namespace {
constexpr Color32 GoldSwirl{255, 214, 77}, PlainSwirl{199, 72, 72};
}

JamPot::JamPot() = default;
JamPot::~JamPot() = default;

void JamPot::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &JamPot::OnRunReset);
}

// Without potArt neither boil nor flights is made: TryFly then answers false, and Receive still
// credits the jam but shows nothing.
void JamPot::Start() {
    if (!potArt) return;
    Node* beside = potArt->Parent();
    boil = std::make_unique<PotBoilFx>(potArt, beside->Find("Stove"), beside->Find("Spoon"));
    flights = JamFlights::Create(this, fxLayer ? fxLayer.Get() : &GetNode());
}

void JamPot::Receive(std::int64_t jam, Arrival arrival) {
    if (jam < 1) return;
    if (AscensionSystem::Instance) AscensionSystem::Instance->GrantJam(jam);
    if (!arrival.animate) return;
    if (arrival.countsForJars) PopJars(jam);
    else if (boil) boil->Bump();
}

// What is left over counts towards the next jar: with a unit of 17 and 15 waiting, 20 more make
// 35, so two jars pop and 1 stays. Jars beyond jarCap are dropped, not postponed.
void JamPot::PopJars(std::int64_t jam) {
    towardsJar = JamMath::Add(towardsJar, jam);
    const auto jars = int(std::min<std::int64_t>(towardsJar / jarUnit, jarCap));
    towardsJar %= jarUnit;
    for (int i = 0; i < jars; ++i) {
        if (boil) boil->PopJar();
        if (AudioPool::Instance && !AudioPool::AsmrQuiet()) AudioPool::Instance->PlayJar();
    }
}

int JamPot::BeginKill(std::int64_t jam, int pieces, Color32 swirl) {
    ++lastKill;
    kills[std::size_t(lastKill & 7)] = {lastKill, pieces, std::exchange(goldenKill, false) ? GoldSwirl : swirl};
    const int bonus = SkillTreeSystem::Instance ? SkillTreeSystem::Instance->JamJarBonus() : 0;
    const int jars = Clamp(AddSat(jarsPerKill, bonus), 1, jarCap);
    // Rounds to the nearest, and at least 1 because PopJars divides by it. 100 jam in 6 jars is
    // 16, remainder 4, and 4 >= 3 makes it 17.
    jarUnit = std::max<std::int64_t>(1, jam / jars + (jam % jars >= (jars + 1) / 2));
    towardsJar = 0;
    return lastKill;
}

JamPot::Kill* JamPot::Find(int kill) {
    // Eight slots in a ring: kill 9 overwrites kill 1, after which the number no longer matches
    // and Find(1) answers null.
    Kill& known = kills[std::size_t(kill & 7)];
    return known.number == kill ? &known : nullptr;
}

bool JamPot::TryFly(Vec2 from, int shard, int orientation, std::int64_t jam, int kill, float seconds, Color32 trail) {
    const Camera* camera = Camera::Main();
    if (!flights || !camera) return false;
    return flights->Add({camera->WorldToScreen(from), shard, orientation, kill, jam, seconds, trail});
}

void JamPot::ArriveFlight(std::int64_t jam, int kill, float xTexel) {
    Kill* known = Find(kill);
    boil->Splash(xTexel, known ? known->swirl : PlainSwirl);
    if (PickupSystem::Instance) PickupSystem::Instance->CompleteJamFlight(jam, true);
    else Receive(jam);
    // The check for piecesLeft > 0 keeps a late piece, after a reset has zeroed the count, from
    // setting off another gulp.
    if (known && known->piecesLeft > 0 && --known->piecesLeft == 0) gulpAt = Time::Real() + 0.05;
}

std::int64_t JamPot::TakeFlights() { return flights ? flights->TakeAll() : 0; }

void JamPot::Celebrate(int jars) {
    // Just show: no jam is credited, and towardsJar stays as it was.
    jars = Clamp(jars, 1, jarCap);
    if (AudioPool::Instance) AudioPool::Instance->PlayJarBurst(jars);
    if (!boil) return;
    boil->Gulp();
    for (int i = 0; i < jars; ++i) boil->PopJar();
}

bool JamPot::TryGetPotScreenPoint(Vec2& screen) const {
    if (!potArt) return false;
    const Rect area = potArt->LocalRect();
    screen = potArt->ToWorld(Vec2{area.Centre().x, area.y + 0.72f * area.height});
    return true;
}

bool JamPot::TryGetPotWorldPoint(Vec2& world) const {
    const Camera* camera = Camera::Main();
    Vec2 screen;
    if (!camera || !TryGetPotScreenPoint(screen)) return false;
    world = camera->ScreenToWorld(screen);
    return true;
}

void JamPot::Update() {
    if (!boil) return;
    if (gulpAt && Time::Real() >= *gulpAt) {
        gulpAt.reset();
        boil->Gulp();
    }
    boil->Tick();
}

// What still flies belongs to the player.
void JamPot::OnRunReset() {
    if (const std::int64_t jam = TakeFlights(); jam > 0) {
        if (PickupSystem::Instance) PickupSystem::Instance->CompleteJamFlight(jam, false);
        else Receive(jam, {.animate = false});
    }
    if (boil) boil->Clear();
    for (Kill& kill : kills) kill.piecesLeft = 0;
    gulpAt.reset();
}

} // namespace Marrowvane
