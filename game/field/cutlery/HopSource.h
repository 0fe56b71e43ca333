#pragma once

namespace Marrowvane {

// Why a piece of cutlery hopped.
enum class HopSource {
    Manual,       // the pointer or a finger passed over it
    Auto,         // by itself
    Minion,       // a minion fruit bumped it
    Chain,        // another landing threw it up
    CursorStand,  // a touch cursor that was left behind stands there
    CursorDrift,  // … or drifted by
};

namespace HopSources {
constexpr bool IsIdleCursor(HopSource source) { return source == HopSource::CursorStand || source == HopSource::CursorDrift; }
}

} // namespace Marrowvane
