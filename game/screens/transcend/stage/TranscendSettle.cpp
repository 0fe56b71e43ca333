/*
 * Plays the payment of a cycle's dust as a timeline on one clock. Tick lets the drill run to its
 * depth, then fires the steps one after another, waits for their motes and folds the picture away;
 * each stage begins from a moment the one before has noted. Draw reads those moments and changes
 * little but the start of the fold. Begin must come before Tick has an effect, and ToSummary ends
 * the timeline in favour of a few motes from a single line.
 */
#include "transcend/stage/TranscendSettle.h"

#include "engine/core/Ease.h"
#include "run/LevelTable.h"
#include "text/NumberFormat.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/VoidGlyphs.h"

namespace Marrowvane {
namespace {

// Seconds: the line to the first column, the pause at the bottom, the least and the most that the last dust is waited for.
constexpr float EntrySeconds = 0.25f, ReachSeconds = 0.45f, HoldSeconds = 0.55f, LongestHold = 1.4f, FoldSeconds = 0.35f;
constexpr int MostMotes = 48;

std::string Shown(double dust) { return NumberFormat::Short(TranscendSystem::DustShown(dust)); }

} // namespace

std::unique_ptr<TranscendSettle> TranscendSettle::Make(TranscendStage& stage, const LevelTable* table, const TranscendSystem::CommitResult& result) {
    // The result is null without levels, without a depth, or after the homeward door, so the
    // caller has to check. Otherwise stage and table are kept by reference and must outlive the
    // settling.
    if (!table || table->Count() == 0 || result.recordDepth < 1 || result.doorCleared == TranscendSystem::HomewardDoor) return nullptr;
    return std::make_unique<TranscendSettle>(stage, *table, result);
}

// The gain is taken off the present dust, so the counter starts at the earlier amount and climbs
// back as motes arrive. Gain is declared before the field that uses it.
TranscendSettle::TranscendSettle(TranscendStage& stage, const LevelTable& levels, const TranscendSystem::CommitResult& result)
    : st(stage), table(levels), depth(result.recordDepth), previousBest(result.prevBestDepth), gain(result.dustGained),
      before(std::max(0.0, TranscendSystem::Dust() - gain)), core(levels, depth, previousBest, result.doorCleared == TranscendSystem::BossDoor) {
    // Has to come first, as both durations grow with the number of steps. Twenty steps give a
    // drill of 0.88 seconds and a cascade of 0.7.
    MakeSteps(result.firstTranscend);
    drillSeconds = std::min(1.2f, 0.6f + 0.014f * float(steps.size()));
    cascadeSeconds = std::min(1.f, 0.4f + 0.015f * float(steps.size()));
}

TranscendSettle::~TranscendSettle() {
    // The labels are made in Begin, so they may be missing here.
    for (Label* text : {reachText.Get(), gainText.Get(), dustText.Get()})
        if (text) Destroy(&text->GetNode());
}

// The more dust, the more motes, and not too many in all.
void TranscendSettle::MakeSteps(bool first) {
    std::vector<TranscendSystem::DustStep> sums;
    TranscendSystem::DustSteps(&table, depth - 1, first, &sums);
    double sum = 0;
    int motesInAll = 0;
    for (const auto& [level, upTo] : sums) {
        // The sums are running totals, so the one before is taken off: 3 and then 8 give 3 and 5.
        const double own = upTo - std::exchange(sum, upTo);
        // Less than 1 dust gets no motes, more gets 1 to 6 by its magnitude: 9 dust gives 2 *
        // log10(10) = 2, plus 1, so 3 motes.
        const int count = own < 1 ? 0 : std::min(5, FloorToInt(2 * std::log10(own + 1))) + 1;
        steps.push_back({level, own, upTo, count});
        motesInAll += count;
    }
    if (motesInAll <= MostMotes) return;
    // Scales towards the limit but leaves every paying step at least one, so many small steps can
    // still exceed it slightly. With 96 in all, 4 motes become 2.
    for (Step& step : steps)
        if (step.motes > 0) step.motes = std::max(1, RoundToInt(double(step.motes) * MostMotes / motesInAll));
}

void TranscendSettle::Begin(TexelPoint glyph, TexelPoint number) {
    if (started) return;
    started = true;
    core.CentreOn(st.origin.x);
    endPoint = {st.origin.x, 306};
    Rebase(glyph, number);
    reachText = TranscendStage::MakeLabel(st.Root(), "Settle.Reach", TextRole::Body, TT::Paper, TextAnchor::MiddleLeft);
    gainText = TranscendStage::MakeLabel(st.Root(), "Settle.Gain", TextRole::Title, TT::Paper, TextAnchor::MiddleLeft);
    dustText = TranscendStage::MakeLabel(st.Root(), "Settle.Dust", TextRole::Body, TT::Paper, TextAnchor::UpperLeft);
    // MakeLabel hangs texts by their top; these two are placed by their middle, to sit level with
    // the line.
    for (Label* text : {reachText.Get(), gainText.Get()}) text->GetNode().SetPivot({0, 0.5f});
    HideTexts();
}

void TranscendSettle::Rebase(TexelPoint glyph, TexelPoint number) {
    glyphAt = glyph;
    numberAt = number;
}

// --- The clock ---

bool TranscendSettle::Tick(float dt) {
    if (!Running()) return done;
    clock += dt;
    TickDrill(dt);
    TickCascade();
    arrived += motes.Scatter(dt, glyphAt);
    // Closes a share of the gap that grows with dt. The cap at 1 keeps a long frame from
    // overshooting.
    labelShown += (label - labelShown) * double(std::min(1.f, 16 * dt));
    TickFold();
    return done;
}

void TranscendSettle::TickDrill(float dt) {
    core.clock = clock;
    if (clock < EntrySeconds || core.drillEnd) return;
    drill = std::min(1.f, drill + dt / drillSeconds);
    core.drilled = Ease::OutCubic(drill) * float(depth);
    // Stamps once, when the drill passes an earlier best that is above 0 and less than this depth.
    if (previousBest > 0 && previousBest < depth && !core.crossedAt && core.drilled >= float(previousBest)) {
        core.crossedAt = clock;
        if (OnStamp) OnStamp();
    }
    if (drill < 1) return;
    // Sets the exact depth, free of rounding in the easing, and starts the wait for the cascade.
    core.drilled = float(depth);
    core.drillEnd = clock;
    cascadeAt = clock + ReachSeconds;
    if (OnSound) OnSound("transcend_seg");
}

void TranscendSettle::TickCascade() {
    if (!cascadeAt || clock < *cascadeAt || cascadeEnd) return;
    // With four steps the first fires at u = 0.25. Easing makes them quick at first and slower
    // later, a long frame may fire several, and at u = 1 whatever is left goes off. Fire advances
    // the counter that ends the loop.
    const float u = Ease::OutCubic(Clamp01((clock - *cascadeAt) / cascadeSeconds));
    while (fired < steps.size() && (u >= 1 || u >= float(fired + 1) / float(steps.size()) - 1e-6f)) Fire(steps[fired]);
    if (u < 1) return;
    cascadeEnd = clock;
    label = gain;
    if (OnSound) OnSound("transcend_dust");
}

void TranscendSettle::Fire(const Step& step) {
    // A step without motes still sends one, as a spark, which also keeps the division of its dust
    // by count away from zero.
    const int number = int(fired++), count = std::max(1, step.motes);
    core.paid = step.level;
    label = step.sum;
    const TexelPoint at = core.BesideLevel(step.level);
    for (int i = 0; i < count; ++i) {
        // Rows grow downward, so minus a quarter turn points up; the noise spreads the motes by up
        // to 1.2 radians to either side.
        const float angle = (TT::H2(7 * number + i, 3) - 0.5f) * 2.4f - Pi / 2, speed = (TT::H2(i, number) * 220 + 260) / 3;
        motes.Add({.at = {float(at.x), float(at.y - 1)}, .speed = Vec2{std::cos(angle), std::sin(angle)} * speed, .launch = 0.14f + 0.04f * float(i),
                   .flight = 0.5f, .value = step.dust / count, .spark = step.motes == 0});
    }
    // Steps can come faster than ticks should sound, so those within 0.06 seconds of the last one
    // stay silent.
    if (clock - lastTick <= 0.06f) return;
    lastTick = clock;
    if (OnTick) OnTick(step.dust >= 1 ? 1 : 0.5f);
}

void TranscendSettle::TickFold() {
    // Waits at least 0.55 seconds, then for the last mote, but no longer than about 1.4 in case
    // one is late.
    if (cascadeEnd && !foldAt) {
        const float waited = clock - *cascadeEnd;
        if (waited >= HoldSeconds && (waited > LongestHold || motes.AllArrived())) foldAt = clock;
    }
    if (!foldAt || clock - *foldAt < FoldSeconds) return;
    done = true;
    // Sets the full gain, since motes may still be in flight when the long wait runs out, and
    // their parts may not add up exactly.
    arrived = gain;
    motes.Clear();
    HideTexts();
}

// --- The picture ---

void TranscendSettle::Draw(float debrisAge) {
    TexelBuffer& to = st.Tb();
    to.Fill(TT::Ink);
    st.DrawDebris(debrisAge);
    if (clock < EntrySeconds) st.DrawTravel(st.centre, core.Entry(), clock / EntrySeconds);
    else if (!foldAt) core.Draw(to);
    else DrawFold(debrisAge);
    motes.Draw(to, false);
    to.Glyph(VoidGlyphs::Dust, glyphAt.x, glyphAt.y, TT::Paper);
    DrawTexts();
}

void TranscendSettle::DrawFold(float debrisAge) {
    TexelBuffer& to = st.Tb();
    // On the first frame of the fold the core is drawn alone on ink for the snapshot, so the
    // debris isn't caught in it. Then the canvas is laid afresh with the debris for the fold to go
    // on top.
    if (!std::exchange(core.folding, true)) {
        to.Fill(TT::Ink);
        core.Draw(to);
        st.Snapshot(endPoint, false);
        to.Fill(TT::Ink);
        st.DrawDebris(debrisAge);
    }
    st.DrawFold(endPoint, clock, *foldAt, *foldAt + FoldSeconds);
}

void TranscendSettle::Show(Label& text, const std::string& words, Vec2 texel, float alpha) const {
    text.GetNode().SetActive(alpha > 0);
    if (alpha <= 0) return;
    text.SetText(words);
    text.SetColor(Color(TT::Paper).WithAlpha(TranscendStage::OverInk(alpha)));
    text.GetNode().SetAnchoredPosition(st.TexelOnCanvas(texel));
}

void TranscendSettle::HideTexts() {
    for (Label* text : {reachText.Get(), gainText.Get(), dustText.Get()})
        if (text) text->GetNode().SetActive(false);
}

void TranscendSettle::DrawTexts() {
    const float alpha = foldAt ? TranscendStage::InThirds(1 - (clock - *foldAt) / FoldSeconds) : 1;
    // Appears from 0.1 to 0.2 seconds after the drill ends; the smaller alpha wins, so it also
    // fades with the fold.
    DrawReachText(core.drillEnd ? std::min(alpha, TranscendStage::InThirds((clock - *core.drillEnd - 0.1f) / 0.1f)) : 0);
    DrawGainText(cascadeAt && clock >= *cascadeAt ? alpha : 0);
    DrawDustText();
}

// The small deduction keeps a rounding error just above a whole number from adding a texel.
int TranscendSettle::Letters(float texels) const { return CeilToInt(texels * st.LetterTexel() - 0.01f); }

// The texts have a ground of ink, so that nothing shines through them.
void TranscendSettle::DrawReachText(float alpha) {
    const int x = core.ReachEnd() + 3, y = core.ReachStart().y, half = Letters(7);
    Show(*reachText, fmt::format("L{}", depth), {float(x), float(y)}, alpha);
    // Measured after Show has set the words, otherwise the ground would fit the previous text.
    if (alpha > 0) st.Tb().Rect(x - 2, y - half, Letters(reachText->PreferredWidth() / TranscendStage::Texel) + 4, 2 * half, TT::Ink);
}

void TranscendSettle::DrawGainText(float alpha) {
    const int height = Letters(17), half = Letters(7), below = Letters(8);
    TexelBuffer& to = st.Tb();
    // Goes below the line unless it would come too near the bottom. With letters at normal size
    // and the line at row 340 of 360, 340 + 8 + 17 exceeds 356, so it starts at 314.
    const int end = core.ReachEnd(), reach = core.ReachStart().y, row = reach + below + height > to.H - 4 ? reach - below - height - 1 : reach + below;
    // The shown sum creeps up on its goal without quite reaching it, and the tiny addition makes
    // up for that.
    Show(*gainText, "+" + Shown(labelShown + 1e-6), {float(end + 13), float(row + half)}, alpha);
    if (alpha <= 0) return;
    to.Rect(end + 1, row - 1, Letters(gainText->PreferredWidth() / TranscendStage::Texel) + 14, height, TT::Ink);
    to.Glyph(VoidGlyphs::Dust, end + 6, row + half, TT::Paper);
}

void TranscendSettle::DrawDustText() { Show(*dustText, Shown(ShownDust()), numberAt, 1); }

void TranscendSettle::HoldDustCell(bool voidShowsIt) {
    // The dust label exists only once Begin has run, and the short form doesn't use it.
    if (!started || summary) return;
    st.Tb().Glyph(VoidGlyphs::Dust, glyphAt.x, glyphAt.y, TT::Paper);
    if (voidShowsIt) dustText->GetNode().SetActive(false);
    else DrawDustText();
}

// --- The short form ---

void TranscendSettle::ToSummary() {
    // A settling that has run to its end stays in the long form. Otherwise setting done stops Tick
    // at once.
    if (done) return;
    done = summary = true;
    motes.Clear();
    HideTexts();
}

std::string TranscendSettle::SummaryLine() const { return fmt::format("L{} → +{}", depth, Shown(gain)); }

void TranscendSettle::BeginSummary(TexelPoint glyph, TexelPoint line) {
    if (!summary || std::exchange(summaryBegan, true)) return;
    glyphAt = glyph;
    // Three motes for no gain, four from 9 dust and five from 99 on. Each leaves 0.05 seconds
    // after the one before and bends a little higher.
    const int count = std::min(5, FloorToInt(std::log10(gain + 1)) + 3);
    for (int i = 0; i < count; ++i) {
        const Vec2 at{float(line.x + 8 + 6 * i), float(line.y + 3)};
        motes.Add({.at = at, .speed = {}, .launch = 0.08f + 0.05f * float(i), .flight = 0.35f, .from = at, .bend = {at.x + 10, float(glyphAt.y - 13 - 2 * i)}});
    }
}

void TranscendSettle::TickSummary(float dt, TexelBuffer& to) {
    if (!summaryBegan) return;
    motes.Fly(dt, glyphAt);
    motes.Draw(to, true);
}

} // namespace Marrowvane
