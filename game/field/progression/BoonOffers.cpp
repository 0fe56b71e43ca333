// Bosses pay picks, a pick is dealt as cards, and a card is taken.

#include "bonus/CrepeDimension.h"
#include "bonus/FlipSword.h"
#include "bonus/HotTime.h"
#include "cutlery/CutlerySpawner.h"
#include "input/TouchBrushes.h"
#include "kit/Mulberry.h"
#include "landing/LandingResolver.h"
#include "minions/MiniFruitManager.h"
#include "persistence/PlayLog.h"
#include "progression/BoonSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "progression/VoidPerks.h"
#include "progression/WeightedPick.h"
#include "run/AscensionSystem.h"
#include "run/CutleryTable.h"
#include "run/PlayfieldBounds.h"
#include "run/SpecialKeys.h"
#include "run/UpgradeSystem.h"

namespace Marrowvane {

using enum BoonEffect;

// The catalogue is chosen first because dealing and lookups read it without a null check. Taking
// the reset handler off before adding it keeps it registered once, even if this runs again.
void BoonSystem::Created() {
    Instance = this;
    if (!catalog) catalog = &BoonCatalog::Shared();
    AscensionSystem::OnRunReset.Remove(this, &BoonSystem::OnRunReset);
    AscensionSystem::OnRunReset.Add(this, &BoonSystem::OnRunReset);
    HookLevel();
    Rebake();
}

// The baked values are static and outlive the component. So the current instance puts them back to
// neutral, and one that was already replaced leaves the values of its successor alone.
void BoonSystem::Destroyed() {
    if (Instance != this) return;
    run = {};
    Bake(1);
}

// The level is looked up every frame, as it can be replaced during play. A changed relic boost
// bakes at once, without waiting for the next tick of the growing cards.
void BoonSystem::Update() {
    HookLevel();
    const double now = Time::Now();
    if (growing && now >= nextTick) {
        constexpr double Tick = 0.25;
        // Counted from now and not from the missed tick, so a long frame leads to one bake and not
        // to several in a row.
        nextTick = now + Tick;
        Rebake();
    } else if (CurrentBoost() != EffectBoost) {
        Rebake();
    }
}

// Moves the kill handler from the old level to the current one. While the level stays the same it
// returns at once, so calling it every frame costs little and no kill counts twice.
void BoonSystem::HookLevel() {
    if (hookedLevel == LevelController::Instance) return;
    if (hookedLevel) hookedLevel->OnKillResolved.Remove(this, &BoonSystem::OnKillResolved);
    hookedLevel = LevelController::Instance;
    if (hookedLevel) hookedLevel->OnKillResolved.Add(this, &BoonSystem::OnKillResolved);
}

// Empties the run but neither bakes nor tells anyone: callers must do both afterwards, as
// OnRunReset does itself and Import and Restore do through Resume. The run number lies outside the
// run so that it survives this.
void BoonSystem::Clear() {
    run = {};
    ++runNumber;
    nextTick = 0;
}

void BoonSystem::OnRunReset() {
    // In this order listeners of OnChanged already read the values of the new, empty run.
    Clear();
    Rebake();
    OnChanged();
}

// Royal boons come only with every few bosses; the first one always pays.
void BoonSystem::OnKillResolved(const LevelController::KillInfo& kill) {
    // Counts kills of all sorts, not just bosses, because the number goes into the seed in Draw.
    run.kills = AddSat(run.kills, 1);
    const bool pays = kill.isBoss && !kill.final;
    if (pays) {
        if (Def(SpoilsId)) AddStacks(SpoilsId, 1);
        // The stacks of the spoils card double as the count of paying bosses. With a cadence of 3,
        // bosses 1, 4 and 7 give a pick, since (4 - 1) % 3 is 0; with a cadence of 1 each of them
        // does.
        const int bosses = Stacks(SpoilsId), cadence = VoidPerks::RoyalBoons() ? catalog->royalCadence : 1;
        if (bosses < 2 || (bosses - 1) % cadence == 0) run.pending = AddSat(run.pending, 1);
    }
    if (pays || growing) Rebake();
    if (pays) OnChanged();
}

void BoonSystem::DebugGrantPending(int picks) {
    if (picks < 1) return;
    run.pending = AddSat(run.pending, picks);
    OnChanged();
}

// --- The cards taken ---

void BoonSystem::AddStacks(std::string_view id, int count) {
    // A first card of its kind creates the entry here, and with it its place in PickOrder.
    int& stacks = run.stacks[id];
    stacks = std::min(AddSat(stacks, count), MostStacks);
}

// Spoils count too, as they are stacks like the others.
int BoonSystem::PickedCount() const {
    int count = 0;
    for (const IdLevelEntry& picked : PickOrder()) count = AddSat(count, picked.level);
    return count;
}

// Compares addresses, which works because offers point into the catalogue and hold no copies. A
// card already taken or dropped no longer counts as offered.
bool BoonSystem::IsOfferedNow(const BoonDef& def) {
    const BoonOffer* offer = Instance ? Instance->run.offer.get() : nullptr;
    if (!offer) return false;
    const auto card = std::find(offer->cards.begin(), offer->cards.end(), &def);
    return card != offer->cards.end() && !offer->taken[std::size_t(card - offer->cards.begin())];
}

// Takes one card of the open offer and returns false, with nothing changed, for an offer that has
// closed meanwhile, a bad index or a card already gone. The local pointer keeps the offer alive
// when the run lets go of it below.
bool BoonSystem::Pick(const BoonOffer* offer, int index) {
    const std::shared_ptr<BoonOffer> open = run.offer;
    if (!open || open.get() != offer || index < 0 || index >= int(open->cards.size()) || open->taken[std::size_t(index)] || open->picksLeft < 1) return false;
    const BoonDef& card = *open->cards[std::size_t(index)];
    // Marked before the card works, so that nothing called from here on can take it a second time.
    open->taken[std::size_t(index)] = true;
    Apply(card);
    PlayLog::RecordBoon(card.id);
    // Must come before DropUseless, which judges the other cards by the baked bonuses: with the
    // old ones a chance just filled to its limit would still seem to have room.
    Rebake();
    if (--open->picksLeft > 0) DropUseless(*open);
    // An offer costs one pending pick however many cards it allowed. If the first of two picks
    // leaves no useful card, the second pick lapses.
    if (open->picksLeft < 1 || open->Untaken() == 0) {
        run.offer = nullptr;
        run.pending = std::max(0, run.pending - 1);
    }
    pickedAt = Time::Now();
    OnPicked(card);
    OnChanged();
    return true;
}

// --- Dealing ---

BoonSystem::Offer BoonSystem::BeginOffer() {
    // An open offer is handed back as it is, so asking again never deals new cards. The pending
    // pick is spent when the offer closes, not here.
    if (run.offer || run.pending < 1) return run.offer;
    auto offer = std::make_shared<BoonOffer>();
    offer->cards = Draw();
    if (offer->cards.empty()) {
        Log::Warning("[BoonSystem] 뽑을 비법이 없다 — 선택권 한 장을 버린다. boons.json을 확인할 것.");
        // Without this the same pick would stay pending with nothing to show for it. A promised
        // double pick is kept for the next offer.
        --run.pending;
    } else {
        offer->taken.assign(offer->cards.size(), false);
        // With a single card on the table a double pick shrinks to one, and the promise is used up
        // all the same.
        offer->picksLeft = std::min(run.doubleNext ? 2 : 1, int(offer->cards.size()));
        run.doubleNext = false;
        run.offer = offer;
    }
    OnChanged();
    return run.offer;
}

// The same run at the same point always deals the same cards, so that loading a save again changes nothing.
std::vector<const BoonDef*> BoonSystem::Draw() {
    constexpr std::size_t Cards = 3;
    // Unsigned on purpose of the arithmetic: large products wrap around, where signed ones would
    // be undefined.
    const auto part = [](int count, std::uint32_t factor) { return std::uint32_t(count) * factor; };
    const int ascensions = AscensionSystem::Instance ? AscensionSystem::Instance->TotalAscensions() : 0;
    // With 2 ascensions, no transcend, 10 kills and 1 earlier draw the seed is 15838 + 0 + 10 +
    // 104729 = 120577. The draws make two offers differ that are dealt at the same kill count.
    Mulberry dealer(part(ascensions, 7919) + part(TranscendSystem::Count(), 15485863) + part(run.kills, 1) + part(run.draws, 104729));
    const auto chance = [&] { return dealer.Next(); };
    run.draws = AddSat(run.draws, 1);

    const BoonCatalog::Weights& weights = VoidPerks::RoyalBoons() ? catalog->royalWeights : catalog->weights;
    std::vector<const BoonDef*> pool = BuildPool(), drawn;
    // Each card takes two rolls, first for a rarity and then for a card within it, so many cards
    // of one rarity don't make that rarity more likely. A rarity with no card left weighs 0.
    while (!pool.empty() && drawn.size() < Cards) {
        const auto has = [&](int rarity) { return std::any_of(pool.begin(), pool.end(), [&](const BoonDef* def) { return int(def->rarity) == rarity; }); };
        int rarity = PickByWeight(BoonRarityCount, [&](int r) { return has(r) ? weights[std::size_t(r)] : 0; }, chance);
        // No rarity present has a weight of its own: the first card left decides.
        if (rarity < 0) rarity = int(pool.front()->rarity);
        // The result is used as an index unchecked. That holds because the chosen rarity is in the
        // pool and FitsNow admits no card without a positive weight.
        const int card = PickByWeight(int(pool.size()), [&](int i) {
            const BoonDef& def = *pool[std::size_t(i)];
            return int(def.rarity) == rarity ? WeightOf(def) : 0;
        }, chance);
        drawn.push_back(pool[std::size_t(card)]);
        // Out of the pool, so that the cards of an offer all differ.
        pool.erase(pool.begin() + card);
    }
    return drawn;
}

// After a transcend runs are quick, and what grows slowly is worth less.
float BoonSystem::WeightOf(const BoonDef& def) {
    const bool slow = def.effect == AgingDamage || def.effect == AgingGold || def.effect == StallDamage;
    return def.weight * (slow && TranscendSystem::Count() > 0 ? 0.25f : 1);
}

// What decides which cards make sense in this run.
struct BoonSystem::Facts {
    const SkillTreeSystem* tree;
    bool cursorRoom, crateRoom, superRoom;
    bool goldBuys;  // behind the door of one blade, and once all tools are as good as full, there is nothing to buy
};

// Whether gold still makes the tools better: the last levels of the plain upgrades hardly do.
static bool GoldHelps(const UpgradeSystem& shop) {
    using Track = UpgradeSystem::Track;
    // With 40 open levels and a share of 0.75, a track counts as worth buying up to level 29.
    const auto sells = [&](const CutleryDef& def, Track track, double upTo) { return shop.GetLevel(track, &def) < upTo * shop.OpenLevel(track, &def); };
    return shop.Table() && std::ranges::any_of(shop.Table()->tiers, [&](const CutleryDef& def) {
        return shop.IsUnlocked(&def) && (sells(def, Track::Count, 1) || std::ranges::any_of(UpgradeSystem::UpgradeTracks, [&](Track track) {
            return sells(def, track, track == Track::Gold || track == Track::Damage ? 0.75 : 1);
        }));
    });
}

// Late in the game all tools hurt alike, and there are hundreds of them: then the best one alone, or some more of each, would add
// less than a common card does.
bool BoonSystem::BeatsACommonCard(const BoonDef& def) const {
    const CutlerySpawner* drawer = CutlerySpawner::Instance;
    const UpgradeSystem* shop = UpgradeSystem::Instance;
    // With nothing to compare by, the card stays in.
    if (!drawer || !shop || !shop->Table()) return true;
    double all = 0, best = 0, oneOfEach = 0;
    bool moreToCome = false;  // of the best
    for (int tier = 0; tier < shop->Table()->Count(); ++tier) {
        const CutleryDef* tool = shop->Table()->Get(tier);
        const double each = LandingResolver::SpotlessDamage(tool), together = each * drawer->Owned(tier, tool);
        // Tools of locked tiers count towards the total, but not towards the best tier or one of
        // each.
        all += together;
        if (!shop->IsUnlocked(tool)) continue;
        // Overwritten at each unlocked tier, so the last one in table order stands as the best,
        // whatever its damage.
        best = together, oneOfEach += each;
        moreToCome = shop->GetCountLevel(tool) < shop->OpenLevel(UpgradeSystem::Track::Count, tool);
    }
    double common = 0;
    for (const BoonDef& other : Defs())
        if (other.rarity == BoonRarity::Common && other.effect == DamagePercent) common = std::max(common, EffectBoost * double(other.Value()) / 100);
    // Say all tools deal 1000, the best tier 300 of it, and the common card gives 30%, so 300. A
    // factor of 1.5 adds just 300 * 0.5 = 150 and is refused, unless more of that tier can still
    // be bought.
    if (def.effect == BoonEffect::TopTierMult) return moreToCome || best * (double(def.Value()) - 1) >= common * all;
    return oneOfEach * double(def.Value()) >= common * all;
}

// Worked out anew for each deal and after the first of two picks, since a taken card can use up
// the room. A missing spawner or minion manager means no room, while a missing shop doesn't rule
// out gold.
BoonSystem::Facts BoonSystem::FactsNow() const {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    Facts facts{.tree = tree};
    facts.cursorRoom = CursorHasRoom(tree);
    facts.crateRoom = CutlerySpawner::Instance && CrateRequested() < catalog->extraCutleryCap;
    facts.superRoom = MiniFruitManager::Instance && !MiniFruitManager::Instance->HasSuper();
    facts.goldBuys = !VoidDoors::OneBlade() && (!UpgradeSystem::Instance || GoldHelps(*UpgradeSystem::Instance));
    return facts;
}

// Whether the tree opened what a card needs.
static bool Open(BoonNeed need, const SkillTreeSystem* tree) {
    // Without a tree, cards that need one of its other unlocks stay out.
    if (!tree) return need == BoonNeed::None || need == BoonNeed::Honey;
    switch (need) {
        case BoonNeed::None: return true;
        case BoonNeed::Honey: return tree->HoneyZoneUnlocked();
        case BoonNeed::Crit: return tree->CritUnlocked();
        case BoonNeed::Projectile: return tree->ProjectileChance() > 0;
        case BoonNeed::Lightning: return tree->SpecialChance(SpecialKeys::Lightning) > 0;
        case BoonNeed::Flip: return tree->FlipSwordUnlocked();
        case BoonNeed::Crepe: return tree->CrepeUnlocked();
        case BoonNeed::Garden: return tree->GardenUnlockedCached();
        case BoonNeed::Minion: return tree->MinionMaxCount() > 0;
        case BoonNeed::KillGold: return tree->KillGoldSeconds() > 0;
        case BoonNeed::Mine: return tree->SpecialChance(SpecialKeys::Mine) > 0;
    }
    return false;
}

std::vector<const BoonDef*> BoonSystem::BuildPool() const {
    const Facts facts = FactsNow();
    std::vector<const BoonDef*> pool;
    for (const BoonDef& def : Defs()) if (FitsNow(def, facts)) pool.push_back(&def);
    // Tickets alone would make a poor legend: they come only beside another one.
    const auto legend = [](const BoonDef* def) { return def->rarity == BoonRarity::Legendary; };
    // Also true when there is no legend at all; then nothing is erased.
    if (std::none_of(pool.begin(), pool.end(), [&](const BoonDef* def) { return legend(def) && def->effect != TicketBundle; })) std::erase_if(pool, legend);
    return pool;
}

// Whether one more card of its kind would change the run at all.
bool BoonSystem::DoesAnything(const BoonDef& def, const Facts& facts) const {
    switch (def.effect) {
        case SupplyCrate: return facts.crateRoom;
        case CursorSize: return facts.cursorRoom;
        case SuperMinion: return facts.superRoom;
        case MinionNoRest: return MinionRestFactor > 0;  // who never rests can't rest less
        // A cap of zero or less means no limit.
        case CrackedFruit: return !(def.Cap() > 0) || CrackedPercent() < def.Cap();
        case CritChance:
        case ProjectileChance:
        // No value means no known limit, so the card counts as useful. The small margin keeps a
        // rounding remainder from passing for room.
        case LightningChance: return ChanceRoom(def.effect).value_or(1) > 0.001;
        default: return true;
    }
}

// The first of two picks may leave nothing to do for another card.
void BoonSystem::DropUseless(BoonOffer& offer) const {
    // Useless cards are marked as taken and not removed, so places stay valid for whoever shows
    // the offer.
    const Facts facts = FactsNow();
    for (std::size_t i = 0; i < offer.cards.size(); ++i)
        if (!DoesAnything(*offer.cards[i], facts)) offer.taken[i] = true;
}

// Stricter than DoesAnything, which it includes: this decides what may be dealt, the other what is
// still worth keeping on the table.
bool BoonSystem::FitsNow(const BoonDef& def, const Facts& facts) const {
    const bool goldOnly = def.effect == GoldPercent || def.effect == AgingGold || def.effect == GoldMult || def.effect == KillGoldMult;
    if (!(def.weight > 0) || !Open(def.need, facts.tree)) return false;
    if (goldOnly && !facts.goldBuys) return false;
    if (def.effect == TicketBundle && VoidPerks::RoyalBoons()) return false;
    // A maxPerRun of 0 sets no limit.
    if ((def.maxPerRun > 0 && Stacks(def.id) >= def.maxPerRun) || !DoesAnything(def, facts)) return false;
    switch (def.effect) {
        case LegionCall: return CutlerySpawner::Instance && BeatsACommonCard(def);
        case BoonEffect::TopTierMult: return BeatsACommonCard(def);
        case HoneyNow: return bool(HotTime::Instance);
        case FlipNow: return bool(FlipSword::Instance);
        case CrepeNow: return bool(CrepeDimension::Instance);
        case CritChance:
        case ProjectileChance:
        case LightningChance: {
            // At least half of the card must still fit under the limit.
            const auto room = ChanceRoom(def.effect);
            // A card of 10 points at a boost of 1 needs 5 points of room: with 4 left it isn't
            // dealt.
            return !room || *room + 0.001 >= 0.5 * EffectBoost * double(def.value);
        }
        default: return true;
    }
}

// Cap and chance are fractions, the bonus is in points: a cap of 0.5, a chance of 0.3 and a bonus
// of 15 leave 20 - 15 = 5. Empty when there is no tree or the effect has no such limit.
std::optional<double> BoonSystem::ChanceRoom(BoonEffect effect) {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    if (!tree) return {};
    const auto room = [](float cap, float chance, float bonus) { return double((cap - chance) * 100 - bonus); };
    switch (effect) {
        case CritChance: return room(tree->CritChanceCap(), tree->CritChance(), CritBonus);
        case ProjectileChance: return room(tree->ProjectileChanceCap(), tree->ProjectileChance(), ProjectileBonus);
        case LightningChance:
        case LightningStorm: return room(tree->SpecialChanceCap(), tree->SpecialChance(SpecialKeys::Lightning), LightningBonus);
        default: return {};
    }
}

// A larger circle is no gift once it spans the field.
bool BoonSystem::CursorHasRoom(const SkillTreeSystem* tree) {
    const Rect field = PlayfieldBounds::PlayfieldRect;
    if (!tree) return true;
    if (!tree->CursorCircleUnlocked()) return false;
    if (!(field.width > 0) || !(field.height > 0)) return true;
    const float radius = tree->ClickRadius() + (TouchBrushes::Active() ? TouchBrushes::Delta() : 0);
    // The limit is half the diagonal: 750 for a field of 1200 by 900.
    return radius < std::hypot(field.width, field.height) * 0.5f - 0.001f;
}

} // namespace Marrowvane
