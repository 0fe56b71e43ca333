#pragma once

#include "engine/canvas/TextGraphic.h"
#include "game/progression/TranscendSystem.h"
#include "game/transcend/void/DepthRise.h"
#include "game/transcend/void/TreeLabels.h"
#include "game/transcend/void/VoidConfirm.h"
#include "game/transcend/void/VoidGuide.h"
#include "game/transcend/void/VoidKey.h"
#include "game/transcend/void/VoidPopup.h"
#include "game/transcend/void/touch/VoidTouchLayout.h"
#include "game/ui/text/Loc.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace Marrowvane {

class TexelBuffer;
class TranscendStage;
class VoidFingers;

// The screen of the void, between two cycles: a tree whose trunk lights up with every transcend and whose branches cost stars,
// doors into challenge runs on the left, the dust shop on the right. The stage owns it, the ceremony drives it and is told what
// the player wants.
//
// Everything is texels on the stage's canvas, but for the texts, which lie above it. Phones have a layout of their own: there
// the tree is drawn on a plate that can be moved and zoomed. A world texel is one of the tree, a screen texel one of the canvas.
//
// Its duties stand in files of their own: TranscendVoid.cpp the pointer and what it buys, VoidTree.cpp the tree,
// VoidPanels.cpp what stands beside it, VoidTexts.cpp the words on both, VoidPopups.cpp what things say about themselves,
// VoidDoors.cpp the doors, touch/ what phones have.
class TranscendVoid {
public:
    explicit TranscendVoid(TranscendStage& stage);
    ~TranscendVoid();

    // What the ceremony wants to hear. Sounds have the names of their clips, with "@" and an offset; "~fill" ends a filling.
    std::function<void()> OnOriginDown, OnDoorEnter, OnOriginLeave;
    std::function<void(std::string_view sound)> OnSound;

    // What the ceremony says. Moments are its clock, −1 for none.
    bool Peek = false;        // only a look
    bool MenuOver = false;    // the pause menu covers it
    bool OutHolding = false;  // the player is about to leave
    float PillFill = 0, PillShut = 0;  // how far that is, and how far the origin closed
    double PillOpenAt = -1, NewSegAt = -1, GainAt = -1, RollAt = -1;
    int NewSegment = 0, NewSegmentFrom = 0;  // star nodes that this transcend lit
    bool SettleShown = false;
    std::string SummaryLine;
    double RollFrom = -1;     // the dust from which the counter rolls up
    bool TextsDirty = true;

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
    void HidePopup();
    bool OutFingerSlipped(int finger) const;
    void LightNewSegments(double vt, bool sound);
    void SetDepthRise(int from, int to, int record, int recordFrom, double at);
    void StartDepthRiseIfPending(double vt);

    // While these hold, the picture stands still.
    bool ConfirmOpen() const { return confirm.Open(); }
    bool GuideFrozen() const { return guide.IsOpen() && guideDrawn; }

    // Where the counter of dust stands, in the stage's texels.
    TexelPoint DustGlyphAt() const;
    TexelPoint DustTextAt() const;
    TexelPoint SummaryAt() const;
    static constexpr std::string_view DustGlyph[] = {"...#...", "...#...", "..###..", "#######", "..###..", "...#...", "...#..."};

    // The stage changes its grid.
    const VoidTouchLayout& Touch() const { return layout; }
    void MeasureForGrid();
    void OnGridChanged();
    void OnInsetsChanged();
    TexelPoint OriginOnScreen() const;

    static std::int64_t EscHandledFrame() { return escHandledFrame; }  // the frame in which it last took the back key
    // What the texts call a door.
    static std::string DoorName(const TranscendBoard::DoorDef& door) { return DoorText(door, "name"); }
    static std::string DoorLabel(const TranscendBoard::DoorDef& door) { return Loc::F("void.door.label", door.Roman, DoorName(door)); }
    static std::string DoorRule(const TranscendBoard::DoorDef& door) { return DoorText(door, "rule1"); }
    static std::string DoorReward(const TranscendBoard::DoorDef& door) { return DoorText(door, "reward"); }
    static std::string DoorBrief(const TranscendBoard::DoorDef& door);  // its rules, goal, reward and record, in lines
    static std::string Clock(double seconds);  // to the nearest second

    // The rows of a name and what it does on a button of the shop.
    static int ItemNameY();
    static int ItemEffectY();

private:
    friend class VoidFingers;
    using System = TranscendSystem;
    using TrunkDef = TranscendBoard::TrunkDef;
    using BranchDef = TranscendBoard::BranchDef;
    using DoorDef = TranscendBoard::DoorDef;
    using ShopDef = TranscendBoard::ShopDef;

    static constexpr double FlashSeconds = 0.07, BuySeconds = 0.7, GateSeconds = 1.2;
    static constexpr int OriginRow = 340, HomewardRow = 18, TrunkW = 32, TrunkH = 11, GateH = 13, GateLeast = 40, GateMost = 72;

    // --- Places (VoidPlaces.cpp) ---
    // In the world.
    static int RowOf(std::string_view trunk);
    static int RowOf(const BranchDef& branch) { return RowOf(branch.At); }
    int ColumnOf(const BranchDef& branch) const { return TX + 46 * branch.Col; }
    static int HalfOf(const BranchDef& branch) { return branch.Door.empty() ? 5 : 7; }
    TexelRect PicOf(const TrunkDef& node) const;
    TexelRect PicOf(const BranchDef& branch) const;
    TexelRect HomewardPic() const { return {TX - 20, 12, 41, 13}; }
    TexelRect OriginPic() const;
    // On the screen.
    Vec2 WorldToScreen(Vec2 world) const;
    Vec2 ScreenToWorld(Vec2 screen) const;
    TexelRect PicOf(const ShopDef& item) const;
    TexelRect HitOf(const ShopDef& item) const;
    TexelRect ShelfPic(int shelf) const;
    TexelRect CardPic(int door) const;
    int ShopX() const { return touch ? layout.X0() : W - 148; }
    TexelRect LeftPanel() const;
    TexelRect LeftStrip() const;
    TexelRect RightPanel() const;
    TexelRect RightTab() const { return {W - 15, 8, 13, 15}; }
    // The whole screen has room for the tree between the panels. A squarer one folds them into tabs, as the zoomed view does.
    static constexpr int RoomLeft = 251, RoomRight = 317;
    static int TrunkOn(int width) { return width >= RoomLeft + RoomRight ? std::min(width / 2, width - RoomRight) : width / 2; }
    bool Folded() const { return zoom == 2 || W < RoomLeft + RoomRight; }
    VoidRoom Room() const;
    // Where an item of the shop stands: in the strip of stars, on a shelf, or (the power item) by itself.
    struct Slot { int shelf, index; };
    static constexpr int Alone = -1, Strip = -2;
    static Slot SlotOf(const ShopDef& item);
    static int StarSplit();  // the first star of the depths
    static bool ShelfOpen(int shelf) { return System::TrunkLitId(TranscendBoard::BoardGroups[std::size_t(shelf)].Trunk); }
    static const ShopDef& Power() { return TranscendBoard::Shop.front(); }

    // --- The pointer (TranscendVoid.cpp) ---
    VoidKey KeyAt(Vec2 screen) const;
    VoidKey TreeKeyAt(Vec2 world) const;
    const ShopDef* ItemAt(Vec2 screen) const;
    bool OverPanels(Vec2 screen) const;  // or their tabs, in the zoomed view
    void TickView(Vec2 pointer);
    void TickHover(Vec2 pointer);
    void TickHold();
    void ZoomTo(int z, Vec2 at);
    float ZoomK();
    void LookAt(VoidKey key);  // hovered and explained at once
    void LookAway();
    void Press(VoidKey key);
    static double HoldSeconds(VoidKey key);
    bool CanHold(VoidKey key) const;
    void StartHold(VoidKey key, int finger);
    void StopHold();
    void FinishHold();
    void DropForMenu();
    bool Buy(const ShopDef& item);
    static void Deny();
    void Bought(std::string_view id, std::string_view sound);
    static void Persist();
    void Say(std::string_view sound) const { if (OnSound) OnSound(sound); }

    // --- The tree (VoidTree.cpp) ---
    enum class NodeLook { Lit, Next, Blocked, Open, Far };
    NodeLook LookOf(const TrunkDef& node) const;
    bool IsNew(const TrunkDef& node) const;
    bool NewWait() const { return NewSegment > 0 && NewSegAt < 0; }
    bool ShownLit(const TrunkDef& node) const;
    const TrunkDef* FirstUnlitDepth() const;
    double Since(std::string_view id) const;
    double SinceLit(const TrunkDef& node) const;
    void WatchDepthRise();
    void DrawTrunkLines(float intro);
    void DrawBranchLine(const BranchDef& branch);
    void DrawTrunkNode(const TrunkDef& node);
    void DrawBranch(const BranchDef& branch);
    void DrawGate();
    void DrawHomeward();
    void DrawRecord();
    void RestTick(int row);
    void DrawPop(int x, int y, int half, double since);
    void FlashAll();
    static std::span<const std::string_view> Numeral(const DoorDef& door);
    static int SwayAt(double now);  // what can be bought sways by a texel
    int Sway() const { return SwayAt(now); }
    // The origin opens into a pill with a word.
    struct Pill { int radius, half, arm; };
    Pill PillOf(float k) const;
    float PillK() const;
    int PillHalf() const;
    int PillSway() const;
    bool OriginCalls() const;
    void DrawOrigin();
    bool OnOrigin(Vec2 world) const;

    // --- Beside the tree (VoidPanels.cpp) ---
    bool Hovered(VoidKey::Kind kind, std::string_view id) const { return hover == VoidKey{kind, id}; }
    void Fill(const TexelRect& r, Color32 tone, float k);
    void Frame(const TexelRect& r, Color32 tone, bool dashed, float k);
    void Selected(const TexelRect& r);
    void DrawTabs(float k);
    void DrawShop(float k);
    void DrawPower(float k);
    void DrawStars();
    void DrawCell(const ShopDef& item, float k);
    void DrawStarLinks();
    void DrawStar(const ShopDef& item);
    void StarGlyph(int x, int y, int kind, Color32 tone);
    void StarPop(int x, int y, int kind, double since);
    bool Flashes(const ShopDef& item) const;
    int ShakeOf(const ShopDef& item) const;
    bool Blinks(const ShopDef& item, double phase) const;

    // --- Doors (VoidDoors.cpp) ---
    struct DoorState { bool open, chosen, cleared, ready; };
    static DoorState StateOf(const DoorDef& door);
    static bool Veiled(const DoorDef& door) { return door.Id == "c4" && !door.Open(); }
    static std::string DoorText(const DoorDef& door, std::string_view what) { return Loc::T(fmt::format("void.door.{}.{}", door.Id, what)); }
    static std::string DoorAppears(const DoorDef& door);
    static std::string AfterDoor(const TrunkDef& node);
    void DrawCard(int i, float k);
    void UpdateCards();
    void UpdateCard(int i);
    VoidPopup::Content DoorPanel(const DoorDef& door) const;
    void PickDoor(std::string_view id);
    void EnterDoor(const DoorDef& door);
    void AskAboutDust();
    void AskFirst(VoidConfirm::Question question);
    void AfterDialog();
    void TickConfirm(Vec2 pointer);

    // --- Words (VoidTexts.cpp) ---
    Label* Text(const std::string& key, TextRole role, TextAnchor anchor);
    static void Set(Label* label, std::string_view text, Color32 tone, Vec2 at, bool on = true);
    static void Hide(Label* label) { VoidShapes::Show(label->GetNode(), false); }
    void HideTexts(std::string_view keys);  // all that begin so
    static float WidthOf(Label* label) { return label->PreferredWidth() / VoidShapes::U; }
    static std::string Fitted(Label* label, const std::string& text, float texels);
    int TextScale() const { return touch ? layout.Z : labelsZoomed ? 2 : 1; }
    TreeLabel& PutLabel(const std::string& key, std::string_view text, Color32 tone, float x, float y, TextAnchor anchor = TextAnchor::MiddleCenter);
    void PutOnInk(const std::string& key, std::string_view text, Color32 tone, float x, float y, TextAnchor anchor = TextAnchor::MiddleCenter);
    void LabelTrunk(const TrunkDef& node);
    void LabelGate(const TrunkDef& node);
    void LabelBranch(const BranchDef& branch);
    void PlaceTreeLabels(bool force);
    bool LabelHidden(Vec2 at) const;
    std::int64_t ViewKey() const;
    void UpdateHud();
    bool GainsShown() const;
    void UpdateGains(float starsLeft, float dustRight, float y);
    void UpdateShopTexts();
    void UpdatePowerTexts();
    void UpdatePill();
    double ShownDust();
    static std::string CycleText();

    // --- Explanations (VoidPopups.cpp) ---
    bool Explain(VoidKey key);
    VoidPopup::Content Told(VoidKey key) const;
    VoidPopup::Content ToldOf(const TrunkDef& node) const;
    VoidPopup::Content ToldOf(const BranchDef& branch) const;
    VoidPopup::Content ToldOf(const ShopDef& item) const;
    VoidPopup::Content ToldOfOrigin() const;
    std::string TermsOf(VoidKey key, const VoidPopup::Content& content) const;
    void PlacePopup(VoidKey key);
    TexelRect PicOfKey(VoidKey key) const;
    static std::string ItemName(const ShopDef& item);
    static std::string ItemEffect(const ShopDef& item);
    static std::string ItemValue(const ShopDef& item, int level);
    static std::string ItemLock(const ShopDef& item);
    static std::string TrunkLock(const TrunkDef* node);
    static std::string ShopEffect(const ShopDef& item);
    static std::string DepthName(int level);

    // --- The star guide ---
    const ShopDef* GuideStar() const;
    bool TryGuide();
    TexelRect RevealGuideStar();
    void TickGuide(Vec2 pointer);
    void PressGuide(Vec2 point);
    void CloseGuide();

    // --- Phones (touch/VoidTouchPanels.cpp) ---
    void SetUpTouch();
    void MeasureTouch();
    void UpdateRows();
    void PlaceClips();
    static int RestRow();
    void PanIntro(float u);
    void ZoomTouch(int z, Vec2 at);
    void ViewMoved();
    void DrawTouchPanels(float k);
    void DrawRail(float k);
    void DrawDrawer(float k);
    void DrawTouchShop(float k);
    void DrawShopTab(float k);
    void UpdateTouchHud();
    bool UnderTouchPanel(Vec2 at) const;
    bool PillInView(Vec2 at) const;
    TexelPoint ToStage(int x, int y) const;

    // Where it is drawn. The canvas of the tree is the screen's, or on phones the plate.
    TranscendStage& st;
    const bool touch;
    VoidTouchLayout layout;
    TexelBuffer& tree;
    TexelBuffer* screen;  // of the panels: the magnified canvas while the view is zoomed
    const int W, H;       // of the tree's canvas
    const int TX;         // the trunk's column
    double now = 0;       // the moment of the call under way

    // The desktop's view: all of it, or a part twice as large with the panels folded away.
    int zoom = 1, viewY = 0;
    double zoomedAt = -1;
    bool labelsZoomed = false, leftOpen = false, rightOpen = false, dragging = false;
    float dragFrom = 0;
    int dragView = 0;

    // What the pointer is over, and since when; the popup shown.
    VoidKey hover, shown;
    double hoverSince = 0;
    bool popupDirty = false;

    // The press that buys a branch or breaks the gate. −1 is the pointer.
    struct HeldKey { VoidKey key; double since = 0; int finger = -1; } hold;

    // When something was lit or bought, by its id; for effects.
    std::map<std::string_view, double> boughtAt;
    double gateAt = -1, flashAt = -1, alignAt = -1;
    std::string_view shaken;  // the item that was refused
    double shakenAt = -1;
    DepthRise rise;
    int risen = 0;
    std::optional<int> riseRow;

    // Words.
    std::map<std::string, Ref<Label>, std::less<>> texts;
    std::vector<TreeLabel> labels;
    std::vector<TexelRect> inkBacks;  // behind words that lie on lines, in the world
    bool labelsShown = false;
    double nextTexts = 0;
    std::int64_t placedView = -1;
    int gateW = GateLeast;
    TexelRect hudCycle, hudDust, hudStars, hudBack{10, 3, 60, 40};
    int powerCostW = 0;
    Ref<Label> pillText;
    int pillScale = 1;

    VoidPopup popup;
    VoidTermBox terms;
    VoidConfirm confirm;
    VoidGuide guide;
    const ShopDef* guideStar = nullptr;
    double guideSeen = -1;
    bool guideDrawn = false;

    // Phones. The clips cut the texts of the view and of the panel.
    std::unique_ptr<VoidFingers> fingers;
    Ref<Node> viewClip, viewBody, panelClip, panelBody;
    TexelRect cycleBack, cycleHit;
    bool composed = false;
    int introFrom = 0, introTo = 0;

    static inline std::int64_t escHandledFrame = -1;
};

} // namespace Marrowvane
