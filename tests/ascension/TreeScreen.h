#pragma once
// A small tree on its screen, and a player's mouse on it.
//
//     farther, left, root, right, far    stand in a row; root opens left and right, right opens far, far opens farther.

#include "engine/canvas/TextGraphic.h"
#include "engine/core/Frame.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "ascension/tree/SkillTreeNodeView.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/CutleryTable.h"
#include "run/LevelTable.h"
#include "run/RunSystems.h"
#include "text/Loc.h"

#include <gtest/gtest.h>

namespace Marrowvane {

class TreeScreen : public testing::Test {
protected:
    static constexpr const char* Tree = R"({"nodes": [
        {"id": "root", "x": 0, "y": 0, "max": 2, "cost": [5, 10], "effect": "GoldGainPercent", "value": 25, "unit": "percent"},
        {"id": "left", "tier": 1, "x": -100, "y": 0, "needs": [{"node": "root"}], "cost": [20], "effect": "AllCutleryDamage", "value": 5, "unit": "percent"},
        {"id": "right", "tier": 1, "x": 100, "y": 0, "needs": [{"node": "root"}], "cost": [20], "effect": "CritChance", "value": 5, "unit": "percent"},
        {"id": "far", "tier": 1, "x": 200, "y": 0, "needs": [{"node": "right"}], "cost": [900], "effect": "GoldGainMult", "value": 2, "unit": "multiplier", "milestone": true, "big": true, "name": "Far"},
        {"id": "farther", "tier": 1, "x": -200, "y": 0, "needs": [{"node": "far"}], "cost": [9000], "effect": "CritDamage", "value": 5, "unit": "percent", "milestone": true, "big": true, "name": "Farther"}]})";

    virtual DeviceForm Form() const { return DeviceForm::Desktop; }

    void SetUp() override {
        Device::EditProfile() = DeviceProfile::Of(Form());
        Loc::SetLanguage("en");
        ASSERT_TRUE(levels.Read(R"({"fruit": [{"id": "grape"}]})", R"({"surfaces": [{"id": "raw"}]})",
                                R"({"levels": [{"group": 0, "fruit": "grape", "surface": "raw", "hp": 100, "jam": 10}]})"));
        ASSERT_TRUE(cutlery.Read(R"({"tiers": [{"id": "fork"}]})"));
        ASSERT_TRUE(tree.Read(Tree));
        run = RunSystems::Create(levels, cutlery, tree);
        window = SkillTreeWindow::AddToScene(run, nullptr);
        Play(0.2);
    }
    void TearDown() override {
        Frame::Restart();
        Device::EditProfile() = DeviceProfile::Of(DeviceForm::Phone);
    }

    static void Play(double seconds) {
        for (; seconds > 1e-6; seconds -= 0.02) Frame::Step(0.02);
    }
    // The end of a run that has brought so much jam.
    void Ascend(int jam) {
        run.ascension->GrantJam(jam);
        run.ascension->Ascend();
        window->Open();
        Play(0.6);
    }

    SkillTreeNodeView& View(std::string_view id) { return *window->Views()[std::size_t(run.tree->Find(id)->index)]; }
    int Rank(std::string_view id) { return run.tree->GetLevel(id); }
    static Vec2 Middle(const Component& of) { return SkillTreeWindow::ScreenRectOf(&of.GetNode()).Centre(); }

    void PointAt(Vec2 place) {
        Input::Feed::MoveMouse(place);
        Play(0.02);
    }
    void Press(int button = 0) {
        Input::Feed::Button(button, true);
        Play(0.02);
        Input::Feed::Button(button, false);
        Play(0.02);
    }
    void Click(std::string_view id) {
        PointAt(Middle(View(id)));
        Press();
    }

    // Whether a text is to be read anywhere now.
    static bool Shows(std::string_view text) {
        for (const Label* label : FindAll<Label>())
            if (label->GetText() == text && label->RenderAlpha() > 0 && label->InheritedAlpha() > 0) return true;
        return false;
    }

    LevelTable levels;
    CutleryTable cutlery;
    SkillTreeDef tree;
    RunSystems run{};
    SkillTreeWindow* window = nullptr;
};

} // namespace Marrowvane
