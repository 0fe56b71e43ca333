#include "audio/MusicState.h"

namespace Marrowvane {

MusicRole MusicState::Resolve(const Facts& now, MusicRole previous) {
    if (!now.gameplay || now.title) return now.title ? MusicRole::Title : MusicRole::Silent;
    if (now.ending) return MusicRole::Ending;
    if (now.ceremonyBlocks) return MusicRole::Silent;
    if (now.shopping || (previous == MusicRole::Shop && now.paused)) return MusicRole::Shop;
    if (now.crepe) return MusicRole::Crepe;
    return now.honey ? MusicRole::Honey : MusicRole::Field;
}

float MusicState::TransitionSeconds(MusicRole previous, MusicRole next, bool shopping, bool homeward) {
    if (previous == MusicRole::Ending || next == MusicRole::Ending) return EndingFadeSeconds;
    if (next == MusicRole::Silent) return homeward ? 3 : 0.35f;
    if (IsEvent(next)) return 0.18f;
    return shopping && previous == MusicRole::Silent ? 0.8f : 1.2f;
}

float MusicState::Blend(float from, float to, float progress, bool silent) {
    const float s = SmoothStep(0, 1, progress);
    return silent ? from + (to - from) * s : std::sqrt(std::max(from * from + (to * to - from * from) * s, 0.f));
}

} // namespace Marrowvane
