#include "text/Loc.h"

#include "engine/core/Assets.h"
#include "engine/core/Preferences.h"
#include "platform/Platform.h"

#include <algorithm>
#include <array>
#include <functional>
#include <memory>
#include <set>
#include <unordered_map>
#include <vector>

namespace Marrowvane {
namespace {

using Match = Loc::WordMatch;

constexpr std::array<Loc::LangInfo, 22> Table{{
    {"en", "English", "english", "en", "", Match::English, "", false},
    {"zh-Hans", "简体中文", "schinese", "zh-Hans", "zh-Hans", Match::Anywhere, "zh-Hans-readable", true},
    {"zh-Hant", "繁體中文", "tchinese", "zh-Hant", "zh-Hant", Match::Anywhere, "zh-Hant-readable", true},
    {"ru", "Русский", "russian", "ru", "cyrillic", Match::Inflected, "", false},
    {"es", "Español", "spanish", "es", "", Match::Inflected, "", false},
    {"es-419", "Español (Latinoamérica)", "latam", "", "", Match::Inflected, "", false},
    {"pt-BR", "Português (Brasil)", "brazilian", "pt", "", Match::Inflected, "", false},
    {"pt-PT", "Português (Portugal)", "portuguese", "", "", Match::Inflected, "", false},
    {"de", "Deutsch", "german", "de", "", Match::Inflected, "", false},
    {"ja", "日本語", "japanese", "ja", "ja", Match::Anywhere, "ja-readable", false},
    {"fr", "Français", "french", "fr", "", Match::Inflected, "", false},
    {"pl", "Polski", "polish", "pl", "latin-ext", Match::Inflected, "", false},
    {"ko", "한국어", "koreana", "ko", "", Match::Anywhere, "", false},
    {"tr", "Türkçe", "turkish", "tr", "latin-ext", Match::Inflected, "", false},
    {"uk", "Українська", "ukrainian", "uk", "cyrillic", Match::Inflected, "", false},
    {"it", "Italiano", "italian", "it", "", Match::Inflected, "", false},
    {"cs", "Čeština", "czech", "cs", "latin-ext", Match::Inflected, "", false},
    {"nl", "Nederlands", "dutch", "nl", "", Match::Inflected, "", false},
    {"sv", "Svenska", "swedish", "sv", "", Match::Inflected, "", false},
    {"da", "Dansk", "danish", "da", "", Match::Inflected, "", false},
    {"fi", "Suomi", "finnish", "fi", "", Match::Inflected, "", false},
    {"nb", "Norsk", "norwegian", "nb", "", Match::Inflected, "", false},
}};

constexpr std::string_view LanguageKey = "settings.language", MobileSuffix = ".mobile";

struct KeyHash {
    using is_transparent = void;
    std::size_t operator()(std::string_view key) const { return std::hash<std::string_view>{}(key); }
};
using Texts = std::unordered_map<std::string, std::string, KeyHash, std::equal_to<>>;

// Everything that a load brings. A reload makes a new one.
struct Tables {
    std::string lang;
    Texts korean, english, translated, mobile;
    Texts unknown;  // keys that no table has, so that they can be handed out like texts
    bool phone = false;

    const Texts& Active() const { return lang == "ko" ? korean : lang == "en" ? english : translated; }
};
std::unique_ptr<Tables> tables;
std::vector<std::string> ready, offered;
bool readyKnown = false;
std::set<std::string, std::less<>> warned;
int version = 0;

const std::string* Find(const Texts& texts, std::string_view key) {
    const auto found = texts.find(key);
    return found == texts.end() ? nullptr : &found->second;
}

// --- Reading ---

struct ReadyFile {
    std::vector<std::string> ready;
    void Fields(auto& f) { f("ready", ready); }
};

// Calls `read` with every entry of every table in a folder. A broken table is logged and left out.
void ReadFolder(const std::string& folder, const std::function<void(const std::string& key, Json::Value entry)>& read) {
    for (const std::string& name : Assets::List(folder, ".json")) {
        const auto text = Assets::LoadText(folder + "/" + name);
        Json json;
        std::string error;
        if (!text) continue;
        if (!json.Parse(*text, error)) {
            Log::Error("[Loc] {}/{}.json 파싱 실패: {}", folder, name, error);
            continue;
        }
        const Json::Value entries = json.Root().Find("entries");
        for (int i = 0; entries.IsArray() && i < entries.Size(); ++i) {
            std::string key;
            if (entries.At(i).IsObject() && entries.At(i).Find("key").Get(key) && !key.empty()) read(key, entries.At(i));
        }
    }
}

void Load(std::string_view code) {
    auto loaded = std::make_unique<Tables>();
    loaded->lang = Loc::Info(code) ? code : "en";
    loaded->korean.reserve(4096);
    loaded->english.reserve(4096);
    std::string text;
    ReadFolder("Localization", [&](const std::string& key, Json::Value entry) {
        if (entry.Find("ko").Get(text)) loaded->korean[key] = text;
        if (entry.Find("en").Get(text) && !text.empty()) loaded->english[key] = text;
    });
    if (loaded->lang != "ko" && loaded->lang != "en")
        ReadFolder("Translations/" + loaded->lang, [&](const std::string& key, Json::Value entry) {
            if (entry.Find("text").Get(text) && !text.empty()) loaded->translated[key] = text;
        });
    loaded->phone = Platform::IsMobile();
    if (loaded->phone)
        for (const auto& [key, value] : loaded->Active())
            if (key.ends_with(MobileSuffix) && key.size() > MobileSuffix.size() && !value.empty())
                loaded->mobile[key.substr(0, key.size() - MobileSuffix.size())] = value;
    tables = std::move(loaded);
    ++version;
    Loc::Changed();
}

// --- Choosing the language ---

std::string Detect() {
    const auto& can = Loc::Languages();
    const auto offers = [&](std::string_view code) { return std::ranges::find(can, code) != can.end(); };
    if (std::string saved = Preferences::GetText(LanguageKey); !saved.empty() && offers(saved)) return saved;
    // English in the store says nothing: it is the store's own default.
    for (const std::string& name : Store::Languages())
        for (const auto& info : Table)
            if (info.store == name && offers(info.code)) {
                if (info.code != "en") return std::string(info.code);
                break;
            }
    if (const std::string& device = Device::Profile().language; !device.empty())
        for (const auto& info : Table)
            if (info.device == device && offers(info.code)) return std::string(info.code);
    return "en";
}

const Tables& Loaded() {
    if (!tables) Load(Detect());
    return *tables;
}

} // namespace

std::span<const Loc::LangInfo> Loc::All() { return Table; }

const Loc::LangInfo* Loc::Info(std::string_view code) {
    const auto found = std::ranges::find(Table, code, &LangInfo::code);
    return found == Table.end() ? nullptr : &*found;
}

std::string_view Loc::NativeName(std::string_view code) {
    const LangInfo* info = Info(code);
    return info ? info->native : code;
}

bool Loc::IsReady(std::string_view code) {
    if (code == "ko" || code == "en") return true;
    if (!readyKnown) {
        readyKnown = true;
        ReadyFile file;
        std::string error;
        if (const auto text = Assets::LoadText("Translations/languages"); text && !ReadRecord(*text, file, error))
            Log::Error("[Loc] Translations/languages.json 파싱 실패: {}", error);
        ready = std::move(file.ready);
        for (const std::string& offer : ready)
            if (!Info(offer)) Log::Warning("[Loc] languages.json의 '{}'이 Loc.cpp의 표에 없다 — 고를 수 없다.", offer);
    }
    return std::ranges::find(ready, code) != ready.end();
}

const std::vector<std::string>& Loc::Languages() {
    if (offered.empty())
        for (const LangInfo& info : Table)
            if (IsReady(info.code)) offered.emplace_back(info.code);
    return offered;
}

const std::string& Loc::Lang() { return Loaded().lang; }
bool Loc::IsKorean() { return Lang() == "ko"; }
const Loc::LangInfo& Loc::Current() { return *Info(Lang()); }

void Loc::SetLanguage(std::string_view code) {
    if (!Info(code)) return Log::Warning("[Loc] 모르는 언어 '{}'.", code);
    Preferences::SetText(LanguageKey, code);
    Preferences::Flush();
    if (!tables || tables->lang != code) Load(code);
}

void Loc::Reload() {
    if (tables) Load(std::string(tables->lang));
}

int Loc::Version() {
    Loaded();
    return version;
}

// --- Texts ---

const std::string& Loc::T(std::string_view key) {
    const Tables& t = Loaded();
    for (const Texts* texts : {&t.mobile, &t.Active(), &t.english, &t.korean})
        if (const std::string* text = Find(*texts, key)) return *text;
    if (const std::string* known = Find(t.unknown, key)) return *known;
    return tables->unknown.emplace(key, key).first->second;
}

Text::Argument Loc::Argument(float value) {
    // The double that is written with the fewest digits among those that the float stands for.
    for (double scale = 1; scale <= 1e6; scale *= 10)
        if (const double shorter = Round(double(value) * scale) / scale; float(shorter) == value) return shorter;
    return double(value);
}

std::string Loc::Format(std::string_view key, std::initializer_list<Text::Argument> arguments) {
    const std::string& form = T(key);
    if (auto text = Text::Format(form, {arguments.begin(), arguments.size()})) return std::move(*text);
    if (warned.emplace("fmt:" + std::string(key)).second)
        Log::Warning("[Loc] '{}'의 서식이 인자 {}개와 안 맞는다: \"{}\" — 표의 {{n}} 자리를 확인할 것.", key, arguments.size(), form);
    return form;
}

std::string Loc::PluralKey(std::string_view key, double n) {
    std::string form = std::string(key) + (std::abs(n - 1) < 1e-9 ? ".one" : ".other");
    const Tables& t = Loaded();
    return Find(t.Active(), form) || Find(t.english, form) || Find(t.korean, form) ? form : std::string(key);
}

std::string Loc::D(std::string_view key, std::string_view korean) {
    const Tables& t = Loaded();
    if (t.lang != "ko")
        for (const Texts* texts : {&t.Active(), &t.english})
            if (const std::string* text = Find(*texts, key); text && !text->empty()) return *text;
    return std::string(korean);
}

bool Loc::Has(std::string_view key) {
    const Tables& t = Loaded();
    return Find(t.english, key) || Find(t.korean, key);
}

bool Loc::MobileText() { return Loaded().phone; }
const std::string* Loc::FindMobile(std::string_view key) { return Find(Loaded().mobile, key); }

std::vector<std::string> Loc::TextsWithPrefix(std::string_view prefix) {
    const Tables& t = Loaded();
    std::vector<std::string> texts;
    for (const auto& [key, text] : t.lang == "ko" ? t.korean : t.english) {
        if (!key.starts_with(prefix) || (!t.phone && key.ends_with(MobileSuffix))) continue;
        const std::string* active = Find(t.Active(), key);
        texts.push_back(active ? *active : text);
    }
    return texts;
}

void Loc::ResetStatics() {
    tables = nullptr;
    ready.clear();
    offered.clear();
    readyKnown = false;
    warned.clear();
}

} // namespace Marrowvane
