#pragma once
#include "engine/sound/Sound.h"
#include "Engine.h"

#include <vector>

namespace Marrowvane {

class CutleryInstance;
class HomewardVeil;

// A sound of the way home. When many things happen at once, it is heard once.
class HomewardSound {
public:
    HomewardSound(Clip* (*make)(float), float length, float volume) : make(make), length(length), volume(volume) {}
    void Play(float pitch = 1);

private:
    Clip* (*make)(float);
    float length, volume;
    Owned<Clip> clip;  // made when it is first heard
    double last = Time::LongAgo;
};

// Pieces that say goodbye: each rises out of the fruit into the light, hovers, and dissolves into specks.
class HomewardFarewell {
public:
    static constexpr float RiseSeconds = 1, HoverSeconds = 0.2f, GoneSeconds = 0.8f;

    explicit HomewardFarewell(const HomewardVeil& veil);  // over the field
    // One after the other, the nearest to a point first.
    void Send(std::vector<Ref<CutleryInstance>> batch, Vec2 from);
    void Tick(float progress);  // of the whole way home: later ones sound deeper

private:
    struct Leaver {
        Ref<CutleryInstance> piece;
        double start;
        int specks, thrown = 0;
        bool lifted = false, scattered = false;
    };
    void Light(const Leaver& leaver) const;
    bool Step(Leaver& leaver, float progress);  // false when it is gone
    void ThrowSpecks(Leaver& leaver, float dissolved);

    const HomewardVeil& veil;
    std::vector<Leaver> leavers;
    HomewardSound lift, scatter;
};

} // namespace Marrowvane
