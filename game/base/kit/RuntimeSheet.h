#pragma once

#include "engine/picture/Sprite.h"
#include "Engine.h"

#include <span>
#include <string>
#include <vector>

namespace Marrowvane {

// Collects painted blocks of pixels on shared pages.
class RuntimeSheet {
public:
    static constexpr int Pad = 1;
    RuntimeSheet(std::string name, int size) : name(std::move(name)), size(size) {}
    static RuntimeSheet& Garden();

    // Pixels with the bottom row first.
    Sprite* Add(std::span<const Color32> src, int w, int h, Vec2 pivot, float pixelsPerUnit, std::string spriteName);

private:
    struct Page { Ref<Texture> tex; int x = 0, y = 0, rowH = 0; };
    Texture* NewTexture(int w, int h);
    std::string name;
    int size;
    std::vector<Page> pages;
};

} // namespace Marrowvane
