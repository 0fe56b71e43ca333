#pragma once

#include "audio/SoundVoice.h"

#include <string>
#include <unordered_map>
#include <vector>

namespace Marrowvane {

struct CutleryDef;
struct SurfaceDef;

// How landings and kills sound on one surface.
struct LandKit {
    struct Sound {
        Ref<Clip> clip;
        SoundEnvelope envelope{};
    };
    std::vector<Sound> impacts, kills;
    std::vector<std::vector<Sound>> clusters;  // several landings in one sound: for each size its variants
    std::vector<int> clusterSizes;             // smallest first
    float landGain = 1, killGain = 1;

    // A tonal kit plays a little tune: notes in semitones from the left of the field to the right.
    bool tonal = false;
    int root = 0;            // the note of the impact clips
    std::vector<int> notes;
    std::vector<int> roots;  // of each impact clip, where they differ; −1 is `root`

    Turns impactTurns, killTurns;
};

// The kits of all surfaces, from the table "Sfx/V16/kit" and the folders beside it.
class LandKits {
public:
    void Read(std::string_view table);
    // One of the surface's own loose clips; else its kit, or the clip of what landed. None is silence.
    LandKit* Find(const SurfaceDef* surface, const CutleryDef* def);
    LandKit* Material(const SurfaceDef* surface);

private:
    std::unordered_map<std::string, LandKit> materials;
    std::unordered_map<const SurfaceDef*, LandKit> loose;
    std::unordered_map<const CutleryDef*, LandKit> single;
};

} // namespace Marrowvane
