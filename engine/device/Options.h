#pragma once
// The command line. Two dashes lead the engine's options, one dash the game's own switches, which the game reads itself.

#include <string>
#include <string_view>
#include <vector>

namespace Engine::Options {

// What came of reading them. When the program should stop, `text` says why, and `status` is what it ends with.
struct Outcome { bool stop = false; int status = 0; std::string text; };

// How the program was called, for texts that name it.
void CallItself(std::string name);

// Reads the arguments (without the program's name) and sets the device profile by them.
Outcome Read(const std::vector<std::string>& arguments);

// For the other parts of the engine; empty when not given.
const std::string& Script();  // the file of a scripted run
const std::string& Data();    // the folder of saves and preferences

// The switches that the game knows, for the help and to refuse unknown ones. Without any, every switch passes.
struct Switch { std::string_view name, value, help; };
void KnowSwitches(std::vector<Switch> switches);

// A tool that the game brings along and that runs in its place: "--simulate 3h". It answers the program's status, or −1
// when it can't make sense of the value.
struct Tool { std::string_view name, value, help, wanted; int (*run)(std::string_view value); };
void Offer(Tool tool);
bool ToolChosen();
int RunTool();

// A device profile's setting by its option's name, as scripts write it: "screen", "2400x1080". Empty, or what is wrong.
std::string Set(std::string_view option, std::string_view value);

} // namespace Engine::Options
