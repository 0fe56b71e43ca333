// The log as the player reads it.

#include "kit/UiKit.h"
#include "persistence/PlayLog.h"
#include "progression/TranscendSystem.h"
#include "run/AscensionSystem.h"
#include "text/Loc.h"
#include "text/NumberFormat.h"

namespace Marrowvane {
namespace {

int Shown(int level) { return level + 1; }  // the first one is "Lv 1" on the screen

} // namespace

// The count begins as a double, so six large int counters can't overflow while they are added. 30
// hops by hand, 60 automatic and 10 by minions give 0.3; a run without hops gives 0 instead of a
// division by zero.
double PlayLog::ManualShare(const PlayLogRun& run) {
    const double all = double(run.manualHops) + run.autoHops + run.minionHops + run.chainHops + run.standCursorHops + run.driftCursorHops;
    return all > 0 ? run.manualHops / all : 0;
}

// Whoever plays a run in several evenings has a record of each.
PlayLogRun PlayLog::WholeRun(std::size_t last) const {
    // This is a copy of the newest record, into which the older parts are folded; the log itself
    // stays as it is.
    PlayLogRun whole = data.runs[last];
    for (std::size_t i = last; i-- > 0;) {
        const PlayLogRun& earlier = data.runs[i];
        // An ended record closes its own run, so it can't be an earlier part of this one, even if
        // the numbers match.
        if (earlier.ended || earlier.runNo != whole.runNo || earlier.cycle != whole.cycle) break;
        const double samples = whole.samples + earlier.samples;
        // Weighted by samples: 0.5 over 100 samples and 0.2 over 300 make (50 + 60) / 400 = 0.275.
        // Without samples on either side the share stays as it is.
        const auto mean = [&](double PlayLogRun::* share) {
            if (samples > 0) whole.*share = (whole.*share * whole.samples + earlier.*share * earlier.samples) / samples;
        };
        mean(&PlayLogRun::airborneShare);
        mean(&PlayLogRun::cursorActiveShare);
        // Only after both means, which still need the old count as their weight.
        whole.samples = samples;
        whole.activeSeconds += earlier.activeSeconds;
        // The walk goes back in time, so the value written last is that of the oldest part.
        whole.startLevel = earlier.startLevel;
        whole.reachedLevel = std::max(whole.reachedLevel, earlier.reachedLevel);
        whole.jamEarned = AddSat(whole.jamEarned, earlier.jamEarned);
        for (const auto hops : {&PlayLogRun::manualHops, &PlayLogRun::autoHops, &PlayLogRun::minionHops, &PlayLogRun::chainHops,
                                &PlayLogRun::standCursorHops, &PlayLogRun::driftCursorHops})
            whole.*hops = AddSat(whole.*hops, earlier.*hops);
    }
    // Taken from the summed hops, because an average of the parts' shares would weigh a short
    // evening like a long one.
    whole.manualShare = ManualShare(whole);
    return whole;
}

// Run 14 of cycle 2 reads "2-14"; before the first cycle it is just "14".
std::string PlayLog::RunLabel(const PlayLogRun& run) { return (run.cycle < 1 ? "" : std::to_string(run.cycle) + "-") + std::to_string(run.runNo); }

// The float drops the noise of the double before rounding: 0.285 * 100 is 28.499999999999996, and
// as a float 28.5 again.
std::string PlayLog::Percent(double share) { return NumberFormat::Percent(RoundToInt(double(float(share * 100)))); }

std::string PlayLog::Summary(int recentRuns) {
    const int ascensions = AscensionSystem::Instance ? AscensionSystem::Instance->TotalAscensions() : 0, transcends = TranscendSystem::Count();
    const std::string played = UiKit::Clock(data.totalPlaySeconds), paused = UiKit::Clock(data.totalPausedSeconds);
    const auto jam = [](std::int64_t amount) { return NumberFormat::Short(double(amount)); };

    std::string text = transcends < 1 ? Loc::F("playlog.total", played, paused, ascensions)
                     : ascensions < 1 ? Loc::F("playlog.total_transcend_only", played, paused, transcends)
                                      : Loc::F("playlog.total_transcend", played, paused, transcends, ascensions);
    if (Current()) {
        // Before WholeRun, which copies the record and wouldn't see a later change to it.
        FoldHops();
        const PlayLogRun run = WholeRun(std::size_t(current));
        text += "\n"
                + Loc::F("playlog.current", RunLabel(run), UiKit::Clock(run.activeSeconds), Shown(run.reachedLevel), jam(run.jamEarned),
                         Percent(run.airborneShare), Percent(run.manualShare), Percent(run.cursorActiveShare));
    }
    // Newest first. Only ended records use up recentRuns; an open one is skipped, since WholeRun
    // folds it into the record that ended its run.
    for (std::size_t i = data.runs.size(); i-- > 0 && recentRuns > 0;) {
        if (!data.runs[i].ended) continue;
        --recentRuns;
        const PlayLogRun run = WholeRun(i);
        const std::string label = RunLabel(run), time = UiKit::Clock(run.activeSeconds), earned = jam(run.jamEarned);
        const std::string airborne = Percent(run.airborneShare), manual = Percent(run.manualShare);
        text += "\n";
        text += run.wallJam < 1 ? Loc::F("playlog.run", label, time, Shown(run.startLevel), Shown(run.reachedLevel), earned,
                                         run.nodesBoughtAfter, airborne, manual)
                                : Loc::F("playlog.run_wall", label, time, Shown(run.startLevel), Shown(run.reachedLevel), earned,
                                         jam(run.wallJam), run.nodesBoughtAfter, airborne, manual);
    }
    return text;
}

} // namespace Marrowvane
