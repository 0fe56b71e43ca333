/*
 * Sends pieces off one after another: each rises, hovers, dissolves while specks fly from it, and
 * is then removed. Send takes a batch from the spawner and gives each piece its start, and Tick
 * derives height, shade and dissolve from the time since then. Only what must not happen twice is
 * remembered: the two sounds and the specks already thrown. HomewardVeil supplies the dark that a
 * piece sheds as it rises.
 */
#include "story/homeward/HomewardFarewell.h"

#include "engine/core/Ease.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "audio/AudioPool.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "effects/FxBits.h"
#include "kit/TT.h"
#include "kit/UiScale.h"
#include "platform/ProceduralClips.h"
#include "story/homeward/HomewardVeil.h"

namespace Marrowvane {
namespace {

constexpr int LeaverOrder = HomewardVeil::FieldOrder + 1;
constexpr float RiseUnits = 1.4f, RiseAfter = 0.3f, SpreadSeconds = 0.9f, LongestGap = 0.3f, LitAfter = 0.5f;
constexpr int SpecksOfBatch = 360, FewestSpecks = 6, MostSpecks = 170, SpecksWithoutSprite = 60;
constexpr double SoundGap = 0.5;

int SpeckCount(const CutleryInstance& piece) {
    const Sprite* sprite = piece.visualRenderer ? piece.visualRenderer->GetSprite() : nullptr;
    // Half the area of the sprite's rectangle: 16 by 16 texels give 128.
    const int texels = sprite ? RoundToInt(double(sprite->PixelRect().width * sprite->PixelRect().height) * 0.5) : SpecksWithoutSprite;
    return std::min(FxBits::Count(float(texels)), MostSpecks);
}

// How large a pixel of the 1920 × 1080 layout is in the world.
float WorldPixel() {
    // The same as a camera with a half height of 5 gives below: 10 units over 1080 pixels.
    if (UiScale::Active()) return 1 / 108.f;
    const Camera* camera = Camera::Main();
    return camera ? 2 * camera->halfHeight / 1080 : 1 / 36.f;
}

} // namespace

void HomewardSound::Play(float pitch) {
    const double now = Time::Real();
    // Each sound has its own clock. Of three starts 0.3 seconds apart, the first and the third are
    // heard.
    if (!AudioPool::Instance || now - last < SoundGap) return;
    last = now;
    if (!clip) clip = make(length);
    AudioPool::Instance->Play(clip, volume, AudioPool::Channel::UI, {.pitch = pitch, .force = true});
}

HomewardFarewell::HomewardFarewell(const HomewardVeil& veil)
    : veil(veil), lift(ProceduralClips::FarewellLift, 1.4f, 0.5f), scatter(ProceduralClips::FarewellScatter, 1, 0.3f) {}

void HomewardFarewell::Send(std::vector<Ref<CutleryInstance>> batch, Vec2 from) {
    // Pieces that are gone must be out before the sort, which reads their positions.
    std::erase_if(batch, [](const auto& piece) { return !piece; });
    if (batch.empty()) return;
    std::ranges::stable_sort(batch, {}, [&](const auto& piece) { return (piece->GetNode().Position().XY() - from).SqrLength(); });
    // The specks are shared out: 4 pieces may have up to 90 each, while 100 would get 3 and are
    // raised to 6.
    const int count = int(batch.size()), specks = std::max(FewestSpecks, SpecksOfBatch / count);
    // Two pieces start 0.3 seconds apart, ten 0.1, so that the last follows 0.9 after the first. A
    // single piece has no gap to divide by.
    const float gap = count < 2 ? 0 : std::min(LongestGap, SpreadSeconds / float(count - 1));
    double start = Time::Real();
    for (const auto& piece : batch) {
        if (CutlerySpawner::Instance) CutlerySpawner::Instance->Release(piece);
        piece->ResetToIdle();
        // A disabled piece is also passed over by HomewardArmy when it drives the hops.
        piece->SetEnabled(false);
        piece->SetFarewellDissolve(0);
        if (piece->visualRenderer) piece->visualRenderer->SetOrder(LeaverOrder);
        leavers.push_back({piece, start, std::min(specks, SpeckCount(*piece))});
        // Shaded right away, since its new order already puts it above the veil and it would look
        // too bright until the next Tick.
        Light(leavers.back());
        start += double(gap);
    }
}

void HomewardFarewell::Tick(float progress) {
    std::erase_if(leavers, [&](Leaver& leaver) { return !leaver.piece || !Step(leaver, progress); });
}

// It stands above the veil, whose dark leaves it as it rises.
void HomewardFarewell::Light(const Leaver& leaver) const {
    const Color dark = veil.OverField();
    // Before its start a piece keeps the whole dark, after a quarter of a second half of it, and
    // after LitAfter none.
    leaver.piece->SetFarewellShade(dark.WithAlpha(dark.a * (1 - Clamp01(float(Time::Real() - leaver.start) / LitAfter))));
}

bool HomewardFarewell::Step(Leaver& leaver, float progress) {
    const float age = float(Time::Real() - leaver.start);
    CutleryInstance& piece = *leaver.piece;
    Light(leaver);
    if (age < 0) return true;
    // The exchange lets it sound once for each piece. The pitch sinks from 1 to 0.84 along the way
    // home.
    if (!std::exchange(leaver.lifted, true)) lift.Play(1 - 0.16f * Clamp01(progress));
    // Negative while it rises and hovers. The rise is capped at 1, which holds it still while it
    // hovers.
    const float dissolved = (age - RiseSeconds - HoverSeconds) / GoneSeconds;
    if (dissolved < 0) {
        const float risen = Ease::OutCubic(std::min(age / RiseSeconds, 1.f));
        piece.SetFarewellLift(RiseUnits * risen, risen);
        return true;
    }
    if (dissolved >= 1) {
        piece.Remove();
        return false;
    }
    if (!std::exchange(leaver.scattered, true)) scatter.Play();
    // Goes on from the height where the hover ended, 1.4, towards 1.7, so there is no jump.
    piece.SetFarewellLift(RiseUnits + RiseAfter * dissolved, 1);
    piece.SetFarewellDissolve(dissolved);
    ThrowSpecks(leaver, dissolved);
    return true;
}

// Most of them leave from where it dissolves right now.
void HomewardFarewell::ThrowSpecks(Leaver& leaver, float dissolved) {
    if (!FxBits::Instance || leaver.specks < 1) return;
    // The factor 1.05 has all specks out at about 0.95, because Step removes the piece at 1
    // without coming here again. Of 100 specks, 42 are out at 0.4.
    const int wanted = std::min(leaver.specks, RoundToInt(double(Clamp01(1.05f * dissolved) * float(leaver.specks))));
    const float pixel = WorldPixel();
    for (; leaver.thrown < wanted; ++leaver.thrown) {
        float height = Random::Value();
        for (int i = 0; i < 3; ++i) {
            // At 0.5 dissolved, a draw of 0.5 gives the height 0.5, while a draw of 0 falls below
            // the piece and is drawn again. After three misses the random height stands.
            const float edge = 1 - (dissolved - 0.7f * Random::Value()) / 0.3f;
            if (edge < 0 || edge > 1) continue;
            height = edge;
            break;
        }
        const Vec2 at = leaver.piece->BodyPointAt(height);
        const float aside = 20 * (Random::Value() - 0.5f), up = 70 * Random::Value() + 40;
        const Color color = Random::Value() < 0.75f ? TT::Paper : TT::Mid;
        const float size = Random::Value() < 0.3f ? 6 : 3;
        FxBits::Instance->Speck(at, Vec2{aside, up} * pixel, 0.7f + 0.4f * Random::Value(), color, size);
    }
}

} // namespace Marrowvane
