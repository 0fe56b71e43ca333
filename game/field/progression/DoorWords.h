#pragma once

#include "progression/TranscendBoard.h"
#include "text/Loc.h"

#include <string>

namespace Marrowvane {

// What the doors of the void's board are called, and what they tell.
struct DoorWords {
    static std::string DoorName(const TranscendBoard::DoorDef& door) { return DoorText(door, "name"); }
    static std::string DoorLabel(const TranscendBoard::DoorDef& door) { return Loc::F("void.door.label", door.roman, DoorName(door)); }
    static std::string DoorRule(const TranscendBoard::DoorDef& door) { return DoorText(door, "rule1"); }
    static std::string DoorReward(const TranscendBoard::DoorDef& door) { return DoorText(door, "reward"); }
    static std::string DoorBrief(const TranscendBoard::DoorDef& door);  // its rules, goal, reward and record, in lines
    static std::string Clock(double seconds);                           // to the nearest second

protected:
    static std::string DoorText(const TranscendBoard::DoorDef& door, std::string_view what) { return Loc::T(fmt::format("void.door.{}.{}", door.id, what)); }
};

} // namespace Marrowvane
