#pragma once

#include "Engine.h"
#include "progression/TranscendBoard.h"

#include <optional>

namespace Marrowvane {

// A mark that climbs the trunk to the depth that was reached. The depth nodes on its way light up as it passes them.
class DepthRise {
public:
    static constexpr int GateLevel = 74;
    static int RowOf(int level);  // where a level lies beside the trunk

    // Nodes `from` up to `to` light up. Without a record the last of them is the goal; none: nothing rises. Without a moment it waits.
    void Set(int from, int to, int record, int recordFrom, std::optional<double> at);
    void Start(double now) { if (on && !startAt) startAt = now; }
    bool Waits() const { return on && !startAt; }
    bool On() const { return on; }
    bool Started() const { return on && startAt; }

    bool Lights(const TranscendBoard::TrunkDef& node) const { return NodeOf(node) >= 0; }
    double LightsAt(const TranscendBoard::TrunkDef& node) const;  // only of such a node
    int Passed(double now) const;  // how many have lit up

    struct Tip { int row; bool done; double seconds; };  // since it set out, or since it arrived
    std::optional<Tip> At(double now) const;
    std::optional<int> LabelRow(double now) const;  // while its level is shown
    int StartRow() const;
    int Record() const { return record; }

private:
    int NodeOf(const TranscendBoard::TrunkDef& node) const;
    double PassesAt(int node) const;

    int first = 0, last = 0, record = 0, recordFrom = 0;
    std::optional<double> startAt;
    bool on = false;
};

} // namespace Marrowvane
