#pragma once
#include "engine/picture/Renderer.h"

#include <memory>

namespace Engine {

// A value over a particle's life, by keys with straight or curved ways between them. Without keys it is 1.
struct LifeCurve {
    struct Key { float at, value, tangentIn = 0, tangentOut = 0; };  // tangents: value a whole life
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

// Particles that code emits one by one, in world space, in a pool of fixed size; beyond it they are dropped. They are
// drawn in the order in which they were emitted, with the material's "_MainTex".
class ParticleSystem final : public Renderer {
public:
    static constexpr int ExecutionOrder = 900;  // moves them after all that emits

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
    float speedLimit = 0, dampening = 0;  // above the limit, speed falls towards it by this share every thirtieth of a second
    LifeCurve sizeOverLife;
    LifeGradient colorOverLife;
    int columns = 1, rows = 1;  // a grid of pictures in the texture, the first row on top
    int row = -1;               // −1: a random one for each particle
    enum class Frames { First, RandomOne, OverLife } frames = Frames::First;
    LifeCurve frameOverLife;    // share of the columns, up to 1; without keys all of them in turn
    enum class Facing { Camera, Stretched } facing = Facing::Camera;  // stretched: the picture's x runs along the way
    float lengthScale = 1, velocityScale = 0;  // length: size · this + speed · that
    bool hollow = false;  // for large pictures that are mostly clear: of each only those squares are drawn in which it shows something
    bool custom = false;  // sends centre, size, velocity, age and four random numbers to the shader

    void Emit(const Emission& emission);
    int Count() const;
    void Clear(bool withChildren = false);
    Rect WorldBounds() const override;

    void LateUpdate() override;
    ParticleSystem();
    ~ParticleSystem() override;
    void Fields(auto& f) {
        f("capacity", capacity); f("realTime", realTime); f("gravity", gravity); f("drag", drag); f("speedLimit", speedLimit); f("dampening", dampening);
        f("sizeOverLife", sizeOverLife); f("colorOverLife", colorOverLife); f("columns", columns); f("rows", rows); f("row", row); f("frames", frames);
        f("frameOverLife", frameOverLife); f("facing", facing); f("lengthScale", lengthScale); f("velocityScale", velocityScale); f("hollow", hollow);
        f("custom", custom);
        f("order", order); f("materials", materials);
    }

private:
    void AddTo(Gpu::WorldList& list) override;
    void FindSquares();
    struct Particle;
    struct Pool;
    std::unique_ptr<Pool> pool;
};

} // namespace Engine
