// What flies off the bar of hit points, drips from it and rises along it.

#include "hud/HpBarFill.h"
#include "platform/GameSettings.h"

namespace Marrowvane {

namespace {

constexpr Color Flesh[] = {{0.78f, 0.596f, 0.545f}, {0.914f, 0.753f, 0.71f}, {0.969f, 0.835f, 0.8f}, {1, 0.914f, 0.89f}};
constexpr Color Peel[] = {{0.596f, 0, 0.161f}, {0.871f, 0.224f, 0.318f}, {0.949f, 0.408f, 0.451f}};

} // namespace

// How many crumbs the player wants to see of that many.
int HpBarFill::Debris(int n) { return n < 1 ? 0 : std::max(1, RoundToInt(float(n) * GameSettings::EffectMultiplier())); }

// Takes fractions of the strip and turns them into canvas units from its upper left corner: x01 =
// 0.5 becomes 0.5 * 170 * 3 = 255. There y runs downwards, so the negative speeds throw a crumb up
// until gravity brings it back.
void HpBarFill::Spawn(float x01, float y01, bool flesh, bool big) {
    HpBarPieces::Piece piece;
    // The upper bound of Random::Range is left out, as the three entries of Peel need. Flesh thus
    // draws entries 1 to 3 and never the darkest.
    piece.color = flesh ? Flesh[1 + Random::Range(0, 3)] : Peel[Random::Range(0, 3)];
    piece.velocity.x = Random::Range(-40.f, 90.f) * (big ? 1.6f : 1);
    piece.velocity.y = Random::Range(-200.f, -90.f) * (big ? 1.4f : 1);
    piece.life = Random::Range(0.3f, 0.45f) * (big ? 1.3f : 1);
    piece.gravity = 900;
    piece.size = Random::Value() < (big ? 0.6f : 0.3f) ? 2 : 1;
    piece.shape = !Brittle(now.style) ? HpBarPieces::Shape::Drop : Random::Value() < 0.4f ? HpBarPieces::Shape::Sliver : HpBarPieces::Shape::Square;
    piece.at = {x01 * StripWidth * Texel, y01 * StripHeight * Texel};
    pieces->Add(piece);
}

void HpBarFill::Chips(float edge01, float from01, int extra) {
    // Runs extra + 1 times, but only while there are tokens, one for each crumb. Tick refills them
    // at 12 a second, so quick bites can't flood the limited list of pieces.
    for (int i = 0; i <= extra && tokens >= 1; ++i) {
        --tokens;
        const float x = Lerp(edge01, from01, Random::Value()), y = Random::Value();
        Spawn(x, y, Random::Value() < 0.6f, extra >= 3);
    }
}

// Where the part that was gone before the first hit begins.
void HpBarFill::ChipZone() {
    const int n = Debris(3);
    // With n = 3 the crumbs start near 1/6, 1/2 and 5/6 of the height, and the middle one is peel.
    for (int i = 0; i < n; ++i) Spawn(1 - now.cracked, (float(i) + 0.5f) / float(n) + Random::Range(-0.1f, 0.1f), i != 1, false);
}

void HpBarFill::Ambient() {
    if (dead || edge < 0.02f) return;
    switch (now.style) {
        case SurfaceStyle::Raw: return Drip({1.5f, 3}, Peel[1]);
        case SurfaceStyle::Wax: return Drip({1.6f, 2.4f}, Flesh[2]);
        case SurfaceStyle::Frozen: case SurfaceStyle::Soda: case SurfaceStyle::Stone: return Mote();
        default: return;
    }
}

void HpBarFill::Drip(Vec2 period, Color color) {
    if (clock < dripAt) return;
    dripAt = clock + double(Random::Range(period.x, period.y));
    // Hangs one texel left of the edge in the lowest row, (11 - 1) * 3 = 30 units down.
    pieces->Add({.at = {edge * StripWidth * Texel - Texel, (StripHeight - 1) * Texel}, .velocity = {0, 10}, .life = 0.9f, .gravity = 260,
                 .color = color, .size = 2, .shape = HpBarPieces::Shape::Drop});
}

void HpBarFill::Mote() {
    struct Kind { float period, y, sway, speed, life, gravity; Color color; };
    static constexpr Kind Frost{0.5f, -3, 6, -28, 0.9f, 0, {0.92f, 0.96f, 1, 0.8f}}, Bubble{0.35f, -3, 10, -70, 0.45f, 0, {1, 1, 1, 0.9f}},
        Dust{0.6f, 33, 4, 22, 0.8f, 30, {0.59f, 0.55f, 0.52f}};
    if (edge < 0.05f || clock < moteAt) return;
    const Kind& kind = now.style == SurfaceStyle::Frozen ? Frost : now.style == SurfaceStyle::Soda ? Bubble : Dust;
    // The spread keeps motes from a steady beat: frost comes every 0.35 to 0.65 s.
    moteAt = clock + double(kind.period * Random::Range(0.7f, 1.3f));
    const float x = Random::Value() * edge * StripWidth * Texel;
    pieces->Add({.at = {x, kind.y}, .velocity = {Random::Range(-kind.sway, kind.sway), kind.speed}, .life = kind.life,
                 .gravity = kind.gravity, .color = kind.color});
}

} // namespace Marrowvane
