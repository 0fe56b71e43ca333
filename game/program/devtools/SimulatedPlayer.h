#pragma once

#include "Engine.h"
#include "cutlery/HopSource.h"
#include "devtools/PlayerChoices.h"
#include "garden/FruitKind.h"
#include "input/MobileCursors.h"
#include "landing/SpecialRules.h"
#include "run/RunRecord.h"
#include "run/RunSystems.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

class BoonSystem;
class CrepeDimension;
class CutlerySpawner;
class FlipSword;
class Garden;
class HotTime;
class RelicSystem;
struct CutleryDef;
struct SaveData;

// A player without a window. He plays the rules of the run by themselves, in small steps, and tells when
// what happened. His habits are simple: he sweeps where cutlery stands, buys the cheapest thing that helps, and ascends when
// the game advises it.
//
// He lives with the whole game around the run, too: takes boons, keeps a garden, draws relics, and once the road has ended he
// transcends, spends what that pays, and tries each door.
class SimulatedPlayer {
public:
    explicit SimulatedPlayer(const RunSystems& run, std::uint64_t seed = 1, const PlayerHand& hand = PlayerChoices::Quick);
    void Continue(const SaveData& save);  // from there instead of the beginning
    void Play(double seconds);            // of the player's time

    // What he lived through.
    struct Run {
        double startedAt, length;  // seconds
        int deepest;               // levels killed
        std::int64_t jam;          // at its end, the tree not yet paid
        int nodes;                 // ranks bought after it
        double firstNew;           // when the first fruit fell that had never fallen before; −1 for none
        int pieces, budget;        // cutlery owned at its end, and how many pieces the field may show
    };
    enum Moment {
        FirstKill, SecondPiece, FirstBossMet, FirstBoss, FirstGarden, FirstRelic, FirstMerge, RoadEnd, FirstTranscend, SecondTranscend,
        FirstDoor, SecondDoor, ThirdDoor, LastDoor, Ending, MomentCount
    };
    double At(Moment moment) const { return moments[moment]; }  // seconds from the start; −1 when it hasn't come
    struct Wait { double longest = 0, endedAt = 0, since = 0; };
    const Wait& WithoutChoice() const { return withoutChoice; }      // nothing to buy or decide, before the gate
    struct Collection { int relics = 0, fullKinds = 0; double gold = 1; };
    const Collection& AfterTwoHours() const { return afterTwoHours; }
    const Collection& AtFirstTranscend() const { return atFirstTranscend; }
    const std::vector<Run>& Runs() const { return runs; }
    struct Cycle {
        double startedAt, length;
        int runs, deepest;
        double dust;       // that its end paid
        std::string door;  // that it was played behind
        bool cleared;
    };
    const std::vector<Cycle>& Cycles() const { return cycles; }
    std::string Report() const;

    // The program's option: plays "3h" with either hand and prints both reports; "1h save.json" goes on from there. −1 when that
    // is no time or no save.
    static int Tell(std::string_view time);

private:
    static constexpr double StepSeconds = 0.125;
    static constexpr Rect Field{-6.1f, -3.05f, 10.9f, 6.1f};  // between the panels of a phone

    struct Piece {
        const CutleryDef* def;
        Vec2 at;
        int weight;      // units that it stands for; 0 once it was merged away
        double landsAt;  // 0 while it stands
        HopSource hop;
        double lentUntil = 0;  // a small one that a landing lent
    };
    struct Landing {
        double at;
        int piece;
        bool operator<(const Landing& other) const { return at > other.at; }
    };

    void AdvanceTo(double time);
    void Reach(Moment moment) { if (moments[moment] < 0) moments[moment] = now - started; }
    void End(Wait& wait) const;

    struct Worth { double gold = 1, damage = 1; };  // of landings
    struct Zone { Vec2 at, half; double until; Worth worth; };

    // The field (SimulatedField.cpp).
    void PutPiecesOut();
    static Vec2 AnySpot();
    void ShowTier(const CutleryDef& def, int units, int shown);
    void Sweep();
    void HopByThemselves();
    void Hop(int piece, HopSource why, double when);
    Vec2 LandingPlace(const Piece& piece) const;
    void Land(int piece, double when);
    void Strike(Piece piece, bool slam = false);
    void StartSpecials(const Piece& landed, double gold, double damage);
    void Earn(RunRecord::Source source, double gold);
    void LendSmallOnes(const Piece& like, int count);
    void TakeBack(Piece& small);
    float RingReach() const;
    void MoveRings();
    std::optional<HopSource> RingAt(Vec2 at) const;
    void LetMinionsBump();
    static bool Stands(const Piece& piece) { return piece.weight > 0 && piece.landsAt <= 0; }
    int NearestStanding(Vec2 from) const;
    int HopNear(Vec2 at, float radius, int most);
    void Harvest();  // the garden

    // What comes over it now and then (SimulatedEvents.cpp).
    void StepEvents();
    Worth WorthAt(Vec2 at, bool byIdleRing) const;
    void HearBoons();
    void CatchHoney();
    void SwingTheSword();
    void EnterCrepe();
    void LeaveCrepe();
    void OpenZone(Vec2 half, double seconds, Worth worth);
    void OnSpecialFruit(FruitKind kind);
    void StepToys();

    // The head.
    void Shop();
    bool BuyCheapest();
    void TakeBoons();
    bool WantsToAscend();
    void AscendAndSpend();
    void VisitTree();
    void Busy(double seconds) { busyUntil = std::max(busyUntil, now) + seconds; }
    void Decided() { End(withoutChoice); }
    void OnKill(int index, bool isBoss);
    void LookBack();  // which moments have come
    Collection LookAtRelics() const;
    int PiecesOwned() const;

    // Beyond the road (SimulatedVoid.cpp).
    bool WantsToTranscend() const;
    void Transcend();
    void VisitVoid();

    RunSystems run;
    PlayerHand hand;
    CutlerySpawner* drawer;  // these four do nothing here but count what boons give and ask for
    HotTime* honey;
    FlipSword* sword;
    CrepeDimension* crepe;
    BoonSystem* boons;
    RelicSystem* relics;
    Garden* garden;
    double now = 0, started = 0;
    std::vector<Piece> pieces;
    std::vector<Landing> landings;  // a heap, the next one first
    Vec2 finger;
    double busyUntil = 0, nextLook = 0, nextHarvest = 0;
    struct Mine { Vec2 at; double until; } mines[SpecialRules::MaxMines]{};
    MobileCursors rings;
    float ringReach = 0;
    double minionBumps = 0;
    int smallOnes = 0;  // that are lent now
    std::vector<Zone> zones;
    // What comes over the field: when it ends, or may come again. It goes with the run.
    struct Times {
        double honeyUntil = 0, nextHoney = 0, surgeUntil = 0, lastSword = 0, nextCrepe = 0, crepeUntil = 0;
        double magnetUntil = 0, magnetReady = 0, riftReady = 0, forkReady = 0, handReady = 0;
    } times;
    struct { int index = 0; double hp = 0; } waitingFruit;  // outside the crepe
    Vec2 magnet;
    std::optional<double> advisedAt;
    double tiredSince = -1, leftWhenTired = 0;  // since when the fruit takes too long; −1 while it doesn't

    double moments[MomentCount];
    Wait withoutChoice, withoutNewFruit;
    Collection afterTwoHours, atFirstTranscend;
    double runStartedAt = 0, firstNew = -1;
    int deepest = 0, deepestEver = 0;
    std::int64_t landingCount = 0;
    std::vector<Run> runs;

    double cycleStartedAt = 0;
    int cycleRuns = 0;
    std::vector<Cycle> cycles;
};

} // namespace Marrowvane
