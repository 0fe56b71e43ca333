/*
 * Shows the garden on the kitchen strip's shelf and keeps its picture in step with the Garden.
 * Update finds the shelf, subscribes to the current garden, settles whether the bed is shown, then
 * moves the plants, the hand and the machine, and last redraws two sheets: one on the bed and one
 * for what is in the air. Between frames the garden's events start effects, and the launch methods
 * turn world or screen points into bed units for the flights. Nearly all of this asks Ready first,
 * so a hidden bed gets no effects.
 */
#include "garden/GardenView.h"

#include "engine/core/Ease.h"
#include "audio/AudioPool.h"
#include "effects/art/GardenFruitArt.h"
#include "effects/art/GardenSprites.h"
#include "garden/GardenSheet.h"
#include "garden/GardenTally.h"
#include "garden/SpecialFruitArt.h"
#include "hud/KitchenStripController.h"
#include "hud/PurchaseRow.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "pickups/JamPot.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/Homeward.h"
#include "run/PlayfieldBounds.h"
#include "text/Hearing.h"
#include "text/Loc.h"

namespace Marrowvane {
namespace {

constexpr int MostTries = 60;
constexpr double RevealDelay = 0.45, LadderStep = 0.06;
constexpr float TillSeconds = 0.4f, AutoPressMm = 7;
constexpr Color32 GoldJuice{255, 209, 77}, LeafJuice{184, 235, 128};

// Special kinds have a juice of their own, whatever their art says. Normal and ticket fruit keep
// the skin colour that was passed in.
Color32 JuiceOf(FruitKind kind, Color32 skin) {
    switch (kind) {
        case FruitKind::Golden: return GoldJuice;
        case FruitKind::Sugar: return {255, 209, 235};
        case FruitKind::Frost: return {158, 219, 255};
        case FruitKind::Honey: return {255, 173, 46};
        case FruitKind::Fizzy: return {77, 235, 217};
        case FruitKind::Bumper: return {158, 242, 89};
        case FruitKind::Normal:
        case FruitKind::Ticket: break;
    }
    return skin;
}

} // namespace

void GardenView::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &GardenView::ClearTransient);
    UiScale::Resized.Add(this, &GardenView::FitAutoSwitch);
    // Tickets that arrive together are one sound: six at once would hurt.
    flights.TicketArrived.Add(this, [this, heard = Time::LongAgo]() mutable {
        constexpr double Gap = 0.1;
        machine.Punch();
        // The time is stored only when a sound plays, so a steady stream of tickets still sounds
        // about every 0.1 seconds instead of falling silent. The machine's punch comes before this
        // test and answers every ticket.
        if (!AudioPool::Instance || Time::Real() - heard < Gap) return;
        heard = Time::Real();
        AudioPool::Instance->PlayTicket();
    });
}

// --- Building ---

bool GardenView::EnsureBuilt() {
    if (root) return true;
    // A missing strip may still turn up, so it is looked for again on later calls. The try that
    // finds the count at 60 warns and raises it to 61, and from then on the search, which is
    // costly to repeat each frame, is over.
    if (findTries > MostTries) return false;
    auto* strip = FindFirst<KitchenStripController>();
    Node* shelf = strip ? strip->GetNode().Find("Shelf") : nullptr;
    if (shelf) {
        findTries = 0;
        Build(shelf);
        return true;
    }
    if (strip) {
        // A strip without a shelf won't be searched again: the increment below takes the count
        // past the limit, so the warning comes once.
        findTries = MostTries;
        Log::Warning("GardenView: KitchenStrip 밑에 Shelf가 없어 가든을 못 그린다.");
    } else if (findTries == MostTries) {
        Log::Warning("GardenView: KitchenStripController가 씬에 없어 가든을 못 그린다. 가든은 돌지만 화면에 안 보인다.");
    }
    ++findTries;
    return false;
}

void GardenView::Build(Node* shelf) {
    root = Node::CreateRect("GardenView", shelf);
    root->Stretch();
    BuildBed();
    machine.Build(root);
    inAir = SheetPictures::Create(root, "Fx");
    inAir->GetNode().SetAnchor({0, 0});
    inAir->GetNode().SetPivot({0, 0});
    // The same height as the bed's, so that points in bed units mean the same place on both
    // sheets.
    inAir->GetNode().SetAnchoredPosition({0, ShelfSpace::BedUp});
    toast.Build(root);
    BuildAutoSwitch();
    // Makes the next UpdateUnlock count as the first look, which sets the bed's state without the
    // reveal.
    shown = known = false;
}

void GardenView::BuildBed() {
    Node* bed = Node::CreateRect("Field", root);
    UiKit::Hang(*bed, {0, 0}, {0, ShelfSpace::BedUp}, ShelfSpace::Bed);
    space.bed = bed;
    const auto ground = [&](const char* name, Sprite* sprite) {
        Image* image = UiKit::MakeImage(bed, name, sprite, Color::White());
        image->GetNode().Stretch();
        image->SetEnabled(false);
        return image;
    };
    grass = ground("Grass", GardenSprites::GrassField());
    grass->SetColor(Color::White().WithAlpha(0.5f));
    soil = ground("Soil", GardenSprites::SoilField());
    // Filled from one edge, so that Till can let the soil rise by changing nothing but the fill
    // amount.
    soil->SetType(Image::Type::Filled);
    soil->SetFill(Image::FillMethod::Vertical);
    plank = UiKit::MakeImage(bed, "Plank", GardenSprites::PlankTop(), Color::White());
    plank->SetEnabled(false);
    onBed = SheetPictures::Create(bed, "Plants");
    onBed->GetNode().SetAnchor({0, 0});
    onBed->GetNode().SetPivot({0, 0});
    hand.Build(bed);
}

void GardenView::BuildAutoSwitch() {
    const PurchaseRow::AutoToggle toggle = PurchaseRow::BuildAutoToggle(root, [this] {
        // Only the flag changes here. UpdateAutoSwitch sees the new value and repaints the switch.
        if (!garden) return;
        garden->autoHarvestEnabled = !garden->autoHarvestEnabled;
        if (AudioPool::Instance) AudioPool::Instance->PlayToggle(garden->autoHarvestEnabled);
    });
    autoButton = toggle.button;
    autoImage = toggle.image;
    autoText = toggle.text;
    UiKit::Hang(autoButton->GetNode(), {1, 1}, {-6, -6}, {PurchaseRow::AutoToggleSize, PurchaseRow::AutoToggleSize});
    FitAutoSwitch();
    autoButton->GetNode().SetActive(false);
}

// The strip's texels are smaller than those of the other canvases.
void GardenView::FitAutoSwitch() {
    UiKit::PressAtLeast(autoImage, {PurchaseRow::AutoToggleSize, PurchaseRow::AutoToggleSize}, AutoPressMm * float(UiScale::N()) / float(UiScale::M()));
}

// --- Every frame ---

void GardenView::Update() {
    if (!EnsureBuilt()) return;
    // The order matters: UpdateUnlock needs the current garden, and it and Till settle shown and
    // tillAt, which the plants read next.
    Hook();
    UpdateUnlock();
    Till();
    // The plants get the moment when tilling is half done, 0.2 seconds after its start, or -1 when
    // nothing is being tilled.
    plants.Update(garden, shown, tillAt ? *tillAt + double(TillSeconds) / 2 : -1);
    if (shown && garden) hand.Update(space, *garden, plants, toast);
    else hand.Rest();
    machine.Update();
    UpdateTally();
    UpdateAutoSwitch();

    // Drawn after everything has moved, so that the sheets show this frame's state. Holes and the
    // ring go in before the plants, and the flights after the burst fruit and bits.
    onBed->Begin();
    effects.DrawGround(*onBed);
    if (garden) plants.Draw(*onBed, effects.BobAt());
    onBed->End();
    inAir->Begin();
    effects.DrawAir(*inAir);
    flights.Update(*inAir);
    inAir->End();
    toast.Update();
}

void GardenView::Hook() {
    Garden* now = Garden::Instance;
    // Compared in every frame, so each new garden is subscribed to once, and one that replaces
    // another is picked up without anyone telling the view.
    if (now == garden.Get()) return;
    garden = now;
    if (!now) return;
    now->OnPlanted.Add(this, [this](int slot, SeedSource) {
        if (Ready(slot)) effects.Earth(ShelfSpace::FootOf(garden->GetPlant(slot)), 4);
    });
    now->OnFertilized.Add(this, [this](int slot) {
        if (!Ready(slot)) return;
        plants.Fertilized(slot);
        effects.Earth(ShelfSpace::FootOf(garden->GetPlant(slot)), 2);
    });
    now->OnTicketPlanted.Add(this, [this](int slot) { plants.Punch(slot); });
    now->OnRipened.Add(this, &GardenView::OnRipened);
    now->OnTicketHarvested.Add(this, &GardenView::OnTicketHarvested);
    now->OnHarvestPaid.Add(this, &GardenView::OnHarvestPaid);
    now->OnHarvest.Add(this, &GardenView::OnHarvest);
    now->OnSpecialFired.Add(this, &GardenView::OnSpecialFired);
}

// A garden that was bought appears in play: the earth is tilled, the plants pop up one by one, then the machine. One that was
// there from the start just stands there.
void GardenView::UpdateUnlock() {
    const bool open = garden && garden->Unlocked();
    const double now = Time::Real();
    // The first look only records the state: a garden that is already open is shown at once, with
    // soil and machine in place.
    if (!std::exchange(known, true)) return Show(open);
    if (machineAt && now >= *machineAt) {
        machineAt.reset();
        machine.Show(true, true);
    }
    if (open == shown) {
        // Forgets a reveal that was waiting, so if the garden closes within the delay and opens
        // later, the full 0.45 seconds run again.
        revealAt.reset();
        return;
    }
    if (!open) return Show(false);
    const AscensionSystem* ascension = AscensionSystem::Instance;
    // The delay doesn't begin until the reentry is over, so the reveal isn't spent while the
    // player is away from the run.
    if (ascension && ascension->AwaitingReentry()) return;
    if (!revealAt) revealAt = now + RevealDelay;
    if (now < *revealAt) return;
    // Show must come first, since it clears all three times and shows the machine. The lines below
    // then start the tilling and hide the machine again until its turn.
    Show(true);
    tillAt = now;
    machine.Show(false);
    // Half the tilling, then one step for each living plant and one more. With five plants that is
    // 0.2 + 0.06 * 6 = 0.56 seconds after the tilling starts.
    machineAt = now + double(TillSeconds) / 2 + LadderStep * (garden->AliveCount() + 1);
}

// Goes straight to the final picture, full soil without grass or plank, and drops every timed
// step, so it can also cut a reveal short.
void GardenView::Show(bool on) {
    shown = on;
    revealAt.reset();
    tillAt.reset();
    machineAt.reset();
    soil->SetEnabled(on);
    soil->SetFillAmount(1);
    grass->SetEnabled(false);
    plank->SetEnabled(false);
    machine.Show(on);
}

void GardenView::Till() {
    if (!tillAt) return;
    const float done = float(Time::Real() - *tillAt) / TillSeconds;
    // OutBack shoots past 1 before it settles, so it is clamped to keep the soil and the plank
    // inside the bed.
    const float risen = done < 1 ? Clamp01(Ease::OutBack(done)) : 1, thick = plank->GetSprite()->PixelRect().height * UiMotion::Texel;
    grass->SetEnabled(done < 1);
    plank->SetEnabled(done < 1);
    soil->SetFillAmount(risen);
    // The plank hangs its own thickness below the soil's edge, so its top rides on that edge. The
    // maximum keeps it on the floor of the bed while the soil is still thinner than the plank.
    UiKit::Hang(plank->GetNode(), {0, 0}, {0, std::max(0.f, UiMotion::Snap(risen * ShelfSpace::Bed.y) - thick)}, {ShelfSpace::Bed.x, thick});
    // Cleared only after the full height has been set, so the last frame leaves the soil complete
    // and the grass and plank off.
    if (done >= 1) tillAt.reset();
}

void GardenView::UpdateAutoSwitch() {
    const SkillTreeSystem* skills = SkillTreeSystem::Instance;
    const bool visible = shown && garden && skills && skills->GardenAutoHarvest();
    if (autoButton->GetNode().ActiveSelf() != visible) {
        autoButton->GetNode().SetActive(visible);
        // Neither 0 nor 1, so the switch is painted afresh when it next appears. Otherwise it is
        // painted only when the flag changes, whoever changed it.
        autoPainted = -1;
    }
    if (!visible || int(garden->autoHarvestEnabled) == autoPainted) return;
    autoPainted = garden->autoHarvestEnabled;
    PurchaseRow::PaintAutoToggle(autoImage, autoText, garden->autoHarvestEnabled);
}

// Right of the bed and above it, or else above the garden's tip, or below what the hamster says.
void GardenView::UpdateTally() {
    if (!tally) tally = Node::Create("GardenTally", &GetNode())->Add<GardenTally>();
    Vec2 at = space.ToScreen(ShelfSpace::Bed + Vec2{39, 84});
    const Rect speech = PlayfieldBounds::Speech(), tip = toast.Place();
    const float unit = UiScale::ScreenPerCanvas(), gap = 12 * unit;
    const Vec2 size = GardenTally::Size * unit;
    const auto hides = [&](const Rect& words) { return Rect{at.x, at.y - size.y, size.x, size.y}.Overlaps(words); };
    // The point is the upper left corner, so the sum's box reaches down from it. Take a scale of 1
    // and a tip from 300 to 340: the corner moves to 340 + 12 + 96 = 448. If speech ends at 420,
    // the corner drops to 408, and the box, now 312 to 408, hits the tip again. The last test then
    // puts it at 300 - 12 = 288, below both. The tests must stay in this order.
    if (hides(tip)) at.y = tip.Top() + gap + size.y;
    if (hides(speech)) at.y = speech.Bottom() - gap;
    if (hides(tip)) at.y = tip.Bottom() - gap;
    tally->SetAnchor(at);
    tally->SetHandInBed(hand.InBed());
}

// Runs at every run reset. The times of the reveal are left alone, so a reveal under way goes on.
void GardenView::ClearTransient() {
    flights.Cancel();
    effects.Clear();
    plants.CalmDown();
    hand.Rest();
    toast.Hide();
    if (tally) tally->Clear();
}

// --- What the garden tells ---

bool GardenView::Ready(int slot) const { return root && root->Active() && shown && garden && slot >= 0 && slot < Garden::MaxPlants; }

void GardenView::OnRipened(int slot) {
    // Ready checks the slot's range as well as the view, so the slot can be used freely below it.
    if (!Ready(slot)) return;
    plants.Ripened(slot);
    effects.Ripened(plants.FruitCentre(slot));
    if (garden->GetPlant(slot).kind == FruitKind::Golden && AudioPool::Instance) AudioPool::Instance->PlayGardenRipenGold();
}

void GardenView::OnHarvestPaid(const Garden::Harvest& harvest) {
    // Kept for OnHarvest, which is told only the slot and can't know whose harvest it was. It is
    // stored before any test, so it is right even while the bed is hidden.
    pickedByHand = harvest.byHand;
    if (harvest.byHand && tally && Ready(harvest.slot)) tally->Add(space.ToScreen(plants.FruitCentre(harvest.slot)), harvest.gold, harvest.jam, harvest.golden);
}

void GardenView::OnHarvest(int slot) {
    if (!Ready(slot)) return;
    const Plant& plant = garden->GetPlant(slot);
    const GardenFruitArt::Variants* looks = GardenFruitArt::Get(plants.FruitPicture(plant));
    const bool golden = plant.kind == FruitKind::Golden;
    HarvestFx::Picked picked{ShelfSpace::FootOf(plant), plants.FruitCentre(slot), {}, {}, LeafJuice, golden};
    if (looks) {
        picked.picture = golden ? looks->gold : looks->ripe;
        picked.white = looks->white;
        picked.juice = looks->juice;
    }
    // The kind has the last word. A frost fruit gets its pale blue whatever the art says, a normal
    // one keeps the art's juice, or leaf green if there is no art.
    picked.juice = JuiceOf(plant.kind, picked.juice);
    effects.Harvest(picked);
    // The player's own harvest sounds as it is counted.
    if (golden && !pickedByHand && AudioPool::Instance) AudioPool::Instance->PlayGoldenHarvest();
}

void GardenView::OnSpecialFired(int slot, FruitKind kind) {
    if (kind == FruitKind::Bumper && Ready(slot)) effects.StartRing(*garden, slot);
}

void GardenView::OnTicketHarvested(int slot, int tickets) {
    Vec2 to;
    if (Ready(slot) && space.FromScreen(machine.ArtOnScreen(), to)) flights.Tickets(plants.FruitCentre(slot), to, tickets);
}

// --- What flies ---

bool GardenView::TryLaunchSeed(Vec2 from, int slot, SeedSource, float delay) {
    Vec2 at;
    // The tests run from left to right, so the point is filled in before the flight uses it, and
    // no flight starts when the point can't be converted.
    return Ready(slot) && space.FromWorld(from, at) && flights.Seed(at, slot, delay);
}
bool GardenView::TryDropSeed(int slot, float delay) { return Ready(slot) && flights.Drop(slot, delay); }
bool GardenView::TryLaunchFertilize(Vec2 from, int slot, float delay) {
    Vec2 at;
    return Ready(slot) && space.FromWorld(from, at) && flights.Fertilizer(at, slot, delay);
}
bool GardenView::TryLaunchReserve(Vec2 from, float delay) {
    Vec2 at;
    // No slot is meant here. Slot 0 is in range, so this asks only whether the view is ready.
    return Ready(0) && space.FromWorld(from, at) && flights.Reserve(at, delay);
}
bool GardenView::TryLaunchJam(int slot, std::int64_t jam) {
    Vec2 pot, at;
    return Ready(slot) && JamPot::Instance && JamPot::Instance->TryGetPotScreenPoint(pot) && space.FromScreen(pot, at) && flights.Jam(slot, jam, at);
}
bool GardenView::TryLaunchTicket(Vec2 from, int count) {
    Vec2 at, to;
    return Ready(0) && space.FromWorld(from, at) && space.FromScreen(machine.ArtOnScreen(), to) && flights.Tickets(at, to, count);
}

// --- Places and tips ---

bool GardenView::TryGetPlantScreenPoint(int slot, Vec2& screen) const {
    // Asks for a placed plant but not for a shown bed, so it can answer while the bed is hidden.
    if (!root || !garden || !garden->GetPlant(slot).placed) return false;
    screen = space.ToScreen(ShelfSpace::FruitOf(garden->GetPlant(slot)));
    return true;
}
bool GardenView::TryGetPlantWorldPoint(int slot, Vec2& world) const {
    Vec2 screen;
    if (!Camera::Main() || !TryGetPlantScreenPoint(slot, screen)) return false;
    world = Camera::Main()->ScreenToWorld(screen);
    return true;
}

bool GardenView::CanShowToast() const { return root && root->Active() && shown && !HarvestHand::Covered() && !Homeward::Quiet(); }
// The toast is known by its sentence, so another text on show is left alone.
void GardenView::EndTip(FruitKind kind) { toast.End(Loc::T(Garden::TipKeyOf(kind))); }
void GardenView::ShowToast(std::string_view text, int nearSlot, std::function<void()> heard) {
    if (!EnsureBuilt()) return;
    const bool placed = garden && garden->GetPlant(nearSlot).placed;
    // Without a plant at that slot the toast takes a fixed height. It stays 2.2 seconds, or longer
    // if the text needs more time to read.
    toast.Show(text, placed ? ShelfSpace::UpOf(garden->GetPlant(nearSlot)) : KitchenStripController::ShelfHeight - 200,
               std::max(GardenToast::Seconds, Hearing::Seconds(text)), std::move(heard));
}

Rect GardenView::Words() const {
    const Rect tip = toast.Place(), sum = tally ? tally->Place() : Rect();
    // An empty rectangle is left out of the union, as its edges at 0 would stretch the result to
    // the corner of the screen. If both are empty, so is the answer.
    if (tip.width <= 0 || sum.width <= 0) return tip.width > 0 ? tip : sum;
    return Rect::FromEdges(std::min(tip.Left(), sum.Left()), std::min(tip.Bottom(), sum.Bottom()), std::max(tip.Right(), sum.Right()),
                           std::max(tip.Top(), sum.Top()));
}

// Either entry is null until the view has been built, so callers must check.
std::array<Node*, 2> GardenView::GardenParts() const { return {space.bed.Get(), autoButton ? &autoButton->GetNode() : nullptr}; }

} // namespace Marrowvane
