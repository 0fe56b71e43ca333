/*
 * Sets up the pixel grid of the scene and turns the fruit drawings into sprites and raw pixels.
 * The constructor fixes the scale from the screen first, then cuts the fruit. AddPile paints the
 * raw pixels into one texture per pile, while the sprites serve for single fruit. Sizes and places
 * are given in stage pixels and become canvas units through unit. Textures and sprites made here
 * belong to the stage, so it must outlive the nodes that show them.
 */
#include "story/ending/CreditsStage.h"

#include "engine/device/Device.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"

#include <tuple>

namespace Marrowvane {
namespace {

constexpr float Rows = 216;       // about as many as a picture of the story has
constexpr Color32 Plum{85, 36, 54};  // what lies in the shade leans to it
constexpr int RowStep = 10, DeepestRow = -12;

// The box around what is not fully transparent. A blank picture leaves right at -1 and so gives a
// negative width, by which CutFruits knows to skip it.
Rect Opaque(const Texture& texture) {
    int left = texture.Width(), right = -1, bottom = texture.Height(), top = -1;
    for (int y = 0; y < texture.Height(); ++y)
        for (int x = 0; x < texture.Width(); ++x)
            if (texture.Pixel(x, y).a > 0) {
                left = std::min(left, x);
                right = std::max(right, x);
                bottom = std::min(bottom, y);
                top = y;
            }
    return Rect::FromEdges(float(left), float(bottom), float(right + 1), float(top + 1));
}

} // namespace

CreditsStage::CreditsStage() : art(EndingCreditsArt::Load()) {
    const Vec2 screen = Screen::Size();
    const float canvas = UiScale::CanvasPerScreen();
    // A stage pixel covers a whole number of screen pixels: a screen 1080 high gives 5 and a stage
    // 216 high, one of 1440 gives 7 and, rounded up, 206.
    pixelsOnScreen = std::max(1.f, Round(screen.y / Rows));
    unit = canvas * pixelsOnScreen;
    // Also whole screen pixels, but expressed in stage pixels: with a canvas scale of 1 and 5
    // screen pixels to a stage pixel it is 3 / 5 = 0.6.
    smallPixel = std::max(1.f, Round(3 / canvas)) / pixelsOnScreen;
    width = CeilToInt(double(screen.x / pixelsOnScreen));
    height = CeilToInt(double(screen.y / pixelsOnScreen));
    CutFruits();
}

void CreditsStage::CutFruits() {
    for (const auto& texture : art.fruits) {
        if (!texture || !texture->Readable()) continue;
        const Rect box = Opaque(*texture);
        if (box.width <= 0) continue;
        Fruit fruit{Sprite::Create(texture, box), int(box.width), int(box.height), {}};
        for (int y = 0; y < fruit.height; ++y)
            for (int x = 0; x < fruit.width; ++x) fruit.pixels.push_back(texture->Pixel(int(box.x) + x, int(box.y) + y));
        fruits.push_back(std::move(fruit));
    }
}

// --- The piles ---

float CreditsStage::Surface(const Pile& pile, float x) {
    // The weights add up to 1, so the edge stays within height ± wave, for the front pile between
    // 9 and 15.
    return pile.height + pile.wave * (0.6f * std::sin(2 * Pi * x / pile.period1 + pile.phase1) + 0.4f * std::sin(2 * Pi * x / pile.period2 + pile.phase2));
}

// Column by column, from the surface down; what lies higher covers what lies lower.
void CreditsStage::AddPile(Node* layer, const char* name, const Pile& pile, int rows) {
    struct Piece {
        int y, x, kind;
        bool flipped;
    };
    std::vector<Piece> pieces;
    for (int x = -10; x < width + 10; x += 11 + chance.Below(7))
        for (int n = 0;; ++n) {
            const float y = Surface(pile, float(x)) - 5 - float(RowStep * n) + float(chance.Below(5) - 2);
            if (y < DeepestRow) break;
            const int aside = chance.Below(5) - 2, kind = chance.Below(int(fruits.size()));
            pieces.push_back({Px(y), x + aside, kind, chance.Chance(0.5)});
        }
    // Painting goes from the lowest piece to the highest, so a later one overwrites what it
    // covers.
    std::ranges::stable_sort(pieces, {}, [](const Piece& piece) { return std::tuple(piece.y, piece.x); });

    Texture* texture = textures.emplace_back(Texture::Create(width, rows));
    texture->name = "EndingPile";
    const std::span<Color32> pixels = texture->Pixels();
    for (const Piece& piece : pieces) {
        const Fruit& fruit = fruits[std::size_t(piece.kind)];
        for (int j = 0; j < fruit.height; ++j)
            for (int i = 0; i < fruit.width; ++i) {
                const int x = piece.x - fruit.width / 2 + i, y = piece.y - fruit.height / 2 + j;
                const Color32 pixel = fruit.pixels[std::size_t(j * fruit.width + (piece.flipped ? fruit.width - 1 - i : i))];
                // Half transparent edges are either dropped or made fully opaque, which keeps the
                // outlines hard; what sticks out of the texture is cut off.
                if (pixel.a < 128 || x < 0 || x >= width || y < 0 || y >= rows) continue;
                pixels[std::size_t(y * width + x)] = Color32(Lerp(Color(pixel), Color(Plum), pile.plum)).WithAlpha(255);
            }
    }
    texture->Apply(true);
    auto* image = Node::CreateRect(name, layer)->Add<RawImage>();
    image->SetTexture(texture);
    image->takesPointers = false;
    image->GetNode().SetAnchor({0, 0});
    image->GetNode().SetPivot({0, 0});
    image->GetNode().SetSizeDelta(texture->Size() * unit);
}

// --- Pictures ---

Image* CreditsStage::Add(Node* layer, const char* name, Sprite* sprite, Vec2 size, Vec2 pivot) const {
    Image* image = UiKit::MakeImage(layer, name, sprite, Color::White());
    image->takesPointers = false;
    Node& node = image->GetNode();
    node.SetAnchor({0, 0});
    node.SetPivot(pivot);
    node.SetSizeDelta(size * unit);
    node.SetActive(false);
    return image;
}

// The result may be null, so callers have to check it before use.
Image* CreditsStage::Add(Node* layer, const char* name, Texture* texture, Vec2 pivot) {
    if (!texture) {
        Log::Warning("[Ending] 크레딧 그림이 비었다: {}", name);
        return nullptr;
    }
    Sprite* sprite = sprites.emplace_back(Sprite::Create(texture, pivot));
    return Add(layer, name, sprite, texture->Size(), pivot);
}

Node* CreditsStage::AddRoot(Node* layer, const char* name) {
    Node* root = Node::CreateRect(name, layer);
    root->Stretch();
    return root;
}

void CreditsStage::PlaceSmall(Node& node, Vec2 corner) const {
    // Snaps the corner to the finer grid: with a small pixel of 0.6, a corner at 10 becomes 16.67,
    // then 17, then 10.2. Half the size is added because the node's pivot must be its middle, and
    // its size must be set beforehand.
    const Vec2 pixel = corner / smallPixel;
    node.SetAnchoredPosition(Vec2{float(Px(pixel.x)), float(Px(pixel.y))} * (smallPixel * unit) + node.SizeDelta() * 0.5f);
}

} // namespace Marrowvane
