#pragma once

#include "kit/TexelBuffer.h"

#include <vector>

namespace Marrowvane {

// Dust that scatters and then flies to its counter.
class SettleMotes {
public:
    struct Mote {
        Vec2 at, speed;            // texels, and texels a second
        float launch, flight;      // the age at which it sets out, and how long it flies
        double value = 0;          // the dust it carries
        bool spark = false;        // hardly any
        Vec2 from{}, bend{};       // its way
        float age = 0, sampled = 0;
        Vec2 trail[2]{};           // where it was, the newer one first
        int trailLength = 0;
        bool done = false;
    };
    static constexpr std::size_t Most = 96;

    void Add(const Mote& mote) { if (motes.size() < Most) motes.push_back(mote); }
    void Clear() { motes.clear(); }
    bool AllArrived() const;

    double Scatter(float dt, TexelPoint goal);  // answers the dust that arrived
    void Fly(float dt, TexelPoint goal);        // without scattering
    void Draw(TexelBuffer& to, bool onlyLaunched) const;

private:
    static void Age(Mote& mote, float dt);
    static void FollowWay(Mote& mote, Vec2 goal);
    std::vector<Mote> motes;
};

} // namespace Marrowvane
