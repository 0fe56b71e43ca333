/*
 * Measures what each source brings in a second, for gold and damage apart. Add puts an amount into
 * the source's slot, and Read turns the faded sum into a rate. Meters fade only when touched, by
 * the time passed since the last touch. The slots are shared by all callers and filled in order of
 * first appearance; the first Add also hooks Clear to the run reset, which empties the meters but
 * keeps the slots.
 */
#include "run/Contribution.h"

#include "run/AscensionSystem.h"
#include "run/CutleryTable.h"
#include "text/Loc.h"

namespace Marrowvane {

namespace {

// Fades by itself; a steady income of R a second makes it read R.
struct Meter {
    double sum = 0, at = 0;
    void Decay(double tau) {
        const double now = Time::Now(), passed = now - at;
        if (passed <= 0) return;
        // Exponential fading gives the same result in one long step or many short ones, so it
        // doesn't matter how often a meter is read.
        sum *= std::exp(-passed / tau);
        at = now;
    }
};
struct Slot {
    std::string id;
    Meter meters[2];  // by kind
};
Slot slots[Contribution::MaxSources];
int count = 0;
bool hooked = false;

double TauOf(Contribution::Kind kind) { return kind == Contribution::Kind::Damage ? Contribution::DamageTau : Contribution::GoldTau; }

// Finds the source or opens a slot for it. Once all 16 are taken a new source gets null, and Add
// drops its amounts until Forget.
Slot* SlotOf(std::string_view id) {
    for (int i = 0; i < count; ++i) if (slots[i].id == id) return &slots[i];
    if (count == Contribution::MaxSources) return nullptr;
    const Meter empty{0, Time::Now()};
    slots[count] = {std::string(id), {empty, empty}};
    return &slots[count++];
}

struct Special {
    std::string_view id, text;
    Color color;
};
constexpr Special Specials[] = {
    {Contribution::Garden, "hud.contrib.garden", {0.55f, 0.45f, 0.30f}},
    {Contribution::Mine, "data.term.mine.term", {0.90f, 0.45f, 0.38f}},
    {Contribution::Shards, "tree.term.shards", {0.98f, 0.86f, 0.40f}},
    {Contribution::Zap, "data.term.zap.term", {0.60f, 0.82f, 1.00f}},
    {Contribution::Flip, "hud.contrib.flip", {0.85f, 0.85f, 0.90f}},
    {Contribution::Kill, "hud.contrib.kill", {0.70f, 0.70f, 0.70f}},
    {Contribution::Other, "hud.contrib.misc", {0.45f, 0.45f, 0.45f}},
    {Contribution::Crepe, "hud.contrib.crepe", {0.95f, 0.82f, 0.66f}},
};
constexpr Color CutleryPalette[] = {  // by tier
    {0.96f, 0.62f, 0.30f}, {0.35f, 0.78f, 0.72f}, {0.55f, 0.68f, 0.95f}, {0.72f, 0.52f, 0.92f},
    {0.50f, 0.85f, 0.45f}, {0.95f, 0.85f, 0.35f}, {0.95f, 0.45f, 0.55f},
};

const Special* FindSpecial(std::string_view id) {
    for (const Special& special : Specials) if (special.id == id) return &special;
    return nullptr;
}

} // namespace

void Contribution::Add(Kind kind, std::string_view id, double amount) {
    // Written as a negation so that NaN is dropped too; once in the sum, it would never fade out.
    if (!(amount > 0) || id.empty()) return;
    if (!std::exchange(hooked, true)) AscensionSystem::OnRunReset.Add(&Contribution::Clear);
    Slot* slot = SlotOf(id);
    if (!slot) return;
    Meter& meter = slot->meters[int(kind)];
    // The old sum must fade before the new amount joins it, or the new amount would be faded for
    // time before it came.
    meter.Decay(TauOf(kind));
    meter.sum = Finite(meter.sum + amount);
}

double Contribution::Read(Kind kind, int slot) {
    if (slot < 0 || slot >= count) return 0;
    Meter& meter = slots[slot].meters[int(kind)];
    meter.Decay(TauOf(kind));
    // A steady 10 a second with a tau of 3 settles near a sum of 30, which reads as 10.
    return meter.sum / TauOf(kind);
}

int Contribution::Count() { return count; }
std::string_view Contribution::IdAt(int slot) { return slot >= 0 && slot < count ? std::string_view(slots[slot].id) : std::string_view(); }

std::string Contribution::DisplayName(std::string_view id, const CutleryTable* table) {
    if (const Special* special = FindSpecial(id)) return Loc::T(special->text);
    const CutleryDef* def = table ? table->Find(id) : nullptr;
    return def && !def->Name().empty() ? def->Name() : std::string(id);
}

Color Contribution::ColorOf(std::string_view id, const CutleryTable* table) {
    if (const Special* special = FindSpecial(id)) return special->color;
    const CutleryDef* def = table ? table->Find(id) : nullptr;
    // Tier 1 takes the first colour, tier 7 and above the last; an unknown id gets the first as
    // well.
    return CutleryPalette[def ? Clamp(def->tier - 1, 0, 6) : 0];
}

void Contribution::Clear() {
    const Meter empty{0, Time::Now()};
    for (int i = 0; i < count; ++i) slots[i].meters[0] = slots[i].meters[1] = empty;
}

// The old ids stay in the array, but lie beyond count until SlotOf overwrites them.
void Contribution::Forget() { count = 0; }

// Unhooks as well, so the next Add can hook Clear again without it being called twice.
void Contribution::ResetStatics() {
    Forget();
    AscensionSystem::OnRunReset.Remove(&Contribution::Clear);
    hooked = false;
}

} // namespace Marrowvane
