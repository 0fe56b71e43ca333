// The workbench, where two pictures become a fruit.

#include "engine/canvas/Canvas.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "devtools/workbench/SurfaceArtWorkbench.h"
#include "devtools/workbench/WorkbenchPanel.h"
#include "run/LevelTable.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

// Loads the workbench scene in its desktop form and works its panel as a user would, by captions
// and the search field. What the panel chooses ends up in the bench as the rind's source and as a
// readable copy of its picture. The tests read that copy and the panel's labels. Pictures that
// can't be used must leave the last copy in place.
class Workbench : public testing::Test {
protected:
    void SetUp() override {
        // Set before the scene loads, so that it is built for a desktop. TearDown sets the phone
        // again for the tests that follow.
        Device::EditProfile() = DeviceProfile::Of(DeviceForm::Desktop);
        Scenes::Load("Workbench");
        Play(0.2);
        bench = FindFirst<SurfaceArtWorkbench>();
        panel = FindFirst<WorkbenchPanel>();
        // When either is missing, the test body doesn't run, so the tests use both pointers
        // without a check.
        ASSERT_TRUE(bench && panel);
    }
    void TearDown() override {
        Input::Reset();
        Device::EditProfile() = DeviceProfile::Of(DeviceForm::Phone);
    }
    static void Play(double seconds) {
        // Goes by the engine's real time, which the steps themselves move on.
        for (const double end = Time::Real() + seconds; Time::Real() < end;) Frame::Step(1 / 60.0);
    }
    // The caption must be the whole of the button's first label. A failure ends this helper, not
    // the test that called it.
    void Press(std::string_view caption) const {
        for (Button* button : panel->GetNode().AllInChildren<Button>())
            if (const auto* label = button->GetNode().InChildren<Label>(); label && label->GetText() == caption) return button->OnClick();
        FAIL() << "no button " << caption;
    }
    bool Shows(std::string_view text) const {
        return std::ranges::any_of(panel->GetNode().AllInChildren<Label>(), [text](const Label* label) { return label->GetText().find(text) != std::string::npos; });
    }

    SurfaceArtWorkbench* bench = nullptr;
    WorkbenchPanel* panel = nullptr;
};

TEST_F(Workbench, ThePicturesOfAFruitLieOnTheSurface) {
    ASSERT_TRUE(bench->RindCopy());
    EXPECT_EQ(bench->RindCopy()->wrap, TextureWrap::Repeat);
    EXPECT_TRUE(std::ranges::equal(bench->RindCopy()->Pixels(), panel->fruits[0]->rindTexture->Pixels()));
    // The caption is the fruit's shown name, so the fruit is found by its id first. The result is
    // used at once: the list must hold a kiwi.
    Press((*std::ranges::find(panel->fruits, "kiwi", &FruitDef::id))->Name());
    EXPECT_EQ(bench->Rind().name, "kiwi_rind");
    Press("직접 설정");
    EXPECT_TRUE(Shows("kiwi_rind\n48 × 48 px"));
}

TEST_F(Workbench, WhatCantBeReadLeavesTheLastLook) {
    const Texture* before = bench->RindCopy();
    // A source with neither file nor sprite can't be read. The same texture object must still be
    // there, not an equal one made anew.
    bench->SetSources({}, bench->Flesh());
    EXPECT_EQ(bench->RindCopy(), before);
    EXPECT_TRUE(Shows("이미지를 적용할 수 없습니다: "));

    Texture* sheet = Texture::Create(4, 2);
    // Index 5 in a sheet 4 wide is x = 1, y = 1, just where the sprite's part begins. It must
    // become the first pixel of the copy.
    sheet->Pixels()[5] = {1, 2, 3};
    bench->SetSources({{}, Sprite::Create(sheet, {1, 1, 2, 1}), "part"}, bench->Flesh());
    ASSERT_EQ(bench->RindCopy()->Width(), 2);
    EXPECT_EQ(bench->RindCopy()->Pixel(0, 0), Color32(1, 2, 3)) << "a sprite's part of its texture";
    // A part 0.4 texels wide holds no whole texel and is refused, so the width of 2 from the step
    // before stays.
    bench->SetSources({{}, Sprite::Create(sheet, {0, 0, 0.4f, 1}), "empty"}, bench->Flesh());
    EXPECT_EQ(bench->RindCopy()->Width(), 2);
}

TEST_F(Workbench, APictureIsFoundByItsName) {
    // All share the file of the flesh; only the names differ, and the search goes by these.
    for (int i = 0; i < 200; ++i) panel->pictures.all.push_back({bench->Flesh().file, {}, "Many/picture" + std::to_string(i)});
    Press("직접 설정");
    Press("선택");
    EXPECT_TRUE(bench->ignoresClicks || panel->picker.IsOpen());
    auto* search = panel->GetNode().InChildren<TextField>();
    ASSERT_TRUE(search);
    // Spaces around the words and the case of letters don't matter, so all 200 match.
    search->SetText(" many/ ");
    EXPECT_TRUE(Shows("표면 선택  ·  200개 (검색으로 좁혀주세요)"));
    // Only one name contains this, so its button is sure to be among those shown.
    search->SetText("PICTURE199");
    Press("Many/picture199");
    EXPECT_FALSE(panel->picker.IsOpen());
    EXPECT_EQ(bench->Rind().name, "Many/picture199");
}

TEST_F(Workbench, TheScaleKeepsItsLimits) {
    // The scale is held between 0.25 and 8: 100 becomes 8, 0 becomes 0.25, and 1 stays. The label
    // shows the value that was kept, not the one asked for.
    for (const auto& [wanted, got, words] : {std::tuple{100.f, 8.f, "8.00배"}, {0.f, 0.25f, "0.25배"}, {1.f, 1.f, "1.00배"}}) {
        bench->SetTextureScale(wanted);
        EXPECT_EQ(bench->TextureScale(), got);
        EXPECT_TRUE(Shows(words));
    }
}

} // namespace
} // namespace Marrowvane
