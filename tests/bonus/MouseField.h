#pragma once
// A field on a desktop, with the mouse in its corner.

#include "tests/cutlery/Field.h"

#include "engine/device/Device.h"
#include "engine/device/Input.h"

namespace Marrowvane {

class MouseField : public Field {
protected:
    void SetUp() override {
        Device::EditProfile() = DeviceProfile::Of(DeviceForm::Desktop);
        Field::SetUp();
        Away();
        node = Node::Create("Bonus");
    }
    void TearDown() override {
        DestroyNow(node);
        DestroyNow(&camera->GetNode());
        Device::EditProfile() = DeviceProfile::Of(DeviceForm::Phone);
        Field::TearDown();
    }
    void PointAt(Vec2 world) const { Input::Feed::MoveMouse(camera->WorldToScreen(world)); }
    static void Away() { Input::Feed::MoveMouse({0, 0}); }

    Node* node = nullptr;  // for what is tested
};

} // namespace Marrowvane
