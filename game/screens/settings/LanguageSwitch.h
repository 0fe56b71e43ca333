#pragma once
#include "Engine.h"

#include <string>
#include <string_view>

namespace Marrowvane {

// Changes the language, the style or the size of all texts: saves, then loads the scene anew, so that every window is built
// in the new setting. What is set already never reloads.
struct LanguageSwitch {
    static void Apply(std::string_view code);
    static void ApplyFont(bool readable);
    static void ApplyTextSize(int step);
    static const std::string& Next(std::string_view code);  // in the list of languages, around its end

private:
    static void Reload();
};

} // namespace Marrowvane
