#pragma once

namespace Marrowvane {

constexpr int GardenSlots = 120;  // plants at most; saves number them

// The fruit of the garden, and what each does to the field. Saves hold these numbers.
enum class FruitKind { Normal, Golden, Sugar, Frost, Honey, Fizzy, Bumper, Ticket = 8 };

constexpr bool IsFruitKind(int value) { return value >= int(FruitKind::Normal) && value <= int(FruitKind::Ticket) && value != 7; }

// Those that do something when they are picked, in the order of SpecialKeys::GardenFruits.
constexpr int SpecialFruits = 5;
constexpr bool IsSpecial(FruitKind kind) { return kind >= FruitKind::Sugar && kind <= FruitKind::Bumper; }
constexpr int SpecialIndex(FruitKind kind) { return int(kind) - int(FruitKind::Sugar); }
constexpr FruitKind SpecialFruit(int index) { return FruitKind(index + int(FruitKind::Sugar)); }

} // namespace Marrowvane
