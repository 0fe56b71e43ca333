/*
 * Turns an image about its middle by rotating its finished mesh, and derives pictures from the
 * crank's texels: rings that follow its outline, and a grey copy. GachaHandleArt::Of looks the
 * sprite up in a static cache and, while the entry is unfinished, draws the texels, uploads them
 * as textures and wraps those in sprites. SetAngle only stores the angle and marks the mesh; the
 * turn itself happens in Fill.
 */
#include "garden/GachaMachineParts.h"

#include "engine/picture/Texture.h"
#include "kit/TexelArt.h"

#include <map>

namespace Marrowvane {

void GachaMachinePartImage::SetAngle(float degrees) {
    if (Approximately(degrees, angle)) return;
    angle = degrees;
    MarkMesh();
}

void GachaMachinePartImage::Fill(MeshBuilder& mesh) {
    Image::Fill(mesh);
    if (angle == 0) return;
    const Vec2 middle = GetNode().LocalRect().Centre();
    const Affine turn = Affine::Place({}, angle, {1, 1});
    for (Vertex& vertex : mesh.vertices) {
        const Vec2 turned = middle + turn.ApplyVector(Vec2{vertex.position.x, vertex.position.y} - middle);
        vertex.position.x = turned.x;
        vertex.position.y = turned.y;
    }
}

namespace {

Sprite* Finish(const TexelImage& image, std::string name, float pixelsPerUnit) {
    Texture* texture = Texture::Create(image.W, image.H);
    texture->name = std::move(name);
    texture->UploadTopFirst(image.Px);
    return Sprite::Create(texture, {0.5f, 0.5f}, pixelsPerUnit);
}

// How many steps it is to the nearest pixel of the picture; 0 on it, more than `most` when it is farther.
int StepsTo(const TexelImage& image, int x, int y, int most) {
    // Steps run along rows and columns, so a diagonal neighbour is 2 away and a ring one texel
    // wide leaves such corners open.
    int nearest = most + 1;
    for (int dy = -most; dy <= most; ++dy)
        for (int dx = -most; dx <= most; ++dx)
            if (image.On(x + dx, y + dy)) nearest = std::min(nearest, std::abs(dx) + std::abs(dy));
    return nearest;
}

TexelImage Ring(const TexelImage& handle, int width) {
    constexpr Color32 inner{255, 255, 255}, outer{243, 234, 216};
    constexpr int margin = GachaHandleArt::RingMargin;
    // The margin is the same for every width, so the rings share one size and centre: a 10 × 12
    // crank gives 16 × 18 each time.
    TexelImage ring(handle.W + 2 * margin, handle.H + 2 * margin);
    for (int y = 0; y < ring.H; ++y)
        for (int x = 0; x < ring.W; ++x)
            if (const int steps = StepsTo(handle, x - margin, y - margin, width); steps > 0 && steps <= width) ring.At(x, y) = steps == 1 ? inner : outer;
    return ring;
}

TexelImage Grey(const TexelImage& handle) {
    TexelImage grey = handle;
    for (Color32& c : grey.Px) {
        const int level = RoundToInt(Luminance(c) * 0.7f);
        c = {level, level, level, c.a};
    }
    return grey;
}

} // namespace

const GachaHandleArt& GachaHandleArt::Of(Sprite* handle) {
    static std::map<std::int64_t, GachaHandleArt> kept;
    GachaHandleArt& art = kept[handle ? handle->Id() : 0];
    const TexelImage* image = TexelImage::Of(handle);
    // The grey picture is set last and so marks a finished set. Without texels the empty entry is
    // returned, and the next call tries again.
    if (!image || art.grey) return art;
    for (int width = 1; width <= 3; ++width)
        art.rings[std::size_t(width - 1)] = Finish(Ring(*image, width), "HandleRing" + std::to_string(width), handle->PixelsPerUnit());
    art.grey = Finish(Grey(*image), "HandleGray", handle->PixelsPerUnit());
    return art;
}

} // namespace Marrowvane
