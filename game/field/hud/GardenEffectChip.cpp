/*
 * Shows what an effect multiplies, in chips that keep clear of each other and of other words on
 * the screen. The static Show calls create the single instance on the bar's canvas when needed,
 * fill a chip and place it at once; Update() then steps and places the visible ones each frame.
 * Chips under the bar have fixed rows. Zone chips follow a world point and look for room in order
 * of age, so a younger one gives way to an older one.
 */
#include "hud/GardenEffectChip.h"

#include "kit/UiMotion.h"
#include "engine/picture/Camera.h"
#include "garden/GardenView.h"
#include "garden/SpecialFruitArt.h"
#include "hud/HoneyTimeChip.h"
#include "hud/LevelHpBarController.h"
#include "kit/UiKit.h"
#include "text/Loc.h"
#include "text/NumberFormat.h"

#include <fmt/format.h>

namespace Marrowvane {
namespace {

constexpr float Edge = 12, ChipGap = 6;
constexpr Color32 RiftPaper{237, 236, 232}, RiftInk{11, 11, 13};

// Wraps the number in a colour tag, which the chip's label understands because EffectChip::Build()
// turns tags on. RiftPaper, for example, becomes #EDECE8.
std::string Factor(double value, Color32 ink) { return fmt::format("<color=#{:02X}{:02X}{:02X}>×{}</color>", ink.r, ink.g, ink.b, NumberFormat::Plain(value)); }

} // namespace

GardenEffectChip* GardenEffectChip::Make() {
    if (Instance) return Instance;
    const LevelHpBarController* bar = LevelHpBarController::Instance;
    // Nothing is stored in this case, so the next call tries again.
    if (!bar) {
        Log::Warning("GardenEffectChip: LevelHpBarController가 씬에 없어 특수 과일 칩을 못 띄운다.");
        return nullptr;
    }
    Instance = Node::CreateRect("GardenEffectChip", &bar->GetNode().GetCanvas()->Root()->GetNode())->Add<GardenEffectChip>();
    Instance->Build(bar->BarRect());
    return Instance;
}

void GardenEffectChip::Build(Node* bar) {
    GetNode().Stretch();
    for (std::size_t i = 0; i < zones.size(); ++i) {
        zones[i].chip.Build(&GetNode(), "ZoneChip" + std::to_string(i));
        // The pivot is the middle of the lower edge; PlaceOverZone() counts on it when it adds
        // half the width.
        zones[i].chip.Root()->SetPivot({0.5f, 0});
    }
    // This node hangs on the bar and not on this component's node, so that its chips go with the
    // bar. That is why Destroyed() has to remove it separately.
    barAnchor = Node::CreateRect("GardenFizzChip", bar);
    UiKit::Hang(*barAnchor, {0.5f, 1}, {}, {});
    fizz.Build(barAnchor, "Chip");
    rift.Build(barAnchor, "RiftChip");
    for (const EffectChip* chip : {&fizz, &rift}) UiKit::Hang(*chip->Root(), {0.5f, 1}, {}, {});
}

void GardenEffectChip::Destroyed() {
    if (barAnchor) Destroy(barAnchor);
}

void GardenEffectChip::ShowZone(GardenZoneKind kind, Vec2 top) {
    GardenEffectChip* chips = Make();
    if (!chips) return;
    constexpr double ZoneFactor = 3;
    const bool frost = kind == GardenZoneKind::Frost;
    const Color32 ink = frost ? SpecialFruitArt::FrostChip : SpecialFruitArt::SugarChip;
    // Takes the oldest slot and moves on, so a fourth chip replaces the first even if that is
    // still visible. The step must come before placing: Oldest() starts at nextZone, and the new
    // chip then counts as the youngest.
    ZoneChip& zone = chips->zones[std::exchange(chips->nextZone, (chips->nextZone + 1) % chips->zones.size())];
    zone.chip.Prepare(Loc::F(frost ? "fx.zone.frost" : "fx.zone.sugar", Factor(ZoneFactor, ink)),
                      {ink, frost ? Color32(12, 22, 44) : Color32(40, 18, 28), SpecialFruitArt::ChipIcon(frost ? 1 : 0)});
    zone.at = top;
    zone.chip.Show();
    chips->GetNode().MoveToFront();
    chips->PlaceOverZone(zone, true);
}

void GardenEffectChip::ShowUnderBar(EffectChip GardenEffectChip::*which, double factor, const EffectChip::Look& look) {
    GardenEffectChip* chips = Make();
    if (!chips) return;
    // The chip comes as a pointer to member because the instance may not exist before Make().
    EffectChip& chip = chips->*which;
    chip.Prepare(Loc::F("fx.fizz.chip", Factor(factor, look.frame)), look);
    chip.Show();
    chips->PlaceUnderBar(chip);
}
void GardenEffectChip::ShowFizz(double factor) {
    ShowUnderBar(&GardenEffectChip::fizz, factor, {SpecialFruitArt::FizzChip, {10, 34, 32}, SpecialFruitArt::ChipIcon(2)});
}
void GardenEffectChip::ShowRift(double factor) { ShowUnderBar(&GardenEffectChip::rift, factor, {RiftPaper, RiftInk, {}}); }

void GardenEffectChip::ClearAll() {
    if (!Instance) return;
    for (ZoneChip& zone : Instance->zones) zone.chip.Hide();
    Instance->fizz.Hide();
    Instance->rift.Hide();
}

void GardenEffectChip::Update() {
    const float dt = UiMotion::FrameStep();
    // These go first, since zone chips avoid them. Fizz comes before rift, whose row depends on
    // whether fizz is still shown after its step.
    for (EffectChip* chip : {&fizz, &rift}) {
        chip->Step(dt);
        if (chip->Shown()) PlaceUnderBar(*chip);
    }
    for (std::size_t i = 0; i < zones.size(); ++i) {
        // From oldest to youngest: with nextZone at 1 the order is 1, 2, 0.
        ZoneChip& zone = zones[(nextZone + i) % zones.size()];
        zone.chip.Step(dt);
        if (zone.chip.Shown()) PlaceOverZone(zone, false);
    }
}

// The upper edge of what may be covered between these two places: the level's bar stays in sight.
float GardenEffectChip::Ceiling(float left, float right) const {
    const float top = GetNode().LocalRect().Top() - Edge;
    const Node* bar = barAnchor ? barAnchor->Parent() : nullptr;
    if (!bar) return top;
    const Rect on = bar->WorldRect();
    const Vec2 low = GetNode().ToLocal(on.Min()), high = GetNode().ToLocal(on.Max());
    // Only a place that overlaps the bar sideways is held down by it. With the bar's top at 500
    // and BelowBar() at 102 the ceiling there is 398, while beside the bar it is the screen's edge
    // less the margin.
    return right > low.x && left < high.x ? std::min(top, high.y - EffectChip::BelowBar()) : top;
}

// What the garden tells just now, and the chips that have their places already, as they rest there.
std::vector<Rect> GardenEffectChip::Taken(const ZoneChip& before) const {
    std::vector<Rect> taken;
    const auto add = [&](const Rect& screen, float lift = 0) {
        if (screen.width <= 0) return;
        // The lift is taken off again, so a chip that drops in or rises doesn't push its
        // neighbours about.
        const Vec2 rest{0, -lift}, low = GetNode().ToLocal(screen.Min()) + rest, high = GetNode().ToLocal(screen.Max()) + rest;
        taken.push_back(Rect::FromEdges(low.x, low.y, high.x, high.y).Grown(Edge));
    };
    if (GardenView::Instance) add(GardenView::Instance->Words());
    add(HoneyTimeChip::Place());
    for (const EffectChip* chip : {&fizz, &rift}) add(chip->Place(), chip->Lift());
    // The oldest chip finds no older one and the loop ends at once. The argument must be an
    // element of zones itself, as the walk compares addresses and After() computes with them.
    for (const ZoneChip* older = &Oldest(); older != &before; older = &After(*older)) add(older->chip.Place(), older->chip.Lift());
    return taken;
}

bool GardenEffectChip::IsFree(const Rect& place, const std::vector<Rect>& taken) const {
    const Rect area = GetNode().LocalRect().Grown(-Edge);
    return place.Left() >= area.Left() && place.Right() <= area.Right() && place.Bottom() >= area.Bottom() && place.Top() <= Ceiling(place.Left(), place.Right())
        && std::ranges::none_of(taken, [&](const Rect& other) { return other.Overlaps(place); });
}

// The nearest place where nothing else is said: above, below or beside it.
Vec2 GardenEffectChip::FreePlace(const Rect& wished, const std::vector<Rect>& taken) const {
    if (IsFree(wished, taken)) return wished.Min();
    Vec2 best = wished.Min();
    float nearest = 1e9f;
    // Tries the four places that touch each taken area. If a wished 100 by 48 at (0, 0) meets an
    // area from (50, 20) to (150, 80), the ways are 80 up, 28 down, 50 left and 150 right, so down
    // wins if it is free. If none is free, the wished place is used despite the overlap.
    for (const Rect& other : taken)
        for (const Vec2 at : {Vec2{wished.x, other.Top()}, {wished.x, other.Bottom() - wished.height}, {other.Left() - wished.width, wished.y}, {other.Right(), wished.y}}) {
            const float way = Distance(at, wished.Min());
            if (way >= nearest || !IsFree({at.x, at.y, wished.width, wished.height}, taken)) continue;
            nearest = way;
            best = at;
        }
    return best;
}

// It follows its patch and stays on the screen. The place that it found is kept until something else comes to lie there.
void GardenEffectChip::PlaceOverZone(ZoneChip& zone, bool isNew) const {
    const Camera* camera = Camera::Main();
    Vec2 at;
    // Without a camera or a point on the canvas the chip stays where it was.
    if (!camera || !ScreenToLocal(GetNode(), camera->WorldToScreen(zone.at), at)) return;
    const Rect area = GetNode().LocalRect();
    const float width = zone.chip.Root()->Size().x, half = width / 2 + Edge;
    // A chip 200 wide keeps its middle 112 from either side. The inner max keeps the limits in
    // order when the area is narrower than the chip; it then starts from the left.
    const float x = Clamp(at.x, area.Left() + half, std::max(area.Left() + half, area.Right() - half));
    const float highest = Ceiling(x - half, x + half) - EffectChip::Height;
    const Rect wished{x - width / 2, std::min(at.y + Edge, highest), width, EffectChip::Height};
    const std::vector<Rect> taken = Taken(zone);
    const Rect kept{wished.x + zone.away.x, wished.y + zone.away.y, width, EffectChip::Height};
    // Taken areas carry a margin of 12, and the kept place is shrunk by as much before the test.
    // So a new place needs the full gap, but a found one is given up only at a closer approach,
    // which stops the chip from jumping to and fro.
    if (isNew || !IsFree(kept.Grown(-Edge), taken)) zone.away = FreePlace(wished, taken) - wished.Min();
    const Vec2 corner = wished.Min() + zone.away;
    const Vec2 middle = area.Centre();  // where its anchor is
    zone.chip.Root()->SetAnchoredPosition(UiMotion::Snap(corner + Vec2{width / 2, 0} - middle) + Vec2{0, zone.chip.Lift()});
}

void GardenEffectChip::PlaceUnderBar(const EffectChip& chip) const {
    // With the honey chip counted as one and fizz shown, rift has two rows above it and starts at
    // 102 + 2 * 54 = 210. When one of them goes, it moves up.
    const int above = HoneyTimeChip::Showing() + (&chip == &rift && fizz.Shown());
    const float top = EffectChip::BelowBar() + float(above) * (EffectChip::Height + ChipGap);
    chip.Root()->SetAnchoredPosition({0, chip.Lift() - top});
}

} // namespace Marrowvane
