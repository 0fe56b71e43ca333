/*
 * Checks what is read out of free text: a grade from the names of the chip and the model, forced
 * settings from the command line, and a version line from a build stamp. DevArgs, MobilePerf and
 * DisplayRate keep what they once read, so the switches go in through Give, which makes them read
 * again.
 */
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "platform/BuildStamp.h"
#include "platform/DevArgs.h"
#include "platform/DeviceTier.h"
#include "platform/MobilePerf.h"

#include <gtest/gtest.h>

using namespace Marrowvane;
using enum DeviceGrade;

namespace {

class Switches : public testing::Test {
protected:
    // Empty arguments take back what a test forced, so that later tests see the usual values.
    void TearDown() override { Give({}); }
    // All three resets are needed: new arguments count only after DevArgs reads them, and a cached
    // preset or rate would still answer for the old ones.
    static void Give(std::vector<std::string> arguments) {
        Application::SetArguments(std::move(arguments));
        DevArgs::Reload();
        MobilePerf::ResetCache();
        DisplayRate::ResetCache();
    }
};

} // namespace

TEST(DeviceTier, IsGradedByItsParts) {
    // Little memory outweighs a good chip, as 2048 makes the Adreno 740 weak, but 0 does not lower
    // it. A higher number is not always better: 810 grades below 740. Names that say nothing end
    // in the middle.
    const struct { const char *gpu, *model; int memory; DeviceGrade grade; } cases[] = {
        {"Adreno (TM) 740", "", 2048, Weak}, {"Adreno (TM) 740", "", 0, Strong}, {"Adreno (TM) 830", "", 8000, Strong},
        {"Adreno (TM) 810", "", 8000, Mid}, {"Adreno (TM) 650", "", 8000, Mid}, {"Adreno (TM) 618", "", 8000, Weak},
        {"Mali-G78 MP14", "", 8000, Mid}, {"Mali-G710", "", 8000, Mid}, {"Mali-G72", "", 8000, Weak}, {"Mali-T880", "", 8000, Weak},
        {"Mali-G1", "", 8000, Strong}, {"Mali", "", 8000, Mid}, {"Immortalis-G715", "", 8000, Strong}, {"Xclipse 920", "", 8000, Strong},
        {"PowerVR Rogue", "", 8000, Weak}, {"PowerVR D-Series", "", 8000, Mid}, {"llvmpipe", "", 0, Mid}, {"", "", 0, Mid},
        {"", "iPhone15,3", 6000, Strong}, {"", "iPhone12,1", 4000, Mid}, {"", "iPad8,1", 4000, Weak}, {"", "iPod9,1", 3000, Weak},
    };
    for (const auto& c : cases) EXPECT_EQ(DeviceTier::Classify(c.gpu, c.model, c.memory, false), c.grade) << c.gpu << c.model;
    EXPECT_EQ(DeviceTier::Classify("Adreno (TM) 740", "", 8000, true), Weak);
    // The number is found behind the "-G" and ends at the space, so the 2 of "MC2" does not join
    // it.
    EXPECT_EQ(DeviceTier::NumberAfter("Mali-G57 MC2", "Mali"), 57);
}

TEST_F(Switches, ForceWhatTheyAllow) {
    // A 3 is refused for the floor sheets but good for the wipe sheets, so each switch has its own
    // rule.
    Give({"-perfpreset", "2", "-perfsheets", "3", "-perfinterlace", "0", "-perfwipesheets", "3", "-maxhz", "90"});
    EXPECT_EQ(MobilePerf::Current(), PerfPreset::Saver);
    EXPECT_EQ(MobilePerf::FloorSheets(), 1) << "3 is no power of two";
    EXPECT_EQ(MobilePerf::FloorWipeSheets(), 3);
    EXPECT_EQ(DisplayRate::MaxRefreshHz(), 90);
    // Values out of range and a switch at the very end with nothing behind it count as not given,
    // and the usual values return.
    Give({"-perfpreset", "5", "-maxhz", "0", "-perfsheets"});
    EXPECT_EQ(MobilePerf::Current(), PerfPreset::Performance);
    EXPECT_EQ(MobilePerf::FloorSheets(), 2);
    EXPECT_EQ(DisplayRate::MaxRefreshHz(), 120);
    EXPECT_FALSE(DevArgs::ValueAfter("-perfsheets"));
}

TEST(BuildStamp, ReadsFreeText) {
    // A second word counts as the build only if it is a number, so "beta" is dropped. An empty
    // version falls back to the app's, and the v of "v2.0" is not doubled.
    const struct { const char *stamp, *app, *line; } cases[] = {
        {"{\"version\": \"1.2.3\", \"build\": 45, \"dev\": true}", "0.9", "v1.2.3 (45) dev"},
        {"1.4.0 77", "", "v1.4.0 (77)"},
        {"1.4.0 beta", "", "v1.4.0"},
        {"version = v2.0", "0.9", "v2.0"},
        {"build=3 version=", "0.9", "v0.9 (3)"},
        {"", "0.9", "v0.9"},
        {" ", "", "v"},
    };
    for (const auto& c : cases) EXPECT_EQ(BuildStamp::Line(c.stamp, c.app), c.line) << c.stamp;
}
