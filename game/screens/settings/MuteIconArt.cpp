#include "settings/MuteIconArt.h"

#include "kit/PixelSprites.h"

namespace Marrowvane {

Sprite* MuteIconArt::For(bool muted) {
    static Ref<Sprite> on, off;
    Ref<Sprite>& kept = muted ? off : on;
    if (PixelSprites::Valid(kept)) return kept;
    kept = muted ? PixelSprites::FromRows({".....F.......", "....FF.......", "...FFF.......", "FFFFFF..F...F", "FFFFFF...F.F.", "FFFFFF....F..",
                                           "FFFFFF...F.F.", "FFFFFF..F...F", "...FFF.......", "....FF.......", ".....F......."})
                 : PixelSprites::FromRows({".....F.......", "....FF...F...", "...FFF....F..", "FFFFFF.....F.", "FFFFFF..F..F.", "FFFFFF..F..F.",
                                           "FFFFFF..F..F.", "FFFFFF.....F.", "...FFF....F..", "....FF...F...", ".....F......."});
    return kept;
}

} // namespace Marrowvane
