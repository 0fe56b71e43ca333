#include "engine/canvas/Layout.h"
#include "hud/BulkSelector.h"
#include "hud/GoldVoidHole.h"
#include "hud/RightPanelController.h"
#include "hud/ShopCategory.h"
#include "persistence/SaveSystem.h"
#include "platform/GameSettings.h"
#include "progression/SkillTreeSystem.h"
#include "progression/TranscendSystem.h"
#include "run/AutoBuyer.h"
#include "tests/ui/hud/GameScreen.h"
#include "text/Loc.h"

namespace Marrowvane {
namespace {

class Shop : public GameScreen {
protected:
    static RightPanelController& Panel() { return *RightPanelController::Instance; }
    static const Node* Row(const char* name) {
        for (PurchaseRow* row : Panel().GetNode().AllInChildren<PurchaseRow>(true))
            if (row->GetNode().name == name) return &row->GetNode();
        return nullptr;
    }
    static const CutleryDef* Fork() { return UpgradeSystem::Instance->Table()->Get(0); }
    static void UnlockAll() {
        IdLevels all;
        for (const TreeNodeDef* node : SkillTreeSystem::Instance->Nodes()) all.push_back({node->id, node->maxLevel});
        SkillTreeSystem::Instance->LoadLevels(all);
        SaveSystem::Instance->UnlockUpgrades();
        Play(1);
    }
};
INSTANTIATE_TEST_SUITE_P(, Shop, testing::Values(DeviceForm::Phone, DeviceForm::Desktop));

TEST_P(Shop, ANewcomerBuysForksAndThenTheUpgrades) {
    const Node* fork = Row("row.fork.Count");
    HaveGold(9);
    Click(fork);
    EXPECT_EQ(UpgradeSystem::Instance->GetCountLevel(Fork()), 0) << "9 gold don't buy a fork of 10";

    HaveGold(1000);
    EXPECT_FALSE(Row("row.unlock")->Active());
    Click(fork);
    Click(fork);
    EXPECT_EQ(TextOf(fork, "Count"), "2/" + std::to_string(UpgradeSystem::Instance->MaxCountLevel(Fork())));
    EXPECT_EQ(Panel().UpgradeTabRect(), nullptr);

    const double before = EconomyManager::Instance->Gold();
    Point(Row("row.unlock"));
    for (const bool down : {true, false, true, false}) Input::Feed::Button(0, down);
    Play(0.15);
    EXPECT_NEAR(before - EconomyManager::Instance->Gold(), 50, 3) << "a double click pays once; a landing may pay meanwhile";
    EXPECT_FALSE(Row("row.unlock")->Active());
    Play(0.6);
    Click(Panel().UpgradeTabRect());
    EXPECT_TRUE(Panel().UpgradeTabSelected());
    Click(Row("row.fork.Gold"));
    EXPECT_EQ(UpgradeSystem::Instance->GetGoldLevel(Fork()), 1);
    EXPECT_FALSE(Row("row.fork.Damage")->Active()) << "it needs three levels of gold first";
}

// Prices of the first forks are what the table says; the row shows the price of what a click would buy.
TEST_P(Shop, AClickBuysAsManyAsTheSelectorSays) {
    const UpgradeSystem& shop = *UpgradeSystem::Instance;
    const double three = shop.Cost(UpgradeSystem::Track::Count, Fork(), 3), seven = shop.Cost(UpgradeSystem::Track::Count, Fork(), 7);
    const struct { int mode; double gold; int bought; } cases[] = {
        {BulkSelector::One, seven, 1}, {BulkSelector::Five, three, 3}, {BulkSelector::Five, seven, 5},
        {BulkSelector::Max, seven, 7}, {BulkSelector::Max, 1, 0},      {BulkSelector::Max, 1e9, shop.MaxCountLevel(Fork())},
    };
    for (const auto& c : cases) {
        UpgradeSystem::Instance->ResetForAscension();
        SaveSystem::Instance->SetBulkMode(c.mode);
        HaveGold(c.gold);
        Click(Row("row.fork.Count"));
        EXPECT_EQ(shop.GetCountLevel(Fork()), c.bought) << "mode " << c.mode << ", gold " << c.gold;
    }
    EXPECT_EQ(TextOf(Row("row.fork.Count"), "Price"), "MAX");
}

TEST_P(Shop, ThePriceBuysAlsoBelowTheSwitchForBuyingByItself) {
    UnlockAll();
    HaveGold(1000);
    const Node* row = Row("row.fork.Count");
    const Node* automatic = row->Find("AutoToggle");
    const Vec2 a = automatic->WorldRect().Centre(), price{a.x, row->Find("Coin")->WorldRect().Centre().y};
    const struct { Vec2 at; int forks; bool buysByItself; } presses[] = {{price, 1, false}, {a, 1, true}, {a, 1, true}};  // a double press means it once
    for (const auto& press : presses) {
        Input::Feed::MoveMouse(press.at);
        for (const bool down : {true, false}) Input::Feed::Button(0, down), Frame::Step(1 / 60.0);
        EXPECT_EQ(UpgradeSystem::Instance->GetCountLevel(Fork()), press.forks);
        EXPECT_EQ(AutoBuyer::Instance->IsBuyOn("fork"), press.buysByItself);
    }
}

TEST_P(Shop, ACountLosesItsLimitBeforeTheCoinCoversIt) {
    GameSettings::SetNumberNotation(1);
    Loc::SetLanguage("ja");
    Scenes::Load("SampleScene");
    Play(0.1);
    UnlockAll();
    SaveSystem::Instance->SetBulkMode(BulkSelector::Max);
    HaveGold(1e30);
    UpgradeSystem::Instance->TryPurchase(UpgradeSystem::Track::Count, UpgradeSystem::Instance->Table()->Find("knife"), 12);
    Play(1);
    EXPECT_EQ(TextOf(Row("row.knife.Count"), "Count"), "12");
    GameSettings::SetNumberNotation(0);
    Loc::SetLanguage("en");
}

TEST_P(Shop, ATierThatBuysForItselfIsFoldedOnPhonesUntilItIsOpened) {
    UnlockAll();
    Click(Panel().UpgradeTabRect());
    ShopCategory* forks = Panel().GetNode().AllInChildren<ShopCategory>(true).at(0);
    const auto automate = [&](bool on) {
        AutoBuyer::Instance->SetUpgrade("fork", on);
        Play(1);
        return forks->Collapsed();
    };
    EXPECT_FALSE(automate(false));
    EXPECT_EQ(automate(true), GetParam() == DeviceForm::Phone);
    if (!forks->Collapsed()) return;
    EXPECT_FALSE(forks->Body()->ActiveSelf());
    Click(&forks->GetNode());
    EXPECT_FALSE(automate(false) || automate(true)) << "the player's choice stays";
}

TEST_P(Shop, TheListScrollsInWholeTexels) {
    UnlockAll();
    Click(Panel().UpgradeTabRect());
    const Node* list = Panel().GetNode().Find("ScrollView");
    const Node* content = list->Find("ScrollContent");
    Point(list);
    Play(0.05);
    if (GetParam() == DeviceForm::Desktop) {
        for (int notch = 0; notch < 3; ++notch) Input::Feed::Wheel(-1), Play(0.05);
    } else {
        Input::Feed::Button(0, true);
        for (int step = 1; step <= 20; ++step) Play(0.01), Input::Feed::MoveMouse(list->WorldRect().Centre() + Vec2{0, float(step) * 10});
        Play(0.2);
        Input::Feed::Button(0, false);
        Play(2);
    }
    const float y = content->AnchoredPosition().y;
    EXPECT_EQ(std::fmod(y, 3), 0);
    EXPECT_GT(y, 100);
    Panel().ShowShopTab();
    EXPECT_EQ(content->AnchoredPosition().y, 0);
}

// A list that goes on ends in the middle of a line, and a hand reaches it down to the frame.
TEST_P(Shop, AListThatGoesOnShowsIt) {
    const Node* list = Panel().GetNode().Find("ScrollView");
    EXPECT_FALSE(list->Find("ListEnd")) << "one fork";
    UnlockAll();
    Click(Panel().UpgradeTabRect());
    const Node* sill = list->Find("ListEnd");
    ASSERT_TRUE(sill && sill->Active());
    const float end = sill->WorldRect().Top();
    EXPECT_LT(list->WorldRect().Bottom() - Panel().GetNode().WorldRect().Bottom(), 15 * list->WorldScale().y);
    EXPECT_TRUE(std::ranges::any_of(list->AllInChildren<LayoutElement>(), [end](const LayoutElement* line) {
        const Rect place = line->GetNode().WorldRect();
        return line->minHeight > 0 && line->GetNode().name != "ListEnd" && place.Top() > end && place.Bottom() < end;
    }));
    for (int tap = 0; tap < 40 && sill->Active(); ++tap) Click(sill), Play(1);
    EXPECT_FALSE(sill->Active()) << "taps lead to the end";
}

// Once nothing that is left can be seen, the list moves on, but not under a hand.
TEST_P(Shop, FullRowsMakeWay) {
    if (GetParam() == DeviceForm::Desktop) return;  // all rows fit
    UnlockAll();
    Play(1);
    UpgradeSystem& shop = *UpgradeSystem::Instance;
    const Node* content = Panel().GetNode().Find("ScrollView/ScrollContent");
    const Node* field = Panel().GetNode().Parent();
    EXPECT_EQ(content->AnchoredPosition().y, 0);
    Point(content->Parent());
    Input::Feed::Button(0, true);
    for (int tier = 0; tier < 5; ++tier) {
        const CutleryDef* def = shop.Table()->Get(tier);
        HaveGold(1e60);
        EXPECT_GT(shop.TryPurchase(UpgradeSystem::Track::Count, def, shop.MaxCountLevel(def)), 0);
    }
    Play(2);
    EXPECT_EQ(content->AnchoredPosition().y, 0) << "a finger lies there";
    Input::Feed::Button(0, false);
    Input::Feed::MoveMouse(field->WorldRect().Centre());
    Play(3);
    const Rect left = Row("row.chainsaw.Count")->WorldRect(), seen = content->Parent()->WorldRect();
    EXPECT_TRUE(left.Top() <= seen.Top() && left.Bottom() >= seen.Bottom());
    Panel().ShowShopTab();
    Play(0.5);
    EXPECT_EQ(content->AnchoredPosition().y, 0) << "a tab opens at its top";
    Play(3);
    EXPECT_TRUE(Row("row.chainsaw.Count")->WorldRect().Bottom() >= seen.Bottom()) << "where nothing is left to buy";

    for (int tier = 0; tier < 5; ++tier)
        for (const UpgradeSystem::Track track : UpgradeSystem::UpgradeTracks)
            for (int level = 0; level < 500 && shop.TryPurchase(track, shop.Table()->Get(tier), 1) > 0; ++level) HaveGold(1e60);
    EXPECT_EQ(shop.TryPurchase(UpgradeSystem::Track::Count, shop.Table()->Get(5), 1), 1);
    Click(Panel().UpgradeTabRect());
    Play(3);
    const Node* tool = content->Find("UpgradeContent/cat.chainsaw");
    ASSERT_TRUE(tool);
    EXPECT_TRUE(tool->WorldRect().Top() <= seen.Top() + 1 && tool->WorldRect().Bottom() > seen.Bottom()) << "an upgrade comes with its tool's name";
}

// Behind the door of the one blade the purse is a hole into the void.
TEST_P(Shop, NothingIsSoldBehindTheDoorOfTheOneBlade) {
    const Node* hole = nullptr;
    const auto count = [&](Color32 ink) { return std::ranges::count(hole->Get<GoldVoidHole>()->Picture()->Buf, ink); };
    TranscendSave record;
    record.activeDoor = "c3";
    TranscendSystem::Import(record);
    Play(1);
    hole = Panel().GetNode().Find("GoldPlate/GoldVoidHole");
    ASSERT_TRUE(hole && hole->Active());
    EXPECT_EQ(TextOf(&Panel().GetNode(), "GoldPlate/Gold"), "");
    EXPECT_EQ(hole->Get<GoldVoidHole>()->Picture()->H, RoundToInt(hole->Size().y / 3));
    const auto motes = count(TT::Mid);
    EXPECT_GT(count(TT::Ink), count(TT::Deep));
    Panel().PunchGold();
    Panel().PunchGold();
    Play(0.1);
    EXPECT_NEAR(double(count(TT::Mid) - motes), 8, 2) << "one ripple around one texel";

    TranscendSystem::Import({});
    Play(0.1);
    EXPECT_FALSE(hole->Active());
    EXPECT_NE(TextOf(&Panel().GetNode(), "GoldPlate/Gold"), "");
}

TEST_P(Shop, ForksHaveNoLimitBehindTheirDoor) {
    EXPECT_EQ(TextOf(Row("row.fork.Count"), "Count"), "0/20");
    TranscendSave record;
    record.activeDoor = TranscendSystem::ForkDoor;
    TranscendSystem::Import(record);
    Play(0.3);
    EXPECT_EQ(TextOf(Row("row.fork.Count"), "Count"), "0") << "before the first gold";
    TranscendSystem::Import({});
}

// On the way home a tier's row leaves with its last piece, and what is below moves up.
TEST_P(Shop, WhatIsErasedLeavesNoGap) {
    UnlockAll();
    const Node *fork = Row("row.fork.Count"), *spatula = Row("row.spatula.Count"), *knife = Row("row.knife.Count");
    const auto below = [](const Node* upper, const Node* lower) { return upper->WorldRect().Top() - lower->WorldRect().Top(); };
    const float step = below(fork, spatula);
    Panel().EraseTierRow(UpgradeSystem::Instance->Table()->Get(1), 0.5f);
    Play(0.3);
    EXPECT_TRUE(spatula->Active());
    Play(1.5);
    EXPECT_FALSE(spatula->Active());
    EXPECT_NEAR(below(fork, knife), step, 0.5f);

    const Node* bar = Panel().UpgradeTabRect()->Parent();
    Panel().EraseBars(0.5f);
    Play(1.8);
    EXPECT_FALSE(bar->Active());
}

TEST(ShopPanel, MultipliersAreShort) {
    for (auto [value, text] : {std::pair{1.5, "×1.50"}, {12.34, "×12.3"}, {150.0, "×150"}, {2.5e6, "×2.5M"}}) EXPECT_EQ(RightPanelController::FormatMult(value), text);
}

} // namespace
} // namespace Marrowvane
