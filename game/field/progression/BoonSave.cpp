// A run's boons on their way into a save and back.

#include "bonus/CrepeDimension.h"
#include "bonus/FlipSword.h"
#include "bonus/HotTime.h"
#include "cutlery/CutlerySpawner.h"
#include "minions/MiniFruitManager.h"
#include "persistence/SaveData.h"
#include "progression/BoonSystem.h"
#include "run/CutleryTable.h"

namespace Marrowvane {

namespace {

// Events that boons asked for and that haven't come yet. Saves know these bits.
enum { Jar = 1, Sword = 2, Portal = 4 };

// Adds up the bits of the waiting events: a jar and a portal give 1 + 4 = 5. An event that isn't
// there counts as not waiting.
int Requests() {
    const auto queued = [](const auto& event, int bit) { return event && event->BoonRequestQueued() ? bit : 0; };
    return queued(HotTime::Instance, Jar) | queued(FlipSword::Instance, Sword) | queued(CrepeDimension::Instance, Portal);
}
void RestoreRequests(int bits) {
    if (HotTime::Instance) HotTime::Instance->RestoreBoonRequest(bits & Jar);
    if (FlipSword::Instance) FlipSword::Instance->RestoreBoonRequest(bits & Sword);
    if (CrepeDimension::Instance) CrepeDimension::Instance->RestoreBoonRequest(bits & Portal);
}

} // namespace

// Most lists are appended to, so the save must come with them empty. Taken cards are stored as
// places in the saved offer.
void BoonSystem::Export(SaveData& save) const {
    save.boons = run.stacks.Entries();
    // Stores how long a card has aged and not when it was picked, because game time differs when
    // the save is loaded.
    for (const AgingCard& card : run.aging) save.boonAges.push_back({card.def->id, float(std::max(0.0, Time::Now() - card.since))});
    if (run.offer) {
        for (std::size_t i = 0; i < run.offer->cards.size(); ++i) {
            save.boonOffer.push_back(run.offer->cards[i]->id);
            if (run.offer->taken[i]) save.boonOfferTaken.push_back(int(i));
        }
        save.boonOfferPicksLeft = run.offer->picksLeft;
    }
    save.boonPending = run.pending;
    save.boonDouble = run.doubleNext;
    save.boonNowQueued = Requests();
    for (const IdLevelEntry& granted : run.cutlery.Entries()) if (granted.level > 0) save.boonCutlery.push_back(granted);
}

// The order matters: stacks come first, as ages are checked against them and draws are counted
// from them, and the offer comes before pending and draws, which both allow for it.
void BoonSystem::Import(const SaveData& save) {
    Clear();
    for (const IdLevelEntry& boon : save.boons) {
        if (boon.id.empty() || boon.level < 1) continue;
        if (Def(boon.id)) AddStacks(boon.id, boon.level);
        else Log::Warning("[BoonSystem] 세이브의 비법 '{}' ×{}이 boons.json에 없다. 이번 런에서 효과 없이 버린다.", boon.id, boon.level);
    }
    // One age for each card, no more.
    LevelsById aged;
    for (const BoonAgeSave& age : save.boonAges) {
        const BoonDef* def = Def(age.id);
        // With two stacks and three saved ages, the third age is dropped.
        if (!def || (def->effect != BoonEffect::AgingDamage && def->effect != BoonEffect::AgingGold) || aged[age.id] >= Stacks(age.id)) continue;
        ++aged[age.id];
        // The pick is dated back: an age of 90 at game time 20 gives -70. A negative age counts as
        // 0.
        run.aging.push_back({def, Time::Now() - std::max(0.0, Finite(double(age.age)))});
    }
    ImportOffer(save);
    // An open offer holds one pending pick until it closes, so there must be at least one.
    run.pending = std::max(run.offer ? 1 : 0, save.boonPending);
    run.draws = AddSat(PickedCount(), run.offer ? 1 : 0);  // never less than were dealt by then: else the next cards were seen before
    run.doubleNext = save.boonDouble;
    for (const IdLevelEntry& granted : save.boonCutlery)
        if (!granted.id.empty() && granted.level > 0) run.cutlery[granted.id] = std::min(granted.level, MostPieces);
    Resume(save.boonNowQueued);
}

void BoonSystem::ImportOffer(const SaveData& save) {
    constexpr std::size_t MostCards = 3;
    auto offer = std::make_shared<BoonOffer>();
    for (std::size_t i = 0; i < save.boonOffer.size() && offer->cards.size() < MostCards; ++i) {
        const BoonDef* def = Def(save.boonOffer[i]);
        // Unknown and repeated cards are left out, as an offer must hold different ones.
        if (!def || std::find(offer->cards.begin(), offer->cards.end(), def) != offer->cards.end()) continue;
        offer->cards.push_back(def);
        // Looks for the place in the save, not in the rebuilt list. If the second of three saved
        // cards is unknown, the third moves up to place 1 but is still found under 2.
        offer->taken.push_back(std::find(save.boonOfferTaken.begin(), save.boonOfferTaken.end(), int(i)) != save.boonOfferTaken.end());
    }
    // Must precede the clamp, whose upper bound would otherwise be below 1.
    if (offer->Untaken() == 0) return;
    offer->picksLeft = Clamp(save.boonOfferPicksLeft, 1, offer->Untaken());
    run.offer = offer;
}

// Brings the field in line with the run as it was loaded.
void BoonSystem::Resume(int requests) {
    // Pieces, minion and events are put right first; then the values are baked, and listeners hear
    // of it last, when all of it fits together.
    PutOutMissing();
    const bool super = std::any_of(PickOrder().begin(), PickOrder().end(), [&](const IdLevelEntry& picked) {
        const BoonDef* def = Def(picked.id);
        return def && def->effect == BoonEffect::SuperMinion;
    });
    // Acts just on a difference, so a super minion already out isn't spawned again.
    if (MiniFruitManager* minions = MiniFruitManager::Instance; minions && minions->HasSuper() != super) {
        if (super) minions->SpawnSuper();
        else minions->DespawnSuper();
    }
    RestoreRequests(requests);
    Rebake();
    OnChanged();
}

void BoonSystem::PutOutMissing() {
    CutlerySpawner* spawner = CutlerySpawner::Instance;
    for (const IdLevelEntry& granted : run.cutlery.Entries()) {
        const CutleryDef* def = spawner && spawner->Table() ? spawner->Table()->Find(granted.id) : nullptr;
        // Asks for the difference alone: with 5 granted and 3 already out, 2 more.
        if (def) spawner->SpawnBonus(def, granted.level - spawner->BonusCount(def), false);
        else Log::Warning("[BoonSystem] 세이브의 비법 자루 '{}' ×{}을 커틀러리 표에서 못 찾았다.", granted.id, granted.level);
    }
}

// --- For developers ---

struct BoonSystem::Snapshot {
    Run run;
    double at;  // game time
    int requests;
};

std::shared_ptr<const BoonSystem::Snapshot> BoonSystem::Capture() const {
    auto snapshot = std::make_shared<Snapshot>(Snapshot{run, Time::Now(), Requests()});
    // Copying the run copies just the pointer to the offer, and Pick changes offers in place.
    // Without a copy of its own the snapshot would change along with the game.
    if (run.offer) snapshot->run.offer = std::make_shared<BoonOffer>(*run.offer);
    return snapshot;
}

void BoonSystem::Restore(const Snapshot& snapshot) {
    Clear();
    run = snapshot.run;
    // Copied once more, so that the same snapshot can be restored again later.
    if (run.offer) run.offer = std::make_shared<BoonOffer>(*run.offer);
    // Keeps ages as they were: a card picked at 70 and captured at 100 is 30 old; restored at 160,
    // its pick moves to 130.
    for (AgingCard& card : run.aging) card.since += Time::Now() - snapshot.at;
    Resume(snapshot.requests);
}

} // namespace Marrowvane
