/*
 * Answers how much HP a level has and how much jam it pays, also for indices far past the end of
 * the table. Fold splits an index into lap and table position; RawMaxHpAt grows HP from lap to
 * lap, and MaxHpAt bends that curve on the late road. LevelJam builds on the raw HP, so the bend
 * doesn't change what a kill pays; KillJam adds the bonuses and WallJam takes the eaten share of
 * that.
 */
#include "run/LevelTable.h"

#include "text/Loc.h"

#include <cmath>

namespace Marrowvane {

namespace {

// From this level on the road is eased, so that the last stretch before the way home stays passable; then it gets its
// full height back.
constexpr int LateEaseFrom = 199, LateEaseTo = 274, LateRestoreTo = 349;
constexpr double LateEaseShape = 0.5;
constexpr double MaxLogHp = 690;  // e^690 still fits into a double

// 2^63, the first double too large for the type; jam from here on becomes the largest 64-bit
// number without a conversion.
constexpr double LongLimit = 9223372036854775808.0;

std::int64_t WholeJam(double jam, std::int64_t least) {
    return jam < LongLimit ? std::max(least, RoundToLong(jam)) : std::numeric_limits<std::int64_t>::max();
}

} // namespace

const std::string& FruitDef::Name() const {
    return name.Get(Loc::Version(), [&] { return Loc::D("data.fruit." + id, displayName); });
}

const std::string& SurfaceDef::Name() const {
    return name.Get(Loc::Version(), [&] { return Loc::D("data.surface." + id, displayName); });
}

const std::string& LevelDef::DisplayName() const {
    return name.Get(Loc::Version(), [&] { return fruit && surface ? Loc::F("level.name", surface->Name(), fruit->Name()) : std::string(); });
}

const LevelDef* LevelTable::Get(int index) const {
    return levels.empty() ? nullptr : &levels[std::size_t(std::max(0, index) % Count())];
}

int LevelTable::LapOf(int index) const { return index < 0 || levels.empty() ? 0 : index / Count(); }

int LevelTable::Fold(int index, int& lap) const {
    lap = LapOf(index);
    return index < 0 ? 0 : levels.empty() ? index : index % Count();
}

const FruitDef* LevelTable::FindFruit(std::string_view id) const {
    for (const FruitDef& fruit : fruits) if (fruit.id == id) return &fruit;
    return nullptr;
}

const SurfaceDef* LevelTable::FindSurface(std::string_view id) const {
    for (const SurfaceDef& surface : surfaces) if (surface.id == id) return &surface;
    return nullptr;
}

double LevelTable::ShapeHp(int position) const {
    if (position < 0 || position >= Count()) return 0;
    const auto at = std::size_t(position);
    return at < openingBaseHp.size() && openingBaseHp[at] > 0 ? openingBaseHp[at] : levels[at].maxHp;
}

// A further lap starts where the last one ended and repeats the first one's shape on top of all growth before it.
double LevelTable::RawMaxHpAt(int index) const {
    if (levels.empty()) return 1;
    int lap;
    const int position = Fold(index, lap);
    const double authored = levels[std::size_t(position)].maxHp;
    if (lap == 0) return authored;
    const double first = ShapeHp(0), here = ShapeHp(position), last = levels.back().maxHp;
    if (!(first > 0 && here > 0 && last > 0)) return authored;
    // Worked in logarithms so that deep laps hit the cap instead of overflowing. At position 0 of
    // lap 1 the shape terms are 0, which leaves last × lapSeam.
    const double log = std::log(last) + lap * std::log(double(lapSeam))
                     + lapShape * (std::log(here / first) + (lap - 1) * std::log(last / first));
    return std::exp(std::min(MaxLogHp, log));
}

double LevelTable::MaxHpAt(int index) const {
    const double raw = RawMaxHpAt(index);
    if (index <= LateEaseFrom) return raw;
    if (index >= LateRestoreTo) {
        const double deeper = index - LateRestoreTo;
        // At 349 this adds nothing, and two levels further deepGrowth × 3, so the curve has no
        // jump there.
        return std::exp(std::min(MaxLogHp, std::log(raw) + double(deepGrowth) * deeper * (deeper + 1) / 2));
    }
    const double from = std::log(RawMaxHpAt(LateEaseFrom));
    // Halves the logarithmic growth since level 199: raw HP 100 times as high becomes 10 times.
    if (index <= LateEaseTo) return std::exp(from + (std::log(raw) - from) * LateEaseShape);
    // The gap is what easing took off at 274, in logarithms. It closes evenly: at 324 a third
    // remains, at 349 none.
    const double gap = (std::log(RawMaxHpAt(LateEaseTo)) - from) * (1 - LateEaseShape);
    return std::exp(std::log(raw) - gap * (LateRestoreTo - index) / (LateRestoreTo - LateEaseTo));
}

double LevelTable::LevelJam(int index) const {
    const LevelDef* level = Get(index);
    if (!level) return 0;
    const LevelDef& last = levels.back();
    if (index < Count() || !(last.maxHp > 0)) return double(level->ascensionReward);
    const auto bossFactor = [&](const LevelDef& def) { return def.isBoss ? double(bossJamFactor) : 1; };
    // Divides out the last level's boss factor and puts in this one's. With an exponent of 0.5,
    // four times the last HP doubles the reward between levels of the same kind.
    return bossFactor(*level) / bossFactor(last) * (std::pow(RawMaxHpAt(index) / last.maxHp, double(jamHpExponent)) * double(last.ascensionReward));
}

std::int64_t LevelTable::KillJam(int index, int bestLevelIndex, std::int64_t potBonus, std::int64_t flat) const {
    if (!Get(index)) return 0;
    double jam = LevelJam(index);
    if (IsReclear(index, bestLevelIndex)) jam *= reclearJamFactor;
    // A divisor of 100 turns a bonus of 50 into × 1.5; without a divisor the bonus is added. The
    // flat part comes after the reclear factor and isn't reduced by it.
    jam = jamPotDivisor > 0 ? jam * (1 + double(float(potBonus) / jamPotDivisor)) : jam + double(potBonus);
    return WholeJam(jam + double(flat), 1);
}

std::int64_t LevelTable::WallJam(int index, int bestLevelIndex, std::int64_t potBonus, std::int64_t flat, double hp, double maxHp) const {
    if (!(maxHp > 0) || wallJamFactor <= 0) return 0;
    return WholeJam(Clamp01(1 - hp / maxHp) * double(KillJam(index, bestLevelIndex, potBonus, flat)) * wallJamFactor, 0);
}

std::int64_t LevelTable::WithJamPercent(std::int64_t jam, double percent) {
    return jam <= 0 || !(percent > 0) ? jam : WholeJam((1 + percent / 100) * double(jam), 1);
}

int LevelTable::NextBossAfter(int index) const {
    const int next = AddSat(index, 1);
    // Looks at one whole lap at most, so a table without bosses ends the search and gives next. An
    // empty table never enters the loop.
    for (int i = std::max(0, next); i <= AddSat(index, Count()); ++i)
        if (Get(i)->isBoss) return i;
    return next;
}

bool LevelTable::IsGroupStart(int index) const {
    return index > 0 && !levels.empty() && Get(index - 1)->groupIndex != Get(index)->groupIndex;
}

} // namespace Marrowvane
