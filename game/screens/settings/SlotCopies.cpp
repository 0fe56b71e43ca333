/*
 * Leafs through a slot's copies lazily: Step reads a copy when it first reaches it, keeps the
 * summary and marks a failed read as bad for good. `at` moves only onto a readable copy, so it
 * stays −1 when there is none, and Path() may not be asked then.
 */
#include "settings/SlotCopies.h"

namespace Marrowvane {

SlotCopies::SlotCopies(int slot) {
    for (std::string& path : SaveSlots::CopiesOf(slot, true)) copies.push_back({std::move(path), {}});
    Step(1);
}

bool SlotCopies::MayStep(int way) const {
    for (int i = at + way; i >= 0 && i < int(copies.size()); i += way)
        if (!copies[std::size_t(i)].bad) return true;
    return false;
}

void SlotCopies::Step(int way) {
    for (int i = at + way; i >= 0 && i < int(copies.size()); i += way) {
        Copy& copy = copies[std::size_t(i)];
        if (copy.bad) continue;
        if (!copy.summary) copy.summary = SaveSlots::ReadCopy(copy.path).data;
        copy.bad = !copy.summary;
        if (copy.bad) continue;
        at = i;
        return;
    }
}

} // namespace Marrowvane
