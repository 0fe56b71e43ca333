/*
 * Decides which font, size and line spacing a text role gets, and puts them on labels. Each role
 * has a row of defaults in Roles; a language may lay a group of overrides over them, read from a
 * file. Over finds the override for the language of the moment, the small helpers choose between
 * it and the row value by value, and Dress applies the result. Fonts and groups are loaded when
 * first needed and kept in static storage. Over looks up its group again only when Loc::Version or
 * styleVersion has changed.
 */
#include "text/UiFonts.h"

#include "engine/core/Assets.h"
#include "kit/PixelSprites.h"
#include "platform/GameSettings.h"
#include "platform/Platform.h"
#include "text/Loc.h"

#include <array>
#include <map>

namespace Marrowvane {
namespace {

// Em, ascent and descent count font pixels. Em times pixel is the size in canvas units: 12 times 3
// makes 36 for Body.
struct RoleFace {
    TextRole role;
    int em, ascent, descent;
    float line;         // line height in ems
    int pixel;          // canvas units a font pixel
    int font;           // in the font set
};
// Hero and Title share a font and differ only in the size of its pixels, which makes them 90 and
// 45 units. Caption and CompactBadge share one in the same way.
constexpr RoleFace Roles[] = {
    {TextRole::Hero, 15, 15, 3, 1.4f, 6, 0},        {TextRole::Title, 15, 15, 3, 1.4f, 3, 0},
    {TextRole::Heading, 12, 12, 2, 1.3333334f, 3, 2}, {TextRole::Body, 12, 12, 2, 1.3333334f, 3, 1},
    {TextRole::Label, 12, 12, 2, 1.3333334f, 3, 3}, {TextRole::Small, 10, 10, 1, 1.3f, 3, 4},
    {TextRole::Caption, 8, 8, 1, 1.375f, 3, 5},     {TextRole::Number, 12, 12, 2, 1.3333334f, 3, 6},
    {TextRole::Stamp, 16, 11, 3, 1.0f, 3, 7},       {TextRole::CompactBadge, 8, 8, 1, 1.375f, 2, 5},
};
static_assert(Enum::InOrder(Roles, &RoleFace::role), "a role without its row, or in another's place");
// The role's number is the index, which the assertion above makes valid. A value outside the enum
// gets the measures of Body.
const RoleFace& Of(TextRole role) {
    static constexpr RoleFace other{TextRole::Body, 12, 12, 2, 1.3333334f, 3, 1};
    return Enum::IsDefined(role) ? Roles[int(role)] : other;
}

// --- The base fonts ---

struct FontSet {
    // A file's position is the number that RoleFace::font refers to, so the names below and the
    // numbers in Roles must keep the same order.
    std::array<std::string, 8> files;
    void Fields(auto& f) {
        constexpr const char* names[] = {"galmuri14", "galmuri11", "galmuri11Bold", "galmuri11Condensed", "galmuri9", "galmuri7",
                                         "galmuriMono11", "boldPixels"};
        for (std::size_t i = 0; i < files.size(); ++i) f(names[i], files[i]);
    }
};

// Declared ahead because BaseFont and NarrowerThan call each other.
Font* BaseFont(TextRole role);

// Whose letters a text takes when one of its words is longer than a line; those of a language without them are passed over.
std::vector<Font*> NarrowerThan(TextRole role) {
    // These calls load further fonts, but each path ends at Label or Caption, which have nothing
    // narrower, so it can't run in a circle. Roles that share a font must get the same list,
    // because BaseFont sets it once for each font, for whichever role came first.
    switch (role) {
        case TextRole::Hero:
        case TextRole::Title: return {BaseFont(TextRole::Heading), BaseFont(TextRole::Body), BaseFont(TextRole::Label)};
        case TextRole::Heading:
        case TextRole::Body: return {BaseFont(TextRole::Label)};
        case TextRole::Small: return {BaseFont(TextRole::Caption), BaseFont(TextRole::Label)};
        default: return {};
    }
}

Font* BaseFont(TextRole role) {
    static const FontSet set = [] {
        FontSet read;
        Assets::LoadRecord("UiFonts", read);
        return read;
    }();
    static std::array<Ref<Font>, 8> fonts;
    static unsigned warned = 0;
    const auto index = std::size_t(Of(role).font);
    // The cache goes by font and not by role, so Hero and Title get the same object.
    if (fonts[index]) return fonts[index];
    // A slot that stays empty is tried again at the next request.
    if (!set.files[index].empty()) fonts[index] = Font::FromFile(set.files[index], true);
    if (fonts[index] && role == TextRole::Stamp) fonts[index]->SetFallbacks({BaseFont(TextRole::Heading)});  // has no Hangul
    if (fonts[index]) fonts[index]->SetNarrower(NarrowerThan(role));
    if (fonts[index]) return fonts[index];
    // One bit for each role keeps the warning from being repeated whenever a text is drawn.
    if (!(warned >> int(role) & 1)) Log::Warning("[UiFonts] {} 폰트가 없다 — UiFonts.json을 확인. 기본 폰트로 그린다", Enum::Name(role));
    warned |= 1u << int(role);
    return Font::BuiltIn();
}

// --- Fonts of a language ---

struct RoleFont {
    // One row of a group's file. A number left at 0 means that the role's own value counts.
    std::string role, font;
    int em = 0, asc = 0, desc = 0;
    int units = 0;  // a font pixel on desktops, where the role's own would be too large; phones keep to their grid
    float line = 0;
    bool pixel = true;
    void Fields(auto& f) {
        f("role", role); f("font", font); f("em", em); f("line", line); f("asc", asc); f("desc", desc); f("units", units);
        f("pixel", pixel);
    }
};
struct GroupFile {
    std::vector<RoleFont> roles;
    void Fields(auto& f) { f("roles", roles); }
};
struct Override {
    Ref<Font> font;
    int em = 0, asc = 0, desc = 0, units = 0;
    float line = 0;
};
using Group = std::map<TextRole, Override>;

Font* GroupFont(const std::string& group, const RoleFont& row) {
    // "base:Body" borrows the font of that role; the five characters of the prefix are cut off
    // before the name is parsed.
    if (row.font.starts_with("base:")) {
        const auto role = Enum::Parse<TextRole>(std::string_view(row.font).substr(5));
        return role ? BaseFont(*role) : nullptr;
    }
    if (row.font.empty()) return nullptr;
    // A plain file name is looked for in the group's own folder. One with a slash is taken from
    // LangFonts, so that groups can share a font.
    return Font::FromFile("LangFonts/" + (row.font.find('/') == row.font.npos ? group + "/" : "") + row.font, row.pixel);
}

// None when the group's file is missing; it is asked for once.
const Group* LoadGroup(const std::string& name, std::string_view code) {
    static std::map<std::string, std::optional<Group>> groups;
    const auto known = groups.find(name);
    if (known != groups.end()) return known->second ? &*known->second : nullptr;
    // The entry is made before the file is read, so a missing file is remembered as an empty one.
    // Pointers to groups stay valid, since a map doesn't move its entries.
    std::optional<Group>& group = groups[name];
    const auto text = Assets::LoadText("LangFonts/" + name + "/fonts");
    if (!text) {
        Log::Warning("[UiFonts] 폰트 묶음 LangFonts/{}/fonts.json이 없다 — {}는 다른 묶음 · 갈무리로 그린다.", name, code);
        return nullptr;
    }
    // From here on the group counts as present, even when rows fail. A role without an entry falls
    // back to its base font.
    group.emplace();
    GroupFile file;
    std::string error;
    if (!ReadRecord(*text, file, error)) Log::Error("[UiFonts] LangFonts/{}/fonts.json 파싱 실패: {}", name, error);
    for (const RoleFont& row : file.roles) {
        const auto role = Enum::Parse<TextRole>(row.role);
        if (!role) {
            Log::Error("[UiFonts] LangFonts/{}: 모르는 역할 '{}'", name, row.role);
            continue;
        }
        Font* font = GroupFont(name, row);
        if (!font) {
            Log::Error("[UiFonts] LangFonts/{}: 폰트 '{}'가 없다 — {}은 갈무리로", name, row.font, row.role);
            continue;
        }
        // A base font already has its list from BaseFont. Setting another here would change it for
        // the other roles that use it.
        if (row.pixel && !row.font.starts_with("base:")) font->SetNarrower(NarrowerThan(*role));
        (*group)[*role] = {font, row.em, row.asc, row.desc, row.units, row.line};
    }
    return &*group;
}

const Group* GroupOf(std::string_view code) {
    const Loc::LangInfo* info = Loc::Info(code);
    if (!info) return nullptr;
    // The readable group comes first; if its file is missing, the language's ordinary group takes
    // its place.
    if (UiFonts::Readable(code))
        if (const Group* group = LoadGroup(std::string(info->readableGroup), code)) return group;
    return info->fontGroup.empty() ? nullptr : LoadGroup(std::string(info->fontGroup), code);
}

// Counts changes of style, so that Over can tell when its remembered group is out of date.
int styleVersion = 0;
std::optional<bool> qaReadable;

const Override* In(const Group* group, TextRole role) {
    if (!group) return nullptr;
    const auto found = group->find(role);
    return found == group->end() ? nullptr : &found->second;
}

const Override* Over(TextRole role) {
    static const Group* current = nullptr;
    // No version of the style is -1, so the first call always looks the group up. A null result is
    // remembered as well.
    static int language = -1, style = -1;
    if (language != Loc::Version() || style != styleVersion) {
        language = Loc::Version();
        style = styleVersion;
        current = GroupOf(Loc::Lang());
    }
    return In(current, role);
}

int Pixel(TextRole role, const Override* over) { return over && over->units > 0 && !Platform::IsMobile() ? over->units : Of(role).pixel; }
int EmOf(TextRole role, const Override* over) { return over && over->em > 0 ? over->em : Of(role).em; }
float LineOf(TextRole role, const Override* over, int scale) {
    const float ratio = over && over->line > 0 ? over->line : Of(role).line;
    // The product is rounded up to whole font pixels; the small deduction keeps float error from
    // adding one too many. Body gets 16 pixels, which are 48 units.
    return std::ceil(ratio * float(EmOf(role, over)) - 0.001f) * float(Pixel(role, over) * std::max(scale, 1));
}

Label* Dress(Label* text, TextRole role, const Override* over, int scale) {
    if (!text) return nullptr;
    Font* font = over && over->font ? over->font.Get() : BaseFont(role);
    // Line spacing is a factor on the font's own line height at this size: if that is 40 units and
    // 48 are wanted, it is 1.2.
    const float size = float(EmOf(role, over) * Pixel(role, over) * std::max(scale, 1)), natural = font->lineHeight * size / font->em;
    const float spacing = LineOf(role, over, scale) / natural;
    text->SetFont(font);
    text->SetSize(size);
    text->SetLineSpacing(std::abs(spacing - 1) < 0.001f ? 1 : spacing);
    return text;
}

} // namespace

// --- Roles ---

TextRole UiFonts::Fine() { return Platform::IsMobile() ? TextRole::Small : TextRole::Caption; }

int UiFonts::TextStep() {
    // Desktops stay at 0, even when QaTextStep is set.
    if (!Platform::IsMobile()) return 0;
    return QaTextStep ? *QaTextStep : GameSettings::TextSize();
}

TextRole UiFonts::Step(TextRole role, int step) {
    if (step <= 0) return role;
    // Roles not named here keep their size at every step.
    switch (role) {
        case TextRole::Heading:
        case TextRole::Body: return TextRole::Title;
        case TextRole::Small: return step == 1 ? TextRole::Body : TextRole::Title;
        case TextRole::Caption: return step == 1 ? TextRole::Small : TextRole::Body;
        default: return role;
    }
}

// --- Measures ---

int UiFonts::Em(TextRole role) { return EmOf(role, Over(role)); }
int UiFonts::Ascent(TextRole role) {
    const Override* over = Over(role);
    return over && over->asc > 0 ? over->asc : Of(role).ascent;
}
int UiFonts::Descent(TextRole role) {
    const Override* over = Over(role);
    // Ascent decides for both, so a group can state a descent of 0 and have it count.
    return over && over->asc > 0 ? over->desc : Of(role).descent;
}

int UiFonts::PixelOf(TextRole role, int scale) { return Pixel(role, Over(role)) * std::max(scale, 1); }
int UiFonts::Size(TextRole role, int scale) { return Em(role) * PixelOf(role, scale); }

float UiFonts::LineHeight(TextRole role, int scale) { return LineOf(role, Over(role), scale); }

float UiFonts::Baseline(TextRole role) {
    const auto pixel = float(PixelOf(role));
    // Body has a line of 16 pixels and 14 of letters: 2 are spare, 1 stands above, and the
    // baseline lies at 3 times 13, or 39 units. Of an odd spare the extra pixel goes below.
    const float spare = LineHeight(role) / pixel - float(Ascent(role) + Descent(role));  // half of it stands above the line
    return pixel * (float(Ascent(role)) + std::floor(spare / 2));
}

int UiFonts::ScreenSize(TextRole role, float targetPx) {
    const int em = Em(role);
    // With an em of 12, a target of 34 gives 36. A target below one em still gives one em.
    return em * std::max(1, RoundToInt(targetPx / float(em)));
}

// --- Fonts ---

Font* UiFonts::Get(TextRole role) {
    const Override* over = Over(role);
    return over && over->font ? over->font.Get() : BaseFont(role);
}

Label* UiFonts::Apply(Label* text, TextRole role, int scale) { return Dress(text, role, Over(role), scale); }
Label* UiFonts::ApplyFor(Label* text, TextRole role, std::string_view languageCode, int scale) {
    // Looks the group up directly, so the one that Over remembers for the current language stays
    // in place.
    return Dress(text, role, In(GroupOf(languageCode), role), scale);
}

PixelOutline* UiFonts::Outline(Label* text, Color color, TextRole role, int scale, bool dropShadow) {
    if (!text) return nullptr;
    Node& node = text->GetNode();
    while (auto* plain = node.Get<Engine::Outline>()) Destroy(plain);
    auto* outline = node.GetOrAdd<PixelOutline>();
    // Outline and shadow are one font pixel wide, so they stay on the grid of the letters.
    const auto distance = float(PixelOf(role, scale));
    outline->Configure(color, distance, dropShadow ? Vec2{0, -distance} : Vec2{});
    return outline;
}

void UiFonts::Prewarm(std::span<const std::string> texts, float scaleFactor, std::span<const TextRole> roles) {
    if (texts.empty() || roles.empty()) return;
    std::string all;
    for (const std::string& text : texts) all += text;
    std::vector<Font*> begun;  // fonts whose glyphs began a new texture meanwhile
    // The hook is a plain function without captures and outlives this call, so it reaches the list
    // through this pointer. It must be null again before the list goes out of scope.
    static std::vector<Font*>* listening = nullptr;
    // The static initializer adds the hook once, however often Prewarm runs.
    static const bool hooked = [] {
        Font::OnAtlasRebuilt.Add(+[](Font* font) { if (listening) listening->push_back(font); });
        return true;
    }();
    (void)hooked;
    listening = &begun;
    // Glyphs are asked for in whole screen pixels: Body's 36 units at a factor of 1.5 make 54.
    for (TextRole role : roles) Get(role)->Request(all, float(RoundToInt(std::max(scaleFactor, 0.1f) * float(Size(role)))));
    listening = nullptr;
    if (begun.empty()) return;
    // Old texts are still right, but drawn anew they share the texture with the new ones.
    for (Label* label : FindAll<Label>(true))
        if (std::ranges::find(begun, label->GetFont()) != begun.end()) label->MarkMesh();
}

// --- Style ---

bool UiFonts::Readable(std::string_view languageCode) {
    const Loc::LangInfo* info = Loc::Info(languageCode);
    // A language without a readable group answers false, whatever the setting or the developer's
    // choice says.
    if (!info || info->readableGroup.empty()) return false;
    return qaReadable ? *qaReadable : GameSettings::ReadableFontFor(languageCode);
}

// Needed after a change of the readable setting, or Over keeps the old group. A change of language
// shows in Loc::Version by itself.
void UiFonts::StyleChanged() { ++styleVersion; }
std::optional<bool> UiFonts::QaReadable() { return qaReadable; }

void UiFonts::SetQaReadable(std::optional<bool> readable) {
    qaReadable = readable;
    StyleChanged();
}

} // namespace Marrowvane
