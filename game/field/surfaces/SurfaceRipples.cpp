/*
 * Keeps up to eight rings and tells the shaders of them: Push spends a token and writes over the
 * oldest slot, while Update, due once a frame, refills the tokens and sends all slots as long as a
 * ring lives or something has changed.
 */
#include "surfaces/SurfaceRipples.h"

#include "engine/picture/Drawing.h"
#include "surfaces/SurfaceTier.h"

namespace Marrowvane {

void SurfaceRipples::Push(Vec2 at, float strength) {
    const float motion = SurfaceTier::EffectiveMotion();
    if (motion <= 0 || tokens < 1) return;
    tokens -= 1;
    rings[std::size_t(next)] = {at, Time::Now(), std::min(motion, 1.f) * strength};
    next = (next + 1) % Slots;
    dirty = true;
}

void SurfaceRipples::Clear() {
    rings.fill({});
    tokens = MostTokens;
    dirty = true;
}

bool SurfaceRipples::Lives(const Ring& ring) const {
    const double age = Time::Now() - ring.start;
    return ring.strength > 0 && age >= 0 && age <= Seconds;
}

bool SurfaceRipples::Live() const { return std::ranges::any_of(rings, [&](const Ring& ring) { return Lives(ring); }); }

void SurfaceRipples::Update() {
    // The upper limit also ends what EnsureTokens granted: eight tokens fall back to three here.
    tokens = std::min(tokens + TokensPerSecond * Time::RealDelta(), MostTokens);
    // The shaders' clock starts over now and then, so what still runs is told in every frame.
    if (!dirty && !Live()) return;
    // Clearing leaves no living ring, so this flag is what gets the empty slots sent once.
    dirty = false;
    static const ShaderId impacts("_SurfImp");
    std::array<Vec4, Slots> told;
    std::ranges::transform(rings, told.begin(), [&](const Ring& ring) { return Vec4{ring.at.x, ring.at.y, Picture::ShaderClock(ring.start), ring.strength}; });
    GlobalShaderValues().SetVectors(impacts, told);
}

} // namespace Marrowvane
