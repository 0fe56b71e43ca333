#pragma once

#include "progression/VoidPerks.h"
#include "transcend/void/VoidMap.h"
#include "transcend/void/VoidState.h"

namespace Marrowvane {

class TexelBuffer;
class TranscendStage;

// Draws what stands beside the tree: the doors on the left, the dust shop on the right. Folded, both are tabs on the desktop;
// phones (touch/VoidTouchPanels.cpp) have a rail of chips, a drawer and a panel that scrolls.
class VoidPanels {
public:
    VoidPanels(TranscendStage& stage, TexelBuffer& world, const VoidState& state, VoidMap& map) : st(stage), world(world), screen(&world), s(state), map(map) {}
    // While they appear, k goes from 0 to 1; `zoom` is how far the desktop's view is magnified.
    void Draw(float k, float zoom);
    void DrawTouch(float k);
    void CoverLines(float k);  // ink behind the tree's words

private:
    void Fill(const TexelRect& r, Color32 tone, float k);
    void Frame(const TexelRect& r, Color32 tone, bool dashed, float k);
    void DrawSelection(const TexelRect& r);
    void DrawDust(TexelPoint at, Color32 tone);

    void DrawTabs(float k);
    void DrawCards(float k);
    void DrawCard(int i, float k);

    void DrawShop(float k);
    void DrawPower(float k);
    void DrawCell(const VoidPerks::Item& item, float k);
    void DrawStars();
    void DrawStarLinks();
    void DrawStar(const VoidPerks::Item& item);
    void DrawStarGlyph(int x, int y, int kind, Color32 tone);
    void DrawStarPop(int x, int y, int kind, double since);
    bool Blinks(double phase) const;
    bool Blinks(const VoidPerks::Item& item, double phase) const;
    int ShakeOf(const VoidPerks::Item& item) const;

    void DrawRail(float k);
    void DrawDrawer(float k);
    void DrawTouchShop(float k);
    void DrawShopTab(float k);

    TranscendStage& st;
    TexelBuffer& world;
    TexelBuffer* screen;  // the magnified canvas while the view is zoomed
    const VoidState& s;
    VoidMap& map;
};

} // namespace Marrowvane
