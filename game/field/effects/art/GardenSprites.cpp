/*
 * Supplies the pictures of the garden: ground, plants, gleams, tickets, the machine and the sickle
 * cursor. Larger ones are computed pixel by pixel by functions such as SoilAt, the plants are
 * spelled out as rows of letters, and both end as sprites held in static variables of their
 * methods. Where the interface skin has its own art for a picture, that is asked for first on each
 * call and the painted one is the fallback. Grain and specks come from Hash, which depends on
 * position alone, so a picture looks the same in every run.
 */
#include "effects/art/GardenSprites.h"

#include "effects/art/FxBaking.h"
#include "kit/TexelArt.h"
#include "kit/UiSprites.h"

#include <array>

namespace Marrowvane {

using FxBaking::Kept;

namespace {

constexpr Color32 None{0, 0, 0, 0}, Full{255, 255, 255}, WoodDark{0x3A, 0x24, 0x16}, WoodSeam{0x56, 0x38, 0x22}, WoodMid{0x7C, 0x54, 0x32},
    WoodLight{0x96, 0x68, 0x40};

Color32 Lighter(Color32 c, int r, int g, int b) { return {Clamp(c.r + r, 0, 255), Clamp(c.g + g, 0, 255), Clamp(c.b + b, 0, 255)}; }
// Below 1 inside the ellipse, 1 on its edge. With both half axes 1 it is the squared distance, as
// Blob uses it.
float Ellipse(float x, float y, float a, float b) { return (x / a) * (x / a) + (y / b) * (y / b); }

template <class ColorAt> Sprite* Painted(int width, int height, ColorAt colorAt) {
    Sprite* sprite = Sprite::Create(FxBaking::Paint(width, height, colorAt), {0.5f, 0.5f}, 100);
    sprite->name = "Garden";
    return sprite;
}
// Null without a skin or without that picture in it, so callers can fall through to their painted
// version.
Sprite* Skinned(Ref<Sprite> UiSkin::*art) { return UiSprites::Skin() ? (UiSprites::Skin()->*art).Get() : nullptr; }

// Earth in a wooden box that is open at the top, with furrows and specks.
Color32 SoilAt(int x, int y) {
    const auto hash = GardenSprites::Hash;
    // The box: two pixels of wood at the left, right and bottom. The fixed columns expect a field
    // 120 pixels wide and must change along with FieldWidth.
    if (x < 2 || x > 117 || y <= 1) {
        if (x == 0 || x == 119 || y == 0) return WoodDark;
        // Side boards have a seam every 26 rows, the bottom board every 24 columns.
        if (y >= 2 ? y % 26 == 13 : x % 24 == 11) return WoodSeam;
        return hash(x, y, 7) < 0.18f ? WoodMid : WoodLight;
    }
    Color32 earth{80, 54, 35};
    // Blocks of 5 by 11 pixels decide together, and about a third of them have no furrow, so the
    // lines look broken.
    if (hash(x / 5, y / 11, 3) > 0.35f) {
        // The wave shifts a furrow by at most one pixel, with another phase in each band of 11
        // rows. Without a shift, row 22 is the dark line and row 23 the light one above it, which
        // gives the furrow depth.
        const int wave = RoundToInt(std::sin(0.17f * float(x) + 1.9f * float(y / 11)) * 1.4f), line = Mod(y + wave, 11);
        if (line == 0) earth = {73, 49, 31};
        if (line == 1) earth = {84, 57, 37};
    }
    // A shadow where the earth meets the wood.
    if (x == 2 || x == 117 || y == 2) earth = Lighter(earth, -10, -7, -5);
    // Another seed than for the furrows, so the specks do not follow them. About one pixel in 200
    // is a pebble, 8.5 percent are lighter and 8 percent darker.
    const float speck = hash(x, y, 1);
    if (speck > 0.995f) return {0x8A, 0x78, 0x64};
    return speck > 0.91f ? Lighter(earth, 22, 16, 11) : speck < 0.08f ? Lighter(earth, -20, -15, -10) : earth;
}

// Blades are two pixels tall.
Color32 GrassAt(int x, int y) {
    const float here = GardenSprites::Hash(x, y, 11);
    // A pixel is also part of a blade if the one below it starts one, which makes the blades two
    // tall.
    if (here < 0.1f || GardenSprites::Hash(x, y - 1, 11) < 0.1f) return {0x80, 0x92, 0x54};
    return here > 0.997f ? Color32(0xDE, 0xD6, 0xA0) : here > 0.92f ? Color32(0x4C, 0x5A, 0x34) : Color32(0x62, 0x72, 0x42);
}

Color32 PlankAt(int x, int y) {
    if (x == 0 || x == 119 || y == 0) return WoodDark;
    // The row given to Hash is fixed, so the grain depends on the column alone. The seams fall on
    // the same columns as in the bottom board of SoilAt.
    return x % 24 == 11 ? WoodSeam : GardenSprites::Hash(x, 5, 9) < 0.2f ? WoodMid : WoodLight;
}

Color32 TicketAt(int x, int y) {
    // The first and last column are left out here, which rounds the corners.
    if (y == 0 || y == 11) return x >= 1 && x <= 14 ? Full : None;
    if (x == 0 || x == 15) return Full;
    if (x == 2 && (y == 5 || y == 6)) return None;           // the punched hole
    return Full.WithAlpha(x == 4 ? (y % 2 == 0 ? 255 : 90) : 215);  // and the line to tear along
}

// A red dome, a bowl of capsules, a gold band, and a body with knob, slot and chute.
Color32 MachineAt(int x, int y) {
    constexpr Color32 Outline{0x1C, 0x16, 0x14}, Red{0xCE, 0x3E, 0x38}, Bright{0xF0, 0x74, 0x64}, Glass{0xB2, 0xDA, 0xEA},
        Gold{0xF0, 0xC4, 0x54}, Silver{0xD6, 0xDE, 0xE6};
    constexpr Color32 Capsules[] = {{0x56, 0x98, 0xE8}, {0xF2, 0x7A, 0xAC}, {0xFA, 0xD0, 0x46}, {0x70, 0xC8, 0x5A}};
    const int top = 35 - y, side = std::min(x, 39 - x);  // rows from the top, columns from the nearer side
    if (top < 8) {
        // The upper half of an ellipse centred on row 8, where the glass begins; its outer band
        // from 0.8 to 1 is the outline.
        const float d = Ellipse(float(x) - 19.5f, float(top) - 8, 16.5f, 8);
        if (d > 1) return None;
        if (d > 0.8f) return Outline;
        return x < 16 && top > 2 && top < 6 ? Bright : Red;
    }
    if (top < 22) {
        if (side < 3) return None;
        if (side == 3) return Outline;
        // Capsules sit in cells of 8 by 6 pixels, and each row starts 4 further right, so they lie
        // in the gaps of the row above. At x = 11, top = 16 the row is 1 and the column 0, which
        // picks the second colour.
        const int row = (top - 9) / 6, column = (x - 4 - row * 4) / 8;
        const float d = Ellipse(float(x - 4 - row * 4 - column * 8) - 3.5f, float(top - 9 - row * 6) - 2.5f, 3.4f, 2.9f);
        return x >= 4 + row * 4 && column < 4 && d <= 1 ? Capsules[(column + row) % 4] : Glass;
    }
    // One pixel wider on each side than the glass, so the band juts out; the foot in row 35 is
    // wider again.
    if (top < 24) return side < 2 ? None : Gold;
    if (top == 35) return side < 1 ? None : WoodDark;
    if (side < 2) return None;
    if (side == 2) return Outline;
    // The knob, with its slot as a dark line through the middle.
    if (Ellipse(float(x) - 12, float(top) - 29, 4.2f, 4.2f) <= 1) return top == 29 ? Outline : Silver;
    // The chute has gold on three sides and is open at the bottom.
    if (x >= 23 && x <= 33 && top >= 27 && top <= 32) return x == 23 || x == 33 || top == 27 ? Gold : Color32(0x28, 0x1E, 0x1C);
    return x < 6 ? Bright : Red;
}

} // namespace

float GardenSprites::Hash(int x, int y, int seed) {
    // Unsigned arithmetic wraps on overflow, so negative coordinates are fine too; GrassAt asks
    // for row -1.
    std::uint32_t h = std::uint32_t(x) * 374761393u + std::uint32_t(y) * 668265263u + std::uint32_t(seed) * 1442695041u;
    h = (h ^ h >> 13) * 1274126177u;
    // The value keeps to 24 bits, which a float holds exactly, so the result is at least 0 and
    // always below 1.
    return float((h & 0xFFFFFF) ^ h >> 16) / float(1 << 24);
}

Sprite* GardenSprites::White() {
    static Ref<Sprite> kept;
    return Kept(kept, [] { return Painted(4, 4, [](int, int) { return Full; }); });
}
Sprite* GardenSprites::Frame() {
    static Ref<Sprite> kept;
    return Kept(kept, [] {
        // True on exactly one pair of edges: the sides are drawn, while the corners and the middle
        // stay empty.
        return Painted(12, 12, [](int x, int y) { return (x == 0 || x == 11) != (y == 0 || y == 11) ? Full : None; });
    });
}
Sprite* GardenSprites::Blob() {
    static Ref<Sprite> kept;
    // The limit of 7.5 trims three pixels from each corner: offsets 2.5 and 0.5 give 6.5 and stay,
    // 2.5 and 1.5 give 8.5 and go.
    return Kept(kept, [] { return Painted(6, 6, [](int x, int y) { return Ellipse(float(x) - 2.5f, float(y) - 2.5f, 1, 1) <= 7.5f ? Full : None; }); });
}

// --- The ground ---

Sprite* GardenSprites::SoilField() {
    static Ref<Sprite> kept;
    // Asked on every call and not kept, so a change of skin shows at once.
    if (Sprite* drawn = Skinned(&UiSkin::gardenSoil)) return drawn;
    return Kept(kept, [] { return Painted(FieldWidth, FieldHeight, SoilAt); });
}
Sprite* GardenSprites::GrassField() {
    static Ref<Sprite> kept;
    return Kept(kept, [] { return Painted(FieldWidth, FieldHeight, GrassAt); });
}
Sprite* GardenSprites::PlankTop() {
    static Ref<Sprite> kept;
    if (Sprite* drawn = Skinned(&UiSkin::gardenPlankTop)) return drawn;
    return Kept(kept, [] { return Painted(FieldWidth, 2, PlankAt); });
}
// --- What grows: one pixel is one texel of the interface ---

namespace {

using FxBaking::PaintRows;
// Inks by letter. The darkest one equals the outline that GardenFruitArt puts around small fruit,
// so plants and fruit match.
constexpr std::initializer_list<FxBaking::Ink> Greens{{'k', {0x2A, 0x14, 0x20}}, {'d', {0x2C, 0x6C, 0x40}}, {'g', {0x54, 0xA0, 0x3C}},
                                                      {'l', {0x96, 0xCA, 0x48}}, {'w', {0xD8, 0xEC, 0x86}}};
constexpr std::initializer_list<FxBaking::Ink> Browns{{'k', {0x2A, 0x14, 0x20}}, {'d', {0x46, 0x22, 0x2A}}, {'b', {0x6C, 0x38, 0x30}},
                                                      {'m', {0x96, 0x5A, 0x3C}}, {'l', {0xBC, 0x84, 0x50}}, {'w', {0xE2, 0xB4, 0x7C}}};

// The pivot is the centre, so a taller picture also reaches further down: the foot of a sprout
// lies 2 pixels below the pivot at stage 0 and 4 at stage 2.
Sprite* Grown(Texture* picture) { return Sprite::Create(picture, {0.5f, 0.5f}, 100); }

} // namespace

Sprite* GardenSprites::Mound() {
    static Ref<Sprite> kept;
    return Kept(kept, [] { return Grown(PaintRows({"..lllll..", ".mmmmmmm.", "dbbbbbbbd"}, Browns)); });
}
Sprite* GardenSprites::Hole() {
    static Ref<Sprite> kept;
    return Kept(kept, [] { return Grown(PaintRows({".ddddddd.", "dkkkkkkkd", ".mkkkkkm.", "...mmm..."}, Browns)); });
}
Sprite* GardenSprites::Seed() {
    static Ref<Sprite> kept;
    return Kept(kept, [] { return Grown(PaintRows({".kkk.", "kwlmk", "klmmk", "kmmbk", ".kbk.", "..k.."}, Browns)); });
}
Sprite* GardenSprites::Sprout(int stage) {
    static std::array<Ref<Sprite>, 3> kept;
    // Must come before the lookup, as the stage is the index into the array; stages past the last
    // keep the largest picture.
    stage = Clamp(stage, 0, 2);
    return Kept(kept[std::size_t(stage)], [&] {
        if (stage == 0) return Grown(PaintRows({".kk.kk.", "kwlklwk", ".kgggk.", "..kgk.."}, Greens));
        if (stage == 1) return Grown(PaintRows({".kk..kkk.", "kwlkkwllk", "kgllkllgk", ".kggkggk.", "..kkgkk..", "...kgk..."}, Greens));
        return Grown(PaintRows({".....kkkk.", ".kkk.kwllk", "kwllkklllg", "kllggkgggk", ".kggdkgdk.", "..kkkggk..", "....kgdk..", "....kgdk.."}, Greens));
    });
}
Sprite* GardenSprites::Leaves(int stage) {
    static std::array<Ref<Sprite>, 3> kept;
    stage = Clamp(stage, 0, 2);
    return Kept(kept[std::size_t(stage)], [&] {
        if (stage == 0) return Grown(PaintRows({".kk.....kk.", "kwlk...kwlk", "kgllkkkllgk", ".kggdgdggk.", "..kkkgkkk.."}, Greens));
        if (stage == 1) return Grown(PaintRows({".kkk.....kkk.", "kwllk...kwllk", "kgllgk.kllggk", ".kggggkggggk.", "..kddggggdk..", "...kkkgkkk..."}, Greens));
        return Grown(PaintRows({"..kkk.....kkk..", ".kwllk...kwllk.", "kwllgk...kgllwk", "kgllggk.kggllgk", ".kgggggkgggggk.",
                                "..kkddggggddkk.", "....kkkgkkkk..."}, Greens));
    });
}
Sprite* GardenSprites::Drop() {
    static Ref<Sprite> kept;
    return Kept(kept, [] { return Grown(PaintRows({".w", "ww", "ww"}, {{'w', Full}})); });
}

// --- What shines ---

Sprite* GardenSprites::Gleam(int size) {
    static std::array<Ref<Sprite>, 8> kept;
    // Odd sizes only, so that there is a middle pixel to cross at: 4 becomes 5, 8 becomes 7, and
    // anything below 3 becomes 3. The size is then its own index in the array.
    size = std::min(size | 1, 7);
    if (size < 5) size = 3;
    return Kept(kept[std::size_t(size)], [&] {
        return Painted(size, size, [&](int x, int y) {
            const int middle = (size - 1) / 2, dx = std::abs(x - middle), dy = std::abs(y - middle);
            // A cross of thin arms, with a core of 3 by 3 pixels from size 5 up.
            return dx == 0 || dy == 0 || (size >= 5 && dx <= 1 && dy <= 1) ? Color32(0xFF, 0xF6, 0xD6) : None;
        });
    });
}

// --- Tickets ---

Sprite* GardenSprites::Ticket() {
    static Ref<Sprite> kept;
    if (Sprite* drawn = Skinned(&UiSkin::gachaTicket)) return drawn;
    return Kept(kept, [] { return Painted(16, 12, TicketAt); });
}
Sprite* GardenSprites::TicketCrop() {
    constexpr int Size = 32;
    static Ref<Sprite> kept, source;
    Sprite* ticket = Ticket();
    // Made anew when the ticket itself has changed, for instance through another skin.
    if (kept && source == ticket) return kept;
    const TexelImage* picture = TexelImage::Of(ticket);
    if (!picture) return ticket;
    const bool tinted = ticket != Skinned(&UiSkin::gachaTicket);  // the painted one is white
    // Whole zoom steps keep the pixels even. The painted 16 by 12 ticket is doubled, with left 0
    // and bottom 4. A picture 40 wide stays at zoom 1 with left -4, which crops 4 columns from
    // each side.
    const int zoom = std::max(1, std::min(Size / picture->W, Size / picture->H)), left = (Size - zoom * picture->W) / 2,
        bottom = (Size - zoom * picture->H) / 2;
    source = ticket;
    kept = Sprite::Create(FxBaking::Paint(Size, Size, [&](int x, int y) {
        // Needed before the division, which rounds towards zero: with bottom 4 and zoom 2, y = 3
        // would give row 0 and smear the ticket into the margin.
        if (x < left || y < bottom) return None;
        const int column = (x - left) / zoom, row = (y - bottom) / zoom;
        if (column >= picture->W || row >= picture->H) return None;
        const Color32 c = picture->At(column, picture->H - 1 - row);
        // Turns white into a warm yellow, 255, 237, 140, and leaves the alpha alone.
        return tinted ? Color32(c.r, int(c.g * 0.93f), int(c.b * 0.55f), c.a) : c;
    }), {0.5f, 0.5f}, ticket->PixelsPerUnit());
    return kept;
}
Sprite* GardenSprites::GachaMachine() {
    static Ref<Sprite> kept;
    if (Sprite* drawn = Skinned(&UiSkin::gachaMachine)) return drawn;
    // The size is built into MachineAt, which counts from row 35 and column 39.
    return Kept(kept, [] { return Painted(40, 36, MachineAt); });
}

// Keeps nothing, unlike the sprites above: each call paints again, so the caller should hold on to
// the result.
Texture* GardenSprites::BakeSickleCursor() {
    constexpr std::string_view Rows[] = {"................", "....kkkk........", "..kk####kk......", ".k########k.....", ".k###kk####k....", "k###k..k####k...", "k##k....k###k...", "k##k.....k##ok..",
                                         "k##k......k##ok.", ".k##k......k##ok", ".k###k......k##k", "..k###kk...khhk.", "...k####kkkhhdk.", "....kkkkkkhhdk..", ".........khdk...", "..........kk...."};
    return FxBaking::Paint(32, 32, [&](int x, int y) {
        // Each letter covers 2 by 2 pixels, and y is flipped because the first string is the top.
        // The 32 pixels need exactly 16 strings of 16 letters, as nothing checks the index.
        switch (Rows[15 - y / 2][std::size_t(x / 2)]) {
            case 'k': return Color32(0x1C, 0x16, 0x14);
            case '#': return Color32(0xD6, 0xDE, 0xE6);
            case 'o': return Color32(0x96, 0xA0, 0xAC);
            case 'h': return WoodLight;
            case 'd': return WoodSeam;
            default: return None;
        }
    });
}

} // namespace Marrowvane
