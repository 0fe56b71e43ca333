#pragma once

#include "bonus/FlipArt.h"

#include <array>

namespace Marrowvane {

// The flip sword as it is seen: the blade with its outline, buried or in the air, and the light and shadow under it.
class FlipBlade {
public:
    static constexpr float EmbedFraction = 0.24f;  // of its height, when it stands in the fruit
    static constexpr float PlantSeconds = 0.36f;   // in which it wobbles after a strike
    static float Height();                         // in world units

    void Build(Node& parent, const FlipArt& art);
    bool ChooseSprite(const FlipArt& art);  // false when there is none
    Sprite* GetSprite() const;

    // Where it is: over a spot of the field, turned by so many degrees.
    Vec2 ground;
    float height = 0, spin = 0, zoom = 1;
    Vec2 Centre() const { return ground + Vec2{0, height}; }
    Vec2 Foot() const;    // where it stands in the fruit, or would
    Rect Bounds() const;  // as drawn
    void Apply(float peak);  // of the arc that it flies on

    // Moments.
    void Punch() { punchAt = Time::Real(); }  // stretches
    void Plant();                             // sinks in and wobbles
    void PullOut();
    double PlantedFor() const { return Time::Real() - plantAt; }

    // Colours.
    void SetBody(float alpha, Color rim);
    void SetShine(float alpha);
    void SetGlow(Color color);  // on the ground
    void ShowArrival(float alpha, float landed);  // as it falls from the sky, 0 to 1
    void FadeGlowWithHeight();

    void Show(bool on);

    Node& Root() const { return *root; }  // of the blade and all copies of it

private:
    static constexpr int Directions = 8;
    struct Copy {
        Ref<SpriteRenderer> renderer;
        float bias = 0;  // keeps its cut on the blade's line
    };

    void Fit();
    void SetClip(float share);
    static void PushClip(SpriteRenderer* renderer, float share);

    Ref<Node> root;
    std::array<Copy, Directions> ink, rim;
    Ref<SpriteRenderer> blade, shine, shadow, glow, shade;
    float fittedScale = 1, fittedFieldScale = -1, clip = -1, contact = 1;
    double punchAt = Time::LongAgo, plantAt = Time::LongAgo;
    bool planted = false;
};

} // namespace Marrowvane
