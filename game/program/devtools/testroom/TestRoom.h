#pragma once

#include "Engine.h"

#include <memory>

namespace Marrowvane {

class TestVisit;

// Where developers try the game's fruit, sounds and numbers in the middle of a run. What a visit changed of the run is put
// back at its end, and meanwhile nothing is saved. The switch -testroom opens the way in: F2.
class TestRoom final : public Component {
public:
    static inline Ref<TestRoom> Instance;
    static bool IsOpen() { return Instance && Instance->visit; }
    static void Toggle();
    static void Boot();  // listens for the key, if the player asked for it

    void Enter();
    void Exit();

    TestRoom();
    ~TestRoom() override;
    void Created() override { Instance = this; }
    void Update() override;
    void Destroyed() override { Exit(); }

private:
    std::unique_ptr<TestVisit> visit;
};

} // namespace Marrowvane
