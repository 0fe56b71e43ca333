// The tables of texts as a whole: complete, alike in all languages, and drawable.

#include "engine/core/Assets.h"
#include "engine/core/Files.h"
#include "text/Loc.h"
#include "text/UiFonts.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <sstream>

using namespace Marrowvane;

namespace {

struct Entry {
    std::string key, ko, en, file;
    void Fields(auto& f) { f("key", key); f("ko", ko); f("en", en); }
};
struct File {
    std::vector<Entry> entries;
    void Fields(auto& f) { f("entries", entries); }
};

struct Translated {
    std::string key, text;
    void Fields(auto& f) { f("key", key); f("text", text); }
};
struct Translation {
    std::vector<Translated> entries;
    void Fields(auto& f) { f("entries", entries); }
};

const std::vector<Entry>& AllEntries() {
    static const std::vector<Entry> entries = [] {
        std::vector<Entry> all;
        for (const std::string& name : Assets::List("Localization", ".json")) {
            File file;
            EXPECT_TRUE(Assets::LoadRecord("Localization/" + name, file)) << name;
            for (Entry& entry : file.entries) {
                entry.file = name;
                all.push_back(entry);
            }
        }
        return all;
    }();
    return entries;
}

// The numbers of the places that are filled in: {0}, {1:00}.
std::set<std::string> Places(const std::string& text) {
    std::set<std::string> found;
    for (std::size_t at = 0; (at = text.find('{', at)) != text.npos; ++at)
        if (const std::size_t end = text.find_first_not_of("0123456789", at + 1); end != at + 1 && end != text.npos) found.insert(text.substr(at + 1, end - at - 1));
    return found;
}

// Everything in quotes that is written like a key: small words joined by points. Labels that are kept by a name have names of
// the same kind.
std::set<std::string> Keys(const std::string& line) {
    std::set<std::string> found;
    for (std::size_t open = 0; (open = line.find('"', open)) != line.npos;) {
        const std::size_t close = line.find('"', open + 1);
        if (close == line.npos) break;
        const std::string word = line.substr(open + 1, close - open - 1), before = line.substr(0, open);
        const bool names = before.ends_with(" Text(") || before.ends_with("(Text(") || before.ends_with("PutLabel(") || before.ends_with("PutOnInk(");
        const bool plain = !names && word.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_.") == word.npos;
        if (plain && word.find('.') != word.npos && word.find("..") == word.npos && std::isalpha(word.front()) && word.back() != '.') found.insert(word);
        open = close + 1;
    }
    return found;
}

// Every letter has a glyph in the fonts of the language in use.
void ExpectDrawn(const std::string& key, const std::string& text) {
    for (std::size_t at = 0; at < text.size();) {
        const char32_t letter = Text::Next(text, at);
        if (letter > ' ' && letter != 0xA0) { EXPECT_GT(UiFonts::Get(TextRole::Body)->Advance(letter, 12), 0) << key << ": U+" << std::hex << std::uint32_t(letter); }
    }
}

std::string FirstPart(const std::string& key) { return key.substr(0, key.find('.')); }

} // namespace

TEST(Tables, HaveEveryTextThatTheCodeAsksFor) {
    std::set<std::string> keys, families;
    for (const Entry& entry : AllEntries()) {
        keys.insert(entry.key);
        families.insert(FirstPart(entry.key));
        for (const char* form : {".one", ".other", ".mobile"})
            if (entry.key.ends_with(form)) keys.insert(entry.key.substr(0, entry.key.rfind('.')));
    }
    // Whatever looks like a key in a source file that looks up texts; preferences and the play log have names of the same kind.
    const std::filesystem::path game = std::filesystem::path(Assets::Root()).parent_path() / "game";
    int files = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(game)) {
        if (file.path().extension() != ".cpp" && file.path().extension() != ".h") continue;
        std::stringstream whole;
        whole << std::ifstream(file.path()).rdbuf();
        if (whole.str().find("Loc::") == std::string::npos) continue;
        ++files;
        for (std::string line; std::getline(whole, line);) {
            if (line.find("Preferences::") != std::string::npos || line.find("PlayLog::") != std::string::npos) continue;
            for (const std::string& key : Keys(line))
                if (families.contains(FirstPart(key)) || line.find("Loc::") != std::string::npos) { EXPECT_TRUE(keys.contains(key)) << key << " in " << file.path().filename(); }
        }
    }
    EXPECT_GT(files, 5);
}

TEST(Tables, SayTheSameInBothLanguages) {
    std::map<std::string, std::string> seen;
    std::set<std::string> keys;
    for (const Entry& entry : AllEntries()) {
        keys.insert(entry.key);
        const auto [other, fresh] = seen.emplace(entry.key, entry.file);
        EXPECT_TRUE(fresh) << entry.key << " stands in " << other->second << " and in " << entry.file;
        EXPECT_FALSE(entry.en.empty()) << entry.key;
        if (!entry.ko.empty()) { EXPECT_EQ(Places(entry.ko), Places(entry.en)) << entry.key; }
    }
    for (const std::string& key : keys)
        if (key.ends_with(".one")) { EXPECT_TRUE(keys.contains(key.substr(0, key.size() - 3) + "other")) << key; }
}

TEST(Tables, CanBeDrawn) {
    for (const Entry& entry : AllEntries())
        for (const std::string* text : {&entry.ko, &entry.en}) ExpectDrawn(entry.key, *text);
}

// A language on offer lacks no text, has none that nobody asks for, and fills in the same places.
TEST(Tables, AreWholeInEveryLanguageOnOffer) {
    std::map<std::string, std::string> english;
    for (const Entry& entry : AllEntries()) english[entry.key] = entry.en;
    const std::string before = Loc::Lang();
    const std::regex foreignNumber("[0-9],[0-9]{1,2}([^0-9]|$)|[0-9}]( |\u00A0|\u202F)%|%[0-9{]");  // 1,5; 5 %; %5
    for (const std::string& language : Loc::Languages()) {
        if (language == "ko" || language == "en") continue;
        SCOPED_TRACE(language);
        Loc::SetLanguage(language);
        std::set<std::string> translated;
        for (const std::string& name : Assets::List("Translations/" + language, ".json")) {
            Translation file;
            EXPECT_TRUE(Assets::LoadRecord("Translations/" + language + "/" + name, file)) << name;
            for (const Translated& entry : file.entries) {
                EXPECT_TRUE(translated.insert(entry.key).second) << entry.key << " stands there twice";
                EXPECT_FALSE(std::regex_search(entry.text, foreignNumber)) << entry.key << " writes a number in its own way: " << entry.text;
                EXPECT_TRUE(english.contains(entry.key)) << entry.key << " is no text of the game";
                EXPECT_FALSE(entry.text.empty()) << entry.key;
                EXPECT_EQ(Places(entry.text), Places(english[entry.key])) << entry.key;
                ExpectDrawn(entry.key, entry.text);
            }
        }
        for (const auto& [key, text] : english) EXPECT_TRUE(translated.contains(key)) << key << " is missing";
    }
    Loc::SetLanguage(before);
}
