#pragma once

#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "progression/RelicCatalog.h"

#include <array>
#include <functional>
#include <span>
#include <vector>

namespace Marrowvane {

class RelicCard;
class RelicSystem;

// All relics as cards, in a section for each rarity. The cards are as large as the page allows.
class CodexGrid final : public Component {
public:
    // Where the cards of one rarity stand, when everything has shrunk by some texels.
    struct Cells {
        int texels, iconScale;
        float size, gap;
        int perRow;
        Cells(RelicRarity rarity, int shrink);
        float Height(int count) const;  // with the section's heading
    };
    using Counts = std::array<int, RelicRarityCount>;
    static float HeightOf(const Counts& counts, int shrink);
    static int ShrinkFor(const Counts& counts);

    void Build(const RelicSystem& relics, std::function<void(int)> onClick);
    void Refresh(const RelicSystem& relics, int selected);

private:
    struct Card {
        int index;  // in the catalogue
        Ref<RelicCard> view;
    };
    struct Section {
        float y = 0;
        Ref<Label> heading, count;
        Ref<Image> line, filled;
    };
    float BuildSection(const RelicSystem& relics, RelicRarity rarity, std::span<const int> members, int shrink, float y,
                       const std::function<void(int)>& onClick);
    void RefreshSection(Section& section, RelicRarity rarity, int owned, int total);

    std::vector<Card> cards;
    std::array<Section, RelicRarityCount> sections;
};

} // namespace Marrowvane
