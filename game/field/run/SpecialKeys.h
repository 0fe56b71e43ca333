#pragma once

#include <array>
#include <string_view>

namespace Marrowvane::SpecialKeys {

// The extra effects of landings, as the skill tree names them.
inline constexpr std::string_view Shockwave = "shockwave", GoldBurst = "goldburst", Mine = "mine", Lightning = "lightning",
                           SeedDrop = "seeddrop", MiniCutlery = "minicutlery", SugarFruit = "sugarfruit",
                           FrostFruit = "frostfruit", HoneyFruit = "honeyfruit", FizzyFruit = "fizzyfruit",
                           BumperFruit = "bumperfruit", FruitAll = "fruitall";
inline constexpr std::array All{Shockwave, GoldBurst, Mine, Lightning, SeedDrop, MiniCutlery,
                         SugarFruit, FrostFruit, HoneyFruit, FizzyFruit, BumperFruit, FruitAll};
inline constexpr std::array GardenFruits{SugarFruit, FrostFruit, HoneyFruit, FizzyFruit, BumperFruit};

} // namespace Marrowvane::SpecialKeys
