// What the tree's screen works out: the order of nodes, their texts, the announcements.

#include "tests/ascension/TreeScreen.h"

#include "ascension/ceremony/UnlockCeremony.h"
#include "ascension/tree/TreeEffectText.h"
#include "effects/ScreenFx.h"

#include "platform/Moment.h"

#include <algorithm>
#include <set>

namespace Marrowvane {
namespace {

TEST(TreeGraph, PutsEveryNodeAfterWhatItNeeds) {
    SkillTreeDef tree;
    ASSERT_TRUE(tree.Read(R"({"nodes": [
        {"id": "c", "needs": [{"node": "b"}], "cost": [1], "effect": "CritChance"}, {"id": "b", "needs": [{"node": "a"}], "cost": [1], "effect": "CritChance"},
        {"id": "a", "cost": [1], "effect": "CritChance"},
        {"id": "x", "needs": [{"node": "y"}], "cost": [1], "effect": "CritChance"}, {"id": "y", "needs": [{"node": "x"}], "cost": [1], "effect": "CritChance"}]})"));
    std::vector<const TreeNodeDef*> nodes;
    for (const TreeNodeDef& node : tree.nodes) nodes.push_back(&node);
    TreeGraph graph;
    graph.BuildMilestoneGraph(nodes);
    EXPECT_EQ(graph.Order(), (std::vector{2, 1, 0, 3, 4})) << "those in a circle come last";
}

struct Line {
    const char *node, *expected[3];  // at ranks 0, 1 and 2
};

TEST_F(TreeScreen, TellsWhatTheNextRankBrings) {
    const auto node = [](std::string fields) {
        static std::vector<std::unique_ptr<SkillTreeDef>> kept;
        auto& def = *kept.emplace_back(std::make_unique<SkillTreeDef>());
        EXPECT_TRUE(def.Read(R"({"nodes": [{"id": "n", "cost": [1], "max": 2, )" + fields + "}]}"));
        return &def.nodes[0];
    };
    const std::string space = "\u00A0", arrow = space + "→" + space;
    for (const Line& c : {Line{R"("effect": "GoldGainPercent", "value": 25, "unit": "percent")", {"0% > +25%", "+25% > +50%", "+50%"}},
                          {R"("effect": "CutleryDiscount", "target": "fork", "value": 5, "unit": "percent")", {"0% > -5%", "-5% > -10%", "-10%"}},
                          {R"("effect": "IdleCursorRestCut", "value": 15, "unit": "percent")", {"0% > -15%", "-15% > -30%", "-30%"}},
                          {R"("effect": "CrepeSlamPower", "value": 2, "unit": "multiplier")", {"×1 > ×2", "×2 > ×4", "×4"}},
                          {R"("effect": "JamPotBonus", "value": 1)", {"0% > +12.5%", "+12.5% > +25%", "+25%"}},
                          {R"("effect": "CritChance", "value": 60, "unit": "percent")", {"0% > 60%", nullptr, nullptr}},
                          {R"("effect": "MineDamage", "value": 4)", {"×36 > ×40", nullptr, nullptr}},
                          {R"("effect": "HoneyZoneUnlock", "unit": "flag")", {"Opens when bought", "Opens when bought", "Open"}}})
        for (int rank = 0; rank < 3; ++rank) {
            if (!c.expected[rank]) continue;
            std::string expected = c.expected[rank];
            if (const auto at = expected.find(" > "); at != expected.npos) expected.replace(at, 3, arrow);
            const std::string line = TreeEffectText::EffectDelta(*node(c.node), rank);
            EXPECT_TRUE(line.ends_with(expected)) << line << " for " << expected;
        }
}

TEST_F(TreeScreen, AnnouncesBigNodesWhenTheRunBegins) {
    Node::Create("ScreenFx")->Add<ScreenFx>();
    Node::Create("Unlocks")->Add<UnlockCeremony>();
    Ascend(20000);
    for (const char* id : {"root", "right", "far", "farther"}) EXPECT_TRUE(run.tree->TryPurchase(id));
    EXPECT_FALSE(Shows("far"));
    window->OnAscendClicked();
    Play(0.4);
    EXPECT_FALSE(ScreenFx::Instance->Banner().Shown());
    Play(0.4);
    EXPECT_TRUE(ScreenFx::Instance->Banner().Shown());

    Moment::Answer(Moment::Pause, [] { return true; });
    for (int i = 0; i < 20; ++i) {
        Play(0.1);
        EXPECT_FALSE(ScreenFx::Instance->Banner().Shown()) << "a window is open";
    }
    Moment::Answer(Moment::Pause, nullptr);
    const auto* title = ScreenFx::Instance->GetNode().Find("ScreenFxCanvas/Banner/Title")->Get<Label>();
    std::set<std::string> told;
    for (int i = 0; i < 60; ++i) {
        Play(0.1);
        if (ScreenFx::Instance->Banner().Shown()) told.insert(title->GetText());
    }
    EXPECT_EQ(told, (std::set<std::string>{"Far", "Farther"})) << "also the first one, which nobody could read";
    struct Wait { int others; float seconds; };
    for (const Wait& wait : {Wait{0, 1.7f}, {2, 0.85f}, {7, 0.4f}}) EXPECT_FLOAT_EQ(UnlockCeremony::SpacingFor(wait.others), wait.seconds);
}

} // namespace
} // namespace Marrowvane
