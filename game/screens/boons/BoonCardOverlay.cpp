/*
 * Runs the row of cards from the waiting time before an offer to the drop of the cards that were
 * not picked. Each Update first brings the shown offer in line with BoonSystem, then counts down
 * to the next one, reads the input, animates the cards and last sets tip, flights and badge. An
 * offer goes through OpenOffer and ShowOffer to the cards; a pick comes back through TryPick, and
 * CloseRow arms the chain that times the next offer. The offer pointer is the shared state: while
 * it is set the row counts as showing, though dropped cards still move after it is null. While
 * something covers the row, picks and countdowns stand still.
 */
#include "boons/BoonCardOverlay.h"

#include "audio/AudioPool.h"
#include "boons/BoonTip.h"
#include "input/TouchBrushes.h"
#include "input/TouchHaptics.h"
#include "kit/Reading.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "platform/Moment.h"
#include "platform/Platform.h"
#include "run/AscensionSystem.h"
#include "run/PlayfieldBounds.h"
#include "story/HomewardDirector.h"
#include "title/startup/PhotosensitivityNotice.h"

namespace Marrowvane {

namespace {
constexpr float BottomMargin = 15, CardGap = 18;
constexpr double PopStagger = 0.09, BestExtraDelay = 0.1, RoomSeconds = 0.5, TipGrace = 0.12, PickLadderGap = 0.4;
constexpr float FlightDelay = 0.55f;  // behind a scene
} // namespace

// --- Where the row stands: in the middle of what the panels leave free, the cards as close as they must ---

float BoonCardOverlay::CardBottom() { return UiScale::BottomCanvas() + BottomMargin; }

float BoonCardOverlay::RowCentre() {
    // A field from 0.2 to 1 of the width has its centre at 0.6, which on a canvas 1000 wide puts
    // the row 100 to the right of the middle.
    return UiMotion::Snap((PlayfieldBounds::VisibleFieldFrac.Centre().x - 0.5f) * UiScale::CanvasWidth());
}

float BoonCardOverlay::CardPitch() {
    // What three cards leave free is shared by the two gaps between them. Cards 200 wide in a
    // field of 624 leave 24, so each gap gets 12 before snapping. Above 18 the gap stops growing,
    // and below 0 it stays at 0.
    const float card = BoonCard::Size.x * CardScale(), room = PlayfieldBounds::VisibleFieldFrac.width * UiScale::CanvasWidth() - Slots * card;
    return card + Clamp(UiMotion::SnapDown(room / 2), 0.f, CardGap);
}

// Narrow fields have smaller cards.
float BoonCardOverlay::CardScale() {
    // Cards 200 wide need 600; a field of 480 gives 0.8 before the rounding to whole texels. They
    // are never enlarged.
    return UiScale::WholeTexels(std::min(1.f, PlayfieldBounds::VisibleFieldFrac.width * UiScale::CanvasWidth() / (Slots * BoonCard::Size.x)));
}

// However they move there.
Rect BoonCardOverlay::OnScreen() {
    if (!Showing()) return {};
    // k turns canvas units into pixels. From the centre to the outer edge it is one pitch plus
    // half a card.
    const float k = Instance->layer->GetCanvas()->ScaleFactor(), half = CardPitch() * (Slots - 1) / 2 + BoonCard::Size.x * CardScale() / 2;
    return Rect::FromEdges(k * (UiScale::CanvasWidth() / 2 + RowCentre() - half), k * CardBottom(), k * (UiScale::CanvasWidth() / 2 + RowCentre() + half), k * CardsTop());
}

void BoonCardOverlay::PlaceRow() {
    // Noted even before Start has built the layer; Start places the row itself. Update compares
    // this value to see that the field has changed.
    placedFor = PlayfieldBounds::VisibleFieldFrac;
    if (!layer) return;
    light->SetAnchors({placedFor.Left(), 0}, {placedFor.Right(), 1});
    badge.Place();
    // Slot 1 stands in the centre, so i - 1 gives one pitch to the left, none, or one to the
    // right.
    for (int i = 0; i < Slots; ++i) cards[std::size_t(i)]->PlaceAt(RowCentre() + CardPitch() * float(i - 1));
}

// --- Its life ---

void BoonCardOverlay::Created() {
    Instance = this;
    UiScale::InsetsChanged.Add(this, &BoonCardOverlay::PlaceRow);
    AscensionSystem::OnRunReset.Add(this, &BoonCardOverlay::ResetView);
}

void BoonCardOverlay::Start() {
    layer = Node::CreateRect("BoonCardLayer", &GetNode());
    UiKit::MakeOverlayCanvas(layer, canvasSortingOrder, true);
    group = layer->Add<CanvasGroup>();
    light = Node::CreateRect("Light", layer);
    light->Stretch();
    light->Add<RectClip>();
    const std::array<std::string, Slots> labels{"1", "2", "3"};
    std::array<BoonCard::Rays, Slots> rays;
    for (std::size_t i = 0; i < Slots; ++i) rays[i] = BoonCard::Rays::Make(light, labels[i]);
    for (std::size_t i = 0; i < Slots; ++i) {
        cards[i] = BoonCard::Create(layer, labels[i], rays[i]);
        cards[i]->OnChosen.Add(this, [this, i] { TryPick(int(i), false); });
    }
    badge.Build(layer, [this] { OpenNow(); });
    flights.Build(layer);
    PlaceRow();
}

void BoonCardOverlay::Bind() {
    // Asked each frame, so a new BoonSystem is noticed without an event. Its boons may need other
    // letters, hence the new prewarm.
    if (boons == BoonSystem::Instance) return;
    boons = BoonSystem::Instance;
    prewarmed = false;
    ResetView();
}

void BoonCardOverlay::ResetView() {
    // A run reset may come before Start, when there are no cards yet to clear.
    if (!layer) return;
    Hide();
    flights.Discard();
    chain = {};
    waited = sceneLeft = 0;
    openNow = false;
    hold.ForgetLegends();
    badge.Show({});
}

// Dealing must not stutter: every letter that a card can show is there before.
void BoonCardOverlay::Prewarm() {
    prewarmed = true;
    UiFonts::Prewarm(BoonTip::AllTexts(), layer->GetCanvas()->ScaleFactor(),
                     std::array{TextRole::Heading, TextRole::Label, TextRole::Small, TextRole::Caption, UiFonts::Fine()});
}

bool BoonCardOverlay::CoveredNow() { return BoonTip::IsCovered() || PhotosensitivityNotice::Showing(); }

void BoonCardOverlay::UpdateCovered() {
    const bool now = CoveredNow();
    // The tip is hidden only at the moment of covering. The cards keep their offer and go on
    // animating unseen.
    if (now && !covered) HideTip();
    covered = now;
    group->SetAlpha(covered ? 0 : 1);
    group->blocksPointers = group->interactable = !covered;
}

void BoonCardOverlay::Update() {
    const float dt = Time::RealStep(0.1f);
    if (placedFor != PlayfieldBounds::VisibleFieldFrac) PlaceRow();
    Bind();
    if (!boons) return;
    if (!prewarmed && !boons->Defs().empty()) Prewarm();
    UpdateCovered();
    // Flights are thrown away once, when the test room opens, not in each frame that it stays
    // open.
    if (Moment::Is(Moment::TestRoom) && !testRoomWasOpen) flights.Discard();
    testRoomWasOpen = Moment::Is(Moment::TestRoom);

    // This comes before WaitForNext, so that an offer which BoonSystem has dropped is gone before
    // the wait for the next one is looked at.
    FollowModel();
    WaitForNext(dt);
    if (!Platform::IsMobile()) hold.Update(*boons);
    else ReadKeys();
    RefreshRooms();

    bool cardsThere = false;
    // The |= has no short cut, so each card is animated even when an earlier one is still there.
    // The step is capped to keep the springs steady after a slow frame.
    for (const Ref<BoonCard>& card : cards) cardsThere |= card->Animate(Time::Real(), std::min(dt, 1 / 30.f));
    UpdateTip();
    if (!covered) flights.Update(dt);

    const int pending = boons->PendingCount();
    if (HomewardDirector::Quiet()) badge.Show({});
    else if (offer) badge.Show({offer->picksLeft > 1 || pending > 1, true, offer->picksLeft > 1, std::max(0, pending - 1)});
    else badge.Show({pending > 0 && !chain.armed && !cardsThere, false, false, pending});
}

// --- Which offer lies there ---

static bool SameCards(const BoonOffer& a, const BoonOffer& b) { return a.cards == b.cards && a.taken == b.taken && a.picksLeft == b.picksLeft; }

// A save that was loaded, or a developer, may change the offer under the cards.
void BoonCardOverlay::FollowModel() {
    const BoonSystem::Offer current = boons->CurrentOffer();
    // Offers are compared by identity first. If another object holds the same cards, only the
    // pointer is swapped, so nothing is dealt anew. A real change waits until the row is
    // uncovered.
    if (!offer || offer == current) return;
    if (!current) Hide();
    else if (SameCards(*offer, *current)) offer = current;
    else if (!covered) ShowOffer(current, Opening::Dealt);
}

// The first offer lets the boss fall in peace; the next one follows the last pick, or the scene that it plays.
void BoonCardOverlay::WaitForNext(float dt) {
    // The scene's time runs on even while an offer lies there, but not while the row is covered.
    if (!covered) sceneLeft = std::max(0.f, sceneLeft - dt);
    if (offer) return;
    if (boons->PendingCount() < 1) {
        waited = 0;
        chain = {};
        openNow = false;
        return;
    }
    if (covered) return;
    waited += dt;
    if (chain.armed) chain.left -= dt;
    else if (boons->CurrentOffer()) chain = {.armed = true, .left = nextOfferGap};  // it came with the save
    // An armed chain goes by its own countdown, which already contains the scene. A first offer
    // needs both its full delay and the end of any scene.
    const bool due = chain.armed ? chain.left <= 0 : waited >= boons->OfferDelaySeconds() && sceneLeft <= 0;
    // openNow skips the waiting time, but neither Homeward's quiet nor a hold that is ready, which
    // opens the offer itself.
    if ((due || openNow) && !HomewardDirector::Quiet() && !hold.Ready()) OpenOffer(Opening::Dealt);
}

void BoonCardOverlay::OpenNow() {
    // Sets a wish only; WaitForNext opens the offer under its own conditions.
    if (!offer && !covered && boons && boons->PendingCount() > 0) openNow = true;
}

void BoonCardOverlay::OpenOffer(Opening how) {
    const bool forHold = how != Opening::Dealt;
    // The old chain is kept in before, because an offer that is put off below must go on with the
    // time it had left.
    const Chain before = std::exchange(chain, {});
    openNow = false;
    hold.WaitForNext(false);
    const BoonSystem::Offer next = boons->BeginOffer();
    if (!next) {
        waited = 0;
        if (forHold) hold.Break();
        return;
    }
    const bool single = next->picksLeft < 2, pause = forHold && single && hold.NeedsPause(*next);
    // AtOnce is granted only to an offer with a single pick that needs no pause. An offer with
    // several picks that was dealt for the hold becomes a plain Dealt, which breaks the hold.
    if (how != Opening::AtOnce || (single && !pause)) {
        ShowOffer(next, single ? how : Opening::Dealt);
        // ShowOffer hides the row again when nothing is left to take, so the hold is told only if
        // the offer still stands.
        if (how == Opening::DealtForHold && single && offer == next) hold.Dealt(next, pause);
        return;
    }
    // Worth a look: it is dealt like any other, after the gap.
    if (single) hold.WaitForNext(true);
    else hold.Break();
    chain = {true, before.afterScene, before.armed ? before.left : nextOfferGap};
}

// The best cards come last, when there are others.
void BoonCardOverlay::ShowOffer(BoonSystem::Offer next, Opening how) {
    const double now = Time::Real();
    if (how == Opening::Dealt) hold.Break();
    hold.ForgetPause();
    if (how != Opening::AtOnce) hold.SawLegends(*next);
    offer = std::move(next);
    chain = {};
    waited = 0;
    openNow = false;
    roomCheckAt = now + RoomSeconds;
    HideTip();
    BoonTip::Forget();
    PlaceRow();

    BoonRarity best = BoonRarity::Common, least = BoonRarity::Legendary;
    for (int i = 0; i < Slots; ++i)
        if (const BoonDef* def = offer->At(i)) {
            best = std::max(best, def->rarity);
            least = std::min(least, def->rarity);
        }
    // When all cards share one rarity, none counts as best and they come in slot order.
    const auto comesLast = [&](const BoonDef* def) { return best > least && def && def->rarity == best; };
    double at = now;
    // Two passes: first the others, then the best. With Common, Legendary, Common the slots pop at
    // 0, 0.19 and 0.09 s: one stagger of 0.09, then 0.1 more before the best. An empty slot is
    // cleared in the first pass.
    for (const bool last : {false, true}) {
        bool first = true;
        for (int i = 0; i < Slots; ++i) {
            const BoonDef* def = offer->At(i);
            if (comesLast(def) != last) continue;
            BoonCard& card = Card(i);
            if (!def) card.Clear();
            else if (how == Opening::AtOnce) card.StandThere(*def);
            else {
                if (!first) at += PopStagger;
                else if (last) at += BestExtraDelay;
                first = false;
                card.Deal(*def, at, last);
            }
        }
    }
    if (offer->Untaken() == 0) return Hide();
    MatchTitles();
    if (how != Opening::AtOnce && AudioPool::Instance) AudioPool::Instance->PlayRelic(BoonSystem::RarityTier(best));
}

// Names that stand side by side have letters of one kind.
void BoonCardOverlay::MatchTitles() {
    // One live card with a narrow title is enough to narrow the rest.
    if (std::ranges::all_of(cards, [](const Ref<BoonCard>& card) { return !card->Live() || card->TitleIsLarge(); })) return;
    for (const Ref<BoonCard>& card : cards)
        if (card->Live()) card->NarrowTitle();
}

void BoonCardOverlay::Hide() {
    offer = nullptr;
    hold.Break();
    hold.ForgetPause();
    HideTip();
    // The cards vanish at once, without an exit; CloseRow is the way that lets them fall.
    for (const Ref<BoonCard>& card : cards) card->Clear();
}

double BoonCardOverlay::LastPopAt() const {
    double last = Time::Real();
    for (const Ref<BoonCard>& card : cards)
        if (card->Live()) last = std::max(last, card->PopAt());
    return last;
}

// --- The pick ---

bool BoonCardOverlay::TryPick(int slot, bool repeat) {
    if (!offer || !boons || covered) return false;
    BoonCard& card = Card(slot);
    // PopAt can lie ahead, so a card that is still waiting for its turn can't be picked either. A
    // repeated pick goes by the hold's own lock.
    if (!card.Live() || Time::Real() < card.PopAt() + (repeat ? hold.LockOf(offer) : BoonCard::InputLock)) return false;
    // The scene stands ready before the boon works: it may take over what the card gives.
    const bool armed = card.Legendary() && LegendBoonFx::Arm(*card.Def(), card.OnScreen());
    if (!boons->Pick(offer.get(), slot)) {
        // A refused pick must not leave an armed scene behind.
        if (armed) LegendBoonFx::Disarm();
        return false;
    }
    const auto scene = armed ? LegendBoonFx::Launch() : std::nullopt;
    card.LeavePicked(scene);
    HideTip();
    PlayPick(repeat);
    flights.Launch(card, scene ? FlightDelay : 0, scene.has_value(), repeat);
    // The row stays while picks are left and BoonSystem still holds this very offer. Otherwise it
    // closes.
    if (offer->picksLeft > 0 && offer == boons->CurrentOffer()) {
        // Zero makes RefreshRooms due at once, since the pick may have changed what the other
        // cards can do.
        roomCheckAt = 0;
        for (int i = 0; i < Slots; ++i)
            if (Card(i).Live() && !offer->At(i)) Card(i).Drop();  // what was taken leaves nothing for it to do
    } else {
        CloseRow(scene, repeat);
    }
    return true;
}

void BoonCardOverlay::PlayPick(bool repeat) {
    if (AudioPool* audio = AudioPool::Instance; audio && repeat) {
        const double now = Time::Real();
        // Repeats at most 0.4 s apart climb a step each: picks at 0, 0.3 and 0.6 s play steps 0, 1
        // and 2, and one at 1.2 s starts again at 0.
        pickStep = now - pickStepAt > PickLadderGap ? 0 : pickStep + 1;
        pickStepAt = now;
        audio->PlayBoonPickStep(pickStep);
    } else if (audio) {
        audio->PlayBoonPick();
    }
    if (TouchBrushes::Active()) TouchHaptics::Event(HapticEvent::BoonPick);
}

void BoonCardOverlay::CloseRow(const std::optional<LegendBoonFx::Launched>& scene, bool repeat) {
    offer = nullptr;
    for (const Ref<BoonCard>& card : cards)
        if (card->Live()) card->Drop();
    waited = 0;
    const float length = scene ? scene->length : 0;
    // The maximum keeps a short scene from cutting the wait for a longer one that still plays.
    sceneLeft = std::max(sceneLeft, length);
    if (boons->PendingCount() < 1) return;
    // With a gap of 0.5 s, a scene of 2 s gives a wait of 2 s marked afterScene; without a scene
    // it is the gap alone.
    chain = {true, length > nextOfferGap, std::max(nextOfferGap, length)};
    if (!repeat && hold.Picking()) hold.WaitForNext(true);
}

void BoonCardOverlay::ReadKeys() {
    if (!offer || covered) return;
    for (int i = 0; i < Slots; ++i)
        if (BoonKeyHold::KeyDown(i)) {
            TryPick(i, false);
            // At most one key counts in a frame, even if its pick is refused.
            return;
        }
}

void BoonCardOverlay::RefreshRooms() {
    if (!offer || covered || hold.Repeating() || Time::Real() < roomCheckAt) return;
    roomCheckAt = Time::Real() + RoomSeconds;
    for (const Ref<BoonCard>& card : cards) card->RefreshRoom();
}

// --- The tip ---

// It explains the card under the pointer, or under the finger that came last. The tray's goes first.
void BoonCardOverlay::UpdateTip() {
    // The slot is forgotten without HideTip, which would call for a hide while the other tip
    // shows.
    if (tipSlot >= 0 && BoonTip::IsShowing(true)) tipSlot = -1;
    if (offer && !covered && !hold.Repeating()) {
        int read = -1;
        for (int i = 0; i < Slots; ++i)
            if (Card(i).Live() && Card(i).Hovered() && (read < 0 || Card(i).Fingers() > Card(read).Fingers())) read = i;
        // A tip that lasts is not replaced by mere hovering; it takes a card with a finger on it.
        const bool lasts = tipSlot >= 0 && BoonTip::Visible() && Reading::Lasts();
        if (read >= 0 && !(lasts && Card(read).Fingers().first == 0)) {
            tipHideAt.reset();
            // Show is called only when the slot changes, not in each frame over the same card.
            if (read != std::exchange(tipSlot, read)) BoonTip::Show(Card(read).Def(), false);
            return;
        }
    }
    if (tipSlot < 0 || (!tipHideAt && BoonTip::Visible() && Reading::Lasts())) return;
    // The grace of 0.12 s lets the pointer cross the gap between two cards without the tip
    // blinking. Reaching a card resets it.
    if (!tipHideAt) tipHideAt = Time::Real() + TipGrace;
    else if (Time::Real() >= *tipHideAt) HideTip();
}

void BoonCardOverlay::HideTip() {
    tipHideAt.reset();
    // Nothing is hidden unless a card's tip was up.
    if (std::exchange(tipSlot, -1) >= 0) BoonTip::Hide(false);
}

} // namespace Marrowvane
