/*
 * Checks, once as a phone and once as a desktop, that the playfield fills the camera's view
 * between the side panels, and which part of the floor behind those panels may be left undrawn.
 */
#include "engine/canvas/Canvas.h"
#include "engine/core/Frame.h"
#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "run/PlayfieldBounds.h"

#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

class Playfield : public testing::TestWithParam<DeviceForm> {
protected:
    void SetUp() override {
        Device::EditProfile() = DeviceProfile::Of(GetParam());
        camera = Node::Create("Camera")->Add<Camera>();
        camera->main = true;
        Node* node = Node::Create("Field");
        // The node sleeps until the canvas is set, so that the component does not start without
        // it.
        node->SetActive(false);
        bounds = node->Add<PlayfieldBounds>();
        bounds->canvas = Canvas::Make("Hud", 0);
        node->SetActive(true);
        Frame::Step(0.02);
    }
    // The profile is shared by the whole process, so the next test gets a phone again.
    void TearDown() override { Device::EditProfile() = DeviceProfile::Of(DeviceForm::Phone); }
    // Fixed to the left edge with side 0 and to the right with 1: anchors and pivot share that x,
    // so the width grows inward, and the height follows the canvas.
    Node* Panel(float width, float side) {
        Node* panel = Node::CreateRect("Panel", &bounds->canvas->GetNode());
        panel->SetAnchors({side, 0}, {side, 1});
        panel->SetPivot({side, 0.5f});
        panel->SetSizeDelta({width, 0});
        return panel;
    }
    Camera* camera = nullptr;
    PlayfieldBounds* bounds = nullptr;
};
INSTANTIATE_TEST_SUITE_P(, Playfield, testing::Values(DeviceForm::Phone, DeviceForm::Desktop));

TEST_P(Playfield, LiesBetweenThePanels) {
    const Rect view = camera->WorldView(), field = PlayfieldBounds::PlayfieldRect;
    EXPECT_NEAR(field.Left(), view.Left() + 0.3f, 1e-3);
    EXPECT_NEAR(field.Right(), view.Right() - 0.3f, 1e-3);
    EXPECT_NEAR(field.Bottom(), view.Bottom() + 0.7f, 1e-3);
    EXPECT_NEAR(field.Top(), view.Top() - 0.7f, 1e-3);
    EXPECT_EQ(PlayfieldBounds::VisibleFieldFrac, Rect(0, 0, 1, 1));

    bounds->leftPanel = Panel(300, 0);
    bounds->rightPanel = Panel(600, 1);
    Frame::Step(0.02);
    const float pixels = bounds->canvas->ScaleFactor();
    // Panel widths are in canvas units, so ScaleFactor turns them into screen pixels; the margin
    // of 0.3 is taken off to find the panel's edge.
    EXPECT_NEAR(camera->WorldToScreen({PlayfieldBounds::LeftWorldLimit() - 0.3f, 0}).x, 300 * pixels, 0.5f);
    EXPECT_NEAR(camera->WorldToScreen({PlayfieldBounds::RightWorldLimit() + 0.3f, 0}).x, float(Screen::Width()) - 600 * pixels, 0.5f);

    // The floor behind them need not be drawn, as long as they hide it. Only phones ask.
    float x0 = 0, x1 = 0;
    for (int frame = 0; frame < 3; ++frame) {
        Frame::Step(0.02);
        PlayfieldBounds::FloorCropSpan(x0, x1);
    }
    const bool phone = GetParam() == DeviceForm::Phone;
    EXPECT_EQ(PlayfieldBounds::FloorCropSpan(x0, x1), phone);
    EXPECT_NEAR(x1, phone ? 1 - 600 * pixels / float(Screen::Width()) : 1, 1e-3);
    // Half transparent, the panel no longer hides the floor.
    bounds->rightPanel->Add<CanvasGroup>()->SetAlpha(0.5f);
    Frame::Step(0.02);
    EXPECT_FALSE(PlayfieldBounds::FloorCropSpan(x0, x1));

    // Far wider than the screen, it would leave no field; the visible part stops at a twentieth
    // instead of zero or less.
    bounds->rightPanel->SetSizeDelta({100'000, 0});
    Frame::Step(0.02);
    EXPECT_FLOAT_EQ(PlayfieldBounds::VisibleFieldFrac.width, 0.05f);
}

} // namespace
} // namespace Marrowvane
