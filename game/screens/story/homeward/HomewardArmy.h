#pragma once
#include "Engine.h"

#include <unordered_map>
#include <vector>

namespace Marrowvane {

class CutleryInstance;

// The cutlery on the way home: who leaves next, and the one fork that stays to the end. Nobody else makes them hop.
class HomewardArmy {
public:
    void Take();              // all that stand on the field
    void Regroup(int pieces);  // so many, after a load
    int Queued() const { return int(queue.size()); }
    int Size() const { return Queued() + (lastFork ? 1 : 0); }
    CutleryInstance* LastFork() const { return lastFork; }
    void PlainLastFork();     // it stands for itself alone from now on

    std::vector<Ref<CutleryInstance>> Leave(int count);  // the heaviest of the highest tiers first
    bool EmptiesTier(const CutleryInstance& leaving);    // counts it off; true for the last one of its tier
    void Dismiss();           // all but the last fork, without a word

    // Hops on an uneven rhythm with this mean.
    void Drive(float period);
    void HopAt(CutleryInstance* piece, double when);
    void Postpone(double seconds);  // all of them
    void ForgetHops() { nextHop.clear(); }

private:
    void Queue();
    void DriveOne(CutleryInstance* piece, float period);

    std::vector<Ref<CutleryInstance>> queue;
    Ref<CutleryInstance> lastFork;
    std::vector<int> leftOfTier;
    std::unordered_map<Ref<CutleryInstance>, double> nextHop;
};

} // namespace Marrowvane
