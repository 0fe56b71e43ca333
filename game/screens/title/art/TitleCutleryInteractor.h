#pragma once
#include "Engine.h"
#include "title/art/TitleCutleryField.h"

#include <array>

namespace Marrowvane {

// Lets the player pick up the floating cutlery, carry it and fling it.
class TitleCutleryInteractor final : public Component {
public:
    static constexpr double ThrowSampleWindow = 0.14;  // seconds over which a throw is measured
    static constexpr double ThrowMemoryWindow = 0.18;  // a flick that stops just before the finger lifts still counts
    static constexpr float MeaningfulThrowSpeed = 0.35f;

    // The way of the hand.
    class Hand {
    public:
        void Clear() { *this = {}; }
        void Add(Vec2 position, double time);
        Vec2 ThrowVelocity() const;

    private:
        struct Sample { Vec2 position; double time = 0; };
        const Sample& Back(int steps) const { return samples[std::size_t(Mod(head - 1 - steps, int(samples.size())))]; }
        Vec2 RecentVelocity() const;
        std::array<Sample, 64> samples;
        int count = 0, head = 0;
        Vec2 lastMeaningful;
        double lastMeaningfulTime = Time::LongAgo;
    };

    void Created() override;
    void Update() override;
    void Focused(bool focused) override { if (!focused) Release({}); }
    void Paused(bool paused) override;

private:
    void TryGrab(Vec2 point);
    void Carry(Vec2 point);
    void Release(Vec2 velocity);

    Ref<Camera> camera;
    Ref<TitleCutleryField> field;
    Ref<TitleCutleryBody> active;
    Vec2 grabOffset;
    Hand hand;
};

} // namespace Marrowvane
