/*
 * Plays the end of a run as a sequence timed by its own real-time clock. Play pauses the game and
 * starts Prepare, which takes the picture and builds capture, fabric and stage; only then does the
 * clock start. From there Update compares the clock with fixed times to play sounds, end the run
 * through onWipe, open what follows through onDone, show the banner and finally call Finish. A
 * press can bring the curtain forward. Separately, OnEnterGame and LateUpdate time the landing of
 * the new run's cutlery.
 */
#include "ascension/ceremony/AscensionCeremony.h"

#include "engine/core/Preferences.h"
#include "engine/picture/Drawing.h"
#include "engine/sound/Sound.h"
#include "ascension/ceremony/AscendCapture.h"
#include "ascension/ceremony/AscendStage.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "audio/AudioPool.h"
#include "bonus/CrepeSlam.h"
#include "bonus/FlipSword.h"
#include "bonus/HotTime.h"
#include "companion/DiVirDialog.h"
#include "cutlery/CutleryInstance.h"
#include "effects/ImpactFx.h"
#include "effects/LevelBurstFx.h"
#include "effects/NumberPopup.h"
#include "effects/ScreenFx.h"
#include "effects/SurfaceDebris.h"
#include "garden/Garden.h"
#include "garden/GardenFieldFx.h"
#include "garden/GardenView.h"
#include "input/GameCursor.h"
#include "input/TouchBrushes.h"
#include "input/TouchHaptics.h"
#include "landing/LandingSpecials.h"
#include "landing/ProjectileFx.h"
#include "pickups/PickupSystem.h"
#include "platform/TimeDirector.h"
#include "progression/TranscendSystem.h"
#include "relics/RelicCeremony.h"
#include "run/AscensionSystem.h"
#include "text/Loc.h"
#include "text/NumberFormat.h"
#include "toys/VoidRift.h"
#include "toys/VoidToys.h"
#include "transcend/TranscendStash.h"

namespace Marrowvane {

namespace {

constexpr const char* SeenKey = "fx.ascendSeen";
constexpr float LongestStep = 0.1f;  // so that a long frame doesn't skip a part of it
constexpr float WarmWindowAt = AscendTimes::Dark + 0.35f, BannerAfter = 0.8f;
constexpr float SkipFrom = 0.15f, SkippedCurtain = 0.75f, SkipFade = 0.12f;

// With the times at which those after the first begin; the last one only sounds after a skip.
constexpr const char* StemNames[] = {"ascend_intro", "ascend_suck", "ascend_burst", "ascend_curtain", "ascend_curtain_fast"};
// Indexed by Stem and in rising order, as StepSounds plays them one after another. FastCurtain has
// no entry, and the loop there stops before it.
constexpr float StemTimes[] = {0, AscendTimes::Suck, AscendTimes::Dark, AscendTimes::Curtain};

template <class System> void Clear(void (System::*clear)()) {
    if (System* system = System::Instance) (system->*clear)();
}

// The function is emptied before it is called, so a second request, even from within it, finds
// nothing to do. That lets Update, Reveal and PrepareFailed ask for the same callback without
// knowing who came first.
void CallOnce(std::function<void()>& call) {
    if (const auto taken = std::exchange(call, nullptr)) taken();
}

} // namespace

AscensionCeremony::AscensionCeremony() = default;
AscensionCeremony::~AscensionCeremony() = default;

void AscensionCeremony::Created() {
    Instance = this;
    AscensionSystem::OnEnterGame.Add(this, &AscensionCeremony::OnEnterGame);
    for (std::size_t i = 0; i < stems.size(); ++i) stems[i] = AudioPool::Sfx(StemNames[i]);
}

void AscensionCeremony::Destroyed() {
    // No further Update will call Finish, so the pause and the hidden cursor, which reach beyond
    // this object, are given back here.
    if (Playing) {
        TimeDirector::Resume(this);
        GameCursor::Hidden = false;
    }
    Teardown();
}

// --- The beginning ---

void AscensionCeremony::Play(std::function<void()> wipe, std::function<void()> done) {
    if (Playing) return;
    Playing = true;
    clockOn = revealed = bannerShown = skipped = buzzed = windowWarmed = false;
    clock = 0;
    curtain = {};
    nextStem = Stem::Suck;
    onWipe = std::move(wipe);
    onDone = std::move(done);
    canSkip = Preferences::GetInt(SeenKey) == 1;
    TimeDirector::Pause(this);
    ClearField();
    DiVirDialog::Hide();
    GameCursor::Hidden = true;  // it isn't part of the table
    Picture::CaptureTo([self = Ref(this)](Texture* picture) {
        // Ownership is taken before self is checked, so the picture has an owner even if the
        // ceremony is gone by then.
        Owned<Texture> taken = picture;
        if (self) self->frame = std::move(taken);
    });
    StartRoutine(Prepare());
}

void AscensionCeremony::ClearField() {
    Clear(&NumberPopup::ClearNow);
    Clear(&ImpactFx::ClearNow);
    Clear(&SurfaceDebris::ClearNow);
    Clear(&ProjectileFx::ClearNow);
    Clear(&HotTime::ClearNow);
    Clear(&FlipSword::ClearNow);
    Clear(&LandingSpecials::ClearNow);
    Clear(&VoidRift::ClearNow);
    VoidToys::ClearAllNow();
    Clear(&CrepeSlam::ClearNow);
    Clear(&GardenFieldFx::ClearNow);
    Clear(&GardenView::ClearTransient);
    Clear(&Garden::ClearNow);
    Clear(&PickupSystem::FlushJam);
    Clear(&PickupSystem::DiscardGold);
    Clear(&PickupSystem::DiscardSeeds);
    Clear(&RelicCeremony::CompleteNow);
}

Routine AscensionCeremony::Prepare() {
    try {
        co_await EndOfFrame();
        GameCursor::Hidden = false;
        capture = std::make_unique<AscendCapture>();
        capture->Take(frame.Release());
        Picture::ShowAgain();
        co_await NextFrame();
        co_await EndOfFrame();
        TranscendStash::KeepWorld(capture->cover);
        capture->Finish();
        fabric = AscendFabric::Create(*capture);
        stage = std::make_unique<AscendStage>(*capture, fabric.get(), [this] { OnPress(); });
    } catch (const std::exception& error) {
        PrepareFailed(error);
        co_return;
    }
    co_await NextFrame();
    clockOn = true;
    stage->Draw(0, curtain, revealed);
    PlayStem(Stem::Intro, 0);
}

// Without its picture the run ends all the same.
void AscensionCeremony::PrepareFailed(const std::exception& error) {
    Log::Exception(error);
    Teardown();
    CallOnce(onWipe);
    // Comes between the two callbacks, so that Playing is false and this pause released when
    // onDone opens what follows.
    Finish();
    CallOnce(onDone);
}

// --- A frame ---

void AscensionCeremony::Update() {
    if (!clockOn) return;
    clock += Time::RealStep(LongestStep);
    StepSounds();
    if (clock >= AscendTimes::Dark) CallOnce(onWipe);
    if (!windowWarmed && clock >= WarmWindowAt && SkillTreeWindow::Instance) {
        windowWarmed = true;
        SkillTreeWindow::Instance->Prewarm();
    }
    if (!revealed && curtain.Closed(clock)) Reveal();
    if (revealed && !bannerShown && clock >= revealAt + BannerAfter) {
        bannerShown = true;
        ShowBanner();
    }
    stage->Draw(clock, curtain, revealed);
    // Finish destroys the stage, so the last Draw has to come before it.
    if (revealed && curtain.Over(clock)) Finish();
}

void AscensionCeremony::StepSounds() {
    // A loop, since one step may pass more than one of these times. A stem starts as far in as the
    // clock is past its time: 0.04 seconds late means 0.04 seconds into the clip, which keeps
    // sound and picture together.
    while (nextStem < Stem::FastCurtain && clock >= StemTimes[std::size_t(nextStem)]) {
        PlayStem(nextStem, clock - StemTimes[std::size_t(nextStem)]);
        nextStem = Stem(int(nextStem) + 1);
    }
    if (buzzed || skipped || clock < AscendTimes::Burst || !TouchBrushes::Active()) return;
    buzzed = true;
    TouchHaptics::Event(HapticEvent::AscendBurst);
}

// After an early skip the curtain can close before the clock reaches Dark, so onWipe is called
// here if it is still due, and always ahead of onDone. revealed is set before onDone, so
// Covering() is already false when what comes next opens.
void AscensionCeremony::Reveal() {
    CallOnce(onWipe);
    revealAt = clock;
    revealed = true;
    stage->Uncover();
    CallOnce(onDone);
}

void AscensionCeremony::ShowBanner() const {
    const AscensionSystem* run = AscensionSystem::Instance;
    if (!ScreenFx::Instance || !run) return;
    const bool first = run->TotalAscensions() == 1 && TranscendSystem::Count() == 0;
    const std::string jam = NumberFormat::Short(double(run->Jam()));
    ScreenFx::Instance->ShowBanner(first ? Loc::T("ascend.title.first") : Loc::F("ascend.title.nth", run->TotalAscensions()),
                                   run->LastWallJam() < 1 ? Loc::F("ascend.sub.jam", jam)
                                                          : Loc::F("ascend.sub.jam_wall", jam, NumberFormat::Short(double(run->LastWallJam()))),
                                   BannerPriority::Ascension, Topic::FreshJam);
}

void AscensionCeremony::OnPress() {
    const double sincePress = Time::Real() - Pointers::PressTime();
    // What counts is the clock at which the press began: at clock 0.3, a press that began 0.2
    // seconds ago gives 0.1, less than SkipFrom, and is ignored. So a press from before the
    // ceremony doesn't skip it. Nor does one after the curtain's start.
    if (!clockOn || !canSkip || revealed || double(clock) - sincePress < SkipFrom || clock >= curtain.start) return;
    curtain = {clock, SkippedCurtain};
    skipped = true;
    // The fades start before the new stem plays, or it would be faded as well. Setting nextStem to
    // FastCurtain then ends the loop in StepSounds, so the usual stems no longer begin.
    FadeAllVoices(SkipFade);
    nextStem = Stem::FastCurtain;
    PlayStem(Stem::FastCurtain, 0);
}

// Game time stands still all the same: the ended run holds it until the next one begins.
void AscensionCeremony::Finish() {
    Playing = clockOn = false;
    TimeDirector::Resume(this);
    Preferences::SetInt(SeenKey, 1);
    Preferences::Flush();
    Teardown();
}

void AscensionCeremony::Teardown() {
    // The stage goes first, as it was built with a bare pointer to the fabric and a reference to
    // the capture.
    stage.reset();
    fabric.reset();
    capture.reset();
    frame.Reset();
}

// --- Sounds ---

void AscensionCeremony::PlayStem(Stem stem, float offset) {
    Clip* clip = stems[std::size_t(stem)];
    if (!clip || offset >= clip->Length()) return;
    // The four voices take turns, so a stem can go on sounding under the next ones; a fifth takes
    // the first voice again and stops what it played.
    auto& voice = voices[nextVoice];
    nextVoice = (nextVoice + 1) % voices.size();
    if (!voice) {
        voice = GetNode().Add<SoundSource>();
        voice->priority = 0;
        voice->ignoresListenerPause = voice->ignoresEffects = true;
    }
    voice->Stop();
    voice->clip = clip;
    voice->volume = GameSettings::SfxVolume();
    voice->SetPosition(Clamp(double(offset), 0.0, double(clip->Length()) - 0.01));
    voice->Play();
}

void AscensionCeremony::FadeAllVoices(float seconds) {
    for (const auto& voice : voices)
        if (voice && voice->IsPlaying()) StartRoutine(FadeOut(voice, seconds));
}

// A voice that plays something else by then is left alone.
Routine AscensionCeremony::FadeOut(Ref<SoundSource> voice, float seconds) {
    const float volume = voice->volume;
    const Ref<Clip> clip = voice->clip;
    const auto same = [&] { return voice && voice->clip == clip; };
    for (float t = 0; t < seconds && same() && voice->IsPlaying();) {
        co_await NextFrame();
        t += Time::RealDelta();
        // Reckoned from the volume at the start, not the present one, so frame lengths don't bend
        // the fade: after 0.06 of 0.12 seconds, half is left.
        if (same()) voice->volume = volume * (1 - Clamp01(t / seconds));
    }
    if (same()) voice->Stop();
}

// --- The new run ---

void AscensionCeremony::OnEnterGame() {
    // The slowest piece sets the one landing for all: drops of 0.5 and 0.8 seconds give 0.8.
    // Without cutlery it stays 0, and no landing is set.
    float longest = 0;
    for (CutleryInstance* piece : CutleryInstance::Active) {
        piece->BeginDropIn();
        longest = std::max(longest, piece->DropSeconds());
    }
    newRunLandsAt.reset();
    if (longest > 0) newRunLandsAt = Time::Now() + double(longest);
}

void AscensionCeremony::LateUpdate() {
    if (!newRunLandsAt || Time::Now() < *newRunLandsAt) return;
    newRunLandsAt.reset();
    LandNewRun();
}

void AscensionCeremony::LandNewRun() const {
    if (LevelBurstFx::Instance) LevelBurstFx::Instance->Shake(0.14f, 0.3f, FxWeight::Essential);
    if (AudioPool::Instance) AudioPool::Instance->PlayHeavyHit(0.8f);
    // Reduced flashing only takes away the white impacts; the shake and the sound above remain.
    if (GameSettings::ReduceFlashing() || !ImpactFx::Instance) return;
    for (const CutleryInstance* piece : CutleryInstance::Active) ImpactFx::Instance->Emit(piece->GroundPoint(), 1, Color::White(), Color::White());
}

} // namespace Marrowvane
