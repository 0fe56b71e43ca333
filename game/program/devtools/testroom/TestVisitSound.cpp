// Two sounds side by side, and either of them on the surface that is tried.

#include "devtools/testroom/TestVisit.h"

#include "engine/sound/Sound.h"
#include "audio/AudioPool.h"
#include "devtools/testroom/TestRoom.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

namespace Marrowvane {
namespace {

// One colour for the buttons that change the landing sound, the other for those that change the
// kill sound.
constexpr Color LandColor{0.25f, 0.5f, 0.35f}, KillColor{0.25f, 0.45f, 0.55f};
constexpr double AlternateSeconds = 0.6;

// A null clip is shown as "-", so an empty slot stays visible in the list of names.
std::string NameOf(const Clip* clip) { return clip ? clip->name : "-"; }

// What is heard on a surface: its own clips, or those of its kit.
std::string LandWords(const SurfaceDef& surface) {
    // The surface's own clips come first, and the kit is asked only when there are none. A null
    // entry still adds "-", so a surface with one empty slot counts as having clips and its kit is
    // not named.
    std::vector<std::string> names;
    for (const auto& clip : surface.impactClips) names.push_back(NameOf(clip));
    if (const LandKit* kit = names.empty() && AudioPool::Instance ? AudioPool::Instance->KitOf(&surface) : nullptr)
        for (const LandKit::Sound& sound : kit->impacts) names.push_back(NameOf(sound.clip));
    return names.empty() ? "(없음 → 커틀러리 기본음)" : fmt::format("{}", fmt::join(names, ", "));
}

std::string KillWords(const SurfaceDef& surface) {
    // With a pool, its answer is taken as it is. Without one, only the surface's own clip can be
    // named.
    const Clip* clip = AudioPool::Instance ? AudioPool::Instance->KillClipOf(&surface) : surface.destroyClip.Get();
    return clip ? clip->name : "(없음 → 공용)";
}

} // namespace

void TestVisit::AddSoundControls() {
    panel.Section("사운드 A/B (착지·처치)");
    panel.Line(34, {1, 1, 1, 0.65f}, [this] {
        return surface ? "지금 착지: " + TestPanel::Shortened(LandWords(*surface)) + "\n지금 처치: " + TestPanel::Shortened(KillWords(*surface)) : "";
    }, TextAnchor::UpperLeft);
    // Each stepper holds the address of clipA or clipB, so it changes the very index that the
    // buttons below read when pressed. An empty list puts the index back to 0.
    for (const auto& [tag, clip] : {std::pair{"A", &clipA}, {"B", &clipB}})
        panel.Stepper(26, [this, tag = tag, clip = clip] { return std::string(tag) + ": " + (clips.empty() ? "(클립 없음)" : NameOf(ClipAt(*clip))); },
                      [this, clip = clip](int direction) { *clip = clips.empty() ? 0 : Mod(*clip + direction, int(clips.size())); });

    Node* row = panel.Row(28);
    panel.Press(row, "A 재생", [this] { Play(clipA); }, {.part = {0, 0.3f}});
    panel.Press(row, "B 재생", [this] { Play(clipB); }, {.part = {0.32f, 0.62f}});
    panel.Press(row, "A/B 교대 ×3", [this] { room.StartRoutine(Alternate()); }, {.part = {0.64f, 1}});
    row = panel.Row(28);
    panel.Press(row, "A→착지", [this] { Adopt(clipA, false); }, {LandColor, {0, 0.24f}});
    panel.Press(row, "B→착지", [this] { Adopt(clipB, false); }, {LandColor, {0.26f, 0.5f}});
    panel.Press(row, "A→처치", [this] { Adopt(clipA, true); }, {KillColor, {0.52f, 0.75f}});
    panel.Press(row, "B→처치", [this] { Adopt(clipB, true); }, {KillColor, {0.77f, 1}});
    panel.Note("채택한 소리는 게임을 끌 때까지 이 재질에서 난다. 실전 청취는 '자동 던지기'로");
}

// Clamped, so an index left from a longer list still names a clip: with 5 clips, 9 gives the last
// and -1 the first. Only an empty list has no index to clamp to, and gives null.
Clip* TestVisit::ClipAt(int index) const { return clips.empty() ? nullptr : clips[std::size_t(Clamp(index, 0, int(clips.size()) - 1))]; }

void TestVisit::Play(int clip) const {
    if (voice && ClipAt(clip)) voice->PlayOneShot(ClipAt(clip));
}

Routine TestVisit::Alternate() {
    // The source and both clips are taken before the first wait. After it the loop touches only
    // these locals, never a member of the visit.
    const Ref<SoundSource> source = voice;
    Clip *const a = ClipAt(clipA), *const b = ClipAt(clipB);
    // Six turns make three pairs: A on even i, B on odd, starting 0.6 seconds apart. An empty list
    // makes both clips null, so testing a ends the loop at once.
    for (int i = 0; i < 6 && source && a; ++i) {  // also when the visit has ended meanwhile
        source->PlayOneShot(i % 2 ? b : a);
        co_await RealSeconds(AlternateSeconds);
    }
}

// The road's own definition changes, until the program ends.
void TestVisit::Adopt(int clip, bool destroys) const {
    // Without clips ClipAt would give null, and adopting that would wipe the surface's sound.
    if (!surface || clips.empty()) return;
    // The visit sees the surface as const. The cast writes to the definition itself, so whatever
    // else reads that definition gets the new sound too.
    auto& def = const_cast<SurfaceDef&>(*surface);
    if (destroys) {
        def.destroyClip = ClipAt(clip);
    } else {
        // All former landing clips go and one slot remains, so the adopted clip is the only one of
        // its own. LandWords then names it and no longer asks the kit.
        def.impactClips.assign(1, {});
        def.impactClips[0] = ClipAt(clip);
    }
}

} // namespace Marrowvane
