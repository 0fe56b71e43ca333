// Two sounds side by side, and either of them on the surface that is tried.

#include "game/devtools/testroom/TestVisit.h"

#include "engine/sound/Sound.h"
#include "game/devtools/testroom/TestRoom.h"

namespace Marrowvane {
namespace {

constexpr Color LandColor{0.25f, 0.5f, 0.35f}, KillColor{0.25f, 0.45f, 0.55f};
constexpr double AlternateSeconds = 0.6;

// A dash stands for a missing clip, so callers needn't check.
std::string NameOf(const Clip* clip) { return clip ? clip->name : "-"; }

// Joins the names of all landing clips with commas, or says that the cutlery's default sound is
// heard when there are none.
std::string LandWords(const SurfaceDef* surface) {
    std::string names;
    if (surface)
        for (const auto& clip : surface->impactClips) names += (names.empty() ? "" : ", ") + NameOf(clip);
    return names.empty() ? "(없음 → 커틀러리 기본음)" : names;
}

std::string KillWords(const SurfaceDef* surface) { return surface && surface->destroyClip.Get() ? NameOf(surface->destroyClip) : "(없음 → 공용)"; }

} // namespace

void TestVisit::AddSoundControls() {
    panel.Section("사운드 A/B (착지·처치)");
    panel.Line(34, {1, 1, 1, 0.65f}, [this] {
        return "지금 착지: " + TestPanel::Shortened(LandWords(surface)) + "\n지금 처치: " + TestPanel::Shortened(KillWords(surface));
    }, TextAnchor::UpperLeft);
    // One loop makes both steppers: each holds a pointer to its own index, clipA or clipB, so a
    // press changes the member itself. Steps wrap round: with three clips, 2 plus 1 gives 0.
    for (const auto& [tag, clip] : {std::pair{"A", &clipA}, {"B", &clipB}})
        panel.Stepper(26, [this, tag = tag, clip = clip] { return std::string(tag) + ": " + (clips.empty() ? "(클립 없음)" : NameOf(ClipAt(*clip))); },
                      [this, clip = clip](int direction) { *clip = clips.empty() ? 0 : Mod(*clip + direction, int(clips.size())); });

    Node* row = panel.Row(28);
    panel.Press(row, "A 재생", [this] { Play(clipA); }, {.part = {0, 0.3f}});
    panel.Press(row, "B 재생", [this] { Play(clipB); }, {.part = {0.32f, 0.62f}});
    // Runs on the room rather than on the visit, so it can outlast the visit.
    panel.Press(row, "A/B 교대 ×3", [this] { room.StartRoutine(Alternate()); }, {.part = {0.64f, 1}});
    row = panel.Row(28);
    panel.Press(row, "A→착지", [this] { Adopt(clipA, false); }, {LandColor, {0, 0.24f}});
    panel.Press(row, "B→착지", [this] { Adopt(clipB, false); }, {LandColor, {0.26f, 0.5f}});
    panel.Press(row, "A→처치", [this] { Adopt(clipA, true); }, {KillColor, {0.52f, 0.75f}});
    panel.Press(row, "B→처치", [this] { Adopt(clipB, true); }, {KillColor, {0.77f, 1}});
    panel.Note("채택은 재질 에셋에 쓴다(에디터에서 저장). 실전 청취는 '자동 던지기'로 - 착지음이 재질 클립을 탄다", 30);
}

// Null only for want of a clip; an index beyond the list is pulled to its nearest end.
Clip* TestVisit::ClipAt(int index) const { return clips.empty() ? nullptr : clips[std::size_t(Clamp(index, 0, int(clips.size()) - 1))]; }

void TestVisit::Play(int clip) const {
    if (voice && ClipAt(clip)) voice->PlayOneShot(ClipAt(clip));
}

// Copies the source and both clips before the first wait, and afterwards touches only these
// copies, never the visit's members. Six plays make A B A B A B, 0.6 seconds apart. The source is
// tested again each round, as it may vanish during a wait.
Routine TestVisit::Alternate() {
    const Ref<SoundSource> source = voice;
    Clip *const a = ClipAt(clipA), *const b = ClipAt(clipB);
    for (int i = 0; i < 6 && source && a; ++i) {  // also when the visit has ended meanwhile
        source->PlayOneShot(i % 2 ? b : a);
        co_await RealSeconds(AlternateSeconds);
    }
}

// The road's own definition changes, until the program ends.
void TestVisit::Adopt(int clip, bool destroys) const {
    if (!surface || clips.empty()) return;
    // The cast is valid only while the definition itself wasn't created const.
    auto& def = const_cast<SurfaceDef&>(*surface);
    if (destroys) {
        def.destroyClip = ClipAt(clip);
    } else {
        // Replaces the whole list: a surface with four landing clips is left with this one.
        def.impactClips.assign(1, {});
        def.impactClips[0] = ClipAt(clip);
    }
}

} // namespace Marrowvane
