#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"

namespace Marrowvane {

// Square tiles that grow and turn over the screen, from the upper right corner to the lower left, and go the same way.
class TiledTransitionGraphic final : public Graphic {
public:
    enum class Phase { Hidden, Covering, Covered, Revealing };
    static constexpr int MaxGridAxis = 64;
    static constexpr float MinimumTileDuration = 0.01f;

    // The last tile starts `waveSpread` seconds after the first; the overlap is in screen pixels.
    void Configure(int gridColumns, int gridRows, float spreadSeconds, float tweenSeconds, float overlapInPixels);
    int Columns() const { return columns; }
    int Rows() const { return rows; }
    float TotalDuration() const { return waveSpread + tileDuration; }

    void BeginPhase(Phase phase);
    void Advance(float unscaledDelta);
    void SnapCovered();
    Phase CurrentPhase() const { return currentPhase; }
    float PhaseElapsed() const { return phaseElapsed; }
    bool PhaseComplete() const { return phaseElapsed >= TotalDuration(); }

    static float NormalizedDistanceFromTopRight(int column, int row, int gridColumns, int gridRows, Vec2 canvasSize);
    struct Pose { float scale, degrees; };
    static Pose EvaluatePose(Phase phase, float elapsed, float delay, float duration);

    void Created() override;
    void Fill(MeshBuilder& mesh) override;

private:
    int columns = 16, rows = 9;
    float waveSpread = 0.55f, tileDuration = 0.2f, overlapPixels = 1;
    float phaseElapsed = 0;
    Phase currentPhase = Phase::Hidden;
};

} // namespace Marrowvane
