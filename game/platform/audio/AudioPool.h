#pragma once

#include "game/Engine.h"
#include "game/platform/GameSettings.h"

namespace Engine {
class Clip;
}

namespace Marrowvane {

struct CutleryDef;
struct SurfaceDef;

// The player of all sound effects on the field. Not built yet: abstract, so the field is silent.
class AudioPool : public Component {
public:
    static inline Ref<AudioPool> Instance;
    enum class Channel { Landing, Launch, Pickup, Kill, UI };

    static bool AsmrQuiet() { return GameSettings::AsmrMode(); }
    virtual void Play(Clip* clip, float volume, Channel channel, float pitch, bool jitter, bool force) = 0;
    virtual void PlayLadder(Clip* clip, float volume, Channel channel) = 0;  // climbs while the plays follow closely
    virtual void PlayLanding(const SurfaceDef* surface, const CutleryDef* def, Vec2 at, int weight, bool manual) = 0;
};

} // namespace Marrowvane
