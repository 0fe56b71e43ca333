// How the level table comes out of its three files: fruit, surfaces, and the levels made of both.

#include "run/LevelTable.h"

#include "engine/core/Records.h"

namespace Marrowvane {

namespace {

struct FruitRow {
    std::string id, name, rindTint = "#ffffff", fleshTint = "#ffffff";
    void Fields(auto& f) { f("id", id), f("name", name), f("rindTint", rindTint), f("fleshTint", fleshTint); }
};
struct FruitFile {
    std::vector<FruitRow> fruit;
    void Fields(auto& f) { f("fruit", fruit); }
};

struct SurfaceRow {
    std::string id, name, tint = "#ffffff", material = "Surface";
    int style = 0;
    std::vector<std::string> impactClips;
    std::string destroyClip;
    void Fields(auto& f) {
        f("id", id), f("name", name), f("style", style), f("tint", tint), f("material", material);
        f("impactClips", impactClips), f("destroyClip", destroyClip);
    }
};
struct SurfaceFile {
    std::vector<SurfaceRow> surfaces;
    void Fields(auto& f) { f("surfaces", surfaces); }
};

struct LevelRow {
    std::string fruit, surface;
    double hp = 500;
    std::int64_t jam = 1;
    bool boss = false;
    int group = 0;
    void Fields(auto& f) { f("group", group), f("fruit", fruit), f("surface", surface), f("hp", hp), f("jam", jam), f("boss", boss); }
};
struct LevelFile {
    LevelTable& table;
    std::vector<LevelRow> levels;
    void Fields(auto& f) {
        f("lapShape", table.lapShape), f("lapSeam", table.lapSeam), f("deepGrowth", table.deepGrowth);
        f("jamHpExponent", table.jamHpExponent);
        f("bossJamFactor", table.bossJamFactor), f("openingBaseHp", table.openingBaseHp);
        f("reclearJamFactor", table.reclearJamFactor), f("jamPotDivisor", table.jamPotDivisor), f("wallJamFactor", table.wallJamFactor);
        f("levels", levels);
    }
};

template <class File> bool Parse(std::string_view text, File& file, const char* what) {
    std::string error;
    if (ReadRecord(text, file, error)) return true;
    Log::Error("[LevelTable] {} 표를 읽지 못했다: {}", what, error);
    return false;
}

Color TintOf(const std::string& text, const std::string& id) {
    Color tint;
    if (!Color::Parse(text.c_str(), tint)) Log::Error("[LevelTable] '{}'의 색 '{}'을 모른다 — 흰색으로 둔다.", id, text);
    return tint;
}

FruitDef FruitOf(const FruitRow& row) {
    FruitDef fruit;
    fruit.id = row.id;
    fruit.displayName = row.name;
    const std::string art = "Art/Fruit/" + row.id;
    fruit.icon = LazyAsset<Sprite>(art);
    fruit.rindTexture = LazyAsset<Texture>(art + "_rind");
    fruit.fleshTexture = LazyAsset<Texture>(art + "_flesh");
    fruit.rindTint = TintOf(row.rindTint, row.id);
    fruit.fleshTint = TintOf(row.fleshTint, row.id);
    return fruit;
}

SurfaceDef SurfaceOf(const SurfaceRow& row) {
    SurfaceDef surface;
    surface.id = row.id;
    surface.displayName = row.name;
    surface.style = SurfaceStyle(row.style);
    surface.tint = TintOf(row.tint, row.id);
    surface.surfaceMaterial = LazyAsset<Material>("Materials/" + row.material);
    for (const std::string& clip : row.impactClips) surface.impactClips.emplace_back(clip);
    surface.destroyClip = LazyAsset<Clip>(row.destroyClip);
    return surface;
}

} // namespace

const LevelTable& LevelTable::Shared() {
    static const LevelTable& table = [&]() -> const LevelTable& {
        static LevelTable made;
        const auto text = [](const char* path) { return Assets::LoadText(path).value_or(std::string()); };
        made.Read(text("Data/fruit"), text("Data/surfaces"), text("Data/levels"));
        return made;
    }();
    return table;
}

bool LevelTable::Read(std::string_view fruitText, std::string_view surfaceText, std::string_view levelText) {
    levels.clear();
    fruits.clear();
    surfaces.clear();
    FruitFile fruitFile;
    SurfaceFile surfaceFile;
    LevelFile levelFile{*this, {}};
    if (!Parse(fruitText, fruitFile, "과일") || !Parse(surfaceText, surfaceFile, "표면") || !Parse(levelText, levelFile, "레벨")) return false;

    for (const FruitRow& row : fruitFile.fruit) {
        if (row.id.empty() || FindFruit(row.id)) Log::Error("[LevelTable] 과일 '{}'의 id가 비었거나 겹친다 — 뺐다.", row.id);
        else fruits.push_back(FruitOf(row));
    }
    for (const SurfaceRow& row : surfaceFile.surfaces) {
        if (row.id.empty() || FindSurface(row.id)) Log::Error("[LevelTable] 표면 '{}'의 id가 비었거나 겹친다 — 뺐다.", row.id);
        else if (row.style < 0 || row.style >= SurfaceStyleCount) Log::Error("[LevelTable] 표면 '{}'의 style {}을 모른다 — 뺐다.", row.id, row.style);
        else surfaces.push_back(SurfaceOf(row));
    }
    for (std::size_t i = 0; i < levelFile.levels.size(); ++i) {
        const LevelRow& row = levelFile.levels[i];
        LevelDef level;
        level.fruit = FindFruit(row.fruit);
        level.surface = FindSurface(row.surface);
        level.maxHp = row.hp;
        level.ascensionReward = row.jam;
        level.isBoss = row.boss;
        level.groupIndex = row.group;
        if (!level.fruit || !level.surface) Log::Error("[LevelTable] 레벨 {}의 과일 '{}'이나 표면 '{}'이 없다 — 뺐다.", i, row.fruit, row.surface);
        else if (!(row.hp > 0) || row.jam < 0) Log::Error("[LevelTable] 레벨 {}의 체력 {}이나 잼 {}이 틀렸다 — 뺐다.", i, row.hp, row.jam);
        else levels.push_back(level);
    }
    return true;
}

} // namespace Marrowvane
