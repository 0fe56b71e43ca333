#pragma once

#include "Engine.h"

namespace Marrowvane::JamMath {

// Sums of jam stop at the limits of 64 bits.
inline std::int64_t Add(std::int64_t a, std::int64_t b) { return AddSat(a, b); }

} // namespace Marrowvane::JamMath
