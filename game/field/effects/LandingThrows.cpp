// What each surface throws up when something lands on it, vivid and soft. The scene "Debris" shows all of it.

#include "effects/LandingThrows.h"

namespace Marrowvane {

using enum BitShape;
// Both enums have a Stone, so their using enum declarations must stay in different namespaces: in
// one scope the two names would clash. Inside the unnamed namespace the surface hides the shape,
// and the rows reach the shape through this alias.
constexpr BitShape Pebble = BitShape::Stone;  // Stone is the surface here

namespace {

using enum SurfaceStyle;
using enum LandingThrow::Look;
using enum Tint;
using Look = BitLook;
// Marks a row that throws a single bit however hard the landing or busy the play, since
// LandingDebris::Throw compares for it before scaling. Another amount is multiplied: 0.7 at full
// soft strength, with the general amount at 1, gives 2.6 * 0.7 = 1.82, so 2 bits. A row with One
// can still answer strength through its speed, swell or condition.
constexpr float One = LandingThrow::One;

// --- How bits fly ---

constexpr Look::Turn TurnOf(BitShape shape) {
    // Only Flying and Hopping ask this; the other makers set the turn themselves or leave it to
    // BitLook. It has to stay usable in constant expressions, because the table is constexpr.
    switch (shape) {
        case Drop: case Prism: return Look::AlongWay;
        case Frost: return Look::Tilted;
        case Square: case Blob: case Star: case Ring: return Look::Upright;
        // Shard, Chunk, Pebble, Flake, Ember, Bubble, Thread and Flash come here when a row makes
        // them with Flying or Hopping, and so does a new shape until it gets a case of its own.
        default: return Look::AnyWay;
    }
}
// Turn comes from the shape and spin from the row: Flying(Prism, 5) gives AlongWay with spin 5,
// Flying(Star) gives Upright with spin 0.
constexpr Look Flying(BitShape shape, float spin = 0) { return {shape, Look::Snap, TurnOf(shape), spin}; }
// Adds the Hop flag to what Flying gives. Several soft rows take this where the vivid row of the
// same bit flies, as on Glass: Flying(Shard, 9) when vivid, Hopping(Shard, 7) when soft.
constexpr Look Hopping(BitShape shape, float spin = 0) { return {shape, Look::Snap | Look::Hop, TurnOf(shape), spin}; }
// Leaves flags, turn and spin to BitLook's defaults, so a change of those defaults reaches these
// bits. The soft Bubble and Ember rows use it; their vivid ones go through Flying, where TurnOf
// answers AnyWay.
constexpr Look Upright(BitShape shape) { return {shape}; }
// The stretch comes after the spin, so the spin has to be written out as 0. AlongWay repeats the
// answer of TurnOf for Drop; if only one of them changes, drops made here and by Hopping turn
// differently.
constexpr Look Drops(float stretch) { return {Drop, Look::Snap, Look::AlongWay, 0, stretch}; }
constexpr Look HoppingDrops(float stretch) { return {Drop, Look::Snap | Look::Hop, Look::AlongWay, 0, stretch}; }
// Leaves and pearls flutter: they are slower than others, and the air lifts them.
constexpr Look Lively(BitShape shape) { return {shape, Look::Snap, Look::AnyWay, 1.5f, 0, Look::Lively}; }
// Differs from Lively just in the flutter. Any flutter but None makes LandingDebris::Throw take
// 0.8 of the speed and use a lift of 0.3 in place of the row's rise, so a rise written in such a
// row has no effect. The soft GoldLeaf at strength 0.5 gets 0.8 * (0.8 + 1.4 * 0.5) = 1.2.
constexpr Look Calm(BitShape shape) { return {shape, Look::Snap, Look::AnyWay, 1.5f, 0, Look::Calm}; }
constexpr Look Swelling(BitShape shape) { return {shape, Look::Snap | Look::Grow}; }
// The soft counterpart of Swelling for stars, with Twinkle in place of Grow. Its rows decide by
// strength and chance, without flashes or glints: at strength 0.6 the soft Glass star has a chance
// of 0.3 + 0.5 * 0.6 = 0.6.
constexpr Look Blinking(BitShape shape) { return {shape, Look::Snap | Look::Twinkle}; }
constexpr Look Cloud{Puff, Look::Grow}, Halo{Glow, Look::Grow};

// A range whose ends are the same, for sizes and lives that do not vary from bit to bit. A swell
// is added to both ends alike, so such a size is still a single value at a given strength.
constexpr Vec2 Just(float value) { return {value, value}; }
// The f keeps the division in floating point; 2 / 36 in integers would be 0. The ends are about
// 0.056 and 0.111, and both Pixel rows pair them with twoSizes.
constexpr Vec2 TwoOrFourTexels{2 / 36.f, 4 / 36.f};

// Draws a random number at each call, so the order of the tests in a condition also decides how
// many draws are used. At strength 0.5 the vivid Gilded star passes its first test without a draw
// and takes one for the glints; at strength 0.2 and glints of 0.5 it has to pass both, a chance of
// 0.25 * 0.5 = 0.125. Nothing is clamped: the soft Raw chunk asks for 1.35 at full strength.
bool Chance(float chance) { return Random::Value() < chance; }

// --- The table ---

// The rows of a surface are thrown from top to bottom: their order is that of the random draws.
constexpr LandingThrow Throws[] = {
//   surface   look  amount bit                  speed, harder size              life            colours, special
    {Raw,      Vivid, 5,    Hopping(Drop),       {0.9f, 0.8f}, {0.022f, 0.034f}, {0.32f, 0.44f}, {PaleJuice}, {.ring = true}},
    {Raw,      Vivid, 3,    Drops(0.6f),         {1.4f, 2.8f}, {0.028f, 0.05f},  {0.3f, 0.55f},  {Juice}},
    {Raw,      Vivid, 1.2f, Hopping(Chunk, 3),   {1, 1.6f},    {0.05f, 0.09f},   {0.35f, 0.6f},  {Rind, Flesh}},
    {Raw,      Soft,  5,    Hopping(Drop),       {0.9f, 0.7f}, {0.022f, 0.032f}, {0.32f, 0.42f}, {PaleJuice}, {.ring = true}},
    {Raw,      Soft,  2.8f, HoppingDrops(0.35f), {1.4f, 2.6f}, {0.026f, 0.05f},  {0.3f, 0.5f},   {PaleJuice}},
    {Raw,      Soft,  One,  Hopping(Chunk, 3),   {0.9f, 1.3f}, {0.045f, 0.075f}, {0.35f, 0.55f}, {Flesh},
     {.when = [](auto& it) { return Chance(it.strength + 0.35f); }}},

    {Tanghulu, Vivid, 2.4f, Flying(Shard, 8),    {1.8f, 3.2f}, {0.045f, 0.085f}, {0.3f, 0.55f},  {Honey}, {.alpha = 0.82f}},
    {Tanghulu, Vivid, 0.8f, Drops(0.5f),         {1.2f, 1.8f}, {0.025f, 0.04f},  {0.25f, 0.45f}, {BrightFlesh}},
    {Tanghulu, Soft,  1.8f, Hopping(Shard, 6),   {1.4f, 2.4f}, {0.04f, 0.075f},  {0.3f, 0.5f},   {Rind6}, {.alpha = 0.9f}},

    {Frozen,   Vivid, 2.2f, Flying(Frost, 4),    {1.6f, 2.8f}, {0.035f, 0.07f},  {0.3f, 0.55f},  {Ice}, {.alpha = 0.95f}},
    {Frozen,   Vivid, One,  Cloud,               {},           Just(0.16f),      Just(0.55f),    {Snow},
     {.swell = 0.26f, .alpha = 0.1f, .alphaByWhite = 0.34f, .rise = 0.15f, .above = 0.04f}},
    {Frozen,   Soft,  1.8f, Hopping(Frost, 3),   {1.3f, 2.1f}, {0.03f, 0.06f},   {0.3f, 0.5f},   {Rind7}, {.alpha = 0.95f}},
    {Frozen,   Soft,  One,  Cloud,               {},           Just(0.14f),      Just(0.5f),     {Rind6},
     {.swell = 0.2f, .alpha = 0.22f, .rise = 0.12f, .above = 0.04f}},

    {Glass,    Vivid, 2.4f, Flying(Shard, 9),    {2, 3.4f},    {0.045f, 0.09f},  {0.32f, 0.6f},  {GlassRind}, {.alpha = 0.72f}},
    {Glass,    Vivid, One,  Swelling(Star),      {},           {0.07f, 0.1f},    Just(0.26f),    {White},
     {.above = 0.06f, .scatter = {0.1f, 0.06f},
      .when = [](auto& it) { return it.flashes && Chance((it.strength + 0.5f) * it.glints); }}},
    {Glass,    Soft,  1.8f, Hopping(Shard, 7),   {1.6f, 2.6f}, {0.04f, 0.075f},  {0.3f, 0.5f},   {Rind5}, {.alpha = 0.85f}},
    {Glass,    Soft,  One,  Blinking(Star),      {},           {0.06f, 0.085f},  Just(0.3f),     {Rind7},
     {.alpha = 0.9f, .above = 0.06f, .scatter = {0.1f, 0.06f},
      .when = [](auto& it) { return Chance(0.3f + 0.5f * it.strength); }}},

    {Wax,      Vivid, One,  Flying(Flash),       {},           Just(0.1f),       Just(0.2f),     {Candle},
     {.swell = 0.12f, .alpha = 0.5f, .alphaByWhite = 0.45f,
      .when = [](auto& it) { return it.flashes && Chance(0.35f + 0.8f * it.glow); }}},
    {Wax,      Vivid, 2.2f, Hopping(Flake, 5),   {1.7f, 2.5f}, {0.055f, 0.1f},   {0.35f, 0.6f},  {Rind3, Rind4, Rind5}},
    {Wax,      Vivid, 2.4f, Hopping(Square),     {1.3f, 2.1f}, Just(0.028f),     {0.22f, 0.42f}, {Rind3, Rind4, Rind5}},
    {Wax,      Vivid, 0.4f, Hopping(Blob),       {0.8f, 1.4f}, {0.035f, 0.055f}, {0.35f, 0.55f}, {Flesh5}},
    {Wax,      Soft,  1.2f, Hopping(Chunk, 3),   {1, 1.6f},    {0.045f, 0.075f}, {0.35f, 0.55f}, {Rind5}},
    {Wax,      Soft,  1,    Hopping(Square),     {0.8f, 1.2f}, Just(0.0278f),    {0.35f, 0.55f}, {Pink, Sky, Lemon, Mint, Lilac}},

    {Gilded,   Vivid, 1.6f, Lively(GoldLeaf),    {0.9f, 1.7f}, {0.05f, 0.085f},  {0.8f, 1.35f},  {White}},
    {Gilded,   Vivid, One,  Swelling(Star),      {},           {0.08f, 0.13f},   Just(0.3f),     {Gleam},
     {.above = 0.05f, .when = [](auto& it) { return (it.strength > 0.3f || Chance(0.25f)) && Chance(it.glints); }}},
    {Gilded,   Soft,  1.3f, Calm(GoldLeaf),      {0.8f, 1.4f}, {0.045f, 0.075f}, {0.8f, 1.2f},   {White}},
    {Gilded,   Soft,  One,  Blinking(Star),      {},           {0.07f, 0.1f},    Just(0.3f),     {PaleGleam},
     {.alpha = 0.9f, .above = 0.05f, .when = [](auto& it) { return it.strength > 0.35f || Chance(0.2f); }}},

    {Pixel,    Vivid, 2,    Hopping(Square),     {1.2f, 2.8f}, TwoOrFourTexels,  {0.28f, 0.5f},  {Rind2, Rind4, Flesh4, Flesh6},
     {.twoSizes = true}},
    {Pixel,    Soft,  1.6f, Hopping(Square),     {1, 2},       TwoOrFourTexels,  {0.3f, 0.5f},   {Rind2, Rind4, Flesh4},
     {.twoSizes = true}},

    {Stone,    Vivid, 1.6f, Hopping(Pebble, 3),  {1, 2},       {0.045f, 0.09f},  {0.35f, 0.6f},  {Rind2, Rind3, Rind4, Flesh4}},
    {Stone,    Vivid, 2.4f, Hopping(Square),     {0.7f, 1.5f}, Just(0.028f),     {0.25f, 0.5f},  {Flesh4, Flesh5, Rind5}},
    {Stone,    Vivid, One,  Cloud,               {},           Just(0.14f),      Just(0.5f),     {Flesh6},
     {.swell = 0.26f, .alpha = 0.4f, .rise = 0.1f, .above = 0.03f}},
    {Stone,    Soft,  1.2f, Hopping(Pebble, 3),  {0.9f, 1.6f}, {0.04f, 0.075f},  {0.35f, 0.55f}, {Rind5}},
    {Stone,    Soft,  One,  Cloud,               {},           Just(0.12f),      Just(0.45f),    {Rind7},
     {.swell = 0.18f, .alpha = 0.28f, .rise = 0.08f, .above = 0.03f}},

    {Crystal,  Vivid, 2.2f, Flying(Prism, 5),    {1.8f, 3.2f}, {0.05f, 0.09f},   {0.32f, 0.58f}, {Rainbow, Rainbow, Rainbow},
     {.alpha = 0.95f}},
    {Crystal,  Soft,  1.8f, Hopping(Prism, 4),   {1.5f, 2.3f}, {0.045f, 0.075f}, {0.3f, 0.5f},   {PaleRainbow, PaleRainbow},
     {.alpha = 0.95f}},

    {Cosmic,   Vivid, 2,    Flying(Star),        {0.6f, 1.4f}, {0.04f, 0.075f},  {0.7f, 1.2f},   {White, StarPink, StarBlue}},
    {Cosmic,   Vivid, One,  Cloud,               {},           Just(0.15f),      Just(0.5f),     {Nebula},
     {.swell = 0.25f, .alpha = 0.28f}},
    {Cosmic,   Soft,  1.6f, Flying(Star),        {0.5f, 1.1f}, {0.035f, 0.06f},  {0.7f, 1.1f},   {Pink, Sky, Lemon, Mint, Lilac}},

    {Jelly,    Vivid, 1.3f, Flying(Blob),        {0.9f, 1.7f}, {0.04f, 0.075f},  {0.45f, 0.75f}, {JellyRind}, {.alpha = 0.85f}},
    {Jelly,    Soft,  1.1f, Hopping(Blob),       {0.8f, 1.4f}, {0.04f, 0.07f},   {0.45f, 0.7f},  {Rind4}, {.alpha = 0.9f}},

    {Nacre,    Vivid, 1.4f, Lively(Pearl),       {0.9f, 1.7f}, {0.045f, 0.08f},  {0.8f, 1.3f},   {White}},
    {Nacre,    Vivid, 0.8f, Flying(Shard, 7),    {1.6f, 2.4f}, {0.04f, 0.07f},   {0.3f, 0.5f},   {NacreRind}},
    {Nacre,    Soft,  1.2f, Calm(Pearl),         {0.8f, 1.4f}, {0.04f, 0.07f},   {0.8f, 1.2f},   {White}},

    {Soda,     Vivid, One,  Cloud,               {},           Just(0.12f),      Just(0.45f),    {Flesh6},
     {.swell = 0.18f, .alpha = 0.5f, .rise = 0.12f, .above = 0.02f}},
    {Soda,     Vivid, 2.2f, Flying(Bubble),      {0.5f, 0.9f}, {0.03f, 0.06f},   {0.55f, 0.95f}, {Rind5},
     {.alpha = 0.9f, .rise = 0.5f, .squash = {0.6f, 0.2f}, .scatter = {0.06f, 0.04f}}},
    {Soda,     Vivid, 1.4f, Drops(0.4f),         {1.3f, 2.3f}, {0.022f, 0.036f}, {0.25f, 0.42f}, {Rind5}},
    {Soda,     Soft,  1.4f, Upright(Bubble),     {0.8f, 0},    {0.03f, 0.05f},   {0.5f, 0.8f},   {Rind6},
     {.alpha = 0.85f, .rise = 0.375f, .squash = {0.4f, 0.1f}, .scatter = {0.05f, 0}}},
    {Soda,     Soft,  One,  Cloud,               {},           Just(0.1f),       Just(0.4f),     {Flesh6},
     {.swell = 0.14f, .alpha = 0.35f, .rise = 0.1f, .above = 0.02f}},

    {Stained,  Vivid, 2,    Flying(Shard, 8),    {1.8f, 3},    {0.05f, 0.095f},  {0.32f, 0.6f},  {Pane, Pane, Pane},
     {.alpha = 0.85f}},
    {Stained,  Vivid, One,  Swelling(Star),      {},           {0.07f, 0.1f},    Just(0.26f),    {White},
     {.above = 0.05f, .scatter = {0.1f, 0.05f},
      .when = [](auto& it) { return it.flashes && Chance((it.strength + 0.4f) * it.glints); }}},
    {Stained,  Vivid, One,  Halo,                {},           Just(0.35f),      Just(0.5f),     {Flesh7},
     {.swell = 0.25f, .alpha = 0.15f, .alphaByWhite = 0.45f, .above = 0.35f,
      .when = [](auto& it) { return it.strength > 0.3f && Chance(0.35f * it.glow); }}},
    {Stained,  Soft,  1.6f, Hopping(Shard, 6),   {1.4f, 2.2f}, {0.04f, 0.075f},  {0.3f, 0.5f},   {Rind5, Rind6, Flesh6},
     {.alpha = 0.85f}},

    {Lava,     Vivid, 2.2f, Flying(Ember),       {0.6f, 1.2f}, Just(0.028f),     {0.6f, 1.2f},   {Flesh7, Flesh6, Flesh5},
     {.rise = 0.5f, .squash = {1, 0.6f}}},
    {Lava,     Vivid, 1.2f, Hopping(Pebble, 3),  {1, 1.8f},    {0.045f, 0.08f},  {0.35f, 0.55f}, {Rind2, Rind3, Rind4}},
    {Lava,     Vivid, 0.8f, Drops(0.5f),         {1.2f, 2},    {0.024f, 0.04f},  {0.25f, 0.45f}, {Flesh5}},
    {Lava,     Soft,  1.4f, Upright(Ember),      {0.5f, 0.9f}, Just(0.028f),     {0.5f, 0.9f},   {Flesh6},
     {.alpha = 0.9f, .rise = 0.4f, .squash = {1, 0.5f}}},
    {Lava,     Soft,  0.8f, Hopping(Pebble, 3),  {0.9f, 1.3f}, {0.04f, 0.07f},   {0.35f, 0.5f},  {Rind4}},

    {Popit,    Vivid, One,  Flying(Ring),        {},           Just(0.14f),      Just(0.22f),    {Rind6},
     {.swell = 0.1f, .alpha = 0.7f}},
    {Popit,    Vivid, One,  Cloud,               {},           Just(0.1f),       Just(0.35f),    {White},
     {.swell = 0.12f, .alpha = 0.1f, .alphaByWhite = 0.22f, .rise = 0.1f, .above = 0.02f}},
    {Popit,    Vivid, 0.8f, Hopping(Blob),       {1, 1.6f},    {0.04f, 0.065f},  {0.35f, 0.55f}, {Rind4},
     {.when = [](auto& it) { return it.strength > 0.45f; }}},
    {Popit,    Soft,  One,  Flying(Ring),        {},           Just(0.12f),      Just(0.22f),    {Rind6},
     {.swell = 0.08f, .alpha = 0.6f}},

    {Knit,     Vivid, 1.2f, Hopping(Thread, 4),  {0.8f, 1.6f}, {0.05f, 0.08f},   {0.4f, 0.65f},  {Rind, Rind3, Rind5}},
    {Knit,     Vivid, 0.9f, Hopping(Blob),       {0.6f, 1.2f}, {0.05f, 0.085f},  {0.45f, 0.7f},  {Flesh5}},
    {Knit,     Vivid, One,  Cloud,               {},           Just(0.1f),       Just(0.4f),     {Flesh5},
     {.swell = 0.1f, .alpha = 0.3f, .rise = 0.06f, .above = 0.02f}},
    {Knit,     Soft,  1,    Hopping(Thread, 3),  {0.7f, 1.3f}, {0.045f, 0.07f},  {0.4f, 0.6f},   {Rind5}},
    {Knit,     Soft,  0.7f, Hopping(Blob),       {0.5f, 1},    {0.045f, 0.075f}, {0.45f, 0.65f}, {Flesh6}},

    {Crepe,    Vivid, 1.2f, Hopping(Blob),       {0.7f, 1.3f}, {0.045f, 0.075f}, {0.45f, 0.7f},  {Flesh5, Flesh6}},
    {Crepe,    Vivid, 0.9f, Calm(Sprinkle),      {0.8f, 1.4f}, {0.05f, 0.08f},   {0.8f, 1.2f},   {Rind4, Rind5}},
    {Crepe,    Vivid, One,  Cloud,               {},           Just(0.1f),       Just(0.4f),     {Flesh7},
     {.swell = 0.12f, .alpha = 0.1f, .alphaByWhite = 0.3f, .rise = 0.06f, .above = 0.02f}},
    {Crepe,    Soft,  1,    Hopping(Blob),       {0.6f, 1.2f}, {0.045f, 0.07f},  {0.45f, 0.65f}, {Flesh6}},
    {Crepe,    Soft,  One,  Calm(Sprinkle),      {0.7f, 1.1f}, {0.045f, 0.07f},  {0.8f, 1.1f},   {Rind5},
     {.when = [](auto& it) { return Chance(0.4f + 0.5f * it.strength); }}},
};

} // namespace

// The table is a static constant, so the span stays valid for the whole run. Several rows of one
// surface and look are meant to match together, and a surface without rows throws nothing: Food
// has none and depends on LandingDebris::Throw looking it up as Raw. A condition is asked only
// after surface and look have matched, so the rows of other surfaces use up no random draws.
std::span<const LandingThrow> LandingThrow::All() { return Throws; }

} // namespace Marrowvane
