#include "bonus/CrepeSlamMath.h"

namespace Marrowvane {

double CrepeSlamMath::WeightSum(int layers, double growth) {
    return std::abs(growth - 1) < 1e-12 ? layers : (std::pow(growth, layers) - 1) / (growth - 1);
}

double CrepeSlamMath::Slam(double weight, double damageRate, double fruitMaxHp, double firstSeconds, double growth) {
    constexpr int UsualLayers = 9;
    constexpr double MostStacks = 2, Multiplier = 3, FruitShare = 0.25, LongestSeconds = 180;
    if (!(weight > 0) || !(damageRate > 0)) return 0;
    const double stack = WeightSum(UsualLayers, growth);
    const double dealt = damageRate * Multiplier * firstSeconds * stack;  // three times what breaking a usual stack took
    const double bite = std::min(std::max(0.0, fruitMaxHp) * FruitShare, damageRate * LongestSeconds);
    return std::min(MostStacks, weight / stack) * std::max(dealt, bite);
}

float CrepeSlamMath::LandAt(int slab, int count, float slide, float firstGap, float lastGap) {
    float at = slide;
    for (int before = 0; before < slab; ++before) at += PeelGap(before, count, firstGap, lastGap);
    return at;
}

} // namespace Marrowvane
