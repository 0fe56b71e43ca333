// The events of the system's window, told as what the player did.

#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/device/Steps.h"
#include "engine/picture/Window.h"

#include <SDL.h>

#include <algorithm>
#include <map>
#include <optional>

namespace Engine {
namespace {

// Keys count by their place, so that games play alike on every keyboard. Escape and Ctrl also count where a player has laid them.
Key KeyOf(const SDL_Keysym& pressed) {
    switch (pressed.sym) {
    case SDLK_ESCAPE: return Key::Escape;
    case SDLK_LCTRL: return Key::LeftControl;
    case SDLK_RCTRL: return Key::RightControl;
    }
    const SDL_Scancode code = pressed.scancode;
    auto in = [code](SDL_Scancode first, SDL_Scancode last) { return code >= first && code <= last; };
    auto from = [code](Key key, SDL_Scancode first) { return Key(int(key) + code - first); };
    if (in(SDL_SCANCODE_A, SDL_SCANCODE_Z)) return from(Key::A, SDL_SCANCODE_A);
    if (in(SDL_SCANCODE_1, SDL_SCANCODE_9)) return from(Key::Digit1, SDL_SCANCODE_1);
    if (in(SDL_SCANCODE_KP_1, SDL_SCANCODE_KP_9)) return from(Key::Keypad1, SDL_SCANCODE_KP_1);
    if (in(SDL_SCANCODE_F1, SDL_SCANCODE_F12)) return from(Key::F1, SDL_SCANCODE_F1);
    switch (code) {
    case SDL_SCANCODE_ESCAPE: case SDL_SCANCODE_AC_BACK: return Key::Escape;
    case SDL_SCANCODE_RETURN: return Key::Return;
    case SDL_SCANCODE_KP_ENTER: return Key::KeypadEnter;
    case SDL_SCANCODE_SPACE: return Key::Space;
    case SDL_SCANCODE_LEFT: return Key::Left;
    case SDL_SCANCODE_RIGHT: return Key::Right;
    case SDL_SCANCODE_UP: return Key::Up;
    case SDL_SCANCODE_DOWN: return Key::Down;
    case SDL_SCANCODE_TAB: return Key::Tab;
    case SDL_SCANCODE_BACKSPACE: return Key::Backspace;
    case SDL_SCANCODE_DELETE: return Key::Delete;
    case SDL_SCANCODE_HOME: return Key::Home;
    case SDL_SCANCODE_END: return Key::End;
    case SDL_SCANCODE_0: return Key::Digit0;
    case SDL_SCANCODE_KP_0: return Key::Keypad0;
    case SDL_SCANCODE_LCTRL: return Key::LeftControl;
    case SDL_SCANCODE_RCTRL: return Key::RightControl;
    case SDL_SCANCODE_LSHIFT: return Key::LeftShift;
    case SDL_SCANCODE_RSHIFT: return Key::RightShift;
    case SDL_SCANCODE_LALT: return Key::LeftAlt;
    case SDL_SCANCODE_RALT: return Key::RightAlt;
    default: return Key::None;
    }
}

// Window points from the top left are screen pixels from the bottom left. What the window shows above and below the picture is
// none of it.
Vec2 Pixel(float x, float y) {
    int width = 1, height = 1;
    SDL_GetWindowSize(Window::Handle(), &width, &height);
    const float scale = float(Screen::Width()) / float(std::max(width, 1));
    const int beside = Window::Height() - Steps::PictureHeight(Window::Width(), Window::Height()), above = beside - beside / 2;
    return {x * scale, float(Screen::Height() - 1 + above) - y * scale};
}
Vec2 Pixel(const SDL_TouchFingerEvent& finger) {
    return {finger.x * float(Screen::Width() - 1), (1 - finger.y) * float(Screen::Height() - 1)};
}

// The fingers of a real touch screen, by the system's number.
std::map<SDL_FingerID, int> fingers;

void TellKey(const SDL_KeyboardEvent& event) {
    bool down = event.type == SDL_KEYDOWN;
    Key key = KeyOf(event.keysym);
    if (key == Key::Return && (event.keysym.mod & KMOD_ALT) && !Device::IsPhone()) {
        if (down && !event.repeat) {
            bool full = !Screen::FullScreen();
            ScreenMode display = Screen::Display();
            Screen::SetWindow(full ? display.width : display.width * 3 / 4, full ? display.height : display.height * 3 / 4, full);
        }
        return;
    }
    Input::Feed::Press(key, down, event.repeat != 0);
}

std::optional<int> ButtonOf(int button) {
    switch (button) {
        case SDL_BUTTON_LEFT: return 0;
        case SDL_BUTTON_RIGHT: return 1;
        case SDL_BUTTON_MIDDLE: return 2;
        default: return {};
    }
}

bool InPicture(Vec2 at) { return at.y > -1 && at.y < float(Screen::Height()); }

// Beside the picture it points at nothing, but whoever holds a button goes on.
void TellMouse(Vec2 at, bool held, double time = Input::Feed::Now) {
    if (held || InPicture(at)) Input::Feed::MoveMouse(at, time);
    else Input::Feed::MouseLeaves();
}

void TellButton(const SDL_MouseButtonEvent& event, double time) {
    const Vec2 at = Pixel(float(event.x), float(event.y));
    const bool down = event.type == SDL_MOUSEBUTTONDOWN;
    if (down && !InPicture(at)) return;
    Input::Feed::MoveMouse(at, time);
    if (const auto button = ButtonOf(event.button)) Input::Feed::Button(*button, down, time);
    if (!down) TellMouse(at, SDL_GetMouseState(nullptr, nullptr) != 0, time);
}

// The window has another size or place: the mouse stands elsewhere in it without having moved.
bool mouseDisplaced = false;
void TellPlacedMouse() {
    if (!std::exchange(mouseDisplaced, false) || Device::IsPhone()) return;
    int x = 0, y = 0, left = 0, top = 0;
    const bool held = SDL_GetGlobalMouseState(&x, &y) != 0;
    SDL_GetWindowPosition(Window::Handle(), &left, &top);
    if (held || SDL_GetMouseFocus()) TellMouse(Pixel(float(x - left), float(y - top)), held);
    else Input::Feed::MouseLeaves();
}

// With an input method, the first keys of a text would wait in its own window instead of reaching the game.
void ComposeOnlyForTexts() {
    const bool wanted = Input::Feed::TextWanted();
    if (wanted != bool(SDL_IsTextInputActive())) wanted ? SDL_StartTextInput() : SDL_StopTextInput();
}

void Tell(const SDL_Event& event) {
    // The system's clock of the event, on that of the frame.
    double time = std::max(Time::Real() - double(SDL_GetTicks() - event.common.timestamp) / 1000, 0.0);
    switch (event.type) {
    case SDL_QUIT: Application::Quit(); break;
    case SDL_MOUSEMOTION: TellMouse(Pixel(float(event.motion.x), float(event.motion.y)), event.motion.state != 0, time); break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: TellButton(event.button, time); break;
    case SDL_MOUSEWHEEL: Input::Feed::Wheel(float(event.wheel.y)); break;  // turned already for those who scroll the other way
    case SDL_KEYDOWN:
    case SDL_KEYUP: TellKey(event.key); break;
    case SDL_TEXTINPUT: Input::Feed::Type(event.text.text); break;
    case SDL_FINGERDOWN: fingers[event.tfinger.fingerId] = Input::Feed::TouchBegin(Pixel(event.tfinger), time); break;
    case SDL_FINGERMOTION:
        if (auto found = fingers.find(event.tfinger.fingerId); found != fingers.end()) Input::Feed::TouchMove(found->second, Pixel(event.tfinger), time);
        break;
    case SDL_FINGERUP:
        if (auto found = fingers.find(event.tfinger.fingerId); found != fingers.end()) {
            Input::Feed::TouchEnd(found->second, false, time);
            fingers.erase(found);
        }
        break;
    case SDL_WINDOWEVENT:
        switch (event.window.event) {
        case SDL_WINDOWEVENT_LEAVE: if (SDL_GetMouseState(nullptr, nullptr) == 0) Input::Feed::MouseLeaves(); break;
        case SDL_WINDOWEVENT_FOCUS_GAINED: Input::Feed::Focus(true); break;
        case SDL_WINDOWEVENT_MOVED:
        case SDL_WINDOWEVENT_SIZE_CHANGED: mouseDisplaced = true; break;
        case SDL_WINDOWEVENT_FOCUS_LOST: fingers.clear(); Input::Feed::Focus(false); break;
        }
        break;
    case SDL_APP_LOWMEMORY: Input::Feed::LowMemory(); break;
    }
}

// A minimised window may be restored or maximised, and the system tells each in its own way.
void TellMinimised() {
    static bool told = false;
    if (const bool minimised = Window::Minimised(); minimised != std::exchange(told, minimised)) Input::Feed::Pause(minimised);
}

} // namespace

void Steps::PumpEvents() {
    if (!Window::Handle()) return;
    // A finger on a touch screen is no mouse on a phone, and nothing else on a desktop.
    static DeviceForm hinted = DeviceForm(-1);
    if (hinted != Device::Profile().form) {
        hinted = Device::Profile().form;
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, Device::IsPhone() ? "0" : "1");
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    }
    TellPlacedMouse();  // a frame after its cause, when the screen has its new size
    ComposeOnlyForTexts();
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        bool finger = event.type == SDL_FINGERDOWN || event.type == SDL_FINGERUP || event.type == SDL_FINGERMOTION;
        if (!finger || Device::IsPhone()) Tell(event);
    }
    TellMinimised();
}

} // namespace Engine
