/*
 * Makes room between words on either side of a trunk, in two passes over the same sorted pointers:
 * the first walks outwards and pushes, the second walks back from the end and pulls in. Only
 * screen.x changes.
 */
#include "transcend/void/TreeLabels.h"

#include <algorithm>
#include <ranges>
#include <tuple>
#include <vector>

namespace Marrowvane {

void TreeLabel::Spread(std::span<TreeLabel> labels, float trunk, float trunkOnScreen, float scale, Ends ends) {
    constexpr float TrunkHalf = 17, Gap = 8, LeastGap = 4;
    const auto side = [trunk](const TreeLabel& label) { return label.world.x > trunk ? 1.f : -1.f; };
    std::vector<TreeLabel*> outwards;
    for (TreeLabel& label : labels)
        if (label.row >= 0 && label.world.x != trunk) outwards.push_back(&label);
    // Both passes see a new group when row or side differs from the label before, so each group
    // has to lie together, nearest the trunk first.
    std::ranges::stable_sort(outwards, {}, [&](const TreeLabel* label) { return std::tuple(label->row, side(*label), std::abs(label->world.x - trunk)); });

    const TreeLabel* last = nullptr;
    float edge = 0;
    for (TreeLabel* label : outwards) {
        const float way = side(*label), half = label->width / 2;
        if (!last || last->row != label->row || side(*last) != way) edge = trunkOnScreen + way * TrunkHalf * scale;
        if ((label->screen.x - edge) * way < half) label->screen.x = edge + way * half;
        edge = label->screen.x + way * (half + Gap * scale);
        last = label;
    }

    // The end wins over the trunk's gap because this pass runs last. With right = 300, scale 1 and
    // a label 40 wide at 290, its centre moves to 280 and its inner neighbour may reach 256.
    last = nullptr;
    for (TreeLabel* label : outwards | std::views::reverse) {
        const float way = side(*label), half = label->width / 2;
        if (!last || last->row != label->row || side(*last) != way) edge = way > 0 ? ends.right : ends.left;
        if ((edge - label->screen.x) * way < half) label->screen.x = edge - way * half;
        edge = label->screen.x - way * (half + LeastGap * scale);
        last = label;
    }
}

} // namespace Marrowvane
