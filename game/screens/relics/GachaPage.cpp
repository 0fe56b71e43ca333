/*
 * Runs a pull from the crank to the closed results. PullAll spends the tickets and receives the
 * relics at once, then writes a timeline for the show. Step moves that timeline on and compares
 * its totals with the counters kept here, so that each new event is answered by sounds, machine
 * and cards. Finish brings everything to the end, whether the show ran out or was skipped, and
 * Leave returns to idle. The effects hold a pointer to the timeline, so they are cleared before it
 * goes.
 */
#include "relics/GachaPage.h"

#include "engine/canvas/Controls.h"
#include "audio/AudioPool.h"
#include "effects/art/GardenSprites.h"
#include "garden/GachaMachineDisplay.h"
#include "kit/PixelSprites.h"
#include "kit/Reading.h"
#include "progression/Achievements.h"
#include "relics/GachaPullEffects.h"
#include "relics/PullResults.h"
#include "relics/RelicPlaces.h"
#include "relics/TicketChip.h"

namespace Marrowvane {
namespace {

constexpr int DenseFrom = 31;  // so many results share their sounds
// So long the results can't be closed by a late press that meant to skip.
constexpr double CloseGuard = 0.6, CloseGuardNew = 1;
// Indexed by the value of the detent's kind, so the order has to match that enum.
constexpr float DetentKicks[] = {0.22f, 0.5f, 1};

} // namespace

// --- Building ---

void GachaPage::Build(Node* windowPanel, std::function<void()> onClosed) {
    panel = windowPanel;
    closed = std::move(onClosed);
    Image* stage = UiKit::MakePlate(&GetNode(), "GachaStage", PixelSprites::Inset(), PixelSprites::PlateTint({0.1f, 0.08f, 0.12f}));
    RelicPlaces::Put(stage, 24, 162, 1192, 754);
    Node* art = RelicPlaces::Area(&stage->GetNode(), "MachineArt", 308, 89, 576, 576);
    Image* picture = UiKit::MakeImage(art, "Machine", GardenSprites::GachaMachine(), Color::White());
    picture->SetKeepAspect(true);
    RelicPlaces::Put(picture, 0, 0, 576, 576);
    machine = GachaMachineDisplay::Attach(picture, true);
    if (machine) {
        machine->EnableHandleButton();
        machine->HandlePulled.Add(this, &GachaPage::PullAll);
        machine->HandleDenied.Add(this, &GachaPage::Deny);
    }
    chip = TicketChip::Create(&GetNode());
}

// Below the tabs, so that the window can still be closed.
void GachaPage::BuildSkipArea() {
    skipArea = RelicPlaces::Block(panel, Color::Clear(), 0, 144, RelicPlaces::PanelSize.x, RelicPlaces::PanelSize.y - 144);
    skipArea->takesPointers = true;
    skipArea->GetNode().name = "PullSequenceSkip";
    // The same Press serves this area and the results; the state decides whether it skips or
    // closes.
    skipArea->GetNode().Add<PressCatcher>()->onPress = [this] { Press(); };
}

void GachaPage::Refresh(const RelicSystem& relics) {
    const int tickets = relics.Tickets();
    if (machine) machine->SetHandleLive(state == State::Idle && tickets > 0 && relics.CanPull(tickets));
    // During the show ShowChipCount counts the chip down. The real number would make it jump, as
    // the tickets are already spent.
    if (state != State::Playing || !timeline) chip->SetCount(tickets);
}

// --- A pull ---

void GachaPage::Deny() {
    Achievements::UnlockAt(AchId::DrawingBlanks, Achievements::Counter::EmptyPulls, Achievements::EmptyPullsNeeded);
    chip->Deny();
}

void GachaPage::PullAll() {
    RelicSystem* relics = RelicSystem::Instance;
    if (state != State::Idle || !relics) return;
    const int tickets = relics->Tickets();
    if (!relics->CanPull(tickets)) {
        if (AudioPool::Instance) AudioPool::Instance->PlayDeny();
        return Deny();
    }
    // Set before the pull, so that a second call finds the page busy.
    state = State::Playing;
    const std::vector<RelicGrant> won = relics->Pull(tickets);
    if (won.empty()) {
        state = State::Idle;
        return Refresh(*relics);
    }
    if (!results) results = PullResults::Create(panel, [this] { Press(); });
    results->Prepare(won);

    std::vector<bool> holds;
    // One flag for each result, in the same order: only a new relic of a rarity above Epic is
    // held.
    for (const RelicGrant& grant : won) holds.push_back(grant.isNew && grant.def->rarity > RelicRarity::Epic);
    // The script takes over the place and speed of handle and body, so that the movement goes on
    // without a jump.
    GachaPullTimeline::Pose start;
    if (machine) start = {machine->Handle().Value, machine->Handle().Velocity, machine->Squash().Value, machine->Squash().Velocity};
    // This has to stand before Begin, which hands the timeline's address to the effects.
    timeline.emplace(int(won.size()), start, holds);
    Begin();
    Refresh(*relics);
}

void GachaPage::Begin() {
    ticketsHeard = turnsHeard = detentsHeard = 0;
    afterwards = 0;
    skipped = false;
    firstFrame = true;
    if (AudioPool::Instance) AudioPool::Instance->StopGacha();
    // Without motion or a machine there is nothing to play, and the results appear at once.
    if (UiMotion::Off() || !machine) return Finish(true);
    if (!effects) effects = GachaPullEffects::Attach(panel, machine);
    if (!skipArea) BuildSkipArea();
    skipArea->GetNode().SetActive(true);
    // The results' layer lies on the same panel and may be older or newer; the skip area has to be
    // above it to get the press.
    skipArea->GetNode().MoveToFront();
    UiKit::Exchanged(&skipArea->GetNode());  // whoever presses the crank twice skips nothing
    machine->SetPresentationActive(true);
    effects->Begin(&*timeline, &chip->GetNode(), results->Centres(), results->SummaryCentre());
}

// --- Every frame ---

void GachaPage::Step(float dt) {
    // −1 tells the chip that no pull is being played.
    chip->Step(state == State::Playing && timeline ? timeline->Elapsed() : -1);
    if (!timeline || state == State::Idle) return;
    if (state == State::Playing) {
        Play(dt);
    } else {
        afterwards += double(dt);
        results->UpdateCards(*timeline, afterwards, skipped);
    }
    if (results) results->Point(Time::Real());
}

void GachaPage::Play(float dt) {
    if (UiMotion::Off()) return Finish(true);
    // The first frame shows the script at its start, since its dt covers time from before the
    // show.
    if (!firstFrame) timeline->Step(dt);
    firstFrame = false;
    FeedTickets();
    TurnHandle();
    ShowChipCount();
    ShowResults();
    effects->Render();
    if (timeline->Phase() == GachaPullPhase::Complete) Finish(false);
}

void GachaPage::FeedTickets() {
    // The timeline gives totals. With 5 arrived and 3 heard, 2 bounce together and share one call
    // for the sound, however long the frame was.
    const int fresh = timeline->TicketsArrived() - ticketsHeard;
    if (fresh <= 0) return;
    ticketsHeard += fresh;
    machine->BounceTickets(fresh);
    if (AudioPool::Instance) AudioPool::Instance->PlayGachaTicketIn(fresh, timeline->Elapsed(), timeline->Count() >= DenseFrom);
}

void GachaPage::TurnHandle() {
    AudioPool* audio = AudioPool::Instance;
    for (; turnsHeard < timeline->HandleTurnsStarted(); ++turnsHeard)
        if (audio) audio->PlayGachaHandleTurn();
    // Detents differ in kind, so each one is gone through even if several fall into one frame. The
    // counter also moves without audio, so nothing is left to catch up on.
    for (; detentsHeard < timeline->DetentsPassed(); ++detentsHeard) {
        const auto kind = timeline->DetentKind(detentsHeard);
        machine->KickCapsules(DetentKicks[int(kind)]);
        if (kind == GachaPullTimeline::Detent::Thunk && audio) audio->PlayGachaThunk();
    }
    machine->SetPresentationPose({timeline->HandleDegrees(), timeline->HandleSpeed(), timeline->BodySquash(), timeline->BodyTilt(),
                                  float(timeline->Elapsed())});
}

// They leave the chip one by one.
void GachaPage::ShowChipCount() {
    const int held = RelicSystem::Instance ? RelicSystem::Instance->Tickets() : 0;
    // The spent tickets are gone from the system and are added back for show: of 10, at a progress
    // of 0.3, 7 are left, plus those still held.
    chip->SetCount(RoundToInt((1 - timeline->BurstProgress()) * float(timeline->Count())) + held);
}

void GachaPage::ShowResults() {
    if (timeline->Phase() < GachaPullPhase::Eject) return;
    skipArea->GetNode().SetActive(false);  // from here on the layer takes the press
    results->ShowLayer(timeline->ResultLayerProgress());
    if (timeline->Phase() < GachaPullPhase::Reveal) return;
    results->ShowCards();
    // Compared before Reveal is called, because that raises the number shown and the difference
    // would be gone.
    if (const int fresh = timeline->Revealed() - results->Revealed(); fresh > 0 && AudioPool::Instance)
        AudioPool::Instance->PlayGachaCapsuleOpen(fresh, timeline->Elapsed(), timeline->Count() >= DenseFrom);
    results->Reveal(timeline->Revealed());
    results->UpdateCards(*timeline, 0, false);
}

// --- The end ---

void GachaPage::Finish(bool skip) {
    // Only a skip cuts the sounds off; at the regular end they may ring out.
    if (skip && AudioPool::Instance) AudioPool::Instance->StopGacha();
    skipped = skip;
    timeline->Finish();
    results->ShowLayer(1);
    results->ShowCards();
    results->Reveal(timeline->Count());
    results->UpdateCards(*timeline, 0, skipped);
    results->Finish();
    if (effects) effects->Clear();
    if (machine) machine->ResetPresentation();
    if (skipArea) skipArea->GetNode().SetActive(false);
    // Set before Refresh, which shows the real number of tickets only when the show is over.
    state = State::Results;
    finishedAt = Time::Real();
    if (RelicSystem::Instance) Refresh(*RelicSystem::Instance);
}

void GachaPage::Press() {
    if (state == State::Playing) return Finish(true);
    // Measured from the moment of the press, so one made before the results came gives a negative
    // time and is ignored. Finished at 20, they can be closed from 20.6, or from 21 with a new
    // relic among them.
    if (state == State::Idle || Pointers::PressTime() - finishedAt < (results->AnyNew() ? CloseGuardNew : CloseGuard)) return;
    // The page is idle again before the window hears of it, so Busy is already false in the
    // callback.
    Leave();
    closed();
}

void GachaPage::Leave() {
    if (AudioPool::Instance) AudioPool::Instance->StopGacha();
    if (effects) effects->Clear();
    if (machine) machine->ResetPresentation();
    if (skipArea) skipArea->GetNode().SetActive(false);
    if (results) results->Close();
    timeline.reset();
    state = State::Idle;
}

} // namespace Marrowvane
