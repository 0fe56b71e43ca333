/*
 * Works out where the title's surfer is, for a hop above its board and for a knock into the wave
 * with the way back. Each is stepped with the seconds gone by, and a step of zero or less changes
 * nothing. The encounter goes from knocked through submerged and returning to ready, and tells the
 * caller of each passage once, in the step where it happens.
 */
#include "title/waves/TitleSurferMotion.h"

#include <numbers>

namespace Marrowvane {

// --- The hop ---

void TitleSurferJumpMotion::Click(double risePixels) {
    if (!airborne) {
        airborne = true;
        velocity = PlainSpeed;
        return;
    }
    // In the air the speed is replaced, not added to, by the one that rises risePixels from here:
    // v² = 2 · Gravity · rise, so 40 pixels give √16000, about 126. A rise that isn't finite or
    // lies below 1 counts as 1.
    velocity = std::sqrt(2 * Gravity * std::max(1.0, std::isfinite(risePixels) ? risePixels : 1));
    if (spinRemaining <= 0) spinElapsed = 0;
    spinRemaining = std::min(720.0, spinRemaining + 360);
}

void TitleSurferJumpMotion::Step(double dt, double maxHeight) {
    if (dt <= 0 || !airborne) return;
    if (maxHeight <= 0) {
        *this = {};
        return;
    }
    if (height > maxHeight) {
        height = maxHeight;
        velocity = std::min(0.0, velocity);
    }
    // Under a ceiling that it reaches within this step, it falls for the rest of it.
    double falling = dt;
    const double room = maxHeight - height;
    if (velocity > 0 && room <= velocity * velocity / (2 * Gravity)) {
        // The earlier root of room = v·t − Gravity/2·t², written as a division by a sum, which
        // stays accurate for a small room. At speed 110 with 20 pixels of room: 40 / (110 + 64) =
        // 0.23 seconds.
        const double reached = 2 * room / (velocity + std::sqrt(std::max(0.0, velocity * velocity - 2 * Gravity * room)));
        if (reached <= dt) {
            height = maxHeight;
            velocity = 0;
            falling -= reached;
        }
    }
    height += velocity * falling - Gravity / 2 * falling * falling;
    velocity -= Gravity * falling;
    if (height <= 0) {
        *this = {};
        return;
    }
    const double turned = std::min(spinRemaining, dt * SpinSpeed);
    spinRemaining -= turned;
    if (spinRemaining < 1e-9) spinRemaining = 0;
    spinElapsed += turned / SpinSpeed;
    rotation = spinRemaining > 0 ? std::fmod(rotation + turned, 360) : 0;
}

// --- The fall ---

namespace {
constexpr double LeftEnd = 32, RightEnd = 352;
}

void TitleSurferEncounterMotion::Hit(double hitX, double hitY, int direction) {
    *this = {};
    phase = Phase::Knocked;
    x = Clamp(hitX, LeftEnd, RightEnd);
    y = hitY;
    velocityX = 100 * direction;
    velocityY = -65;
}

TitleSurferEncounterMotion::Events TitleSurferEncounterMotion::Step(double dt, const TitleFruitWaveMath::Surface& surface, Place board, double bodyRadius,
                                                                    double topY) {
    Events events;
    if (dt <= 0) return events;
    if (phase == Phase::Knocked) {
        events.enteredWave = Tumble(dt, surface, bodyRadius);
        return events;
    }
    if (phase == Phase::Submerged) {
        y = surface(fallX);
        const double left = std::max(0.0, SubmergedSeconds - stageElapsed);
        if (dt < left) {
            stageElapsed += dt;
            return events;
        }
        phase = Phase::Returning;
        x = fallX;
        rotation = stageElapsed = 0;
        events.leftWave = true;
        // What is left of the step goes into the leap: with 0.1 seconds still to spend under
        // water, a step of 0.25 gives it 0.15.
        dt -= left;
    }
    if (phase == Phase::Returning) events.landedBoard = Return(dt, surface, board, bodyRadius + topY);
    return events;
}

bool TitleSurferEncounterMotion::Tumble(double dt, const TitleFruitWaveMath::Surface& surface, double bodyRadius) {
    x = Clamp(x + velocityX * dt, LeftEnd, RightEnd);
    if (x == LeftEnd || x == RightEnd) velocityX = 0;
    stageElapsed += dt;
    y += velocityY * dt + Gravity / 2 * dt * dt;
    velocityY += Gravity * dt;
    rotation = std::fmod(rotation + TitleSurferJumpMotion::SpinSpeed * dt, 360);
    const double water = surface(x);
    if (y < water + bodyRadius) return false;
    y = water;
    phase = Phase::Submerged;
    fallX = x;
    stageElapsed = 0;
    return true;
}

bool TitleSurferEncounterMotion::Return(double dt, const TitleFruitWaveMath::Surface& surface, Place board, double highest) {
    stageElapsed = std::min(ReturnSeconds, stageElapsed + dt);
    const double water = surface(fallX), arc = std::max(42.0, water - board.y + 18), t = stageElapsed / ReturnSeconds;
    x = fallX + t * (board.x - fallX);
    // A straight line from water to board with half a sine on top, subtracted because y grows
    // downwards. Water at 150 and a board at 100 give an arc of 68 and a y of 57 half way, unless
    // highest stops it.
    y = std::max(highest, water + t * (board.y - water) - arc * std::sin(std::numbers::pi * t));
    rotation = 0;
    if (stageElapsed < ReturnSeconds) return false;
    phase = Phase::Ready;
    x = board.x;
    y = board.y;
    stageElapsed = 0;
    return true;
}

} // namespace Marrowvane
