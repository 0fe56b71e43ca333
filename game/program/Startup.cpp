#include "Startup.h"

#include "engine/core/Assets.h"
#include "engine/core/Files.h"
#include "engine/core/Records.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Options.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Window.h"
#include "engine/script/Script.h"
#include "AppSwitchPause.h"
#include "EffectsBootstrap.h"
#include "Engine.h"
#include "Scenes.h"
#include "ascension/ceremony/AscensionCeremony.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "audio/MusicDirector.h"
#include "bonus/CrepeDimension.h"
#include "bonus/FlipSword.h"
#include "bonus/HotTime.h"
#include "boons/BoonCardOverlay.h"
#include "companion/DiVirDialog.h"
#include "companion/TutorialDirector.h"
#include "companion/TutorialSpot.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutleryOutline.h"
#include "cutlery/CutleryShadow.h"
#include "cutlery/CutleryShadowBatch.h"
#include "devtools/ScenePlayer.h"
#include "devtools/flashes/FlashTour.h"
#include "devtools/ScriptedMoments.h"
#include "devtools/SimulatedPlayer.h"
#include "devtools/sweep/Sweep.h"
#include "devtools/testroom/TestRoom.h"
#include "hud/PotAscend.h"
#include "input/AndroidEdgeGuard.h"
#include "input/ClickRadiusController.h"
#include "input/GameCursor.h"
#include "input/TouchBrushes.h"
#include "kit/Reading.h"
#include "kit/UiDragThreshold.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "landing/LandingResolver.h"
#include "minions/MiniFruitController.h"
#include "persistence/PlayLog.h"
#include "persistence/RetiredNodes.h"
#include "persistence/SaveSlots.h"
#include "persistence/SaveStore.h"
#include "persistence/SaveSystem.h"
#include "platform/AudioMute.h"
#include "platform/DevArgs.h"
#include "platform/DeviceTier.h"
#include "platform/FieldScale.h"
#include "platform/GameSettings.h"
#include "platform/IntensityDirector.h"
#include "platform/MobilePerf.h"
#include "platform/MobileRenderScale.h"
#include "platform/Moment.h"
#include "platform/PerfMarks.h"
#include "platform/TimeDirector.h"
#include "progression/Achievements.h"
#include "progression/BoonSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "relics/RelicCollectionWindow.h"
#include "run/AscensionAdvice.h"
#include "run/AscensionSystem.h"
#include "run/Contribution.h"
#include "run/LevelController.h"
#include "run/LevelTable.h"
#include "run/PlayfieldBounds.h"
#include "run/RunRecord.h"
#include "settings/FpsCounter.h"
#include "settings/SettingsOverlay.h"
#include "story/ending/CreditsData.h"
#include "story/ending/EndingSequence.h"
#include "story/overlay/StoryPictureOverlay.h"
#include "surfaces/FirstUseWarmup.h"
#include "surfaces/SurfaceLooks.h"
#include "surfaces/SurfaceTier.h"
#include "surfaces/TexelPass.h"
#include "text/Glossary.h"
#include "text/Loc.h"
#include "text/Topic.h"
#include "text/UiFonts.h"
#include "title/startup/BootLogo.h"
#include "title/startup/FirstLanguagePicker.h"
#include "title/startup/PhotosensitivityNotice.h"
#include "title/startup/StartScreens.h"
#include "title/startup/SurfaceTierPicker.h"
#include "title/transition/TiledSceneTransition.h"
#include "transcend/TranscendCeremony.h"
#include "transcend/TranscendCeremonySounds.h"
#include "transcend/TranscendStash.h"

namespace Marrowvane {
namespace {

// Whom the rest of the game asks about what is going on.
void AnswerMoments() {
    Moment::Answer(Moment::Tree, SkillTreeWindow::PanelOpen);
    Moment::Answer(Moment::Card, SkillTreeWindow::CardOpen);
    Moment::Answer(Moment::Relics, RelicCollectionWindow::IsOpen);
    Moment::Answer(Moment::Pause, SettingsOverlay::PopupOpen);
    Moment::Answer(Moment::StoryPicture, StoryPictureOverlay::IsOpen);
    Moment::Answer(Moment::TestRoom, TestRoom::IsOpen);
    Moment::Answer(Moment::Curtain, TiledSceneTransition::IsRunning);
    Moment::Answer(Moment::CurtainClosed, TiledSceneTransition::Closed);
    Moment::Answer(Moment::BootLogo, BootLogo::Showing);
    Moment::Answer(Moment::StartScreen, [] { return BootLogo::Showing() || PhotosensitivityNotice::Showing() || SurfaceTierPicker::IsOpen(); });
    Moment::Answer(Moment::Ascension, AscensionCeremony::Active);
    Moment::Answer(Moment::AscensionCovers, AscensionCeremony::Covering);
    Moment::Answer(Moment::Transcend, TranscendCeremony::Active);
    Moment::Answer(Moment::TranscendCovers, TranscendCeremony::Covering);
    Moment::Answer(Moment::Goal, TranscendCeremony::GoalReached);
    Moment::Answer(Moment::Void, [] { return TranscendCeremony::Now() == TranscendCeremony::Mode::Void; });
    Moment::Answer(Moment::Minimised, Window::Minimised);
    Moment::Answer(Moment::VoidHushesSounds, TranscendCeremony::HushesScene);
    Moment::Answer(Moment::VoidHushesMusic, TranscendCeremony::SilencesMusic);
    Moment::Answer(Moment::Ending, EndingSequence::Playing);
    Moment::Answer(Moment::EndingMusic, EndingSequence::PlaysMusic);
    Moment::Answer(Moment::Lesson, [] { return bool(TutorialDirector::Instance); });
    Moment::Answer(Moment::BeforeFirstHop, TutorialDirector::BeforeFirstHop);
    Moment::Answer(Moment::PotFramed, [] { return PotAscend::Instance && TutorialSpot::Frames(PotAscend::Instance->Spot()); });

    PlayfieldBounds::CardsTop = BoonCardOverlay::CardsTop;
    PlayfieldBounds::Offer = BoonCardOverlay::OnScreen;
    PlayfieldBounds::Speech = DiVirDialog::SpeechPlace;
}

std::int64_t ThisRun() { return AscensionSystem::Instance ? AscensionSystem::Instance->TotalAscensions() + 1 : 0; }

// Which fruit lies there, and which kind of it on this lap.
std::int64_t ThisLevel() { return LevelController::Instance ? LevelController::Instance->LevelIndex() + 1 : 0; }
std::int64_t ThisKind() {
    const LevelController* level = LevelController::Instance;
    const LevelTable* table = level ? level->Table() : nullptr;
    const LevelDef* fruit = table ? table->Get(level->LevelIndex()) : nullptr;
    return fruit ? std::int64_t(table->LapOf(level->LevelIndex())) * table->Count() + fruit->groupIndex + 1 : 0;
}

std::int64_t FreshJam() {
    const AscensionSystem* run = AscensionSystem::Instance;
    return run && run->AwaitingReentry() && !SkillTreeWindow::CardOpen() ? run->Jam() + 1 : 0;
}

// To which moment words belong.
void AnswerTopics() {
    Topic::Answer(Topic::Run, ThisRun);
    Topic::Answer(Topic::Level, ThisLevel);
    Topic::Answer(Topic::Kind, ThisKind);
    Topic::Answer(Topic::HoneyToCome, [] { return std::int64_t(!TranscendSystem::SplitSeen(TranscendSystem::SplitHoney)); });
    Topic::Answer(Topic::HoneyPot, [] { return std::int64_t(HotTime::Instance && HotTime::Instance->JarOut()); });
    Topic::Answer(Topic::HoneyTime, [] { return std::int64_t(HotTime::Active()); });
    Topic::Answer(Topic::Sword, [] { return std::int64_t(FlipSword::OnField()); });
    Topic::Answer(Topic::Portal, [] { return std::int64_t(CrepeDimension::PortalOut()); });
    Topic::Answer(Topic::Crepe, [] { return std::int64_t(CrepeDimension::Active()); });
    Topic::Answer(Topic::Boons, [] { return BoonSystem::Instance && BoonSystem::Instance->PickedCount() > 0 ? ThisRun() : 0; });
    Topic::Answer(Topic::GoodTime, [] { return std::int64_t(AscensionAdvice::Given(true)); });
    Topic::Answer(Topic::FreshJam, FreshJam);
    Topic::Answer(Topic::Tree, [] { return std::int64_t(SkillTreeWindow::PanelOpen()); });
    Topic::Answer(Topic::Door, [] { return std::int64_t(reinterpret_cast<std::intptr_t>(VoidDoors::Active())); });
    Topic::Answer(Topic::Unsaved, [] { return std::int64_t(SaveStore::LastWriteFailed()); });
}

} // namespace

void Startup() {
    AnswerMoments();
    AnswerTopics();

    // The first one is where the program begins.
    Scenes::Define(std::string(TitleScene), BuildTitleScene);
    Scenes::Define(std::string(GameplayScene), BuildSampleScene);
    Scenes::Define("Gallery", BuildGalleryScene);
    Scenes::Define("Debris", BuildDebrisScene);
    Scenes::Define("Workbench", BuildWorkbenchScene);

    DevArgs::Declare();
    Options::Offer({"simulate", "TIME", "plays that long without a picture, in seconds, and tells how it went",
                    "a time such as 3h, 90m or 600s, and a save behind it to begin there", SimulatedPlayer::Tell});
    Options::Offer({"sweep", "PART", "looks at every window in every language and on every screen for what nobody should see",
                    "\"all\" or words such as \"relics fr 2400x1080\"", Sweep::Tell});
    Options::Offer({"flashes", "PART", "plays every long moment and looks whether \"Reduce flashing\" keeps its word",
                    "\"all\" or words such as \"ascension late phone\"", FlashTour::Tell});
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
    Application::OnFreshStart(UiMotion::ResetStatics);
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
    Application::OnFreshStart([] { PotAscend::HoldAction = nullptr; });
    Application::OnFreshStart([] { UiFonts::QaTextStep.reset(); });
    Application::OnFreshStart(EndingSequence::ResetStatics);

    Application::BeforeFirstScene(GameSettings::ApplySavedOnBoot);
    Application::BeforeFirstScene(TimeDirector::Boot);
    Application::BeforeFirstScene(FieldScale::Init);
    Application::BeforeFirstScene(MobileRenderScale::Boot);
    Application::BeforeFirstScene(UiScale::Boot);
    Application::BeforeFirstScene(MusicDirector::Boot);
    Application::BeforeFirstScene(GameCursor::Boot);
    Application::BeforeFirstScene(TouchBrushes::Boot);
    Application::BeforeFirstScene(UiDragThreshold::Bootstrap);
    Application::BeforeFirstScene(Reading::Bootstrap);
    Application::BeforeFirstScene(FpsCounter::Bootstrap);
    Application::BeforeFirstScene(CutleryOutline::Boot);
    Application::BeforeFirstScene(CutleryShadow::Init);

    Application::AfterFirstScene(AppSwitchPause::Boot);
    Application::AfterFirstScene(TestRoom::Boot);
    Application::AfterFirstScene(OpenWorkbenchIfWanted);
    Application::AfterFirstScene(EffectsBootstrap::Init);
    Application::AfterFirstScene(BootLogo::Boot);
    Application::AfterFirstScene(FirstLanguagePicker::Init);
    Application::AfterFirstScene(PhotosensitivityNotice::Init);
    Application::AfterFirstScene(SurfaceTierPicker::Init);

    SaveStore::Boot();
    Application::OnQuitting.Add(PerfMarks::Report);
    StartScreens::OfferToScripts();
    ScriptedMoments::Offer();
    ScenePlayer::Offer();
    FirstUseWarmup::Done.Add(&TranscendCeremonySounds::Preload);

    // What scripted runs can tell of the game.
    Script::AddState("save", [](JsonWriter& writer) {
        if (SaveSystem::Instance) WriteRecord(writer, SaveSystem::Instance->Record());
        else writer.Null();
    });
    Script::AddState("cutlery", [](JsonWriter& writer) {  // where it stands, in pixels from the top left
        writer.BeginArray();
        for (const CutleryInstance* piece : CutleryInstance::Active) {
            if (!Camera::Main() || !piece->IsGrounded()) continue;
            const Vec2 at = Camera::Main()->WorldToScreen(piece->TopPoint());
            writer.BeginArray();
            writer.Value(at.x);
            writer.Value(float(Screen::Height()) - at.y);
            writer.EndArray();
        }
        writer.EndArray();
    });

    // A new system adds its lines here, without any order among those of one kind:
    //     Application::OnFreshStart(PlayLog::ResetStatics);       resets static state; tests run it before every case
    //     Application::BeforeFirstScene(UiScale::Boot);          once, before anything stands
    //     Application::AfterFirstScene(EffectsBootstrap::Init);  once, when the first scene stands
}

// A shader that was cut off. Whether a driver takes a whole one shows only later.
static bool IsCut(std::string_view shader) { return shader.empty() || std::ranges::count(shader, '{') != std::ranges::count(shader, '}'); }

std::string DamagedFile() {
    constexpr const char* Needed[] = {
#include "AssetFiles.inc"
    };
    for (const std::string file : Needed) {
        const std::string path = Assets::Root() + "/" + file;
        if (!Files::Exists(path) && !Files::FolderExists(path)) return file + " is missing";
        std::string text, error;
        if (file.ends_with(".glsl") && (!Files::Read(path, text) || IsCut(text))) return file;
        if (!file.ends_with(".json") || file.starts_with("Translations/")) continue;  // where a translation has a hole, English stands
        Json table;
        if (!Files::Read(path, text) || !table.Parse(text, error) || table.Root().Size() == 0) return file;
    }
    return RetiredNodes::Damaged();
}

} // namespace Marrowvane
