#include "game/Startup.h"

#include "engine/core/Scene.h"
#include "game/Engine.h"
#include "game/Scenes.h"

namespace Marrowvane {

void Startup() {
    // The first one is where the program begins.
    Scenes::Define("TitleScene", BuildTitleScene);
    Scenes::Define("SampleScene", BuildSampleScene);

    // A new system adds its lines here, without any order among those of one kind:
    //     Application::OnFreshStart(Wallet::Reset);              resets static state; tests run it before every case
    //     Application::BeforeFirstScene(GameSettings::Apply);    once, before anything stands
    //     Application::AfterFirstScene(EffectsBootstrap::Init);  once, when the first scene stands
}

} // namespace Marrowvane
