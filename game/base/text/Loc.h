#pragma once

#include "engine/core/Text.h"
#include "Engine.h"

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

// Every text that a player reads, by its key, in the language of the moment. Korean and English stand in
// assets/Localization, all other languages in assets/Translations; what a language lacks is shown in English.
struct Loc {
    // How the terms of the glossary are found in running text.
    enum class WordMatch { Anywhere, English, Inflected };

    struct LangInfo {
        std::string_view code;           // "en", "zh-Hans": the key of everything else
        std::string_view native;         // its name in itself
        std::string_view store;          // its name for the client of a store
        std::string_view device;         // the device language that chooses it; empty: none does
        std::string_view fontGroup;      // fonts for letters that the base fonts lack; empty: none
        WordMatch match;
        std::string_view readableGroup;  // smooth fonts; empty: none
        bool readableDefault;            // taken unless the player chose pixels
    };
    static std::span<const LangInfo> All();
    static const LangInfo* Info(std::string_view code);
    static std::string_view NativeName(std::string_view code);

    // The languages on offer, and the one in use.
    static const std::vector<std::string>& Languages();
    static bool IsReady(std::string_view code);
    static const std::string& Lang();
    static bool IsKorean();
    static const LangInfo& Current();
    static void SetLanguage(std::string_view code);  // the player's choice
    static void Reload();

    // Counts up with every load of the tables, and the event follows: whoever keeps a text compares.
    static int Version();
    static inline Event<> Changed;

    // A text; a missing one shows its key. The reference holds until the tables are loaded again.
    static const std::string& T(std::string_view key);
    // With {0}, {1} … filled in.
    template <class... Args> static std::string F(std::string_view key, const Args&... args) { return Format(key, {Argument(args)...}); }
    // With the form for one or for any other number: "key.one", "key.other".
    template <class... Args> static std::string P(std::string_view key, double n, const Args&... args) {
        const std::string form = PluralKey(key, n);
        if constexpr (sizeof...(Args) == 0) return T(form);
        else return Format(form, {Argument(args)...});
    }
    // The name of a table's row, whose own field holds the Korean text.
    static std::string D(std::string_view key, std::string_view korean);
    static bool Has(std::string_view key);

    // Some texts read otherwise on a phone: "key.mobile".
    static bool MobileText();
    static const std::string* FindMobile(std::string_view key);

    // All texts whose keys begin so, to make their glyphs ahead.
    static std::vector<std::string> TextsWithPrefix(std::string_view prefix);

    static void ResetStatics();

private:
    static Text::Argument Argument(const std::string& value) { return value; }
    static Text::Argument Argument(std::string_view value) { return std::string(value); }
    static Text::Argument Argument(const char* value) { return std::string(value); }
    static Text::Argument Argument(double value) { return value; }
    static Text::Argument Argument(float value);  // as short as a float can be told
    static Text::Argument Argument(std::int64_t value) { return value; }
    static Text::Argument Argument(int value) { return std::int64_t(value); }
    static std::string Format(std::string_view key, std::initializer_list<Text::Argument> arguments);
    static std::string PluralKey(std::string_view key, double n);
};

} // namespace Marrowvane
