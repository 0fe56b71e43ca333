// Hundreds of pieces that hop over a bright ground would flicker.

#include "platform/GameSettings.h"
#include "surfaces/CrowdShade.h"
#include "tests/cutlery/Field.h"

namespace Marrowvane {
namespace {

class Crowd : public Field {
protected:
    // How dark the ground is after some seconds below that many hopping pieces, and the largest step on the way.
    struct Shade { float after, step; };
    Shade After(std::size_t pieces, double seconds) {
        Shade seen{};
        for (double t = 0; t < seconds; t += FrameSeconds) {
            for (std::size_t i = 0; i < CutleryInstance::Active.size(); ++i) i < pieces ? Piece(i).BeginDropIn() : Piece(i).ResetToIdle();
            Frame::Step(FrameSeconds);
            const float now = shade.Step();
            seen = {now, std::max(seen.step, std::abs(now - last))};
            last = now;
        }
        return seen;
    }
    CrowdShade shade;
    float last = 0;
};

TEST_F(Crowd, DarkensTheGroundSoftlyAndOnlyWhereFlashesAreReduced) {
    cutlery.tiers[0].hardMaxCount = 250;
    OwnForks(250);
    ASSERT_EQ(CutleryInstance::Active.size(), 250u);
    EXPECT_EQ(After(250, 2).after, 0);
    GameSettings::SetReduceFlashing(true);
    EXPECT_EQ(After(40, 2).after, 0);
    const Shade dark = After(250, 2);
    EXPECT_FLOAT_EQ(dark.after, 1);
    EXPECT_LT(dark.step, 0.03f);
    EXPECT_GT(After(0, 5).after, 0.75f) << "it breathes with a hand that pauses between two sweeps";
    EXPECT_EQ(After(0, 25).after, 0);
}

} // namespace
} // namespace Marrowvane
