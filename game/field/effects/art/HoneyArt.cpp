#include "effects/art/HoneyArt.h"

#include "effects/art/FxArt.h"
#include "effects/art/FxBaking.h"
#include "kit/TexelArt.h"
#include "kit/UiSprites.h"

#include <array>

namespace Marrowvane {

using namespace FxBaking;

namespace {

constexpr std::array<int, 5> DropSizes{9, 7, 5, 3, 2};

Sprite* Whole(Texture* texture) { return Sprite::Create(texture, {0.5f, 0.5f}, FxArt::PixelsPerUnit); }
Sprite* Painted(std::initializer_list<std::string_view> rows) {
    return Whole(PaintRows(rows, {{'o', HoneyArt::Ink}, {'d', HoneyArt::Deep}, {'m', HoneyArt::Mid}, {'l', HoneyArt::Light}, {'w', HoneyArt::Shine}}));
}

Sprite* PaintDrop(int size) {
    switch (size) {
        case 0: return Painted({"...ooo...", "..owwlo..", ".owwllmo.", "owllmmmdo", "olmmmmddo", "ommmmdddo", ".ommdddo.", "..oddoo..", "...ooo..."});
        case 1: return Painted({"..ooo..", ".owwlo.", "owllmmo", "olmmmdo", "ommmddo", ".omddo.", "..ooo.."});
        case 2: return Painted({".ooo.", "owlmo", "olmmo", "ommdo", ".ooo."});
        case 3: return Painted({".l.", "lmd", ".d."});
        default: return Painted({"lm", "md"});
    }
}

Sprite* PaintRing(int radius, bool dithered) {
    const int size = 2 * radius + 3, middle = radius + 1;
    return Whole(Paint(size, size, [=](int x, int y) {
        const bool on = std::abs(std::hypot(float(x - middle), float(y - middle)) - float(radius)) < 0.55f && (!dithered || (x + y) % 2 == 0);
        return on ? HoneyArt::Shine : Color32();
    }));
}

// --- The jar ---

TexelImage PaintJar() {
    TexelImage jar(32, 32);
    for (int y = 0; y < 32; ++y)
        for (int x = 0; x < 32; ++x) {
            const int row = 31 - y;
            Color32& pixel = jar.At(x, y);
            if (row == 2 && x >= 5 && x <= 26) pixel = HoneyArt::Ink;
            if (row >= 3 && row <= 22 && x >= 5 && x <= 26) pixel = x == 5 || x == 26 ? HoneyArt::Ink : HoneyArt::Mid;
            if (row >= 23 && row <= 28 && x >= 8 && x <= 23) pixel = {0xF0, 0xE2, 0xC8};
        }
    return jar;
}

const TexelImage& JarPicture() {
    static const TexelImage jar = [] {
        const UiSkin* skin = UiSprites::Skin();
        if (const TexelImage* drawn = skin ? TexelImage::Of(skin->honeyJar) : nullptr) return *drawn;
        Log::Warning("HoneyArt: UiSkin.honeyJar가 비어 절차 단지로 그린다 — UiSkin의 honeyJar 칸을 확인할 것.");
        return PaintJar();
    }();
    return jar;
}

// With a light rim of one pixel.
Sprite* PaintRimmedJar() {
    const TexelImage& jar = JarPicture();
    const auto solid = [&](int x, int y) { return x >= 0 && y >= 0 && x < jar.W && y < jar.H && jar.At(x, y).a >= 128; };
    return Whole(Paint(jar.W + 2, jar.H + 2, [&](int column, int row) {
        const int x = column - 1, y = jar.H - row;
        if (solid(x, y)) return jar.At(x, y).WithAlpha(255);
        return solid(x - 1, y) || solid(x + 1, y) || solid(x, y - 1) || solid(x, y + 1) ? Color32(0xFF, 0xF6, 0xDE, 235) : Color32();
    }));
}

// All frames side by side: a bright diagonal that wanders over the honey.
Texture* PaintGlints() {
    const TexelImage& jar = JarPicture();
    const int width = jar.W + 2;
    return Paint(width * HoneyArt::GlintFrames(), jar.H + 2, [&](int column, int row) {
        const int x = column % width - 1, up = row - 1, off = std::abs(x + up - (3 * (column / width) - 6));
        if (off > 1 || x < 0 || up < 0 || x >= jar.W || up >= jar.H) return Color32();
        const Color32 c = jar.At(x, jar.H - 1 - up);
        if (c.r <= 200 || c.g <= 120 || c.b >= 120 || c.a < 128) return Color32();
        return off == 0 ? Color32(0xFF, 0xFC, 0xEE) : Color32(0xFF, 0xEC, 0xAA);
    });
}

} // namespace

Sprite* HoneyArt::Drop(int size) {
    static std::array<Ref<Sprite>, 5> kept;
    size = Clamp(size, 0, 4);
    return Kept(kept[std::size_t(size)], [&] { return PaintDrop(size); });
}
int HoneyArt::DropSize(int size) { return DropSizes[std::size_t(Clamp(size, 0, 4))]; }

Sprite* HoneyArt::Icon() {
    static Ref<Sprite> kept;
    return Kept(kept, [] { return Painted({"..o..", ".olo.", "owlmo", "olmmo", "ommdo", "omddo", ".ooo."}); });
}
Sprite* HoneyArt::Splat() {
    static Ref<Sprite> kept;
    return Kept(kept, [] { return Painted({".ddd.", "dlmmd", ".ddd."}); });
}
Sprite* HoneyArt::Shadow() {
    static Ref<Sprite> kept;
    return Kept(kept, [] {
        return Whole(Paint(16, 4, [](int x, int y) {
            return std::hypot((float(x) - 7.5f) / 8, (float(y) - 1.5f) / 2) <= 1 ? Color32(255, 255, 255) : Color32();
        }));
    });
}
Sprite* HoneyArt::Ring(int frame) {
    constexpr int Radii[] = {4, 7, 10, 13};
    static std::array<Ref<Sprite>, 4> kept;
    frame = Clamp(frame, 0, 3);
    return Kept(kept[std::size_t(frame)], [&] { return PaintRing(Radii[frame], frame == 3); });
}
Sprite* HoneyArt::Pop(int frame) {
    constexpr float Cell = 9;
    static std::array<Ref<Sprite>, 3> kept;
    frame = Clamp(frame, 0, 2);
    return Kept(kept[std::size_t(frame)], [&] {
        return Sprite::Create(FxArt::Pop(int(Cell), {}, {0.8f, 0.8f, 0.8f}, "punch").picture, {float(frame) * Cell, 0, Cell, Cell},
                              {0.5f, 0.5f}, FxArt::PixelsPerUnit);
    });
}

Sprite* HoneyArt::Jar() {
    static Ref<Sprite> kept;
    return Kept(kept, PaintRimmedJar);
}
// Until the diagonal has left the picture.
int HoneyArt::GlintFrames() { return (JarPicture().W + JarPicture().H + 6) / 3 + 1; }

Sprite* HoneyArt::Glint(int frame) {
    static Ref<Texture> sheet;
    static std::vector<Ref<Sprite>> kept{std::size_t(GlintFrames())};
    frame = Clamp(frame, 0, GlintFrames() - 1);
    const float width = float(JarPicture().W + 2), height = float(JarPicture().H + 2);
    return Kept(kept[std::size_t(frame)], [&] {
        return Sprite::Create(Kept(sheet, PaintGlints), {float(frame) * width, 0, width, height}, {0.5f, 0.5f}, FxArt::PixelsPerUnit);
    });
}

} // namespace Marrowvane
