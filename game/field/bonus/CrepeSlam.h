#pragma once

#include "Engine.h"
#include "bonus/slam/SlamBar.h"
#include "bonus/slam/SlamFx.h"
#include "bonus/slam/SlamNumber.h"
#include "bonus/slam/SlamRun.h"
#include "bonus/slam/SlamSheets.h"
#include "bonus/slam/SlamTower.h"

namespace Marrowvane {

class LevelController;

// Whatever the player broke in the crepe dimension slams onto the fruit outside. Inside, each broken layer flies to a thin bar
// and counts; after the return they come out of the door as a tower, which leaps against the bar of hit points. Slab by slab
// peels off and hurts, through as many fruits as whole layers were broken.
class CrepeSlam final : public Component {
public:
    static inline Ref<CrepeSlam> Instance;

    // From the crepe dimension.
    void BeginInside(float fruitLeft);                          // the share of the waiting fruit
    void LayerBroken(int layer, double weight, Vec2 at);        // counted from 0
    void BeginReturn(Vec2 door, int full, double partial, double damage, double growth);
    void LandNow();  // the scene ends: all that was broken hits at once
    void ClearNow();

    static bool Running() { return Instance && Instance->running; }
    // Where nothing may land, because the tower grows there.
    static bool KeepOut(Rect& place);
    // For the bar of hit points: by how much it is shaken, and whether the tower covers what stands below it.
    static Vec2 BarKick();
    static bool CoversUnderBar();

    void Created() override;
    void Update() override;
    void LateUpdate() override;
    void Destroyed() override;

private:
    struct Flight {  // of a broken layer to the bar
        int layer;
        double weight;
        Vec2 from;   // in the slam's layout
        double since;
        float seconds;
        bool small;  // of the unfinished layer
    };
    void StepFlights();
    void EndInside();
    Rect TowerPlace() const;

    // The slam.
    void Step();
    void PlayTower();
    void Impact();
    void Peel();
    void Cascade();
    bool Blow(LevelController& level);
    void Hurt(LevelController& level, Vec2 at, double damage);
    void OnLevelKilled();
    float DoorOpen() const;
    void Finish();

    void DrawBar();
    void DrawFlights();
    void HideAll();

    // Inside.
    bool inside = false;
    float fruitLeft = 1;
    double arrivedWeight = 0;
    double bank = 0;              // damage that is still to come, as the bar shows it
    std::vector<Flight> flights;
    double returnedAt = Time::LongAgo;

    // The slam.
    bool running = false, drawn = false;
    SlamRun run;
    Vec2 door;                    // in the world
    Rect keepOut;
    float nextPeel = 0, nextBlow = 0;
    double pending = 0;           // peeled off, and not yet dealt
    float waited = 0;             // real seconds, for a fruit that can't be hurt
    int piercing = 0, pierced = 0, kills = 0;  // fruits it may kill, has killed, and all that fell meanwhile
    float firstKillAt = SlamRun::Never;
    double lastHitstop = Time::LongAgo;

    SlamBar bar;
    SlamTower tower;
    SlamSheets sheets;
    SlamFx fx;
    SlamNumber number;
    Ref<SlamQuads> quads;
};

} // namespace Marrowvane
