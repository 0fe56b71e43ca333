// Relics as pictures and as cards, and how many of them a page holds.

#include "engine/core/Frame.h"
#include "engine/picture/Texture.h"
#include "kit/UiKit.h"
#include "platform/GameSettings.h"
#include "progression/RelicSystem.h"
#include "relics/CodexGrid.h"
#include "relics/PullResults.h"
#include "relics/RelicCard.h"
#include "relics/RelicFrame.h"
#include "relics/RelicIcons.h"
#include "text/Loc.h"

#include <gtest/gtest.h>

#include <set>

namespace Marrowvane {
namespace {

using enum RelicRarity;

// Looks at pixels directly for shapes, icons and frames, then at a live card through the text of
// its chips and the changes of its texture, and last at the sums that lay out the collection page
// and the results. The card tests share a fixture that builds a window with one card of 32 texels
// anew for each of them. The card must be shown before its count or its celebration is set. The
// setting that reduces flashing is global, so the test that changes it puts it back.
TEST(RelicShapes, AreDrawnByTheirRules) {
    const auto at = [](std::string_view shape, int x, int y) { return RelicGlyphs::Of(shape)[std::size_t(y * RelicGlyphs::Size + x)]; };
    EXPECT_EQ(at("coin", 16, 16), RelicGlyphs::Spec);
    EXPECT_EQ(at("coin", 16, 12), RelicGlyphs::Light);
    EXPECT_EQ(at("coin", 0, 0), RelicGlyphs::Empty);
    EXPECT_EQ(at("coin", 16, 3), RelicGlyphs::Outline);
    EXPECT_EQ(at("ticket", 6, 15), RelicGlyphs::Empty) << "the punched hole";
    // Equal shapes fall together in a set, so ten names must leave ten entries.
    std::set<RelicGlyphs::Grid> shapes;
    for (const char* shape : {"dice", "blade", "leaf", "seed", "coin", "cube", "drop", "star", "pot", "ticket"}) shapes.insert(RelicGlyphs::Of(shape));
    EXPECT_EQ(shapes.size(), 10u);
    // A name without a shape of its own gets the coin, not an empty grid.
    EXPECT_EQ(RelicGlyphs::Of("teapot"), RelicGlyphs::Of("coin"));
}

TEST(RelicIcons, EachRelicLooksLikeNoOther) {
    // Holds the pixels of each icon, row by row. An insertion that fails means that an earlier
    // relic has the very same picture, whatever its name is.
    std::set<std::vector<std::uint32_t>> pictures;
    for (const RelicDef& relic : RelicCatalog::Shared().relics) {
        const Sprite *icon = RelicIcons::Get(&relic), *black = RelicIcons::Silhouette(&relic);
        // Both are dereferenced below, so a missing one has to end the test here.
        ASSERT_TRUE(icon && black) << relic.id;
        EXPECT_EQ(RelicIcons::Get(&relic), icon) << "made once";
        std::vector<std::uint32_t> pixels;
        for (int y = 0; y < icon->GetTexture()->Height(); ++y)
            for (int x = 0; x < icon->GetTexture()->Width(); ++x) {
                const Color32 color = icon->GetTexture()->Pixel(x, y), shade = black->GetTexture()->Pixel(x, y);
                pixels.push_back(color.Packed());
                // The silhouette keeps the alpha of the icon at each pixel, soft edges included,
                // and only its colour turns black.
                EXPECT_EQ(shade, Color32(0, 0, 0, color.a));
            }
        EXPECT_TRUE(pictures.insert(pixels).second) << relic.id;
    }
    EXPECT_EQ(RelicIcons::Get(nullptr), nullptr);
}

TEST(RelicFrames, TellRarityAndOwner) {
    const auto &common = RelicFrame::Still(32, Common, true), &legend = RelicFrame::Still(32, Legendary, true), &off = RelicFrame::Still(32, Legendary, false);
    EXPECT_EQ(common.At(0, 0).a, 0);
    // Pixel rows count downwards: row 1 is the lit upper edge with step 3 of the ramp, row 30 the
    // dark lower one with step 0.
    EXPECT_EQ(common.At(10, 1), RelicFrame::Ramp(Common, 3)) << "lit from the upper left";
    EXPECT_EQ(common.At(20, 30), RelicFrame::Ramp(Common, 0));
    EXPECT_EQ(legend.At(29, 29), RelicFrame::Ramp(Legendary, 0)) << "a stud in the corner";
    EXPECT_EQ(off.At(10, 1), RelicFrame::Off(3));
    // The same upper edge, six pixels further on: here a relic that isn't owned departs from the
    // plain ramp.
    EXPECT_NE(off.At(16, 1), RelicFrame::Off(3)) << "a hint of its rarity";
    EXPECT_NE(RelicFrame::Still(32, Rare, false), off);
}

class CardTest : public testing::Test {
protected:
    void SetUp() override {
        host = Node::CreateRect("Window");
        UiKit::MakeOverlayCanvas(host, 0, true);
        card = RelicCard::Create(host, "Card", 32, 2);
    }
    // A hidden chip reads as an empty text, so the cases below write "" where no chip may be seen.
    std::string Chip(const char* name) const {
        const Node* chip = card->GetNode().Find("Body")->Find(name);
        return chip->ActiveSelf() ? chip->Find("Text")->Get<Label>()->GetText() : "";
    }
    Node* host;
    RelicCard* card;
};

TEST_F(CardTest, CountsCopies) {
    // One copy needs no number, three show ×3, and at the cap a word takes the place of the
    // number. Without ownership nothing is shown, even with 4 copies and the cap reached.
    struct Case { bool owned; int stacks; bool capped; std::string text; } cases[] = {
        {true, 1, false, ""}, {true, 3, false, "×3"}, {true, 5, true, Loc::T("relic.card.max")}, {false, 0, false, ""}, {false, 4, true, ""}};
    for (const Case& c : cases) {
        card->Show(Epic, c.owned, nullptr, 1);
        card->SetStack(c.stacks, c.capped);
        EXPECT_EQ(Chip("Stack"), c.text) << c.stacks;
    }
    card->Resize(8, 2);
    EXPECT_EQ(card->GetNode().Size(), Vec2(36, 36)) << "never smaller than twelve texels";
}

TEST_F(CardTest, CelebratesWhatWasWon) {
    const std::string full = Loc::T("relic.card.max"), fresh = Loc::T("relic.card.new");
    // A negative age means that the turn of this card hasn't come, and both chips stay hidden. A
    // first find has its tag from age 0. A further copy shows the old count before the new one:
    // with 3 copies it is ×2 at 0.05 and ×3 at 0.1. With 2 copies the old count is 1, which shows
    // nothing.
    struct Case { float age; bool first; int stacks; bool capped; std::string stack, tag; } cases[] = {
        {-1, true, 1, false, "", ""}, {0, true, 1, false, "", fresh},
        {-1, false, 3, false, "", ""}, {0.05f, false, 3, false, "×2", ""}, {0.1f, false, 3, false, "×3", ""},
        {0.05f, false, 2, true, "", ""}, {0.1f, false, 2, true, full, ""}};
    card->Show(Rare, true, nullptr, 0);
    // All cases use the same card without clearing it between them, so each call must also undo
    // what the one before has shown.
    for (const Case& c : cases) {
        card->SetAcquire(c.age, c.first, c.stacks, c.capped, host);
        EXPECT_EQ(Chip("Stack"), c.stack) << c.age;
        EXPECT_EQ(Chip("New"), c.tag) << c.age;
    }
    card->SetStack(7, false);
    EXPECT_EQ(Chip("Stack"), full) << "meanwhile nothing else changes it";
    // Clearing empties the chip and doesn't bring back the 7 that was refused meanwhile. The count
    // has to be set again afterwards.
    card->ClearAcquire();
    EXPECT_EQ(Chip("Stack"), "");
    card->SetStack(7, false);
    EXPECT_EQ(Chip("Stack"), "×7");
}

TEST_F(CardTest, RestsUnlessItShimmers) {
    // Counts the frames whose pixels differ from the frame before, over 120 frames or two seconds.
    // The texture is fetched once after Show, so the painting has to go on in that same texture to
    // be counted.
    const auto repaints = [&](RelicRarity rarity) {
        card->Show(rarity, true, nullptr, 0);
        const auto* picture = card->GetNode().Find("Body")->Get<RawImage>()->GetTexture();
        // One frame passes before the first copy is taken, so that painting caused by Show isn't
        // counted as shimmer.
        Frame::Step(1 / 60.0);
        int changes = 0;
        std::vector<Color32> last(picture->Pixels().begin(), picture->Pixels().end());
        for (int i = 0; i < 120; ++i) {
            Frame::Step(1 / 60.0);
            changes += !std::ranges::equal(last, picture->Pixels());
            last.assign(picture->Pixels().begin(), picture->Pixels().end());
        }
        return changes;
    };
    EXPECT_EQ(repaints(Common), 0);
    EXPECT_GT(repaints(Mythic), 30);
    GameSettings::SetReduceFlashing(true);
    EXPECT_EQ(repaints(Mythic), 0);
    GameSettings::SetReduceFlashing(false);
}

TEST(CodexGrid, ShrinksUntilAllFit) {
    // Counts go from the most common rarity to the rarest. Each step of shrinking takes 3 units
    // off every cell: 6 steps make 78 of 96 and 108 of 126. The fullest case stops at 8 steps and
    // ends at 897.
    struct Case { CodexGrid::Counts counts; int shrink; float bottom; float size, mythic; } cases[] = {
        {{6, 5, 4, 3, 2}, 0, 849, 96, 126}, {{10, 8, 6, 4, 2}, 6, 849, 78, 108}, {{12, 10, 8, 6, 4}, 8, 897, 72, 102}};
    for (const Case& c : cases) {
        const int shrink = CodexGrid::ShrinkFor(c.counts);
        EXPECT_EQ(shrink, c.shrink);
        EXPECT_EQ(CodexGrid::HeightOf(c.counts, shrink) + 99, c.bottom);
        EXPECT_EQ(CodexGrid::Cells(Common, shrink).size, c.size);
        EXPECT_EQ(CodexGrid::Cells(Mythic, shrink).size, c.mythic);
    }
    // Counted from the catalogue, so a relic added to the game can make this fail although the
    // grid is unchanged.
    CodexGrid::Counts own{};
    for (const RelicDef& relic : RelicCatalog::Shared().relics) ++own[std::size_t(relic.rarity)];
    EXPECT_LE(CodexGrid::HeightOf(own, CodexGrid::ShrinkFor(own)) + 99, 850) << "the game's own relics";
}

TEST(PullResults, LieInCentredRows) {
    // One card lies at x 558. The first of three lies 132 further left, at 426. The last of seven
    // is alone in its row, so it is back at 558, and its y goes from 408 to 474 because a row now
    // comes before it.
    struct Case { int count, index; Vec2 at; } cases[] = {{1, 0, {558, 408}}, {3, 0, {426, 408}}, {7, 6, {558, 474}}, {13, 12, {573, 477}}, {60, 0, {63, 213}}};
    for (const Case& c : cases) EXPECT_EQ(PullResults::Grid(c.count).At(c.index), c.at) << c.count;
}

} // namespace
} // namespace Marrowvane
