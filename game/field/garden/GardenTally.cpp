/*
 * Sums up harvested gold and jam in a number beside the bed and then sends it flying to the purse.
 * Add puts a harvest into the sum that is counting, or begins one, and throws coins that jump into
 * the number. Update sends the sum off after a pause, plays the notes and moves coins and sums.
 * There are two sums, so that a new one can count while the last still flies. The gold stays in
 * heldGold until its sum is released, by landing or by being needed again.
 */
#include "garden/GardenTally.h"

#include "audio/AudioPool.h"
#include "effects/art/TreeNodeIcons.h"
#include "garden/GardenSheet.h"
#include "garden/SpecialFruitArt.h"
#include "hud/RightPanelController.h"
#include "kit/CounterText.h"
#include "kit/HideWhenCovered.h"
#include "kit/UiKit.h"
#include "run/AscensionSystem.h"

namespace Marrowvane {
namespace {

constexpr int CanvasOrder = 55, LastNote = 9;
// Both limits are checked together in SpawnCoins.
constexpr std::size_t MostCoins = 24;  // in the air, and in a second
constexpr float FlySeconds = 0.3f, CoinFlySeconds = 0.28f, CoinFall = 900, JarGap = 3;
constexpr double IdleSeconds = 0.7, LeaveSeconds = 0.25, NoteGap = 0.07, PunchGap = 0.125;
constexpr Color32 GoldInk{255, 210, 90}, JamInk{255, 143, 168}, GoldOutline{26, 18, 6}, JamOutline{26, 10, 14};

} // namespace

void GardenTally::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &GardenTally::Clear);
    canvas = UiKit::MakeOverlayCanvas(Node::CreateRect("TallyCanvas", &GetNode()), CanvasOrder, false);
    HideWhenCovered::Attach(canvas);
    coinPictures = SheetPictures::Create(&canvas->GetNode(), "Coins");
    // Anchor and pivot in the lower left corner make the coins' positions the same units that
    // ToCanvas returns.
    coinPictures->GetNode().SetAnchor({0, 0});
    coinPictures->GetNode().SetPivot({0, 0});
    for (int i = 0; i < 2; ++i) BuildSum(sums[std::size_t(i)], i);
}

void GardenTally::BuildSum(Sum& sum, int index) {
    sum.root = Node::CreateRect("Tally" + std::to_string(index), &canvas->GetNode());
    sum.root->SetAnchor({0, 0});
    sum.root->SetPivot({0, 1});
    sum.root->SetSizeDelta({});
    const float goldLine = UiFonts::LineHeight(TextRole::Heading) + 2 * UiMotion::Texel, jamLine = UiFonts::LineHeight(TextRole::Small);
    const auto line = [&](const char* name, TextRole role, Color ink, Color outline, float top, Ref<Label>& text, Ref<CounterText>& counter) {
        text = UiKit::MakeText(sum.root, {}, role, TextAnchor::UpperLeft, ink);
        text->GetNode().name = name;
        text->takesPointers = false;
        UiKit::Hang(text->GetNode(), {0, 1}, {0, -top}, {600, UiFonts::LineHeight(role)});
        counter = text->GetNode().Add<CounterText>();  // before the outline: it moves the digits, each of them once
        counter->SetPrefix("+");
        UiFonts::Outline(text, outline, role);
    };
    line("Gold", TextRole::Heading, GoldInk, GoldOutline, 0, sum.goldText, sum.goldCounter);
    line("Jam", TextRole::Small, JamInk, JamOutline, goldLine, sum.jamText, sum.jamCounter);

    Sprite* jar = TreeNodeIcons::JamJar();
    const Vec2 size = jar->PixelRect().Size() * UiMotion::Texel;
    sum.jar = UiKit::MakeImage(sum.root, "Jar", jar, Color::White());
    sum.jar->takesPointers = false;
    // Centres the jar on the jam line. With a gold line of 40, a jam line of 24 and a jar 18 high,
    // the top is at -40 - 3 = -43.
    const float top = UiMotion::Snap(-goldLine - (jamLine - size.y) / 2);
    UiKit::Hang(sum.jar->GetNode(), {0, 1}, {0, top}, size);
    // The jar moves each time the number is written, as its width changes. The handler keeps a
    // reference to the sum, so the sums must not move in memory. While the counter has no width
    // yet, the label's own is used.
    sum.jamCounter->Written.Add(this, [&sum, top] {
        const float counted = sum.jamCounter->PreferredWidth();
        sum.jar->GetNode().SetAnchoredPosition({UiMotion::Snap((counted > 0 ? counted : sum.jamText->PreferredWidth()) + JarGap), top});
    });
    sum.root->SetActive(false);
}

Vec2 GardenTally::ToCanvas(Vec2 screen) const { return screen / canvas->ScaleFactor(); }

void GardenTally::SetHandInBed(bool inside) {
    // Only the change from inside to outside sets the time; calls that repeat the same state don't
    // push it on.
    if (std::exchange(handInBed, inside) && !inside) handLeftAt = Time::Real();
}

// Drops everything without a flight, so gold that was held back is released at once. The coin
// times stay and go on limiting new coins.
void GardenTally::Clear() {
    heldGold = 0;
    for (Sum& sum : sums) {
        sum.state = State::Idle;
        sum.root->SetActive(false);
    }
    coins.clear();
    notesDue = 0;
}

// --- Counting ---

GardenTally::Sum* GardenTally::Counting() {
    // There is one at most, because Add calls Begin only when this finds none.
    for (Sum& sum : sums)
        if (sum.state == State::Counting) return &sum;
    return nullptr;
}

Rect GardenTally::Place() const {
    const float scale = canvas->ScaleFactor();
    if (std::ranges::find(sums, State::Counting, &Sum::state) == sums.end()) return {};
    // The anchor is the upper left corner, but the rectangle starts at the lower left, hence the
    // height is taken off. The scale leads back from canvas units to pixels.
    return {anchor.x * scale, (anchor.y - Size.y) * scale, Size.x * scale, Size.y * scale};
}

// Its gold shows in the purse from now on.
void GardenTally::Release(Sum& sum) {
    sum.state = State::Idle;
    // Adding and subtracting doubles can leave a tiny negative rest, which the bound removes.
    heldGold = std::max(0.0, heldGold - sum.gold);
}

// The number begins at a quarter and runs up. When both fly, the first one's flight ends here.
GardenTally::Sum& GardenTally::Begin(double gold) {
    // Takes an idle sum if there is one, and the first one when both are busy.
    Sum& sum = sums[0].state == State::Idle || sums[1].state != State::Idle ? sums[0] : sums[1];
    if (sum.state == State::Flying) Release(sum);
    sum.state = State::Counting;
    sum.gold = 0;
    sum.jam = 0;
    sum.punch = UiSpring(SpringPreset::Pop);
    sum.appear = UiSpring(SpringPreset::Pop);
    // Starts nine units low; UpdateSum adds the spring's value to the height.
    sum.appear.Value = -9;
    sum.root->SetActive(true);
    // The last flight left the parts at an alpha of 0.4.
    sum.goldText->SetRenderAlpha(1);
    sum.jamText->SetRenderAlpha(1);
    sum.jar->SetRenderAlpha(1);
    // The jam line stays hidden until Add gets the first jam for this sum.
    sum.jamText->GetNode().SetActive(false);
    sum.jar->GetNode().SetActive(false);
    // A harvest of 200 gold starts at 50 and runs up to 200. A harvest of jam alone starts at 0.
    sum.goldCounter->Jump(std::max(0.0, gold) * 0.25);
    note = 0;
    return sum;
}

void GardenTally::Add(Vec2 fruitOnScreen, double gold, std::int64_t jam, bool golden) {
    if (gold <= 0 && jam <= 0) return;
    Sum* counting = Counting();
    Sum& sum = counting ? *counting : Begin(gold);
    if (gold > 0) {
        sum.gold += gold;
        heldGold += gold;
        sum.goldCounter->Set(sum.gold);
    }
    if (jam > 0) {
        if (sum.jam == 0) {
            sum.jamText->GetNode().SetActive(true);
            sum.jar->GetNode().SetActive(true);
            // At least 1, so that a small amount doesn't start at a fraction: 2 jam would begin at
            // 0.5.
            sum.jamCounter->Jump(std::max(1.0, double(jam) * 0.25));
        }
        // Stops at the largest value instead of overflowing.
        sum.jam = AddSat(sum.jam, jam);
        sum.jamCounter->Set(double(sum.jam));
    }
    lastHarvestAt = Time::Real();
    ++notesDue;
    // Usually the landing coins give the number its punch. When the limit lets none fly, it comes
    // right away.
    if (SpawnCoins(ToCanvas(fruitOnScreen), golden ? 6 : 3) == 0) Punch(sum);
}

void GardenTally::Punch(Sum& sum) {
    // Many coins landing close together would otherwise keep kicking the spring.
    if (Time::Real() - sum.punchedAt < PunchGap) return;
    sum.punchedAt = Time::Real();
    sum.punch.Kick(60 * UiMotion::Impulse());
}

// --- Every frame ---

void GardenTally::Update() {
    const float seconds = UiMotion::FrameStep();
    // Goes first, so that a sum sent off now neither plays another note nor is punched by coins,
    // and UpdateSum already moves it in this frame.
    SendWhenDone();
    PlayNotes();
    UpdateCoins(seconds);
    for (Sum& sum : sums) UpdateSum(sum, seconds);
}

// After a pause, or soon after the hand went away.
void GardenTally::SendWhenDone() {
    Sum* sum = Counting();
    const double now = Time::Real();
    // The hand must have left after the last harvest. Then 0.25 seconds are enough; a harvest that
    // comes later has to wait the full 0.7.
    const bool left = !handInBed && handLeftAt >= lastHarvestAt && now - handLeftAt >= LeaveSeconds;
    if (!sum || (now - lastHarvestAt < IdleSeconds && !left)) return;
    sum->state = State::Flying;
    sum->flyAt = now;
    // Without a purse to aim at, the number just rises by 60 units.
    sum->from = sum->to = sum->root->AnchoredPosition();
    sum->to.y += 60;
    const RightPanelController* shop = RightPanelController::Instance;
    if (Node* purse = shop ? shop->GoldHudRect() : nullptr) sum->to = ToCanvas(purse->WorldCorners()[1]);
    // Notes not yet played belong to this sum and would sound into the next.
    notesDue = 0;
}

void GardenTally::PlayNotes() {
    if (notesDue < 1 || Time::Real() < nextNoteAt) return;
    --notesDue;
    nextNoteAt = Time::Real() + NoteGap;
    // Each note is one step higher in the count up to 9, and from the tenth on it stays there.
    if (AudioPool::Instance) AudioPool::Instance->PlayGardenTally(std::min(note, LastNote));
    ++note;
}

int GardenTally::SpawnCoins(Vec2 from, int count) {
    const double now = Time::Real();
    std::erase_if(coinTimes, [&](double time) { return now - time >= 1; });
    // Neither count gets past 24, so the subtraction can't wrap. With 20 thrown in the last second
    // and 22 in the air, a golden fruit gets 2 coins instead of 6.
    count = std::min(count, int(MostCoins - std::max(coinTimes.size(), coins.size())));
    for (int i = 0; i < count; ++i) {
        const float angle = Random::Range(-0.8f, 0.8f), speed = Random::Range(120.f, 220.f);
        // The angle is measured from straight up, so sine goes sideways and cosine upwards. After
        // 0.16 to 0.26 seconds in the air the coin turns towards the number.
        coins.push_back({now, now + double(Random::Range(0.16f, 0.26f)), from, Vec2{std::sin(angle), std::cos(angle)} * speed});
        coinTimes.push_back(now);
    }
    return std::max(0, count);
}

// Up and over, and then into the number.
void GardenTally::UpdateCoins(float seconds) {
    Sum* sum = Counting();
    const Vec2 target = UiMotion::Snap(anchor) + Vec2{12, -UiFonts::LineHeight(TextRole::Heading) / 2};
    const double now = Time::Real();
    // Several coins landing in one frame make a single punch. If the sum has flown off already,
    // they just vanish.
    if (std::erase_if(coins, [&](const Coin& coin) { return now - coin.flyAt >= double(CoinFlySeconds); }) > 0 && sum) Punch(*sum);

    coinPictures->Begin();
    for (Coin& coin : coins) {
        // From flyAt on the coin's own position stands still, as it is the start of the way to the
        // number.
        if (now < coin.flyAt) {
            coin.velocity.y -= CoinFall * seconds;
            coin.at += coin.velocity * seconds;
        }
        // Squared, the way begins slowly and speeds up: after half the time the coin has covered a
        // quarter.
        const float way = Time::Share(now, coin.flyAt, CoinFlySeconds);
        coinPictures->Add(SpecialFruitArt::Coin(), UiMotion::Snap(Lerp(coin.at, target, way * way)));
    }
    coinPictures->End();
}

void GardenTally::UpdateSum(Sum& sum, float seconds) {
    // Release only changes the state; the number is hidden here, in the next frame.
    if (sum.state == State::Idle) {
        if (sum.root->ActiveSelf()) sum.root->SetActive(false);
        return;
    }
    sum.punch.Step(seconds);
    sum.appear.Step(seconds);
    if (sum.state == State::Counting) {
        return sum.root->SetAnchoredPosition(UiMotion::Snap(anchor) + Vec2{0, UiMotion::Snap(sum.appear.Value + sum.punch.Value)});
    }

    const float way = Time::Share(Time::Real(), sum.flyAt, FlySeconds);
    sum.root->SetAnchoredPosition(UiMotion::Snap(Lerp(sum.from, sum.to, way * way)));
    for (Graphic* part : std::initializer_list<Graphic*>{sum.goldText, sum.jamText, sum.jar}) part->SetRenderAlpha(1 - 0.6f * way);
    if (way < 1) return;
    // The gold is released before the purse is punched, so that the purse may already count it
    // when it jumps.
    Release(sum);
    if (RightPanelController::Instance) RightPanelController::Instance->PunchGold();
    if (AudioPool::Instance) AudioPool::Instance->PlayGardenTallyLand();
}

} // namespace Marrowvane
