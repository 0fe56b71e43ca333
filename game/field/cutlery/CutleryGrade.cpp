// Merged pieces and their grades, the hand that holds and slams a piece, and the farewell.

#include "cutlery/CutleryInstance.h"

#include "engine/picture/Renderer.h"
#include "effects/MergeFx.h"
#include "platform/GameSettings.h"
#include "progression/SkillTreeSystem.h"
#include "run/CutleryTable.h"

namespace Marrowvane {

// --- Grade ---

void CutleryInstance::SetWeight(int weight, bool flash) {
    Weight = std::max(weight, 1);
    RefreshGrade();
    if (flash) OnMergeArrived();
}

// A fall shows at once; a rise waits for the couriers.
void CutleryInstance::RefreshGrade() {
    grade = SkillTreeSystem::MergeGrade(Weight);
    if (grade >= shownGrade) return;
    shownGrade = grade;
    ApplyColor();
}

void CutleryInstance::OnMergeArrived() {
    if (pendingMerges > 0 && --pendingMerges > 0) return;
    const bool up = shownGrade < grade;
    if (phase != Phase::Idle) {
        promoDue |= up;
    } else if (up) {
        BeginPromotion();
    } else if (!promoting) {
        landStart = Time::Now();
        BeginSettle(1, false);
    }
}

void CutleryInstance::SyncGrade(bool celebrate) {
    if (pendingMerges > 0 || shownGrade >= grade) return;
    if (!celebrate) {
        shownGrade = grade;
        ApplyColor();
    } else if (phase == Phase::Idle) {
        BeginPromotion();
    } else {
        promoDue = true;
    }
}

void CutleryInstance::BeginPromotion() {
    promoDue = promoRevealed = settling = false;
    promoting = true;
    promoStart = Time::Now();
}

void CutleryInstance::RevealGrade() {
    promoRevealed = true;
    shownGrade = grade;
    ApplyColor();
    if (MergeFx::Instance) MergeFx::Instance->Promoted(this, shownGrade);
}

// A still moment, a squash, a pop with a flash.
void CutleryInstance::StepPromotion() {
    constexpr float Stop = 0.06f, Squash = 0.08f, Pop = 0.2f;
    const float since = float(Time::Now() - promoStart) - Stop;
    if (since < 0) return Stand();
    if (!promoRevealed) RevealGrade();
    const float flash = GameSettings::ReduceFlashing() ? 0 : 1;
    if (since < Squash) {
        promoFlash = (1 - 0.5f * since / Squash) * flash;
        PoseOnGround(0, {1.15f, 0.8f});
    } else if (since < Squash + Pop) {
        const float p = (since - Squash) / Pop, swell = 1 + 0.2f * std::sin(Pi * p);
        promoFlash = std::max(0.f, 0.5f - p) * flash;
        PoseOnGround(0, {swell, swell});
    } else {
        promoting = false;
        promoFlash = 0;
        Stand();
        clipFraction = EmbedFraction();
    }
    ApplyColor();
}

void CutleryInstance::FinishPromotionNow() {
    if (!promoting) return;
    if (!promoRevealed) RevealGrade();
    promoting = false;
    promoFlash = 0;
    ApplyColor();
}

// --- Held and slammed ---

bool CutleryInstance::BeginHold() {
    if (phase != Phase::Idle || !def || showcase) return false;
    FinishPromotionNow();
    phase = Phase::Held;
    groundStart = GetNode().Position().XY();
    holdStart = Time::Now();
    tilt = 0;
    settling = false;
    SetClip(0);
    UpdateOrder();
    return true;
}

void CutleryInstance::HoldAt(Vec2 ground, float degrees) {
    if (phase != Phase::Held) return;
    const float left = 1 - Time::Share(Time::Now(), holdStart, 0.22f), grasp = 1 - left * left;
    GetNode().SetPosition(Lerp(groundStart, ground, grasp));
    tilt = grasp * degrees;
    Pose({}, tilt, BaseScale());
    ApplyShadowHeight(0.6f * grasp);
}

void CutleryInstance::SlamTo(Vec2 target, float delay) {
    if (phase != Phase::Held) return;
    phase = Phase::Slam;
    slamDelay = delay;
    phaseStart = Time::Now();
    groundStart = GetNode().Position().XY();
    groundTarget = OntoField(target);
    lastHopSource = HopSource::Auto;
}

void CutleryInstance::StepSlam() {
    const float u = std::min(1.f, float(Time::Now() - phaseStart - slamDelay) / 0.16f);
    if (u < 0) return;
    const float way = u * u;
    GetNode().SetPosition(Lerp(groundStart, groundTarget, way));
    Pose({}, (1 - way) * tilt, BaseScale() * Vec2{1 - 0.3f * motion.stretchAmount * way, 1 + 0.6f * motion.stretchAmount * way});
    ApplyShadowHeight((1 - way) * 0.6f);
    if (u >= 1) Land();
}

void CutleryInstance::ResetToIdle() {
    phase = Phase::Idle;
    settling = promoting = promoDue = false;
    promoFlash = 0;
    pendingMerges = 0;
    shownGrade = grade;
    Stand();
    ApplyShadowHeight(0);
    SetClip(EmbedFraction());
    UpdateOrder();
    lastHopSource = HopSource::Manual;
}

// --- Farewell ---

void CutleryInstance::SetFarewellLift(float height, float shadowFraction) {
    Pose({0, height}, 0, BaseScale());
    ApplyShadowHeight(shadowFraction);
    const float buried = EmbedFraction() * 2 * bodyHalf.y * BaseScale().y;
    const float clip = buried > 1e-4f ? EmbedFraction() * Clamp01(1 - height / buried) : 0;
    if (!Approximately(clip, clipFraction)) SetClip(clip);
}

Material* CutleryInstance::FarewellMaterialFor(Material* source) {
    static Ref<Material> shared;  // one for all pieces
    if (!shared && source) {
        shared = source->Copy();
        shared->name = "CutleryFarewell";
        shared->SetKeyword("_DISSOLVE", true);
    }
    return shared;
}

void CutleryInstance::SetFarewellDissolve(float amount) {
    if (!visualRenderer) return;
    static const ShaderId dissolve("_Dissolve"), dissolveUv("_DissolveUv");
    if (!farewell) {
        Material* material = FarewellMaterialFor(visualRenderer->GetMaterial());
        if (!material) return;
        visualRenderer->SetMaterial(material);
        farewell = true;
    }
    visualRenderer->Values().SetFloat(dissolve, Clamp01(amount));
    visualRenderer->Values().SetVector(dissolveUv, {clipUvMin, clipUvRange, 0, 0});
}

void CutleryInstance::SetFarewellShade(Color dark) {
    static const ShaderId shade("_Shade");
    if (farewell) visualRenderer->Values().SetVector(shade, {dark.r, dark.g, dark.b, dark.a});
}

} // namespace Marrowvane
