/*
 * Builds a door's brief line by line from texts keyed by the door's id, and ends it with the
 * player's record.
 */
#include "progression/DoorWords.h"

#include "kit/UiKit.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidDoors.h"

namespace Marrowvane {

std::string DoorWords::DoorBrief(const TranscendBoard::DoorDef& door) {
    std::string brief = DoorRule(door);
    if (Loc::Has(fmt::format("void.door.{}.rule2", door.id))) brief += "\n" + DoorText(door, "rule2");
    brief += "\n" + Loc::F("void.card.goal_level_line", door.goalLevel);
    brief += "\n" + Loc::F("void.card.reward_line", DoorText(door, "reward_fx"));
    const DoorRecord* record = VoidDoors::RecordOf(door.id);
    // A clear time outranks the best reached; with neither, the brief ends at the reward.
    if (record && record->clear > 0) brief += "\n" + Loc::F("void.card.record_clear", Clock(record->clear));
    else if (record && record->best >= 1) brief += "\n" + Loc::F("void.card.record_best", record->best);
    return brief;
}

std::string DoorWords::Clock(double seconds) { return UiKit::Clock(Round(seconds)); }

} // namespace Marrowvane
