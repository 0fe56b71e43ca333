#pragma once

#include "Engine.h"
#include "bonus/BonusRules.h"
#include "bonus/CrepeBorder.h"
#include "bonus/CrepeDoor.h"
#include "bonus/CrepeProbe.h"
#include "bonus/CrepeStamp.h"

#include <optional>
#include <vector>

namespace Marrowvane {

class LevelController;
struct FruitDef;

// The crepe dimension. Now and then a portal opens on the field; who enters it breaks through layer after layer of crepe for
// some seconds, and each of them pays gold. The fruit waits outside as it was, until all that was broken slams back onto it.
class CrepeDimension final : public Component, public CrepeRules {
public:
    static inline Ref<CrepeDimension> Instance;

    // What the scene may tune, besides its rules.
    float portalSeconds = 12;
    float clickStampScreen = 0.045f;   // of the screen's height; phones have a larger one
    int goldPieces = 6;
    int borderSortingOrder = -870;
    void Fields(auto& f) {
        f("spawnIntervalSeconds", spawnIntervalSeconds), f("portalSeconds", portalSeconds), f("clickStampScreen", clickStampScreen);
        f("durationSeconds", durationSeconds), f("layerFirstSeconds", layerFirstSeconds), f("layerGrowth", layerGrowth), f("maxLayers", maxLayers);
        f("dpsFloorFraction", dpsFloorFraction), f("goldSecondsPerLayer", goldSecondsPerLayer), f("goldPieces", goldPieces);
        f("borderSortingOrder", borderSortingOrder);
    }

    static bool Unlocked();

    // Inside (CrepeLayers.cpp).
    static bool Active() { return active; }
    static float Remaining() { return remaining; }  // the share of the stay that is left
    double LayerGold() const;
    double OriginalMaxHp() const { return saved.maxHp; }  // of the fruit that waits
    double SlamForWeight(double weight) const;            // the damage of so much crepe
    static void EndNow();                                 // the scene ends: the fruit is hit by all that was broken
    static double AfterTheSlam(double hp);                // what that would leave of the fruit now; a sliver of one that falls

    // The portal, and the place below it that cutlery and minions keep free (CrepeClearing.cpp).
    static bool PortalOut() { return Instance && Instance->portalOut; }
    Vec2 PortalPosition() const { return portalAt; }
    static bool ClearingOn() { return Instance && (Instance->portalOut || Instance->implodeAt); }
    static bool InClearing(Vec2 p);
    static Vec2 PushOutOfClearing(Vec2 p, const Rect& field);
    // All that is nearer than the radius to the line from a to b.
    static bool ClearingCapsule(Vec2& a, Vec2& b, float& radius);

    // A boon asks for the portal: it opens at the next chance. Saves keep the question until the portal stands.
    void RequestOpen() { openQueued = openQueued || Unlocked(); }
    bool BoonRequestQueued() const { return openQueued || keyIncoming; }
    void RestoreBoonRequest(bool queued) { openQueued = queued && Unlocked(); }
    // The crepe key is on its way: it names the spot where it will open the portal, opens it, or is called back; then the
    // portal comes at the next chance.
    bool BeginKey(Vec2& spot);
    void OpenAtByKey(Vec2 spot);
    void CancelKey();

    // The same door, from which the broken crepe comes back.
    void ReturnDoor(float open);

    // The visible field in whole texels of the fruit (left, bottom, right, top), and a quad that covers the view.
    static bool FieldTexelRect(Vec4& edges, Vec2& quadMiddle, Vec2& quadSize);
    // The border inside the dimension, for what steps inside of it.
    static inline Fresh<bool> BorderShown{false};
    static inline Fresh<Vec4> BorderAnim{{}};

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    void ScheduleNext();
    static bool FieldIsFree();  // no other event has it
    bool CanOpenNow() const;
    Vec2 PickSpot() const;
    void OpenPortalAt(Vec2 at, bool byKey);
    void StepImplosion();
    void StepPortal();
    bool Hovered() const;
    bool Pressed() const;
    void HidePortal();

    // Inside (CrepeLayers.cpp).
    void Enter();
    void Welcome() const;
    void StepInside();
    void TakeProbedRate();
    void OnProbe(double damage) { probe.Hit(damage); }
    double LayerHp() const;
    void BeginLayer();
    void OnLayerKilled();
    void PayLayer(Vec2 at) const;
    static double PartialLayer();
    void Exit();
    void Leave();
    void OnRunReset();

    static inline Fresh<bool> active{false};
    static inline Fresh<float> remaining{0};

    // The portal. Times are game time.
    bool portalOut = false, openQueued = false, keyIncoming = false;
    Vec2 portalAt;
    double portalOpenedAt = 0, nextSpawnAt = 0;
    std::optional<double> implodeAt, keyOpenedAt;
    CrepeDoor door;
    CrepeStamp stamp;

    // The stay.
    double enteredAt = 0, untilAt = 0;
    std::optional<double> lockUntil;
    struct {
        int index = 0;
        double hp = 0, maxHp = 0;
    } saved;                 // of the fruit that waits
    CrepeProbe probe;
    double damageRate = 0;   // a second, for which the layers are made
    int layer = 1, layersBroken = 0;
    std::vector<const FruitDef*> flavors;
    CrepeBorder border;
};

} // namespace Marrowvane
