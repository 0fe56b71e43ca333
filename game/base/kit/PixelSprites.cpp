/*
 * Bakes the interface's small pictures, from rows of letters or from simple rules, into textures
 * and sprites, fits sprites into boxes and draws hard outlines. A getter holds its sprite in its
 * own static Ref and hands Kept a maker, which runs on the first call and again only when the
 * sprite or its texture is gone. Rows of text pass through BakeRows and Code to Bake, which wants
 * the bottom row first. PixelIcon keeps one child image in a box and reuses it on later calls,
 * while PixelOutline multiplies a graphic's mesh.
 */
#include "kit/PixelSprites.h"

#include "kit/LinearBlend.h"
#include "kit/UiKit.h"

#include <map>

namespace Marrowvane {

namespace {

// Grey must stay the 220 that PlateTint divides by, or tinted plates show another colour than was
// asked for.
constexpr Color32 White{255, 255, 255, 255}, Outline{10, 8, 8, 255}, Shade{160, 160, 160, 255}, Grey{220, 220, 220, 255};

// Keeps what was made for as long as its texture lives.
Sprite* KeptRows(Ref<Sprite>& kept, PixelSprites::Rows rows, Vec4 border = {}) {
    // Kept runs the lambda before it returns, so taking rows by reference is enough: the caller's
    // list lives until the end of the call.
    return PixelSprites::Kept(kept, [&] { return PixelSprites::FromRows(rows, border); });
}

// One drawing holds all parts of the mouse. Code doesn't know l, r, w and B and would leave them
// transparent, so MousePart turns them into F first.
constexpr std::string_view MouseRows[] = {
    "...OOOOOOO...", "..OlllOrrrO..", ".OllllOrrrrO.", "OlllllwrrrrrO", "OlllllwrrrrrO", "OlllllOrrrrrO",
    "OlllllOrrrrrO", "OOOOOOOOOOOOO", "OBBBBBBBBBBBO", "OBBBBBBBBBBBO", "OBBBBBBBBBBBO", "OBBBBBBBBBBBO",
    "OBBBBBBBBBBBO", "OBBBBBBBBBBBO", ".OBBBBBBBBBO.", "..OBBBBBBBO..", "...OOOOOOO...",
};

// The first row sets the width, so there must be at least one row, and none may be shorter than
// the first. Takes the string_views of the getters and the strings that MousePart builds alike.
template <class Row> Sprite* BakeRows(std::span<const Row> rows, Vec4 border) {
    const int h = int(rows.size()), w = int(rows[0].size());
    std::vector<Color32> px;
    px.reserve(std::size_t(w * h));
    // The text starts at the top and Bake at the bottom, so the rows are read from last to first.
    // Code runs with its default flat here, which makes F as white as H.
    for (int y = h - 1; y >= 0; --y)
        for (int x = 0; x < w; ++x) px.push_back(PixelSprites::Code(rows[std::size_t(y)][std::size_t(x)]));
    return PixelSprites::Bake(px, w, h, border);
}

} // namespace

// flat changes only F: white lets a tint show as it is, while grey lets a white highlight stand
// out and needs PlateTint. An unknown letter becomes a hole, without an error.
Color32 PixelSprites::Code(char c, bool flat) {
    switch (c) {
        case 'O': return Outline;
        case 'F': return flat ? White : Grey;
        case 'H': return White;
        case 'S': return Shade;
        default: return {0, 0, 0, 0};
    }
}

Sprite* PixelSprites::FromRows(Rows rows, Vec4 border) { return BakeRows(std::span(rows.begin(), rows.size()), border); }

// For B the outline stays and each cell within it is filled; for l, r or w only the cells with
// that letter are filled, without outline. So w keeps just column 6 of its four rows. Each part
// has the full 13 by 17 cells, so the four sprites match when laid over one another at the same
// size.
Sprite* PixelSprites::MousePart(char part) {
    std::vector<std::string> rows;
    for (std::string_view row : MouseRows) {
        std::string& out = rows.emplace_back();
        for (char c : row) {
            if (c == '.') out += '.';
            else if (c == 'O') out += part == 'B' ? 'O' : '.';
            else out += c == part || part == 'B' ? 'F' : '.';
        }
    }
    return BakeRows(std::span<const std::string>(rows), {});
}

// Rows count from the bottom, as Bake wants them: y == size - 2 is the highlight under the top
// outline, and y 1 and 2 are the shade above the bottom one. The tests go from the outside in:
// corners first, so that they stay transparent, and edges before the bevel, or its rows would run
// through the outline at both sides.
Sprite* PixelSprites::MakeBox(int size, float slice, bool bevel, bool flat) {
    const auto ink = [&](int x, int y) {
        const bool edgeX = x == 0 || x == size - 1, edgeY = y == 0 || y == size - 1;
        if (edgeX && edgeY) return Color32(0, 0, 0, 0);
        if (edgeX || edgeY) return Color32(Outline);
        if (bevel && y == size - 2) return Color32(White);
        if (bevel && (y == 1 || y == 2)) return Color32(Shade);
        return Color32(Code('F', flat));
    };
    std::vector<Color32> px;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) px.push_back(ink(x, y));
    return Bake(px, size, size, {slice, slice, slice, slice});
}

// The light is turned round against the bevelled box, with the shade in the top row and white in
// the bottom one, so that it looks sunk. It has no outline.
Sprite* PixelSprites::MakeInset(int size, float slice) {
    std::vector<Color32> px;
    for (int y = 0; y < size; ++y) px.insert(px.end(), std::size_t(size), y == 0 ? White : y == size - 1 ? Shade : Grey);
    return Bake(px, size, size, {slice, slice, slice, slice});
}

// Makes its texture itself rather than through Bake, since tiling needs it to repeat. The one dot
// lies in the middle: at size 16 that is index 8 * 16 + 8 = 136.
Sprite* PixelSprites::MakeGrid(int size) {
    Texture* texture = Texture::Create(size, size);
    texture->name = "PixelGrid";
    texture->wrap = TextureWrap::Repeat;
    texture->Pixels()[std::size_t(size / 2 * size + size / 2)] = White;
    texture->Apply();
    return Sprite::Create(texture, Vec2{0.5f, 0.5f}, PPU);
}

// bottomFirst must hold w * h colours. The border is in sprite pixels.
Sprite* PixelSprites::Bake(std::span<const Color32> bottomFirst, int w, int h, Vec4 border) {
    Texture* texture = Texture::Create(w, h);
    texture->name = "PixelSprite";
    texture->UploadBottomFirst(bottomFirst);
    return Sprite::Create(texture, Vec2{0.5f, 0.5f}, PPU, border);
}

// The image multiplies the grey fill by its tint, so the tint is the wanted colour divided by the
// fill: 110 / 220 gives 0.5, and 0.5 of 220 shows as 110 again. Where blending is linear the
// product is formed in linear light, so the division happens there too and the result goes back to
// gamma. Alpha passes through.
Color PixelSprites::PlateTint(Color body) {
    const bool linear = LinearBlend::Linear();
    const float fill = linear ? LinearBlend::ToLinear(220 / 255.f) : 220 / 255.f;
    const auto channel = [&](float c) {
        // A tint can't lighten, so a channel above 220 / 255 ends at 1 and shows as the fill's own
        // 220.
        const float lifted = std::min(1.f, (linear ? LinearBlend::ToLinear(c) : c) / fill);
        return linear ? LinearBlend::ToGamma(lifted) : lifted;
    };
    return {channel(body.r), channel(body.g), channel(body.b), body.a};
}

// The slice of 3 takes in the outline and both shade rows at the bottom, so that they keep their
// thickness when the plate stretches.
Sprite* PixelSprites::Plate() { static Ref<Sprite> s; return Kept(s, [] { return MakeBox(12, 3, true, false); }); }
// Its fill is white, so it takes the wanted colour directly as its tint, without PlateTint.
Sprite* PixelSprites::PlateFlat() { static Ref<Sprite> s; return Kept(s, [] { return MakeBox(8, 2, false, true); }); }
Sprite* PixelSprites::Inset() { static Ref<Sprite> s; return Kept(s, [] { return MakeInset(8, 2); }); }
Sprite* PixelSprites::GridDot() { static Ref<Sprite> s; return Kept(s, [] { return MakeGrid(16); }); }
Sprite* PixelSprites::MouseBody() { static Ref<Sprite> s; return Kept(s, [] { return MousePart('B'); }); }
Sprite* PixelSprites::MouseLeft() { static Ref<Sprite> s; return Kept(s, [] { return MousePart('l'); }); }
Sprite* PixelSprites::MouseRight() { static Ref<Sprite> s; return Kept(s, [] { return MousePart('r'); }); }
Sprite* PixelSprites::MouseWheel() { static Ref<Sprite> s; return Kept(s, [] { return MousePart('w'); }); }

Sprite* PixelSprites::Socket() {
    static Ref<Sprite> s;
    return KeptRows(s, {"..OOOOOOOO..",
                        ".OHHHHHHHHO.",
                        "OHHFFFFFFHHO",
                        "OHFFFFFFFFHO",
                        "OFFFFFFFFFFO",
                        "OFFFFFFFFFFO",
                        "OFFFFFFFFFFO",
                        "OFFFFFFFFFFO",
                        "OFFFFFFFFFFO",
                        "OSFFFFFFFFSO",
                        ".OSSSSSSSSO.",
                        "..OOOOOOOO.."}, {4, 4, 4, 4});
}
// The gaps lie in the fourth row and column from each edge, just inside the border of 4. So they
// keep their width, and only the middle dash of each side stretches.
Sprite* PixelSprites::SocketDashed() {
    static Ref<Sprite> s;
    return KeptRows(s, {"..F.FFFF.F..",
                        ".F........F.",
                        "F..........F",
                        "............",
                        "F..........F",
                        "F..........F",
                        "F..........F",
                        "F..........F",
                        "............",
                        "F..........F",
                        ".F........F.",
                        "..F.FFFF.F.."}, {4, 4, 4, 4});
}
Sprite* PixelSprites::Plus() {
    static Ref<Sprite> s;
    return KeptRows(s, {"..OOO..",
                        "..OFO..",
                        "OOOFOOO",
                        "OFFFFFO",
                        "OOOFOOO",
                        "..OFO..",
                        "..OOO.."});
}
// The border follows the drawing: 3 rows at the bottom for the outline and the two shade rows, 2
// at the top for the outline and one row of fill, 1 at each side.
Sprite* PixelSprites::KeyCap() {
    static Ref<Sprite> s;
    return KeptRows(s, {".OOOOOO.",
                        "OFFFFFFO",
                        "OFFFFFFO",
                        "OFFFFFFO",
                        "OFFFFFFO",
                        "OSSSSSSO",
                        "OSSSSSSO",
                        ".OOOOOO."}, {1, 3, 1, 2});
}
// As large as KeyCap, but with an empty row on top and one shade row less. Swapping the two moves
// the cap down by a texel while its foot stays in place. The border moves along: 2 at the bottom,
// 3 at the top.
Sprite* PixelSprites::KeyCapDown() {
    static Ref<Sprite> s;
    return KeptRows(s, {"........",
                        ".OOOOOO.",
                        "OFFFFFFO",
                        "OFFFFFFO",
                        "OFFFFFFO",
                        "OFFFFFFO",
                        "OSSSSSSO",
                        ".OOOOOO."}, {1, 2, 1, 3});
}
Sprite* PixelSprites::Frame1() {
    static Ref<Sprite> s;
    return KeptRows(s, {"FFF",
                        "F.F",
                        "FFF"}, {1, 1, 1, 1});
}
Sprite* PixelSprites::Dot() {
    static Ref<Sprite> s;
    return KeptRows(s, {"..OOOO..",
                        ".OFFFFO.",
                        "OFFFFFFO",
                        "OFFFFFFO",
                        "OFFFFFFO",
                        "OFFFFFFO",
                        ".OFFFFO.",
                        "..OOOO.."});
}
Sprite* PixelSprites::Pill() {
    static Ref<Sprite> s;
    return KeptRows(s, {"..OOOOOO..",
                        ".OFFFFFFO.",
                        "OFFFFFFFFO",
                        "OFFFFFFFFO",
                        "OFFFFFFFFO",
                        "OFFFFFFFFO",
                        ".OFFFFFFO.",
                        "..OOOOOO.."}, {3, 3, 3, 3});
}
Sprite* PixelSprites::ArrowRight() {
    static Ref<Sprite> s;
    return KeptRows(s, {"F....",
                        "FFF..",
                        "FFFF.",
                        "FFFFF",
                        "FFFF.",
                        "FFF..",
                        "F...."});
}
Sprite* PixelSprites::ArrowDown() {
    static Ref<Sprite> s;
    return KeptRows(s, {"FFFFFFF",
                        ".FFFFF.",
                        "..FFF..",
                        "...F...",
                        "......."});
}
Sprite* PixelSprites::Pause() {
    static Ref<Sprite> s;
    return KeptRows(s, {"OOOO.OOOO",
                        "OFFO.OFFO",
                        "OFFO.OFFO",
                        "OFFO.OFFO",
                        "OFFO.OFFO",
                        "OFFO.OFFO",
                        "OFFO.OFFO",
                        "OFFO.OFFO",
                        "OOOO.OOOO"});
}
Sprite* PixelSprites::Lock() {
    static Ref<Sprite> s;
    return KeptRows(s, {"..OOOOO..",
                        ".OHHHHHO.",
                        ".OHOOOHO.",
                        ".OHO.OHO.",
                        "OOOOOOOOO",
                        "OFFFFFFFO",
                        "OFFFOFFFO",
                        "OFFFOFFFO",
                        "OSSSSSSSO",
                        "OOOOOOOOO"});
}
Sprite* PixelSprites::Cross() {
    static Ref<Sprite> s;
    return KeptRows(s, {"FF...FF",
                        "FFF.FFF",
                        ".FFFFF.",
                        "..FFF..",
                        ".FFFFF.",
                        "FFF.FFF",
                        "FF...FF"});
}
Sprite* PixelSprites::Check() {
    static Ref<Sprite> s;
    return KeptRows(s, {".....FF",
                        "....FFF",
                        "FF.FFF.",
                        "FFFFF..",
                        ".FFF..."});
}
// The four middle rows and columns are empty at the edges, so stretching widens the gaps and
// leaves the corners as they are.
Sprite* PixelSprites::Bracket() {
    static Ref<Sprite> s;
    return KeptRows(s, {"FFFF....FFFF",
                        "F..........F",
                        "F..........F",
                        "F..........F",
                        "............",
                        "............",
                        "............",
                        "............",
                        "F..........F",
                        "F..........F",
                        "F..........F",
                        "FFFF....FFFF"}, {4, 4, 4, 4});
}
// No outline closes the wide end, so its fill can join the fill of what it hangs on.
Sprite* PixelSprites::TailDown() {
    static Ref<Sprite> s;
    return KeptRows(s, {"OFFFFFO",
                        ".OFFFO.",
                        "..OFO..",
                        "...O..."});
}
Sprite* PixelSprites::TailUp() {
    static Ref<Sprite> s;
    return KeptRows(s, {"...O...",
                        "..OFO..",
                        ".OFFFO.",
                        "OFFFFFO"});
}
Sprite* PixelSprites::Pip() {
    static Ref<Sprite> s;
    return KeptRows(s, {"OOOO",
                        "OFFO",
                        "OFFO",
                        "OOOO"});
}
Sprite* PixelSprites::PipEmpty() {
    static Ref<Sprite> s;
    return KeptRows(s, {"OOOO",
                        "O..O",
                        "O..O",
                        "OOOO"});
}
Sprite* PixelSprites::Solid() {
    static Ref<Sprite> s;
    return KeptRows(s, {"FFFF",
                        "FFFF",
                        "FFFF",
                        "FFFF"});
}

// box must not be null; Fit and Head check that before. An Art child that is already there is
// reused, whatever made it, and gets an Image if it has none.
Image* PixelIcon::Art(Node* box) {
    Node* art = box->Find("Art");
    if (!art) {
        art = Node::CreateRect("Art", box);
        art->Add<Image>()->takesPointers = false;
    }
    auto* image = art->GetOrAdd<Image>();
    // Takes back any earlier tint on each call, so a caller has to set its colour after Fit or
    // Head.
    image->SetColor(Color::White());
    return image;
}

namespace {
// An icon without a sprite shows nothing.
Image* Shown(Node* box, Sprite* sprite) {
    Image* image = PixelIcon::Art(box);
    image->SetEnabled(sprite != nullptr);
    if (sprite) image->SetSprite(sprite);
    return image;
}
} // namespace

// A 12 by 12 sprite in a box of 41 by 50 has room for 3.4 times its size, so it is drawn at 3, as
// 36 by 36. The margins are 5 and 14, and the odd one shifts the art by half a unit. The scale
// doesn't go below 1, so a sprite larger than its box sticks out.
Image* PixelIcon::Fit(Node* box, Sprite* sprite, int maxScale) {
    if (!box) return nullptr;
    Image* image = Shown(box, sprite);
    if (!sprite) return image;
    const Vec2 room = box->Size(), size = sprite->PixelRect().Size();
    const int scale = Clamp(FloorToInt(std::min(room.x / size.x, room.y / size.y)), 1, std::max(1, maxScale));
    const Vec2 drawn = size * float(scale);
    UiKit::Hang(image->GetNode(), {0.5f, 0.5f}, {HalfFix(room.x - drawn.x), HalfFix(room.y - drawn.y)}, drawn);
    return image;
}

Image* PixelIcon::Head(Node* box, Sprite* sprite, float texel) {
    if (!box) return nullptr;
    // TopCrop does the cutting here, so a clip on the box isn't needed.
    if (auto* clip = box->Get<RectClip>()) Destroy(clip);
    Image* image = Shown(box, sprite);
    if (!sprite) return image;
    const Vec2 room = box->Size(), size = sprite->PixelRect().Size() * texel;
    // The hundredth forgives rounding in the layout, which would otherwise cost a sprite that just
    // fits its last row.
    const bool fits = size.y <= room.y + 0.01f;
    // A box 50 high at texel 3 has room for 16 whole rows, drawn 48 high from the top edge. Only
    // the height is cut: a wide sprite sticks out at both sides.
    const int rows = std::max(1, FloorToInt(room.y / texel));
    if (!fits) image->SetSprite(TopCrop(sprite, rows));
    Node& art = image->GetNode();
    art.SetAnchor({0.5f, fits ? 0.5f : 1});
    art.SetPivot({0.5f, fits ? 0.5f : 1});
    art.SetSizeDelta({size.x, fits ? size.y : texel * float(rows)});
    art.SetAnchoredPosition({HalfFix(room.x - size.x), fits ? HalfFix(room.y - size.y) : 0});
    return image;
}

// The crop shares the texture of the whole sprite and copies no pixels. Crops are kept by sprite
// and row count, so asking again, even in each frame, makes nothing new.
Sprite* PixelIcon::TopCrop(Sprite* sprite, int rows) {
    static std::map<std::pair<std::int64_t, int>, Ref<Sprite>> crops;
    Ref<Sprite>& crop = crops[{sprite->Id(), rows}];
    if (!PixelSprites::Valid(crop)) {
        const Rect& whole = sprite->PixelRect();
        const float height = std::min(whole.height, float(rows));
        // Sprite rectangles count from the bottom, so the top rows start at Top() - height: of 24
        // rows from 0, the top 16 start at 8.
        crop = Sprite::Create(sprite->GetTexture(), Rect{whole.x, whole.Top() - height, whole.width, height}, {0.5f, 1}, sprite->PixelsPerUnit());
        crop->name = sprite->name + "_head" + std::to_string(rows);
    }
    return crop;
}

void PixelOutline::Configure(Color color, float px, Vec2 shadow) {
    effectColor = color;
    distance = px;
    shadowOffset = shadow;
    MarkDirty();
}

void PixelOutline::SetColor(Color c) {
    const Color d{c.r - effectColor.r, c.g - effectColor.g, c.b - effectColor.b, c.a - effectColor.a};
    // A difference below about 0.00001 rebuilds no mesh. effectColor stays as it was then, so a
    // slow fade adds up against it until it counts.
    if (d.r * d.r + d.g * d.g + d.b * d.b + d.a * d.a < 1e-10f) return;
    effectColor = c;
    MarkDirty();
}

void PixelOutline::SetUseGraphicAlpha(bool use) {
    if (use == useGraphicAlpha) return;
    useGraphicAlpha = use;
    MarkDirty();
}

// Later triangles cover earlier ones, so the shadow goes in first, then the outline and last the
// graphic itself in its own colours. A quad of 4 vertices becomes 36, or 48 with a shadow.
void PixelOutline::Modify(MeshBuilder& mesh) {
    if (mesh.vertices.empty()) return;
    static constexpr Vec2 Dirs[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}, {-1, -1}, {1, -1}, {-1, 1}, {1, 1}};
    // Clear empties the mesh, so its contents are copied out first. The buffers are static to keep
    // their memory between calls; all outlines share them, so two calls must not overlap.
    static std::vector<Vertex> source;
    static std::vector<std::uint32_t> sourceIndices;
    source.assign(mesh.vertices.begin(), mesh.vertices.end());
    sourceIndices.assign(mesh.indices.begin(), mesh.indices.end());
    const bool shadow = shadowOffset != Vec2{};
    const std::size_t copies = 8 + (shadow ? 3 : 0) + 1;
    mesh.Clear();
    mesh.vertices.reserve(source.size() * copies);
    mesh.indices.reserve(sourceIndices.size() * copies);

    const auto addCopy = [&](Vec2 offset, const Color32* ink) {
        const auto first = std::uint32_t(mesh.vertices.size());
        for (Vertex v : source) {
            v.position.x += offset.x;
            v.position.y += offset.y;
            // The ink replaces the colour, and its alpha is scaled by the vertex's, so that the
            // outline fades with the graphic: 100 with an ink of 51 gives 20.
            if (ink) v.color = ink->WithAlpha(useGraphicAlpha ? v.color.a * ink->a / 255 : ink->a);
            mesh.vertices.push_back(v);
        }
        for (std::uint32_t i : sourceIndices) mesh.indices.push_back(first + i);
    };
    const Color32 ink = effectColor;
    // These are the three lowest copies of the outline, moved by shadowOffset. The others would
    // mostly lie hidden behind the outline.
    if (shadow)
        for (int i = -1; i <= 1; ++i) addCopy({shadowOffset.x + distance * float(i), shadowOffset.y - distance}, &ink);
    for (Vec2 dir : Dirs) addCopy(dir * distance, &ink);
    addCopy({}, nullptr);
}

Sprite* PixelRays::Get() {
    static Ref<Sprite> kept;
    return PixelSprites::Kept(kept, [] {
        constexpr int Size = 128, Rays = 12;
        // Bilinear, unlike the pixel art, since the rays are meant to look soft when enlarged.
        Texture* texture = Texture::Create(Size, Size, TextureFormat::Rgba8, Filter::Bilinear);
        texture->name = "SharedRays";
        for (int i = 0; i < Size; ++i)
            for (int j = 0; j < Size; ++j) {
                // Measured from the middle of each texel; r is 1 where the circle touches the
                // edges, and the corners beyond it stay transparent.
                const float dx = float(j) + 0.5f - Size / 2, dy = float(i) + 0.5f - Size / 2, r = std::sqrt(dx * dx + dy * dy) / (Size / 2);
                float alpha = 0;
                if (r < 1) {
                    // t runs from 0 to 1 across each of the 12 sectors of 30 degrees, with the
                    // ray's middle at 0.5.
                    const float t = Repeat(std::atan2(dy, dx) / (2 * Pi) * Rays, 1.f);
                    // The ray narrows outwards, from 0.55 of its sector at the centre to 0.25 at
                    // the rim. At r = 0.5 it is 0.4, so t = 0.6 gives w = 0.5 and a ray of 0.5,
                    // which squares to 0.25.
                    const float w = std::abs(t - 0.5f) * 2 / (0.55f - 0.3f * r), ray = Clamp01(1 - w);
                    // The power fades the ray out towards the rim, and 5 * r fades it in up to r =
                    // 0.2, where the rays would run together.
                    alpha = Clamp01(std::pow(1 - r, 1.4f) * Clamp01(5 * r) * ray * ray);
                }
                // The colour is white even where alpha is 0, so that filtering doesn't mix dark
                // into the edges.
                texture->Pixels()[std::size_t(i * Size + j)] = White.WithAlpha(RoundToInt(alpha * 255));
            }
        texture->Apply();
        return Sprite::Create(texture, Vec2{0.5f, 0.5f}, Size);
    });
}

} // namespace Marrowvane
