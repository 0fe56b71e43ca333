// How one fruit gives way to the next.

#include "engine/picture/Renderer.h"
#include "kit/SurfaceShader.h"
#include "platform/GameSettings.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "surfaces/ErosionMask.h"
#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {

using namespace SurfaceShader;

// --- One wipe ---

void SurfaceRenderer::StartWipe(Vec2 origin, float delay, Mode mode) {
    // A wipe still running is settled first, without going on to the next of its chain, so that
    // EndWipe doesn't wipe out the state written below.
    if (wiping) EndWipe(false);
    NoteChange();
    wiping = true;
    wipeMode = mode;
    wipeSpeed = 1;
    wipeTarget = -1;
    // Time below zero is the delay: with 0.2 the wipe starts at -0.2, and its front sets out when
    // the clock passes 0.
    wipeElapsed = -std::max(delay, 0.f);
    wipeOrigin = origin;
    wipeStyle = CurrentStyle();
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    const Vec2 farthest{std::max(origin.x - field.Left(), field.Right() - origin.x), std::max(origin.y - field.Bottom(), field.Top() - origin.y)};
    // The distance to the farthest corner, plus some room for the front to leave the field. From
    // the middle of a field of 6 by 8 units that is the length of (3, 4), so 5 + 1.5 = 6.5.
    wipeMaxRadius = farthest.Length() + 1.5f;
    // The shader hears -1, not yet begun, whatever the delay. The call also places the hole of the
    // under layer from wipeElapsed, wipeMode and wipeMaxRadius, so these have to be set by now.
    TellWipe(-1);
    if (material) material->SetFloat(WipeModeOf, float(mode));
    if (underRenderer) underRenderer->SetEnabled(true);
    if (ErosionMask::Instance) ErosionMask::Instance->BeginUnder();
}

// Real time: neither a pause nor a hitstop holds the front.
void SurfaceRenderer::Update() {
    if (!wiping) return;
    // Fruits that are banked while the wipe runs hurry it along. The larger speed is kept, so the
    // front doesn't slow down in the middle of its way.
    if (wipeMode == KillWipe && wipeTarget >= 0 && !chain.empty())
        wipeSpeed = std::max(wipeSpeed, ChainCatchSpeed(WipeDurationOf(wipeStyle), ChainPending() + 1));
    if (wipeSpeed > 1 && GameSettings::ReduceFlashing()) lastHurry = Time::Real();
    // The delay passes at plain speed; the hurry applies from 0 on.
    wipeElapsed += Time::RealDelta() * (wipeElapsed >= 0 ? wipeSpeed : 1);
    TellWipe(wipeElapsed);
    const float duration = wipeMode == DimensionEntry ? DimensionEnterSeconds : wipeMode == DimensionExit ? DimensionExitSeconds : WipeDurationOf(wipeStyle);
    if (wipeElapsed >= duration) EndWipe(true);
}

void SurfaceRenderer::TellWipe(float time) {
    if (material) material->SetVector(Wipe, {wipeOrigin.x, wipeOrigin.y, time, wipeMaxRadius});
    SetUnderHole();
}

void SurfaceRenderer::SetUnderHole() {
    if (!underMaterial || !material) return;
    const Texture* rind = material->GetTexture(RindTex);
    // The size of one texel in world units: a rind 128 wide at 0.5 tiles a unit has 64 texels to a
    // unit, so 1/64. The floor of 1 keeps the division from zero.
    const float texel = 1 / std::max(float(rind ? rind->Width() : 128) * tilesPerUnit, 1.f);
    bool knit = false;
    const float radius = UnderHoleRadius(wipeMode, SurfaceStyle(RoundToInt(material->GetFloat(Style))), wipeElapsed, wipeMaxRadius, texel, knit);
    underMaterial->SetVector(UnderHole, {wipeOrigin.x, wipeOrigin.y, radius, knit ? 1.f : 0.f});
}

// Hands the top layer the look that the wipe led to and puts everything back to rest. With chainOn
// the next banked fruit may start before this returns, so callers can't take the wipe for over
// afterwards.
void SurfaceRenderer::EndWipe(bool chainOn) {
    wiping = false;
    survivesReset = false;
    const bool chained = wipeMode == KillWipe && wipeTarget >= 0 && fruit && fruit->levels;
    // Asked before wipeTarget and wipeMode are reset below, since the answer hangs on both.
    if (chained) {
        lookPending = false;
        ApplyLookFor(material, topLook, fruit->levels->Get(wipeTarget));
    } else if (std::exchange(lookPending, false)) {
        ApplyLook(material, topLook);
    }
    wipeTarget = -1;
    wipeMode = KillWipe;
    if (material) {
        material->SetVector(Wipe, NoWipe);
        material->SetFloat(WipeModeOf, 0);
    }
    if (underRenderer) underRenderer->SetEnabled(false);
    if (ErosionMask::Instance) ErosionMask::Instance->FlushPendingClear();
    if (!chained) return;
    // BeginChainBreak measures from here whether the next break still belongs to the same roll.
    lastChainBreakEnd = Time::Real();
    if (chainOn && !chain.empty() && Chainable()) ContinueChain();
    else chain.clear();
}

// False means that a kill wipe is already running and goes on; then just the origin for the next
// link of the chain has moved.
bool SurfaceRenderer::BeginKillWipe(Vec2 origin, float delay) {
    killArmed = Chainable() && !survivesReset && !(wiping && wipeMode != KillWipe);
    if (killArmed) {
        chainOrigin = origin;
        if (wiping) return false;
    } else {
        chain.clear();
    }
    StartWipe(origin, delay, KillWipe);
    return true;
}

void SurfaceRenderer::BeginResetWipe(Vec2 origin) {
    CancelWipe();
    // Has to follow CancelWipe, since EndWipe clears the flag. While it is set, BeginKillWipe
    // doesn't arm the chain and ClearAll lets the wipe run on.
    survivesReset = true;
    BeginKillWipe(origin, 0);
}

void SurfaceRenderer::CancelWipe() {
    // EndWipe doesn't touch the chain of a wipe without a target, so it is emptied here.
    chain.clear();
    if (wiping) EndWipe(false);
}

void SurfaceRenderer::ClearAll() {
    Ripples.Clear();
    if (!survivesReset) CancelWipe();
}

// --- Kills that come faster than a wipe lasts ---

bool SurfaceRenderer::Chainable() const { return fruit && !fruit->InPreview() && !fruit->HomewardReturn(); }

const LevelDef* SurfaceRenderer::ChainDisplayLevel() const {
    return wiping && wipeMode == KillWipe && wipeTarget >= 0 && fruit && fruit->levels ? fruit->levels->Get(wipeTarget) : nullptr;
}

void SurfaceRenderer::BankLevel(int index) {
    constexpr std::size_t most = 256;
    if (chain.size() >= most) chain.erase(chain.begin());
    chain.push_back(index);
}

// The running wipe gets its target. A long backlog skips fruits that nobody would see.
void SurfaceRenderer::BeginChainBreak(bool continuing) {
    constexpr float slowest = 1.4f, stillRolling = 0.6f;
    const float duration = WipeDurationOf(wipeStyle);
    // As many fruits as fit into 1.2 seconds at plain speed, but at least one: 2 at 0.45 seconds
    // each, 1 at 1.25. The newest stay. The chain must not be empty when this is called.
    const auto keep = std::size_t(std::max(1, FloorToInt(1.2f / duration)));
    if (chain.size() > keep) chain.erase(chain.begin(), chain.end() - std::ptrdiff_t(keep));
    wipeTarget = chain.front();
    chain.erase(chain.begin());
    // The under layer shows the target while the front uncovers it; EndWipe later gives the top
    // layer the same look.
    ApplyLookFor(underMaterial, underLook, fruit->levels->Get(wipeTarget));
    lookPending = false;
    if (!chain.empty()) wipeSpeed = ChainCatchSpeed(duration, ChainPending() + 1);
    else wipeSpeed = continuing || Time::Real() - lastChainBreakEnd < stillRolling ? slowest : 1;
}

void SurfaceRenderer::ContinueChain() {
    StartWipe(chainOrigin, 0, KillWipe);
    // Has to come after StartWipe, which resets the target to -1 and the speed to 1.
    BeginChainBreak(true);
    OnChainBreak(chainOrigin, wipeSpeed, topDef);
}

// --- Soft changes ---

// With flashes reduced, fruits that follow each other quickly don't each fill the field: the picture goes from one to the other
// more slowly than they do, and of those between hardly a shade is seen. Rules, sounds and the wipes themselves know nothing of it.
void SurfaceRenderer::NoteChange() {
    constexpr double Quickly = 0.6;
    const double now = Time::Real(), since = now - std::exchange(lastChange, now);
    if (since < Quickly && GameSettings::ReduceFlashing()) lastHurry = now;
}

float SurfaceRenderer::Drift() const {
    constexpr float Seconds = 0.4f, Calms = 1.2f;
    // A share of 0 gives the full 0.4 seconds of lag, 0.75 gives 0.1, and 1 gives none.
    return Seconds * (1 - Time::Share(Time::Real(), lastHurry, Calms));
}

// --- The dent ---

void SurfaceRenderer::SetPinch(Vec2 centre, float amount, float radius) {
    // TexelPass takes a third number of 0 for no dent, so an amount of 0 brings back its shorter
    // program.
    if (material) material->SetVector(KillPinch, {centre.x, centre.y, -amount * tilesPerUnit, std::max(radius, 0.01f)});
}

} // namespace Marrowvane
