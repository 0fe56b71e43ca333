#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "text/UiFonts.h"
#include "transcend/stage/StagePasses.h"

#include <functional>
#include <memory>
#include <optional>
#include <string_view>

namespace Engine { class RawImage; }

namespace Marrowvane {

class TranscendVoid;

// The stage on which the screen dissolves into the void and comes back: a canvas of texels over the whole screen, with texts
// above it. It survives scene loads. One texel is always 3 canvas units; on phones the void's screen has a finer grid of its own.
class TranscendStage {
public:
    static constexpr int OriginRow = 340, CanvasOrder = 62, Texel = 3;

    TranscendStage();
    ~TranscendStage();
    // Takes it off the screen at once. Who is still inside one of its calls can finish: the rest goes with the object.
    void Close();

    // The canvas that everything draws into now, its size, and the screen pixels a texel.
    TexelBuffer& Tb() const { return *tb; }
    int GW() const { return tb->W; }
    int GH() const { return tb->H; }
    float Px() const { return px; }
    Node* Root() const { return root; }
    Node* UiRoot() const { return uiRoot; }  // the void's texts stand under it

    // Once in a frame, after all drawing.
    void Upload();
    void FillScreen();  // stretched, whatever its size was made for
    void SetBlocking(bool on);  // nothing below it takes a press
    std::function<void(Vec2 screen)> OnDown;
    void SetUiAlpha(float alpha);  // in four steps
    static float InThirds(float alpha) { return Round(Clamp01(alpha) * 3) / 3; }
    static float OverInk(float alpha);  // of paper, as the renderer needs it
    void Toast(std::string_view text, float seconds);
    void TickToast();
    static Label* MakeLabel(Node* parent, std::string name, TextRole role, Color32 tone, TextAnchor anchor);
    static bool Flash();  // the player can bear flashes
    // What just changed turns over for a moment and sends out a ring.
    static void Pop(TexelBuffer& to, int x, int y, int half, double since);

    // Screen points have y upwards.
    Vec2 ScreenToTexel(Vec2 screen) const;
    TexelPoint TexelOf(Vec2 screen) const;
    static Vec2 TexelToCanvas(Vec2 texel) { return {texel.x * Texel, -texel.y * Texel}; }
    // Where it stands now: until the void opens, the picture is stretched over a screen that has changed.
    Vec2 TexelOnCanvas(Vec2 texel) const;
    float LetterTexel() const;  // in texels of the stage: more than one on a screen that has shrunk meanwhile

    // The void. On phones its world is drawn on a plate of its own, and the whole screen on the void's grid.
    TranscendVoid* Void() const { return theVoid.get(); }
    void EnsureVoid();
    bool VoidGrid() const { return ceremonyTb != nullptr; }
    void UseVoidGrid();
    void UseCeremonyGrid();
    TexelBuffer* WorldTb() const { return worldTb.get(); }
    void ComposeWorld(const TexelRect& view, int panX, int panY, int z);
    // A magnified copy, shown in place of the canvas while `magnified` is set.
    bool magnified = false;
    TexelBuffer* Vb() const { return magnifiedTb.get(); }
    void Magnify(int x, int y, int z, float k);

    // The pictures that dissolve, and the point around which they do.
    void SetTree(std::unique_ptr<TexelScene> picture, TexelPoint point);
    void SetWorld(const TexelScene* picture);  // kept by its owner; one of another size is refused
    TexelPoint centre, origin;  // that point, and the origin of the void
    double cycleSeconds = 0;              // how long the cycle was that ends
    std::optional<TexelPoint> introFrom;  // where the line to the void's origin begins, if not at the point

    // The beats of the way there, in seconds since the hold began.
    enum Beat { bHold, bOk, bSee, bExplode, bFold, bVoid, bOrigin, BeatCount };
    struct Beats {
        std::array<float, BeatCount> begins, ends;  // where each begins and ends
        float End() const { return ends[bOrigin]; }
        static Beats Make();
    };
    Beats beats = Beats::Make();
    static constexpr float Hold = 1.5f;

    // The way there (StageDissolve.cpp).
    void RenderHold(float k);
    void BuildDebris();
    void RenderIn(float t, double vt);
    float SkipToOrigin(float t, float duration);  // whatever is left takes this long; answers how far the last beat was
    void DrawVoidBack(double vt, float k, float debrisAge);
    void DrawDebris(float age);
    void AlignGrid() { BuildGrid(3, true); }
    void BigFlash();
    // All that is drawn, or without the debris, folds into a point.
    void Snapshot(TexelPoint target, bool skipDebris);
    void DrawFold(TexelPoint target, float t, float start, float end);
    void DrawTravel(TexelPoint from, TexelPoint to, float u);  // a dot that draws a line behind it, first across, then down

    // The way back (StageLeave.cpp), in seconds since the hold on the origin began.
    static constexpr float OHold = 1.2f, OShut = 0.15f, OutOk = 1.35f, OutClose = 1.43f, OutMove = 1.78f, OutUnfold = 1.93f, OutPaint = 2.43f, OutEnd = 3.03f;
    void ResetForOut() { closeReady = false; }
    void RenderOut(float to, double vt, float debrisAge);
    // The new tree's window in screen pixels; its edges go from x, y to z, w.
    void BuildUnfold(TexelPoint newRoot, const Rect& panel, const Rect& viewport, std::span<const Rect> nodes, std::span<const Vec4> edges);
    void RenderReveal(float to);

private:
    // A block of the field that flies off.
    struct Debris {
        Vec2 way;
        float speed;
        TexelPoint shift;  // on another grid
        std::vector<TexelPoint> texels;
    };

    void BuildScene();
    void SetScale(float factor);
    void BuildGrid(int seed, bool aligned);
    void ShiftDebris(float k);

    void RenderSee(float t);
    void RenderExplode(float t);
    void RenderFold(float t);
    void DrawCycleNumber(float f, float beat);
    void DrawCursorRing(float t);
    void DrawIntroLine(float u);
    void DrawWholeVoid(double vt, float debrisAge);

    Ref<Node> root, uiRoot;
    Ref<CanvasScaler> scaler;
    Ref<RawImage> image;
    Ref<CanvasGroup> uiGroup;
    Ref<Label> toast;
    double toastUntil = 0;

    std::unique_ptr<TexelBuffer> tb, ceremonyTb, voidTb, worldTb, magnifiedTb;  // ceremonyTb: set aside for the void's grid
    float px, ceremonyPx;
    TexelPoint ceremonyOrigin;
    std::unique_ptr<TranscendVoid> theVoid;

    std::array<GridPlate, 6> plates{};
    int gridSeed = 0;
    bool gridAligned = false;

    std::unique_ptr<TexelScene> tree;
    const TexelScene* world = nullptr;
    std::vector<Debris> debris;
    std::vector<std::uint8_t> debrisMask;  // blocks that became debris
    std::vector<FoldPoint> foldPoints;
    std::vector<UnfoldPoint> unfoldPoints;
    TexelPoint newTreeRoot;
    bool foldReady = false, closeReady = false;
};

} // namespace Marrowvane
