/*
 * Works out, from one start moment, where a climbing mark stands and which depth nodes it has
 * passed. Set fixes the goal and Start supplies the moment if Set had none; after that every
 * answer is computed from the time passed in, so a dropped frame loses nothing. Rows count
 * downwards, so climbing means a smaller row.
 */
#include "transcend/void/DepthRise.h"

#include "progression/TranscendSystem.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;

constexpr int GateRow = 174, StepRows = 16, FirstNodeRow = 152, TopRow = 12;
constexpr double Lead = 0.18, SecondsPerStep = 0.34;

constexpr int NodeRow(int node) { return FirstNodeRow - StepRows * node; }
double Climb(int from, int to) { return std::max(0.0, double(from - to) / StepRows) * SecondsPerStep; }

} // namespace

// Up to the first depth the levels share the 22 rows from gate to first node. Above it each
// spacing takes 16 rows, held at row 12.
int DepthRise::RowOf(int level) {
    const int first = Board::DepthLevels[0], spacing = Board::DepthLevels[1] - first;
    if (level > first) return std::max(TopRow, RoundToInt(FirstNodeRow - double(level - first) / spacing * StepRows));
    return RoundToInt(Lerp(double(GateRow), double(FirstNodeRow), double(level - GateLevel) / (first - GateLevel)));
}

void DepthRise::Set(int from, int to, int recordLevel, int recordBefore, std::optional<double> at) {
    first = from;
    last = std::max(from, to);
    record = recordLevel >= 1 ? recordLevel : first < last ? Board::DepthLevels[std::size_t(last - 1)] : 0;
    recordFrom = recordBefore;
    startAt = at;
    on = record > 0;
}

int DepthRise::NodeOf(const Board::TrunkDef& node) const {
    if (!on || node.depth <= 0) return -1;
    const int index = TranscendSystem::DepthReached(node.depth) - 1;
    return index >= first && index < last ? index : -1;
}

int DepthRise::StartRow() const { return first < last ? GateRow : RowOf(std::max(GateLevel, recordFrom)); }
// Needs a start moment. Node 0 lies 22 rows above the gate: 22 / 16 * 0.34 is about 0.47 s, so it
// lights about 0.65 s after the start.
double DepthRise::PassesAt(int node) const { return *startAt + Lead + Climb(StartRow(), NodeRow(node)); }
double DepthRise::LightsAt(const Board::TrunkDef& node) const { return PassesAt(NodeOf(node)); }

int DepthRise::Passed(double now) const {
    int passed = 0;
    for (int i = first; i < last && Started(); ++i) passed += now >= PassesAt(i);
    return passed;
}

std::optional<DepthRise::Tip> DepthRise::At(double now) const {
    if (!Started()) return std::nullopt;
    const int from = StartRow(), to = RowOf(record);
    const double t = now - *startAt - Lead, whole = Climb(from, to);
    if (t < 0) return Tip{from, false, 0};
    // A climb of no rows has whole = 0 and ends here, before the division below.
    if (t >= whole) return Tip{to, true, t - whole};
    return Tip{RoundToInt(Lerp(double(from), double(to), t / whole)), false, t};
}

std::optional<int> DepthRise::LabelRow(double now) const {
    constexpr double Stays = 1.2;
    const auto tip = At(now);
    if (!tip || (tip->done && tip->seconds > Stays)) return std::nullopt;
    return tip->row;
}

} // namespace Marrowvane
