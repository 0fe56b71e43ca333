/*
 * Breaks up the surface of a killed fruit in time with the wipe that runs over the field. Plan
 * takes a snapshot of colours, settings and view into one of a few reused kill slots and queues
 * jobs for it: one for each cell, one for each step of the front, or a single burst. Step runs the
 * jobs that are due, and BreakCell, ShedFront and Burst turn them into bits. A job knows its kill
 * only by its index, so the jobs of a slot must be gone before the slot is filled anew.
 */
#include "effects/KillDebris.h"

#include "engine/picture/Camera.h"
#include "platform/GameSettings.h"
#include "platform/IntensityDirector.h"
#include "run/PlayfieldBounds.h"
#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {

using enum BitShape;
using Look = BitLook;
constexpr int Snap = Look::Snap, SnapHop = Look::Snap | Look::Hop, Grow = Look::Grow;
constexpr auto AnyWay = Look::AnyWay;
constexpr BitLook Sprinkles{Sprinkle, Snap, AnyWay, 1, 0, Look::Calm};

namespace {

// The whole part, and by chance one more for the rest.
int Whole(float x) { return int(std::floor(x)) + (Random::Value() < x - std::floor(x)); }
float In(float low, float high) { return Random::Range(low, high); }
Vec2 Scatter(float x, float y) {
    const float dx = In(-x, x);
    return {dx, In(-y, y)};
}
constexpr Vec2 Just(float value) { return {value, value}; }

// The same number for the same place, 0 to 1.
float Hash(float x, float y) {
    // Rounding down makes the fraction positive for places left of or below zero too: -0.25 gives
    // 0.75.
    const auto part = [](float v) { return v - std::floor(v); };
    const float a = part(0.1031f * x), b = part(0.1031f * y), d = a * (a + 33.33f) + b * (a + 33.33f) + a * (b + 33.33f);
    return part((a + d) * ((a + d) + (b + d)));
}

// What a surface breaks into.
BitShape PieceOf(SurfaceStyle style, bool soft) {
    // Surfaces not named here break into shards. Only Wax tells the calm look from the vivid one.
    switch (style) {
        using enum SurfaceStyle;
        case Frozen: return Frost;
        case Wax: return soft ? Chunk : Flake;
        case SurfaceStyle::Stone: case Lava: return BitShape::Stone;
        case Crystal: return Prism;
        default: return Shard;
    }
}

// BreakCell asks anew for every bit, so Crystal and Stained vary within a cell while the other
// surfaces keep one colour.
Color ColorOf(const DebrisColors& colors, float white, float gleam) {
    switch (colors.style) {
        using enum SurfaceStyle;
        case Tanghulu: return DebrisColors::Honey;
        case Frozen: return {0.9f, 0.97f, 1};
        case Wax: return colors.rindShades[4];
        case SurfaceStyle::Stone: case Lava: return colors.rindShades[3];
        case Crystal: return DebrisColors::Rainbow(0.3f + 0.12f * Clamp01(white));
        case Stained: return colors.Stained(gleam);
        default: return DebrisColors::Vivid(colors.rind, 1, 1.25f);
    }
}

// The calm look takes a single shade for most surfaces; only Crystal draws a hue at random.
Color SoftColorOf(const DebrisColors& colors) {
    switch (colors.style) {
        case SurfaceStyle::Crystal: return DebrisColors::Rainbow(0.22f);
        case SurfaceStyle::Tanghulu: return colors.rindShades[6];
        default: return colors.rindShades[5];
    }
}

// How many bits a running front sheds in a step, calm and vivid, and how many there are at least.
struct FrontBits { float soft, vivid, least; };
// The least number counts in the vivid look alone, as the calm one is not scaled by the debris of
// the tier.
FrontBits FrontBitsOf(SurfaceStyle style) {
    switch (style) {
        using enum SurfaceStyle;
        case Gilded: case Nacre: return {4, 6, 2};
        case Soda: return {6, 6, 2};
        case Popit: return {3, 5, 2};
        case Crepe: return {4, 4, 1};
        default: return {5, 7, 2};
    }
}

// The part of the world between the panels.
Rect VisibleField() {
    const Camera* camera = Camera::Main();
    // Without a camera the whole playfield counts as seen.
    if (!camera) return PlayfieldBounds::PlayfieldRect;
    const Rect view = camera->WorldView(), share = PlayfieldBounds::VisibleFieldFrac;
    // The share is in fractions of the view. A view 20 wide with a share that starts at 0.2 and is
    // 0.6 wide gives a field that starts 4 units in and is 12 wide.
    return {view.x + view.width * share.x, view.y + view.height * share.y, view.width * share.width, view.height * share.height};
}

} // namespace

// --- Planning ---

void KillDebris::Plan(const DebrisColors& colors, Vec2 origin, float delay, bool rapid, float speed) {
    const SurfaceStyle style = colors.style;
    // Returns before a slot is taken, so such a kill does not cut short the debris of an earlier
    // one.
    if (style == SurfaceStyle::Raw || style == SurfaceStyle::Food) return;  // juice is the burst's own
    const std::uint8_t index = next;
    next = std::uint8_t((next + 1) % kills.size());
    // Left in the queue, these jobs would run with the colours and origin of the new kill.
    std::erase_if(jobs, [&](const Job& job) { return job.kill == index; });  // what is left of the oldest kill

    const SurfaceTier& tier = SurfaceTier::Current();
    Kill& kill = kills[index];
    // Whatever is not named here goes back to its default. A negative delay counts as none.
    kill = {colors, origin, Time::Real() + double(std::max(delay, 0.f))};
    if (SurfaceRenderer::Instance) kill.reach = SurfaceRenderer::Instance->WipeMaxRadius();
    // Speed can hurry the debris but never slow it below the normal pace.
    kill.speed = std::max(speed, 1.f);
    kill.soft = SurfaceTier::CurrentId() == SurfaceTierId::C;
    // Rapid kills shed about a third, so that many in a row do not flood the field.
    kill.amount = (rapid ? 0.35f : 1) * GameSettings::EffectMultiplier();
    // The calm look ignores the debris of the tier and has amounts of its own.
    kill.debris = kill.soft ? 1 : tier.debris;
    kill.gleam = tier.gleam;
    kill.white = GameSettings::ReduceFlashing() ? 0 : tier.whiteFlash;
    kill.view = VisibleField();

    switch (style) {
        // More steps or longer ones stretch the shedding: the last of 36 steps at 0.018 seconds
        // comes 0.63 seconds after the start, at speed 1.
        case SurfaceStyle::Gilded: case SurfaceStyle::Nacre: return PlanFront(index, kill.soft ? 30 : 36, 0.018f);
        case SurfaceStyle::Cosmic: return PlanFront(index, kill.soft ? 36 : 40, kill.soft ? 0.024f : 0.022f);
        // Soda bursts at once in the calm look and bubbles along the front in the vivid one.
        case SurfaceStyle::Soda: return kill.soft ? PlanBurst(index) : PlanFront(index, 30, 0.025f);
        case SurfaceStyle::Popit: return PlanFront(index, kill.soft ? 16 : 22, kill.soft ? 0.025f : 0.02f);
        case SurfaceStyle::Crepe:
            // The vivid look gets both, a front of sprinkles and the burst; the calm one only the
            // burst.
            if (!kill.soft) PlanFront(index, 16, 0.02f);
            return PlanBurst(index);
        default: break;
    }
    // What remains either shatters cell by cell or bursts. A surface with no row in BurstThrows
    // then throws nothing.
    if (WipeLaws::Shatters(style)) PlanCells(index, WipeLaws::ShatterCell(style));
    else PlanBurst(index);
}

void KillDebris::PlanFront(std::uint8_t index, int steps, float seconds) {
    const Kill& kill = kills[index];
    for (int step = 0; step < steps; ++step) {
        const double at = kill.start + double(float(step) * seconds / kill.speed);
        Add({at, What::Front, index, {}, 0, step});
    }
}

void KillDebris::PlanBurst(std::uint8_t index) { Add({kills[index].start, What::Burst, index, {}}); }

// A cell breaks as the front passes it.
void KillDebris::PlanCells(std::uint8_t index, float size) {
    constexpr float FrontSpeed = 15, Margin = 0.5f;
    const Kill& kill = kills[index];
    // The share of cells that break: 0.7 in the calm look, and from 0.55 without debris to all of
    // them at debris 1.
    const float kept = kill.soft ? 0.7f : 0.55f + 0.45f * Clamp01(kill.debris);
    const Rect seen = kill.view.Grown(Margin);
    // Goes a cell beyond each edge, because the break points lie off the corners of the grid; the
    // test against the grown view then trims them.
    for (int row = FloorToInt(kill.view.Bottom() / size) - 1; row <= CeilToInt(kill.view.Top() / size) + 1; ++row)
        for (int column = FloorToInt(kill.view.Left() / size) - 1; column <= CeilToInt(kill.view.Right() / size) + 1; ++column) {
            const float x = float(column), y = float(row);
            // Puts the point between 0.15 and 0.85 of its cell, so that the grid does not show and
            // points of neighbours never meet. The shifted input gives the vertical place a number
            // of its own. Column 3 with a hash of 0.5 and size 0.4 lands at 3.5 * 0.4 = 1.4.
            const Vec2 cell = Vec2{x + 0.15f + 0.7f * Hash(x, y), y + 0.15f + 0.7f * Hash(x + 19.19f, y + 19.19f)} * size;
            const float chance = Hash(x + 2, y + 2);
            // The first choice depends on the place alone, so the same cells are left out each
            // time. The second is a fresh draw that thins them by the amount; from 1 upwards it
            // drops none. It is drawn only for cells that passed the other tests.
            if (!seen.Contains(cell) || chance > kept || Random::Value() > std::min(kill.amount, 1.f)) continue;
            // A cell 3 units away with chance 0.5 waits 0.2 + 0.05 + 0.06 = 0.31 seconds; a speed
            // of 2 halves that. The chance keeps cells at one distance from breaking in the same
            // instant.
            const float wait = Distance(kill.origin, cell) / FrontSpeed + 0.1f * chance + 0.06f;
            Add({kill.start + double(wait / kill.speed), What::Cell, index, cell, chance});
        }
}

void KillDebris::Step() {
    if (jobs.empty()) return;
    const double now = Time::Real();
    bits.ofKill = true;
    bits.pace = 1;
    for (std::size_t i = 0; i < jobs.size();) {
        if (jobs[i].at > now) {
            ++i;
            continue;
        }
        // Copied first, because the last job now takes this place. The index stays, so that the
        // moved job is looked at next. This leaves the queue unsorted, which is why every job's
        // time is checked.
        const Job job = jobs[i];
        jobs[i] = jobs.back();
        jobs.pop_back();
        const Kill& kill = kills[job.kill];
        switch (job.what) {
            case What::Cell: BreakCell(kill, job.cell, job.chance); break;
            case What::Front: ShedFront(kill, job.step); break;
            case What::Burst: Burst(kill); break;
        }
    }
}

// --- Cell by cell ---

void KillDebris::BreakCell(const Kill& kill, Vec2 cell, float chance) {
    // A cell right at the origin gets no direction instead of a division by zero.
    const Vec2 away = (cell - kill.origin) / std::max(Distance(cell, kill.origin), 0.01f);
    if (kill.soft) return BreakCellSoftly(kill, cell, away);

    const SurfaceStyle style = kill.colors.style;
    using enum SurfaceStyle;
    const bool stone = style == SurfaceStyle::Stone;
    const BitShape shape = PieceOf(style, false);
    // Stone always gives two pieces. Others give one and sometimes a second, 1.6 on average at
    // debris 1.
    const int count = stone ? 2 : 1 + (Random::Value() < 0.6f * kill.debris);
    for (int i = 0; i < count; ++i) {
        const Color color = ColorOf(kill.colors, kill.white, kill.gleam);
        const Vec2 velocity = away * In(1.2f, 3.2f) + Scatter(0.8f, 0.8f), at = cell + Scatter(0.1f, 0.1f);
        const float size = In(0.07f, 0.14f) * (stone ? 1.3f : 1);
        bits.Emit({shape, Snap, AnyWay, 7}, at, velocity, size, In(0.45f, 0.8f), color, style == Glass ? 0.8f : 1);
    }
    if (style == Frozen || stone) bits.Emit({Puff, Grow}, cell, {0, 0.1f}, In(0.25f, 0.4f), 0.6f, {0.95f, 0.95f, 0.95f}, 0.25f);
    // The chance belongs to the place, so about one cell in ten can glow at debris 1, and it is
    // the same ones each time. Such low values also pass the cut in PlanCells.
    if (style == Stained && chance < 0.1f * kill.debris && !GameSettings::ReduceFlashing())
        bits.Emit({Glow, Grow}, cell + Vec2{0, 0.35f}, {}, 0.55f, 0.6f, kill.colors.fleshShades[7], 0.1f + 0.4f * kill.white);
    if (style == Lava) bits.Emit({Ember}, cell, {0.4f * away.x, 0.5f}, 0.028f, In(0.7f, 1.2f), kill.colors.fleshShades[6], 1);
}

// The calm look sheds a single piece for each cell, whatever the debris of the tier.
void KillDebris::BreakCellSoftly(const Kill& kill, Vec2 cell, Vec2 away) {
    const SurfaceStyle style = kill.colors.style;
    const auto& shades = kill.colors.rindShades;
    using enum SurfaceStyle;
    const bool stone = style == SurfaceStyle::Stone;
    const BitShape shape = PieceOf(style, true);
    const Color color = SoftColorOf(kill.colors);
    // Drawn once and shared: the pastel square of Wax follows its flake's push at 0.8 of the
    // speed.
    const Vec2 push = away * In(1, 2.6f), at = cell + Scatter(0.1f, 0.1f);
    const float size = In(0.06f, 0.11f) * (stone ? 1.2f : 1);
    bits.Emit({shape, SnapHop, AnyWay, 6}, at, push + Scatter(0.6f, 0.6f), size, In(0.45f, 0.75f), color, 0.9f);
    if (style == Frozen || stone) bits.Emit({Puff, Grow}, cell, {0, 0.1f}, In(0.22f, 0.34f), 0.55f, shades[7], 0.2f);
    if (style == Wax && Random::Value() < 0.5f)
        bits.Emit({Square, SnapHop}, cell, push * 0.8f, 0.0278f, 0.6f, DebrisColors::Pastel[Random::Range(0, 5)], 1);
}

// --- From the running front ---

void KillDebris::ShedFront(const Kill& kill, int step) {
    const SurfaceStyle style = kill.colors.style;
    // Goes by the clock and not by the step, so a late step sheds where the front is now. Steps
    // that fall due in one frame share nearly the same radius.
    const float elapsed = std::max(float(Time::Real() - kill.start) * kill.speed, 0.001f);
    const float radius = WipeLaws::WipeFrontRadius(style, elapsed, kill.reach);
    const FrontBits bitsOf = FrontBitsOf(style);
    // Gilded with debris 0.5 sheds 3 in a step; with 0.2 it would round to 1 and is raised to its
    // least, 2.
    const float count = kill.soft ? bitsOf.soft : std::max(RoundHalfUp(bitsOf.vivid * kill.debris), bitsOf.least);
    const Rect seen = kill.view.Grown(0.3f);
    // A count of 5 with amount 0.35 is 1.75: one bit, and in three of four steps a second. The
    // number is drawn once, before the loop.
    for (int i = 0, n = Whole(kill.amount * count); i < n; ++i) {
        const float angle = In(0, 2 * Pi);
        const Vec2 way{std::cos(angle), std::sin(angle)}, at = kill.origin + way * radius;
        // A place out of view is skipped and not drawn again, so fewer bits appear as the front
        // leaves the field.
        if (seen.Contains(at)) ShedOne(kill, at, way, i);
    }
    // Only vivid Soda goes on, with a puff at every third step: at most ten in its 30 steps.
    if (style != SurfaceStyle::Soda || kill.soft || step % 3 != 0) return;
    const float angle = In(0, 2 * Pi);
    const Vec2 at = kill.origin + Vec2{std::cos(angle), std::sin(angle)} * radius;
    if (seen.Contains(at)) bits.Emit({Puff, Grow}, at, {0, 0.1f}, In(0.2f, 0.35f), 0.6f, kill.colors.fleshShades[6], 0.35f);
}

// The order of the random draws differs from bit to bit, and stays.
void KillDebris::ShedOne(const Kill& kill, Vec2 at, Vec2 way, int number) {
    const auto& shades = kill.colors.rindShades;
    const bool soft = kill.soft;
    // Both axes draw their own speed, x first, so a bit strays a little from the straight line
    // outwards.
    const auto outwards = [&](float low, float high, float rise) {
        const float x = way.x * In(low, high);
        return Vec2{x, way.y * In(low, high) + rise};
    };
    switch (kill.colors.style) {
        using enum SurfaceStyle;
        case Gilded: case Nacre: {
            const BitShape shape = kill.colors.style == Gilded ? GoldLeaf : Pearl;
            const BitLook look{shape, Snap, AnyWay, 1, 0, soft ? Look::Calm : Look::Lively};
            const Vec2 velocity = outwards(0.3f, soft ? 1 : 1.2f, 0.2f);
            const float size = soft ? In(0.05f, 0.09f) : In(0.06f, 0.11f);
            return bits.Emit(look, at, velocity, size, In(0.9f, soft ? 1.4f : 1.5f), DebrisColors::White, 1);
        }
        case Soda: {
            // Drawn ahead of the call, because C++ leaves open in which order arguments are
            // evaluated and the sequence of draws has to hold.
            const float life = In(0.7f, 1.2f), size = In(0.035f, 0.07f);
            return bits.Emit({Bubble}, at, Scatter(0.2f, 0.25f) + Vec2{0, 0.55f}, size, life, shades[5], 0.9f);
        }
        case Popit: return bits.Emit({Ring}, at, {}, soft ? In(0.1f, 0.16f) : In(0.12f, 0.2f), 0.22f, shades[6], soft ? 0.5f : 0.6f);
        case Crepe: {
            const float life = In(0.8f, 1.2f), size = In(0.06f, 0.1f);
            // Runs through shades 4, 5 and 6 by the number of the bit, with no draw for the
            // colour.
            return bits.Emit(Sprinkles, at, outwards(0.3f, 1, 0.2f), size, life, shades[std::size_t(4 + number % 3)], 1);
        }
        // Cosmic is the one surface planned with a front that has no case above.
        default: {
            const float life = In(0.8f, soft ? 1.3f : 1.4f), size = soft ? In(0.035f, 0.065f) : In(0.04f, 0.08f);
            const Color color = soft ? DebrisColors::Pastel[number % 5] : DebrisColors::Stars[number % 3];
            return bits.Emit({Star}, at, outwards(0.2f, soft ? 0.8f : 0.9f, 0), size, life, color, 1);
        }
    }
}

// --- All at once ---

void KillDebris::Ripple(const Kill& kill) {
    SurfaceRenderer* renderer = SurfaceRenderer::Instance;
    if (!renderer) return;
    const float density = Clamp01(IntensityDirector::Density());
    // A crowded field gets one ring in place of three, and a weaker one: at density 1 the vivid
    // strength falls from 1.2 to 0.48.
    const int rings = density > 0.6f ? 1 : 3;
    renderer->Ripples.EnsureTokens(rings);
    const float strength = (kill.soft ? 1.1f : 1.2f) / (1 + 1.5f * density);
    for (int i = 0; i < rings; ++i) renderer->PushRipple(kill.origin + Scatter(0.6f, 0.4f), strength);
}

namespace {

// What flies from where the fruit was killed. Pairs are the least and the most.
struct BurstThrow {
    SurfaceStyle surface;
    enum { Vivid, Soft } look;
    // The average number of bits, before the debris of the tier and the amount of the kill scale
    // it.
    float amount;
    BitLook bit;
    Vec2 speed, size, life;
    float scatter;  // of the place
    Tints colors;
    // The rise becomes a steady upward drift in Burst.
    float alpha = 1, rise = 0;
};

constexpr BitLook Threads{Thread, SnapHop, AnyWay, 4};
// Places not named are None, and DebrisColors::Of leaves them out of the mix.
constexpr Tints Pixels{Tint::Rind2, Tint::Rind4, Tint::Flesh4, Tint::Flesh6}, Yarn{Tint::Rind, Tint::Rind3, Tint::Rind5};

// Thrown from top to bottom: their order is that of the random draws.
std::span<const BurstThrow> BurstThrows() {
    using enum SurfaceStyle;
    constexpr auto Vivid = BurstThrow::Vivid, Soft = BurstThrow::Soft;
    // A surface may have several rows for one look, and all of them are thrown. A new row between
    // others shifts the draws of those after it.
    static constexpr BurstThrow Throws[] = {
    //   surface  look   amount bit                speed         size             life          apart colours, alpha, rise
        {Pixel,   Vivid, 35,    {Square, SnapHop}, {1.2f, 4.2f}, Just(2 / 36.f),  {0.5f, 0.9f}, 0.3f, Pixels},
        {Pixel,   Vivid, 35,    {Square, SnapHop}, {1.2f, 4.2f}, Just(4 / 36.f),  {0.5f, 0.9f}, 0.3f, Pixels},
        {Pixel,   Soft,  30,    {Square, SnapHop}, {1.2f, 4},    Just(2 / 36.f),  {0.5f, 0.9f}, 0.3f, Pixels},
        {Pixel,   Soft,  30,    {Square, SnapHop}, {1.2f, 4},    Just(4 / 36.f),  {0.5f, 0.9f}, 0.3f, Pixels},

        {Jelly,   Vivid, 40,    {Blob},            {1, 3.2f},    {0.06f, 0.11f},  {0.7f, 1.1f}, 0,    {Tint::PaleRind}, 0.85f},
        {Jelly,   Soft,  30,    {Blob, SnapHop},   {0.9f, 2.6f}, {0.05f, 0.09f},  {0.7f, 1},    0,    {Tint::Rind4}, 0.9f},

        {Soda,    Soft,  26,    {Bubble},          {0.6f, 2},    {0.05f, 0.09f},  {0.7f, 1},    0.5f, {Tint::Rind6}, 0.9f, 0.5f},

        {Knit,    Vivid, 34,    {Blob, SnapHop},   {0.8f, 2.8f}, {0.07f, 0.13f},  {0.7f, 1.1f}, 0.4f, {Tint::Flesh5}},
        {Knit,    Vivid, 22,    Threads,           {1, 3.4f},    {0.06f, 0.1f},   {0.6f, 1},    0,    Yarn},
        {Knit,    Soft,  26,    {Blob},            {0.6f, 2},    {0.05f, 0.09f},  {0.7f, 1},    0.5f, {Tint::Flesh6}, 0.9f},

        {Crepe,   Vivid, 14,    {Blob, SnapHop},   {0.8f, 2.4f}, {0.06f, 0.1f},   {0.6f, 0.9f}, 0,    {Tint::Flesh5}},
        {Crepe,   Soft,  16,    {Blob},            {0.6f, 1.8f}, {0.05f, 0.085f}, {0.6f, 0.9f}, 0.4f, {Tint::Flesh6}, 0.9f},
        {Crepe,   Soft,  10,    Sprinkles,         {0.5f, 1.4f}, {0.05f, 0.08f},  {0.8f, 1.1f}, 0,    {Tint::Rind5}, 1, 0.2f},
    };
    return Throws;
}

} // namespace

void KillDebris::Burst(const Kill& kill) {
    const SurfaceStyle style = kill.colors.style;
    if (style == SurfaceStyle::Jelly) Ripple(kill);
    for (const BurstThrow& row : BurstThrows()) {
        // A row must match both the surface and the look of the kill.
        if (row.surface != style || (row.look == BurstThrow::Soft) != kill.soft) continue;
        const BitThrow how{
            .look = row.bit,
            .speed = row.speed,
            .size = row.size,
            .life = row.life,
            .alpha = row.alpha,
            .drift = {0, row.rise},
            .scatter = Just(row.scatter),
        };
        // Resolved once for each row, so its bits choose among the same few colours.
        const DebrisColors::Mix mix = kill.colors.Of(row.colors, kill.white, kill.gleam);
        // Vivid Pixel at debris 0.5 and amount 0.35 gives 6.125 for a row: six bits, and one time
        // in eight a seventh.
        bits.Throw(kill.origin, Whole(row.amount * kill.debris * kill.amount), how, mix);
    }
}

} // namespace Marrowvane
