/*
 * Supplies the interface's sprites from two sources: drawn art named in a table, and white shapes
 * computed pixel by pixel. Skin reads the table on first use and keeps the outcome, even a
 * failure, until SetSkin or ResetStatics changes it. Paint then chooses between art and shape for
 * one image, so callers can pass a null skin sprite without checking.
 */
#include "kit/UiSprites.h"

#include "engine/core/Assets.h"
#include "kit/PixelSprites.h"

namespace Marrowvane {

namespace {

// The table as it is written: paths of sprites.
struct SkinTable {
    struct Box {
        float x = 0, y = 0, width = 0, height = 0;
        void Fields(auto& f) { f("x", x); f("y", y); f("width", width); f("height", height); }
        // Only the width tells whether the table gave a box; without one the default of UiSkin
        // stays.
        Rect Or(Rect missing) const { return width > 0 ? Rect{x, y, width, height} : missing; }
    };
    std::string panel, panelInset, heading, buttonOn, buttonOff, coin, pot, potPlate, gachaMachine, gachaHandle, gachaCapsuleSheet,
        gachaTicket, honeyJar, mine, mineLight, gardenSoil, gardenPlankTop;
    Box gardenSoilRect, potFillRect;
    void Fields(auto& f) {
        f("panel", panel); f("panelInset", panelInset); f("heading", heading); f("buttonOn", buttonOn); f("buttonOff", buttonOff);
        f("coin", coin); f("pot", pot); f("potPlate", potPlate); f("gachaMachine", gachaMachine); f("gachaHandle", gachaHandle);
        f("gachaCapsuleSheet", gachaCapsuleSheet); f("gachaTicket", gachaTicket); f("honeyJar", honeyJar); f("mine", mine);
        f("mineLight", mineLight); f("gardenSoil", gardenSoil); f("gardenPlankTop", gardenPlankTop);
        f("gardenSoilRect", gardenSoilRect); f("potFillRect", potFillRect);
    }
};

bool LoadSkin(UiSkin& skin) {
    SkinTable table;
    if (!Assets::LoadRecord("UiSkin", table)) return false;
    const std::pair<Ref<Sprite>&, const std::string&> sprites[] = {
        {skin.panel, table.panel}, {skin.panelInset, table.panelInset}, {skin.heading, table.heading}, {skin.buttonOn, table.buttonOn},
        {skin.buttonOff, table.buttonOff}, {skin.coin, table.coin}, {skin.pot, table.pot}, {skin.potPlate, table.potPlate},
        {skin.gachaMachine, table.gachaMachine}, {skin.gachaHandle, table.gachaHandle}, {skin.gachaCapsuleSheet, table.gachaCapsuleSheet},
        {skin.gachaTicket, table.gachaTicket}, {skin.honeyJar, table.honeyJar}, {skin.mine, table.mine}, {skin.mineLight, table.mineLight},
        {skin.gardenSoil, table.gardenSoil}, {skin.gardenPlankTop, table.gardenPlankTop}};
    // An empty path leaves its sprite unset, and the skin still counts as loaded.
    for (auto& [sprite, path] : sprites)
        if (!path.empty()) sprite = Assets::Load<Sprite>(path);
    skin.gardenSoilRect = table.gardenSoilRect.Or(skin.gardenSoilRect);
    skin.potFillRect = table.potFillRect.Or(skin.potFillRect);
    return true;
}

UiSkin loaded;
// Points to loaded, to a skin handed to SetSkin, or nowhere; skinTried tells a missing skin from
// one not yet looked for.
const UiSkin* skin = nullptr;
bool skinTried = false;

// The colour is white throughout and the shape lies in the alpha, so an image can tint it freely.
// alphaAt must return 0 to 1, as it is scaled to a byte; both callers clamp it.
Sprite* WhiteShape(const char* name, int size, float slice, auto&& alphaAt) {
    Texture* texture = Texture::Create(size, size, TextureFormat::Rgba8, Filter::Bilinear);
    texture->name = name;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            texture->Pixels()[std::size_t(y * size + x)] = Color32(255, 255, 255, RoundToInt(alphaAt(float(x), float(y)) * 255));
    texture->Apply();
    return Sprite::Create(texture, Vec2{0.5f, 0.5f}, float(size), {slice, slice, slice, slice});
}

} // namespace

const UiSkin* UiSprites::Skin() {
    if (!skinTried) {
        // Set before loading, so a missing table is not looked for again at every call.
        skinTried = true;
        loaded = {};
        if (LoadSkin(loaded)) skin = &loaded;
    }
    return skin;
}
// Null is a valid answer here and stops the table from being loaded. The skin isn't copied, so it
// must outlive its use.
void UiSprites::SetSkin(const UiSkin* value) {
    skin = value;
    skinTried = true;
}
void UiSprites::ResetStatics() {
    skin = nullptr;
    skinTried = false;
}

void UiSprites::Paint(Image* image, Sprite* skinned, Sprite* fallback, Color fallbackColor, float skinAlpha) {
    if (!image) return;
    image->SetSprite(skinned ? skinned : fallback);
    // Drawn art brings its own colours and is only faded by skinAlpha; the fallback takes its
    // colour as given and ignores skinAlpha.
    image->SetColor(skinned ? Color::White().WithAlpha(skinAlpha) : fallbackColor);
    image->SetPixelMultiplier(skinned ? SkinPixelMultiplier : 1);
    image->SetType(Image::Type::Sliced);
}

void UiSprites::PaintToggle(Image* image, bool on, Color onColor, Color offColor) {
    // Art is used only when both states have it. With just the "on" sprite, both states fall back
    // to the plain shape and differ by colour.
    const bool drawn = SkinButtonOn() && SkinButtonOff();
    Paint(image, drawn ? (on ? SkinButtonOn() : SkinButtonOff()) : nullptr, PanelSmall(), on ? onColor : offColor);
}

// The slice of 30 is wider than the radius of 22, so the round corners stay out of the stretched
// middle; PanelSmall does the same with 14 and 10.
Sprite* UiSprites::Panel() { static Ref<Sprite> s; return PixelSprites::Kept(s, [] { return MakeRounded(96, 22, 0, 30); }); }
Sprite* UiSprites::PanelSmall() { static Ref<Sprite> s; return PixelSprites::Kept(s, [] { return MakeRounded(48, 10, 0, 14); }); }
Sprite* UiSprites::RoundedSquare() { static Ref<Sprite> s; return PixelSprites::Kept(s, [] { return MakeRounded(96, 22, 0); }); }
Sprite* UiSprites::RoundedSquareOutline() { static Ref<Sprite> s; return PixelSprites::Kept(s, [] { return MakeRounded(96, 22, 6); }); }
Sprite* UiSprites::Circle() { static Ref<Sprite> s; return PixelSprites::Kept(s, [] { return MakeCircle(64); }); }

// Signed distance to the edge of a rounded square, negative inside. For size 96 and radius 22 the
// centre gives −26 − 22 = −48, the middle of a side 22 − 22 = 0, and the outer corner about 31.1 −
// 22 = 9.1.
float UiSprites::RoundedDistance(float x, float y, float size, float r) {
    const float h = size / 2, qx = std::abs(x - h) - (h - r), qy = std::abs(y - h) - (h - r);
    const float ox = std::max(qx, 0.f), oy = std::max(qy, 0.f);
    return std::min(std::max(qx, qy), 0.f) + std::sqrt(ox * ox + oy * oy) - r;
}

Sprite* UiSprites::MakeRounded(int size, float radius, float border, float slice) {
    return WhiteShape("RoundedSquare", size, slice, [&](float x, float y) {
        // Half a pixel is added to measure from pixel centres. Alpha falls from 1 at d = −0.6 to 0
        // at d = 0.6; a border of 6 also fades out inwards between −5.4 and −6.6, which leaves a
        // ring.
        const float d = RoundedDistance(x + 0.5f, y + 0.5f, float(size), radius);
        const float inside = Clamp01(0.5f - d / 1.2f);
        return border > 0 ? inside * Clamp01((d + border) / 1.2f + 0.5f) : inside;
    });
}

// Distances are fractions of the span between the first and last pixel, so size must be above 1.
// The rim fades inwards from the radius of 0.5: at size 64, alpha reaches 1 at about 0.477.
Sprite* UiSprites::MakeCircle(int size) {
    const float a = float(size - 1);
    return WhiteShape("Circle", size, 0, [&](float x, float y) {
        const float dx = (x - a / 2) / a, dy = (y - a / 2) / a;
        return Clamp01((0.5f - std::sqrt(dx * dx + dy * dy)) / (1.5f / float(size)));
    });
}

} // namespace Marrowvane
