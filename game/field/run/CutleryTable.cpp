/*
 * Reads the cutlery tiers from text and looks them up by id, index or address. Read parses into a
 * temporary record, then checks each tier, corrects its numbers and derives its effect target and
 * asset paths from its id before taking it in. Shared does this once, at first use, and hands out
 * the table as const, so addresses of its tiers hold from then on.
 */
#include "run/CutleryTable.h"

#include "engine/core/Records.h"
#include "text/Loc.h"

#include <functional>

namespace Marrowvane {

namespace {
struct CutleryFile {
    std::vector<CutleryDef> tiers;
    void Fields(auto& f) { f("tiers", tiers); }
};
}

const std::string& CutleryDef::Name() const {
    return name.Get(Loc::Version(), [&] { return Loc::D("data.cutlery." + id, displayName); });
}

std::int64_t CutleryDef::GoldPerLanding(int upgradeLevel) const {
    return AddSat(goldPerLandingBase, MulSat(goldPerLandingPerLevel, std::int64_t(upgradeLevel)));
}

// Solves baseCost · g^n / (g − 1) ≤ 2^63 for n, which bounds even the sum of the first n prices
// when each is g times the last. A base of 300 and a growth of 5 give 24, so a maximum of 20
// stands. Prices that don't grow get no cap.
int CutleryDef::LongSafeRankCap(std::int64_t baseCost, float growth) {
    if (baseCost < 1 || growth <= 1) return std::numeric_limits<int>::max();
    const double g = growth;
    const double room = (g - 1) * 9223372036854775808.0 / g / double(baseCost);
    return room < 1 ? 0 : FloorToInt(std::log(room) / std::log(g)) + 1;
}

void CutleryDef::Validate() {
    if (goldPerLandingPerLevel < 1) {
        Log::Warning("[CutleryDef:{}] goldPerLandingPerLevel {} → 1. 업그레이드 한 번은 최소 1 올라야 한다.", id, goldPerLandingPerLevel);
        goldPerLandingPerLevel = 1;
    }
    // The negated comparisons here and below also catch NaN, which a plain "less than" would let
    // through.
    if (!(damagePerLandingPerLevel >= 1)) {
        Log::Warning("[CutleryDef:{}] damagePerLandingPerLevel {} → 1. 업그레이드 한 번은 최소 1 올라야 한다.", id, damagePerLandingPerLevel);
        damagePerLandingPerLevel = 1;
    }
    if (!(goldMultPerRank > 1)) {
        Log::Warning("[CutleryDef:{}] goldMultPerRank {} → 1.5. 랭크당 배수는 1보다 커야 산 것이 보인다.", id, goldMultPerRank);
        goldMultPerRank = 1.5f;
    }
    if (!(damageMultPerRank > 1)) {
        Log::Warning("[CutleryDef:{}] damageMultPerRank {} → 1.5. 랭크당 배수는 1보다 커야 산 것이 보인다.", id, damageMultPerRank);
        damageMultPerRank = 1.5f;
    }
    // The cap only ever lowers the authored maximum.
    if (const int cap = LongSafeRankCap(goldMultBaseCost, goldMultCostGrowth); cap < goldMultMaxLevel) {
        Log::Warning("[CutleryDef:{}] goldMultMaxLevel {} → {}. 그 위 랭크는 비용이 long을 넘어 음수로 뒤집힌다(공짜 구매).", id, goldMultMaxLevel, cap);
        goldMultMaxLevel = cap;
    }
    if (const int cap = LongSafeRankCap(damageMultBaseCost, damageMultCostGrowth); cap < damageMultMaxLevel) {
        Log::Warning("[CutleryDef:{}] damageMultMaxLevel {} → {}. 그 위 랭크는 비용이 long을 넘어 음수로 뒤집힌다(공짜 구매).", id, damageMultMaxLevel, cap);
        damageMultMaxLevel = cap;
    }
}

const CutleryTable& CutleryTable::Shared() {
    static const CutleryTable& table = []() -> const CutleryTable& {
        static CutleryTable made;
        made.Read(Assets::LoadText("Data/cutlery").value_or(std::string()));
        // Read's answer isn't passed on: after a failed parse the table stays empty, and callers
        // get null from Find.
        return made;
    }();
    return table;
}

bool CutleryTable::Read(std::string_view text) {
    // Emptied before parsing, so a failure leaves no tiers, and any address kept from an earlier
    // Read is void either way.
    tiers.clear();
    CutleryFile file;
    std::string error;
    if (!ReadRecord(text, file, error)) {
        Log::Error("[CutleryTable] 표를 읽지 못했다: {}", error);
        return false;
    }
    for (CutleryDef& def : file.tiers) {
        // Find searches the tiers accepted so far, so of two with the same id the first one stays.
        if (def.id.empty() || Find(def.id)) {
            Log::Error("[CutleryTable] 식기 '{}'의 id가 비었거나 겹친다 — 뺐다.", def.id);
            continue;
        }
        def.Validate();
        def.target = EffectTarget(def.id);
        const std::string art = "Art/Cutlery/" + def.id;
        def.sprite = LazyAsset<Sprite>(art);
        def.icon = LazyAsset<Sprite>(art + "_icon");
        def.launchClip = LazyAsset<Clip>("Sfx/launch_" + def.id);
        // Comes last because it empties def. Growing the vector may move earlier tiers, so
        // addresses are settled only when Read returns.
        tiers.push_back(std::move(def));
    }
    flipSwordSprite = LazyAsset<Sprite>("Art/Cutlery/flip_sword");
    return true;
}

const CutleryDef* CutleryTable::Find(std::string_view id) const {
    if (!id.empty())
        for (const CutleryDef& def : tiers) if (def.id == id) return &def;
    return nullptr;
}

int CutleryTable::IndexOf(const CutleryDef* def) const {
    // std::less orders even pointers into different arrays, where a bare < promises nothing. The
    // subtraction is valid only once the pointer is known to lie inside.
    const std::less<const CutleryDef*> before;
    const bool inside = def && !before(def, tiers.data()) && before(def, tiers.data() + tiers.size());
    return inside ? int(def - tiers.data()) : -1;
}

} // namespace Marrowvane
