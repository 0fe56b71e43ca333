#pragma once

#include "engine/picture/Sprite.h"
#include "game/Engine.h"

#include <string>

namespace Marrowvane {

// A picture that may be laid on the fruit: a texture, or the part of one that a sprite shows.
struct WorkbenchImage {
    Ref<Texture> texture;
    Ref<Sprite> sprite;
    std::string name;

    explicit operator bool() const { return texture || sprite; }
    bool operator==(const WorkbenchImage& other) const { return texture == other.texture && sprite == other.sprite; }

    // Its pixels in a texture of their own, which repeats. What can't be read throws a std::runtime_error that says why.
    Owned<Texture> Copy() const;
};

} // namespace Marrowvane
