#include "engine/core/Frame.h"

#include "engine/core/Lifecycle.h"
#include "engine/core/Preferences.h"
#include "engine/core/SceneLoader.h"
#include "engine/core/Time.h"

#include <algorithm>

namespace Engine {

Event<> Frame::PollInput, Frame::Simulate, Frame::Animate, Frame::BeforeCanvases, Frame::LayOut, Frame::Draw, Frame::Drawn, Frame::Show;

namespace {

constexpr double LongestGameStep = 1.0 / 3;

double physicsOwed = 0;  // game time that the physics steps haven't caught up with

void StepPhysics(double seconds) {
    physicsOwed += seconds;
    for (const double step = Time::PhysicsStep(); physicsOwed >= step; physicsOwed -= step) {
        Lifecycle::PhysicsStep();
        Frame::Simulate();
    }
}

} // namespace

void Frame::Step(double seconds) { Step(std::min(seconds, LongestGameStep) * double(Time::Scale()), seconds); }

void Frame::Step(double gameSeconds, double realSeconds) {
    SceneLoader::Advance();
    Time::Advance(gameSeconds, realSeconds);

    PollInput();
    Lifecycle::StartNew();
    StepPhysics(gameSeconds);
    Lifecycle::Update();
    Routines::Resume();
    Animate();
    Lifecycle::StartNew();
    Lifecycle::LateUpdate();
    Objects::TakeDown();

    BeforeCanvases();
    Node::TellRectChanges();
    LayOut();
    Draw();
    Drawn();
    Routines::ResumeEndOfFrame();
    Show();

    Preferences::WriteIfAsked();
    Objects::TakeDown();
    if (Application::IsQuitting()) Application::Finish();
}

void Frame::Restart() {
    SceneLoader::Restart();
    Routines::Clear();
    Time::Restart();
    physicsOwed = 0;
    Application::Restart();
}

} // namespace Engine
