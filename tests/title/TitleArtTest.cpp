/*
 * Checks the numbers behind the title picture and the cutlery that floats in it. Layout, look,
 * sparkles and the limits of speed are mostly tried with plain values; the last tests let the
 * field run in the loaded scene. A piece goes from Grab, which stops it, to Throw, which sends it
 * off at no more than 6 units a second. Hand works out such a throw from the last positions it was
 * given.
 */
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "platform/GameSettings.h"
#include "title/art/TitleCutleryInteractor.h"
#include "title/art/TitleLayout.h"
#include "title/art/TitleLookController.h"
#include "title/art/TitleSparkleEmitter.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

using Piece = TitleCutleryBody;

TEST(TitleLayout, KeepsToWholePixels) {
    constexpr float pixel = 1 / TitleLayout::PixelsPerUnit;
    EXPECT_NEAR(TitleLayout::SnapOffset({0.4f * pixel, 1.6f * pixel}).x, 0, 1e-6f);
    EXPECT_NEAR(TitleLayout::SnapOffset({0.4f * pixel, 1.6f * pixel}).y, 2 * pixel, 1e-6f);
    // A sprite 5 pixels wide needs its centre on half a pixel for its edges to fall on whole ones.
    EXPECT_NEAR(TitleLayout::SnapSpriteCenter({0, 0}, {5, 4}).x, 0.5f * pixel, 1e-5f);
}

TEST(TitleLook, ValuesStayWithinWhatCanBeShown) {
    TitleLookSettings wild;
    // NaN passes through a plain clamp, because comparisons with it are false, so it has to be
    // caught by itself.
    wild.logoLift = NAN;
    wild.rayLength = 1000;
    wild.baseColor = {1.4f, -1, NAN, 0.3f};
    wild.waves.airJumpMinHeight = 70;
    wild.waves.airJumpMaxHeight = 30;
    wild.waves.layers[1].wave.pattern = TitleFruitWaveMath::PatternNamed("wave");
    const TitleLookSettings look = wild.SanitizedCopy();
    EXPECT_EQ(look.logoLift, 8);
    EXPECT_EQ(look.rayLength, 260);
    EXPECT_EQ(look.baseColor, Color(1, 0, 0));
    EXPECT_EQ(look.waves.airJumpMinHeight, 30);
    EXPECT_EQ(look.waves.layers[1].wave.pattern, TitleFruitWaveMath::Pattern::Double);
}

TEST(TitleLook, TheLogoMovesFromItsOwnPlace) {
    auto* controller = Node::Create("Look")->Add<TitleLookController>();
    Ref<Node> logo = Node::Create("Logo");
    controller->logo = logo;
    // The second round must land on 10 again, not 20: the offset counts from where the logo stood
    // at first, not from where the last call left it.
    for (int i = 0; i < 2; ++i) {
        TitleLookSettings look;
        look.logoX = 10;
        look.logoLift = 0;
        controller->ApplySettings(look);
        EXPECT_NEAR(logo->LocalPosition().x, 10 / TitleLayout::PixelsPerUnit, 1e-5f);
    }
}

TEST(TitleSparkles, ComeAndGoInQuarters) {
    struct Case { float t, alpha, scale; };
    for (const Case& c : {Case{0.1f, 0.5f, 1}, Case{0.3f, 1, 2}, Case{0.5f, 1, 1}, Case{0.95f, 0.25f, 1}, Case{1, 0, 1}}) {
        EXPECT_EQ(TitleSparkleEmitter::AlphaAt(c.t), c.alpha);
        EXPECT_EQ(TitleSparkleEmitter::ScaleAt(c.t), c.scale);
    }
}

TEST(TitleCutlery, DriftThrowsAndHits) {
    // A piece at rest gets 0.9 to the right and a spin of 8, so that it doesn't stand still. The
    // upper limits, 2.2 and 40, keep the sign.
    EXPECT_EQ(Piece::ClampLinearVelocity({}), Vec2(0.9f, 0));
    EXPECT_NEAR(Piece::ClampLinearVelocity({0, -9}).y, -2.2f, 1e-5f);
    EXPECT_EQ(Piece::ClampAngularVelocity(0), 8);
    EXPECT_EQ(Piece::ClampAngularVelocity(-100), -40);
    // A throw to the right gives -24 per unit of speed, one upwards 14; without a throw the least
    // spin of 8 is left.
    EXPECT_EQ(Piece::ThrowSpin({6, 0}), -144);
    EXPECT_EQ(Piece::ThrowSpin({0, 6}), 84);
    EXPECT_EQ(Piece::ThrowSpin({}), 8);
    EXPECT_EQ(Piece::EvaluateImpactScale(true, 1, 0), Vec2(0.84375f, 1.09375f));
    EXPECT_EQ(Piece::EvaluateImpactScale(true, 1, 1), Vec2(1, 1));
    const auto soft = TitleCutleryField::EvaluateImpactAudio(0.65f), hard = TitleCutleryField::EvaluateImpactAudio(9);
    EXPECT_FLOAT_EQ(soft.volume, 0.09f);
    EXPECT_FLOAT_EQ(hard.pitch, 0.92f);
}

TEST(TitleCutlery, ClinksFollowTheEffectsVolume) {
    auto* field = Node::Create("Field")->Add<TitleCutleryField>();
    // In a flat clip each sample has the same height, so the last one rendered shows the volume
    // alone, wherever the sound stands.
    field->impactClip = Clip::Create("flat", std::vector<float>(22050, 0.5f), 22050);
    for (const float volume : {0.f, 1.f}) {
        GameSettings::SetSfxVolume(volume);
        Frame::Step(0.1);
        ASSERT_TRUE(field->TryPlayImpact(6));
        EXPECT_NEAR(Listener::Render(2400).back(), 0.08f * volume, 0.001f);
    }
}

TEST(TitleCutlery, AThrowIsMeasuredFromTheLastMoment) {
    const auto thrown = [](std::initializer_list<float> positions, double pause = 0) {
        TitleCutleryInteractor::Hand hand;
        double time = 1;
        float x = 0;
        // Positions come 0.02 seconds apart, so steps of 0.04 make 2 units a second, and steps of
        // 1 make 50, cut to 6. A pause repeats the last position: after 0.15 seconds the flick
        // still counts, after 0.5 it is forgotten.
        for (float next : positions) hand.Add({x = next, 0}, time += 0.02);
        if (pause > 0) hand.Add({x, 0}, time + pause);
        return hand.ThrowVelocity().x;
    };
    EXPECT_NEAR(thrown({0, 0.04f, 0.08f, 0.12f}), 2, 0.01f);
    EXPECT_NEAR(thrown({0, 1, 2, 3}), 6, 0.001f) << "never faster";
    EXPECT_EQ(thrown({0, 0.001f, 0.002f}), 0) << "no throw at all";
    EXPECT_NEAR(thrown({0, 0.04f, 0.08f, 0.12f}, 0.15), 2, 0.3f) << "a flick that stopped just before";
    EXPECT_EQ(thrown({0, 0.04f, 0.08f, 0.12f}, 0.5), 0);
}

TEST(TitleCutlery, FloatsForEverInsideTheScreen) {
    Scenes::Load("TitleScene");
    for (int i = 0; i < 1500; ++i) Frame::Step(0.02);
    const auto* field = FindFirst<TitleCutleryField>();
    ASSERT_EQ(field->Bodies().size(), 10u);
    for (const auto& piece : field->Bodies()) {
        const Vec2 at = piece->PhysicsBody()->Position();
        const Rect& area = field->VisibleRect();
        EXPECT_TRUE(at.x > area.x && at.x < area.Right() && at.y > area.y && at.y < area.Top()) << at.x << " " << at.y;
        // The drift's lower limit is 0.9, so 0.5 leaves some room below it.
        EXPECT_GT(piece->PhysicsBody()->Velocity().Length(), 0.5f);
    }
}

TEST(TitleCutlery, AHeldPieceGoesOnAsBeforeWithoutAThrow) {
    Scenes::Load("TitleScene");
    for (int i = 0; i < 5; ++i) Frame::Step(0.02);
    auto* piece = FindFirst<TitleCutleryField>()->Bodies()[0].Get();
    const Vec2 before = piece->PhysicsBody()->Velocity();
    piece->Grab({1, 1});
    Frame::Step(0.02);
    EXPECT_EQ(piece->PhysicsBody()->Velocity(), Vec2());
    // A throw of zero means letting go: the speed from before Grab comes back, which has to be
    // remembered because holding sets the body's own to zero.
    piece->Throw({});
    EXPECT_NEAR(Distance(piece->PhysicsBody()->Velocity(), before), 0, 1e-4f);
    piece->Grab({1, 1});
    piece->Throw({20, 0});
    EXPECT_NEAR(piece->PhysicsBody()->Velocity().x, 6, 1e-4f);
}

} // namespace
} // namespace Marrowvane
