/*
 * Plays interface sounds through AudioPool when it exists and otherwise through a Player component
 * made on first use. The pool is looked up again at each call, so sounds move over to it once it
 * is there. The player holds a click back until LateUpdate and drops it if PlayResult ran in the
 * same frame, in whichever order the two came.
 */
#include "game/ui/kit/UiSfx.h"

#include "game/platform/GameSettings.h"
#include "game/platform/audio/AudioPool.h"
#include "game/platform/audio/ProceduralClips.h"

namespace Marrowvane {

void UiSfx::Prewarm() {
    if (!AudioPool::Instance) Player::Get();
}

void UiSfx::RequestClick() {
    if (AudioPool::Instance) AudioPool::Instance->RequestClick();
    else Player::Get()->RequestClick();
}

void UiSfx::WindowOpen() {
    if (AudioPool::Instance) AudioPool::Instance->PlayWindowOpen();
    else Player::Get()->PlayResult(Player::Get()->window, WindowVolume);
}

void UiSfx::Toggle(bool on) {
    if (AudioPool::Instance) AudioPool::Instance->PlayToggle(on);
    else Player::Get()->PlayResult(on ? Player::Get()->toggleOn : Player::Get()->toggleOff, ToggleVolume);
}

void UiSfx::HamsterPet() {
    Player* player = Player::Get();
    // The player is needed even beside the pool, since it owns the generated clip.
    if (!AudioPool::Instance) return player->PlayResult(player->hamsterPet, HamsterPetVolume);
    AudioPool::Instance->MarkButtonResult();
    AudioPool::Instance->Play(player->hamsterPet, HamsterPetVolume, AudioPool::Channel::UI);
}

void UiSfx::Play(Clip* clip, float volume, float pitch, bool force) {
    if (!clip) return;
    if (AudioPool::Instance) AudioPool::Instance->Play(clip, volume, AudioPool::Channel::UI, pitch, false, force);
    else Player::Get()->PlayPitched(clip, volume, pitch);
}

UiSfx::Player* UiSfx::Player::Get() { return Instance ? Instance.Get() : Node::Create("UiSfx")->Add<Player>(); }

void UiSfx::Player::Created() {
    // From here on Get returns this player instead of making another.
    Instance = this;
    source = GetNode().Add<SoundSource>();
    click = AudioPool::Sfx("click");
    window = AudioPool::Sfx("window_open");
    toggleOn = AudioPool::Sfx("toggle_on");
    toggleOff = AudioPool::Sfx("toggle_off");
    hamsterPet = ProceduralClips::HamsterPet();
}

void UiSfx::Player::PlayPitched(Clip* clip, float volume, float pitch) {
    if (!clip || !source) return;
    source->pitch = pitch;
    source->volume = GameSettings::SfxVolume();
    source->PlayOneShot(clip, volume);
}

void UiSfx::Player::PlayResult(Clip* clip, float volume) {
    resultFrame = Time::Frame();
    Play(clip, volume);
}

void UiSfx::Player::LateUpdate() {
    if (clickFrame != Time::Frame()) return;
    clickFrame = -1;
    // With a toggle and a click both in frame 100 the numbers match and only the toggle sounds; a
    // click alone in frame 101 plays.
    if (resultFrame != Time::Frame()) Play(click, ClickVolume);
}

} // namespace Marrowvane
