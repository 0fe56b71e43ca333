// Pictures that move: pops, rings, gleams, splashes, drops and chips.

#include "effects/art/FxArt.h"
#include "effects/art/FxBaking.h"
#include "kit/Mulberry.h"

#include <array>
#include <map>
#include <numbers>

namespace Marrowvane {

using namespace FxBaking;

namespace {

constexpr Color32 White{255, 255, 255};

// A sheet of square frames; a drawn one may have several rows.
FxArt::Sheet Square(Texture* picture, int frames) { return {picture, frames, std::max(1, picture->Height() / std::max(1, picture->Width() / frames))}; }

// A star that flashes up, leaves its outline, then its tips.
Texture* PaintPop(int size, Color32 core, Color32 edge) {
    return Paint(3 * size, size, [=](int column, int row) {
        // Three square frames lie side by side, so the column gives both the frame and the place
        // in it.
        const int frame = column / size;
        const float middle = float(size - 1) / 2, x = float(column % size) - middle, y = float(row) - middle;
        // point is 1 at a tip and falls off steeply beside it. The absolute cosine of four times
        // the angle peaks eight times a turn, and the 0.35 turns the tips a little off the axes.
        const float distance = std::hypot(x, y), point = std::pow(std::abs(std::cos(4 * std::atan2(y, x) + 0.35f)), 6.f);
        // For a size of 24 the edge lies 11.76 texels out at a tip and 5.04 between two tips.
        const float reach = float(size) * 0.5f * (0.42f + 0.56f * point);
        if (frame == 0) return distance <= 0.8f * reach * 0.62f ? core : distance <= 0.8f * reach ? edge : Color32();
        if (frame == 1) return distance <= 0.95f * reach && distance > 0.95f * reach - 2.2f ? edge : Color32();
        // Only texels near a tip's end stay, and every other one of those, so the star seems to
        // crumble.
        return point > 0.72f && distance <= reach && distance > reach - 1.6f && (row + column) % 2 == 0 ? edge : Color32();
    });
}

Texture* PaintRing(int cell) {
    // One entry for each of the five frames: the radius as a share of the half cell, and the
    // thickness of the line in texels. Both tables must be as long as the number of frames painted
    // below.
    constexpr float Radius[] = {0.18f, 0.42f, 0.66f, 0.86f, 1}, Band[] = {2.2f, 2.2f, 1.6f, 1.2f, 1};
    return Paint(5 * cell, cell, [=](int column, int row) {
        const int frame = column / cell;
        const float middle = float(cell - 1) / 2, outer = middle * Radius[frame] + 0.5f;
        const float distance = Distance({float(column % cell), float(row)}, {middle, middle});
        // The last two frames keep every other texel. The frame number is part of the parity, so
        // the gaps swap places from one to the next.
        const bool on = distance <= outer && distance > outer - Band[frame] && (frame < 3 || (frame + row + column) % 2 == 0);
        return on ? White : Color32();
    });
}

// A glint that opens to a star and closes again.
Texture* PaintGleam() {
    // Only the opening is written down. The closing frames reuse it through min(frame, 4 - frame),
    // which gives 0, 1, 2, 1, 0.
    constexpr std::string_view Frames[][7] = {
        {".......", ".......", ".......", "...b...", ".......", ".......", "......."},
        {".......", ".......", "...a...", "..aba..", "...a...", ".......", "......."},
        {"...a...", "...a...", "..aba..", "aabbbaa", "..aba..", "...a...", "...a..."},
    };
    return Paint(35, 7, [&](int x, int y) {
        const int frame = x / 7;
        const char letter = Frames[std::min(frame, 4 - frame)][6 - y][std::size_t(x % 7)];
        return letter == 'b' ? White : letter == 'a' ? Grey(190) : Color32();
    });
}

// --- Splashes ---

// How a splash changes over its life, at seven moments.
using Curve = std::array<float, 7>;
// Lengths are in the splash's own units, in which 1.3 reaches almost to the side of a cell. A
// sheet of 7 frames meets these moments one by one; one of 5 falls on places 0, 1.5, 3, 4.5 and 6
// and blends between neighbours.
constexpr Curve Core{0.30f, 0.40f, 0.44f, 0.42f, 0.40f, 0.38f, 0.36f}, Reach{0.42f, 0.74f, 0.95f, 0.80f, 0.58f, 0.40f, 0},
    Width{0.14f, 0.12f, 0.10f, 0.08f, 0.09f, 0.08f, 0}, Bulb{0.11f, 0.12f, 0.11f, 0, 0, 0, 0},
    DetachedWay{0, 0, 0, 1.02f, 1.10f, 1.16f, 1.20f}, DetachedRadius{0, 0, 0, 0.09f, 0.075f, 0.06f, 0.045f},
    SatelliteWay{0, 0.8f, 1.0f, 1.1f, 1.18f, 1.24f, 1.27f}, SatelliteRadius{0, 1.0f, 1.0f, 0.9f, 0.75f, 0.6f, 0.45f};
float At(const Curve& curve, float t) {
    const float place = Clamp01(t) * float(curve.size() - 1);
    // Held at the last pair, so t = 1 reads the final entry with full weight and not one past the
    // end. A t of 0.25 gives place 1.5, halfway between the second and third entries.
    const std::size_t i = std::min(std::size_t(place), curve.size() - 2);
    return Lerp(curve[i], curve[i + 1], place - float(i));
}

// A crown of juice from above: a core, arms that reach out and tear off, and small drops around.
class SplashShape {
public:
    explicit SplashShape(Mulberry& chance) {
        // A whole number from 0 to n - 1; the min catches a product that rounds up to n. The order
        // of the draws in this constructor decides the shape, so one more or one fewer changes
        // every splash painted from the same seed.
        const auto below = [&](int n) { return std::min(int(chance.Next() * float(n)), n - 1); };
        const int armCount = 6 + below(3);
        const float phase = chance.Next();
        for (int i = 0; i < armCount; ++i) {
            // Arms are spread evenly and then nudged by at most 0.275 radians. Even eight of them,
            // 0.785 apart, keep their order and don't fall on each other.
            const float angle = 2 * Pi * (phase + float(i) / float(armCount)) + (chance.Next() - 0.5f) * 0.55f;
            const float length = 0.6f + 0.4f * chance.Next();
            arms.push_back({{std::cos(angle), std::sin(angle)}, length, 0.8f + 0.45f * chance.Next()});
        }
        for (int i = 9 + below(6); i > 0; --i) {
            const float angle = 2 * Pi * chance.Next(), way = 0.7f + 0.4f * chance.Next();
            satellites.push_back({{std::cos(angle), std::sin(angle)}, way, 0.035f + 0.04f * chance.Next()});
        }
        wobble = {chance.Next() * 2 * Pi, chance.Next() * 2 * Pi};
    }

    bool Covers(Vec2 p, float t) const {
        const float angle = std::atan2(p.y, p.x);
        // The core comes first as the cheapest test. Two sines of three and five waves push its
        // edge in and out by at most 14 percent, with offsets drawn for each shape.
        if (p.Length() <= At(Core, t) * (1 + 0.09f * std::sin(wobble.x + 3 * angle) + 0.05f * std::sin(wobble.y + 5 * angle))) return true;
        const float reach = At(Reach, t), width = At(Width, t), bulb = At(Bulb, t), away = At(DetachedWay, t), detached = At(DetachedRadius, t);
        for (const Arm& arm : arms) {
            const float length = reach * arm.length, along = Dot(p, arm.way), aside = std::abs(Cross(arm.way, p));
            if (length <= 0) break;
            // An arm narrows evenly towards its end, where it has 60 percent of its width. The
            // width counts to each side of the middle line.
            if (along > 0 && along <= length && aside <= (1 - 0.4f * along / length) * width * arm.width) return true;
            if (bulb > 0 && Distance(p, arm.way * length) <= bulb * arm.width) return true;
            if (away > 0 && Distance(p, arm.way * (arm.length * away)) <= detached * arm.width) return true;
        }
        const float size = At(SatelliteRadius, t), far = At(SatelliteWay, t);
        // Without the test for size, a drop of radius zero could still cover a point that lies
        // exactly on its centre.
        for (const Arm& drop : satellites)
            if (size > 0 && Distance(p, drop.way * (far * drop.length)) <= size * drop.width) return true;
        return false;
    }

private:
    // Satellites use the same type: length is then how far out the drop flies, and width its
    // radius.
    struct Arm { Vec2 way; float length, width; };
    std::vector<Arm> arms, satellites;
    Vec2 wobble;
};

void PaintSplashCell(Texture& sheet, const SplashShape& shape, int left, int bottom, int width, int height, float t) {
    const float scale = (float(width) / 2 - 1) / 1.3f, core = At(Core, t);
    // From a texel's place to the splash's own units, with the origin in the middle of the cell.
    // Heights are squeezed to 0.62, close to the cells' 60 by 96, so the round shape looks seen at
    // a slant.
    const auto place = [&](int x, int y) { return Vec2{(float(x) - float(width - 1) / 2) / scale, (float(y) - float(height - 1) / 2) / (0.62f * scale)}; };
    // The whole cell is worked out before any painting, because rim and light depend on neighbours
    // up to two texels away.
    std::vector<bool> mask(std::size_t(width * height));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) mask[std::size_t(y * width + x)] = shape.Covers(place(x, y), t);
    const auto covered = [&](int x, int y) { return x >= 0 && y >= 0 && x < width && y < height && mask[std::size_t(y * width + x)]; };
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Only in the last frame: outside 0.7 of the core every other texel is dropped. The
            // mask still counts those as covered, so the holes don't get a dark rim around them.
            const bool dissolving = t >= 1 && place(x, y).Length() > 0.7f * core && (x + y) % 2 != 0;
            if (!covered(x, y) || dissolving) continue;
            const bool rim = !covered(x - 1, y) || !covered(x + 1, y) || !covered(x, y - 1) || !covered(x, y + 1);
            const Vec2 fromGlint = place(x, y) - Vec2{-0.38f, 0.3f} * core;
            // Light falls from the upper left: a texel is lit if the one two steps up and to the
            // left is bare, or if it lies in a small spot there on the core.
            const bool lit = !covered(x - 2, y + 2) || fromGlint.SqrLength() <= 0.05f * core * core;
            sheet.Pixels()[std::size_t((bottom + y) * sheet.Width() + left + x)] = Grey(rim ? 60 : lit ? 255 : 200);
        }
}

Texture* PaintSplash(int width, int height, int frames, int variants, std::uint32_t seed) {
    Texture* sheet = Texture::Create(width * frames, height * variants);
    sheet->name = "FxArt";
    Mulberry chance(seed);
    for (int variant = 0; variant < variants; ++variant) {
        // One shape serves all frames of a row, so the splash develops instead of jumping. The
        // variants draw from the same generator one after another, so each depends on those before
        // it.
        const SplashShape shape(chance);
        for (int frame = 0; frame < frames; ++frame) {
            // Time runs from 0 to exactly 1, which the dissolving in the last frame relies on.
            // There must be at least two frames, or this divides by zero.
            PaintSplashCell(*sheet, shape, frame * width, variant * height, width, height, float(frame) / float(frames - 1));
        }
    }
    sheet->Apply();
    return sheet;
}

} // namespace

FxArt::Sheet FxArt::Pop(int size, Color core, Color edge, std::string_view key) {
    static std::map<std::string, Ref<Texture>, std::less<>> kept;
    // The colours aren't part of the name: a second call with the same key and size gets the first
    // call's colours, so each pair of colours needs a key of its own.
    const std::string name = std::string(key) + ":" + std::to_string(size);
    return Square(Kept(kept[name], [&] {
        const Texture* drawn = Drawn("fx_pop");
        if (!drawn) return PaintPop(size, core, edge);
        return Paint(drawn->Width(), drawn->Height(), [&](int x, int y) {
            const Color32 c = drawn->Pixel(x, y);
            // A drawn pop only says where core and edge are: a red of 192 or more takes the core's
            // colour, and anything else that isn't fully clear takes the edge's.
            return c.a == 0 ? Color32() : Color32(c.r >= 192 ? core : edge);
        });
    }), 3);
}

FxArt::Sheet FxArt::PopGray(int size) {
    static std::map<int, Ref<Texture>> kept;
    return Square(Kept(kept[size], [&] {
        Texture* drawn = DrawnGrey("fx_pop", false);
        return drawn ? drawn : PaintPop(size, White, Grey(171));
    }), 3);
}

FxArt::Sheet FxArt::Ring(int diameter) {
    static std::map<int, Ref<Texture>> kept;
    const int cell = std::max(0, diameter) | 1;  // odd, so that it has a middle
    // Kept by the odd cell, so diameters of 20 and 21 share one sheet.
    return {Kept(kept[cell], [&] { return PaintRing(cell); }), 5, 1};
}

FxArt::Sheet FxArt::Gleam() {
    static Ref<Texture> kept;
    // The count is fixed, so a drawn gleam must also hold five frames in one row; StarTwinkle cuts
    // its five sprites by it.
    return {Kept(kept, [] {
        Texture* drawn = Drawn("fx_gleam");
        return drawn ? drawn : PaintGleam();
    }), 5, 1};
}

FxArt::Sheet FxArt::Splash(bool large) {
    static Ref<Texture> kept[2];
    Texture* picture = Kept(kept[large], [&] {
        Texture* drawn = DrawnGrey(large ? "fx_splash_L" : "fx_splash_S", true);
        return drawn ? drawn : large ? PaintSplash(96, 60, 7, 3, 11) : PaintSplash(48, 30, 5, 2, 5);
    });
    // These counts must match the calls above, and a drawn sheet must be laid out alike. The
    // painted large sheet is 672 by 180 texels, the small one 240 by 60.
    return large ? Sheet{picture, 7, 3} : Sheet{picture, 5, 2};
}

FxArt::Sheet FxArt::Drops() {
    static Ref<Texture> kept;
    // Painted rows are 15 letters long, three frames of 5 by 5.
    return {Kept(kept, [] {
        Texture* drawn = DrawnGrey("fx_drop", true);
        return drawn ? drawn
                     : PaintRows({"...............", ".wb............", "wbbb..w....wb..", "bbbo.wbb...bo..", ".bo...bo......."}, {{'o', Grey(0x6E)}, {'b', Grey(0xD2)}, {'w', White}});
    }), 3, 1};
}

FxArt::Sheet FxArt::Chips(bool large) {
    static Ref<Texture> kept[2];
    // Four frames of 5 by 5 in rows of 20 letters. Large and small are kept apart, and each is
    // made only when first asked for.
    return {Kept(kept[large], [&] {
        if (Texture* drawn = DrawnGrey(large ? "fx_chips_L" : "fx_chips_S", true)) return drawn;
        const auto inks = {Ink{'o', Grey(0x6E)}, Ink{'b', Grey(0xC8)}, Ink{'w', White}};
        return large ? PaintRows({".......bb...b.......", ".wbb..wbbo.wbb.wbbb.", ".bbo..bbbo.bbbobbbbo", ".boo...oo...oo..ooo.", "...................."}, inks)
                     : PaintRows({"....................", "...........wb....b..", "..w...wb...bo...bwb.", ".................o..", "...................."}, inks);
    }), 4, 1};
}

} // namespace Marrowvane
