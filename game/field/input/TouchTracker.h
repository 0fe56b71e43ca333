#pragma once

#include "engine/device/Input.h"
#include "Engine.h"

#include <array>
#include <span>
#include <vector>

namespace Marrowvane {

// Follows up to ten fingers from touch to lift: the way each one went in this frame, who taps, and who is a brush, a finger
// that can make cutlery hop. A brush is chosen in its first frame or never, and never over the interface.
class TouchTracker {
public:
    static constexpr int MaxFingers = 10;

    struct Finger {
        int id = 0;
        int order = 0;               // grows with every finger that comes down
        bool overUiAtStart = false;
        bool brush = false;
        bool resting = false;        // a brush that is on the interface now
        bool fresh = true;           // came down in this frame
        bool ended = false;          // lifted in this frame, or …
        bool canceled = false;       // … was taken away
        bool seen = true;            // reported in this frame
        double startTime = 0, lastTime = 0;
        Vec2 start, pos;
        bool hasPrev = false;
        Vec2 prev;                   // where its way of the last frame ended
        float maxMove = 0;           // the farthest that it was from its start
        int pathStart = 0, pathCount = 0;  // its way of this frame in Path()
    };
    struct Tap {
        int id;
        Vec2 at;
        bool overUi;
    };

    int brushLimit = 2;
    float tapSeconds = 0.25f, tapPx = 30;

    // One frame: begin, feed every touch that the device reports, end.
    void BeginFrame();
    int Feed(const Touch& touch, Vec2 lift, bool (*beganOnUi)(const Touch& touch));  // answers how many samples it added between frames
    void EndFrame();
    void SetResting(int index, bool resting);  // its way begins anew where it leaves the interface

    std::span<const Finger> Fingers() const { return {fingers.data(), std::size_t(count)}; }
    std::span<const Tap> Taps() const { return {taps.data(), std::size_t(tapCount)}; }
    const std::vector<Vec2>& Path() const { return path; }
    const Finger* Find(int id) const;
    static bool IsTap(double seconds, float moved, float maxSeconds, float maxMoved) { return moved <= maxMoved + 1e-4f && seconds <= maxSeconds + 1e-6; }

    void Clear();     // the player looks elsewhere: fingers that are still down mean nothing until they lift
    void ResetAll();

private:
    bool Ignore(const Touch& touch);
    void AddPoint(Vec2 point);
    void ChooseBrushes();

    std::array<Finger, MaxFingers> fingers;
    std::array<Tap, MaxFingers> taps;
    int count = 0, tapCount = 0, nextOrder = 0;
    std::vector<Vec2> path;
    struct Ignored { int id; bool seen; };
    std::vector<Ignored> ignored;
};

} // namespace Marrowvane
