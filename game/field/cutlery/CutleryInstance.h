#pragma once

#include "Engine.h"
#include "cutlery/HopSource.h"
#include "input/SweepMath.h"

#include <span>
#include <vector>

namespace Engine {
class Material;
class SpriteRenderer;
}

namespace Marrowvane {

struct CutleryDef;

// How pieces move. One template holds these values for all of them; lengths are world units, times seconds.
struct CutleryMotion {
    float windupSeconds = 0.06f, windupSquash = 0.28f;
    float minSpins = 1, maxSpins = 2;   // whole turns of a plain hop
    float stretchAmount = 0.22f;        // along the way, at take-off and as it comes down
    float maxHangFraction = 0.4f;       // the largest share of a flight spent hanging at the top
    float hoverBob = 0.07f;
    float landSettleSeconds = 0.34f, landSquash = 0.32f, landWiggleDegrees = 5;
    float dropHeight = 7, dropSeconds = 0.5f;
    void Fields(auto& f) {
        f("windupSeconds", windupSeconds), f("windupSquash", windupSquash), f("minSpins", minSpins), f("maxSpins", maxSpins);
        f("stretchAmount", stretchAmount), f("maxHangFraction", maxHangFraction), f("hoverBob", hoverBob);
        f("landSettleSeconds", landSettleSeconds), f("landSquash", landSquash), f("landWiggleDegrees", landWiggleDegrees);
        f("dropHeight", dropHeight), f("dropSeconds", dropSeconds);
    }
};

// One piece of cutlery on the fruit.
//
// Nobody aims it: something asks it to hop, it winds up, flies to a spot nearby and lands, and the landing pays and hurts.
// Its node stands on the ground all the time; the child `visual` squashes, flies and spins. The whole hop stands in CutleryHop.cpp,
// what merged pieces show in CutleryGrade.cpp.
class CutleryInstance final : public Component {
public:
    enum class Phase { Idle, Windup, Flight, DropIn, Held, Slam };
    static constexpr int ShadowSortingOrder = -500, HeldSortingOrder = 700;

    // The pieces on the field, but for those on display. Hops and landings may change the list: walk it by index.
    static inline std::vector<CutleryInstance*> Active;
    static inline Fresh<std::int64_t> ManualHops{0};  // by the player's own hand, since the program started

    // The template's parts and values.
    Ref<Node> visual;
    Ref<SpriteRenderer> visualRenderer, shadowRenderer;
    Color cartoonShadowColor{0, 0, 0, 0.42f};
    float shadowWidthFraction = 0.9f, shadowAspect = 0.42f;
    CutleryMotion motion;

    const CutleryDef* def = nullptr;
    int Weight = 1;  // how many owned units it stands for
    void Initialize(const CutleryDef* definition);
    // Takes it off the field now; what is left of it goes with this frame.
    void Remove();

    // Moving. TryHop answers false while the piece can't hop: in the air, held, paused.
    bool TryHop(HopSource source, Vec2 push = {});
    void BeginDropIn();                                 // from the sky onto its own spot
    void BeginDropIn(Vec2 fromWorld, float degrees);    // … from a point, tilted
    void Jolt(float strength);                          // a nudge: wobbles where it stands
    void ResetToIdle();

    bool IsGrounded() const { return phase == Phase::Idle; }
    bool IsHeld() const { return phase == Phase::Held; }
    bool Resting() const { return phase == Phase::Idle && !promoting && !settling; }
    HopSource LastHopSource() const { return lastHopSource; }
    double LastLandTime() const { return landStart; }
    float DropSeconds() const { return motion.dropSeconds; }

    // Where it is.
    Vec2 GroundPoint() const { return GetNode().Position().XY() + Vec2{0, GroundOffset()}; }
    float GroundY() const { return GroundPoint().y; }
    Vec2 StandsAt() const { return phase == Phase::Windup || phase == Phase::Flight ? groundTarget : GetNode().Position().XY(); }  // now, or after its hop
    Vec2 OntoField(Vec2 at) const;  // where it may stand, nearest to there: on the field, and seen
    Vec2 TopPoint() const;
    Vec2 BodyPointAt(float height) const;  // a random point on the body, 0 at its bottom, 1 at its top

    // What touches it. The points with a padding count the body as large as at field scale 1; the circles and ways leave out
    // the buried part.
    bool ContainsPoint(Vec2 point, float padding) const;
    bool ContainsSweep(Vec2 a, Vec2 b, float padding) const;
    bool TouchesCircle(Vec2 centre, float radius) const;
    bool TouchesSweep(Vec2 a, Vec2 b, float radius) const;
    const SweepMath::Way* FirstTouching(std::span<const SweepMath::Way> ways, float radius) const;  // none when no way does
    std::uint32_t touchedIn = 0;  // the last pass of the hop controller that found it touched
    std::uint32_t struckIn = 0;   // the last landing whose shards hit it

    // Merged pieces show a grade. A rise shows when the last courier has arrived, with a small celebration.
    void SetWeight(int weight, bool flash);
    void RefreshGrade();
    int ShownGrade() const { return shownGrade; }
    int PendingMerges() const { return pendingMerges; }
    void ExpectMerge() { ++pendingMerges; }
    void OnMergeArrived();
    void SyncGrade(bool celebrate);

    // A hand takes it, carries it and slams it into the fruit.
    bool BeginHold();
    void HoldAt(Vec2 ground, float degrees);
    void SlamTo(Vec2 target, float delay);

    // The farewell on the way home: it rises out of the fruit and dissolves.
    void SetClip(float fraction);  // the share of the body that is buried
    void SetFarewellLift(float height, float shadowFraction);
    void SetFarewellDissolve(float amount);
    void SetFarewellShade(Color dark);  // how much of a veil below it still lies on it
    static Material* FarewellMaterialFor(Material* source);

    // A piece on display hops inside its own area, pays nothing and isn't in `Active`. To be said before it is first active.
    void MakeShowcase(Rect area) { showcase = true; showcaseArea = area; }
    bool IsShowcase() const { return showcase; }

    static float FlightSeconds(const CutleryDef& def);  // of a hop, with all that quickens it
    static void RefitAll();               // after a change of the field's scale or height
    static constexpr float TierPitch(int tier) {  // of its landing sound: larger pieces sound deeper
        constexpr float Top = 1.14f, Bottom = 0.8f, Tiers = 7;
        return Top + float(tier - 1) * (Bottom - Top) / (Tiers - 1);
    }

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Update() override;
    void Fields(auto& f) {
        f("visual", visual), f("visualRenderer", visualRenderer), f("shadowRenderer", shadowRenderer);
        f("cartoonShadowColor", cartoonShadowColor), f("shadowWidthFraction", shadowWidthFraction), f("shadowAspect", shadowAspect);
        f("motion", motion), f("showcase", showcase), f("showcaseArea", showcaseArea);
    }

private:
    // The look.
    Vec2 BaseScale() const;
    void FitShadow();
    void RefitFieldScale();
    void ApplyShadowHeight(float height);
    void ApplyColor();
    void UpdateOrder();
    void Pose(Vec2 offset, float degrees, Vec2 scale);
    void PoseOnGround(float degrees, Vec2 squash);
    void Stand() { PoseOnGround(0, {1, 1}); }
    float EmbedFraction() const;
    float NodeScale() const { return GetNode().LocalScale().y; }  // lent pieces are smaller
    float GroundOffset() const { return groundOffsetY * NodeScale(); }
    struct Body { Vec2 centre, half; };
    Body BodyBox() const;       // the upright box around the body in the world
    Body BodyAboveGround() const;
    Body BodyUnscaled(float padding) const;

    // A hop, step by step.
    Vec2 ChooseTarget(Vec2 push) const;
    Vec2 Scatter(Vec2 push, const Rect& field) const;
    float ChooseSpin() const;
    void StepWindup();
    void StepFlight();
    void StepDropIn();
    void StepSlam();
    void StepSettle();
    void StepPromotion();
    void Land();
    void TouchDown(bool manual, int weight);
    void ShakeOnLanding() const;
    void BeginSettle(float strength, bool jolt);
    void BeginPromotion();
    void FinishPromotionNow();
    void RevealGrade();

    Phase phase = Phase::Idle;
    HopSource lastHopSource = HopSource::Manual;
    double phaseStart = 0, landStart = Time::LongAgo, settleStart = Time::LongAgo, promoStart = 0, holdStart = 0;
    double landedBefore = 0;  // so long before that frame
    bool settling = false, settleIsJolt = false, promoting = false, promoRevealed = false, promoDue = false, dropLateral = false;
    float settleScale = 1, promoFlash = 0;

    // The way of the current flight or slam.
    Vec2 groundStart, groundTarget;
    float flightDuration = 0, spinDegrees = 0, slamDelay = 0, tilt = 0;
    Vec2 dropFrom;

    // How it is drawn.
    Vec2 visualBaseScale{1, 1}, bodyCentre, bodyHalf;
    float groundOffsetY = 0, fittedFieldScale = -1;  // from the node to its foot, before the node's own scale
    Color shadowBaseColor;
    Vec2 shadowBaseScale{1, 1};
    float clipFraction = 0, clipUvMin = 0, clipUvRange = 1;
    int grade = 0, shownGrade = 0, pendingMerges = 0;
    bool shadowBatched = false, farewell = false;

    bool showcase = false;
    Rect showcaseArea;

    friend class CutlerySpawner;
};

} // namespace Marrowvane
