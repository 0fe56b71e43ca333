#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The great sword that flips the field. Not built yet: abstract, so it never comes.
class FlipSword : public Component {
public:
    static inline Ref<FlipSword> Instance;
    static inline Event<int> Struck;  // it hit the field, after so many flips
    // A boon asks for it: it comes at the next chance. Saves keep the question.
    virtual void RequestSummon() = 0;
    virtual bool BoonRequestQueued() const = 0;
    virtual void RestoreBoonRequest(bool queued) = 0;
};

} // namespace Marrowvane
