#pragma once

#include "engine/core/Assets.h"

namespace Engine {

// A picture or a sound that a table names. It is loaded when it is first asked for, so a table costs nothing to read.
template <class T> class LazyAsset {
public:
    LazyAsset() = default;
    explicit LazyAsset(std::string path) : path(std::move(path)) {}
    LazyAsset& operator=(T* given) {
        asset = given;
        path.clear();
        return *this;
    }

    T* Get() const {
        T* found = asset;
        if (found || path.empty()) return found;
        found = Assets::Load<T>(path);
        if (!found) path.clear();  // missing: nobody looks again
        asset = found;
        return found;
    }
    operator T*() const { return Get(); }
    T* operator->() const { return Get(); }

private:
    mutable std::string path;
    mutable Ref<T> asset;
};

} // namespace Engine
