#pragma once

#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <vector>

namespace Marrowvane {

class JamPot;

// The last leg of a kill's jam: shards that fly over the panels into the pot, and juice that drips from some of them.
class JamFlights final : public Graphic {
public:
    static constexpr int Cap = 64;

    static JamFlights* Create(JamPot* owner, Node* parent);

    struct Launch {
        Vec2 screen;  // where the shard lay, in pixels
        int shard = 0, orientation = 0, kill = 0;
        std::int64_t jam = 0;
        float seconds = 0;
        Color32 trail;
    };
    bool Add(const Launch& launch);  // false when too many fly
    std::int64_t TakeAll();        // ends them all and answers their jam
    int Count() const { return int(flights.size()); }

    void Update() override;
    Texture* MainTexture() const override;
    void Fill(MeshBuilder& mesh) override;

private:
    struct Flight : Launch {
        double born = 0, lastDrop = 0, nextFlip = 0;
        float arc = 0, dx = 0;  // in pixels; in texels from the middle of the pot's mouth
        bool drips = false;
        double Progress() const;
    };
    struct Drop { Vec2 at; double born; Color32 color; };

    Vec2 PlaceOf(const Flight& flight) const;
    float TexelSize() const;  // of the field, in canvas units
    void Drip(Flight& flight, double now);

    Ref<JamPot> owner;
    std::vector<Flight> flights;
    std::vector<Drop> drops;
    int dripsLeft = 0;  // flights that may drip in this half second
    double dripsSince = Time::LongAgo;
    bool drewLast = false;
};

} // namespace Marrowvane
