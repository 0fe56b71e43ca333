// What stands on the field: the fruit, the cutlery with its shadows, and the end of a run.

#include "devtools/testroom/TestVisit.h"

#include "engine/core/Text.h"
#include "ascension/ceremony/AscensionCeremony.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutleryShadow.h"
#include "cutlery/CutlerySpawner.h"
#include "platform/FieldScale.h"
#include "run/AscensionSystem.h"
#include "text/NumberFormat.h"

#include <fmt/format.h>

namespace Marrowvane {
namespace {

constexpr Color RowColor{0.22f, 0.22f, 0.26f}, PickColor{0.3f, 0.3f, 0.36f}, KillColor{0.7f, 0.35f, 0.3f}, AscendColor{0.55f, 0.3f, 0.5f};
constexpr float ForkPixels = 103;      // its height on a screen of 1080 rows, at field scale 1
constexpr float ShadowAlpha = 0.42f;   // of a shadow on the ground

std::string Short(float value) { return Text::Number(double(value), "0.##"); }

// The names go to Grid before any button is made, since their length decides how many columns
// there are.
template <class Def> std::vector<std::string> NamesOf(const std::vector<const Def*>& defs) {
    std::vector<std::string> names;
    for (const Def* def : defs) names.push_back(def->Name());
    return names;
}

} // namespace

void TestVisit::AddFruitControls() {
    panel.Line(22, TestPanel::White, [this] {
        return fmt::format("{} × {}  스타일 {}{}", surface ? surface->Name() : "", fruit ? fruit->Name() : "",
                           surface ? Enum::Name(surface->style) : "-", boss ? "  · 보스" : "");
    });
    Node* pictures = panel.Row(70);
    // One row, two halves: rind from the left edge, flesh from the middle.
    RawImage *rind = TestPanel::Swatch(pictures, 0), *flesh = TestPanel::Swatch(pictures, 0.5f);
    // Swatches have no words of their own, so they are brought up to date here. The surface's tint
    // is multiplied by that of the fruit's rind or flesh; with no surface the first factor is
    // white, and with no fruit the texture is null.
    panel.OnRefresh([this, rind, flesh] {
        const Color tint = surface ? surface->tint : Color::White();
        TestPanel::Tile(rind, fruit ? fruit->rindTexture.Get() : nullptr, fruit ? tint * fruit->rindTint : tint);
        TestPanel::Tile(flesh, fruit ? fruit->fleshTexture.Get() : nullptr, fruit ? tint * fruit->fleshTint : tint);
    });

    const LevelTable* road = LevelController::Instance->Table();
    // Without a table the count is 0: the heading says so and the list stays empty.
    const int count = road ? road->Count() : 0;
    panel.Section(fmt::format("레벨 ({})", count));
    Node* list = panel.List(110);
    for (int i = 0; i < count; ++i) {
        const LevelDef* level = road->Get(i);
        // Takes only fruit, surface and boss from the level. The hit points stay those of
        // ShowFruit, so levels can be compared on equal terms. The action keeps a pointer into the
        // table, which must outlive the panel.
        const auto show = [this, level] {
            fruit = level->fruit;
            surface = level->surface;
            boss = level->isBoss;
            ShowFruit();
        };
        panel.Press(list, fmt::format("{:02} {}{}", i, level->DisplayName(), level->isBoss ? " ★" : ""), show, {RowColor})->SetAnchor(TextAnchor::MiddleLeft);
    }
    panel.Section("재질");
    Node* skins = panel.Grid(5, 26, NamesOf(surfaces));
    // Only the surface changes; fruit and boss stay, so any surface can be tried with any fruit.
    // The fruit buttons below work the other way round.
    for (const SurfaceDef* def : surfaces) panel.Press(skins, def->Name(), [this, def] { surface = def, ShowFruit(); }, {PickColor});
    panel.Section("과일");
    Node* kinds = panel.Grid(6, 26, NamesOf(fruits));
    for (const FruitDef* def : fruits) panel.Press(kinds, def->Name(), [this, def] { fruit = def, ShowFruit(); }, {PickColor});
}

void TestVisit::AddCutleryControls() {
    const auto spawn = [](int count) {
        return [count] {
            if (CutlerySpawner::Instance) CutlerySpawner::Instance->DebugSpawn(count);
        };
    };
    panel.Section("커틀러리 · 처치");
    Node* row = panel.Row(28);
    panel.Press(row, "+10", spawn(10), {.part = {0, 0.24f}});
    panel.Press(row, "+100", spawn(100), {.part = {0.26f, 0.5f}});
    // Made without a caption: the refresher on the next line writes it, at first when AddControls
    // ends and then after each press. Step does the throwing itself.
    Label* automatic = panel.Press(row, {}, [this] { throwing = !throwing; }, {.part = {0.52f, 1}});
    panel.OnRefresh([this, automatic] { automatic->SetText(throwing ? "자동 던지기: 켬" : "자동 던지기"); });

    row = panel.Row(28);
    // Twice the maximum is more than a full fruit holds: at 20000 hit points the blow is 40000,
    // whatever was left before.
    panel.Press(row, "처치", [] { LevelController::Instance->TakeDamageAt({}, 2 * LevelController::Instance->MaxHp()); }, {KillColor, {0, 0.32f}});
    panel.Press(row, "HP 리셋", [this] { ShowFruit(); }, {.part = {0.34f, 0.64f}});
    // The flag reaches the level only through ShowFruit, so the fruit is set up anew, with full
    // hit points, each time it flips.
    Label* killBoss = panel.Press(row, {}, [this] { boss = !boss, ShowFruit(); }, {.part = {0.66f, 1}});
    panel.OnRefresh([this, killBoss] { killBoss->SetText(boss ? "보스 처치: 켬" : "보스 처치: 끔"); });
    panel.Press(panel.Row(28), "환생 연출 재생", [this] { PlayAscension(); }, {AscendColor});
}

void TestVisit::AddShadowControls() {
    using Shadow = CutleryShadow;
    // The caption turns the scale into the fork's height in pixels: 0.45 × 103 is 46.35 and shows
    // as 46, while 1 shows 103.
    panel.Knob("필드 스케일", {0.45f, 0.5f, 0.6f, 0.7f, 0.8f, 1}, FieldScale::Value, FieldScale::Set,
               [](float v) { return fmt::format("{}  (포크 {}px @1080p, 1 = 예전)", Short(v), RoundToInt(double(v * ForkPixels))); });
    // The mode passes through the knob as a float and is rounded before the cast. The words part
    // at 0.5 and 1.5, halfway between the modes 0, 1 and 2.
    panel.Knob("체공 그림자", {0, 1, 2}, [] { return float(Shadow::CurrentMode); }, [](float v) { Shadow::CurrentMode = Shadow::Mode(RoundToInt(double(v))); },
               [](float v) { return v < 0.5f ? "예전 (항상 흐림)" : v < 1.5f ? fmt::format("개수 연동  (지금 가독성 {:.2f})", Shadow::Legibility()) : "항상 선명"; });
    panel.Knob("  정점 크기 (자루 적을 때)", {0.35f, 0.5f, 0.6f, 0.72f, 0.85f, 1}, [] { return Shadow::SoloScale; }, [](float v) { Shadow::SoloScale = v; },
               [](float v) { return fmt::format("×{}  (접지 대비 폭, 0.35 = 예전)", Short(v)); });
    // The value is a share of the alpha on the ground, and the caption shows the product as well:
    // 0.65 × 0.42 = 0.273.
    panel.Knob("  정점 알파 (자루 적을 때)", {0.2f, 0.45f, 0.65f, 0.9f, 1}, [] { return Shadow::SoloAlphaFraction; }, [](float v) { Shadow::SoloAlphaFraction = v; },
               [](float v) { return fmt::format("×{}  (알파 {}, 0.2 = 예전)", Short(v), Text::Number(double(v * ShadowAlpha), "0.###")); });
    panel.Knob("  접지 그림자 폭 기준", {0, 1}, [] { return Shadow::SizeFromSpriteHeight ? 1.f : 0.f; },
               [](float v) {
                   Shadow::SizeFromSpriteHeight = v > 0.5f;
                   // The flag alone does not reach the pieces that are already out; they are
                   // fitted again, after it has been set.
                   CutleryInstance::RefitAll();
               },
               [](float v) { return v > 0.5f ? "스프라이트 높이 (포크 46px · 나이프 86px @1080p)" : "텍스처 폭 (2026-09-16~18, 전부 19~35px)"; });
    panel.Knob("  흐려지기 시작/끝 (자루)", {20, 40, 80, 160}, [] { return Shadow::CrowdCount; }, [](float v) { Shadow::CrowdCount = v; },
               [](float v) { return fmt::format("{:.0f}자루까지 선명 → {:.0f}자루에서 예전 (로그)", Shadow::SoloCount, v); });
    // Kept in a member because Step rewrites this one line every frame, while the others wait for
    // a refresh.
    hp = panel.Line(18, {1, 1, 1, 0.6f}, [this] { return HpWords(); });
}

std::string TestVisit::HpWords() const {
    // Not checked for null, as TestRoom::Enter begins a visit only when the controller is there.
    const LevelController* level = LevelController::Instance;
    // A blow can take more than is left, so the display stops at 0: 20000 less 40000 would
    // otherwise read as -20000.
    return fmt::format("HP {} / {}   커틀러리 {}   {}", NumberFormat::Short(std::max(0.0, level->CurrentHp())), NumberFormat::Short(level->MaxHp()),
                       CutleryInstance::Active.size(), throwing ? "자동 던지기 중" : "");
}

// A real one. The end of the visit brings back what the room knows of; upgrades and cutlery stay reset.
void TestVisit::PlayAscension() {
    AscensionSystem* ascension = AscensionSystem::Instance;
    AscensionCeremony* ceremony = AscensionCeremony::Instance;
    // A ceremony that is already playing is left alone, so a second press starts nothing.
    if (!ascension || !ceremony || ceremony->Playing) return;
    // Between two runs there is none to end, so the game is entered first and the ceremony has a
    // run to work on.
    if (ascension->AwaitingReentry()) ascension->EnterGame();
    // Hides the panel without the small button that Show would leave. The flag below tells Step to
    // bring it back once the ceremony is over.
    panel.LeaveStage(true);
    offStage = true;
    // The ceremony decides when each of the two is called: one ends the run, the other opens the
    // skill tree. If the tree was closed when the visit began, RestoreRun closes it again.
    ceremony->Play([] { AscensionSystem::Instance->Ascend(); }, [] {
        if (SkillTreeWindow::Instance) SkillTreeWindow::Instance->Open();
    });
}

} // namespace Marrowvane
