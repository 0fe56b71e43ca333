#include "input/AndroidEdgeGuard.h"

#include "engine/device/Device.h"
#include "Engine.h"

namespace Marrowvane {

namespace {

constexpr int FirstSystemLevel = 29;              // that leaves edges to a program
constexpr float EdgeWidth = 64, EdgeHeight = 200;  // pixels of a screen with 160 dots per inch

struct {
    bool applied = false;
    int width = 0, height = 0;  // of the screen when it was asked for
    std::string state = "—";
} guard;

std::string Apply(bool on, int width, int height) {
    const int level = Device::Profile().systemLevel;
    if (level < FirstSystemLevel) return fmt::format("API {} — 없음", level);
    const float density = Screen::Density() / 160;
    const int w = std::min(width / 4, RoundToInt(EdgeWidth * density)), h = std::min(height, RoundToInt(EdgeHeight * density));
    // In the system's pixels: y grows downwards.
    std::vector<Rect> edges;
    if (on)
        for (int x : {0, width - w}) edges.emplace_back(float(x), float(height - h), float(w), float(h));
    Phone::SetGestureFreeEdges(std::move(edges));
    return on ? fmt::format("켬 {}×{}px", w, h) : "끔";
}

} // namespace

void AndroidEdgeGuard::Tick(bool want) {
    const int width = Screen::Width(), height = Screen::Height();
    if (want == guard.applied && (!want || (width == guard.width && height == guard.height))) return;
    guard = {want, width, height, Apply(want, width, height)};
}

const std::string& AndroidEdgeGuard::State() { return guard.state; }

void AndroidEdgeGuard::ResetStatics() { guard = {}; }

} // namespace Marrowvane
