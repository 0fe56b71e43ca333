#pragma once
// What the game runs on. A profile, read once at the start, stands in for the phone.

#include "engine/core/Geometry.h"
#include "engine/core/Event.h"

#include <string>
#include <string_view>
#include <vector>

namespace Engine {

enum class DeviceForm { Phone, Tablet, Desktop };

struct ScreenMode { int width, height; float rate; };

// All of it can be set in tests and scripts. Size, density, safe area, orientation and charging may change in play.
struct DeviceProfile {
    DeviceForm form = DeviceForm::Phone;
    int width = 2400, height = 1080;
    float density = 400;  // dots per inch; 0 or 1 is unknown
    Rect safeArea;        // pixels from the bottom left; empty: the whole screen
    std::vector<ScreenMode> modes;
    std::string graphics, processor, model;
    int memoryMb = 0, graphicsMemoryMb = 0;
    bool lowMemory = false, charging = true, vibrator = false;
    int systemLevel = 33;
    std::string language;  // "ko", "en", "zh-Hans" …; empty is unknown
};

namespace Device {

const DeviceProfile& Profile();
DeviceProfile& EditProfile();  // tests and scripts; the form only before a fresh start
inline bool IsPhone() { return Profile().form != DeviceForm::Desktop; }

} // namespace Device

// The window or the phone's screen.
namespace Screen {

int Width();
int Height();
inline Vec2 Size() { return {float(Width()), float(Height())}; }
float Density();
Rect SafeArea();
bool Landscape();
ScreenMode Display();  // of the display that holds the window, with its rate
std::vector<ScreenMode> Modes();

bool FullScreen();
void SetWindow(int width, int height, bool fullScreen);
void SetFrameRate(int cap);  // −1: none
int FrameRate();
void SetVerticalSync(bool on);
bool VerticalSync();
void SetSleepAllowed(bool allowed);
bool SleepAllowed();
extern Event<> OnResized;

} // namespace Screen

// The picture of the mouse pointer.
namespace Cursor {

void Set(class Texture* image, Vec2 hotspotFromTopLeft, bool drawnByProgram = false);  // none: the system's own
void SetVisible(bool visible);
bool Visible();

} // namespace Cursor

// Services that only a phone has: recorded, never lost.
namespace Phone {

struct Pulse { double time; int milliseconds; int amplitude; std::string effect; float strength; };  // `effect` empty: a plain pulse
void Vibrate(int milliseconds, int amplitude);
void VibrateEffect(std::string_view effect);                      // "tick", "click", "heavy"
void VibratePrimitive(std::string_view primitive, float strength);
void VibrateCancel();
std::vector<Pulse>& Pulses();
extern bool vibratorFails;  // tests: calls fail
void SetGestureFreeEdges(std::vector<Rect> edges);
std::vector<std::vector<Rect>>& GestureFreeEdges();

} // namespace Phone

// The client of a store. It is never ready here, and every call may come at any time.
namespace Store {

bool Ready();
bool SetAchievement(std::string_view name);  // false; recorded
std::vector<std::string>& Achievements();
std::vector<std::string> Languages();

} // namespace Store
} // namespace Engine
