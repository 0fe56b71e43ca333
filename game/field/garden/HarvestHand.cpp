/*
 * Picks ripe fruit that the pointer or a moving finger passes, and shows the ring, the sickle and
 * the tips that go with it. Each frame Update either puts the hand to rest or packs shelf, garden,
 * pictures and radius into a Reach for the pointer's or the fingers' path. Both paths pick through
 * PickAlong and switch the looks through Show and Leave, which inBed keeps from repeating their
 * work. PlantPictures must have had its own Update first, because Shown and FruitCentre read what
 * that left behind.
 */
#include "garden/HarvestHand.h"

#include "engine/canvas/Graphic.h"
#include "effects/art/GardenSprites.h"
#include "garden/Garden.h"
#include "garden/GardenToast.h"
#include "garden/PlantPictures.h"
#include "input/CursorRings.h"
#include "input/GameCursor.h"
#include "input/PointerSource.h"
#include "input/SweepMath.h"
#include "input/TouchBrushes.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "platform/Moment.h"
#include "platform/TimeDirector.h"
#include "progression/SkillTreeSystem.h"
#include "run/Homeward.h"
#include "text/Loc.h"

namespace Marrowvane {
namespace {

constexpr float BaseRadius = 18, FineBelow = 36, RingDegreesPerSecond = -14;
constexpr float MoveMm = 1;          // of a finger that really moves, however slowly
constexpr double HoldSeconds = 0.2;  // for which it then counts as moving

} // namespace

// --- Fingers ---

bool MovingFingers::Step(int id, bool inside, Vec2 at, float threshold, bool& hadLast, Vec2& last) {
    const double now = Time::Real();
    auto finger = std::find_if(fingers.begin(), fingers.end(), [&](const Finger& other) { return other.id == id; });
    if (finger == fingers.end()) finger = fingers.insert(fingers.end(), Finger{id});
    // The old values go out and the new ones in at once, so the caller gets the stretch since the
    // last frame. A new finger gives hadLast = false, and its `last` means nothing.
    hadLast = std::exchange(finger->hasLast, true);
    last = std::exchange(finger->last, at);
    finger->frame = Time::Frame();

    if (!inside) {  // on its way out it still picks its last stretch
        // Read before movedAt is reset: only the first frame outside can still be true, and a
        // finger that comes back needs a new anchor.
        const bool moved = now - finger->movedAt <= HoldSeconds;
        finger->anchored = false;
        finger->movedAt = Time::LongAgo;
        return moved;
    }
    if (!finger->anchored) {
        finger->anchored = true;
        finger->anchor = at;
        return false;
    }
    // The anchor stays put until the finger is farther than the threshold from it, so slow steps
    // add up. With a threshold of 10 pixels and 2 pixels a frame, the sixth step makes 12 and
    // counts as a move.
    if ((at - finger->anchor).SqrLength() > threshold * threshold) {
        finger->anchor = at;
        finger->movedAt = now;
    }
    return now - finger->movedAt <= HoldSeconds;
}

void MovingFingers::EndFrame() {
    // Needs every Step of the frame to be done, for it goes by the frame number that Step wrote.
    // An id that comes back later starts without a last place or an anchor.
    std::erase_if(fingers, [](const Finger& finger) { return finger.frame != Time::Frame(); });
}

// --- The hand ---

bool HarvestHand::Covered() {
    return TimeDirector::IsPaused() || Moment::Window();
}

void HarvestHand::Build(Node* bed) {
    ring = UiKit::MakeImage(bed, "HarvestRing", nullptr, Color::White().WithAlpha(0.9f));
    // The ring lies right where the player points, so it must not catch the pointer itself.
    ring->takesPointers = false;
    ring->GetNode().SetAnchor({0, 0});
    ring->SetEnabled(false);
}

void HarvestHand::Rest() {
    // Forgetting the fingers means that one still held down afterwards has to move again before it
    // picks.
    moving.Clear();
    Leave();
}

void HarvestHand::Leave() {
    // Cleared even if the hand was already out, so that the next special fruit shows its tip anew.
    tipSlot = -1;
    if (!std::exchange(inBed, false)) return;
    GameCursor::SetHarvest(nullptr, {});
    if (ring) ring->SetEnabled(false);
}

// As far as the cursor's circle has grown.
float HarvestHand::Radius() {
    // The bed's circle grows in the same ratio as the field's: a click radius of 60 on a base of
    // 40 gives 18 * 1.5 = 27. The check of the base keeps the division from 0.
    const SkillTreeSystem* skills = SkillTreeSystem::Instance;
    const bool grown = skills && skills->CursorCircleUnlocked() && skills->BaseClickRadius() > 0;
    return BaseRadius * (grown ? skills->ClickRadius() / skills->BaseClickRadius() : 1);
}

void HarvestHand::Update(const ShelfSpace& space, Garden& garden, const PlantPictures& plants, GardenToast& toast) {
    if (Covered() || Homeward::Quiet()) return Rest();
    const Reach reach{space, garden, plants, Radius()};
    if (TouchBrushes::Active()) UpdateFingers(reach, toast);
    else UpdatePointer(reach, toast);
}

void HarvestHand::UpdatePointer(const Reach& reach, GardenToast& toast) {
    const Vec2 pointer = PointerSource::ScreenPosition();
    Vec2 at;
    if (!ContainsScreenPoint(*reach.space.bed, pointer) || !reach.space.FromScreen(pointer, at)) return Rest();
    // Shown before picking, so a special fruit can still give its tip in the frame in which it is
    // picked.
    Show(reach, at, toast);
    PickAlong(reach, at, at);
}

// A finger reaches at least as far as it is wide, and the first one in the bed has the ring.
void HarvestHand::UpdateFingers(const Reach& pointer, GardenToast& toast) {
    const float scale = std::max(0.01f, pointer.space.bed->WorldScale().x), pixelsPerMm = TouchBrushes::PixelsPerMm();
    // Millimetres become pixels, then units of the bed. For a finger of 8 mm, 10 pixels per mm and
    // a scale of 2 that is 8 * 10 / 2 = 40 units, unless the hand's own radius is larger.
    const Reach reach{pointer.space, pointer.garden, pointer.plants, std::max(pointer.radius, TouchBrushes::Tune.fingerMm * pixelsPerMm / scale)};
    const std::vector<Vec2>& path = TouchBrushes::ScreenPath();
    const TouchTracker::Finger* owner = nullptr;
    for (const TouchTracker::Finger& finger : TouchBrushes::Fingers()) {
        if (finger.canceled && finger.pathCount == 0) continue;
        const bool inside = ContainsScreenPoint(*reach.space.bed, finger.pos);
        bool hadLast;
        Vec2 last;
        const bool moves = moving.Step(finger.id, inside, finger.pos, MoveMm * pixelsPerMm, hadLast, last);
        if (!owner && inside && !finger.ended) owner = &finger;
        if (!moves) continue;
        // The recorded path is taken first because it has the bends between two frames; the
        // straight line from the last place only fills in where there is none.
        if (finger.pathCount > 0) Sweep(reach, std::span(path).subspan(std::size_t(finger.pathStart), std::size_t(finger.pathCount)));
        else if (hadLast && !finger.ended) Sweep(reach, std::array{last, finger.pos});
    }
    moving.EndFrame();
    Vec2 at;
    if (owner && reach.space.FromScreen(owner->pos, at)) Show(reach, at, toast);
    else Leave();
}

// --- Picking ---

void HarvestHand::Sweep(const Reach& reach, std::span<const Vec2> screenPath) {
    Vec2 last;
    for (std::size_t i = 0; i < screenPath.size(); ++i) {
        Vec2 at;
        // A point that can't be brought into the bed ends the sweep, and the rest of the path
        // picks nothing.
        if (!reach.space.FromScreen(screenPath[i], at)) return;
        PickAlong(reach, i == 0 ? at : last, at);
        last = at;
    }
}

void HarvestHand::PickAlong(const Reach& reach, Vec2 from, Vec2 to) {
    // Measures to the whole stretch, not only to its ends, so fruit between two points isn't
    // skipped. One stretch can pick several plants.
    for (int slot = 0; slot < Garden::MaxPlants; ++slot) {
        if (!reach.garden.IsRipe(slot) || !reach.plants.Shown(slot)) continue;
        if (SweepMath::PointSegmentDistanceSq(reach.plants.FruitCentre(slot), from, to) <= reach.radius * reach.radius) reach.garden.TryHarvest(slot);
    }
}

// --- What it shows ---

void HarvestHand::Show(const Reach& reach, Vec2 at, GardenToast& toast) {
    if (!std::exchange(inBed, true)) {
        if (!sickle) sickle = GardenSprites::BakeSickleCursor();
        GameCursor::SetHarvest(sickle, {16, 16});
        ring->SetEnabled(true);
    }
    ShowRing(at, reach.radius);
    ShowTip(reach, at, toast);
}

// Like the ring of the field's cursor. A small one is finer, and stands around the hand's reach, clear of the sickle.
void HarvestHand::ShowRing(Vec2 at, float radius) {
    const bool small = radius < FineBelow;
    const CursorRingLook look = small ? CursorRingLook{.whitePixels = 5, .outlinePixels = 2, .dashPeriodPixels = 24, .minDashes = 6} : CursorRingLook{};
    // A radius of 18 becomes 18 + 5 + 2 * 2 = 27, which leaves the hand's true reach inside the
    // line.
    if (small) radius += look.whitePixels + 2 * look.outlinePixels;
    Node& node = ring->GetNode();
    const float pixels = std::max(1.f, radius * node.Parent()->WorldScale().x);
    // Baking is only repeated when the size on screen changes by more than half a pixel.
    // ringPixels starts at -1 and pixels is at least 1, so the first call bakes.
    if (std::abs(pixels - ringPixels) > 0.5f) {
        ringPixels = pixels;
        const float unit = UiScale::ScreenPerCanvas();
        const int dashes = std::max(look.minDashes, RoundToInt(2 * Pi * pixels / std::max(look.dashPeriodPixels * unit, 8.f)));
        ringSprite = CursorRings::Bake(CursorRings::TextureSize(2 * pixels), look.whitePixels * unit / pixels,
                                       look.outlinePixels * unit / pixels, dashes, look.dashDuty);
        ringTexture = ringSprite->GetTexture();
        ring->SetSprite(ringSprite);
    }
    node.SetSizeDelta({2 * radius, 2 * radius});
    node.SetAnchoredPosition(at);
    // The remainder is taken before narrowing to float, or the turning would get coarse as the
    // clock grows.
    node.SetLocalAngle(float(std::fmod(RingDegreesPerSecond * Time::Real(), 360)));
}

// As long as the hand rests on a special fruit, its tip stays.
void HarvestHand::ShowTip(const Reach& reach, Vec2 at, GardenToast& toast) {
    const double now = Time::Real();
    for (int slot = 0; slot < Garden::MaxPlants; ++slot) {
        const Plant& plant = reach.garden.GetPlant(slot);
        if (!plant.alive || !IsSpecial(plant.kind) || plant.progress < PlantPictures::SproutEnd || !reach.plants.Shown(slot)) continue;
        // The lowest slot within reach wins, so two special fruits side by side don't take turns
        // with the toast.
        if ((reach.plants.FruitCentre(slot) - at).SqrLength() > reach.radius * reach.radius) continue;
        // Half a second before the toast's time is up it is told to stay, so it doesn't blink
        // while the hand rests there.
        if (slot == tipSlot && now - tipAt <= double(GardenToast::Seconds) - 0.5) return;
        if (slot == tipSlot) toast.Stay();
        else toast.Show(Loc::T(Garden::TipKeyOf(plant.kind)), ShelfSpace::UpOf(plant));
        tipSlot = slot;
        tipAt = now;
        return;
    }
    tipSlot = -1;
}

} // namespace Marrowvane
