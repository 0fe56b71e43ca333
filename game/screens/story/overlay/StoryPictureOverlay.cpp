/*
 * Shows one picture on a canvas of its own, fades it in with its veil and fades both out again
 * when the player closes it. A request creates the component and Build its nodes; from then on
 * Update drives everything: TryShow until shownAt is set, then the feed and the fade, until
 * closeAt is set and FadeOut has run off. All times are taken from the real clock, because a
 * patient picture pauses the game while it is shown.
 */
#include "story/overlay/StoryPictureOverlay.h"

#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "boons/BoonCardOverlay.h"
#include "boons/BoonTip.h"
#include "boons/LegendBoonFx.h"
#include "companion/TutorialDirector.h"
#include "input/BackKey.h"
#include "input/PadCursor.h"
#include "input/PointerSource.h"
#include "kit/Reading.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "platform/TimeDirector.h"
#include "story/canvas/StoryFeed.h"
#include "title/startup/PhotosensitivityNotice.h"
#include "title/startup/SurfaceTierPicker.h"

namespace Marrowvane {
namespace {

constexpr double FadeIn = 0.6, FadeOut = 0.3;

bool ScreenClear() {
    return !BoonTip::IsCovered() && !BoonCardOverlay::Showing() && !LegendBoonFx::Playing()
        && !PhotosensitivityNotice::Showing() && !SurfaceTierPicker::IsOpen() && !TutorialDirector::Teaching();
}

} // namespace

StoryPictureOverlay::StoryPictureOverlay() = default;
StoryPictureOverlay::~StoryPictureOverlay() = default;

void StoryPictureOverlay::Reveal(int picture, std::function<void()> closed) { Request(picture, true, std::move(closed)); }

void StoryPictureOverlay::View(int picture, Canvas* above, std::function<void()> closed) {
    Request(picture, false, std::move(closed));
    // One above the root canvas, but not below CanvasOrder: a root at 90 gives 91, one at 10
    // leaves 70.
    if (above) active->GetNode().Get<Canvas>()->order = std::max(above->Root()->order + 1, CanvasOrder);
}

void StoryPictureOverlay::Request(int picture, bool patient, std::function<void()> closed) {
    if (active) return;
    auto feed = std::make_unique<StoryFeed>(picture);
    active = Canvas::Make("Story Picture " + std::to_string(picture), CanvasOrder)->GetNode().Add<StoryPictureOverlay>();
    // Build reads both the feed and patient, so they have to be set before it.
    active->feed = std::move(feed);
    active->patient = patient;
    active->onClosed = std::move(closed);
    active->requestedAt = Time::Real();
    active->Build();
}

// The veil takes every press from the request on, unless the picture may have to wait for the player.
void StoryPictureOverlay::Build() {
    auto* scaler = GetNode().GetOrAdd<CanvasScaler>();
    scaler->SetWithScreen({1920, 1080}, 1);
    UiScale::Bind(scaler);
    dim = UiKit::MakeImage(&GetNode(), "Dim", nullptr, {0, 0, 0, 0});
    dim->takesPointers = !patient;
    dim->GetNode().Stretch();
    picture = feed->AddPicture(&GetNode(), "Picture");
    Fit();
    UiScale::Resized.Add(this, &StoryPictureOverlay::Fit);
}

// Whole screen pixels for each of its own, with some veil around it.
void StoryPictureOverlay::Fit() {
    constexpr float share = 0.8f;
    const Vec2 screen = Screen::Size();
    // The picture may fill four fifths of the height, 864 of 1080 rows, and the full width. The
    // smaller whole zoom wins, and it stays at 1 where even that does not fit.
    const int zoom = std::max(1, std::min(int(screen.y * share / StoryScene::OutH), int(screen.x / StoryScene::OutW)));
    picture->GetNode().SetSizeDelta(Vec2{StoryScene::OutW, StoryScene::OutH} * float(zoom) * UiScale::CanvasPerScreen());
}

void StoryPictureOverlay::Update() {
    constexpr double guard = 1;
    // A feed that fails ends the overlay even before it was shown, and the callback still runs.
    if (feed->Failed()) return Finish();
    if (!shownAt) TryShow();
    if (!shownAt) return;
    feed->Tick(Time::RealDelta());
    Fade();
    const double now = Time::Real();
    if (closeAt) {
        if (now - *closeAt >= FadeOut) Finish();
    } else if (now - *shownAt >= guard && ClosedByPlayer()) {
        closeAt = now;
    }
}

void StoryPictureOverlay::TryShow() {
    constexpr double delay = 0.8;
    // Once Hurry has cleared patient, a ready feed is enough: the delay and the look at the screen
    // fall away, and so does the pause below.
    if (!feed->Ready() || (patient && (Time::Real() - requestedAt < delay || !ScreenClear()))) return;
    feed->Tick(StoryFeed::FrameSeconds);
    shownAt = Time::Real();
    dim->takesPointers = true;
    GetNode().MoveToFront();
    if (patient) TimeDirector::Pause(this);
    Fit();
}

void StoryPictureOverlay::Fade() {
    const double now = Time::Real();
    // Closing counts down from 1. That makes no jump, because the guard of 1 second in Update
    // outlasts FadeIn.
    const double shown = closeAt ? 1 - Clamp01((now - *closeAt) / FadeOut) : Clamp01((now - *shownAt) / FadeIn);
    const float alpha = StoryFeed::Stepped(float(shown));
    picture->SetColor({1, 1, 1, alpha});
    dim->SetColor({0, 0, 0, alpha});
}

bool StoryPictureOverlay::ClosedByPlayer() const {
    if (BackKey::Pressed()) {
        BackKey::Take();
        return true;
    }
    const auto press = PointerSource::Pressed();
    return Input::Down(Key::Space) || (press && Reading::Stood(*shownAt, press->began));
}

void StoryPictureOverlay::Finish() {
    // Moved out first, so that the call below does not touch a member of the destroyed component.
    const auto closed = std::exchange(onClosed, {});
    Destroy(&GetNode());
    if (closed) closed();
}

// Here and not in Finish, so that the pause also ends when the node is destroyed from elsewhere.
void StoryPictureOverlay::Destroyed() { TimeDirector::Resume(this); }

} // namespace Marrowvane
