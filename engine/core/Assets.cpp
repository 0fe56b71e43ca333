/*
 * Turns asset paths into files, texts and shared objects. Find checks that a path stays below the
 * root before it touches the disk, and LoadText builds on it. LoadObject looks among the loaded
 * objects first and otherwise calls the loader registered for the type; without one it gives none.
 */
#include "engine/core/Assets.h"

#include "engine/core/AssetFolder.h"
#include "engine/core/Files.h"
#include "engine/core/Text.h"
#include "engine/core/Unloading.h"

#include <algorithm>
#include <map>
#include <unordered_map>

namespace Engine::Assets {

Event<> OnUnload;

namespace {

std::map<std::string, Loader, std::less<>> loaders;

std::unordered_map<std::string, Ref<Object>> loaded;  // by type and path

// Only names below the folder: no way up, no other root, no hidden tricks with empty parts.
bool StaysInside(std::string_view path) {
    if (path.empty() || path.find('\\') != path.npos || path.find('\0') != path.npos || path.find(':') != path.npos) return false;
    const auto parts = Text::Split(path, '/');
    return std::none_of(parts.begin(), parts.end(), [](std::string_view part) { return part.empty() || part == "." || part == ".."; });
}

} // namespace

const std::string& Root() {
    static const std::string root = AssetFolder::Find();
    return root;
}

std::string Find(std::string_view path, std::initializer_list<const char*> extensions) {
    if (!StaysInside(path)) {
        if (!path.empty()) Log::Warning("[Assets] refused: {}", path);
        return {};
    }
    // The order of the extensions decides: LoadText takes path.json even when path.txt exists too.
    for (const char* extension : extensions) {
        std::string file = Root() + "/" + std::string(path) + extension;
        if (Files::Exists(file)) return file;
    }
    return {};
}

std::optional<std::string> LoadText(std::string_view path) {
    const std::string file = Find(path, {".json", ".txt"});
    std::string text;
    if (file.empty()) return std::nullopt;
    if (const auto read = Files::Read(file, text); !read) {
        Log::Error("[Assets] {}", read.error);
        return std::nullopt;
    }
    return text;
}

std::vector<std::string> List(std::string_view folder, std::string_view extension) {
    if (!StaysInside(folder)) return {};
    auto names = Files::List(Root() + "/" + std::string(folder), {}, extension);
    // "strawberry.png" with ".png" keeps 14 − 4 = 10 characters. Files::List must give only names
    // that end in the extension, as a shorter one would make the subtraction wrap.
    for (std::string& name : names) name.resize(name.size() - extension.size());
    return names;
}

void RegisterLoader(std::string_view type, Loader loader) { loaders.insert_or_assign(std::string(type), loader); }

Object* LoadObject(std::string_view type, std::string_view path) {
    const std::string key = std::string(type) + ":" + std::string(path);
    // An entry whose object is gone counts as unknown; it is loaded again and replaced below.
    if (const auto known = loaded.find(key); known != loaded.end() && known->second) return known->second;
    const auto loader = loaders.find(type);
    if (loader == loaders.end() || !StaysInside(path)) return nullptr;
    Object* object = loader->second(std::string(path));
    // A failure isn't remembered, so the next call asks the loader again.
    if (!object) return nullptr;
    // Without a slash rfind gives npos, and npos + 1 is 0: the whole path becomes the name.
    if (object->name.empty()) object->name = path.substr(path.rfind('/') + 1);
    loaded[key] = object;
    return object;
}

void UnloadUnused() {
    std::erase_if(loaded, [](const auto& entry) { return !entry.second; });
    OnUnload();
}

} // namespace Engine::Assets
