#pragma once
// The program's window and its drawing context; there is one at most. engine/device polls the events of SDL and asks
// here for everything about the window; what becomes of a resized or minimised one follows by itself.

#include <string>

struct SDL_Window;

namespace Engine::Window {

// Opens the window, or with `hidden` a context without any display. Empty when it worked, else a plain sentence that
// says what is missing; the program then has no picture.
std::string Open(const std::string& title, int width, int height, bool fullScreen, bool hidden = false);
void Close();
bool IsOpen();         // also hidden
SDL_Window* Handle();  // none in runs without a display

// What can be drawn on, in real pixels.
int Width();
int Height();
bool Minimised();
void Resize(int width, int height, bool fullScreen);
bool FullScreen();

// Brings the finished picture to the screen, if there is a new one, and waits as vertical sync and the cap ask.
void Show(bool drawn);
bool Uncovered();  // the system has lost what was shown: an old picture counts as new
void SetVerticalSync(bool on);
void SetFrameCap(int framesASecond);  // −1: none

} // namespace Engine::Window
