#pragma once
// Scripted runs: the same program without a display, a sound card or a clock, led by a text with one command a line:
//
//     screen 2400 1080
//     scene SampleScene
//     wait 2.5
//     click "Continue"
//     expect "Level 1"
//
// With "-" in place of a file the lines come from the standard input and are answered one by one.
//
// Each part of the engine adds the commands that it can carry out.

#include "engine/core/Records.h"

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Engine::Script {

// Why a line didn't work; thrown by commands.
struct Failure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// The words behind a command. What is asked for and isn't there, or isn't a number, fails the line.
class Arguments {
public:
    explicit Arguments(std::vector<std::string> words) : words(std::move(words)) {}
    int Count() const { return int(words.size()); }
    const std::string& Text(int index) const;
    double Number(int index) const;
private:
    std::vector<std::string> words;
};

enum class When {
    BeforeStart,  // a setting that the program starts with
    Running,      // the first of these starts it
    Always,
};
// `usage` names the arguments, as in "X Y"; optional ones stand in brackets.
void Add(std::string name, std::string usage, When when, std::function<void(const Arguments&)> act);

// Adds something to what the command "state" writes: a value behind a key of its own.
void AddState(std::string key, std::function<void(JsonWriter&)> write);

// Lets time pass, at 60 steps a second. At least one step.
void Wait(double seconds);
constexpr double StepSeconds = 1.0 / 60;

// Whether this is a scripted run at all: nothing waits for a clock then, and nothing is shown.
bool Running();

// Carries out all lines up to the first that doesn't work, says which one that was, and answers the program's status.
// Without a folder for its data it begins with an empty one that goes with it.
int Run(const std::string& file, const std::string& data = {});

} // namespace Engine::Script
