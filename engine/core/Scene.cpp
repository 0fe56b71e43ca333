/*
 * Keeps the list of scenes that can be built and swaps the active one. Load and LoadAsync just
 * record a request; SceneLoader::Advance carries it out later through Replace, so the caller's
 * scene isn't torn down under it. There is one request at a time, and a newer one takes the place
 * of the older. The kept scene is left out of the swap and goes in CloseAll.
 */
#include "engine/core/Scene.h"

#include "engine/core/Lifecycle.h"
#include "engine/core/SceneLoader.h"
#include "engine/core/Time.h"

#include <algorithm>

namespace Engine {
namespace {

struct Definition {
    std::string name;
    std::function<void()> build;
};
// A scene's number is its position here, so defining a name again swaps the build function and
// keeps the number.
std::vector<Definition> definitions;

Ref<Scene> active, kept;

// The load that was asked for last.
struct Request {
    std::string name;  // empty: none
    int framesToPass = 0;
    std::shared_ptr<Scenes::Pending> pending;
} request;

bool firstSceneStood = false;

auto Named(std::string_view name) {
    return std::find_if(definitions.begin(), definitions.end(), [&](const Definition& d) { return d.name == name; });
}

void Ask(std::string_view name, int framesToPass, std::shared_ptr<Scenes::Pending> pending) {
    // Whoever waits for the older load learns that it won't happen.
    if (request.pending) request.pending->failed = true;
    request = {std::string(name), framesToPass, std::move(pending)};
}

} // namespace

namespace Scenes {

Event<Scene*> OnLoaded;
Event<Scene*, Scene*> OnActiveChanged;

void Define(std::string name, std::function<void()> build) {
    if (const auto known = Named(name); known != definitions.end()) known->build = std::move(build);
    else definitions.push_back({std::move(name), std::move(build)});
}

bool Has(std::string_view name) { return Named(name) != definitions.end(); }

Scene* Active() {
    if (!active) active = SceneLoader::Make("");
    return active;
}

Scene& Kept() {
    if (!kept) kept = SceneLoader::Make("Kept");
    return *kept;
}

bool Load(std::string_view name) {
    if (!Has(name)) {
        Log::Error("no scene is called \"{}\"", name);
        return false;
    }
    Ask(name, 0, nullptr);
    return true;
}

bool Load(int number) {
    if (number < 0 || std::size_t(number) >= definitions.size()) {
        Log::Error("there is no scene number {}", number);
        return false;
    }
    return Load(definitions[std::size_t(number)].name);
}

void Reload() { Load(Active()->name); }

// With 2 frames to pass, the third Advance does the load; a plain Load goes with the next one.
std::shared_ptr<const Pending> LoadAsync(std::string_view name) {
    auto pending = std::make_shared<Pending>();
    pending->failed = !Has(name);
    if (pending->failed) Log::Error("no scene is called \"{}\"", name);
    else Ask(name, 2, pending);
    return pending;
}

} // namespace Scenes

Scene* SceneLoader::Make(std::string name) {
    Scene* scene = new Scene(std::move(name));
    scene->loaded = true;
    return scene;
}

void SceneLoader::Advance() {
    if (request.name.empty() || request.framesToPass-- > 0) return;
    // Emptied before Replace, so that a load asked for while the scene is built stays for the next
    // Advance.
    const Request now = std::exchange(request, {});
    const bool worked = Replace(now.name);
    if (now.pending) (worked ? now.pending->done : now.pending->failed) = true;
}

bool SceneLoader::Replace(const std::string& name) {
    if (!firstSceneStood) Application::RunHooksBeforeFirstScene();

    Scene* before = Scenes::Active();
    Lifecycle::Close(*before);
    Objects::TakeDown();

    Scene* scene = new Scene(name);
    scene->open = false;
    // Set before building, so that Scenes::Active() already gives the new scene to the build
    // function.
    active = scene;
    bool built = false;
    Lifecycle::Guard([&] {
        // Not checked for a miss: names are tested when asked for, and definitions are not
        // removed.
        Named(name)->build();
        built = true;
    });
    // Runs after a failed build too: the scene stays active with what was made so far, and the
    // result is false.
    Lifecycle::Open(*scene);
    scene->loaded = true;
    Time::SceneLoaded();

    Scenes::OnActiveChanged(before, scene);
    // Only now, because the listeners of OnActiveChanged still receive the old scene.
    Destroy(before);
    Scenes::OnLoaded(scene);
    if (!std::exchange(firstSceneStood, true)) Application::RunHooksAfterFirstScene();
    return built;
}

void SceneLoader::CloseAll() {
    // Tests active directly, since Scenes::Active() would make a new scene.
    if (active) Lifecycle::Close(*active);
    if (kept) Lifecycle::Close(*kept);
    Destroy(active);
    Destroy(kept);
    Objects::TakeDown();
}

void SceneLoader::Restart() {
    CloseAll();
    // Comes after CloseAll, so a load asked for during the closing is dropped as well.
    request = {};
    firstSceneStood = false;
}

} // namespace Engine
