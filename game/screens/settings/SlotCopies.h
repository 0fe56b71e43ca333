#pragma once
#include "persistence/SaveSlots.h"

#include <string>
#include <vector>

namespace Marrowvane {

// The backups of one slot, newest first, to be leafed through. Those that can't be read are skipped.
class SlotCopies {
public:
    explicit SlotCopies(int slot);

    const SaveSlots::SlotSummaryData* Shown() const { return at < 0 ? nullptr : &*copies[std::size_t(at)].summary; }
    const std::string& Path() const { return copies[std::size_t(at)].path; }
    // 1 is older, −1 newer. Whether one may be there is known without reading it.
    bool MayStep(int way) const;
    void Step(int way);

private:
    struct Copy {
        std::string path;
        std::optional<SaveSlots::SlotSummaryData> summary;
        bool bad = false;
    };
    std::vector<Copy> copies;
    int at = -1;
};

} // namespace Marrowvane
