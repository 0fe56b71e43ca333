// The ticket machine as a picture that moves.

#include "engine/core/Frame.h"
#include "effects/art/GardenSprites.h"
#include "garden/GachaMachineDisplay.h"
#include "kit/UiKit.h"
#include "platform/GameSettings.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

// Puts the machine's picture into a box, attaches the display that animates it, and measures the
// movement of one capsule and of the whole machine frame by frame. The display has to be attached
// before Unrest is asked, because the nodes it looks up belong to the display. The motion setting
// is global and is put back after each test, even a failed one.
class MachineDisplay : public testing::Test {
protected:
    void SetUp() override {
        host = Node::CreateRect("Window");
        UiKit::MakeOverlayCanvas(host, 0, true);
        box = Node::CreateRect("Box", host);
        box->SetSizeDelta({288, 288});
        picture = UiKit::MakeImage(box, "Art", GardenSprites::GachaMachine(), Color::White());
        picture->GetNode().Stretch();
    }
    void TearDown() override { GameSettings::SetMotion(0); }
    // How far the capsules and the whole machine move within half a second.
    float Unrest() const {
        const Node *motion = box->Find("GachaMotion"), *capsule = motion->Find("CapsuleGlass/Capsule0");
        const Vec2 before = capsule->AnchoredPosition();
        // Keeps the greatest distance from the start, not the last one, so a swing that is back in
        // its place after half a second still counts.
        float moved = 0;
        for (int i = 0; i < 30; ++i) {
            Frame::Step(1 / 60.0);
            moved = std::max({moved, Distance(capsule->AnchoredPosition(), before), std::abs(motion->LocalAngle())});
        }
        return moved;
    }
    Node *host, *box;
    Image* picture;
};

TEST_F(MachineDisplay, LivesOnlyInThePictureOfTheMachine) {
    EXPECT_EQ(GachaMachineDisplay::Attach(UiKit::MakeImage(box, "Other", GardenSprites::Ticket(), Color::White()), false), nullptr);
    auto* display = GachaMachineDisplay::Attach(picture, false);
    ASSERT_TRUE(display);
    // A second call finds the display that is already there and adds no other, even when its flag
    // differs.
    EXPECT_EQ(GachaMachineDisplay::Attach(picture, true), display);
    EXPECT_LT(Distance(display->ArtPointIn(*box, {24, 24}), {0, 0}), 0.01f) << "the middle of the art";
    // The art is 48 units wide in a box of 288, so one unit of art is 6 of the box: its upper left
    // corner lies 24 × 6 = 144 from the middle on both axes.
    EXPECT_LT(Distance(display->ArtPointIn(*box, {0, 48}), {-144, 144}), 0.01f);
    EXPECT_EQ(display->CapsuleSprite(5), display->CapsuleSprite(1)) << "four colours in turn";
}

TEST_F(MachineDisplay, FeelsWhatHappensToIt) {
    auto* display = GachaMachineDisplay::Attach(picture, false);
    // Without a cause nothing may move, or the checks below would prove nothing.
    EXPECT_EQ(Unrest(), 0);
    struct Case { const char* name; void (*act)(GachaMachineDisplay&); } cases[] = {
        {"a jolt", [](GachaMachineDisplay& machine) { machine.Jostle(1); }}, {"tickets", [](GachaMachineDisplay& machine) { machine.BounceTickets(10); }},
        {"a kick", [](GachaMachineDisplay& machine) { machine.KickCapsules(1); }}};
    for (const Case& c : cases) {
        c.act(*display);
        EXPECT_GT(Unrest(), 3) << c.name;
    }
    GameSettings::SetMotion(2);
    // Lets a frame pass under the new setting before Unrest notes where the capsule lies.
    Frame::Step(1 / 60.0);
    for (const Case& c : cases) {
        c.act(*display);
        EXPECT_EQ(Unrest(), 0) << c.name << " without motion";
    }
}

} // namespace
} // namespace Marrowvane
