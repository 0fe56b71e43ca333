/*
 * Runs breathing, ear twitches and hops by comparing real time with stored due times. Step
 * advances that state, while Picture and HopTexels only read it to give a sprite and a height for
 * the moment. A hop also launches one or two hearts, which live by their own birth times, so
 * CancelHop leaves them rising and ClearHearts is what ends them. Build must have succeeded before
 * Step is called, since Step draws from the random source that Build stores.
 */
#include "companion/HamsterIdleLife.h"

#include "engine/core/Assets.h"
#include "kit/PixelSprites.h"
#include "kit/UiMotion.h"

namespace Marrowvane {

namespace {

constexpr int CellCount = 5;
// The sheet's cells: breathed out; an ear breathed in, either one; the same breathed out.
constexpr std::size_t Out = 0, TwitchIn = 1, TwitchOut = 3;

// Heart times count from its birth: it pops after 1.05, its dots part after 1.15 and it is gone
// after 1.25. A second heart, born 0.42 into the hop, thus outlives the hop by more than a second.
constexpr double HopSeconds = 0.55, HeartPops = 1.05, PopSpreads = 1.15, HeartGone = 1.25, RiseSeconds = 0.12, SwaySeconds = 0.13;
// Eight steps of 0.13 s make a round of 1.04 s, just short of the pop, so the popped dots fall on
// the leading zeros and don't sway.
constexpr int Sway[] = {0, 0, 1, 1, 0, 0, -1, -1};
// Reached after 7 * 0.12 = 0.84 s; the heart then stays at that height until it pops.
constexpr int HeartRises = 7;
constexpr Color32 PopLight{255, 222, 230}, PopPink{255, 122, 150};

double HopPause(Mulberry& chance) { return chance.Range(18, 40); }
double TwitchPause(Mulberry& chance) { return chance.Range(6, 15); }

} // namespace

void HamsterIdleLife::Build(const HamsterFrame& hamster, float pixelsPerUnit, Mulberry& random) {
    auto* sheet = Assets::Load<Texture>("Hamster/hammer_idle-Sheet");
    auto* heart = Assets::Load<Texture>("Hamster/divir_heart");
    // The cuts below use fixed rectangles, so both sheets must have exactly these sizes: 320 × 64
    // for the cells. Otherwise `cells` stays empty and Built() is false.
    if (!sheet || sheet->Size() != Vec2{CellCount * HamsterFrame::Size, HamsterFrame::Size} || !heart || heart->Size() != Vec2{13, 6}) {
        Log::Warning("HamsterCompanion: idle 프레임(Resources/Hamster) 없음 — 숨 · 귀 · 하트 깡총 없이 기본 그림만.");
        return;
    }
    frame = hamster;
    chance = &random;
    cells = HamsterFrame::Cut(sheet, CellCount, "HamsterIdle", pixelsPerUnit);
    bigHeart = Sprite::Create(heart, Rect{0, 0, 7, 6}, {0, 1}, pixelsPerUnit);
    smallHeart = Sprite::Create(heart, Rect{8, 1, 5, 5}, {0, 1}, pixelsPerUnit);
    // Worked out once, so hearts rise from a fixed place and don't follow the hop.
    heartOrigin = frame.ToArt({21, 19});

    constexpr Vec2 upperLeft{0, 1};
    for (Heart& each : hearts) each.image = frame.NewImage("DiVirHeart", bigHeart, Color::White(), upperLeft);
    for (Heart& each : hearts) {
        each.lightDot = frame.NewImage("DiVirHeartPop", PixelSprites::Solid(), PopLight, upperLeft);
        each.pinkDot = frame.NewImage("DiVirHeartPop", PixelSprites::Solid(), PopPink, upperLeft);
        for (Image* dot : {each.lightDot.Get(), each.pinkDot.Get()}) dot->GetNode().SetSizeDelta(Vec2{1, 1} * frame.Texel());
        Hide(each);
    }

    const double now = Time::Real();
    nextBreath = now + chance->Range(0.7, 1.3);
    nextTwitch = now + TwitchPause(*chance);
    nextHop = now + HopPause(*chance);
}

void HamsterIdleLife::Step(bool seated, bool engaged) {
    const double now = Time::Real();
    if (Hopping() && now - *hopAt > HopSeconds) {
        hopAt.reset();
        // The pause counts from the end of the hop, not from its start.
        nextHop = now + HopPause(*chance);
    }
    const bool lively = seated && !UiMotion::Reduced();
    if (lively && !Hopping() && now >= nextHop) {
        // A hop that would disturb is put off by a few seconds instead of a whole pause. When the
        // hamster is merely not lively, nextHop stays as it is and the hop follows once it is
        // lively again.
        if (engaged) nextHop = now + chance->Range(4, 8);
        else StartHop();
    }
    Breathe();
    StepHearts(lively);
}

// Out takes less time than in.
void HamsterIdleLife::Breathe() {
    const double now = Time::Real();
    if (now >= nextBreath) {
        breathedOut = !breathedOut;
        // The flag has just flipped, so this is the length of the new phase: about 0.6 to 1.04 s
        // out, 0.85 to 1.5 s in.
        nextBreath = now + (breathedOut ? chance->Range(0.7, 0.9) : chance->Range(1, 1.3)) * chance->Range(0.85, 1.15);
    }
    if (now >= nextTwitch) {
        constexpr double twitchSeconds = 0.12, again = 0.25;
        twitch = chance->Below(2);
        twitchUntil = now + twitchSeconds;
        // Three times in ten another twitch follows 0.13 s after this one ends. The ear is drawn
        // anew, so it may be the other one.
        nextTwitch = now + (chance->Chance(0.3) ? again : TwitchPause(*chance));
    }
}

Sprite* HamsterIdleLife::Picture(Sprite* breathedIn) const {
    if (UiMotion::Reduced()) return breathedIn;
    const double now = Time::Real();
    if (Hopping()) {
        const double t = now - *hopAt;
        // Crouches before take-off and after landing, the stretches where HopTexels gives 0. A hop
        // takes precedence over twitch and breath.
        const bool crouched = t < 0.08 || (t >= 0.4 && t < 0.48);
        return crouched ? cells[Out].Get() : breathedIn;
    }
    // The ear, 0 or 1, is added to the first cell of its pair: the right-hand choice while
    // breathed out is 3 + 1 = cell 4.
    if (now < twitchUntil) return cells[(breathedOut ? TwitchOut : TwitchIn) + std::size_t(twitch)];
    return breathedOut ? cells[Out].Get() : breathedIn;
}

float HamsterIdleLife::HopTexels() const {
    if (!Hopping() || UiMotion::Reduced()) return 0;
    constexpr float Heights[] = {0, 2, 3, 1, 0};
    // The number of times reached is the index: 0.2 s into the hop two are reached, which gives 3
    // texels.
    return Heights[CountReached(Time::Real() - *hopAt, {0.08, 0.18, 0.3, 0.4})];
}

// --- Hearts ---

void HamsterIdleLife::StartHop() {
    const double now = Time::Real();
    hopAt = now;
    const auto rise = [now](Heart& heart, bool big, double delay, int dx) {
        heart.alive = true;
        heart.big = big;
        heart.born = now + delay;
        heart.dx = dx;
    };
    // Born in the future: StepHearts keeps a heart hidden while its age is negative, so this one
    // appears when the hamster is already in the air.
    rise(hearts[0], true, 0.12, 0);
    if (chance->Chance(0.6)) rise(hearts[1], false, 0.42, chance->Below(2) ? 5 : -4);
}

void HamsterIdleLife::StepHearts(bool shown) {
    for (Heart& heart : hearts) {
        if (!heart.alive) continue;
        const double age = Time::Real() - heart.born;
        heart.alive = age <= HeartGone;
        // Show needs an age of at least 0, or its index into Sway would be negative. A heart that
        // has just expired still passes through Hide once before it is skipped.
        if (heart.alive && shown && age >= 0) Show(heart, age);
        else Hide(heart);
    }
}

void HamsterIdleLife::Show(Heart& heart, double age) {
    const int width = heart.big ? 7 : 5, height = heart.big ? 6 : 5;
    // For the first heart at 0.3 s: sway step 2 gives x = 0 + 1 + 6 = 7, and two rises give y = -7
    // - 2 = -9, nine pixels above the origin.
    const int x = heart.dx + Sway[FloorToInt(age / SwaySeconds) % int(std::size(Sway))] + 6;
    const int y = (heart.big ? -7 : -6) - std::min(FloorToInt(age / RiseSeconds), HeartRises);
    const bool popped = age > HeartPops;
    heart.image->GetNode().SetActive(!popped);
    heart.lightDot->GetNode().SetActive(popped);
    heart.pinkDot->GetNode().SetActive(popped);
    if (!popped) {
        heart.image->SetSprite(heart.big ? bigHeart : smallHeart);
        heart.image->GetNode().SetSizeDelta(Vec2{float(width), float(height)} * frame.Texel());
        return Place(*heart.image, x, y);
    }
    const int apart = age > PopSpreads ? 1 : 0;
    Place(*heart.lightDot, x - apart, y + 1);
    Place(*heart.pinkDot, x + width - 1 + apart, y + 2);
}

void HamsterIdleLife::Place(Image& image, int x, int y) const { image.GetNode().SetAnchoredPosition(heartOrigin + Vec2{float(x), float(-y)} * frame.Texel()); }

void HamsterIdleLife::Hide(Heart& heart) {
    // The images are empty until Build has made them, so clearing before that does no harm.
    for (Image* image : {heart.image.Get(), heart.lightDot.Get(), heart.pinkDot.Get()})
        if (image) image->GetNode().SetActive(false);
}

void HamsterIdleLife::ClearHearts() {
    for (Heart& heart : hearts) {
        heart.alive = false;
        Hide(heart);
    }
}

void HamsterIdleLife::SetMaterial(Material* material) {
    for (Heart& heart : hearts)
        for (Image* image : {heart.image.Get(), heart.lightDot.Get(), heart.pinkDot.Get()})
            if (image) image->SetMaterial(material);
}

} // namespace Marrowvane
