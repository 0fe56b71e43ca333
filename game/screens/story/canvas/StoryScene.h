#pragma once
#include "story/canvas/Cv.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace Engine { class Texture; }

namespace Marrowvane {

// The drawings that the story's pictures are put together from, by name. They are only read: whoever changes one copies it.
class StoryArtSet {
public:
    static const StoryArtSet& Load();  // main thread; reads them once
    const Px& Get(std::string_view name) const;  // throws when there is none

private:
    void Add(const std::string& name, const Texture* texture);

    std::map<std::string, Px, std::less<>> pictures;
};

// A living picture of the story, 384 × 216. What is costly is made once, by a worker; then it is drawn for any moment.
class StoryScene {
public:
    static constexpr int OutW = 384, OutH = 216;
    static std::unique_ptr<StoryScene> Create(int picture);  // throws for a number that isn't one

    virtual ~StoryScene() = default;
    virtual void Build(const StoryArtSet& art) = 0;
    virtual void Render(Px& frame, double t) = 0;  // overwrites all of it

    // How the picture goes on beside it, for wide screens. It stands still, and is there once the picture is built.
    struct Sides { Px left, right; };
    virtual const Sides* Beside() const { return nullptr; }
};

} // namespace Marrowvane
