/*
 * Holds the frame's clocks in one struct and tells the calendar. Each call of Advance counts one
 * frame and adds the steps it is handed; the getters read what it left, so their values stand
 * still until the next call. Once FollowFrames has set a start, Milliseconds and the calendar are
 * computed from the real seconds of the frames instead of the system's clocks.
 */
#include "engine/core/Time.h"

#include "engine/core/Text.h"

#include <algorithm>
#include <chrono>
#include <ctime>

namespace Engine {
namespace {

struct Clocks {
    double now = 0, real = 0, sceneLoaded = 0;
    float delta = 0, realDelta = 0, scale = 1;
    std::int64_t frame = 0;
} clocks;

// The calendar of a scripted run, at its start; 0: the real one.
std::int64_t scriptedStart = 0;

constexpr std::int64_t UnixEpoch = 621'355'968'000'000'000;  // 1970 in ticks

std::int64_t FrameTicks() { return std::int64_t(clocks.real * double(Time::TicksPerSecond)); }

} // namespace

double Time::Now() { return clocks.now; }
float Time::Delta() { return clocks.delta; }
double Time::Real() { return clocks.real; }
float Time::RealDelta() { return clocks.realDelta; }
std::int64_t Time::Frame() { return clocks.frame; }
double Time::SinceSceneLoad() { return clocks.real - clocks.sceneLoaded; }
float Time::Scale() { return clocks.scale; }
void Time::SetScale(float scale) { clocks.scale = std::max(scale, 0.f); }
// At half speed a step of 0.02 s takes 0.04 s. A scale of 0 would divide by zero, so the plain
// step stands in.
float Time::PhysicsRealStep() { return clocks.scale > 0 ? PhysicsStep() / clocks.scale : PhysicsStep(); }

// The scale goes back to 1 too, while scriptedStart stays.
void Time::Restart() { clocks = {}; }
void Time::SceneLoaded() { clocks.sceneLoaded = clocks.real; }
void Time::FollowFrames(std::int64_t utcTicks) { scriptedStart = utcTicks; }

void Time::Advance(double gameSeconds, double realSeconds) {
    ++clocks.frame;
    // Neither the scale nor a limit is applied here: the caller settles both steps.
    clocks.now += gameSeconds;
    clocks.real += realSeconds;
    clocks.delta = float(gameSeconds);
    clocks.realDelta = float(realSeconds);
}

std::int64_t Time::Milliseconds() {
    if (scriptedStart) return FrameTicks() / 10'000;
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

double Time::Stopwatch() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

std::int64_t Time::UtcTicks() {
    if (scriptedStart) return scriptedStart + FrameTicks();
    const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return UnixEpoch + std::chrono::duration_cast<std::chrono::nanoseconds>(sinceEpoch).count() / 100;
}

std::int64_t Time::LocalTicks() {
    const std::int64_t utc = UtcTicks();
    // A scripted run has no time zone, so its local time doesn't depend on the machine.
    if (scriptedStart) return utc;
    const std::time_t seconds = (utc - UnixEpoch) / TicksPerSecond;
    std::tm local{};
    localtime_r(&seconds, &local);
    return utc + local.tm_gmtoff * TicksPerSecond;
}

std::string Time::FormatTicks(std::int64_t ticks, const char* pattern) {
    using namespace std::chrono;
    const std::int64_t ticksADay = 86400 * TicksPerSecond;
    // Rounds down for ticks below 0 as well: -1 gives day -1, whose last tick it is, where plain
    // division would give day 0.
    const std::int64_t day = (ticks >= 0 ? ticks : ticks - ticksADay + 1) / ticksADay;
    const year_month_day shown{sys_days{days{day - UnixEpoch / ticksADay}}};
    const std::int64_t inDay = ticks - day * ticksADay;

    std::string text;
    const std::string_view form = pattern;
    for (std::size_t i = 0; i < form.size();) {
        const char letter = form[i];
        // A run of one letter is one field, and its length the least width: "HH" turns 7 into 07,
        // while "yy" still shows 2024 in full.
        const std::size_t end = std::min(form.find_first_not_of(letter, i), form.size());
        const int width = int(end - i);
        std::int64_t value = -1;
        switch (letter) {
        case 'y': value = int(shown.year()); break;
        case 'M': value = unsigned(shown.month()); break;
        case 'd': value = unsigned(shown.day()); break;
        case 'H': value = inDay / (3600 * TicksPerSecond); break;
        case 'm': value = inDay / (60 * TicksPerSecond) % 60; break;
        case 's': value = inDay / TicksPerSecond % 60; break;
        // Whole milliseconds, 0 to 999, whatever the length of the run.
        case 'f': value = inDay % TicksPerSecond / 10'000; break;
        }
        if (value < 0) text.append(form.substr(i, end - i));
        else text += Text::Number(value, std::string(std::size_t(width), '0'));
        i = end;
    }
    return text;
}

} // namespace Engine
