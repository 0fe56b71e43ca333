#pragma once
#include "Engine.h"

#include <string>

namespace Marrowvane {

class RelicSystem;

// Which pictures of the story were seen on this device, and what the player wants after the ending. It belongs to no slot.
struct StoryRecord {
    static constexpr int Pictures = 4, MorningPicture = 4;

    static std::string ShownKey(int picture) { return "story.pic." + std::to_string(picture); }  // among the seen tips
    static bool Seen(int picture);  // 1 to 4
    static bool AnySeen();
    static void MarkSeen(int picture);
    static bool EndingSeen();  // also in any slot

    // After the ending the title shows a morning, unless the player keeps its first look.
    static bool OriginalTitle();
    static void SetOriginalTitle(bool original);
    static inline Event<> TitleChoiceChanged;
    static bool MorningTitle() { return !OriginalTitle() && EndingSeen(); }

    // The companion comes back as a hologram.
    static bool DiVirV2();
    static void SetDiVirV2(bool on);

    static void SyncFromSave(const RelicSystem* tips, bool endingSeen);
    static void DeleteKeys();
};

} // namespace Marrowvane
