#pragma once

#include "engine/picture/Mesh.h"
#include "Engine.h"
#include "landing/GardenZones.h"

#include <vector>

namespace Marrowvane {

class SheetPictures;

// What the garden's special fruit does to the field, as the player sees it: a lump of it flies over from the shelf, and where
// it lands its effect begins. Patches and waves throw up small bits.
class GardenFieldFx final : public Component {
public:
    static inline Ref<GardenFieldFx> Instance;

    void LaunchZoneFruit(GardenZoneKind kind, Vec2 from);
    void LaunchFizz(Vec2 from);
    void LaunchHoney(Vec2 from, Vec2 jarAt);  // to a jar that was reserved

    void ZoneOpened(GardenZoneKind kind, Vec2 centre);
    void ZoneHit(GardenZoneKind kind, Vec2 at);
    void FizzColumn(float fromX, float toX, float seconds);
    void SurgeLanding(Vec2 at);
    void ClearNow();

    void Created() override;
    void Destroyed() override;
    void Update() override;

private:
    enum class Fruit { Sugar, Frost, Fizz, Honey };
    struct Flight {
        Fruit fruit;
        Vec2 to;              // in the world
        float seconds, arc;   // the arc in canvas units
        Vec2 from;            // on the canvas
        double start = 0;
    };
    enum class Bit { Coin, Ice, Bubble, Popped, Shard, Drop };
    struct Piece {
        Bit bit;
        int size;             // which one of its pictures
        Vec2 at, velocity;
        float gravity, life, age = 0;
        float phase = 0, wobble = 0;
    };

    bool EnsureLayer();
    bool ToLayer(Vec2 world, Vec2& at) const;
    void Launch(Flight flight, Vec2 from);
    void Arrive(const Flight& flight);
    void UpdateFlights();
    void DrawFlight(const Flight& flight);

    void Spawn(const Piece& piece);
    void SpawnBubble(Vec2 at, Vec2 velocity, int size);
    void UpdateColumn(float seconds);
    void UpdatePieces(float seconds);
    void DrawPieces();
    static Sprite* PictureOf(const Piece& piece);

    std::vector<Flight> flights;
    std::vector<Piece> pieces;
    Ref<SheetPictures> layer;
    Owned<Mesh> mesh;
    Owned<Material> material;
    struct Column {           // of bubbles, that runs over the field
        std::optional<double> start;
        float from = 0, to = 0, seconds = 0, due = 0;
    } column;
    float surgeTokens = 16;   // bubbles that the surge may still show
};

} // namespace Marrowvane
