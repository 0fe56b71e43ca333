// The burst of a fruit and the shake of the camera.

#include "tests/cutlery/Field.h"

#include "engine/picture/Renderer.h"
#include "effects/FxBits.h"
#include "effects/ImpactFx.h"
#include "effects/LevelBurstFx.h"
#include "effects/PokeFx.h"
#include "platform/GameSettings.h"
#include "platform/TimeDirector.h"

namespace Marrowvane {
namespace {

// Sets off bursts, shakes, waves and pokes on a playfield, lets frames pass and looks at what a
// player would see: the camera's offset, the number of visible sprites by name, and the particles
// in a layer. The fixture builds the effects on a node of their own and takes them down before the
// field goes. FxFatigue and FxArt need no field and are tested alone.
class Bursts : public Field {
protected:
    void SetUp() override {
        Field::SetUp();
        node = Node::Create("Effects");
        node->Add<FxBits>();
        fx = node->Add<LevelBurstFx>();
        Play(FrameSeconds);
    }
    void TearDown() override {
        // One test turns the shake off, and the setting would outlast it.
        GameSettings::SetShake(2);
        DestroyNow(node);
        DestroyNow(&camera->GetNode());
        Field::TearDown();
    }
    // In real seconds: game time may stand still.
    static void Pass(double seconds) {
        for (int frame = RoundToInt(seconds / FrameSeconds); frame > 0; --frame) Frame::Step(FrameSeconds);
    }
    // Measured from rest, which a test must move along when it moves the camera's base.
    Vec2 CameraOff() const { return camera->GetNode().Position().XY() - rest; }
    // The strongest offset of the next frames.
    float Strongest(int frames = 4) {
        float strongest = 0;
        for (; frames > 0; --frames) {
            // Steps of a millisecond sample the shake closely, so its peak isn't missed between
            // two frames.
            Frame::Step(0.001);
            strongest = std::max(strongest, CameraOff().Length());
        }
        return strongest;
    }
    int Shown(std::string_view name) const {
        int count = 0;
        // Sprites that are switched off still exist, so only those that are active and enabled
        // count.
        for (const SpriteRenderer* sprite : FindAll<SpriteRenderer>()) count += sprite->GetNode().name == name && sprite->ActiveAndEnabled();
        return count;
    }

    Node* node = nullptr;
    LevelBurstFx* fx = nullptr;
    Vec2 rest;
};

TEST_F(Bursts, TheCameraShakesAndComesHome) {
    fx->Shake(0.3f, 0.2f, FxWeight::Big);
    const float strong = Strongest(30);
    EXPECT_GT(strong, 0.1f);
    // The amplitude asked for is the upper limit of the offset.
    EXPECT_LE(strong, 0.3f);
    EXPECT_EQ(fx->ShakeOffset(), CameraOff());
    // The base moves while the camera still shakes. Once the 0.2 seconds are over, it must rest at
    // the new place, not return to the old one.
    fx->MoveCameraBase({5, 6, -10});
    Pass(0.3);
    EXPECT_EQ(camera->GetNode().Position().XY(), (Vec2{5, 6}));
    EXPECT_EQ(fx->ShakeOffset(), Vec2());

    GameSettings::SetShake(0);
    rest = {5, 6};
    // At a setting of 0 not even an essential shake moves the camera.
    fx->Shake(1, 1, FxWeight::Essential);
    EXPECT_EQ(Strongest(), 0);
}

TEST(FxFatigue, WhatComesTooOftenTires) {
    FxFatigue fatigue(2.5f, 4, 0.03f);
    const auto big = [&](float amplitude) { return fatigue.Tire(amplitude, FxWeight::Big); };
    EXPECT_FLOAT_EQ(big(0.3f), 0.3f);
    // The numbers follow amplitude / (1 + 4 × load), where the load is the sum of what was let
    // through: 0.3 / (1 + 4 × 0.3) = 0.136, then 0.3 / (1 + 4 × 0.436) = 0.109.
    EXPECT_NEAR(big(0.3f), 0.136f, 0.001f);
    EXPECT_NEAR(big(0.3f), 0.109f, 0.001f);
    // 0.05 would come to about 0.016, under the floor of 0.03, and becomes nothing at all.
    EXPECT_EQ(big(0.05f), 0);  // too weak to be felt
    // Small and essential ones pass unchanged, even below the floor, and add no load.
    EXPECT_FLOAT_EQ(fatigue.Tire(0.3f, FxWeight::Small), 0.3f);
    EXPECT_FLOAT_EQ(fatigue.Tire(0.01f, FxWeight::Essential), 0.01f);
    Time::Advance(2.5, 2.5);
    // After 2.5 seconds the load of 0.546 has fallen to 1/e of itself, 0.201, which gives 0.3 /
    // 1.803 = 0.166.
    EXPECT_NEAR(big(0.3f), 0.166f, 0.001f);
}

TEST_F(Bursts, AFruitBurstsAndIsTidiedUp) {
    const auto burst = [&](bool rare) { fx->Burst(PlayfieldBounds::PlayfieldRect, {1, 1}, {0.9f, 0.2f, 0.2f}, {1, 0.8f, 0.8f}, true, rare); };
    burst(false);
    EXPECT_EQ(Shown("Wedge"), 0);  // it only flinches
    Pass(0.15);
    EXPECT_EQ(Shown("Wedge"), 9);
    Pass(0.5);
    burst(false);  // close behind: a smaller one
    Pass(0.1);
    // The nine of the first burst are still there, and the second adds only four.
    EXPECT_EQ(Shown("Wedge"), 9 + 4);
    EXPECT_GE(Shown("Stain"), 1);
    // Raises the event of a new run, which must clear everything at once.
    AscensionSystem::OnRunReset();
    EXPECT_EQ(Shown("Wedge") + Shown("Stain"), 0);

    for (int kill = 0; kill < 40; ++kill) burst(true);  // more than there are wedges
    Pass(0.1);
    // The wedges are limited to 128; more bursts neither exceed that nor fail.
    EXPECT_EQ(Shown("Wedge"), 128);
    Pass(8);
    EXPECT_EQ(Shown("Wedge") + Shown("Stain"), 0);
}

TEST_F(Bursts, TheWaveJoltsWhatStandsNear) {
    OwnForks(2);
    Play(1);
    ASSERT_EQ(CutleryInstance::Active.size(), 2u);
    // Placed by hand once both have landed: one well within the reach of 3, the other beyond it.
    Piece(0).GetNode().SetPosition({0.5f, 0});
    Piece(1).GetNode().SetPosition({5, 0});
    JoltWave wave;
    wave.Begin({0, 0}, 3);
    // The wave travels: after a small step it hasn't come as far as 0.5, and the long one carries
    // it to its end.
    wave.Step(0.1f);
    EXPECT_TRUE(Piece(0).Resting());
    wave.Step(4);
    EXPECT_FALSE(Piece(0).Resting());
    EXPECT_TRUE(Piece(1).Resting());
}

TEST_F(Bursts, ImpactsThinOutAndPokesGoOnInAPause) {
    auto* impacts = node->Add<ImpactFx>();
    auto* pokes = node->Add<PokeFx>();
    const auto particles = [&](std::string_view layer) { return node->Find(layer)->Get<ParticleSystem>()->Count(); };
    // The intensity is held between 0 and 1, so -1 throws as few chips as 0, and 1.2 as many as 1.
    struct Case { float intensity; int chunks; } cases[] = {{-1, 3}, {0, 3}, {1, 14}, {1.2f, 14}};
    for (const Case& c : cases) {
        impacts->Emit({}, c.intensity);
        EXPECT_EQ(particles("ChipsSmall") + particles("ChipsLarge"), c.chunks) << c.intensity;
        // Otherwise the chips of one case would be counted in the next.
        impacts->ClearNow();
    }
    impacts->Emit({});
    pokes->Emit({}, 1, false);
    EXPECT_EQ(particles("PokeRing"), 0);
    EXPECT_EQ(particles("PokeSparks"), 4);
    // In the pause the poke's sparks run out in real time, while the chips hang still and are all
    // kept.
    TimeDirector::Pause(node);
    Pass(1);
    EXPECT_EQ(particles("PokeSparks"), 0);
    EXPECT_GT(particles("ChipsSmall") + particles("ChipsLarge"), 0);
    TimeDirector::Resume(node);
}

TEST(FxArt, PicturesHaveTheirSize) {
    EXPECT_EQ(FxArt::Ring(150).picture->Width(), 5 * 151);
    // An even size is raised to the next odd one, so both requests share a picture.
    EXPECT_EQ(FxArt::Ring(150).picture, FxArt::Ring(151).picture);
    const FxArt::Sheet splash = FxArt::Splash(true);
    // 96 by 60 texels, at 36 to a unit.
    EXPECT_EQ(splash.Size(), (Vec2{96 / 36.f, 60 / 36.f}));
    // A stain grows from the small one to its own size.
    const int widths[] = {7, 18, 40};
    for (int step = 0; step < 3; ++step) EXPECT_EQ(FxArt::Stain(0, 1, step)->PixelRect().width, widths[step]);
    // Wedges take the colours of the fruit, and the sheet is used again.
    Texture* sheet = FxArt::BakeWedges({1, 0, 0}, {0, 1, 0});
    // The old sheet is painted over in place. It was red before, so any red left would show a spot
    // that wasn't repainted.
    EXPECT_EQ(FxArt::BakeWedges({0, 0, 1}, {0, 1, 0}, sheet), sheet);
    int blue = 0, red = 0;
    for (const Color32 c : sheet->Pixels()) blue += c.b > 150, red += c.r > 150;
    EXPECT_GT(blue, 50);
    EXPECT_EQ(red, 0);
}

} // namespace
} // namespace Marrowvane
