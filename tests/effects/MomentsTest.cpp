// The zoom on a boss, the names of merged pieces, banners of new fruit, gleams and the light over the table.

#include "tests/cutlery/Field.h"

#include "effects/BossZoomFx.h"
#include "effects/LevelMilestoneFx.h"
#include "effects/MergeFx.h"
#include "effects/StarTwinkle.h"
#include "effects/SurfaceGleams.h"
#include "platform/GameSettings.h"
#include "platform/Moment.h"

namespace Marrowvane {
namespace {

class Moments : public Field {
protected:
    void SetUp() override {
        Field::SetUp();
        node = Node::Create("Moments");
        GameSettings::SetShake(2);
    }
    void TearDown() override {
        GameSettings::SetMotion(0);
        DestroyNow(node);
        DestroyNow(&camera->GetNode());
        Field::TearDown();
    }
    static void Pass(double seconds) {
        for (int frame = RoundToInt(seconds / FrameSeconds); frame > 0; --frame) Frame::Step(FrameSeconds);
    }
    Node* node = nullptr;
};

TEST_F(Moments, ABossHoldsItsBreathBeforeItFalls) {
    auto* zoom = node->Add<BossZoomFx>();
    const float rest = camera->halfHeight;
    run.level->SetLevel(1);
    run.level->TakeDamage(400);
    EXPECT_EQ(run.level->LevelIndex(), 1);
    EXPECT_EQ(Time::Scale(), 0);
    Pass(0.9);
    EXPECT_NEAR(BossZoomFx::ZoomFactor(camera), zoom->zoomOutSize / rest, 0.001f);
    EXPECT_EQ(run.level->LevelIndex(), 1);
    Pass(0.2);
    EXPECT_EQ(run.level->LevelIndex(), 2);
    EXPECT_EQ(Time::Scale(), 1);
    Pass(0.5);
    EXPECT_EQ(camera->halfHeight, rest);
    EXPECT_FALSE(zoom->IsPlaying());

    // The next one falls at once, with a nudge.
    run.level->SetLevel(1);
    run.level->TakeDamage(400);
    EXPECT_EQ(run.level->LevelIndex(), 2);
    Pass(0.05);
    EXPECT_GT(camera->halfHeight, rest);
    Pass(0.3);
    EXPECT_EQ(camera->halfHeight, rest);

    // A run that ends during the zoom gets its clock and its camera back.
    Pass(25);
    zoom->Play([] { ADD_FAILURE(); }, true);
    Pass(0.7);
    AscensionSystem::OnRunReset();
    EXPECT_EQ(camera->halfHeight, rest);
    EXPECT_EQ(Time::Scale(), 1);
    Pass(1);
}

TEST_F(Moments, MergedPiecesAreNamed) {
    auto* merge = node->Add<MergeFx>();
    std::vector<int> grades;
    MergeFx::OnPromoted.Add(merge, [&](int grade) { grades.push_back(grade); });
    OwnForks(5);
    Pass(2);
    for (std::size_t i = 0; i < 5; ++i) Piece(i).GetNode().SetPosition({float(i) * 3 - 6, 0});
    merge->Promoted(nullptr, 3);
    merge->Promoted(&Piece(0), 0);
    for (std::size_t i = 0; i < 5; ++i) merge->Promoted(&Piece(i), 2 + int(i) * 2);
    EXPECT_EQ(grades, (std::vector{2, 4, 6, 6, 6}));
    EXPECT_EQ(merge->LabelCount(), 3);
    Pass(1.1);
    EXPECT_EQ(merge->LabelCount(), 0);
    merge->Promoted(&Piece(0), 1);
    merge->Promoted(&Piece(0), 1);  // in the same place
    EXPECT_EQ(merge->LabelCount(), 1);
}

TEST_F(Moments, AFirstFruitOfItsKindIsAnnounced) {
    auto* screen = node->Add<ScreenFx>();
    node->Add<LevelMilestoneFx>();
    Pass(FrameSeconds);
    run.level->TakeDamage(100);  // the next one is of the same kind
    Pass(0.5);
    EXPECT_FALSE(screen->BannerBusy());
    run.level->TakeDamage(400);
    Pass(0.1);
    EXPECT_FALSE(screen->BannerBusy());
    Moment::Answer(Moment::Ascension, [] { return true; });  // nothing rings into a ceremony
    Pass(0.5);
    EXPECT_FALSE(screen->BannerBusy());
    Moment::Answer(Moment::Ascension, nullptr);
    Pass(0.2);
    EXPECT_TRUE(screen->BannerBusy());
    Pass(4);
    run.level->SetLevel(1);
    run.level->TakeDamage(400);  // seen before
    Pass(0.5);
    EXPECT_FALSE(screen->BannerBusy());
}

TEST_F(Moments, ARushDownTheRoadIsntAnnouncedLongAfterwards) {
    auto* screen = node->Add<ScreenFx>();
    node->Add<LevelMilestoneFx>();
    Pass(FrameSeconds);
    for (int fallen = 0; fallen < 30; ++fallen) run.level->TakeDamage(1e100);
    Pass(1);
    EXPECT_TRUE(screen->BannerBusy());
    Pass(6);
    for (int i = 0; i < 10; ++i) {  // two seconds: between two banners none is there for a moment
        Pass(0.2);
        EXPECT_FALSE(screen->BannerBusy());
    }
}

TEST_F(Moments, OnlyShinyFruitGleams) {
    node->Add<SurfaceGleams>();
    const auto gleams = [&] {
        int most = 0;
        for (int frame = 0; frame < 600; ++frame) {
            Frame::Step(FrameSeconds);
            most = std::max(most, node->Find("Gleams")->Get<ParticleSystem>()->Count());
        }
        return most;
    };
    EXPECT_EQ(gleams(), 0);
    LevelTable golden;
    ASSERT_TRUE(golden.Read(Fruit, R"({"surfaces": [{"id": "gilded", "style": 5}]})", R"({"levels": [{"group": 0, "fruit": "grape", "surface": "gilded", "hp": 100, "jam": 10}]})"));
    run.level->levels = &golden;
    EXPECT_GT(gleams(), 0);
    GameSettings::SetMotion(2);
    Pass(2);
    EXPECT_EQ(gleams(), 0);
    run.level->levels = &levels;
}

} // namespace
} // namespace Marrowvane
