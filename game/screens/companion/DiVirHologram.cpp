/*
 * Animates the hologram's material by clock time. Create copies the loaded material into one for
 * the body and one for the bits; Tick has to run each frame and writes the roll, the glitch and
 * the reveal into the body's shader values. Summon only arms the reveal, and Reveal starts it once
 * nothing covers the field.
 */
#include "companion/DiVirHologram.h"

#include "engine/core/Assets.h"
#include "kit/UiMotion.h"
#include "platform/GameSettings.h"

namespace Marrowvane {

namespace {

// Rows of the figure, and values that mean "nowhere" and "everywhere".
constexpr int Top = 4, Bottom = 47, Rows = Bottom - Top + 1, BandRows = 2;
constexpr float NoBand = -999, Whole = 999;

constexpr double RollSeconds = 1.4, RollEvery = 5, FirstRoll = 1, GlitchSeconds = 0.07, RevealSeconds = 0.45;
constexpr double GlitchPause[] = {6, 10};
constexpr int FirstGlitchRow = 18, LastGlitchRow = 42;

const ShaderId RollRow("_HoloRollRow"), RevealRow("_HoloReveal"), GlitchRow("_HoloGlitchRow"), GlitchRows("_HoloGlitchRows"), GlitchShift("_HoloGlitchShift");

} // namespace

std::unique_ptr<DiVirHologram> DiVirHologram::Create() {
    const auto* look = Assets::Load<Material>("Materials/UIHologram");
    if (look) return std::unique_ptr<DiVirHologram>(new DiVirHologram(*look));
    Log::Warning("DiVirHologram: Resources/Materials/UIHologram 없음 — 홀로그램 Di-Vir을 원래 그림으로 세운다.");
    return nullptr;
}

DiVirHologram::DiVirHologram(const Material& look) : body(look.Copy()), bits(look.Copy()) {
    body->name = "UIHologram (Di-Vir)";
    bits->name = "UIHologram (Di-Vir bits)";
}

void DiVirHologram::Summon() {
    revealPending = true;
    revealAt.reset();
    // Row 3 lies just above the figure, so nothing of it shows until the reveal starts.
    body->SetFloat(RevealRow, UiMotion::Reduced() ? Whole : float(Top - 1));
}

void DiVirHologram::Tick(bool covered) {
    Roll();
    Glitch();
    Reveal(covered);
}

void DiVirHologram::Roll() {
    const double now = Time::Real();
    if (!rollFrom) rollFrom = now + FirstRoll;
    const double t = Repeat(now - *rollFrom, RollEvery);
    const bool rolling = t < RollSeconds && !UiMotion::Reduced();
    // The band runs from row 2, just above the figure, to row 47: after 0.7 of the 1.4 seconds it
    // is at 2 + 23 = 25.
    body->SetFloat(RollRow, rolling ? float(Top - BandRows + FloorToInt((Rows + BandRows) * t / RollSeconds)) : NoBand);
}

void DiVirHologram::Glitch() {
    const double now = Time::Real();
    const auto pause = [&] { return chance.Range(GlitchPause[0], GlitchPause[1]); };
    if (!glitchAt) glitchAt = now + pause();
    if (now >= *glitchAt) {
        body->SetInt(GlitchRow, FirstGlitchRow + chance.Below(LastGlitchRow - FirstGlitchRow + 1));
        body->SetInt(GlitchShift, chance.Below(2) ? 1 : -1);
        // Two or three rows shift; with reduced motion or flashing it is none, yet the timer runs
        // on.
        body->SetInt(GlitchRows, UiMotion::Reduced() || GameSettings::ReduceFlashing() ? 0 : 2 + chance.Below(2));
        glitchUntil = now + GlitchSeconds;
        glitchAt = now + pause();
    } else if (now >= glitchUntil && body->GetInt(GlitchRows)) {
        body->SetInt(GlitchRows, 0);
    }
}

void DiVirHologram::Reveal(bool covered) {
    const double now = Time::Real();
    // Reduced motion doesn't wait for a clear field, since no build-up follows.
    if (revealPending && (UiMotion::Reduced() || !covered)) {
        revealPending = false;
        revealAt = now;
    }
    if (!revealAt) return;
    const double u = (now - *revealAt) / RevealSeconds;
    const bool whole = u >= 1 || UiMotion::Reduced();
    if (whole) revealAt.reset();
    // The row goes from 3 to 47, with 25 at half time, and then to the value that shows
    // everything.
    body->SetFloat(RevealRow, whole ? Whole : float(FloorToInt(Top - 1 + (Rows + 1) * u)));
}

} // namespace Marrowvane
