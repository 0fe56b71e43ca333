#pragma once

#include "Engine.h"
#include "garden/Garden.h"
#include "garden/GardenFlights.h"
#include "garden/GardenToast.h"
#include "garden/HarvestFx.h"
#include "garden/HarvestHand.h"
#include "garden/PlantPictures.h"
#include "garden/ShelfMachine.h"
#include "garden/ShelfSpace.h"

#include <array>
#include <optional>
#include <string_view>

namespace Marrowvane {

class GardenTally;
class SheetPictures;

// The garden's shelf on the kitchen strip: the bed with its plants, and the ticket machine below. It keeps no state of the
// game; it shows what the garden does, carries what flies there, and lets the player's hand pick.
class GardenView final : public Component {
public:
    static inline Ref<GardenView> Instance;

    // What flies. Each answers false when it can't be shown; then the caller completes the step at once.
    bool TryLaunchSeed(Vec2 from, int slot, SeedSource source, float delay);
    bool TryDropSeed(int slot, float delay);
    bool TryLaunchFertilize(Vec2 from, int slot, float delay);
    bool TryLaunchReserve(Vec2 from, float delay);
    bool TryLaunchJam(int slot, std::int64_t jam);
    bool TryLaunchTicket(Vec2 from, int count);

    // Where the fruit of a slot is.
    bool TryGetPlantScreenPoint(int slot, Vec2& screen) const;
    bool TryGetPlantWorldPoint(int slot, Vec2& world) const;

    bool CanShowToast() const;
    bool ShowsToast() const { return toast.Place().width > 0; }
    void EndTip(FruitKind kind);
    void ShowToast(std::string_view text, int nearSlot, std::function<void()> heard = {});
    bool Says(std::string_view text) const { return toast.Says(text); }
    Rect Words() const;  // all that the garden tells now, on the screen

    ShelfMachine machine;
    std::array<Node*, 2> GardenParts() const;  // the bed and the switch, for those who clear the stage
    void ClearTransient();                     // whatever moves ends; what flies is given back
    std::int64_t JamInFlight() const { return flights.JamInFlight(); }

    void Created() override;
    void Disabled() override { hand.Rest(); }
    void Destroyed() override { flights.Cancel(); }
    void Update() override;

private:
    // Building.
    bool EnsureBuilt();
    void Build(Node* shelf);
    void BuildBed();
    void BuildAutoSwitch();
    void FitAutoSwitch();

    // Every frame.
    void Hook();
    void UpdateUnlock();
    void Show(bool shown);
    void Till();
    void UpdateAutoSwitch();
    void UpdateTally();
    bool Ready(int slot) const;

    // What the garden tells.
    void OnHarvestPaid(const Garden::Harvest& harvest);
    void OnHarvest(int slot);
    void OnRipened(int slot);
    void OnSpecialFired(int slot, FruitKind kind);
    void OnTicketHarvested(int slot, int tickets);

    ShelfSpace space;
    PlantPictures plants;
    HarvestFx effects;
    GardenFlights flights;
    HarvestHand hand;
    GardenToast toast;

    Ref<Node> root;
    Ref<Image> soil, plank, grass;  // the plank rides on the soil's edge while that rises
    Ref<SheetPictures> onBed, inAir;
    Ref<Button> autoButton;
    Ref<Image> autoImage;
    Ref<Label> autoText;
    Ref<GardenTally> tally;
    Ref<Garden> garden;        // whose events it hears

    int findTries = 0;
    bool known = false;        // has looked at the garden once
    bool shown = false, pickedByHand = false;
    std::optional<double> tillAt, machineAt, revealAt;
    int autoPainted = -1;
};

} // namespace Marrowvane
