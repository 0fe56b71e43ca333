#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "effects/NumberPopup.h"
#include "hud/HpBarFill.h"
#include "hud/LevelHpBarController.h"
#include "landing/LandingSpecials.h"
#include "platform/GameSettings.h"
#include "progression/SkillTreeSystem.h"
#include "progression/TranscendSystem.h"
#include "run/CutleryTable.h"
#include "run/PlayfieldBounds.h"
#include "tests/ui/hud/GameScreen.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Mesh.h"
#include "engine/picture/Renderer.h"

namespace Marrowvane {
namespace {

class Fill : public testing::Test {
protected:
    void SetUp() override {
        Node* body = Node::CreateRect("Body", &Canvas::Make("Hud", 0)->GetNode());
        body->SetSizeDelta({522, 45});
        fill = body->Add<HpBarFill>();
        fill->Build(body);
        fill->Arrive({}, false);
    }
    void Tick(double seconds) {
        for (double t = 0; t < seconds; t += 1 / 60.0) fill->Tick(1 / 60.f);
    }
    HpBarFill* fill = nullptr;
};

TEST_F(Fill, DamageIsBittenOffAndLeavesAGhost) {
    fill->Report(0.9);
    fill->Report(0.5);
    EXPECT_EQ(fill->ShownEdge(), 1) << "bites come ten times a second";
    Tick(0.12);
    EXPECT_EQ(fill->ShownEdge(), 0.5f);
    EXPECT_NEAR(fill->Ghost(), 0.5f + 20 / 170.f, 1e-4f) << "a long ghost breaks off";
    EXPECT_GT(fill->Pieces().Count(), 5);
    Tick(1.5);
    EXPECT_EQ(fill->Ghost(), 0.5f);
}

TEST_F(Fill, AKillCollapsesItAndTheNextFruitWaitsForThat) {
    fill->Kill();
    fill->Arrive({.fraction = 0.8f, .boss = true}, true);
    fill->Report(0.7);
    EXPECT_TRUE(fill->Dead());
    Tick(0.4);
    EXPECT_FALSE(fill->Dead());
    EXPECT_LT(fill->ShownEdge(), 0.2f);
    Tick(1.2);
    EXPECT_NEAR(fill->ShownEdge(), 0.7f, 0.003f) << "with the damage it took meanwhile";
}

TEST_F(Fill, SignalsAreDrawnIntoItsFrame) {
    fill->Signals({.threshold = 0.1f, .frenzy = 0.5f});
    Tick(0.02);
    const auto* image = fill->GetNode().Find("Plate/Signals")->Get<RawImage>();
    ASSERT_TRUE(image->EnabledSelf());
    const Texture& picture = *image->GetTexture();
    EXPECT_EQ(picture.Pixel(2 + 17, 15), Color32(240, 222, 204)) << "a tooth at a tenth";
    EXPECT_EQ(picture.Pixel(2 + 18, 15).a, 0);
    EXPECT_EQ(picture.Pixel(2 + 42, 2), Color32(255, 222, 160)) << "the fuse burns from the middle";
    EXPECT_EQ(picture.Pixel(2 + 43, 2).a, 0);
    fill->Signals({});
    Tick(0.02);
    EXPECT_FALSE(image->EnabledSelf());
}

class LevelBar : public GameScreen {
protected:
    static const Node* Bar() { return LevelHpBarController::Instance->BarRect(); }
};
INSTANTIATE_TEST_SUITE_P(, LevelBar, testing::Values(DeviceForm::Phone, DeviceForm::Desktop));

TEST_P(LevelBar, TellsOfTheFruit) {
    LevelController& level = *LevelController::Instance;
    level.SetLevel(3);
    Play(0.05);
    EXPECT_EQ(TextOf(Bar(), "LevelNumber"), "Lv 4");
    EXPECT_NE(TextOf(Bar(), "Name/BossTag/Text"), "");
    level.SetLevel(4);
    Play(0.05);
    EXPECT_EQ(TextOf(Bar(), "Name/BossTag/Text"), "");

    level.TakeDamage(level.MaxHp() / 2);
    Play(0.5);
    EXPECT_NEAR(LevelHpBarController::Instance->ShownEdge(), level.HpFraction(), 0.01);
    level.TakeDamage(level.MaxHp());
    Play(3);
    EXPECT_EQ(TextOf(Bar(), "LevelNumber"), "Lv 6");
    EXPECT_GT(LevelHpBarController::Instance->ShownEdge(), 0.9f);
}

// A name that is too long is cut between two characters, however they are written.
TEST_P(LevelBar, ALongNameEndsWithAWholeCharacter) {
    LevelController& level = *LevelController::Instance;
    std::string name;
    for (int i = 0; i < 60; ++i) name += "e\u0301";  // é in two parts
    level.previewNameOverride = name;
    level.BeginPreview(*level.CurrentLevel(), 100);
    Play(0.05);
    const std::string shown = TextOf(Bar(), "Name");
    ASSERT_TRUE(shown.ends_with("e\u0301...")) << shown;
    EXPECT_LT(shown.size(), name.size());
}

// However a piece came to where it stands: hopping, pushed, thrown or lent. Also when the bar grows over it.
TEST_P(LevelBar, HidesNoCutlery) {
    SkillTreeSystem::Instance->LoadLevels({{"first_bite", 1}, {"minicutlery", 4}});
    CutlerySpawner& spawner = *CutlerySpawner::Instance;
    spawner.DebugSpawn(150);
    const auto pixels = [](const CutleryInstance& piece) {
        const Vec2 top = Camera::Main()->WorldToScreen(piece.TopPoint()), foot = Camera::Main()->WorldToScreen(piece.GroundPoint());
        return Rect::FromEdges(top.x - 1, foot.y, top.x + 1, top.y);
    };
    const auto hidden = [&] {
        const Rect bar = LevelHpBarController::Instance->Covered().Grown(-2);
        return std::ranges::count_if(CutleryInstance::Active, [&](const CutleryInstance* piece) { return piece->Resting() && pixels(*piece).Overlaps(bar); });
    };
    const auto staysHidden = [&] {
        for (int i = 0; i < 10 && hidden(); ++i) Play(0.05);  // what has just landed there hops away at once
        return hidden();
    };
    const Vec2 below = Camera::Main()->ScreenToWorld(Bar()->WorldRect().Centre());
    for (int round = 0; round < 12; ++round) {
        for (std::size_t i = 0; i < CutleryInstance::Active.size(); ++i) {
            CutleryInstance& piece = *CutleryInstance::Active[i];
            if (i % 3 == 0 && piece.BeginHold()) piece.SlamTo(below, 0);
            else piece.TryHop(i % 2 ? HopSource::Minion : HopSource::Chain, below - piece.GetNode().Position().XY());
        }
        spawner.LendTemporary(5, below, 1, "fork");
        Play(1.2);
        EXPECT_EQ(staysHidden(), 0) << "round " << round;
    }
    TranscendSystem::State.activeDoor = "c1";  // its chip hangs below the bar
    TranscendSystem::Changed();
    Play(1.5);
    EXPECT_EQ(staysHidden(), 0) << "under the chip of a challenge";
}

// Nor what only works when one sees it.
TEST_P(LevelBar, HidesNeitherMinesNorPatches) {
    const Rect bar = PlayfieldBounds::UnderBar;
    Mines mines;
    mines.Build(*Node::Create("Mines"), 0);
    ASSERT_GT(bar.height, 0);
    for (int i = 0; i < 200; ++i) {
        mines.Clear();
        const auto mine = mines.Lay({});
        ASSERT_TRUE(mine);
        EXPECT_FALSE(bar.Contains(*mine));
        EXPECT_FALSE(bar.Contains(LandingSpecials::Instance->zones.PickCentre()));
    }
}

// They have the same outlines, so that neither could be read.
TEST_P(LevelBar, NumbersOfDamageStayBelowIt) {
    const Camera& camera = *Camera::Main();
    const Vec2 hit = camera.ScreenToWorld(Bar()->WorldRect().Centre());
    NumberPopup::Instance->Report(hit, 5);
    Play(0.2);
    const Mesh& numbers = *NumberPopup::Instance->GetNode().Get<MeshRenderer>()->mesh;
    ASSERT_FALSE(numbers.vertices.empty());
    for (const Vertex& corner : numbers.vertices) {
        const Vec2 at = corner.position.XY();
        EXPECT_LE((GetParam() == DeviceForm::Phone ? at : camera.WorldToScreen(at)).y, LevelHpBarController::Instance->Covered().Bottom() + 1);
    }
}

TEST_P(LevelBar, FadesUnderThePointer) {
    if (GetParam() != DeviceForm::Desktop) return;
    const auto* group = Bar()->Get<CanvasGroup>();
    Point(Bar());
    Play(0.3);
    EXPECT_NEAR(group->Alpha(), 0.15f, 1e-4f);
    Input::Feed::MoveMouse({900, 300});
    Play(0.5);
    EXPECT_EQ(group->Alpha(), 1);
}

// When nothing happens, the display takes no layout, no mesh and no measuring.
TEST(Hud, RestsWhenNothingHappens) {
    struct Still : GameScreen {
        void TestBody() override {
            Open(DeviceForm::Desktop);
            Play(4);
            for (int frame = 0; frame < 30; ++frame) {
                Frame::Step(1 / 60.0);
                const CanvasCounters& work = CanvasWork();
                ASSERT_EQ(work.layouts + work.measures, 0);
                ASSERT_LE(work.meshes, 1) << "a drop may fall from the bar";
            }
            TearDown();
        }
    } still;
    still.TestBody();
}

} // namespace
} // namespace Marrowvane
