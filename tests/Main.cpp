// Every case begins in a clean process: no scenes, no routines, a data folder of its own, chance from a fixed seed.

#include "engine/Program.h"
#include "engine/core/Files.h"
#include "engine/core/Frame.h"
#include "engine/core/Jobs.h"
#include "engine/core/Random.h"
#include "game/Startup.h"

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

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    Engine::Install();
    Marrowvane::Startup();
    testing::UnitTest::GetInstance()->listeners().Append(new CleanStart);
    return RUN_ALL_TESTS();
}
