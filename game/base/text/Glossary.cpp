#include "text/Glossary.h"

#include "engine/core/Assets.h"
#include "engine/core/Text.h"
#include "text/Loc.h"

#include <algorithm>
#include <functional>

namespace Marrowvane {
namespace {

constexpr int MaxEnding = 4;  // letters that an inflected form may add

std::vector<Glossary::Entry> entries;
// Terms and texts are compared by characters, letters without their case where words are matched.
std::vector<std::u32string> terms;
int loadedVersion = -1;
bool wordMode = false, inflected = false;

struct File {
    std::vector<Glossary::Entry> terms;
    void Fields(auto& f) { f("terms", terms); }
};

std::u32string Characters(std::string_view text) {
    std::u32string characters;
    for (std::size_t at = 0; at < text.size();) characters += Text::Next(text, at);
    return characters;
}

char32_t Folded(char32_t c) {
    if (c < 128) return c >= 'A' && c <= 'Z' ? c + 32 : c;
    std::string letter;
    Text::Append(letter, c);
    const std::u32string folded = Characters(Text::FoldCase(letter));
    return folded.size() == 1 ? folded[0] : c;
}

void Load() {
    if (loadedVersion == Loc::Version()) return;
    loadedVersion = Loc::Version();
    const Loc::WordMatch match = Loc::Current().match;
    wordMode = match != Loc::WordMatch::Anywhere;
    inflected = match == Loc::WordMatch::Inflected;
    entries.clear();
    terms.clear();
    const auto text = Assets::LoadText("Glossary");
    if (!text) return Log::Warning("[Glossary] Glossary.json이 없다 — 용어 강조·부가설명 판이 뜨지 않는다.");
    File file;
    std::string error;
    if (!ReadRecord(*text, file, error)) return Log::Warning("[Glossary] Glossary.json 파싱 실패: {}", error);
    for (const Glossary::Entry& row : file.terms) {
        if (row.term.empty()) continue;
        const std::string* mobile = Loc::FindMobile("term." + row.id + ".desc");
        Glossary::Entry entry{row.id, Loc::D("data.term." + row.id + ".term", row.term), mobile ? *mobile : Loc::D("data.term." + row.id + ".desc", row.desc)};
        if (!entry.term.empty()) entries.push_back(std::move(entry));
    }
    std::ranges::stable_sort(entries, std::greater{}, [](const Glossary::Entry& entry) { return Characters(entry.term).size(); });
    for (const Glossary::Entry& entry : entries) {
        terms.push_back(Characters(entry.term));
        if (wordMode) std::ranges::transform(terms.back(), terms.back().begin(), Folded);
    }
}

bool IsWordCharacter(char32_t c) { return Text::IsLetterOrDigit(c) || c == '\'' || c == '-'; }

// A text with the words folded for comparing.
struct Words {
    std::u32string plain, folded;

    explicit Words(std::string_view text) : plain(Characters(text)), folded(plain) {
        if (wordMode) std::ranges::transform(folded, folded.begin(), Folded);
    }
    std::size_t Size() const { return plain.size(); }
    bool EndsAt(std::size_t at) const { return at >= Size() || !IsWordCharacter(plain[at]); }
    bool Has(std::size_t at, std::u32string_view stem) const { return std::u32string_view(folded).substr(at).starts_with(stem); }

    std::size_t MatchEnglish(std::size_t at, std::u32string_view term) const {
        const std::size_t end = at + term.size();
        if (Has(at, term)) {
            if (EndsAt(end)) return term.size();
            if (plain[end] == 's' && EndsAt(end + 1)) return term.size() + 1;
            if (plain[end] == 'e' && end + 1 < Size() && plain[end + 1] == 's' && EndsAt(end + 2)) return term.size() + 2;
            return 0;
        }
        // One of many.
        if (term.size() >= 4 && term.back() == 's' && Has(at, term.substr(0, term.size() - 1)) && EndsAt(end - 1)) return term.size() - 1;
        return 0;
    }

    std::size_t MatchInflected(std::size_t at, std::u32string_view term) const {
        if (at + term.size() > Size()) return 0;
        for (std::size_t stem = term.size(); stem + 1 >= term.size() && (stem == term.size() || term.size() >= 5); --stem) {
            if (!Has(at, term.substr(0, stem))) continue;
            std::size_t end = at + stem;
            while (end < Size() && Text::IsLetterOrDigit(plain[end])) ++end;
            if (end - at - stem <= MaxEnding) return end - at;
        }
        return 0;
    }

    // The term at a place, and how many characters it takes; −1 is none.
    int MatchAt(std::size_t at, std::size_t& length) const {
        if (wordMode && at > 0 && IsWordCharacter(plain[at - 1])) return -1;
        for (std::size_t i = 0; i < terms.size(); ++i) {
            const std::u32string_view term = terms[i];
            length = Match(at, term);
            if (length) return int(i);
        }
        return -1;
    }
    std::size_t Match(std::size_t at, std::u32string_view term) const {
        if (inflected) return MatchInflected(at, term);
        if (wordMode) return MatchEnglish(at, term);
        return Has(at, term) ? term.size() : 0;
    }
};

// Walks a text outside its tags: `term` gets every match, `other` all that lies between.
void Walk(const Words& words, const std::function<void(int entry, std::size_t from, std::size_t length)>& term,
          const std::function<void(std::size_t from, std::size_t length)>& other) {
    for (std::size_t at = 0; at < words.Size();) {
        std::size_t length = 1;
        if (words.plain[at] == '<') {
            const std::size_t end = words.plain.find('>', at);
            length = end == words.plain.npos ? words.Size() - at : end + 1 - at;
            other(at, length);
        } else if (const int found = words.MatchAt(at, length); found >= 0) {
            term(found, at, length);
        } else {
            other(at, length = 1);
        }
        at += length;
    }
}

} // namespace

const std::vector<Glossary::Entry>& Glossary::Entries() {
    Load();
    return entries;
}

std::string Glossary::Mark(std::string_view text) {
    Load();
    if (entries.empty()) return std::string(text);
    const Words words(text);
    std::string marked;
    marked.reserve(text.size() + 64);
    const auto copy = [&](std::size_t from, std::size_t length) {
        for (std::size_t i = 0; i < length; ++i) Text::Append(marked, words.plain[from + i]);
    };
    Walk(words, [&](int, std::size_t from, std::size_t length) {
        marked.append("<color=#").append(ColorHex).append(">");
        copy(from, length);
        marked += "</color>";
    }, copy);
    return marked;
}

int Glossary::Collect(std::string_view text, std::vector<const Entry*>& into) {
    Load();
    const std::size_t before = into.size();
    Walk(Words(text), [&](int found, std::size_t, std::size_t) {
        const Entry* entry = &entries[std::size_t(found)];
        if (std::ranges::find(into, entry) == into.end()) into.push_back(entry);
    }, [](std::size_t, std::size_t) {});
    return int(into.size() - before);
}

std::string Glossary::Explain(std::initializer_list<std::string_view> texts) {
    std::vector<const Entry*> hits;
    for (std::string_view text : texts) Collect(text, hits);
    std::string lines;
    for (const Entry* hit : hits) lines += fmt::format("{}<color=#{}>{}</color>  {}", lines.empty() ? "" : "\n", ColorHex, hit->term, hit->desc);
    return lines;
}

std::vector<std::string> Glossary::AllText() {
    Load();
    std::vector<std::string> texts;
    for (const Entry& entry : entries) texts.insert(texts.end(), {entry.term, entry.desc});
    return texts;
}

void Glossary::ResetStatics() { loadedVersion = -1; }

} // namespace Marrowvane
