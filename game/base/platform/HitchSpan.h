#pragma once

#include "Engine.h"

#include <string_view>

namespace Marrowvane {

// Times a sequence of steps and logs it as one line, in development builds.
struct HitchSpan {
#ifdef MARROWVANE_DEVELOPMENT
    static inline bool On = true;
#else
    static inline bool On = false;
#endif
    static void Begin(std::string_view name) { if (On) Open(name); }
    static void Mark(std::string_view step) { if (On) Note(step); }
    static void End() { if (On) Close(); }
    static void EndAfterRender(Component* host);  // when this frame's picture is finished

private:
    static void Open(std::string_view name);
    static void Note(std::string_view step);
    static void Close();
};

} // namespace Marrowvane
