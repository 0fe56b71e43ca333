#include "bonus/CrepeSlam.h"

#include "engine/canvas/Canvas.h"
#include "engine/core/Ease.h"
#include "engine/picture/Camera.h"
#include "audio/AudioPool.h"
#include "audio/MusicDirector.h"
#include "bonus/CrepeColors.h"
#include "bonus/CrepeDimension.h"
#include "bonus/CrepeSlamMath.h"
#include "bonus/slam/SlamLayout.h"
#include "bonus/slam/SlamQuads.h"
#include "input/TouchBrushes.h"
#include "input/TouchHaptics.h"
#include "kit/HideWhenCovered.h"
#include "kit/TexelArt.h"
#include "kit/UiMotion.h"
#include "platform/GameSettings.h"
#include "platform/Platform.h"
#include "platform/TimeDirector.h"
#include "run/AscensionSystem.h"
#include "run/Homeward.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "run/RunRecord.h"

namespace Marrowvane {
namespace {

using Cue = AudioPool::SlamCue;

constexpr double LeastPartial = 0.02;         // of an unfinished layer, below which it doesn't count
constexpr float FlightSeconds = 0.38f, SmallFlightSeconds = 0.34f;
constexpr float AimInset = 70;                // from the ends of the bar

constexpr float FirstPeelAfter = 0.02f, FirstPeelGap = 0.065f, LastPeelGap = 0.035f;
constexpr float BlowGap = 0.055f;             // between two fruits that fall to it
constexpr double Sliver = double(0.01f);      // of a fruit that it may no longer kill
constexpr float Patience = 10;                // real seconds

constexpr float CloseAfter = 1.25f, CloseSeconds = 0.3f;  // the door, after the burst
constexpr float HitstopSeconds = 0.08f, HitstopScale = 0.04f;
constexpr double HitstopCooldown = 0.5;

void Play(Cue cue, int k = 0, float gain = 1) {
    if (AudioPool::Instance) AudioPool::Instance->PlaySlam(cue, k, gain);
}
void Feel(float strength) {
    if (TouchBrushes::Active()) TouchHaptics::Hit(strength);
}

} // namespace

// --- Inside the dimension ---

void CrepeSlam::BeginInside(float left) {
    if (running) ClearNow();
    inside = true;
    fruitLeft = Clamp01(left);
    arrivedWeight = bank = 0;
    returnedAt = Time::LongAgo;
    flights.clear();
    bar.ShowInside(true);
}

void CrepeSlam::LayerBroken(int layer, double weight, Vec2 at) {
    if (inside) flights.push_back({layer, weight, SlamLayout::FromWorld(at), Time::Now(), FlightSeconds, false});
}

void CrepeSlam::StepFlights() {
    const CrepeDimension* crepe = CrepeDimension::Instance;
    std::erase_if(flights, [&](const Flight& flight) {
        if (Time::Now() < flight.since + double(flight.seconds)) return false;
        arrivedWeight += flight.weight;
        Feel(flight.small ? 0.25f : 0.4f);
        return true;
    });
    if (crepe && inside) bank = crepe->SlamForWeight(arrivedWeight);
}

void CrepeSlam::EndInside() {
    inside = false;
    flights.clear();
    bar.Hide();
}

// --- The return ---

void CrepeSlam::BeginReturn(Vec2 at, int full, double partial, double damage, double growth) {
    if (partial <= LeastPartial) partial = 0;
    if ((partial <= 0 && full < 1) || damage <= 0) return EndInside();
    if (partial > 0 && inside)
        flights.push_back({full, CrepeSlamMath::LayerWeight(full, growth) * partial,
                           SlamLayout::FromWorld(PlayfieldBounds::PlayfieldRect.Centre()), Time::Now(), SmallFlightSeconds, true});
    inside = false;
    returnedAt = Time::Now();

    run = SlamRun(full, partial, damage, growth);
    door = at;
    piercing = full;
    pierced = kills = 0;
    pending = 0;
    nextPeel = nextBlow = 0;
    waited = 0;
    firstKillAt = SlamRun::Never;
    fx.Clear();
    sheets.Clear();
    keepOut = TowerPlace();
    running = true;
    if (LevelController* level = LevelController::Instance) {
        level->OnLevelKilled.Remove(this, &CrepeSlam::OnLevelKilled);
        level->OnLevelKilled.Add(this, &CrepeSlam::OnLevelKilled);
    }
}

// Where the tower grows, with its strawberry; in the world. Empty without a camera.
Rect CrepeSlam::TowerPlace() const {
    if (!Camera::Main()) return {};
    constexpr float HalfWidth = 21.5f, Below = 3, Topping = 31;
    int stack = 0;
    for (const SlamRun::Slab& slab : run.tower) stack += slab.texels;
    const Vec2 foot = SlamLayout::FromWorld(door);
    const Vec2 low = SlamLayout::ToWorld(foot + Vec2{-HalfWidth, Below} * UiMotion::Texel);
    const Vec2 high = SlamLayout::ToWorld(foot + Vec2{HalfWidth, -(float(stack) + Topping)} * UiMotion::Texel);
    return Rect::FromEdges(low.x, low.y, high.x, high.y);
}

bool CrepeSlam::KeepOut(Rect& place) {
    const bool grows = Running() && !Instance->run.Past(Instance->run.launch) && Instance->keepOut.width > 0;
    place = grows ? Instance->keepOut : Rect();
    return grows;
}

// --- Each frame of the slam ---

void CrepeSlam::Update() {
    if (inside || !flights.empty()) StepFlights();
    if (running) Step();
}

void CrepeSlam::Step() {
    if (Homeward::Quiet()) return ClearNow();
    run.Advance(Time::Delta());
    PlayTower();
    if (run.Reached(run.burst)) Impact();
    Peel();
    Cascade();

    CrepeDimension* crepe = CrepeDimension::Instance;
    const bool counting = !run.Past(run.burst) && !flights.empty() && crepe;
    bank = counting ? std::min(run.damage, crepe->SlamForWeight(arrivedWeight)) : std::max(0.0, run.damage - run.dealt + pending);
    if (crepe) crepe->ReturnDoor(DoorOpen());
    if (run.Since(run.finishedAt) > SlamSheets::Life + 0.05f && pending <= 0 && run.Since(run.burst) > CloseAfter + CloseSeconds) Finish();
}

void CrepeSlam::PlayTower() {
    const int count = int(run.tower.size());
    for (int i = 0; i < count; ++i) {
        const float lands = run.tower[std::size_t(i)].landsAt;
        if (run.Reached(lands - SlamRun::SlideSeconds)) Play(Cue::Swish, i);
        if (!run.Reached(lands)) continue;
        Play(Cue::Land, i, 0.6f + 0.4f * CrepeSlamMath::Share(i, count));
        if (tower.Lay(run, SlamLayout::FromWorld(door))) fx.Mark(run, tower);
    }
    if (run.Reached(run.ding)) {
        Play(Cue::Ding);
        Play(Cue::Twinkle);
        if (tower.Lay(run, SlamLayout::FromWorld(door))) fx.Twinkle(run, tower);
    }
    if (run.Reached(run.charged)) Play(Cue::Squash);
    if (run.Reached(run.launch)) {
        Play(Cue::Launch);
        const SlamLayout::Box fill = SlamLayout::BarFill();
        run.aimX = Clamp(SlamLayout::FromWorld(door).x, fill.left + AimInset, fill.right - AimInset);
    }
}

void CrepeSlam::Impact() {
    nextPeel = run.now + FirstPeelAfter;
    fx.Impact(run);
    Play(Cue::Impact);
    Play(Cue::Berry);
    Feel(1);
    MusicDirector::Duck(MusicDirector::Cue::Crepe, -3, 0.4f);
    if (Time::Real() - lastHitstop < HitstopCooldown) return;
    lastHitstop = Time::Real();
    TimeDirector::Hitstop(HitstopSeconds, HitstopScale);
}

// The next slab comes off when the last one's damage has been dealt.
void CrepeSlam::Peel() {
    const int count = int(run.tower.size());
    while (run.Past(run.burst) && run.peeled < count && run.now >= nextPeel && pending <= 0) {
        const int number = run.peeled;
        const float share = CrepeSlamMath::Share(number, count);
        pending += run.PeelNext();
        nextBlow = std::max(nextBlow, run.now);
        nextPeel = run.now + CrepeSlamMath::PeelGap(number, count, FirstPeelGap, LastPeelGap);
        sheets.Drop(run, run.LastPeeled());
        fx.Peel(run);
        Play(Cue::Peel, number, 0.55f + 0.45f * share);
        const bool last = run.peeled == count;
        Feel(last ? 1 : 0.4f + 0.35f * share);
        if (last) Play(Cue::Final);
    }
    if (run.Reached(run.finishedAt + 0.05f)) Play(Cue::Flutter);
}

// --- Damage ---

void CrepeSlam::Hurt(LevelController& level, Vec2 at, double damage) {
    level.TakeDamageAtUnmetered(at, damage);
    RunRecord::Add(RunRecord::Source::CrepeSlam, damage);
}

// What one fruit doesn't use up goes on to the next.
void CrepeSlam::Cascade() {
    LevelController* level = LevelController::Instance;
    if (!level || level->SeedMode() || level->HomewardReturn()) pending = 0;
    while (pending > 0 && run.now >= nextBlow) {
        if (TimeDirector::IsPaused()) return;
        if (level->IsKilling() || level->damageLocked || level->InPreview() || level->CurrentHp() <= 0) {
            waited += Time::RealDelta();
            if (waited > Patience) pending = 0;
            return;
        }
        waited = 0;
        if (!Blow(*level)) return;
        nextBlow += BlowGap;
    }
}

// False when the fruit still stands.
bool CrepeSlam::Blow(LevelController& level) {
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    const Vec2 under = Camera::Main() ? SlamLayout::ToWorld({run.aimX, SlamLayout::BarBottom() + 30}) : door;
    const Vec2 at{Clamp(under.x, field.Left(), field.Right()), Clamp(under.y, field.Bottom(), field.Top())};
    const double hp = level.CurrentHp();
    if (pending < hp) {
        Hurt(level, at, std::exchange(pending, 0));
        return false;
    }
    if (pierced >= piercing) {
        pending = 0;
        Hurt(level, at, hp * (1 - Sliver));
        return false;
    }
    const double over = level.TakeDamageCarryAtUnmetered(at, pending);
    if (over >= pending) return false;  // it took nothing: again in the next frame
    RunRecord::Add(RunRecord::Source::CrepeSlam, pending - over);
    pending = over;
    ++pierced;
    return true;
}

void CrepeSlam::LandNow() {
    LevelController* level = LevelController::Instance;
    if (!running || !level || level->SeedMode() || level->HomewardReturn()) return;
    pending += std::max(0.0, run.damage - run.dealt);
    level->CompletePendingKill();
    while (pending > 0 && Blow(*level)) level->CompletePendingKill();
    ClearNow();
}

void CrepeSlam::OnLevelKilled() {
    if (!running || !run.Past(run.burst) || (pending <= 0 && run.Since(run.finishedAt) >= 0.06f)) return;
    if (++kills == 1) firstKillAt = run.now;
    fx.Star(run);
    Play(Cue::Break, kills);
}

// --- The end ---

float CrepeSlam::DoorOpen() const {
    if (const float closing = run.Since(run.burst) - CloseAfter; closing >= 0) return std::max(0.f, 1 - closing / CloseSeconds);
    if (run.now < 0.4f) return 1;
    if (!run.Past(run.charged)) return 1.12f;
    if (!run.Past(run.launch)) return 1.12f - 0.16f * Ease::OutCubic(Clamp01(run.Since(run.charged) / SlamRun::SquashSeconds));
    constexpr float Spring = 0.06f;
    const float since = run.Since(run.launch);
    return since < Spring ? 0.96f + 0.34f * since / Spring : 1.3f - 0.3f * Ease::OutCubic(Clamp01((since - Spring) / 0.3f));
}

void CrepeSlam::Finish() {
    running = false;
    if (LevelController::Instance) LevelController::Instance->OnLevelKilled.Remove(this, &CrepeSlam::OnLevelKilled);
    HideAll();
    if (CrepeDimension::Instance) CrepeDimension::Instance->ReturnDoor(0);
}

void CrepeSlam::ClearNow() {
    inside = false;
    pending = 0;
    flights.clear();
    fx.Clear();
    sheets.Clear();
    Finish();
}

// --- What it shows ---

Vec2 CrepeSlam::BarKick() {
    if (!Running() || !Instance->run.Past(Instance->run.burst) || UiMotion::Off()) return {};
    const auto swing = [](float since, float seconds, float strength, float fade, float speed) {
        return since >= 0 && since < seconds ? strength * std::exp(-fade * since) * std::sin(speed * since) : 0;
    };
    const SlamRun& run = Instance->run;
    const float kick = swing(run.Since(run.burst), 0.6f, 17, 8, 30), press = swing(run.Since(run.peeledAt), 0.2f, 6, 18, 45);
    return {0, UiMotion::Snap(GameSettings::ShakeMultiplier() * (kick + press))};
}

bool CrepeSlam::CoversUnderBar() {
    return Running() && Instance->run.Past(Instance->run.launch) && Instance->run.Since(Instance->run.finishedAt) < 0.5f;
}

void CrepeSlam::LateUpdate() {
    const bool draws = running || inside || !flights.empty() || Time::Now() - returnedAt < 0.3;
    if (!draws && !drawn) return;
    drawn = draws;
    quads->Begin();
    if (draws) {
        DrawBar();
        if (running) {
            tower.Draw(run, SlamLayout::FromWorld(door));
            sheets.Draw(run);
            fx.Draw(run, *quads);
            number.Draw(run);
        }
        DrawFlights();
    }
    quads->Commit();
}

void CrepeSlam::DrawBar() {
    constexpr double MorphSeconds = 0.25, KickFlash = 0.09, KillFlash = 0.05;
    const double since = Time::Now() - returnedAt;
    SlamBar::Look look{.inside = inside, .hp = fruitLeft};
    if (since < MorphSeconds) look.morph = float(since / MorphSeconds);
    const CrepeDimension* crepe = CrepeDimension::Instance;
    const LevelController* level = LevelController::Instance;
    double most = inside && crepe ? crepe->OriginalMaxHp() : 0;
    if (!inside) {
        const bool shown = level && !level->InPreview() && (running || look.morph);
        most = shown ? level->MaxHp() : 0;
        look.hp = shown ? float(level->HpFraction()) : 0;
    }
    look.bank = most > 0 ? float(std::min(1.0, bank / most)) : 0;
    look.lethal = level && bank > 0 && bank >= level->CurrentHp();
    look.striking = run.Past(run.burst);
    const auto flashes = [&](float moment, double seconds) { return run.Past(moment) && double(run.Since(moment)) < seconds; };
    look.flash = !GameSettings::ReduceFlashing() && (flashes(run.burst, KickFlash) || flashes(firstKillAt, KillFlash));
    bar.Draw(look);
}

// Slabs in an arc, which shrink on their way.
void CrepeSlam::DrawFlights() {
    if (flights.empty()) return;
    constexpr float Texel = UiMotion::Texel;
    const Vec2 target = bar.Target(fruitLeft);
    for (const Flight& flight : flights) {
        const float u = float(Time::Now() - flight.since) / flight.seconds;
        if (u < 0 || u >= 1) continue;
        const float way = 0.4f * u + 0.6f * u * u * u, size = UiMotion::Snap(Lerp(flight.small ? 18.f : 30.f, 12.f, u)), tall = size / 2;
        const Vec2 at = Lerp(flight.from, target, way) - Vec2{0, 120 * std::sin(Pi * u)};
        const float x = UiMotion::Snap(at.x) - size / 2, y = UiMotion::Snap(at.y) - size / 4;
        quads->Add(x - Texel, y - Texel, size + 2 * Texel, tall + 2 * Texel, CrepeColors::Ink);
        quads->Add(x, y, size, tall, CrepeColors::Pale(flight.layer));
        quads->Add(x, y, size, Texel, CrepeColors::Cream);
    }
}

void CrepeSlam::HideAll() {
    tower.Hide();
    sheets.Hide();
    fx.Hide();
    number.Hide();
    bar.Hide();
    quads->Begin();
    quads->Commit();
}

// --- Life ---

void CrepeSlam::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &CrepeSlam::ClearNow);
    // The tower stands behind the HUD, what splashes before it. Both canvases have screen pixels for units.
    Canvas* under = Canvas::Make("CrepeSlamUnder", Platform::IsMobile() ? -3 : -2, &GetNode());
    Canvas* over = Canvas::Make("CrepeSlamOver", 55, &GetNode());
    under->takesPointers = over->takesPointers = false;
    HideWhenCovered::Attach(over);
    tower.Build(under->GetNode());
    sheets.Build(under->GetNode());
    quads = SlamQuads::Make(over->GetNode());
    fx.Build(over->GetNode());
    number.Build(over->GetNode());
    flights.reserve(24);
}

void CrepeSlam::Destroyed() { bar.ShowInside(false); }

} // namespace Marrowvane
