#include "engine/canvas/Roles.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/Layout.h"

namespace Engine {

Roles RolesOf(const Component& component) {
    static auto& known = *new std::vector<int>;  // by the class's index; −1: not looked at yet
    const auto index = std::size_t(component.Type().index);
    if (index >= known.size()) known.resize(index + 32, -1);
    if (known[index] < 0) {
        int bits = 0;
        const auto check = [&]<class T>(std::type_identity<T>, Role role) {
            if (component.Is<T>()) bits |= int(role);
        };
        check(std::type_identity<Canvas>{}, Role::Canvas);
        check(std::type_identity<CanvasGroup>{}, Role::Group);
        check(std::type_identity<RectClip>{}, Role::Clip);
        check(std::type_identity<ShapeMask>{}, Role::Mask);
        check(std::type_identity<Graphic>{}, Role::Graphic);
        check(std::type_identity<MeshEffect>{}, Role::Effect);
        check(std::type_identity<LayoutElement>{}, Role::Element);
        check(std::type_identity<LinearLayout>{}, Role::Line);
        check(std::type_identity<GridLayout>{}, Role::Grid);
        check(std::type_identity<FitToContent>{}, Role::Fit);
        check(std::type_identity<Control>{}, Role::Control);
        known[index] = bits;
    }
    return {std::uint16_t(known[index])};
}

} // namespace Engine
