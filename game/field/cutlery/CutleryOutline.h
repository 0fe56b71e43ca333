#pragma once

#include "Engine.h"

namespace Engine {
class Sprite;
class Texture;
}

namespace Marrowvane {

// What the shader of the cutlery draws around and over a body: an outline that fades as the field fills up, and the colours
// of the merged grades.
struct CutleryOutline {
    static void Boot();
    static void UpdateCrowd(int pieces);
    static Color StarColor();  // of the sparkles on the highest grades

    // How the colour of a body tells the shader its grade.
    static float GradeVertexR(int grade);
    static float GradeVertexB(int grade) { return grade <= 4 ? 1 : grade == 5 ? 0.5f : 0.08f; }

    // A copy of the sprite with a transparent texel all around, where the outline has room; made once for each sprite. Its
    // transparent texels tell the shader where that runs.
    static Sprite* Padded(Sprite* source);
    static Texture* Bordered(Texture* source);
    // Where in the drawn sprite the body itself begins, and how much of its height it covers.
    static void BodyUvRange(const Sprite* drawn, const Sprite* source, float& min, float& range);

private:
    static void Apply();
    static void ApplyGradeRamp();
};

} // namespace Marrowvane
