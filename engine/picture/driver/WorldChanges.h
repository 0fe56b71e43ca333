#pragma once
// What has moved in the world since it was drawn last. While the game's clock stands that is little, if anything.

#include "engine/picture/Camera.h"
#include "engine/picture/CanvasDrawing.h"
#include "engine/picture/driver/WorldList.h"

namespace Engine::Gpu {

class WorldChanges {
public:
    // While several cameras draw the world, all of it counts as moved, and so it does until it has been calm for some frames.
    void BeginFrame(bool oneCamera, int calmFrames);
    void Forget() { state = 0; }  // the world isn't drawn in this frame

    // `seen` is what shows of the world, and a texel what one of its pixels measures; both in pixels of the screen.
    void Look(const WorldList& world, const Camera& camera, const Rect& seen, Vec2 screen, float texel);
    const ChangedParts& Changed() const { return parts; }
    bool All() const { return parts.All(); }
    bool Restless() const { return calm < -600; }  // for many frames

private:
    bool Pauses();
    void LeaveOutHidden();

    bool compares = false;
    int calm = 0, calmNeeded = 0;  // frames in a row; below 0 those in which all of it had moved
    std::uint64_t state = 0;  // of all but the quads, as it was drawn last; 0: unknown
    std::vector<Quad> quads;
    ChangedParts parts{{}}, owed{{}};  // owed: what moved below something opaque, until that goes
};

} // namespace Engine::Gpu
