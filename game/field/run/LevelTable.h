#pragma once

#include "engine/core/LazyAsset.h"
#include "Engine.h"
#include "run/CachedText.h"
#include "surfaces/SurfaceStyle.h"

#include <string>
#include <vector>

namespace Engine {
class Clip;
class Material;
class Sprite;
class Texture;
}

namespace Marrowvane {

// A kind of fruit.
struct FruitDef {
    std::string id, displayName;
    LazyAsset<Sprite> icon;
    LazyAsset<Texture> rindTexture, fleshTexture;
    Color rindTint, fleshTint;

    const std::string& Name() const;

private:
    CachedText name;
};

// What covers a fruit.
struct SurfaceDef {
    std::string id, displayName;
    SurfaceStyle style = SurfaceStyle::Raw;
    Color tint;
    LazyAsset<Material> surfaceMaterial;
    std::vector<LazyAsset<Clip>> impactClips;
    LazyAsset<Clip> destroyClip;

    const std::string& Name() const;

private:
    CachedText name;
};

// One fruit of the road.
struct LevelDef {
    const FruitDef* fruit = nullptr;
    const SurfaceDef* surface = nullptr;
    double maxHp = 500;
    std::int64_t ascensionReward = 1;  // jam for its kill on the first lap
    bool isBoss = false;
    int groupIndex = 0;

    const std::string& DisplayName() const;

private:
    CachedText name;
};

// The road of a run: one lap of levels, which begins again behind its end, harder each time.
// "Index" counts on over all laps; a negative one means the first level.
class LevelTable {
public:
    std::vector<LevelDef> levels;

    // How later laps follow from the first.
    float lapShape = 0.5f;         // how much of the first lap's curve they keep
    float lapSeam = 1.3f;          // hit points from the end of a lap to the start of the next
    float deepGrowth = 0;          // far behind the ending each level grows steeper than the one before by e to this power
    float jamHpExponent = 0.442f;  // jam follows the hit points
    float bossJamFactor = 1.5f;
    std::vector<double> openingBaseHp;  // of the first levels, as later laps see them; missing ones count as they are
    float reclearJamFactor = 0.25f;  // jam of a level that was killed before
    float jamPotDivisor = 8;         // of the skill tree's pot bonus
    float wallJamFactor = 0;         // of the jam for a fruit that an ascension leaves half eaten

    // The game's own table, read once. Rows that break a rule are named in the log and left out (LevelTableReading.cpp).
    static const LevelTable& Shared();
    bool Read(std::string_view fruits, std::string_view surfaces, std::string_view levels);

    LevelTable() = default;
    LevelTable(const LevelTable&) = delete;
    LevelTable& operator=(const LevelTable&) = delete;

    int Count() const { return int(levels.size()); }
    const LevelDef* Get(int index) const;
    int LapOf(int index) const;
    int Fold(int index, int& lap) const;
    const FruitDef* FindFruit(std::string_view id) const;
    const SurfaceDef* FindSurface(std::string_view id) const;
    const std::vector<FruitDef>& Fruits() const { return fruits; }
    const std::vector<SurfaceDef>& Surfaces() const { return surfaces; }

    // Hit points.
    double ShapeHp(int position) const;
    double RawMaxHpAt(int index) const;
    double MaxHpAt(int index) const;

    // Jam.
    double LevelJam(int index) const;
    bool IsReclear(int index, int bestLevelIndex) const { return bestLevelIndex >= index; }
    std::int64_t KillJam(int index, int bestLevelIndex, std::int64_t potBonus, std::int64_t flat) const;
    std::int64_t WallJam(int index, int bestLevelIndex, std::int64_t potBonus, std::int64_t flat, double hp, double maxHp) const;
    static std::int64_t WithJamPercent(std::int64_t jam, double percent);

    // The way on.
    int NextBossAfter(int index) const;
    bool IsFinal(int index) const { return !levels.empty() && Count() == index + 1; }  // of the first lap
    bool IsGroupStart(int index) const;

private:
    std::vector<FruitDef> fruits;
    std::vector<SurfaceDef> surfaces;
};

} // namespace Marrowvane
