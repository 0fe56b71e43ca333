#pragma once

#include "engine/canvas/Graphic.h"
#include "kit/TexelGrid.h"

#include <span>
#include <string_view>

namespace Marrowvane {

// A layer of paint around the jam pot, in the texels of the pot's picture. Places count from that picture's upper left corner,
// y downwards; what lies beyond the layer is dropped.
struct PotLayer {
    TexelGrid texels;
    int left = 0, top = 0;
    Owned<Texture> texture;
    Ref<RawImage> image;

    void Build(const char* name, Node* parent, int width, int height);
    void Put(int x, int y, Color32 c);
    void PutOver(int x, int y, Color32 c);  // what is there shows through
    void Clear() { texels.Clear(); }
    void Upload() { texels.ShowOn(*texture); }
};

// The flames that lick up the pot.
struct PotFire {
    struct Colors { Color32 core, body, edge, tip; };
    static constexpr Colors Calm{{255, 243, 176}, {255, 190, 70}, {242, 110, 50}, {242, 110, 50}};
    static constexpr Colors Hot{{255, 255, 225}, {255, 220, 90}, {255, 140, 50}, {255, 95, 60}};

    bool hot = false;
    int beat = 0;         // counts up as they flicker
    int taller = 0;       // rows more than usual
    bool uneven = false;  // some of those behind the pot get one more

    // The pot's lowest row stands there for each of its columns.
    void InFront(PotLayer& layer, std::span<const int> columns, std::span<const int> bottomRow) const;
    void Behind(PotLayer& layer, std::span<const int> columns, std::span<const int> bottomRow) const;
};

// The little jars that jump out of it.
struct LittleJar {
    static constexpr std::string_view Rows[]{" oooo ", "oRWRWo", " oooo ", "ohjjjo", "ohjLjo", "ojjjjo", " oooo "};
    static constexpr Color32 Ink(char letter) {
        switch (letter) {
            case 'o': return {26, 32, 34};
            case 'R': return {214, 58, 72};
            case 'W': return {250, 240, 232};
            case 'h': return {255, 248, 240};
            case 'L': return {229, 141, 138};
            case 'j': return {218, 102, 102};
            default: return {};
        }
    }
};

} // namespace Marrowvane
