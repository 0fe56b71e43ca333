/*
 * Turns the command line, and later single settings by name, into the device profile, the script
 * and data paths and the tool to run. Read first collects the options in `given`, then starts from
 * the phone profile and applies them in the order of the `options` table, whatever order they were
 * typed in. Set changes one option afterwards and uses the same list to repeat the others when the
 * form changes. Tools and switches have to be made known before Read, which looks arguments up
 * among them.
 */
#include "engine/device/Options.h"

#include "engine/core/Files.h"
#include "engine/core/Scene.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include <fmt/format.h>

namespace Engine::Options {
namespace {

std::string script, data, itself = "marrowvane";
std::vector<Switch> known;
std::vector<Tool> tools;
// Points into `tools`, and offering another tool may move that list. Null until Read meets a
// tool's name.
const Tool* chosen = nullptr;
std::string chosenValue;

// Reading values. Each answers false when the text isn't wholly what it should be.
bool Number(std::string_view text, float& out) {
    float value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(value)) return false;
    out = value;
    return true;
}
bool Whole(std::string_view text, int low, int high, int& out) {
    int value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size() || value < low || value > high) return false;
    out = value;
    return true;
}
// Both sides are read before either is written, so "2400x" leaves the profile's size untouched.
bool Size(std::string_view text, int& width, int& height) {
    auto parts = Text::Split(text, 'x');
    int w = 0, h = 0;
    if (parts.size() != 2 || !Whole(parts[0], 1, 16384, w) || !Whole(parts[1], 1, 16384, h)) return false;
    width = w;
    height = h;
    return true;
}
// Unlike the readers above, this one may leave `out` partly filled when it fails, so it needs a
// list of its own and not one in the profile.
bool Numbers(std::string_view text, std::vector<float>& out) {
    out.clear();
    for (auto part : Text::Split(text, ',')) {
        float value = 0;
        if (!Number(part, value) || value < 0) return false;
        out.push_back(value);
    }
    return true;
}

bool Form(std::string_view text, DeviceForm& out) {
    if (text == "phone") out = DeviceForm::Phone;
    else if (text == "tablet") out = DeviceForm::Tablet;
    else if (text == "desktop") out = DeviceForm::Desktop;
    else return false;
    return true;
}

// "zh_TW.UTF-8" is "zh-Hant", "no" is "nb", "pt_BR" and "pt-BR" are "pt"; "C" and "POSIX" are none.
std::string LanguageOf(std::string_view locale) {
    // The encoding goes first: "zh_TW.UTF-8" becomes "zh_TW", whose language is "zh" and whose
    // "TW" makes it "zh-Hant". A plain "zh" or "zh_CN" ends as "zh-Hans".
    locale = locale.substr(0, locale.find_first_of(".@"));
    const auto language = locale.substr(0, locale.find_first_of("_-"));
    if (language.size() < 2 || language.size() > 3) return {};
    if (language == "zh") {
        constexpr std::string_view Traditional[] = {"Hant", "TW", "HK", "MO"};
        return std::ranges::any_of(Traditional, [&](std::string_view part) { return locale.find(part) != locale.npos; }) ? "zh-Hant" : "zh-Hans";
    }
    if (language == "no" || language == "nn") return "nb";  // Norwegian by its other names
    return std::string(language);
}

// The language of the system's user. Their list of languages comes before the locale, unless that is "C".
std::string SystemLanguage() {
    const auto value = [](const char* variable) { return std::string_view(std::getenv(variable) ? std::getenv(variable) : ""); };
    // The first of these that is set and not empty decides, and the later ones aren't asked. With
    // LANG "fr_FR.UTF-8" and LANGUAGE "de:en" the answer is "de"; without LANGUAGE it is "fr".
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const std::string_view locale = value(variable);
        if (locale.empty()) continue;
        if (locale == "C" || locale == "POSIX") return {};
        const std::string_view wanted = value("LANGUAGE");
        const std::string first = LanguageOf(wanted.substr(0, wanted.find(':')));
        return first.empty() ? LanguageOf(locale) : first;
    }
    return {};
}

// The options, in the order of the help. Each one says itself what it wants.
struct Option {
    // An empty `value` marks an option that takes none; Read and Help both go by it. `wanted`
    // completes the sentence that refuses a bad value.
    std::string_view name, value, help, wanted;
    bool (*set)(std::string_view value, DeviceProfile& profile);
};
// The order matters beyond the help, since ApplyGiven follows it. The form replaces the whole
// profile and so has to be first, which Set relies on too; the screen has to come before insets
// and rates, which use its width and height.
const Option options[] = {
    {"profile", "FORM", "phone (the usual one), tablet or desktop", "phone, tablet or desktop",
     [](std::string_view v, DeviceProfile& p) {
         DeviceForm form;
         if (!Form(v, form)) return false;
         p = DeviceProfile::Of(form);
         return true;
     }},
    {"screen", "WxH", "the screen's size in pixels; without it, a phone's window is as large as the monitor allows", "a size such as 2400x1080",
     [](std::string_view v, DeviceProfile& p) {
         if (!Size(v, p.width, p.height)) return false;
         // The modes keep their rates and take the new size.
         for (auto& mode : p.modes) {
             mode.width = p.width;
             mode.height = p.height;
         }
         p.fitsMonitor = false;
         return true;
     }},
    {"density", "DPI", "dots per inch; 0 when the screen doesn't tell", "a number from 0 to 2000",
     [](std::string_view v, DeviceProfile& p) { float n; return Number(v, n) && n >= 0 && n <= 2000 && (p.density = n, true); }},
    {"insets", "L,B,R,T", "pixels at the edges that notch and corners take: left, bottom, right, top", "four numbers that leave some of the screen",
     [](std::string_view v, DeviceProfile& p) {
         std::vector<float> n;
         // Left and right together have to be less than the width, bottom and top less than the
         // height, so that some screen remains.
         if (!Numbers(v, n) || n.size() != 4 || n[0] + n[2] >= float(p.width) || n[1] + n[3] >= float(p.height)) return false;
         // The insets become edges: on 2400x1080, "100,0,50,20" gives left 100, bottom 0, right
         // 2350 and top 1060.
         p.safeArea = Rect::FromEdges(n[0], n[1], float(p.width) - n[2], float(p.height) - n[3]);
         return true;
     }},
    {"rates", "HZ,HZ", "the refresh rates of the screen, the present one first", "rates such as 60,120",
     [](std::string_view v, DeviceProfile& p) {
         std::vector<float> n;
         if (!Numbers(v, n) || std::ranges::min(n) <= 0) return false;
         // The list is replaced, not added to, and its modes take the size that the profile has by
         // now.
         p.modes.clear();
         for (float rate : n) p.modes.push_back({p.width, p.height, rate});
         return true;
     }},
    {"graphics", "NAME", "the name of the graphics processor", "a name", [](std::string_view v, DeviceProfile& p) { p.graphics = v; return true; }},
    {"model", "NAME", "the name of the device", "a name", [](std::string_view v, DeviceProfile& p) { p.model = v; return true; }},
    {"memory", "MB", "the memory; 0 is unknown", "a whole number of megabytes", [](std::string_view v, DeviceProfile& p) { return Whole(v, 0, 1 << 24, p.memoryMb); }},
    {"low-memory", "", "the system calls itself one with little memory", "", [](std::string_view, DeviceProfile& p) { return p.lowMemory = true; }},
    {"on-battery", "", "the device isn't charging", "", [](std::string_view, DeviceProfile& p) { p.charging = false; return true; }},
    {"vibrator", "", "the device can vibrate; its pulses are recorded", "", [](std::string_view, DeviceProfile& p) { return p.vibrator = true; }},
    {"language", "CODE", "the system's language, such as ko or zh-Hant", "a code such as ko or zh-Hant",
     [](std::string_view v, DeviceProfile& p) { p.language = LanguageOf(v); return !p.language.empty(); }},
    {"script", "FILE", "plays a scripted run without a display and ends", "a file", [](std::string_view v, DeviceProfile&) { script = v; return !v.empty(); }},
    {"data", "DIR", "the folder of saves and preferences", "a folder", [](std::string_view v, DeviceProfile&) { data = v; return !v.empty(); }},
};

const Option* Find(std::string_view name) {
    for (const Option& option : options)
        if (option.name == name) return &option;
    return nullptr;
}

const Tool* FindTool(std::string_view name) {
    for (const Tool& tool : tools)
        if (tool.name == name) return &tool;
    return nullptr;
}

std::string Help() {
    std::string text = fmt::format("Marrowvane: cutlery hops on fruit.\n\n  {} [options]\n\n", itself);
    auto line = [&](std::string_view dashes, std::string_view name, std::string_view value, std::string_view help) {
        // Name and value are padded to 24 columns so that the help texts line up; a longer one
        // pushes its help to the right.
        text += fmt::format("  {:<24}{}\n", fmt::format("{}{}{}{}", dashes, name, value.empty() ? "" : " ", value), help);
    };
    for (const Option& option : options) line("--", option.name, option.value, option.help);
    for (const Tool& tool : tools) line("--", tool.name, tool.value, tool.help);
    line("--", "version", "", "which version this is");
    line("--", "help", "", "this text; -h does the same");
    text += fmt::format("\nYour saves lie in {}\n", Files::DataFolder());
    if (!known.empty()) text += "\nFor developers:\n";
    // Switches get no dashes here because their names carry their own: Known compares them with
    // the argument as it was typed.
    for (const Switch& s : known) line("", s.name, s.value, s.help);
    return text;
}

// An empty answer means success, here and in ApplyGiven and Set. Otherwise it is a sentence such
// as: --density wants a number from 0 to 2000, not "abc".
std::string Apply(const Option& option, std::string_view value) {
    if (option.set(value, Device::EditProfile())) return {};
    return fmt::format("--{} wants {}, not \"{}\".", option.name, option.wanted, value);
}

// What was said of the device so far, by the command line and by a script.
struct Given { const Option* option; std::string value; };
std::vector<Given> given;

// In the options' own order: the form first, the size before what is measured in it.
std::string ApplyGiven() {
    // An option given twice is applied twice in the order given, so the later value wins, but both
    // have to be valid. The first refusal stops the rest, and what was applied before it stays.
    for (const Option& option : options)
        for (const Given& g : given)
            if (g.option == &option)
                if (auto wrong = Apply(option, g.value); !wrong.empty()) return wrong;
    return {};
}

// A switch and whether a value follows it; none when the game doesn't know it.
const Switch* Known(std::string_view name) {
    for (const Switch& s : known)
        if (Text::FoldCase(s.name) == Text::FoldCase(name)) return &s;
    return nullptr;
}

} // namespace

void CallItself(std::string name) { itself = std::move(name); }
const std::string& Script() { return script; }
const std::string& Data() { return data; }
void Offer(Tool tool) { tools.push_back(tool); }
bool ToolChosen() { return chosen; }
int RunTool() {
    // Needs a chosen tool, so ask ToolChosen first. A negative status means that the tool refused
    // its value, which becomes the message below and the status 2; others are passed on.
    const int status = chosen->run(chosenValue);
    if (status >= 0) return status;
    fmt::print(stderr, "--{} wants {}, not \"{}\". See {} --help.\n", chosen->name, chosen->wanted, chosenValue, itself);
    return 2;
}
void KnowSwitches(std::vector<Switch> switches) { known = std::move(switches); }

std::string Set(std::string_view name, std::string_view value) {
    const Option* option = Find(name);
    if (!option) return fmt::format("There is no option --{}.", name);
    // The new value takes the place of the old one, so a repeat by ApplyGiven doesn't bring the
    // old one back. After density 400, choosing the tablet form replaces the profile and then sets
    // 400 again.
    std::erase_if(given, [&](const Given& g) { return g.option == option; });
    given.push_back({option, std::string(value)});
    return option == options ? ApplyGiven() : Apply(*option, value);  // another form keeps what else was said of the device
}

Outcome Read(const std::vector<std::string>& arguments) {
    // The same 2 that RunTool answers for a refused value; help and version answer 0.
    auto refuse = [](std::string reason) { return Outcome{true, 2, reason + " See " + itself + " --help.\n"}; };
    script.clear();
    data.clear();
    chosen = nullptr;

    given.clear();
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        std::string_view argument = arguments[i];
        if (argument == "--help" || argument == "-h") return {true, 0, Help()};
        if (argument == "--version") return {true, 0, fmt::format("Marrowvane {}\n", Application::Version())};
        if (!argument.starts_with("--")) {
            if (!argument.starts_with('-')) return refuse(fmt::format("\"{}\" is no option.", argument));
            // Switches with one dash are stepped over and not stored. What matters is whether the
            // next argument belongs to them, or it would be refused as no option.
            const Switch* s = Known(argument);
            if (!s && !known.empty()) return refuse(fmt::format("There is no switch {}.", argument));
            // When no switches are known at all, a guess has to do: in "-speed 3" the 3 is skipped
            // as a value, in "-speed --vibrator" nothing is.
            bool takesValue = s ? !s->value.empty() : i + 1 < arguments.size() && !arguments[i + 1].starts_with('-');
            if (takesValue) ++i;
            continue;
        }
        argument.remove_prefix(2);
        auto equals = argument.find('=');
        const std::string_view name = argument.substr(0, equals);
        const Option* option = Find(name);
        const Tool* tool = option ? nullptr : FindTool(name);
        if (!option && !tool) return refuse(fmt::format("There is no option --{}.", name));
        const bool takesValue = !(option ? option->value : tool->value).empty();
        std::string_view value;
        if (equals != argument.npos) value = argument.substr(equals + 1);
        else if (takesValue) {
            // Without "=" the next argument is the value, even if it starts with a dash.
            if (++i == arguments.size()) return refuse(fmt::format("--{} wants {}.", name, option ? option->wanted : tool->wanted));
            value = arguments[i];
        }
        // "--vibrator=1" is refused, while "--vibrator=" passes as having no value.
        if (!takesValue && !value.empty()) return refuse(fmt::format("--{} takes no value.", name));
        if (option) {
            given.push_back({option, std::string(value)});
        } else {
            chosen = tool;
            chosenValue = value;
        }
    }

    // Nothing has touched the profile up to here, so an argument refused in the loop leaves it as
    // it was. Starting from the phone form keeps settings of an earlier Read from lasting.
    Device::EditProfile() = DeviceProfile::Of(DeviceForm::Phone);
    if (auto wrong = ApplyGiven(); !wrong.empty()) return refuse(wrong);
    // A scripted run doesn't depend on who started it.
    if (script.empty() && Device::Profile().language.empty()) Device::EditProfile().language = SystemLanguage();
    return {};
}

} // namespace Engine::Options
