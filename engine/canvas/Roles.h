#pragma once
// What a component is to the canvases, known once for each class.

#include "engine/core/Component.h"

namespace Engine {

enum class Role : std::uint16_t {
    Canvas = 1, Group = 2, Clip = 4, Mask = 8, Graphic = 16, Effect = 32,
    Element = 64, Line = 128, Grid = 256, Fit = 512, Control = 1024,
};
struct Roles {
    std::uint16_t bits = 0;
    bool Has(Role role) const { return bits & std::uint16_t(role); }
    bool Any() const { return bits != 0; }
};
Roles RolesOf(const Component& component);

} // namespace Engine
