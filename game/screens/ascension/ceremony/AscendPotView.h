#pragma once

#include "ascension/ceremony/AscendPose.h"
#include "ascension/ceremony/AscendPot.h"
#include "pickups/PotPainting.h"

#include <array>
#include <vector>

namespace Engine { class RectClip; }

namespace Marrowvane {

// The jam pot on the ceremony's stage: the hamster gets a fright and dives, the spoon stirs and sinks, the fire rises, and the jam
// turns into a whirlpool and swells. All of it is painted in the texels of the pot's own picture.
class AscendPotView {
public:
    AscendPotView(const AscendPot& pot, Node* stage, double startTime);

    // Between calls the fire and the spoon go on by `dt`.
    void Draw(const AscendPose& pose, float t, float dt);
    Texture* JamPicture() const { return jam.texture; }

    // A node in which a unit is one of the pot's texels, and its place on the stage.
    static Node* AddFrame(const char* name, Node* stage, const AscendPot& pot);
    static void PlaceFrame(Node& frame, const AscendPot& pot, const AscendPose& pose);
    // Where the painted layers lie around the pot.
    static Vec2 LayerSize(const AscendPot& pot) { return {float(pot.width + 2 * Beside), float(pot.height + Above + Below)}; }
    static constexpr int Beside = 4, Above = 24, Below = 13;
    static constexpr float SpoonSinks = 0.6f;  // seconds, as soon as the pot sucks

private:
    void Build(PotLayer& layer, const char* name);
    void DrawHamster(float t);
    void DrawSpoon(float t, float dt, float heat);

    // Painting (AscendPotPainting.cpp).
    void Paint(const AscendPose& pose, float t);
    void PaintArt();
    void PaintJam(float t);
    void PaintWhirl(float sucking);
    void PaintDome(float strength, float t);
    void PaintBubbles(float heat, float t, float boil);
    void PaintSteam(float heat, float t, float boil);
    int JamColumn(int reference) const;

    const AscendPot& pot;
    Ref<Node> root, hamster, fright, spoon;
    Ref<RectClip> spoonClip;  // at the jam's surface, once it sinks
    PotLayer whole, jam;  // the pot with its fire, as one picture; what moves on its jam, also by itself
    std::vector<int> frontFlames;
    std::array<int, 2> backFlames;
    float firePhase, spoonPhase;
};

} // namespace Marrowvane
