#pragma once

#include "progression/DoorWords.h"
#include "progression/VoidPerks.h"
#include "transcend/void/VoidKey.h"
#include "transcend/void/VoidPopup.h"

#include <string>

namespace Marrowvane {

// What everything in the void is called, and what it says about itself.
struct VoidWords : DoorWords {
    // Doors, beside what the rest of the game knows of them.
    static std::string DoorAppears(const TranscendBoard::DoorDef& door);  // when it opens
    static std::string AfterDoor(const TranscendBoard::TrunkDef& node);   // … and what waits for it
    // The way home isn't told before it opens; of the other doors only the name.
    static bool Veiled(const TranscendBoard::DoorDef& door) { return door.id == TranscendBoard::HomewardDoor && !door.Open(); }
    static std::string_view Unknown(const TranscendBoard::DoorDef& door) { return Veiled(door) ? "???" : "?"; }

    // The shop.
    static double NextCycleFactor();  // of gold and damage, with all that counts there
    static std::string ItemName(const VoidPerks::Item& item);
    static std::string ItemEffect(const VoidPerks::Item& item);  // now, and after the next purchase
    static std::string ShopEffect(const VoidPerks::Item& item);  // of those that no node of the jam tree describes
    static std::string ItemLock(const VoidPerks::Item& item);    // what opens it
    static std::string ShopLock(const TranscendBoard::TrunkDef* node);  // … and all that hangs on this node
    static std::string TrunkLock(const TranscendBoard::TrunkDef* node);
    static const TranscendBoard::TrunkDef* HeldBy(const TranscendBoard::TrunkDef& node);  // the first one up to it that waits for a door

    static std::string DepthName(int level);
    static std::string LastCycle();   // how long it took
    static std::string CycleTimes();  // … and how much faster it was

    // For the popup (VoidTelling.cpp): nothing where a thing says all by itself. Phones are told what a second tap does.
    static VoidPopup::Content Told(VoidKey key, bool touch, bool peek);
    // The glossary's words for all terms that occur, one a line.
    static std::string Terms(VoidKey key, const VoidPopup::Content& told);
};

} // namespace Marrowvane
