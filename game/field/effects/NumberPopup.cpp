/*
 * Decides which reports of damage, gold and spending become numbers, and keeps those in a ring of
 * fixed size. Damage goes through ShowDamage, which may hide it, add it to a neighbour or spawn a
 * new number; gold and spending first look for a free place near the counter. Spawn takes the next
 * slot and AddTo grows an existing number. The indices lastGold and lastSpend can outlive what
 * they point at, so a slot's alive flag and kind are checked before it is used again. Whatever
 * changes alive must keep activeCount in step, because lifetimes and drawing depend on it.
 */
#include "effects/NumberPopup.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "engine/device/Device.h"
#include "audio/AudioPool.h"
#include "cutlery/CutleryInstance.h"
#include "effects/LevelBurstFx.h"
#include "effects/NumberGlyphs.h"
#include "effects/NumberTiers.h"
#include "kit/UiScale.h"
#include "platform/GameSettings.h"
#include "platform/IntensityDirector.h"
#include "progression/VoidDoors.h"
#include "run/AscensionSystem.h"
#include "run/Homeward.h"
#include "run/LevelController.h"
#include "text/NumberFormat.h"

namespace Marrowvane {
namespace {

// From this many hits a second on, a hit adds to a number nearby that is still young and took few others.
struct Stage { float rate; int cap; float radius, window; };
// Rates must ascend, as MergeStage counts how many are reached. The cap includes the first report,
// so a cap of 4 allows three later ones. The first entry stands for no merging.
constexpr Stage Stages[] = {{0, 1, 0, 0}, {25, 4, 1, 0.25f}, {60, 8, 1.6f, 0.3f}, {140, 16, 2.4f, 0.35f}};
constexpr int ScanDepth = 48;  // among the newest ones
constexpr float DamageTau = 1, GoldTau = 0.8f;

// With 128 of the 256 slots in use, damage lives 0.46 seconds and gold 0.8 times that, about 0.37.
constexpr Vec2 LifetimeByLoad{0.7f, 0.22f};  // with an empty ring, with a full one
constexpr float GoldLifetimeScale = 0.8f;
constexpr double SpendMergeWindow = 0.3, TierShakeGap = 0.5;

constexpr int GoldMaxLines = 5;
constexpr float GoldBucketAtDensity1 = 0.012f;  // seconds in which a storm of coins adds up
constexpr Vec2 GoldSpreadRate{1.5f, 12};        // coins a second from which numbers begin to spread, and spread fully
constexpr Vec2 GoldBoxSize{0.3f, 0.075f};       // times the reference height
constexpr float GoldBoxGap = 0.004f, GoldCornerGap = 0.02f;  // times the screen's
// Of the counter's font, in ems.
constexpr float AscentEm = 1, DescentEm = 1 / 6.f, DigitHeightEm = 11 / 12.f, DigitAdvanceEm = 2 / 3.f;

} // namespace

void NumberPopup::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &NumberPopup::ClearNow);
    MakeLook();
}

// Needs the meshes from MakeLook, so it can't run before Created. Clearing them here takes the old
// numbers away without waiting for the next fill.
void NumberPopup::ClearNow() {
    for (Popup& popup : popups) popup.alive = false;
    activeCount = 0;
    damageRate = goldRate = {};
    hardest = 0;
    lastGold = lastSpend = -1;
    waitingGold = 0;
    for (Mesh* mesh : {damageMesh.Get(), goldMesh.Get()}) {
        mesh->Clear();
        mesh->Changed();
    }
}

// --- Damage ---

void NumberPopup::Report(Vec2 at, double damage, Mark mark, int minTier) {
    // The comparison also turns NaN away, since it is false for it.
    if (damage > 0 && std::isfinite(damage)) ShowDamage(at, damage, mark, minTier);
}
void NumberPopup::ReportZero(Vec2 at) { ShowDamage(at, 0, Mark::None, 0); }

int NumberPopup::TierOf(double damage) {
    const LevelController* level = LevelController::Instance;
    // Written with a negation so that a maximum of NaN is refused as well as zero, before the
    // division below.
    if (!level || !(level->MaxHp() > 0)) return 0;
    int tier = HighestTier;
    while (tier > 0 && damage / level->MaxHp() < NumberTiers[tier].from) --tier;
    return tier;
}

int NumberPopup::MergeStage() const {
    int stage = 0;
    // At 70 hits a second the rates 25 and 60 are reached and 140 isn't, which gives stage 2. The
    // rate fades only when the next hit is counted, so between hits the stage stands still.
    for (const Stage& next : std::span(Stages).subspan(1)) stage += damageRate.perSecond >= next.rate;
    return stage;
}

void NumberPopup::ShowDamage(Vec2 at, double damage, Mark mark, int minTier) {
    const int emphasis = mark == Mark::Emphasis;
    // Big hits are felt even where the player doesn't want to see them.
    if (const int setting = GameSettings::DamageNumbers()) {
        const int tier = std::min(std::max(minTier, TierOf(damage) + emphasis), HighestTier);
        // Setting 2 shows no number at all; other settings that aren't zero let tiers from 2 up
        // through. Hits hidden here still shake, but they don't count towards the merge rate.
        if (setting == 2 || tier < 2) return OnTierReached(tier);
    }
    damageRate.Count(Time::Now(), DamageTau);
    // A zero skips this test, or it would be lost whenever the field is crowded. LostInTheCrowd
    // also updates the hardest hit, so the order of these conditions decides which hits are
    // remembered.
    if (minTier < 1 && damage > 0 && LostInTheCrowd(damage)) return;

    if (const int stage = MergeStage(); stage > 0 && minTier < 1)
        if (Popup* target = FindMergeTarget(mark, at, stage)) {
            AddTo(*target, damage);
            ++target->merged;
            // The tier follows the sum, so several small hits can together reach a tier that none
            // of them had alone.
            return RaiseTier(*target, TierOf(target->amount) + emphasis);
        }

    Popup& popup = Spawn(Kind::Damage, at, damage);
    popup.mark = mark;
    RaiseTier(popup, TierOf(damage));
    RaiseTier(popup, minTier);
    if (emphasis) RaiseTier(popup, popup.tier + 1);
}

// When the field is full, only the hardest hits of the last moments are worth a number.
bool NumberPopup::LostInTheCrowd(double damage) {
    constexpr std::size_t Crowd = 100;  // pieces
    constexpr double Fading = 0.5, WorthTelling = 0.4;
    const double now = Time::Now();
    // After a hit of 100, half a second of quiet leaves about 37. In a crowd the next hit must
    // then reach 0.4 of that, about 14.7: 10 is dropped, 20 is shown.
    hardest = std::max(damage, hardest * std::exp((hardestAt - now) / Fading));
    hardestAt = now;
    return CutleryInstance::Active.size() >= Crowd && damage < WorthTelling * hardest;
}

NumberPopup::Popup* NumberPopup::FindMergeTarget(Mark mark, Vec2 at, int stage) {
    const Stage& rule = Stages[stage];
    const int size = int(popups.size());
    for (int back = 0; back < ScanDepth; ++back) {
        // Going back from the cursor passes the start of the ring: with the cursor at 3, five
        // steps back is slot 254. Gold and dead slots use up scan depth too.
        Popup& popup = popups[std::size_t(Mod(cursor - back, size))];
        // Age is measured from birth, not from the last punch, so a steady stream of hits can't
        // keep one number open for ever. Marks must match, or a crit would vanish into a plain
        // number.
        if (popup.alive && popup.kind == Kind::Damage && popup.mark == mark && Time::Now() - popup.born <= double(rule.window)
            && popup.merged + 1 < rule.cap && (popup.origin - at).SqrLength() <= rule.radius * rule.radius) return &popup;
    }
    return nullptr;
}

void NumberPopup::RaiseTier(Popup& popup, int tier) {
    tier = std::min(tier, HighestTier);
    // Reaching the same tier again does nothing, so a merged number shakes only when it climbs.
    if (tier <= popup.tier) return;
    popup.tier = std::uint8_t(tier);
    OnTierReached(tier);
}

void NumberPopup::OnTierReached(int tier) {
    if (tier < 2) return;
    // The gap limits the shake alone; the heavy hit below doesn't wait for it. It is measured in
    // Time::Real, unlike the ages of the numbers.
    if (LevelBurstFx::Instance && Time::Real() - lastTierShake >= TierShakeGap) {
        lastTierShake = Time::Real();
        LevelBurstFx::Instance->Shake(NumberTiers[tier].shake, 0.18f, FxWeight::Small);
    }
    if (tier >= 3 && AudioPool::Instance && !AudioPool::AsmrQuiet()) AudioPool::Instance->PlayHeavyHit(0.6f);
}

// --- Gold ---

void NumberPopup::ReportGold(double gold) {
    if (!(gold > 0) || !std::isfinite(gold) || VoidDoors::OneBlade() || Homeward::NoRewards()) return;
    const double now = Time::Now();
    const float bucket = GoldBucketAtDensity1 * Clamp01(IntensityDirector::Density());
    // At density 0 the bucket is 0 and nothing is added here. Gold that is added this way isn't
    // counted in goldRate.
    if (bucket > 0 && lastGold >= 0)
        if (Popup& last = popups[std::size_t(lastGold)]; last.alive && last.kind == Kind::Gold && now - last.born <= double(bucket)) return AddTo(last, gold);

    goldRate.Count(now, GoldTau);
    // The waiting sum is emptied before the call because ShowGold may store the whole again: 5
    // waiting and 3 new become 8. Otherwise the 5 would be shown twice.
    ShowGold(gold + std::exchange(waitingGold, 0));
}

void NumberPopup::ShowGold(double gold) {
    const double now = Time::Now();
    // On a logarithmic scale, about 4.2 coins a second is halfway between 1.5 and 12. The floor of
    // 0.01 keeps the logarithm finite.
    const float spread = InverseLerp(std::log(GoldSpreadRate.x), std::log(GoldSpreadRate.y), std::log(std::max(goldRate.perSecond, 0.01f)));

    int lines = 0, newest = -1;
    for (int i = 0; i < int(popups.size()); ++i) {
        const Popup& popup = popups[std::size_t(i)];
        // Numbers past their lifetime stay alive until Expire runs in LateUpdate, so they are left
        // out here.
        if (!popup.alive || popup.kind != Kind::Gold || now - popup.born >= double(popup.lifetime)) continue;
        ++lines;
        if (newest < 0 || popup.born > popups[std::size_t(newest)].born) newest = i;
    }
    // Where it wouldn't be readable, the newest one grows; without one it waits until what was spent has risen.
    Popup popup{.kind = Kind::Gold, .amount = gold};
    // A number outside the ring is written first, only to learn its length with the sign. No slot
    // is taken until a place is found.
    WriteGlyphs(popup);
    const GoldSpot spot = FindGoldSpot(popup.glyphCount, spread);
    // With at least one line, newest is a valid index. It also becomes lastGold, so the next coins
    // within the bucket go to the same number.
    if (lines >= GoldMaxLines || (lines > 0 && !spot.free)) {
        lastGold = newest;
        return AddTo(popups[std::size_t(newest)], gold);
    }
    if (!spot.free) {
        // LateUpdate tries again each frame, without counting the gold as new income.
        waitingGold = gold;
        return;
    }
    Spawn(Kind::Gold, spot.at, gold);
    lastGold = cursor;
}

void NumberPopup::ReportSpend(double gold) {
    if (!(gold > 0) || !std::isfinite(gold)) return;
    if (lastSpend >= 0)
        if (Popup& last = popups[std::size_t(lastSpend)];
            last.alive && last.kind == Kind::Spend && Time::Now() - last.born <= SpendMergeWindow)
            return AddTo(last, gold);
    Popup popup{.kind = Kind::Spend, .amount = gold};
    WriteGlyphs(popup);
    const GoldSpot spot = FindGoldSpot(popup.glyphCount, 0);
    // The place was chosen before the gold is removed and is used as it is. The indices in
    // lastGold may now point at a dead slot, which ReportGold checks for.
    if (!spot.free)
        for (Popup& seen : popups)  // what was earned makes way
            if (seen.alive && seen.kind == Kind::Gold) {
                seen.alive = false;
                --activeCount;
            }
    Spawn(Kind::Spend, spot.at, gold);
    lastSpend = cursor;
}

// Above the digits of the counter, wherever they stand in its rectangle.
Rect NumberPopup::GoldBox() const {
    const Vec2 screen{float(Screen::Width()), float(Screen::Height())};
    Vec2 size = GoldBoxSize * UiScale::RefHeight();
    float right = screen.x;
    float centre = screen.x - size.x / 2 - GoldCornerGap * screen.y, bottom = screen.y - size.y - GoldCornerGap * screen.y;
    if (const Node* counter = goldAnchor) {
        const Rect area = counter->WorldRect();
        centre = area.Centre().x;
        float digitsTop = area.Top();
        if (const Label* text = counter->Get<Label>()) {
            const Canvas* canvas = counter->GetCanvas();
            const float em = text->Size() * (canvas ? canvas->ScaleFactor() : 1);
            // Anchors count row by row from the upper left, three to a row.
            const int row = int(text->Anchor()) / 3, column = int(text->Anchor()) % 3;
            // For the middle row the line from ascent to descent is centred. With an em of 36 the
            // baseline is 15 pixels below the centre, and the digits' top 33 above that, 18 over
            // the centre.
            const float baselines[] = {area.Top() - em * AscentEm, area.Centre().y - em * (AscentEm - DescentEm) / 2, area.Bottom() + em * DescentEm};
            const float baseline = baselines[row];
            digitsTop = baseline + em * DigitHeightEm;
            const float width = std::min(float(text->CharacterCount()) * em * DigitAdvanceEm, area.width);
            if (column == 0) centre = area.Left() + width / 2;
            if (column == 2) centre = area.Right() - width / 2;
        }
        bottom = digitsTop + GoldBoxGap * screen.y;
        // Not out of the panel in which the counter stands, nor over the button in its corner.
        if (CornerButton && CornerButton->WorldRect().Bottom() < bottom + size.y) right = CornerButton->WorldRect().Left();
        size.x = std::min(size.x, right - area.Left() - GoldCornerGap * screen.y);
        centre = std::max(centre, area.Left() + size.x / 2);
    }
    // The box is pushed back inside the screen when the counter stands close to an edge.
    return {Clamp(centre, size.x / 2, right - size.x / 2) - size.x / 2, std::min(bottom, screen.y - size.y), size.x, size.y};
}

// In the row where it covers the least of the others; when it would cover any, rather right above one of them. They all rise.
NumberPopup::GoldSpot NumberPopup::FindGoldSpot(int glyphCount, float spread) const {
    const Rect box = GoldBox();
    // A short one may grow.
    const auto widthOf = [](int glyphs) { return float(std::max(glyphs, 7) * NumberGlyphs::CellWidth) * GoldTexel(); };
    // Numbers are measured as at least seven glyphs wide. Only the room left beside that is open
    // to spreading; at spread 0 they all stand in the centre.
    const float width = widthOf(glyphCount), height = NumberGlyphs::CellHeight * GoldTexel(), reach = std::max(0.f, (box.width - width) / 2) * spread;
    const float room = (float(Screen::Height()) - box.Bottom()) / height - 0.5f;  // in rows
    const auto counts = [](const Popup& popup) { return popup.alive && popup.kind != Kind::Damage && popup.glyphCount > 0; };

    Vec2 best;
    float least = std::numeric_limits<float>::max();
    const auto consider = [&](float y) {
        const Vec2 at{box.Centre().x + Random::Range(-reach, reach), y};
        float covered = 0;
        for (const Popup& other : popups) {
            if (!counts(other)) continue;
            const Vec2 off = at - GoldPlace(other);
            // The area shared with another number: with widths of 168 and heights of 30, an offset
            // of 100 by 20 covers 68 * 10 = 680.
            covered += std::max(0.f, (width + widthOf(other.glyphCount)) / 2 - std::abs(off.x)) * std::max(0.f, height - std::abs(off.y));
        }
        // Ties keep the earlier try, so lower rows win.
        if (covered < least) {
            best = at;
            least = covered;
        }
    };
    const int rows = Clamp(int(room), 1, 3), tries = reach > 0 ? 4 : 1;
    // Each row gets all its tries before the next one up. The first try always runs, so best is
    // set even when nothing is free.
    for (int attempt = 0; attempt < rows * tries && least > 0; ++attempt) consider(box.Bottom() + float(attempt / tries) * height);
    for (const Popup& other : popups) {
        if (least <= 0) break;
        const float above = GoldPlace(other).y + height + 1;
        if (counts(other) && above <= box.Bottom() + (room - 1) * height) consider(above);
    }
    return {best, least <= 0};
}

// --- The ring ---

NumberPopup::Popup& NumberPopup::Spawn(Kind kind, Vec2 origin, double amount) {
    cursor = (cursor + 1) % int(popups.size());
    Popup& popup = popups[std::size_t(cursor)];
    // The oldest slot is overwritten even if its number still shows, so its count is given back
    // first.
    if (popup.alive) --activeCount;
    const float life = Lerp(LifetimeByLoad.x, LifetimeByLoad.y, float(activeCount) / float(popups.size()));
    const double now = Time::Now();
    // Fields not named here return to their defaults, which clears the mark, tier and merge count
    // of the slot's last number.
    popup = {.alive = true, .kind = kind, .lifetime = life * (kind == Kind::Damage ? 1 : GoldLifetimeScale), .origin = origin,
             .born = now, .punchTime = now, .amount = amount};
    ++activeCount;
    WriteGlyphs(popup);
    return popup;
}

void NumberPopup::AddTo(Popup& popup, double amount) {
    // Two finite amounts can still add up to infinity. Birth and lifetime stay, so growing doesn't
    // prolong a number; it only pops again.
    popup.amount = Finite(popup.amount + amount);
    popup.punchTime = Time::Now();
    WriteGlyphs(popup);
}

void NumberPopup::WriteGlyphs(Popup& popup) {
    popup.glyphCount = 0;
    const auto add = [&](char c) {
        const int glyph = NumberGlyphs::Of(c);
        // Characters without a glyph are skipped, and what goes beyond MaxGlyphs is cut off at the
        // end.
        if (glyph >= 0 && popup.glyphCount < MaxGlyphs) popup.glyphs[popup.glyphCount++] = std::uint8_t(glyph);
    };
    if (popup.kind != Kind::Damage) add(popup.kind == Kind::Gold ? '+' : '-');
    NumberFormat::Buffer buffer;
    const int length = NumberFormat::Short(popup.amount, buffer);
    for (int i = 0; i < length; ++i) add(buffer[std::size_t(i)]);
}

} // namespace Marrowvane
