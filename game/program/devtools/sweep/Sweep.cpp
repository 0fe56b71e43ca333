/*
 * Shows the game's views on chosen screens, in chosen languages and letter styles, and collects
 * what the checks find wrong with them. For each combination the game is restarted, and the view's
 * own function then opens scenes, presses buttons and calls Look, which checks the current state.
 * Findings pass through one place that drops repeats, notes where they occurred and takes pictures
 * if wanted. When resizing is asked for, each view is shown twice and its looks are paired by
 * number, so a view must go through the same looks both times. The current screen, language, style
 * and view are shared state that Run sets before a view is shown.
 */
#include "devtools/sweep/Sweep.h"

#include "engine/core/Files.h"
#include "engine/core/Frame.h"
#include "engine/core/Jobs.h"
#include "engine/core/Preferences.h"
#include "engine/core/Random.h"
#include "engine/core/Records.h"
#include "engine/core/Scene.h"
#include "engine/core/Text.h"
#include "engine/device/Input.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Window.h"
#include "persistence/SaveData.h"
#include "persistence/SaveSlots.h"
#include "persistence/SaveStore.h"
#include "text/Loc.h"
#include "text/UiFonts.h"

#include <algorithm>
#include <cstdio>
#include <set>

#include <fmt/format.h>

namespace Marrowvane {
namespace {

// The position of a name is its text step, which StylesOf relies on. The suffixes are added only
// for languages with a choice of fonts.
constexpr std::string_view StyleNames[] = {"normal", "large", "huge"}, SmoothSuffix = "+smooth", PixelSuffix = "+pixel";

} // namespace

const std::vector<SweepScreen>& Sweep::Screens() {
    using enum DeviceForm;
    // Pointers to these entries are kept and compared, so the list must stay where it is. Each
    // form of device needs at least two entries, because resizing looks for another screen of the
    // same form and uses it without asking whether there is one.
    static const std::vector<SweepScreen> screens{
        {Phone, 2400, 1080, 400}, {Phone, 2340, 1080, 400, {132, 63, 132, 0}}, {Phone, 1600, 720, 270},
        {Phone, 2208, 1768, 370}, {Phone, 2440, 2268, 400},  // unfolded
        {Tablet, 2048, 1536, 264}, {Tablet, 2560, 1600, 280},
        {Desktop, 1920, 1080, 96}, {Desktop, 1280, 720, 96}, {Desktop, 1280, 800, 96}, {Desktop, 1280, 1024, 96},
        {Desktop, 3440, 1440, 96}, {Desktop, 3840, 2160, 96},
    };
    return screens;
}

std::string SweepScreen::Name() const { return fmt::format("{}x{}", width, height); }

// --- Choosing ---

std::string Sweep::Choose(std::string_view selection) {
    const auto& offered = Loc::Languages();
    for (const std::string_view word : Text::Split(selection, ' ')) {
        if (word.empty() || word == "all") continue;
        const bool language = std::ranges::find(offered, word) != offered.end();  // "en" is no ending
        bool known = language;
        if (language) languages.emplace_back(word);
        // Views are matched by the beginning of their names, so one word can choose several. Apart
        // from languages, which rule out views, the tests don't exclude each other.
        for (const SweepView& one : Views())
            if (!language && one.name.starts_with(word)) {
                views.push_back(&one);
                known = true;
            }
        // "phones" includes the tablets: it takes whatever is no desktop.
        for (const SweepScreen& one : Screens())
            if (one.Name() == word || (word == "phones" && one.form != DeviceForm::Desktop) || (word == "desktops" && one.form == DeviceForm::Desktop)) {
                screens.push_back(&one);
                known = true;
            }
        // Only the part before the plus sign is tested, but the whole word is kept: "large+smooth"
        // means one font, "large" either.
        if (std::ranges::find(StyleNames, word.substr(0, word.find('+'))) != std::end(StyleNames)) {
            styles.emplace_back(word);
            known = true;
        }
        if (word == "shots") pictureAll = known = true;
        if (word == "resized") resized = known = true;
        if (word.find('/') != word.npos) {
            pictures = Files::FullPath(std::string(word));
            known = true;
        }
        if (!known) return std::string(word);
    }
    // Styles are not filled up here: which of them exist depends on screen and language, and Run
    // takes an empty list as all of them.
    if (views.empty()) for (const SweepView& one : Views()) views.push_back(&one);
    if (screens.empty()) for (const SweepScreen& one : Screens()) screens.push_back(&one);
    if (languages.empty()) languages = offered;
    return {};
}

// Larger letters exist on phones, and a choice of fonts in some languages.
std::vector<Sweep::Style> Sweep::StylesOf(const SweepScreen& screen, const std::string& language) {
    std::vector<Style> all;
    // The language must be one that Loc knows, as its entry is used unasked.
    const bool choice = !Loc::Info(language)->readableGroup.empty();
    // A phone or tablet has 3 styles, or 6 where fonts can be chosen; a desktop has 1 or 2.
    // Without a choice the font stays unset, which is not the same as false.
    for (int step = 0; step < (screen.form == DeviceForm::Desktop ? 1 : 3); ++step) {
        all.push_back({StyleNames[step], step, choice ? std::optional(false) : std::nullopt});
        if (choice) all.push_back({StyleNames[step], step, true});
    }
    return all;
}

// --- Going through all of it ---

static void UseScreen(const SweepScreen& screen) {
    DeviceProfile profile = DeviceProfile::Of(screen.form);
    profile.width = screen.width;
    profile.height = screen.height;
    profile.density = screen.density;
    profile.modes = {{screen.width, screen.height, 60}};
    const auto [left, bottom, right, top] = screen.insets;
    // Insets are distances from the edges, and the rectangle wants positions: 132, 63, 132, 0 on
    // 2340 by 1080 gives the edges 132, 63, 2208, 1080. Without insets the area of the default
    // profile stays.
    if (left + bottom + right + top > 0) {
        profile.safeArea = Rect::FromEdges(float(left), float(bottom), float(screen.width - right), float(screen.height - top));
    }
    Device::EditProfile() = profile;
}

// Puts the game into the same starting state for each showing. The screen is set before the
// restart, so the game starts on it, and the language after the preferences are deleted. Equal
// chance and a look count from 0 make the two showings of a resized view comparable.
void Sweep::Dress(const Style& with) {
    UseScreen(builtFor ? *builtFor : *screen);
    looks = 0;
    Frame::Restart();
    Preferences::DeleteAll();
    Random::Seed(1);
    Loc::SetLanguage(language);
    UiFonts::QaTextStep = with.textStep;
    UiFonts::SetQaReadable(with.readable);
}

const std::vector<SweepFinding>& Sweep::Run() {
    const DeviceProfile before = Device::Profile();
    Everything();  // starts the game anew for itself
    for (const SweepScreen* oneScreen : screens)
        for (const std::string& oneLanguage : languages)
            for (const Style& oneStyle : StylesOf(*oneScreen, oneLanguage)) {
                screen = oneScreen;
                language = oneLanguage;
                // For example "huge", "huge+smooth" or "huge+pixel", the form in which a chosen
                // style is compared below.
                style = std::string(oneStyle.name) + std::string(!oneStyle.readable ? "" : *oneStyle.readable ? SmoothSuffix : PixelSuffix);
                if (!styles.empty() && std::ranges::none_of(styles, [&](const std::string& wanted) { return style == wanted || oneStyle.name == wanted; })) {
                    continue;
                }
                for (const SweepView* one : views) {
                    // Phone() holds for tablets as well, so they skip the views meant for
                    // desktops.
                    if (one->where == (Phone() ? SweepView::Desktops : SweepView::Phones)) continue;
                    view = one;
                    told.clear();
                    // The first showing is built for the screen itself and fills the list of looks
                    // that the second one is compared with. Both must be reset for each view.
                    builtFor = nullptr;
                    seen.clear();
                    Dress(oneStyle);
                    one->show(*this);
                    if (!resized) continue;
                    // The first other screen of this form in the list: 2340x1080 for 2400x1080,
                    // and 2400x1080 for the other phones.
                    builtFor = &*std::ranges::find_if(Screens(), [&](const SweepScreen& other) { return other.form == screen->form && &other != screen; });
                    Dress(oneStyle);
                    one->show(*this);
                }
            }
    // These overrides outlast a restart of the loop's making, so they are taken back by hand.
    UiFonts::QaTextStep.reset();
    UiFonts::SetQaReadable({});
    Device::EditProfile() = before;
    Frame::Restart();
    return findings;
}

// --- For the views ---

void Sweep::Open(std::string_view scene, const SaveData& save) {
    std::string text;
    WriteRecord(text, save);
    // The save has to be in the store before the scene is loaded.
    SaveStore::Set(SaveSlots::CurrentKey(), text);
    Scenes::Load(scene);
    Play(0.3);
}

void Sweep::OpenGame() { Open("SampleScene", Everything()); }

void Sweep::Play(double seconds) {
    // Whole steps only, so the time is rounded up: 0.07 seconds become two steps, 0.1 in all.
    for (; seconds > 0; seconds -= 0.05) Frame::Step(0.05);
}

void Sweep::Rest(double seconds) {
    // The first argument of Step is 0, so the field gets no time while the 0.05 goes in as the
    // second.
    for (; seconds > 0; seconds -= 0.05) Frame::Step(0, 0.05);
}

void Sweep::Press(std::string_view what) {
    std::optional<Vec2> at;
    Stage::ForVisible([&](const Stage::Sight& sight) {
        const bool says = sight.graphic.Is<Label>() && static_cast<Label&>(sight.graphic).GetText() == what;
        // The search doesn't stop at a match, so the last visible one wins. The centre is that of
        // the part in sight.
        if (says || sight.graphic.GetNode().name == what) at = sight.seen.Centre();
    });
    // Nothing is pressed then, and the view goes on with whatever is shown.
    if (!at) return Log::Error("[Sweep] nothing says \"{}\"", what);
    PressAt(*at);
}

void Sweep::PressAt(Vec2 screen) {
    Input::Feed::MoveMouse(screen);
    Press();
}

void Sweep::Press() {
    for (const bool down : {true, false}) {
        // A step before each change: the first takes in a moved pointer, the second the button
        // going down. The release is taken in by the rest that follows.
        Frame::Step(0, 0.02);
        Input::Feed::Button(0, down);
    }
    Rest(0.1);
}

void Sweep::Look(std::string_view contents) {
    // Lets the canvas catch up with what the view did just before, ahead of any check.
    Frame::Step(0, 0.02);
    ++looks;
    if (resized) LookResized(contents);
    else Report(CheckScreen(*view), contents);
}

// A screen that was another one becomes the one that was asked for, and afterwards what it was. Both times take as long, so
// that whatever moves has come equally far.
void Sweep::LookResized(std::string_view contents) {
    constexpr double UntilAllFollowed = 1.2;
    const auto name = [](const SweepFinding& finding) { return finding.node + finding.fault; };
    UseScreen(*screen);
    Rest(UntilAllFollowed);
    std::vector<SweepFinding> faults = CheckScreen(*view);
    // The first showing only records. Its faults are not reported, as they don't come from the
    // change of screen.
    if (!builtFor) {
        Seen& now = seen.emplace_back(PlacesNow(*view));
        for (const SweepFinding& fault : faults) now.faults.insert(name(fault));
    } else if (looks <= seen.size()) {
        // Looks count from 1, hence the 1 less. A look without a counterpart in the first showing
        // is not compared.
        const Seen& wanted = seen[looks - 1];
        // What is also wrong when built for this screen is dropped, which leaves the faults that
        // the change brought; shifted places are added after that.
        std::erase_if(faults, [&](const SweepFinding& fault) { return wanted.faults.contains(name(fault)); });
        std::ranges::move(ComparePlaces(wanted.places, PlacesNow(*view)), std::back_inserter(faults));
        Report(std::move(faults), contents);
        // Back to the screen it was built for, so that the next look sees a change again.
        UseScreen(*builtFor);
    }
    Rest(0.5);
}

void Sweep::Report(std::vector<SweepFinding> found, std::string_view contents) {
    // What is wrong on every page of a window is told once.
    std::erase_if(found, [this](const SweepFinding& finding) { return !told.insert(finding.node + finding.fault).second; });
    for (SweepFinding& finding : found) {
        finding.where = fmt::format("{}{}{} {} {} {}", view->name, contents.empty() ? "" : "/", contents, screen->Name(), language, style);
        findings.push_back(finding);
        if (onFinding) onFinding(finding);
    }
    // Repeats are gone by now, so a look with nothing but known faults gets a picture only with
    // "shots".
    if (!pictures.empty() && (pictureAll || !found.empty())) TakePicture(contents);
}

void Sweep::TakePicture(std::string_view contents) {
    const std::string file = fmt::format("{}/{}-{:02}{}{}-{}-{}-{}.png", pictures, view->name, looks, contents.empty() ? "" : "-",
                                         contents, screen->Name(), language, style);
    // The name is captured by value, so the callback doesn't depend on this function's variables.
    // The tiny step after it lets the picture be drawn with hardly any movement.
    Picture::Capture([file](int width, int height, std::span<const Color32> pixels) { Picture::SavePng(file, width, height, pixels); });
    Frame::Step(0, 0.001);
}

// --- As a tool ---

int Sweep::Tell(std::string_view selection) {
    // Lives until Tell returns, and so spans the whole run, in which preferences are deleted and
    // saves written.
    const Files::OwnData data;
    Jobs::SetTasksAtOnce(true);
    Sweep sweep;
    if (const std::string unknown = sweep.Choose(selection); !unknown.empty()) {
        fmt::print(stderr, "\"{}\" is no view, language, screen or style. Views:", unknown);
        for (const SweepView& one : Views()) fmt::print(stderr, " {}", one.name);
        fmt::print(stderr, "\n");
        return -1;
    }
    // A window is opened only when there is a folder for pictures; otherwise the sweep goes on
    // without opening one.
    if (!sweep.pictures.empty()) {
        Files::MakeFolder(sweep.pictures);
        Window::Open("", 0, 0, false, true);
        Picture::DrawOnlyCaptures(true);
    }
    sweep.onFinding = [](const SweepFinding& finding) {  // at once: all of it takes long
        const auto& [fault, node, where, place] = finding;
        fmt::print("{}\n    {}\n    {} at {:.0f},{:.0f} {:.0f}x{:.0f}\n", where, fault, node, place.x, place.y, place.width, place.height);
        std::fflush(stdout);
    };
    const auto& findings = sweep.Run();
    fmt::print("{} findings\n", findings.size());
    // 1 tells of findings, 0 of none; an unknown word has already returned -1 above.
    return findings.empty() ? 0 : 1;
}

} // namespace Marrowvane
