#pragma once
#include "engine/picture/Renderer.h"

namespace Engine {

// A value over a particle's life, by keys with straight or curved ways between them.
struct LifeCurve {
    struct Key { float at, value, tangentIn = 0, tangentOut = 0; };
    std::vector<Key> keys;
    bool eased = false;  // uses the tangents
    float At(float age) const;
};
struct LifeGradient {
    struct Key { float at; Color color; };
    std::vector<Key> keys;
    bool steps = false;  // holds each colour until the next key
    Color At(float age) const;
};

// Particles that code emits one by one, in world space, in a pool of fixed size; beyond it they are dropped.
class ParticleSystem final : public Renderer {
public:
    struct Emission {
        Vec3 position;
        Vec3 velocity;
        float life = 1;
        Vec2 size{1, 1};
        Color32 color{255, 255, 255, 255};
        float angle = 0;  // degrees
        float spin = 0;   // degrees a second
    };

    // Settings; set them before the first emission.
    int capacity = 1000;
    bool realTime = false;
    float gravity = 0;         // times 9.81 units/s²
    float drag = 0;            // v · e^(−drag · dt)
    float speedLimit = 0, dampening = 0;  // above the limit, speed falls towards it by this share
    LifeCurve sizeOverLife;
    LifeGradient colorOverLife;
    int columns = 1, rows = 1;  // a grid of pictures in the texture
    int row = -1;               // −1: a random one for each particle
    enum class Frames { First, RandomOne, OverLife } frames = Frames::First;
    LifeCurve frameOverLife;
    enum class Facing { Camera, Stretched } facing = Facing::Camera;
    float lengthScale = 1, velocityScale = 0;
    bool custom = false;  // sends centre, size, velocity, age and four random numbers to the shader

    void Emit(const Emission& emission);
    int Count() const;
    void Clear(bool withChildren = false);
    Rect WorldBounds() const override;

    void LateUpdate() override;
    ParticleSystem();
    ~ParticleSystem() override;

private:
    friend struct PictureDriver;
    struct Pool;
    std::unique_ptr<Pool> pool;
};

} // namespace Engine
