#pragma once

#include "Engine.h"

#include <array>

namespace Engine {
class Sprite;
class SpriteRenderer;
}

namespace Marrowvane {

// How the honey jar looks: it bobs over its shadow, glints and drips, and bursts when it is caught.
class HoneyJar {
public:
    static constexpr float Texel = 1 / 36.f;
    static Vec2 Snap(Vec2 at) { return {Round(at.x / Texel) * Texel, Round(at.y / Texel) * Texel}; }

    void Build(Node& parent, int order);
    bool Built() const { return bool(jar); }

    void Show();
    void Place(Vec2 at, Vec2 way, float age, float left);  // `way`: the same without its bobbing; seconds since the start and to go
    void Hide();
    void PopIn();          // squashes, as it does when the garden's honey drop becomes a jar
    void Burst(Vec2 at);
    void Clear();

    // In every frame: before it is placed, and after.
    void StepPopIn(bool out);
    void Step(bool out);

private:
    void StepDrips(bool out);
    void StepSquash(bool out);
    void StepSplash();
    void StepRing();
    void Move(SpriteRenderer* renderer, Vec2 at) const;

    Ref<SpriteRenderer> jar, glint, shadow, ring, pop;
    Vec2 place;
    float popInAge = -1, squashAge = -1, ringAge = -1, popAge = -1;  // −1: not now
    Vec2 burstAt;

    struct Drop {
        Ref<SpriteRenderer> renderer;
        Vec2 at, velocity;
        float age = 0, life = 0;
        bool big = false;
    };
    std::array<Drop, 12> splash;

    struct Drip {
        Ref<SpriteRenderer> renderer;
        Vec2 at;
        float speed = 0, ground = 0, age = 0, landed = -1;
    };
    std::array<Drip, 6> drips;
    double nextDripAt = 0;
};

} // namespace Marrowvane
