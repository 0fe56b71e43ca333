/*
 * Drives one plunge by its age: the fork drops for 0.22 s, strikes once, then quivers and
 * dissolves until 1.52 s. TryPlunge fixes the point and resets the plunge, and Step then does the
 * strike, the wave and both drawings from the same age. The crater keeps its own start time, set
 * at the strike, and so outlasts the fork. DrawFork paints the fork, while DrawGround paints
 * shadow, rings and crater on a second view behind it.
 */
#include "toys/VoidFork.h"

#include "engine/core/Ease.h"
#include "cutlery/CutleryInstance.h"
#include "effects/LevelBurstFx.h"
#include "kit/FruitGrid.h"
#include "persistence/PlayLog.h"
#include "platform/TimeDirector.h"
#include "progression/VoidPerks.h"
#include "run/PlayfieldBounds.h"
#include "toys/VoidToys.h"

namespace Marrowvane {
namespace {

using Rules = ToyRules::Fork;

// Seconds. After the strike it quivers, then it dissolves.
constexpr float FallSeconds = 0.22f, StopSeconds = 0.08f, QuiverSeconds = 0.9f, FadeSeconds = 0.4f, WaveSeconds = 0.35f, CraterSeconds = 3;
constexpr float PlungeSeconds = FallSeconds + QuiverSeconds + FadeSeconds;
constexpr double GroundRedrawSeconds = 0.05;  // while nothing on it moves fast

constexpr float DropTexels = 233.33333f;
constexpr int ForkOrder = 795, GroundOrder = -860;
constexpr int GroundWidth = 256, GroundHeight = 160;
constexpr VoidToys::Margins FieldMargins{0.3f, 0, 0.4f};
constexpr float JoltRadius = 2.4f, JoltStrength = 0.6f;
constexpr int NumberAbove = 6;      // texels over the handle's end

// In world units. Half way through its 0.35 s the wave has covered 0.75 of its reach, which is
// 0.1875 of the field's width.
float WaveRadius(float age) { return Ease::OutQuad(Clamp01(age / WaveSeconds)) * PlayfieldBounds::PlayfieldRect.width * Rules::WaveReach; }

} // namespace

VoidFork::VoidFork() : VoidToy(VoidPerks::ForkOwned, Rules::Charging) {}

void VoidFork::Build() {
    fork.Build(GetNode(), "VoidFork", art.width, art.height, {art.width / 2, art.height - art.ground - 1}, ForkOrder);
    ground.Build(GetNode(), "VoidForkGround", GroundWidth, GroundHeight, GroundOrder);
    fallCue = AudioPool::Sfx("toy_fork_fall");
    hitCue = AudioPool::Sfx("toy_fork_hit");
}

// Nothing changes when Begin refuses. Otherwise hit and hopped must be cleared here, or the new
// plunge would neither strike nor move pieces that the last one had moved.
bool VoidFork::TryPlunge(Vec2 target) {
    if (!Begin()) return false;
    at = FruitGrid::Now().Middle(VoidToys::IntoField(target, FieldMargins));
    hit = false;
    hopped.clear();
    DrawFork(0);
    DrawGround(0);
    PlayLog::Count(PlayLog::Feature::ForkPlunged);
    Say(fallCue, AudioPool::Channel::UI, {.volume = 0.6f, .force = true});
    return true;
}

void VoidFork::Step() {
    // A crater keeps this running after the fork has gone, since it has to be redrawn and at last
    // hidden here.
    if (!Acting() && !craterSince) return;
    const float age = Age();
    if (Acting()) {
        // Impact comes first, so that the wave can start in the very step of the strike.
        if (!hit && age >= FallSeconds) Impact();
        if (hit) SpreadWave(age - FallSeconds);
        DrawFork(age);
        if (age >= PlungeSeconds) {
            End();
            fork.Hide();
        }
    }
    if (craterSince && Time::Now() - *craterSince >= double(CraterSeconds)) {
        craterSince.reset();
        // The ground is drawn at every step for the first 0.57 s, while shadow and rings move
        // fast, and after that at most once in 0.05 s.
        ground.Hide();
    } else if (age < FallSeconds + WaveSeconds || Time::Now() - groundDrawnAt >= GroundRedrawSeconds) {
        DrawGround(age);
    }
}

void VoidFork::TakeOff() {
    fork.Hide();
    ground.Hide();
    craterSince.reset();
    hopped.clear();
}

// Runs once in a plunge, guarded by hit. The damage that Strike returns is the number shown over
// the handle.
void VoidFork::Impact() {
    hit = true;
    craterSince = Time::Now();
    const double damage = Strike(at, Rules::Blow, RunRecord::Source::VoidFork);
    ShowDamage(at + Vec2{0, float(art.ground + NumberAbove) / FruitGrid::Now().texels}, damage);
    TimeDirector::Hitstop(StopSeconds, 0);
    if (LevelBurstFx::Instance) LevelBurstFx::Instance->Shake(0.22f, 0.28f, FxWeight::Big);
    JoltAround(at, JoltRadius, JoltStrength);
    Say(hitCue, AudioPool::Channel::Kill, {.volume = 0.9f, .force = true});
}

// Whoever stands where the wave passes hops away from it, once.
void VoidFork::SpreadWave(float age) {
    if (age >= WaveSeconds) return;
    const float radius = WaveRadius(age);
    // Goes by index and reads the size anew each time, so that no iterator is held across TryHop.
    for (std::size_t i = 0; i < CutleryInstance::Active.size(); ++i) {
        CutleryInstance* piece = CutleryInstance::Active[i];
        if (!piece->IsGrounded() || VoidToys::GroundDistance(at, piece->GroundPoint()) >= radius) continue;
        if (std::ranges::find(hopped, Ref(piece)) != hopped.end()) continue;
        // Noted before the hop and whatever TryHop answers, so a piece is tried once in a plunge.
        hopped.emplace_back(piece);
        const Vec2 away = piece->GroundPoint() - at;
        // A piece standing almost on the point of impact has no direction of its own and is sent
        // to the right.
        piece->TryHop(HopSource::Chain, away.SqrLength() < 1e-6f ? Vec2{1, 0} : away);
    }
}

// --- Drawing ---

void VoidFork::DrawFork(float age) {
    fork.Clear();
    if (age < FallSeconds) {
        fork.Draw(art, art.height, [](int) { return 0; }, 0);
        // Whole texels above the ground, then turned into world units. Half way through the fall a
        // quarter of the way is done, and the fork hangs 175 texels up.
        const float above = Round((1 - Ease::InQuad(age / FallSeconds)) * DropTexels);
        return fork.Show(at + Vec2{0, above / FruitGrid::Now().texels});
    }
    // Its top sways most; what has gone into the fruit isn't seen.
    const float since = age - FallSeconds;
    // Nine swings a second that die away. After 0.9 s less than 0.07 texels of sway are left, so
    // cutting it to 0 makes no visible jump.
    const float sway = since < QuiverSeconds ? 3 * std::exp(-4.2f * since) * std::sin(18 * Pi * since) : 0;
    // Row 0 takes the whole sway and the row at the ground none. The last argument is negative
    // during the quiver and runs from 0 to 1 over the last 0.4 s.
    fork.Draw(art, art.ground, [&](int row) { return RoundToInt(double(sway * (1 - float(row) / float(art.ground)))); }, (since - QuiverSeconds) / FadeSeconds);
    fork.Show(at);
}

// Painted from the bottom up: shadow, rings, crater. Noting the time here is what lets Step space
// out the later redraws.
void VoidFork::DrawGround(float age) {
    groundDrawnAt = Time::Now();
    ground.Clear();
    if (Acting()) {  // its shadow
        const float near = std::min(age / FallSeconds, 1.f), width = 9 * near + 4;
        // The shadow grows from 4 to 13 texels and darkens from 0.25 to 0.7 as the fork comes
        // down, then fades together with it.
        ground.Disc({0, -1}, {width, 0.36f * width}, TT::Ink, (0.45f * near + 0.25f) * (1 - Ease::Seg(age, FallSeconds + QuiverSeconds, PlungeSeconds)));
    }
    if (const float since = age - FallSeconds; Acting() && hit && since < WaveSeconds) {
        const float left = 1 - since / WaveSeconds, radius = FruitGrid::Now().texels * WaveRadius(since), inner = radius - 2.5f;
        ground.Ring(VoidToys::OnGround({radius, radius}), TT::Ink, 0.7f * left + 0.25f, 2);
        // The light ring trails 2.5 texels inside the dark one and is left out until the dark one
        // is wider than 5.
        if (inner > 2.5f) ground.Ring(VoidToys::OnGround({inner, inner}), TT::Paper, 0.6f * left, 1);
    }
    if (craterSince) {
        const float gone = float(Time::Now() - *craterSince) / CraterSeconds;
        // Squared, so that the crater holds at first: half way through its 3 s only a quarter has
        // gone.
        if (gone < 1) DrawCrater(gone * gone);
    }
    ground.Show(at);
}

void VoidFork::DrawCrater(float gone) {
    constexpr int HalfWidth = 24, HalfHeight = 9;
    for (int y = -HalfHeight; y <= HalfHeight; ++y)
        for (int x = -HalfWidth; x <= HalfWidth; ++x) {
            const float out = std::hypot(float(x) / HalfWidth, float(y) / HalfHeight);
            // The fill keeps its density of 0.7 up to half way out and thins to nothing at the
            // edge; at 0.75 it is 0.35. The shifted pattern makes the crater vanish in another
            // order than it was filled.
            if (out > 1 || TT::BayAt(x, y) >= 0.7f * std::min(1.f, 2 - 2 * out) || gone > TT::BayAt(x + 2, y + 1)) continue;
            ground.Put(x, y, out < 0.35f ? TT::Ink : TT::Deep);
        }
    const auto crack = [&](int x, int y) {
        if (gone <= TT::BayAt(x, y)) ground.Put(x, y, TT::Ink);
    };
    // Four holes, each three texels wide and two high, where the tines went in.
    for (const int tine : {-12, -5, 2, 9})
        for (int x = tine; x < tine + 3; ++x) {
            crack(x, 0);
            crack(x, 1);
        }
    for (int ray = 0; ray < 8; ++ray) {
        const float angle = float(ray) * Pi / 4 + 0.3f;
        // Cracks start on the crater's edge. The remainder varies the last step between 4 and 8:
        // rays 0 to 4 end at 4, 6, 8, 5 and 7.
        for (int step = 0; step <= 7 * ray % 5 + 4; ++step)
            crack(RoundToInt(double(std::cos(angle) * (HalfWidth + float(step)))), RoundToInt(double(std::sin(angle) * (HalfHeight + 0.55f * float(step)))));
    }
}

} // namespace Marrowvane
