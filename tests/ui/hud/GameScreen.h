#pragma once
// The game on the screen of a phone or a desktop, and a hand that plays it.

#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "kit/UiScale.h"
#include "run/EconomyManager.h"
#include "run/LevelController.h"
#include "run/UpgradeSystem.h"

#include <gtest/gtest.h>

namespace Marrowvane {

class GameScreen : public testing::TestWithParam<DeviceForm> {
protected:
    void SetUp() override { Open(GetParam()); }
    void TearDown() override {
        Input::Reset();
        Device::EditProfile() = DeviceProfile::Of(DeviceForm::Phone);
    }

    static void Open(DeviceForm form) {
        Device::EditProfile() = DeviceProfile::Of(form);
        Frame::Restart();
        Scenes::Load("SampleScene");
        Play(0.1);
    }
    static void Play(double seconds) {
        for (const double end = Time::Real() + seconds; Time::Real() < end;) Frame::Step(1 / 60.0);
    }
    static void Point(const Node* node) { Input::Feed::MoveMouse(node->WorldRect().Centre()); }
    static void Click(const Node* node) {
        ASSERT_TRUE(node && node->Active());
        Point(node);
        Frame::Step(1 / 60.0);
        Input::Feed::Button(0, true);
        Frame::Step(1 / 60.0);
        Input::Feed::Button(0, false);
        Play(0.15);
    }
    // A finger that stays for a while, and may stray meanwhile.
    static void Rest(Vec2 at, double seconds, float strayMm = 0) {
        const int finger = Input::Feed::TouchBegin(at);
        Play(seconds / 2);
        Input::Feed::TouchMove(finger, at + Vec2{strayMm * UiScale::Dpi() / 25.4f, 0});
        Play(seconds / 2);
        Input::Feed::TouchEnd(finger);
        Play(0.1);
    }
    static std::string TextOf(const Node* node, const char* path) {
        const Node* found = node->Find(path);
        const auto* label = found && found->Active() ? found->Get<Label>() : nullptr;
        return label && label->EnabledSelf() ? label->GetText() : "";
    }
    static void HaveGold(double gold) {
        EconomyManager::Instance->LoadGold(gold);
        Play(0.2);
    }
};

} // namespace Marrowvane
