#pragma once

#include "Engine.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

// The game's own switches on the command line, by which developers measure and force things.
struct DevArgs {
    static const std::vector<std::string>& All();
    static bool Has(std::string_view flag);  // exactly so
    static std::optional<std::string> ValueAfter(std::string_view flag);  // after its first occurrence
    static std::optional<int> IntAfter(std::string_view flag);  // none also when it is no whole number
    static void Reload();

    // Tells the command line which switches there are. A new one gets its line in DevArgs.cpp.
    static void Declare();
};

} // namespace Marrowvane
