#pragma once
#include "engine/picture/Sprite.h"
#include "engine/picture/Texture.h"
#include "Engine.h"
#include "story/homeward/HomewardSeedArt.h"

#include <vector>

namespace Marrowvane {

// What covers the play field where the road ends: the skin of a huge seed, then the void in which the seed shrinks and ash
// rises, and at last a hole in it that widens until the field is free again. Places on it are in thirds of a texel, from the
// upper left corner of the view.
class HomewardField {
public:
    static constexpr int TexelsPerUnit = 36;

    HomewardField(Rect view, Rect field, Vec2 seedWorld, int order);
    ~HomewardField();
    HomewardField(const HomewardField&) = delete;
    HomewardField& operator=(const HomewardField&) = delete;

    // Each draws all of it anew.
    void Shell(float progress);  // the skin, dissolved in so far
    struct Seed { Vec2 at; float zoom, tilt, grain; };
    void Void(const Seed& seed, float ash);  // a seed of zoom 0 is gone
    void Push(float scale, float progress);               // the hole, and how far it is dithered free
    Vec4 HoleOf(float scale) const;                       // in the world: centre, radius, and how much wider than high

    void SetVisible(bool visible) { root->SetActive(visible); }
    Node* Root() const { return root; }
    Vec2 SeedPlace() const { return seedPlace; }
    Vec2 PlaceOf(Vec2 world) const { return Vec2{world.x - view.x, view.Top() - world.y} * (TexelsPerUnit * HomewardSeedArt::TexelUnits); }

    // The seed as it fits into a cheek: a picture of its own. One that is there already is drawn over.
    static constexpr int SmallSeedSize = 48;
    static void SmallSeed(float zoom, float tilt, Owned<Texture>& into);

private:
    Color32& At(std::vector<Color32>& texels, int column, int row) const { return texels[std::size_t(row) * std::size_t(width) + std::size_t(column)]; }
    template <class Work> void ForEachTexel(const Work& work) const;  // work(column, row, index)
    void MakeVoid();
    void MakeShell();
    void MakeDistances();
    HomewardSeedArt::View ViewOf(const Seed& seed) const;
    void Ash(float amount);

    Rect view;
    int width, height, firstColumn, lastColumn;  // the columns cover the play field
    float aspect;
    Vec2 seedWorld, seedPlace;
    double madeAt = Time::Real();
    std::vector<Color32> shown, emptyVoid, shell;
    std::vector<float> shellThresholds, distances;  // made when first needed; distances from the seed, in texels

    Owned<Texture> texture;
    Owned<Sprite> sprite;
    Ref<Node> root;
};

} // namespace Marrowvane
