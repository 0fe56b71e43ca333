/*
 * Checks what changes with time: curves over a particle's life, the particles themselves, and the
 * clips of a Rig. Time passes only through Frame::Step, so the expected values can be worked out
 * from the steps taken. Curves are asked directly, particles are judged by their bounds, their
 * count or their pixels, and the rig by the local position and angle of one child node. A picture
 * taken between two steps shows the same moment as the one before.
 */
#include "engine/core/Maths.h"
#include "engine/core/Time.h"
#include "engine/picture/Particles.h"
#include "engine/picture/Rig.h"
#include "tests/engine/picture/Fixture.h"

namespace Engine {
namespace {

constexpr Color32 Red{255, 0, 0}, Green{0, 255, 0}, Blue{0, 0, 255}, White{255, 255, 255}, Yellow{255, 255, 0};

class Motion : public PictureTest {
protected:
    // With a copy of the material, a texture set by one test stays out of the default one.
    ParticleSystem* Particles() {
        auto* particles = Node::Create("Particles")->Add<ParticleSystem>();
        particles->SetMaterial(Material::DefaultSprite()->Copy());
        return particles;
    }
};

TEST_F(Motion, CurvesAndColoursRunOverALife) {
    // The keys of the eased curve have level slopes at both ends. At 0.25 that gives 3 * 0.0625 -
    // 2 * 0.015625 = 0.15625, where a straight line would give 0.25.
    LifeCurve straight{{{0.2f, 1}, {0.6f, 3}}}, eased{{{0, 0, 0, 0}, {1, 1, 0, 0}}, true};
    struct Case { const LifeCurve& curve; float age, value; };
    // Outside its keys a curve holds the nearest value: 1 at age 0 and 3 at age 0.9. Age 0.4 is
    // halfway from 0.2 to 0.6, hence 2. A curve without keys is 1.
    for (const Case& each : {Case{straight, 0, 1}, {straight, 0.4f, 2}, {straight, 0.9f, 3}, {eased, 0.25f, 0.15625f}, {eased, 0.5f, 0.5f}, {LifeCurve{}, 0.5f, 1}})
        EXPECT_FLOAT_EQ(each.curve.At(each.age), each.value);
    LifeGradient fade{{{0, {1, 1, 1, 1}}, {0.5f, {1, 1, 1, 0.6f}}, {0.8f, {1, 1, 1, 0.3f}}}};
    EXPECT_FLOAT_EQ(fade.At(0.25f).a, 0.8f);
    // With steps a key's value holds until the next key is reached, so 0.49 still has the 1 of the
    // first key.
    fade.steps = true;
    EXPECT_FLOAT_EQ(fade.At(0.49f).a, 1);
    EXPECT_FLOAT_EQ(fade.At(0.5f).a, 0.6f);
    EXPECT_FLOAT_EQ(fade.At(1).a, 0.3f);
}

TEST_F(Motion, ParticlesFallSlowDownAndEnd) {
    ParticleSystem* particles = Particles();
    particles->gravity = 2;
    particles->drag = 1;
    // Without a size the bounds are the bare position.
    particles->Emit({.position = {0, 100, 0}, .velocity = {10, 0, 0}, .life = 0.5f, .size = {0, 0}});
    Frame::Step(0.1);
    const float slow = std::exp(-0.1f);
    EXPECT_NEAR(particles->WorldBounds().x, 10 * slow * 0.1f, 1e-4f);
    // Gravity is added first, then drag slows the sum, then the particle moves: 1.962 * 0.905 *
    // 0.1 is a fall of about 0.178. Another order of these steps gives another number.
    EXPECT_NEAR(particles->WorldBounds().y, 100 - 2 * 9.81f * 0.1f * slow * 0.1f, 1e-4f);
    Time::SetScale(0);
    for (int i = 0; i < 10; ++i) Frame::Step(0.1);
    EXPECT_EQ(particles->Count(), 1);  // game time stands still
    Time::SetScale(1);
    // With the first step these make five of 0.1, the whole life of 0.5. The ten steps at scale 0
    // count for nothing.
    for (int i = 0; i < 4; ++i) Frame::Step(0.1);
    EXPECT_EQ(particles->Count(), 0);
}

TEST_F(Motion, ParticlesShowTheirCellOfTheGrid) {
    ParticleSystem* particles = Particles();
    particles->GetMaterial()->SetTexture("_MainTex", Drawn({"rgb", "wwy"}));
    particles->columns = 3;
    particles->rows = 2;
    particles->frames = ParticleSystem::Frames::OverLife;
    for (const int row : {0, 1}) {
        particles->row = row;
        // The middle of a pixel and a size of one, so each particle fills just the pixel that is
        // read.
        particles->Emit({.position = {10.5f + 4 * float(row), 10.5f, 0}, .life = 1, .size = {1, 1}});
    }
    const Color32 expected[2][3] = {{Red, Green, Blue}, {White, White, Yellow}};
    // A life of 1 over three columns changes the cell at each third; row 0 is the upper row of the
    // texture.
    for (int third = 0; third < 3; ++third) {
        Shot shot = Take();
        for (int row = 0; row < 2; ++row) EXPECT_EQ(shot.At(10 + 4 * row, 10), expected[row][third]) << third;
        Frame::Step(1 / 3.0);
    }
}

// Rings of all sizes, turned and not, lose none of their pixels.
TEST_F(Motion, HollowPicturesLookTheSameAndPaintLess) {
    constexpr int Cell = 41, Columns = 3;
    Texture* rings = Texture::Create(Columns * Cell, Cell);
    for (int y = 0; y < Cell; ++y)
        for (int x = 0; x < Columns * Cell; ++x) {
            // The division by 2 is one of whole numbers, so the centre is texel 20. The radii are
            // 8, 14 and 20, the last reaching the edge of its cell.
            const float away = Distance({float(x % Cell), float(y)}, {Cell / 2, Cell / 2}), radius = float(8 + 6 * (x / Cell));
            if (std::abs(away - radius) < 1) rings->Pixels()[std::size_t(y * Columns * Cell + x)] = {255, 255, 0};
        }
    rings->Apply();
    SetScreen(320, 200);
    ParticleSystem* particles = Particles();
    particles->GetMaterial()->SetTexture("_MainTex", rings);
    particles->columns = Columns;
    particles->frames = ParticleSystem::Frames::RandomOne;
    for (int i = 0; i < 24; ++i) {
        // The first twelve keep their texels' size; the others grow from 1.68 to 2.67 times and
        // overlap. Every second one is turned.
        const float size = float(Cell) * (i < 12 ? 1 : 0.6f + 0.09f * float(i));
        particles->Emit({.position = {30.5f + 50 * float(i % 6), 30.5f + 45 * float(i / 6), 0}, .life = 100, .size = {size, size}, .angle = i % 2 ? float(i) * 13 : 0});
    }
    Picture::CountPixels(true);
    const Shot whole = Take("hollow");
    const double all = Picture::LastFrame().pixels;
    particles->hollow = true;
    EXPECT_EQ(Take().pixels, whole.pixels);
    // The 64000 pixels of the screen itself are taken off both counts, so the quarter to be saved
    // is measured on the particles alone.
    EXPECT_LT(Picture::LastFrame().pixels - 320 * 200, (all - 320 * 200) * 0.75);
    Picture::CountPixels(false);
    // Two empty pictures would be equal as well.
    EXPECT_GT(whole.Count(Yellow), 2000);
}

TEST_F(Motion, ARigFollowsItsSwitchesAndLeavesTheRestToCode) {
    Node *root = Node::Create("Rig"), *leg = Node::Create("Leg", root);
    leg->SetLocalPosition({1, 2, 0});
    auto* rig = root->Add<Rig>();
    rig->clips = {{"walk", 1, true, {{"Leg", {{0, {0, 0}}, {0.5f, {0, 4}, 90}, {1, {0, 0}}}, {}}}},
                  {"bite", 0.3f, false, {{"Leg", {{0, {5, 0}}}, {}}}}};
    // The earlier state wins: bite interrupts walk while both are wanted.
    rig->states = {{"bite", "Attack", true}, {"walk", "Moving"}};
    root->SetLocalPosition({7, 7, 0});
    Frame::Step(0.1);
    EXPECT_EQ(leg->LocalPosition(), Vec3(1, 2, 0));
    rig->SetSwitch("Moving", true);
    Frame::Step(0.1);
    EXPECT_EQ(rig->Playing(), "walk");
    // The step that starts a clip shows its beginning, so the clip now stands at 0.25, halfway to
    // the key at 0.5. That is 2 up from the resting 2, and half of 90 degrees.
    Frame::Step(0.25);
    EXPECT_NEAR(leg->LocalPosition().y, 4, 1e-4f);
    EXPECT_NEAR(leg->LocalAngle(), 45, 1e-3f);
    rig->Trigger("Attack");
    Frame::Step(0.1);
    // Offsets count from the place of rest, 1 + 5, and nothing of the walk is mixed in.
    EXPECT_EQ(leg->LocalPosition(), Vec3(6, 2, 0));
    for (int i = 0; i < 5; ++i) Frame::Step(0.1);
    EXPECT_EQ(rig->Playing(), "walk");  // the trigger's clip has ended
    rig->SetSwitch("Moving", false);
    Frame::Step(0.1);
    EXPECT_EQ(leg->LocalPosition(), Vec3(1, 2, 0));
    // No clip has a track for the root, so it stays where code put it.
    EXPECT_EQ(root->LocalPosition(), Vec3(7, 7, 0));
}

} // namespace
} // namespace Engine
