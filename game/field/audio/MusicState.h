#pragma once

#include "Engine.h"

namespace Marrowvane {

// What the music may be for. The numbers from 0 on are also those of the tracks.
enum class MusicRole { Silent = -1, Title, Field, Shop, Honey, Crepe, Ending };
constexpr int MusicTracks = 6;

// The rules of the music, without any state.
struct MusicState {
    static constexpr float EndingFadeSeconds = 1.2f;

    // What is going on, as far as the music cares.
    struct Facts {
        bool title = false, gameplay = false, ceremonyBlocks = false, shopping = false, paused = false;
        bool honey = false, crepe = false, ending = false;
    };
    static MusicRole Resolve(const Facts& now, MusicRole previous);
    static float TransitionSeconds(MusicRole previous, MusicRole next, bool shopping, bool homeward);
    // The weight of a track on its way; equal in power, or linear when silence is at one end.
    static float Blend(float from, float to, float progress, bool silent);
    static float OverlapGain(float weightSum) { return 1 / std::max(weightSum, 1.f); }

    static bool IsEvent(MusicRole role) { return role == MusicRole::Honey || role == MusicRole::Crepe; }
    static bool IsGameplay(MusicRole role) { return role == MusicRole::Field || IsEvent(role); }
    static float Db(float db) { return std::pow(10.f, db / 20); }
};

} // namespace Marrowvane
