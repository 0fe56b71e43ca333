#pragma once
// What has moved in the world since it was drawn last. While the game's clock stands that is little, if anything; while it runs,
// nobody looks, and all of it counts as moved.

#include "engine/picture/Camera.h"
#include "engine/picture/CanvasDrawing.h"
#include "engine/picture/driver/WorldList.h"

namespace Engine::Gpu {

class WorldChanges {
public:
    void BeginFrame(bool clockStands);
    void Forget() { state = 0; }  // the world isn't drawn in this frame

    // `seen` is what shows of the world, and a texel what one of its pixels measures; both in pixels of the screen.
    void Look(const WorldList& world, const Camera& camera, const Rect& seen, Vec2 screen, float texel);
    const ChangedParts& Changed() const { return parts; }
    bool All() const { return parts.All(); }

private:
    void LeaveOutHidden();

    bool clockStands = false;
    std::uint64_t state = 0;  // of all but the quads, as it was drawn last; 0: unknown
    std::vector<Quad> quads;
    ChangedParts parts{{}}, owed{{}};  // owed: what moved below something opaque, until that goes
};

} // namespace Engine::Gpu
