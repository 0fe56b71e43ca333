#pragma once
#include "engine/sound/Sound.h"
#include "Engine.h"

namespace Marrowvane {

// The interface's own sounds. In the game they go through the sound pool; elsewhere a small player of their own plays them.
// A click is played at the end of the frame, and only when nothing more telling sounded in it.
struct UiSfx {
    static constexpr float ClickVolume = 0.4f, WindowVolume = 0.5f, ToggleVolume = 0.4f, HamsterPetVolume = 0.28f;

    // Who can play them.
    class Voice : public Component {
    public:
        virtual void RequestClick() = 0;
        virtual void PlayWindowOpen() = 0;
        virtual void PlayToggle(bool on) = 0;
        virtual void PlayHamsterPet() = 0;
        virtual void PlayClip(Clip* clip, float volume, float pitch, bool force) = 0;
    };
    static inline Ref<Voice> Pool;  // the game's sound pool, where there is one

    static void Prewarm() { Current(); }
    static void RequestClick() { Current().RequestClick(); }
    static void WindowOpen() { Current().PlayWindowOpen(); }
    static void Toggle(bool on) { Current().PlayToggle(on); }
    static void HamsterPet() { Current().PlayHamsterPet(); }
    static void Play(Clip* clip, float volume, float pitch = 1, bool force = false) { if (clip) Current().PlayClip(clip, volume, pitch, force); }

private:
    class Player;
    static Voice& Current();
};

} // namespace Marrowvane
