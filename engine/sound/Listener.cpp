#include "engine/core/Assets.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/core/Unloading.h"
#include "engine/sound/Driver.h"

#include <SDL.h>

#include <atomic>

namespace Engine {
namespace {

constexpr int Buffer = 512;  // frames at a time: about 11 ms

SDL_AudioDeviceID card = 0;
std::string cardName;
bool wanted = false;   // a run that wants to be heard
bool byHand = false;   // a test renders what it hears
bool paused = false;
std::atomic<bool> devicesChanged{false}, cardLost{false};

// The system's usual output; empty when it has no name for it.
std::string UsualCard() {
    char* name = nullptr;
    SDL_AudioSpec spec;
    if (SDL_GetDefaultAudioInfo(&name, &spec, 0) != 0 || !name) return {};
    std::string result = name;
    SDL_free(name);
    return result;
}

void Fill(void*, Uint8* bytes, int length) { SoundDriver::mixer.Mix(reinterpret_cast<float*>(bytes), length / int(2 * sizeof(float))); }

int SDLCALL Watch(void*, SDL_Event* event) {
    if (event->type != SDL_AUDIODEVICEADDED && event->type != SDL_AUDIODEVICEREMOVED) return 0;
    if (event->adevice.iscapture) return 0;
    if (event->type == SDL_AUDIODEVICEREMOVED && event->adevice.which == card) cardLost = true;
    devicesChanged = true;
    return 0;
}

bool OpenCard() {
    SDL_AudioSpec spec{};
    spec.freq = Mixer::Rate;
    spec.format = AUDIO_F32SYS;
    spec.channels = 2;
    spec.samples = Buffer;
    spec.callback = Fill;
    card = SDL_OpenAudioDevice(nullptr, 0, &spec, nullptr, 0);
    if (!card) return false;
    cardName = UsualCard();
    SDL_PauseAudioDevice(card, 0);
    return true;
}

void CloseCard() {
    if (card) SDL_CloseAudioDevice(card);
    card = 0;
}

void Advance() {
    SoundDriver::DirectAll();
    if (!card && !byHand) SoundDriver::mixer.Skip(double(Time::RealDelta()));
}

} // namespace

bool SoundDriver::Silent() { return card == 0; }

// What sounds goes on in the new output where it was: only the way out changes.
void SoundDriver::FollowDevices() {
    if (!wanted || !devicesChanged.exchange(false)) return;
    bool lost = cardLost.exchange(false), had = card != 0;
    if (had && !lost && UsualCard() == cardName) return;
    CloseCard();
    if (!OpenCard() && !had) return;
    Log::Info("[Sound] {}", card ? "the output changed" : "the output is gone; the game goes on in silence");
    Listener::OnOutputChanged(true);
}

namespace Listener {

Event<bool> OnOutputChanged;

void SetVolume(float volume) { SoundDriver::mixer.volume = volume > 0 ? volume : 0; }
float Volume() { return SoundDriver::mixer.volume; }
void SetPaused(bool pause) {
    if (std::exchange(paused, pause) != pause) SoundDriver::DirectAll();
}
bool Paused() { return paused; }
void SetReverb(const Reverb& reverb) { SoundDriver::mixer.SetReverb(reverb); }
Output Facts() { return {"Stereo", Mixer::Rate, Buffer}; }

void Open() {
    if (std::exchange(wanted, true)) return;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 || !OpenCard()) Log::Warning("[Sound] no output: {}. The game runs in silence.", SDL_GetError());
    SDL_AddEventWatch(Watch, nullptr);
}
void Close() {
    if (!std::exchange(wanted, false)) return;
    SDL_DelEventWatch(Watch, nullptr);
    CloseCard();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Install() {
    static bool installed = false;
    if (std::exchange(installed, true)) return;
    Assets::RegisterLoader(Clip::AssetType, SoundDriver::LoadClip);
    Assets::OnUnload.Add(SoundDriver::ForgetUnheard);
    Frame::PollInput.Add(SoundDriver::FollowDevices);
    Frame::BeforeCanvases.Add(Advance);
    SoundDriver::OfferRecorder();
    Application::OnFreshStart([] {
        byHand = paused = false;
        SetVolume(1);
        if (!card) SoundDriver::mixer.Restart();
    });
}

std::vector<float> Render(int samples) {
    byHand = true;
    SoundDriver::DirectAll();
    for (Voice& voice : SoundDriver::mixer.voices)
        if (voice.state == Voice::State::Playing && !voice.clip->Decode()) voice.clip->state = Clip::State::Failed;
    std::vector<float> heard(std::size_t(std::max(samples, 0)) * 2);
    constexpr int Some = 4096;  // long clips are decoded on the way
    for (int done = 0; !card && done < samples; done += Some) {
        SoundDriver::FeedStreams(true);
        SoundDriver::mixer.Mix(heard.data() + 2 * done, std::min(Some, samples - done));
    }
    return heard;
}

} // namespace Listener
} // namespace Engine
