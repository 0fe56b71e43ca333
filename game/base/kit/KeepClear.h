#pragma once

#include "Engine.h"

#include <optional>
#include <vector>

namespace Marrowvane {

// Lies on what a player reads or presses. Whatever floats over the screen of its own accord looks here for a free place.
class KeepClear final : public Component {
public:
    enum class Where { Field, Window };  // a window hides what lies on the field

    Where where = Where::Field;
    bool vital = false;    // not even for lack of room may it be hidden
    float above = 0, below = 0;  // lines of print that belong to it, in its own units

    // The first that a rectangle of the screen would touch.
    static std::optional<Rect> Under(const Rect& place, Where where, bool vitalOnly = false);

    void Enabled() override { all.push_back(this); }
    void Disabled() override { std::erase(all, this); }

private:
    Rect Area() const;

    static inline std::vector<KeepClear*> all;  // that are on the screen
};

} // namespace Marrowvane
