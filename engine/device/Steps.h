#pragma once
// What the device does at the start of a frame, in this order. Only engine/device uses it.

namespace Engine::Steps {

// The system's events become reports of the player, or changes of the screen.
void PumpEvents();
// The screen's size and what was asked of the window take effect, and everybody hears it.
void TakeScreen();
// How much of a window's height the picture fills. A desktop's is never narrower than 5:4.
int PictureHeight(int width, int height);
enum class Notice { Focus, Pause, LowMemory };
void TakeNotices(void (*tell)(Notice notice, bool on));
void TakeInput();

// The lines of a scripted run that the device carries out.
void AddCommands();

} // namespace Engine::Steps
