/*
 * Loads the pictures and sounds into one shared object, which callers keep by reference, and plays
 * the sounds from it. A missing clip stays silent, except that the landing basket falls back to a
 * sound of the interface.
 */
#include "story/ending/EndingCreditsArt.h"

#include "engine/core/Assets.h"
#include "kit/UiSfx.h"
#include "title/waves/HeapedFruit.h"

namespace Marrowvane {

const EndingCreditsArt& EndingCreditsArt::Load() {
    static EndingCreditsArt art;
    const auto load = [](const char* name) { return Assets::Load<Texture>(std::string("Art/Ending/") + name); };
    // The run sheet doubles as the sign that loading is done. While it is missing, another call
    // loads again, which is why the fruit list is cleared below; otherwise it would grow each
    // time.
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

    struct File {
        Sound sound;
        const char* name;
    };
    using enum Sound;
    static constexpr File files[] = {
        {Alert, "alert"}, {Pop, "pop"}, {Jump, "jump"}, {Knock, "knock"}, {BasketLands, "land"}, {Catch, "catch"}, {SignRises, "sign"},
        {WobbleStarts, "wobble_start"}, {Wobble, "wobble"}, {Topple, "topple"}, {Scatter, "scatter"}, {Bury, "bury"}};
    // Breaks the build when a sound is added without a file or out of order, so no sound is left
    // without an entry.
    static_assert(Enum::InOrder(files, &File::sound), "a sound without its row, or in another's place");
    for (const File& file : files) art.sounds[std::size_t(file.sound)] = Assets::Load<Clip>(std::string("Sfx/basket_") + file.name);
    return art;
}

void EndingCreditsArt::Play(Sound sound, float volume, float pitch, bool force) const {
    if (Clip* clip = sounds[std::size_t(sound)]) UiSfx::Play(clip, volume, pitch, force);
    else if (sound == Sound::BasketLands) UiSfx::HamsterPet();
}

} // namespace Marrowvane
