#pragma once

#include "Engine.h"

#include <array>
#include <memory>
#include <optional>

namespace Marrowvane {

class JamFlights;
class PotBoilFx;

// The pot on the stove, where all jam arrives. It is credited at once; then the pot splashes, gulps when a kill is complete,
// and throws up a little jar for every so much of it.
class JamPot final : public Component {
public:
    static inline Ref<JamPot> Instance;

    // What the scene sets.
    Ref<Node> potArt;   // beside it stand "Stove" and "Spoon"
    Ref<Node> fxLayer;  // above the panels; shards fly there
    int jarsPerKill = 6, jarCap = 18;

    struct Arrival { bool animate = true, countsForJars = true; };
    void Receive(std::int64_t jam) { Receive(jam, Arrival()); }
    void Receive(std::int64_t jam, Arrival arrival);
    void MarkGoldenKill() { goldenKill = true; }  // the next kill's jam is golden
    // A kill's jam is on its way in so many pieces; answers the kill's number.
    int BeginKill(std::int64_t jam, int pieces, Color32 swirl);
    // Takes a shard over that starts from the field, and its jam with it. False when it can't.
    bool TryFly(Vec2 from, int shard, int orientation, std::int64_t jam, int kill, float seconds, Color32 trail);
    void ArriveFlight(std::int64_t jam, int kill, float xTexel);
    std::int64_t TakeFlights();  // gives up what still flies, and answers its jam
    void Celebrate(int jars);

    PotBoilFx* Boil() const { return boil.get(); }
    std::int64_t JarUnit() const { return jarUnit; }  // jam a jar
    bool TryGetPotScreenPoint(Vec2& screen) const;
    bool TryGetPotWorldPoint(Vec2& world) const;

    JamPot();
    ~JamPot() override;
    void Created() override;
    void Start() override;
    void Update() override;

private:
    // What is known of the last kills, by the last bits of their number.
    struct Kill {
        int number = 0, piecesLeft = 0;
        Color32 swirl;
    };
    Kill* Find(int kill);
    void PopJars(std::int64_t jam);
    void OnRunReset();

    std::unique_ptr<PotBoilFx> boil;
    Ref<JamFlights> flights;
    std::array<Kill, 8> kills{};
    int lastKill = 0;
    bool goldenKill = false;
    std::int64_t jarUnit = 1, towardsJar = 0;  // towards the next jar
    std::optional<double> gulpAt;
};

} // namespace Marrowvane
