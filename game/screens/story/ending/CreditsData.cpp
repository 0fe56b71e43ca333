/*
 * Supplies the texts of the credits: the fixed rows, the authors of attributed sounds, and the
 * licences cut into pieces. The attributions are read once and kept until ResetStatics, and both
 * the rows and the author lines depend on them. Licence text goes line by line through a cutter,
 * which gathers lines into paragraphs and paragraphs into pieces. Lengths are counted with
 * Text::Length16, not in bytes.
 */
#include "story/ending/CreditsData.h"

#include "engine/core/Assets.h"
#include "engine/core/Text.h"

#include <optional>

namespace Marrowvane {
namespace {

constexpr CreditsData::Row Table[] = {
    {"#title", "marrow vane"},
    {"ending.credits.made"},
    {"", "Quillory"},
    {"ending.credits.art"},
    {"", "Quillory"},
    {"", "every picture is painted by a program"},
    {"ending.credits.fonts"},
    {"", "Galmuri — Lee Minseo (quiple)"},
    {"", "SIL Open Font License 1.1"},
    {"", "WenQuanYi — Qianqian Fang, Board of Trustees"},
    {"", "GPL 2 with font embedding exception"},
    {"", "VL Gothic — Daisuke Suzuki"},
    {"", "Project Vine · M+ Fonts Project"},
    {"", "BSD · M+ Font License"},
    {"ending.credits.music"},
    {"", "Quillory"},
    {"ending.credits.sound"},
    {"", "Quillory — every sound is made by a program"},
    {"ending.credits.sound_cc"},
    {"#sound_cc"},
    {"ending.credits.tech"},
    {"", "SDL · Box2D · FreeType · Vorbis · libpng"},
    {"", "oneTBB · JSON for Modern C++"},
    {"", "utf8proc · {fmt} · spdlog"},
    {"#gap"},
    {"ending.credits.licenses"},
    {"", "CC0 · OFL 1.1 · GPL 2 · BSD · MIT · zlib · Apache 2.0"},
    {"#gap"},
    {"#thanks", "ending.credits.thanks"},
};

constexpr const char* LicensesResource = "Credits/licenses_mobile";
constexpr std::string_view LicenseMark = "@@ ";
constexpr int LicenseChunkChars = 1500;

// Empty means not read yet. A failed read leaves an empty record here, which counts as read.
std::optional<CreditsData::AttributionFile> file;

// Fills pieces with whole paragraphs, and cuts only what is too long for a piece of its own.
class LicenseCutter {
public:
    // The limit is at least 1, because the loop that cuts long lines ends only if every cut takes
    // something off.
    explicit LicenseCutter(int most) : most(std::max(most, 1)) {}

    void Line(std::string_view line) {
        if (line.starts_with(LicenseMark)) {
            // The paragraph goes first, since ending it may still add to the piece that is closed
            // next. Otherwise its text would end up below the new heading.
            EndParagraph();
            EndPiece();
            // A mark with nothing after it still starts a new piece, but adds no heading.
            if (const std::string_view heading = Text::Trim(line.substr(LicenseMark.size())); !heading.empty())
                pieces.push_back({true, std::string(heading)});
        } else if (Text::Trim(line).empty()) {
            // Several blank lines in a row act like one, as an empty paragraph adds nothing.
            EndParagraph();
        } else {
            while (Text::IsWhite(static_cast<unsigned char>(line.back()))) line.remove_suffix(1);
            paragraph += (paragraph.empty() ? "" : "\n") + std::string(line);
        }
    }
    // Flushes what is still open and gives the pieces away, so it is the last call on a cutter.
    std::vector<CreditsData::LicensePiece> Finish() {
        EndParagraph();
        EndPiece();
        return std::move(pieces);
    }

private:
    void EndPiece() {
        if (!piece.empty()) pieces.push_back({false, std::exchange(piece, {})});
    }
    void Append(std::string_view text, std::string_view between) {
        // The separator counts too: with a limit of 1500, a piece of 900 takes a paragraph of 598
        // after its two line breaks, but 599 starts a new piece.
        if (!piece.empty() && Text::Length16(piece) + int(between.size()) + Text::Length16(text) > most) EndPiece();
        if (!piece.empty()) piece += between;
        piece += text;
    }
    void EndParagraph() {
        const std::string text = std::exchange(paragraph, {});
        if (text.empty()) return;
        if (Text::Length16(text) <= most) return Append(text, "\n\n");
        // A paragraph over the limit shares no piece with its neighbours: what came before is
        // closed here, and its own rest is closed at the end.
        EndPiece();
        for (std::string_view line : Text::Split(text, '\n')) {
            while (Text::Length16(line) > most) {
                // The next line overwrites the piece, so lines gathered so far must be put away
                // first.
                EndPiece();
                piece = Text::Cut(line, most);
                line.remove_prefix(piece.size());
                EndPiece();
            }
            Append(line, "\n");
        }
        EndPiece();
    }

    int most;
    std::string piece, paragraph;
    std::vector<CreditsData::LicensePiece> pieces;
};

} // namespace

// A heading without anything below it is left out.
const std::vector<CreditsData::Row>& CreditsData::Lines() {
    // The rows are settled at the first call and stay so, even after ResetStatics.
    static const std::vector<Row> lines = [] {
        std::vector<Row> rows(std::begin(Table), std::end(Table));
        // The ending matches both the heading's key and the #sound_cc row, so the two go together.
        if (SoundAttributions().empty()) std::erase_if(rows, [](const Row& row) { return row.first.ends_with("sound_cc"); });
        return rows;
    }();
    return lines;
}

const CreditsData::AttributionFile& CreditsData::Load() {
    if (file) return *file;
    // The record is set before reading, so a missing or broken file is tried only once. References
    // to it end with ResetStatics.
    file.emplace();
    if (const auto text = Assets::LoadText("Credits/sound_attributions")) {
        std::string error;
        // A read that fails halfway may have filled some fields, so all of them are cleared.
        if (!ReadRecord(*text, *file, error)) *file = {};
    } else {
        Log::Error("[Credits] Credits/sound_attributions.json이 없다 — 효과음 CC BY 표기가 빠진다");
    }
    return *file;
}

std::string CreditsData::AttributionLine(const Attribution& sound) {
    return fmt::format("\"{}\" — {} · {} · {}", sound.title, sound.author, sound.shortUrl, sound.license);
}

std::vector<std::string> CreditsData::AuthorLines(int maxChars) {
    std::vector<std::string_view> authors;
    // Authors keep the order in which they first appear. The views point into the loaded record,
    // which outlives this call.
    for (const Attribution& sound : SoundAttributions())
        if (std::find(authors.begin(), authors.end(), sound.author) == authors.end()) authors.push_back(sound.author);
    std::vector<std::string> lines;
    for (std::string_view author : authors) {
        // The 3 is the length of the separator: at 48, a line of 20 takes an author of 25, but not
        // one of 26. A name longer than the limit gets a line to itself, uncut.
        if (!lines.empty() && Text::Length16(lines.back()) + 3 + Text::Length16(author) <= maxChars) lines.back() += " · " + std::string(author);
        else lines.emplace_back(author);
    }
    return lines;
}

std::vector<CreditsData::LicensePiece> CreditsData::MobileLicensePieces() {
    const auto bundle = Assets::LoadText(LicensesResource);
    if (!bundle) Log::Warning("[Credits] {}가 없다 — 모바일 크레딧에 라이선스 전문이 빠진다", LicensesResource);
    return bundle ? LicensePieces(*bundle, LicenseChunkChars) : std::vector<LicensePiece>{};
}

std::vector<CreditsData::LicensePiece> CreditsData::LicensePieces(std::string_view bundle, int maxChars) {
    LicenseCutter cutter(maxChars);
    while (!bundle.empty()) {
        // Without a further line break, the rest of the text is the last line.
        const std::size_t end = std::min(bundle.find_first_of("\r\n"), bundle.size());
        cutter.Line(bundle.substr(0, end));
        // "\r\n" goes as one break, so it doesn't leave a blank line that would end the paragraph.
        // The outer limit matters at the end, where no break is left to remove.
        bundle.remove_prefix(std::min(end + (bundle.substr(end).starts_with("\r\n") ? 2 : 1), bundle.size()));
    }
    return cutter.Finish();
}

void CreditsData::ResetStatics() { file.reset(); }

} // namespace Marrowvane
