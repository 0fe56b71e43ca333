/*
 * Holds one clamped scale and passes a real change first to the shaders, then to the listeners,
 * who therefore find both up to date.
 */
#include "platform/FieldScale.h"

#include "engine/picture/Material.h"

namespace Marrowvane {

static void Publish(float value) {
    static const ShaderId global("_FieldScale");
    GlobalShaderValues().SetFloat(global, value);
}

void FieldScale::Init() {
    value = Default;
    Publish(value);
}

void FieldScale::Set(float scale) {
    scale = Clamp(scale, 0.2f, 2.f);
    if (Approximately(scale, value)) return;
    value = scale;
    Publish(value);
    OnChanged();
}

} // namespace Marrowvane
