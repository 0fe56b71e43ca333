/*
 * Owns the one window and its OpenGL ES context, and sets the pace of frames. Open brings up SDL's
 * video, the window and the context in this order; a step that fails goes through Failed, which
 * closes what was made and returns the sentence to show. Show swaps in a new picture, then waits
 * for as long as the monitor, the cap or idleness allow. Hidden runs have a context, but Handle
 * gives null for them, and Show and Resize then do nothing.
 */
#include "engine/picture/Window.h"

#include "engine/core/Assets.h"
#include "engine/core/Time.h"
#include "engine/picture/Png.h"
#include "engine/picture/driver/PictureDriver.h"

#include <SDL.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <thread>

namespace Engine::Window {
namespace {

// Close clears only the handle and the context: vertical sync and the cap outlast a window and may
// be set before there is one.
struct {
    SDL_Window* handle = nullptr;
    SDL_GLContext context = nullptr;
    bool hidden = false, fullScreen = false, verticalSync = true;
    int cap = -1;
    float rate = 60;   // of the monitor
    double shown = 0;  // when the last picture was
    double fresh = 0;  // … and the last new one
    bool uncovered = false;
} window;

std::string Failed(std::string_view sentence) {
    // The reason is read before Close, whose calls to SDL could replace it.
    std::string text = fmt::format("{} ({})", sentence, *SDL_GetError() ? SDL_GetError() : "no reason given");
    Close();
    return text;
}

void LookAtMonitor() {
    SDL_DisplayMode mode;
    // An unknown monitor, -1, becomes the first one. A rate of 0 means that the display doesn't
    // tell, and the last known rate stays.
    if (SDL_GetCurrentDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(window.handle)), &mode) == 0 && mode.refresh_rate > 0)
        window.rate = float(mode.refresh_rate);
}

// Nothing has changed for a while: half the frames will do, until somebody touches something.
bool Rests() { return window.shown - window.fresh > 1; }

// Some displays never wait for their monitor; a little above its rate is enough then. While nothing new is shown, nothing
// else waits.
float MostFrames(bool drawn) {
    // At 60 Hz with vertical sync and no cap, new pictures may come 63 times a second, frames
    // without one 60 times, or 30 at rest. With neither sync nor cap `most` is 0, which means no
    // limit for new pictures.
    const float most = window.cap > 0 ? float(window.cap) : window.verticalSync ? window.rate * 1.05f : 0, unseen = Rests() ? 30 : 60;
    return drawn ? most : most > 0 ? std::min(most, unseen) : unseen;
}

void Wait(double seconds) {
    // At rest the first event ends the wait. Given null, SDL leaves that event in its queue for
    // whoever polls next.
    if (!Rests()) std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
    else SDL_WaitEventTimeout(nullptr, int(seconds * 1000));
}

int NoticeExposure(void*, SDL_Event* event) {
    if (event->type == SDL_WINDOWEVENT && event->window.event == SDL_WINDOWEVENT_EXPOSED) window.uncovered = true;
    // SDL ignores what a watch returns; only filters can drop events.
    return 0;
}

std::string OpenContext() {
    window.context = SDL_GL_CreateContext(window.handle);
    if (!window.context) return Failed("The graphics driver can't draw with OpenGL ES 3.0; a newer driver is needed.");
    // A name that comes back is that of a missing function. It is made SDL's error so that Failed
    // shows it in brackets.
    if (const char* missing = gl.Load(SDL_GL_GetProcAddress)) {
        SDL_SetError("%s is missing", missing);
        return Failed("The graphics driver is too old: it lacks a part of OpenGL ES 3.0.");
    }
    const auto* version = reinterpret_cast<const char*>(gl.GetString(GL_VERSION));
    // A context can be made and still be of another kind, so its own words decide: "OpenGL ES 3.2"
    // passes, "4.6.0" doesn't.
    if (!version || !std::string_view(version).starts_with("OpenGL ES 3")) {
        SDL_SetError("it offers %s", version ? version : "nothing");
        return Failed("The graphics driver is too old: OpenGL ES 3.0 is needed.");
    }
    PictureDriver::ContextMade();
    return {};
}

// The game's own picture, which task bars and switchers show.
void SetIcon() {
    int width = 0, height = 0;
    std::vector<Color32> pixels;
    // A game without a readable icon still opens, with whatever icon the system gives it.
    if (!Png::Read(Assets::Find("Art/icon", {".png"}), width, height, pixels).empty()) return;
    // Of 5 rows, 0 changes places with 4 and 1 with 3; the middle one stays.
    for (int low = 0, high = height - 1; low < high; ++low, --high)  // SDL's rows count from the top
        std::swap_ranges(pixels.begin() + low * width, pixels.begin() + (low + 1) * width, pixels.begin() + high * width);
    // The surface only borrows the pixels, so they must live until it is freed. SDL keeps its own
    // copy for the window.
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window.handle, icon);
    SDL_FreeSurface(icon);
}

} // namespace

std::string Open(const std::string& title, int width, int height, bool fullScreen, bool hidden) {
    Close();
    window.hidden = hidden;
    // This priority wins even over a driver named in the environment.
    if (hidden) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        return Failed(hidden ? "This machine can't draw without a display." : "There is no display to open the window on.");
    // SDL would also play where nobody can see it; only who asks for that by name gets it.
    if (const std::string_view driver = SDL_GetCurrentVideoDriver();
        !hidden && !SDL_getenv("SDL_VIDEODRIVER") && (driver == "offscreen" || driver == "dummy")) {
        SDL_SetError("neither X11 nor Wayland answers");
        return Failed("There is no display to open the window on.");
    }
    // SDL reads these attributes when it makes the window and the context, so they must be set
    // before both.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    Uint32 flags = SDL_WINDOW_OPENGL;
    flags |= hidden ? SDL_WINDOW_HIDDEN : SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | (fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    window.fullScreen = fullScreen;
    // Without a display nobody sees the window; pictures are as large as the screen of the device profile all the same.
    window.handle = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, hidden ? 16 : width, hidden ? 16 : height, flags);
    if (!window.handle) return Failed("The window can't be opened: the display offers no OpenGL ES.");
    if (std::string error = OpenContext(); !error.empty()) return error;
    if (!hidden) SetIcon();
    // Taken out first, so that opening again doesn't leave the watch in twice; taking out one that
    // isn't there does nothing.
    SDL_DelEventWatch(NoticeExposure, nullptr);
    SDL_AddEventWatch(NoticeExposure, nullptr);
    // The swap interval belongs to the context, so a new one must be given the remembered setting.
    // This also looks up the monitor's rate.
    SetVerticalSync(window.verticalSync);
    return {};
}

void Close() {
    if (window.context) {
        // The driver's side is told while the context still exists; then context, window and video
        // system go, each before what it rests on.
        PictureDriver::ContextGone();
        SDL_GL_DeleteContext(window.context);
    }
    if (window.handle) SDL_DestroyWindow(window.handle);
    // Open calls Close even when nothing is open, so every step here checks first.
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    window.context = nullptr;
    window.handle = nullptr;
}

bool IsOpen() { return window.context != nullptr; }
SDL_Window* Handle() { return window.hidden ? nullptr : window.handle; }

namespace {
SDL_Point Size() {
    SDL_Point size{0, 0};
    if (window.handle) SDL_GL_GetDrawableSize(window.handle, &size.x, &size.y);
    return size;
}
}
int Width() { return Size().x; }
int Height() { return Size().y; }
bool Minimised() { return Handle() && SDL_GetWindowFlags(window.handle) & SDL_WINDOW_MINIMIZED; }
bool FullScreen() { return window.fullScreen; }

void Resize(int width, int height, bool fullScreen) {
    if (!Handle()) return;
    // SDL is asked for the present state, since `window.fullScreen` holds only what was last
    // wished for. The desktop kind of full screen has this bit as well.
    const bool was = SDL_GetWindowFlags(window.handle) & SDL_WINDOW_FULLSCREEN;
    int presentWidth = 0, presentHeight = 0;
    SDL_GetWindowSize(window.handle, &presentWidth, &presentHeight);
    window.fullScreen = fullScreen;
    if (!was && !fullScreen && presentWidth == width && presentHeight == height) return;  // it stays where it lies
    // Full screen is left before the size is set, so that the new size and place go to an ordinary
    // window.
    SDL_SetWindowFullscreen(window.handle, fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    if (fullScreen) return;
    SDL_SetWindowSize(window.handle, std::max(width, 1), std::max(height, 1));
    SDL_SetWindowPosition(window.handle, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
}

void Show(bool drawn) {
    if (!Handle()) return;
    if (drawn) {
        SDL_GL_SwapWindow(window.handle);
        // Set before the wait below, so that a new picture ends the rest at once.
        window.fresh = Time::Stopwatch();
    }
    if (const double most = MostFrames(drawn); most > 0) {
        // At 50 a second and a last picture at 10.00, the next is due at 10.02. At 10.005 this
        // waits 15 ms; at 10.05 it doesn't wait, and counting goes on from 10.05.
        const double next = window.shown + 1 / most, now = Time::Stopwatch();
        if (next > now) Wait(next - now);
        window.shown = std::max(next, now);  // a late picture doesn't make the next ones hurry
    }
}

// Reading clears it, so one loss is reported to one caller only.
bool Uncovered() { return std::exchange(window.uncovered, false); }

void SetVerticalSync(bool on) {
    window.verticalSync = on;
    if (!Handle()) return;
    SDL_GL_SetSwapInterval(on ? 1 : 0);
    LookAtMonitor();
}
// Zero and anything below mean no cap; it holds from the next Show on.
void SetFrameCap(int framesASecond) { window.cap = framesASecond; }

} // namespace Engine::Window
