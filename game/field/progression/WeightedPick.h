#pragma once

namespace Marrowvane {

// Which of `count` things is drawn when each has its weight; those without any never are. `chance` gives the number from 0 to 1
// that decides, and is only asked when something can be drawn. −1 when nothing can.
int PickByWeight(int count, auto&& weightOf, auto&& chance) {
    double total = 0;
    for (int i = 0; i < count; ++i) total += weightOf(i) > 0 ? double(weightOf(i)) : 0;
    if (!(total > 0)) return -1;
    double left = total * double(chance());
    int picked = -1;
    for (int i = 0; i < count; ++i) {
        const double weight = weightOf(i);
        if (!(weight > 0)) continue;
        picked = i;
        if (left < weight) break;
        left -= weight;
    }
    return picked;
}

} // namespace Marrowvane
