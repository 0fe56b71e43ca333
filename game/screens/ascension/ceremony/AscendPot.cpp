/*
 * Takes over how the companion's pot, stove, spoon and hamster stand on the screen, so that they
 * can be placed relative to the pot. Read sets the pot's corner and texel size first, because the
 * parts are then measured in texels from that corner. Classify goes through the pot's picture last
 * and derives the jam's cells, its surface and a texture of classes, which AscendFabric uses to
 * find the rim.
 */
#include "ascension/ceremony/AscendPot.h"

#include "engine/canvas/Graphic.h"
#include "ascension/ceremony/AscendPose.h"
#include "companion/HamsterCompanion.h"
#include "kit/TexelArt.h"

namespace Marrowvane {

namespace {

// In the pot's picture these two colours are jam and nothing else is.
bool IsJam(Color32 c) { return c.a >= 128 && (c.WithAlpha(255) == AscendJam::Base || c.WithAlpha(255) == AscendJam::Streak); }

// The jam's surface as a share of the space that the jam takes in the picture.
constexpr float SurfaceMiddle = 0.47f, SurfaceHalfHeight = 0.49f, SurfaceHalfWidth = 15.2f / 31;

Vec2 FromTop(Vec2 screen, float screenHeight) { return {screen.x, screenHeight - screen.y}; }

} // namespace

void AscendPot::Read(Vec2 screen) {
    corner = {0.028f * screen.x, 0.123f * screen.y};
    texel = screen.y / 233.3f;
    const HamsterCompanion* companion = HamsterCompanion::Instance;
    Node* art = companion ? companion->PotArt() : nullptr;
    const auto* image = art ? art->Get<Image>() : nullptr;
    if (!image || !image->GetSprite()) return;

    const Rect place = art->WorldRect();
    picture = image->GetSprite();
    width = std::max(1, RoundToInt(picture->PixelRect().width));
    height = std::max(1, RoundToInt(picture->PixelRect().height));
    corner = FromTop({place.Left(), place.Top()}, screen.y);
    texel = place.width / float(width);

    const Node* root = companion->ArtRoot();
    stove = PartOf(root->Find("Stove"), screen.y);
    ReadSpoon(companion->Spoon(), screen.y);
    if (companion->AtHome()) ReadHamster(*companion, screen.y);
    Classify();
}

AscendPot::Part AscendPot::PartOf(Node* node, float screenHeight) const {
    const auto* image = node ? node->Get<Image>() : nullptr;
    if (!image) return {};
    const Rect on = node->WorldRect();
    // With the corner at 100 and 6 pixels a texel, a left edge at 220 becomes 20.
    const Vec2 at = (FromTop({on.Left(), on.Top()}, screenHeight) - corner) / texel;
    return {image->GetSprite(), {at.x, at.y, on.width / texel, on.height / texel}};
}

void AscendPot::ReadSpoon(const HamsterSpoon& stirring, float screenHeight) {
    Node* node = stirring.Art();
    spoon = PartOf(node, screenHeight);
    if (!spoon.picture) return;
    spoonPhase = stirring.Phase();
    spoonFacing = node->LocalScale().x < 0 ? -1 : 1;
    spoonPivot = node->Pivot();
    spoonPivotAt = (FromTop(node->Position().XY(), screenHeight) - corner) / texel;
}

void AscendPot::ReadHamster(const HamsterCompanion& companion, float screenHeight) {
    const Image* image = companion.HamsterImage();
    hamsterShown = image && image->GetSprite() && image->ActiveAndEnabled();
    if (!hamsterShown) return;
    hamster = PartOf(&image->GetNode(), screenHeight);
    // The world's scale also counts a flip that comes from a parent node.
    hamsterFlipped = image->GetNode().WorldScale().x < 0;
    hamsterMaterial = companion.HologramMaterial();
}

void AscendPot::Classify() {
    const TexelImage* texels = TexelImage::Of(picture);
    // Clear outside the picture or without readable texels; then no jam is found and the classes
    // stay 0.
    const auto at = [&](int x, int y) { return texels && x < texels->W && y < texels->H ? texels->At(x, y) : Color32(); };
    jamTop.assign(std::size_t(width), -1);
    bottomRow.assign(std::size_t(width), height - 1);
    std::vector<int> jamBottom(std::size_t(width), -1);
    for (int x = 0; x < width; ++x) {
        int& first = jamTop[std::size_t(x)];
        int lowest = -1;
        for (int y = 0; y < height; ++y) {
            if (at(x, y).a >= 128) lowest = y;
            if (!IsJam(at(x, y))) continue;
            jam.push_back({x, y});
            jamBottom[std::size_t(x)] = y;
            if (first < 0) first = y;
        }
        if (lowest >= 0) bottomRow[std::size_t(x)] = lowest;
    }
    if (!jam.empty()) {
        const auto [left, right] = std::ranges::minmax(jam, {}, &Cell::x);
        const auto [upper, lower] = std::ranges::minmax(jam, {}, &Cell::y);
        jamLeft = left.x;
        jamRight = right.x;
        jamTopRow = upper.y;
        jamBottomRow = lower.y;
        const float rows = float(jamBottomRow - jamTopRow + 1);
        // The + 1 turns pixel indices into outer edges. Jam in columns 4 to 34 and rows 10 to 19
        // has its middle at (39 / 2, 10 + 10 * 0.47) = (19.5, 14.7) and half axes of 15.2 and 4.9.
        surface = {float(jamLeft + jamRight + 1) / 2, float(jamTopRow) + rows * SurfaceMiddle};
        surfaceHalf = {float(jamRight - jamLeft + 1) * SurfaceHalfWidth, rows * SurfaceHalfHeight};
    }

    classes = Texture::Create(width, height);
    classes->name = "AscendPotClass";
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y) {
            const int last = jamBottom[std::size_t(x)];
            // The body is what is opaque below the column's lowest jam or, in a column without
            // jam, below the surface's middle. What is left of the pot without being jam is mainly
            // the rim, which FindRim recognises by red without blue.
            const bool pot = at(x, y).a >= 128, isJam = IsJam(at(x, y)), body = pot && !isJam && (last >= 0 ? y > last : float(y) > surface.y);
            classes->Pixels()[std::size_t(height - 1 - y) * std::size_t(width) + std::size_t(x)] = {pot ? 255 : 0, isJam ? 255 : 0, body ? 255 : 0};
        }
    classes->Apply();
}

} // namespace Marrowvane
