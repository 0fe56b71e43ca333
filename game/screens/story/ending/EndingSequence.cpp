/*
 * Plays the ending on a canvas of its own as a run of stages that Update steps once a frame: a
 * sweep of light, the last picture, the rolling credits and a fade out. A step answers true when
 * its stage is over, and Next then restarts the stage clock, so the times and fades a step sees
 * count from the start of its own stage. The covered callback runs at most once and before done.
 * The column of lines, its end and the play around it are built together and replaced together
 * when the screen changes size.
 */
#include "story/ending/EndingSequence.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/core/Assets.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "input/GameCursor.h"
#include "input/PadCursor.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "kit/PixelSprites.h"
#include "kit/Reading.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "platform/GameSettings.h"
#include "story/canvas/StoryFeed.h"
#include "story/ending/CreditsColumn.h"
#include "story/ending/EndingCreditsPlay.h"
#include "story/overlay/StoryRecord.h"

#include <vector>

namespace Marrowvane {
namespace {

// The sweep is over after 2 seconds but its stage lasts at least 2.6, so the full light stands a
// moment. The picture's 6 seconds come on top of its fade, 7.2 in all.
constexpr float LightSeconds = 2.6f, SweepSeconds = 2, FadeSeconds = 1.2f, PictureSeconds = 6;
constexpr float ScrollSpeed = 54, Hurry = 4;         // canvas units a second, and so much faster when hurried
constexpr float SkipPictureAfter = 0.3f, SkipCreditsAfter = 1.5f;
constexpr float LongestStep = 1 / 30.f, LongestStall = 0.5f;
constexpr Color Ink{11 / 255.f, 11 / 255.f, 13 / 255.f}, WarmPaper{0.95f * 237 / 255, 0.92f * 236 / 255, 0.84f * 232 / 255};
constexpr Color Morning{0.78f, 0.78f * 236 / 255, 0.78f * 190 / 255};

float BrightestLight() { return GameSettings::ReduceFlashing() ? 0.6f : 1; }

bool KeyAsksToSkip() { return Input::Down(Key::Escape) || Input::Down(Key::Space) || PadCursor::EscDown(); }

std::vector<int> FingersDown() {
    std::vector<int> down;
    for (const auto& finger : TouchBrushes::Fingers())
        if (TouchBrushes::IsDown(finger.id)) down.push_back(finger.id);
    return down;
}

} // namespace

EndingSequence::EndingSequence() = default;
EndingSequence::~EndingSequence() = default;

void EndingSequence::Created() {
    ++live;
    UiScale::Resized.Add(this, &EndingSequence::ScreenResized);
}

void EndingSequence::Play(bool seenBefore, std::function<void()> done, std::function<void()> covered, bool record) {
    auto* ending = Node::CreateRect("EndingSequence")->Add<EndingSequence>();
    ending->seenBefore = seenBefore;
    ending->done = std::move(done);
    ending->covered = std::move(covered);
    ending->record = record;
    ending->Build();
}

// From back to front: the ground, the light, the picture, the ground of the credits, their lines, and the hamster before them.
void EndingSequence::Build() {
    Node* root = &GetNode();
    auto* canvas = root->Add<Canvas>();
    canvas->order = CanvasOrder;
    auto* scaler = root->Add<CanvasScaler>();
    scaler->SetWithScreen({1920, 1080}, 1);
    UiScale::Bind(scaler);

    // Its alpha of 0 leaves the field visible under the light until StepPicture colours it, yet it
    // takes the pointers from the start.
    back = UiKit::MakeImage(root, "Back", PixelSprites::Solid(), Ink.WithAlpha(0));
    back->GetNode().Stretch();
    back->takesPointers = true;  // nothing below can be pressed
    light = UiKit::MakeImage(root, "Morning", PixelSprites::Solid(), Morning);
    light->GetNode().Stretch();
    light->takesPointers = false;
    if (const Material* material = Assets::Load<Material>("Materials/MorningLight")) {
        // SetLight writes the sweep into this copy, so the loaded asset stays as it is. Without
        // the material the light stays switched off and the stages run on regardless.
        lightMaterial = material->Copy();
        light->SetMaterial(lightMaterial);
    }
    SetLight(0, 0);
    BuildPicture(root);
    BuildCredits(root);
    // Set last, so that the time spent on building doesn't count towards the light.
    stageAt = Time::Real();
}

void EndingSequence::BuildPicture(Node* root) {
    morning = std::make_unique<StoryFeed>(StoryRecord::MorningPicture);
    picture = morning->AddPicture(root, "Morning Picture");
    FitPicture();
}

// As large as a whole number of pixels for each of its own allows.
void EndingSequence::FitPicture() {
    const Vec2 screen = Screen::Size();
    // Rounded down to a whole factor that fits 0.8 of the height and the full width, but at least
    // 1, so on a very small screen the picture may go beyond those limits.
    const int scale = std::max(1, std::min(int(screen.y * 0.8f / StoryScene::OutH), int(screen.x / StoryScene::OutW)));
    picture->GetNode().SetSizeDelta(Vec2{StoryScene::OutW, StoryScene::OutH} * float(scale) * UiScale::CanvasPerScreen());
}

void EndingSequence::BuildCredits(Node* root) {
    credits = Node::CreateRect("Credits", root);
    credits->SetAnchor({0.5f, 0});
    // Hung by its top edge from the bottom of the screen, the column is out of sight at 0 and
    // comes in as creditsY grows.
    credits->SetPivot({0.5f, 1});
    play = std::make_unique<EndingCreditsPlay>(root, credits);
    creditsEnd = CreditsColumn::Build(credits, *play);
    credits->SetActive(false);
}

// The lines stay where they are, and the hamster begins anew on a pile that fits.
void EndingSequence::ScreenResized() {
    // creditsY is kept. While the credits roll, the next RollCredits puts the new column there and
    // caps it at the new creditsEnd.
    FitPicture();
    DestroyNow(credits);
    play.reset();
    BuildCredits(&GetNode());
    if (!scrolling) return;
    credits->SetActive(true);
    play->Begin();
    for (float risen = 0; risen < 1; risen += LongestStep) play->Tick(LongestStep, false, creditsY);  // the pile has risen already
}

// --- A frame ---

void EndingSequence::Update() {
    // A frame that took 10 seconds moves the start 9.5 later, so t grows by only half a second.
    // This has to come before t is worked out.
    stageAt += double(std::max(0.f, Time::RealDelta() - LongestStall));  // after a phone call it goes on where it was
    const float t = float(Time::Real() - stageAt), fade = Clamp01(t / FadeSeconds), dt = Time::RealStep(LongestStep);
    morning->Tick(Time::RealDelta());
    bool over = false;
    switch (stage) {
        case Stage::Light: over = StepLight(t); break;
        case Stage::Picture: over = StepPicture(t, fade); break;
        case Stage::Credits: over = StepCredits(t, fade, dt); break;
        // Finish destroys the node and there is no stage after this one, so it returns without
        // reaching Next.
        case Stage::Out:
            if (StepOut(fade, dt)) Finish();
            return;
    }
    if (over) Next();
}

void EndingSequence::Next() {
    stage = Stage(int(stage) + 1);
    stageAt = Time::Real();
    // Next never leads back to the light, so this is true for the picture and the credits and
    // false from the fade out on.
    music = stage != Stage::Out;
}

void EndingSequence::SetLight(float progress, float alpha) {
    const bool shown = lightMaterial && alpha > 0.001f && progress > 0;
    light->SetEnabled(shown);
    if (!shown) return;
    static const ShaderId sweep("_Sweep");
    const Vec2 texels = UiScale::Active() ? Screen::Size() / float(UiScale::N()) : Vec2{640, 360};
    lightMaterial->SetVector(sweep, {progress, 1, texels.x, texels.y});
    light->SetColor(Morning.WithAlpha(alpha));
}

// It lasts until the picture is ready. One that can't be painted is passed over.
bool EndingSequence::StepLight(float t) {
    const float swept = Clamp01(t / SweepSeconds);
    // With motion off nothing sweeps: the light lies over the whole screen at once and its
    // strength rises over the same 2 seconds.
    if (UiMotion::Off()) SetLight(1, swept * BrightestLight());
    else SetLight(swept, BrightestLight());
    if (t < LightSeconds || !(morning->Ready() || morning->Failed())) return false;
    if (morning->Ready()) {
        morning->Draw(morning->Clock());
        if (record) StoryRecord::MarkSeen(StoryRecord::MorningPicture);
    }
    return true;
}

bool EndingSequence::StepPicture(float t, float fade) {
    const float shown = StoryFeed::Stepped(fade);
    picture->SetColor(Color::White().WithAlpha(shown));
    back->SetColor(WarmPaper.WithAlpha(shown));
    SetLight(1, (1 - 0.7f * shown) * BrightestLight());  // the picture has a light of its own
    // Only now is the ground opaque, so the owner may change the field behind it unseen.
    if (fade >= 1) Cover();
    return t >= FadeSeconds + PictureSeconds || (seenBefore && t > SkipPictureAfter && (PointerSource::Pressed() || KeyAsksToSkip()));
}

bool EndingSequence::StepCredits(float t, float fade, float dt) {
    // A skipped picture may have ended before its own Cover. A second call does nothing.
    Cover();
    const float dark = StoryFeed::Stepped(fade);
    picture->SetColor(Color::White().WithAlpha(1 - dark));
    // Goes on from the 0.3 at which a fully shown picture leaves the light, 1 - 0.7, and takes it
    // to nothing.
    SetLight(1, 0.3f * (1 - dark) * BrightestLight());
    back->SetColor(Lerp(WarmPaper, Ink, dark));
    play->SetBackdropAlpha(dark);
    play->TickBackdrop(dt);
    if (fade >= 1) {
        if (!scrolling) BeginScrolling();
        play->Tick(dt, true, creditsY);
        RollCredits(dt);
        if (creditsY >= creditsEnd && play->SignReached()) return true;
    }
    const auto press = PointerSource::Pressed();
    const bool tapped = press && Time::Real() - press->began < Reading::TapSeconds;  // a finger that rests there hurries them
    // SkipCreditsAfter is longer than FadeSeconds, so BeginScrolling has run before a skip can
    // lead to StepOut.
    return seenBefore && t > SkipCreditsAfter && (tapped || KeyAsksToSkip());
}

void EndingSequence::BeginScrolling() {
    scrolling = true;
    credits->SetActive(true);
    play->Begin();
    cursorWasHidden = std::exchange(GameCursor::Hidden, false);
    fast.Arm(FingersDown());
}

bool EndingSequence::Hurried() {
    // Stepped before the Space key is looked at, so a held key doesn't keep it from following the
    // fingers.
    const bool touched = TouchBrushes::Active() && fast.Step(Time::Real(), FingersDown());
    return Input::Held(Key::Space) || touched || (!TouchBrushes::Active() && PointerSource::Held());
}

// Up to their end. Then a sign tells the hamster where to go.
void EndingSequence::RollCredits(float dt) {
    // The cap lands on creditsEnd exactly, which the comparisons with it rely on. Hurried, the
    // lines pass at 216 units a second.
    creditsY = std::min(creditsY + dt * ScrollSpeed * (Hurried() ? Hurry : 1), creditsEnd);
    // Only the shown position is snapped. creditsY keeps its fractions, or steps of less than a
    // unit could be lost.
    credits->SetAnchoredPosition({0, UiMotion::Snap(creditsY)});
    // Asked for on each frame at the end, so a play rebuilt by ScreenResized gets its sign too.
    if (creditsY >= creditsEnd) play->ShowSign();
}

bool EndingSequence::StepOut(float fade, float dt) {
    const float left = 1 - StoryFeed::Stepped(fade, 6);
    back->SetColor(Ink.WithAlpha(left));
    // Repeated each frame, because ScreenResized switches the lines on again.
    credits->SetActive(false);
    play->Tick(dt, false, creditsY);
    play->SetAlpha(left);
    play->SetBackdropAlpha(left);
    play->TickBackdrop(dt);
    return fade >= 1;
}

// --- Its end ---

void EndingSequence::Cover() {
    if (const auto call = std::exchange(covered, {})) call();
}

void EndingSequence::Finish() {
    Cover();
    // Taken out before the node is destroyed and called last, when the cursor is already as it
    // was.
    const auto call = std::exchange(done, {});
    ReleaseCredits();
    Destroy(&GetNode());
    if (call) call();
}

void EndingSequence::ReleaseCredits() {
    if (std::exchange(scrolling, false)) GameCursor::Hidden = cursorWasHidden;
}

void EndingSequence::Destroyed() {
    // ResetStatics may have set the count to 0 while this one still lived, so it is kept from
    // going below.
    live = std::max(0, live - 1);
    music = false;
    // Gives the cursor back when the ending is removed before Finish. After Finish it does
    // nothing.
    ReleaseCredits();
}

} // namespace Marrowvane
