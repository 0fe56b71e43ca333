/*
 * Keeps the HP of the fruit on the field and the rules for replacing it. Damage goes through
 * TakeDamage, which announces it, feeds two fading meters, lowers currentHp and hands over to Kill
 * at zero. Ordinary level changes, loads and the way home end in ApplyLevel, which sets the run's
 * state before it raises OnLevelChanged. Previews and the seed write maxHp and currentHp
 * themselves; a preview borrows these fields from the real fruit, whose HP meanwhile stand in
 * stashedHp.
 */
#include "run/LevelController.h"

#include "progression/BoonSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "progression/VoidPerks.h"
#include "text/Loc.h"

namespace Marrowvane {

void LevelController::Created() {
    Instance = this;
    if (levels && levels->Count() > 0) SetLevel(0);
    else Log::Error("LevelController: LevelTable이 비어 있다. Marrowvane/Rebuild Level Table을 한 번 돌릴 것.");
}

// --- The fruit ---

const LevelDef* LevelController::CurrentLevel() const {
    return InPreview() ? preview.level : levels ? levels->Get(levelIndex) : nullptr;
}

SurfaceStyle LevelController::StyleNow() {
    const LevelDef* level = Instance ? Instance->CurrentLevel() : nullptr;
    return level && level->surface ? level->surface->style : SurfaceStyle::Raw;
}

std::string LevelController::CurrentLevelName() const {
    if (seedMode) return Loc::T("level.seed");
    const LevelDef* level = CurrentLevel();
    if (!InPreview()) return level ? level->DisplayName() : std::string();
    return previewNameOverride.empty() ? Loc::F("level.test_name", level->DisplayName()) : previewNameOverride;
}

std::string LevelController::LapLabel() const {
    return Lap() < 1 ? std::string() : "∞" + std::to_string(Lap() + 1);
}

// A boss that waits for its zoom has nothing left; a save keeps a sliver, so that its kill is still to be had.
double LevelController::ProgressHp() const {
    if (InPreview()) return stashedHp;
    return IsKilling() ? std::max(1.0, currentHp) : currentHp;
}

float LevelController::WallFraction() const {
    const double most = ProgressMaxHp();
    return most > 0 ? float(Clamp01(1 - ProgressHp() / most)) : 0;
}

std::int64_t LevelController::WallJam() const {
    // A waiting boss still pays its whole kill through CompletePendingKill, so counting its eaten
    // part here would count it twice.
    if (!levels || IsKilling()) return 0;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    return levels->WallJam(levelIndex, bestLevelIndex, tree ? tree->JamPotBonus() : 0, tree ? tree->KillJamFlat() : 0, ProgressHp(), ProgressMaxHp());
}

// --- Damage ---

namespace {
// Holds a switch for the length of a call, also when the call ends by an error.
struct Held {
    bool& flag;
    explicit Held(bool& flag) : flag(flag) { flag = true; }
    ~Held() { flag = false; }
};
}

void LevelController::TakeDamageAt(Vec2 at, double damage) {
    // Once a boss waits for its zoom, later hits mustn't move the spot from which its burst and
    // jam come.
    if (!IsKilling()) lastHitPosition = at;
    TakeDamage(damage);
}

void LevelController::TakeDamage(double damage) {
    if (!seedMode) {
        if (IsKilling()) return;
        damage = Finite(damage);
        // The probe comes before the lock, so listeners hear of locked damage too, while the
        // meters and HP don't see it. The seed skips all this and only raises OnHpChanged.
        OnDamageProbe(damage);
        if (damageLocked) return;
        if (!unmetered) {
            DecayMeters();
            dpsAcc = Finite(dpsAcc + damage);
            slowDpsAcc = Finite(slowDpsAcc + damage);
        }
        currentHp -= damage;
        if (currentHp <= 0) return Kill();
    }
    OnHpChanged();
}

double LevelController::TakeDamageCarryAt(Vec2 at, double damage) {
    if (damage > 0 && !IsKilling()) lastHitPosition = at;
    return TakeDamageCarry(damage);
}

double LevelController::TakeDamageCarry(double damage) {
    damage = Finite(damage);
    if (IsKilling() || damage <= 0 || damageLocked) return damage;
    // Read first, because the kill inside TakeDamage may already set the next fruit's HP. A hit of
    // 50 on 30 HP hands back 20.
    const double hp = currentHp;
    TakeDamage(damage);
    return std::max(0.0, damage - hp);
}

void LevelController::TakeDamageAtUnmetered(Vec2 at, double damage) {
    Held held(unmetered);
    TakeDamageAt(at, damage);
}

double LevelController::TakeDamageCarryAtUnmetered(Vec2 at, double damage) {
    Held held(unmetered);
    return TakeDamageCarryAt(at, damage);
}

double LevelController::BoonDamageFactor() const {
    if (InPreview()) return 1;
    double factor = 1;
    const double boss = BoonSystem::BossDamageMult * VoidPerks::KingBossFactor();
    if (boss != 1)
        if (const LevelDef* level = CurrentLevel(); level && level->isBoss) factor *= boss;
    if (BoonSystem::ExecuteMult != 1 && currentHp <= maxHp * BoonSystem::ExecuteThreshold) factor *= BoonSystem::ExecuteMult;
    if (BoonSystem::FrenzyMult != 1 && Time::Now() - lastKillTime < BoonSystem::FrenzySeconds) factor *= BoonSystem::FrenzyMult;
    return factor;
}

// --- Rates ---

void LevelController::DecayMeters() const {
    // Both meters fade to 1/e over their time constant. Under a steady 100 damage a second dpsAcc
    // settles near 300, which DamagePerSecond divides by 3 to get 100 again. Fading must come
    // before adding, or new damage would fade for time before it fell.
    const double passed = Time::Now() - dpsAt;
    if (passed <= 0) return;
    dpsAcc *= std::exp(-passed / DpsTau);
    slowDpsAcc *= std::exp(-passed / SlowDpsTau);
    dpsAt = Time::Now();
}

void LevelController::ResetDps() {
    dpsAcc = slowDpsAcc = 0;
    dpsAt = Time::Now();
}

double LevelController::DamagePerSecond() const {
    DecayMeters();
    return dpsAcc / DpsTau;
}

double LevelController::SlowDamagePerSecond() const {
    DecayMeters();
    return slowDpsAcc / SlowDpsTau;
}

double LevelController::SecondsToKillEstimate() const {
    const double rate = SlowDamagePerSecond();
    return rate > 0 ? ProgressHp() / rate : std::numeric_limits<double>::infinity();
}

// --- Setting levels ---

void LevelController::SetLevel(int index, float cracked) {
    const float gone = cracked > 0 ? std::min(cracked, 1.f) : 0;
    ApplyLevel(index, (1 - gone) * MaxHpOf(index), gone);
}

void LevelController::ApplyLevel(int index, double hp, float cracked) {
    pendingKill = 0;  // of the fruit that stood here
    levelIndex = std::max(0, index);
    levelStartTime = progressStartTime = Time::Now();
    maxHp = MaxHpOf(levelIndex);
    currentHp = hp;
    crackedStart = cracked;
    goneBefore = maxHp > 0 ? float(Clamp01(1 - hp / maxHp)) : 0;
    OnLevelChanged();
}

void LevelController::LoadProgress(int index, double savedHp, float cracked) {
    const double most = MaxHpOf(index);
    // Saved HP of 0 or less means a full fruit, and HP above the level's maximum is cut down to
    // it.
    ApplyLevel(index, savedHp > 0 ? std::min(savedHp, most) : most, cracked);
}

void LevelController::LoadState(int index, double savedHp, int savedBest) {
    ResetDps();
    bestLevelIndex = std::max(-1, savedBest);
    lastKillTime = Time::Now();
    LoadProgress(index, savedHp, 0);
}

// bestLevelIndex stays, so levels already beaten don't count as first kills in the new run. The
// flags fall before SetLevel, whose listeners then see an ordinary run.
void LevelController::ResetForAscension() {
    seedMode = homewardReturn = false;
    ResetDps();
    lastKillTime = Time::Now();
    SetLevel(0);
}

void LevelController::ApplyStartLine() {
    if (InPreview() || !levels || levelIndex != 0 || !VoidDoors::InAny() || !VoidDoors::BossOnly()) return;
    lastKillTime = Time::Now();
    SetLevel(levels->NextBossAfter(-1));
}

// --- Preview ---

void LevelController::BeginPreview(const LevelDef& level, double hp) {
    if (!InPreview()) {
        // Pays a waiting boss first, so that the stash holds the HP of the fruit that follows it.
        // A change from one preview to another skips this block and keeps the first stash.
        CompletePendingKill();
        stashedHp = currentHp;
        previewEnteredAt = Time::Now();
    }
    pendingKill = 0;
    preview = {&level, std::max(1.0, hp)};
    nextPreview = {};
    maxHp = currentHp = preview.hp;
    OnLevelChanged();
}

void LevelController::QueuePreviewNext(const LevelDef* level, double hp) {
    if (InPreview() && level) nextPreview = {level, std::max(1.0, hp)};
}

void LevelController::ResizePreview(double hp) {
    if (!InPreview() || IsKilling()) return;
    const double dealt = std::max(0.0, maxHp - currentHp);
    preview.hp = maxHp = std::max(1.0, hp);
    // Dealt damage carries over: 60 of 100 resized to 200 gives 160. Resized to 30 it leaves 1, so
    // a resize never kills.
    currentHp = std::max(1.0, maxHp - dealt);
    OnHpChanged();
}

void LevelController::EndPreview(int index, double savedHp) {
    const bool resumes = InPreview() && index == levelIndex;
    // Moves the start by the time spent in the preview: begun at 100, entered at 130 and left at
    // 150 gives 120, so SecondsOnLevel reads 30. Taken before LoadProgress, which resets the start
    // and goneBefore.
    const double startedAt = progressStartTime + (Time::Now() - previewEnteredAt);
    const float before = goneBefore;
    preview = nextPreview = {};
    previewNameOverride.clear();
    LoadProgress(index, savedHp, resumes ? crackedStart : 0);
    if (!resumes) return;
    progressStartTime = startedAt;  // the time in there doesn't count
    goneBefore = before;
}

// --- The seed and the way home ---

void LevelController::EnterSeed() {
    // Gives up a waiting boss without pay; its zoom callback then finds no matching serial.
    pendingKill = 0;
    seedMode = true;
    ResetDps();
    maxHp = currentHp = 1;
    OnLevelChanged();
}

void LevelController::BeginHomewardReturn(int start) {
    damageLocked = seedMode = false;
    homewardReturn = true;
    ResetDps();
    lastKillTime = Time::Now();
    SetLevel(start);
}

void LevelController::EndHomeward() {
    homewardReturn = damageLocked = seedMode = false;
    homewardNext.reset();
    ResetDps();  // what fell long before the ending would still show as a number
}

void LevelController::ForceKill() {
    if (IsKilling() || !homewardReturn) return;
    // homewardReturn makes Kill() skip the boss zoom, so the fruit falls within this call.
    currentHp = 0;
    Kill();
}

} // namespace Marrowvane
