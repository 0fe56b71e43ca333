/*
 * Turns fruit icons into shards and jam colours into blobs, and packs both on one shared texture.
 * For looks a set up by fruit or colour and makes it at the first request: FleshOf picks the
 * colours, Cutter splits the icon, Pack writes the pieces and records their uv. The texture, the
 * shard list, both maps and the shelf position belong together, so ResetStatics drops them at
 * once. Atlas must run before anything is packed.
 */
#include "pickups/JamShards.h"

#include "engine/picture/Sprite.h"
#include "kit/Mulberry.h"
#include "kit/TexelArt.h"
#include "run/LevelTable.h"

#include <map>
#include <optional>
#include <string_view>

namespace Marrowvane {
namespace {

using Shard = JamShards::Shard;
using Set = JamShards::Set;

constexpr int Size = JamShards::AtlasSize;
constexpr Color32 Ink{26, 32, 34}, Cream{228, 214, 186}, WarmWhite{255, 245, 235}, Glint{255, 250, 245};
constexpr float DarkestFlesh = 60;  // what is darker belongs to the outline of an icon

// Rows run from the top down, and BlobInk turns their letters into colours. A shape with fewer
// than seven rows leaves its last entries empty, which PackBlobs leaves out of the height.
constexpr std::array<std::array<std::string_view, 7>, 4> BlobShapes{{
    {"  ooo  ", " obbbo ", "oblbbbo", "osbbbdo", "obbbdo ", " obdo  ", "  oo   "},
    {" ooo   ", "obbbo  ", "oslbbo ", "olbbbdo", " obbddo", "  oooo "},
    {" o   o ", "obo obo", "oblbbbo", "osbbdo ", " obddo ", "  ooo  "},
    {"  oo   ", " obbo  ", "oslbbo ", "obbbbdo", "obbddo ", " oooo  "},
}};

Ref<Texture> atlas;
std::vector<Shard> shards;
std::map<const FruitDef*, Set> byFruit;
std::map<std::uint32_t, Set> byColor;
// Shards are packed in shelves from the top down; these count from the upper left corner.
int shelfX = 1, shelfY = 1, shelfHeight = 0;

Color32 Darker(Color32 c, float k) { return {RoundToInt(c.r * k), RoundToInt(c.g * k), RoundToInt(c.b * k)}; }

// --- Packing ---

bool Present(const TexelImage& picture, int x, int y) { return x >= 0 && y >= 0 && x < picture.W && y < picture.H && picture.At(x, y).a >= 128; }

// Answers the shard's number, or nothing when the picture doesn't fit. The shelf position is
// stored after the fit is certain, so a picture too big for the rest leaves room for a smaller one
// later.
std::optional<int> Pack(const TexelImage& picture) {
    int x = shelfX, y = shelfY, height = shelfHeight;
    // One texel stays free beside and below each picture. At x = 500 a picture 20 wide would need
    // 521 of 512 texels, so it starts a new shelf at x = 1.
    if (x + picture.W + 1 > Size) {
        x = 1;
        y += height + 1;
        height = 0;
    }
    if (x + picture.W + 1 > Size || y + picture.H + 1 > Size) return {};
    Texture& texture = *atlas;
    for (int row = 0; row < picture.H; ++row)
        for (int column = 0; column < picture.W; ++column)
            texture.Pixels()[std::size_t(Size - 1 - y - row) * Size + std::size_t(x + column)] = picture.At(column, row);
    constexpr float Texel = 1.f / Size;
    // Pictures count rows from the top, the texture from the bottom. A picture 10 high at y = 1
    // fills texture rows 501 to 510, so its uv begins at 512 - 1 - 10 = 501.
    shards.push_back({{float(x) * Texel, float(Size - y - picture.H) * Texel, float(picture.W) * Texel, float(picture.H) * Texel}, picture.W, picture.H});
    shelfX = x + picture.W + 1;
    shelfY = y;
    shelfHeight = std::max(height, picture.H);
    return int(shards.size()) - 1;
}

Color32 BlobInk(char code, Color32 jam) {
    switch (code) {
        case 'b': return jam;
        case 'd': return Darker(jam, 0.45f);
        case 'l': return TexelArt::Mix(jam, WarmWhite, 0.38f);
        case 'o': return Ink;
        case 's': return Glint;
        default: return {};
    }
}

std::vector<int> PackBlobs(Color32 jam) {
    std::vector<int> packed;
    for (const auto& shape : BlobShapes) {
        const int height = int(std::count_if(shape.begin(), shape.end(), [](std::string_view row) { return !row.empty(); }));
        TexelImage picture(int(shape[0].size()), height);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < picture.W; ++x) picture.At(x, y) = BlobInk(shape[std::size_t(y)][std::size_t(x)], jam);
        if (const auto index = Pack(picture)) packed.push_back(*index);
    }
    return packed;
}

// --- The colours of a fruit ---

struct Flesh {
    Color32 main, light;
    std::optional<Color32> seed;
};

class Histogram {
public:
    // Texels less than half opaque don't count; the others are made fully opaque first, so that
    // shades differing just in alpha fall into one entry.
    void Count(Color32 c) {
        if (c.a < 128) return;
        ++total;
        c.a = 255;
        for (Entry& entry : entries)
            if (entry.color == c) return void(++entry.count);
        entries.push_back({c, 1});
    }
    bool Empty() const { return entries.empty(); }

    // Needs at least one entry, which FleshOf ensures. On a tie the colour seen first wins.
    Flesh Read() const {
        Entry most = entries[0], lightest = most, darkest = most;
        for (const Entry& entry : entries) {
            if (entry.count > most.count) most = entry;
            if (Luminance(entry.color) > Luminance(lightest.color)) lightest = entry;
            if (Luminance(entry.color) < Luminance(darkest.color)) darkest = entry;
        }
        const float lum = Luminance(most.color);
        // A lightest colour that hardly stands out is replaced by a mix with white: with a main
        // luminance of 120 it must exceed 126.
        Flesh flesh{most.color, Luminance(lightest.color) > lum + 6 ? lightest.color : TexelArt::Mix(most.color, {255, 255, 255}, 0.22f), {}};
        // A seed colour must be both frequent and clearly darker. Of 1000 texels with a main
        // luminance of 120, 25 texels at 70 pass, since 25 > 20 and 70 < 80.
        if (float(darkest.count) > 0.02f * float(total) && Luminance(darkest.color) < lum - 40) flesh.seed = darkest.color;
        return flesh;
    }

private:
    struct Entry { Color32 color; int count; };
    std::vector<Entry> entries;  // in the order in which they were first seen
    int total = 0;
};

// Tries the flesh texture, then the icon without its dark outline, then Cream. A texture with no
// opaque texel falls through to the icon as well.
Flesh FleshOf(const FruitDef& fruit, const TexelImage& icon) {
    Histogram seen;
    if (const Texture* texture = fruit.fleshTexture)
        for (Color32 c : texture->Pixels()) seen.Count(c);
    if (seen.Empty())
        for (Color32 c : icon.Px)
            if (Luminance(c) >= DarkestFlesh) seen.Count(c);
    if (seen.Empty()) seen.Count(Cream);
    return seen.Read();
}

// --- Cutting ---

struct Cell { int x, y; };
int SquaredDistance(Cell a, Cell b) { return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y); }

// One icon, split among points that lie far apart: each texel goes to the nearest.
class Cutter {
public:
    // Keeps references to the icon and the flesh, so both must outlive the cutter. Cells are
    // gathered row by row, so the same icon and seed give the same cut.
    Cutter(const TexelImage& icon, const Flesh& flesh, std::uint32_t seed) : icon(icon), flesh(flesh), chance(seed) {
        for (int y = 0; y < icon.H; ++y)
            for (int x = 0; x < icon.W; ++x)
                if (Present(icon, x, y)) cells.push_back({x, y});
    }

    // Spread, Label and Piece build on each other in this order. There may be fewer pieces than
    // asked for, because Piece rejects small and narrow ones; an icon under 30 texels gives none.
    std::vector<TexelImage> Cut(int pieces) {
        std::vector<TexelImage> made;
        if (cells.size() < 30) return made;
        Spread(pieces);
        Label();
        for (int point = 0; point < pieces; ++point)
            if (auto piece = Piece(point)) made.push_back(std::move(*piece));
        return made;
    }

private:
    // Needs a cell to choose from, which the size check in Cut provides. The min keeps the index
    // valid should the product round up to the size.
    Cell AnyCell() { return cells[std::min(std::size_t(double(chance.Next()) * double(cells.size())), cells.size() - 1)]; }
    int NearestPoint(Cell cell) const {
        int nearest = 0;
        for (int i = 1; i < int(points.size()); ++i)
            if (SquaredDistance(cell, points[std::size_t(i)]) < SquaredDistance(cell, points[std::size_t(nearest)])) nearest = i;
        return nearest;
    }
    // Of 60 random cells the one farthest from its nearest point becomes the next point: squared
    // distances 4, 25 and 9 keep the 25.
    void Spread(int count) {
        points = {AnyCell()};
        while (int(points.size()) < count) {
            Cell best{};
            // Below any distance, so the first draw is always taken and best is a real cell of the
            // icon.
            int room = -1;
            for (int draw = 0; draw < 60; ++draw) {
                const Cell cell = AnyCell();
                const int distance = SquaredDistance(cell, points[std::size_t(NearestPoint(cell))]);
                if (distance > room) {
                    best = cell;
                    room = distance;
                }
            }
            points.push_back(best);
        }
    }
    void Label() {
        labels.assign(icon.Px.size(), -1);
        for (Cell cell : cells) labels[std::size_t(cell.x + cell.y * icon.W)] = NearestPoint(cell);
    }
    // Answers -1 outside the icon and on its empty texels, which is how FromCut tells the icon's
    // own edge from a cut.
    int LabelAt(int x, int y) const { return x < 0 || y < 0 || x >= icon.W || y >= icon.H ? -1 : labels[std::size_t(x + y * icon.W)]; }
    // 1 or 2 texels from a cut, else 0. The icon's own edge is none.
    int FromCut(Cell at, int point) const {
        // Looks straight along rows and columns, the nearer ring first, so a texel touching
        // another piece answers 1 even if 2 would fit too.
        for (int d = 1; d <= 2; ++d)
            for (const int label : {LabelAt(at.x + d, at.y), LabelAt(at.x - d, at.y), LabelAt(at.x, at.y + d), LabelAt(at.x, at.y - d)})
                if (label >= 0 && label != point) return d;
        return 0;
    }

    std::optional<TexelImage> Piece(int point) {
        int count = 0, x0 = icon.W, x1 = -1, y0 = icon.H, y1 = -1;
        for (Cell cell : cells)
            if (LabelAt(cell.x, cell.y) == point) {
                ++count;
                x0 = std::min(x0, cell.x);
                x1 = std::max(x1, cell.x);
                y0 = std::min(y0, cell.y);
                y1 = std::max(y1, cell.y);
            }
        const int width = x1 - x0 + 1, height = y1 - y0 + 1;
        // A point that won no cell leaves the bounds inside out, but its count of 0 rejects it
        // here. Of the others, 27 by 10 is too narrow, as 27 > 26, and 25 by 10 passes.
        if (count <= 25 || float(std::max(width, height)) > 2.6f * float(std::min(width, height))) return {};

        // The extra texel on each side gives Outlined room to draw; hence the + 1 when colours are
        // written below.
        TexelImage piece(width + 2, height + 2);
        bool seeded = false;
        for (Cell cell : cells) {
            if (LabelAt(cell.x, cell.y) != point) continue;
            Color32 color = icon.At(cell.x, cell.y).WithAlpha(255);
            // Dark outline texels keep their colour even at a cut.
            const int cut = Luminance(color) < DarkestFlesh ? 0 : FromCut(cell, point);
            if (cut == 1) color = flesh.light;
            if (cut == 2) {
                // At most one seed a piece. The order of the tests matters: a number is drawn just
                // when a seed is still possible, and an extra draw would change the pieces that
                // follow.
                const bool seed = flesh.seed && !seeded && chance.Next() < 0.35f;
                color = seed ? *flesh.seed : flesh.main;
                seeded |= seed;
            }
            piece.At(cell.x - x0 + 1, cell.y - y0 + 1) = color;
        }
        return Trimmed(Outlined(piece));
    }

    // Inks the empty texels beside bright ones. Where the icon's dark outline already forms the
    // edge, no second line is added.
    static TexelImage Outlined(const TexelImage& piece) {
        TexelImage inked = piece;
        const auto bright = [&](int x, int y) { return Present(piece, x, y) && Luminance(piece.At(x, y)) >= DarkestFlesh; };
        for (int y = 0; y < piece.H; ++y)
            for (int x = 0; x < piece.W; ++x)
                if (!Present(piece, x, y) && (bright(x - 1, y) || bright(x + 1, y) || bright(x, y - 1) || bright(x, y + 1))) inked.At(x, y) = Ink;
        return inked;
    }
    // Takes off the margin that Outlined left empty. Needs at least one opaque texel, which Piece
    // has made sure of.
    static TexelImage Trimmed(const TexelImage& piece) {
        int x0 = piece.W, x1 = -1, y0 = piece.H, y1 = -1;
        for (int y = 0; y < piece.H; ++y)
            for (int x = 0; x < piece.W; ++x)
                if (Present(piece, x, y)) {
                    x0 = std::min(x0, x);
                    x1 = std::max(x1, x);
                    y0 = std::min(y0, y);
                    y1 = std::max(y1, y);
                }
        TexelImage trimmed(x1 - x0 + 1, y1 - y0 + 1);
        for (int y = y0; y <= y1; ++y)
            for (int x = x0; x <= x1; ++x) trimmed.At(x - x0, y - y0) = piece.At(x, y);
        return trimmed;
    }

    const TexelImage& icon;
    const Flesh& flesh;
    Mulberry chance;
    std::vector<Cell> cells, points;
    std::vector<int> labels;
};

// Needs the atlas to exist. Answers null before adding an entry when the icon has no picture to
// read, so that For can store a substitute.
const Set* CutFruit(const FruitDef& fruit) {
    const TexelImage* icon = TexelImage::Of(fruit.icon);
    if (!icon) return nullptr;
    const Flesh flesh = FleshOf(fruit, *icon);
    // Entries of a std::map stay where they are when others are added, so references to a set hold
    // until ResetStatics.
    Set& set = byFruit[&fruit];
    set.jam = JamShards::JamOf(flesh.main);
    set.light = flesh.light;
    const std::size_t seed = fruit.id.empty() ? 7 : fruit.id.size();
    // Four rounds ask for 5, 6, 5 and 6 pieces, so at most 22 chunks. An id of 5 letters gives the
    // seeds 82, 1082, 2082 and 3082.
    for (std::uint32_t round = 0; round < 4; ++round)
        for (const TexelImage& piece : Cutter(*icon, flesh, std::uint32_t(seed) + 1000 * round + 77).Cut(5 + int(round % 2)))
            if (const auto index = Pack(piece)) set.chunks.push_back(*index);
    set.blobs = PackBlobs(set.jam);
    atlas->Apply();
    return &set;
}

const Set& ForColor(Color32 color) {
    // Alpha is left out of the key, so colours that differ just in alpha share one set. Such a set
    // has blobs but no chunks.
    const auto [at, fresh] = byColor.try_emplace(color.WithAlpha(255).Packed());
    Set& set = at->second;
    if (!fresh) return set;
    set.jam = JamShards::JamOf(color);
    set.light = TexelArt::Mix(set.jam, WarmWhite, 0.38f);
    set.blobs = PackBlobs(set.jam);
    atlas->Apply();
    return set;
}

} // namespace

Texture* JamShards::Atlas() {
    if (atlas) return atlas;
    // Shards and sets that refer to an earlier texture must go before a new one is filled.
    ResetStatics();
    atlas = Texture::Create(Size, Size);
    atlas->name = "JamShards";
    // The upper left texel, to which WhiteUv points. Packing starts at 1, 1 and so never
    // overwrites it.
    atlas->Pixels()[std::size_t(Size - 1) * Size] = {255, 255, 255};
    atlas->Apply();
    return atlas;
}

// Keep the number rather than the reference: packing another shard may move the vector's contents.
const Shard& JamShards::Get(int index) { return shards[std::size_t(index)]; }

const Set& JamShards::For(const FruitDef* fruit, Color fallback) {
    Atlas();
    if (!fruit || !fruit->icon.Get()) return ForColor(fallback);
    if (const auto known = byFruit.find(fruit); known != byFruit.end()) return known->second;
    if (const Set* cut = CutFruit(*fruit)) return *cut;
    // Stored under the fruit, so the fallback of the first call stays in use for it.
    return byFruit[fruit] = ForColor(fallback);
}

void JamShards::Prewarm(const FruitDef* fruit) {
    if (!fruit || !fruit->icon.Get()) return;
    // Comes before the lookup because making the texture clears byFruit, and because Pack writes
    // into it.
    Atlas();
    if (!byFruit.contains(fruit)) CutFruit(*fruit);
}

std::array<Vec2, 4> JamShards::OrientUv(const Rect& uv, int orientation) {
    // Clockwise from the upper left, and where each corner of the quad lies in that row.
    const Vec2 corners[] = {{uv.Left(), uv.Top()}, uv.Max(), {uv.Right(), uv.Bottom()}, uv.Min()};
    constexpr int Plain[] = {3, 0, 1, 2}, Mirrored[] = {2, 1, 0, 3};
    std::array<Vec2, 4> shown;
    // Turning by one shifts the corners by one: at orientation 1 the upper right shows corner 0,
    // the picture's upper left. The difference can be negative, as in 0 - 7, so Mod has to bring
    // it back into 0 to 3.
    for (std::size_t i = 0; i < 4; ++i) shown[i] = corners[Mod((orientation < 4 ? Plain : Mirrored)[i] - orientation, 4)];
    return shown;
}

// Stronger and a little deeper than the flesh; of a grey one, cream.
Color32 JamShards::JamOf(Color32 flesh) {
    float hue, saturation, value;
    Color(flesh).ToHsv(hue, saturation, value);
    // A nearly grey colour has no dependable hue, and the lift to 0.6 saturation below would turn
    // it into a strong tint.
    if (saturation < 0.12f) return Cream;
    // A saturation of 0.5 becomes 0.725, while 0.3 gives 0.435 and is raised to 0.6.
    return Color::FromHsv(hue, Clamp(saturation * 1.45f, 0.6f, 0.9f), std::min(value * 0.86f, 0.92f));
}

// Shard numbers and references to sets from before this call are void afterwards.
void JamShards::ResetStatics() {
    atlas = nullptr;
    shards.clear();
    byFruit.clear();
    byColor.clear();
    shelfX = shelfY = 1;
    shelfHeight = 0;
}

} // namespace Marrowvane
