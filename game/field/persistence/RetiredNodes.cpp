#include "persistence/RetiredNodes.h"

#include "engine/core/Assets.h"
#include "engine/core/Text.h"
#include "Engine.h"

#include <charconv>
#include <map>
#include <numeric>

namespace Marrowvane {

namespace {

using Prices = std::map<std::string, std::vector<std::int64_t>, std::less<>>;  // by node, the first rank first

Prices ReadPrices(int version) {
    Prices prices;
    const std::string text = Assets::LoadText(fmt::format("Data/RetiredNodes/v{}", version)).value_or("");
    if (text.empty()) Log::Error("[SaveMigration] v{}: 지운 노드의 값 표가 없어 잼을 돌려주지 못한다.", version);
    for (std::string_view row : Text::Split(text, ';')) {
        row = Text::Trim(row);
        const std::size_t colon = row.find(':');
        if (colon == std::string_view::npos) continue;
        std::vector<std::int64_t>& ranks = prices[std::string(row.substr(0, colon))];
        for (std::string_view price : Text::Split(row.substr(colon + 1), ','))
            std::from_chars(price.data(), price.data() + price.size(), ranks.emplace_back());
    }
    return prices;
}

const Prices& PricesOf(int version) {
    static std::map<int, Prices> tables;
    const auto known = tables.find(version);
    return known != tables.end() ? known->second : tables.emplace(version, ReadPrices(version)).first->second;
}

} // namespace

RetiredNodes::Refund RetiredNodes::Return(SaveData& data, int version) {
    const Prices& prices = PricesOf(version);
    Refund refund;
    std::erase_if(data.treeLevels, [&](const IdLevelEntry& entry) {
        const auto found = prices.find(entry.id);
        if (found == prices.end()) return false;
        const auto& price = found->second;
        const int ranks = Clamp(entry.level, 0, int(price.size()));
        ++refund.nodes;
        refund.ranks += ranks;
        refund.jam += std::accumulate(price.begin(), price.begin() + ranks, std::int64_t(0));
        return true;
    });
    data.jam = AddSat(data.jam, refund.jam);
    return refund;
}

void RetiredNodes::ReturnWholeTree(SaveData& data, int version) {
    const Refund refund = Return(data, version);
    data.treeLevels.clear();
    data.pinnedNodeId.clear();
    if (refund.jam > 0)
        Log::Info("[SaveMigration] v{}: 스킬트리 재설계 - 옛 트리 {}랭크에 쓴 잼 {}을 돌려주고 트리를 비웠다.", version, refund.ranks, refund.jam);
}

} // namespace Marrowvane
