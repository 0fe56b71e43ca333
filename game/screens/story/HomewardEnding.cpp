// The first fruit has fallen: the hamster says goodbye, and the ending takes over.

#include "story/HomewardDirector.h"

#include "engine/canvas/Graphic.h"
#include "engine/picture/Camera.h"
#include "companion/DiVirDialog.h"
#include "companion/HamsterCompanion.h"
#include "cutlery/CutleryInstance.h"
#include "hud/DepthDrawer.h"
#include "kit/UiScale.h"
#include "persistence/PlayLog.h"
#include "persistence/SaveSystem.h"
#include "platform/TimeDirector.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidDoors.h"
#include "run/LevelController.h"
#include "story/ending/EndingSequence.h"
#include "story/homeward/HomewardArmy.h"
#include "story/homeward/HomewardErasure.h"
#include "story/homeward/HomewardField.h"
#include "story/overlay/StoryRecord.h"

namespace Marrowvane {

// Each step is awaited, so the order is fixed: fork, drawer, farewell, ending. The pause is
// checked between the steps; within them only Say watches for it. PlayEnding must come last, as it
// records the ending as seen.
Routine HomewardDirector::Ending() {
    const auto looking = [] { return !TimeDirector::IsPaused(); };  // a player in a menu misses nothing
    co_await SettleLastFork();
    co_await RealSeconds(0.5);
    co_await Until(looking);
    co_await CloseDrawer();
    co_await Until(looking);
    co_await SayFarewell();
    co_await Until(looking);
    co_await PlayEnding();
}

// It stands still for a moment before it rests for good.
Routine HomewardDirector::SettleLastFork() {
    constexpr double rest = 0.4, longest = 3;
    const Ref<CutleryInstance> fork = army->LastFork();
    double standsSince = Time::Real();
    // standsSince moves along while the fork is in the air, so 0.4 s on the ground must pass
    // without a break. Disabling the fork then ends the loop. After 3 s the routine goes on
    // regardless, and a fork that never came to rest stays enabled.
    for (const double end = standsSince + longest; fork && fork->ActiveAndEnabled() && Time::Real() < end;) {
        if (!fork->IsGrounded()) standsSince = Time::Real();
        else if (Time::Real() - standsSince >= rest) fork->SetEnabled(false);
        co_await NextFrame();
    }
}

Routine HomewardDirector::CloseDrawer() {
    if (!DepthDrawer::Instance) co_return;
    // The flag is shared with the callback because the wait below gives up one second after the
    // fade should be over. A callback that comes later still has something valid to write to.
    const auto gone = std::make_shared<bool>(false);
    const std::function<void()> vanished = [gone] { *gone = true; };
    DepthDrawer::Instance->FadeAway(HomewardErasure::Seconds, vanished);
    erasure->PlaySand();
    for (const double end = Time::Real() + double(HomewardErasure::Seconds) + 1; !*gone && Time::Real() < end;) co_await NextFrame();
    co_await RealSeconds(0.5);
}

// Without a hamster the whole farewell is skipped. The walk is limited to 8 s, so an arrival that
// never comes can't hold up the ending.
Routine HomewardDirector::SayFarewell() {
    const Ref<HamsterCompanion> hamster = HamsterCompanion::Instance;
    if (!hamster) co_return;
    co_await WalkHamster(&HomewardDirector::FarewellPlace, 8);
    hamster->Face(true);
    co_await RealSeconds(0.3);
    // The cheek goes before the seed drops, or the seed would show in both places.
    if (cheek) Destroy(&cheek->GetNode());
    co_await DropSeed();
    co_await RealSeconds(0.3);
    hamster->Face(false);
    co_await RealSeconds(0.25);
    co_await Say("divir.end.human", 1.9f, 2.3);
    co_await Say("divir.end.thanks", 2.8f, 3.4);
}

// What a menu interrupts is said anew afterwards.
Routine HomewardDirector::Say(const char* key, float shown, double seconds) {
    bool said = false;
    // `end` means something only once `said` is set, in the first frame without a pause. A pause
    // hides the words and clears `said`, so the full time starts over: words of 2.3 s interrupted
    // after 2 s get another 2.3 s.
    for (double end = 0; !said || Time::Real() < end;) {
        const HamsterCompanion* hamster = HamsterCompanion::Instance;
        if (!hamster) co_return;
        if (TimeDirector::IsPaused()) {
            if (std::exchange(said, false)) DiVirDialog::Hide();
        } else if (!std::exchange(said, true)) {
            DiVirDialog::Tip(hamster->HamsterRect(), key, shown, {.overCover = true});
            end = Time::Real() + seconds;
        }
        co_await NextFrame();
    }
}

// In the middle, or below the last fork where that would stand behind the hamster or its words.
Vec2 HomewardDirector::FarewellPlace() const {
    constexpr Vec2 words{360, 150};  // how far they reach aside and above, in canvas units
    const Vec2 middle = HamsterCompanion::FieldCentreOnScreen();
    const CutleryInstance* fork = army->LastFork();
    const Camera* camera = Camera::Main();
    if (!fork || !camera) return middle;
    const float unit = UiScale::ScreenPerCanvas(), half = HamsterCompanion::Instance->HamsterHeightScreen() / 2, above = half + words.y * unit;
    const Vec2 foot = camera->WorldToScreen(fork->GetNode().Position().XY()), top = camera->WorldToScreen(fork->TopPoint());
    // Screen heights grow upward. With a unit of 1, half a hamster of 50 and the middle at (500,
    // 400), `above` is 200. A fork with its foot at (600, 450) and its top at 520 is within reach,
    // so the hamster stands at (500, 250), where its words end just at the fork's foot.
    // WalkHamster and MoveHamster check that there is a hamster before they ask for this place.
    const bool hidden = std::abs(foot.x - middle.x) < words.x * unit && foot.y < middle.y + above && top.y > middle.y - half;
    return hidden ? Vec2{middle.x, foot.y - above} : middle;
}

// Out of its mouth, in a small arc, onto the ground before its feet.
Routine HomewardDirector::DropSeed() {
    const HamsterCompanion* hamster = HamsterCompanion::Instance;
    // OnHamster uses the visual rect unchecked, so this has to come first.
    if (!hamster || !hamster->HamsterRect() || !hamster->VisualRect()) co_return;
    constexpr float seconds = 0.3f, texel = 3, feetRow = 19;
    constexpr Vec2 beside{69, 9};
    constexpr float arc = 24;  // these two in canvas units

    // Draws the first picture now because the node takes its size from the texture below.
    HomewardField::SmallSeed(0.4f, HomewardSeedArt::TiltEnd, droppedTexture);
    Node* node = Node::CreateRect("Seed", hamster->HamsterRect()->Parent());
    droppedSeed = node->Add<RawImage>();
    droppedSeed->SetTexture(droppedTexture);
    droppedSeed->takesPointers = false;
    node->SetSizeDelta(droppedTexture->Size() * texel);

    // Measures how large one pixel of the hamster's picture is on the screen and derives the scale
    // for `beside` and `arc` from it, so the throw keeps its proportion to the hamster.
    const float unit = Distance(OnHamster({0, 1}), OnHamster({})) / 4.63f;
    const Vec2 mouth = OnHamster(HamsterMouth), ground = OnHamster({HamsterFrame::Size / 2.f, feetRow}) + beside * unit;
    const double start = Time::Real();
    // droppedSeed is checked again after every frame, as the node may have been destroyed during
    // the wait. The sine is 0 at both ends and lifts the seed by the whole arc at t = 0.5, while
    // its zoom grows from 0.4 to 0.7. The last pass draws t = 1 and ends without another wait.
    for (float t = 0; t < 1 && droppedSeed;) {
        t = Time::Share(Time::Real(), start, seconds);
        node->SetPosition(Lerp(mouth, ground, t) + Vec2{0, arc * unit * std::sin(Pi * t)});
        HomewardField::SmallSeed(0.4f + 0.3f * t, HomewardSeedArt::TiltEnd + 50 * DegToRad * t, droppedTexture);
        if (t < 1) co_await NextFrame();
    }
}

// From here on the ending was seen, even if the game is closed during it.
Routine HomewardDirector::PlayEnding() {
    SaveSystem* save = SaveSystem::Instance;
    // Has to be read before the flag is set below, or every ending would count as seen before.
    const bool seenBefore = save && save->EndingSeen();
    if (save) save->SetEndingSeen(true);
    StoryRecord::SetDiVirV2(false);
    PlayLog::RecordEvent("homeward.ending", float(TranscendSystem::State.cycleSeconds));

    const auto done = std::make_shared<bool>(false);
    const std::function<void()> finish = [done] { *done = true; };
    // The ending calls this while it plays, so the field is cleared before `done` lets the routine
    // go on. The Ref covers a director that is gone by then.
    const std::function<void()> covered = [self = Ref<HomewardDirector>(this)] {
        if (self) self->LeaveField();
    };
    EndingSequence::Play(seenBefore, finish, covered, true);
    while (!*done) co_await NextFrame();

    level->EndHomeward();
    ReleaseGame();
    // With the phase Off and `begun` still set, a transcend change from here on can neither start
    // the road again nor give it up.
    Enter(Phase::Off);
    VoidDoors::MarkHomewardCleared();
}

void HomewardDirector::LeaveField() {
    hamsterLeft = true;
    // The seed's node hangs beside the hamster, under the same parent, so it has to be removed
    // separately.
    if (droppedSeed) Destroy(&droppedSeed->GetNode());
}

} // namespace Marrowvane
