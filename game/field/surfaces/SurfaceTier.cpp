/*
 * Works out how vivid surfaces look from the saved settings and the overrides laid over them, and
 * hands the result to the shaders as global values. A setter compares first, stores what is new
 * and goes through Changed, which writes the globals and then tells the listeners. The getters
 * work their answer out at each call, so a changed setting shows in them at once but reaches the
 * shaders when ApplyGlobals next runs. On phones, a keyword on the material then picks the program
 * of a style.
 */
#include "surfaces/SurfaceTier.h"

#include "engine/picture/Material.h"
#include "platform/DevArgs.h"
#include "platform/GameSettings.h"
#include "platform/Platform.h"

namespace Marrowvane {

//                         shader                      chroma contrast lift   debris gleam  flash  kill   vivid
const SurfaceTier SurfaceTier::A{{1, 1, 0.8f, 1},             1,     1,     0,     1,     1,     1,     1,     true};
const SurfaceTier SurfaceTier::B{{0.72f, 0.6f, 0.45f, 0.72f}, 0.86f, 0.84f, 0.05f, 0.75f, 0.6f,  0.6f,  0.75f, true};
const SurfaceTier SurfaceTier::C{{1, 1, 0, 1},                1,     1,     0,     1,     1,     0,     0.5f,  false};

SurfaceTierId SurfaceTier::CurrentId() { return overrideId.value_or(SurfaceTierId(GameSettings::SurfaceTierIndex())); }

const SurfaceTier& SurfaceTier::Current() {
    const SurfaceTierId id = CurrentId();
    // The setting's index is cast to an id unchecked, so a number outside the enum ends up here as
    // B.
    return id == SurfaceTierId::A ? A : id == SurfaceTierId::C ? C : B;
}

void SurfaceTier::SetOverride(std::optional<SurfaceTierId> id) {
    if (overrideId == id) return;
    overrideId = id;
    Changed();
}

bool SurfaceTier::Dark() { return darkOverride.value_or(GameSettings::DarkField()); }

void SurfaceTier::SetDark(bool dark) {
    if (darkOverride == dark) return;
    darkOverride = dark;
    Changed();
}

void SurfaceTier::ClearDarkOverride() {
    if (!darkOverride) return;
    darkOverride.reset();
    Changed();
}

void SurfaceTier::SetKnob(Vec4 value) {
    const Vec4 by{value.x - knob.x, value.y - knob.y, value.z - knob.z, value.w - knob.w};
    // This is a squared length: a move shorter than 0.00001 counts as none, isn't stored and wakes
    // no listener.
    if (by.x * by.x + by.y * by.y + by.z * by.z + by.w * by.w < 1e-10f) return;
    knob = value;
    Changed();
}

float SurfaceTier::EffectiveFx() { return GameSettings::ReduceFlashing() ? 0 : Current().shader.z; }

float SurfaceTier::MotionSetting() {
    const int motion = GameSettings::Motion();
    return motion <= 0 ? 1 : motion == 1 ? 0.5f : 0;
}

// With a knob of 0.8 and the motion setting at 1, this gives 0.8 * 0.5 = 0.4.
float SurfaceTier::EffectiveMotion() { return knob.z * MotionSetting(); }

void SurfaceTier::ApplyGlobals() {
    static const ShaderId tier("_SurfTier"), darkField("_DarkField"), surfaceKnob("_SurfKnob"), highlights("_FxHi"), calm("_ComfortCalm"), vivid("_FxViv");
    const SurfaceTier& now = Current();
    const bool reduced = GameSettings::ReduceFlashing();
    ShaderValues& global = GlobalShaderValues();
    global.SetVector(tier, {now.shader.x, now.shader.y, EffectiveFx(), now.shader.w});
    global.SetFloat(darkField, Dark() ? 1 : 0);
    global.SetVector(surfaceKnob, {knob.x, knob.y, EffectiveMotion(), knob.w});
    global.SetFloat(highlights, reduced ? 0 : now.whiteFlash);
    global.SetFloat(calm, reduced ? 1 : 0);
    global.SetFloat(vivid, now.vividPalette ? 1 : 0);
}

void SurfaceTier::Changed() {
    // The globals come first, so that a listener that draws or reads them finds the new values.
    ApplyGlobals();
    OnChanged();
}

void SurfaceTier::ResetStatics() {
    // Nobody is told of this, and the shaders keep their last values until ApplyGlobals runs
    // again.
    overrideId.reset();
    darkOverride.reset();
    knob = {1, 1, 1, 1};
    OnChanged.Clear();
}

// --- The programs of the styles ---

namespace {
constexpr std::string_view Keywords[] = {
    "_ST0", "_ST1", "_ST2", "_ST3", "_ST4", "_ST5", "_ST6", "_ST7", "_ST8", "_ST9",
    "_ST10", "_ST11", "_ST12", "_ST13", "_ST14", "_ST15", "_ST16", "_ST17", "_ST18"};
static_assert(std::size(Keywords) == SurfaceStyleCount, "a surface without its row");
}

bool SurfaceStyleVariant::Enabled() {
    // -1 stands for not asked yet. The answer then holds until ResetCache, so a later change of
    // the argument has no effect.
    if (enabledCache < 0) enabledCache = Platform::IsMobile() && DevArgs::ValueAfter("-perfstylevariant") != "0";
    return enabledCache > 0;
}

void SurfaceStyleVariant::Apply(Material* target, int style, bool) {
    if (!target || !Enabled()) return;
    // Going through all keywords switches the former style's off as well. A style outside the
    // range leaves them all off.
    for (int i = 0; i < Count; ++i) target->SetKeyword(Keywords[i], i == style);
}

std::string_view SurfaceStyleVariant::KeywordOf(int style) { return style >= 0 && style < Count ? Keywords[style] : std::string_view{}; }

} // namespace Marrowvane
