/*
 * Fruit passes through three lists: Rain adds to the falling ones, StepRain settles those that
 * cross the catching line into the heap, and Topple turns heap and basket into thrown pieces,
 * which StepFlying lets sink into the front pile. Images of sunken fruit wait in a spare list
 * until Rain needs them again. BuildBasket has to come first, as it sets the stage. Within a frame
 * Carry belongs before StepRain, because it sets the floor and the row middles from which the
 * catching line comes.
 */
#include "story/ending/CreditsHeap.h"

#include "story/ending/CreditsStage.h"

namespace Marrowvane {
namespace {

using Sound = EndingCreditsArt::Sound;

// Pixels of the stage, degrees and seconds.
constexpr float BasketGravity = 700, BasketSink = 3, BasketFloor = 5;
constexpr float RowHeight = 7, SlotWidth = 9, MostLean = 2, RowFollow = 22;
constexpr float WobbleSeconds = 1, WobbleRowLag = 0.35f, FullAt = 0.7f;  // of the screen's height
constexpr float ThrownGravity = 420, ScatterSeconds = 0.45f;
constexpr float RainGravity = 260, FirstWait = 1.2f, Near = 50, Pull = 0.75f, Edge = 12;
constexpr std::size_t MostFalling = 12;

} // namespace

void CreditsHeap::BuildBasket(CreditsStage& onStage, Node* layer) {
    stage = &onStage;
    heapRoot = CreditsStage::AddRoot(layer, "Stack");
    basket = stage->Add(layer, "Basket", stage->art.basket, {0, 0});
    if (basket) basketSize = stage->art.basket->Size();
    untilNext = FirstWait;
}

void CreditsHeap::BuildRain(Node* layer) { rainRoot = CreditsStage::AddRoot(layer, "Falling"); }

// --- The basket ---

void CreditsHeap::DropBasket() {
    basketY = float(stage->height) + 8;
    basketSpeed = 0;
    basketFalls = true;
    if (!basket) return;
    basket->GetNode().SetPivot({0, 0});
    basket->GetNode().SetLocalAngle(0);
    basket->GetNode().SetActive(true);
}

// Starts a new fall by itself when none is under way, so the caller must stop calling once it
// returns true, or the basket drops again from above the screen.
bool CreditsHeap::StepBasket(float dt, Vec2 head) {
    if (!basketFalls) DropBasket();
    basketSpeed -= BasketGravity * dt;
    basketY += basketSpeed * dt;
    basketFalls = basketY > head.y - BasketSink;
    return !basketFalls;
}

void CreditsHeap::Carry(float dt, Vec2 head, bool landed) {
    const float bottom = landed ? head.y - BasketSink : basketY;
    if (basket) stage->Place(basket->GetNode(), {head.x - std::floor(basketSize.x / 2), bottom});
    floor = {head.x, bottom + BasketFloor};

    // Each row follows the one below it.
    if (!rows.empty()) rows[0] = head.x;
    for (std::size_t row = 1; row < rows.size(); ++row) {
        // The exponential keeps the lag nearly independent of the frame rate: at 60 frames a
        // second a row closes about 31% of its gap per frame.
        rows[row] += (rows[row - 1] - rows[row]) * (1 - std::exp(-RowFollow * dt));
        // At most 2 pixels beside the row below, so the lean adds up with height: row 15 can trail
        // the head by 30.
        rows[row] = Clamp(rows[row], rows[row - 1] - MostLean, rows[row - 1] + MostLean);
    }
    const float amplitude = wobbling ? 1.5f + 5.5f * Clamp01(wobble) : 0;
    for (Fruit& fruit : heap) {
        fruit.drop *= std::exp(-12 * dt);
        fruit.angle *= std::exp(-20 * dt);
        // The sway reaches its full amplitude in the top row, and a row lags the one below it by
        // 0.35 radians, which makes the heap bend instead of tilting stiffly.
        PlaceCaught(fruit, amplitude * float(fruit.row + 1) / float(rows.size()) * std::sin(phase - WobbleRowLag * float(fruit.row)));
    }
}

void CreditsHeap::PlaceCaught(const Fruit& fruit, float sway) {
    Node& node = fruit.image->GetNode();
    node.SetLocalAngle(fruit.angle - 2.5f * sway);
    stage->PlaceSmall(node, {rows[std::size_t(fruit.row)] + fruit.aside + sway - stage->SmallSize(fruit.kind).x / 2,
                             floor.y + RowHeight * float(fruit.row) + fruit.jitter + fruit.drop});
}

float CreditsHeap::Fill() const {
    if (heap.empty()) return 0;
    // Climbs in steps, a whole row at a time. On a stage 216 high with the floor at 40 the divisor
    // is 151.2 - 40 = 111.2: row 14 gives 106 / 111.2 = 0.95, row 15 gives 113 and is cut to 1.
    return Clamp01((NextLine().y + 8 - floor.y) / std::max(1.f, FullAt * float(stage->height) - floor.y));
}

// --- Catching ---

CreditsHeap::Line CreditsHeap::NextLine() const {
    int row = 0;
    // Rows alternate between two and three slots. With 6 caught, row 0 takes 2 and row 1 takes 3,
    // so 1 is left and the next fruit belongs to row 2.
    for (int left = Caught(); left >= Slots(row); ++row) left -= Slots(row);
    // A row that has not begun has no middle yet and borrows that of the topmost row, or the
    // floor's when the basket is empty.
    const std::size_t known = std::min(std::size_t(row) + 1, rows.size());
    return {row, known > 0 ? rows[known - 1] : floor.x, floor.y + RowHeight * float(row), float(Slots(row) - 1) * SlotWidth / 2 + 6};
}

void CreditsHeap::Settle(Fruit fruit, const Line& line) {
    if (std::size_t(line.row) == rows.size()) rows.push_back(line.x);
    const auto offset = [&](int slot) { return (float(slot) - float(Slots(line.row) - 1) / 2) * SlotWidth; };
    const auto taken = [&](int slot) { return std::ranges::any_of(heap, [&](const Fruit& other) { return other.row == line.row && other.slot == slot; }); };
    const float from = fruit.at.x - rows[std::size_t(line.row)];
    fruit.slot = -1;
    // Takes the free slot nearest to where the fruit came down. NextLine picked a row with room,
    // so one is found; in a row of three the offsets are -9, 0 and 9.
    for (int slot = 0; slot < Slots(line.row); ++slot)
        if (!taken(slot) && (fruit.slot < 0 || std::abs(offset(slot) - from) < std::abs(offset(fruit.slot) - from))) fruit.slot = slot;
    fruit.row = line.row;
    fruit.aside = offset(fruit.slot) + float(stage->chance.Below(3) - 1);
    fruit.jitter = float(stage->chance.Below(3) - 1);
    fruit.drop = 3;
    fruit.image->GetNode().SetParent(heapRoot);
    PlaceCaught(fruit, 0);
    heap.push_back(std::move(fruit));
    stage->art.Play(Sound::Catch, 0.4f, 1 + 0.025f * float(std::min(Caught(), 24)));
}

// --- Toppling ---

void CreditsHeap::BeginWobble() {
    wobbling = true;
    // With side at 0, which matches neither direction, the first StepWobble plays a sound.
    wobble = phase = side = 0;
    stage->art.Play(Sound::WobbleStarts, 0.45f, 0.8f, true);  // right behind the last catch
}

bool CreditsHeap::StepWobble(float dt) {
    wobble += dt;
    const float strength = Clamp01(wobble);
    // Adding to the phase, not computing it from the time, keeps the sway continuous while its
    // rate climbs from 3 to 6 turns a second.
    phase += 2 * Pi * dt * (3 + 3 * strength);
    const float now = std::sin(phase) >= 0 ? 1 : -1;
    if (now != std::exchange(side, now)) stage->art.Play(Sound::Wobble, 0.3f, 0.85f + 0.5f * strength);
    return wobble >= WobbleSeconds;
}

void CreditsHeap::Topple(float headX) {
    wobbling = false;
    for (const Fruit& fruit : heap) {
        const Vec2 size = stage->SmallSize(fruit.kind);
        const Vec2 at{rows[std::size_t(fruit.row)] + fruit.aside, floor.y + RowHeight * float(fruit.row) + fruit.jitter + size.y / 2};
        const Vec2 speed{3 * (at.x - headX) + stage->Chance(-90, 90), stage->Chance(70, 190) + 5 * float(fruit.row)};
        thrown.push_back({fruit.image, false, at, speed, size / 2, fruit.angle, stage->Either(stage->Chance(250, 600))});
    }
    if (basket) {
        // Thrown pieces are tracked by their middle and spin about it; DropBasket puts the pivot
        // back to the corner.
        basket->GetNode().SetPivot({0.5f, 0.5f});
        const Vec2 at{headX, floor.y - BasketFloor + basketSize.y / 2};
        thrown.push_back({basket, true, at, {stage->Chance(-60, 60), stage->Chance(170, 220)}, basketSize / 2, 0, stage->Either(stage->Chance(300, 500))});
    }
    heap.clear();
    rows.clear();
    DelayRain();
    stage->art.Play(Sound::Topple, 0.6f, 1, true);
    sinceTopple = 0;
    nextLanding = 0;
    // The times lie about 0.064 seconds apart and their random part varies by 0.04, so they stay
    // in rising order, which StepFlying relies on.
    for (std::size_t i = 0; i < landings.size(); ++i)
        landings[i] = {float(i) * ScatterSeconds / float(landings.size()) + stage->Chance(0.06f, 0.1f), stage->Chance(0.85f, 1.45f)};
}

void CreditsHeap::StepFlying(float dt) {
    sinceTopple += dt;
    for (; nextLanding < landings.size() && sinceTopple >= landings[nextLanding].at; ++nextLanding) {
        stage->art.Play(Sound::Scatter, 0.32f, landings[nextLanding].pitch);
    }
    std::erase_if(thrown, [&](Piece& piece) {
        piece.speed.y -= ThrownGravity * dt;
        piece.at += piece.speed * dt;
        piece.angle += piece.spin * dt;
        Node& node = piece.image->GetNode();
        const bool sunk = piece.speed.y < 0 && piece.at.y + piece.half.y < CreditsStage::Ground(piece.at.x) - 6;
        node.SetLocalAngle(sunk ? 0 : piece.angle);
        if (!sunk && piece.basket) stage->Place(node, piece.at);
        else if (!sunk) stage->PlaceSmall(node, piece.at - piece.half);
        else if (piece.basket) node.SetActive(false);
        else GiveBack(piece.image);
        return sunk;
    });
}

// --- Falling fruit ---

void CreditsHeap::DelayRain() { untilNext = FirstWait; }

void CreditsHeap::Rain(float dt, float near) {
    untilNext -= dt;
    if (untilNext > 0 || falling.size() >= MostFalling) return;
    untilNext = stage->Chance(0.8f, 1.5f);
    const float right = std::max(Edge + 1, float(stage->width) - Edge);
    const float anywhere = stage->Chance(Edge, right), close = Clamp(near + stage->Chance(-Near, Near), Edge, right);
    Fruit fruit;
    fruit.kind = stage->chance.Below(int(stage->fruits.size()));
    fruit.image = FruitImage(fruit.kind);
    // With an empty heap the place is random across the width; at half full it is pulled 37.5% of
    // the way towards the hamster's surroundings, at full 75%.
    fruit.at = {Lerp(anywhere, close, Pull * Fill()), float(stage->height) + stage->SmallSize(fruit.kind).y};
    fruit.angle = stage->Chance(-20, 20);
    fruit.spin = stage->Either(stage->Chance(35, 120));
    falling.push_back(std::move(fruit));
}

Image* CreditsHeap::FruitImage(int kind) {
    const CreditsStage::Fruit& art = stage->fruits[std::size_t(kind)];
    Image* image = nullptr;
    if (spare.empty()) {
        image = stage->Add(rainRoot, "Fruit", art.sprite, {}, {0.5f, 0.5f});
    } else {
        image = spare.back();
        spare.pop_back();
        image->SetSprite(art.sprite);
        image->GetNode().SetParent(rainRoot);
    }
    // A reused image may have shown another kind, and the placing reads this size, so it is set
    // anew.
    image->GetNode().SetSizeDelta(stage->SmallSize(kind) * stage->unit);
    image->GetNode().SetActive(true);
    return image;
}

void CreditsHeap::GiveBack(const Ref<Image>& image) {
    image->GetNode().SetActive(false);
    spare.push_back(image);
}

// A fruit is caught where it passes the line from above.
void CreditsHeap::StepRain(float dt, bool catches) {
    Line line = NextLine();
    // Backwards, so that erasing one does not shift those still to be visited.
    for (std::size_t i = falling.size(); i-- > 0;) {
        Fruit& fruit = falling[i];
        const Vec2 size = stage->SmallSize(fruit.kind);
        const float before = fruit.at.y - size.y / 2;
        fruit.speed -= RainGravity * dt;
        fruit.at.y += fruit.speed * dt;
        fruit.angle += fruit.spin * dt;
        // Compares the lower edge before and after the step, so a fruit cannot slip through the
        // line in a long frame.
        const bool passes = before >= line.y && fruit.at.y - size.y / 2 < line.y;
        if (catches && passes && std::abs(fruit.at.x - line.x) <= 0.35f * size.x + line.half) {
            Settle(std::move(fruit), line);
            // The catch may have filled the row, and another fruit in this frame must meet the new
            // line.
            line = NextLine();
        } else if (fruit.at.y + size.y / 2 < CreditsStage::Ground(fruit.at.x) - 6) {
            GiveBack(fruit.image);
        } else {
            fruit.image->GetNode().SetLocalAngle(fruit.angle);
            stage->PlaceCentred(fruit.image->GetNode(), fruit.at);
            continue;
        }
        falling.erase(falling.begin() + std::ptrdiff_t(i));
    }
}

} // namespace Marrowvane
