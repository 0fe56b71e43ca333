/*
 * Draws the jar and all that comes off it, with renderers that Build makes once and that are
 * switched on and off afterwards. Show and Place serve the flight, Burst the catch; Step moves
 * whatever is still running, so drips and splashes go on after the jar itself is gone. An age of
 * -1 marks a timed effect as idle, while drops and drips live as long as their renderer is
 * enabled. Step comes after Place in a frame, because new drips start from the place and the
 * shadow set there.
 */
#include "bonus/HoneyJar.h"

#include "engine/picture/Renderer.h"
#include "cutlery/CutleryInstance.h"
#include "effects/art/HoneyArt.h"
#include "platform/GameSettings.h"

namespace Marrowvane {
namespace {

constexpr float Tick = 1 / 60.f;

// The jar.
constexpr float FlyHeight = 0.42f, HalfHeight = 16 * HoneyJar::Texel, ShadowAlpha = 0.34f;
constexpr float FadeSeconds = 1.5f, FadedAlpha = 0.35f;
constexpr float FirstGlint = 0.6f, GlintEvery = 2.4f, GlintFrameSeconds = 1 / 30.f, GlintAlpha = 0.85f;
constexpr int PopInTicks = 5;
constexpr float CatchSquashSeconds = 0.05f;

// What falls from it.
constexpr float DripInterval = 0.65f, FirstDrip = 0.4f, DripGravity = 7, SplatSeconds = 0.5f;
constexpr float SplashGravity = 10;
constexpr int BigDrops = 4;

// The frames end after 2, 5, 8 and 12 ticks, so the ring lasts 0.2 s.
constexpr std::array RingTicks{2, 3, 3, 4};
constexpr float PopSeconds = 0.1f;

void Switch(SpriteRenderer* renderer, bool on) {
    if (renderer && renderer->EnabledSelf() != on) renderer->SetEnabled(on);
}

// It shrinks as it flies.
int DropSize(bool big, float t) {
    if (big) return t < 0.45f ? 1 : t < 0.75f ? 2 : 3;
    return t < 0.5f ? 2 : t < 0.8f ? 3 : 4;
}

} // namespace

void HoneyJar::Build(Node& parent, int order) {
    const auto make = [&](std::string name, Sprite* sprite, int at) {
        auto* renderer = Node::Create(std::move(name), &parent)->Add<SpriteRenderer>();
        renderer->SetSprite(sprite);
        renderer->SetOrder(at);
        renderer->SetEnabled(false);
        return renderer;
    };
    jar = make("HoneyJar", HoneyArt::Jar(), order);
    glint = make("HoneyJarGlint", HoneyArt::Glint(0), order + 1);
    shadow = make("HoneyJarShadow", HoneyArt::Shadow(), CutleryInstance::ShadowSortingOrder + 1);
    ring = make("HoneyRing", HoneyArt::Ring(0), order - 1);
    pop = make("HoneyPop", HoneyArt::Pop(0), order + 2);
    pop->color = {1, 0.93f, 0.7f};
    for (std::size_t i = 0; i < splash.size(); ++i) splash[i].renderer = make("HoneySplash" + std::to_string(i), HoneyArt::Drop(2), order - 1);
    for (std::size_t i = 0; i < drips.size(); ++i) drips[i].renderer = make("HoneyDrip" + std::to_string(i), HoneyArt::Drop(3), order - 2);
}

void HoneyJar::Move(SpriteRenderer* renderer, Vec2 at) const { renderer->GetNode().SetPosition(Snap(at)); }

// --- On its way ---

void HoneyJar::Show() {
    nextDripAt = Time::Now() + double(FirstDrip);
    // A squash left from the last catch would pull the new jar back to where that one burst, so it
    // is dropped.
    squashAge = -1;
    jar->GetNode().SetLocalScale(1);
    Switch(jar, true);
    Switch(shadow, true);
}

void HoneyJar::Place(Vec2 at, Vec2 way, float age, float left) {
    place = at;
    jar->GetNode().SetPosition(at);
    glint->GetNode().SetPosition(at);
    Move(shadow, way - Vec2{0, FlyHeight + HalfHeight});

    // With 0.75 s to go alpha is 0.675. It nears 0.35 and not zero, so the jar can be seen for as
    // long as it can be caught.
    const float alpha = Lerp(FadedAlpha, 1.f, left / FadeSeconds);
    jar->color.a = alpha;
    shadow->color = Color(HoneyArt::Ink).WithAlpha(ShadowAlpha * alpha);

    // Up to FirstGlint the frame is set past the last one, which means no glint. Later the count
    // starts anew every 2.4 s: at age 2.45 it is 0.05 s in, which is frame 1.
    const int frame = age > FirstGlint ? FloorToInt(std::fmod(age, GlintEvery) / GlintFrameSeconds) : HoneyArt::GlintFrames();
    const bool glints = frame < HoneyArt::GlintFrames();
    if (glints) glint->SetSprite(HoneyArt::Glint(frame));
    glint->color.a = GlintAlpha * alpha;
    Switch(glint, glints);
}

void HoneyJar::Hide() {
    for (SpriteRenderer* part : {jar.Get(), glint.Get(), shadow.Get()}) Switch(part, false);
}

void HoneyJar::PopIn() { popInAge = 0; }

void HoneyJar::StepPopIn(bool out) {
    if (popInAge < 0 || !jar) return;
    popInAge += Time::Delta();
    const int tick = FloorToInt(popInAge / Tick);
    // Wide and low for ticks 0 to 2, narrow and tall for 3 to 5, then back to 1. A jar that is no
    // longer out ends it early.
    if (tick <= PopInTicks && out) {
        jar->GetNode().SetLocalScale(tick < 3 ? Vec2{19 / 17.f, 14 / 17.f} : Vec2{31 / 34.f, 19 / 17.f});
        return;
    }
    popInAge = -1;
    jar->GetNode().SetLocalScale(1);
}

void HoneyJar::StepDrips(bool out) {
    const double now = Time::Now();
    const float dt = Time::Delta();
    if (out && now >= nextDripAt) {
        // The next time is set even if all six drips are in use; that drip is then just left out.
        nextDripAt = now + double(DripInterval * Random::Range(0.8f, 1.25f));
        const auto free = std::ranges::find_if(drips, [](const Drip& drip) { return !drip.renderer->EnabledSelf(); });
        if (free != drips.end()) {
            *free = {free->renderer, place + Vec2{float(Random::Range(-5, 6)), -14} * Texel, -0.2f, shadow->GetNode().Position().y};
            // A reused drip still has the splat sprite and the alpha it faded to. Its ground was
            // fixed above at the shadow's height of this moment, and its landed went back to -1 by
            // default.
            free->renderer->SetSprite(HoneyArt::Drop(3));
            free->renderer->color.a = 1;
            Switch(free->renderer, true);
        }
    }
    for (Drip& drip : drips) {
        if (!drip.renderer->EnabledSelf()) continue;
        drip.age += dt;
        if (drip.landed < 0) {
            drip.speed -= DripGravity * dt;
            drip.at.y += drip.speed * dt;
            if (drip.at.y <= drip.ground) {
                drip.at.y = drip.ground;
                drip.landed = drip.age;
                drip.renderer->SetSprite(HoneyArt::Splat());
            }
        } else {
            const float gone = (drip.age - drip.landed) / SplatSeconds;
            drip.renderer->color.a = gone < 0.5f ? 1 : (1 - gone) * 2;
            if (gone >= 1) Switch(drip.renderer, false);
        }
        Move(drip.renderer, drip.at);
    }
}

// --- Caught ---

void HoneyJar::Burst(Vec2 at) {
    popAge = squashAge = ringAge = 0;
    popInAge = -1;
    burstAt = at;
    // HotTime hides the jar before the burst, and it may have been fading, so it is made full and
    // switched on again for the squash.
    jar->color.a = 1;
    Switch(jar, true);
    Switch(glint, false);
    Switch(shadow, false);

    // At least three drops fly whatever the setting; a multiplier of 0.5 gives 6 of the 12. The
    // rest are switched off, as they may still be flying from the last burst.
    const int count = std::max(3, RoundToInt(float(splash.size()) * GameSettings::EffectMultiplier()));
    for (std::size_t i = 0; i < splash.size(); ++i) {
        Drop& drop = splash[i];
        Switch(drop.renderer, int(i) < count);
        if (int(i) >= count) continue;
        const float angle = (90 + Random::Range(-75.f, 75.f)) * DegToRad, speed = Random::Range(1.6f, 3.4f);
        const float x = Random::Range(-0.08f, 0.08f);
        drop.at = at + Vec2{x, Random::Range(-0.1f, 0.1f)};
        drop.velocity = Vec2{std::cos(angle), std::sin(angle)} * speed + Vec2{0, 1};
        drop.life = Random::Range(0.45f, 0.7f);
        drop.age = 0;
        drop.big = int(i) < BigDrops;
    }
}

void HoneyJar::Step(bool out) {
    if (!jar) return;
    StepDrips(out);
    StepSquash(out);
    StepSplash();
    StepRing();
}

void HoneyJar::StepSquash(bool out) {
    if (squashAge < 0) return;
    squashAge += Time::Delta();
    if (squashAge > CatchSquashSeconds) {
        squashAge = -1;
        if (!out) Switch(jar, false);
        jar->GetNode().SetLocalScale(1);
        return;
    }
    // The centre sinks by 16 - 14.5 = 1.5 texels while the height shrinks, so the jar squashes
    // down towards its base and not round its middle.
    jar->GetNode().SetPosition(burstAt - Vec2{0, HalfHeight - 14.5f * Texel});
    jar->GetNode().SetLocalScale({19 / 17.f, 29 / 34.f});
}

void HoneyJar::StepSplash() {
    const float dt = Time::Delta();
    for (Drop& drop : splash) {
        if (!drop.renderer->EnabledSelf()) continue;
        drop.age += dt;
        const float t = drop.age / drop.life;
        if (t >= 1) {
            Switch(drop.renderer, false);
            continue;
        }
        drop.velocity.y -= SplashGravity * dt;
        drop.at += drop.velocity * dt;
        drop.renderer->SetSprite(HoneyArt::Drop(DropSize(drop.big, t)));
        drop.renderer->color.a = std::min(1.f, (1 - t) / 0.2f);
        Move(drop.renderer, drop.at);
    }
}

void HoneyJar::StepRing() {
    if (ringAge >= 0) {
        ringAge += Time::Delta();
        int frame = 0;
        // It looks for the first frame whose end is still ahead: 6 ticks in, the ends 2 and 5 are
        // past, so frame 2 shows. With no frame left the ring is over.
        for (float end = 0; frame < int(RingTicks.size()); ++frame)
            if (end += float(RingTicks[std::size_t(frame)]); end > ringAge / Tick) break;
        const bool on = frame < int(RingTicks.size());
        if (on) ring->SetSprite(HoneyArt::Ring(frame));
        else ringAge = -1;
        Move(ring, burstAt);
        Switch(ring, on);
    }
    if (popAge >= 0) {
        popAge += Time::Delta();
        const bool on = popAge < PopSeconds;
        if (on) pop->SetSprite(HoneyArt::Pop(std::min(int(popAge / PopSeconds * 3), 2)));
        else popAge = -1;
        Move(pop, burstAt);
        Switch(pop, on);
    }
}

void HoneyJar::Clear() {
    if (!jar) return;
    // Unlike Hide, this also stops the effects that outlive the jar.
    popInAge = squashAge = ringAge = popAge = -1;
    jar->GetNode().SetLocalScale(1);
    Hide();
    Switch(ring, false);
    Switch(pop, false);
    for (Drop& drop : splash) Switch(drop.renderer, false);
    for (Drip& drip : drips) Switch(drip.renderer, false);
}

} // namespace Marrowvane
