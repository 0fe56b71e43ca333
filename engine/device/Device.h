#pragma once
// What the game runs on. A profile, read once at the start, stands in for the phone.

#include "engine/core/Event.h"
#include "engine/core/Geometry.h"

#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class Texture;

enum class DeviceForm { Phone, Tablet, Desktop };

struct ScreenMode { int width = 0, height = 0; float rate = 0; };

// All of it can be set in tests and scripts. Size, density, safe area and charging may change in play.
struct DeviceProfile {
    DeviceForm form = DeviceForm::Phone;
    // The screen.
    int width = 2400, height = 1080;
    float density = 400;  // dots per inch; 0 or 1 is unknown
    Rect safeArea;        // pixels from the bottom left; empty: the whole screen
    std::vector<ScreenMode> modes;  // of the display; the first one is in use. Empty: the real display's, or the screen itself
    bool fitsMonitor = true;        // a phone's window takes the largest size of this shape that the monitor holds
    // The machine. Empty names and no memory are unknown.
    std::string graphics, processor, model;
    int memoryMb = 0;
    bool lowMemory = false, charging = true, vibrator = false;
    int systemLevel = 33;  // the phone system's version; decides how it vibrates
    std::string language;  // "ko", "en", "zh-Hans" …; empty is unknown

    static DeviceProfile Of(DeviceForm form);  // the usual device of a form
};

namespace Device {

const DeviceProfile& Profile();
DeviceProfile& EditProfile();  // tests and scripts; the form only before a fresh start
inline bool IsPhone() { return Profile().form != DeviceForm::Desktop; }  // tablets too
inline bool IsAndroid() { return IsPhone(); }
inline bool IsIOS() { return false; }

// Lets the device take part in every frame. Called once by the engine's start.
void Install();

} // namespace Device

// The window or the phone's screen.
namespace Screen {

// Opens the program's window as the profile asks: a phone's takes the largest size of its shape that the monitor holds,
// with a density that keeps fingers and texts in proportion. Empty when it worked, else what is missing.
// On a desktop it covers the screen, but where a size for a window is chosen, which may ask what the display is like.
std::string Open(const std::string& title, Vec2 (*choose)() = nullptr);

// The last valid size: a minimised window keeps the one it had.
int Width();
int Height();
inline Vec2 Size() { return {float(Width()), float(Height())}; }
float Density();
Rect SafeArea();
bool Landscape();
ScreenMode Display();  // of the display that holds the window, with its rate
std::vector<ScreenMode> Modes();

// The desktop's window; a phone keeps its screen. Counts from the next frame.
bool FullScreen();
void SetWindow(int width, int height, bool fullScreen);
void SetFrameRate(int cap);  // −1: none
int FrameRate();
void SetVerticalSync(bool on);
void SetSleepAllowed(bool allowed);
bool SleepAllowed();
extern Event<> OnResized;

} // namespace Screen

// The picture of the mouse pointer.
namespace Cursor {

void Set(Texture* image, Vec2 hotspotFromTopLeft, bool drawnByProgram = false);  // none: the system's own
void SetVisible(bool visible);
bool Visible();

// What was set last, for whoever draws it and for tests.
struct Look { Ref<Texture> image; Vec2 hotspot; bool drawnByProgram = false; };
const Look& Current();

} // namespace Cursor

// Services that only a phone has: recorded, never lost.
namespace Phone {

struct Pulse { double time; int milliseconds; int amplitude; std::string effect; float strength; };  // `effect` empty: a plain pulse
void Vibrate(int milliseconds, int amplitude);
void VibrateEffect(std::string_view effect);                      // "tick", "click", "heavy"
void VibratePrimitive(std::string_view primitive, float strength);
void VibrateCancel();  // recorded as the effect "cancel"
std::vector<Pulse>& Pulses();
extern bool vibratorFails;  // tests: calls throw
void SetGestureFreeEdges(std::vector<Rect> edges);
std::vector<std::vector<Rect>>& GestureFreeEdges();

} // namespace Phone

// The client of a store. It is never ready here, and every call may come at any time.
namespace Store {

bool Ready();
bool SetAchievement(std::string_view name);  // false; recorded
std::vector<std::string>& Achievements();
void StoreAchievementsIfDirty();  // the client tells the player of those that are new
std::vector<std::string> Languages();

} // namespace Store
} // namespace Engine
