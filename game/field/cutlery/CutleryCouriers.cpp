// What is merged away flies to what absorbs it, wave by wave.

#include "cutlery/CutlerySpawner.h"

#include "engine/core/Ease.h"
#include "engine/picture/Renderer.h"
#include "engine/sound/Sound.h"
#include "audio/AudioPool.h"
#include "cutlery/CutleryInstance.h"
#include "platform/ProceduralClips.h"

namespace Marrowvane {
namespace {

constexpr int VisibleAWave = 12, ChimesAWave = 8, MostCouriers = 48, CourierOrder = 850;
constexpr float WaveLead = 0.05f, WaveGap = 0.07f, WaveSpread = 1.2f;  // seconds
constexpr float DropHeight = 7, DropSeconds = 0.42f, HopSeconds = 0.3f, HopHeight = 0.8f;

Vec2 PlaceOf(const CutleryInstance& piece) { return piece.visual->Position().XY(); }

} // namespace

// --- Planning ---

CutlerySpawner::WaveGroup& CutlerySpawner::AddGroup(CutleryInstance* target) {
    // Finish with the reference before the next AddGroup, which may move the groups.
    waveGroups.emplace_back().target = target;
    return waveGroups.back();
}

void CutlerySpawner::RouteTier(const Pieces& pieces, std::vector<Vec2>& leaving, bool dropInNew, Wave& wave) {
    // Groups of tiers routed earlier stay in the list; the matching below starts here and leaves
    // them alone.
    const std::size_t first = waveGroups.size();

    // First, every piece that gained gets the nearest of those that leave.
    for (const auto& gainer : gainers) {
        WaveGroup& group = AddGroup(gainer);
        // More gainers than leavers: the rest drop from the sky if that is wanted. Otherwise the
        // group stays empty, and LaunchWave sends it an invisible courier.
        if (leaving.empty()) {
            group.sky = dropInNew;
            continue;
        }
        const Vec2 at = PlaceOf(*gainer);
        const auto nearest = std::ranges::min_element(leaving, {}, [&](Vec2 from) { return (from - at).SqrLength(); });
        group.from.push_back(*nearest);
        // Each place is given out once, so gainers that come first in the list have the first
        // choice.
        leaving.erase(nearest);
    }

    // Then the others that leave join the group that is nearest to them.
    for (Vec2 from : leaving) {
        const auto distance = [&](const CutleryInstance& piece) { return (PlaceOf(piece) - from).SqrLength(); };
        WaveGroup* nearest = nullptr;
        for (std::size_t i = first; i < waveGroups.size(); ++i)
            if (!nearest || distance(*waveGroups[i].target) < distance(*nearest->target)) nearest = &waveGroups[i];
        // Without gainers the first leaver opens a group for the piece nearest to it, and the next
        // ones find that group and join it. In a tier without pieces or groups they are dropped.
        if (!nearest && !pieces.empty())
            nearest = &AddGroup(*std::ranges::min_element(pieces, {}, [&](const auto& piece) { return distance(*piece); }));
        if (nearest) nearest->from.push_back(from);
    }

    // If something falls from the sky, the first such target is handed to the wave as its place,
    // with the 0.42 s that a drop takes.
    const auto sky = std::find_if(waveGroups.begin() + std::ptrdiff_t(first), waveGroups.end(), [](const WaveGroup& group) { return group.sky; });
    if (sky != waveGroups.end()) wave.Begin(PlaceOf(*sky->target), DropSeconds);
}

// The wave spreads outwards from its cause. Only some couriers are drawn, but every group gets at least one.
void CutlerySpawner::LaunchWave(const Wave& wave) {
    if (waveGroups.empty()) return;
    // Squared distances are enough for sorting. A target may be gone by now; its group sorts first
    // and is skipped below.
    for (WaveGroup& group : waveGroups) group.distance = group.target ? (PlaceOf(*group.target) - wave.cause).SqrLength() : 0;
    std::ranges::stable_sort(waveGroups, {}, &WaveGroup::distance);

    chimesLeft = ChimesAWave;
    // Small waves keep the gap of 0.07 s, large ones are squeezed: 40 groups get 1.2 / 40 = 0.03 s
    // each, so the last starts 1.17 s after the first.
    const float step = std::min(WaveSpread / float(waveGroups.size()), WaveGap);
    int drawn = 0, hops = 0;
    for (const WaveGroup& group : waveGroups) {
        if (!group.target) continue;
        CutleryInstance& target = *group.target;
        if (group.sky) {
            LaunchFromSky(target, drawn++ < VisibleAWave);
            continue;
        }
        const float delay = wave.delay + WaveLead + step * float(hops++);
        bool sent = false;
        for (Vec2 from : group.from) {
            const bool visible = drawn < VisibleAWave;
            // Once 12 are drawn, a group still sends one invisible courier, so that its target
            // gets its arrival at the right time.
            if (!visible && sent) break;
            LaunchCourier(target, from, delay, visible);
            drawn += visible;
            sent = true;
        }
        // No place to come from: an invisible courier starts at the target itself and just keeps
        // the time.
        if (!sent) LaunchCourier(target, PlaceOf(target), delay, false);
    }
    waveGroups.clear();
}

void CutlerySpawner::LaunchFromSky(CutleryInstance& target, bool visible) {
    Vec2 from;
    float tilt = 0;
    // SkyFrom may supply a place and a tilt; otherwise the piece drops from 7 units straight
    // above. The pointer to the local tilt is read during the call and not stored.
    if (SkyFrom && target.def && SkyFrom(*target.def, from, tilt)) LaunchCourier(target, from, 0, visible, true, &tilt);
    else LaunchCourier(target, PlaceOf(target) + Vec2{0, DropHeight}, 0, visible, true);
}

// --- Flying ---

void CutlerySpawner::LaunchCourier(CutleryInstance& target, Vec2 from, float delay, bool visible, bool drops, const float* tilt) {
    // Announced before any way out, because ArriveCourier reports the arrival that answers it.
    target.ExpectMerge();
    const SpriteRenderer* body = target.visualRenderer;
    // With 48 couriers under way, or no picture to copy, the merge arrives at once instead of
    // waiting.
    if (couriers.size() >= MostCouriers || !body || !body->GetSprite()) return ArriveCourier(target);

    Courier courier;
    // Nodes are reused, so all fields that a flight depends on are set again below.
    if (idleCouriers.empty()) {
        courier.node = Node::Create("[Merge] Courier", &GetNode());
        courier.node->SetActive(false);
        courier.renderer = courier.node->Add<SpriteRenderer>();
        courier.renderer->SetOrder(CourierOrder);
    } else {
        courier = idleCouriers.back();
        idleCouriers.pop_back();
    }
    courier.target = &target;
    courier.from = from;
    courier.start = Time::Now() + delay;
    courier.seconds = drops ? DropSeconds : HopSeconds;
    courier.spin = drops ? 0 : Random::Value() < 0.5f ? -360 : 360;
    courier.tilt = tilt ? *tilt : 0;
    courier.drops = drops;
    courier.lateral = tilt != nullptr;
    courier.visible = visible;
    courier.renderer->SetSprite(body->GetSprite());
    courier.renderer->SetMaterial(body->GetMaterial());
    courier.renderer->color = {body->color.r, 1, body->color.b, 1};  // its grade, without flash and unburied
    courier.node->layer = body->GetNode().layer;
    couriers.push_back(courier);
}

void CutlerySpawner::StepCouriers() {
    // Backwards, because erasing an entry shifts just those that have already been stepped.
    for (std::size_t i = couriers.size(); i-- > 0;) {
        Courier& courier = couriers[i];
        const float u = float((Time::Now() - courier.start) / courier.seconds);
        CutleryInstance* target = courier.target;
        // A courier whose target has vanished retires without an arrival.
        if (u >= 1 || !target) {
            courier.node->SetActive(false);
            courier.target = nullptr;
            idleCouriers.push_back(courier);
            // This ends the use of the courier reference, which is why the target was copied out
            // above.
            couriers.erase(couriers.begin() + std::ptrdiff_t(i));
            if (target) ArriveCourier(*target);
            continue;
        }
        // Invisible couriers go no further than this; they are there for their timing.
        if (u < 0 || !courier.visible) continue;

        Node& node = *courier.node;
        // Read anew in each frame, so the courier still ends on a target that moves.
        const Vec2 to = PlaceOf(*target);
        Vec2 at = Lerp(courier.from, to, u * u);
        float angle = 0;
        if (!courier.drops) {
            at.y += std::sin(Pi * u) * HopHeight;
            angle = u * courier.spin;
        } else if (courier.lateral) {
            // Sideways it is fast at first while the fall is slow, which bends the path. The tilt
            // is gone on arrival.
            at.x = courier.from.x + Ease::OutCubic(u) * (to.x - courier.from.x);
            angle = (1 - u) * courier.tilt;
        }
        node.SetPosition(at);
        node.SetLocalAngle(angle);
        // Shrinks to 0.7 of the target's scale over the last 30% of the flight.
        node.SetLocalScale(target->visual->WorldScale() * (1 - 0.3f * Clamp01((u - 0.7f) / 0.3f)));
        // Switched on after it has been placed, so a reused node doesn't flash up where its last
        // flight ended.
        if (!node.ActiveSelf()) node.SetActive(true);
    }
}

// Ends all flights and keeps the nodes for reuse. The targets get no OnMergeArrived from here.
void CutlerySpawner::RecallCouriers() {
    for (Courier& courier : couriers) {
        courier.node->SetActive(false);
        courier.target = nullptr;
        idleCouriers.push_back(courier);
    }
    couriers.clear();
}

void CutlerySpawner::ArriveCourier(CutleryInstance& target) {
    target.OnMergeArrived();
    // A target with several couriers chimes at the last one. The budget of 8 a wave is touched
    // just then, since the first condition is tested before it.
    if (target.PendingMerges() == 0 && chimesLeft-- > 0) PlayMergeChime();
}

void CutlerySpawner::PlayMergeChime() {
    if (!AudioPool::Instance || AudioPool::AsmrQuiet()) return;
    // Made at the first chime and shared by all spawners from then on.
    static Ref<Clip> chime;
    if (!chime) chime = ProceduralClips::Chime(1318.5f, 1760, 0.16f);
    AudioPool::Instance->PlayLadder(chime, 0.32f, AudioPool::Channel::Pickup);
}

} // namespace Marrowvane
