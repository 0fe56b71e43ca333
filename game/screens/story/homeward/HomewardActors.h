#pragma once
#include "Engine.h"

#include <vector>

namespace Engine {
class Renderer;
class SpriteRenderer;
}

namespace Marrowvane {

// What stands on the field while the void closes over it. Cutlery and minion fruits fade in thirds and come back within the
// hole that opens; everything else is hidden meanwhile.
class HomewardActors {
public:
    void Capture();
    void Fade(float gone) { Reveal({}, gone); }
    void Reveal(Vec4 hole, float gone);  // centre, radius (0: no hole), how much wider than high
    void HideOthers(const Node* director, const Node* field);
    void ShowOthers();
    void Restore();
    static void ResetShaders();

private:
    struct Part {
        Ref<SpriteRenderer> renderer;
        Color color;        // before all this
        Ref<Node> minion;
    };
    std::vector<Ref<Node>> actors;
    std::vector<Part> minionParts;  // cutlery fades by its shader
    std::vector<Ref<Renderer>> others;
};

} // namespace Marrowvane
