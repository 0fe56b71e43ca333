/*
 * Turns reported hit points into a mask texture that the bar's material draws. Report, Kill and
 * Arrive mostly set targets and times; Tick moves the shown edge and its ghost towards them, ages
 * the effects and writes the mask last. Times are compared on the strip's own clock, which only
 * Tick advances. A kill starts a collapse, and an animated arrival waits in pending until
 * EndCollapse hands it back to Arrive and Refill grows it. Build must come before the other calls
 * that change the bar, since they use the nodes it makes.
 */
#include "hud/HpBarFill.h"

#include "engine/core/Assets.h"
#include "engine/core/Ease.h"
#include "kit/LinearBlend.h"
#include "kit/TT.h"
#include "kit/UiMotion.h"
#include "platform/GameSettings.h"

namespace Marrowvane {

namespace {

constexpr Color32 PlateInk{38, 33, 40}, BossPlateInk{58, 40, 34}, OutlineInk{10, 8, 8};
constexpr double BiteInterval = 0.1, FlashSeconds = 0.22;
constexpr float GhostTexels = 20;

// Rounds to whole texels of the strip: 0.333 * 170 = 56.6 becomes 57 / 170 = 0.335.
float Snap(float fraction) { return std::floor(fraction * HpBarFill::StripWidth + 0.5f) / HpBarFill::StripWidth; }

} // namespace

Color HpBarFill::AccentOf(SurfaceStyle s) {
    switch (s) {
        case SurfaceStyle::Raw: return {0.294f, 0.114f, 0.126f};
        case SurfaceStyle::Frozen: return {0.896f, 0.961f, 0.989f};
        case SurfaceStyle::Gilded: return {0.995f, 0.825f, 0.322f};
        case SurfaceStyle::Crystal: return {0.642f, 0.959f, 1};
        case SurfaceStyle::Stained: return {0.931f, 0.373f, 0};
        default: return {1, 1, 1, 0.4f};  // a gleam
    }
}

bool HpBarFill::Brittle(SurfaceStyle s) {
    switch (s) {
        case SurfaceStyle::Tanghulu: case SurfaceStyle::Frozen: case SurfaceStyle::Glass: case SurfaceStyle::Pixel:
        case SurfaceStyle::Stone: case SurfaceStyle::Crystal: case SurfaceStyle::Nacre: case SurfaceStyle::Stained: return true;
        default: return false;
    }
}

// --- Building ---

void HpBarFill::Build(Node* body) {
    if (plate) return;
    plateTex = MakePlate(PlateInk);
    bossPlateTex = MakePlate(BossPlateInk);
    plate = Node::CreateRect("Plate", body)->Add<RawImage>();
    plate->SetTexture(plateTex);
    plate->takesPointers = false;
    plate->GetNode().Stretch(0, -Texel, 0, 0);  // down to its shadow
    signals.Build(&plate->GetNode());
    BuildMask(body);
    pieces = Node::CreateRect("Pieces", body)->Add<HpBarPieces>();
    pieces->takesPointers = false;
    pieces->GetNode().Stretch(2 * Texel, 2 * Texel, 2 * Texel, 2 * Texel);
    WriteMask();
}

void HpBarFill::BuildMask(Node* body) {
    mask = Texture::Create(StripWidth, StripHeight);
    mask->name = "HpBarMask";
    fill = Node::CreateRect("Fill", body)->Add<RawImage>();
    fill->SetTexture(mask);
    fill->takesPointers = false;
    fill->GetNode().Stretch(2 * Texel, 2 * Texel, 2 * Texel, 2 * Texel);
    if (auto* source = Assets::Load<Material>("Materials/HpBar")) {
        // A copy, so that what TellMaterial sets stays out of the loaded asset.
        material = source->Copy();
        fill->SetMaterial(material);
    } else {
        Log::Error("[HpBarFill] Materials/HpBar이 없다 — 채움이 마스크 그대로 보인다");
    }
}

Texture* HpBarFill::MakePlate(Color32 ink) {
    Texture* texture = Texture::Create(PlateWidth, PlateHeight);
    texture->name = "HpBarPlate";
    const auto run = [&](int row, int from, int to, Color32 color) {
        for (int x = from; x <= to; ++x) texture->Pixels()[std::size_t(row * PlateWidth + x)] = color;
    };
    // Rows count from the bottom: 0 is the shadow, 1 and 15 are outline, and 2 to 14 are ink
    // between outline ends. Rows 2 and 14 are a texel shorter at each end, which rounds the
    // corners.
    run(0, 1, PlateWidth - 2, LinearBlend::DarkColor({0, 0, 0, 89}));
    run(1, 2, PlateWidth - 3, OutlineInk);
    run(PlateHeight - 1, 2, PlateWidth - 3, OutlineInk);
    for (int row = 2; row < PlateHeight - 1; ++row) {
        const int corner = row == 2 || row == PlateHeight - 2 ? 1 : 0;
        run(row, corner, PlateWidth - 1 - corner, OutlineInk);
        run(row, corner + 1, PlateWidth - 2 - corner, ink);
    }
    texture->Apply();
    return texture;
}

// --- What happens to the fruit ---

void HpBarFill::Report(double fraction) {
    const float next = float(Clamp01(fraction));
    // While a successor waits, reports go to it and leave the collapsing strip alone. During a
    // collapse without one they are dropped.
    if (pending) pending->fraction = next;
    else if (!dead) {
        bucket += std::max(0.f, hp - next);
        hp = next;
    }
}

void HpBarFill::Kill() {
    if (dead) return;
    dead = true;
    killAt = clock;
    // Must be worked out before lastKillAt is overwritten. A rapid kill collapses faster, throws
    // fewer crumbs and lets the next fruit skip ChipZone.
    killRapid = clock - lastKillAt < 1.5;
    lastKillAt = clock;
    const float reach = std::max({0.05f, edge, trail});
    for (int i = Debris(killRapid ? 5 : 14); i > 0; --i) {
        const float x = reach * Random::Value(), y = Random::Value();
        Spawn(x, y, Random::Value() < 0.5f, !killRapid);
    }
    hp = bucket = 0;
}

void HpBarFill::Arrive(const Arrival& arrival, bool animate) {
    // Waits for the collapse to end; a later arrival replaces the one that waits. Without
    // animation it takes over at once.
    if (animate && dead) {
        pending = arrival;
        return;
    }
    pending.reset();
    now = arrival;
    now.cracked = Clamp01(arrival.cracked);
    zoneChipped = !animate || now.cracked <= 0;
    zoneRapid = killRapid;
    if (now.cracked > 0) bite.fill(0);
    crack.fill(0);
    ++relief;
    plate->SetTexture(now.boss ? bossPlateTex : plateTex);

    dead = false;
    bucket = 0;
    hp = Clamp01(now.fraction);
    lowSince.reset();
    lowStage = 0;
    // An animated fruit starts empty and Refill grows it after 0.12 s. Otherwise the edge jumps to
    // the hit points, and the negative refillAt tells Refill that nothing grows.
    edge = trail = animate ? 0 : Snap(hp);
    refillAt = animate ? clock + 0.12 : -9;
    refillSeconds = now.boss ? 1 : 0.5;
}

Vec2 HpBarFill::Offset() const {
    if (UiMotion::Off()) return {};
    return {shake.x, shake.y + (clock - notchAt < 0.12 ? Texel : 0) - (clock - dentAt < 0.1 ? Texel : 0)};
}

// --- A tick ---

void HpBarFill::Tick(float dt) {
    if (!plate) return;
    // The cap keeps a long frame from leaping over the effects; the strip's clock then falls
    // behind real time.
    dt = std::min(dt, 0.05f);
    clock += dt;
    tokens = std::min(12.f, tokens + 12 * dt);
    if (clock >= freezeUntil) {  // a big bite holds the strip for a moment
        bucketTime += dt;
        if (bucketTime >= float(BiteInterval) && !dead) {
            bucketTime = 0;
            ApplyBucket();
        }
        DrainGhost(dt);
    }
    // These steps go on during a freeze. WriteMask has to follow those that move the edge or stamp
    // cracks, or the mask would show them a frame late.
    EndCollapse();
    Refill();
    CrackWhenLow();
    Shake(dt);
    Ambient();
    pieces->Step(dt);
    WriteMask();
    TellMaterial();
    signals.Show(signalState, now.boss, clock);
}

void HpBarFill::ApplyBucket() {
    // The bucket only sizes the effects. A loss too small to move the edge by a texel still counts
    // later, because the edge goes to hp and not down by what was dealt.
    const float dealt = std::exchange(bucket, 0.f), to = Snap(hp), from = edge;
    if (from <= to) return;
    // The hold starts only when no ghost is left over, so steady hits can't keep it from draining.
    if (trail <= from + 1e-6f) ghostHold = clock + 0.4;
    trail = std::max(from, trail);
    // A ghost that would be too long breaks off.
    if (const float longest = to + GhostTexels / StripWidth; trail > longest) {
        for (int i = Debris(6); i > 0; --i) {
            const float x = Random::Range(longest, trail);
            Spawn(x, Random::Value(), false, false);
        }
        trail = longest;
    }
    edge = to;
    biteAt = clock;
    biteFrom = from;
    RollBite(dealt);

    trauma = std::min(1.f, trauma + std::min(0.5f, dealt / 0.05f));
    int extra = 1;
    // Big effects come at most once in 0.4 s; a big bite in between only dents the bar.
    if (dealt >= 0.05f && clock - bigBiteAt >= 0.4) {
        bigBiteAt = clock;
        freezeUntil = clock + 0.06;
        trauma = std::min(1.f, trauma + 0.6f);
        StampCrack(RoundToInt(from * StripWidth) - 2, 0.9f);
        Chips(to, from, Debris(10));
        extra = 0;
    } else if (dealt >= 0.01f) {
        dentAt = clock;
    }
    // The small offset makes landing on a tenth count as passing it: 0.8 to 0.7 gives 7 and 6.
    // Below the first tenth there is no notch, though an edge of 0 gives -1.
    const int tenth = FloorToInt(from * 10 - 1e-6f);
    if (tenth >= 1 && tenth > FloorToInt(to * 10 - 1e-6f)) notchAt = clock;
    Chips(to, from, extra);
}

void HpBarFill::RollBite(float dealt) {
    const bool brittle = Brittle(now.style);
    const int deepest = (brittle ? 2 : 1) + (dealt > 0.02f ? 1 : 0);
    for (int& row : bite) row = Random::Range(0, deepest + 1);
    // Softer flesh gets its inner rows evened out with weights 1, 2, 1, so depths 0, 2, 0 become
    // 0, 1, 0. Brittle styles stay jagged.
    if (!brittle)
        for (std::size_t r = 1; r + 1 < bite.size(); ++r) bite[r] = RoundToInt(float(bite[r - 1] + 2 * bite[r] + bite[r + 1]) / 4);
    ++relief;
}

void HpBarFill::DrainGhost(float dt) {
    if (edge >= trail || clock < ghostHold) return;
    // At 0.3 of the strip a second, a ghost of 20 texels is gone in about 0.39 s.
    const float before = trail, speed = std::max(0.3f, 2 * (trail - edge));
    trail = std::max(edge, trail - dt * speed);
    if (Random::Value() < (before - trail) * StripWidth * 0.5f) Chips(trail, before, 0);
}

void HpBarFill::EndCollapse() {
    if (!dead || clock - killAt <= CollapseSeconds()) return;
    edge = trail = 0;
    if (!pending) return;
    dead = false;
    // Arrive would only store the fruit again if dead were still set. It gets a copy because it
    // resets pending before it reads its argument.
    Arrive(Arrival(*pending), true);
}

void HpBarFill::Refill() {
    if (refillAt <= 0 || dead || clock < refillAt) return;
    const float p = Time::Share(clock, refillAt, refillSeconds), full = Snap(hp);
    float grown = Ease::OutQuad(p);
    if (now.boss) {  // in tenths, each with a bump
        grown = std::floor(p * 10 + 1e-4f) / 10;
        if (grown > edge + 1e-4f && grown <= full + 1e-4f) notchAt = clock;
    }
    // Growth aims at the whole strip and is cut off at the hit points: a fruit at 0.75 is there
    // after half the time, as OutQuad(0.5) = 0.75.
    edge = trail = std::min(full, Snap(grown));
    if (!zoneChipped && edge >= full - 1e-4f) {
        zoneChipped = true;
        if (!zoneRapid) ChipZone();
    }
    if (p >= 1) refillAt = Time::LongAgo;
}

void HpBarFill::CrackWhenLow() {
    if (dead) return;
    if (edge >= 0.2f) lowSince.reset();
    if (edge <= 0 || edge >= 0.2f) return;
    if (!lowSince) lowSince = clock;
    if (clock - *lowSince < 0.5) return;
    for (const int stage = edge < 0.1f ? 2 : 1; lowStage < stage;) {
        ++lowStage;
        // Stage 1 stamps two cracks and stage 2 three more, so an edge that falls straight below
        // 0.1 gets all five. The stage holds until the next Arrive.
        for (int i = 0; i <= lowStage; ++i) StampCrack(ToInt(double(Random::Value() * edge * StripWidth)), 0.5f);
    }
}

void HpBarFill::Shake(float dt) {
    trauma = std::max(0.f, trauma - dt / 0.3f);
    shakeIn -= dt;
    if (shakeIn > 0) return;
    shakeIn = 1 / 30.f;
    // Squared, so that weak shakes die quickly: at full strength, trauma 1 reaches 3 texels, but
    // 0.4 only 0.48, which rounds to none.
    const float most = trauma * trauma * 3 * GameSettings::ShakeMultiplier();
    if (most <= 0) shake = {};
    else {
        shake.x = Texel * Round(Random::Range(-most, most));
        shake.y = Texel * Round(Random::Range(-most, most));
    }
}

// --- Cracks wander along the strip and branch ---

void HpBarFill::StampCrack(int x, float strength) {
    const auto upOrDown = [] { return Random::Value() < 0.5f ? -1 : 1; };
    int y = Random::Range(0, StripHeight), along = upOrDown();
    const int steps = RoundToInt(strength * 10 + 6), value = RoundToInt(strength * 95 + 160);
    x = std::min(x, StripWidth - 2);
    if (x < 2) x = 1;
    // A strength of 0.9 walks 15 steps, 0.5 walks 11. Texels beyond the strip are left to PutCrack
    // to ignore.
    for (int step = 0; step < steps; ++step) {
        PutCrack(x, y, value);
        if (Random::Value() < 0.55f) y += upOrDown();
        else x += along;
        const float turns = Random::Value(), branches = Random::Value();
        if (turns < 0.12f) along = -along;
        if (step >= 3 && branches < 0.18f)
            for (int i = 1, row = y; i <= 3; ++i) PutCrack(x + i * along, row += upOrDown(), value);
        y = Clamp(y, 0, StripHeight - 1);
    }
    ++relief;
}

void HpBarFill::PutCrack(int x, int y, int value) {
    if (x < 0 || x >= StripWidth || y < 0 || y >= StripHeight) return;
    std::uint8_t& texel = crack[std::size_t(y * StripWidth + x)];
    texel = std::uint8_t(std::max(int(texel), value));
}

// --- The picture ---

// For each texel: is it ghost, how cracked, how bright, is there anything at all?
void HpBarFill::WriteMask() {
    Written next;
    next.edge = edge;
    next.trail = trail;
    next.biteFrom = biteFrom;
    next.relief = relief;
    next.flash = int(255 * std::max(0.0, 1 - (clock - biteAt) / FlashSeconds));
    next.growing = refillAt > 0;
    if (dead) next.collapse = Time::Share(clock, killAt, CollapseSeconds());
    // Whatever changes the mask must show in Written, or it stays undrawn. Cracks and bites do so
    // through relief.
    if (next == written) return;
    written = next;

    const float shown = edge * StripWidth;
    for (int i = 0; i < StripHeight; ++i) {
        // Mask rows count from the bottom, bites from the top. Bites shorten only the solid part,
        // so the bitten texels show as ghost.
        const float solid = std::max(0.f, shown - (edge < 1 ? float(bite[std::size_t(StripHeight - 1 - i)]) : 0)), reach = std::max(trail * StripWidth, solid);
        const float front = (1 - next.collapse) * reach;  // of the collapse
        for (int j = 0; j < StripWidth; ++j) {
            Color32& texel = mask->Pixels()[std::size_t(i * StripWidth + j)];
            const float at = float(j);
            texel = {};
            if (at >= reach) continue;
            const bool ghost = at >= solid;
            int bright = ghost && at < biteFrom * StripWidth + 0.5f ? next.flash : 0;
            if (next.growing && shown > 0 && at >= shown - 2) bright = 255;
            if (dead) {
                // The front runs from the right end to 0, shifted a little for each texel to look
                // torn, and the two texels behind it glow.
                const float ragged = front + 2 * (TT::H2(j, i) - 0.5f);
                if (at >= ragged) continue;
                if (at >= ragged - 2) bright = 255;
            }
            texel = {ghost ? 255 : 0, crack[std::size_t(i * StripWidth + j)], bright, 255};
        }
    }
    mask->Apply();
}

void HpBarFill::TellMaterial() {
    if (!material) return;
    static const ShaderId accent("_Accent"), effects("_Fx"), zone("_Zone");
    const bool calm = GameSettings::ReduceFlashing();
    const float flash = calm ? 0 : Clamp01(float(1 - (clock - bigBiteAt) / 0.08));
    // Once the strip has cracked for being low, this swings between 0 and 0.5 once a second.
    const float pulse = calm || UiMotion::Off() || lowStage < 1 || dead ? 0 : 0.25f + 0.25f * float(std::sin(2 * double(Pi) * clock));
    material->SetColor(accent, AccentOf(now.style));
    material->SetVector(effects, {flash, pulse, 0, 0});
    material->SetFloat(zone, now.cracked);
}

} // namespace Marrowvane
