/*
 * Shows relics that were just granted, one after another: each pops up by its plant, is announced,
 * and flies to the machine. OnGranted puts grants in a queue, Update takes out the next when
 * nothing plays, Begin sets it up, and Step moves it along by `clock` until End. `clock` counts
 * the seconds of the current relic, while `fxTime` runs on between relics for the sparks. Under a
 * window or in a pause both stand still, and the relic later goes on from where it was.
 */
#include "relics/RelicCeremony.h"

#include "engine/core/Ease.h"
#include "ascension/ceremony/AscensionCeremony.h"
#include "audio/AudioPool.h"
#include "effects/LevelBurstFx.h"
#include "effects/ScreenFx.h"
#include "garden/GardenView.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiSprites.h"
#include "platform/Moment.h"
#include "platform/TimeDirector.h"
#include "relics/RelicIcons.h"
#include "text/Loc.h"

namespace Marrowvane {
namespace {

// Seconds of one relic.
constexpr float PopSeconds = 0.34f, ToastAt = 0.9f, FlightAt = 1.6f, FlightSeconds = 0.5f, MythicFlightSeconds = 1.2f;
constexpr float SpeedPerWaiting = 0.6f, FastestSpeed = 4, LongestFrame = 0.1f;

// Canvas units.
constexpr float PopFrom = 48, PopTo = 96, Rise = 28, ArrivalSize = 32, SmallestArrival = 8;
constexpr int CanvasOrder = 58, DotsPerFlight = 16;

constexpr Color LegendFlash{1, 0.76f, 0.24f}, MythicFlash{0.78f, 0.49f, 1};

void PunchMachine() { if (GardenView::Instance) GardenView::Instance->machine.Jostle(); }

} // namespace

void RelicCeremony::Created() {
    Instance = this;
    layer = Node::CreateRect("RelicCeremonyLayer", &GetNode());
    UiKit::MakeOverlayCanvas(layer, CanvasOrder, false);
    group = layer->Add<CanvasGroup>();
    // Nothing on this layer may take the pointer from the game beneath.
    group->interactable = group->blocksPointers = false;
    halo = UiKit::MakeImage(layer, "Halo", UiSprites::Circle(), Color::White());
    farRays = UiKit::MakeImage(layer, "RaysB", PixelRays::Get(), Color::White());
    rays = UiKit::MakeImage(layer, "RaysA", PixelRays::Get(), Color::White());
    sparks.Build(layer);
    icon = UiKit::MakeImage(layer, "Icon", nullptr, Color::White());
    icon->SetKeepAspect(true);
    // Also the state of rest: all four images off and nothing playing.
    End();
}

// --- Who waits ---

void RelicCeremony::OnGranted(const RelicGrant& grant) {
    if (!grant.def || grant.index < 0) return;
    // During an ascension, or with a full queue, the relic gets no showing; the machine's shake is
    // all there is to see.
    if (AscensionCeremony::Active() || int(queue.size()) >= MostWaiting) return PunchMachine();
    queue.push_back(grant);
}

bool RelicCeremony::Covered() const { return Moment::Window(); }

void RelicCeremony::CompleteNow() {
    if (Busy()) PunchMachine();
    // However many were waiting, the machine is shaken at most once for all of them.
    queue.clear();
    sparks.Hide();
    End();
}

void RelicCeremony::Update() {
    // The system may be replaced by another. The handler is taken off the old one, if that is
    // still there, and put on the new, so that a grant isn't heard twice.
    if (!heard.Same(RelicSystem::Instance)) {
        if (heard) heard->OnGranted.Remove(this, &RelicCeremony::OnGranted);
        heard = RelicSystem::Instance;
        if (heard) heard->OnGranted.Add(this, &RelicCeremony::OnGranted);
    }
    const bool covered = Covered();
    // Hidden by alpha, so the images keep their states and places until the window is gone.
    group->SetAlpha(covered ? 0 : 1);
    if (covered || TimeDirector::IsPaused()) return;

    if (!playing && !queue.empty() && !AscensionCeremony::Active()) {
        const RelicGrant next = queue.front();
        queue.pop_front();
        Begin(next);
    }
    // A long frame counts as 0.1 s at most, so a hitch can't swallow the showing. Even at the
    // highest speed a frame moves the clock by no more than 0.4 s.
    const double dt = double(Time::RealStep(LongestFrame) * (playing ? speed : 1));
    fxTime += dt;
    if (playing) {
        clock += dt;
        Step();
    }
    // Also when nothing plays, so that the last trail can fade out after End.
    sparks.Step(fxTime);
}

// --- One relic ---

void RelicCeremony::Begin(const RelicGrant& grant) {
    current = grant;
    playing = true;
    toasted = flying = false;
    clock = 0;
    // The next one has already left the queue. With two more waiting it runs at 2.2, and from five
    // on at 4, where a usual relic takes about half a second. The speed is kept until the end;
    // later grants quicken just those that follow.
    speed = std::min(FastestSpeed, 1 + SpeedPerWaiting * float(queue.size()));
    start = PlantPlace(grant.slotIndex);

    const RelicRarity rarity = grant.def->rarity;
    icon->SetSprite(RelicIcons::Get(grant.def));
    icon->SetEnabled(true);
    halo->SetEnabled(true);
    const float reach = rarity == RelicRarity::Mythic ? 330 : rarity == RelicRarity::Legendary ? 270 : 220;
    for (auto [image, size] : {std::pair{rays, reach}, {farRays, reach * 0.72f}}) {
        // A common relic has the halo alone.
        image->SetEnabled(rarity > RelicRarity::Common);
        image->GetNode().SetSizeDelta({size, size});
    }

    const std::string& name = grant.def->Name();
    const std::string effect = heard ? heard->ShortEffectText(grant.def, grant.stacks) : "";
    // Put together now, with the number of copies at the grant, though it is shown at 0.9 s.
    toast = grant.isNew ? Loc::F("relic.toast.new", grant.def->no, name, effect) : Loc::F("relic.toast.dupe", name, grant.stacks, effect);
    if (AudioPool::Instance) AudioPool::Instance->PlayRelic(int(rarity));
    Announce(name, effect);
}

void RelicCeremony::Announce(const std::string& name, const std::string& effect) {
    const std::string subtitle = current.stacks >= 2 ? Loc::F("relic.banner.stacked", current.stacks, effect) : effect;
    const auto banner = [](const std::string& title, const std::string& below, BannerPriority priority) {
        if (ScreenFx::Instance) ScreenFx::Instance->QueueBanner(title, below, priority);
    };
    const auto shake = [](float amplitude, float seconds, FxWeight weight) {
        if (LevelBurstFx::Instance) LevelBurstFx::Instance->Shake(amplitude, seconds, weight);
    };
    // Without the screen effects Shine does nothing, so 0 does no harm.
    const float usual = ScreenFx::Instance ? ScreenFx::Instance->flashDuration : 0;
    if (current.def->rarity == RelicRarity::Mythic) {
        banner(Loc::F("relic.banner.mythic", name), subtitle, BannerPriority::Mythic);
        Shine(MythicFlash, 0.45f, 0.5f, FxWeight::Essential);
        shake(0.18f, 0.4f, FxWeight::Essential);
        // In the time of `fxTime`, which Step later passes to the sparks as well.
        sparks.Burst(start, fxTime);
    } else if (current.def->rarity == RelicRarity::Legendary) {
        banner(Loc::F("relic.banner.legendary", name), subtitle, BannerPriority::Legendary);
        Shine(LegendFlash, 0.25f, usual, FxWeight::Big);
        shake(0.08f, 0.25f, FxWeight::Big);
    }
    // Comes on top of the above: a first relic that is also mythic queues two banners and flashes
    // twice.
    if (!current.first) return;
    banner(Loc::T("relic.banner.first"), Loc::F("relic.banner.first_sub", name, effect), BannerPriority::Unlock);
    Shine(RelicSystem::RarityColor(current.def->rarity), 0.3f, usual, FxWeight::Big);
}

void RelicCeremony::Shine(Color color, float alpha, float seconds, FxWeight weight) const {
    if (ScreenFx::Instance) ScreenFx::Instance->Flash(color, alpha, seconds, weight);
}

void RelicCeremony::Step() {
    const float t = float(clock);
    Vec2 at;
    float size;
    if (t < FlightAt) {
        at = start + Vec2{0, Rise * Ease::OutCubic(Clamp01(t / ToastAt))};
        // Overshoots 96 a little and settles there at 0.34 s.
        size = PopFrom + (PopTo - PopFrom) * Ease::OutBack(Clamp01(t / PopSeconds));
        // The sine starts from 0 at that moment, so the breathing sets in without a jump.
        if (t > PopSeconds) size *= 1 + 0.035f * std::sin((t - PopSeconds) * 7);
    } else {
        // Starts from where the icon was last drawn, breathing included. Earlier frames have
        // placed it, as one frame can't leap over the first 1.6 s.
        if (!flying) BeginFlight(icon->GetNode().AnchoredPosition(), icon->GetNode().SizeDelta().x);
        const float flown = Clamp01((t - FlightAt) / flight.seconds), way = SmoothStep(0, 1, flown);
        if (flown >= 1) {
            PunchMachine();
            // Returns before anything is placed, as End has switched the images off.
            return End();
        }
        at = flight.At(way);
        size = Lerp(flight.fromSize, flight.toSize, way);
        if (flight.loop && fxTime >= nextDot) {
            sparks.Leave(at, size, fxTime);
            // A mythic flight of 1.2 s leaves a dot every 0.075 s. There is at most one to a
            // frame, so slow frames leave fewer instead of catching up.
            nextDot = fxTime + double(flight.seconds / DotsPerFlight);
        }
    }
    if (t >= ToastAt && !toasted) ShowToast();
    icon->GetNode().SetAnchoredPosition(at);
    icon->GetNode().SetSizeDelta({size, size});
    ShowLight(at, size);
}

// Fades in with the relic and out as it leaves.
void RelicCeremony::ShowLight(Vec2 at, float size) {
    // Full after 0.15 s. It fades from 1.3 to 1.7 s, so a quarter is left when the flight begins.
    const float t = float(clock), strength = std::min(Clamp01(t / 0.15f), 1 - Clamp01((t - (FlightAt - 0.3f)) / 0.4f));
    const Color tint = RelicSystem::RarityColor(current.def->rarity);
    const bool mythic = current.def->rarity == RelicRarity::Mythic;
    halo->SetColor(tint.WithAlpha(0.4f * strength));
    halo->GetNode().SetAnchoredPosition(at);
    halo->GetNode().SetSizeDelta({size * 1.5f, size * 1.5f});

    // A mythic one runs round the colours in about 1.7 s; the others go from white to their own
    // colour in half a second.
    const Color light = mythic ? Color::FromHsv(float(Repeat(fxTime * 0.6, 1.0)), 0.55f, 1) : Lerp(Color::White(), tint, Clamp01(2 * t));
    const float turn = (mythic ? 140 : 90) * t;
    // The two layers turn against each other, the far one more slowly and set off by 15 degrees.
    for (auto [image, alpha, angle] : {std::tuple{rays, 0.8f, -turn}, {farRays, 0.55f, 0.6f * turn + 15}}) {
        image->SetColor(light.WithAlpha(alpha * strength));
        image->GetNode().SetAnchoredPosition(at);
        image->GetNode().SetLocalAngle(angle);
    }
}

// On the shelf, beside the plant; or over the field when the shelf can't. A banner says all of it.
void RelicCeremony::ShowToast() {
    // Set even when a banner stands in for the toast, or Step would come back here in every frame.
    toasted = true;
    if (current.first || current.def->rarity >= RelicRarity::Legendary) return;
    if (GardenView::Instance && GardenView::Instance->CanShowToast()) GardenView::Instance->ShowToast(toast, current.slotIndex);
    else if (ScreenFx::Instance) ScreenFx::Instance->ShowToast(toast);
}

// --- The way to the machine ---

Vec2 RelicCeremony::Flight::At(float way) const {
    // The loop bends by two control points, the plain flight by one; `controlB` counts for the
    // loop alone.
    return loop ? Bezier(from, controlA, controlB, to, way) : Bezier(from, controlA, to, way);
}

void RelicCeremony::BeginFlight(Vec2 from, float size) {
    flying = true;
    if (!toasted) ShowToast();
    const Rect machine = MachinePlace();
    const Vec2 to = machine.Centre(), corner{std::max(from.x, to.x), std::max(from.y, to.y)};
    const bool mythic = current.def->rarity == RelicRarity::Mythic;
    // The first control point lies beyond the upper right of both ends, so the path swings out
    // before it comes in. From (-100, 50) to (300, -200) the corner is (300, 50), and the control
    // point (420, 100), or (680, 270) for a mythic one.
    flight = {from, to, corner + (mythic ? Vec2{380, 220} : Vec2{120, 50}), {corner.x + 260, to.y - 120}, size, machine.width,
              mythic ? MythicFlightSeconds : FlightSeconds, mythic};
    nextDot = fxTime;
}

void RelicCeremony::End() {
    playing = false;
    // The queue and the sparks are left alone: the next relic can begin in the next Update, and
    // the trail dies away by itself.
    for (const auto& image : {icon, halo, rays, farRays}) image->SetEnabled(false);
}

// Both in the layer's space; where the shelf isn't shown, a place near its own.
Vec2 RelicCeremony::PlantPlace(int slot) const {
    Vec2 screen, local;
    if (slot >= 0 && GardenView::Instance && GardenView::Instance->TryGetPlantScreenPoint(slot, screen) && ScreenToLocal(*layer, screen, local)) return local;
    // The layer's origin is its middle, so this is 140 units from the left edge, at half height.
    return {140 - layer->Size().x / 2, 0};
}

Rect RelicCeremony::MachinePlace() const {
    Rect screen;
    Vec2 local;
    if (GardenView::Instance && GardenView::Instance->machine.TryGetScreenRect(screen) && ScreenToLocal(*layer, screen.Centre(), local)) {
        // Screen pixels become canvas units: a machine 50 pixels across at a scale of 2 gives 25.
        // One of 100 would give 50 and is held at 32.
        const float scale = layer->Get<Canvas>()->ScaleFactor(), side = std::min(screen.width, screen.height) / scale;
        return Rect::Around(local, Vec2{1, 1} * Clamp(side, SmallestArrival, ArrivalSize));
    }
    constexpr float down = 0.6814815f;  // of the screen's height
    // The share counts from the top and y from the middle upwards: at a height of 1080 this is
    // about -196.
    return Rect::Around({140 - layer->Size().x / 2, layer->Size().y * (0.5f - down)}, {ArrivalSize, ArrivalSize});
}

} // namespace Marrowvane
