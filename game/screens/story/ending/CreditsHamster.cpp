/*
 * Moves the credits' hamster through its states and draws it. Appear starts with an exclamation
 * mark, then it peeks out of the pile, jumps and lands in Basket; when Ready it walks after the
 * pointer. ThrowOff sends it flying until it digs into the pile, and after a while it appears
 * again. Tick drives all this and leaves the position of its head for those who need it. Build
 * must have succeeded first, as every pose needs its frames and image.
 */
#include "story/ending/CreditsHamster.h"

#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "story/ending/CreditsStage.h"

namespace Marrowvane {
namespace {

using Sound = EndingCreditsArt::Sound;

// Pixels of the stage, and seconds.
constexpr float WalkSpeed = 170, WalkFps = 12, Margin = 10;
constexpr float AlertSeconds = 0.8f, PeekRise = 0.1f, PeekHold = 0.45f, PeekShows = 19;
constexpr float JumpGravity = 620, JumpApex = 20;
constexpr float MarkGravity = 520, MarkHop = 55, MarkBump = 110, MarkGap = 2;
constexpr float FlyGravity = 520, FlyUp = 250, FlySpin = 720, FlyMargin = 24, BuriedSeconds = 1.2f;
constexpr float ShakesPerSecond = 22;

} // namespace

bool CreditsHamster::Build(CreditsStage& onStage, Node* layer, CreditsChips& with) {
    stage = &onStage;
    chips = &with;
    Texture* sheet = stage->art.runSheet;
    if (!sheet || !sheet->Readable()) return false;
    const int size = sheet->Height();
    feetRow = size;
    // Frames are squares as wide as the sheet is high, and a narrower rest is ignored.
    for (int left = 0; left + size <= sheet->Width(); left += size) {
        int bottom = size, top = 0, first = size, last = -1;
        const auto solid = [&](int column, int row) { return sheet->Pixel(left + column, row).a > 0; };
        for (int row = 0; row < size; ++row)
            for (int column = 0; column < size; ++column)
                if (solid(column, row)) {
                    bottom = std::min(bottom, row);
                    top = row;
                }
        // The top four rows stand for the head, and their columns tell how far it is from the
        // frame's middle. In a frame of 32, columns 8 to 15 give 12 - 16 = -4, four pixels to the
        // left.
        for (int row = std::max(0, top - 3); row <= top; ++row)
            for (int column = 0; column < size; ++column)
                if (solid(column, row)) {
                    first = std::min(first, column);
                    last = std::max(last, column);
                }
        // The lowest solid row of all frames is shared, so that the body doesn't bob when frames
        // change.
        feetRow = std::min(feetRow, bottom);
        frames.push_back({Sprite::Create(sheet, {float(left), 0, float(size), float(size)}, {0.5f, 0}), top,
                          last < 0 ? 0 : float(first + last + 1) / 2 - float(size) / 2});
    }
    // Now top becomes the height above the feet: a top row of 27 over feet in row 2 gives 26. It
    // needs the final feetRow, hence a second pass.
    for (Frame& each : frames) each.top -= feetRow - 1;
    if (frames.empty()) return false;
    image = stage->Add(layer, "Di-Vir", frames[0].sprite, {float(size), float(size)}, {0.5f, 0});
    x = aim = 0.8f * float(stage->width);
    return true;
}

void CreditsHamster::BuildExclaim(Node* layer) {
    exclaim.image = stage->Add(layer, "Exclaim", stage->art.exclaim, {0.5f, 0.5f});
    if (exclaim.image) exclaim.size = stage->art.exclaim->Size();
}

// --- Arriving ---

void CreditsHamster::Appear() {
    state = State::Alert;
    since = 0;
    bumped = false;
    if (!exclaim.image) return;
    // The mark rests just above where the head will be while it peeks.
    exclaim.rest = CreditsStage::Ground(x) + PeekShows + MarkGap;
    exclaim.at = {x, exclaim.rest};
    exclaim.speed = {0, MarkHop};
    exclaim.angle = 0;
    exclaim.away = false;
    exclaim.image->GetNode().SetActive(true);
    stage->art.Play(Sound::Alert, 0.5f);
}

void CreditsHamster::Peek() {
    frame = 0;
    state = State::Peek;
    since = 0;
    facesRight = false;
    image->GetNode().SetActive(true);
    chips->Burst({x, CreditsStage::Ground(x) + 6}, 10, 1);
    stage->art.Play(Sound::Pop, 0.45f);
}

float CreditsHamster::Arrive(float dt) {
    // Heights here are those of the feet over the ground. A hamster 26 tall that shows 19 has its
    // feet at -7.
    const float tall = float(frames[0].top), low = PeekShows - tall;  // with only its head out
    since += dt;
    if (state == State::Peek) {
        // It rises from 4 pixels below the surface: for 26 tall, from -30 at the start to -7 at
        // 0.1 seconds, which is where the hold goes on.
        if (since < PeekRise) return float(CreditsStage::Px((PeekShows + 4) * since / PeekRise - tall - 4));
        // The flag lets the head bump the mark only once in each arrival.
        if (!std::exchange(bumped, true) && ExclaimRests()) exclaim.speed.y = MarkBump;
        if (since < PeekRise + PeekHold) return low;
        jumpY = low;
        state = State::Jump;
        // This is the speed that just reaches the apex: from -7 up to 20 is 27 pixels, so √(2 ×
        // 620 × 27), about 183. The jump's first step follows in the same frame.
        jumpSpeed = std::sqrt(2 * JumpGravity * (JumpApex - low));
        chips->Burst({x, CreditsStage::Ground(x) + 6}, 14, 1);
        stage->art.Play(Sound::Jump, 0.45f, 1.12f);
    }
    jumpSpeed -= JumpGravity * dt;
    jumpY += jumpSpeed * dt;
    // The mark's position is its lower edge, so it is hit when the top of the rising head reaches
    // it.
    if (jumpSpeed > 0 && ExclaimRests() && exclaim.at.y <= CreditsStage::Ground(x) + jumpY + tall) KnockExclaim();
    if (jumpSpeed >= 0 || jumpY > 0) return float(CreditsStage::Px(jumpY));
    state = State::Basket;
    return 0;
}

// --- Every frame ---

void CreditsHamster::Tick(float dt) {
    // The mark moves before the returns below, so it flies on whatever the hamster does.
    TickExclaim(dt);
    if (state == State::Alert) {
        since += dt;
        if (since < AlertSeconds) return;
        Peek();
    }
    if (state == State::Flying) return Fly(dt);
    if (state == State::Buried) {
        since += dt;
        if (since >= BuriedSeconds) Appear();
        return;
    }
    float lift = 0;
    if (state == State::Ready) Walk(dt);
    else if (state == State::Peek || state == State::Jump) lift = Arrive(dt);
    else {
        walkClock = 0;
        frame = 0;
    }

    shake += dt;
    const float trembles = state != State::Wobble ? 0 : int(shake * ShakesPerSecond) % 2 ? -1 : 1;
    // The image stands on its frame's lower edge, so the empty rows under the feet are taken off
    // to set the feet on the ground.
    const float feet = float(CreditsStage::Px(CreditsStage::Ground(x))) + lift - float(feetRow), tall = squash.Step(dt);
    Pose(0, {x + trembles, feet});
    // The head's offset shrinks with the body's width and turns round with it, so that what rides
    // on the head stays there.
    const float aside = (1 - tall / 2) * frames[frame].aside;
    head = {x + trembles + (facesRight ? -aside : aside), feet + (1 + tall) * float(feetRow + frames[frame].top)};
}

// It follows the pointer, to the edge where a mouse left the window, or stands where the last finger left it.
void CreditsHamster::Walk(float dt) {
    if (!TouchBrushes::HoverGone()) aim = Clamp(PointerSource::ScreenPosition().x / stage->pixelsOnScreen, Margin, float(stage->width) - Margin);
    else if (TouchBrushes::Active()) aim = x;
    const float way = aim - x;
    // The step is limited to the way that is left, so it can't overshoot and tremble around its
    // aim.
    x += Clamp(way, -WalkSpeed * dt, WalkSpeed * dt);
    // Within a pixel of the aim it keeps its side, as tiny moves would make it flip.
    if (std::abs(way) > 1) facesRight = way > 0;
    if (std::abs(way) <= 0.5f || frames.size() < 2) {
        walkClock = 0;
        frame = 0;
        return;
    }
    walkClock += WalkFps * dt;
    // Frame 0 is for standing and the rest are the walk: with 5 frames, a clock of 6.3 shows 1 + 6
    // % 4 = 3.
    frame = 1 + std::size_t(walkClock) % (frames.size() - 1);
}

void CreditsHamster::Pose(float degrees, Vec2 at) {
    const float tall = squash.Value;
    Node& node = image->GetNode();
    image->SetSprite(frames[frame].sprite);
    // The sheet faces left, so facing right mirrors it. What it gains in height it loses by half
    // in width: 0.2 gives 1.2 high and 0.9 wide.
    node.SetLocalScale({(facesRight ? -1 : 1) * (1 - tall / 2), 1 + tall});
    node.SetLocalAngle(degrees);
    stage->Place(node, at);
}

// --- Thrown off by its load, towards the wider side ---

void CreditsHamster::ThrowOff() {
    const float middle = float(frames[frame].top) / 2, side = x < float(stage->width) / 2 ? 1 : -1;
    const float target = Clamp(x + side * stage->Chance(90, 150), FlyMargin, float(stage->width) - FlyMargin);
    // It spins around its middle, so the pivot moves there, and the flight is the path of that
    // point. Dig puts the pivot back at the feet.
    image->GetNode().SetPivot({0.5f, (middle + float(feetRow)) / float(stage->art.runSheet->Height())});
    flight = {x, CreditsStage::Ground(x) + middle};
    // Up and back to the starting height takes 2 × 250 / 520 = 0.96 seconds, so a target 120 away
    // needs about 125 a second.
    flightSpeed = {(target - x) / (2 * FlyUp / FlyGravity), FlyUp};
    angle = 0;
    spin = flightSpeed.x >= 0 ? -FlySpin : FlySpin;
    state = State::Flying;
}

void CreditsHamster::Fly(float dt) {
    flightSpeed.y -= FlyGravity * dt;
    angle += spin * dt;
    flight += flightSpeed * dt;
    squash.Step(dt);
    Pose(angle, flight);
    // At the start it is moving upwards, so only a fall into the pile ends the flight.
    if (flightSpeed.y < 0 && flight.y < CreditsStage::Ground(flight.x) - 2) Dig();
}

void CreditsHamster::Dig() {
    state = State::Buried;
    since = 0;
    // Where it went in is where it comes out again, kept off the edges.
    x = Clamp(float(CreditsStage::Px(flight.x)), FlyMargin, float(stage->width) - FlyMargin);
    Node& node = image->GetNode();
    node.SetActive(false);
    node.SetLocalAngle(0);
    node.SetPivot({0.5f, 0});
    // A new spring drops whatever squash was left from the flight.
    squash = UiSpring(SpringPreset::Juice);
    chips->Burst({x, CreditsStage::Ground(x) + 10}, 26, 1.35f);
    stage->art.Play(Sound::Bury, 0.5f, 0.85f);
}

// --- The exclamation mark hops until the hamster's head knocks it away ---

void CreditsHamster::TickExclaim(float dt) {
    if (!exclaim.image || !exclaim.image->GetNode().ActiveSelf()) return;
    Node& node = exclaim.image->GetNode();
    exclaim.speed.y -= MarkGravity * dt;
    exclaim.at += exclaim.speed * dt;
    if (exclaim.away) {
        exclaim.life -= dt;
        exclaim.angle += exclaim.spin * dt;
        if (exclaim.life <= 0 || exclaim.at.y < -exclaim.size.y) return node.SetActive(false);
    } else if (exclaim.at.y <= exclaim.rest) {
        exclaim.at.y = exclaim.rest;
        // It goes on hopping only during the alert; after that it lies still until it is bumped or
        // knocked.
        exclaim.speed.y = state == State::Alert ? MarkHop : 0;
    }
    node.SetLocalAngle(exclaim.angle);
    stage->Place(node, exclaim.at + Vec2{0, exclaim.size.y / 2});
}

void CreditsHamster::KnockExclaim() {
    exclaim.away = true;
    exclaim.life = 1.6f;
    // A mark that is falling loses its downward speed before the kick, so it always leaves at 230
    // or more.
    exclaim.speed = {stage->Either(stage->Chance(50, 90)), std::max(exclaim.speed.y, 0.f) + 230};
    exclaim.spin = (exclaim.speed.x > 0 ? -1 : 1) * stage->Chance(420, 620);
    stage->art.Play(Sound::Knock, 0.45f, 1, true);  // right behind the jump
}

} // namespace Marrowvane
