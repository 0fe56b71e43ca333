#pragma once
// What the game loads by path: "Art/Fruit/strawberry", without an extension and below assets/.
// A missing asset is none and no error. A path that would leave the folder is refused.

#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Records.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine::Assets {

// The text of "path.json" or "path.txt"; none when missing.
std::optional<std::string> LoadText(std::string_view path);
// A table or any other record. False when missing or broken; a broken one is logged with its reason.
template <class T> bool LoadRecord(std::string_view path, T& record) {
    auto text = LoadText(path);
    if (!text) return false;
    std::string error;
    if (ReadRecord(*text, record, error)) return true;
    Log::Error("[Assets] {}: {}", path, error);
    return false;
}

// Textures, sprites, clips, materials …: loaded once and shared. Each type registers how it is loaded.
template <class T> T* Load(std::string_view path);
// Names (without folder and extension) of what a folder holds with this extension, sorted.
std::vector<std::string> List(std::string_view folder, std::string_view extension);
// Memory is short: what can be read or sent again, and isn't in use, goes until somebody needs it. The assets themselves stay.
void UnloadUnused();

// How a type is loaded; called once for each type by the part of the engine that knows it.
using Loader = Object* (*)(const std::string& path);  // none when missing
void RegisterLoader(std::string_view type, Loader loader);
Object* LoadObject(std::string_view type, std::string_view path);

// The file behind a path with one of the extensions, or empty. Refuses "..", absolute paths and other roots.
std::string Find(std::string_view path, std::initializer_list<const char*> extensions);
// Where assets/ lies.
const std::string& Root();

template <class T> T* Load(std::string_view path) { return static_cast<T*>(LoadObject(T::AssetType, path)); }

} // namespace Engine::Assets
