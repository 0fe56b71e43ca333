#include "story/ending/EndingCreditsArt.h"

#include "engine/core/Assets.h"
#include "kit/UiSfx.h"
#include "title/waves/HeapedFruit.h"

namespace Marrowvane {

const EndingCreditsArt& EndingCreditsArt::Load() {
    static EndingCreditsArt art;
    const auto load = [](const char* name) { return Assets::Load<Texture>(std::string("Art/Ending/") + name); };
    if (art.runSheet) return art;
    art.titleParts = {Assets::Load<Sprite>("Art/Ending/title_1"), Assets::Load<Sprite>("Art/Ending/title_fruit"), Assets::Load<Sprite>("Art/Ending/title_2")};
    art.runSheet = load("run");
    art.basket = load("basket");
    art.sign = load("sign");
    art.exclaim = load("exclaim");
    art.sweat = load("sweat");
    art.fruits.clear();
    for (const char* fruit : HeapedFruit)
        art.fruits.emplace_back(Assets::Load<Texture>(std::string("Art/Fruit/") + fruit));

    constexpr const char* clips[] = {"alert", "pop", "jump", "knock", "land", "catch", "sign", "wobble_start", "wobble", "topple", "scatter", "bury"};
    static_assert(std::size(clips) == std::size_t(Sound::Count));
    for (std::size_t i = 0; i < std::size(clips); ++i) art.sounds[i] = Assets::Load<Clip>(std::string("Sfx/basket_") + clips[i]);
    return art;
}

void EndingCreditsArt::Play(Sound sound, float volume, float pitch, bool force) const {
    if (Clip* clip = sounds[std::size_t(sound)]) UiSfx::Play(clip, volume, pitch, force);
    else if (sound == Sound::BasketLands) UiSfx::HamsterPet();
}

} // namespace Marrowvane
