/*
 * Recognises automated runs by their command-line switches.
 */
#include "game/title/startup/BootLogo.h"

#include "engine/core/Text.h"
#include "game/platform/DevArgs.h"

#include <algorithm>

namespace Marrowvane {

bool BootLogo::IsAutomation() {
    static constexpr std::string_view switches[] = {"-locqa", "-perfsweep", "-perfrush", "-hitchprobe", "-storetake", "-trailershoot", "-mobilebench"};
    return std::any_of(DevArgs::All().begin(), DevArgs::All().end(), [](const std::string& argument) {
        // The whole argument has to match after case folding, so entries in the list must be
        // written in folded form themselves.
        return std::find(std::begin(switches), std::end(switches), Text::FoldCase(argument)) != std::end(switches);
    });
}

} // namespace Marrowvane
