// The window that asks how the fruit should look.

#include "tests/surfaces/FruitField.h"

#include "engine/core/Preferences.h"
#include "engine/core/Scene.h"
#include "engine/device/Input.h"
#include "platform/DevArgs.h"
#include "platform/GameSettings.h"
#include "title/startup/SurfaceTierPicker.h"

#include <set>

namespace Marrowvane {
namespace {

TEST(TierPickerStage, EachPictureHasAFruitAndASurfaceOfItsOwn) {
    std::set<const SurfaceDef*> surfaces;
    for (const auto& [fruit, surface] : TierPickerStage::ChoosePairs(LevelTable::Shared())) {
        EXPECT_TRUE(fruit && surface);
        surfaces.insert(surface);
    }
    EXPECT_EQ(surfaces.size(), 6u);

    // Two pairs are all that this road has.
    LevelTable small;
    // Both levels share the one surface, so unused surfaces run out after the first pair. The
    // second fruit must still come, and the places after it stay null, which whoever reads the
    // array has to check.
    ASSERT_TRUE(small.Read(R"({"fruit": [{"id": "grape"}, {"id": "apple"}]})", R"({"surfaces": [{"id": "raw"}]})",
                           R"({"levels": [{"group": 0, "fruit": "grape", "surface": "raw", "hp": 1, "jam": 1}, {"group": 0, "fruit": "apple", "surface": "raw", "hp": 1, "jam": 1}]})"));
    const auto pairs = TierPickerStage::ChoosePairs(small);
    EXPECT_EQ(pairs[0].fruit->id, "grape");
    EXPECT_EQ(pairs[1].fruit->id, "apple");
    EXPECT_EQ(pairs[2].fruit, nullptr);
}

TEST(TierPickerStage, ThePicturesLieWhereMarksCanBeDug) {
    std::array<Vec2, TierPickerStage::Tiles> sizes;
    sizes.fill({3, 1});
    const Rect middle{-4, -2, 8, 4};
    // The first area leaves room above and below the middle, the second at its sides. Three tiles
    // 3 wide with gaps of 0.2 take 9.4, so the first row starts at -4.7 and lies 0.2 above the
    // middle's top at 2. As columns, three tiles 1 high take 3.4 and reach up to 1.7.
    const auto rows = TierPickerStage::Arrange(sizes, middle, {-6, -6, 12, 12}), columns = TierPickerStage::Arrange(sizes, middle, {-9, -2, 18, 4});
    EXPECT_EQ(rows[0], Rect(-4.7f, 2.2f, 3, 1));
    EXPECT_NEAR(rows[5].Top(), -2.2f, 1e-5f);
    EXPECT_NEAR(columns[0].Right(), -4.2f, 1e-5f);
    EXPECT_NEAR(columns[0].Top(), 1.7f, 1e-5f);
    EXPECT_NEAR(columns[3].Left(), 4.2f, 1e-5f);
    EXPECT_EQ(SurfaceTierPicker::MobilePreviewHeight(2000, 2, 30), 1162);
    EXPECT_EQ(SurfaceTierPicker::MobilePreviewHeight(200, 2, 30), 0);
}

class Picker : public FruitField {
protected:
    void TearDown() override {
        // Arguments and settings outlive a test. The arguments are emptied before DevArgs reads
        // them again, or the next test would still find -tierpicker.
        Application::SetArguments({});
        DevArgs::Reload();
        GameSettings::ResetToDefaults();
        FruitField::TearDown();
    }
    static void Press(Key key) {
        for (bool down : {true, false}) {
            Input::Feed::Press(key, down);
            Wait(0.02);
        }
    }
};

TEST_F(Picker, ItShowsTheChoiceAndRemembersTheAnswer) {
    Preferences::SetText("settings.language", "en");  // else it would wait for the questions of the first start
    GameSettings::SetPhotoNoticeSeen(true);
    Scenes::Define("SampleScene", [] {});
    ASSERT_TRUE(Scenes::Load("SampleScene"));
    Frame::Step(0.02);
    Look(720, 405);
    Grow({"raw strawberry", "glass grape"});
    GameSettings::SetTierPickerSeen(false);
    Application::SetArguments({"-tierpicker"});
    DevArgs::Reload();
    SurfaceTierPicker::TryCreate(Scenes::Active());
    Wait(0.1);
    ASSERT_TRUE(SurfaceTierPicker::IsOpen());

    GameSettings::SetSurfaceTierIndex(1);
    // The window opened about 0.1 seconds ago and doesn't take keys yet. Index 1 leaves room for a
    // step to the left, so a press that got through would show.
    Press(Key::Left);
    EXPECT_EQ(GameSettings::SurfaceTierIndex(), 1) << "too early";
    Wait(0.5);
    Press(Key::Left);
    EXPECT_EQ(GameSettings::SurfaceTierIndex(), 0);
    // At 0 the choice stops instead of going round.
    Press(Key::Left);
    EXPECT_EQ(GameSettings::SurfaceTierIndex(), 0);
    // The window overrides the mask's style while it is open, and closing it must take that back.
    EXPECT_TRUE(mask->styleOverride);
    Press(Key::Return);
    EXPECT_FALSE(SurfaceTierPicker::IsOpen());
    EXPECT_TRUE(GameSettings::TierPickerSeen());
    EXPECT_FALSE(mask->styleOverride);
}

} // namespace
} // namespace Marrowvane
