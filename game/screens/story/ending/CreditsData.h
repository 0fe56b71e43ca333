#pragma once
#include "Engine.h"

#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

// Whom the game thanks: at its end and in the settings.
struct CreditsData {
    // A row's first text says how it is shown: "#title", "#thanks" (with the key of a text), "#gap", "#sound_cc" (here follow the
    // attributed sounds), empty for a line as it is written, or else the key of a heading.
    struct Row { std::string_view first, second; };
    static const std::vector<Row>& Lines();

    // Sounds whose licence asks for their author's name: "Credits/sound_attributions".
    struct Attribution {
        std::string material, title, author, url, shortUrl, license, licenseUrl, checked;
        void Fields(auto& f) {
            f("material", material), f("title", title), f("author", author), f("url", url), f("short", shortUrl);
            f("license", license), f("licenseUrl", licenseUrl), f("checked", checked);
        }
    };
    struct AttributionFile {
        std::string note, edited;  // `edited` says in what the sounds differ from their originals
        std::vector<Attribution> entries;
        void Fields(auto& f) { f("note", note), f("edited", edited), f("entries", entries); }
    };
    static const AttributionFile& Load();
    static const std::vector<Attribution>& SoundAttributions() { return Load().entries; }
    static std::string AttributionLine(const Attribution& sound);
    static std::vector<std::string> AuthorLines(int maxChars);  // each author once, as many in a line as fit

    // The full texts of all licences, in pieces that a label can hold.
    struct LicensePiece {
        bool header = false;
        std::string text;
        bool operator==(const LicensePiece&) const = default;
    };
    static std::vector<LicensePiece> MobileLicensePieces();
    // Lines after "@@ " are headings, blank lines end a paragraph.
    static std::vector<LicensePiece> LicensePieces(std::string_view bundle, int maxChars);

    static void ResetStatics();
};

} // namespace Marrowvane
