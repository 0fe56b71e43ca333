/*
 * Keeps three renderers and reuses them for short bursts of glints around the logo. Update ages
 * those that are shown, picks their frame and hides them at the end of their lifetime, then counts
 * down to the next burst, which measures the logo afresh and places one or two glints. While
 * flashing is to be reduced, all are hidden and the countdown is held at its start.
 */
#include "title/art/TitleLogoGlints.h"

#include "effects/art/FxArt.h"
#include "platform/GameSettings.h"
#include "title/art/TitleLayout.h"

namespace Marrowvane {

void TitleLogoGlints::Created() {
    chance = Mulberry(std::uint32_t(Random::RunSeed() + std::uint64_t(Time::Frame())) ^ 0x711E);
    // Has to come before the pool is filled: the glints hang below the logo as well and would
    // otherwise be measured as part of it.
    if (Node* logo = GetNode().Parent())
        for (auto* part : logo->AllInChildren<SpriteRenderer>()) artwork.push_back(part);
    const FxArt::Sheet gleam = FxArt::Gleam();
    // The sheet holds its frames side by side in one row, all of the same width.
    const int width = gleam.picture->Width() / Frames, height = gleam.picture->Height();
    for (int i = 0; i < Frames; ++i)
        frames[std::size_t(i)] = Sprite::Create(gleam.picture, {float(i * width), 0, float(width), float(height)}, {0.5f, 0.5f}, TitleLayout::PixelsPerUnit);
    for (Glint& glint : pool) {
        glint.display = Node::Create("Logo Glint", &GetNode())->Add<SpriteRenderer>();
        glint.display->SetOrder(SortingOrder);
        glint.display->color = {1, 0.94f, 0.8f, 0.95f};
        glint.display->SetEnabled(false);
    }
}

void TitleLogoGlints::Update() {
    if (GameSettings::ReduceFlashing()) return Disabled();
    const float dt = std::max(Time::RealDelta(), 0.f);
    for (Glint& glint : pool) {
        if (!glint.display->EnabledSelf()) continue;
        glint.age += dt;
        // At an age of 0.5 in a lifetime of 1, 0.5 * 5 is cut to frame 2. The min guards the last
        // frame against rounding.
        if (glint.age >= glint.lifetime) glint.display->SetEnabled(false);
        else glint.display->SetSprite(frames[std::size_t(std::min(Frames - 1, int(glint.age / glint.lifetime * Frames)))]);
    }
    timeUntilBurst -= dt;
    if (timeUntilBurst > 0) return;
    Burst();
    // The shortest wait, 2.6 seconds, outlasts the longest lifetime, 1.1, so a burst normally
    // finds the whole pool free.
    timeUntilBurst = Draw(BurstInterval);
}

void TitleLogoGlints::Disabled() {
    for (Glint& glint : pool)
        if (glint.display) glint.display->SetEnabled(false);
    timeUntilBurst = FirstBurst;
}

void TitleLogoGlints::Burst() {
    const Rect logo = LogoBounds();
    int count = 1 + int(chance.NextWord() % 2);
    for (Glint& glint : pool) {
        if (count == 0 || glint.display->EnabledSelf()) continue;
        --count;
        Place(glint, logo);
    }
}

// Somewhere along one of the four edges, a little outside.
void TitleLogoGlints::Place(Glint& glint, const Rect& logo) {
    const float distance = Draw(Padding) / TitleLayout::PixelsPerUnit;
    // Starts as a point anywhere in the logo; the switch then moves one coordinate outside an
    // edge, and the other decides where along it. The distance of 4 to 10 pixels is about 0.19 to
    // 0.46 units.
    Vec2 at{logo.x + logo.width * chance.Next(), logo.y + logo.height * chance.Next()};
    switch (chance.NextWord() % 4) {
        case 0: at.x = logo.x - distance; break;
        case 1: at.x = logo.Right() + distance; break;
        case 2: at.y = logo.y - distance; break;
        default: at.y = logo.Top() + distance;
    }
    glint.display->SetSprite(frames[0]);
    glint.display->GetNode().SetPosition({TitleLayout::SnapSpriteCenter(at, frames[0]->PixelRect().Size()), GetNode().Position().z});
    // The age starts over before the glint is shown, since Update hides what has outlived its
    // lifetime.
    glint.age = 0;
    glint.lifetime = Draw(Lifetime);
    glint.display->SetEnabled(true);
}

Rect TitleLogoGlints::LogoBounds() const {
    constexpr Rect usual{-3.426f, 0.185f, 7.5f, 3.75f};  // where a logo stands that can't be measured
    bool found = false;
    Vec2 low, high;
    for (const auto& part : artwork) {
        if (!part || !part->GetSprite() || !part->ActiveAndEnabled()) continue;
        const Rect bounds = part->WorldBounds();
        // The first part sets both corners by itself; comparing it with the empty vectors would
        // draw the origin into the bounds.
        low = found ? Vec2{std::min(low.x, bounds.x), std::min(low.y, bounds.y)} : bounds.Min();
        high = found ? Vec2{std::max(high.x, bounds.Right()), std::max(high.y, bounds.Top())} : Vec2{bounds.Right(), bounds.Top()};
        found = true;
    }
    return found ? Rect{low.x, low.y, high.x - low.x, high.y - low.y} : usual;
}

} // namespace Marrowvane
