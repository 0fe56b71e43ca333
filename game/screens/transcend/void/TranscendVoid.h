#pragma once

#include "progression/VoidPerks.h"
#include "transcend/void/VoidConfirm.h"
#include "transcend/void/VoidGuide.h"
#include "transcend/void/VoidOrigin.h"
#include "transcend/void/VoidPanels.h"
#include "transcend/void/VoidTexts.h"
#include "transcend/void/VoidTips.h"
#include "transcend/void/VoidTree.h"
#include "transcend/void/VoidWords.h"

#include <functional>
#include <memory>
#include <optional>

namespace Marrowvane {

class VoidFingers;

// The screen of the void, between two cycles: a tree whose trunk lights up with every transcend and whose branches cost stars,
// doors into challenge runs on the left, the dust shop on the right. The stage owns it, the ceremony drives it and is told what
// the player wants. Everything is texels on the stage's canvas, but for the words, which lie above it.
//
// This class follows the pointer and spends what the player has; each of its parts draws or tells one thing.
class TranscendVoid : public VoidState, public VoidWords {
public:
    explicit TranscendVoid(TranscendStage& stage);
    ~TranscendVoid();

    // What the ceremony wants to hear. Sounds have the names of their clips, with "@" and an offset; "~fill" ends a filling.
    std::function<void()> OnOriginDown, OnDoorEnter, OnOriginLeave;
    std::function<void(std::string_view sound)> OnSound;

    // In every frame, in this order.
    void Tick(double vt);
    void UpdateTexts(double vt, bool labels);
    void DrawTree(double vt, float intro);  // 0 to 1 while it grows, −1 complete
    void DrawPanels(double vt, float k);
    // On phones the tree has a plate of its own, which is shown in the view.
    void ComposeWorld(float k);
    void DrawOriginOver(double vt);

    void OnDown(Vec2 screen, double vt);
    void RestTouchView();
    void BeginIntroView();
    void ResetZoom();
    void HidePopup() { tips.Hide(); }
    bool OutFingerSlipped(int finger) const;
    void LightNewSegments(double vt, bool sound);
    void SetDepthRise(int from, int to, int record, int recordFrom, std::optional<double> at = {});
    void StartDepthRiseIfPending(double vt);

    // While these hold, the picture stands still.
    bool ConfirmOpen() const { return confirm.Open(); }
    bool GuideFrozen() const { return guide.IsOpen() && guideDrawn; }

    // Where the counter of dust stands, in the stage's texels.
    TexelPoint DustGlyphAt() const { return ToStage(map.DustGlyphAt()); }
    TexelPoint DustTextAt() const { return ToStage(map.DustTextAt()); }
    TexelPoint SummaryAt() const { return ToStage(map.SummaryAt()); }

    // Where everything stands, in the stage's texels.
    const VoidMap& Map() const { return map; }
    TexelRect PlaceOf(VoidKey key) const { return tips.PicOf(key); }

    // The stage changes its grid.
    const VoidTouchLayout& Touch() const { return map.layout; }
    void MeasureForGrid();
    void OnGridChanged();
    void OnInsetsChanged();
    TexelPoint OriginOnScreen() const { return TexelPoint::Nearest(map.WorldToScreen(Vec2{float(map.TX), VoidMap::OriginRow})); }

private:
    friend class VoidFingers;

    // What the pointer is over, on the desktop.
    VoidKey KeyAt(Vec2 screen) const;
    VoidKey TreeKeyAt(Vec2 world) const;
    bool OverPanels(Vec2 screen) const;  // or their tabs, where they are folded
    void TickHover(Vec2 pointer);
    void LookAt(VoidKey key);  // hovered and explained at once
    void LookAway();
    void DropForMenu();

    // The desktop's view.
    void TickView(Vec2 pointer);
    void ZoomTo(int z, Vec2 at);
    float ZoomK();
    std::optional<double> zoomedAt;
    struct Drag { bool on = false; float from = 0; int view = 0; } drag;

    // Phones.
    void MeasureTouch();
    void UpdateRows();
    void ZoomTouch(int z, Vec2 at);
    static int RestRow();
    TexelPoint ToStage(TexelPoint at) const;
    std::unique_ptr<VoidFingers> fingers;
    bool composed = false;
    int introFrom = 0, introTo = 0;

    // Spending (VoidSpending.cpp). Stars are spent by holding, dust by a press.
    void Press(VoidKey key);
    static std::string_view DoorOf(VoidKey key);  // that it leads through; may be none
    static bool CanEnter(std::string_view door);
    bool CanHold(VoidKey key) const;
    void StartHold(VoidKey key, int finger);
    void StopHold();
    void TickHold();
    bool HoldFull();
    void FinishHold();
    bool Buy(const VoidPerks::Item& item);
    void Bought(std::string_view id, std::string_view sound);
    static void Deny();
    static void Persist();
    void PickDoor(std::string_view id);
    void EnterDoor(const TranscendBoard::DoorDef& door);

    // Dialogs stop everything else.
    VoidRoom Room() const;
    void AskAboutDust();
    void RevealAffordable();
    void AskFirst(VoidConfirm::Question question);
    void AfterDialog();
    void TickConfirm(Vec2 pointer);
    const VoidPerks::Item* GuideCandidate() const;
    bool TryGuide();
    TexelRect RevealGuideStar();
    void TickGuide(Vec2 pointer);
    void PressGuide(Vec2 point, double pressed);
    void CloseGuide();

    void Say(std::string_view sound) const { if (OnSound) OnSound(sound); }
    void WatchDepthRise();
    void FlashAll();

    TranscendStage& st;
    TexelBuffer& canvas;  // the tree's: the stage's own, or on phones the plate
    VoidMap map;
    VoidOrigin origin;
    VoidTree tree;
    VoidPanels panels;
    VoidTexts texts;
    VoidTips tips;
    VoidConfirm confirm;
    VoidGuide guide;

    bool tipDirty = false;  // what is explained has changed
    double toldAt = Time::LongAgo;  // since when it is explained
    std::optional<double> alignAt;  // the grid's plates
    int risen = 0;          // depth nodes that were heard
    std::optional<int> riseRow;
    const VoidPerks::Item* guideStar = nullptr;
    std::optional<double> guideSeen;
    bool guideDrawn = false;

};

} // namespace Marrowvane
