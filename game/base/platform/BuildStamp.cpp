/*
 * Turns a loosely written stamp into one display line of version, build number and dev mark. Line
 * first has Plain bring the text into pieces parted by blanks, then hands each piece to ReadPair
 * or ReadWord, which fill one Facts, and last puts the line together. A named pair replaces what
 * was found before it, while a bare version or build number only fills a gap, so the pair wins
 * wherever it stands.
 */
#include "platform/BuildStamp.h"

#include "engine/core/Assets.h"
#include "engine/core/Text.h"

#include <algorithm>

namespace Marrowvane {
namespace {

bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsBlank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower) if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
    return lower;
}

// Separators become blanks, quotes go, and a pair stands close around its "=".
std::string Plain(std::string_view stamp) {
    // "version" : "1.2" comes out as version=1.2: the quotes go, the colon turns into "=", the
    // blank before it is popped and the one after it skipped. Runs of blanks elsewhere stay; Line
    // passes over the empty pieces they give.
    std::string plain;
    for (const char c : stamp) {
        if (c == '"' || c == '\'') continue;
        const bool separates = IsBlank(c) || std::string_view("(),;{|}").find(c) != std::string_view::npos;
        const char put = separates ? ' ' : c == ':' ? '=' : c;
        if (put == '=') while (!plain.empty() && plain.back() == ' ') plain.pop_back();
        if (put == ' ' && !plain.empty() && plain.back() == '=') continue;
        plain += put;
    }
    return plain;
}

struct Facts { std::string version, build; bool dev = false; };

void ReadWord(std::string_view word, Facts& facts) {
    const std::string lower = Lower(word);
    if (lower == "dev" || lower == "development") facts.dev = true;
    else if (facts.version.empty() && word.find('.') != word.npos) facts.version = word;
    else if (facts.build.empty() && BuildStamp::IsDigits(word)) facts.build = word;
}

void ReadPair(std::string_view key, std::string_view value, Facts& facts) {
    // A key without a value leaves the earlier fact as it is.
    if (value.empty()) return;
    const std::string name = Lower(key);
    const auto is = [&](std::initializer_list<const char*> names) { return std::find(names.begin(), names.end(), name) != names.end(); };
    if (is({"version", "v", "bundleversion"})) facts.version = value;
    else if (is({"build", "buildnumber", "versioncode", "code", "n"})) facts.build = value;
    else if (is({"dev", "development", "isdev"})) facts.dev = BuildStamp::IsTrue(value);
}

} // namespace

std::string BuildStamp::MobileLine(std::string_view appVersion) { return Line(Assets::LoadText(ResourcePath).value_or(""), appVersion); }

// "version: v1.4 (build 27) dev" gives "v1.4 (27) dev". The lone word build has no dot and no
// digits, so ReadWord drops it, and 27 is taken as the first word of digits.
std::string BuildStamp::Line(std::string_view stamp, std::string_view appVersion) {
    Facts facts;
    const std::string plain = Plain(stamp);
    for (const std::string_view piece : Text::Split(plain, ' ')) {
        if (piece.empty()) continue;
        const std::size_t equals = piece.find('=');
        if (equals == piece.npos || equals == 0) ReadWord(piece, facts);
        else ReadPair(piece.substr(0, equals), piece.substr(equals + 1), facts);
    }

    std::string_view version = facts.version.empty() ? appVersion : std::string_view(facts.version);
    // The v goes only before a digit, so that v1.4 does not become vv1.4 below. The size is tested
    // first because version[1] is read.
    if (version.size() > 1 && (version[0] == 'v' || version[0] == 'V') && IsDigit(version[1])) version.remove_prefix(1);
    std::string line = "v" + std::string(version);
    if (!facts.build.empty()) line += " (" + facts.build + ")";
    if (facts.dev) line += " dev";
    return line;
}

bool BuildStamp::IsTrue(std::string_view value) {
    const std::string lower = Lower(value);
    return lower == "1" || lower == "true" || lower == "yes" || lower == "dev" || lower == "development";
}

// all_of holds for an empty range, so emptiness needs its own test.
bool BuildStamp::IsDigits(std::string_view value) { return !value.empty() && std::all_of(value.begin(), value.end(), IsDigit); }

} // namespace Marrowvane
