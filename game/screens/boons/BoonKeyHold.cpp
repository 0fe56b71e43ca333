/*
 * Turns a held number key into a series of picks from the row of cards. Update reads new presses,
 * checks that the key is still down, then makes the first pick or a repeated one, and last paints
 * the borders. A hold that breaks keeps its slot but does nothing more until a key goes down
 * again. While it repeats, another key may interrupt it on an offer that pauses; the first key is
 * then kept as the base and takes over again afterwards. Times are real time, in seconds.
 */
#include "boons/BoonKeyHold.h"

#include "engine/device/Input.h"
#include "boons/BoonCardOverlay.h"
#include "kit/RunningBorder.h"
#include "story/HomewardDirector.h"

namespace Marrowvane {

namespace {
constexpr double ShortLock = 0.1, RepeatDelay = 0.35, PauseSeconds = 0.6;
constexpr double IntervalStart = 0.16, IntervalMin = 0.05, RampSeconds = 1.1;
constexpr int Slots = BoonCardOverlay::Slots;
} // namespace

bool BoonKeyHold::KeyDown(int slot) { return Input::Down(Key(int(Key::Digit1) + slot)) || Input::Down(Key(int(Key::Keypad1) + slot)); }
bool BoonKeyHold::KeyHeld(int slot) { return Input::Held(Key(int(Key::Digit1) + slot)) || Input::Held(Key(int(Key::Keypad1) + slot)); }
// Shrinks from 0.16 s towards the floor of 0.05 s: after 1.1 s of repeating it is about 0.059 s,
// and from about 1.28 s on the floor holds.
double BoonKeyHold::Interval(double repeating) { return std::max(IntervalMin, IntervalStart * std::exp(-repeating / RampSeconds)); }

bool BoonKeyHold::Ready() const { return Picking() && Time::Real() >= pickedAt + RepeatDelay; }
double BoonKeyHold::LockOf(const BoonSystem::Offer& offer) const { return offer && offer == dealtForIt ? ShortLock : BoonCard::InputLock; }

void BoonKeyHold::Update(BoonSystem& boons) {
    ReadPresses();
    // StillHeld stands before the test of "broken" because it also clears the slot on release,
    // which a broken hold needs too.
    if (slot >= 0 && StillHeld() && !broken) {
        if (row.Covered() || HomewardDirector::Quiet()) Break();
        else if (!picked) FirstPick(boons);
        else Repeat(boons);
    }
    PaintBorders();
}

void BoonKeyHold::ReadPresses() {
    const BoonSystem::Offer& offer = row.Offered();
    for (int i = 0; i < Slots; ++i) {
        if (!KeyDown(i)) continue;
        // The old key becomes the base only if it was repeating, is still down, and the offer on
        // the table is the one it pauses for. Otherwise the new press simply replaces it.
        const bool interrupts = slot >= 0 && i != slot && repeating && !broken && offer && offer == pausedOffer && KeyHeld(slot);
        baseSlot = interrupts ? slot : -1;
        baseStart = repeatStart;
        slot = i;
        pressedOn = offer;
        picked = repeating = false;
        // A press with no offer on the table, or with the row covered, is broken from the start,
        // so it can't pick from an offer that comes later.
        broken = !offer || row.Covered();
        dealtForIt = nullptr;
    }
}

bool BoonKeyHold::StillHeld() {
    // KeyDown counts too, so a press that is let go within the same frame isn't lost.
    if (KeyHeld(slot) || KeyDown(slot)) return true;
    const bool baseHeld = baseSlot >= 0 && KeyHeld(baseSlot);
    // A short tap in between still gets its card.
    if (baseHeld && !picked && !broken && row.Offered() && row.Offered() == pressedOn && row.Card(slot).Live()) return true;
    if (baseHeld && picked && !broken && baseSlot != slot) ReturnToBase();
    else Release();
    return false;
}

void BoonKeyHold::Release() {
    slot = baseSlot = -1;
    pressedOn = nullptr;
    repeating = waitsForNext = false;
}

void BoonKeyHold::ReturnToBase() {
    const double now = Time::Real();
    const BoonSystem::Offer& offer = row.Offered();
    // The slot must change before NeedsPause below, which looks at the card in the held slot.
    slot = std::exchange(baseSlot, -1);
    pressedOn = offer;
    repeating = true;
    repeatStart = baseStart;
    repeatNext = now;
    dealtForIt = nullptr;
    // Dated back by the whole delay, so Ready holds at once. With baseStart restored above, the
    // picks go on at the pace they had reached.
    pickedAt = now - RepeatDelay;
    waitsForNext = row.NextIsArmed();
    if (offer && offer != pausedOffer && offer->picksLeft < 2 && NeedsPause(*offer)) Pause(offer, row.LastPopAt());
}

void BoonKeyHold::Break() {
    dealtForIt = nullptr;
    broken = true;
    repeating = waitsForNext = false;
    baseSlot = -1;
}

// The first card has to be on the table. The hold goes on only when that pick closes the offer and more are to come.
void BoonKeyHold::FirstPick(BoonSystem& boons) {
    const BoonSystem::Offer offer = row.Offered();
    const BoonCard& card = row.Card(slot);
    if (!offer || offer != pressedOn || !card.Live()) return Break();
    if (Time::Real() < card.PopAt() + BoonCard::InputLock) return;
    // Read before the pick, while the offer still has its old count: 1 left means that this pick
    // closes it.
    const bool closes = offer->picksLeft < 2;
    if (!row.TryPick(slot, false)) return Break();
    pickedAt = Time::Real();
    picked = true;
    if (!closes || boons.PendingCount() < 1) Break();
}

void BoonKeyHold::Repeat(BoonSystem& boons) {
    const double now = Time::Real();
    if (!Ready() || (repeating && now < repeatNext)) return;
    const bool wasShowing = row.Offered() != nullptr;
    if (!repeating) {
        if (!wasShowing && GapKeepsItWaiting()) return;
        repeatStart = repeatNext = now;
        repeating = true;
        baseSlot = -1;
    }
    if (wasShowing && !PickNext()) return;
    if (boons.PendingCount() < 1) return Break();
    if (!row.Offered() && !GapKeepsItWaiting()) row.OpenOffer(wasShowing ? BoonCardOverlay::Opening::AtOnce : BoonCardOverlay::Opening::DealtForHold);
    // Counted from the planned time, not from now, so frame times don't slow the rhythm: picks
    // planned at 0, 0.16 and about 0.30 s. The max drops missed picks instead of making them up in
    // a burst.
    repeatNext = std::max(now, repeatNext + Interval(repeatNext - repeatStart));
}

// False while its card can't be picked yet, and when the hold ends there.
bool BoonKeyHold::PickNext() {
    const double now = Time::Real();
    const BoonSystem::Offer offer = row.Offered();
    const BoonCard& card = row.Card(slot);
    if (offer->picksLeft > 1 || !card.Live()) {
        Break();
        return false;
    }
    const bool legendary = card.Legendary();
    // A legendary card keeps the full lock, even in an offer dealt for the hold.
    double from = card.PopAt() + (legendary ? BoonCard::InputLock : LockOf(offer));
    if (offer == pausedOffer) from = std::max(from, pauseEnd);
    if (now < from) return false;
    if (!row.TryPick(slot, !legendary)) {
        Break();
        return false;
    }
    // The card's lock or the pause outlasted the plan, so the next interval counts from this pick.
    if (from > repeatNext) repeatNext = now;
    dealtForIt = nullptr;
    return true;
}

bool BoonKeyHold::GapKeepsItWaiting() const {
    const BoonCardOverlay::Gap gap = row.NextGap();
    return gap == BoonCardOverlay::Gap::AfterScene || (gap == BoonCardOverlay::Gap::AfterPick && waitsForNext);
}

void BoonKeyHold::Dealt(const BoonSystem::Offer& offer, bool pausing) {
    dealtForIt = offer;
    if (pausing) Pause(offer, row.LastPopAt());
}

void BoonKeyHold::Pause(const BoonSystem::Offer& offer, double from) {
    pausedOffer = offer;
    pauseEnd = from + PauseSeconds;
}

// --- Legendary cards that lay on the table ---

BoonKeyHold::Legend BoonKeyHold::Of(const BoonDef& def) {
    // A capped boon is remembered with its stacks: seen at 1 stack, it is new again at 2. One
    // without a cap gets -1 and stays seen until ForgetLegends.
    return {&def, def.maxPerRun > 0 && BoonSystem::Instance ? BoonSystem::Instance->Stacks(def.id) : -1};
}

void BoonKeyHold::SawLegends(const BoonOffer& offer) {
    for (int i = 0; i < Slots; ++i) {
        const BoonDef* def = offer.At(i);
        if (def && def->rarity == BoonRarity::Legendary && std::ranges::find(seen, Of(*def)) == seen.end()) seen.push_back(Of(*def));
    }
}

bool BoonKeyHold::NeedsPause(const BoonOffer& offer) const {
    for (int i = 0; i < Slots; ++i) {
        const BoonDef* def = offer.At(i);
        // A legendary card in the held slot asks for a pause even if it was seen, since the next
        // repeat would take it.
        if (def && def->rarity == BoonRarity::Legendary && (i == slot || std::ranges::find(seen, Of(*def)) == seen.end())) return true;
    }
    return false;
}

// Dashes run around the card that is picked again and again, the faster the picks come.
void BoonKeyHold::PaintBorders() {
    const double now = Time::Real();
    for (int i = 0; i < Slots; ++i) {
        Ref<RunningBorder>& border = borders[std::size_t(i)];
        const bool lit = repeating && i == slot && row.Offered() && row.Card(i).Live();
        if (lit && !border) border = RunningBorder::Attach(&row.Card(i).GetNode());
        if (!border) continue;
        border->Running = lit;
        if (!lit) continue;
        const bool pausing = row.Offered() == pausedOffer && now < pauseEnd;
        // Starts at 1 and rises to about 2.4 at the shortest interval, as 0.16 / 0.05 = 3.2 and
        // 3.2 to the power 0.75 is 2.39.
        border->SpeedScale = pausing ? 1 : float(std::pow(IntervalStart / Interval(now - repeatStart), 0.75));
    }
}

} // namespace Marrowvane
