/*
 * Brings the data of an old save up to the current version, step by step. Upgrade first turns the
 * oldest layout, which had field names of its own, into a SaveData of version 2, then runs the
 * rows of Steps above the save's version. Take handles one row: it pays back dropped nodes through
 * RetiredNodes, runs the row's change and then raises the version, so each row finds the data as
 * the row before left it. IsSave decides whether a text without a version is a save at all.
 */
#include "persistence/SaveMigration.h"

#include "engine/core/Records.h"
#include "Engine.h"
#include "persistence/RetiredNodes.h"

#include <numeric>
#include <set>
#include <span>

namespace Marrowvane {

namespace {

// --- Version 2: the first saves knew two kinds of forks and no lists ---

struct FirstSave {
    // The names given in Fields are the keys of the old text. Renaming one would lose its value
    // and also change what IsSave recognizes.
    std::int64_t gold = 0;
    int forkCountLevel = 0, goldPerForkLevel = 0, goldForkCountLevel = 0, goldForkGoldPerForkLevel = 0;
    std::int64_t ascensionPoints = 0;
    bool ascensionAwaitingReentry = false;
    IdLevels treeLevels;
    int fruitIndex = 0;
    double fruitCurrentHp = 0;
    void Fields(auto& f) {
        f("gold", gold), f("forkCountLevel", forkCountLevel), f("goldPerForkLevel", goldPerForkLevel);
        f("goldForkCountLevel", goldForkCountLevel), f("goldForkGoldPerForkLevel", goldForkGoldPerForkLevel);
        f("ascensionPoints", ascensionPoints), f("ascensionAwaitingReentry", ascensionAwaitingReentry), f("treeLevels", treeLevels);
        f("fruitIndex", fruitIndex), f("fruitCurrentHp", fruitCurrentHp);
    }
};

// Whether a text names any field of a record.
struct NamesAny {
    Json::Value root;
    bool found = false;
    // The values don't matter here, only the names: one hit is enough, and later misses don't undo
    // it.
    void operator()(const char* name, auto&) { found = found || root.Find(name); }
};

std::string FirstTreeRenamed(const std::string& id) {
    constexpr std::pair<std::string_view, std::string_view> Names[] = {
        {"root", "gold_gain_1"}, {"lv1", "cursor_radius_1"}, {"lv2", "gold_gain_2"}, {"lv3", "minion_2"}, {"lv4", "minion_1"},
        {"branchA", "fork_gold_1"}, {"branchB", "damage_1"}, {"branchC", "gold_fork_gold_1"}, {"branchD", "starting_cutlery_1"}};
    for (const auto& [old, now] : Names)
        if (id == old) return std::string(now);
    // An id that isn't in the table keeps its name.
    return id;
}

SaveData FromFirstSave(std::string_view text) {
    FirstSave old;
    std::string error;
    ReadRecord(text, old, error);  // it was read as a save a moment ago
    SaveData data;
    // The steps go on from here with version 3.
    data.version = 2;
    data.gold = double(old.gold);
    // The first saves had no highest level, so the one being played stands in for it.
    data.levelIndex = data.highestLevelIndex = old.fruitIndex;
    data.levelCurrentHp = old.fruitCurrentHp;
    data.jam = old.ascensionPoints;
    data.ascensionAwaitingReentry = old.ascensionAwaitingReentry;
    data.cutleryCounts = {{"fork", old.forkCountLevel}, {"gold_fork", old.goldForkCountLevel}};
    data.runUpgrades = {{"fork.gold", old.goldPerForkLevel}, {"gold_fork.gold", old.goldForkGoldPerForkLevel}};
    // Entries without an id are left out.
    for (const auto& [id, level] : old.treeLevels)
        if (!id.empty()) data.treeLevels.push_back({FirstTreeRenamed(id), level});
    return data;
}

// --- Names ---

// An entry whose new name stands in the list already is dropped. Answers how many took a new name.
template <class NewName> int RenameIds(IdLevels& list, NewName newName) {
    // The names as they were before any renaming, so an entry further down the list counts as
    // well.
    std::set<std::string> there;
    for (const IdLevelEntry& entry : list) there.insert(entry.id);
    int renamed = 0;
    std::erase_if(list, [&](IdLevelEntry& entry) {
        const std::string now = newName(entry.id);
        if (now == entry.id) return false;
        // The entry under the new name wins and the levels aren't added up: shuriken 3 beside
        // kunai 5 leaves kunai 5.
        if (there.contains(now)) return true;
        entry.id = now;
        ++renamed;
        return false;
    });
    return renamed;
}

// --- The steps ---

void SplitDamageFromGold(SaveData& data) {
    constexpr std::string_view Gold = ".gold", Damage = ".damage";
    // Gathered apart, because adding to runUpgrades inside the loop would invalidate its
    // iterators.
    IdLevels added;
    for (const auto& [id, level] : data.runUpgrades) {
        // One damage row means that the list is split already, so nothing is added, not even what
        // was gathered so far.
        if (id.ends_with(Damage)) return;
        // "fork.gold" at level 4 adds "fork.damage" at level 4, and the gold row stays.
        if (id.ends_with(Gold)) added.push_back({id.substr(0, id.size() - Gold.size()) + std::string(Damage), level});
    }
    data.runUpgrades.insert(data.runUpgrades.end(), added.begin(), added.end());
}

void ChooseBulkMode(SaveData& data) {
    if (data.bulkMode != 0 && data.bulkMode != 5) data.bulkMode = 1;
}

// Either sign of progress past the first level is enough, as the two fields may disagree.
void OpenUpgrades(SaveData& data) { data.upgradesUnlocked = data.highestLevelIndex >= 1 || data.levelIndex > 0; }

// Where a relic once grew.
void ClearPod(SaveData& data) {
    data.podRelicId.clear();
    data.podPot = -1;
    data.podProgress = 0;
    data.podRarity = data.podMask = 0;
}

void ShurikenToKunai(SaveData& data) {
    constexpr std::string_view Old = "shuriken", New = "kunai";
    const auto renamed = [&](std::string_view head) {
        // It cuts off only the word itself, so the separator stays: "shuriken.gold" becomes
        // "kunai.gold", and "shuriken_" becomes "kunai_". The head is captured by copy, because
        // the returned function outlives this call.
        return [=](const std::string& id) { return id.starts_with(head) ? std::string(New) + id.substr(Old.size()) : id; };
    };
    // The ids of cutlery are the bare word and must match whole; upgrades and tree nodes are
    // matched by their prefix.
    int count = RenameIds(data.cutleryCounts, [&](const std::string& id) { return id == Old ? std::string(New) : id; });
    count += RenameIds(data.runUpgrades, renamed("shuriken."));
    count += RenameIds(data.treeLevels, renamed("shuriken_"));
    for (std::string& id : data.autoBuyIds)
        if (id == Old) {
            id = New;
            ++count;
        }
    for (std::string& id : data.upgradesSeen)
        if (id.starts_with(Old)) {
            id = renamed(Old)(id);
            ++count;
        }
    if (count > 0) Log::Info("[SaveMigration] v7: 표창 → 쿠나이로 {}개 항목의 id를 옮겼다.", count);
}

void RelicGaugeToTickets(SaveData& data) {
    constexpr float GaugePerTicket = 75;
    constexpr int RelicFruit = 7;  // a kind that no longer grows
    // Rounded to the nearest ticket: a gauge of 100 gives 1.33 and so 1, a gauge of 120 gives 1.6
    // and so 2.
    int tickets = data.relicGauge > 0 ? RoundToInt(double(data.relicGauge / GaugePerTicket)) : 0;
    // A relic that was still growing is worth one ticket more, however far it had come.
    if (data.podPot >= 0 && !data.podRelicId.empty()) tickets = AddSat(tickets, 1);
    data.relicTickets = AddSat(data.relicTickets, tickets);
    const auto removed = std::erase_if(data.gardenPlants, [](const GardenPlantSave& plant) { return plant.kind == RelicFruit; });
    // Emptied only now, since the tickets were worked out from the gauge and the pod.
    data.relicGauge = 0;
    ClearPod(data);
    if (data.relicTickets > 0 || removed > 0)
        Log::Info("[SaveMigration] v9: 보물 게이지·열매를 가챠 티켓 {}장으로 옮겼다(열매 작물 {}개 제거).", data.relicTickets, removed);
}

void UnpinAutoBuy(SaveData& data) {
    // The node is gone from the tree, so a pin on it would point at nothing. Other pins stay.
    if (data.pinnedNodeId == "autobuy_unlock") data.pinnedNodeId.clear();
}

// The levels below the furthest one count as beaten: whoever reached index 5 has 4 as best, and
// whoever is still at 0 has -1, which means none.
void RememberBestLevel(SaveData& data) { data.bestLevelIndex = std::max(0, std::max(data.levelIndex, data.highestLevelIndex)) - 1; }

// 48 kinds of relics became 31: each level of the others is a ticket.
void PruneRelics(SaveData& data) {
    static const std::set<std::string, std::less<>> Removed{
        "clay_shard", "brass_trowel", "greenhouse_frame", "birdseed_bell", "gilded_foil", "sugar_cube", "honey_spoon", "wax_stub", "toothpick",
        "bent_nail", "butter_knife", "tea_strainer", "brass_funnel", "dew_bottle", "sun_lamp", "creased_ticket", "map_piece"};
    constexpr std::string_view Tip = "relic_";
    int kinds = 0, tickets = 0;
    std::erase_if(data.relics, [&](const IdLevelEntry& relic) {
        if (!Removed.contains(relic.id)) return false;
        // A relic at level 3 gives three tickets. A level of 0 or below gives none, but its row
        // goes all the same.
        tickets = AddSat(tickets, std::max(0, relic.level));
        kinds += relic.level > 0;
        return true;
    });
    std::erase_if(data.relicFirstAscension, [](const IdLevelEntry& relic) { return Removed.contains(relic.id); });
    // A tip is named "relic_" and the relic's id, so the prefix is cut off before the lookup.
    std::erase_if(data.seenTips, [&](std::string_view tip) { return tip.starts_with(Tip) && Removed.contains(tip.substr(Tip.size())); });
    // The rows and tips are gone by now; only the payment and its message are skipped.
    if (tickets < 1) return;
    data.relicTickets = AddSat(data.relicTickets, tickets);
    Log::Info("[SaveMigration] v22: 유물 가지치기(48 → 31종) - 지운 {}종 {}개를 가챠 티켓 {}장으로 돌려줬다.", kinds, tickets, tickets);
}

void CrepeStayToInterval(SaveData& data) {
    constexpr std::string_view Old = "crepe_interval_1", New = "crepe_interval_2", Gone = "crepe_duration_1";
    const int renamed = RenameIds(data.treeLevels, [&](const std::string& id) { return id == Old ? std::string(New) : id; });
    // Called here and not through the row's refund text, because the message also needs the number
    // of renamed nodes.
    const std::int64_t jam = RetiredNodes::Return(data, 24).jam;
    // The pin follows its node to the new name, while a pin on the removed node is cleared.
    if (data.pinnedNodeId == Old) data.pinnedNodeId = New;
    if (data.pinnedNodeId == Gone) data.pinnedNodeId.clear();
    if (jam > 0 || renamed > 0)
        Log::Info("[SaveMigration] v24: 크레이프 체류 → 차원문 주기 I — 옛 체류에 쓴 잼 {}을 돌려주고 차원문 주기 {}건을 II로 옮겼다.", jam, renamed);
}

// The place of a level after its groups changed their sizes. The last level of a group is its boss, but for one group.
// `killed`: it is the last one killed, else the one being played.
int RemapLevel(int index, std::span<const int> from, std::span<const int> to, int bosslessGroup, bool killed) {
    const int levels = std::accumulate(from.begin(), from.end(), 0), levelsNow = std::accumulate(to.begin(), to.end(), 0);
    // A negative index means that no level was beaten and stays so. An empty table has nothing to
    // map and would make the modulo below divide by zero.
    if (index < 0 || levels == 0) return index;
    std::size_t group = 0;
    // The loop takes whole old groups off place until it lies within one, and start adds up their
    // new sizes. As place is below the sum of all old sizes, the loop ends inside the table. Both
    // tables must have the same number of groups.
    int place = index % levels, start = 0;
    for (; place >= from[group]; ++group) {
        place -= from[group];
        start += to[group];
    }

    // A boss stays the boss of its group, wherever its new place is. A plain level that no longer
    // fits moves to the boss if it is being played, but to the last plain level if it was killed,
    // or a boss would count as beaten that never was. When the first group shrinks from 5 to 4,
    // index 4 becomes 3, while index 3 becomes 3 if played and 2 if killed.
    const bool hasBoss = int(group) != bosslessGroup;
    const int last = to[group] - 1, plain = hasBoss ? last : to[group];  // how many levels aren't the boss
    if (hasBoss && place == from[group] - 1) place = last;
    else if (place >= plain) place = hasBoss && !killed ? last : plain - 1;
    // Levels past the end of the table repeat it, so each full round counts with the new length:
    // 71 in the full game becomes 74. The product is a double because it could exceed an int.
    return ToInt(double(index / levels) * levelsNow + start + place);
}

// The levels of each group, before and after.
constexpr int FullBefore[] = {5, 5, 4, 5, 4, 5, 4, 5, 4, 5, 3, 4, 4, 4, 5, 5}, FullAfter[] = {4, 6, 5, 6, 5, 5, 4, 5, 4, 5, 3, 4, 4, 4, 5, 5};
// The sums are 21 and 26. A demo save must be mapped with these, as its groups differ from those
// of the full game.
constexpr int DemoBefore[] = {5, 4, 4, 4, 4}, DemoAfter[] = {4, 6, 5, 6, 5};
// Counted from 0, so it is the group with 3 levels. The demo passes -1, which matches no group.
constexpr int FullBosslessGroup = 10;

void RegroupLevels(SaveData& data) {
    const auto moved = [](int index, bool killed) {
        return SaveMigration::ReadingDemo ? RemapLevel(index, DemoBefore, DemoAfter, -1, killed)
                                          : RemapLevel(index, FullBefore, FullAfter, FullBosslessGroup, killed);
    };
    // exchange hands back the old index for the comparison and the message below.
    const int level = std::exchange(data.levelIndex, moved(data.levelIndex, false));
    const int best = std::exchange(data.bestLevelIndex, moved(data.bestLevelIndex, true));
    // The highest level was reached but not necessarily beaten, so it moves like the one being
    // played.
    data.highestLevelIndex = moved(data.highestLevelIndex, false);
    // The stored HP belonged to the fruit at the old index. If the index stays the same, so does
    // the HP.
    if (data.levelIndex != level) data.levelCurrentHp = 0;  // a whole fruit
    if (data.levelIndex != level || data.bestLevelIndex != best)
        Log::Info("[SaveMigration] v25: 레벨 표 {} — 레벨 {} → {} · 최고 처치 {} → {}.", SaveMigration::ReadingDemo ? "데모 21 → 26" : "본편 71 → 74", level,
                  data.levelIndex, best, data.bestLevelIndex);
}

void DropStartFruit(SaveData& data) {
    // The result isn't needed, as the jam is already in the save.
    RetiredNodes::Return(data, 26);
    if (data.pinnedNodeId == "start_fruit") data.pinnedNodeId.clear();
}

// Doors began to hold back the nodes of the transcend layer. Who had lit them before keeps them, with the stars they offered.
void KeepWhatDoorsHide(SaveData& data) {
    constexpr int LowerNodes = 5, FirstWithStar = 3, DepthNodes = 8;
    TranscendSave& transcend = data.transcend;
    // Without a transcend there is nothing to keep.
    if (transcend.count <= 0) return;
    const int lower = std::min(transcend.count, LowerNodes);
    // Depth 99 gives 0, 100 gives 4 - 3 = 1, 125 gives 2, and from 275 on it stays at 8.
    const int reached = Clamp(transcend.bestDepth / 25 - 3, 0, DepthNodes);  // the first at depth 100, then one every 25
    // Without the gate no depth node counts. A depthLit below 0 holds no number, so the depth that
    // was reached decides instead.
    const int depth = !transcend.gate ? 0 : transcend.depthLit >= 0 ? transcend.depthLit : reached;
    // Only ever raised, so a larger grant isn't lost.
    transcend.trunkGrant = std::max(transcend.trunkGrant, lower);

    int stars = 0;
    const auto own = [&](const std::string& id) {
        auto item = std::find_if(transcend.shop.begin(), transcend.shop.end(), [&](const IdLevelEntry& entry) { return entry.id == id; });
        // The missing item starts at level 0 and is raised just below. insert returns a valid
        // iterator, while the old one may not survive the growth of the list.
        if (item == transcend.shop.end()) item = transcend.shop.insert(item, {id, 0});
        // What was bought before keeps its level and isn't counted as given.
        if (item->level > 0) return;
        item->level = 1;
        ++stars;
    };
    // With the gate these are stars 3 to 5. Without it they end at the lower nodes that were lit:
    // a count of 4 gives 3 and 4, and a count of 2 gives none.
    for (int node = FirstWithStar; node <= (transcend.gate ? LowerNodes : lower); ++node) own("star_s" + std::to_string(node));
    // depthLit comes straight from the save, so it is limited here as well.
    for (int node = 1; node <= std::min(depth, DepthNodes); ++node) own("star_d" + std::to_string(node));
    Log::Info("[SaveMigration] v27: 관문 전 초월 세이브 — 아래 마디 {}개를 지키고 별 {}개를 산 것으로 뒀다(초월 {}회 · 돌파 {} · 깊이 마디 {}).", lower, stars,
              transcend.count, transcend.gate ? "예" : "아니오", depth);
}

// In their order: what a version changed, and what it says when it pays back the jam of nodes that went with it. A change of
// the game that saves must follow raises SaveData::CurrentVersion and stands here as the last row.
struct Step {
    int version;
    void (*change)(SaveData&) = nullptr;
    const char* refund = nullptr;  // {0} jam, {1} nodes
    bool wholeTree = false;
};
// The versions must rise from row to row, because Upgrade goes through them once and skips those
// at or below the save's version. A row with a refund text or wholeTree also needs its version
// among those of RetiredNodes, or the lookup throws.
constexpr Step Steps[] = {
    {3, SplitDamageFromGold},
    {4, ChooseBulkMode},
    {5, OpenUpgrades},
    {6, ClearPod, "지운 가든 노드의 잼 {0}을 돌려줬다."},
    {7, ShurikenToKunai},
    {.version = 8, .wholeTree = true},
    {9, RelicGaugeToTickets},
    {10, UnpinAutoBuy, "전역 자동구매 노드를 커틀러리별 자동화로 쪼갰다 — 옛 노드의 잼 {0}을 돌려줬다."},
    {.version = 11, .change = RememberBestLevel, .wholeTree = true},
    {.version = 12, .wholeTree = true},
    {13, nullptr, "미니언 개편 - 옛 미니언 노드에 쓴 잼 {0}을 돌려줬다."},
    {14, nullptr, "전체 강화·커서 재분배 - 옛 노드에 쓴 잼 {0}을 돌려줬다."},
    {15, nullptr, "냄비 강화 I → 처치 잼 I - 옛 랭크에 쓴 잼 {0}을 돌려줬다."},
    {16, nullptr, "기믹 줄기 재편 - 커틀러리별 기믹 노드 {1}개에 쓴 잼 {0}을 돌려줬다."},
    {17, nullptr, "식탁 조명 삭제 - 옛 랭크에 쓴 잼 {0}을 돌려줬다."},
    {18, nullptr, "약점 노출·꿀 웅덩이 → 지뢰·전격 - 옛 노드에 쓴 잼 {0}을 돌려줬다."},
    {19, nullptr, "상위 적용 묶음 → 커틀러리별 - 옛 노드에 쓴 잼 {0}을 돌려줬다."},
    {20, nullptr, "전격 ↔ 골드 폭발 줄기 자리 맞바꿈 - 옛 노드에 쓴 잼 {0}을 돌려줬다."},
    {.version = 21, .wholeTree = true},
    {.version = 22, .change = PruneRelics, .wholeTree = true},
    {.version = 23, .wholeTree = true},
    {24, CrepeStayToInterval},
    {25, RegroupLevels},
    {26, DropStartFruit},
    {27, KeepWhatDoorsHide},
};
// Raising the version without adding a row, or the reverse, doesn't compile.
static_assert(std::end(Steps)[-1].version == SaveData::CurrentVersion);

// Nodes are paid back before the change runs, so a change such as PruneRelics finds the tree
// already emptied.
void Take(const Step& step, SaveData& data) {
    if (step.wholeTree) RetiredNodes::ReturnWholeTree(data, step.version);
    // Return removes the nodes in any case; only the message depends on whether jam came back.
    if (step.refund)
        if (const auto back = RetiredNodes::Return(data, step.version); back.jam > 0)
            Log::Info("[SaveMigration] v{}: {}", step.version, fmt::format(fmt::runtime(step.refund), back.jam, back.nodes));
    if (step.change) step.change(data);
    // Last, once the data really has the form of this version.
    data.version = step.version;
}

} // namespace

bool SaveMigration::IsSave(std::string_view text, int version) {
    // Saves without a version are the ones that need a closer look: at least one field name of the
    // first layout must stand in their text.
    if (version > 0) return true;
    Json json;
    std::string error;
    if (!json.Parse(text, error)) return false;
    NamesAny names{json.Root()};
    // An empty record serves only to list the names; its values are never used.
    FirstSave().Fields(names);
    return names.found;
}

void SaveMigration::Upgrade(std::string_view text, SaveData& data) {
    // This replaces the whole record, because the first layout's own keys mean nothing to
    // SaveData. The text is therefore read once more.
    if (data.version < 2) data = FromFirstSave(text);
    // A save of version 23 runs the rows 24 to 27, one after the other; one that is current runs
    // none.
    for (const Step& step : Steps)
        if (data.version < step.version) Take(step, data);
}

} // namespace Marrowvane
