#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The journey into the void and back. So far nobody sets out.
class TranscendCeremony : public Component {
public:
    static inline Ref<TranscendCeremony> Instance;
    static void Ensure() {}
    static bool Active() { return false; }
    static bool Covering() { return false; }       // it fills the screen
    static bool HushesScene() { return false; }    // the scene's sounds are silent
    static bool SilencesMusic() { return false; }

    static bool VoidMenuReady() { return false; }  // the void is on screen, and the pause menu may open above it
    static std::int64_t EscHandledFrame() { return -1; }  // the frame in which it last took the back key

    // The read-only look at the void, open to those who have been there.
    static bool Peeking() { return false; }
    static bool OpenPeek() { return false; }

    // The hold on the skill tree's last node that begins it, with the pointer or a certain finger.
    void BeginHold(Node*) {}
    void BeginTouchHold(Node*, int) {}
    void CancelTouchHold() {}
};

} // namespace Marrowvane
