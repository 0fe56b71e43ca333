#pragma once
#include "engine/canvas/TextGraphic.h"
#include "engine/picture/Renderer.h"
#include "Engine.h"
#include "kit/TexelArt.h"

#include <array>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Marrowvane {

class CutleryInstance;

// What the scenes of legendary boons draw with: texels on the field and over the screen, light and darkness over the whole
// picture, a rage around the field and rings that bend what lies below. Whatever isn't asked for in a frame vanishes in it.
class LegendStage {
public:
    void Build(Node* parent);
    void Clear();       // at the start of every frame
    bool Begin();       // before drawing; false without a camera
    void Show();        // at its end

    TexelLayer& Field() { return *field; }      // on the fruit's grid
    TexelLayer& Overlay() { return *overlay; }  // over everything, in larger texels
    Rect ToOverlay(const Rect& screen) const;   // from the upper left corner, y downwards
    Vec2 OverlayToWorld(Vec2 texel) const;

    // Light.
    void Darken(Color32 color, float strength = 1);  // multiplies; several add up
    void Brighten(Color32 color, float strength);    // screens; the strongest counts
    void Rage(float time, float strength, float beat);
    // An ellipse that runs over the ground, in its texels.
    struct Ring {
        float radius = 0, width = 30;
        float bend = 0, crest = 0, flash = 0, steps = 0;
        Color32 color;
    };
    void Ripple(Vec2 centre, const Ring& first, const Ring& second);

    // Cutlery that lights up.
    enum class Glow { Body, Rim, BlueHalo, Halo };
    void LightUp(const CutleryInstance* piece, Glow glow, float alpha);
    // Up to so many that stand apart from each other, the best and largest first; the lowest on the field comes last.
    static std::vector<Ref<CutleryInstance>> TallTargets(int want);

    void ShowPlus(int count, Vec2 texel, float age);  // "+10" rises there

    static Rect VisibleField();  // in world units
    static bool Calm();          // no flashes
    static void Shake(float trauma);  // 0 to 1
    static void Sound(std::string_view boon, std::string_view layer, float semitones = 0, int variant = 0);
    static float Lead(std::string_view boon, std::string_view layer);  // seconds until its accent

private:
    struct Quad {
        Ref<MeshRenderer> view;
        Owned<Material> material;
        bool on = false;
        explicit operator bool() const { return material && view; }
    };
    Quad MakeQuad(Node* parent, const char* name, const char* shader, int order) const;
    static void Cover(const Quad& quad);  // the whole view
    void BuildPlus();
    const std::array<TexelImage, 4>* LooksOf(Sprite* sprite);

    Ref<TexelLayer> field, overlay;
    Owned<Mesh> square;
    Quad multiply, screen, rage, ripple;
    Color darkness, light;  // of this frame
    float lightStrength = 0;

    std::unordered_map<std::int64_t, std::array<TexelImage, 4>> looks;  // by sprite
    Ref<Node> root;
    Ref<Label> plus;
    bool plusShown = false;
};

} // namespace Marrowvane
