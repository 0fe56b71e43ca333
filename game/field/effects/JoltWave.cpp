/*
 * Jolts standing cutlery in the order in which a growing radius reaches it. Begin gathers the
 * pieces within the limit and sorts them farthest first, so Step need only take from the back, and
 * each piece is jolted once at most.
 */
#include "effects/JoltWave.h"

#include "cutlery/CutleryInstance.h"

namespace Marrowvane {

void JoltWave::Begin(Vec2 origin, float limit) {
    pieces.clear();
    start = Time::Real();
    for (CutleryInstance* piece : CutleryInstance::Active) {
        if (pieces.size() == Capacity) break;
        if (!piece || !piece->IsGrounded()) continue;
        const float distance = Distance(piece->GroundPoint(), origin);
        if (distance <= limit) pieces.push_back({piece, distance});
    }
    std::sort(pieces.begin(), pieces.end(), [](const Reached& a, const Reached& b) { return a.distance > b.distance; });
    // The lower bound keeps the division in Step from dividing by zero.
    farthest = std::max(0.01f, pieces.empty() ? 0 : pieces.front().distance);
}

void JoltWave::Step(float wipeRadius) {
    constexpr float Speed = 20, Near = 0.6f, Far = 0.18f;
    const float radius = wipeRadius >= 0 ? wipeRadius : Speed * float(Time::Real() - start);
    while (!pieces.empty() && pieces.back().distance <= radius) {
        const Reached reached = pieces.back();
        pieces.pop_back();
        // A piece may have gone since Begin. The jolt weakens from 0.6 at the origin to 0.18 at
        // the farthest piece.
        if (reached.piece && reached.piece->ActiveAndEnabled()) reached.piece->Jolt(Lerp(Near, Far, reached.distance / farthest));
    }
}

} // namespace Marrowvane
