#pragma once

#include "Engine.h"
#include "effects/art/FxArt.h"

#include <array>
#include <optional>

namespace Engine {
class SpriteRenderer;
}

namespace Marrowvane {

class JuiceStains;
struct MaterialBurst;

// The pieces of a burst fruit: they tumble through the air, bounce once, lie for a moment and fade. Some leave a stain.
class FruitWedges {
public:
    void Build(Node& parent, int order, int shadowOrder);
    struct Fruit {
        Color rind, flesh;
        Color stain;
    };
    // Fewer than asked for when not enough are free. The first ones leave stains.
    void Throw(Vec2 from, int count, int stainCount, const Fruit& fruit, const MaterialBurst& material);
    void Step(JuiceStains& stains);
    void Clear();

private:
    // Sheets in the colours of the fruits that fell last.
    struct Sheet {
        Owned<Texture> picture;
        std::vector<Owned<Sprite>> sprites;
        Color32 rind, flesh;
        double usedAt = -1;
    };
    struct Wedge {
        Ref<SpriteRenderer> renderer, shadow;
        bool alive = false;
        Vec2 ground, velocity;      // of the point below it
        float height = 0, rise = 0;
        bool bounced = false;
        std::optional<double> restAt;  // none while it moves
        float restFor = 0;
        int sheet = 0, shape = 0;
        int direction = 0, spin = 1;  // in sixteenths of a turn
        double tumbleAt = 0;
        float tumbleStep = 0;
        Color tint;
        bool leavesStain = false;
        Color stainColor;
    };

    int SheetFor(Color32 rind, Color32 flesh);
    void Fly(Wedge& wedge, float dt, double now, JuiceStains& stains);
    void Land(Wedge& wedge, double now, JuiceStains& stains);
    void Place(const Wedge& wedge, double now);
    static void Drop(Wedge& wedge);

    std::array<Sheet, 16> sheets;
    std::array<Wedge, 128> wedges;
    int aliveCount = 0;
};

} // namespace Marrowvane
