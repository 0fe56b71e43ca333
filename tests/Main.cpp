#include "tests/Main.h"

#include "engine/Program.h"
#include "engine/core/Files.h"
#include "engine/core/Frame.h"
#include "engine/core/Jobs.h"
#include "engine/core/Random.h"

#include <gtest/gtest.h>

namespace {

class CleanStart : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        folder = Engine::Files::MakeFreshFolder();
        Engine::Files::SetDataFolder(folder);
        Engine::Random::Seed(1);
        Engine::Frame::Restart();
    }
    void OnTestEnd(const testing::TestInfo&) override {
        Engine::Jobs::FinishAll();
        Engine::Files::fault = nullptr;
        Engine::Files::RemoveFolder(folder);
    }
    std::string folder;
};

} // namespace

int RunTests(int argc, char** argv, void (*startup)()) {
    testing::InitGoogleTest(&argc, argv);
    Engine::Install();
    if (startup) startup();
    testing::UnitTest::GetInstance()->listeners().Append(new CleanStart);
    return RUN_ALL_TESTS();
}
