#pragma once

#include "engine/canvas/TextGraphic.h"
#include "transcend/void/VoidMap.h"
#include "transcend/void/VoidState.h"

namespace Marrowvane {

class TexelBuffer;

// The way out, at the foot of the tree: a mark that opens into a pill with a word. The pill fills while the player holds it.
class VoidOrigin {
public:
    VoidOrigin(Node* parent, const VoidState& state, const VoidMap& map);
    void Draw(TexelBuffer& to) const;
    void UpdateText();
    TexelRect Pic() const;  // in the world
    bool Contains(Vec2 world) const;

private:
    struct Pill { int radius, half, arm; };
    float Open() const;  // 0 to 1
    Pill At(float open) const;
    int TextHalf() const;
    bool Calls() const;
    int Sway() const { return Calls() && !s.outHolding ? s.Sway() : 0; }
    bool TextFits(Vec2 at) const;

    const VoidState& s;
    const VoidMap& map;
    Ref<Label> text;
    int textScale = 1;
};

} // namespace Marrowvane
