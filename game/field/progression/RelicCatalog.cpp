/*
 * Reads the relic table and the draw odds from JSON into one catalog shared by the whole game.
 * Shared loads the text on first use and hands it to Read, which parses it into plain rows through
 * their Fields methods. ReadRarity and ReadRelic then turn the rows' words into enums and check
 * them, logging what is wrong. The relics are sorted by number at the end, so their order in the
 * list is known only after Read.
 */
#include "progression/RelicCatalog.h"

#include "engine/core/Assets.h"
#include "text/Loc.h"

#include <optional>
#include <set>

namespace Marrowvane {

const std::string& RelicDef::Name() const {
    return name.Get(Loc::Version(), [&] { return Loc::D("data.relic." + id + ".name", displayName); });
}
const std::string& RelicDef::Flavor() const {
    return flavorText.Get(Loc::Version(), [&] { return Loc::D("data.relic." + id + ".flavor", flavor); });
}

namespace {

std::optional<RelicRarity> RarityNamed(std::string_view word) {
    // The place of the word is the enum's value, so RelicRarityWords must keep the order of
    // RelicRarity. The match is exact, capitals included.
    for (int i = 0; i < RelicRarityCount; ++i) if (RelicRarityWords[i] == word) return RelicRarity(i);
    return {};
}

struct RarityRow {
    std::string key, name, color;
    float weight = 0;
    void Fields(auto& f) { f("key", key), f("name", name), f("weight", weight), f("color", color); }
};

struct RelicRow {
    int no = 0, cap = 0;
    std::string id, name, rarity, stat, icon, flavor;
    float perStack = 0;
    void Fields(auto& f) {
        f("no", no), f("id", id), f("name", name), f("rarity", rarity), f("stat", stat), f("perStack", perStack), f("cap", cap);
        f("icon", icon), f("flavor", flavor);
    }
};

struct RelicFile {
    // A reference, so the odds are parsed straight into the catalog, while rarities and relics
    // wait as rows until they are checked.
    RelicCatalog& odds;
    std::string firstRelicRarity = "rare";
    std::vector<RarityRow> rarities;
    std::vector<RelicRow> relics;
    void Fields(auto& f) {
        f("legendaryPity", odds.legendaryPity), f("mythicPity", odds.mythicPity), f("firstRelicRarity", firstRelicRarity);
        f("unownedWeight", odds.unownedWeight), f("ownedWeight", odds.ownedWeight);
        f("legendaryFillCount", odds.legendaryFillCount), f("legendaryFillWeight", odds.legendaryFillWeight);
        f("eternalPotGoldPercent", odds.eternalPotGoldPercent), f("eternalPotDamagePercent", odds.eternalPotDamagePercent);
        f("rarities", rarities), f("relics", relics);
    }
};

void ReadRarity(const RarityRow& row, RelicCatalog& catalog) {
    const auto rarity = RarityNamed(row.key);
    if (!rarity) return Log::Error("[RelicSystem] 모르는 등급 키 '{}' (rarities). common/rare/epic/legendary/mythic 중 하나여야 한다.", row.key);
    RelicCatalog::Rarity& into = catalog.rarities[std::size_t(*rarity)];
    // A negative weight becomes 0. An empty name or an unreadable colour doesn't reject the row:
    // its weight still counts.
    into.weight = std::max(0.f, row.weight);
    if (!row.name.empty()) into.name = row.name;
    if (!Color::Parse(row.color.c_str(), into.color)) Log::Error("[RelicSystem] 등급 '{}'의 색 '{}'을 못 읽었다.", row.key, row.color);
}

void ReadRelic(const RelicRow& row, std::set<std::string>& taken, std::vector<RelicDef>& into) {
    const auto rarity = RarityNamed(row.rarity);
    const auto stat = Enum::Parse<RelicStat>(row.stat);
    if (row.id.empty()) return Log::Error("[RelicSystem] id 없는 유물(No.{} '{}') — 넣지 않았다.", row.no, row.name);
    if (!rarity) return Log::Error("[RelicSystem] 유물 '{}'의 등급 '{}'을 모른다 — 넣지 않았다. 주워도 아무 일도 안 하는 유물이 되느니 없는 게 낫다.", row.id, row.rarity);
    if (!stat) return Log::Error("[RelicSystem] 유물 '{}'의 stat '{}'을 모른다(RelicStat에 없음) — 넣지 않았다.", row.id, row.stat);
    // The id is claimed only after rarity and stat have passed, so a rejected row doesn't block a
    // later good one with the same id.
    if (!taken.insert(row.id).second) return Log::Error("[RelicSystem] 유물 id '{}'가 중복이다 — 뒤의 것을 넣지 않았다.", row.id);
    if (row.cap < 0) Log::Error("[RelicSystem] 유물 '{}'의 cap {} < 0 — 0(상한 없음)으로 둔다.", row.id, row.cap);
    // Written as a negation so that NaN is caught too. This row and one with a negative cap are
    // reported but still kept.
    if (!(row.perStack > 0)) Log::Error("[RelicSystem] 유물 '{}'의 perStack {} ≤ 0 — 효과가 없다.", row.id, row.perStack);
    RelicDef& def = into.emplace_back();
    def.id = row.id;
    def.displayName = row.name;
    def.flavor = row.flavor;
    def.icon = row.icon;
    def.no = row.no;
    def.rarity = *rarity;
    def.stat = *stat;
    def.perStack = row.perStack;
    def.cap = std::max(0, row.cap);
}

} // namespace

const RelicCatalog& RelicCatalog::Shared() {
    // The catalog can't be copied, so it is filled in place and returned by reference. If the file
    // is missing, the relic list is empty and the odds are the defaults.
    static const RelicCatalog& catalog = []() -> const RelicCatalog& {
        static RelicCatalog made;
        if (const auto text = Assets::LoadText("Relics/relics")) made.Read(*text);
        else Log::Error("[RelicSystem] assets/Relics/relics.json이 없다 — 유물이 하나도 없는 채로 돈다. 가챠를 돌려도 아무것도 안 나온다.");
        return made;
    }();
    return catalog;
}

bool RelicCatalog::Read(std::string_view text) {
    // Emptied before parsing, so a second Read doesn't append to the first, and a failed one
    // leaves no relics.
    relics.clear();
    RelicFile file{*this, "rare", {}, {}};
    std::string error;
    if (!ReadRecord(text, file, error)) {
        Log::Error("[RelicSystem] relics.json 파싱 실패: {}", error);
        return false;
    }
    if (file.rarities.empty()) Log::Error("[RelicSystem] relics.json에 rarities가 없다 — 등급 가중치를 코드 기본값(52/30/13/4.2/0.8)으로 쓴다.");
    for (const RarityRow& row : file.rarities) ReadRarity(row, *this);
    const auto first = RarityNamed(file.firstRelicRarity);
    if (!first) Log::Error("[RelicSystem] firstRelicRarity '{}'을 모른다 — 희귀로 둔다.", file.firstRelicRarity);
    firstRarity = first.value_or(RelicRarity::Rare);

    if (file.relics.empty()) Log::Error("[RelicSystem] relics.json에 relics가 없다.");
    std::set<std::string> taken;
    for (const RelicRow& row : file.relics) ReadRelic(row, taken, relics);
    // Stable, so relics with the same number keep their order in the table. Sorting also makes
    // equal numbers neighbours, which the check below relies on.
    std::stable_sort(relics.begin(), relics.end(), [](const RelicDef& a, const RelicDef& b) { return a.no < b.no; });
    for (std::size_t i = 1; i < relics.size(); ++i)
        if (relics[i].no == relics[i - 1].no)
            Log::Error("[RelicSystem] 도감 번호 No.{}가 중복이다('{}', '{}') — 칸 순서가 흔들린다.", relics[i].no, relics[i - 1].id, relics[i].id);
    return true;
}

} // namespace Marrowvane
