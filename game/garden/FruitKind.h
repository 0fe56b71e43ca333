#pragma once

namespace Marrowvane {

// The fruit of the garden, and what each does to the field. Saves hold these numbers.
enum class FruitKind { Normal, Golden, Sugar, Frost, Honey, Fizzy, Bumper, Ticket = 8 };

constexpr bool IsFruitKind(int value) { return value >= int(FruitKind::Normal) && value <= int(FruitKind::Ticket) && value != 7; }

} // namespace Marrowvane
