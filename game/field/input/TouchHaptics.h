#pragma once

#include "Engine.h"

#include <optional>
#include <string>
#include <string_view>

namespace Marrowvane {

// The moments that a phone lets the player feel.
enum class HapticEvent {
    AscendHold, AscendConfirm, AscendBurst, TranscendCommit, VoidLeave, HomewardHold, HomewardConfirm, BossKill,
    TreeBuy, VoidBuy, GachaPull, PortalEnter, RiftPress, HoneyJar, FlipLaunch, BoonPick,
};

// Vibration in touch play: a pulse for each named moment, and one for the strongest of the hits that fall close together.
// What the device can't do falls back to something simpler, and in the end to silence.
struct TouchHaptics {
    enum class Weight { Tick, Click, Heavy };
    struct Profile {
        float Strength;  // before the player's setting
        Weight weight;
        float Gap;       // seconds until the next pulse of this kind
        bool Streak;     // raised without a pause, it pulses only once
        int Ms() const { return MsOf(weight); }
    };
    static constexpr int MsOf(Weight weight) { return weight == Weight::Tick ? 12 : weight == Weight::Click ? 30 : 45; }
    static const Profile& ProfileOf(HapticEvent kind);

    static void Event(HapticEvent kind) { EventAt(kind, Time::Real()); }
    static void EventAt(HapticEvent kind, double now);
    static void Hit(float strength);  // 0 to 1
    static void Tick(double now, bool touch);
    static void Stop();

    static bool HasVibrator();
    static float Gain();
    static bool Focused();
    static std::string MotorInfo();              // for developers
    static std::string StyleLabel(int style);
    static bool GuessFromModel(std::string_view deviceModel);

    static inline Fresh<int> PulseCount{0};
    static inline Fresh<float> LastIntensity{0};
    static inline Fresh<int> LastWeight{-1};
    static inline std::optional<bool> HasVibratorOverride, FocusedOverride;
    static void ResetStatics();

private:
    static void TryPulse(double now, float raw, Weight weight);
    static void Pulse(float intensity, Weight weight);
};

} // namespace Marrowvane
