#pragma once
#include "Engine.h"
#include "progression/BoonSystem.h"

#include <array>
#include <vector>

namespace Marrowvane {

class BoonCardOverlay;
class RunningBorder;

// A number key picks the card of its place. Held down, it goes on through all waiting offers, faster and faster; only before a
// legendary card that the player hasn't seen yet it takes a breath.
class BoonKeyHold {
public:
    explicit BoonKeyHold(BoonCardOverlay& row) : row(row) {}

    static bool KeyDown(int slot);  // of both rows of digits
    static bool KeyHeld(int slot);
    static double Interval(double repeating);  // seconds to the next pick, so long after the first repeat

    void Update(BoonSystem& boons);
    void Break();  // no more picks until a key goes down anew
    bool Repeating() const { return repeating; }
    bool Picking() const { return slot >= 0 && picked && !broken; }
    bool Ready() const;    // to open the next offer itself
    double LockOf(const BoonSystem::Offer& offer) const;  // seconds before a repeated pick may take one of its cards

    // The row tells it what happens.
    void Dealt(const BoonSystem::Offer& offer, bool pausing);  // for the held key
    void ForgetPause() { pausedOffer = nullptr; }
    void WaitForNext(bool wait) { waitsForNext = wait; }  // until the gap is over
    void SawLegends(const BoonOffer& offer);
    bool NeedsPause(const BoonOffer& offer) const;
    void ForgetLegends() { seen.clear(); }

private:
    void ReadPresses();
    bool StillHeld();
    void FirstPick(BoonSystem& boons);
    void Repeat(BoonSystem& boons);
    bool PickNext();
    bool GapKeepsItWaiting() const;
    void Release();
    void ReturnToBase();
    void Pause(const BoonSystem::Offer& offer, double from);
    void PaintBorders();

    BoonCardOverlay& row;
    int slot = -1;                     // whose key is held
    BoonSystem::Offer pressedOn;       // what lay there when it went down
    bool picked = false, broken = false, repeating = false, waitsForNext = false;
    double pickedAt = 0, repeatStart = 0, repeatNext = 0;
    BoonSystem::Offer dealtForIt;      // may be picked sooner
    BoonSystem::Offer pausedOffer;     // holds a breath until …
    double pauseEnd = 0;
    int baseSlot = -1;                 // a repeating key that another one interrupts
    double baseStart = 0;

    struct Legend {
        const BoonDef* def;
        int stacks;  // with which it was seen; another number makes it new again
        bool operator==(const Legend&) const = default;
    };
    static Legend Of(const BoonDef& def);
    std::vector<Legend> seen;
    std::array<Ref<RunningBorder>, 3> borders;
};

} // namespace Marrowvane
