#pragma once

#include <algorithm>

namespace Marrowvane {

// Knows which fingers came down on a card, so that only those can pick it when they lift.
class BoonCardTouchGate {
public:
    static constexpr int Max = 4;

    bool Begin(int touchId) {
        if (touchId < 1 || count == Max || Has(touchId)) return false;
        ids[count++] = touchId;
        return true;
    }
    bool End(int touchId) {
        int* const found = std::find(ids, ids + count, touchId);
        if (found == ids + count) return false;
        *found = ids[--count];
        return true;
    }
    bool Has(int touchId) const { return std::find(ids, ids + count, touchId) != ids + count; }
    void Clear() { count = 0; }
    int Count() const { return count; }

private:
    int ids[Max] = {}, count = 0;
};

} // namespace Marrowvane
