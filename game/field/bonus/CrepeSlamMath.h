#pragma once

#include "Engine.h"

namespace Marrowvane {

// What broken crepes weigh, how hard they slam, and when which of them lands. Layers count from 0; each is heavier than the
// one before by `growth`.
struct CrepeSlamMath {
    static double LayerWeight(int layer, double growth) { return std::pow(growth, layer); }
    static double WeightSum(int layers, double growth);  // of the first ones
    static double Weight(int full, double partial, double growth) { return WeightSum(full, growth) + Clamp01(partial) * LayerWeight(full, growth); }

    // The damage of so much crepe, by the damage a second for which the layers were made and the first one's seconds.
    static double Slam(double weight, double damageRate, double fruitMaxHp, double firstSeconds, double growth);

    static int SlabTexels(double weight) { return Clamp(ToInt(RoundHalfAway(weight * 0.7 + 3)), 4, 10); }  // how thick it is drawn

    // Of `count` slabs: when one lands, and how long the next one waits after it was peeled off. The gaps shrink or grow from
    // the first to the last.
    static float LandAt(int slab, int count, float slide, float firstGap, float lastGap);
    static float PeelGap(int slab, int count, float firstGap, float lastGap) { return Lerp(firstGap, lastGap, Share(slab, count)); }

    static float Share(int slab, int count) { return count < 2 ? 1 : float(slab) / float(count - 1); }
};

} // namespace Marrowvane
