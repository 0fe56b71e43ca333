#pragma once
#include "Engine.h"

#include <vector>

namespace Engine {
class Material;
class Renderer;
class SpriteRenderer;
}

namespace Marrowvane {

// What stands on the field while the void closes over it. Cutlery and minion fruits fade in thirds and come back within the
// hole that opens; everything else is hidden meanwhile.
class HomewardActors {
public:
    void WarmUp();
    void Capture();
    void Fade(float gone) { Reveal({}, gone); }
    void Reveal(Vec4 hole, float gone);  // centre, radius (0: no hole), how much wider than high
    void HideOthers(const Node* director, const Node* field);
    void ShowOthers();
    void Restore();
    static void ResetShaders();

private:
    std::vector<Ref<Node>> actors;
    std::vector<Ref<SpriteRenderer>> minionParts;  // these wear the fading meanwhile; cutlery always does
    Owned<Material> fading;
    std::vector<Ref<Renderer>> others;
};

} // namespace Marrowvane
