#pragma once
#include "persistence/SaveSlots.h"

namespace Marrowvane {

struct SaveData;

// Whoever played the demo goes on where it ended: its slots can be copied into empty ones. They are only read.
struct DemoSaveImport {
    static std::string KeyFor(int demoSlot);
    static bool Available();
    static SaveSlots::Summary Read(int demoSlot);
    static bool ImportInto(int demoSlot, int targetSlot);
    static bool ImportKey(const std::string& demoKey, const std::string& targetKey);

    // The part of the road that the demo has.
    struct Road {
        int levels = 0;  // 0: all of it
        std::string lastSurface, lastFruit;
    };
    static void Adapt(SaveData& data, const Road& demo);
};

} // namespace Marrowvane
