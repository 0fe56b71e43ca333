#pragma once

#include "bonus/FlipArt.h"

#include <array>

namespace Engine {
class ParticleSystem;
}

namespace Marrowvane {

class FlipBlade;

// What the flip sword leaves in the air: ghosts of itself, rings, a streak, sparks. All but the sparks run on real time.
class FlipTrail {
public:
    FlipTrail();
    ~FlipTrail();
    void Build(Node& parent, const FlipArt& art);

    void DropGhost(const FlipBlade& blade, Color tint, int flips);  // as often as the flips allow
    void DropNoGhosts();
    void Ring(Vec2 at, float size, Color tint);
    void Streak(Vec2 at, Vec2 way, float length, Color tint);
    void Burst(Vec2 at, int count, float speed, Vec2 bias = {});
    void Step();  // after all else moved
    void Hide();
    void ClearSparks();

private:
    struct Ghost {
        Ref<SpriteRenderer> renderer;
        double born = 0;
        float life = 1, alpha = 1;
    };
    std::array<Ghost, 24> ghosts;
    std::size_t nextGhost = 0;
    double lastGhostAt = Time::LongAgo;

    struct Wave {
        Ref<SpriteRenderer> renderer;
        double born = 0;
        float size = 1;
        Color tint;
    };
    std::array<Wave, 3> waves;
    std::size_t nextWave = 0;

    Ref<SpriteRenderer> streak;
    double streakBorn = Time::LongAgo;
    float streakLength = 1;
    Color streakTint;

    Ref<ParticleSystem> sparks;
    Owned<Material> sparkMaterial;
};

} // namespace Marrowvane
