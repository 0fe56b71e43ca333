#pragma once

#include "game/Engine.h"
#include "game/cutlery/HopSource.h"
#include "game/run/RunSystems.h"

#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

class BoonSystem;
class RelicSystem;
struct CutleryDef;
struct TreeNodeDef;

// A player without a window. He plays the rules of the run by themselves, steps from event to event, and tells when what
// happened. His habits are simple: he sweeps where cutlery stands, buys the cheapest thing that helps, and ascends when
// the next fruit takes too long.
//
// He lives with the whole game around the run, too: takes boons, draws relics, and once the road has ended he transcends,
// spends what that pays, and tries each door.
class SimulatedPlayer {
public:
    SimulatedPlayer(const RunSystems& run, std::uint64_t seed);
    void Play(double seconds);  // of the player's time

    // What he lived through.
    struct Run {
        double startedAt, length;  // seconds
        int deepest;               // levels killed
        int bosses;
        std::int64_t jam;          // at its end, the tree not yet paid
        int nodes;                 // ranks bought after it
    };
    double FirstKill() const { return firstKill; }
    double SecondPiece() const { return secondPiece; }
    double FirstBoss() const { return firstBoss; }
    double LongestLull() const { return longestLull; }  // nothing to buy or decide, in the first hour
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

    // The program's option: plays "3h" of the game's own tables and prints the report. −1 when that is no time.
    static int Tell(std::string_view time);

private:
    static constexpr Rect Field{-5.45f, -3.05f, 10.5f, 6.1f};  // between the panels of a phone

    struct Piece {
        const CutleryDef* def;
        Vec2 at;
        int weight;      // units that it stands for; 0 once it was merged away
        double landsAt;  // 0 while it stands
        HopSource hop;
    };
    struct Landing {
        double at;
        int piece;
        bool operator<(const Landing& other) const { return at > other.at; }
    };

    void AdvanceTo(double time);

    // The field.
    void PutPiecesOut();
    static Vec2 AnySpot();
    void ShowTier(const CutleryDef& def, int units, int shown);
    void Sweep();
    void HopByThemselves(double seconds);
    void Hop(int piece, HopSource why);
    void Land(int piece);
    static bool Stands(const Piece& piece) { return piece.weight > 0 && piece.landsAt <= 0; }
    int NearestStanding(Vec2 from) const;
    int HopNear(Vec2 at, float radius, int most);

    // What the field's other systems are worth, about. They need pictures and pieces, so they can't play here.
    void LetMinionsBump(double seconds);
    void StartSpecials(const Piece& piece, double gold, double damage);
    void CatchHoney();

    // The head.
    void Shop();
    bool BuyCheapest();
    void TakeBoons();
    bool WantsToAscend();
    void AscendAndSpend();
    const TreeNodeDef* NodeToBuy() const;
    int SpendJam();
    void Busy(double seconds) { nextSweep = std::max(nextSweep, now) + seconds; }
    void Decided();
    void OnKill(int index, bool isBoss);

    // Beyond the road (SimulatedVoid.cpp).
    bool WantsToTranscend() const;
    void Transcend();
    static void SpendStars();
    static void SpendDust();

    RunSystems run;
    BoonSystem* boons;
    RelicSystem* relics;
    double now = 0, started = 0;
    std::vector<Piece> pieces;
    std::vector<Landing> landings;  // a heap, the next one first
    Vec2 finger;
    double nextSweep = 0, nextLook = 0, lastHopCheck = 0;
    struct Mine { Vec2 at; double until; } mines[2]{};
    double honeyUntil = 0, nextHoney = 0, minionBumps = 0;
    double tiredSince = -1, leftWhenTired = 0;  // since when the fruit takes too long; −1 while it doesn't

    double firstKill = -1, secondPiece = -1, firstBoss = -1, longestLull = 0, lastDecision = 0;
    double runStartedAt = 0;
    int deepest = 0, bosses = 0;
    std::int64_t landingCount = 0;
    std::vector<Run> runs;

    double cycleStartedAt = 0;
    int cycleRuns = 0;
    std::vector<Cycle> cycles;
};

} // namespace Marrowvane
