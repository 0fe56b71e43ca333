/*
 * Sends a wave of hops over the field and keeps a timed surge. Fire lets Pick choose grounded
 * pieces, gives each a moment that grows with its x, and queues them in hops; it also sets the
 * shake and the end of the surge. Step must be called regularly: it takes out the hops that are
 * due and hands them to the caller's callback. Pieces still queued are passed over by the next
 * Pick.
 */
#include "landing/FizzWave.h"

#include "audio/AudioPool.h"
#include "cutlery/CutleryInstance.h"
#include "effects/LevelBurstFx.h"
#include "effects/PokeFx.h"
#include "garden/GardenFieldFx.h"
#include "hud/GardenEffectChip.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {

static float XOf(const CutleryInstance& piece) { return piece.GetNode().Position().x; }

bool FizzWave::Waits(const CutleryInstance& piece) const {
    return std::any_of(hops.begin(), hops.end(), [&](const Hop& hop) { return hop.piece == &piece; });
}

// One for each column of the field, the one at the height of the fruit; then whoever else stands there.
std::vector<CutleryInstance*> FizzWave::Pick(Vec2 origin) const {
    const auto count = std::size_t(Clamp(maxTargets, 1, 64));
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    const float width = std::max(field.width / float(count), 0.01f);
    std::vector<CutleryInstance*> columns(count), standing;
    for (CutleryInstance* piece : CutleryInstance::Active) {
        if (!piece || !piece->IsGrounded() || Waits(*piece)) continue;
        standing.push_back(piece);
        // The clamp puts pieces beyond the field into the outer columns. With a left edge of -8
        // and columns 1 wide, x = 2.3 falls into column 10.
        CutleryInstance*& best = columns[std::size_t(Clamp(ToInt((XOf(*piece) - field.Left()) / width), 0, int(count) - 1))];
        const auto away = [&](const CutleryInstance& one) { return std::abs(one.GetNode().Position().y - origin.y); };
        if (!best || away(*piece) < away(*best)) best = piece;
    }
    std::vector<CutleryInstance*> picked;
    std::copy_if(columns.begin(), columns.end(), std::back_inserter(picked), [](const CutleryInstance* piece) { return piece != nullptr; });
    // The end of the column winners. The fill below compares with these alone and adds others
    // until count is reached.
    const std::size_t byColumn = picked.size();
    for (CutleryInstance* piece : standing)
        if (picked.size() < count
            && std::find(picked.begin(), picked.begin() + std::ptrdiff_t(byColumn), piece) == picked.begin() + std::ptrdiff_t(byColumn))
            picked.push_back(piece);
    // Fire reads the first and last piece as the ends of the wave, and the index as the rank, so
    // the order must run from left to right.
    std::stable_sort(picked.begin(), picked.end(), [](const CutleryInstance* a, const CutleryInstance* b) { return XOf(*a) < XOf(*b); });
    return picked;
}

int FizzWave::Fire(Vec2 origin) {
    const std::vector<CutleryInstance*> picked = Pick(origin);
    if (picked.empty()) return 0;
    constexpr float Narrow = 0.5f;
    const double now = Time::Now();
    const float first = XOf(*picked.front()), last = XOf(*picked.back()), spread = last - first;
    // Bigger waves sound for fewer pieces: 7 are all heard, 8 to 30 every second one, and 40 every
    // fourth, which makes 10 sounds.
    const std::size_t heardEach = picked.size() <= 7 ? 1 : picked.size() <= 30 ? 2 : 4, before = hops.size();
    for (std::size_t i = 0; i < picked.size() && hops.size() < MostHops; ++i) {
        // From -4 to 4, a piece at 0 gets 0.5 and hops 0.3 s into a wave of 0.6 s. Pieces closer
        // together than Narrow go by rank, which also avoids dividing by a spread near zero.
        const float way = spread >= Narrow ? (XOf(*picked[i]) - first) / spread : picked.size() > 1 ? float(i) / float(picked.size() - 1) : 0;
        hops.push_back({picked[i], now + double(way * waveSeconds), i % heardEach == 0});
    }
    if (hops.size() == before) return 0;

    shakeAt = now + double(0.6f * waveSeconds);
    // A second wave can prolong the surge but not shorten it.
    surgeUntil = std::max(surgeUntil, now + double(surgeSeconds));
    const float end = spread >= Narrow ? last : std::max(last, PlayfieldBounds::RightWorldLimit());
    if (GardenFieldFx::Instance) GardenFieldFx::Instance->FizzColumn(std::min(origin.x, first), end, waveSeconds);
    GardenEffectChip::ShowFizz(surgeFactor);
    return int(hops.size() - before);
}

void FizzWave::Step(const std::function<bool()>& mayHop, const std::function<bool(CutleryInstance&)>& hop) {
    const double now = Time::Now();
    if (shakeAt && now >= *shakeAt) {
        shakeAt.reset();
        if (LevelBurstFx::Instance) LevelBurstFx::Instance->Shake(shakeAmplitude, shakeSeconds, FxWeight::Small);
    }
    for (std::size_t i = 0; i < hops.size();) {
        if (hops[i].at > now) {
            ++i;
            continue;
        }
        // Due hops stay queued for a later Step.
        if (!mayHop()) return;
        const Hop due = hops[i];
        // The last hop fills the gap, so i stays where it is and that one is looked at next. The
        // order in hops carries no meaning; only the times do.
        hops[i] = hops.back();
        hops.pop_back();
        // A piece that is gone, disabled or unwilling loses its hop without effect or sound; it
        // isn't tried again.
        if (!due.piece || !due.piece->ActiveAndEnabled() || !hop(*due.piece)) continue;
        if (PokeFx::Instance) PokeFx::Instance->Emit(due.piece->GetNode().Position().XY(), 1, false);
        if (due.heard && AudioPool::Instance) AudioPool::Instance->PlayFizz();
    }
}

void FizzWave::Clear() {
    hops.clear();
    surgeUntil = Time::LongAgo;
    shakeAt.reset();
}

} // namespace Marrowvane
