/*
 * Answers questions about the program's arguments from one copy, which All fetches on first use
 * and Reload drops. Has, ValueAfter and IntAfter all search that copy, so they agree until the
 * next Reload. Declare only describes the switches: the lookups do not consult its list, and a
 * switch missing there is still found.
 */
#include "platform/DevArgs.h"

#include "engine/core/Scene.h"
#include "engine/device/Options.h"

#include <algorithm>
#include <charconv>

namespace Marrowvane {
namespace { std::optional<std::vector<std::string>> cached; }

const std::vector<std::string>& DevArgs::All() {
    // Reload destroys the vector behind the returned reference, so don't keep that reference
    // across it. ValueAfter hands out a copy instead.
    if (!cached) cached = Application::Arguments();
    return *cached;
}

bool DevArgs::Has(std::string_view flag) { return std::find(All().begin(), All().end(), flag) != All().end(); }

std::optional<std::string> DevArgs::ValueAfter(std::string_view flag) {
    const auto found = std::find(All().begin(), All().end(), flag);
    // A flag in last place has no value. Whatever follows the flag is taken, even if it is another
    // switch.
    if (found == All().end() || found + 1 == All().end()) return {};
    return *(found + 1);
}

std::optional<int> DevArgs::IntAfter(std::string_view flag) {
    const std::string text = ValueAfter(flag).value_or("");
    int value = 0;
    const auto read = std::from_chars(text.data(), text.data() + text.size(), value);
    // The number has to fill the whole text: 12 and -3 pass, while 12x, +5, a missing value and
    // one too large for an int give none.
    if (read.ec != std::errc() || read.ptr != text.data() + text.size()) return {};
    return value;
}

void DevArgs::Reload() { cached.reset(); }

void DevArgs::Declare() {
    constexpr const char* Led = "for runs that another program leads: no logo, no first questions, no rest";
    Options::KnowSwitches({
        {"-perfpreset", "N", "performance preset of a phone: 0 quality, 1 performance, 2 saver"},
        {"-perfsheets", "N", "spreads the floor's texel pass over 1, 2, 4 or 8 frames"},
        {"-perfwipesheets", "N", "the same while a fruit is wiped away, 1 to 8"},
        {"-perfinterlace", "0", "the floor's texel pass in every frame"},
        {"-maxhz", "HZ", "the highest refresh rate of the display"},
        {"-worldres", "N", "how coarse a phone's world is drawn: 0 to 2"},
        {"-perffloorcrop", "0", "draws the whole floor, also below the panels"},
        {"-perfstylevariant", "0", "one program for all looks of the fruit"},
        {"-perfwarmtier", "0", "prepares no look of the fruit ahead"},
        {"-perfshadowbatch", "", "draws the shadows of the cutlery in one batch"},
        {"-perfnoshadowbatch", "", "draws them one by one"},
        {"-tierpicker", "", "shows the first choice of looks again"},
        {"-testroom", "", "F2 opens the test room, where fruit, cutlery and looks are tried in the middle of a run"},
        {"-workbench", "", "begins at the workbench, where skins of fruit are made"},
        {"-locqa", "", Led},
        {"-perfsweep", "", Led},
        {"-perfrush", "", Led},
        {"-hitchprobe", "", Led},
        {"-storetake", "", Led},
        {"-trailershoot", "", Led},
        {"-mobilebench", "", Led},
    });
}

} // namespace Marrowvane
