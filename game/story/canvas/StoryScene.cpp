/*
 * Makes the scene for a picture's number and keeps the set of story art that scenes are built
 * from. The first Load reads each PNG of the folder into memory, and later calls return the same
 * set, so references from Get stay valid while the program runs. An unknown number or name throws,
 * while an empty folder is only logged.
 */
#include "game/story/canvas/StoryScene.h"

#include "engine/core/Assets.h"
#include "engine/picture/Texture.h"
#include "game/story/pictures/TitleMorningScene.h"

#include <cstring>
#include <stdexcept>

namespace Marrowvane {

std::unique_ptr<StoryScene> StoryScene::Create(int picture) {
    if (picture == 0) return std::make_unique<TitleMorningScene>();
    throw std::out_of_range("picture");
}

const StoryArtSet& StoryArtSet::Load() {
    static const StoryArtSet set = [] {
        constexpr const char* folder = "Art/Story";
        StoryArtSet read;
        for (const std::string& name : Assets::List(folder, ".png")) {
            const auto* texture = Assets::Load<Texture>(std::string(folder) + "/" + name);
            // A picture that can't be loaded is left out, and shows up only when Get throws for
            // its name.
            if (!texture) continue;
            Px picture(texture->Width(), texture->Height());
            // The texture's rows come in the opposite order: in a picture 4 high, row 0 is copied
            // from row 3. Each pixel takes 4 bytes.
            for (int y = 0; y < picture.H; ++y)
                std::memcpy(&picture.D[picture.At(0, y)], &texture->Pixels()[std::size_t(picture.H - 1 - y) * std::size_t(picture.W)], std::size_t(picture.W) * 4);
            read.pictures.emplace(name, std::move(picture));
        }
        if (read.pictures.empty()) Log::Error("[Story] {}가 비어 있다 — 이야기 그림을 못 짓는다.", folder);
        return read;
    }();
    return set;
}

const Px& StoryArtSet::Get(std::string_view name) const {
    const auto found = pictures.find(name);
    if (found == pictures.end()) throw std::out_of_range("[Story] StoryArtSet에 그림이 없다: " + std::string(name));
    return found->second;
}

} // namespace Marrowvane
