#pragma once

#include <array>
#include <cstdint>

namespace Marrowvane {

// Words belong to their moment. Whatever is said or waits to be said carries what it speaks of, and goes with it unheard; where
// it teaches something, it comes with the next one. What stays true speaks of nothing that passes, and waits until it was heard.
class Topic {
public:
    enum What {
        Lasting,  // what was won, found or opened, a door that was cleared or given up, a word of the story
        Run, Level, Kind,  // of fruit: this very one, or all of a kind on the road
        HoneyToCome, HoneyPot, HoneyTime,  // none was caught yet; one is out; it plays
        Sword, Portal, Crepe,
        Boons, GoodTime,     // there are some in hand; and it is time to ascend
        FreshJam,            // an ascension's: nothing was bought for it, and no card opened
        Tree, Door, Unsaved,  // the tree is open; the door of this cycle is played; the disk takes nothing
        Count
    };
    using Question = std::int64_t (*)();  // which one it is now, 0 for none

    Topic(What what = Lasting) : what(what), which(Now(what)) {}  // the one of now
    bool Over() const { return which == 0 || which != Now(what); }

    static void Answer(What what, Question question) { questions[what] = question; }  // in Startup.cpp

private:
    static std::int64_t Now(What what) { return questions[what] ? questions[what]() : 1; }

    What what;
    std::int64_t which;
    static inline std::array<Question, Count> questions{};
};

} // namespace Marrowvane
