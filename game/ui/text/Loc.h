#pragma once

#include <string>
#include <string_view>

namespace Marrowvane {

// The game's texts in the player's language. So far there are no tables: a key stands for its text, and the things of the
// design tables keep the names that are written there.
struct Loc {
    static int Version() { return 0; }  // counts up with every load of the tables
    static bool Has(std::string_view) { return false; }
    static std::string T(std::string_view key) { return std::string(key); }
    template <class... Args> static std::string F(std::string_view key, const Args&...) { return T(key); }
    template <class... Args> static std::string P(std::string_view key, double, const Args&...) { return T(key); }
    static std::string D(std::string_view, std::string_view source) { return std::string(source); }
};

} // namespace Marrowvane
