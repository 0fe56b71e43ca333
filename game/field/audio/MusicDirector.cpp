#include "audio/MusicDirector.h"

#include "engine/core/Assets.h"
#include "engine/core/Scene.h"
#include "Scenes.h"
#include "bonus/CrepeDimension.h"
#include "bonus/HotTime.h"
#include "persistence/PlayLog.h"
#include "platform/AudioMute.h"
#include "platform/Moment.h"
#include "platform/Platform.h"
#include "platform/TimeDirector.h"
#include "run/AscensionSystem.h"
#include "run/Homeward.h"

namespace Marrowvane {
namespace {

constexpr const char* Paths[MusicTracks] = {"Music/title", "Music/field", "Music/shop", "Music/honey", "Music/crepe", "Music/ending"};
constexpr float Match[MusicTracks] = {0.740982f, 0.408987f, 0.466827f, 0.376911f, 0.358185f, 0.358797f};  // levels the masters
constexpr int Priority = 32;
constexpr float Unheard = 0.0001f, OpenCutoff = 22000, BusyCutoff = 14000;
constexpr float PrologueEntrySeconds = 0.35f, FocusIn = 0.6f, FocusOut = 0.2f, LongestStep = 0.1f;

} // namespace

float MusicDirector::EndingMusicVolume() { return std::max(GameSettings::MusicVolume(), GameSettings::SfxVolume()); }

void MusicDirector::Boot() {
    if (!Instance) Node::Create("[Audio] Music")->Add<MusicDirector>();
}

void MusicDirector::Created() {
    if (Instance && Instance != this) return Destroy(&GetNode());
    Instance = this;
    GetNode().KeepOverLoads();
    musicVolume = GameSettings::MusicVolume();
    endingVolume = EndingMusicVolume();
    for (int i = 0; i < MusicTracks; ++i) {
        auto* source = Node::Create(Paths[i], &GetNode())->Add<SoundSource>();
        source->loop = true;
        source->priority = Priority;
        source->ignoresListenerPause = true;
        source->volume = 0;
        source->lowPassOn = true;
        source->clip = Assets::Load<Clip>(Paths[i]);
        if (!source->clip) Log::Error("[Music] Missing selected track: {}", Paths[i]);
        tracks[std::size_t(i)].source = source;
    }
    Scenes::OnLoaded.Add(this, &MusicDirector::SceneLoaded);
    Listener::OnOutputChanged.Add(this, &MusicDirector::OutputChanged);
}

void MusicDirector::Destroyed() {
    if (Instance == this) Instance = nullptr;
}

void MusicDirector::SceneLoaded(Scene*) {
    titleScene = Scenes::Active()->name == TitleScene;
    gameplayScene = IsGameplayScene(Scenes::Active());
    honeyWas = crepeWas = prologueWasHeld = endingWas = false;
    ClearDucks();
    emitted = activityAge = activity = 0;
}

// What was heard goes on at its place, and fades in again.
void MusicDirector::OutputChanged(bool deviceChanged) {
    if (Platform::IsMobile()) {
        PlayLog::RecordEvent("audio.configChanged", deviceChanged ? 1 : 0);
        if (deviceChanged) AudioMute::HoldForRoute();
    }
    for (Track& track : tracks) {
        if (track.running) track.position = track.source->SamplePosition();
        track.source->Stop();
        track.started = track.running = false;
    }
    focusGain = 0;
}

void MusicDirector::Duck(Cue cue, float depthDb, float holdSeconds) {
    if (!Instance || !Instance->focused || Instance->appPaused || GameSettings::SfxVolume() <= 0 || AudioMute::IsMuted()) return;
    double& end = Instance->cueEnd[std::size_t(cue)];
    end = std::max(end, Time::Real() + double(holdSeconds));
    Instance->cueDepth[std::size_t(cue)] = MusicState::Db(depthDb);
}

void MusicDirector::ReportSfx(AudioPool::Channel channel, float volume) {
    if (channel != AudioPool::Channel::Landing && channel != AudioPool::Channel::Kill) return;
    if (Instance && MusicState::IsGameplay(Instance->role) && Instance->focused && !Instance->appPaused) Instance->emitted += Clamp01(volume);
}

void MusicDirector::LateUpdate() {
    const float dt = Time::RealStep(LongestStep);
    ChooseRole();
    FollowFocus(dt);
    MeasureActivity(dt);
    FollowDucks(dt);
    FollowContext(dt);
    PlayTracks(dt);
}

void MusicDirector::ChooseRole() {
    const bool prologueHeld = gameplayScene && Moment::Is(Moment::BeforeFirstHop);
    const bool prologueEnds = prologueWasHeld && !prologueHeld;
    blocked = Moment::Is(Moment::AscensionCovers) || Moment::Is(Moment::VoidHushesMusic) || Homeward::SilencesMusic() || prologueHeld;
    const MusicState::Facts now{
        .title = titleScene && !Moment::Is(Moment::BootLogo),
        .gameplay = gameplayScene,
        .ceremonyBlocks = blocked,
        .shopping = AscensionSystem::Instance && AscensionSystem::Instance->AwaitingReentry(),
        .paused = TimeDirector::IsPaused(),
        .honey = gameplayScene && HotTime::Active(),
        .crepe = gameplayScene && CrepeDimension::Active(),
        .ending = gameplayScene && Moment::Is(Moment::EndingMusic),
    };

    // What begins anew begins at its beginning.
    if (now.honey && !honeyWas) RestartIfQuiet(MusicRole::Honey);
    if (now.crepe && !crepeWas) RestartIfQuiet(MusicRole::Crepe);
    if (now.ending && !endingWas) RestartIfQuiet(MusicRole::Ending);
    if (prologueEnds) RestartIfQuiet(MusicRole::Field);
    honeyWas = now.honey;
    crepeWas = now.crepe;
    endingWas = now.ending;
    prologueWasHeld = prologueHeld;

    const MusicRole next = MusicState::Resolve(now, role);
    Transition(next, prologueEnds ? PrologueEntrySeconds : MusicState::TransitionSeconds(role, next, now.shopping, Homeward::SilencesMusic()));
}

void MusicDirector::Transition(MusicRole next, float seconds) {
    if (next == role) return;
    role = next;
    fadeAge = 0;
    fadeDuration = seconds;
    float power = 0;
    for (Track& track : tracks) {
        track.from = track.weight;
        power += track.weight * track.weight;
    }
    silentFade = power < 0.001f || next == MusicRole::Silent;
    if (next != MusicRole::Silent) return;
    ClearDucks();
    activity = emitted = 0;
}

// In the background the music fades out, and then stands still.
void MusicDirector::FollowFocus(float dt) {
    if (focused && !appPaused) {
        suspended = false;
        focusGain = MoveTowards(focusGain, 1, dt / FocusIn);
    } else {
        focusGain = MoveTowards(focusGain, 0, dt / FocusOut);
        if (focusGain <= 0 && !suspended) {
            for (Track& track : tracks) PauseTrack(track);
            suspended = true;
            ClearDucks();
        }
    }
    if (!suspended) fadeAge += dt;
}

void MusicDirector::MeasureActivity(float dt) {
    constexpr float Every = 0.5f;
    activityAge += dt;
    if (activityAge < Every) return;
    const float rate = focused && MusicState::IsGameplay(role) ? emitted / activityAge : 0;
    activity = Approach(activity, rate, activityAge, 2);
    emitted = activityAge = 0;
}

void MusicDirector::FollowDucks(float dt) {
    float deepest = 1;
    for (std::size_t i = 0; i < cueEnd.size(); ++i) if (cueEnd[i] > Time::Real()) deepest = std::min(deepest, cueDepth[i]);
    duckGain = Approach(duckGain, deepest, dt, deepest < duckGain ? 0.025f : 0.4f);
}

// Behind busy play, windows and a pause the music is softer and darker.
void MusicDirector::FollowContext(float dt) {
    constexpr float CalmActivity = 3, BusyMore = 6;
    float db = 0, wanted = OpenCutoff;
    if (MusicState::IsGameplay(role)) {
        const float busy = Clamp01((activity - CalmActivity) / BusyMore);
        db = -2 * busy;
        if (role == MusicRole::Honey) db -= 1;
        if (role == MusicRole::Crepe) db -= 1.5f;
        if (Moment::Is(Moment::Tree) || Moment::Is(Moment::Relics)) db -= 3;
        wanted = Lerp(OpenCutoff, BusyCutoff, busy);
    }
    const bool shopping = AscensionSystem::Instance && AscensionSystem::Instance->AwaitingReentry();
    if (gameplayScene && !blocked && (Moment::Is(Moment::Pause) || (TimeDirector::IsPaused() && !shopping))) db -= 6;
    contextGain = Approach(contextGain, MusicState::Db(db), dt, 0.6f);
    cutoff = Approach(cutoff, wanted, dt, 0.35f);
}

void MusicDirector::PlayTracks(float dt) {
    musicVolume = Approach(musicVolume, GameSettings::MusicVolume(), dt, 0.12f);
    endingVolume = Approach(endingVolume, EndingMusicVolume(), dt, 0.12f);
    float sum = 0;
    for (int i = 0; i < MusicTracks; ++i) {
        Track& track = tracks[std::size_t(i)];
        track.weight = MusicState::Blend(track.from, int(role) == i ? 1 : 0, fadeDuration > 0 ? fadeAge / fadeDuration : 1, silentFade);
        sum += track.weight;
    }
    const float all = focusGain * duckGain * contextGain * MusicState::OverlapGain(sum);
    for (int i = 0; i < MusicTracks; ++i) {
        Track& track = tracks[std::size_t(i)];
        if (track.weight <= Unheard) PauseTrack(track);
        else if (!suspended) ResumeTrack(track);
        if (track.running) track.position = track.source->SamplePosition();
        track.source->volume = all * (MusicRole(i) == MusicRole::Ending ? endingVolume : musicVolume) * track.weight * Match[i];
        track.source->lowPassCutoff = cutoff;
    }
}

void MusicDirector::RestartIfQuiet(MusicRole which) {
    Track& track = TrackOf(which);
    if (track.weight > Unheard) return;
    track.source->Stop();
    track.started = track.running = false;
    track.position = 0;
}

void MusicDirector::ResumeTrack(Track& track) {
    Clip* clip = track.source->clip;
    if (track.running || !clip) return;
    clip->LoadNow();
    if (clip->LoadState() == Clip::State::Loading) return;
    if (track.started) {
        track.source->Resume();
    } else {
        track.source->SetSamplePosition(Clamp(track.position, 0, std::max(clip->Samples() - 1, 0)));
        track.source->Play();
    }
    track.started = track.running = true;
}

void MusicDirector::PauseTrack(Track& track) {
    if (!track.running) return;
    track.position = track.source->SamplePosition();
    track.source->Pause();
    track.running = false;
}

} // namespace Marrowvane
