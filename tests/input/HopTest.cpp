// The whole way from the player's hand to a hop, in both forms.

#include "tests/cutlery/Field.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/picture/Renderer.h"
#include "engine/picture/Texture.h"
#include "input/ClickRadiusController.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"

namespace Marrowvane {
namespace {

// Lets the player's real input run through the pointer, the brushes and ClickRadiusController down
// to the forks. Each test calls Begin() with its device form before it feeds anything; three forks
// then lie in a row at y 2.5, at x -4, 0 and 4.
class Hands : public Field {
protected:
    void Begin(DeviceForm form) {
        // The form must be set before TouchBrushes::Boot() and the controller, which start under
        // it.
        Device::EditProfile() = DeviceProfile::Of(form);
        // Far longer than the longest play here, which is 60 seconds, so a ring that is left alone
        // doesn't wander off to other forks.
        TouchBrushes::Tune.idleWait = 1000;
        TouchBrushes::Boot();
        Node* node = Node::Create("Hand");
        // The node stays inactive until the tree and the renderer are set, so the controller
        // doesn't start without them.
        node->SetActive(false);
        hand = node->Add<ClickRadiusController>();
        hand->skillTree = run.tree;
        hand->indicatorRenderer = Node::Create("Ring")->Add<SpriteRenderer>();
        node->SetActive(true);
        spawner->SpawnBonus(Fork(), 2, false);
        // Far from each other and from the rings that stand on the field at first.
        for (int i = 0; i < 3; ++i) Piece(std::size_t(i)).GetNode().SetPosition(Vec2{-4 + 4 * float(i), 2.5f});
        // Without a range a fork lands where it rose, and a pointer that rests there meets it
        // again.
        for (CutleryDef& def : cutlery.tiers) def.hopRange = 0;
    }
    void TearDown() override {
        Device::EditProfile() = DeviceProfile::Of(DeviceForm::Phone);
        Field::TearDown();
    }
    Vec2 OnScreen(Vec2 world) const { return camera->WorldToScreen(world); }
    ClickRadiusController* hand = nullptr;
};

TEST_F(Hands, AMouseThatRestsOnAForkHopsItAgainAfterEachLanding) {
    Begin(DeviceForm::Desktop);
    Input::Feed::MoveMouse(OnScreen(PlaceOf(Piece(0))));
    Frame::Step(FrameSeconds);
    Frame::Step(FrameSeconds);
    EXPECT_FALSE(Piece(0).IsGrounded());
    EXPECT_TRUE(Piece(1).IsGrounded());
    // The counter is static and runs on through the tests, so only the difference means anything.
    const std::int64_t hops = CutleryInstance::ManualHops;
    Play(2);
    // About four hops in two seconds, one for each half second of flight, with one more or less
    // for where the count begins.
    EXPECT_NEAR(double(CutleryInstance::ManualHops - hops), 4, 1);

    // It isn't swept: what it leaps over stays.
    Input::Feed::MoveMouse(OnScreen({4, -3}));
    Play(1);
    const std::int64_t before = CutleryInstance::ManualHops;
    Input::Feed::MoveMouse(OnScreen({-4, -3}));
    Play(0.5);
    EXPECT_EQ(CutleryInstance::ManualHops, before);
}

TEST_F(Hands, AFingerHopsAllThatItPassesEvenBetweenTwoFrames) {
    Begin(DeviceForm::Phone);
    Frame::Step(FrameSeconds);
    const int finger = Input::Feed::TouchBegin(OnScreen({-5.5f, 2.5f}));
    Frame::Step(FrameSeconds);
    EXPECT_TRUE(TouchBrushes::Active() && PointerSource::Held());
    // One move across the whole row within a single frame. Looking only at the finger's new place
    // would miss all three, so its path has to be swept.
    Input::Feed::TouchMove(finger, OnScreen({5.5f, 2.5f}));
    Frame::Step(FrameSeconds);
    for (std::size_t i = 0; i < 3; ++i) EXPECT_FALSE(Piece(i).IsGrounded()) << i;
    EXPECT_EQ(Piece(0).LastHopSource(), HopSource::Manual);
    EXPECT_TRUE(ClickRadiusController::CursorShown);

    // The ring stays where it lifts, and goes on.
    Input::Feed::TouchMove(finger, OnScreen(PlaceOf(Piece(2))));
    Input::Feed::TouchEnd(finger);
    Play(1.5);
    EXPECT_FALSE(PointerSource::Held());
    // After the lift the ring stands on the third fork and hops it by itself. The first is out of
    // its reach, so its last hop is still the finger's.
    EXPECT_EQ(Piece(2).LastHopSource(), HopSource::CursorStand);
    EXPECT_EQ(Piece(0).LastHopSource(), HopSource::Manual);
}

TEST_F(Hands, ATouchIsPressAndReleaseAtOnce) {
    Begin(DeviceForm::Phone);
    const int mark = PointerSource::FingerMark();
    EXPECT_EQ(mark, PointerSource::NoFingerMark);
    const int first = Input::Feed::TouchBegin({500, 500});
    Frame::Step(FrameSeconds);
    // A mark remembers which fingers have already come down. The first is older than it and the
    // second is newer, and LiftNowAfter() accepts only the newer.
    const int opened = PointerSource::FingerMark();
    const int second = Input::Feed::TouchBegin({900, 500});
    Frame::Step(FrameSeconds);
    // On a touch screen a finger that is down isn't a press yet. The press is told when it lifts,
    // so Down() and Up() are true in the same frame.
    EXPECT_FALSE(PointerSource::Down());
    Input::Feed::TouchEnd(first);
    Frame::Step(FrameSeconds);
    EXPECT_TRUE(PointerSource::Down() && PointerSource::Up());
    // The place is that of the finger that lifted, although the other is still on the screen.
    EXPECT_EQ(PointerSource::ScreenPosition(), Vec2(500, 500));
    EXPECT_TRUE(PointerSource::LiftNow());
    EXPECT_FALSE(PointerSource::LiftNowAfter(opened)) << "that finger was there before";
    Input::Feed::TouchEnd(second);
    Frame::Step(FrameSeconds);
    EXPECT_TRUE(PointerSource::LiftNowAfter(opened));
}

// A press that closes its window is over before the field looks at it, and isn't for the field all the same.
TEST_F(Hands, ATapThatClosesAWindowDoesntReachTheField) {
    for (const DeviceForm form : {DeviceForm::Phone, DeviceForm::Desktop}) {
        Begin(form);
        Node* window = Node::CreateRect("Window", &Canvas::Make("Canvas", 0)->GetNode());
        window->SetSizeDelta({200, 200});
        window->Add<Image>();
        window->Add<Button>()->OnClick.Add(window, [window] { window->SetActive(false); });
        Frame::Step(FrameSeconds);
        Input::Feed::MoveMouse(Screen::Size() / 2);
        // The first click meets the window and closes it; the second falls on the same spot with
        // the window gone.
        for (const bool stands : {true, false}) {
            // Press and release both arrive before one step, so the frame has to notice a press
            // that is already over.
            for (const bool down : {true, false}) Input::Feed::Button(0, down);
            Frame::Step(FrameSeconds);
            EXPECT_TRUE(PointerSource::Down());
            // The first time the window is already inactive here, yet the press must still count
            // as over it, or the same click would go on to the field.
            EXPECT_EQ(PointerSource::OverUI(), stands);
            Vec2 at;
            EXPECT_EQ(TouchBrushes::TryPress(at, 1), form == DeviceForm::Phone && !stands);
            Frame::Step(FrameSeconds);
        }
        // Begin() runs again for the next form, and its Boot() should not meet the brushes of the
        // last one. There may be none, hence the check.
        if (TouchBrushes::Instance) DestroyNow(&TouchBrushes::Instance->GetNode());
    }
}

// Such as the crepe's portal: it needn't be quick, but what came up under the finger wasn't meant.
TEST_F(Hands, APressOnTheFieldMayLast) {
    Begin(DeviceForm::Phone);
    const int finger = Input::Feed::TouchBegin({500, 500});
    for (int i = 0; i < 36; ++i) Frame::Step(FrameSeconds);
    Input::Feed::TouchEnd(finger);
    Frame::Step(FrameSeconds);
    Vec2 at;
    EXPECT_TRUE(TouchBrushes::TryPress(at, 1));
    // Both calls ask about the same lift with no frame between them, so the second argument alone
    // turns the answer from yes to no.
    EXPECT_FALSE(TouchBrushes::TryPress(at, 0.3));
}

TEST_F(Hands, ForksHopByThemselvesAtTheirRate) {
    Begin(DeviceForm::Desktop);
    // The mouse is kept below the row, so no hop comes from the hand.
    Input::Feed::MoveMouse(OnScreen({0, -3}));
    SkillTreeDef automatic;
    ASSERT_TRUE(automatic.Read(R"({"nodes": [{"id": "auto", "cost": [0], "effect": "AutoTrigger", "value": 20}]})"));
    run.tree->tree = &automatic;
    // The tree has to take up its new definition before LoadLevels() can find the node "auto" in
    // it.
    run.tree->Created();
    run.tree->LoadLevels({{"auto", 1}});
    // The rate is asked of the tree and not written here, so the test holds for whatever the value
    // of 20 comes to.
    const float rate = run.tree->AutoTriggerRate();
    ASSERT_GT(rate, 0);
    // Gold serves as the count of hops from here on, so what came in before is cleared.
    run.economy->ResetGold();
    Play(60);
    // Pieces in the air don't count, so it is a little less than 3 × 60 × the rate.
    EXPECT_NEAR(run.economy->Gold(), 180 * double(rate) * 0.9, 180 * double(rate) * 0.12);
}

// Its picture doesn't grow with the square of the ring, and looks like a piece of the whole one.
TEST_F(Hands, ARingIsMadeOfCopiesOfOneDash) {
    for (const auto& [size, dashes] : {std::pair{64, 4}, {2048, 140}}) {
        SCOPED_TRACE(size);
        const float white = size == 64 ? 0.2f : 0.01f, outline = white / 3;
        const Owned<Sprite> ring = CursorRings::Bake(size, white, outline, dashes, 0.62f), dash = CursorRings::BakeDash(size, white, outline, dashes, 0.62f);
        const Owned<Texture> whole = ring->GetTexture(), piece = dash->GetTexture();
        // The whole picture has size × size pixels, but the dash may have fewer than size × 32:
        // for 2048 that is 65,536 against more than four million.
        EXPECT_LT(piece->Width() * piece->Height(), size * 32);
        // The dash has its pivot in the middle of the ring. Taking the pivot from half the size
        // gives the corner where the piece lies in the whole picture.
        const int left = size / 2 - RoundToInt(dash->PivotPixels().x), bottom = size / 2 - RoundToInt(dash->PivotPixels().y);
        std::int64_t inWhole = 0, inPiece = 0;
        for (const Color32 pixel : whole->Pixels()) inWhole += pixel.a;
        for (int y = 0; y < piece->Height(); ++y)
            for (int x = 0; x < piece->Width(); ++x) {
                const Color32 pixel = piece->Pixels()[std::size_t(y * piece->Width() + x)];
                inPiece += pixel.a;
                // Clear pixels are passed over, because the whole ring may show a neighbouring
                // dash there.
                if (pixel.a > 0) {
                    EXPECT_EQ(pixel, whole->Pixels()[std::size_t((bottom + y) * size + left + x)]);
                }
            }
        // As many copies as there are dashes must cover as much as the whole ring does, within two
        // in a hundred. A piece that was cut off or drawn twice would show here.
        EXPECT_NEAR(double(inPiece * dashes) / double(inWhole), 1, 0.02);
    }
}

} // namespace
} // namespace Marrowvane
