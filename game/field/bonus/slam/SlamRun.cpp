/*
 * Plans a whole slam when it is constructed: slabs, landing times, and a chain of moments in which
 * each is the one before plus a fixed span. After that just the clock and PeelNext change it.
 */
#include "bonus/slam/SlamRun.h"

#include "bonus/CrepeSlamMath.h"

namespace Marrowvane {
namespace {

constexpr float FirstGap = 0.065f, LastGap = 0.045f;  // between landings
constexpr float ToppingAfter = 0.07f, TwinkleSeconds = 0.2f;

} // namespace

SlamRun::SlamRun(int full, double partial, double damage, double growth) : damage(damage) {
    for (int layer = 0; layer < full; ++layer) tower.push_back({.layer = layer, .weight = CrepeSlamMath::LayerWeight(layer, growth)});
    if (partial > 0) tower.push_back({.layer = full, .weight = CrepeSlamMath::LayerWeight(full, growth) * partial});
    // Landing times follow the place in the tower, so the sorting has to come first.
    std::ranges::sort(tower, std::ranges::greater(), &Slab::weight);
    const int count = int(tower.size());
    for (int i = 0; i < count; ++i) {
        Slab& slab = tower[std::size_t(i)];
        slab.texels = CrepeSlamMath::SlabTexels(slab.weight);
        slab.landsAt = FirstLanding + CrepeSlamMath::LandAt(i, count, SlideSeconds, FirstGap, LastGap);
        weight += slab.weight;
    }
    topping = (tower.empty() ? FirstLanding : tower.back().landsAt) + ToppingAfter;
    ding = topping + ToppingFall;
    charged = ding + TwinkleSeconds;
    launch = charged + SquashSeconds;
    burst = launch + LaunchSeconds;
}

double SlamRun::PeelNext() {
    ++peeled;
    peeledAt = now;
    if (peeled == int(tower.size())) finishedAt = now;
    // The damage is split by weight: with 100 damage and weights 3 and 1, the first peel takes the
    // light top slab for 25, the second 75. LastPeeled relies on the count raised above and on a
    // slab being left.
    const double share = damage * LastPeeled().weight / weight;
    dealt += share;
    return share;
}

} // namespace Marrowvane
