/*
 * Throws fruit at the surfer in an arc and tests them for a touch. While the surfer may be hit, a
 * step runs the clock towards the next launch and compares the fruit with the surfer along the way
 * of both, for which the caller hands in the surfer's place before the step. A hit stops the
 * launches and turns the fruit back, to fall without hitting again. Build has to come before
 * Render, which uses the displays.
 */
#include "title/waves/TitleThrownFruit.h"

#include "title/waves/TitleFruitWaves.h"

namespace Marrowvane {

void TitleThrownFruit::Build() {
    constexpr int seed = 42713;
    chance = Mulberry(std::uint32_t(TitleFruitWaves::RandomSeed + seed));
    for (auto& display : displays) {
        display = waves.MakeDisplay("Title Thrown Fruit", TitleFruitWaves::ThrownOrder, waves.ClipMaterial());
        display->GetNode().SetLocalScale(float(Scale));
    }
}

// It reaches the surfer's place of this moment after FlightSeconds.
void TitleThrownFruit::Launch() {
    constexpr double startX = 8, above = 8;
    // Set before the search, so with all eight in the air this throw is dropped and the next is
    // due 1.2 to 1.8 seconds later.
    nextFruit = volleyClock + 1.2 + chance.NextDouble() * 0.6;
    const auto free = std::find_if(fruit.begin(), fruit.end(), [](const Fruit& one) { return !one.active; });
    if (free == fruit.end()) return;
    const TitleSurfer::Place target = waves.surfer.At();
    const double startY = waves.MiddleY(startX) - above;
    *free = {.active = true, .art = int(chance.NextDouble() * double(waves.Icons().size())), .x = startX, .y = startY};
    free->spin = (chance.NextDouble() * 200 + 220) * double(DegToRad);
    free->vx = (target.x - startX) / FlightSeconds;
    // Solves target.y = startY + vy·T + Gravity/2·T² for vy. With T = 0.9 gravity's share is 72,
    // so a target 30 pixels above the start needs −33.3 − 72 = −105.3.
    free->vy = (target.y - startY) / FlightSeconds - Gravity / 2 * FlightSeconds;
    Render();
}

void TitleThrownFruit::Step(float dt, TitleSurfer::Place bodyBefore) {
    if (dt <= 0) return;
    bool canHit = waves.surfer.FruitFly();
    if (canHit) {
        // After StopLaunches both times are 0, so the next step in which fruit may fly throws at
        // once.
        volleyClock += double(dt);
        if (nextFruit <= volleyClock) Launch();
    }
    const double t = double(dt);
    for (Fruit& one : fruit) {
        if (!one.active) continue;
        if (canHit && !one.spent && Sweep(one, t, bodyBefore)) {
            // One hit a step: the fruit after it only fly on.
            canHit = false;
        } else {
            one = {one.active, one.spent, one.art, one.XAfter(t), one.YAfter(t), one.vx, one.vy + Gravity * t, one.age + t,
                   waves.surfer.StandsStill() ? one.angle : one.angle + one.spin * t, one.spin};
        }
        one.active = one.y <= 280 && one.x >= -64 && one.x <= 448 && one.age <= 6;
    }
}

// Both have moved in this step: they are compared at every two pixels of the way.
bool TitleThrownFruit::Sweep(Fruit& one, double dt, TitleSurfer::Place before) {
    TitleSurfer::Body body = waves.surfer.CurrentBody();
    const TitleSurfer::Place now = body.at;
    // Adding up the ways of both keeps the samples within two pixels of each other: 14 pixels of
    // fruit and 2 of surfer make 8 samples.
    const double way = std::abs(one.XAfter(dt) - one.x) + std::abs(one.YAfter(dt) - one.y) + std::abs(now.x - before.x) + std::abs(now.y - before.y);
    const int steps = std::max(1, CeilToInt(way / 2));
    for (int k = 1; k <= steps; ++k) {
        const double share = double(k) / steps, t = share * dt, angle = waves.surfer.StandsStill() ? 0 : one.angle + one.spin * t;
        body.at = {before.x + share * (now.x - before.x), before.y + share * (now.y - before.y)};
        if (!Touches(one, one.XAfter(t), one.YAfter(t), angle, body)) continue;
        const double y = one.YAfter(t);
        one.x = one.XAfter(t);
        one.y = y;
        waves.surfer.Knock(body.at, body.at.x >= one.x ? 1 : -1);
        StopLaunches();
        one.vx *= -0.35;
        one.vy = -70;
        one.spin = -one.spin;
        one.angle = angle;
        one.spent = true;
        waves.surfer.Render();
        return true;
    }
    return false;
}

bool TitleThrownFruit::Touches(const Fruit& one, double x, double y, double angle, const TitleSurfer::Body& body) const {
    const TitlePixels& art = waves.Icons()[std::size_t(one.art)];
    // Circles that don't meet spare the loop over the pixels.
    if (std::hypot(x - body.at.x, y - body.at.y) > art.Diagonal() * Scale / 2 + waves.surfer.BodyRadius() * body.scale) return false;
    const double c = std::cos(angle), s = std::sin(angle);
    for (int row = 0; row < art.H; ++row)
        for (int column = 0; column < art.W; ++column) {
            if (!art.Opaque(column, row)) continue;
            const double u = (column + 0.5 - art.W / 2.0) * Scale, v = (row + 0.5 - art.H / 2.0) * Scale;
            // The centre of the fruit's pixel is turned by the fruit's angle and taken as an
            // offset from the body. The lines below turn it back by the body's angle and divide by
            // its scale, which gives the cell of the body's art under it.
            const double dx = u * c - v * s + x - body.at.x, dy = u * s + v * c + y - body.at.y;
            const int bodyColumn = FloorToInt((dx * body.cosine + dy * body.sine) / body.scale + TitleSurfer::Cell / 2);
            const int bodyRow = FloorToInt((dy * body.cosine - dx * body.sine) / body.scale + body.pivotRow);
            if (body.art.Inside(bodyColumn, bodyRow) && body.art.Opaque(bodyColumn, bodyRow)) return true;
        }
    return false;
}

// The displays keep their pictures until the next Render.
void TitleThrownFruit::Clear() {
    for (Fruit& one : fruit) one.active = false;
    StopLaunches();
}

void TitleThrownFruit::Render() {
    for (std::size_t i = 0; i < fruit.size(); ++i) {
        const Fruit& one = fruit[i];
        const bool shown = waves.Shows(one.active && waves.Settings().showHamster);
        if (displays[i]->EnabledSelf() != shown) displays[i]->SetEnabled(shown);
        if (shown) waves.SetPose(displays[i], waves.Icons()[std::size_t(one.art)].sprite, {.x = one.x, .y = one.y, .angle = one.angle});
    }
}

} // namespace Marrowvane
