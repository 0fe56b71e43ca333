// A bundle of tickets: the card bursts into paper, which flutters about and then flies, ticket by ticket, into the machine on
// the shelf. The tickets were granted before; the shelf counts them up as they land.

#include "boons/legend/LegendScene.h"

#include "engine/core/Ease.h"
#include "effects/art/GardenSprites.h"
#include "garden/GardenView.h"

#include <array>

namespace Marrowvane {
namespace {

constexpr int MostPapers = 20, Steps[] = {0, 2, 7, 9, 12, 14, 19, 21, 24, 26};  // semitones of the landings
// The last paper sets off at 0.76 s and lands at 1.08, Finish follows at about 1.18, and the
// counter runs until 2.28, just within Length. A change to one of these shifts the rest.
constexpr float HomeSeconds = 0.32f, FirstHome = 0.4f, LastHome = 0.76f, PlusSeconds = 1.1f;
constexpr Color32 White{255, 255, 255}, Flash = TexelArt::Rgb(0xfff4c0), StarGold = TexelArt::Rgb(0xffd23f);
constexpr Color32 PaperColors[] = {TexelArt::Rgb(0xffb21c), TexelArt::Rgb(0xffe7a0), White, TexelArt::Rgb(0xff8f3d)};

class JackpotScene final : public LegendScene {
public:
    explicit JackpotScene(const Cue& cue) : LegendScene(cue) {}
    float Length() const override { return 2.3f; }
    float CardGoneAt() const override { return 0.05f; }
    bool TakeTickets(int count) override;
    void Begin() override;
    bool Step(float dt) override;
    void Abort() override;

private:
    struct Paper {
        Vec2 p, v, homeFrom;
        float home, swing, swingRate;
        int carries;
        bool arrived = false;
        struct Ghost { Vec2 at; float scale; };
        std::array<Ghost, 4> trail{};  // the newest first
        int trailed = 0;
    };
    struct Scrap {
        Vec2 p, v;
        float life, phase;
        Color32 color;
        float age = 0;
    };
    struct Star {
        Vec2 p, v;
        float life, age = 0;
    };

    // Asked for again at each use, so the scene keeps no pointer to a machine that may go away.
    // The callers handle null.
    static ShelfMachine* Machine() { return GardenView::Instance ? &GardenView::Instance->machine : nullptr; }
    void Aim();
    void ThrowPapers();
    void ThrowScraps();
    void MovePaper(Paper& paper, float dt);
    void Land(const Paper& paper);
    void Finish();
    void MoveScraps(float dt);
    void MoveStars(float dt);
    void DrawFlash();
    void DrawScraps();
    void DrawRim();
    void DrawPaper(Paper& paper);
    void DrawStars();

    int total = 10;
    float size = 0;  // of the whole party: 0 for 10 tickets, 1 for 20, less for fewer
    Rect from;       // the card in texels of the overlay
    const TexelImage* ticket = nullptr;
    std::vector<Paper> papers;
    std::vector<Scrap> scraps;
    std::vector<Star> stars;
    int landed = 0;

    // The machine.
    const TexelImage* machineArt = nullptr;
    Rect machine;    // none: no width
    Vec2 mouth;
    float rim = 0;   // how bright its outline is
    // The last landing sets the first; Finish clears it and sets the second, which starts the
    // counter and tells Abort that the hold is over.
    std::optional<float> finishAt, finishedAt;
};

// Has to come before Begin, which derives the number of papers and the size of the party from the
// total. The hold on the shelf ends through LegendTicketsDone in Finish or through Abort.
bool JackpotScene::TakeTickets(int count) {
    total = count;
    if (ShelfMachine* shelf = Machine()) shelf->HoldTickets(count);
    return true;
}

void JackpotScene::Begin() {
    from = stage.ToOverlay(card);
    ticket = TexelImage::Of(GardenSprites::Ticket());
    // Doubling the tickets adds 1: 5 give -1, 10 give 0, 20 give 1. The max keeps a total of 0 out
    // of the logarithm.
    size = std::log2(float(std::max(total, 1)) / 10);
    stage.Sound("jackpot", "burst");
    stage.Shake(0.3f);
    ThrowPapers();
    ThrowScraps();
}

// A fan upwards; each carries its part of the tickets.
void JackpotScene::ThrowPapers() {
    const int count = std::min(total, MostPapers);
    for (int i = 0; i < count; ++i) {
        // A single paper takes the middle of the fan, which also avoids a division by 0.
        const float share = count > 1 ? float(i) / float(count - 1) : 0.5f;
        const float angle = Between(-0.12f, 0.12f) + (share - 0.5f) * 1.5f - Pi / 2, speed = Between(1250, 1750) / 3;
        Paper paper{.p = {from.x + Between(10, from.width - 10), from.y + Between(7, from.height - 17)},
                    .v = {speed * std::cos(angle) * 0.6f, speed * std::sin(angle)}};
        paper.home = FirstHome + (count > 1 ? (LastHome - FirstHome) * share : 0);
        // The rest of the division goes to the first papers. 25 tickets on 20 papers: five carry 2
        // and fifteen carry 1, so the sum is right.
        paper.carries = total / count + (i < total % count);
        paper.swing = Between(0, 6.28f);
        paper.swingRate = Between(10, 16);
        papers.push_back(paper);
    }
}

void JackpotScene::ThrowScraps() {
    // Size can be negative: 5 tickets give 18 scraps, and for a single one the count falls below 0
    // and the loop doesn't run.
    const int count = 30 + RoundToInt(12 * size);
    for (int i = 0; i < count; ++i) {
        const float angle = Between(-0.95f * Pi, -0.05f * Pi), speed = Between(500, 1300) / 3;
        Scrap scrap{.p = {from.x + Between(0, from.width), from.y + Between(0, from.height)}, .v = Vec2{std::cos(angle), std::sin(angle)} * speed};
        scrap.life = Between(0.8f, 1.4f);
        scrap.color = PaperColors[i % std::size(PaperColors)];
        scrap.phase = Between(0, 6);
        scraps.push_back(scrap);
    }
}

// The mouth is a little below the machine's top. Without one the papers fly off to the left.
void JackpotScene::Aim() {
    // Asked every frame, so papers in flight follow the machine if it moves or appears late. Its
    // picture is taken once, the first time there is one.
    Rect onScreen;
    Ref<Sprite> art;
    const ShelfMachine* shelf = Machine();
    if (shelf && shelf->TryGetArt(onScreen, art)) {
        if (!machineArt) machineArt = TexelImage::Of(art);
        machine = stage.ToOverlay(onScreen);
        mouth = {machine.Centre().x, machine.y + 0.1f * machine.height};
    } else {
        machine = {};
        mouth = {from.x - 200, from.y - 60};
    }
}

bool JackpotScene::Step(float dt) {
    Aim();
    MoveScraps(dt);
    for (Paper& paper : papers) MovePaper(paper, dt);
    // Finish clears finishAt, so this happens once. It comes after the papers have moved, since
    // the last landing sets the time.
    if (finishAt && elapsed >= *finishAt) Finish();
    rim = std::max(0.f, rim - 6 * dt);
    MoveStars(dt);

    DrawFlash();
    DrawScraps();
    DrawRim();
    for (Paper& paper : papers) DrawPaper(paper);
    DrawStars();
    if (finishedAt) stage.ShowPlus(total, {mouth.x, machine.width > 0 ? machine.y : mouth.y}, elapsed - *finishedAt);
    // After a long frame the landings can come late; the second part then keeps the scene going
    // past Length until the counter has run out.
    return elapsed <= Length() || (finishedAt && elapsed - *finishedAt < PlusSeconds);
}

void JackpotScene::MovePaper(Paper& paper, float dt) {
    constexpr float margin = 20;
    if (elapsed < paper.home) {
        paper.v.x *= std::pow(0.4f, dt);
        paper.v.y += 966.7f * dt;
        paper.p += paper.v * dt;
        const float floor = float(stage.Overlay().Height()) - margin;
        // Papers bounce off the left edge and the floor. The abs sends them back inwards whatever
        // way they were going, so they can't stick beyond the margin.
        if (paper.p.x < margin) {
            paper.p.x = margin;
            paper.v.x = 0.5f * std::abs(paper.v.x);
        }
        if (paper.p.y > floor) {
            paper.p.y = floor;
            paper.v.y = -0.35f * std::abs(paper.v.y);
        }
        // Overwritten until the paper turns home; the last value is the start of the arc in
        // DrawPaper.
        paper.homeFrom = paper.p;
    } else if (!paper.arrived && elapsed >= paper.home + HomeSeconds) {
        paper.arrived = true;
        Land(paper);
    }
}

// The landings climb a scale; of many papers only every second one sounds.
void JackpotScene::Land(const Paper& paper) {
    if (ShelfMachine* shelf = Machine()) shelf->LegendTicketArrived(paper.carries);
    rim = 1;
    // Rounded up to keep within ten steps of the scale: 20 papers give 2, so landings 0, 2, 4 and
    // so on sound steps 0 to 9; ten or fewer give 1. There is at least one paper here, so it can't
    // be 0.
    const int every = (int(papers.size()) + 9) / 10, step = landed / every;
    if (landed++ % every == 0) stage.Sound("jackpot", "arrive", float(Steps[std::min(step, int(std::size(Steps)) - 1)]));
    if (landed == int(papers.size())) finishAt = elapsed + 0.1f;
}

void JackpotScene::Finish() {
    finishedAt = elapsed;
    finishAt.reset();
    rim = 1;
    if (ShelfMachine* shelf = Machine()) shelf->LegendTicketsDone();
    stage.Sound("jackpot", "end");
    stage.Shake(0.2f + 0.08f * size);
    const int count = 10 + RoundToInt(6 * size);
    const Vec2 origin = machine.width > 0 ? Vec2{mouth.x, machine.y + 0.3f * machine.height} : mouth;
    for (int i = 0; i < count; ++i) {
        // An upward fan from 18 to 162 degrees. The max keeps the divisor at 1 or more; for very
        // few tickets the count is 0 or less and no star is thrown.
        const float angle = -Pi * (0.1f + 0.8f * float(i) / float(std::max(count, 2) - 1)), speed = Between(260, 520) * (1 + 0.15f * size) / 3;
        stars.push_back({.p = origin, .v = Vec2{std::cos(angle), std::sin(angle)} * speed, .life = Between(0.45f, 0.7f)});
    }
}

// Once Finish has run, the shelf has been told that the tickets are done. Before that the hold
// must be given back here.
void JackpotScene::Abort() {
    if (finishedAt) return;
    if (ShelfMachine* shelf = Machine()) shelf->ReleaseTicketHold();
}

void JackpotScene::MoveScraps(float dt) {
    for (Scrap& scrap : scraps) {
        scrap.age += dt;
        // Drag by powers of dt, the same at every frame rate: a second leaves 18% of the sideways
        // speed and a quarter of the upright speed, to which gravity is added.
        scrap.v = {scrap.v.x * std::pow(0.18f, dt), scrap.v.y * std::exp2(-2 * dt) + 300 * dt};
        scrap.p += scrap.v * dt;
    }
}

void JackpotScene::MoveStars(float dt) {
    for (Star& star : stars) {
        star.age += dt;
        star.p += star.v * dt;
        star.v.y += 300 * dt;
    }
    // Removed before the drawing, so the opacity of 1 - age in DrawStars stays above 0.
    std::erase_if(stars, [](const Star& star) { return star.age >= star.life; });
}

// --- Drawing ---

void JackpotScene::DrawFlash() {
    const float u = elapsed / 0.12f;
    if (u >= 1) return;
    const int pad = RoundToInt(4 * u);
    stage.Overlay().FillRect(RoundToInt(from.x) - pad, RoundToInt(from.y) - pad, RoundToInt(from.width) + 2 * pad,
                             RoundToInt(from.height) + 2 * pad, Flash, 1 - u);
}

// They tumble: now flat, now upright.
void JackpotScene::DrawScraps() {
    for (const Scrap& scrap : scraps) {
        // Full until the last 30% of the life, then fading: with a life of 1 s it is 0.5 at 0.85
        // s. The clamp covers the time before and after.
        const float left = (scrap.life - scrap.age) / (0.3f * scrap.life);
        const bool flat = std::sin(18 * scrap.age + scrap.phase) > 0;
        stage.Overlay().FillRect(RoundToInt(scrap.p.x), RoundToInt(scrap.p.y), flat ? 3 : 1, flat ? 1 : 3, scrap.color, Clamp01(left));
    }
}

void JackpotScene::DrawRim() {
    if (machine.width <= 0 || rim <= 0 || !machineArt) return;
    // Not null here: the width is above 0 only if Aim found the machine earlier in this same Step.
    const Vec2 squash = Machine()->LegendSquash;
    machineArt->Draw(stage.Overlay(), machine.Centre().x, machine.y + machine.height, float(machineArt->W) / 2, float(machineArt->H),
                     {.k = machine.width / float(machineArt->W), .sx = squash.x, .sy = squash.y, .alpha = 0.95f * std::min(rim, 1.f), .rim = &White, .bodyVisible = false});
}

void JackpotScene::DrawPaper(Paper& paper) {
    if (!ticket || paper.arrived) return;
    const auto draw = [&](Vec2 at, float scale, float turn, float alpha) {
        ticket->Draw(stage.Overlay(), at.x, at.y, float(ticket->W) / 2, float(ticket->H) / 2, {.k = scale, .rot = turn, .alpha = alpha});
    };
    if (elapsed < paper.home) return draw(paper.p, 1, 0.75f * std::sin(elapsed * paper.swingRate + paper.swing), 1);

    // In an arc into the mouth, smaller at the end.
    const float u = Clamp01((elapsed - paper.home) / HomeSeconds), e = Ease::InCubic(Clamp01(u)), scale = 1 - 0.66f * Clamp01((u - 0.7f) / 0.3f);
    // The curve's middle point lies 35% of the way across and 66.7 texels above the higher end, so
    // a paper rises first even when the mouth is above it.
    const Vec2 a = paper.homeFrom, over{a.x + 0.35f * (mouth.x - a.x), std::min(a.y, mouth.y) - 66.7f}, at = Bezier(a, over, mouth, e);
    // One place a drawn frame, so the ghosts lie closer together at a high frame rate. Place 0 is
    // the paper itself, drawn last to lie on top.
    std::shift_right(paper.trail.begin(), paper.trail.end(), 1);
    paper.trail[0] = {at, scale};
    paper.trailed = std::min(paper.trailed + 1, int(paper.trail.size()));
    constexpr float ghosts[] = {1, 0.32f, 0.18f, 0.08f};
    for (int i = 1; i < paper.trailed; ++i) draw(paper.trail[std::size_t(i)].at, paper.trail[std::size_t(i)].scale, 0, ghosts[i]);
    draw(at, scale, 0, 1);
}

void JackpotScene::DrawStars() {
    for (const Star& star : stars) {
        const int x = RoundToInt(star.p.x), y = RoundToInt(star.p.y);
        const float age = star.age / star.life;
        const bool young = age < 0.4f;
        // A young star has a core of 2 by 2 and arms of 6 texels, from -3 to +2; an older one is a
        // plus of 3 by 3.
        const int core = young ? 2 : 1, arm = young ? 3 : 1, length = young ? 6 : 3;
        const auto fill = [&](int left, int top, int width, int height) {
            stage.Overlay().FillRect(left, top, width, height, young ? White : StarGold, 1 - age);
        };
        fill(x - core + 1, y - core + 1, core, core);
        fill(x - arm, y, length, 1);
        fill(x, y - arm, 1, length);
    }
}

} // namespace

std::unique_ptr<LegendScene> LegendScene::Jackpot(const Cue& cue) { return std::make_unique<JackpotScene>(cue); }

} // namespace Marrowvane
