/*
 * Pays back the jam that a save spent on skill-tree nodes which later versions dropped. The price
 * tables are read from the assets once, on first use, and a table whose total doesn't fit counts
 * as empty. Return takes one version's nodes out of a save and adds their cost to its jam;
 * ReturnWholeTree does so too and then empties the tree.
 */
#include "persistence/RetiredNodes.h"

#include "engine/core/Assets.h"
#include "engine/core/Text.h"
#include "Engine.h"

#include <charconv>
#include <map>
#include <numeric>

namespace Marrowvane {

namespace {

constexpr int Versions[] = {6, 8, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 26};  // that took nodes away

using Prices = std::map<std::string, std::vector<std::int64_t>, std::less<>>;  // by node, the first rank first

std::string PathOf(int version) { return fmt::format("Data/RetiredNodes/v{}", version); }

std::int64_t SumOf(const std::vector<std::int64_t>& ranks) { return std::accumulate(ranks.begin(), ranks.end(), std::int64_t(0)); }

// The last row, "total", is the sum of all others: without it the table isn't whole, and nothing in it counts.
Prices ReadPrices(int version) {
    Prices prices;
    // A total of -1 makes an empty text fail, as its sum is 0.
    std::int64_t sum = 0, total = -1;
    const std::string text = Assets::LoadText(PathOf(version)).value_or("");
    for (std::string_view row : Text::Split(text, ';')) {
        row = Text::Trim(row);
        const std::size_t colon = row.find(':');
        if (colon == std::string_view::npos) continue;
        std::vector<std::int64_t> ranks;
        // Each price starts as 0 and stays 0 if it is no number, so a garbled price shows up as a
        // wrong total.
        for (std::string_view price : Text::Split(row.substr(colon + 1), ','))
            std::from_chars(price.data(), price.data() + price.size(), ranks.emplace_back());
        // "honey_1:60,100;total:160" is whole, as 60 + 100 = 160.
        if (row.starts_with("total:")) total = SumOf(ranks);
        else sum += SumOf(prices[std::string(row.substr(0, colon))] = std::move(ranks));
    }
    if (total == sum) return prices;
    Log::Error("[SaveMigration] v{}: 지운 노드의 값 표가 없어 잼을 돌려주지 못한다.", version);  // no jam can be paid back
    return {};
}

const std::map<int, Prices>& Tables() {
    static const auto tables = [] {
        std::map<int, Prices> all;
        for (const int version : Versions) all.emplace(version, ReadPrices(version));
        return all;
    }();
    return tables;
}

} // namespace

std::string RetiredNodes::Damaged() {
    for (const auto& [version, prices] : Tables())
        if (prices.empty()) return PathOf(version) + ".txt";
    return {};
}

RetiredNodes::Refund RetiredNodes::Return(SaveData& data, int version) {
    // A version that isn't in Versions makes at() throw.
    const Prices& prices = Tables().at(version);
    Refund refund;
    std::erase_if(data.treeLevels, [&](const IdLevelEntry& entry) {
        const auto found = prices.find(entry.id);
        if (found == prices.end()) return false;
        const auto& price = found->second;
        // A level beyond the table pays only for the ranks that had a price: with 60,100 level 1
        // returns 60, and level 2 or 5 returns 160. A negative level returns nothing.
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
    // After Return, which needs the entries to find their prices. What is left here had no price
    // in the table and goes without jam.
    data.treeLevels.clear();
    data.pinnedNodeId.clear();
    if (refund.jam > 0)
        Log::Info("[SaveMigration] v{}: 스킬트리 재설계 - 옛 트리 {}랭크에 쓴 잼 {}을 돌려주고 트리를 비웠다.", version, refund.ranks, refund.jam);
}

} // namespace Marrowvane
