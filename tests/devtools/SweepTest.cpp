// A part of the sweep that is quick enough for every run: all languages on the screens where it is tightest.

#include "devtools/sweep/Sweep.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

TEST(Sweep, KnowsItsWords) {
    EXPECT_EQ(Sweep().Choose("all"), "");
    EXPECT_EQ(Sweep().Choose("shop fr 2400x1080 huge"), "");
    EXPECT_EQ(Sweep().Choose("shop klingon"), "klingon");
}

TEST(Sweep, FindsNothingThatNoPlayerShouldSee) {
    Sweep sweep;
    ASSERT_EQ(sweep.Choose("shop prices newcomer locks contribution door framerate title slots languages 2340x1080 1280x1024 normal"), "");
    for (const SweepFinding& finding : sweep.Run()) ADD_FAILURE() << finding.where << ": " << finding.fault << " (" << finding.node << ")";
}

} // namespace
} // namespace Marrowvane
