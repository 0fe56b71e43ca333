// The stage of the void on screens of any shape, and the pictures that it takes of them.

#include "engine/core/Frame.h"
#include "engine/device/Device.h"
#include "kit/UiScale.h"
#include "platform/GameSettings.h"
#include "transcend/TranscendStash.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/TranscendVoid.h"
#include "tests/transcend/stage/TexelRows.h"

namespace Marrowvane {
namespace {

class StageTest : public testing::Test {
protected:
    static void Open(DeviceForm form, int width, int height) {
        DeviceProfile profile = DeviceProfile::Of(form);
        profile.width = width, profile.height = height;
        Device::EditProfile() = profile;
        Frame::Restart();
        Frame::Step(0.02);
    }
    void TearDown() override { Device::EditProfile() = DeviceProfile::Of(DeviceForm::Phone); }
};

TEST_F(StageTest, EveryScreenIs360TexelsHigh) {
    struct Case { DeviceForm form; int width, height, columns; };
    using enum DeviceForm;
    for (const auto& [form, width, height, columns] : {Case{Desktop, 1920, 1080, 640}, {Desktop, 2400, 1080, 800}, {Phone, 1080, 2400, 320}, {Phone, 1603, 1800, 321}}) {
        Open(form, width, height);
        const TranscendStage stage;
        EXPECT_EQ(stage.GW(), columns) << width;
        EXPECT_EQ(stage.GH(), 360);
        EXPECT_EQ(stage.TexelOf({0, float(height)}), (TexelPoint{0, 0}));
        const Owned<Texture> picture = Texture::Create(width, height);
        TranscendStash::KeepWorld(picture);
        ASSERT_TRUE(TranscendStash::HasWorld());
        EXPECT_EQ(TranscendStash::World()->W, columns);
    }
}

TEST_F(StageTest, OnAPhoneTheVoidHasAFinerGridOfItsOwn) {
    Open(DeviceForm::Phone, 2400, 1080);
    TranscendStage stage;
    stage.UseVoidGrid();
    ASSERT_TRUE(stage.VoidGrid());
    EXPECT_EQ(stage.Px(), float(UiScale::N()));
    EXPECT_EQ(stage.GW(), 600);
    EXPECT_EQ(stage.GH(), 270);
    EXPECT_EQ(stage.origin, stage.Void()->OriginOnScreen());
    stage.UseCeremonyGrid();
    EXPECT_FALSE(stage.VoidGrid());
    EXPECT_EQ(stage.GW(), 800);
    EXPECT_NEAR(float(stage.origin.x) * 3, float(stage.Void()->OriginOnScreen().x) * 4, 4);  // the same place on the screen

    Open(DeviceForm::Desktop, 1920, 1080);
    TranscendStage plain;
    plain.UseVoidGrid();
    EXPECT_FALSE(plain.VoidGrid());
}

TEST_F(StageTest, AToastHidesWhenItsTimeIsUp) {
    TranscendStage stage;
    const Node* toast = stage.Root()->Find("Toast");
    const auto after = [&](double seconds) {
        Frame::Step(seconds);
        stage.TickToast();
        return toast->ActiveSelf();
    };
    stage.Toast("first", 2);
    EXPECT_TRUE(after(1.5));
    stage.Toast("second", 2);
    EXPECT_TRUE(after(1.5));
    EXPECT_FALSE(after(0.6));
}

TEST_F(StageTest, SkippingLeavesOnlyTheLastBeat) {
    using Stage = TranscendStage;
    TranscendStage stage;
    EXPECT_NEAR(stage.beats.End(), 7.52f, 1e-5);
    EXPECT_EQ(stage.SkipToOrigin(2, 0.9f), 0);
    EXPECT_EQ(stage.beats.begins[Stage::bExplode], 2);
    EXPECT_EQ(stage.beats.begins[Stage::bOrigin], 2);
    EXPECT_NEAR(stage.beats.End(), 2.9f, 1e-5);
    stage.beats = Stage::Beats::Make();
    EXPECT_NEAR(stage.SkipToOrigin(6.32f, 0.9f), 0.5f, 1e-4);
    EXPECT_NEAR(stage.beats.End(), 6.77f, 1e-4);
}

TEST_F(StageTest, APictureOfTheScreenKnowsItsLines) {
    // A light square on dark, bottom row first.
    Owned<Texture> picture = Texture::Create(200, 200);
    std::fill(picture->Pixels().begin(), picture->Pixels().end(), Color32{10, 10, 10});
    for (int y = 100; y < 200; ++y)
        for (int x = 0; x < 100; ++x) picture->Pixels()[std::size_t(x + y * 200)] = {250, 250, 250};

    const auto tree = TexelScene::FromTexture(picture, 10, 10, TexelScene::Kind::Tree, 5);
    EXPECT_EQ(tree->Lines, 14);  // in the header only edges: the right one on both of its sides
    const auto body = TexelScene::FromTexture(picture, 10, 10, TexelScene::Kind::Tree, 0);
    EXPECT_EQ(body->Lines, 25);     // below the header whatever is light
    const auto world = TexelScene::FromTexture(picture, 10, 10, TexelScene::Kind::World);
    EXPECT_EQ(world->Lines, 10);    // the edge's dark side
    EXPECT_EQ(TexelScene::FromTexture(nullptr, 10, 10, TexelScene::Kind::World), nullptr);

    const auto regionAt = [&](int x, int y) {
        static const auto field = TexelScene::FromTexture(picture, 400, 360, TexelScene::Kind::World);
        return int(field->Reg[std::size_t(x + y * 400)]);
    };
    EXPECT_EQ((std::array{regionAt(92, 0), regionAt(294, 300), regionAt(200, 45), regionAt(200, 46), regionAt(200, 359)}), (std::array{4, 5, 6, 0, 3}));
}

} // namespace
} // namespace Marrowvane
