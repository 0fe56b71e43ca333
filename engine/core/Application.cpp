/*
 * Keeps the program's run state and carries its restart, pause, focus and end to hooks, components
 * and listeners. Hooks are gathered in three lists and run in the order they were added. Quit only
 * raises a flag; the telling, closing and writing happen in Finish. Components hear of pause,
 * focus and end before the events' listeners do.
 */
#include "engine/core/Fresh.h"
#include "engine/core/Jobs.h"
#include "engine/core/Lifecycle.h"
#include "engine/core/Preferences.h"
#include "engine/core/SceneLoader.h"

namespace Engine::Application {
namespace {

using Hooks = std::vector<void (*)()>;
Hooks freshStart, beforeFirstScene, afterFirstScene;

void Run(const Hooks& hooks) {
    for (const auto hook : hooks) Lifecycle::Guard(hook);
}

struct State {
    bool quitting = false, finished = false, focused = true;
} state;

std::vector<std::string> arguments;

} // namespace

Event<> OnQuitting, OnLowMemory;
Event<bool> OnPaused, OnFocused;

void OnFreshStart(void (*reset)()) { freshStart.push_back(reset); }
void BeforeFirstScene(void (*hook)()) { beforeFirstScene.push_back(hook); }
void AfterFirstScene(void (*hook)()) { afterFirstScene.push_back(hook); }
void RunHooksBeforeFirstScene() { Run(beforeFirstScene); }
void RunHooksAfterFirstScene() { Run(afterFirstScene); }

// Hooks and arguments outlive a restart. The hooks run last, so they find fresh values and
// reloaded preferences.
void Restart() {
    state = {};
    AnyFresh::ResetAll();
    Preferences::Reload();
    Run(freshStart);
}

void Quit() { state.quitting = true; }
bool IsQuitting() { return state.quitting; }
bool HasFinished() { return state.finished; }

void Finish() {
    // Lets a second call, even one from a Quitting callback, return at once.
    if (std::exchange(state.finished, true)) return;
    state.quitting = true;
    Lifecycle::Tell(Hears::Quitting, [](Component& component) { component.Quitting(); });
    OnQuitting();
    SceneLoader::CloseAll();
    // Comes after the scenes are closed, so that what changes until then still gets in.
    Preferences::Write();
    Jobs::FinishAll();
}

void TellPaused(bool paused) {
    if (paused) Lifecycle::Tell(Hears::Paused, [](Component& component) { component.Paused(true); });
    else Lifecycle::Tell(Hears::Paused, [](Component& component) { component.Paused(false); });
    OnPaused(paused);
}

void TellFocused(bool focused) {
    if (state.focused == focused) return;
    // Set before the telling, so that HasFocus already agrees inside the callbacks.
    state.focused = focused;
    if (focused) Lifecycle::Tell(Hears::Focused, [](Component& component) { component.Focused(true); });
    else Lifecycle::Tell(Hears::Focused, [](Component& component) { component.Focused(false); });
    OnFocused(focused);
}

void TellLowMemory() { OnLowMemory(); }
bool HasFocus() { return state.focused; }

const std::string& Version() {
    static const std::string version = "1.0.0";
    return version;
}

const std::vector<std::string>& Arguments() { return arguments; }
void SetArguments(std::vector<std::string> all) { arguments = std::move(all); }

} // namespace Engine::Application
