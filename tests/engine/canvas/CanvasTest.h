#pragma once
// A canvas on a desktop screen of 1000 × 600 pixels, and a hand that moves the mouse.

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/Layout.h"
#include "engine/core/Frame.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"

#include <gtest/gtest.h>

namespace Engine {

struct CanvasTest : testing::Test {
    Canvas* canvas;

    CanvasTest() { Restart(DeviceForm::Desktop, 1000, 600); }
    ~CanvasTest() override { Frame::Restart(); }

    void Restart(DeviceForm form, int width, int height) {
        Frame::Restart();
        DeviceProfile& profile = Device::EditProfile();
        profile.form = form;
        profile.width = width;
        profile.height = height;
        Pointers::SetDragThreshold(10);
        canvas = Canvas::Make("Canvas", 0);
        Input::Feed::MoveMouse({-100, -100});
        Step();
    }

    static void Step(int frames = 1) {
        for (int i = 0; i < frames; ++i) Frame::Step(1 / 60.0);
    }

    // A plain image by its lower left corner and size, in units of the parent from its lower left corner.
    static Image* Box(Node* parent, std::string name, Rect place) {
        Node* node = Node::CreateRect(std::move(name), parent);
        Put(node, place);
        return node->Add<Image>();
    }
    static void Put(Node* node, Rect place) {
        node->SetAnchor({0, 0});
        node->SetSizeDelta(place.Size());
        node->SetAnchoredPosition(place.Min() + place.Size() * node->Pivot());
    }

    static void MoveTo(Vec2 position) {
        Input::Feed::MoveMouse(position);
        Step();
    }
    static void Press(Vec2 position) {
        MoveTo(position);
        Input::Feed::Button(0, true);
        Step();
    }
    static void Release() {
        Input::Feed::Button(0, false);
        Step();
    }
    static void Click(Vec2 position) {
        Press(position);
        Release();
    }
    static void Wheel(Vec2 position, float notches) {
        MoveTo(position);
        Input::Feed::Wheel(notches);
        Step();
    }
};

} // namespace Engine
