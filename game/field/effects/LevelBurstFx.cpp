/*
 * Stages the burst of a killed fruit in two steps on the real clock. Burst starts the flinch at
 * once (shake, stop, flash, dent, wipe of the skin) and parks the rest in a single pending slot;
 * Update calls Release when the slot is due, and that throws juice, wedges, stains and the jolt
 * wave. While the wipe runs, StepTear sheds bits along its front, whose radius it asks
 * SurfaceRenderer for every frame. A kill that has to queue behind a running wipe gets its sound
 * and debris later, through OnChainBreak. ClearAll ends whatever is under way when the run is
 * reset.
 */
#include "effects/LevelBurstFx.h"

#include "audio/AudioPool.h"
#include "effects/FxBits.h"
#include "effects/SurfaceDebris.h"
#include "kit/UiScale.h"
#include "minions/MiniFruitController.h"
#include "platform/GameSettings.h"
#include "platform/IntensityDirector.h"
#include "platform/TimeDirector.h"
#include "run/AscensionSystem.h"
#include "run/LevelController.h"
#include "run/LevelTable.h"
#include "surfaces/SurfaceRenderer.h"
#include "surfaces/SurfaceTier.h"

#include <array>

namespace Marrowvane {
namespace {

constexpr double RapidKillSeconds = 1.5;
constexpr float PopLeadSeconds = 0.05f, PopSeconds = 0.1f;
constexpr int PopPixels = 44, RingPixels = 150;
constexpr float Squash = 0.6f;  // of ways along the field's depth

// By tier: rapid, full, rare.
constexpr float DropCount[] = {30, 50, 75}, WedgeCount[] = {6, 12, 18};
constexpr int StainCount[] = {1, 3, 5};

// One entry per frame of the sheet, and the lives below are their sums: 2+2+3+3+4+5+6 = 25 and
// 2+2+3+4+5 = 16. Change them together, or life and animation no longer end at the same time.
constexpr int LargeCrownTicks[] = {2, 2, 3, 3, 4, 5, 6}, SmallCrownTicks[] = {2, 2, 3, 4, 5};  // sixtieths of a second
constexpr float LargeCrownSeconds = 25 / 60.f, SmallCrownSeconds = 16 / 60.f;
constexpr float StreakWidth = 2 / FxArt::PixelsPerUnit, StreakShare = 0.15f;

// The swing fades with PinchTau: after 0.25 s only exp(-0.25 / 0.06), less than 2 %, is left of
// it, so ending it there shows no jump.
constexpr float PinchAmount = 0.5f, PinchRadius = 3.2f, PinchHz = 7, PinchTau = 0.06f, PinchSeconds = 0.25f;
constexpr float RapidJoltRadius = 3.2f, CheerRadius = 7;
constexpr float TearDropsPerSecond = 50, TearChipsPerSecond = 20;

Color Lighter(Color color, float share) { return Lerp(color, Color::White(), share); }
Color StainColor(Color juice) { return {juice.r * 0.8f, juice.g * 0.8f, juice.b * 0.8f}; }
Vec2 Turned(Vec2 v, float degrees) { return Affine::Place({}, degrees, {1, 1}).Apply(v); }

const SurfaceDef* CurrentSurface() {
    const LevelDef* level = LevelController::Instance ? LevelController::Instance->CurrentLevel() : nullptr;
    return level ? level->surface : nullptr;
}

} // namespace

void LevelBurstFx::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &LevelBurstFx::ClearAll);
    UiScale::CameraMoves.Add(this, [this](UiScale::CameraRested& rested) { MoveCameraBase(rested.place); });

    Node& node = GetNode();
    const FxArt::Sheet large = FxArt::Splash(true), small = FxArt::Splash(false), droplets = FxArt::Drops();
    pop = layers.Add(node, {"KillPop", sortingOrder + 18, 48}, FxArt::PopGray(PopPixels));
    largeCrown = layers.Add(node, {"CrownLarge", sortingOrder + 5, 32}, large, LargeCrownTicks);
    smallCrown = layers.Add(node, {"CrownSmall", sortingOrder + 4, 64}, small, SmallCrownTicks);
    drops = layers.Add(node, {"Drops", sortingOrder + 7, 1500, 1.2f, 1.6f}, droplets);
    streaks = layers.Add(node, {"Streaks", sortingOrder + 6, 1500, 1.2f, 1.6f}, FxArt::Spark());
    streaks->facing = ParticleSystem::Facing::Stretched;
    streaks->velocityScale = 0.03f;
    largeCrownSize = large.Size();
    smallCrownSize = small.Size();
    dropSize = droplets.Size().y;
    wedges.Build(node, sortingOrder + 8, sortingOrder + 3);
    stains.Build(node);
}

void LevelBurstFx::Start() {
    if (FxBits::Instance) FxBits::Instance->PrewarmRing(RingPixels);
    // Joined here and nowhere else, so the renderer has to exist by now for queued kills to be
    // heard.
    if (SurfaceRenderer::Instance) SurfaceRenderer::Instance->OnChainBreak.Add(this, &LevelBurstFx::OnChainBreak);
}

void LevelBurstFx::Update() {
    // Ahead of the steps below, so that what a release throws takes its first step in the same
    // frame.
    if (pending.active && Time::Real() >= pending.releaseAt) Release();
    StepPinch();
    StepTear();
    wave.Step(SurfaceRenderer::Instance ? SurfaceRenderer::Instance->WipeRindRadius() : -1);
    // The wedges are handed the stains and go first: a stain they add is still stepped in this
    // frame.
    wedges.Step(stains);
    stains.Step();
}

// After everything that places the camera.
void LevelBurstFx::LateUpdate() { shake.Step(); }

void LevelBurstFx::ClearAll() {
    layers.Clear();
    wedges.Clear();
    stains.Clear();
    wave.Clear();
    // A burst parked before the reset would otherwise still tear after it.
    pending.active = tear.active = false;
    // StepPinch does nothing once the pinch is inactive, so a dent under way has to be set back to
    // depth 0 here.
    if (std::exchange(pinch.active, false) && SurfaceRenderer::Instance) SurfaceRenderer::Instance->SetPinch(pinch.centre, 0, PinchRadius);
    shake.Stop();
}

// --- The flinch ---

void LevelBurstFx::Burst(Rect field, Vec2 origin, Color rind, Color flesh, bool firstEver, bool rare) {
    const double now = Time::Real();
    const float density = Clamp01(IntensityDirector::Density());
    const SurfaceDef* surface = CurrentSurface();
    const MaterialBurst& material = MaterialBurst::For(surface ? surface->style : SurfaceStyle::Raw);
    // Rare wins over rapid. The gap counts from the kill just before, whatever its tier: kills at
    // 0, 1 and 2 s are full, rapid and rapid, though the third comes 2 s after the full one.
    const Tier tier = rare ? Tier::Rare : now - lastKill < RapidKillSeconds ? Tier::Rapid : Tier::Full;
    lastKill = now;

    // The busier the play, the harder the shake and the shorter the stop.
    Shake(material.shake * Lerp(shakeAmplitudeByHeat.x, shakeAmplitudeByHeat.y, density), shakeDuration, FxWeight::Big);
    // This is 0 while the stop is on cooldown. The wipe then starts without a wait or a dent, and
    // the tear follows after PopLeadSeconds.
    const float delay = StopTime(material.hitstop, density);
    BeginWipe(origin, delay, tier);

    const Color juice = JuiceColor(rind, flesh), flash = GameSettings::ReduceFlashing() ? juice : Lerp(Color::White(), juice, 0.12f);
    constexpr float Size = PopPixels / FxArt::PixelsPerUnit;
    pop->Emit({.position = origin, .life = PopSeconds, .size = {Size, Size}, .color = flash});

    // There is one slot only: a burst still waiting tears now, early, or its juice and wedges
    // would be lost when it is overwritten.
    if (pending.active) Release();
    pending = {true, now + double(std::max(delay, PopLeadSeconds)), origin, field, rind, flesh, tier, tier == Tier::Rapid && !firstEver, material};
}

// Returns the length of the stop, which the caller also uses as the delay of wipe and tear, so
// that they begin when time runs on. A calm Stone burst gives 0.08 * 1.5 = 0.12 s, the busiest one
// 0.02 * 1.5 = 0.03 s.
float LevelBurstFx::StopTime(float hitstop, float density) {
    const double now = Time::Real();
    if (now - lastHitstop <= double(hitstopCooldown)) return 0;
    lastHitstop = now;
    const float seconds = Lerp(hitstopSecondsByHeat.x, hitstopSecondsByHeat.y, density) * hitstop;
    TimeDirector::Hitstop(seconds, hitstopScale);
    return seconds;
}

void LevelBurstFx::BeginWipe(Vec2 origin, float delay, Tier tier) {
    // A kill that joins a running wipe is heard and seen when its turn comes.
    SurfaceRenderer* renderer = SurfaceRenderer::Instance;
    if (renderer && !renderer->BeginKillWipe(origin, delay)) return;
    const bool chain = !(LevelController::Instance && LevelController::Instance->InPreview());
    if (AudioPool::Instance) AudioPool::Instance->PlayMaterialKill(CurrentSurface(), origin, chain);
    // Without a renderer the kill is still heard, but nothing is wiped, so it gets neither debris
    // nor a dent.
    if (!renderer) return;
    if (SurfaceDebris::Instance) SurfaceDebris::Instance->Kill(origin, delay, tier == Tier::Rapid, 1);
    if (delay > 0 && tier != Tier::Rapid) pinch = {true, origin, Time::Real() + double(delay)};
}

// The turn of a kill that BeginWipe left silent. The sound is chosen by the torn level, since
// CurrentSurface may name a later one by now.
void LevelBurstFx::OnChainBreak(Vec2 origin, float speed, const LevelDef* torn) {
    if (AudioPool::Instance) AudioPool::Instance->PlayMaterialKill(torn ? torn->surface : nullptr, origin, true);
    if (SurfaceDebris::Instance) SurfaceDebris::Instance->Kill(origin, 0, true, speed);
}

// The fruit is pressed in until it tears, and swings back.
void LevelBurstFx::StepPinch() {
    if (!pinch.active) return;
    SurfaceRenderer* renderer = SurfaceRenderer::Instance;
    const float since = float(Time::Real() - pinch.releaseAt);
    // On the step that finds the time used up, the code below still runs once and sends depth 0,
    // which flattens the fruit for good.
    pinch.active = renderer && since < PinchSeconds;
    if (!renderer) return;
    // Full depth while the stop lasts (since is below 0), then a damped swing that also starts at
    // 1, so there is no jump. Half a swing on, at 1/14 s, it is cos(pi) * exp(-0.071 / 0.06),
    // about -0.3: the dent has turned into a bulge.
    const float depth = !pinch.active ? 0 : since < 0 ? 1 : std::cos(2 * Pi * PinchHz * since) * std::exp(-since / PinchTau);
    renderer->SetPinch(pinch.centre, PinchAmount * depth * GameSettings::ShakeMultiplier(), PinchRadius);
}

// --- The tear ---

void LevelBurstFx::Release() {
    const Pending burst = pending;
    pending.active = false;
    const MaterialBurst& material = burst.material;
    const int tier = int(burst.tier);
    const bool full = burst.tier != Tier::Rapid, juicy = material.juice > 0;
    const Color juice = JuiceColor(burst.rind, burst.flesh);
    const float amount = SurfaceTier::Current().killFx;

    if (juicy) Splash(burst, juice, amount);
    // All factors are multiplied before rounding: a full Glass burst at amount 1 asks for 2.4 * 12
    // = 28.8, so 29 wedges go into FxBits::Count. Dry materials and sweeps let their wedges leave
    // no stains.
    wedges.Throw(burst.origin, FxBits::Count(Round(amount * material.chunkCount * WedgeCount[tier])), juicy && !burst.sweep ? StainCount[tier] : 0,
                 {burst.rind, burst.flesh, StainColor(juice)}, material);
    if (full && FxBits::Instance) FxBits::Instance->RingAt(burst.origin, RingPixels, 0.3f, juice.WithAlpha(0.7f));
    if (juicy) {
        // In seconds, before the juice shortens it: Wax, with 0.25, keeps 0.6 + 0.4 * 0.25 = 0.7
        // of it, so 5 s become 3.5 s.
        const float life = burst.sweep ? 2 : full ? 5 : 3.5f;
        stains.Add(burst.origin, burst.sweep ? JuiceStains::Medium : JuiceStains::Large, Time::Real() + 0.24,
                   life * (0.6f + 0.4f * Clamp01(material.juice)), StainColor(juice));
    }
    BeginTear(burst, juice, amount);
    wave.Begin(burst.origin, full ? std::numeric_limits<float>::max() : RapidJoltRadius);
    // The list in Cheer has room for four, so never ask for more.
    if (full) Cheer(burst.origin, burst.tier == Tier::Rare ? 4 : 3);
}

// A crown where it burst, small ones towards the middle of the field, and drops all around.
void LevelBurstFx::Splash(const Pending& burst, Color juice, float amount) {
    const auto crown = [&](ParticleSystem& layer, Vec2 at, Vec2 size, float life) { layer.Emit({.position = at, .life = life, .size = size, .color = juice}); };
    if (burst.tier == Tier::Rapid) {
        crown(*smallCrown, burst.origin, smallCrownSize, SmallCrownSeconds);
    } else {
        crown(*largeCrown, burst.origin, largeCrownSize, LargeCrownSeconds);
        // A burst in the middle of the field has no way inwards, and a length near 0 can't be
        // normalized usefully, so it takes the x axis.
        const Vec2 inwards = burst.field.Centre() - burst.origin, way = inwards.Length() <= 0.1f ? Vec2{1, 0} : inwards.Normalized();
        const int wanted = burst.tier == Tier::Rare ? 2 : Random::Range(1, 3);
        for (int i = FxBits::Count(Round(amount * float(wanted))); i > 0; --i) {
            const Vec2 aside = Turned(way, Random::Range(-60.f, 60.f)) * Random::Range(0.9f, 1.6f);
            crown(*smallCrown, burst.origin + Vec2{aside.x, aside.y * Squash}, smallCrownSize, SmallCrownSeconds);
        }
    }
    EmitDrops(burst.origin, FxBits::Count(Round(amount * burst.material.juice * DropCount[int(burst.tier)])), juice, Lighter(juice, 0.3f), {}, 1);
}

void LevelBurstFx::EmitDrops(Vec2 at, int count, Color main, Color alt, Vec2 push, float speedFactor) {
    for (int i = 0; i < count; ++i) {
        const Vec2 way = Random::Direction();
        const float speed = Random::Range(1.8f, 6.f) * speedFactor, lift = Random::Range(1.2f, 3.4f), life = Random::Range(0.45f, 0.8f);
        ParticleSystem::Emission drop{.position = at + way * 0.12f, .velocity = push + Vec2{way.x * speed, way.y * speed * Squash + lift},
                                      .life = life, .size = {dropSize, dropSize},
                                      .color = Random::Value() < 0.7f ? main : alt};
        drops->Emit(drop);
        // The streak reuses the drop's emission with the same place, speed and colour, only
        // thinner and shorter: beside a drop of 0.6 s it lasts 0.09 s.
        drop.life = life * StreakShare;
        drop.size = {StreakWidth, StreakWidth};
        streaks->Emit(drop);
    }
}

void LevelBurstFx::BeginTear(const Pending& burst, Color juice, float amount) {
    const MaterialBurst& material = burst.material;
    const bool juicy = material.juice > 0;
    // This replaces a tear still running, and due starts at 0 again.
    tear = {.active = true, .chips = !juicy, .field = burst.field};
    // Bits per second. A rapid burst sheds a third: with juice 1 and the other factors at 1, 50 /
    // 3 = 16.7 drops.
    tear.rate = amount * (juicy ? material.juice * TearDropsPerSecond : TearChipsPerSecond) * (burst.tier == Tier::Rapid ? 1 / 3.f : 1)
                * GameSettings::EffectMultiplier();
    tear.bright = juicy ? juice : material.Tinted(burst.rind);
    tear.alt = juicy ? Lighter(juice, 0.3f) : material.Tinted(burst.flesh);
}

void LevelBurstFx::StepTear() {
    if (!tear.active) return;
    const SurfaceRenderer* renderer = SurfaceRenderer::Instance;
    const float radius = renderer ? renderer->WipeRindRadius() : -1;
    // A radius below 0 means that no wipe is running and ends the tear. From 0 to 0.3 the front is
    // too small to shed anything, but the tear stays active and waits.
    tear.active = radius >= 0;
    if (radius < 0.3f) return;
    // The fraction is carried over: 50 a second at 60 frames adds 0.83 each frame, so the first
    // sheds nothing, the second one bit, and 0.67 stays. Without it, low rates would never shed a
    // bit.
    tear.due += tear.rate * Time::RealDelta();
    for (; tear.due >= 1; --tear.due)
        for (int attempt = 0; attempt < 3; ++attempt) {
            const float angle = Random::Range(0.f, 2 * Pi);
            const Vec2 way{std::cos(angle), std::sin(angle)}, at = renderer->WipeOrigin() + way * radius;
            // Where the front has left the field, another angle is tried, three in all. If none
            // fits, the bit is dropped but still counts as shed, so the front thins out as it
            // leaves.
            if (!tear.field.Contains(at)) continue;
            if (!tear.chips) EmitDrops(at, 1, tear.bright, tear.alt, way * Random::Range(1.5f, 3.5f), 0.45f);
            else if (FxBits::Instance) FxBits::Instance->Scatter(FxBits::Instance->Chips(), at, 1, {1.2f, 3, 1.6f, 0.3f, 0.5f, tear.bright, tear.alt, 3});
            break;
        }
}

// The nearest small fruits are glad, one after the other.
void LevelBurstFx::Cheer(Vec2 origin, int count) {
    struct Fan { MiniFruitController* fruit; float distance; };
    std::array<Fan, 4> nearest;
    std::size_t found = 0;
    for (MiniFruitController* fruit : MiniFruitController::All) {
        if (!fruit || !fruit->ActiveAndEnabled()) continue;
        Fan fan{fruit, Distance(fruit->GetNode().Position().XY(), origin)};
        if (fan.distance > CheerRadius) continue;
        // Keeps the list sorted, nearest first: a swap puts the nearer fruit in and carries the
        // farther one on. With 5 and then 2 and 4 the list goes 5; 2, 5; 2, 4, 5. Whoever is left
        // over at the end is the farthest, and joins only while there is room.
        for (std::size_t i = 0; i < found; ++i)
            if (fan.distance < nearest[i].distance) std::swap(fan, nearest[i]);
        if (found < std::size_t(count)) nearest[found++] = fan;
    }
    // Rank and distance both delay it: the third fruit, 5 units away, cheers after 0.08 + 0.15 =
    // 0.23 s.
    for (std::size_t i = 0; i < found; ++i) nearest[i].fruit->Cheer(float(i) * 0.04f + nearest[i].distance * 0.03f);
}

// The flesh's own hue, strong enough to be juice.
Color LevelBurstFx::JuiceColor(Color rind, Color flesh) {
    float hue, saturation, value;
    flesh.ToHsv(hue, saturation, value);
    // The hue of a nearly grey flesh says little, so a third of the rind is mixed in and all three
    // values are read anew.
    if (saturation < 0.15f) Lerp(flesh, rind, 0.35f).ToHsv(hue, saturation, value);
    return Color::FromHsv(hue, std::max(saturation, 0.6f), Clamp(value, 0.55f, 0.85f));
}

} // namespace Marrowvane
