/*
 * Lays the relics out as cards in centred rows, one section below the other for each rarity, and
 * shows which of them are owned. Build sorts the catalogue by rarity, looks for the least
 * shrinking with which everything fits, and hands the height reached from section to section.
 * Refresh then reads the stacks, updates the cards and counts them for the headings. The cards
 * remember places in the catalogue, so Refresh needs the same catalogue that Build was given.
 * Build appends to the cards and is meant to run once.
 */
#include "relics/CodexGrid.h"

#include "engine/canvas/Controls.h"
#include "kit/UiMotion.h"
#include "progression/RelicSystem.h"
#include "relics/CodexPage.h"
#include "relics/RelicCard.h"
#include "relics/RelicIcons.h"
#include "relics/RelicPlaces.h"

namespace Marrowvane {
namespace {

constexpr float Left = 24, Width = 808, Top = 99, Floor = 850, HeadHeight = 36, RowGap = 12, HeadRise = 3;  // out of the reach of the cards' tags
// At the greatest shrinking of 8, ordinary cards reach their least size of 24, while mythic ones
// stand at 34.
constexpr int CardTexels = 32, LeastTexels = 24, MythicTexels = 42, LeastMythicTexels = 32, MostShrink = 8;

} // namespace

CodexGrid::Cells::Cells(RelicRarity rarity, int shrink) {
    const bool mythic = rarity == RelicRarity::Mythic;
    texels = mythic ? std::max(MythicTexels - shrink, LeastMythicTexels) : std::max(CardTexels - shrink, LeastTexels);
    // Mythic cards keep the larger icon down to 40 texels, that is up to a shrinking of 2;
    // ordinary ones have the smaller icon at every size.
    iconScale = texels > 39 ? 3 : 2;
    size = float(texels) * UiMotion::Texel;
    gap = mythic ? 24 : 12;
    // A row of n cards has only n − 1 gaps, so one gap is added to the width before dividing. With
    // a size of 96 and a gap of 12, 820 / 108 gives 7 cards. At least one is kept, which also
    // protects the division in Height.
    perRow = std::max(1, FloorToInt((Width + gap) / (size + gap)));
}

// Rows are rounded up: 15 cards at 7 a row make (15 + 6) / 7 = 3. An empty rarity still takes its
// heading. This has to add up to what BuildSection moves y by, or ShrinkFor decides on wrong
// heights.
float CodexGrid::Cells::Height(int count) const { return HeadHeight + float((count + perRow - 1) / perRow) * (size + RowGap); }

float CodexGrid::HeightOf(const Counts& counts, int shrink) {
    float height = 0;
    for (int i = 0; i < RelicRarityCount; ++i) height += Cells(RelicRarity(i), shrink).Height(counts[std::size_t(i)]);
    return height;
}

int CodexGrid::ShrinkFor(const Counts& counts) {
    // Tries from the largest cards downwards and stops at the first size that fits. It also stops
    // at 8 when even that is too tall, which Build then reports.
    int shrink = 0;
    while (shrink < MostShrink && HeightOf(counts, shrink) + Top > Floor) ++shrink;
    return shrink;
}

void CodexGrid::Build(const RelicSystem& relics, std::function<void(int)> onClick) {
    std::array<std::vector<int>, RelicRarityCount> members;
    // Collected in the order of the catalogue, which is kept within each section.
    for (int i = 0; i < int(relics.Defs().size()); ++i) members[std::size_t(relics.Defs()[std::size_t(i)].rarity)].push_back(i);
    Counts counts;
    std::ranges::transform(members, counts.begin(), [](const auto& list) { return int(list.size()); });

    const int shrink = ShrinkFor(counts);
    float y = Top;
    for (int i = 0; i < RelicRarityCount; ++i) y = BuildSection(relics, RelicRarity(i), members[std::size_t(i)], shrink, y, onClick);
    // y lies one gap below the last row of cards, hence the allowance: at 862 that row ends
    // exactly at 850.
    if (y > Floor + RowGap)
        Log::Warning("[RelicCollectionWindow] 도감 격자가 {:.0f}px까지 내려와 상세 칸 바닥({:.0f})을 넘는다 — relics.json 종 수가 최소 칸으로도 안 들어간다. 격자를 두 단으로 나눌 것.", y, Floor);
}

// Answers where the next one begins.
float CodexGrid::BuildSection(const RelicSystem& relics, RelicRarity rarity, std::span<const int> members, int shrink, float y,
                              const std::function<void(int)>& onClick) {
    Node* page = &GetNode();
    Section& section = sections[std::size_t(rarity)];
    section.y = y - HeadRise;
    section.heading = UiKit::MakeText(page, RelicSystem::RarityName(rarity), TextRole::Heading, TextAnchor::MiddleLeft, RelicSystem::RarityColor(rarity));
    RelicPlaces::Put(section.heading, 30, section.y - 3, 300, 36);
    // Count and lines get their text and places only in RefreshSection, because these depend on
    // measured widths and on what is owned.
    section.count = UiKit::MakeText(page, "", TextRole::Small, TextAnchor::MiddleLeft, RelicPlaces::DimText);
    section.line = UiKit::MakeImage(page, "Line", nullptr, RelicFrame::Ramp(rarity, 1));
    section.filled = UiKit::MakeImage(page, "Filled", nullptr, RelicFrame::Ramp(rarity, 2));
    y += HeadHeight;

    const Cells cells(rarity, shrink);
    for (std::size_t first = 0; first < members.size(); first += std::size_t(cells.perRow)) {
        const auto row = members.subspan(first, std::min(members.size() - first, std::size_t(cells.perRow)));
        // A row has at least one card here, so the subtraction can't wrap around. The last row may
        // be shorter and is centred by its own width.
        const float width = cells.size * float(row.size()) + cells.gap * float(row.size() - 1);
        float x = Left + UiMotion::SnapDown((Width - width) / 2);
        for (int index : row) {
            RelicCard* card = RelicCard::Create(page, "Card_" + relics.Defs()[std::size_t(index)].id, cells.texels, cells.iconScale);
            RelicPlaces::Put(card, x, y, cells.size, cells.size);
            auto* button = card->GetNode().Add<Button>();
            button->target = card->Get<Image>();
            // Function and index are captured by value, since the button outlives this call.
            button->OnClick.Add(this, [onClick, index] { onClick(index); });
            PressFeel::Attach(&card->GetNode());
            cards.push_back({index, card});
            x += cells.size + cells.gap;
        }
        y += cells.size + RowGap;
    }
    return y;
}

void CodexGrid::Refresh(const RelicSystem& relics, int selected) {
    // Set to zero, because both are counted up card by card.
    Counts total{}, met{};
    for (const Card& card : cards) {
        const RelicDef& relic = relics.Defs()[std::size_t(card.index)];
        const int stacks = relics.Stacks(card.index);
        const bool owned = stacks > 0;
        ++total[std::size_t(relic.rarity)];
        met[std::size_t(relic.rarity)] += owned;
        card.view->Show(relic.rarity, owned, owned ? RelicIcons::Get(&relic) : RelicIcons::Silhouette(&relic), relic.no * 3);
        card.view->SetStack(stacks, relics.IsCapped(card.index));
        // The mark stays until CodexPage::Select has noted the relic's key.
        card.view->SetUnseen(owned && !relics.SeenTip(CodexPage::SeenKey(relic)));
        card.view->SetSelected(card.index == selected);
    }
    for (std::size_t i = 0; i < sections.size(); ++i)
        if (sections[i].heading) RefreshSection(sections[i], RelicRarity(i), met[i], total[i]);
}

// How many of them are known, and a line that fills up.
void CodexGrid::RefreshSection(Section& section, RelicRarity rarity, int owned, int total) {
    constexpr float right = 820;
    section.count->SetText(fmt::format("{}/{}", owned, total));
    section.count->SetColor(total > 0 && owned == total ? RelicSystem::RarityColor(rarity) : RelicPlaces::DimText);
    // The heading starts at 30, so 42 leaves a space of 12 behind it: a width of 100.4 puts the
    // count at 143.
    const float x = std::ceil(section.heading->PreferredWidth()) + 42;
    RelicPlaces::Put(section.count, x, section.y + 3, 120, 30);

    // Measured after the new text was set. The line takes what is left up to 820, and nothing if
    // the texts already reach that far.
    const float from = UiMotion::SnapUp(x + section.count->PreferredWidth() + 12), length = std::max(0.f, right - from);
    // An empty rarity has no share, which avoids dividing by zero.
    const float share = total > 0 ? float(owned) / float(total) : 0;
    RelicPlaces::Put(section.line, from, section.y + 15, length, 3);
    RelicPlaces::Put(section.filled, from, section.y + 15, RelicPlaces::Texels(share * length), 3);
}

} // namespace Marrowvane
