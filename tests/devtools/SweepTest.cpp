// What the sweep sees, and a part of it that is quick enough for every run.

#include "devtools/sweep/Sweep.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/core/Frame.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "text/Loc.h"

#include <algorithm>

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace Marrowvane {
namespace {

// Checks the sweep from both ends: that CheckScreen names each kind of fault, and that real
// screens have none. Every row of Faults builds one small scene in two forms, which usually differ
// in a single position, size or text. The test sets up a bare panel, lets the row fill it through
// Bench, steps the frame and compares all findings with the row's text. The last test runs the
// sweep itself over chosen screens, sizes and languages.
TEST(Sweep, KnowsItsWords) {
    EXPECT_EQ(Sweep().Choose("all"), "");
    EXPECT_EQ(Sweep().Choose("shop fr 2400x1080 huge"), "");
    // Choose answers with the word it doesn't know, and with nothing when it knows them all.
    EXPECT_EQ(Sweep().Choose("shop klingon"), "klingon");
}

// Each fault beside its harmless twin, on a panel of 600 by 400 units in the middle.
struct Bench {
    // Bench only refers to the nodes of the current scene, so it is made anew for each build and
    // must not be kept beyond it.
    Node& canvas;
    Node& panel;
    // The position counts from the middle of the parent. On a panel 400 high, y = 190 puts the
    // word across the upper frame at 200, while 170 keeps it inside.
    Label& Word(Node& parent, std::string_view text, Vec2 at) const {
        Label* word = UiKit::MakeText(&parent, text, TextRole::Small, TextAnchor::MiddleCenter, Color::White());
        word->GetNode().SetAnchoredPosition(at);
        return *word;
    }
    // The height is fixed and wrapping is on, so the width alone decides where the lines break.
    void Lines(std::string_view text, float width) const {
        Label& lines = Word(panel, text, {});
        lines.SetWrap(true);
        lines.GetNode().SetSizeDelta({width, 150});
    }
    // Rows that need no more than a plain rectangle pass null as the sprite; size and colour are
    // then all that matters.
    Node& Picture(Node& parent, Sprite* sprite, Vec2 at, Vec2 size, Color color = Color::White()) const {
        Image* image = UiKit::MakeImage(&parent, "Picture", sprite, color);
        image->GetNode().SetSizeDelta(size);
        image->GetNode().SetAnchoredPosition(at);
        return image->GetNode();
    }
};

// The fault is the whole expected text, not a part of it, so a change to the wording in the sweep
// has to be made here too. The builders capture nothing, which lets them be kept as plain function
// pointers.
constexpr struct {
    const char* fault;  // how it is told
    void (*build)(const Bench& on, bool wrong);
} Faults[] = {
    {"on the frame of Panel: Jam", [](const Bench& on, bool wrong) { on.Word(on.canvas, "Jam", {0, wrong ? 190.f : 170.f}); }},
    {"on the frame of Panel: Jam", [](const Bench& on, bool wrong) { on.Word(on.canvas, "Jam", {wrong ? -300.f : -500.f, 0}); }},
    {"a picture on the frame of Panel", [](const Bench& on, bool wrong) { on.Picture(on.panel, PixelSprites::Cross(), {wrong ? 290.f : 260.f, 0}, {21, 21}); }},
    {"leaves \"Picture\": Strawberry", [](const Bench& on, bool wrong) { on.Word(on.Picture(on.panel, nullptr, {}, {wrong ? 60.f : 300.f, 60}, Color{0.5f, 0.5f, 0.5f}), "Strawberry", {}); }},
    {"shortened: Straw...", [](const Bench& on, bool wrong) { on.Word(on.panel, wrong ? "Straw..." : "Straw", {}); }},
    {"cut off: Strawberry", [](const Bench& on, bool wrong) {
        // The same sizes as in the row that leaves its picture, but here a RectClip cuts the word
        // at the edge, and so the fault has another name.
        Node& window = on.Picture(on.panel, nullptr, {}, {wrong ? 60.f : 300.f, 60}, Color::Clear());
        window.Add<RectClip>();
        on.Word(window, "Strawberry", {});
    }},
    {"on another text: Fork | Jam", [](const Bench& on, bool wrong) {
        // The order matters to the text: the word added later, Fork, is named first.
        on.Word(on.panel, "Jam", {});
        on.Word(on.panel, "Fork", {wrong ? 10.f : 150.f, 0});
    }},
    {"hidden in part by Picture: Strawberry", [](const Bench& on, bool wrong) {
        // The word comes first so that the picture lies over it. At 50 the picture covers x from
        // 20 to 80 and hides the end of the word; at 250 it begins at 220, well past it.
        on.Word(on.panel, "Strawberry", {});
        on.Picture(on.panel, nullptr, {wrong ? 50.f : 250.f, 0}, {60, 60});
    }},
    {"cuts a word: Strawberries", [](const Bench& on, bool wrong) { on.Lines("Strawberries", wrong ? 60 : 300); }},
    {"ends in a lonely line: 果物", [](const Bench& on, bool wrong) { on.Lines("果物", wrong ? 40 : 90); }},
    {"ends in a lonely line: Strawberry of", [](const Bench& on, bool wrong) { on.Lines("Strawberry of", wrong ? 200 : 300); }},
    {"a comma for the decimal point: ×1,5", [](const Bench& on, bool wrong) { on.Word(on.panel, wrong ? "×1,5" : "×1.5, 1,500", {}); }},
    {"a number may lose its unit: 20 с, 5 сыров", [](const Bench& on, bool wrong) {
        // The unit is a Russian one, so the language has to fit; the test sets it back after each
        // case. A no-break space ties the number to its unit in the harmless twin. "5 сыров" has a
        // plain space in both and must not be reported.
        Loc::SetLanguage("ru");
        on.Word(on.panel, wrong ? "20 с, 5 сыров" : "20\u00A0с, 5 сыров", {});
    }},
    {"across the edge of Picture: 100%", [](const Bench& on, bool wrong) {
        // The picture ends at x = 100. A text centred on 110 lies across that edge, one centred on
        // 150 is clear of it.
        on.Picture(on.panel, nullptr, {}, {200, 15});
        on.Word(on.panel, "100%", {wrong ? 110.f : 150.f, 0});
    }},
    {"a button is covered in part by Picture", [](const Bench& on, bool wrong) {
        // The button reaches from -100 to 100. The picture covers 40 to 120 when wrong and 110 to
        // 190 when not, and it takes pointers, so it would catch presses meant for the button.
        Node& button = UiKit::MakeButton(&on.panel, {}, {}, UiKit::ButtonKind::Primary)->GetNode();
        button.SetSizeDelta({200, 60});
        on.Picture(on.panel, nullptr, {wrong ? 80.f : 150.f, 0}, {80, 60}).Get<Image>()->takesPointers = true;
    }},
    {"stretched 6.00 by 3.00", [](const Bench& on, bool wrong) {
        // The size is a multiple of the sprite's own texels, so the fault's two numbers are the
        // scales across and down. Three by three is enlarged as well, but evenly, and passes.
        const Vec2 texels = PixelSprites::Cross()->PixelRect().Size();
        on.Picture(on.panel, PixelSprites::Cross(), {}, {texels.x * (wrong ? 6.f : 3.f), texels.y * 3});
    }},
    {"ends before the screen does", [](const Bench& on, bool wrong) {
        // The ground stops 40 units short of one edge. It goes to the back, or it would cover the
        // panel and bring findings of its own.
        Node& ground = on.Picture(on.canvas, nullptr, {}, {});
        ground.Stretch(0, wrong ? 40.f : 0, 0, 0);
        ground.MoveToBack();
    }},
};

TEST(Sweep, SeesWhatIsWrong) {
    for (const auto& [fault, build] : Faults)
        for (const bool wrong : {false, true}) {
            Frame::Restart();
            Node& canvas = Canvas::Make("Canvas", 0)->GetNode();
            Node* panel = UiKit::MakePanel(&canvas, "Panel", 600, {}, 0);
            // Both would lay the panel out by its content; switched off, they leave the size of
            // 600 by 400 and the positions given by the rows alone.
            panel->Get<FitToContent>()->SetEnabled(false);
            panel->Get<LinearLayout>()->SetEnabled(false);
            panel->SetSizeDelta({600, 400});
            build({canvas, *panel}, wrong);
            Frame::Step(0.1);
            Frame::Step(0.1);
            std::string found;
            // All findings are joined, so a second, unexpected one fails the case just as a
            // missing one does. The harmless twin must give an empty text.
            for (const SweepFinding& one : CheckScreen({})) found += one.fault + "\n";
            // Back to English whatever the row did, before the next row is built.
            Loc::SetLanguage("en");
            EXPECT_EQ(found, wrong ? std::string(fault) + "\n" : "") << fault;
        }
    // The last scene must not stay behind for other tests.
    Frame::Restart();
}

// All languages on the tightest phone; elsewhere those with the longest words and the widest letters.
TEST(Sweep, FindsNothingThatNoPlayerShouldSee) {
    // Each text is a sweep of its own. Where no language is named, all are meant, so the first one
    // is the broadest.
    for (const char* part : {"shop prices newcomer locks contribution door framerate title slots languages normal 2340x1080",
                             "shop prices newcomer locks contribution door framerate title slots languages normal 1280x1024 de fr ru ja",
                             "cards normal 1280x1024",
                             "menu settings record boontips normal huge 1600x720 1280x1024 de ru ja"}) {
        Sweep sweep;
        // A word that isn't known ends the test here, since a sweep over the wrong screens would
        // prove nothing.
        ASSERT_EQ(sweep.Choose(part), "");
        // Every finding is a failure of its own and the loop goes on, so one run lists them all.
        for (const SweepFinding& finding : sweep.Run()) ADD_FAILURE() << finding.where << ": " << finding.fault << " (" << finding.node << ")";
    }
}

} // namespace
} // namespace Marrowvane
