#include "garden/GachaCapsulePhysics.h"

#include <stdexcept>

namespace Marrowvane {
namespace {

constexpr int TicksPerSecond = 120;
constexpr float TickSeconds = 1.f / TicksPerSecond, LongestStep = 0.1f;

// In the air.
constexpr float Gravity = 82, AirDrag = 0.994f, SpinDrag = 0.984f, FastestKick = 48, FastestSpin = 720;

// Between two balls, and at the walls.
constexpr int ContactPasses = 12;
constexpr float Bounce = 0.67f, Grip = 0.08f, LyingSpeed = 1.2f;  // what only lies on another isn't turned by it
constexpr float WallBounce = 0.42f, FloorBounce = 0.34f, FloorGrip = 0.88f, SlowestBounce = 2, Rolling = 0.2f;

// At rest.
constexpr float StillSpeed = 0.8f, StillSpin = 3;
constexpr int TicksToSleep = TicksPerSecond, MostTicksToSettle = 20 * TicksPerSecond, SettlingPasses = 64;

} // namespace

GachaCapsulePhysics::GachaCapsulePhysics(int count, Rect chamber, float size) : radius(size) {
    if (count < 0) throw std::invalid_argument("count");
    if (!(radius > 0) || !std::isfinite(radius)) throw std::invalid_argument("radius");
    const int columns = FloorToInt(chamber.width / (2 * radius)), rows = FloorToInt(chamber.height / (2 * radius));
    if (columns < 1 || rows < 1 || columns * rows < count) throw std::invalid_argument("The chamber must fit its circles.");
    centres = chamber.Grown(-radius);
    balls.resize(std::size_t(count));
    if (count == 0) return;

    // Rows on the floor, every other one shifted, none of them quite straight.
    const int perRow = std::min(columns, std::max(1, (count + rows - 1) / rows));
    for (int i = 0; i < count; ++i) {
        Ball& ball = balls[std::size_t(i)];
        const int row = i / perRow, column = i % perRow, inRow = std::min(perRow, count - row * perRow);
        const float aside = Chance() - 0.5f, above = Chance();
        ball.position = {chamber.Centre().x - float(inRow - 1) * radius + float(column) * 2 * radius + (row % 2 ? 0.45f * radius : 0) + aside * 0.35f * radius,
                         centres.y + float(row) * 2 * radius + above * 0.12f * radius};
        ball.position = {Clamp(ball.position.x, centres.Left(), centres.Right()), Clamp(ball.position.y, centres.Bottom(), centres.Top())};
        ball.velocity = {(Chance() - 0.5f) * 1.5f, 0};
        ball.angle = Chance() * 360;
    }
}

float GachaCapsulePhysics::Chance() {
    seed ^= seed << 13;
    seed ^= seed >> 17;
    seed ^= seed << 5;
    return float(seed & 0xFFFFFF) / 16777216;
}

void GachaCapsulePhysics::Kick(float direction) {
    if (direction == 0 || !std::isfinite(direction) || balls.empty()) return;
    sleeping = false;
    quietTicks = 0;
    const float kick = Clamp(direction, -1.f, 1.f);
    for (Ball& ball : balls) {
        const float aside = Chance(), up = Chance();
        ball.velocity += {kick * (10 + 10 * aside), std::abs(kick) * (24 + 14 * up)};
        if (ball.velocity.SqrLength() > FastestKick * FastestKick) ball.velocity = ball.velocity.Normalized() * FastestKick;
        ball.spin = Clamp(ball.spin - kick * (170 + 220 * Chance()), -FastestSpin, FastestSpin);
    }
}

void GachaCapsulePhysics::Step(float seconds) {
    if (!(seconds > 0) || sleeping || balls.empty()) return;
    constexpr double tick = 1. / TicksPerSecond;
    due += double(std::min(seconds, LongestStep));
    while (!sleeping && due + 1e-9 >= tick) {
        due -= tick;
        Tick();
    }
}

void GachaCapsulePhysics::Settle() {
    if (sleeping) return;
    for (int i = 0; i < MostTicksToSettle && !sleeping; ++i) Tick();
    for (int i = 0; i < SettlingPasses; ++i) Separate(false);
    Sleep();
}

void GachaCapsulePhysics::Tick() {
    for (Ball& ball : balls) {
        ball.before = ball.position;
        ball.velocity.y -= Gravity * TickSeconds;
        ball.velocity *= AirDrag;
        ball.position += ball.velocity * TickSeconds;
        ball.angle = Repeat(ball.angle + ball.spin * TickSeconds, 360.f);
        ball.spin *= SpinDrag;
    }
    // The first pass bounces, the others only push apart what still overlaps.
    for (int pass = 0; pass < ContactPasses; ++pass) Separate(pass == 0);

    // By the way it went: one that lies on others always has some speed that they take from it.
    const bool still = std::ranges::all_of(balls, [](const Ball& ball) {
        return Distance(ball.position, ball.before) <= StillSpeed * TickSeconds && std::abs(ball.spin) <= StillSpin;
    });
    quietTicks = still ? quietTicks + 1 : 0;
    if (quietTicks >= TicksToSleep) Sleep();
}

void GachaCapsulePhysics::Separate(bool bounce) {
    for (auto a = balls.begin(); a != balls.end(); ++a) {
        for (auto b = a + 1; b != balls.end(); ++b) Meet(*a, *b, bounce);
        KeepInside(*a, bounce);
    }
    for (Ball& ball : balls) KeepInside(ball, bounce);
}

void GachaCapsulePhysics::Meet(Ball& a, Ball& b, bool bounce) const {
    const Vec2 way = b.position - a.position;
    if (way.SqrLength() >= 4 * radius * radius) return;
    const float distance = way.Length();
    const Vec2 normal = distance > 0.0001f ? way / distance : Vec2{1, 0};
    const Vec2 apart = normal * ((2 * radius - distance) / 2);
    a.position -= apart;
    b.position += apart;
    if (!bounce) return;

    const Vec2 along{-normal.y, normal.x}, relative = b.velocity - a.velocity;
    const float closing = Dot(relative, normal);
    if (closing >= 0) return;
    const float rub = closing < -LyingSpeed ? Grip * Dot(relative, along) : 0;
    const Vec2 push = normal * (-Bounce * closing) - along * rub;
    a.velocity -= push;
    b.velocity += push;
    const float turn = rub / radius * RadToDeg;
    a.spin -= turn;
    b.spin -= turn;
}

void GachaCapsulePhysics::KeepInside(Ball& ball, bool bounce) const {
    Vec2 &at = ball.position, &speed = ball.velocity;
    if (at.x < centres.Left() || at.x > centres.Right()) {
        const bool left = at.x < centres.Left();
        at.x = left ? centres.Left() : centres.Right();
        if (bounce && (left ? speed.x < 0 : speed.x > 0)) speed.x *= -WallBounce;
    }
    if (at.y >= centres.Bottom() && at.y <= centres.Top()) return;
    const bool floor = at.y < centres.Bottom();
    at.y = floor ? centres.Bottom() : centres.Top();
    if (!bounce || (floor ? speed.y >= 0 : speed.y <= 0)) return;
    speed.x *= FloorGrip;
    speed.y = std::abs(speed.y) < SlowestBounce ? 0 : speed.y * -FloorBounce;
    if (floor) ball.spin += (speed.x / radius * -RadToDeg - ball.spin) * Rolling;  // towards rolling
}

void GachaCapsulePhysics::Sleep() {
    due = 0;
    sleeping = true;
    for (Ball& ball : balls) {
        ball.velocity = {};
        ball.spin = 0;
    }
}

} // namespace Marrowvane
