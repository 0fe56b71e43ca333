#pragma once
// A field whose player knows the crepe dimension.

#include "tests/bonus/MouseField.h"

#include "bonus/CrepeDimension.h"

namespace Marrowvane {

class CrepeField : public MouseField {
protected:
    void SetUp() override {
        MouseField::SetUp();
        ASSERT_TRUE(skills.Read(R"({"nodes": [{"id": "crepe", "cost": [0], "effect": "CrepeDimensionUnlock", "value": 1}]})"));
        run.tree->tree = &skills;
        run.tree->Created();
        run.tree->LoadLevels({{"crepe", 1}});
        crepe = node->Add<CrepeDimension>();
        Play(FrameSeconds);
    }
    static void Press(bool down) { Input::Feed::Button(0, down); }
    void ClickPortal() {
        PointAt(crepe->PortalPosition());
        Press(true);
        Frame::Step(FrameSeconds);
        Press(false);
        Frame::Step(FrameSeconds);
    }
    void Enter() {
        crepe->RequestOpen();
        Play(0.4);
        ClickPortal();
        ASSERT_TRUE(CrepeDimension::Active());
    }
    void Hit(double damage) const { run.level->TakeDamageAt({1, 1}, damage); }
    // That much in each frame.
    void HitFor(double seconds, double damage) const {
        for (const double end = Time::Now() + seconds - FrameSeconds / 2; Time::Now() < end;) {
            Hit(damage);
            Frame::Step(FrameSeconds);
        }
    }

    SkillTreeDef skills;
    CrepeDimension* crepe = nullptr;
};

} // namespace Marrowvane
