#include "tests/Main.h"

#include "engine/Program.h"
#include "engine/core/Files.h"
#include "engine/core/Frame.h"
#include "engine/core/Jobs.h"
#include "engine/core/Random.h"

#include <gtest/gtest.h>

#include <optional>

namespace {

class CleanStart : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        data.emplace();
        Engine::Random::Seed(1);
        Engine::Frame::Restart();
    }
    void OnTestEnd(const testing::TestInfo&) override {
        Engine::Jobs::FinishAll();
        Engine::Files::fault = nullptr;
        Engine::Frame::Restart();  // what a scene saves as it ends belongs in this case's folder
        data.reset();
    }
    std::optional<Engine::Files::OwnData> data;
};

} // namespace

int RunTests(int argc, char** argv, void (*startup)()) {
    testing::InitGoogleTest(&argc, argv);
    Engine::Install();
    if (startup) startup();
    testing::UnitTest::GetInstance()->listeners().Append(new CleanStart);
    return RUN_ALL_TESTS();
}
