#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "progression/RelicSystem.h"

#include <functional>
#include <span>
#include <vector>

namespace Marrowvane {

class GachaPullTimeline;
class PullTip;
class RelicCard;

// What was won, laid out over the whole window: a card for each of the first sixty, and words on all of them.
class PullResults final : public Component {
public:
    static constexpr int MostCards = 60;
    static constexpr float WordsEnd = 210;  // cards and tips stay below the title and the summary

    // A place for each of up to sixty cards: centred rows of large ones, or of small ones when there are many.
    struct Grid {
        int texels, iconScale, perRow, count;
        float size, top;
        Vec2 gap;
        explicit Grid(int count);
        Vec2 At(int index) const;  // the upper left corner
    };

    static PullResults* Create(Node* panel, std::function<void()> onClick);

    // Everything is ready, and nothing to be seen yet.
    void Prepare(const std::vector<RelicGrant>& won);
    void ShowLayer(float alpha);
    void ShowCards();
    void Reveal(int count) { revealed = std::max(revealed, count); }
    int Revealed() const { return revealed; }
    // `settled`: without the celebrations; `afterwards`: seconds since the script ended.
    void UpdateCards(const GachaPullTimeline& script, double afterwards, bool settled);
    void Finish();  // now it can be closed
    void Close();
    void Point(double now);  // follows the pointer with the tip

    bool AnyNew() const;
    std::span<const Vec2> Centres() const { return centres; }  // of the cards, in the panel's space
    Vec2 SummaryCentre() const;

private:
    class CardInput;
    Vec2 InPanel(const Node& node) const;
    std::string Summary() const;

    Ref<CanvasGroup> group;
    Ref<Node> bursts;
    Ref<Label> title, summary, hint;
    std::vector<Ref<RelicCard>> cards;
    Ref<PullTip> tip;
    std::vector<RelicGrant> results;
    std::vector<Vec2> centres;
    int revealed = 0, read = -1;  // the card whose tip shows
    int hovered = -1, pressed = -1, pressedBy = 0;
    bool cardsShown = false, finished = false;
};

} // namespace Marrowvane
