#include "effects/art/TreeNodeIcons.h"

#include "engine/core/Assets.h"
#include "effects/art/TreeIconRows.h"
#include "progression/SkillTreeDef.h"
#include "run/UpgradeSystem.h"

#include <array>

namespace Marrowvane {

namespace {

using Glyph = TreeNodeIcons::Glyph;
using Corner = TreeNodeIcons::Corner;
constexpr int GlyphCount = TreeNodeIcons::GlyphCount, CornerCount = TreeNodeIcons::CornerCount, AtlasWidth = 180, PerRow = 10;
static_assert(Enum::InOrder(GlyphRows, &GlyphPicture::glyph), "a glyph without its picture, or in another's place");
static_assert(Enum::InOrder(CornerRows, &CornerPicture::corner), "a badge without its picture, or in another's place");

Color32 Ink(char letter) {
    switch (letter) {
        case 'O': return {0x12, 0x0D, 0x0D};
        case 'W': return {0xFF, 0xFF, 0xFF};
        case 'w': return {0xCC, 0xC7, 0xBD};
        case 'B': return {0x73, 0xBF, 0xFF};
        case 'b': return {0x33, 0x6B, 0xBF};
        case 'C': return {0xB3, 0xE6, 0xFF};
        case 'G': return {0x80, 0xD9, 0x4D};
        case 'n': return {0x3D, 0x8C, 0x33};
        case 'H': return {0xFF, 0xB8, 0x26};
        case 'h': return {0xBF, 0x6B, 0x0D};
        case 'J': return {0xD9, 0x33, 0x59};
        case 'j': return {0x8C, 0x14, 0x33};
        case 'K': return {0x94, 0x61, 0x33};
        case 'k': return {0x5C, 0x38, 0x1F};
        case 'P': return {0xED, 0xD9, 0xA6};
        case 'p': return {0xB8, 0x99, 0x66};
        case 'R': return {0xEB, 0x47, 0x38};
        case 'r': return {0x99, 0x1F, 0x1F};
        case 'S': return {0xB8, 0xC2, 0xCC};
        case 's': return {0x75, 0x80, 0x8C};
        case 'Y': return {0xFF, 0xD1, 0x40};
        case 'y': return {0xFF, 0xF2, 0x99};
        case 'g': return {0xC7, 0x80, 0x1A};
        case 'o': return {0xFF, 0x99, 0x33};
        default: return {0, 0, 0, 0};
    }
}

// All pictures in one texture: the glyphs above, the badges below, ten to a row and a clear texel around each.
struct Atlas {
    Ref<Texture> texture;
    std::array<Ref<Sprite>, GlyphCount> glyphs;
    std::array<Ref<Sprite>, CornerCount> corners;

    static Atlas& Ready() {
        static Atlas atlas;
        if (!atlas.texture) atlas.Make();
        return atlas;
    }

private:
    void Make() {
        constexpr int glyphLines = (GlyphCount + PerRow - 1) / PerRow, cornerLines = (CornerCount + PerRow - 1) / PerRow;
        constexpr int height = glyphLines * 18 + cornerLines * 10;
        texture = Texture::Create(AtlasWidth, height);
        texture->name = "TreeNodeIcons";
        const auto add = [&](std::span<const std::string_view> rows, int x, int y) {
            const int size = int(rows.size());
            for (int row = 0; row < size; ++row)
                for (int column = 0; column < size; ++column)
                    texture->Pixels()[std::size_t((y + size - 1 - row) * AtlasWidth + x + column)] = Ink(rows[std::size_t(row)][std::size_t(column)]);
            return Sprite::Create(texture, Rect{float(x), float(y), float(size), float(size)}, {0.5f, 0.5f}, TreeNodeIcons::PPU);
        };
        for (int i = 0; i < GlyphCount; ++i) glyphs[std::size_t(i)] = add(GlyphRows[i].rows, i % PerRow * 18 + 1, height - i / PerRow * 18 - 17);
        for (int i = 1; i < CornerCount; ++i) corners[std::size_t(i)] = add(CornerRows[i].rows, i % PerRow * 10 + 1, (cornerLines - 1 - i / PerRow) * 10 + 1);
        texture->Apply();
    }
};

template <class Kind, std::size_t Count> Sprite* At(const std::array<Ref<Sprite>, Count>& sprites, Kind kind) {
    return int(kind) >= 0 && int(kind) < int(Count) ? sprites[std::size_t(kind)].Get() : nullptr;
}

} // namespace

Sprite* TreeNodeIcons::Get(Glyph glyph) { return At(Atlas::Ready().glyphs, glyph); }
Sprite* TreeNodeIcons::Get(Corner corner) { return corner == Corner::None ? nullptr : At(Atlas::Ready().corners, corner); }

Sprite* TreeNodeIcons::JamJar() {
    static const LazyAsset<Sprite> art("UI/jamjar_mid");
    Sprite* sprite = art.Get();
    return sprite ? sprite : Get(Glyph::Jar);
}

Glyph TreeNodeIcons::GlyphOf(const TreeNodeDef* node) {
    if (!node) return Glyph::Diamond;
    switch (node->effect) {
        using enum TreeEffect;
        case GoldGainPercent: case CutleryGold: case CutleryGoldFlat: case CutleryDiscount: case KillGoldSeconds: return Glyph::Coin;
        case CutleryDamage: case AllCutleryDamage: case CutleryDamageFlat: case CritDamage: case SuperCritDamage: case CutleryCritDamage:
        case CutlerySuperCritDamage: return Glyph::Burst;
        case CursorRadius: case CursorCircleUnlock: case CursorLinger: return Glyph::Ring;
        case StartingCutleryCount: case CutleryMaxCount: return Glyph::Plus;
        case MinionMaxCount: case MinionMoveSpeed: case MinionRadius: case MinionPlantsSeeds: case MinionStamina: case MinionRestCut:
        case MinionAttackSpeed: return Glyph::Minion;
        case JamPotBonus: case GardenJamBonus: case JamJarSize: return Glyph::Jar;
        case CutleryUnlock: return Glyph::Key;
        case CutleryAutoUnlock: case AutoTrigger: case CutleryAutoTrigger: return Glyph::Gear;
        case FlightDurationCut: return Glyph::Clock;
        case CritChance: case SuperCritChance: case CutleryCritChance: case CutlerySuperCritChance: case TranscendUnlock: return Glyph::Star;
        case ProjectileChance: case ProjectileDirs: case ProjectileChain: case ProjectileDamage: case ProjectilePierce:
        case CutleryProjectileChance: case CutleryProjectileDamage: case CutleryProjectileDirs: case CutleryProjectilePierce:
        case CutleryProjectileChain: return Glyph::Arrow;
        case HoneyZoneUnlock: case HoneyZoneGold: case HoneyZoneDamage: case HoneyZoneDuration: case HoneyZoneChance: return Glyph::Drop;
        case GardenUnlock: case GardenPotCount: case GardenGrowSpeed: case InstantHarvest: case GardenZoneDuration: return Glyph::Leaf;
        case SeedPower: return Glyph::Seed;
        case GoldenFruitChance: case GoldenCutleryUnlock: case GoldenCutleryPower: case GoldenJamChance: case FinalMult: return Glyph::GoldenStar;
        case LightingStage: return Glyph::Sun;
        case TicketChance: return Glyph::Map;
        case FlipSwordUnlock: case FlipSwordPower: case FlipSwordGain: case FlipSwordReach: case FlipSwordChance: return Glyph::Sword;
        case SpecialChance: return SpecialGlyph(node->effectTarget);
        case CutleryShockwaveChance: return SpecialGlyph("shockwave");
        case CutleryGoldBurstChance: return SpecialGlyph("goldburst");
        case CutleryWeakpointChance: return SpecialGlyph("weakpoint");
        case CutleryHoneyPoolChance: return SpecialGlyph("honeypool");
        case CutleryMiniCutleryChance: case MiniCutleryCount: return SpecialGlyph("minicutlery");
        default: return Glyph::Diamond;
    }
}

Glyph TreeNodeIcons::SpecialGlyph(std::string_view target) {
    if (target == "honeyfruit" || target == "frostfruit" || target == "bumperfruit" || target == "sugarfruit" || target == "fizzyfruit"
        || target == "fruitall") return Glyph::Fruit;
    if (target == "seeddrop") return Glyph::Seed;
    if (target == "shockwave" || target == "mine") return Glyph::Burst;
    if (target == "goldburst") return Glyph::Coin;
    if (target == "minicutlery" || target == "lightning") return Glyph::Arrow;
    return Glyph::Star;
}

Corner TreeNodeIcons::CornerOf(const TreeNodeDef* node) {
    if (!node) return Corner::None;
    switch (node->effect) {
        using enum TreeEffect;
        case CutleryGold: return Corner::Coin;
        case CutleryDamage: return Corner::Burst;
        case CutleryUnlock: return Corner::Key;
        case CutleryGoldFlat: return Corner::CoinStack;
        case CutleryDamageFlat: return Corner::Sparkle;
        case CutleryDiscount: return Corner::Tag;
        default: return Corner::Plus;
    }
}

const CutleryDef* TreeNodeIcons::CutleryOf(const TreeNodeDef* node) {
    if (!node || node->effectTarget.empty() || !UpgradeSystem::Instance || !UpgradeSystem::Instance->Table()) return nullptr;
    return UpgradeSystem::Instance->Table()->Find(node->effectTarget);
}

Sprite* TreeNodeIcons::CutleryArt(const CutleryDef* tier) {
    if (!tier) return nullptr;
    Sprite* icon = tier->icon;
    return icon ? icon : tier->sprite.Get();
}

} // namespace Marrowvane
