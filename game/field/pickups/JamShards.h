#pragma once

#include "engine/picture/Texture.h"
#include "Engine.h"

#include <array>
#include <vector>

namespace Marrowvane {

struct FruitDef;

// What a killed fruit sprays: shards cut out of its own icon, with fresh flesh along the cuts, and blobs of its jam. They
// all lie on one texture, and one of its texels is one of the field's. A fruit is cut once.
struct JamShards {
    static constexpr float TexelsPerUnit = 36;
    static constexpr int AtlasSize = 512;
    static constexpr Vec2 WhiteUv{0.5f / AtlasSize, (AtlasSize - 0.5f) / AtlasSize};  // of a white texel, for plain squares

    struct Shard {
        Rect uv;
        int w = 0, h = 0;  // in texels
    };
    struct Set {
        std::vector<int> chunks, blobs;  // shards by their number, which never changes
        Color32 jam, light;
    };

    static Texture* Atlas();
    static const Shard& Get(int index);
    // The shards of a fruit; of one without an icon, blobs in the given colour.
    static const Set& For(const FruitDef* fruit, Color fallback);
    static void Prewarm(const FruitDef* fruit);  // cuts it before it is needed

    // Eight ways to lay a shard: a quarter turn clockwise each, from the fifth on also mirrored.
    static constexpr int Orientations = 8;
    static std::array<int, 2> OrientedSize(const Shard& shard, int orientation) {
        return orientation % 2 == 0 ? std::array{shard.w, shard.h} : std::array{shard.h, shard.w};
    }
    // What the corners of a quad show: lower left, upper left, upper right, lower right.
    static std::array<Vec2, 4> OrientUv(const Rect& uv, int orientation);

    static Color32 JamOf(Color32 flesh);
    static void ResetStatics();  // forgets the texture and all that was cut
};

} // namespace Marrowvane
