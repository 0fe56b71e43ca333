#pragma once

#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "progression/RelicCatalog.h"

#include <array>
#include <string>

namespace Marrowvane {

class RelicCard;
class RelicSystem;

// The column beside the cards: one relic in its display case with all that is to say about it, or what all relics do.
class RelicDetail final : public Component {
public:
    static constexpr int MostSummaryLines = 12;

    static RelicDetail* Create(Node* page);
    void Refresh(const RelicSystem& relics, int selected);
    static std::string Summary(const RelicSystem& relics, int mostLines = MostSummaryLines);  // empty while they do nothing

private:
    struct Band {  // with the rarity's name
        Ref<Node> root;
        Ref<Image> edge, fill, shine;
        Ref<Label> label;
    };
    struct Bar {  // copies up to the last that counts
        static constexpr int MostTicks = 20;
        Ref<Node> root;
        Ref<Image> fill, shine;
        std::array<Ref<Image>, MostTicks> ticks;
        Ref<Label> label;
    };
    void BuildCase();
    void BuildBand();
    void BuildBar();

    void SetMode(bool relic);
    void ShowSummary(const RelicSystem& relics);
    void ListPowers(const RelicSystem& relics);
    void ShowRelic(const RelicSystem& relics, int index);
    void ShowCase(const RelicDef& relic, bool owned);
    void ShowUnknown(const RelicDef& relic, float y);
    // Each answers where the rest begins.
    float ShowName(const RelicDef& relic, int stacks);
    float ShowPowers(const RelicSystem& relics, const RelicDef& relic, int stacks, float y);
    void ShowBar(const RelicDef& relic, int counted, bool full, float y);
    float ShowFlavor(const std::string& text, float y);

    Ref<Node> root;
    Ref<Image> showcase, shelf, shadow, rule;
    std::array<Ref<Image>, 3> grain;
    Ref<RelicCard> card;
    Ref<Label> title, effect, each, note, flavor, summary, hint;
    Band band;
    Bar bar;
};

} // namespace Marrowvane
