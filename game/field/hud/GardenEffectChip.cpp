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

std::string Factor(double value, Color32 ink) { return fmt::format("<color=#{:02X}{:02X}{:02X}>×{}</color>", ink.r, ink.g, ink.b, NumberFormat::Plain(value)); }

} // namespace

GardenEffectChip* GardenEffectChip::Make() {
    if (Instance) return Instance;
    const LevelHpBarController* bar = LevelHpBarController::Instance;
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
        zones[i].chip.Root()->SetPivot({0.5f, 0});
    }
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
    ZoneChip& zone = chips->zones[std::exchange(chips->nextZone, (chips->nextZone + 1) % chips->zones.size())];
    zone.chip.Prepare(Loc::F(frost ? "fx.zone.frost" : "fx.zone.sugar", Factor(ZoneFactor, ink)),
                      {ink, frost ? Color32(12, 22, 44) : Color32(40, 18, 28), SpecialFruitArt::ChipIcon(frost ? 1 : 0)});
    zone.at = top;
    zone.chip.Show();
    chips->GetNode().MoveToFront();
    chips->PlaceOverZone(zone);
}

void GardenEffectChip::ShowUnderBar(EffectChip GardenEffectChip::*which, double factor, const EffectChip::Look& look) {
    GardenEffectChip* chips = Make();
    if (!chips) return;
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
    for (ZoneChip& zone : zones) {
        zone.chip.Step(dt);
        if (zone.chip.Shown()) PlaceOverZone(zone);
    }
    for (EffectChip* chip : {&fizz, &rift}) {
        chip->Step(dt);
        if (chip->Shown()) PlaceUnderBar(*chip);
    }
}

// The upper edge of what may be covered between these two places: the level's bar stays in sight.
float GardenEffectChip::Ceiling(float left, float right) const {
    const float top = GetNode().LocalRect().Top() - Edge;
    const Node* bar = barAnchor ? barAnchor->Parent() : nullptr;
    if (!bar) return top;
    const Rect on = bar->WorldRect();
    const Vec2 low = GetNode().ToLocal(on.Min()), high = GetNode().ToLocal(on.Max());
    return right > low.x && left < high.x ? std::min(top, high.y - EffectChip::BelowBar()) : top;
}

// Above what the garden tells just now, or else below it.
float GardenEffectChip::ClearOfWords(const Rect& place, float highest) const {
    const Rect words = GardenView::Instance ? GardenView::Instance->Words() : Rect{};
    if (words.width <= 0) return place.y;
    const Vec2 low = GetNode().ToLocal(words.Min()), high = GetNode().ToLocal(words.Max());
    if (!place.Overlaps(Rect::FromEdges(low.x, low.y, high.x, high.y))) return place.y;
    return high.y + Edge <= highest ? high.y + Edge : low.y - Edge - EffectChip::Height;
}

// It follows its patch and stays on the screen.
void GardenEffectChip::PlaceOverZone(const ZoneChip& zone) const {
    const Camera* camera = Camera::Main();
    Vec2 at;
    if (!camera || !ScreenToLocal(GetNode(), camera->WorldToScreen(zone.at), at)) return;
    const Rect area = GetNode().LocalRect();
    const float half = zone.chip.Root()->Size().x / 2 + Edge;
    const float x = Clamp(at.x, area.Left() + half, std::max(area.Left() + half, area.Right() - half));
    const float highest = Ceiling(x - half, x + half) - EffectChip::Height, wished = std::min(at.y + Edge, highest);
    const Vec2 place{x, ClearOfWords({x - half, wished, 2 * half, EffectChip::Height}, highest)};
    const Vec2 middle = area.Centre();  // where its anchor is
    zone.chip.Root()->SetAnchoredPosition(UiMotion::Snap(place - middle) + Vec2{0, zone.chip.Lift()});
}

void GardenEffectChip::PlaceUnderBar(const EffectChip& chip) const {
    const float top = EffectChip::BelowBar() + (HoneyTimeChip::Showing() ? EffectChip::Height + ChipGap : 0);
    chip.Root()->SetAnchoredPosition({0, chip.Lift() - top});
}

} // namespace Marrowvane
