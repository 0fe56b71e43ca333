#pragma once

#include "Engine.h"
#include "run/LevelTable.h"
#include "surfaces/SurfaceStyle.h"

#include <optional>
#include <string>

namespace Marrowvane {

class SkillTreeSystem;

// Which fruit stands on the field, how much of it is left, and what its kill pays.
//
// Besides the run it knows three modes: a preview, in which a borrowed level stands in for the fruit; the seed, which
// nothing can hurt; and the way home, on which kills lead back down the levels. What a kill does and pays
// stands in LevelKill.cpp.
class LevelController final : public Component {
public:
    static inline Ref<LevelController> Instance;
    static constexpr std::int64_t GoldenJamMultiplier = 3;

    const LevelTable* levels = nullptr;

    struct KillInfo {
        int index;             // the killed level
        const LevelDef* def;
        bool isBoss;
        bool firstEver;        // its first kill in this save
        bool entersNewGroup;   // a first kill that leads into a new group
        bool ticketGranted;
        bool final;            // the last level of the first lap
    };

    // What happens to the fruit.
    Event<> OnLevelChanged;            // another fruit: next level, preview, load, seed
    Event<> OnHpChanged;               // hurt, not killed
    Event<double> OnDamageProbe;       // damage is about to count, or would if it weren't locked
    Event<> OnLevelKilled;             // a kill begins
    Event<const KillInfo&> OnKillResolved;  // it is paid, and the next fruit stands
    Event<> OnEnding;                  // after the kill of the last level
    Event<int, bool> OnHomewardKill;   // on the way home: the level, and whether it was a boss

    // The fruit.
    const LevelTable* Table() const { return levels; }
    int LevelIndex() const { return levelIndex; }
    const LevelDef* CurrentLevel() const;
    static SurfaceStyle StyleNow();  // of what covers the fruit; plain without one
    std::string CurrentLevelName() const;
    double MaxHp() const { return maxHp; }
    double CurrentHp() const { return currentHp; }
    double HpFraction() const { return maxHp > 0 ? std::max(0.0, currentHp) / maxHp : 0; }
    float CrackedStart() const { return InPreview() || seedMode ? 0 : crackedStart; }  // gone before the first hit
    bool IsKilling() const { return pendingKill != 0; }  // a boss waits for its zoom to end
    Vec2 LastHitPosition() const { return lastHitPosition; }
    double LastKillTime() const { return lastKillTime; }

    // The road.
    int BestLevelIndex() const { return bestLevelIndex; }  // −1 before the first kill
    int Lap() const { return levels && !InPreview() && !seedMode ? levels->LapOf(levelIndex) : 0; }
    std::string LapLabel() const;
    bool IsReclear() const { return levels && !InPreview() && levels->IsReclear(levelIndex, bestLevelIndex); }
    float ReclearJamFactor() const { return levels ? levels->reclearJamFactor : 1; }
    bool IsGroupStartIndex(int index) const { return levels && levels->IsGroupStart(index); }

    // The real level's progress, also while a preview stands in. This is what a save keeps.
    double ProgressHp() const;
    double ProgressMaxHp() const { return levels ? levels->MaxHpAt(levelIndex) : 1; }
    float WallFraction() const;

    // Jam: of this fruit's kill, and of what is eaten of it if the run ended now.
    std::int64_t JamReward() const;
    std::int64_t WallJam() const;

    // Damage. The "carry" forms answer what was left over after the kill; the unmetered ones don't show in the rates.
    void TakeDamageAt(Vec2 at, double damage);
    void TakeDamage(double damage);
    double TakeDamageCarryAt(Vec2 at, double damage);
    double TakeDamageCarry(double damage);
    void TakeDamageAtUnmetered(Vec2 at, double damage);
    double TakeDamageCarryAtUnmetered(Vec2 at, double damage);
    double BoonDamageFactor() const;  // of this level on landings and sweeps
    bool damageLocked = false;        // damage is announced but doesn't count

    // Rates.
    double DamagePerSecond() const;
    double SlowDamagePerSecond() const;
    double SecondsToKillEstimate() const;
    double SecondsOnLevel() const { return Time::Now() - progressStartTime; }  // since it stands here, or since the game was started
    float GoneBefore() const { return goneBefore; }  // how much of it was missing then

    // Setting levels.
    void SetLevel(int index, float cracked = 0);
    void LoadState(int index, double savedHp, int savedBest);
    void LoadState(int index, double savedHp) { LoadProgress(index, savedHp, 0); }
    void ResetForAscension();
    void ApplyStartLine();
    void CompletePendingKill();  // pays a boss that still waits for its zoom

    // Preview.
    std::string previewNameOverride;
    bool InPreview() const { return preview.level != nullptr; }
    void BeginPreview(const LevelDef& level, double hp);
    void QueuePreviewNext(const LevelDef* level, double hp);  // stands after the next kill
    void ResizePreview(double hp);                            // keeps the damage dealt
    void EndPreview(int index, double savedHp);

    // The seed and the way home.
    std::optional<int> homewardNext;  // where the next kill leads, if not one level down
    bool SeedMode() const { return seedMode; }
    bool HomewardReturn() const { return homewardReturn; }
    void EnterSeed();
    void BeginHomewardReturn(int start);
    void EndHomeward();
    void ForceKill();

    void Created() override;

private:
    void ApplyLevel(int index, double hp, float cracked);
    void LoadProgress(int index, double savedHp, float cracked);
    double MaxHpOf(int index) const { return levels ? levels->MaxHpAt(std::max(0, index)) : 1; }
    void DecayMeters() const;
    void ResetDps();

    // The kill, step by step (LevelKill.cpp).
    void Kill();
    void KillNow();
    void KillHomeward();
    void Burst(bool firstEver, bool rare, Color rind, Color flesh);
    void AnnounceBossKill();
    std::int64_t TripleAsGolden(std::int64_t jam);
    void PayJam(std::int64_t jam, Color rind, const LevelDef* level);
    void GrantKillGold(const SkillTreeSystem* tree);
    bool TryGrantBossTicket();
    void TryGrantKillTicket(Vec2 at);

    int levelIndex = 0, bestLevelIndex = -1;
    double maxHp = 0, currentHp = 0;
    float crackedStart = 0, goneBefore = 0;
    Vec2 lastHitPosition;
    double lastKillTime = 0, levelStartTime = 0, progressStartTime = 0;
    int pendingKill = 0, killSerial = 0;  // which kill waits for its zoom; 0 for none

    struct Preview { const LevelDef* level; double hp; } preview{}, nextPreview{};
    double stashedHp = 0, previewEnteredAt = 0;
    bool seedMode = false, homewardReturn = false;

    // Damage of the last seconds, fading.
    static constexpr double DpsTau = 3, SlowDpsTau = 20;
    mutable double dpsAcc = 0, slowDpsAcc = 0, dpsAt = 0;
    bool unmetered = false;
};

} // namespace Marrowvane
