/*
 * Wires the game together before it runs: answers for Moment, the scenes by name, switches for
 * developers, and what scripted runs can ask. Most of it only hands functions over; Application
 * calls them at a fresh start, before the first scene or after it. A system that needs one of
 * these calls therefore has to be listed here. DamagedTable stands apart: it tests whether the
 * game's data tables can be read and names the first that can't.
 */
#include "game/Startup.h"

#include "engine/core/Assets.h"
#include "engine/core/Files.h"
#include "engine/core/Records.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Options.h"
#include "engine/picture/Camera.h"
#include "engine/script/Script.h"
#include "game/Engine.h"
#include "game/Scenes.h"
#include "game/ascension/ceremony/AscensionCeremony.h"
#include "game/ascension/tree/SkillTreeWindow.h"
#include "game/boons/BoonCardOverlay.h"
#include "game/companion/DiVirDialog.h"
#include "game/companion/TutorialDirector.h"
#include "game/companion/TutorialSpot.h"
#include "game/cutlery/CutleryInstance.h"
#include "game/cutlery/CutleryOutline.h"
#include "game/cutlery/CutleryShadow.h"
#include "game/cutlery/CutleryShadowBatch.h"
#include "game/devtools/ScriptedMoments.h"
#include "game/devtools/SimulatedPlayer.h"
#include "game/devtools/sweep/Sweep.h"
#include "game/devtools/testroom/TestRoom.h"
#include "game/input/AndroidEdgeGuard.h"
#include "game/input/ClickRadiusController.h"
#include "game/input/GameCursor.h"
#include "game/input/TouchBrushes.h"
#include "game/minions/MiniFruitController.h"
#include "game/persistence/PlayLog.h"
#include "game/persistence/SaveSlots.h"
#include "game/persistence/SaveStore.h"
#include "game/persistence/SaveSystem.h"
#include "game/platform/Achievements.h"
#include "game/platform/AppSwitchPause.h"
#include "game/platform/DevArgs.h"
#include "game/platform/DeviceTier.h"
#include "game/platform/EffectsBootstrap.h"
#include "game/platform/FieldScale.h"
#include "game/platform/GameSettings.h"
#include "game/platform/IntensityDirector.h"
#include "game/platform/MobilePerf.h"
#include "game/platform/MobileRenderScale.h"
#include "game/platform/Moment.h"
#include "game/platform/PerfMarks.h"
#include "game/platform/TimeDirector.h"
#include "game/platform/audio/AudioMute.h"
#include "game/platform/audio/MusicDirector.h"
#include "game/progression/SkillTreeSystem.h"
#include "game/relics/RelicCollectionWindow.h"
#include "game/run/Contribution.h"
#include "game/run/LandingResolver.h"
#include "game/run/PlayfieldBounds.h"
#include "game/run/RunRecord.h"
#include "game/story/ending/CreditsData.h"
#include "game/story/ending/EndingSequence.h"
#include "game/story/overlay/StoryPictureOverlay.h"
#include "game/surfaces/FirstUseWarmup.h"
#include "game/surfaces/SurfaceLooks.h"
#include "game/surfaces/SurfaceTier.h"
#include "game/surfaces/SurfaceTierPicker.h"
#include "game/surfaces/TexelPass.h"
#include "game/title/startup/BootLogo.h"
#include "game/title/startup/FirstLanguagePicker.h"
#include "game/title/startup/PhotosensitivityNotice.h"
#include "game/title/startup/StartScreens.h"
#include "game/title/transition/TiledSceneTransition.h"
#include "game/transcend/TranscendCeremony.h"
#include "game/transcend/TranscendCeremonySounds.h"
#include "game/transcend/TranscendStash.h"
#include "game/ui/hud/PotAscend.h"
#include "game/ui/kit/UiDragThreshold.h"
#include "game/ui/kit/UiScale.h"
#include "game/ui/settings/FpsCounter.h"
#include "game/ui/settings/SettingsOverlay.h"
#include "game/ui/text/Glossary.h"
#include "game/ui/text/Loc.h"

namespace Marrowvane {
namespace {

// Whom the rest of the game asks about what is going on.
void AnswerMoments() {
    // Functions are handed over, not their results, so a question is answered with the state at
    // the time it is asked. Some things have two answers, such as a curtain that runs and one that
    // is closed; an asker has to pick the one it depends on.
    Moment::Answer(Moment::Tree, SkillTreeWindow::PanelOpen);
    Moment::Answer(Moment::Relics, RelicCollectionWindow::IsOpen);
    Moment::Answer(Moment::Pause, SettingsOverlay::PopupOpen);
    Moment::Answer(Moment::StoryPicture, StoryPictureOverlay::IsOpen);
    Moment::Answer(Moment::TestRoom, TestRoom::IsOpen);
    Moment::Answer(Moment::Curtain, TiledSceneTransition::IsRunning);
    Moment::Answer(Moment::CurtainClosed, TiledSceneTransition::Closed);
    Moment::Answer(Moment::BootLogo, BootLogo::Showing);
    Moment::Answer(Moment::Ascension, AscensionCeremony::Active);
    Moment::Answer(Moment::AscensionCovers, AscensionCeremony::Covering);
    Moment::Answer(Moment::Transcend, TranscendCeremony::Active);
    Moment::Answer(Moment::TranscendCovers, TranscendCeremony::Covering);
    Moment::Answer(Moment::Goal, TranscendCeremony::GoalReached);
    Moment::Answer(Moment::VoidHushesSounds, TranscendCeremony::HushesScene);
    Moment::Answer(Moment::VoidHushesMusic, TranscendCeremony::SilencesMusic);
    Moment::Answer(Moment::Ending, EndingSequence::Playing);
    Moment::Answer(Moment::EndingMusic, EndingSequence::PlaysMusic);
    // Instance changes while the game runs, so a lambda looks at it anew each time; passing its
    // value here would freeze it as it is before any scene stands.
    Moment::Answer(Moment::Lesson, [] { return bool(TutorialDirector::Instance); });
    Moment::Answer(Moment::BeforeFirstHop, TutorialDirector::BeforeFirstHop);
    // Without a pot the answer is no, and && keeps Spot from being called through a null Instance.
    Moment::Answer(Moment::PotFramed, [] { return PotAscend::Instance && TutorialSpot::Frames(PotAscend::Instance->Spot()); });

    // PlayfieldBounds gets these three through hooks. They are set together with the moments,
    // before any scene is defined, so the bounds that a scene makes find them in place.
    PlayfieldBounds::CardsTop = BoonCardOverlay::CardsTop;
    PlayfieldBounds::Offer = BoonCardOverlay::OnScreen;
    PlayfieldBounds::Speech = DiVirDialog::SpeechPlace;
}

} // namespace

// Meant to run once, from main: a second call would hand all these functions over again. The
// moments come first, so whatever starts later can already ask.
void Startup() {
    AnswerMoments();

    // The first one is where the program begins.
    Scenes::Define(std::string(TitleScene), BuildTitleScene);
    Scenes::Define(std::string(GameplayScene), BuildSampleScene);
    Scenes::Define("Gallery", BuildGalleryScene);
    Scenes::Define("Debris", BuildDebrisScene);
    Scenes::Define("Workbench", BuildWorkbenchScene);

    DevArgs::Declare();
    // In order: the name, a placeholder for the value, what it does, which values it takes, and
    // the function behind it.
    Options::Offer({"simulate", "TIME", "plays that long without a picture, in seconds, and tells how it went", "a time such as 3h, 90m or 600s", SimulatedPlayer::Tell});
    Options::Offer({"sweep", "PART", "looks at every window in every language and on every screen for what nobody should see", "\"all\" or words such as \"relics fr 2400x1080\"", Sweep::Tell});
    // Statics outlive the scenes, so a class that keeps some and is missing here would carry
    // values from one start, or one test, into the next. No reset may count on another having run
    // before it, even though DevArgs stands first.
    Application::OnFreshStart(DevArgs::Reload);
    Application::OnFreshStart(DeviceTier::ResetCache);
    Application::OnFreshStart(DisplayRate::ResetCache);
    Application::OnFreshStart(MobilePerf::ResetCache);
    Application::OnFreshStart(MobileRenderScale::ResetStatics);
    Application::OnFreshStart(GameSettings::ResetStatics);
    Application::OnFreshStart(AudioMute::ResetStatics);
    Application::OnFreshStart(TimeDirector::ResetStatics);
    Application::OnFreshStart(Achievements::ResetStatics);
    Application::OnFreshStart(IntensityDirector::ResetStatics);
    Application::OnFreshStart(UiScale::ResetState);
    Application::OnFreshStart(UiDragThreshold::ResetStatics);
    Application::OnFreshStart(SaveStore::ResetStatics);
    Application::OnFreshStart(SaveSlots::ResetStatics);
    Application::OnFreshStart(SaveSystem::ResetStorageWarning);
    Application::OnFreshStart(PlayLog::ResetStatics);
    Application::OnFreshStart(LandingResolver::ResetStatics);
    Application::OnFreshStart(RunRecord::ResetStatics);
    Application::OnFreshStart(Contribution::ResetStatics);
    Application::OnFreshStart(SkillTreeSystem::ResetStatics);
    Application::OnFreshStart(MiniFruitController::ResetStatics);
    Application::OnFreshStart(TranscendSystem::ResetStatics);
    Application::OnFreshStart(TranscendStash::Release);
    Application::OnFreshStart(PlayfieldBounds::ResetStatics);
    Application::OnFreshStart(ClickRadiusController::ResetStatics);
    Application::OnFreshStart(TouchBrushes::ResetStatics);
    Application::OnFreshStart(AndroidEdgeGuard::ResetStatics);
    Application::OnFreshStart(GameCursor::ResetStatics);
    Application::OnFreshStart(CutleryShadowBatch::ResetStatics);
    Application::OnFreshStart(SurfaceTier::ResetStatics);
    Application::OnFreshStart(SurfaceStyleVariant::ResetCache);
    Application::OnFreshStart(SurfaceLooks::ResetStatics);
    Application::OnFreshStart(FirstUseWarmup::ResetStatics);
    Application::OnFreshStart(TexelPass::ResetStatics);
    Application::OnFreshStart(DiVirDialog::ResetStatics);
    Application::OnFreshStart(Loc::ResetStatics);
    Application::OnFreshStart(Glossary::ResetStatics);
    Application::OnFreshStart(BootLogo::ResetStatics);
    Application::OnFreshStart(CreditsData::ResetStatics);
    Application::OnFreshStart(EndingSequence::ResetStatics);

    // For what has to be settled before a scene builds its first node. Being listed first promises
    // GameSettings nothing: a Boot that needs the saved settings can't rely on their having been
    // applied.
    Application::BeforeFirstScene(GameSettings::ApplySavedOnBoot);
    Application::BeforeFirstScene(TimeDirector::Boot);
    Application::BeforeFirstScene(FieldScale::Init);
    Application::BeforeFirstScene(MobileRenderScale::Boot);
    Application::BeforeFirstScene(UiScale::Boot);
    Application::BeforeFirstScene(MusicDirector::Boot);
    Application::BeforeFirstScene(GameCursor::Boot);
    Application::BeforeFirstScene(TouchBrushes::Boot);
    Application::BeforeFirstScene(UiDragThreshold::Bootstrap);
    Application::BeforeFirstScene(FpsCounter::Bootstrap);
    Application::BeforeFirstScene(CutleryOutline::Boot);
    Application::BeforeFirstScene(CutleryShadow::Init);

    // Later than the ones above, so these may look for things in the first scene or add to it. The
    // -workbench switch is handled here too, which means a first scene is built before it.
    Application::AfterFirstScene(AppSwitchPause::Boot);
    Application::AfterFirstScene(TestRoom::Boot);
    Application::AfterFirstScene(OpenWorkbenchIfWanted);
    Application::AfterFirstScene(EffectsBootstrap::Init);
    Application::AfterFirstScene(BootLogo::Boot);
    Application::AfterFirstScene(FirstLanguagePicker::Init);
    Application::AfterFirstScene(PhotosensitivityNotice::Init);
    Application::AfterFirstScene(SurfaceTierPicker::Init);

    // Called at once, while the functions above wait for Application.
    SaveStore::Boot();
    Application::OnQuitting.Add(PerfMarks::Report);
    StartScreens::OfferToScripts();
    ScriptedMoments::Offer();
    // Tied to the end of the warmup, so that loading these sounds doesn't add to its work.
    FirstUseWarmup::Done.Add(&TranscendCeremonySounds::Preload);

    // What scripted runs can tell of the game.
    Script::AddState("save", [](JsonWriter& writer) {
        // Looked up at every query. A scene without a SaveSystem gives null rather than an empty
        // record, so a script can tell the two apart.
        if (SaveSystem::Instance) WriteRecord(writer, SaveSystem::Instance->Record());
        else writer.Null();
    });
    Script::AddState("cutlery", [](JsonWriter& writer) {  // where it stands, in pixels from the top left
        writer.BeginArray();
        for (const CutleryInstance* piece : CutleryInstance::Active) {
            // Pieces that aren't grounded are left out, and without a main camera the list stays
            // empty but is still a valid array. A piece's number in the list can thus change from
            // one query to the next.
            if (!Camera::Main() || !piece->IsGrounded()) continue;
            const Vec2 at = Camera::Main()->WorldToScreen(piece->TopPoint());
            writer.BeginArray();
            writer.Value(at.x);
            // WorldToScreen counts y from the bottom, scripts from the top: on a screen 1080 high,
            // 300 becomes 780.
            writer.Value(float(Screen::Height()) - at.y);
            writer.EndArray();
        }
        writer.EndArray();
    });

    // A new system adds its lines here, without any order among those of one kind:
    //     Application::OnFreshStart(Wallet::Reset);              resets static state; tests run it before every case
    //     Application::BeforeFirstScene(GameSettings::Apply);    once, before anything stands
    //     Application::AfterFirstScene(EffectsBootstrap::Init);  once, when the first scene stands
}

// Gives the name of the first table that fails, or an empty string when all seven pass. If several
// are damaged, the order of the list decides which one is named; the parser's message isn't passed
// on.
std::string DamagedTable() {
    for (const char* path : {"Data/cutlery", "Data/fruit", "Data/levels", "Data/surfaces", "Data/tree", "Boons/boons", "Relics/relics"}) {
        Json table;
        std::string error;
        const auto text = Assets::LoadText(path);
        // Missing, unparsable and empty count alike: a file with just {} parses, yet its root has
        // size 0. The values inside aren't looked at. The test for missing text has to come first,
        // as Parse reads through the result.
        if (!text || !table.Parse(*text, error) || table.Root().Size() == 0) return Files::NameOf(path) + ".json";
    }
    return {};
}

} // namespace Marrowvane
