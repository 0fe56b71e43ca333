/*
 * Shows what a pull has won as a layer of cards over the panel. Create builds the ground, the
 * texts and a fixed stock of MostCards cards once; Prepare fits them to one pull and leaves the
 * layer hidden. ShowLayer, ShowCards and UpdateCards then bring it in step by step, Finish turns
 * it into a page that can be closed, and Close puts it away. Ground and cards report the pointer
 * through CardInput into `hovered` and `pressed`, from which Point picks the card the tip tells
 * about.
 */
#include "relics/PullResults.h"

#include "engine/canvas/Controls.h"
#include "kit/PixelSprites.h"
#include "kit/Reading.h"
#include "kit/UiMotion.h"
#include "relics/GachaPullTimeline.h"
#include "relics/PullTip.h"
#include "relics/RelicCard.h"
#include "relics/RelicIcons.h"
#include "relics/RelicPlaces.h"
#include "text/Loc.h"

namespace Marrowvane {
namespace {

constexpr Vec2 SummaryRoom{1120, 84};
constexpr Color SummaryInk{0.9f, 0.86f, 0.78f};

} // namespace

class PullResults::CardInput final : public Component {
public:
    Ref<PullResults> owner;
    std::function<void()> onClick;
    int index = -1;  // of its card; the ground has none
    void PointerEnter(PointerEvent&) override { owner->hovered = index; }
    void PointerExit(PointerEvent& event) override {
        // Only the touch that pressed the card can let go of it; a second finger that slides off
        // leaves the press alone.
        if (owner && owner->pressed == index && owner->pressedBy == event.touch) owner->pressed = -1;
        Leave();
    }
    void PointerDown(PointerEvent& event) override {  // or the press would be the panel's
        // Noted here because the press itself makes Point turn the tip to this card: by the time
        // of the click, the tip could no longer show whether it had been read before. The ground
        // has nothing to explain.
        explained = index < 0 || owner->tip->Tells(index);
        if (index < 0) return;
        owner->pressed = index;
        owner->pressedBy = event.touch;
    }
    // Until the results are finished, every click with button 0 goes through. Afterwards Reading
    // decides, given whether the card had been explained.
    void PointerClick(PointerEvent& event) override { if (event.button == 0 && (!owner->finished || Reading::Takes(event, explained))) onClick(); }
    // A card switched off under the pointer must not remain the hovered one.
    void Disabled() override { Leave(); }

private:
    // Clears only its own index, as the pointer may have entered another card before it is
    // reported to have left this one.
    void Leave() { if (owner && owner->hovered == index) owner->hovered = -1; }
    bool explained = false;  // before the press
};

PullResults::Grid::Grid(int cards)
    : texels(cards <= 12 ? 40 : 30), iconScale(cards <= 12 ? 3 : 2), perRow(cards <= 12 ? 6 : 12), count(cards) {
    if (cards <= 3) perRow = std::max(cards, 1);
    size = float(texels) * UiMotion::Texel;
    gap = cards <= 12 ? Vec2{12, 12} : Vec2{3, 15};  // the tag of a new one stands out above its card
    // Rounded up: 13 cards at 12 to a row take two rows.
    const int rows = (count + perRow - 1) / perRow;
    // There is one gap fewer than there are rows, so the last one is taken off again.
    const float height = (size + gap.y) * float(rows) - gap.y;
    // Centred in the panel's height, but never so high that the cards run into the words above.
    top = std::max(WordsEnd, UiMotion::SnapDown((RelicPlaces::PanelSize.y - height) / 2));
}

Vec2 PullResults::Grid::At(int index) const {
    // The last row may be short and is centred by its own width: of 8 cards, six stand in the
    // first row and two in the middle below.
    const int row = index / perRow, inRow = std::min(perRow, count - row * perRow);
    const float width = (size + gap.x) * float(inRow) - gap.x;
    return {UiMotion::SnapDown((RelicPlaces::PanelSize.x - width) / 2) + (size + gap.x) * float(index % perRow), top + (size + gap.y) * float(row)};
}

PullResults* PullResults::Create(Node* panel, std::function<void()> onClick) {
    Node* node = Node::CreateRect("PullOverlay", panel);
    node->Stretch();
    auto* results = node->Add<PullResults>();
    results->group = node->Add<CanvasGroup>();

    Image* ground = UiKit::MakePlate(node, "Ground", PixelSprites::Plate(), PixelSprites::PlateTint({0.06f, 0.05f, 0.05f, 0.97f}));
    ground->GetNode().Stretch();
    // The ground takes the pointer wherever there is no card, so clicks beside the cards reach
    // `onClick` too, with index -1.
    ground->takesPointers = true;
    const auto listen = [&](Node& to, int index) {
        auto* input = to.Add<CardInput>();
        input->owner = results;
        input->onClick = onClick;
        input->index = index;
    };
    listen(ground->GetNode(), -1);

    const auto line = [&](TextRole role, Color ink, float x, float y, float w, float h) {
        Label* label = UiKit::MakeText(node, "", role, TextAnchor::MiddleCenter, ink);
        RelicPlaces::Put(label, x, y, w, h);
        return label;
    };
    results->title = line(TextRole::Title, RelicPlaces::TitleInk, 0, 48, 1240, 60);
    results->summary = line(TextRole::Body, SummaryInk, 60, 114, SummaryRoom.x, SummaryRoom.y);
    results->summary->SetWrap(true);
    results->hint = line(TextRole::Small, RelicPlaces::DimText, 0, 880, 1240, 36);

    // Created before the cards and the tip, so it is an earlier sibling than both. UpdateCards
    // hands it to each card for its acquire effect.
    results->bursts = Node::CreateRect("AcquireFxLayer", node);
    results->bursts->Stretch();
    for (int i = 0; i < MostCards; ++i) {
        // Size and icon scale are only a start; Prepare resizes each card that it uses to the grid
        // of the pull.
        RelicCard* card = RelicCard::Create(node, "PullCard" + std::to_string(i), 40, 3);
        listen(card->GetNode(), i);
        results->cards.push_back(card);
    }
    results->tip = PullTip::Create(node);
    node->SetActive(false);
    return results;
}

void PullResults::Prepare(const std::vector<RelicGrant>& won) {
    results = won;
    revealed = 0;
    cardsShown = finished = false;
    read = pressed = -1;
    tip->Hide();
    // The title and the summary speak of all results, the cards only of the first MostCards.
    const int count = int(results.size()), shown = std::min(count, MostCards);
    title->SetText(Loc::P("relic.pull.title", count, count));
    summary->SetText(Summary());
    // Back to Body before fitting, so a smaller role chosen for a longer text of an earlier pull
    // does not stay.
    UiFonts::Apply(summary, TextRole::Body);
    UiKit::FitLines(summary, SummaryRoom, {TextRole::Small, TextRole::Caption});
    summary->GetNode().SetActive(false);
    hint->SetText(Loc::T("relic.pull.skip"));

    const Grid grid(shown);
    centres.clear();
    for (int i = 0; i < MostCards; ++i) {
        RelicCard& card = *cards[std::size_t(i)];
        // Also for cards beyond this pull, which may be left from a larger one. Those in use stay
        // off as well until ShowCards.
        card.GetNode().SetActive(false);
        if (i >= shown) continue;
        const RelicGrant& grant = results[std::size_t(i)];
        const Vec2 corner = grid.At(i);
        card.Resize(grid.texels, grid.iconScale);
        RelicPlaces::Put(card.GetNode(), corner.x, corner.y, grid.size, grid.size);
        // The cards are used again for every pull, so traces of the last one are removed before
        // the new relic is shown.
        card.ClearAcquire();
        card.Show(grant.def->rarity, true, RelicIcons::Get(grant.def), i);
        card.SetStack(0, false);
        card.SetUnseen(false);
        card.SetSelected(false);
        card.SetOpening(0);
        // Measured after the card has been placed. There is one centre for each card in use, and
        // ShowCards and UpdateCards take the size of this list as their limit.
        centres.push_back(InPanel(card.GetNode()));
    }
    GetNode().SetActive(false);
    group->SetAlpha(1);
}

// How many of each rarity, the best first.
std::string PullResults::Summary() const {
    int counts[RelicRarityCount] = {}, fresh = 0;
    for (const RelicGrant& grant : results) {
        ++counts[int(grant.def->rarity)];
        fresh += grant.isNew;
    }
    std::string text;
    // From the highest rarity down, leaving out those without a result. The no-break space ties
    // each dot to the words before it, so a wrapped line does not begin with a dot.
    for (int rarity = RelicRarityCount - 1; rarity >= 0; --rarity)
        if (counts[rarity] > 0)
            text += (text.empty() ? "" : "\u00A0· ")
                    + Loc::F("relic.pull.count", RelicSystem::RarityName(RelicRarity(rarity)), counts[rarity]);
    return fresh > 0 ? text + "\u00A0\u00A0·  " + Loc::F("relic.pull.new", fresh) : text;
}

bool PullResults::AnyNew() const { return std::ranges::any_of(results, &RelicGrant::isNew); }

// Through world space into the parent's coordinates, since this node is a child of the panel.
Vec2 PullResults::InPanel(const Node& node) const { return GetNode().Parent()->ToLocal(node.ToWorld(node.LocalRect().Centre())); }
Vec2 PullResults::SummaryCentre() const { return InPanel(summary->GetNode()); }

void PullResults::ShowLayer(float alpha) {
    // Moved to the front only when it is switched on. Later calls just set the alpha, so whatever
    // has been put above it since then stays there.
    if (!GetNode().ActiveSelf()) {
        GetNode().SetActive(true);
        GetNode().MoveToFront();
    }
    group->SetAlpha(alpha);
}

void PullResults::ShowCards() {
    if (cardsShown) return;
    cardsShown = true;
    for (std::size_t i = 0; i < centres.size(); ++i) cards[i]->GetNode().SetActive(true);
}

void PullResults::UpdateCards(const GachaPullTimeline& script, double afterwards, bool settled) {
    constexpr float longAgo = 10;
    // Results without a card can be revealed as well, so the number of cards limits the loop.
    for (int i = 0; i < std::min(revealed, int(centres.size())); ++i) {
        const RelicGrant& grant = results[std::size_t(i)];
        const float open = script.CapsuleOpenProgress(i);
        // The script's clock stops at its end, so `afterwards` carries the age on from there. A
        // settled card counts as ten seconds old.
        const float age = settled ? longAgo : std::max(0.f, script.CapsuleOpenedFor(i) + float(afterwards));
        cards[std::size_t(i)]->SetOpening(open);
        // An age of -1 stands for a card that is not fully open yet.
        cards[std::size_t(i)]->SetAcquire(open >= 1 ? age : -1, grant.isNew, grant.stacks, grant.def->IsFullAt(grant.stacks), bursts);
    }
}

void PullResults::Finish() {
    finished = true;
    hint->SetText(Loc::T("relic.pull.close"));
    summary->GetNode().SetActive(true);
}

void PullResults::Close() {
    for (const auto& card : cards) card->ClearAcquire();
    tip->Hide();
    cardsShown = false;
    GetNode().SetActive(false);
}

// A single one tells what it is by itself. The finger that came down on a card counts, and none that passes over others meanwhile.
void PullResults::Point(double now) {
    if (!cardsShown) return;
    // A pressed card comes first, then the hovered one, then the only one of a single result.
    // While the tip is visible and Reading lasts, the last card is kept even if the pointer has
    // moved away.
    if (pressed >= 0) read = pressed;
    else if (!tip->Visible() || !Reading::Lasts()) read = hovered >= 0 ? hovered : results.size() == 1 ? 0 : -1;
    const auto slot = std::size_t(std::max(read, 0));
    // A card that has not been revealed yet gives the tip an empty subject, so pointing at it does
    // not tell in advance what it is.
    const bool any = read >= 0 && read < revealed && RelicSystem::Instance;
    tip->Point(any ? PullTip::Subject{read, cards[slot], &results[slot]} : PullTip::Subject(), now);
}

} // namespace Marrowvane
