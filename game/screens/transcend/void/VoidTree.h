#pragma once

#include "transcend/void/VoidMap.h"
#include "transcend/void/VoidState.h"

namespace Marrowvane {

class TexelBuffer;

// Draws the tree of the void, anew in every frame. Whatever can be bought sways; whatever was bought flashes and rings.
class VoidTree {
public:
    VoidTree(TexelBuffer& canvas, const VoidState& state, const VoidMap& map) : to(canvas), s(state), map(map) {}
    void Draw(float intro);  // 0 to 1 while it grows from its foot upwards, −1 complete
    static float Grown(float intro, int row, float from, float till);  // how much is there of what stands in a row

private:
    void DrawTrunkLines(float intro);
    void DrawBranchLine(const TranscendBoard::BranchDef& branch);
    void DrawTrunkNode(const TranscendBoard::TrunkDef& node);
    void DrawBranch(const TranscendBoard::BranchDef& branch);
    void DrawGate();
    void DrawHomeward();
    void DrawRecord();
    void DrawRestTick(int row);

    TexelBuffer& to;
    const VoidState& s;
    const VoidMap& map;
};

} // namespace Marrowvane
