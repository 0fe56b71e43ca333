#pragma once

#include "devtools/flashes/FlashMeter.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

struct SaveData;

// Plays every long moment of the game with "Reduce flashing" on, on a phone and on a desktop, early and late, and tells where
// the screen flashes more than the setting promises.
class FlashTour {
public:
    // The program's option: "ascension late phone". Of what no word names, everything is played. A word with a slash is a folder
    // for pictures of all frames; with "off" the setting stays off; a number is the seed of all chance.
    static int Tell(std::string_view selection);

    std::string Choose(std::string_view selection);  // empty, or the word that names nothing
    struct Finding {
        std::string where;  // moment, save, device
        FlashMeter::Reading reading;
    };
    const std::vector<Finding>& Run();  // all that was played, calm or not
    std::function<void(const Finding& finding)> onFinding;

private:
    struct Moment;
    struct Save;
    static const std::vector<Moment>& Moments();
    static const std::vector<Save>& Saves();
    Finding Play(const Moment& moment, const Save& save, bool phone) const;

    std::vector<const Moment*> moments;
    std::vector<const Save*> saves;
    std::vector<bool> phones;
    std::string pictures;  // folder; empty: none
    bool reduced = true;
    unsigned seed = 1;
    std::vector<Finding> findings;
};

} // namespace Marrowvane
