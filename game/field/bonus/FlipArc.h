#pragma once

#include "Engine.h"

namespace Marrowvane {

// One throw of the flip sword: over the field from spot to spot, up and down, and round and round.
struct FlipArc {
    Vec2 from, to;
    float seconds = 1;
    float startHeight = 0, peak = 0;  // above the field
    float spinFrom = 0, spinTo = 0;   // degrees

    Vec2 GroundAt(float t) const { return Lerp(from, to, t); }
    float HeightAt(float t) const;
    float SpinAt(float t) const { return spinFrom + t * (spinTo - spinFrom); }
    Vec2 Direction() const { return (to - from).Normalized(); }
    // How far the sword has flown when its flip window must be open at the latest.
    float LongestArming() const;

    // The throw after so many flips: each one reaches farther, flies faster and rises higher.
    static FlipArc Next(Vec2 ground, float height, float spin, int flips, float bladeHeight);
    // The hop to the next fruit, with the damage that was left over.
    static FlipArc Carry(Vec2 ground, float spin, float bladeHeight);

    static float Range(int flips) { return std::min(12.f, 2.8f * std::pow(1.22f, float(flips))); }
    static float Seconds(int flips) { return std::max(0.3f, 1.05f * std::pow(0.9f, float(flips))); }
    static float PlantedAngle(float spin, float tilt) { return Round((spin - tilt) / 360) * 360 + tilt; }  // the nearest whole turn, leaning

    // A spot about that far away on the field, somewhere around.
    static Vec2 PickTarget(Vec2 from, float range, float inset);
    static float EdgeDistance(Vec2 from, Vec2 way, const Rect& field, float inset);
};

// What flips are worth. The gain of each one grows, but what they add up to is worth ever less beyond 10.
struct FlipScore {
    static constexpr int MaxFlips = 30;

    int flips = 0;
    double multiplier = 1, raw = 1, step = 0.5;

    void Add() {
        ++flips;
        raw += step;
        multiplier = SoftCap(raw);
        step *= 1.12;
    }
    static double SoftCap(double raw) { return raw <= 10 ? raw : 10 + 1.5 * std::log((raw - 10) / 1.5 + 1); }
};

} // namespace Marrowvane
