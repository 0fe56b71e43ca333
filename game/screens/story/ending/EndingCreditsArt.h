#pragma once
#include "engine/picture/Sprite.h"
#include "engine/sound/Sound.h"
#include "Engine.h"

#include <array>
#include <vector>

namespace Marrowvane {

// The drawings and sounds of the credits. What is missing is none.
struct EndingCreditsArt {
    static const EndingCreditsArt& Load();

    std::array<Ref<Sprite>, 3> titleParts;  // each on a picture as large as the whole name
    Ref<Texture> runSheet;                  // square pictures side by side, facing left; on the first one it stands
    std::vector<Ref<Texture>> fruits;
    Ref<Texture> basket, sign, exclaim, sweat;

    enum class Sound { Alert, Pop, Jump, Knock, BasketLands, Catch, SignRises, WobbleStarts, Wobble, Topple, Scatter, Bury };
    void Play(Sound sound, float volume, float pitch = 1, bool force = false) const;

private:
    std::array<Ref<Clip>, std::size_t(Enum::Count<Sound>())> sounds;
};

} // namespace Marrowvane
