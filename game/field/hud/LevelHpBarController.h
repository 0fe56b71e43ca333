#pragma once
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "hud/LevelNumber.h"
#include "text/UiFonts.h"

namespace Engine {
class CanvasGroup;
}

namespace Marrowvane {

class DoorChip;
class HpBarFill;
class LevelController;
class SurfaceRenderer;
struct LevelDef;

// The bar at the top: which fruit this is, how much of it is left, how fast it shrinks and how much jam it will give.
// It fades while the pointer rests on it, so that the field below can be seen.
class LevelHpBarController final : public Component {
public:
    static inline Ref<LevelHpBarController> Instance;
    static inline Fresh<bool> DoorChipHidden{false};  // on the way home
    static inline Fresh<float> Veiled{0};             // so much of it is in the dark there
    static constexpr float BarHeight = 45, NameLineHeight = 45;
    static constexpr Color TextOutline{0.04f, 0.03f, 0.03f, 0.95f};

    // What the scene sets.
    Ref<LevelController> fruit;
    float barWidth = 522, nameTopMargin = 6;
    float hoverMinAlpha = 0.15f, hoverPadPixels = 12;
    float hoverFadeSpeed = 8, hoverRestoreSpeed = 3;  // of its alpha, a second

    // For those who place themselves around it.
    Node* BarRect() const { return &GetNode(); }
    Node* BodyRect() const { return body; }  // moves as the bar shakes
    Rect Covered() const;                    // the pixels that it and its texts hide, up to the screen's edge
    float ShownEdge() const;                 // the share of the bar that is shown filled
    void SetUnderBarGap(float units);        // makes room right under it
    float DoorChipEnd() const;               // the chip's lower edge, from the bar's upper one; 0 without it

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Update() override;

private:
    // Building.
    void BuildBody();
    void BuildTexts();
    Label* MakeText(std::string name, TextRole role, TextAnchor anchor, Color color, Color outline);

    // The fruit.
    void OnHpChanged();
    void OnLevelKilled();
    void OnLevelChanged();
    void OnChainBreak(Vec2, float, const LevelDef*);
    void Arrive(const LevelDef* level, bool animate);
    double CurrentFraction() const;
    const LevelDef* DisplayLevel() const;  // the one that a running wipe uncovers, else the current one
    void TellSignals();

    // Texts (LevelBarTexts.cpp).
    void RefreshTexts();
    void RefreshHp();
    void RefreshReward();
    void ShowBoss(bool boss);
    void BuildBossTag();
    void LayOutPrefix();
    void FitName();
    float RoomBeside() const;
    TextRole NarrowestRole() const;
    void SetNameRole(TextRole role);
    void RefreshDps(double now);
    void PaintDps(double now);
    void PopName(double now);

    void FadeUnderPointer();

    Ref<Node> body;
    Ref<HpBarFill> fill;
    Ref<DoorChip> doorChip;
    Ref<CanvasGroup> group;
    Ref<Label> nameText, hpText, dpsText, rewardText, bossTagText;
    Ref<Node> bossTag;
    Ref<SurfaceRenderer> hookedSurface;

    bool killPending = false, bankedKill = false, bossFalls = false, textsDirty = false, screenChanged = false, hoverInside = false, rewarded = true;
    float underGap = 0, hoverAlpha = 1;

    LevelNumber number;
    std::string fullName;
    TextRole nameRole = TextRole::Small;
    bool bossShown = false;
    float bossOffset = 0, nameRight = 0;  // room of the tag with its gap, and where the name ends
    double namePopAt = Time::LongAgo;

    double hpShown = -1, maxShown = -1;
    double jamShown = -1;
    float rewardWidth = 0;
    bool reclearShown = false;
    double dpsShown = -1, dpsAt = Time::LongAgo;
    float dpsRatio = 0, dpsWidth = 0, dpsSeen = 0, dpsReserve = 0;  // of the fruit a second; widths: now, the widest yet, kept free
    float dpsAside = 0;  // so far it stands out beyond the bar, for a long name
};

} // namespace Marrowvane
