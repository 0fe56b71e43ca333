/*
 * Opens and closes a test visit from a key and drives it frame by frame while it lasts. The key
 * listener is made only when the switch was given, and it is kept over loads. The room itself is
 * made at the first press, and it counts as open just as long as it holds a visit.
 */
#include "devtools/testroom/TestRoom.h"

#include "engine/device/Input.h"
#include "ascension/ceremony/AscensionCeremony.h"
#include "devtools/testroom/TestVisit.h"
#include "platform/DevArgs.h"
#include "run/AscensionSystem.h"
#include "run/EconomyManager.h"
#include "title/transition/TiledSceneTransition.h"

namespace Marrowvane {
namespace {

class TestRoomKey final : public Component {
public:
    void Update() override {
        if (Input::Down(Key::F2)) TestRoom::Toggle();
    }
};

} // namespace

TestRoom::TestRoom() = default;
TestRoom::~TestRoom() = default;

void TestRoom::Boot() {
    if (!DevArgs::Has("-testroom")) return;
    Node* node = Node::Create("TestRoomKey");
    node->KeepOverLoads();
    node->Add<TestRoomKey>();
}

void TestRoom::Toggle() {
    // The next line uses Instance at once, so Created must have run by the time Add returns.
    if (!Instance) Node::Create("TestRoom")->Add<TestRoom>();
    if (!IsOpen()) Instance->Enter();
    else if (!AscensionCeremony::Active()) Instance->Exit();
}

void TestRoom::Enter() {
    // KeepRun reads these three systems without a check, so a visit may begin only when all of
    // them are there.
    if (visit || !LevelController::Instance || !EconomyManager::Instance || !AscensionSystem::Instance) return;
    visit = std::make_unique<TestVisit>(*this);
    visit->Begin();
}

void TestRoom::Exit() {
    // Moving the pointer out first makes IsOpen false before End runs, so another Exit, such as
    // the one from Destroyed, finds nothing left to end.
    if (const auto ending = std::move(visit)) ending->End();
}

void TestRoom::Update() {
    if (!visit || TiledSceneTransition::IsRunning()) return;
    if (!AscensionCeremony::Active()) visit->ReadKeys();
    visit->Step();
}

} // namespace Marrowvane
