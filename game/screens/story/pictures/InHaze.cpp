/*
 * Sends each pixel that is not fully transparent through one Haze, set up from the distance and
 * the background's linear colour; alpha stays, so soft edges remain soft.
 */
#include "story/pictures/InHaze.h"

#include "title/waves/Haze.h"

namespace Marrowvane {

Px InHaze(const Px& picture, const Distance& distance, Js::Rgb behind) {
    Haze haze(distance.light, distance.saturation, distance.fog, Haze::Light({behind[0], behind[1], behind[2]}));
    Px seen = picture;
    for (std::size_t i = 0; i < seen.D.size(); i += 4) {
        if (seen.D[i + 3] == 0) continue;
        const Color32 c = haze({seen.D[i], seen.D[i + 1], seen.D[i + 2]});
        seen.D[i] = c.r;
        seen.D[i + 1] = c.g;
        seen.D[i + 2] = c.b;
    }
    return seen;
}

} // namespace Marrowvane
