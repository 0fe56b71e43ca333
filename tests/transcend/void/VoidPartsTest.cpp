// What the void's screen is made of.

#include "engine/canvas/Canvas.h"
#include "engine/core/Frame.h"
#include "engine/picture/Sprite.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "progression/VoidPerks.h"
#include "text/Loc.h"
#include "transcend/void/DepthRise.h"
#include "transcend/void/TranscendBoardArt.h"
#include "transcend/void/TranscendVoid.h"
#include "transcend/void/TreeLabels.h"
#include "transcend/void/VoidWords.h"
#include "transcend/void/touch/VoidTouchLayout.h"

#include <gtest/gtest.h>

namespace Marrowvane {

static void PrintTo(const TexelRect& r, std::ostream* out) { *out << r.x << ' ' << r.y << ' ' << r.width << ' ' << r.height; }
static void PrintTo(const TexelPoint& p, std::ostream* out) { *out << p.x << ' ' << p.y; }

namespace {

TEST(DepthRise, KnowsTheRowOfEveryDepth) {
    for (const auto& [level, row] : {std::pair{0, 174}, {74, 174}, {87, 163}, {100, 152}, {125, 136}, {137, 128}, {275, 40}, {300, 24}, {9999, 12}})
        EXPECT_EQ(DepthRise::RowOf(level), row) << level;
}

TEST(DepthRise, LightsNodesAsItPassesThem) {
    DepthRise rise;
    rise.Set(0, 2, 130, 74, {});
    const TranscendBoard::TrunkDef &first = *TranscendBoard::DepthNode(0), &third = *TranscendBoard::DepthNode(2);
    EXPECT_TRUE(rise.Waits() && rise.Lights(first) && !rise.Lights(third));
    EXPECT_FALSE(rise.At(5));
    rise.Start(10);
    EXPECT_NEAR(rise.LightsAt(first), 10.18 + 22 / 16.0 * 0.34, 1e-6);
    EXPECT_EQ(rise.Passed(10.5), 0);
    EXPECT_EQ(rise.Passed(10.7), 1);
    EXPECT_EQ(rise.Passed(12), 2);
    EXPECT_EQ(rise.At(10.1)->row, 174);
    EXPECT_TRUE(rise.At(12)->done);
    EXPECT_EQ(rise.LabelRow(11.5), DepthRise::RowOf(130));
    EXPECT_FALSE(rise.LabelRow(13));
    rise.Set(1, 1, 0, 0, 10);
    EXPECT_FALSE(rise.On()) << "nothing was reached";
}

TEST(TreeLabel, MakesRoomOutwards) {
    struct Case { const char* what; std::vector<TreeLabel> labels; std::vector<float> expected; TreeLabel::Ends ends{}; };
    const auto label = [](float x, float width, int row = 1) { return TreeLabel{{}, {x, 0}, {x, 0}, width, row}; };
    const Case cases[] = {
        {"neighbours keep their distance", {label(150, 20), label(160, 20)}, {150, 178}},
        {"the nearer one goes first", {label(160, 20), label(150, 20)}, {178, 150}},
        {"the trunk is kept free on both sides", {label(110, 20), label(90, 20)}, {127, 73}},
        {"other rows don't matter", {label(150, 20), label(160, 20, 2)}, {150, 160}},
        {"what stands on the trunk stays", {label(100, 60), label(101, 60, -1)}, {100, 101}},
        {"a row closes up before a panel", {label(150, 20), label(160, 20)}, {148, 172}, {0, 182}},
        {"on both sides", {label(50, 20), label(80, 20)}, {50, 74}, {40, 200}},
    };
    for (Case c : cases) {
        TreeLabel::Spread(c.labels, 100, 100, 1, c.ends);
        for (std::size_t i = 0; i < c.labels.size(); ++i) EXPECT_EQ(c.labels[i].screen.x, c.expected[i]) << c.what;
    }
}

// Its plate grows with them, up to the nodes beside it.
TEST(VoidMap, TheGateHoldsItsWordsInEveryLanguage) {
    Label& label = *UiKit::MakeText(&Canvas::Make("Canvas", 0)->GetNode(), "", TextRole::Caption, TextAnchor::MiddleCenter, Color::White());
    const auto texels = [&](std::string_view key) {
        label.SetText(Loc::T(key));
        return label.PreferredWidth() / UiMotion::Texel;
    };
    for (const std::string& language : Loc::Languages()) {
        Loc::SetLanguage(language);
        UiFonts::Apply(&label, TextRole::Caption);
        EXPECT_LE(texels("void.gate.name") + 6, VoidMap::GateMost) << language;
        EXPECT_LE(2 * std::max(texels("void.gate.half1"), texels("void.gate.half2")) + 8, VoidMap::GateMost) << language;
    }
    Loc::SetLanguage("en");
    Frame::Restart();
}

TEST(TranscendBoardArt, KnowsFourTonesAndNone) {
    const Owned<Texture> texture = Texture::Create(3, 2);
    texture->UploadTopFirst(std::vector<Color32>{{255, 255, 255, 99}, {0, 0, 0, 100}, {100, 100, 100}, {128, 128, 128}, {255, 255, 0}, {0, 0, 255}});
    const Owned<Sprite> sprite = Sprite::Create(texture);
    EXPECT_EQ(TranscendBoardArt::Reduce(*sprite).Tones, (std::vector<std::int8_t>{-1, 0, 1, 2, 3, 0}));
    for (const VoidPerks::Item& item : VoidPerks::Shop) {
        if (item.icon.empty()) continue;
        EXPECT_TRUE(TranscendBoardArt::Get(item.icon)) << item.icon;
        EXPECT_TRUE(TranscendBoardArt::Get(item.badge)) << item.badge;
    }
}

TEST(TranscendVoid, TellsTimesAsClocksDo) {
    for (const auto& [seconds, text] : {std::pair{-3.0, "0:00"}, {5.0, "0:05"}, {59.5, "1:00"}, {754.0, "12:34"}, {3600.0, "1:00:00"}, {3725.0, "1:02:05"}})
        EXPECT_EQ(TranscendVoid::Clock(seconds), text);
}

TEST(VoidPopup, HasRoomForEveryLine) {
    VoidPopup popup(&Canvas::Make("Void", 0)->GetNode());
    const auto height = [&](std::string text) {
        VoidPopup::Content told;
        told.Add(std::move(text));
        return popup.Fill(told, "").y;
    };
    EXPECT_GE(height("Starts a new cycle.\nStars left?"), height("Stars left?") + UiFonts::LineHeight(UiFonts::Fine()));
    Frame::Restart();
}

// Whoever waits for a shelf is told of the journey that opens it: the next one, or the one through a door.
TEST(VoidWords, AShelfSaysWhatOpensIt) {
    Loc::SetLanguage("en");
    const std::string door = Loc::F("void.node.after_door", "I");
    const auto count = [](int transcends) { return Loc::F("void.shop.glock_count", transcends); };
    const struct { int transcends; bool cleared; std::string third, fourth; } players[] = {
        {1, false, count(3), count(4)}, {2, false, door, count(4)}, {3, false, door, door}, {2, true, count(3), count(4)}};
    for (const auto& player : players) {
        TranscendSystem::State = {};
        TranscendSystem::State.count = player.transcends;
        if (player.cleared) TranscendSystem::State.cleared = {"c1"};
        EXPECT_EQ(VoidWords::ShopLock(TranscendBoard::TrunkById("s3")), player.third) << player.transcends;
        EXPECT_EQ(VoidWords::ShopLock(TranscendBoard::TrunkById("s4")), player.fourth) << player.transcends;
    }
    TranscendSystem::ResetStatics();
}

// 600 × 270 texels of 4 pixels, with a notch of 10 on the left.
VoidTouchLayout Phone() {
    VoidTouchLayout layout;
    layout.Measure(2400, 1080, {40, 0, 2360, 1080}, 4, 5);
    layout.Rows(true, 6, [](int shelf) { return shelf < 3; });
    layout.PanRest(-1);
    return layout;
}

TEST(VoidTouchLayout, PlacesItsParts) {
    VoidTouchLayout layout = Phone();
    const std::pair<TexelRect, TexelRect> cases[] = {
        {layout.View(), {46, 0, 362, 270}},
        {layout.ChipHit(1), {10, 44, 36, 36}},
        {layout.TabHit(), {559, 0, 36, 36}},
        {layout.PowerHit(), {408, 28, 192, 36}},
        {layout.StarHit(0, 3), {408, 68, 42, 36}},
        {layout.StarHit(7, 3), {558, 104, 42, 36}},
        {layout.StarPic(8, 3), {426, 152, 12, 12}},
        {layout.CellPic(1, 2), {493, 223, 22, 22}},
        {VoidTouchLayout::WidenToHit({100, 50, 11, 11}), {87, 37, 36, 36}},
        {VoidTouchLayout::WidenToHit({0, 0, 40, 12}), {0, -12, 40, 36}},
    };
    for (const auto& [place, expected] : cases) EXPECT_EQ(place, expected);
    EXPECT_EQ(layout.MaxScroll(), 156 + 3 * 36 + 3 * 27 + 4 - 246);
    layout.Reveal(300, 22);
    EXPECT_EQ(layout.scroll, 56);
    layout.Reveal(0, 22);
    EXPECT_EQ(layout.scroll, 28);
}

TEST(VoidTouchLayout, KeepsTheViewOnTheTree) {
    VoidTouchLayout layout = Phone();
    EXPECT_EQ(layout.panX, -10) << "wide views are centred";
    EXPECT_EQ(layout.panY, 86);
    layout.SetPan(0, -99);
    EXPECT_EQ(layout.panY, -12);
    const Vec2 world = layout.ScreenToWorld({140, 100});
    layout.drawer = true;
    layout.SetZoom(2, {140, 100});
    EXPECT_FALSE(layout.drawer);
    EXPECT_EQ(layout.ScreenToWorld({140, 100}), world) << "what was touched stays there";
    EXPECT_FALSE(layout.PanelShown());
    EXPECT_EQ(layout.View().width, 554);
}

TEST(VoidTouchLayout, FindsRoomForPopups) {
    const VoidTouchLayout layout = Phone();
    const std::pair<TexelPoint, TexelPoint> cases[] = {
        {layout.PopupForWorld({200, 150, 11, 11}, 100, 60), {155, 84}},  // above
        {layout.PopupForWorld({200, 30, 11, 11}, 100, 60), {219, 5}},    // to the right
        {layout.PopupForWorld({500, 30, 11, 11}, 100, 60), {392, 5}},    // to the left
        {layout.PopupForWorld({300, 30, 11, 11}, 400, 60), {105, 47}},   // below
        {layout.PopupForPanel({500, 260, 22, 22}, 100, 60), {302, 208}},
        {layout.PopupForDrawer({52, 6, 164, 38}, 100, 60), {228, 2}},
        {layout.PopupBelow({550, 3, 80, 13}, 100, 60), {498, 22}},
    };
    for (const auto& [place, expected] : cases) EXPECT_EQ(place, expected);
}

} // namespace
} // namespace Marrowvane
