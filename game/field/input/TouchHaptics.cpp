/*
 * Decides when the phone vibrates, how strongly and in which way. Named moments come in through
 * EventAt and may pulse at once, while hits are gathered by Hit until Tick sends the strongest.
 * Both end in TryPulse, which holds back pulses that follow too closely, and then in Pulse, which
 * tries the chosen style before a plain vibration. The times in timing and the refusals in broken
 * are shared by all of these and last until ResetStatics.
 */
#include "input/TouchHaptics.h"

#include "engine/core/Scene.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"
#include "input/TouchBrushes.h"
#include "platform/GameSettings.h"
#include "platform/Moment.h"

#include <array>

namespace Marrowvane {
namespace {

using Weight = TouchHaptics::Weight;

struct EventProfile {
    HapticEvent event;
    TouchHaptics::Profile is;
};
using enum HapticEvent;
// ProfileOf uses the enum's value as the index, so the rows must stand in the enum's order. The
// assertion below stops the build otherwise.
constexpr EventProfile Profiles[] = {
    {AscendHold, {0.35f, Weight::Tick, 0.6f, true}},
    {AscendConfirm, {0.8f, Weight::Click, 1, false}},
    {AscendBurst, {1, Weight::Heavy, 1, false}},
    {TranscendCommit, {1, Weight::Heavy, 1, false}},
    {VoidLeave, {0.8f, Weight::Click, 1, false}},
    {HomewardHold, {0.35f, Weight::Tick, 0.6f, true}},
    {HomewardConfirm, {1, Weight::Heavy, 1, false}},
    {BossKill, {0.9f, Weight::Heavy, 3, true}},
    {TreeBuy, {0.45f, Weight::Tick, 0.6f, true}},
    {VoidBuy, {0.45f, Weight::Tick, 0.6f, true}},
    {GachaPull, {0.7f, Weight::Click, 0.5f, false}},
    {PortalEnter, {0.9f, Weight::Click, 1, false}},
    {RiftPress, {0.7f, Weight::Click, 1, false}},
    {HoneyJar, {0.7f, Weight::Click, 1, false}},
    {FlipLaunch, {0.6f, Weight::Click, 1, false}},
    {BoonPick, {0.6f, Weight::Click, 0.5f, false}},
};
static_assert(Enum::InOrder(Profiles, &EventProfile::event), "a moment without its row, or in another's place");
constexpr TouchHaptics::Profile Unknown{0.6f, Weight::Click, 1, false};
constexpr std::size_t Kinds = std::size(Profiles);

// System levels at which a phone learned each way to vibrate.
constexpr int AmplitudeLevel = 26, EffectLevel = 29, PrimitiveLevel = 31;
constexpr int EffectStyle = 1, PrimitiveStyle = 2;

// askedAt has one entry for each kind of moment. The last pulse is kept with its strength before
// the gain, so that TryPulse compares like with like.
struct Timing {
    std::array<double, Kinds> askedAt;
    float pendingHit = 0;
    double nextHitAt = 0, lastPulseAt = Time::LongAgo;
    float lastPulseRaw = 0;
    Timing() { askedAt.fill(Time::LongAgo); }
};
Timing timing;

// What the device has refused; it isn't asked for that again.
struct { bool all = false, effects = false, primitives = false; } broken;

int Level() { return Device::Profile().systemLevel; }
bool Has(int level) { return TouchHaptics::HasVibrator() && Level() >= level; }
bool Does(int style) {
    if (style == EffectStyle) return Has(EffectLevel) && !broken.effects;
    return style == PrimitiveStyle && Has(PrimitiveLevel) && !broken.primitives;
}

bool PulseStyled(int style, float intensity, Weight weight) {
    if (!Does(style)) return false;
    // In the order of Weight, whose value is the index. Effects take no intensity. Primitives do,
    // but there Heavy shares the click with Click.
    constexpr std::string_view Effects[] = {"tick", "click", "heavy"};
    try {
        if (style == EffectStyle) Phone::VibrateEffect(Effects[int(weight)]);
        else Phone::VibratePrimitive(weight == Weight::Tick ? "tick" : "click", intensity);
        return true;
    } catch (const std::exception& error) {
        // Only the style that failed is given up. Returning false lets Pulse send the plain
        // vibration for this same pulse.
        Log::Warning("TouchHaptics: 진동 방식 {} 실패 — 한 방으로. {}", style, error.what());
        (style == EffectStyle ? broken.effects : broken.primitives) = true;
        return false;
    }
}

} // namespace

const TouchHaptics::Profile& TouchHaptics::ProfileOf(HapticEvent kind) {
    return std::size_t(kind) < Kinds ? Profiles[std::size_t(kind)].is : Unknown;
}

// --- Asking for pulses ---

void TouchHaptics::EventAt(HapticEvent kind, double now) {
    if (std::size_t(kind) >= Kinds) return;
    const Profile& profile = ProfileOf(kind);
    double& last = timing.askedAt[std::size_t(kind)];
    const bool tooSoon = now - last < double(profile.Gap);
    // A streak renews its time even when asked too soon. TreeBuy, with a gap of 0.6, asked at 0,
    // 0.5 and 1.0 seconds, pulses only at 0. AscendBurst, with a gap of 1 and no streak, asked at
    // 0, 0.6 and 1.2, pulses at 0 and 1.2.
    if (profile.Streak || !tooSoon) last = now;
    if (tooSoon || Gain() <= 0 || !Focused() || !HasVibrator()) return;
    TryPulse(now, profile.Strength, profile.weight);
}

// Hits don't add up: 0.3 and 0.5 before the same Tick leave 0.5.
void TouchHaptics::Hit(float strength) { timing.pendingHit = std::max(timing.pendingHit, Clamp01(strength)); }

void TouchHaptics::Tick(double now, bool touch) {
    constexpr float StrongHit = 0.9f;
    constexpr double LeastGap = 0.02;
    if (timing.pendingHit <= 0) return;
    if (!touch || Gain() <= 0 || !Focused() || Moment::Is(Moment::TranscendCovers) || !HasVibrator()) {
        // The hit is dropped, not kept, or it would be felt late, once the focus or touch play is
        // back.
        timing.pendingHit = 0;
        return;
    }
    // Here the hit is kept: it waits for its turn, and a stronger one may still replace it.
    if (now < timing.nextHitAt) return;
    const float raw = std::exchange(timing.pendingHit, 0.f);
    // Hits stay at least 20 ms apart, even with hapticMs at 0. With 60 it is 0.06 seconds.
    timing.nextHitAt = now + std::max(LeastGap, double(TouchBrushes::Tune.hapticMs) / 1000);
    TryPulse(now, raw, raw >= StrongHit ? Weight::Click : Weight::Tick);
}

// Right after a pulse only a stronger one gets through.
void TouchHaptics::TryPulse(double now, float raw, Weight weight) {
    constexpr double LeastGap = 0.05;
    // After a pulse of 0.45, one of 0.9 gets through 0.03 seconds later, another of 0.45 doesn't.
    // A pulse held back leaves the noted time alone, so it doesn't lengthen the wait.
    if (now - timing.lastPulseAt < LeastGap && raw <= timing.lastPulseRaw) return;
    timing.lastPulseAt = now;
    timing.lastPulseRaw = raw;
    const float intensity = Clamp01(raw * Gain());
    if (intensity <= 0) return;
    ++PulseCount;
    LastIntensity = intensity;
    LastWeight = int(weight);
    Pulse(intensity, weight);
}

// --- The device ---

void TouchHaptics::Pulse(float intensity, Weight weight) {
    if (broken.all || PulseStyled(TouchBrushes::Tune.hapticStyle, intensity, weight)) return;
    try {
        // Below the amplitude level the strength can't be chosen, so it is the full 255. Otherwise
        // an intensity of 0.45 gives 115, and the lower bound keeps a faint pulse from rounding to
        // 0.
        Phone::Vibrate(MsOf(weight), Has(AmplitudeLevel) ? Clamp(RoundToInt(intensity * 255), 1, 255) : 255);
    } catch (const std::exception& error) {
        broken.all = true;
        Log::Warning("TouchHaptics: 진동 실패 — 이 실행 동안 끈다. {}", error.what());
    }
}

void TouchHaptics::Stop() {
    // Cleared before the checks, so a waiting hit is gone even when the device can't be asked to
    // cancel.
    timing.pendingHit = 0;
    if (broken.all || !HasVibrator()) return;
    try {
        Phone::VibrateCancel();
    } catch (const std::exception&) {
        // It ends by itself within a moment.
    }
}

bool TouchHaptics::HasVibrator() { return HasVibratorOverride.value_or(Device::Profile().vibrator); }
float TouchHaptics::Gain() { return TouchBrushes::Tune.hapticGain * GameSettings::VibrationMultiplier(); }
bool TouchHaptics::Focused() { return FocusedOverride.value_or(Application::HasFocus()); }

void TouchHaptics::ResetStatics() {
    timing = {};
    broken = {};
    // Overrides go as well: whoever sets one for a trial must set it again after a reset.
    HasVibratorOverride.reset();
    FocusedOverride.reset();
    PulseCount = 0;
    LastIntensity = 0;
    LastWeight = -1;
}

// --- For developers ---

std::string TouchHaptics::MotorInfo() {
    if (!HasVibrator()) return "없음";
    const auto mark = [](bool yes) { return yes ? 'O' : 'X'; };
    return fmt::format("API {} · 세기 조절 {} · 원시 틱 {}", Level(), mark(Has(AmplitudeLevel)), mark(Does(PrimitiveStyle)));
}

std::string TouchHaptics::StyleLabel(int style) {
    if (style == EffectStyle) {
        if (!HasVibrator() || Does(EffectStyle)) return "기본 틱";
        // Tells apart the two reasons for the fallback: the system is new enough but refused the
        // effect, or its level is too low, which is then shown.
        return Has(EffectLevel) ? "기본 틱(실패 → 한 방)" : fmt::format("기본 틱(API {} → 한 방)", Level());
    }
    if (style == PrimitiveStyle) return !HasVibrator() || Does(PrimitiveStyle) ? "원시 틱" : "원시 틱(없음 → 한 방)";
    return "한 방";
}

// Goes by the beginning of the name alone: "iPad13,4" gives false, and a name that begins
// otherwise gives true.
bool TouchHaptics::GuessFromModel(std::string_view deviceModel) { return !Text::StartsWithIgnoringCase(deviceModel, "iPad"); }

} // namespace Marrowvane
