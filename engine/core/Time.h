#pragma once
// The clocks of a frame. "Now" doesn't change within a frame.

#include <cstdint>
#include <string>

namespace Engine {

struct Time {
    static double Now();        // game time in seconds since the start; stands still while the scale is 0
    static float Delta();       // its step, at most 1/3 s
    static double Real();       // real time in seconds since the start
    static float RealDelta();   // its raw step, never clamped …
    static float RealStep(float longest) { return RealDelta() < longest ? RealDelta() : longest; }  // … and for what mustn't leap
    static std::int64_t Frame();
    static double SinceSceneLoad();  // real seconds
    static float Scale();
    static void SetScale(float scale);  // for the game clock alone
    static float PhysicsStep() { return 0.02f; }  // the fixed step, in game seconds
    static float PhysicsRealStep();               // how long it takes in real time

    // A moment that hasn't come: whatever began then is over.
    static constexpr double LongAgo = -1e6;
    // How far it has come, 0 to 1, if it takes so long.
    static float Share(double now, double since, float seconds) {
        const float share = float(now - since) / seconds;
        return share > 0 ? share < 1 ? share : 1 : 0;
    }

    // Clocks that also run within a frame.
    static std::int64_t Milliseconds();  // monotonic
    static double Stopwatch();           // precise seconds, for measuring

    // The calendar in ticks of 100 ns since the year 1. In a scripted run it follows the run's clock.
    static std::int64_t UtcTicks();
    static std::int64_t LocalTicks();
    static constexpr std::int64_t TicksPerSecond = 10'000'000;
    // "yyyy-MM-dd HH:mm", "yyyyMMdd-HHmmss-fff" and the like.
    static std::string FormatTicks(std::int64_t ticks, const char* pattern);

    // For the frame, the scene loader and scripted runs.
    static void Restart();
    static void Advance(double gameSeconds, double realSeconds);
    static void SceneLoaded();
    static void FollowFrames(std::int64_t utcTicks);  // from now on calendar and milliseconds move only with the frames
};

} // namespace Engine
