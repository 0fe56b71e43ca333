/*
 * Picks the scene object for a picture number and gathers the drawings that scenes are built from.
 * The first Load copies textures from two folders into pixel buffers, under their file names, and
 * every later call answers the same set. A number or name that is unknown throws instead of giving
 * an empty result.
 */
#include "story/canvas/StoryScene.h"

#include "engine/core/Assets.h"
#include "engine/picture/Texture.h"
#include "story/pictures/StoryHomeward.h"
#include "story/pictures/StoryMorning.h"
#include "story/pictures/StoryNight.h"
#include "story/pictures/StorySpace.h"
#include "story/pictures/TitleMorningScene.h"

#include <cstring>
#include <stdexcept>

namespace Marrowvane {

std::unique_ptr<StoryScene> StoryScene::Create(int picture) {
    switch (picture) {
        case 0: return std::make_unique<TitleMorningScene>();
        case 1: return std::make_unique<StoryNight>();
        case 2: return std::make_unique<StorySpace>();
        case 3: return std::make_unique<StoryHomeward>();
        case 4: return std::make_unique<StoryMorning>();
        default: throw std::out_of_range("picture");
    }
}

const StoryArtSet& StoryArtSet::Load() {
    static const StoryArtSet set = [] {
        StoryArtSet read;
        // Fruit is read second and Add overwrites, so a fruit file replaces a story drawing of the
        // same name.
        for (const std::string folder : {"Art/Story", "Art/Fruit"})
            for (const std::string& name : Assets::List(folder, ".png")) read.Add(name, Assets::Load<Texture>(folder + "/" + name));
        if (read.pictures.empty()) Log::Error("[Story] Art/Story가 비어 있다 — 이야기 그림을 못 짓는다.");
        return read;
    }();
    return set;
}

void StoryArtSet::Add(const std::string& name, const Texture* texture) {
    if (!texture) return;
    Px picture(texture->Width(), texture->Height());
    // Rows are copied in reverse, four bytes a pixel: in a picture 216 high, row 0 takes the
    // texture's row 215.
    for (int y = 0; y < picture.H; ++y)
        std::memcpy(&picture.D[picture.At(0, y)], &texture->Pixels()[std::size_t(picture.H - 1 - y) * std::size_t(picture.W)], std::size_t(picture.W) * 4);
    pictures.insert_or_assign(name, std::move(picture));
}

const Px& StoryArtSet::Get(std::string_view name) const {
    const auto found = pictures.find(name);
    if (found == pictures.end()) throw std::out_of_range("[Story] StoryArtSet에 그림이 없다: " + std::string(name));
    return found->second;
}

} // namespace Marrowvane
