/*
 * Dresses a node with a running border, four breathing bars and a heartbeat. Begin sets the clock
 * and builds the parts. Each Tick takes from that one clock both the light of the bars and the
 * moment of the beat, so they can't drift apart, and lets a near pointer strengthen them. End
 * hides what is seen; the beat falls silent because it sounds only from Tick.
 */
#include "story/homeward/HomewardInvitation.h"

#include "audio/AudioPool.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "kit/LinearBlend.h"
#include "kit/PixelSprites.h"
#include "kit/RunningBorder.h"
#include "kit/TT.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "platform/GameSettings.h"
#include "platform/ProceduralClips.h"

#include <numbers>

namespace Marrowvane {
namespace {

constexpr double BreathSeconds = 1.8, BeatAt = 0.42;  // the beat falls into this part of a breath
constexpr float GroundLuminance = 0.085f, HeartVolume = 0.5f;

// One edge of a frame around the spot.
struct Edge {
    Vec2 low, high;  // anchors
    Vec2 size, offset;
};
constexpr float Gap = 6, Thick = 3, Longer = 12;
// Longer is twice Gap, so each bar ends on the middle line of the bars beside it.
constexpr Edge Edges[] = {
    {{0, 1}, {1, 1}, {Longer, Thick}, {0, Gap}},
    {{0, 0}, {1, 0}, {Longer, Thick}, {0, -Gap}},
    {{0, 0}, {0, 1}, {Thick, Longer}, {-Gap, 0}},
    {{1, 0}, {1, 1}, {Thick, Longer}, {Gap, 0}},
};

} // namespace

void HomewardInvitation::Begin(Node* pot) {
    begunAt = Time::Real();
    beat.reset();
    heartbeat = ProceduralClips::Heartbeat(0.6f);
    spot = pot;
    // Without a pot the heart still beats, at the strength of a far pointer.
    if (!pot) return;
    border = RunningBorder::Attach(pot);
    border->SetInk(TT::Paper);
    border->Running = true;
    for (std::size_t i = 0; i < marks.size(); ++i) {
        Image* mark = UiKit::MakeImage(pot, "Breath", PixelSprites::Solid(), Color::White().WithAlpha(0));
        mark->takesPointers = false;
        Node& node = mark->GetNode();
        node.SetAnchors(Edges[i].low, Edges[i].high);
        node.SetPivot({0.5f, 0.5f});
        node.SetSizeDelta(Edges[i].size);
        node.SetAnchoredPosition(Edges[i].offset);
        marks[i] = mark;
    }
}

// From 0 to 1. Fingers that don't touch are far.
float HomewardInvitation::Nearness() const {
    if (!spot || TouchBrushes::HoverGone()) return 0;
    const float unit = UiScale::RefHeight() / 1080;
    // Within 60 units this is 1, at 410 a half, and from 760 on 0.
    return 1 - Clamp01((Distance(PointerSource::ScreenPosition(), spot->WorldRect().Centre()) - 60 * unit) / (700 * unit));
}

void HomewardInvitation::Tick(float loudness) {
    const float near = Nearness();
    const double breath = (Time::Real() - begunAt) / BreathSeconds;
    const float wave = float(Clamp01(0.5 - 0.5 * std::cos(2 * std::numbers::pi * breath)));
    const bool calm = UiMotion::Reduced() || GameSettings::ReduceFlashing();
    // Quarter steps: from afar the bars go between 0.25 and 1, with the pointer at the pot between
    // 0 and 1.
    const float alpha = calm ? 0.6f : Round(4 * LerpUnclamped(0.25f - 0.13f * near, 0.9f + 0.1f * near, wave)) / 4;
    const Color ink = Color(TT::Paper).WithAlpha(LinearBlend::Over(alpha, LinearBlend::Lum(TT::Paper), GroundLuminance));
    for (const auto& mark : marks)
        if (mark) mark->SetColor(ink);
    if (border) border->SpeedScale = 1 + 0.67f * near;

    // The number rises as a breath passes 0.42, first after 0.42 * 1.8 = 0.76 seconds. A changed
    // number sounds once, however many were skipped.
    const int now = FloorToInt(breath - BeatAt);
    if (beat && *beat != now && now >= 0 && AudioPool::Instance)
        AudioPool::Instance->Play(heartbeat, (0.35f + 0.65f * near) * HeartVolume * loudness, AudioPool::Channel::UI, {.force = true});
    beat = now;
}

void HomewardInvitation::End() {
    for (const auto& mark : marks)
        if (mark) mark->SetColor(Color::Clear());
    if (border) border->Running = false;
}

} // namespace Marrowvane
