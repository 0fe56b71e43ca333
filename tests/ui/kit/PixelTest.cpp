// Pixel layers, small pictures and the springs that move them.

#include "engine/core/Frame.h"
#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "kit/LinearBlend.h"
#include "kit/Mulberry.h"
#include "kit/PixelSprites.h"
#include "kit/TexelArt.h"
#include "kit/UiDragThreshold.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "platform/GameSettings.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

constexpr Color32 Red{255, 0, 0}, Blue{0, 0, 255}, White{255, 255, 255}, Black{0, 0, 0}, None{0, 0, 0, 0};

TEST(Mulberry, RepeatsItsSequence) {
    Mulberry one(1);
    EXPECT_FLOAT_EQ(Mulberry(1).Next(), 0.627074f);
    for (std::uint32_t word : {0xA087EAF3u, 0x00B349C9u, 0x8706C4EBu}) EXPECT_EQ(one.NextWord(), word);
}

TEST(LinearBlend, CorrectsAlphasOnlyInLinearSpace) {
    EXPECT_FLOAT_EQ(LinearBlend::Over(0.5f, 1, 0), 0.5f);
    EXPECT_FLOAT_EQ(LinearBlend::Dark(0.5f), 0.5f);
    LinearBlend::SetLinear(true);
    EXPECT_NEAR(LinearBlend::Dark(0.5f), 0.782f, 0.001f);
    EXPECT_NEAR(LinearBlend::Over(0.5f, 1, 0), 0.214f, 0.001f);
    EXPECT_FLOAT_EQ(LinearBlend::Over(0.3f, 0.4f, 0.4f), 0.3f);
    LinearBlend::ResetStatics();
}

class TexelLayerTest : public testing::Test {
protected:
    void SetUp() override {
        Device::EditProfile().width = 1920;
        Device::EditProfile().height = 1080;
        UiScale::ResetState();
        layer = TexelLayer::Create(nullptr, "Layer", TexelLayer::Kind::Overlay, 5);
    }
    Color32 At(int x, int y) { return layer->Picture().At(x, y); }
    Ref<TexelLayer> layer;
};

TEST_F(TexelLayerTest, BlendsTexelsAndHidesWhenNobodyDraws) {
    ASSERT_TRUE(layer->Begin());
    EXPECT_EQ(layer->Width(), 640);
    EXPECT_EQ(layer->Height(), 360);
    struct Case { Color32 below, put; float alpha; Color32 expected; };
    int x = 0;
    for (const Case& c : {Case{Blue, Red, 0.25f, {63, 0, 191, 255}}, Case{None, Red, 0.25f, {255, 0, 0, 63}},
                          Case{Black, White, 0.5f, {127, 127, 127, 255}}, Case{Black, White, 0.9995f, White}}) {
        layer->Put(x, 3, c.below);
        layer->Put(x, 3, c.put, c.alpha);
        EXPECT_EQ(At(x, 3).Packed(), c.expected.Packed());
        ++x;
    }
    layer->Put(-1, 0, Red);
    layer->FillRect(638, 358, 10, 10, Red);
    EXPECT_EQ(At(639, 359).Packed(), Red.Packed());
    ASSERT_TRUE(layer->Begin());
    EXPECT_EQ(At(639, 359).Packed(), Red.Packed()) << "a second user of the frame draws onto the first one's";
    Frame::Step(0.02);
    EXPECT_TRUE(layer->Shown());
    Frame::Step(0.02);
    EXPECT_FALSE(layer->Shown());
}

TEST_F(TexelLayerTest, TheWorldLayerLiesOnTheFruitsGrid) {
    auto* world = TexelLayer::Create(nullptr, "World", TexelLayer::Kind::World, 1);
    EXPECT_FALSE(world->Begin());
    auto* camera = Node::Create("Camera")->Add<Camera>();
    camera->main = true;
    for (float x : {0.f, 0.1f}) {
        camera->GetNode().SetPosition({x, 0});
        ASSERT_TRUE(world->Begin());
        const Vec2 corner = world->TexelToWorld(0, 0) * 36;
        EXPECT_NEAR(std::remainder(corner.x, 16), 0, 0.01);
        EXPECT_NEAR(std::remainder(corner.y, 16), 0, 0.01);
        EXPECT_LE(corner.x, (x - 5 * camera->Aspect()) * 36 - 16);
        EXPECT_GE(corner.y, 5 * 36 + 16);
    }
}

TEST_F(TexelLayerTest, ImagesKeepTheirTexelsAndGetARim) {
    TexelImage dot(1, 1);
    dot.At(0, 0) = Red;
    const TexelImage rimmed = dot.WithOutline(White);
    EXPECT_EQ(rimmed.W, 3);
    EXPECT_EQ(rimmed.At(1, 1).Packed(), Red.Packed());
    EXPECT_EQ(rimmed.At(1, 0).Packed(), White.Packed());
    EXPECT_EQ(rimmed.At(0, 0).a, 0);

    const TexelImage* plate = TexelImage::Of(PixelSprites::Plate());
    ASSERT_TRUE(plate);
    layer->Begin();
    TexelImage::Look look;
    look.rim = &Blue;
    plate->Draw(*layer, 20, 20, 0, 0, look);
    EXPECT_EQ(At(25, 21).Packed(), plate->At(5, 1).Packed());
    EXPECT_EQ(At(25, 19).Packed(), Blue.Packed());
    EXPECT_EQ(At(25, 18).a, 0);
}

TEST(TexelArt, LinesVisitEachCellOnce) {
    std::vector<TexelArt::Cell> cells;
    TexelArt::Line(0, 0, 3, 1, cells);
    EXPECT_EQ(cells, (std::vector<TexelArt::Cell>{{0, 0}, {1, 0}, {2, 1}, {3, 1}}));
    EXPECT_EQ(TexelArt::Raster({{0, 0}, {3, 0}, {0, 0}}).size(), 4u);
    EXPECT_FLOAT_EQ(TexelArt::BayerAt(3, 3), 11 / 32.f);
    EXPECT_EQ(TexelArt::Mix(Black, White, 0.5f).r, 128);
    Mulberry chance(3);
    const auto bolt = TexelArt::BoltPath({0, 0}, {100, 0}, 0.2f, 4, [&] { return chance.Next(); });
    EXPECT_EQ(bolt.size(), 33u);
    EXPECT_EQ(bolt.back(), Vec2(100, 0));
}

TEST(PixelSprites, PlatesHaveTheirShades) {
    const TexelImage* plate = TexelImage::Of(PixelSprites::Plate());  // rows from the top
    struct Case { int x, y, alpha, grey; };
    for (const Case& c : {Case{0, 0, 0, 0}, Case{0, 5, 255, 10}, Case{5, 10, 255, 255}, Case{5, 1, 255, 160}, Case{5, 5, 255, 220}}) {
        EXPECT_EQ(plate->At(c.x, 11 - c.y).a, c.alpha);
        EXPECT_EQ(plate->At(c.x, 11 - c.y).r, c.grey);
    }
    const Color tint = PixelSprites::PlateTint({0.5f, 0.9f, 1, 0.7f});
    EXPECT_NEAR(tint.r, 0.5795f, 0.0001f);
    EXPECT_FLOAT_EQ(tint.g, 1);
    EXPECT_FLOAT_EQ(tint.a, 0.7f);
}

TEST(PixelSprites, IconsFitTheirBoxAtAWholeScale) {
    Node* box = Node::CreateRect("Box");
    box->SetSizeDelta({35, 50});
    std::vector<Color32> px(100, White);
    Image* art = PixelIcon::Fit(box, PixelSprites::Bake(px, 10, 10));
    EXPECT_EQ(art->GetNode().Size(), Vec2(30, 30));
    EXPECT_EQ(art->GetNode().AnchoredPosition(), Vec2(0.5f, 0));

    px.resize(160);
    Sprite* tall = PixelSprites::Bake(px, 10, 16);
    box->SetSizeDelta({30, 30});
    art = PixelIcon::Head(box, tall);
    EXPECT_EQ(art->GetSprite()->PixelRect(), Rect(0, 6, 10, 10)) << "its top ten rows";
    EXPECT_EQ(PixelIcon::TopCrop(tall, 10), art->GetSprite());
}

TEST(PixelOutline, PutsItsCopiesBehind) {
    Node* node = Node::CreateRect("Graphic");
    auto* outline = node->Add<PixelOutline>();
    outline->Configure({1, 0, 0, 242 / 255.f}, 3, {0, -3});
    MeshBuilder mesh;
    mesh.AddQuad({0, 0, 10, 10}, Color32(255, 255, 255, 128));
    outline->Modify(mesh);
    ASSERT_EQ(mesh.VertexCount(), 12 * 4);
    EXPECT_EQ(mesh.vertices[0].position.XY(), Vec2(-3, -6));
    EXPECT_EQ(mesh.vertices[0].color.a, 121);
    EXPECT_EQ(mesh.vertices[44].position.XY(), Vec2(0, 0));
    EXPECT_EQ(mesh.vertices[44].color.r, 255);
}

TEST(UiSpring, SettlesByThePlayersSetting) {
    UiSpring spring(SpringPreset::Snap);
    spring.Target = 1;
    EXPECT_NEAR(spring.Step(1 / 60.f, 0), 0.20484f, 0.0001f);
    EXPECT_NEAR(spring.Velocity, 18.22f, 0.02f);
    float highest = 0;
    for (int i = 0; i < 120; ++i) highest = std::max(highest, spring.Step(1 / 60.f, 0));
    EXPECT_EQ(spring.Value, 1);
    EXPECT_LE(highest, 1);

    UiSpring juice(SpringPreset::Juice), calm(SpringPreset::Juice), off(SpringPreset::Juice);
    juice.Target = calm.Target = off.Target = 1;
    float swing = 0;
    for (int i = 0; i < 60; ++i) swing = std::max(swing, juice.Step(1 / 60.f, 0));
    EXPECT_GT(swing, 1.2f);
    EXPECT_NEAR(calm.Step(1 / 60.f, 1), 0.20484f, 0.0001f) << "reduced motion swings no longer";
    EXPECT_EQ(off.Step(1 / 60.f, 2), 1);
    for (auto [from, to] : {std::pair{4.4f, 3.f}, {4.5f, 6.f}, {-1.5f, 0.f}}) EXPECT_EQ(UiMotion::Snap(from), to);
}

TEST(UiScale, FitsWholeTexelsOnEveryScreen) {
    struct Case { int width, height, n; float canvasWidth, ortho; };
    for (const Case& c : {Case{1920, 1080, 3, 1920, 5}, Case{2400, 1080, 4, 1800, 3.75f}, Case{800, 480, 1, 2400, 6.6667f}, Case{400, 200, 1, 1200, 2.7778f}}) {
        Device::EditProfile().width = c.width;
        Device::EditProfile().height = c.height;
        UiScale::ResetState();
        EXPECT_EQ(UiScale::N(), c.n);
        EXPECT_FLOAT_EQ(UiScale::CanvasWidth(), c.canvasWidth);
        EXPECT_NEAR(UiScale::Ortho(), c.ortho, 0.001f);
    }
    EXPECT_EQ(UiScale::MFor(4, 1080, 0), 3);
    EXPECT_EQ(UiScale::MFor(5, 1440, 0), 4);
    EXPECT_EQ(UiScale::InsetTexels(81, 4), 21);
    EXPECT_EQ(UiScale::BufferNudge(1920, 1080, 1, 8), Vec2(0, 8 / 72.f));
    Device::EditProfile().form = DeviceForm::Desktop;
    UiScale::ResetState();
    EXPECT_EQ(UiScale::N(), 1);
    EXPECT_EQ(UiScale::CanvasWidth(), 2160) << "as wide as the screen, at a height of 1080";
    Device::EditProfile() = {};
    UiScale::ResetState();
}

TEST(UiDragThreshold, IsALengthForFingers) {
    for (auto [height, px] : {std::pair{1080, 10}, {1440, 13}, {2160, 20}, {720, 10}}) EXPECT_EQ(UiDragThreshold::For(height), px);
    EXPECT_EQ(UiDragThreshold::ForTouch(400, 0, 0), 39);
    EXPECT_EQ(UiDragThreshold::ForTouch(0, 1080, 2400), 42);
}

} // namespace
} // namespace Marrowvane
