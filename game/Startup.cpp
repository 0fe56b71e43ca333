#include "game/Startup.h"

#include "game/Engine.h"

namespace Marrowvane {

void Startup() {
    // A new system adds its lines here: its fresh-start reset, its hooks before and after the first scene, its scene.
    //     Application::OnFreshStart(Wallet::Reset);
    //     Application::BeforeFirstScene(Settings::Apply);
    //     Application::AfterFirstScene(EffectsBootstrap::Install);
    //     Scenes::Define("SampleScene", BuildSampleScene);
}

} // namespace Marrowvane
