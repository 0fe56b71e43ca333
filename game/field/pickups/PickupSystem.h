#pragma once

#include "engine/picture/Mesh.h"
#include "engine/picture/Sprite.h"
#include "Engine.h"

#include <array>
#include <vector>

namespace Engine {
class Material;
}

namespace Marrowvane {

class PickupSink;
class SurfaceRenderer;
struct FruitDef;
struct LevelDef;

// Carries coins, jam and seeds from the field to where they count. Each hops to a spot nearby, rests there for a moment and
// flies to its counter; only there it is credited. Seeds are handed to the garden where they lie.
class PickupSystem final : public Component {
public:
    static inline Ref<PickupSystem> Instance;

    // What the scene sets. What has no target is credited at once.
    Ref<Node> goldTarget, jamTarget;
    Ref<PickupSink> goldSink, jamSink;
    Ref<Sprite> goldSprite;
    // How they look and move. Lengths are world units, times seconds, pairs the least and the most.
    Color goldColor{1, 0.84f, 0.2f}, seedColor{0.55f, 0.42f, 0.22f};  // of coins without a picture
    float goldSize = 7 / 36.f, seedSize = 5 / 36.f, jamSize = 10 / 36.f;  // in whole texels of the field
    float goldRest = 0.12f, seedRest = 0.1f;
    Vec2 goldHopRadius{0.25f, 0.7f}, goldHopHeight{0.5f, 0.9f};
    float hopDuration = 0.32f, flyDuration = 0.28f;
    float jamHopDuration = 0.3f, jamFlyDuration = 0.25f;
    Vec2 jamRest{0.05f, 0.3f}, jamScatterRadius{1, 4}, jamHopHeight{1.2f, 2.2f};
    int jamIconMin = 4, jamIconMax = 36;  // pieces of a kill's jam
    float jamIconsPerDoubling = 3;
    float flyDurationPerUnit = 0.02f, flyCurve = 1.2f, hopVariance = 0.15f;
    int maxActive = 500, sortingOrder = 700;

    void SpawnGold(Vec2 at, double gold);
    static void PayGold(Vec2 at, double gold, int coins, float scatter = 0);  // in coins that make the whole amount
    bool SpawnSeed(Vec2 at, int slot, bool fertilize);  // for a slot of the garden, or −1 for its reserve; false when refused
    // The jam of kills that follow closely flies together.
    void SpawnJam(Vec2 at, std::int64_t jam, Color fruitColor, const FruitDef* fruit);
    int JamIconCount(std::int64_t jam) const;

    int ActiveCount() const { return int(pickups.size()); }
    std::int64_t JamInFlight() const { return jamInFlight; }  // paid, and not yet credited
    double GoldInFlight() const;
    void CompleteJamFlight(std::int64_t jam, bool animate);   // of a piece that the pot took over
    static void GrantJam(std::int64_t jam, bool animate);

    // At an ascension: jam still arrives, coins and seeds are lost.
    void FlushJam();
    void DiscardGold();
    void DiscardSeeds();

    void Created() override;
    void Update() override;
    void LateUpdate() override;

private:
    enum class Kind { Gold, Jam, Seed };
    struct Pickup {
        Kind kind;
        std::int64_t jam = 0;
        double gold = 0;
        int slot = 0;            // of a seed
        bool fertilize = false;
        Color32 color;           // without a shard
        float size = 0;

        Vec2 start, land;
        double spawnTime = 0;
        float hopDuration = 0, hopHeight = 0, restDuration = 0;
        float flyDuration = 0;   // 0 until it flies
        Vec2 control;            // bends its flight

        int shard = -1, orient = 0, kill = 0;
        double nextFlip = 0;
        bool landed = false;
        Color32 light, trail;

        double FlyStart() const { return spawnTime + double(hopDuration) + double(restDuration); }
    };
    struct Drop {  // of juice, from a shard that landed
        Vec2 at, velocity;
        double born;
        Color32 color;
    };
    struct Pose {
        Vec2 at;
        float scale = 1;  // less only as it flies off
    };

    int Room() const { return maxActive - ActiveCount(); }
    Pickup Hopping(Kind kind, Vec2 from, Vec2 radius, float seconds, Vec2 height) const;
    Vec2 RandomCurve() const;

    // Jam.
    void SprayJam(Vec2 at, std::int64_t jam, Color fruitColor, const FruitDef* fruit);
    void ReleaseGroup();
    void OnChainBreak(Vec2, float, const LevelDef*) { ReleaseGroup(); }
    void HookSurface();

    // A frame of one pickup. True when its way ends here.
    bool Step(Pickup& pickup, double now);
    void Tumble(Pickup& pickup, double now);
    void Splash(const Pickup& pickup, double now);
    void Arrive(const Pickup& pickup);
    void CreditGold(double gold);
    void HandOffSeed(const Pickup& seed);
    Vec2 TargetOf(const Pickup& pickup) const { return pickup.kind == Kind::Gold ? goldPoint : jamPoint; }

    // Drawing (PickupDrawing.cpp): everything is one mesh, in three parts.
    enum class Part { Chips, Coins, Shards };
    Part PartOf(const Pickup& pickup) const;
    Pose PoseOf(const Pickup& pickup, double now) const;
    void FillMesh(double now);
    void AddPlain(const Pickup& pickup, const Pose& pose, const Rect& uv);
    void AddShard(const Pickup& pickup, Vec2 at);
    void AddDrops(double now);
    void MakeLook();

    std::vector<Pickup> pickups, arrived;
    std::vector<Drop> drops;
    Vec2 goldPoint, jamPoint;  // the targets in the world, in this frame

    std::int64_t jamInFlight = 0;
    struct Group {
        std::int64_t jam = 0;
        Vec2 at;
        Color color;
        const FruitDef* fruit = nullptr;
        double since = Time::LongAgo;
    } group;
    double lastJam = Time::LongAgo;
    Ref<SurfaceRenderer> hookedSurface;

    Owned<Mesh> mesh;
    Owned<Texture> chip;
    std::array<Owned<Material>, 3> materials;  // by part
    Rect coinUv{0, 0, 1, 1};
};

} // namespace Marrowvane
