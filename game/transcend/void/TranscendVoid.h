#pragma once

#include "game/Engine.h"
#include "game/progression/TranscendBoard.h"
#include "game/transcend/void/touch/VoidTouchLayout.h"
#include "game/ui/text/Loc.h"

#include <functional>
#include <string>
#include <string_view>

namespace Marrowvane {

class TranscendStage;

// The screen of the void, between two cycles. The stage owns it, the ceremony drives it. So far there is nothing in it but the
// way out: a press anywhere.
class TranscendVoid {
public:
    explicit TranscendVoid(TranscendStage& stage);

    // What the ceremony wants to hear. Sounds have the names of their clips, with "@" and an offset; "~fill" ends a filling.
    std::function<void()> OnOriginDown, OnDoorEnter, OnOriginLeave;
    std::function<void(std::string_view sound)> OnSound;

    // What the ceremony says. Moments are its clock, −1 for none.
    bool Peek = false;        // only a look
    bool MenuOver = false;    // the pause menu covers it
    bool OutHolding = false;  // the player is about to leave
    float PillFill = 0, PillShut = 0;  // how far that is, and how far the origin closed
    double PillOpenAt = -1, NewSegAt = -1, GainAt = -1, RollAt = -1;
    int NewSegment = 0, NewSegmentFrom = 0;
    bool SettleShown = false;
    std::string SummaryLine;
    double RollFrom = -1;     // the dust from which the counter rolls up
    bool TextsDirty = true;

    // In every frame, in this order.
    void Tick(double) {}
    void UpdateTexts(double, bool labels) { (void)labels; }
    void DrawTree(double, float intro) { (void)intro; }  // 0 to 1 while it grows, −1 complete
    void DrawPanels(double, float k) { (void)k; }
    // On phones the tree has a plate of its own, which is shown in the view.
    void ComposeWorld(float k) { (void)k; }
    void DrawOriginOver(double) {}

    void OnDown(Vec2, double) { if (OnOriginDown) OnOriginDown(); }
    void RestTouchView() {}
    void BeginIntroView() {}
    void ResetZoom() {}
    void HidePopup() {}
    bool OutFingerSlipped(int finger) const { (void)finger; return false; }
    void LightNewSegments(double, bool sound) { (void)sound; }
    void SetDepthRise(int from, int to, int record, int recordFrom, double at) { (void)from, (void)to, (void)record, (void)recordFrom, (void)at; }
    void StartDepthRiseIfPending(double) {}

    // While these hold, the picture stands still.
    bool ConfirmOpen() const { return false; }
    bool GuideFrozen() const { return false; }

    // Where the counter of dust stands, in the stage's texels.
    TexelPoint DustGlyphAt() const;
    TexelPoint DustTextAt() const;
    TexelPoint SummaryAt() const;
    static constexpr std::string_view DustGlyph[] = {"...#...", "...#...", "..###..", "#######", "..###..", "...#...", "...#..."};

    // The stage changes its grid.
    const VoidTouchLayout& Touch() const { return layout; }
    void MeasureForGrid();
    void OnGridChanged() {}
    void OnInsetsChanged() { MeasureForGrid(); }
    TexelPoint OriginOnScreen() const { return TexelPoint::Nearest(layout.WorldToScreen({float(VoidTouchLayout::WorldX), 340})); }

    static std::int64_t EscHandledFrame() { return -1; }  // the frame in which it last took the back key
    // What the texts call a door.
    static std::string DoorName(const TranscendBoard::DoorDef& door) { return DoorText(door, "name"); }
    static std::string DoorLabel(const TranscendBoard::DoorDef& door) { return Loc::F("void.door.label", door.Roman, DoorName(door)); }
    static std::string DoorRule(const TranscendBoard::DoorDef& door) { return DoorText(door, "rule1"); }
    static std::string DoorReward(const TranscendBoard::DoorDef& door) { return DoorText(door, "reward"); }

private:
    static std::string DoorText(const TranscendBoard::DoorDef& door, std::string_view what) { return Loc::T(fmt::format("void.door.{}.{}", door.Id, what)); }

    TranscendStage& st;
    VoidTouchLayout layout;
};

} // namespace Marrowvane
