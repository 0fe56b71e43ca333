/*
 * Answers how large the picture is and carries out wishes for another size. Width and Height read
 * the device profile, which follows the window. Open comes first, since it remembers the phone as
 * designed and applies the settings made before there was a window. SetWindow only notes a wish;
 * TakeScreen carries it out later, adopts the window's new size and raises OnResized when the
 * picture differs from the last one told.
 */
#include "engine/core/Maths.h"
#include "engine/device/Device.h"
#include "engine/device/Steps.h"
#include "engine/picture/Window.h"

#include <SDL.h>

#include <algorithm>

namespace Engine {
namespace {

// What was asked of the screen, and what everybody knows of it.
struct {
    int width = 0, height = 0;  // the last valid size, as it was told
    bool fullScreen = true;
    int wishedWidth = 0, wishedHeight = 0;  // a change that waits for the next frame
    bool wishedFull = true;
    ScreenMode monitor;  // without a real one: its size while the window is smaller
    int frameRate = -1;
    bool verticalSync = true, sleepAllowed = true;
} screen;

// The phone as it was designed; a smaller window is a smaller picture of it.
DeviceProfile designed;

// Reckons from `designed` and not from the last result, so that rounding doesn't pile up. A phone
// of 2400 by 1080 in a window of 1200 by 540 gets a scale of 0.5 and half its density.
void Scale(int width, int height) {
    DeviceProfile& profile = Device::EditProfile();
    profile.width = width;
    profile.height = Steps::PictureHeight(width, height);
    if (!Device::IsPhone()) return;
    float scale = std::min(float(width) / float(designed.width), float(height) / float(designed.height));
    profile.density = designed.density > 1 ? designed.density * scale : designed.density;
    // Margins are scaled, the right and top ones from the far edges. With a scale of 0.5, a safe
    // area from 100 to 2300 across goes from 50 to 1150.
    const Rect& safe = designed.safeArea;
    if (safe.width > 0 && safe.height > 0)
        profile.safeArea = Rect::FromEdges(Round(safe.x * scale), Round(safe.y * scale), float(width) - Round((float(designed.width) - safe.Right()) * scale),
                                           float(height) - Round((float(designed.height) - safe.Top()) * scale));
}

bool RealWindow() { return Window::Handle() != nullptr; }

// Also before there is a window. Runs without one believe in the profile's.
bool realMonitor = false;

// The monitor that holds the window, or would.
int DisplayIndex() {
    int index = RealWindow() ? SDL_GetWindowDisplayIndex(Window::Handle()) : 0;
    return std::max(index, 0);
}

} // namespace

std::string Screen::Open(const std::string& title, Vec2 (*choose)()) {
    const DeviceProfile& profile = Device::Profile();
    designed = profile;
    SDL_SetHint(SDL_HINT_VIDEO_MINIMIZE_ON_FOCUS_LOSS, "0");
    realMonitor = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    // Called only after the video system was started, so that `choose` can ask Screen::Display for
    // the monitor's size.
    const Vec2 chosen = choose ? choose() : Vec2();
    int width = profile.width, height = profile.height;
    const bool windowed = !Device::IsPhone() && chosen.x >= 1 && chosen.y >= 1;
    bool full = !Device::IsPhone() && !windowed;
    if (windowed) {
        width = int(chosen.x);
        height = int(chosen.y);
    }
    SDL_Rect room{};
    if (Device::IsPhone() && profile.fitsMonitor && SDL_GetDisplayUsableBounds(0, &room) == 0 && room.w > 0 && room.h > 0) {
        constexpr double TitleBar = 40;
        // A phone of 2400 by 1080 in a room of 1920 by 1040 gets the smaller of 0.8 and 1000 /
        // 1080, so 1920 by 864. A small phone is enlarged the same way.
        double scale = std::min(room.w / double(width), (room.h - TitleBar) / double(height));
        width = std::max(ToInt(width * scale), 1);
        height = std::max(ToInt(height * scale), 1);
    }
    if (auto missing = Window::Open(title, width, height, full); !missing.empty()) return missing;
    screen.fullScreen = full;
    SetVerticalSync(screen.verticalSync);
    Window::SetFrameCap(screen.frameRate);
    SetSleepAllowed(screen.sleepAllowed);
    if (Window::Width() > 0 && Window::Height() > 0) Scale(Window::Width(), Window::Height());
    return {};
}

int Screen::Width() {
    const DeviceProfile& profile = Device::Profile();
    // While the profile has no valid size, the last one told counts, and at least 1, so that
    // callers can divide by it.
    return profile.width > 0 && profile.height > 0 ? profile.width : std::max(screen.width, 1);
}
int Screen::Height() {
    const DeviceProfile& profile = Device::Profile();
    return profile.width > 0 && profile.height > 0 ? profile.height : std::max(screen.height, 1);
}
float Screen::Density() { return Device::Profile().density; }
Rect Screen::SafeArea() {
    const Rect& safe = Device::Profile().safeArea;
    return safe.width > 0 && safe.height > 0 ? safe : Rect{0, 0, float(Width()), float(Height())};
}
bool Screen::Landscape() { return Width() >= Height(); }

ScreenMode Screen::Display() {
    if (!Device::Profile().modes.empty()) return Device::Profile().modes.front();
    SDL_DisplayMode mode;
    if (realMonitor && SDL_GetDesktopDisplayMode(DisplayIndex(), &mode) == 0) return {mode.w, mode.h, float(mode.refresh_rate)};
    // In a windowed run without a monitor, the size remembered by TakeScreen counts; Width and
    // Height would be the window's.
    return !screen.fullScreen && screen.monitor.width > 0 ? screen.monitor : ScreenMode{Width(), Height(), 60};
}

std::vector<ScreenMode> Screen::Modes() {
    if (!Device::Profile().modes.empty()) return Device::Profile().modes;
    std::vector<ScreenMode> modes;
    if (RealWindow())
        for (int i = 0, count = SDL_GetNumDisplayModes(DisplayIndex()); i < count; ++i) {
            SDL_DisplayMode mode;
            if (SDL_GetDisplayMode(DisplayIndex(), i, &mode) == 0) modes.push_back({mode.w, mode.h, float(mode.refresh_rate)});
        }
    // The list has at least one entry, whatever the system answers.
    if (modes.empty()) modes.push_back(Display());
    return modes;
}

// The window manager may have changed it.
bool Screen::FullScreen() { return RealWindow() ? (SDL_GetWindowFlags(Window::Handle()) & SDL_WINDOW_FULLSCREEN) != 0 : screen.fullScreen; }
void Screen::SetWindow(int width, int height, bool fullScreen) {
    // A wished width of 0 means no wish, so sizes below 1 must not get through.
    if (Device::IsPhone() || width < 1 || height < 1) return;
    screen.wishedWidth = width;
    screen.wishedHeight = height;
    screen.wishedFull = fullScreen;
}

void Screen::SetFrameRate(int cap) {
    screen.frameRate = cap;
    if (Window::IsOpen()) Window::SetFrameCap(cap);
}
int Screen::FrameRate() { return screen.frameRate; }
void Screen::SetVerticalSync(bool on) {
    screen.verticalSync = on;
    // A phone's system always shows whole pictures. Its window on a PC does when it waits for the monitor.
    if (Window::IsOpen()) Window::SetVerticalSync(on || Device::IsPhone());
}
void Screen::SetSleepAllowed(bool allowed) {
    screen.sleepAllowed = allowed;
    if (RealWindow()) allowed ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
}
bool Screen::SleepAllowed() { return screen.sleepAllowed; }

Event<> Screen::OnResized;

// On other devices the picture is at most 4/5 as high as wide: 1000 by 900 becomes 800 high, 1920
// by 1080 stays.
int Steps::PictureHeight(int width, int height) { return Device::IsPhone() ? height : std::min(height, width * 4 / 5); }

void Steps::TakeScreen() {
    if (screen.wishedWidth > 0) {
        if (RealWindow()) Window::Resize(screen.wishedWidth, screen.wishedHeight, screen.wishedFull);
        else {
            // Asked before the profile changes, because Display may fall back on Width and Height,
            // which would then be the new window's.
            ScreenMode monitor = Screen::Display();
            screen.monitor = monitor;
            Device::EditProfile().width = screen.wishedFull ? monitor.width : screen.wishedWidth;
            Device::EditProfile().height = screen.wishedFull ? monitor.height : screen.wishedHeight;
        }
        screen.fullScreen = screen.wishedFull;
        screen.wishedWidth = 0;
    }
    if (RealWindow()) {
        const int width = Window::Width(), height = Window::Height();
        // A minimised window keeps the last size. The picture's height is compared, since the
        // window may be higher than it.
        if (!Window::Minimised() && width > 0 && height > 0 && (width != Screen::Width() || PictureHeight(width, height) != Screen::Height()))
            Scale(width, height);
    } else {
        Device::EditProfile().height = PictureHeight(Device::Profile().width, Device::Profile().height);
    }
    int width = Screen::Width(), height = Screen::Height();
    // A stored width of 0 means that none was told yet, so the first size raises no event.
    bool first = screen.width == 0, changed = width != screen.width || height != screen.height;
    screen.width = width;
    screen.height = height;
    if (changed && !first) Screen::OnResized();
}

} // namespace Engine
