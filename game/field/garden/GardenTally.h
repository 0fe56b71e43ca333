#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "kit/UiMotion.h"

#include <array>
#include <vector>

namespace Marrowvane {

class CounterText;
class SheetPictures;

// What a run of picked fruit paid, counted up beside the bed: coins jump out of the fruit into the number, note by note, and at
// the end the number flies to the purse. The gold was credited at once, so the purse keeps it back until then.
class GardenTally final : public Component {
public:
    static inline Ref<GardenTally> Instance;
    static constexpr Vec2 Size{270, 96};  // canvas units that both lines take, about
    static double HeldGold() { return heldGold; }  // credited, but still on its way to the counter

    Rect Place() const;  // on the screen, while it counts; else empty
    void SetAnchor(Vec2 screen) { anchor = ToCanvas(screen); }  // where the number stands
    void SetHandInBed(bool inside);
    void Add(Vec2 fruitOnScreen, double gold, std::int64_t jam, bool golden);
    void Clear();

    void Created() override;
    void Destroyed() override { heldGold = 0; }
    void Update() override;

private:
    enum class State { Idle, Counting, Flying };
    struct Sum {
        Ref<Node> root;
        Ref<Label> goldText, jamText;
        Ref<Image> jar;
        Ref<CounterText> goldCounter, jamCounter;
        State state = State::Idle;
        double gold = 0;
        std::int64_t jam = 0;
        double flyAt = 0, punchedAt = Time::LongAgo;
        Vec2 from, to;
        UiSpring punch{SpringPreset::Pop}, appear{SpringPreset::Pop};
    };
    struct Coin {
        double start, flyAt;
        Vec2 at, velocity;
    };
    void BuildSum(Sum& sum, int index);
    Vec2 ToCanvas(Vec2 screen) const;
    Sum* Counting();
    Sum& Begin(double gold);
    static void Release(Sum& sum);
    static void Punch(Sum& sum);
    int SpawnCoins(Vec2 from, int count);
    void SendWhenDone();
    void PlayNotes();
    void UpdateCoins(float seconds);
    void UpdateSum(Sum& sum, float seconds);

    static inline Fresh<double> heldGold{0};
    Ref<Canvas> canvas;
    Ref<SheetPictures> coinPictures;
    std::array<Sum, 2> sums;
    std::vector<Coin> coins;
    std::vector<double> coinTimes;  // of the last second
    Vec2 anchor;
    double lastHarvestAt = Time::LongAgo, handLeftAt = Time::LongAgo, nextNoteAt = 0;
    bool handInBed = false;
    int notesDue = 0, note = 0;
};

} // namespace Marrowvane
