/*
 * Finds which parts of the screen must be drawn again, by comparing the world with what Look kept
 * from the frame before. A change in anything but the quads marks everything; otherwise each moved
 * quad marks its places. BeginFrame comes first and marks all, which holds if Look isn't called.
 */
#include "engine/picture/driver/WorldChanges.h"

#include "engine/core/Mix.h"

#include <cstring>
#include <utility>

namespace Engine::Gpu {
namespace {

std::uint64_t StateOf(const WorldList& world, const Camera& camera, const Rect& seen) {
    Mix mix;
    mix.Add(world.State());
    mix.AddFields(camera.View());
    mix.AddFields(camera.background);
    mix.AddFields(seen);
    return mix.Sum();
}

// More would take longer to join than leaving them out could save.
constexpr int MostMoved = 256;

Rect PlaceOf(const Quad& quad, const Affine& view, Vec2 screen) {
    const auto half = [&](Vec2 way) {
        // View coordinates run from -1 to 1, so halving a length gives its share of the screen:
        // 0.5 of 1920 pixels is 480.
        const Vec2 end = view.Apply(quad.origin + way) - view.Apply(quad.origin);
        return Vec2{std::abs(end.x), std::abs(end.y)} / 2;
    };
    const Vec2 centre = view.Apply(quad.origin + (quad.right + quad.up) / 2);
    return Rect::Around((centre + Vec2{1, 1}) / 2 * screen, (half(quad.right) + half(quad.up)) * screen);
}

} // namespace

void WorldChanges::BeginFrame(bool oneCamera, int calmFrames) {
    compares = oneCamera;
    calmNeeded = calmFrames;
    parts.AddAll();
}

void WorldChanges::Look(const WorldList& world, const Camera& camera, const Rect& seen, Vec2 screen, float texel) {
    parts = std::exchange(owed, ChangedParts(screen));
    if (Pauses()) {
        --calm;
        return parts.AddAll();
    }
    const std::uint64_t before = std::exchange(state, compares ? StateOf(world, camera, seen) : 0);
    if (!compares) return parts.AddAll();
    const std::span<const Quad> now = world.Quads();
    // A different number of quads ends the comparison here, which keeps quads[i] in range below.
    if (before != state || now.size() != quads.size()) parts.AddAll();
    const Affine view = camera.View();
    int left = MostMoved;
    for (std::size_t i = 0; i < now.size() && !parts.All(); ++i) {
        if (std::memcmp(&now[i], &quads[i], sizeof(Quad)) == 0) continue;
        if (--left < 0) parts.AddAll();
        // Where a quad was needs drawing as much as where it is now.
        for (const Quad& quad : {now[i], quads[i]}) parts.Add(PlaceOf(quad, view, screen).Grown(texel + 1));
    }
    quads.assign(now.begin(), now.end());
    // A change of direction starts the count afresh: 5 becomes -1, and -3 becomes 1.
    calm = parts.All() ? std::min(calm, 0) - 1 : std::max(calm, 0) + 1;
    if (calm <= calmNeeded) parts.AddAll();
    if (!parts.All()) LeaveOutHidden();
}

// Where all has moved for a second, it is compared in two frames of sixteen only.
bool WorldChanges::Pauses() {
    constexpr int Second = 60, Round = 16;
    // The first of the two frames only records, since Forget cleared the state; the second can
    // find calm.
    if (!compares || calmNeeded == 0 || calm > -Second || -calm % Round < 2) return false;
    Forget();
    return true;
}

void WorldChanges::LeaveOutHidden() {
    const ChangedParts moved = parts;
    parts = owed;  // nothing yet
    for (const Rect& part : moved.Parts()) {
        Rect open = part;
        OnCoverWorld(open);
        parts.Add(open);
        // Owed whole, so that the next Look starts with it and draws it if the cover has gone.
        if (!(open == part)) owed.Add(part);
    }
}

} // namespace Engine::Gpu
