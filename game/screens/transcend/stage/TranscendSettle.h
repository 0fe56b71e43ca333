#pragma once

#include "engine/canvas/TextGraphic.h"
#include "progression/TranscendSystem.h"
#include "transcend/stage/SettleCore.h"
#include "transcend/stage/SettleMotes.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

class LevelTable;
class TranscendStage;

// Settles the dust of a cycle on the way into the void. A fork drills down to the depth that was reached, then every boss on
// the way pays its dust, which flies to the void's counter. Whoever skips it gets the sum in a line.
class TranscendSettle {
public:
    // None where nothing is to be settled.
    static std::unique_ptr<TranscendSettle> Make(TranscendStage& stage, const LevelTable* table, const TranscendSystem::CommitResult& result);
    TranscendSettle(TranscendStage& stage, const LevelTable& table, const TranscendSystem::CommitResult& result);
    ~TranscendSettle();

    std::function<void(std::string_view sound)> OnSound;
    std::function<void(float strength)> OnTick;
    std::function<void()> OnStamp;

    // Where the void has its glyph of dust, and the number behind it.
    void Begin(TexelPoint glyph, TexelPoint number);
    void Rebase(TexelPoint glyph, TexelPoint number);
    bool Tick(float dt);  // true once it is done
    void Draw(float debrisAge);
    void HoldDustCell(bool voidShowsIt);  // until the void's own counter is there

    bool Started() const { return started; }
    bool Done() const { return done; }
    bool Running() const { return started && !done; }
    bool Folding() const { return foldAt.has_value(); }
    TexelPoint EndPoint() const { return endPoint; }
    double ShownDust() const { return before + arrived; }

    // The short form.
    void ToSummary();
    bool Summary() const { return summary; }
    std::string SummaryLine() const;
    void BeginSummary(TexelPoint glyph, TexelPoint line);
    void TickSummary(float dt, TexelBuffer& to);

private:
    struct Step {
        int level;
        double dust, sum;  // its own, and with all before it
        int motes;
    };
    void MakeSteps(bool first);
    void TickDrill(float dt);
    void TickCascade();
    void TickFold();
    void Fire(const Step& step);

    void DrawFold(float debrisAge);
    void DrawTexts();
    void DrawReachText(float alpha);
    void DrawGainText(float alpha);
    void DrawDustText();
    void HideTexts();
    int Letters(float texels) const;  // how much of the stage so much of a text covers
    void Show(Label& label, const std::string& text, Vec2 texel, float alpha) const;

    TranscendStage& st;
    const LevelTable& table;
    int depth, previousBest;
    double gain, before;  // dust
    SettleCore core;
    std::vector<Step> steps;
    float drillSeconds, cascadeSeconds;

    // Its clock and the moments on it.
    float clock = 0, drill = 0, lastTick = -9;
    std::optional<float> cascadeAt, cascadeEnd, foldAt;
    std::size_t fired = 0;
    bool started = false, done = false, summary = false, summaryBegan = false;
    double label = 0, labelShown = 0, arrived = 0;
    SettleMotes motes;

    TexelPoint glyphAt, numberAt, endPoint;
    Ref<Label> reachText, gainText, dustText;
};

} // namespace Marrowvane
