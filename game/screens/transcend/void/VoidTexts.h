#pragma once

#include "transcend/void/TreeLabels.h"
#include "transcend/void/VoidMap.h"
#include "transcend/void/VoidShapes.h"
#include "transcend/void/VoidState.h"

#include <map>
#include <span>
#include <string>

namespace Marrowvane {

class TranscendStage;

// The words of the void. They lie above the texels, and are made anew some times a second or when something changed.
class VoidTexts {
public:
    VoidTexts(TranscendStage& stage, VoidState& state, VoidMap& map);
    void Update(bool on);
    void FollowView();  // the tree's words stay at their nodes
    void GridChanged() { placedView = -1; }

    // The rows of a name and of what it does, on a button of the shop.
    static int NameRow();
    static int EffectRow();

private:
    Label* Text(const std::string& key, TextRole role, TextAnchor anchor = TextAnchor::UpperLeft);
    static void Set(Label* label, std::string_view text, Color32 tone, Vec2 at, bool on = true) { VoidShapes::Write(*label, text, tone, at, on); }
    void Hide(std::string_view keys);  // all that begin so

    // The tree's (VoidTreeTexts.cpp).
    TreeLabel& PutLabel(const std::string& key, std::string_view text, Color32 tone, float x, float y, TextAnchor anchor = TextAnchor::MiddleCenter);
    void PutOnInk(const std::string& key, std::string_view text, Color32 tone, float x, float y, TextAnchor anchor = TextAnchor::MiddleCenter);
    void LabelTrunk(const TranscendBoard::TrunkDef& node);
    void LabelGate(const TranscendBoard::TrunkDef& node);
    void LabelBranch(const TranscendBoard::BranchDef& branch);
    void PlaceLabels();
    void CoverLinesBehindNames();
    bool LabelHidden(Vec2 at, float half) const;
    std::int64_t ViewKey() const;
    bool LabelUnderTouch(Vec2 at, float half) const;  // touch/VoidTouchTexts.cpp

    // Beside it.
    void UpdateReadings();
    void UpdateTouchReadings();  // on phones (touch/VoidTouchTexts.cpp)
    void UpdateGains(float starsRight, float dustLeft, float y);
    double ShownDust();

    // The doors' cards.
    struct Card {
        int index, x, y;
        float right;
        bool open;
        std::string name, status, time, reward;
        float nameLeft, rewardLeft;
        Vec2 At(float dx, int dy) const { return {float(x) + dx, float(y + dy)}; }
    };
    struct CardLook { bool largeNames = true, wholeStatus = true, largeRewards = true, headings = true; };
    void UpdateCards();
    Card CardOf(int i);
    CardLook LookOfAll(std::span<const Card> cards);
    void NameCard(const Card& card, const CardLook& look);
    void TellReward(const Card& card, const CardLook& look);
    Label* CardText(int card, std::string_view name, TextRole role, TextAnchor anchor = TextAnchor::UpperLeft);

    void UpdateShop();
    void UpdatePower();

    TranscendStage& st;
    VoidState& s;
    VoidMap& map;
    std::map<std::string, Ref<Label>, std::less<>> texts;
    std::vector<TreeLabel> labels;
    bool shown = false;
    double nextAt = 0;
    std::int64_t placedView = -1;

    // Phones: what cuts the words of the view and of the panel (touch/VoidTouchTexts.cpp).
    Ref<Node> viewClip, viewBody, panelClip, panelBody;
    void MakeClips();
    void PlaceClips();
};

} // namespace Marrowvane
