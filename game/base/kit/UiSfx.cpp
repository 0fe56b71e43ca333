/*
 * Routes the interface's sounds to the pool if one is set, and otherwise to a player created on
 * first use. That player plays results such as a toggle at once and notes their frame, while a
 * click only leaves its frame number for LateUpdate to judge.
 */
#include "kit/UiSfx.h"

#include "engine/core/Assets.h"
#include "platform/GameSettings.h"
#include "platform/ProceduralClips.h"

namespace Marrowvane {

class UiSfx::Player final : public Voice {
public:
    static inline Ref<Player> Instance;

    void RequestClick() override { clickFrame = Time::Frame(); }
    void PlayWindowOpen() override { PlayResult(window, WindowVolume); }
    void PlayToggle(bool on) override { PlayResult(on ? toggleOn : toggleOff, ToggleVolume); }
    void PlayHamsterPet() override { PlayResult(hamsterPet, HamsterPetVolume); }
    void PlayClip(Clip* clip, float volume, float pitch, bool) override;

    void Created() override;
    void LateUpdate() override;

private:
    static Clip* Load(std::string_view name);
    void PlayResult(Clip* clip, float volume);

    Ref<Clip> click, window, toggleOn, toggleOff;
    // Made by code, so the player owns it; the other clips are assets it only refers to.
    Owned<Clip> hamsterPet;
    std::int64_t clickFrame = -1, resultFrame = -1;
    Ref<SoundSource> source;
};

UiSfx::Voice& UiSfx::Current() {
    if (Pool) return *Pool;
    // Created stores the new player in Instance, where later calls find it.
    return Player::Instance ? *Player::Instance : *Node::Create("UiSfx")->Add<Player>();
}

Clip* UiSfx::Player::Load(std::string_view name) {
    Clip* clip = Assets::Load<Clip>(fmt::format("Sfx/{}", name));
    if (clip) clip->LoadNow();
    return clip;
}

void UiSfx::Player::Created() {
    Instance = this;
    source = GetNode().Add<SoundSource>();
    click = Load("click");
    window = Load("window_open");
    toggleOn = Load("toggle_on");
    toggleOff = Load("toggle_off");
    hamsterPet = ProceduralClips::HamsterPet();
}

// Doesn't mark the frame as PlayResult does, so a clip played directly leaves a requested click
// standing. The last argument has no effect here.
void UiSfx::Player::PlayClip(Clip* clip, float volume, float pitch, bool) {
    if (!clip || !source) return;
    source->pitch = pitch;
    source->volume = GameSettings::SfxVolume();
    source->PlayOneShot(clip, volume);
}

void UiSfx::Player::PlayResult(Clip* clip, float volume) {
    resultFrame = Time::Frame();
    PlayClip(clip, volume, 1, false);
}

void UiSfx::Player::LateUpdate() {
    // Several requests in one frame make one click, and a request from an earlier frame is not
    // played.
    if (clickFrame != Time::Frame()) return;
    clickFrame = -1;
    if (resultFrame != Time::Frame()) PlayClip(click, ClickVolume, 1, false);
}

} // namespace Marrowvane
