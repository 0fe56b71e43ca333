#include "landing/LandingSpecials.h"

#include "audio/AudioPool.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "effects/FxBits.h"
#include "effects/ImpactFx.h"
#include "effects/LevelBurstFx.h"
#include "effects/NumberPopup.h"
#include "effects/SurfaceDebris.h"
#include "garden/Garden.h"
#include "garden/GardenFieldFx.h"
#include "hud/GardenEffectChip.h"
#include "landing/LandingResolver.h"
#include "pickups/PickupSystem.h"
#include "platform/PerfMarks.h"
#include "platform/TimeDirector.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/Contribution.h"
#include "run/CutleryTable.h"
#include "run/Homeward.h"
#include "run/LevelController.h"
#include "run/RunRecord.h"
#include "run/SpecialKeys.h"
#include "surfaces/ErosionMask.h"
#include "surfaces/SurfaceRenderer.h"
#include "toys/VoidRift.h"

namespace Marrowvane {
namespace {

constexpr int MineOrder = 580;
constexpr double ShockShakeGap = 0.4, MineShakeGap = 0.5;

// Hops may change the list of pieces: it is walked by its places.
template <class Visit> void ForGroundedWithin(Vec2 at, float radius, Visit visit) {
    for (std::size_t i = 0; i < CutleryInstance::Active.size(); ++i) {
        CutleryInstance* piece = CutleryInstance::Active[i];
        if (piece && piece->IsGrounded() && Distance(piece->GetNode().Position().XY(), at) <= radius && !visit(*piece)) return;
    }
}

void Hurt(Vec2 at, double damage, std::string_view id, RunRecord::Source source, NumberPopup::Mark mark) {
    if (!(damage > 0) || !LevelController::Instance) return;
    if (NumberPopup::Instance) NumberPopup::Instance->Report(at, damage, mark);
    Contribution::Add(Contribution::Kind::Damage, id, damage);
    RunRecord::Add(source, damage);
    LevelController::Instance->TakeDamageAt(at, damage);
}

void ShakeNowAndThen(double& last, double gap, float amplitude, float seconds) {
    if (!LevelBurstFx::Instance || Time::Real() - last < gap) return;
    last = Time::Real();
    LevelBurstFx::Instance->Shake(amplitude, seconds, FxWeight::Small);
}

void Impact(Vec2 at, float intensity, Color rind) {
    if (ImpactFx::Instance) ImpactFx::Instance->Emit(at, intensity, rind);
}

} // namespace

void LandingSpecials::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &LandingSpecials::ClearNow);
    mines.Build(GetNode(), MineOrder);
    bolts.Build(GetNode(), MineOrder + 30);
    zones.Build(GetNode());
}

void LandingSpecials::Update() {
    mines.Step();
    bolts.Step();
    zones.Step();
    fizz.Step([this] { return MayHop(); }, [this](CutleryInstance& piece) { return Hop(piece); });
}

void LandingSpecials::ClearNow() {
    mines.Clear();
    bolts.Clear();
    zones.Clear();
    fizz.Clear();
    GardenEffectChip::ClearAll();
}

void LandingSpecials::SampleSpot(Vec2 at, double& goldFactor, double& damageFactor, bool withZones) {
    goldFactor = damageFactor = 1;
    if (withZones) zones.Sample(at, goldFactor, damageFactor);
    double both = withZones ? VoidRift::ZoneMultiplier(at) : 1;
    if (fizz.Surging()) {
        both *= fizz.surgeFactor;
        if (GardenFieldFx::Instance) GardenFieldFx::Instance->SurgeLanding(at);
    }
    goldFactor *= both;
    damageFactor *= both;
}

bool LandingSpecials::IsStarSpot(Vec2 at, float pad) const {
    if (zones.Covers(at, pad)) return true;
    for (const Vec2 off : {Vec2{}, Vec2{pad, 0}, Vec2{-pad, 0}, Vec2{0, pad}, Vec2{0, -pad}})
        if (VoidRift::ZoneMultiplier(at + off) > 1) return true;
    return false;
}

void LandingSpecials::OnLanding(const CutleryDef& by, Vec2 at, double gold, double damage, bool manual, int weight) {
    static const EffectTarget Shockwave(SpecialKeys::Shockwave), GoldBurst(SpecialKeys::GoldBurst), Mine(SpecialKeys::Mine),
        Lightning(SpecialKeys::Lightning), MiniCutlery(SpecialKeys::MiniCutlery);
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    if (Homeward::Quiet() || !tree) return;

    if (manual)
        for (int mine = 0; mine < MaxMines; ++mine)
            if (const auto place = mines.SetOff(mine, at)) Detonate(*place, damage);
    if (manual && Random::Roll(tree->SpecialChanceFor(Shockwave, by.target))) FireShockwave(at);
    if (Random::Roll(tree->SpecialChanceFor(GoldBurst, by.target))) FireGoldBurst(by, at, gold);
    if (Random::Roll(tree->SpecialChanceFor(Mine, by.target))) LayMine(at);
    if (manual && Random::Roll(tree->SpecialChanceFor(Lightning, by.target))) FireLightning(at, damage);
    LendMinis(by, at, tree->SpecialChanceFor(MiniCutlery, by.target), weight);
    if (Garden::Instance && Garden::Instance->ReportLanding(at, weight)) {
        Impact(at, 0.4f, {0.5f, 0.8f, 0.4f});
        if (AudioPool::Instance && !AudioPool::AsmrQuiet()) AudioPool::Instance->PlayJar();
    }
}

// --- Hops ---

bool LandingSpecials::MayHop() const { return hopsThisFrame < TimeDirector::InThisFrame(LandingResolver::MaxTriggersPerFrame); }

bool LandingSpecials::Hop(CutleryInstance& piece) {
    const bool hops = piece.TryHop(HopSource::Chain);
    hopsThisFrame += hops;
    return hops;
}

int LandingSpecials::HopAround(Vec2 at, float radius, int most) {
    int hopped = 0;
    ForGroundedWithin(at, radius, [&](CutleryInstance& piece) {
        if (hopped >= most || !MayHop()) return false;
        hopped += Hop(piece);
        return true;
    });
    return hopped;
}

// --- Each special ---

void LandingSpecials::FireShockwave(Vec2 at) {
    const PerfMarks::Stage stage(PerfMarks::Shockwave);
    if (HopAround(at, shockwaveRadius, shockwaveMaxTargets) == 0) return;
    if (SurfaceDebris::Instance) SurfaceDebris::Instance->Landing(at, shockwaveImpactIntensity);
    ShakeNowAndThen(lastShockShake, ShockShakeGap, shockwaveShake, 0.16f);
}

void LandingSpecials::FireGoldBurst(const CutleryDef& by, Vec2 at, double gold) {
    const PerfMarks::Stage stage(PerfMarks::GoldBurst);
    PickupSystem* pickups = PickupSystem::Instance;
    if (!(gold > 0) || !pickups) return;
    const double share = GoldBurstCoin(gold);
    int coins = 0;
    ForGroundedWithin(at, goldBurstRadius, [&](CutleryInstance& piece) {
        pickups->SpawnGold(piece.GetNode().Position().XY(), share);
        Contribution::Add(Contribution::Kind::Gold, by.id, share);
        RunRecord::AddGold(RunRecord::Source::GoldBurst, share);
        return ++coins < goldBurstMaxTargets;
    });
    if (coins > 0 && AudioPool::Instance && !AudioPool::AsmrQuiet()) AudioPool::Instance->PlayCoin();
}

void LandingSpecials::LayMine(Vec2 at) {
    const auto place = mines.Lay(at);
    const SurfaceRenderer* surface = SurfaceRenderer::Instance;
    if (!place || !FxBits::Instance || !surface) return;
    FxBits::Instance->Scatter(FxBits::Instance->Chips(), *place, FxBits::Count(3),
                              {0.8f, 1.8f, 1.4f, 0.25f, 0.4f, surface->CurrentRindColor(), surface->CurrentFleshColor(), 3});
}

void LandingSpecials::Detonate(Vec2 mine, double damage) {
    const PerfMarks::Stage stage(PerfMarks::Mines);
    Hurt(mine, MineDamage(damage), Contribution::Mine, RunRecord::Source::Mine, NumberPopup::Mark::Emphasis);
    HopAround(mine, mineBlastRadius, mineBlastMaxTargets);
    const SurfaceRenderer* surface = SurfaceRenderer::Instance;
    if (FxBits::Instance) FxBits::Instance->MineBlast(mine, mineBlastRadius, surface ? surface->CurrentRindColor() : Color{0.5f, 0.3f, 0.3f});
    if (ErosionMask::Instance) ErosionMask::Instance->StampRaw(mine, 0.45f, 0.4f, 1.6f);
    ShakeNowAndThen(lastMineShake, MineShakeGap, mineShake, mineShakeSeconds);
}

CutleryInstance* LandingSpecials::NextForLightning(Vec2 from, std::span<const Ref<CutleryInstance>> struck) const {
    CutleryInstance* nearest = nullptr;
    float reach = lightningRadius;
    ForGroundedWithin(from, lightningRadius, [&](CutleryInstance& piece) {
        const float distance = Distance(piece.GetNode().Position().XY(), from);
        if (distance < reach && std::find(struck.begin(), struck.end(), &piece) == struck.end()) {
            nearest = &piece;
            reach = distance;
        }
        return true;
    });
    return nearest;
}

// From piece to piece; the fruit is hurt once, where it ends.
void LandingSpecials::FireLightning(Vec2 from, double damage) {
    const PerfMarks::Stage stage(PerfMarks::Lightning);
    std::array<Ref<CutleryInstance>, MaxBolts> struck;
    const int most = MostBolts();
    int count = 0;
    while (count < most && MayHop()) {
        CutleryInstance* next = NextForLightning(from, std::span(struck).first(std::size_t(count)));
        if (!next) break;
        const Vec2 at = next->GetNode().Position().XY();
        bolts.Draw(from, at);
        struck[std::size_t(count++)] = next;
        Hop(*next);
        from = at;
    }
    if (count == 0) return;
    Hurt(from, LightningDamage(damage, count), Contribution::Zap, RunRecord::Source::Zap, NumberPopup::Mark::None);
    Impact(from, 0.5f, {0.75f, 0.9f, 1});
}

void LandingSpecials::LendMinis(const CutleryDef& by, Vec2 at, float chance, int weight) {
    const PerfMarks::Stage stage(PerfMarks::Mini);
    if (!(chance > 0) || !CutlerySpawner::Instance) return;
    int lucky = 0;
    for (int roll = std::min(weight, MostMiniRolls); roll > 0; --roll) lucky += Random::Value() < chance;
    if (lucky > 0 && CutlerySpawner::Instance->LendTemporary(miniCount * lucky, at, miniSeconds, by.id, weight) > 0) Impact(at, 0.6f, {0.9f, 0.95f, 1});
}

} // namespace Marrowvane
