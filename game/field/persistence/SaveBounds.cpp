// A save may come from anywhere: a shared folder, another player, a damaged disk. What no game could have written is left
// out, and what remains is held to numbers that every rule can bear.

#include "Engine.h"
#include "garden/FruitKind.h"
#include "persistence/SaveData.h"

namespace Marrowvane {

namespace {

constexpr std::size_t LongestList = 1'000;
constexpr int HighestLevel = 1'000'000'000;

// Goes through all fields. Texts are names, and rows without a name mean nothing.
struct Names {
    std::string_view field{};

    void operator()(std::string_view name, auto& value) {
        field = name;
        Keep(value);
    }
    void Keep(std::string& text) {
        if (text.size() > SaveData::LongestName) text.clear();
    }
    template <class Row> void Keep(std::vector<Row>& list) {
        const bool placesCount = field == "boonOffer";
        for (Row& row : list) Keep(row);
        if (!placesCount) std::erase_if(list, [](const Row& row) { return Nameless(row); });
        if (list.size() <= LongestList) return;
        list.resize(LongestList);
        list.shrink_to_fit();
    }
    void Keep(auto& value) {
        if constexpr (requires { value.Fields(*this); }) value.Fields(*this);
    }
    static bool Nameless(const auto& row) {
        if constexpr (requires { row.id; }) return row.id.empty();
        else if constexpr (requires { row.empty(); }) return row.empty();
        else return false;
    }
};

bool Grows(const GardenPlantSave& plant) {
    return plant.slot >= 0 && plant.slot < GardenSlots && IsFruitKind(plant.kind) && std::isfinite(plant.progress) && std::isfinite(plant.x)
        && std::isfinite(plant.y);
}

} // namespace

void KeepInBounds(SaveData& data) {
    std::erase_if(data.gardenPlants, [](const GardenPlantSave& plant) { return !Grows(plant); });
    std::erase_if(data.specialQueue, [](int kind) { return !IsFruitKind(kind); });
    Names names;
    data.Fields(names);

    data.levelIndex = Clamp(data.levelIndex, 0, HighestLevel);
    data.highestLevelIndex = Clamp(data.highestLevelIndex, 0, HighestLevel);
    data.bestLevelIndex = Clamp(data.bestLevelIndex, -1, HighestLevel);
    data.totalAscensions = std::max(0, data.totalAscensions);
    data.totalPlaytimeSeconds = std::max(0.0, data.totalPlaytimeSeconds);
}

} // namespace Marrowvane
