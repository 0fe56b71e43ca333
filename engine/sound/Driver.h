#pragma once
// What the parts of engine/sound share.

#include "engine/sound/Mixer.h"
#include "engine/sound/Sound.h"

namespace Engine {

struct SoundDriver {
    static Mixer mixer;

    // Voices by their handle; 0 is none, and one that ended is none too (Source.cpp).
    static int Start(SoundSource& source, Clip& clip, bool oneShot, double position, float volume);
    static Voice* Find(int handle);
    static void End(int handle);

    // Tells a voice what its source wants of it now (Source.cpp).
    static void Direct(Voice& voice);
    static void DirectAll();
    static void FeedStreams(bool now);

    // The output (Listener.cpp). Without one the frames move the voices on.
    static bool Silent();
    static void FollowDevices();

    // Clips (Clip.cpp).
    static Object* LoadClip(const std::string& path);
    static void ForgetUnheard();  // samples, when memory is short

    static void OfferRecorder();  // to scripted runs (Recorder.cpp)
};

} // namespace Engine
