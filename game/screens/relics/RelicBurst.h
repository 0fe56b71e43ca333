#pragma once

#include "engine/canvas/Graphic.h"
#include "Engine.h"
#include "kit/TexelGrid.h"
#include "progression/RelicCatalog.h"

namespace Marrowvane {

// What bursts out behind a relic's card when it comes for the first time: sparks, and rays that stay turning behind the best.
class RelicBurst final : public Component {
public:
    static constexpr float Seconds = 0.32f;

    static RelicBurst* Create(Node* layer);
    // Seconds since the relic appeared. Shows nothing when there is nothing left of it.
    void Show(float age, RelicRarity rarity, int seed);
    void Hide() { GetNode().SetActive(false); }
    void StandBehind(const Node& card);  // at its middle, on whole texels

    void Destroyed() override { texture.Reset(); }

private:
    void Rays(float age, RelicRarity rarity, int turn);
    void Sparks(float age, RelicRarity rarity, int seed);
    void Dot(int x, int y, Color32 color);
    void Put(int x, int y, Color32 color);

    TexelGrid texels;
    Owned<Texture> texture;
    std::int64_t painted = -1;  // what the picture shows
};

} // namespace Marrowvane
