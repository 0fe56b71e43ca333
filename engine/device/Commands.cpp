// What a scripted run can do with the device. Its positions count from the top left.

#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/device/Options.h"
#include "engine/device/Steps.h"
#include "engine/script/Script.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <string>

namespace Engine {
namespace {

using Script::Arguments;
using Script::Failure;

Vec2 FromTopLeft(double x, double y) { return {float(x), float(Screen::Height()) - 1 - float(y)}; }

void Set(std::string_view option, std::string_view value) {
    if (auto wrong = Options::Set(option, value); !wrong.empty()) throw Failure(wrong);
}

// The size may also change while the game runs, as when a phone is turned.
void SetScreen(const Arguments& a) { Set("screen", a.Text(0) + "x" + a.Text(1)); }

void Sweep(const Arguments& a) {
    const Vec2 from = FromTopLeft(a.Number(0), a.Number(1)), to = FromTopLeft(a.Number(2), a.Number(3));
    const int steps = std::max(1, int(std::lround(a.Number(4) / Script::StepSeconds)));
    Input::Feed::MoveMouse(from);
    if (Device::IsPhone()) Input::Feed::Button(0, true);
    Script::Wait(0);
    for (int i = 1; i <= steps; ++i) {
        Input::Feed::MoveMouse(Lerp(from, to, float(i) / float(steps)));
        Script::Wait(0);
    }
    if (Device::IsPhone()) Input::Feed::Button(0, false);
    Script::Wait(0);
}

// A second thumb beside the mouse, or more of them. With a place it comes down there, or goes there; without one it lifts.
void MoveFinger(const Arguments& a) {
    static std::map<std::string, int> down;
    const auto finger = down.find(a.Text(0));
    if (a.Count() == 1) {
        if (finger == down.end()) throw Failure("finger " + a.Text(0) + " isn't down");
        Input::Feed::TouchEnd(finger->second);
        down.erase(finger);
    } else if (const Vec2 place = FromTopLeft(a.Number(1), a.Number(2)); finger == down.end()) {
        down[a.Text(0)] = Input::Feed::TouchBegin(place);
    } else {
        Input::Feed::TouchMove(finger->second, place);
    }
    Script::Wait(0);
}

void PressKey(const Arguments& a) {
    const Key key = KeyByName(a.Text(0));
    if (key == Key::None) throw Failure("there is no key \"" + a.Text(0) + "\"");
    for (const bool down : {true, false}) {
        Input::Feed::Press(key, down);
        Script::Wait(0);
    }
}

} // namespace

void Steps::AddCommands() {
    using enum Script::When;
    Script::Add("profile", "FORM", BeforeStart, [](const Arguments& a) { Set("profile", a.Text(0)); });
    Script::Add("language", "CODE", BeforeStart, [](const Arguments& a) { Set("language", a.Text(0)); });
    Script::Add("density", "DPI", Always, [](const Arguments& a) { Set("density", a.Text(0)); });
    Script::Add("screen", "WIDTH HEIGHT", Always, SetScreen);  // a phone is folded, a window dragged
    Script::Add("move", "X Y", Running, [](const Arguments& a) {
        Input::Feed::MoveMouse(FromTopLeft(a.Number(0), a.Number(1)));
        Script::Wait(0);
    });
    for (const bool down : {true, false})
        Script::Add(down ? "press" : "release", "", Running, [down](const Arguments&) {
            Input::Feed::Button(0, down);
            Script::Wait(0);
        });
    Script::Add("sweep", "X Y X2 Y2 SECONDS", Running, Sweep);
    Script::Add("finger", "NAME [X] [Y]", Running, MoveFinger);
    Script::Add("wheel", "NOTCHES", Running, [](const Arguments& a) {
        Input::Feed::Wheel(float(a.Number(0)));
        Script::Wait(0);
    });
    Script::Add("key", "NAME", Running, PressKey);
}

} // namespace Engine
