// The ceremony between two runs: when what happens, what it may never lose, and how the screen is taken apart.

#include "engine/canvas/Stage.h"
#include "engine/core/Preferences.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Window.h"
#include "ascension/ceremony/AscendCapture.h"
#include "ascension/ceremony/AscendFabric.h"
#include "ascension/ceremony/AscendStage.h"
#include "ascension/ceremony/AscensionCeremony.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "boons/BoonTray.h"
#include "persistence/SaveStore.h"
#include "platform/TimeDirector.h"
#include "run/AscensionSystem.h"
#include "tests/ui/hud/GameScreen.h"

namespace Marrowvane {
namespace {

class Ceremony : public GameScreen {
protected:
    void SetUp() override { Open(DeviceForm::Phone); }
    void TearDown() override {
        GameScreen::TearDown();
        Window::Close();  // with one, the next case would begin with the tutorial
    }

    void Begin() {
        wipedAt = doneAt = -1;
        AscensionCeremony::Instance->Play(
            [this] {
                EXPECT_LT(wipedAt, 0) << "once";
                wipedAt = Clock();
                AscensionSystem::Instance->Ascend();
            },
            [this] {
                EXPECT_GE(wipedAt, 0) << "the run has ended before";
                EXPECT_LT(doneAt, 0) << "once";
                doneAt = Clock();
                SkillTreeWindow::Instance->Open();
            });
        startedAt = Time::Real() + 2 / 60.0;  // until the screen is taken apart
    }
    double Clock() const { return Time::Real() - startedAt; }
    void PlayTo(double seconds) { Play(seconds - Clock()); }
    // Passes for a frame's length in either direction.
    static void ExpectAbout(double value, double expected) { EXPECT_NEAR(value, expected, 0.04); }

    double startedAt = 0, wipedAt = -1, doneAt = -1;
};

TEST_F(Ceremony, EndsTheRunAndOpensTheTree) {
    AscensionCeremony& ceremony = *AscensionCeremony::Instance;
    Begin();
    ceremony.Play([] { ADD_FAILURE(); }, [] { ADD_FAILURE(); });
    EXPECT_TRUE(TimeDirector::IsPaused());
    PlayTo(3);
    ceremony.OnPress();
    SkillTreeWindow::Instance->Open();
    EXPECT_FALSE(SkillTreeWindow::PanelOpen()) << "neither a press nor a button changes the first one";
    PlayTo(7.3);
    ExpectAbout(wipedAt, 5.35);
    ExpectAbout(doneAt, 7.1);
    EXPECT_TRUE(SkillTreeWindow::PanelOpen());
    EXPECT_TRUE(ceremony.Playing);
    PlayTo(8.4);
    EXPECT_FALSE(ceremony.Playing);
    EXPECT_TRUE(TimeDirector::IsPaused()) << "until the next run begins";
    AscensionSystem::Instance->EnterGame();
    EXPECT_FALSE(TimeDirector::IsPaused());
}

TEST_F(Ceremony, CanBeSkippedOnceItWasSeen) {
    AscensionCeremony& ceremony = *AscensionCeremony::Instance;
    Preferences::SetInt("fx.ascendSeen", 1);
    Begin();
    PlayTo(0.1);
    ceremony.OnPress();
    PlayTo(1);
    Rest(Screen::Size() / 2, 0.3, 15);
    PlayTo(3);
    EXPECT_LT(doneAt, 0) << "a press at the very beginning was part of the hold, and a thumb that sweeps on skips nothing";
    ceremony.OnPress();
    ceremony.OnPress();
    PlayTo(4.5);
    ExpectAbout(wipedAt, 3.75);
    ExpectAbout(doneAt, 3.75);
    PlayTo(4.75);
    EXPECT_FALSE(ceremony.Playing);
}

// Whenever the program is killed, the next start finds the whole old run or the whole new one.
TEST_F(Ceremony, LosesNothingWhenTheProgramIsKilled) {
    for (const auto& [killedAt, ended] : {std::pair{0.5, false}, {4.0, false}, {5.3, false}, {7.0, true}, {8.0, true}}) {
        SCOPED_TRACE(killedAt);
        Open(DeviceForm::Phone);
        AscensionSystem::Instance->LoadState(500, false, 0);
        EconomyManager::Instance->LoadGold(1234);
        LevelController::Instance->SetLevel(3);
        Play(12);  // it saves by itself
        const double gold = EconomyManager::Instance->Gold();
        Begin();
        PlayTo(killedAt);
        SaveStore::Drain();
        Open(DeviceForm::Phone);

        const AscensionSystem& run = *AscensionSystem::Instance;
        EXPECT_EQ(run.TotalAscensions(), ended ? 1 : 0);
        EXPECT_EQ(run.AwaitingReentry(), ended);
        EXPECT_EQ(SkillTreeWindow::PanelOpen(), ended);
        EXPECT_GE(run.Jam(), 500);
        EXPECT_EQ(LevelController::Instance->LevelIndex(), ended ? 0 : 3);
        if (!ended) { EXPECT_GE(EconomyManager::Instance->Gold(), gold * 0.99); }
        SaveStore::Delete("Marrowvane.Save.1");
    }
}

TEST_F(Ceremony, TheClothBeginsAsTheScreenItself) {
    if (!Window::IsOpen()) { ASSERT_EQ(Window::Open("", 0, 0, false, true), ""); }
    Picture::DrawOnlyCaptures(true);
    Device::EditProfile().width = 1200;
    Device::EditProfile().height = 540;
    Play(0.5);
    AscendCapture capture;
    TimeDirector::Pause(AscensionCeremony::Instance);
    Picture::CaptureTo([&](Texture* frame) { capture.Take(frame); });
    Frame::Step(1 / 60.0);
    Frame::Step(1 / 60.0);
    capture.Finish();
    ASSERT_TRUE(capture.TakenApart());
    EXPECT_EQ(capture.shells.size(), 2u) << "the panels at both sides";
    EXPECT_GT(capture.uiPieces.size(), 5u);
    const Vec2 tray = FindFirst<BoonTray>()->GetNode().WorldRect().Centre();
    EXPECT_TRUE(std::ranges::none_of(capture.uiPieces, [&](const PixelBox& piece) { return piece.Contains(int(tray.x), capture.height - int(tray.y)); }))
        << "without boons there is nothing but wall";
    EXPECT_EQ(capture.pieces.size(), 1u) << "one fork";

    const auto fabric = AscendFabric::Create(capture);
    ASSERT_TRUE(fabric);
    fabric->Render({.seconds = -1, .sink = {600, 500}});
    const std::vector<Color32> cloth = fabric->Under()->ReadBack();
    const Rect pot = capture.pot.stove.place;
    int different = 0;
    for (int y = 0; y < capture.height; ++y)
        for (int x = 0; x < capture.width; ++x) {
            const Vec2 at = (Vec2{float(x), float(y)} - capture.pot.corner) / capture.pot.texel;
            const bool companion = at.x > pot.x - 4 && at.x < pot.Right() + 4 && at.y < pot.y + pot.height + 4;
            const std::size_t pixel = std::size_t(capture.height - 1 - y) * std::size_t(capture.width) + std::size_t(x);
            const Color32 was = capture.cover->Pixels()[pixel], is = cloth[pixel];
            if (!companion && std::abs(was.r - is.r) + std::abs(was.g - is.g) + std::abs(was.b - is.b) > 24) ++different;
        }
    EXPECT_LT(different, capture.width * capture.height / 1000);

    AscendStage stage(capture, fabric.get(), nullptr);
    const auto shown = [] {
        std::vector<std::string> names;
        Stage::Prepare();
        Stage::ForVisible([&](const Stage::Sight& sight) {
            if (sight.seen.width > 1000 && sight.alpha > 0.5f) names.push_back(sight.graphic.GetNode().name);
        });
        return std::ranges::count(names, "Cover") + std::ranges::count(names, "Under");
    };
    stage.Draw(1, {}, false);
    EXPECT_EQ(shown(), 1);
    stage.Uncover();
    EXPECT_EQ(shown(), 0) << "whoever skips it before the suck sees what comes next";

    fabric->Render({.seconds = 2.95f, .sink = {600, 500}, .ground = {0, 1, 0}});
    EXPECT_EQ(fabric->Under()->ReadBackPixel(5, 5), Color32(0, 255, 0)) << "all is in the pot";
    Device::EditProfile() = DeviceProfile::Of(DeviceForm::Phone);
}

// Letters are squares of colour: the fruit f, a fork k, a panel p with a button b, a note n over the fruit.
void TellApart(int coarse) {
    constexpr int columns = 12, rows = 6, side = 3;
    using Drawing = std::array<std::string_view, rows>;
    constexpr Drawing cover{"ffffffffpppp", "fkkfffffpppp", "fkkffnnfppbp", "ffffffffppbp", "ffffffffpppp", "ffffffffpppp"};
    constexpr Drawing cutlery{"            ", " kk         ", " kk   k     ", "            ", "            ", "            "};
    const auto ink = [](char letter) { return letter == ' ' ? Color32() : Color32(letter * 2, 255 - letter * 2, letter == 'k' ? 200 : 0); };
    const auto paint = [&](const Drawing& drawing, int size) {
        std::vector<Color32> pixels;
        for (int y = rows * size; y-- > 0;)
            for (int x = 0; x < columns * size; ++x) pixels.push_back(ink(drawing[std::size_t(y / size)][std::size_t(x / size)]));
        return pixels;
    };
    const auto box = [](int x, int y, int width, int height) { return PixelBox{x * side, y * side, width * side, height * side}; };
    std::vector<Color32> coverPixels = paint(cover, side);
    const std::vector<Color32> cutleryPixels = paint(cutlery, side / coarse), world(cutleryPixels.size(), ink('f'));
    std::vector<Color32> ui(coverPixels.size()), ids(ui.size());
    AscendLayers layers{columns * side, rows * side, coverPixels, world, cutleryPixels, ui, ids, coarse};
    const std::vector<PixelBox> shells{box(8, 0, 4, 6)}, forks{box(-1, 0, 4, 4), box(2, 1, 1, 2)}, pieces{box(5, 2, 2, 1), box(10, 2, 1, 2)};
    layers.FindUi(shells);
    layers.NumberPieces(forks, pieces);

    const auto expect = [&](const std::vector<Color32>& pixels, int x, int y, Color32 color) { EXPECT_EQ(pixels[layers.At(x * side + 1, y * side + 1)].Packed(), color.Packed()) << x << ", " << y; };
    expect(ui, 0, 0, {});
    expect(ui, 1, 1, {});
    expect(ui, 5, 2, ink('n'));
    expect(ui, 6, 2, ink('n'));  // before a fork
    expect(ui, 10, 2, ink('b'));
    expect(ids, 1, 1, {1, 0, 0, 0});
    expect(ids, 2, 2, {2, 0, 0, 0});
    expect(ids, 3, 2, {0, 0, 0, 0});
    expect(ids, 6, 2, {0, 0, 1});
    expect(ids, 8, 0, {0, 0, 0});
    expect(ids, 10, 3, {0, 0, 2});
    layers.FillHoles(pieces);
    expect(ui, 8, 0, ink('p'));
    expect(ui, 10, 3, ink('p'));
    expect(ui, 5, 2, {});
    EXPECT_TRUE(layers.Unclaimed(shells).empty());
    EXPECT_EQ(layers.Unclaimed({}).size(), 18u) << "the panel, field by field";

    std::vector<PixelBox> tightForks = forks, tightPieces = pieces;
    layers.Tighten(tightForks, tightPieces);
    EXPECT_EQ(tightForks, (std::vector{box(1, 1, 1, 2), box(2, 1, 1, 2)}));
    EXPECT_EQ(tightPieces, pieces);

    const std::vector<PixelBox> hamster{box(10, 2, 1, 2), box(5, 2, 2, 1)};
    layers.EraseCompanion(hamster, shells);
    expect(ui, 10, 2, ink('p'));
    expect(ui, 5, 2, {});
    expect(coverPixels, 10, 2, ink('p'));
    expect(coverPixels, 5, 2, ink('f'));
}

TEST(AscendLayers, TellApartWhatLiesOnTheScreen) {
    for (int coarse : {1, 3}) {
        SCOPED_TRACE(coarse);
        TellApart(coarse);
    }
}

// Where a piece is seen there must be meshes, and not many where it isn't.
TEST(Whirl, ItsNetHoldsAllOfAPiece) {
    constexpr PixelBox screen{0, 0, 600, 400};
    for (const PixelBox& piece : {PixelBox{350, 90, 40, 60}, {40, 10, 200, 30}, {0, 0, 600, 400}})
        for (float rho : {0.f, 60.f, 150.f, 220.f}) {
            SCOPED_TRACE(std::to_string(piece.width) + " at " + std::to_string(rho));
            const Whirl whirl{{300, 300}, rho, 0.7f, 0.35f, 150};
            WhirlNet net({600, 400});
            net.Begin(screen, 20);
            net.Add(piece, {}, whirl);
            const Mesh& mesh = net.Finished();
            const auto holds = [&](Vec2 at) {
                for (std::size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
                    const auto side = [&](std::size_t from, std::size_t to) {
                        const Vec2 a = mesh.vertices[mesh.indices[i + from]].position.XY(), b = mesh.vertices[mesh.indices[i + to]].position.XY();
                        return (b.x - a.x) * (at.y - a.y) - (b.y - a.y) * (at.x - a.x);
                    };
                    const float one = side(0, 1), two = side(1, 2), three = side(2, 0);
                    if ((one >= 0 && two >= 0 && three >= 0) || (one <= 0 && two <= 0 && three <= 0)) return true;
                }
                return false;
            };
            int seen = 0, missed = 0, spare = 0;
            for (int y = 2; y < 400; y += 5)
                for (int x = 2; x < 600; x += 5) {
                    const Vec2 at{float(x), float(y)}, lay = whirl.Source(at);
                    if (Distance(at, whirl.sink) < 25) continue;
                    const bool shows = piece.Contains(FloorToInt(lay.x), FloorToInt(lay.y)), held = holds({float(x), 400 - float(y)});
                    seen += shows, missed += shows && !held, spare += held && !shows;
                }
            EXPECT_LE(missed, 1 + seen / 200);
            EXPECT_LE(spare, 2 * seen + 60);
        }
}

TEST(Whirl, PullsEveryPointTowardsItsMiddle) {
    const Whirl whirl{{300, 200}, 80, 0.45f, 0.35f, 150};
    EXPECT_EQ(whirl.SeenDistance(103), 0) << "swallowed";
    for (float from : {150.f, 300.f, 448.f}) {
        const float seen = whirl.SeenDistance(from);
        EXPECT_LT(seen, from);
        EXPECT_NEAR(whirl.SourceDistance(seen), from, 0.5f);
    }
    for (auto [seconds, lead, rho] : {std::tuple{-1.f, 0.8f, 0.f}, {0.2f, 0.f, 0.f}, {0.2f, 0.8f, 0.0000035f}, {1.55f, 0.f, 0.18946f}, {2.9f, 0.f, 1.f}, {9.f, 0.f, 1.f}})
        EXPECT_NEAR(AscendFabric::RhoAt(seconds, lead, 1), rho, 0.0001f) << seconds;
}

} // namespace
} // namespace Marrowvane
