// The authored colours of the styles. Every row follows the fruit's own colour; only gold, night sky and pearl have their own.

#include "surfaces/SurfaceRamps.h"

namespace Marrowvane {
namespace {

using V = SurfaceRamps::V;
using S = SurfaceRamps::S;
using Def = SurfaceRamps::Def;
using Hex = std::array<const char*, 8>;
using enum SurfaceStyle;

// The style stands beside its shades so that the static_assert under each table can check the
// order; the lookup itself goes by position and doesn't read it.
struct StyleRow {
    SurfaceStyle style;
    Def shades;
};

// --- Vivid ---

const V TanghuluRind{.L = {0.22, 0.31, 0.4, 0.48, 0.56, 0.68, 0.83, 0.97}, .C = {0.13, 0.18, 0.22, 0.23, 0.21, 0.15, 0.08, 0.03}, .cool = 10, .warm = 30, .dL = -0.07, .cs = 1.1};
// L and C run from the darkest step to the lightest. HueRampV lays L[3], here 0.74, on the fruit's
// adjusted lightness and moves the other steps with it, so these numbers set distances rather than
// final values. C is scaled by the fruit's chroma over 0.12, and cmax stops that factor at 1.6,
// reached at a chroma of 0.192.
const V TanghuluFlesh{.L = {0.5, 0.58, 0.66, 0.74, 0.81, 0.87, 0.93, 0.98}, .C = {0.09, 0.1, 0.1, 0.09, 0.08, 0.06, 0.04, 0.02}, .cool = 4, .warm = 10, .cmax = 1.6};
// blueMix works on the dark end and snowMix on the light end: step 0 goes 0.4 of the way to the
// snow tint, step 3 about 0.06, step 4 about 0.04 and step 7 the full 0.8. With blueMix at zero,
// snowMix would do nothing.
const V FrozenRind{.L = {0.38, 0.48, 0.57, 0.66, 0.75, 0.84, 0.92, 0.99}, .C = {0.12, 0.14, 0.15, 0.15, 0.12, 0.08, 0.045, 0.015}, .cool = 50, .blueMix = 0.4, .snowMix = 0.8, .pullTo = 0.64, .pull = 0.6};
const V FrozenFlesh{.L = {0.3, 0.4, 0.5, 0.59, 0.67, 0.75, 0.84, 0.94}, .C = {0.13, 0.16, 0.175, 0.175, 0.16, 0.13, 0.085, 0.04}, .cool = 30, .cmin = 0.35, .blueMix = 0.2, .snowMix = 0.3, .pullTo = 0.7, .pull = 0.75};
const V GlassRind{.L = {0.28, 0.38, 0.48, 0.57, 0.67, 0.78, 0.9, 0.99}, .C = {0.12, 0.155, 0.175, 0.175, 0.15, 0.105, 0.055, 0.015}, .cool = 30, .warm = 8, .dL = 0.03};
// pullTo and pull bring fruits of different lightness together: 0.6 becomes 0.6 + 0.22 * 0.8 =
// 0.776, and 0.9 becomes 0.836. Step 3 therefore stays near 0.82 for either.
const V GlassFlesh{.L = {0.56, 0.64, 0.71, 0.78, 0.84, 0.9, 0.95, 0.99}, .C = {0.1, 0.1, 0.095, 0.085, 0.07, 0.05, 0.03, 0.012}, .cool = 16, .warm = 8, .pullTo = 0.82, .pull = 0.8};
// hueTo is in degrees and moves the whole row before cool and warm turn single steps: a hue of 30
// goes 0.8 of the way to 80 and becomes 70. cmin keeps a pale fruit from dropping below 0.8 of C.
const V WaxRind{.L = {0.42, 0.51, 0.59, 0.67, 0.74, 0.81, 0.88, 0.95}, .C = {0.095, 0.12, 0.135, 0.14, 0.13, 0.11, 0.08, 0.045}, .cool = 25, .warm = 20, .cmin = 0.8, .pullTo = 0.7, .pull = 0.6, .hueTo = 80, .huePull = 0.8};
const V WaxFlesh{.L = {0.5, 0.58, 0.66, 0.74, 0.8, 0.87, 0.93, 0.98}, .C = {0.11, 0.125, 0.13, 0.12, 0.105, 0.08, 0.05, 0.025}, .cool = 8, .warm = 14};
const V GildedFlesh{.L = {0.42, 0.51, 0.6, 0.69, 0.77, 0.85, 0.92, 0.98}, .C = {0.12, 0.145, 0.155, 0.15, 0.13, 0.095, 0.055, 0.025}, .cool = 12, .warm = 14};
// cs multiplies C on top of the fruit's own factor. At a chroma of 0.12 step 3 asks for 0.225 *
// 1.05, about 0.236, and Lch lowers that where the screen can't show it.
const V PixelRind{.L = {0.2, 0.32, 0.44, 0.55, 0.66, 0.77, 0.88, 0.97}, .C = {0.14, 0.185, 0.215, 0.225, 0.2, 0.16, 0.1, 0.045}, .cool = 25, .warm = 35, .cs = 1.05};
const V PixelFlesh{.L = {0.4, 0.5, 0.6, 0.69, 0.78, 0.86, 0.93, 0.98}, .C = {0.13, 0.15, 0.155, 0.145, 0.125, 0.09, 0.055, 0.025}, .cool = 30, .warm = 25};
// The low C keeps this row nearly grey. Even the strongest fruit gets no more than a factor of
// 1.2, so step 3 asks for about 0.041 before cs.
const V StoneRind{.L = {0.24, 0.33, 0.41, 0.49, 0.57, 0.66, 0.76, 0.87}, .C = {0.022, 0.028, 0.032, 0.034, 0.034, 0.032, 0.028, 0.02}, .cool = 40, .warm = 25, .cmin = 0.7, .cmax = 1.2, .pullTo = 0.52, .pull = 0.75};
const V StoneFlesh{.L = {0.36, 0.45, 0.54, 0.63, 0.72, 0.81, 0.9, 0.97}, .C = {0.1, 0.125, 0.14, 0.14, 0.125, 0.095, 0.06, 0.025}, .cool = 25, .warm = 15, .pullTo = 0.64};
// With warm at 0 the four lighter steps keep the fruit's hue. The darker ones turn towards blue by
// at most 55, 39, 24 and 8 degrees, for steps 0 to 3.
const V CrystalRind{.L = {0.24, 0.35, 0.46, 0.57, 0.68, 0.8, 0.91, 0.99}, .C = {0.15, 0.185, 0.205, 0.2, 0.17, 0.12, 0.07, 0.025}, .cool = 55, .warm = 0};
const V CrystalFlesh{.L = {0.5, 0.6, 0.69, 0.77, 0.84, 0.9, 0.95, 0.99}, .C = {0.12, 0.125, 0.12, 0.105, 0.085, 0.06, 0.035, 0.015}, .cool = 40, .pullTo = 0.8, .pull = 0.8};
const V JellyRind{.L = {0.3, 0.4, 0.5, 0.59, 0.68, 0.78, 0.89, 0.98}, .C = {0.15, 0.19, 0.215, 0.215, 0.195, 0.15, 0.085, 0.035}, .cool = 14, .warm = 24, .dL = 0.02, .cs = 1.05};
const V JellyFlesh{.L = {0.52, 0.6, 0.68, 0.76, 0.83, 0.89, 0.94, 0.985}, .C = {0.13, 0.14, 0.135, 0.12, 0.1, 0.075, 0.045, 0.02}, .cool = 8, .warm = 18, .pullTo = 0.78, .pull = 0.7};
// A fruit at 0.5 is lifted to about 0.78, which puts step 0 at 0.57, so the darkest step stays
// fairly light too.
const V NacreRind{.L = {0.6, 0.68, 0.75, 0.81, 0.87, 0.92, 0.96, 0.99}, .C = {0.06, 0.062, 0.06, 0.054, 0.045, 0.034, 0.022, 0.01}, .cool = 50, .warm = 20, .cmin = 0.7, .cmax = 1.1, .pullTo = 0.83, .pull = 0.85};
const V NacreFlesh{.L = {0.44, 0.53, 0.62, 0.7, 0.78, 0.85, 0.92, 0.98}, .C = {0.12, 0.14, 0.15, 0.14, 0.12, 0.085, 0.05, 0.02}, .cool = 20, .warm = 12, .pullTo = 0.68, .pull = 0.5};
const V SodaRind{.L = {0.4, 0.49, 0.57, 0.65, 0.73, 0.82, 0.92, 0.99}, .C = {0.13, 0.16, 0.175, 0.17, 0.15, 0.11, 0.06, 0.02}, .cool = 30, .warm = 12, .pullTo = 0.65, .pull = 0.5};
// The table mixes cream into the base of this row, which lowers its chroma; cmin makes up for that
// by holding the factor at 0.8 or more.
const V SodaFlesh{.L = {0.66, 0.72, 0.77, 0.82, 0.86, 0.9, 0.94, 0.98}, .C = {0.095, 0.095, 0.09, 0.083, 0.072, 0.058, 0.04, 0.02}, .warm = 10, .cmin = 0.8, .cmax = 1.4, .pullTo = 0.82, .pull = 0.8};
// Both ends may turn by 50 degrees, the dark one towards blue and the light one towards yellow,
// while steps 3 and 4 turn by only about 7. A hue closer to its target than that stops at the
// target.
const V StainedRind{.L = {0.15, 0.27, 0.39, 0.5, 0.61, 0.73, 0.86, 0.97}, .C = {0.12, 0.18, 0.22, 0.23, 0.21, 0.165, 0.095, 0.04}, .cool = 50, .warm = 50, .cs = 1.1, .cmin = 0.8};
const V StainedFlesh{.L = {0.5, 0.59, 0.67, 0.75, 0.82, 0.88, 0.94, 0.98}, .C = {0.1, 0.11, 0.11, 0.1, 0.085, 0.065, 0.04, 0.02}, .cool = 20, .warm = 20, .pullTo = 0.76};
// At a pull of 0.95 the fruit's lightness hardly counts: 0.7 becomes 0.396 and 0.2 becomes 0.371,
// so the row stays dark for pale fruits as well.
const V LavaRind{.L = {0.24, 0.29, 0.34, 0.38, 0.43, 0.48, 0.54, 0.62}, .C = {0.012, 0.016, 0.02, 0.024, 0.026, 0.026, 0.024, 0.02}, .cool = 20, .warm = 16, .cmin = 0.6, .cmax = 1.4, .pullTo = 0.38, .pull = 0.95};
// A cmin above 1 strengthens C even for a dull fruit. huePull brings a green of 145 degrees down
// to 95.5, a little over half the way to 55.
const V LavaFlesh{.L = {0.34, 0.44, 0.54, 0.63, 0.72, 0.81, 0.9, 0.98}, .C = {0.15, 0.19, 0.21, 0.21, 0.19, 0.15, 0.09, 0.035}, .warm = 34, .dL = 0.1, .cmin = 1.2, .cmax = 1.5, .hueTo = 55, .huePull = 0.55};
const V PopitRind{.L = {0.4, 0.49, 0.58, 0.66, 0.73, 0.8, 0.88, 0.96}, .C = {0.13, 0.16, 0.18, 0.185, 0.175, 0.14, 0.09, 0.04}, .cool = 20, .warm = 15, .dL = 0.03};
const V PopitFlesh{.L = {0.5, 0.58, 0.66, 0.73, 0.8, 0.86, 0.92, 0.98}, .C = {0.11, 0.125, 0.13, 0.12, 0.105, 0.08, 0.05, 0.025}, .cool = 10, .warm = 12};
const V KnitRind{.L = {0.28, 0.37, 0.46, 0.55, 0.63, 0.71, 0.8, 0.89}, .C = {0.1, 0.125, 0.145, 0.15, 0.145, 0.125, 0.095, 0.06}, .cool = 20, .warm = 15};
const V KnitFlesh{.L = {0.5, 0.58, 0.66, 0.74, 0.81, 0.87, 0.92, 0.97}, .C = {0.085, 0.095, 0.1, 0.095, 0.085, 0.07, 0.05, 0.03}, .cool = 10, .warm = 12, .pullTo = 0.74};
// No cooling here, so the darker steps keep the pulled hue: one of 20 degrees becomes 65.9, and
// steps 0 to 3 all stay there.
const V CrepeRind{.L = {0.44, 0.55, 0.66, 0.76, 0.83, 0.89, 0.94, 0.98}, .C = {0.11, 0.125, 0.125, 0.105, 0.085, 0.065, 0.045, 0.025}, .cool = 0, .warm = 10, .cmin = 0.8, .cmax = 1.1, .pullTo = 0.79, .pull = 0.9, .hueTo = 74, .huePull = 0.85};
const V CrepeFlesh{.L = {0.4, 0.5, 0.6, 0.69, 0.77, 0.85, 0.92, 0.98}, .C = {0.13, 0.155, 0.165, 0.155, 0.13, 0.095, 0.055, 0.025}, .cool = 8, .warm = 14, .pullTo = 0.66};

// Fixed rows use the same order as L, dark to light. HexLin skips the first character and reads
// the rest as one number, so the leading # must stay.
constexpr Hex GildedGold{"#1f0d05", "#4a220b", "#7e3f0e", "#b5681a", "#dea03a", "#f5d06a", "#fff0b0", "#fffbea"};
// The vivid table tints this row from step 4: steps 0 to 3 stay as written, step 4 gets a third of
// the tint, step 5 two thirds, and steps 6 and 7 all of it.
constexpr Hex CosmicNight{"#17183e", "#1f1f52", "#2b2268", "#3f257f", "#5d298c", "#8b3491", "#c15a9f", "#f09ac0"};
constexpr Hex CosmicStars{"#0d1238", "#142a66", "#1d4c96", "#2f7abf", "#55a9db", "#8fd2ee", "#c8eefa", "#f6fdff"};

// --- Soft ---

constexpr SurfaceRamps::Curve OFF{-0.24, -0.16, -0.08, 0, 0.045, 0.09, 0.135, 0.18};
// Soft rows take their lightness from offsets added to a single value, with step 3 lying exactly
// on it. At 0.84 the row runs from 0.67 up to 0.98, which HueRamp then limits to 0.975.
constexpr SurfaceRamps::Curve SOFT{-0.17, -0.11, -0.055, 0, 0.035, 0.07, 0.105, 0.14};
// The widest of the three curves: around 0.7 it spans 0.44 to 0.96, where SOFT would span 0.53 to
// 0.84.
constexpr SurfaceRamps::Curve PIXO{-0.26, -0.17, -0.065, 0, 0.06, 0.13, 0.2, 0.26};

// With pull at 0 the fruit keeps its own lightness, apart from the limits of 0.25 and 0.9 in
// HueRamp. The cap isn't reached either, as the largest C times the largest factor is about 0.13 *
// 1.265 = 0.164.
const S RawRindSoft{.pull = 0, .keepLight = false, .dL = OFF, .C = {0.1, 0.115, 0.125, 0.13, 0.125, 0.11, 0.09, 0.06}, .cap = 0.2, .cool = 8, .warm = 8};
const S RawFleshSoft{.pull = 0, .keepLight = false, .dL = OFF, .C = {0.09, 0.1, 0.11, 0.11, 0.105, 0.09, 0.07, 0.045}, .cap = 0.18, .cool = 8, .warm = 8};
// Here the cap does bite: a strongly coloured fruit would bring step 3 to about 0.152, and it is
// held at 0.13.
const S TanghuluRindSoft{.Lc = 0.66, .pull = 0.5, .dL = OFF, .C = {0.09, 0.105, 0.115, 0.12, 0.115, 0.1, 0.075, 0.045}, .cap = 0.13, .cool = 8, .warm = 16};
const S TanghuluFleshSoft{.Lc = 0.84, .dL = SOFT, .C = {0.05, 0.056, 0.06, 0.06, 0.056, 0.048, 0.036, 0.02}, .cap = 0.07};
const S FrozenRindSoft{.Lc = 0.82, .dL = SOFT, .C = {0.04, 0.048, 0.054, 0.058, 0.054, 0.044, 0.032, 0.018}, .cap = 0.065, .blueMix = 0.45, .snowMix = 0.6};
// keepLight must be off for a pale fruit to come down: 0.95 goes to about 0.77 here, while
// keepLight would hold it at 0.9.
const S FrozenFleshSoft{.Lc = 0.74, .pull = 0.85, .keepLight = false, .dL = SOFT, .C = {0.048, 0.054, 0.058, 0.058, 0.052, 0.042, 0.03, 0.016}, .cap = 0.065, .blueMix = 0.25, .snowMix = 0.4};
const S GlassRindSoft{.Lc = 0.74, .dL = SOFT, .C = {0.07, 0.08, 0.086, 0.088, 0.08, 0.066, 0.048, 0.028}, .cap = 0.095, .cool = 16, .warm = 6};
const S GlassFleshSoft{.Lc = 0.86, .dL = SOFT, .C = {0.05, 0.054, 0.056, 0.054, 0.048, 0.038, 0.026, 0.014}, .cap = 0.06};
// tintDeg and tintAmt add one fixed shift to every step, here about 0.002 along a and 0.025 along
// b, after the cap has been applied. The final chroma can therefore exceed cap.
const S WaxRindSoft{.Lc = 0.78, .dL = SOFT, .C = {0.06, 0.068, 0.074, 0.076, 0.072, 0.062, 0.048, 0.03}, .cap = 0.085, .warm = 18, .tintDeg = 85, .tintAmt = 0.025};
const S WaxFleshSoft{.Lc = 0.85, .dL = SOFT, .C = {0.05, 0.056, 0.06, 0.06, 0.055, 0.046, 0.034, 0.02}, .cap = 0.07};
const S GildedFleshSoft{.Lc = 0.78, .dL = SOFT, .C = {0.07, 0.08, 0.085, 0.085, 0.078, 0.066, 0.05, 0.03}, .cap = 0.09, .warm = 14};
const S PixelRindSoft{.Lc = 0.7, .pull = 0.45, .dL = PIXO, .C = {0.08, 0.092, 0.102, 0.108, 0.102, 0.09, 0.072, 0.046}, .cap = 0.12, .cool = 22, .warm = 20};
const S PixelFleshSoft{.Lc = 0.8, .pull = 0.5, .dL = PIXO, .C = {0.066, 0.076, 0.082, 0.084, 0.078, 0.066, 0.05, 0.03}, .cap = 0.09, .cool = 18, .warm = 16};
const S StoneRindSoft{.Lc = 0.64, .pull = 0.85, .keepLight = false, .dL = SOFT, .C = {0.02, 0.023, 0.025, 0.026, 0.025, 0.023, 0.02, 0.015}, .cap = 0.03, .cool = 16, .warm = 12};
const S StoneFleshSoft{.Lc = 0.74, .dL = SOFT, .C = {0.055, 0.064, 0.07, 0.072, 0.068, 0.058, 0.044, 0.026}, .cap = 0.08};
const S CrystalRindSoft{.Lc = 0.74, .dL = SOFT, .C = {0.07, 0.08, 0.085, 0.085, 0.078, 0.064, 0.046, 0.026}, .cap = 0.09, .cool = 30, .warm = 4};
const S CrystalFleshSoft{.Lc = 0.86, .dL = SOFT, .C = {0.05, 0.055, 0.058, 0.056, 0.05, 0.04, 0.028, 0.015}, .cap = 0.065, .cool = 20};
const S JellyRindSoft{.Lc = 0.74, .pull = 0.6, .dL = SOFT, .C = {0.09, 0.1, 0.108, 0.11, 0.104, 0.09, 0.068, 0.042}, .cap = 0.12, .cool = 8, .warm = 14};
const S JellyFleshSoft{.Lc = 0.85, .dL = SOFT, .C = {0.064, 0.07, 0.074, 0.072, 0.066, 0.054, 0.038, 0.022}, .cap = 0.08, .warm = 12};
const S NacreFleshSoft{.Lc = 0.78, .dL = SOFT, .C = {0.06, 0.068, 0.072, 0.07, 0.064, 0.052, 0.038, 0.022}, .cap = 0.08};
const S SodaRindSoft{.Lc = 0.78, .dL = SOFT, .C = {0.07, 0.078, 0.084, 0.086, 0.08, 0.066, 0.048, 0.028}, .cap = 0.095, .cool = 16, .warm = 8};
const S SodaFleshSoft{.Lc = 0.88, .dL = SOFT, .C = {0.05, 0.054, 0.056, 0.054, 0.048, 0.038, 0.026, 0.014}, .cap = 0.06};
const S StainedRindSoft{.Lc = 0.68, .pull = 0.5, .dL = OFF, .C = {0.085, 0.098, 0.108, 0.112, 0.106, 0.09, 0.068, 0.04}, .cap = 0.125, .cool = 24, .warm = 24};
const S StainedFleshSoft{.Lc = 0.84, .dL = SOFT, .C = {0.05, 0.056, 0.06, 0.058, 0.052, 0.042, 0.03, 0.018}, .cap = 0.065};
// Like stone, this row may darken a pale fruit freely: 0.7 becomes 0.448, where keepLight would
// have stopped it at 0.66.
const S LavaRindSoft{.Lc = 0.42, .pull = 0.9, .keepLight = false, .dL = SOFT, .C = {0.02, 0.022, 0.024, 0.025, 0.024, 0.022, 0.02, 0.016}, .cap = 0.03, .cool = 12, .warm = 12};
const S LavaFleshSoft{.Lc = 0.76, .pull = 0.6, .dL = SOFT, .C = {0.07, 0.08, 0.088, 0.09, 0.086, 0.076, 0.06, 0.036}, .cap = 0.1, .cool = 0, .warm = 22, .tintDeg = 55, .tintAmt = 0.06};
const S PopitRindSoft{.Lc = 0.76, .pull = 0.6, .dL = SOFT, .C = {0.078, 0.088, 0.095, 0.098, 0.092, 0.078, 0.058, 0.036}, .cap = 0.11};
const S PopitFleshSoft{.Lc = 0.84, .dL = SOFT, .C = {0.056, 0.062, 0.066, 0.066, 0.06, 0.05, 0.036, 0.022}, .cap = 0.075};
const S KnitRindSoft{.Lc = 0.72, .pull = 0.5, .dL = SOFT, .C = {0.066, 0.076, 0.082, 0.085, 0.08, 0.07, 0.054, 0.034}, .cap = 0.095};
const S KnitFleshSoft{.Lc = 0.83, .dL = SOFT, .C = {0.042, 0.046, 0.05, 0.05, 0.046, 0.04, 0.03, 0.018}, .cap = 0.055};
// A grey fruit has no chroma to scale, yet its steps still get the shift of 0.035 at 75 degrees
// and come out slightly yellow.
const S CrepeRindSoft{.Lc = 0.84, .pull = 0.85, .dL = SOFT, .C = {0.05, 0.054, 0.056, 0.052, 0.046, 0.038, 0.028, 0.016}, .cap = 0.06, .tintDeg = 75, .tintAmt = 0.035};
const S CrepeFleshSoft{.Lc = 0.78, .dL = SOFT, .C = {0.066, 0.075, 0.08, 0.08, 0.074, 0.062, 0.046, 0.028}, .cap = 0.09};

constexpr Hex GildedGoldSoft{"#a07d3a", "#b18d43", "#c29e4e", "#d1af5c", "#debf6f", "#e8ce86", "#f0dca3", "#f7eac6"};
constexpr Hex CosmicNightSoft{"#3a3b63", "#43416f", "#4e487b", "#5b5087", "#6b5a92", "#7f669c", "#9677a6", "#b08cb2"};
constexpr Hex CosmicStarsSoft{"#4c6390", "#5a76a3", "#6b8ab4", "#7f9fc4", "#95b3d2", "#acc6de", "#c4d8e8", "#dce8f1"};
// Used by the soft table only; the vivid one computes the rind of this style from the fruit
// through NacreRind.
constexpr Hex NacrePearlSoft{"#b9b3bd", "#c6c0c8", "#d2cdd3", "#dddadd", "#e5e3e4", "#ecebea", "#f2f1ee", "#f8f7f3"};

} // namespace

// Gives the rows for the two upper tiers, or null for a style without a vivid rind, which makes
// Build turn to Soft. The pointer leads into a static table, so it stays valid and the caller
// mustn't free it.
const SurfaceRamps::Def* SurfaceRamps::Vivid(SurfaceStyle style) {
    // fromRind makes a flesh row start from the rind's colour instead of the flesh's own, and
    // cream is the share of cream mixed into that colour first.
    static constexpr StyleRow table[] = {
        {Raw, {}},
        {Tanghulu, {{.v = &TanghuluRind}, {.v = &TanghuluFlesh}}},
        {Frozen, {{.v = &FrozenRind}, {.v = &FrozenFlesh}}},
        {Glass, {{.v = &GlassRind}, {.v = &GlassFlesh, .fromRind = true}}},
        {Wax, {{.v = &WaxRind}, {.v = &WaxFlesh, .cream = 0.15}}},
        {Gilded, {{.hex = &GildedGold}, {.v = &GildedFlesh}}},
        {Pixel, {{.v = &PixelRind}, {.v = &PixelFlesh}}},
        {Stone, {{.v = &StoneRind}, {.v = &StoneFlesh, .fromRind = true}}},
        {Food, {}},
        {Crystal, {{.v = &CrystalRind}, {.v = &CrystalFlesh, .fromRind = true}}},
        {Cosmic, {{.hex = &CosmicNight, .tint = 0.07, .tintFrom = 4}, {.hex = &CosmicStars}}},
        {Jelly, {{.v = &JellyRind}, {.v = &JellyFlesh, .fromRind = true}}},
        {Nacre, {{.v = &NacreRind}, {.v = &NacreFlesh}}},
        {Soda, {{.v = &SodaRind}, {.v = &SodaFlesh, .fromRind = true, .cream = 0.35}}},
        {Stained, {{.v = &StainedRind}, {.v = &StainedFlesh}}},
        {Lava, {{.v = &LavaRind}, {.v = &LavaFlesh, .fromRind = true}}},
        {Popit, {{.v = &PopitRind}, {.v = &PopitFlesh}}},
        {Knit, {{.v = &KnitRind}, {.v = &KnitFlesh, .fromRind = true, .cream = 0.45}}},
        {Crepe, {{.v = &CrepeRind}, {.v = &CrepeFlesh, .fromRind = true}}},
    };
    // The lookup below uses the enumerator's number as an index, so a row out of place would give
    // a style another's colours.
    static_assert(Enum::InOrder(table, &StyleRow::style), "a surface without its row, or in another's place");
    const Def* def = &table[int(style)].shades;
    // Only the rind is tested, so a style given just a flesh row would count as having none. Raw
    // and Food end up as null here.
    return def->R.v || def->R.hex ? def : nullptr;
}

// Serves tier C, and the other tiers where Vivid has nothing. Only Food is null here, and Build
// then leaves both halves grey.
const SurfaceRamps::Def* SurfaceRamps::Soft(SurfaceStyle style) {
    // The settings beside a row belong to this table alone: the knitted flesh follows the flesh
    // here, but the rind in the vivid table.
    static constexpr StyleRow table[] = {
        {Raw, {{.s = &RawRindSoft}, {.s = &RawFleshSoft}}},
        {Tanghulu, {{.s = &TanghuluRindSoft}, {.s = &TanghuluFleshSoft}}},
        {Frozen, {{.s = &FrozenRindSoft}, {.s = &FrozenFleshSoft}}},
        {Glass, {{.s = &GlassRindSoft}, {.s = &GlassFleshSoft, .fromRind = true}}},
        {Wax, {{.s = &WaxRindSoft}, {.s = &WaxFleshSoft, .cream = 0.6}}},
        {Gilded, {{.hex = &GildedGoldSoft}, {.s = &GildedFleshSoft}}},
        {Pixel, {{.s = &PixelRindSoft}, {.s = &PixelFleshSoft}}},
        {Stone, {{.s = &StoneRindSoft}, {.s = &StoneFleshSoft, .fromRind = true}}},
        {Food, {}},
        {Crystal, {{.s = &CrystalRindSoft}, {.s = &CrystalFleshSoft, .fromRind = true}}},
        {Cosmic, {{.hex = &CosmicNightSoft, .tint = 0.035}, {.hex = &CosmicStarsSoft}}},
        {Jelly, {{.s = &JellyRindSoft}, {.s = &JellyFleshSoft, .fromRind = true}}},
        {Nacre, {{.hex = &NacrePearlSoft, .tint = 0.025}, {.s = &NacreFleshSoft}}},
        {Soda, {{.s = &SodaRindSoft}, {.s = &SodaFleshSoft, .fromRind = true, .cream = 0.6}}},
        {Stained, {{.s = &StainedRindSoft}, {.s = &StainedFleshSoft}}},
        {Lava, {{.s = &LavaRindSoft}, {.s = &LavaFleshSoft, .fromRind = true}}},
        {Popit, {{.s = &PopitRindSoft}, {.s = &PopitFleshSoft}}},
        {Knit, {{.s = &KnitRindSoft}, {.s = &KnitFleshSoft, .cream = 0.5}}},
        {Crepe, {{.s = &CrepeRindSoft}, {.s = &CrepeFleshSoft, .fromRind = true}}},
    };
    static_assert(Enum::InOrder(table, &StyleRow::style), "a surface without its row, or in another's place");
    const Def* def = &table[int(style)].shades;
    return def->R.s || def->R.hex ? def : nullptr;
}

} // namespace Marrowvane
