#pragma once

#include <array>

namespace Marrowvane {

// What is going on, asked in one place: whoever waits, hides or falls silent for a window or a ceremony asks here and needn't
// know it. A new one gets a word below, and answers for it in Startup.cpp.
class Moment {
public:
    enum What {
        Tree, Relics, Pause,  // windows over the field; the last two may also lie over the tree
        Card,                 // of a node of the tree
        StoryPicture, TestRoom, BootLogo, StartScreen, Curtain, CurtainClosed,  // the logo is one of the start's screens
        Ascension, AscensionCovers,        // its ceremony; and until what follows may be seen
        Transcend, TranscendCovers, Goal,  // the way into the void; and while it fills the screen; and when a door's cycle ends
        VoidHushesSounds, VoidHushesMusic,
        Ending, EndingMusic,
        Void, Minimised,  // the void lies there, and one looks around; and the window shows nothing at all
        Lesson, BeforeFirstHop, PotFramed,  // the first lesson: it is there at all; nothing has hopped yet; it frames the pot
        Count
    };
    using Question = bool (*)();

    static bool Is(What what) { return questions[what] && questions[what](); }
    static void Answer(What what, Question question) { questions[what] = question; }

    static bool OverTree() { return Is(Relics) || Is(Pause); }
    static bool Window() { return Is(Tree) || OverTree(); }
    // Whether the player is leaving the field.
    static bool Leaving() { return Is(Ascension) || Is(Transcend) || Is(Goal) || Is(Ending) || Is(Curtain); }
    // Whether the field can't be seen, or nobody may look at it now.
    static bool Covered() { return Window() || Is(StoryPicture) || Is(TestRoom) || Leaving(); }
    // Whether something fills the screen that soon goes by itself.
    static bool CeremonyCovers() {
        return Is(AscensionCovers) || (Is(TranscendCovers) && !Is(Void)) || Is(Ending) || Is(StoryPicture) || Is(Curtain) || Is(StartScreen);
    }
    // Whether something lies over all else that nobody talks into. The new tree itself lets its ceremony speak.
    static bool Hushed(bool ceremony) { return ceremony ? OverTree() || Is(Card) || Is(StoryPicture) : Covered(); }

private:
    static inline std::array<Question, Count> questions{};
};

} // namespace Marrowvane
