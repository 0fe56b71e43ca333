/*
 * Puts tiny sprites, meshes, lines and particles on a black screen of 64 by 48 pixels, where one
 * unit is one pixel unless a test moves the camera. Single pixels tell what lies where and on top,
 * and counts of a colour over the whole picture tell that nothing lies anywhere else. Each Take
 * shows the scene as it is at that moment, without a step of time in between. Tests that loop over
 * cases destroy their nodes after each one, or the next picture would still show them.
 */
#include "engine/picture/Particles.h"
#include "tests/engine/picture/Fixture.h"

#include <array>

namespace Engine {
namespace {

constexpr Color32 Black{0, 0, 0}, Red{255, 0, 0}, Green{0, 255, 0}, Blue{0, 0, 255}, White{255, 255, 255}, Yellow{255, 255, 0};

using World = PictureTest;

TEST_F(World, ASpriteLandsOnItsPixelsMirroredTurnedAndTinted) {
    // The first string is the upper row, while y grows upwards: blue and white lie at the bottom.
    Texture* corner = Drawn({"rg", "bw"});
    struct Case { const char* what; void (*change)(SpriteRenderer&); std::array<Color32, 4> expected; };  // bottom left, bottom right, top left, top right
    // The pivot is the lower left corner, and mirroring or turning happens around it. A sprite
    // flipped in x would lie left of 10, so its node moves to 12 and the same four pixels are
    // covered again. The tint multiplies: of blue and green nothing is left, of white only red.
    const Case cases[] = {
        {"as drawn", [](SpriteRenderer&) {}, {Blue, White, Red, Green}},
        {"flipped in x", [](SpriteRenderer& s) { s.flipX = true; s.GetNode().SetPosition({12, 10, 0}); }, {White, Blue, Green, Red}},
        {"flipped in y", [](SpriteRenderer& s) { s.flipY = true; s.GetNode().SetPosition({10, 12, 0}); }, {Red, Green, Blue, White}},
        {"turned", [](SpriteRenderer& s) { s.GetNode().SetAngle(90); s.GetNode().SetPosition({12, 10, 0}); }, {Red, Blue, Green, White}},
        {"mirrored by its node", [](SpriteRenderer& s) { s.GetNode().SetLocalScale({-1, 1}); s.GetNode().SetPosition({12, 10, 0}); }, {White, Blue, Green, Red}},
        {"tinted", [](SpriteRenderer& s) { s.color = {1, 0, 0, 1}; }, {Black, Red, Red, Black}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        SpriteRenderer* sprite = Put(corner, {10, 10});
        each.change(*sprite);
        const Shot shot = Take();
        EXPECT_EQ(shot.At(10, 10), each.expected[0]);
        EXPECT_EQ(shot.At(11, 10), each.expected[1]);
        EXPECT_EQ(shot.At(10, 11), each.expected[2]);
        EXPECT_EQ(shot.At(11, 11), each.expected[3]);
        // Everything outside the four pixels has to be black still. For the tinted case that is
        // 3068 and the 2 that turned black.
        EXPECT_EQ(shot.Count(Black), 64 * 48 - 4 + int(std::ranges::count(each.expected, Black)));
        DestroyNow(&sprite->GetNode());
    }
}

TEST_F(World, CopiesOfASpriteStandAroundItsPivot) {
    SpriteRenderer* sprite = Put(Drawn({"r"}), {20, 20});
    // The pivot lies two widths to the left of the sprite, which so begins at 22. Four copies are
    // a quarter turn apart, and since a pixel has a width, they land on 22,20 then 19,22 then
    // 17,19 then 20,17.
    sprite->SetSprite(Sprite::Create(Drawn({"r"}), {-2, 0}, 1));
    sprite->copies = 4;
    const Shot shot = Take();
    for (const auto& [x, y] : {std::pair{22, 20}, {19, 22}, {17, 19}, {20, 17}}) EXPECT_EQ(shot.At(x, y), Red) << x << ' ' << y;
    EXPECT_EQ(shot.Count(Red), 4);
}

TEST_F(World, OrderThenDepthThenCreationDecideWhatLiesAbove) {
    Texture *red = Drawn({"r"}), *green = Drawn({"g"});
    struct Case { const char* what; int firstOrder, secondOrder; float firstDepth, secondDepth; Color32 above; };
    // A smaller depth is nearer, but counts only between equal orders. The last case spans 65535,
    // more than a difference kept in 16 bits could hold.
    const Case cases[] = {
        {"order", 2, -3, 0, 0, Red},
        {"order before depth", 2, -3, 9, -9, Red},
        {"what is nearer", 0, 0, -1, 1, Red},
        {"what came later", 0, 0, 0, 0, Green},
        {"the whole range", 32767, -32768, 0, 0, Red},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        SpriteRenderer *first = Put(red, {5, 5}, each.firstOrder), *second = Put(green, {5, 5}, each.secondOrder);
        first->GetNode().SetPosition({5, 5, each.firstDepth});
        second->GetNode().SetPosition({5, 5, each.secondDepth});
        // Switched off and on again it keeps its place.
        first->SetEnabled(false);
        EXPECT_EQ(Take().At(5, 5), Green);
        first->SetEnabled(true);
        // In the case of what came later, red would rise above green if switching on counted as
        // being created anew.
        EXPECT_EQ(Take().At(5, 5), each.above);
        DestroyNow(&first->GetNode());
        DestroyNow(&second->GetNode());
    }
}

TEST_F(World, AGroupStandsAmongTheOthersAsOne) {
    Node* group = Node::Create("Group");
    group->Add<OrderGroup>()->order = 5;
    // These orders are compared only inside the group. To the others all of it stands at 5, so
    // green at 6 covers even the red at 900.
    SpriteRenderer *inner = Put(Drawn({"r"}), {5, 5}, 900), *low = Put(Drawn({"b"}), {5, 5}, -900);
    inner->GetNode().SetParent(group);
    low->GetNode().SetParent(group);
    SpriteRenderer* other = Put(Drawn({"g"}), {5, 5}, 6);
    EXPECT_EQ(Take().At(5, 5), Green);
    other->SetOrder(4);
    // Now the group is above, and within it red at 900 covers blue at -900.
    EXPECT_EQ(Take().At(5, 5), Red);
}

TEST_F(World, EverySwitchHidesAtOnce) {
    SpriteRenderer* sprite = Put(Drawn({"r"}), {5, 5});
    EXPECT_EQ(Take().At(5, 5), Red);
    sprite->forceOff = true;
    EXPECT_EQ(Take().At(5, 5), Black);
    sprite->forceOff = false;
    sprite->GetNode().layer = 7;
    // All layers but the sprite's. The sprite itself is switched on again by now, so only the
    // camera can hide it.
    camera->layers = ~(1u << 7);
    EXPECT_EQ(Take().At(5, 5), Black);
}

// Neighbours on one sheet, enlarged, turned and between pixels: never a foreign texel.
TEST_F(World, NeighboursInATextureNeverBleed) {
    Texture* strip = Drawn({"rgb", "rgb", "rgb"});
    // The green column in the middle, with red and blue right beside it.
    Sprite* middle = Sprite::Create(strip, {1, 0, 1, 3}, {0.5f, 0.5f}, 1);
    for (int i = 0; i < 24; ++i) {
        auto* renderer = Node::Create("Part")->Add<SpriteRenderer>();
        renderer->SetSprite(middle);
        // The fractions shift each piece a little differently against the pixels, and the scale
        // grows from 1 to 5.83.
        renderer->GetNode().SetPosition({6.f + 10 * float(i % 6) + 0.13f * float(i), 6.f + 11 * float(i / 6) + 0.07f * float(i), 0});
        renderer->GetNode().SetAngle(float(i) * 17);
        renderer->GetNode().SetLocalScale(1 + float(i) * 0.21f);
    }
    const Shot shot = Take("bleeding");
    // Mixed colours count as neither, so a single blended edge pixel breaks the sum too.
    EXPECT_EQ(shot.Count(Black) + shot.Count(Green), int(shot.pixels.size()));
    EXPECT_GT(shot.Count(Green), 200);
}

TEST_F(World, ManyDifferentSpritesAreDrawnTogether) {
    std::vector<Texture*> textures;
    for (int i = 0; i < 20; ++i) textures.push_back(Drawn({i % 2 ? "rg" : "bw"}));
    // 7 and 20 share no divisor, so all textures take part. Sprites that follow each other within
    // an order have different textures; a call for each change would make hundreds.
    for (int i = 0; i < 400; ++i) Put(textures[std::size_t(i * 7 % 20)], {float(i % 60), float(i / 10)}, i % 13);
    Take();
    EXPECT_LE(Picture::LastFrame().drawCalls, 1);
}

TEST_F(World, SlicedAndTiledSpritesKeepTheirTexels) {
    Texture* frame = Drawn({"rrr", "rgr", "rrr"});
    auto* sliced = Node::Create("Sliced")->Add<SpriteRenderer>();
    // A border of one texel on each side keeps its width while the middle is stretched.
    sliced->SetSprite(Sprite::Create(frame, {0, 0}, 1, {1, 1, 1, 1}));
    sliced->drawMode = SpriteRenderer::DrawMode::Sliced;
    sliced->size = {10, 6};
    auto* tiled = Node::Create("Tiled")->Add<SpriteRenderer>();
    tiled->SetSprite(Sprite::Create(Drawn({"rg"}), {0, 0}, 1));
    tiled->drawMode = SpriteRenderer::DrawMode::Tiled;
    tiled->size = {5, 2};
    tiled->GetNode().SetPosition({20, 0, 0});
    const Shot shot = Take("sliced");
    // The sliced middle is 10 - 2 by 6 - 2. The tiles run red, green, red, green, red over five
    // columns, the last tile cut in half, which leaves two green pixels in each of two rows.
    EXPECT_EQ(shot.Count(Green), 8 * 4 + 2 * 2);
    EXPECT_EQ(shot.At(0, 3), Red);
    EXPECT_EQ(shot.At(1, 1), Green);
    EXPECT_EQ(shot.At(9, 5), Red);
    EXPECT_EQ(shot.At(24, 1), Red);
    EXPECT_EQ(shot.At(25, 1), Black);
}

TEST_F(World, MeshesLinesAndParticlesAreDrawnAmongTheSprites) {
    Mesh* mesh = Mesh::Create();
    mesh->AddQuad({0, 0, 2, 2}, {0, 0, 1, 1}, Red);
    mesh->AddQuad({4, 0, 2, 2}, {0, 0, 1, 1}, Green);
    // A quad takes six indices, so the second part begins at 6.
    mesh->parts = {{0, 6}, {6, 6}};
    mesh->Changed(true);
    auto* renderer = Node::Create("Mesh")->Add<MeshRenderer>();
    renderer->mesh = mesh;
    renderer->SetOrder(1);
    renderer->GetNode().SetPosition({10, 10, 0});

    auto* line = Node::Create("Line")->Add<LineRenderer>();
    line->points = {{10, 21, 0}, {20, 21, 0}, {20, 31, 0}};
    line->startWidth = line->endWidth = 2;
    line->startColor = line->endColor = Color(1, 1, 0);

    auto* particles = Node::Create("Particles")->Add<ParticleSystem>();
    particles->SetOrder(2);
    // The third particle is one too many. The first keeps its place, and two of 2 by 2 make the 8
    // blue pixels.
    particles->capacity = 2;
    for (float x : {11.f, 41.f, 51.f}) particles->Emit({.position = {x, 11, 0}, .size = {2, 2}, .color = {0, 0, 255}});

    for (int frame = 0; frame < 2; ++frame) {  // the mesh lives on the driver alone by then
        const Shot shot = Take("mesh");
        EXPECT_EQ(shot.At(10, 10), Blue);
        EXPECT_EQ(shot.At(14, 10), Green);
        EXPECT_EQ(shot.At(15, 20), Yellow);
        EXPECT_EQ(shot.At(20, 26), Yellow);
        // Each arm is 10 long and 2 wide, and both cover the pixel inside the bend, which counts
        // once.
        EXPECT_EQ(shot.Count(Yellow), 20 + 20 - 1);
        EXPECT_EQ(shot.Count(Blue), 8);
    }
    EXPECT_EQ(particles->Count(), 2);
}

TEST_F(World, TheReducedWorldIsEnlargedByPoints) {
    Put(Drawn({"r"}), {8, 8});
    // The world is now drawn at 16 by 12, and each of its pixels becomes 4 by 4 on the screen. The
    // setting is shared by all cameras, so it goes back to 1 right after the picture.
    Camera::worldDivisor = 4;
    const Shot shot = Take();
    Camera::worldDivisor = 1;
    EXPECT_EQ(shot.Count(Red), 0);  // its pixel's middle lies beside the sprite
    // Twelve units over twelve reduced pixels, with the view beginning at 0,0. The sprite at 8,8
    // then fills one of them, which is 32 to 35 on the screen.
    camera->halfHeight = 6;         // one texel a reduced pixel
    camera->GetNode().SetPosition({8, 6, 0});
    Camera::worldDivisor = 4;
    const Shot large = Take();
    Camera::worldDivisor = 1;
    EXPECT_EQ(large.Count(Red), 16);
    EXPECT_EQ(large.At(32, 32), Red);
    EXPECT_EQ(large.At(35, 35), Red);
}

TEST_F(World, PointsOfTheScreenAndTheWorldBelongTogether) {
    // Ten units over 48 pixels, with 2,1 in the middle: the upper edge is y 6 and the lower one y
    // -4.
    camera->halfHeight = 5;
    camera->GetNode().SetPosition({2, 1, -10});
    EXPECT_EQ(camera->WorldToScreen({2, 1}), Vec2(32, 24));
    EXPECT_EQ(camera->WorldToScreen({2, 6}), Vec2(32, 48));
    EXPECT_EQ(camera->ScreenToWorld({32, 0}), Vec2(2, -4));
    EXPECT_FLOAT_EQ(camera->WorldView().Top(), 6);
    EXPECT_EQ(Camera::Main(), camera.Get());
    camera->SetEnabled(false);
    EXPECT_EQ(Camera::Main(), nullptr);
}

} // namespace
} // namespace Engine
