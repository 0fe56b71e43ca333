/*
 * Runs small scripts, from a file or from the standard input, and checks their exit status, what
 * they print and what they did. The fixture adds a command of its own, chance, which draws a
 * random number into a list: the list tells both how often the command ran and whether two runs
 * drew alike. A file ends at its first mistake, while lines from the input are answered one at a
 * time and go on.
 */
#include "engine/script/Script.h"

#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"

#include <gtest/gtest.h>

#include <iostream>
#include <sstream>

using namespace Engine;

namespace {

class Scripts : public testing::Test {
protected:
    void SetUp() override {
        folder = Files::DataFolder();
        Scenes::Define("Kitchen", [] { Node::Create("Stove"); });
        // The command holds on to this fixture, so it may only run while the test lives.
        Script::Add("chance", "", Script::When::Running, [this](const auto&) { draws.push_back(Random::Value()); });
    }
    // Returns the status and leaves what went to the error output in said.
    int Run(const std::string& text) {
        EXPECT_TRUE(Files::Write(folder + "/script", text));
        testing::internal::CaptureStderr();
        const int status = Script::Run(folder + "/script");
        said = testing::internal::GetCapturedStderr();
        return status;
    }
    std::string folder, said;
    std::vector<float> draws;
};

} // namespace

TEST_F(Scripts, TwoRunsWithOneSeedEndAlike) {
    const std::string script = "seed 7  # lucky\n\nscene Kitchen\nwait 2.5\nchance\nstate \"" + folder + "/state.json\"\n";
    std::string states[2];
    for (std::string& state : states) {
        ASSERT_EQ(Run(script), 0) << said;
        ASSERT_TRUE(Files::Read(folder + "/state.json", state));
    }
    EXPECT_EQ(states[0], states[1]);
    EXPECT_NE(states[0].find("\"scene\": \"Kitchen\""), std::string::npos);
    // 2.5 seconds are 150 frames at 60 a second, and one more is counted.
    EXPECT_NE(states[0].find("\"frame\": 151"), std::string::npos);
    // The list isn't emptied between the runs, so it holds one number from each.
    EXPECT_EQ(draws[0], draws[1]);
}

TEST_F(Scripts, LinesFromTheInputAreAnsweredOneByOne) {
    std::istringstream lines("scene Kitchen\nfly\nchance\n");
    // The old buffer has to go back before lines is gone, and clear takes away the end of input
    // that std::cin has met.
    std::streambuf* const usual = std::cin.rdbuf(lines.rdbuf());
    testing::internal::CaptureStdout();
    const int status = Script::Run("-");
    const std::string answers = testing::internal::GetCapturedStdout();
    std::cin.rdbuf(usual);
    std::cin.clear();
    EXPECT_EQ(status, 0);
    EXPECT_EQ(answers, "ok\nthere is no command \"fly\"\nok\n");
    EXPECT_EQ(draws.size(), 1u) << "a line that doesn't work ends nothing";
}

TEST_F(Scripts, ALineThatDoesNotWorkIsNamedAndEndsTheRun) {
    const struct { const char *script, *said; } cases[] = {
        {"scene Kitchen\nwait soon\nchance", ":2: \"soon\" is no number"},
        {"chance\nfly", ":2: there is no command \"fly\""},
        {"scene Cellar", ":1: there is no scene \"Cellar\""},
        {"wait", ":1: write: wait SECONDS"},
        {"scene \"Kitchen", ":1: the quotation mark is never closed"},
        {"scene Kitchen\nseed 3", ":2: this has to stand before the first scene"},
        {"scene Kitchen\nquit\nchance", ":3: the program has ended"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Run(c.script), 1) << c.script;
        EXPECT_NE(said.find(c.said), std::string::npos) << said;
    }
    // In the second case chance stands before the mistake and still hasn't run: a script is looked
    // through before any of it is done.
    EXPECT_TRUE(draws.empty());
}
