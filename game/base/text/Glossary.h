#pragma once

#include "Engine.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

// The game's own words (boon, honey time, minion …) with a short description each. Texts of windows and tips are passed
// through it: it colours the terms and lists those that a panel should explain.
struct Glossary {
    struct Entry {
        std::string id, term, desc;  // in the language of the moment; in the file Korean
        void Fields(auto& f) { f("id", id); f("term", term); f("desc", desc); }
    };
    static constexpr std::string_view ColorHex = "8FD3FF";

    static const std::vector<Entry>& Entries();  // the longest term first
    // Every term wrapped in a colour tag; tags that are there stay untouched.
    static std::string Mark(std::string_view text);
    // Appends what the text mentions and the list doesn't hold yet; answers how many.
    static int Collect(std::string_view text, std::vector<const Entry*>& into);
    // A line for each term that these texts mention.
    static std::string Explain(std::initializer_list<std::string_view> texts);
    static std::vector<std::string> AllText();  // to make the glyphs ahead

    static void ResetStatics();
};

} // namespace Marrowvane
