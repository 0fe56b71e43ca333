// How the fruit looks and tears.

#include "devtools/testroom/TestVisit.h"

#include "kit/Mulberry.h"
#include "kit/SurfaceShader.h"
#include "platform/GameSettings.h"
#include "run/PlayfieldBounds.h"
#include "surfaces/ErosionMask.h"
#include "surfaces/SurfaceRenderer.h"

#include <fmt/format.h>

namespace Marrowvane {
namespace {

constexpr Color WoundColor{0.3f, 0.36f, 0.3f}, StatusInk{1, 0.9f, 0.7f, 0.85f};
constexpr unsigned WoundSeed = 1234;

// The same stamps in the same places every time; the game's own chance goes on as if nothing had happened.
void Wound(int count, float damageFraction) {
    ErosionMask* mask = ErosionMask::Instance;
    if (!mask) return;
    mask->Clear();
    // Two sources of chance are fixed here: Mulberry gives the places, and the game's own
    // generator is seeded for whatever stamping draws from it. Its state is saved before and
    // restored after the loop, so the two calls must stay a pair on every way through.
    const Random::State before = Random::Save();
    Random::Seed(WoundSeed);
    Mulberry places(WoundSeed);
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    for (int i = 0; i < count; ++i) {
        // Across is always drawn before up; swapping them would move every stamp although the seed
        // is the same.
        const float across = places.Next(), up = places.Next();
        // Fractions of the field become a place in it: with a left edge at -4 and a width of 8, an
        // across of 0.75 lands at -4 + 6 = 2.
        mask->Stamp(field.Min() + field.Size() * Vec2{across, up}, damageFraction);
    }
    Random::Restore(before);
}

// One of the four weights of the look.
template <float Vec4::*Part> void LookSwitch(TestPanel& panel, const char* label) {
    // The template argument picks one component of the knob. The setter reads all four, changes
    // that one and writes them back, so the other weights stay as they are. Anything above 0.5
    // reads as on, but only 0 or 1 is written.
    panel.Switch(label, [] { return SurfaceTier::Knob().*Part > 0.5f; }, [](bool on) {
        Vec4 knob = SurfaceTier::Knob();
        knob.*Part = on ? 1 : 0;
        SurfaceTier::SetKnob(knob);
    });
}

// Reads the value back from the material, so the caption shows what is really set; 0 stands for no
// renderer or no material.
float Flatness() {
    const SurfaceRenderer* look = SurfaceRenderer::Instance;
    return look && look->GetMaterial() ? look->GetMaterial()->GetFloat(SurfaceShader::FleshFlatten) : 0;
}
void Flatten(float amount) {
    const SurfaceRenderer* look = SurfaceRenderer::Instance;
    if (look && look->GetMaterial()) look->GetMaterial()->SetFloat(SurfaceShader::FleshFlatten, amount);
}

} // namespace

void TestVisit::AddWoundControls() {
    struct Preset { const char* name; int count; float damage; };
    // Count times damage gives the whole damage of a preset: 500 × 0.002, 100 × 0.01 and 1 × 1 all
    // make one full fruit, in very different numbers of stamps, while 30 × 0.01 makes 0.3. The
    // first entry has no stamps and so only clears.
    constexpr Preset Hits[] = {{"클리어", 0, 0}, {"L0 ×500", 500, 0.002f}, {"L0 d3 ×167", 167, 0.006f}, {"1자루 ×100", 100, 0.01f},
                               {"잔타 ×300", 300, 0.0003f}, {"일반 ×30", 30, 0.01f}, {"강타 ×5", 5, 0.1f}, {"즉사 ×1", 1, 1}};
    // Here the hit stays small and the count sets the progress: 833 × 0.0003 is about 0.25, and
    // 3333 × 0.0003 about 1.
    constexpr Preset Progress[] = {{"진행 25%", 833, 0.0003f}, {"진행 50%", 1666, 0.0003f}, {"진행 75%", 2500, 0.0003f}, {"진행 100%", 3333, 0.0003f}};
    const auto add = [this](std::span<const Preset> presets) {
        Node* grid = panel.Grid(4, 24);
        // The preset is copied into the action, because the tables are local to this method and
        // gone by the time of a press.
        for (const Preset& preset : presets) panel.Press(grid, preset.name, [preset] { Wound(preset.count, preset.damage); }, {WoundColor});
    };
    panel.Section("상처 룩 A/B (시드 고정)");
    add(Hits);
    add(Progress);
}

void TestVisit::AddTierControls() {
    panel.Section("재질 룩 V5 (키 1 A · 2 B · 3 C · 4 다크)");
    Node* grid = panel.Grid(4, 26);
    // An empty optional takes the override away, and the tier from the settings counts again. The
    // number keys in ReadKeys set the same override.
    const auto choose = [](std::optional<SurfaceTierId> tier) { return [tier] { SurfaceTier::SetOverride(tier); }; };
    panel.Press(grid, "A 화려", choose(SurfaceTierId::A), {{0.5f, 0.3f, 0.36f}});
    panel.Press(grid, "B 균형", choose(SurfaceTierId::B), {{0.42f, 0.32f, 0.5f}});
    panel.Press(grid, "C 편안", choose(SurfaceTierId::C), {{0.3f, 0.4f, 0.46f}});
    panel.Press(grid, "설정대로", choose({}), {{0.3f, 0.3f, 0.34f}});
    panel.Switch("다크 모드", SurfaceTier::Dark, SurfaceTier::SetDark);
    LookSwitch<&Vec4::x>(panel, "광택(창 반사)");
    LookSwitch<&Vec4::y>(panel, "반짝임(면 · 별)");
    LookSwitch<&Vec4::z>(panel, "움직임(커스틱 · 기포)");
    LookSwitch<&Vec4::w>(panel, "비침(속 무늬)");
    panel.Line(30, StatusInk, [] {
        const std::string source = SurfaceTier::Override() ? "테스트 룸" : "설정 " + GameSettings::SurfaceTierLabels()[std::size_t(GameSettings::SurfaceTierIndex())];
        return fmt::format("지금 {}({}){}  ·  룩뎁과 나란히 볼 땐 필드 스케일 1(룩뎁은 상처가 1배)  ·  H = 패널",
                           Enum::Name(SurfaceTier::CurrentId()), source, SurfaceTier::Dark() ? " · 다크" : "");
    }, TextAnchor::UpperLeft);
}

void TestVisit::AddErosionControls() {
    // Without a mask no controls are made at all. The getters and setters below do not check
    // again, so they rely on the mask staying for as long as the panel is open.
    if (!ErosionMask::Instance) return;
    // The return type has to be a reference: a plain auto would give a copy, and the setters would
    // change only that.
    const auto look = []() -> ErosionMask::Look& { return ErosionMask::Instance->look; };
    // The pointer to a member names the field, so one helper reads and writes whichever number it
    // is given.
    const auto number = [this, look](const char* label, std::vector<float> values, float ErosionMask::Look::*field) {
        panel.Knob(label, std::move(values), [look, field] { return look().*field; }, [look, field](float v) { look().*field = v; });
    };
    const auto onOff = [this, look](const char* label, bool ErosionMask::Look::*field) {
        panel.Switch(label, [look, field] { return look().*field; }, [look, field](bool on) { look().*field = on; });
    };
    using Look = ErosionMask::Look;
    // A knob knows only floats, so the bool travels as 0 or 1 and is told apart at 0.5. A knob and
    // not a switch, because each side has words of its own.
    panel.Knob("누적", {0, 1}, [look] { return look().softAccumulation ? 1.f : 0.f; }, [look](float v) { look().softAccumulation = v > 0.5f; },
               [](float v) { return v > 0.5f ? "소프트 (끝까지 층이 넘어감)" : "가산 (이전, 잔타 3회 포화)"; });
    number("뜯김 하한 (잔타)", {0.3f, 0.45f, 0.55f}, &Look::tearFloor);
    number("브러시 회전 ±°", {0, 12, 180}, &Look::brushRotationJitterDegrees);
    onOff("브러시 변형 4종", &Look::useTearVariants);
    onOff("브러시 미러", &Look::mirrorTearBrush);
    number("플래시 시간(초)", {0.15f, 0.22f, 0.35f}, &Look::freshSeconds);
    number("플래시 밀도 하한", {0, 0.25f, 0.4f}, &Look::freshDensityFloor);
}

void TestVisit::AddTextureControls() {
    Node* row = panel.Row(24);
    // Parts are shares of the row's width, with 0.02 left free between neighbours: this one ends
    // at 0.3 and the next begins at 0.32.
    panel.Press(row, "자동", [] { if (SurfaceRenderer::Instance) SurfaceRenderer::Instance->ReapplyLook(); }, {.part = {0, 0.3f}});
    panel.Press(row, "0", [] { Flatten(0); }, {.part = {0.32f, 0.5f}});
    panel.Press(row, "0.5", [] { Flatten(0.5f); }, {.part = {0.52f, 0.7f}});
    panel.Caption(row, {0.72f, 1}, [] { return fmt::format("평탄화 {:.2f}", Flatness()); });
    panel.Note("프리셋은 마스크를 지우고 시드 1234로 같은 자리에 찍는다. 순간(갓 뜯긴 번쩍 · 재질 파편)은 '자동 던지기'로 본다. 채택값은 씬(ErosionMask)에 옮길 것");
}

} // namespace Marrowvane
