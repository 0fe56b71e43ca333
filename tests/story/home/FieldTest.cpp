/*
 * Paints the homeward field through Shell, Push or Void and judges it by the texels of its
 * texture. The field is 180 by 144 texels, at 36 to the unit. Open counts the fully transparent
 * ones, and Shown, on which it rests, reads the whole texture back each time, so a result holds
 * only until the next painting.
 */
#include "engine/picture/Renderer.h"
#include "kit/TT.h"
#include "run/PlayfieldBounds.h"
#include "story/homeward/HomewardField.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

// Five by four units, and the play field without the outermost half unit at either side.
struct Field : testing::Test {
    HomewardField field{{0, 0, 5, 4}, {0.5f, 0, 4, 4}, {2.5f, 2}, -990};

    std::vector<Color32> Shown() const { return field.Root()->Get<SpriteRenderer>()->GetSprite()->GetTexture()->ReadBack(); }
    int Open() const { return int(std::ranges::count(Shown(), 0, &Color32::a)); }
    static constexpr int All = 5 * 4 * 36 * 36;
};

TEST_F(Field, TheShellOnlyEverGrowsUntilItHidesAll) {
    int open = All;
    for (float progress : {0.f, 0.2f, 0.5f, 0.8f, 1.f}) {
        field.Shell(progress);
        // Progress 0 must leave all 25920 texels open, and each later step strictly fewer than the
        // one before.
        EXPECT_TRUE(progress == 0 ? Open() == All : Open() < open) << progress;
        open = Open();
    }
    EXPECT_EQ(open, 0);
}

TEST_F(Field, TheHoleOpensAroundTheSeed) {
    PlayfieldBounds::VisibleFieldFrac = {0, 0, 1, 1};
    field.Push(2, 0);
    EXPECT_EQ(Open(), 0);
    field.Push(2, 1);
    const Vec4 hole = field.HoleOf(2);
    // The radius is 32 texels, so about 3217 of them open; the 40 below allow for the ragged rim.
    EXPECT_EQ(hole, (Vec4{2.5f, 2, 32 / 36.f, 1}));
    EXPECT_NEAR(Open(), Pi * 32 * 32, 40);
    field.Push(18, 1);
    EXPECT_EQ(Open(), All);

    PlayfieldBounds::VisibleFieldFrac = {0.125f, 0, 0.75f, 1};  // behind panels it shows no arc
    field.Push(2, 1);
    // An eighth of 180 texels is 22.5, so a strip 22 wide and 144 high opens at either side, 6336
    // texels besides the hole.
    EXPECT_NEAR(Open(), Pi * 32 * 32 + 2 * 22 * 4 * 36, 40);
}

TEST_F(Field, TheSeedStaysOnThePlayField) {
    field.Void({field.SeedPlace(), 0, 0, 0}, 0);
    const auto empty = Shown();
    field.Void({field.SeedPlace(), HomewardSeedArt::ShellZoom, 0, 0}, 0);
    const auto full = Shown();
    // Half a unit is 18 texels, so columns 0, 10 and 170 of this middle row lie outside the play
    // field, which spans 18 to 162.
    for (int x : {0, 10, 170}) EXPECT_EQ(full[std::size_t(72 * 180 + x)], empty[std::size_t(72 * 180 + x)]) << x;
    EXPECT_NE(full, empty);
    field.Void({field.SeedPlace(), 0, 0, 0}, 0.9f);
    const auto ash = Shown();
    // Texels of this colour may be there without any ash, so those of the empty picture are taken
    // off.
    const auto flakes = std::ranges::count(ash, TT::Mid) - std::ranges::count(empty, TT::Mid);
    EXPECT_GT(flakes, 15);
    EXPECT_LE(flakes, 52);
}

} // namespace
} // namespace Marrowvane
