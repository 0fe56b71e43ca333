/*
 * Plays the program from text commands, with time moving in fixed steps and only when a command
 * asks for it. Words splits a line, Read checks it against the table of commands, and Carry starts
 * the game if needed and acts. A file is checked as a whole before its first line is carried out,
 * while standard input is taken line by line. Errors travel as exceptions: Converse answers a
 * Failure and goes on, whereas Run reports what reaches it and ends with status 1.
 */
#include "engine/script/Script.h"

#include "engine/core/Files.h"
#include "engine/core/Frame.h"
#include "engine/core/Jobs.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <iostream>
#include <map>
#include <optional>

#include <fmt/format.h>

namespace Engine::Script {
namespace {

constexpr std::int64_t FirstMorning = 639'079'524'000'000'000;  // 2026-03-01 09:00, when every run begins

struct Command {
    std::string usage;
    When when;
    std::function<void(const Arguments&)> act;
    int least = 0, most = 0;  // arguments
};

struct State {
    std::string key;
    std::function<void(JsonWriter&)> write;
};

// The pointer leads into the table of commands, a std::map, whose entries stay where they are when
// others are added.
struct Line {
    int number;
    const Command* command;
    Arguments arguments;
};

std::map<std::string, Command, std::less<>>& Commands();
std::vector<State>& States();

// `started` also tells Run whether there is a game to finish. An empty firstScene stands for scene
// 0.
bool running = false, started = false;
std::string firstScene;

// --- Reading ---

// Words, or texts in quotation marks, up to the end or a "#" that begins a word.
std::vector<std::string> Words(std::string_view line) {
    std::vector<std::string> words;
    for (std::size_t i = 0; i < line.size();) {
        if (line[i] == ' ' || line[i] == '\t' || line[i] == '\r') {
            ++i;
            continue;
        }
        // Only at the beginning of a word: a#b stays one word.
        if (line[i] == '#') break;
        const bool quoted = line[i] == '"';
        const std::size_t from = i + quoted;
        // Without a closing mark `find` gives npos, which the next line reports; a bare word is
        // cut at the end of the line instead. A pair of marks with nothing between them gives an
        // empty word.
        const std::size_t end = quoted ? line.find('"', from) : std::min(line.find_first_of(" \t\r", from), line.size());
        if (end == line.npos) throw Failure("the quotation mark is never closed");
        words.emplace_back(line.substr(from, end - from));
        i = end + quoted;
    }
    return words;
}

// Needs at least one word, so callers skip empty lines and comments first.
Line Read(std::vector<std::string> words, int number) {
    const auto found = Commands().find(words[0]);
    if (found == Commands().end()) throw Failure("there is no command \"" + words[0] + "\"");
    const Command& command = found->second;
    words.erase(words.begin());
    if (int(words.size()) < command.least || int(words.size()) > command.most) throw Failure("write: " + found->first + " " + command.usage);
    return {number, &command, Arguments(std::move(words))};
}

// --- Running ---

void Start() {
    if (started) return;
    if (!Files::ClaimDataFolder()) throw Failure("another game is using " + Files::DataFolder());
    // Set once the folder is claimed and before the scene is loaded, so that Run still finishes
    // the game if loading fails.
    started = true;
    Frame::Restart();
    const bool known = firstScene.empty() ? Scenes::Load(0) : Scenes::Load(firstScene);
    if (!known) throw Failure("the first scene can't be loaded");
    Wait(0);
}

void LoadScene(const Arguments& arguments) {
    const std::string& name = arguments.Text(0);
    // Checked before anything changes, so that a wrong name doesn't start the game.
    if (!Scenes::Has(name)) throw Failure("there is no scene \"" + name + "\"");
    if (!started) {
        // Start loads this scene directly. Carry doesn't call Start for this command, or scene 0
        // would be loaded first.
        firstScene = name;
        return Start();
    }
    Scenes::Load(name);
    Wait(0);
}

void WriteState(const Arguments& arguments) {
    std::string text;
    JsonWriter writer(text, true);
    writer.BeginObject();
    for (const State& state : States()) {
        writer.Key(state.key);
        // The key is already written, so each state has to write exactly one value.
        state.write(writer);
    }
    writer.EndObject();
    if (const auto written = Files::Replace(arguments.Text(0), text, Files::Safety::Quick); !written) throw Failure(written.error);
}

std::map<std::string, Command, std::less<>>& Commands() {
    // Made at the first call, so that commands can be added whatever the order in which static
    // objects are set up.
    static auto& commands = *new std::map<std::string, Command, std::less<>>;
    return commands;
}

std::vector<State>& States() {
    // Scenes::Active() can be read without a check because "state" is a running command, and Carry
    // has loaded a scene by then.
    static auto& states = *new std::vector<State>{
        {"frame", [](JsonWriter& writer) { writer.Value(Time::Frame()); }},
        {"scene", [](JsonWriter& writer) { writer.Value(std::string_view(Scenes::Active()->name)); }},
        {"time", [](JsonWriter& writer) { writer.Value(Time::Real()); }},
    };
    return states;
}

void AddOwnCommands() {
    Add("data", "DIR", When::BeforeStart, [](const Arguments& a) { Files::SetDataFolder(Files::FullPath(a.Text(0))); });
    // The number is read as a double: whole ones are exact up to 2^53, and a fraction is cut off,
    // so 7.9 seeds with 7.
    Add("seed", "N", When::BeforeStart, [](const Arguments& a) { Random::Seed(std::uint64_t(a.Number(0))); });
    Add("scene", "NAME", When::Always, LoadScene);  // starts it with this one, or changes to it
    Add("wait", "SECONDS", When::Running, [](const Arguments& a) { Wait(a.Number(0)); });
    Add("pause", "", When::Running, [](const Arguments&) { Application::TellPaused(true); });
    Add("resume", "", When::Running, [](const Arguments&) { Application::TellPaused(false); });
    Add("quit", "", When::Running, [](const Arguments&) { Application::Quit(); Wait(0); });
    Add("state", "NAME.json", When::Running, WriteState);
}

void Carry(const Line& line) {
    // Starting comes before the checks, so that the last one also notices a program that ended in
    // its first frame.
    if (line.command->when == When::Running) Start();
    if (started && line.command->when == When::BeforeStart) throw Failure("this has to stand before the first scene");
    if (started && Application::HasFinished()) throw Failure("the program has ended");
    line.command->act(line.arguments);
}

} // namespace

const std::string& Arguments::Text(int index) const {
    if (index < 0 || index >= Count()) throw Failure("something is missing at the end");
    return words[std::size_t(index)];
}

double Arguments::Number(int index) const {
    const std::string& text = Text(index);
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole word has to be a number, so "2.5s" fails. "inf" and "nan" are read without an
    // error and are turned away by isfinite.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number)) throw Failure("\"" + text + "\" is no number");
    return number;
}

void Add(std::string name, std::string usage, When when, std::function<void(const Arguments&)> act) {
    // `usage` is copied and not moved, because the loop below still splits it.
    Command command{usage, when, std::move(act)};
    // "X Y [Z]" gives at least 2 and at most 3. Each optional argument needs brackets of its own
    // without a space inside: in "[X Y]" the second word would count as required.
    for (const std::string_view word : Text::Split(usage, ' ')) {
        command.most += !word.empty();
        command.least += !word.empty() && word[0] != '[';
    }
    // A name that is already there gets the new command, so Run can add its own ones every time.
    Commands().insert_or_assign(std::move(name), std::move(command));
}

void AddState(std::string key, std::function<void(JsonWriter&)> write) {
    std::erase_if(States(), [&](const State& state) { return state.key == key; });
    States().push_back({std::move(key), std::move(write)});
}

void Wait(double seconds) {
    // 2.5 seconds are 150 steps; 0, a negative time or anything below half a step still gives one.
    const int steps = std::max(1, int(std::lround(seconds / StepSeconds)));
    for (int i = 0; i < steps && !Application::HasFinished(); ++i) Frame::Step(StepSeconds);
}

bool Running() { return running; }

// Each line is carried out as it comes, and answered, so that a program can play by what it sees.
static void Converse() {
    // The end is tested first, so that a finished program doesn't wait for another line.
    for (std::string line; !Application::HasFinished() && std::getline(std::cin, line);) {
        try {
            // An empty line is answered with "ok" too, so there is one answer for each line that
            // is dealt with.
            if (auto words = Words(line); !words.empty()) Carry(Read(std::move(words), 0));
            fmt::print("ok\n");
        } catch (const Failure& failure) {
            fmt::print("{}\n", failure.what());
        }
        // Output into a pipe is held back in a buffer, and the other side would wait for its
        // answer.
        std::fflush(stdout);
    }
}

static void CarryFile(const std::string& file, int& number) {
    std::string text;
    if (const auto read = Files::Read(file, text); !read) throw Failure(read.error);
    std::vector<Line> lines;
    for (const std::string_view line : Text::Split(text, '\n')) {
        // `number` belongs to Run, which puts it into the message when a line throws.
        ++number;
        if (auto words = Words(line); !words.empty()) lines.push_back(Read(std::move(words), number));
    }
    for (const Line& line : lines) {
        number = line.number;
        Carry(line);
    }
    // What fails after the last line, such as the Start in Run, is then not blamed on that line.
    number = 0;
}

int Run(const std::string& file, const std::string& data) {
    running = true;
    started = false;
    firstScene.clear();
    AddOwnCommands();

    // The same every time: chance, calendar, and when a task beside the game is done.
    Random::Seed(1);
    Time::FollowFrames(FirstMorning);
    Jobs::SetTasksAtOnce(true);
    // Lives until Run returns, and so until after Application::Finish().
    std::optional<Files::OwnData> own;
    if (data.empty()) own.emplace();
    else Files::SetDataFolder(Files::FullPath(data));

    int number = 0, status = 0;
    try {
        if (file == "-") Converse();
        else CarryFile(file, number);
        // Starts the game even if no line did so; otherwise it returns at once.
        Start();
    } catch (const std::exception& failure) {
        fmt::print(stderr, "{}:{}: {}\n", file, number, failure.what());
        status = 1;
    }
    if (started) Application::Finish();
    Time::FollowFrames(0);
    Jobs::SetTasksAtOnce(false);
    running = false;
    return status;
}

} // namespace Engine::Script
