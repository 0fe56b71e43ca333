#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <array>
#include <vector>

namespace Marrowvane {

class CreditsStage;

// Something small that flies for a moment.
struct CreditsBit {
    Ref<Image> image;
    Vec2 at, velocity;
    float life = 0;
};

// Chips of fruit that fly when something breaks through the pile.
class CreditsChips {
public:
    void Build(CreditsStage& stage, Node* layer);
    void Burst(Vec2 at, int count, float power);
    void Tick(float dt);

private:
    CreditsStage* stage = nullptr;
    std::array<CreditsBit, 40> chips;  // used in turn, as all such below
    std::size_t next = 0;
    std::vector<Owned<Sprite>> shapes;
    std::vector<Color32> colors;
};

// Drops of sweat off a head that carries much.
class CreditsSweat {
public:
    void Build(CreditsStage& stage, Node* layer);
    void Rest() { wait = 0; }  // the next one comes at once
    void Emit(float dt, Vec2 head, float interval);
    void Tick(float dt);

private:
    CreditsStage* stage = nullptr;
    std::array<CreditsBit, 10> drops;
    std::size_t next = 0;
    float wait = 0, side = 1;
};

// What moves behind the lines: an evening sky, and sparkles that drift down.
class CreditsBackdrop {
public:
    void Build(CreditsStage& stage, Node* layer);
    void Tick(float dt);

private:
    void PaintSky();
    void Emit();
    struct Sparkle {
        Ref<Image> image;
        Vec2 at;
        float speed = 0, drift = 0, phase = 0, age = 0, life = 0;
        Color color;
    };
    CreditsStage* stage = nullptr;
    Owned<Material> sky;
    Owned<Texture> skyPicture, texture;  // the sky's has its own, large pixels
    Owned<Mesh> page;
    Owned<Sprite> star;
    std::array<Sparkle, 16> sparkles;
    std::size_t next = 0;
    float wait = 0, clock = 0;
};

} // namespace Marrowvane
