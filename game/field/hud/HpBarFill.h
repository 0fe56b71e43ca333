#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"
#include "hud/HpBarPieces.h"
#include "hud/HpBarSignals.h"
#include "surfaces/SurfaceStyle.h"

#include <array>
#include <optional>
#include <vector>

namespace Marrowvane {

// What is left of the fruit, as a strip of its flesh that gets bitten away. Damage is gathered and bitten off ten times a
// second; a pale ghost shows what is gone, and drains. Big bites crack the strip and shake the bar; a kill lets it collapse,
// and the next fruit grows in.
class HpBarFill final : public Component {
public:
    // In texels: the strip, and the plate around it with its shadow.
    static constexpr int StripWidth = 170, StripHeight = 11, PlateWidth = 174, PlateHeight = 16;
    static constexpr float Texel = 3;

    void Build(Node* body);
    void Report(double fraction);  // the fruit's hit points changed
    void Kill();
    struct Arrival {
        float fraction = 1;
        SurfaceStyle style = SurfaceStyle::Raw;
        bool boss = false;
        float cracked = 0;  // gone before the first hit
    };
    void Arrive(const Arrival& arrival, bool animate);
    void Signals(const HpBarSignals::State& state) { signalState = state; }
    void Tick(float dt);  // once a frame, in real time

    Vec2 Offset() const;  // by which the bar shakes
    float ShownEdge() const { return edge; }
    float Ghost() const { return trail; }
    bool Dead() const { return dead; }
    const HpBarPieces& Pieces() const { return *pieces; }

    static Color AccentOf(SurfaceStyle s);  // of its seeds, and how much they show
    static bool Brittle(SurfaceStyle s);    // breaks instead of dripping

private:
    // Building.
    void BuildMask(Node* body);
    static Texture* MakePlate(Color32 ink);

    // The steps of a tick.
    void ApplyBucket();
    void RollBite(float dealt);
    void DrainGhost(float dt);
    void EndCollapse();
    void Refill();
    void CrackWhenLow();
    void Shake(float dt);
    void WriteMask();
    void TellMaterial();

    void StampCrack(int x, float strength);
    void PutCrack(int x, int y, int value);
    double CollapseSeconds() const { return killRapid ? 0.12 : 0.25; }

    // Crumbs (HpBarCrumbs.cpp).
    static int Debris(int n);
    void Spawn(float x01, float y01, bool flesh, bool big);
    void Chips(float edge01, float from01, int extra);
    void ChipZone();
    void Ambient();
    void Drip(Vec2 period, Color color);
    void Mote();

    Ref<RawImage> plate, fill;
    Ref<HpBarPieces> pieces;
    Owned<Texture> plateTex, bossPlateTex, mask;
    Owned<Material> material;
    HpBarSignals signals;
    HpBarSignals::State signalState;

    // Fractions of the strip, and times on its own clock.
    double clock = 0;
    float hp = 1, edge = 1, trail = 1;     // reported, shown, and the ghost's right end
    float bucket = 0, bucketTime = 0;      // damage that waits for the next bite
    double ghostHold = 0, freezeUntil = 0;
    double biteAt = Time::LongAgo, bigBiteAt = Time::LongAgo, notchAt = Time::LongAgo, dentAt = Time::LongAgo;
    float biteFrom = 1;
    float trauma = 0, shakeIn = 0;
    Vec2 shake;

    std::optional<double> lowSince;
    int lowStage = 0;
    bool dead = false, killRapid = false;
    double killAt = Time::LongAgo, lastKillAt = Time::LongAgo;
    double refillAt = Time::LongAgo, refillSeconds = 0.5;  // ≤ 0: nothing grows
    std::optional<Arrival> pending;             // waits for the collapse to end
    Arrival now;
    bool zoneChipped = true, zoneRapid = false;

    std::array<std::uint8_t, StripWidth * StripHeight> crack{};
    std::array<int, StripHeight> bite{};  // how deep each row is bitten, from the top
    struct Written {             // what the mask shows
        float edge = -1, trail = -1, biteFrom = 0, collapse = -1;
        int flash = 0, relief = 0;
        bool growing = false;
        bool operator==(const Written&) const = default;
    } written;
    int relief = 0;              // counts up with every change of cracks and bites

    float tokens = 12;           // for chips
    double moteAt = 0, dripAt = 0;
};

} // namespace Marrowvane
