#pragma once
#include "Engine.h"
#include "kit/Mulberry.h"
#include "title/waves/Haze.h"
#include "title/waves/TitlePixels.h"

#include <array>
#include <vector>

namespace Engine { class SpriteRenderer; }

namespace Marrowvane {

class TitleFruitWaves;

// Chips of fruit that splash where something crosses the middle wave, and spray from the bow of the surfboard. They have the
// colours of the fruits' skins and flesh.
class TitleFragments {
public:
    static constexpr int PoolSize = 96, SplashCount = 8, ChipsOfAFamily = 8;

    explicit TitleFragments(TitleFruitWaves& waves) : waves(waves) {}

    struct Skins { Texture *rind, *flesh; };
    void Build(const std::vector<Skins>& fruits);
    void Splash(double x);  // from the surface there
    void Step();
    void Render();
    void Clear();
    int ActiveCount() const;

    // The light of a skin: the mean of all of it, of flesh only of its brighter half.
    static SurfaceRamps::Rgb FamilyLight(const TitlePixels& skin, bool flesh);

private:
    struct Chip { TitlePixels art; int radius; };
    struct Fragment {
        bool active = false;
        int art = 0;
        TitleFruitWaveMath::Particle motion{};
        double born = 0;
    };
    void Emit(double x, double y, int count, bool burst);
    void Trail();
    void BuildAtlas();

    TitleFruitWaves& waves;
    std::vector<Chip> chips;
    Owned<Texture> atlas;
    std::array<Fragment, PoolSize> fragments;
    std::array<Ref<SpriteRenderer>, PoolSize> displays;
    double nextTrail = 0;  // by the travel of the waves
    Mulberry chance{0};
};

} // namespace Marrowvane
