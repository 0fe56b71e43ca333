#pragma once

#include "engine/picture/Material.h"
#include "Engine.h"

namespace Marrowvane {

// How every particle and every quad of an effect is drawn: as its picture is, without light, mixed by its alpha.
struct EffectMaterials {
    static Material* UnlitTransparent(std::string name, Texture* texture);  // a new one, which belongs to the caller
};

} // namespace Marrowvane
