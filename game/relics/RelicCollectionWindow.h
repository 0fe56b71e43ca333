#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The relics and their ticket machine. So far the window never opens.
class RelicCollectionWindow : public Component {
public:
    static inline Ref<RelicCollectionWindow> Instance;
    static bool IsOpen() { return false; }
    static bool Available() { return false; }  // there is a garden or a relic
    void Open(int) {}                          // at a relic, or at −1 none
    void OpenGacha() {}                        // at the ticket machine
    void Close() {}
};

} // namespace Marrowvane
