#pragma once
// Looks at every window of the game as players of every language, letter size and screen see it, with the longest contents
// that can occur, and tells what nobody should see: texts that are cut, leave their plate or lie on others, words that go on in
// the next line, a last line that says nothing, foreign decimal signs, buttons that are covered in part, pictures that are
// stretched or end before the screen does.
//
// Lists say what is looked at: screens (Sweep.cpp), checks (SweepChecks.cpp) and views, which stand around the field
// (SweepViews.cpp), in windows (SweepWindows.cpp), fill the screen (SweepScenes.cpp), or only speak (SweepWords.cpp).

#include "engine/canvas/Stage.h"
#include "engine/device/Device.h"
#include "Engine.h"

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

struct SaveData;

// One device with its settings.
struct SweepScreen {
    DeviceForm form;
    int width, height;
    float density;
    std::array<int, 4> insets{};  // left, bottom, right, top
    std::string Name() const;
};

class Sweep;

// Something that the game shows. `show` opens it and calls Look for each of its contents.
struct SweepView {
    std::string_view name;
    void (*show)(Sweep& sweep);
    // Overlaps on purpose, by the nodes' names (with a dot at the end: their beginnings): windows that may lie on what isn't
    // theirs, and what may leave its plate.
    std::vector<std::string_view> over{}, free{};
    enum Where { Everywhere, Phones, Desktops } where = Everywhere;
    // What closes or goes its own way when the screen changes.
    std::vector<std::string_view> passing{};
};

// The lists of views, one for each of their files.
struct SweepViews {
    static std::vector<SweepView> OfRuns(), OfWindows(), OfScenes(), OfWords();
};

struct SweepFinding {
    std::string fault;  // "cut off: Grade 6"
    std::string node;   // its path
    std::string where;  // view, contents, screen, language
    Rect place;         // on the screen
};

struct SweepPlace { Rect at; std::string text; };  // of a picture: none
using SweepPlaces = std::map<std::string, SweepPlace>;  // by path

class Sweep {
public:
    // The program's option: "relics fr 2400x1080". Each word names views, a language, a screen or a style of letters; of what
    // no word names, everything is looked at. "resized" changes the screen in the middle of each view, and compares. A word
    // with a slash is the folder for pictures of the findings; with "shots" of all that is looked at.
    static int Tell(std::string_view selection);

    static const std::vector<SweepScreen>& Screens();
    static const std::vector<SweepView>& Views();

    // Empty, or the word that names nothing.
    std::string Choose(std::string_view selection);
    const std::vector<SweepFinding>& Run();
    std::function<void(const SweepFinding& finding)> onFinding;

    // For the views.
    void Open(std::string_view scene, const SaveData& save);  // the game's scene with this save, or another scene
    void OpenGame();  // a run in which everything is owned
    static const SaveData& Everything();  // the save of somebody who has all there is (SweepSave.cpp)
    static void Rest(double seconds);  // the field stands still
    static void Play(double seconds);
    static void Press(std::string_view what);       // the button that says so or has this name
    static void PressAt(Vec2 screen);
    static void Press();  // where the pointer is
    void Look(std::string_view contents = {});      // now
    bool Phone() const { return screen->form != DeviceForm::Desktop; }

private:
    struct Style { std::string_view name; int textStep; std::optional<bool> readable; };
    static std::vector<Style> StylesOf(const SweepScreen& screen, const std::string& language);
    void Dress(const Style& style);
    void TakePicture(std::string_view contents);
    void LookResized(std::string_view contents);
    void Report(std::vector<SweepFinding> found, std::string_view contents);

    std::vector<const SweepView*> views;
    std::vector<const SweepScreen*> screens;
    std::vector<std::string> languages, styles;
    std::string pictures;  // folder; empty: none
    bool pictureAll = false;

    const SweepView* view = nullptr;
    const SweepScreen* screen = nullptr;
    std::string language, style;
    std::set<std::string> told;  // in this view

    // The same view twice: built for the screen, and built for another one that then became it.
    bool resized = false;
    const SweepScreen* builtFor = nullptr;  // none: this one
    struct Seen { SweepPlaces places; std::set<std::string> faults; };
    std::vector<Seen> seen;                 // at each look, as built for the screen
    std::size_t looks = 0;

    std::vector<SweepFinding> findings;
};

// Where texts and buttons stand now, and grounds that fill most of the screen.
SweepPlaces PlacesNow(const SweepView& view);
std::vector<SweepFinding> ComparePlaces(const SweepPlaces& wanted, const SweepPlaces& seen);

// All that can be seen now and what is wrong with it (SweepChecks.cpp).
std::vector<SweepFinding> CheckScreen(const SweepView& view);

} // namespace Marrowvane
