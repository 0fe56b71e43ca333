#pragma once

#include "engine/picture/Sprite.h"
#include "Engine.h"
#include "garden/Plant.h"

#include <vector>

namespace Marrowvane {

class SheetPictures;

// What flies to the garden and away from it, in shelf units: seeds, fertilizer, jam, tickets. Seeds, fertilizer and jam are
// carried: the garden hears of them where they land. Everything that launches one answers false when no more can fly.
class GardenFlights {
public:
    bool Seed(Vec2 from, int slot, float delay);
    bool Drop(int slot, float delay);  // falls into the bed from above
    bool Fertilizer(Vec2 from, int slot, float delay);
    bool Reserve(Vec2 from, float delay);
    bool Jam(int slot, std::int64_t jam, Vec2 pot);
    bool Tickets(Vec2 from, Vec2 machine, int count);  // two at most
    Event<> TicketArrived;

    void Update(SheetPictures& pictures);
    void Cancel();  // seeds give their slots back, jam is paid at once
    std::int64_t JamInFlight() const;

private:
    static constexpr std::size_t Most = 32;
    enum class Kind { Seed, Drop, Fertilizer, Reserve, Jam, Ticket };
    struct Flight {
        Kind kind;
        Vec2 from, to, bend;
        float seconds, spin;
        double start = 0;
        int slot = -1;
        std::int64_t jam = 0;
        bool landed = false;  // a fallen seed that still bounces
    };
    bool Launch(Flight flight, float delay);
    void Land(std::size_t index);
    static void DrawFlight(SheetPictures& pictures, const Flight& flight, float age);
    static void DrawDrop(SheetPictures& pictures, const Flight& flight, float age);
    void Complete(const Flight& flight);

    std::vector<Flight> flights, ended;
};

} // namespace Marrowvane
