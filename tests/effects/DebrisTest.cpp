// The bits that landings and kills throw.

#include "engine/core/Enum.h"
#include "engine/core/Frame.h"
#include "effects/KillDebris.h"
#include "effects/LandingDebris.h"
#include "surfaces/SurfaceRamps.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

// Throws the bits of landings and kills for every surface style and counts them in one shared
// DebrisBits. A landing throws at once; a kill is first planned, and KillDebris then releases the
// bits as it is stepped. The tests set bounds rather than exact numbers, except for how many
// throws are planned.
class Debris : public testing::Test {
protected:
    void SetUp() override {
        node = Node::Create("Debris");
        bits.Build(*node);
    }
    void TearDown() override {
        // The override is global and would reach later tests.
        SurfaceTier::SetOverride({});
        DestroyNow(node);
    }
    // The colours are fixed, so only the style makes a difference. The ramps are those of tier A,
    // whatever the override says.
    static DebrisColors Of(SurfaceStyle style) {
        DebrisColors colors;
        colors.Fill(style, {0.8f, 0.2f, 0.2f}, {1, 0.7f, 0.7f}, {0.9f, 0.4f, 0.4f, 1}, SurfaceRamps::Build({0.6f, 0.05f, 0.05f, 1}, {0.9f, 0.4f, 0.4f, 1}, style, SurfaceTierId::A));
        return colors;
    }
    // KillDebris has to be stepped by hand after each frame. The highest count is kept along the
    // way, since the bits are gone again by the end.
    void Pass(KillDebris& kills, double seconds) {
        for (int frame = RoundToInt(seconds * 60); frame > 0; --frame) {
            Frame::Step(1 / 60.0);
            kills.Step();
            most = std::max(most, bits.Count());
        }
    }

    Node* node = nullptr;
    DebrisBits bits;
    int most = 0;
};

TEST_F(Debris, EverySurfaceBreaksInEveryLook) {
    for (const SurfaceTierId tier : {SurfaceTierId::A, SurfaceTierId::B, SurfaceTierId::C}) {
        SurfaceTier::SetOverride(tier);
        for (int style = 0; style < SurfaceStyleCount; ++style) {
            const DebrisColors colors = Of(SurfaceStyle(style));
            int thrown[2];
            for (const bool hard : {false, true}) {
                // The strengths lie outside 0 to 1 on purpose, and must still give sensible
                // amounts: over twenty landings at least one bit each when soft, at most thirty
                // each when hard.
                for (int landing = 0; landing < 20; ++landing) LandingDebris(bits, colors, {}, hard ? 1.7f : -0.2f).Throw();
                thrown[hard] = bits.Count();
                // Cleared so that the hard landings are counted without the soft ones.
                bits.Clear();
            }
            EXPECT_GE(thrown[0], 20) << Enum::Name(SurfaceStyle(style));
            EXPECT_LE(thrown[1], 20 * 30) << Enum::Name(SurfaceStyle(style));
            EXPECT_GE(thrown[1], thrown[0]) << Enum::Name(SurfaceStyle(style));
        }
    }
}

TEST_F(Debris, AKillThrowsAlongTheWipe) {
    for (int style = 0; style < SurfaceStyleCount; ++style) {
        // These two plan nothing here.
        const bool juicy = style == int(SurfaceStyle::Raw) || style == int(SurfaceStyle::Food);
        KillDebris kills(bits);
        kills.Plan(Of(SurfaceStyle(style)), {}, 0.2f, false, 1);
        EXPECT_EQ(kills.Planned() > 0, !juicy) << Enum::Name(SurfaceStyle(style));
        // These throw everything in a single go, so one throw is planned; the other dry styles
        // spread theirs over several.
        const bool bursts = style == int(SurfaceStyle::Jelly) || style == int(SurfaceStyle::Pixel) || style == int(SurfaceStyle::Knit);
        EXPECT_EQ(kills.Planned() == 1, bursts) << Enum::Name(SurfaceStyle(style));
        Pass(kills, 0.1);
        // The kill was planned with 0.2, so nothing may fly yet after 0.1 seconds.
        EXPECT_EQ(bits.Count(), 0);
        // The highest count belongs to the fixture and would still hold that of the style before.
        most = 0;
        Pass(kills, 2);
        EXPECT_EQ(kills.Planned(), 0);
        EXPECT_EQ(most >= 10, !juicy) << Enum::Name(SurfaceStyle(style)) << most;
        bits.Clear();
    }
}

TEST_F(Debris, AFifthKillTakesThePlaceOfTheFirst) {
    KillDebris kills(bits);
    const DebrisColors colors = Of(SurfaceStyle::Gilded);
    // One place more than needed, so that the index is the number of the kill.
    int planned[6] = {};
    for (int kill = 1; kill < 6; ++kill) {
        // Nothing is stepped in between, so no plan is used up and the numbers add up.
        kills.Plan(colors, {}, 1, true, 0.5f);
        planned[kill] = kills.Planned();
    }
    EXPECT_GT(planned[1], 0);
    EXPECT_EQ(planned[4], 4 * planned[1]);
    // Four plans are held at a time. The fifth replaces one of the same size, so the total stays.
    EXPECT_EQ(planned[5], planned[4]);
}

} // namespace
} // namespace Marrowvane
