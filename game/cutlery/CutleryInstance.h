#pragma once

#include "game/Engine.h"

#include <vector>

namespace Marrowvane {

struct CutleryDef;

// One piece of cutlery on the fruit. So far it only stands there.
class CutleryInstance : public Component {
public:
    static inline std::vector<CutleryInstance*> Active;  // every piece on the field

    const CutleryDef* def = nullptr;
    int Weight = 1;  // how many merged pieces it stands for

    void Enabled() override { Active.push_back(this); }
    void Disabled() override { std::erase(Active, this); }
};

} // namespace Marrowvane
