#pragma once
#include "engine/sound/Sound.h"
#include "game/Engine.h"

namespace Marrowvane {

// The interface's own sounds. In the game they go through the sound pool; elsewhere a small player of their own plays them.
// A click is played at the end of the frame, and only when nothing more telling sounded in it.
struct UiSfx {
    static constexpr float ClickVolume = 0.4f, WindowVolume = 0.5f, ToggleVolume = 0.4f, HamsterPetVolume = 0.28f;

    static void Prewarm();
    static void RequestClick();
    static void WindowOpen();
    static void Toggle(bool on);
    static void HamsterPet();
    static void Play(Clip* clip, float volume, float pitch = 1, bool force = false);

    class Player;
};

class UiSfx::Player final : public Component {
public:
    static inline Ref<Player> Instance;
    static Player* Get();

    Ref<Clip> click, window, toggleOn, toggleOff;
    Owned<Clip> hamsterPet;

    void PlayPitched(Clip* clip, float volume, float pitch);
    void Play(Clip* clip, float volume) { PlayPitched(clip, volume, 1); }
    void PlayResult(Clip* clip, float volume);
    void RequestClick() { clickFrame = Time::Frame(); }

    void Created() override;
    void LateUpdate() override;

private:
    std::int64_t clickFrame = -1, resultFrame = -1;
    Ref<SoundSource> source;
};

} // namespace Marrowvane
