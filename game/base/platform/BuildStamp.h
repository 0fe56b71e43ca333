#pragma once

#include "Engine.h"

#include <string>
#include <string_view>

namespace Marrowvane {

// The version line of the settings window on phones, from a small text that accompanies a build.
struct BuildStamp {
    static constexpr const char* ResourcePath = "BuildStamp";

    static std::string MobileLine(std::string_view appVersion);
    // The stamp is free text: pairs like version=1.2 build: 45 dev=true, or bare words.
    static std::string Line(std::string_view stamp, std::string_view appVersion);
    static bool IsTrue(std::string_view value);
    static bool IsDigits(std::string_view value);
};

} // namespace Marrowvane
