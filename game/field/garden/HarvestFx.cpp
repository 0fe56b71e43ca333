/*
 * Draws the short effects of the garden: bursting fruit, flying bits and coins, holes in the earth
 * and the bumper's ring. Callers only add items with a start time; nothing is moved from frame to
 * frame, as the drawing works out place, size and opacity from the age. DrawGround and DrawAir
 * also drop what has run out. The pools run on real time, while the ring runs on Time::Now, the
 * clock that the plants' wave times are compared with.
 */
#include "garden/HarvestFx.h"

#include "engine/core/Ease.h"
#include "effects/art/GardenSprites.h"
#include "garden/Garden.h"
#include "garden/GardenSheet.h"
#include "garden/ShelfSpace.h"
#include "garden/SpecialFruitArt.h"

namespace Marrowvane {
namespace {

constexpr float Texel = UiMotion::Texel;
constexpr Color32 EarthInks[] = {{0x6C, 0x38, 0x30}, {0x96, 0x5A, 0x3C}, {0x46, 0x22, 0x2A}}, GoldInk{255, 209, 77}, RipeInk{255, 246, 208};
constexpr std::size_t MostBits = 72, MostBursts = 12, MostHoles = 16;
constexpr float BitFall = 260, CoinFall = 300, BurstSeconds = 0.2f, HoleSeconds = 1.2f, RingSpeed = 400;

// The oldest makes room.
template <class T> void Push(std::vector<T>& pool, std::size_t most, const T& item) {
    // Items are appended as they happen, so the front is the oldest.
    if (pool.size() >= most) pool.erase(pool.begin());
    pool.push_back(item);
}
template <class T> void DropOlder(std::vector<T>& pool, float seconds) {
    std::erase_if(pool, [&](const T& item) { return Time::Real() - item.start >= double(seconds); });
}

} // namespace

void HarvestFx::Throw(Bit bit) {
    // Stamped here, so callers leave the start unset.
    bit.start = Time::Real();
    Push(bits, MostBits, bit);
}

void HarvestFx::Spray(Vec2 at, Color32 color, int count, float slowest, float fastest, float upwards) {
    for (int i = 0; i < count; ++i) {
        // Even steps around the circle, each shaken a little: six bits lie 60 degrees apart and
        // stray by up to about 23.
        const float angle = 2 * Pi * float(i) / float(count) + Random::Range(-0.4f, 0.4f), speed = Random::Range(slowest, fastest);
        Throw({at, Vec2{std::cos(angle), std::sin(angle)} * speed + Vec2{0, upwards}, Random::Range(0.3f, 0.45f), color});
    }
}

void HarvestFx::Earth(Vec2 foot, int chips) {
    for (int i = 0; i < chips; ++i) {
        // A fan from 27 to 153 degrees, so no chip is thrown down or flat. Each chip has its own
        // slice: the second of four lands between 58.5 and 90 degrees.
        const float angle = Pi * (0.15f + 0.7f * Clamp01((Random::Value() + float(i)) / float(chips))), speed = Random::Range(35.f, 85.f);
        Throw({foot, Vec2{std::cos(angle), std::sin(angle)} * speed + Vec2{0, 70}, Random::Range(0.3f, 0.45f), EarthInks[Random::Range(0, 3)]});
    }
}

void HarvestFx::Ripened(Vec2 fruit) {
    for (const Vec2 way : {Vec2{1, 1}, Vec2{-1, 1}, Vec2{-1, -1}, Vec2{1, -1}}) Throw({fruit, way * 50, 0.3f, RipeInk});
}

void HarvestFx::Harvest(const Picked& picked) {
    const double now = Time::Real();
    Push(bursts, MostBursts, {picked, now});
    Push(holes, MostHoles, {picked.foot, now});
    Spray(picked.fruit, picked.juice, 6, 80, 170, 60);
    Earth(picked.foot, 3);
    // A golden fruit adds 10 bits and 10 coins to the 9 bits above, 29 in all. Two fit into the
    // pool of 72; a third right after them pushes out the oldest 15.
    if (!picked.golden) return;
    Spray(picked.fruit, GoldInk, 10, 140, 260, 90);
    for (int i = 0; i < 10; ++i) {
        const float angle = 2 * Pi * (float(i) + 0.7f * Random::Value()) / 10, speed = Random::Range(70.f, 150.f);
        Throw({picked.fruit, Vec2{std::cos(angle), std::sin(angle)} * speed + Vec2{0, 110}, Random::Range(0.45f, 0.6f), {255, 255, 255}, true});
    }
}

void HarvestFx::Clear() {
    bits.clear();
    bursts.clear();
    holes.clear();
    ringStart.reset();
    bobAt = Time::LongAgo;
}

// --- The bumper's ring ---

void HarvestFx::StartRing(const Garden& garden, int from) {
    ringCentre = ShelfSpace::FruitOf(garden.GetPlant(from));
    // Collects when the wave reaches each other plant and how far away that plant is. Sorted by
    // time, these are the points that RingRadius moves between.
    wave.clear();
    for (int slot = 0; slot < Garden::MaxPlants; ++slot)
        if (const Plant& plant = garden.GetPlant(slot); slot != from && plant.waveAt)
            wave.push_back({*plant.waveAt, Distance(ringCentre, ShelfSpace::FruitOf(plant))});
    std::sort(wave.begin(), wave.end(), [](const Waypoint& a, const Waypoint& b) { return a.time < b.time; });
    ringStart = Time::Now();
    bobAt = wave.empty() ? -10 : wave.back().time + 0.12;
}

float HarvestFx::RingRadius() const {
    const double now = Time::Now();
    Waypoint last{*ringStart, 0};
    for (const Waypoint& next : wave) {
        if (next.time > now) return Lerp(last.distance, next.distance, float((now - last.time) / std::max(next.time - last.time, 0.001)));
        last = next;
    }
    return last.distance + float(now - last.time) * RingSpeed;
}

// Texel by texel: a bright ring with a shadow below, and a thinner one that follows.
void HarvestFx::DrawRing(SheetPictures& pictures) {
    if (!ringStart) return;
    const float radius = RingRadius();
    // No point of the bed is farther from a centre inside it than the diagonal, so by then the
    // ring has left the bed.
    if (wave.empty() || radius > ShelfSpace::Bed.Length() + 8) {
        ringStart.reset();
        return;
    }
    Sprite* white = GardenSheet::Of(GardenSprites::White());
    for (float y = Texel / 2; y < ShelfSpace::Bed.y; y += Texel)
        for (float x = Texel / 2; x < ShelfSpace::Bed.x; x += Texel) {
            // Tests whether the texel's centre lies on the ring. Looking one texel higher marks
            // the shadow below it, and a distance behind gives a smaller ring inside.
            const auto on = [&](float up, float behind) { return std::abs(Distance({x, y + up}, ringCentre) - radius + behind) < Texel / 2; };
            const bool even = (int(x / Texel) + int(y / Texel)) % 2 == 0;
            const auto put = [&](Color32 ink) { pictures.Add(white, {x, y}, {Texel, Texel}, ink); };
            // One ink for each texel, the bright ring before its shadow. The follower takes every
            // other texel, like a chessboard.
            if (on(0, 0)) put(SpecialFruitArt::BumperRing);
            else if (on(Texel, 0)) put(SpecialFruitArt::BumperInk.WithAlpha(153));
            else if (even && on(0, 2 * Texel)) put(SpecialFruitArt::BumperRing.WithAlpha(140));
        }
}

// --- Drawing ---

void HarvestFx::DrawGround(SheetPictures& pictures) {
    DropOlder(holes, HoleSeconds);
    for (const Hole& hole : holes) {
        const float age = float(Time::Real() - hole.start) / HoleSeconds;
        // Steady at 0.9 for the first quarter, 0.3 seconds, then fading evenly: at age 0.625 it is
        // 0.45.
        pictures.Add(GardenSheet::Of(GardenSprites::Hole()), hole.foot + Vec2{Texel / 2, 0}, Color{1, 1, 1, 0.9f * (age < 0.25f ? 1 : (1 - age) / 0.75f)});
    }
    DrawRing(pictures);
}

// The fruit flashes, is pressed flat, and goes up in the air as it fades.
void HarvestFx::DrawBurst(SheetPictures& pictures, const Burst& burst) {
    const float age = float(Time::Real() - burst.start) / BurstSeconds;
    const bool flash = age < 0.25f;
    // Without a white picture the flash uses the normal one. After the flash the fruit grows from
    // 1.2 to 1.5 times its size.
    Sprite* picture = GardenSheet::Of(flash && burst.picked.white ? burst.picked.white : burst.picked.picture);
    if (!picture) return;
    const Vec2 scale = flash ? Vec2{1.25f, 0.8f} : Vec2{1, 1} * (1.1f + 0.4f * age);
    pictures.Add(picture, burst.picked.fruit, picture->PixelRect().Size() * scale * Texel, Color{1, 1, 1, flash ? 1 : (1 - age) / 0.75f});
}

void HarvestFx::DrawAir(SheetPictures& pictures) {
    DropOlder(bursts, BurstSeconds);
    for (const Burst& burst : bursts) DrawBurst(pictures, burst);

    Sprite* white = GardenSheet::Of(GardenSprites::White());
    // Bits have lives of their own, so DropOlder with its single limit doesn't suit them.
    std::erase_if(bits, [](const Bit& bit) { return Time::Real() - bit.start >= double(bit.life); });
    for (const Bit& bit : bits) {
        const float age = float(Time::Real() - bit.start), left = 1 - age / bit.life;
        // The fall isn't halved, so 260 acts as a pull of 520. A bit thrown up at 130 is 32.5 -
        // 16.25 = 16.25 units up after 0.25 seconds and back at its starting height after 0.5.
        const Vec2 at = ShelfSpace::OnTexel(bit.at + bit.velocity * age - Vec2{0, (bit.coin ? CoinFall : BitFall) * age * age});
        // A coin stays solid until 35 percent of its life is left; one that lives 0.5 seconds
        // starts to fade at 0.325.
        if (bit.coin) pictures.Add(SpecialFruitArt::Coin(), at, Color{1, 1, 1, Clamp01(left / 0.35f)});
        else pictures.Add(white, at, Vec2{1, 1} * (left > 0.6f ? 2 * Texel : Texel), bit.color.WithAlpha(int(255 * Ease::OutQuad(left))));
    }
}

} // namespace Marrowvane
