#pragma once

#include "engine/picture/Sprite.h"
#include "Engine.h"
#include "relics/RelicGlyphs.h"

namespace Marrowvane {

struct RelicDef;

// The picture of every relic: a drawn one from "Relics/Icons/", or else its shape in its own colours. Made once and kept.
struct RelicIcons {
    static Sprite* Get(const RelicDef* relic);
    static Sprite* Silhouette(const RelicDef* relic);  // of one that nobody has met yet

    static RelicGlyphs::Inks Palette(const RelicDef& relic);
};

} // namespace Marrowvane
