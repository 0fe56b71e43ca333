/*
 * Computes a chime sample by sample and hands it over as a clip.
 */
#include "game/platform/audio/ProceduralClips.h"

#include "engine/sound/Sound.h"

namespace Marrowvane {

Clip* ProceduralClips::Chime(float frequency1, float frequency2, float seconds) {
    constexpr double SecondAt = 0.07, FadeIn = 20;  // seconds; samples
    // Half a second gives 11025 samples; a negative length gives none.
    std::vector<float> samples(std::size_t(std::max(0, ToInt(seconds * Rate))));
    const auto bell = [](double t, double frequency, double decay) {
        return t < 0 ? 0 : std::sin(2 * Pi * frequency * t) * std::exp(-decay * t) * std::min(1.0, t * Rate / FadeIn);
    };
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const double t = double(i) / Rate;
        // Each bell stays within 1, so the sum stays within 0.76 and can't clip.
        samples[i] = float((bell(t, frequency1, 11) + bell(t - SecondAt, frequency2, 9)) * 0.38);
    }
    return Clip::Create("Proc_Chime", samples, Rate);
}

} // namespace Marrowvane
