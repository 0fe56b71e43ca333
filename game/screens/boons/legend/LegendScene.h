#pragma once
#include "Engine.h"
#include "boons/LegendBoonFx.h"
#include "boons/legend/LegendStage.h"
#include "kit/Mulberry.h"

#include <memory>

namespace Marrowvane {

// The short scene that a legendary card plays when it is picked. It runs on real time while play goes on below it. The boon
// works without it; some scenes take over what the card gives and hand it out as their animation lands.
class LegendScene {
public:
    struct Cue {
        LegendStage& stage;
        Rect card;  // on the screen, when it was picked
    };
    // None for an effect without a scene. Each scene stands in a file of its own, such as FrenzyScene.cpp.
    static std::unique_ptr<LegendScene> Of(const BoonDef& boon, const Cue& cue);
    virtual ~LegendScene() = default;

    virtual float Length() const = 0;  // seconds; the next offer waits so long
    virtual float CardGoneAt() const { return -1; }  // below 0 the card fades by itself
    virtual bool Ready() const { return true; }
    virtual void Begin() = 0;
    virtual bool Step(float dt) = 0;   // draws a frame; false when it is over
    virtual void Abort() {}            // gives back what it holds elsewhere

    // What its card gives. It may refuse.
    virtual bool TakeTickets(int) { return false; }
    virtual bool TakeLegion(const LegendBoonFx::Tiers&, int, const LegendBoonFx::SpawnBatch&) { return false; }
    virtual bool TakePortal() { return false; }

    float elapsed = 0;  // seconds since its start
    const Rect& Card() const { return card; }

protected:
    explicit LegendScene(const Cue& cue) : stage(cue.stage), card(cue.card) {}
    float Between(float low, float high) { return low + (high - low) * chance.Next(); }
    bool Coin() { return chance.Next() < 0.5f; }
    TexelArt::Chance Chance() { return [this] { return chance.Next(); }; }
    // Once, as soon as the time has come.
    bool At(bool& done, float time) { return elapsed >= time && !std::exchange(done, true); }

    LegendStage& stage;
    Rect card;

private:
    // Its own chance: what a scene draws changes nothing in the game.
    Mulberry chance{std::uint32_t(Random::RunSeed() + std::uint64_t(Time::Frame()))};

    static std::unique_ptr<LegendScene> Frenzy(const Cue& cue);
    static std::unique_ptr<LegendScene> Giant(const Cue& cue);
    static std::unique_ptr<LegendScene> Jackpot(const Cue& cue);
    static std::unique_ptr<LegendScene> Legion(const Cue& cue);
    static std::unique_ptr<LegendScene> Portal(const Cue& cue);
    static std::unique_ptr<LegendScene> Thunder(const Cue& cue);
};

} // namespace Marrowvane
