#pragma once
#include "engine/core/Scene.h"

namespace Engine {

// Replaces scenes between two frames.
struct SceneLoader {
    static void Advance();  // carries out a load whose time has come
    static void CloseAll();
    static void Restart();
    static Scene* Make(std::string name);

private:
    static bool Replace(const std::string& name);
};

namespace Application {
void RunHooksBeforeFirstScene();
void RunHooksAfterFirstScene();
void Restart();
} // namespace Application

} // namespace Engine
