/*
 * Reads the boon table from JSON text into BoonDefs and answers their values and texts. Shared
 * loads the asset at its first use; Read gathers the rows in a BoonFile, turns the valid ones into
 * boons, then marks by effect which of them grow when royal. Value and Cap apply that growth when
 * asked, so the stored numbers stay those of the table. Rows become boons before royal kinds are
 * matched, because the matching walks the finished list.
 */
#include "progression/BoonCatalog.h"

#include "engine/core/Assets.h"
#include "progression/VoidPerks.h"
#include "text/Loc.h"

#include <optional>

namespace Marrowvane {

// A multiplier grows by its part above 1: 1.5 with factor 3 gives 0.5 * 3 + 1 = 2.5, where plain
// scaling would give 4.5. A multiplier of 0 or less stays as it is. The other kinds scale whole,
// so 20 with factor 5 gives 100.
float BoonDef::Value() const {
    if (royal == Royal::None || !VoidPerks::RoyalBoons()) return value;
    if (royal != Royal::Mult) return value * royalFactor;
    return value > 0 ? (value - 1) * royalFactor + 1 : value;
}
// The cap must grow along with an Add value, or a royal card that grows over time would stop at
// the common limit.
float BoonDef::Cap() const { return royal == Royal::Add && VoidPerks::RoyalBoons() ? cap * royalFactor : cap; }

// The text is asked for under the current Loc version, so a new version can bring a new text; the
// table's own name goes along with the key.
const std::string& BoonDef::Name() const {
    return name.Get(Loc::Version(), [&] { return Loc::D("data.boon." + id + ".name", displayName); });
}
const std::string& BoonDef::Desc() const {
    return desc.Get(Loc::Version(), [&] { return Loc::D("data.boon." + id + ".desc", description); });
}
const std::string& BoonDef::Detail() const {
    return detail.Get(Loc::Version(), [&] { return Loc::D("data.boon." + id + ".detail", details); });
}

namespace {

// How the table writes each value.
template <class E> struct Word {
    E value;
    std::string_view text;
};
using Need = BoonNeed;
using Royal = BoonDef::Royal;
constexpr Word<BoonRarity> RarityWords[] = {{BoonRarity::Common, "common"}, {BoonRarity::Rare, "rare"}, {BoonRarity::Legendary, "legendary"}};
constexpr Word<Need> NeedWords[] = {
    {Need::None, ""}, {Need::Honey, "honey"}, {Need::Crit, "crit"}, {Need::Projectile, "projectile"}, {Need::Lightning, "lightning"}, {Need::Flip, "flip"},
    {Need::Crepe, "crepe"}, {Need::Garden, "garden"}, {Need::Minion, "minion"}, {Need::KillGold, "killgold"}, {Need::Mine, "mine"}};
constexpr Word<Royal> RoyalWords[] = {{Royal::None, ""}, {Royal::Add, "add"}, {Royal::Mult, "mult"}, {Royal::Chance, "chance"}, {Royal::Instant, "instant"}};
static_assert(Enum::InOrder(RarityWords, &Word<BoonRarity>::value) && Enum::InOrder(NeedWords, &Word<Need>::value) &&
              Enum::InOrder(RoyalWords, &Word<Royal>::value), "a value without its word, or in another's place");

// Compares the exact text, capitals included. An empty `requires` finds None, while an empty
// rarity finds nothing and costs the row its place.
template <class E, std::size_t Count> std::optional<E> Named(std::string_view text, const Word<E> (&words)[Count]) {
    const auto found = std::ranges::find(words, text, &Word<E>::text);
    return found == std::end(words) ? std::nullopt : std::optional(found->value);
}

struct BoonRow {
    std::string id, name, desc, rarity, effect, needs, icon, corner, detail;
    float value = 0, value2 = 0, cap = 0, period = 0, weight = 1;
    int maxPerRun = 0;
    void Fields(auto& f) {
        f("id", id), f("name", name), f("desc", desc), f("rarity", rarity), f("effect", effect);
        // The member is called needs because `requires` is a keyword in C++20; the table still
        // uses that word.
        f("value", value), f("value2", value2), f("cap", cap), f("period", period), f("requires", needs);
        f("weight", weight), f("maxPerRun", maxPerRun), f("icon", icon), f("corner", corner), f("detail", detail);
    }
};

struct RoyalKindRow {
    std::string effect, kind;
    void Fields(auto& f) { f("effect", effect), f("kind", kind); }
};

struct RoyalRow {
    int cadence = 3;
    // Indexed by BoonDef::Royal, so the order must follow that enum. The first entry belongs to
    // None and has no field in the table.
    std::array<float, 5> factors{1, 5, 3, 3, 3};  // by kind
    struct Weights {
        BoonCatalog::Weights by{20, 50, 30};
        void Fields(auto& f) { f("common", by[0]), f("rare", by[1]), f("legendary", by[2]); }
    } weights;
    void Fields(auto& f) {
        f("cadence", cadence), f("add", factors[1]), f("mult", factors[2]), f("chance", factors[3]), f("instant", factors[4]);
        f("weights", weights);
    }
};

struct BoonFile {
    // The card weights, offer delay and cutlery cap are written straight into the catalog; royal
    // settings and rows wait here until Read has checked them.
    BoonCatalog& into;
    RoyalRow royal;
    std::vector<RoyalKindRow> royalKinds;
    std::vector<BoonRow> boons;
    void Fields(auto& f) {
        f("weightCommon", into.weights[0]), f("weightRare", into.weights[1]), f("weightLegendary", into.weights[2]);
        f("offerDelaySeconds", into.offerDelaySeconds), f("extraCutleryCap", into.extraCutleryCap);
        f("royal", royal), f("royalKinds", royalKinds), f("boons", boons);
    }
};

bool HasItsNumbers(const BoonRow& row, BoonEffect effect) {
    switch (effect) {
        // A threshold in percent, with both ends left out: 15 passes, 0 and 100 do not.
        case BoonEffect::ExecuteDamage: return row.value2 > 0 && row.value2 < 100;
        case BoonEffect::CrackedFruit: return row.cap > 0 && row.cap < 100;
        case BoonEffect::Frenzy: return row.period > 0;
        case BoonEffect::LightningStorm: return row.value2 > 0;
        default: return true;
    }
}

// The fields without which an effect makes no sense. Says what is missing.
bool IsComplete(const BoonRow& row, BoonEffect effect) {
    using enum BoonEffect;
    // PercentAfter takes the smaller of the growth and the cap, so a cap of 0 would hold such a
    // card at 0 percent for good. Written as a negation, the test refuses a NaN as well.
    if ((effect == AgingDamage || effect == AgingGold || effect == StallDamage) && !(row.cap > 0)) {
        Log::Error("[BoonSystem] boons.json '{}': {}의 cap이 {} — 계단 비법은 cap > 0이 필수다(0 = 상한 없음이 아니다). 이 비법을 뺀다.", row.id, row.effect, row.cap);
        return false;
    }
    const bool whole = HasItsNumbers(row, effect);
    if (!whole) {
        Log::Error("[BoonSystem] boons.json '{}': {}의 value2/period/cap이 비었다(처형 문턱 % · 광란 초 · 금 간 과일 상한 % · 천둥 신 데미지 ×). 이 비법을 뺀다.", row.id, row.effect);
    }
    return whole;
}

// A wrong picture name does not cost the boon its place: it is logged and a star without a corner
// mark stands in. An empty name gets the same defaults silently.
void ReadArt(const BoonRow& row, BoonDef& def) {
    const auto glyph = Enum::Parse<TreeNodeIcons::Glyph>(row.icon);
    const auto corner = Enum::Parse<TreeNodeIcons::Corner>(row.corner);
    if (!glyph && !row.icon.empty()) Log::Error("[BoonSystem] boons.json '{}': 모르는 icon '{}' — 별로 그린다(TreeNodeIcons.Glyph 이름이어야 한다).", row.id, row.icon);
    if (!corner && !row.corner.empty()) {
        Log::Error("[BoonSystem] boons.json '{}': 모르는 corner '{}' — 모서리 없이 그린다(TreeNodeIcons.Corner 이름이어야 한다).", row.id, row.corner);
    }
    def.glyph = glyph.value_or(TreeNodeIcons::Glyph::Star);
    def.corner = corner.value_or(TreeNodeIcons::Corner::None);
}

// Every check comes before emplace_back, so a refused row leaves no half-filled boon behind. Of
// two rows with one id the first that was accepted stays, and a row without an id is passed over
// without a message.
void ReadBoon(const BoonRow& row, BoonCatalog& into) {
    if (row.id.empty()) return;
    if (into.Find(row.id)) return Log::Error("[BoonSystem] boons.json: id '{}'가 두 번 있다 — 뒤의 것을 뺀다.", row.id);
    const auto effect = Enum::Parse<BoonEffect>(row.effect);
    const auto rarity = Named(row.rarity, RarityWords);
    const auto need = Named(row.needs, NeedWords);
    if (!effect) return Log::Error("[BoonSystem] boons.json '{}': 모르는 effect '{}' — 이 비법을 뺀다(BoonEffect·Apply·EffectLine에 같이 넣을 것).", row.id, row.effect);
    if (!rarity) return Log::Error("[BoonSystem] boons.json '{}': 모르는 rarity '{}' — 이 비법을 뺀다.", row.id, row.rarity);
    if (!need) return Log::Error("[BoonSystem] boons.json '{}': 모르는 requires '{}' — 이 비법을 뺀다(BuildPool에 같이 넣을 것).", row.id, row.needs);
    if (!IsComplete(row, *effect)) return;
    BoonDef& def = into.boons.emplace_back();
    def.id = row.id;
    def.displayName = row.name;
    def.description = row.desc;
    def.details = row.detail;
    def.rarity = *rarity;
    def.effect = *effect;
    def.need = *need;
    def.value = row.value;
    def.value2 = row.value2;
    def.cap = row.cap;
    def.period = row.period;
    def.weight = row.weight;
    def.maxPerRun = row.maxPerRun;
    ReadArt(row, def);
}

} // namespace

// The pointer leads into the boons vector, so reading the catalog again or adding to it makes the
// pointer invalid.
const BoonDef* BoonCatalog::Find(std::string_view id) const {
    const auto found = std::find_if(boons.begin(), boons.end(), [&](const BoonDef& def) { return def.id == id; });
    return found == boons.end() ? nullptr : &*found;
}

const BoonCatalog& BoonCatalog::Shared() {
    // The static reference runs the loader a single time, even if that fails: a missing asset
    // leaves an empty catalog, and later calls do not try again.
    static const BoonCatalog& catalog = []() -> const BoonCatalog& {
        static BoonCatalog made;
        if (const auto text = Assets::LoadText("Boons/boons")) made.Read(*text);
        else Log::Error("[BoonSystem] assets/Boons/boons.json이 없다 — 비법이 꺼진다.");
        return made;
    }();
    return catalog;
}

bool BoonCatalog::Read(std::string_view text) {
    // Cleared before parsing, so a failed read leaves no boons from an earlier text.
    boons.clear();
    BoonFile file{*this, {}, {}, {}};
    std::string error;
    if (!ReadRecord(text, file, error) || file.boons.empty()) {
        Log::Error("[BoonSystem] boons.json을 읽지 못했다 — 비법이 꺼진다.");
        return false;
    }
    // These were written unchecked by the parser. Negative delays and caps become 0, and the
    // cadence is kept at 1 or more.
    offerDelaySeconds = std::max(0.f, offerDelaySeconds);
    extraCutleryCap = std::max(0, extraCutleryCap);
    royalCadence = std::max(1, file.royal.cadence);
    royalWeights = file.royal.weights.by;
    for (const BoonRow& row : file.boons) ReadBoon(row, *this);
    for (const RoyalKindRow& row : file.royalKinds) {
        const auto effect = Enum::Parse<BoonEffect>(row.effect);
        const auto kind = Named(row.kind, RoyalWords);
        // An unknown effect or kind is skipped without a message, and so is an empty kind, which
        // means None.
        if (!effect || !kind || *kind == BoonDef::Royal::None) continue;
        // The kind goes to all boons that share the effect, and a later row for the same effect
        // replaces an earlier one. Effects without a row keep None and do not grow.
        for (BoonDef& def : boons)
            if (def.effect == *effect) {
                def.royal = *kind;
                def.royalFactor = file.royal.factors[std::size_t(*kind)];
            }
    }
    // True means the text was read and held rows, not that each row was accepted.
    return true;
}

} // namespace Marrowvane
