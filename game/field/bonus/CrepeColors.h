#pragma once

#include "Engine.h"

#include <array>

namespace Marrowvane {

// The colours of crepes: their dough, their syrups, and a pale and a rich one for each layer.
struct CrepeColors {
    static constexpr Color32 Cream{255, 242, 219}, Light{255, 251, 242}, Shade{240, 204, 189}, Plum{158, 107, 140}, Ink{92, 52, 80}, White{255, 255, 255};

    static constexpr std::array<Color32, 5> Syrups{{{247, 189, 204}, {214, 196, 242}, {255, 207, 173}, {189, 230, 209}, {245, 224, 161}}};

    // The layers repeat; each tastes of a fruit.
    static constexpr int Flavors = 12;
    static Color32 Pale(int layer) { return PaleOnes[std::size_t(Mod(layer, Flavors))]; }
    static Color32 Rich(int layer) { return RichOnes[std::size_t(Mod(layer, Flavors))]; }

private:
    static constexpr std::array<Color32, Flavors> PaleOnes{{{250, 190, 202}, {250, 182, 178}, {255, 206, 160}, {214, 192, 240}, {250, 230, 160}, {248, 180, 216},
                                                            {250, 224, 150}, {242, 172, 184}, {202, 230, 172}, {240, 194, 184}, {240, 234, 226}, {234, 224, 170}}};
    static constexpr std::array<Color32, Flavors> RichOnes{{{226, 106, 140}, {230, 98, 104}, {242, 150, 80}, {150, 112, 210}, {238, 196, 84}, {222, 92, 168},
                                                            {236, 184, 70}, {196, 72, 96}, {128, 186, 92}, {214, 102, 96}, {196, 178, 160}, {196, 180, 90}}};
};

} // namespace Marrowvane
