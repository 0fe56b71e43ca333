#pragma once

#include "game/Engine.h"

namespace Marrowvane {

struct SaveData;

// The plants on the shelf. Not built yet: abstract, so there are none.
class Garden : public Component {
public:
    static inline Ref<Garden> Instance;
    Event<> OnHarvest, OnPlanted;
    virtual void Import(const SaveData& save) = 0;  // its part of a save
    virtual void Export(SaveData& save) const = 0;
    virtual double LandingGoldPerSecond() const = 0;  // smoothed
};

} // namespace Marrowvane
