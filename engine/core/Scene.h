#pragma once
// Scenes, and how the program starts and ends.

#include "engine/core/Event.h"
#include "engine/core/Node.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace Engine {

class Scene final : public Object {
public:
    bool Loaded() const { return loaded; }
    std::span<Node* const> Roots() const { return roots; }

private:
    friend struct Lifecycle;
    friend struct SceneLoader;
    friend class Node;
    explicit Scene(std::string name) { this->name = std::move(name); }
    std::vector<Node*> roots;
    bool open = true;  // false while it is built: nothing is called yet
    bool loaded = false;
};

namespace Scenes {

// Names a scene and the function that builds its nodes. The first one defined is number 0.
void Define(std::string name, std::function<void()> build);
bool Has(std::string_view name);
Scene* Active();  // before the first load an empty one without a name
Scene& Kept();    // holds the nodes that survive loads
// Returns at once; the load takes place between two frames. An unknown name is logged and answers false.
bool Load(std::string_view name);
bool Load(int number);
void Reload();

// A load that lets some frames pass first, so that a curtain can close.
struct Pending { bool done = false, failed = false; };
std::shared_ptr<const Pending> LoadAsync(std::string_view name);

extern Event<Scene*> OnLoaded;                // all of it is created and enabled, nothing started
extern Event<Scene*, Scene*> OnActiveChanged;  // before, now

} // namespace Scenes

// The program's own life.
namespace Application {

// Called once in a process and in order of their registration: resets of static state (tests call them again),
// hooks before the first scene, hooks after the first scene was loaded.
void OnFreshStart(void (*reset)());
void BeforeFirstScene(void (*hook)());
void AfterFirstScene(void (*hook)());

// Ends the program after this frame: all components hear it, then the scene is taken down.
void Quit();
bool IsQuitting();
extern Event<> OnQuitting;   // on the main thread, after the components
extern Event<bool> OnPaused;
extern Event<bool> OnFocused;
extern Event<> OnLowMemory;
bool HasFocus();

// What the device says; the components hear it first, then the events.
void TellPaused(bool paused);
void TellFocused(bool focused);
void TellLowMemory();
// Runs the end: after Quit the frame does it, and then the program may stop.
void Finish();
bool HasFinished();

const std::string& Version();
const std::vector<std::string>& Arguments();  // the command line, whole and in order
void SetArguments(std::vector<std::string> arguments);

} // namespace Application
} // namespace Engine
