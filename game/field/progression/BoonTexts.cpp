// What a card does and what the cards taken do now, in words.

#include "bonus/CrepeDimension.h"
#include "bonus/FlipSword.h"
#include "bonus/HotTime.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "run/CutleryTable.h"
#include "text/Loc.h"
#include "text/NumberFormat.h"

namespace Marrowvane {

using enum BoonEffect;

namespace {

std::string Num(double value) { return NumberFormat::Plain(value); }

// The texts with one number that say the same of one card and of many.
const char* LineKey(BoonEffect effect) {
    switch (effect) {
        case DamagePercent: return "boon.fx.damage_pct";
        case GoldPercent: return "boon.fx.gold_pct";
        case DamageMult: return "boon.fx.damage_mult";
        case GoldMult: return "boon.fx.gold_mult";
        case SupplyCrate: return "boon.fx.supply_crate";
        case LegionCall: return "boon.fx.legion_call";
        case CursorSize: return "boon.fx.cursor_size";
        case JumpSpeed: return "boon.fx.jump_speed";
        case HoneyNow: return "boon.fx.honey_now";
        case CritChance: return "boon.fx.crit_chance";
        case ProjectileChance: return "boon.fx.shards_chance";
        case LightningChance: return "boon.fx.zap_chance";
        case BossSpoils: return "boon.fx.boss_spoils";
        case KillGoldMult: return "boon.fx.kill_gold";
        case BossDamage: return "boon.fx.boss_damage";
        case CritDamageMult: return "boon.fx.crit_damage";
        case MineDamageMult: return "boon.fx.mine_damage";
        default: return "";
    }
}

// At its limit the chance says nothing.
std::string ThunderLine(const std::string& points, double factor) {
    // The chance is compared as printed, so a remainder that prints like zero is dropped as well
    // and only the damage is told.
    return points == Num(0) ? Loc::F("boon.fx.zap_damage", Num(factor)) : Loc::F("boon.fx.thunder", points, Num(factor));
}

std::string MinionRestLine(double factor) { return factor > 0 ? Loc::F("boon.fx.minion_rest", Num(factor)) : Loc::T("boon.fx.no_rest"); }

} // namespace

std::string BoonSystem::RarityName(BoonRarity rarity) {
    return Loc::T(rarity == BoonRarity::Legendary ? "boon.rarity.legendary" : rarity == BoonRarity::Rare ? "boon.rarity.rare" : "boon.rarity.common");
}
// The numbers are places in RelicRarity, to which RarityColor casts them: Common 0, Rare 1,
// Legendary 3. Epic's 2 is never returned. Reordering RelicRarity would change the colours of the
// cards.
int BoonSystem::RarityTier(BoonRarity rarity) { return rarity == BoonRarity::Legendary ? 3 : rarity == BoonRarity::Rare ? 1 : 0; }
Color BoonSystem::RarityColor(BoonRarity rarity) { return RelicSystem::RarityColor(RelicRarity(RarityTier(rarity))); }

Sprite* BoonSystem::Icon(const BoonDef* def) { return TreeNodeIcons::Get(def ? def->glyph : TreeNodeIcons::Glyph::Star); }
bool BoonSystem::TryCorner(const BoonDef* def, Sprite*& sprite) {
    sprite = def && def->corner != TreeNodeIcons::Corner::None ? TreeNodeIcons::Get(def->corner) : nullptr;
    return sprite != nullptr;
}

// A card on offer shows what it will really add: all of it, or what still fits under the limit.
std::string BoonSystem::ChanceText(const BoonDef& def) {
    const double points = EffectBoost * double(def.Value());
    // Without a room the full points stand. The 0.001 keeps rounding noise from replacing the
    // points of a card that just fits. With 10 points and room for 4 it says 4; with a room of -2
    // it says 0.
    const auto room = IsOfferedNow(def) ? ChanceRoom(def.effect) : std::nullopt;
    return Num(room && points > *room + 0.001 ? std::max(0.0, *room) : points);
}

// Of all its cards, as much as fits.
std::string BoonSystem::HeldChanceText(const BoonDef& def) const {
    const double points = EffectBoost * double(def.Value()) * Stacks(def.id);
    // The held cards are already counted in this room, so it turns negative by as much as they
    // overshoot. 30 points with a room of -5 give 25, with a room of 12 all 30, and with -40 the
    // floor of 0.
    const auto room = ChanceRoom(def.effect);
    return Num(room ? std::min(points, std::max(0.0, points + *room)) : points);
}

bool BoonSystem::HasLimit(BoonEffect effect) {
    // The effects whose line can show less than the card's value because little room is left. The
    // list is kept by hand.
    return effect == CritChance || effect == ProjectileChance || effect == LightningChance || effect == LightningStorm || effect == SupplyCrate || effect == CrackedFruit;
}

std::string BoonSystem::EffectLine(const BoonDef* def) {
    // Tells of one card by itself, not of the sum held. Instance is used unchecked only behind
    // IsOfferedNow, which therefore must say no while there is no BoonSystem.
    if (!def) return {};
    const double value = double(def->Value()), cap = double(def->Cap());
    const std::string plain = Num(value), boosted = Num(EffectBoost * value);
    // A period of exactly 60 takes the wording by the minute, and one below 1 is printed as 1.
    // Step and ceiling are boosted, the period is not.
    const auto growing = [&](const char* key, const char* minuteKey) {
        return Loc::F(def->period == 60 ? minuteKey : key, Num(double(std::max(1.f, def->period))), boosted, Num(EffectBoost * cap));
    };
    switch (def->effect) {
        case AgingDamage: return growing("boon.fx.aging_damage", "boon.fx.aging_damage.minute");
        case AgingGold: return growing("boon.fx.aging_gold", "boon.fx.aging_gold.minute");
        case StallDamage: return growing("boon.fx.stall_damage", "boon.fx.stall_damage.minute");
        case SupplyCrate: {
            const CutleryDef* best = BestTier();
            // On offer, the card promises no more than crates may still grant: with a cap of 10
            // and 8 granted, a card of 3 shows 2.
            const double pieces = IsOfferedNow(*def) ? std::min(value, double(Instance->catalog->extraCutleryCap - Instance->CrateGranted())) : value;
            return Loc::F(LineKey(def->effect), Num(pieces)) + (best ? " · " + best->Name() : "");
        }
        case SuperMinion: return Loc::T("boon.fx.super_minion");
        case DoublePick: return Loc::T("boon.fx.double_pick");
        case CritChance:
        case ProjectileChance:
        case LightningChance: return Loc::F(LineKey(def->effect), ChanceText(*def));
        case FlipNow: return value > 0 ? Loc::F("boon.fx.flip_now_chance", boosted) : Loc::T("boon.fx.flip_now");
        case CrepeNow: return value > 0 ? Loc::F("boon.fx.portal_now_chance", boosted) : Loc::T("boon.fx.portal_now");
        case TicketBundle: return Loc::P("boon.fx.ticket_bundle", value, plain);
        case ExecuteDamage: return Loc::F("boon.fx.execute", Num(double(def->value2)), plain);
        case CrackedFruit: {
            // On offer, the gain is the percent with this card less the percent without it, so
            // what the limit swallows is left out. Otherwise the value counts up to the cap. The
            // boost comes last in both cases.
            const double percent = IsOfferedNow(*def) ? Instance->CrackedPercent(def) - Instance->CrackedPercent() : std::min(value, cap);
            return Loc::F("boon.fx.cracked", Num(EffectBoost * percent));
        }
        case MinionNoRest: return MinionRestLine(value);
        // The enum is spelled out because BoonSystem has a member TopTierMult, which hides the
        // bare name inside its methods.
        case BoonEffect::TopTierMult: {
            const CutleryDef* best = BestTier();
            return best ? Loc::F("boon.live.top_tier", best->Name(), plain) : Loc::F("boon.fx.top_tier", plain);
        }
        case Frenzy: return Loc::F("boon.fx.frenzy", Num(double(def->period)), plain);
        case LightningStorm: {  // there is one in a run: once it is held, what fits of it is known
            // ChanceText cuts only cards on offer; for a held one HeldChanceText takes off what
            // lies over the limit.
            const bool held = Instance && Instance->Stacks(def->id) > 0;
            return ThunderLine(held ? Instance->HeldChanceText(*def) : ChanceText(*def), double(def->value2));
        }
        case DamagePercent:
        case GoldPercent:
        case CursorSize:
        case JumpSpeed:
        case BossSpoils: return Loc::F(LineKey(def->effect), boosted);
        default: return Loc::F(LineKey(def->effect), plain);
    }
}

// --- What works now ---

struct BoonSystem::Lines {
    std::string& text;
    int cards;
    void Add(const std::string& line) { text += (text.empty() ? "" : "\n") + line; }
    void AddCounted(const std::string& line) { Add(cards < 2 ? line : Loc::F("boon.live.cards", line, cards)); }
};

bool BoonSystem::AppendLive(const BoonDef* def, std::string& text) const {
    // Without a held card the text stays untouched and the answer is false.
    const int cards = def ? Stacks(def->id) : 0;
    if (cards < 1) return false;
    Lines lines{text, cards};
    const double value = double(def->Value()), boosted = EffectBoost * value * cards;
    // The first line tells whether the requested event still waits, and is dropped when its system
    // isn't there; the second gives the chance, if there is one. Either can stand without the
    // other.
    const auto event = [&](const auto& instance, float percent, const char* key) {
        if (instance) lines.Add(Loc::T(instance->BoonRequestQueued() ? "boon.live.queued" : "boon.live.arrived"));
        if (percent > 0) lines.Add(Loc::F(key, Num(double(percent))));
    };
    switch (def->effect) {
        case DamagePercent:
        case GoldPercent:
        case JumpSpeed: lines.AddCounted(Loc::F(LineKey(def->effect), Num(boosted))); break;
        case DamageMult:
        // Multipliers compound instead of adding up: 1.5 on three cards is 1.5 × 1.5 × 1.5 =
        // 3.375. A negative value counts as 0.
        case GoldMult: lines.AddCounted(Loc::F(LineKey(def->effect), Num(Finite(std::pow(std::max(0.0, value), cards))))); break;
        case AgingDamage:
        case AgingGold:
        case StallDamage: AppendGrowing(*def, lines); break;
        case SupplyCrate: lines.Add(Loc::F("boon.live.extra_cutlery", CrateGranted(), catalog->extraCutleryCap)); break;
        case LegionCall: {
            int pieces = 0;
            // Sums the pieces granted in this run, from which the next line takes those of the
            // crates: 12 with 5 from crates leave 7.
            for (const IdLevelEntry& granted : run.cutlery.Entries()) pieces = AddSat(pieces, granted.level);
            lines.Add(Loc::F("boon.live.extra_cutlery_free", std::max(0, pieces - CrateGranted())));
            break;
        }
        case CursorSize: lines.AddCounted(Loc::F("boon.live.cursor", Num(boosted))); break;
        case HoneyNow:
            lines.AddCounted(Loc::F("boon.live.honey", Num(value * cards)));
            if (HotTime::Instance) lines.Add(Loc::T(HotTime::Instance->BoonRequestQueued() ? "boon.live.pot_queued" : "boon.live.pot_arrived"));
            break;
        case SuperMinion: lines.Add(Loc::T("boon.live.summoned")); break;
        case CritChance:
        case ProjectileChance:
        case LightningChance: lines.AddCounted(Loc::F(LineKey(def->effect), HeldChanceText(*def))); break;
        case FlipNow: event(FlipSword::Instance, FlipChancePercent, "boon.live.flip_chance"); break;
        case CrepeNow: event(CrepeDimension::Instance, CrepeChancePercent, "boon.live.portal_chance"); break;
        case DoublePick: lines.Add(Loc::T(run.doubleNext ? "boon.fx.double_pick" : "boon.live.used")); break;
        case BossSpoils: lines.Add(Loc::P("boon.live.spoils", cards, Num(boosted), cards)); break;
        case TicketBundle: lines.Add(Loc::F("boon.live.tickets", RoundToInt(value * cards))); break;
        // The threshold is kept as a fraction and printed as a percent: 0.15 becomes 15.
        case ExecuteDamage: lines.Add(Loc::F("boon.live.execute", Num(double(ExecuteThreshold) * 100), Num(ExecuteMult))); break;
        case CrackedFruit: lines.AddCounted(Loc::F("boon.live.cracked", Num(double(CrackedFraction) * 100))); break;
        // This figure and those of the cases down to Frenzy are the factors now in force, not the
        // card's own value, so no number of cards is added.
        case KillGoldMult: lines.Add(Loc::F(LineKey(def->effect), Num(KillGoldFactor))); break;
        case BossDamage: lines.Add(Loc::F(LineKey(def->effect), Num(BossDamageMult))); break;
        case CritDamageMult: lines.Add(Loc::F(LineKey(def->effect), Num(double(CritDamageFactor)))); break;
        case MineDamageMult: lines.Add(Loc::F(LineKey(def->effect), Num(double(MineDamageFactor)))); break;
        case MinionNoRest: lines.Add(MinionRestLine(double(MinionRestFactor))); break;
        case BoonEffect::TopTierMult:
            lines.Add(Loc::F("boon.live.top_tier", TopTierDef ? TopTierDef->Name() : Loc::T("boon.live.top_tier_any"), Num(TopTierMult)));
            break;
        case Frenzy: {
            lines.Add(Loc::F("boon.live.frenzy", Num(double(FrenzySeconds)), Num(FrenzyMult)));
            // What is left since the last kill, rounded up for display: 6 seconds with 4.2 gone
            // leave 1.8, shown as 2. Without a LevelController it is 0 and the line says idle.
            const double left = LevelController::Instance ? double(FrenzySeconds) - SinceKill() : 0;
            lines.Add(left > 0 ? Loc::F("boon.live.frenzy_left", CeilToInt(left)) : Loc::T("boon.live.frenzy_idle"));
            break;
        }
        case LightningStorm: lines.Add(ThunderLine(HeldChanceText(*def), double(LightningShareFactor))); break;
    }
    return true;
}

// Cards that age step one by one, each from its own pick; those that wait for a kill step together.
void BoonSystem::AppendGrowing(const BoonDef& def, Lines& lines) const {
    const bool stall = def.effect == StallDamage;
    const double value = EffectBoost * double(def.Value()), cap = EffectBoost * double(def.Cap()), period = PeriodFor(def);
    double percent = 0, wait = -1;  // until the next step; −1 when all are fully grown
    // Adds what this many cards have reached after these seconds and keeps the shortest wait. With
    // a period of 30 and 70 seconds gone, the next step is due at 90, so 20 remain; at exactly 60
    // the whole 30 remain. The period divides, so it must be above 0.
    const auto count = [&](double seconds, int cards) {
        percent += EffectBoost * PercentAfter(def, seconds) * cards;
        const double next = period * (std::floor(seconds / period) + 1) - seconds;
        // Both sides are without the boost here. A card at its cap adds no wait.
        if (PercentAfter(def, seconds) < double(def.Cap())) wait = wait < 0 ? next : std::min(wait, next);
    };
    // Stall cards share the time since the last kill and count in one go. Aging cards are found by
    // the address of their def and run from their own pick; a pick time ahead of the clock counts
    // as 0 seconds.
    if (stall) count(SinceKill(), lines.cards);
    else for (const AgingCard& card : run.aging) if (card.def == &def) count(std::max(0.0, Time::Now() - card.since), 1);

    lines.AddCounted(Loc::F(def.effect == AgingGold ? "boon.live.gold_of_max" : "boon.live.damage_of_max", Num(percent), Num(cap * lines.cards)));
    // Each card beyond the first adds SpeedupPerCard to the pace: at 0.25, three cards run at 1.5.
    if (lines.cards > 1) lines.Add(Loc::F("boon.live.speed", Num(1 + SpeedupPerCard * (lines.cards - 1))));
    // Stall cards step at once, so their gain is multiplied by their number; for aging cards it is
    // that of one card. The wait is rounded up and never shown below 1.
    if (wait < 0) lines.Add(Loc::T("boon.live.maxed"));
    else lines.Add(Loc::F("boon.live.next_step", Num(stall ? value * lines.cards : value), std::max(1, CeilToInt(wait))));
    if (stall) lines.Add(Loc::T("boon.live.stall_reset"));
}

} // namespace Marrowvane
