#pragma once

#include "Engine.h"

namespace Marrowvane {

// The size of everything that stands or flies on the play field; shaders read it as "_FieldScale".
struct FieldScale {
    static constexpr float Default = 0.6f;

    static float Value() { return value; }
    static void Set(float scale);  // 0.2 to 2
    static inline Event<> OnChanged;
    static void Init();

private:
    static inline float value = Default;
};

} // namespace Marrowvane
