#include "bonus/FlipArt.h"

#include "engine/picture/Renderer.h"

#include <functional>

namespace Marrowvane {
namespace {

// A white picture whose opacity is a shape, in a few hard steps like all light of the field. Places run from −1 to 1 both ways,
// from the lower left.
Texture* Mask(const char* name, int width, int height, const std::function<float(float x, float y)>& shape) {
    constexpr float Steps = 4;
    Texture* mask = Texture::Create(width, height);
    mask->name = name;
    // Half of the last index, so the outermost pixels lie exactly at −1 and 1: at a width of 64
    // that is 31.5, and column 0 gives −1. A width or height of 1 would divide by zero.
    const float halfX = float(width - 1) / 2, halfY = float(height - 1) / 2;
    for (int i = 0; i < height; ++i)
        for (int j = 0; j < width; ++j) {
            const float cover = shape((float(j) - halfX) / halfX, (float(i) - halfY) / halfY);
            // Rounds up to quarters after taking off a fifth of a step. A cover of 0.4 becomes 1.6
            // − 0.2 = 1.4, then 2 of 4 steps, half opaque; covers below 0.05 stay clear.
            mask->Pixels()[std::size_t(i * width + j)] = {255, 255, 255, RoundToInt(std::ceil(cover * Steps - 0.2f) / Steps * 255)};
        }
    mask->Apply(true);
    return mask;
}

float Glow(float x, float y) {
    const float v = Clamp01(1 - std::hypot(x, y));
    return v * v;
}

// A ring with twelve ticks around it.
float Ring(float x, float y) {
    const float r = std::hypot(x, y), ring = Clamp01(1 - std::abs(r - 0.78f) / 0.09f);
    // Folds the angle into one of twelve sectors and marks 0.06 radians to either side of the
    // sector's middle.
    const bool tick = std::abs(Repeat(std::atan2(y, x), Pi / 6) - Pi / 12) < 0.06f;
    return tick ? std::max(ring, Clamp01(1 - std::abs(r - 0.93f) / 0.07f)) : ring;
}

// Bright and thick on the left, thin and faint on the right.
float Streak(float x, float y) {
    const float u = x / 2 + 0.5f, rest = Clamp01(1 - u);
    // The floor of 0.05 keeps the division from zero at the right end, where the rest runs out.
    const float across = Clamp01(1 - std::abs(y) / std::max(0.05f, rest * rest));
    return Clamp01(1.15f - u) * across * across;
}

float Spark(float x, float y) {
    const float b = std::abs(y), f = std::abs(x), diamond = Clamp01(1 - (b + f) / 0.55f);
    // At 32 pixels the two middle rows and columns lie 0.03 off the axis and the next ones 0.1, so
    // the arms are two pixels thick.
    const float arm = std::max(f < 0.07f ? 1 - b : 0, b < 0.07f ? 1 - f : 0);
    return std::max(diamond * diamond, 0.9f * arm * arm);
}

Texture* PaintBlade() {
    constexpr int Width = 24, Height = 96;
    constexpr Color32 Handle{92, 56, 31}, Lit{236, 240, 245}, Shaded{150, 160, 175};
    Texture* blade = Texture::Create(Width, Height);
    blade->name = "FlipBladeFallback";
    for (int i = 0; i < Height; ++i)
        for (int j = 0; j < Width; ++j) {
            const float u = (float(j) + 0.5f) / Width, v = (float(i) + 0.5f) / Height;
            // Pixels that neither case below takes keep what Texture::Create gave them, among them
            // the two rows between handle and blade.
            Color32& pixel = blade->Pixels()[std::size_t(i * Width + j)];
            if (v < 0.28f && u > 0.36f && u < 0.64f) pixel = Handle;
            else if (v >= 0.3f && u > 0.28f && u < 0.72f) pixel = u < 0.45f ? Lit : Shaded;
        }
    blade->Apply();
    return blade;
}

} // namespace

// Defined here because the header only forward declares Material, which the owned members have to
// destroy.
FlipArt::FlipArt() = default;
FlipArt::~FlipArt() = default;

Color FlipArt::Heat(int flips) {
    constexpr Color Heat[] = {{1, 0.97f, 0.85f}, {1, 0.86f, 0.42f}, {1, 0.66f, 0.28f}, {1, 0.45f, 0.3f}, {1, 0.92f, 0.88f}};
    // The number of thresholds reached is the index, so four thresholds need five colours: 7 flips
    // have passed 3 and 6 and take the third.
    return Heat[CountReached(flips, {3, 6, 10, 14})];
}

void FlipArt::Paint() {
    clip = Material::Create("Marrowvane/SpriteClipBottom");
    solid = Material::Create("Marrowvane/SpriteSolidClipBottom");
    light = Material::Create("Marrowvane/SpriteLight");
    glowPicture = Mask("FlipGlow", 64, 64, Glow);
    ringPicture = Mask("FlipRune", 96, 96, Ring);
    streakPicture = Mask("FlipStreak", 96, 24, Streak);
    spark = Mask("FlipSpark", 32, 32, Spark);
    bladePicture = PaintBlade();
    constexpr Vec2 Middle{0.5f, 0.5f};
    glow = Sprite::Create(glowPicture, Middle, 64);
    ring = Sprite::Create(ringPicture, Middle, 96);
    // The pivot is at the left end, so a longer scale stretches the streak away from where it
    // starts.
    streak = Sprite::Create(streakPicture, {0, 0.5f}, 96);
    fallbackBlade = Sprite::Create(bladePicture, Middle, 96);
}

Material* FlipArt::Clip() const { return clip; }
Material* FlipArt::Light() const { return light; }
Material* FlipArt::Solid() const { return solid ? solid : clip; }

SpriteRenderer* FlipArt::Add(Node& parent, std::string name, int order, Sprite* sprite, Material* material) {
    auto* renderer = Node::Create(std::move(name), &parent)->Add<SpriteRenderer>();
    renderer->SetSprite(sprite);
    if (material) renderer->SetMaterial(material);
    renderer->SetOrder(Order + order);
    renderer->SetEnabled(false);
    return renderer;
}

} // namespace Marrowvane
