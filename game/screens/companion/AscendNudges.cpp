/*
 * Runs a clock of play time towards the next reminder to ascend. Arm starts it once the player has
 * come far enough, Tick counts it down, and at 0 a reminder is due; Line then tells which, and
 * Said must follow to start the next wait. How far the reminders have come is read from the
 * tutorial's marks each time.
 */
#include "companion/AscendNudges.h"

#include "companion/TutorialDirector.h"
#include "companion/TutorialKeys.h"
#include "persistence/PlayLog.h"
#include "platform/FieldExit.h"
#include "platform/TimeDirector.h"
#include "run/AscensionSystem.h"
#include "run/LevelController.h"

namespace Marrowvane {

namespace {

constexpr std::string_view Lines[] = {"divir.nudge.1", "divir.nudge.2", "divir.nudge.3", "divir.nudge.4"};
// The fourth line marked gives index 4, so this needs one entry more than Lines.
constexpr double Gaps[] = {20, 300, 300, 600, 600};  // seconds, by how many were seen
constexpr std::string_view StartSurface = "tanghulu";  // the first fruit that are hard to eat

} // namespace

int AscendNudges::SeenCount() {
    // Counts from the front and stops at the first unseen line.
    int seen = 0;
    while (seen < int(std::size(Lines)) && TutorialDirector::Seen(Lines[seen])) ++seen;
    return seen;
}

double AscendNudges::Gap() { return Gaps[SeenCount()]; }

void AscendNudges::Arm() {
    // A wait of 0 is still a wait, so a reminder that is due isn't put off here.
    if (AscensionSystem::Instance->Experienced()) wait.reset();
    else if (!wait && FarEnough()) wait = Gaps[0];
}

bool AscendNudges::FarEnough() {
    const LevelController& level = *LevelController::Instance;
    if (startLevel == Unknown) {
        startLevel = -1;
        // Searched once. If nothing is found, -1 stays and the answer remains no.
        for (int i = 0; level.Table() && startLevel < 0 && i < level.Table()->Count(); ++i)
            if (const SurfaceDef* surface = level.Table()->Get(i)->surface; surface && surface->id == StartSurface) startLevel = i;
    }
    return startLevel >= 0 && std::max(level.LevelIndex(), level.BestLevelIndex()) >= startLevel;
}

void AscendNudges::Tick() {
    constexpr float longestFrame = 0.25f;
    const AscensionSystem* ascension = AscensionSystem::Instance;
    if (!wait || *wait <= 0 || TimeDirector::IsPaused() || FieldExit::UnderWay() || !ascension || ascension->AwaitingReentry()) return;
    // Stops at exactly 0, which Due compares with.
    wait = std::max(0.0, *wait - double(Time::RealStep(longestFrame)));
}

void AscendNudges::Taught() {
    constexpr double toThinkAboutIt = 60;
    // Only lengthens: 12 becomes 60, 250 stays.
    if (wait) wait = std::max(*wait, toThinkAboutIt);
}

std::string_view AscendNudges::Line() const {
    const int seen = SeenCount();
    return seen < int(std::size(Lines)) ? Lines[seen] : repeats % 2 ? Lines[3] : TutorialKeys::Ascend;
}

void AscendNudges::Said() {
    if (SeenCount() < int(std::size(Lines))) {
        TutorialDirector::Mark(Line(), true);
    } else {
        ++repeats;
        PlayLog::RecordEvent("tut.divir.nudge.again", 0);
    }
    // Must come after the mark, which moves Gap on.
    wait = Gap();
}

} // namespace Marrowvane
