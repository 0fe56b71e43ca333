#include "companion/TutorialSpot.h"

#include "engine/canvas/Stage.h"
#include "engine/canvas/TextGraphic.h"
#include "engine/picture/Camera.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "boons/BoonTip.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "platform/TimeDirector.h"
#include "text/Loc.h"

namespace Marrowvane {

namespace {

constexpr float ScreenMargin = 15, LeastWorldHalf = 24, RingWidth = 9, GoldWidth = 6;
constexpr float ShrinkSeconds = 0.5f, PulseGap = 0.15f;
constexpr Color DimColor{0, 0, 0, 0.72f}, RingColor{1, 0.86f, 0.36f}, RingEdge{0.06f, 0.05f, 0.05f, 0.9f};

float Snap(float units) { return Round(units / UiMotion::Texel) * UiMotion::Texel; }

void PutBar(Node* bar, Vec2 at, Vec2 size) {
    bar->SetAnchoredPosition(at);
    bar->SetSizeDelta({std::max(0.f, size.x), std::max(0.f, size.y)});
}

Image* AddBar(Node* parent, std::string name, Color color) {
    Image* bar = UiKit::MakeImage(parent, std::move(name), PixelSprites::Solid(), color);
    bar->GetNode().SetAnchor({0, 0});
    bar->GetNode().SetPivot({0, 0});
    return bar;
}

} // namespace

// --- Asking for it ---

TutorialSpot& TutorialSpot::Ensure() {
    if (!Instance) Node::CreateRect("TutorialSpot")->Add<TutorialSpot>();
    return *Instance;
}

void TutorialSpot::ShowSoft(Node* target, bool overCover) {
    Ensure().Show(target, false, nullptr);
    Instance->overCover = overCover;
}

void TutorialSpot::ShowSoftWorld(Vec2 world, float radius) {
    Ensure().Show(nullptr, false, nullptr);
    Instance->worldTarget = world;
    Instance->worldRadius = radius;
    Instance->useWorld = true;
}

void TutorialSpot::ShowBlocking(Node* target, std::function<void()> onSkip) { Ensure().Show(target, true, std::move(onSkip)); }

void TutorialSpot::MoveWorld(Vec2 world) {
    if (Instance) Instance->worldTarget = world;
}

void TutorialSpot::Attract(int pulses) {
    if (!Showing()) return;
    Instance->pulsesLeft = UiMotion::Off() ? 0 : UiMotion::Reduced() ? std::min(pulses, 1) : pulses;
    Instance->pullClock = 0;
}

Rect TutorialSpot::Hole() { return Showing() ? Instance->free->GetNode().WorldRect() : Rect{}; }

void TutorialSpot::Hide() {
    if (!Instance) return;
    Instance->SetBlocking(false);
    Instance->onSkip = nullptr;
    Instance->root->SetActive(false);
}

void TutorialSpot::Show(Node* newTarget, bool block, std::function<void()> skipped) {
    SetBlocking(block);
    target = newTarget;
    onSkip = std::move(skipped);
    useWorld = overCover = looked = false;
    pulsesLeft = 0;
    root->SetActive(true);
    GetNode().MoveToFront();
    Place();
}

// The game stands still exactly as long as it blocks.
void TutorialSpot::SetBlocking(bool block) {
    if (block && !blocking) TimeDirector::Pause(this);
    if (!block && blocking) TimeDirector::Resume(this);
    blocking = block;
    canvas->takesPointers = block;
    for (Node* dim : dims) dim->SetActive(block);
    skip->SetActive(block);
}

void TutorialSpot::Destroyed() {
    if (blocking) TimeDirector::Resume(this);
}

// --- A frame ---

void TutorialSpot::LateUpdate() {
    if (!Showing()) return;
    const bool hidden = TargetLost() || (!blocking && !overCover && BoonTip::IsCovered());
    ring.Show(!hidden && !(overCover && SkillTreeWindow::CardLiesOn(Hole())));
    if (hidden) return pull.Show(false);
    if (pulsesLeft > 0) {
        pullClock += UiMotion::FrameStep();
        if (pullClock >= ShrinkSeconds + PulseGap) {
            --pulsesLeft;
            pullClock = 0;
        }
    }
    Place();
}

void TutorialSpot::Place() {
    Rect box;
    if (!TargetBox(box)) return;
    const Rect hole = HoleAround(box);
    if (blocking) PlaceDims(hole);
    ring.Place(hole, RingWidth, GoldWidth);
    free->where = overCover ? KeepClear::Where::Window : KeepClear::Where::Field;
    PutBar(&free->GetNode(), hole.Min(), hole.Size());
    PlacePull(hole);
}

// In canvas units from the lower left corner of the screen.
bool TutorialSpot::TargetBox(Rect& box) const {
    if (TargetLost()) return false;
    const float scale = canvas->ScaleFactor();
    if (!useWorld) {
        const Rect onScreen = target->WorldRect();
        box = {onScreen.x / scale, onScreen.y / scale, onScreen.width / scale, onScreen.height / scale};
        return true;
    }
    const Camera* camera = Camera::Main();
    if (!camera) return false;
    const Vec2 centre = camera->WorldToScreen(worldTarget) / scale;
    const float half = std::max(LeastWorldHalf, Distance(camera->WorldToScreen(worldTarget + Vec2{worldRadius, 0}) / scale, centre));
    box = Rect::Around(centre, Vec2{2, 2} * half);
    return true;
}

// It breathes by a texel, and touches neither the letters around it nor the screen's edge.
Rect TutorialSpot::HoleAround(const Rect& box) {
    const bool out = !UiMotion::Reduced() && std::sin(Time::Real() * double(2 * Pi)) > 0;
    if (!looked || out != breathesOut) LookForLetters(box);
    looked = true;
    breathesOut = out;
    const float breath = out ? UiMotion::Texel : 0;
    const auto grown = [&](float free) { return std::min(UiKit::FramePad, std::max(0.f, free - RingWidth) - UiMotion::Texel) + breath; };
    const Vec2 screen = GetNode().Size();
    return Rect::FromEdges(std::max(Snap(box.Left() - grown(room.left)), ScreenMargin),
                           std::max(Snap(box.Bottom() - grown(room.bottom)), ScreenMargin),
                           std::min(Snap(box.Right() + grown(room.right)), Snap(screen.x - ScreenMargin)),
                           std::min(Snap(box.Top() + grown(room.top)), Snap(screen.y - ScreenMargin)));
}

// Rows of a list stand so close that a frame around one would cut the names of the next.
void TutorialSpot::LookForLetters(const Rect& box) {
    constexpr float far = UiKit::FramePad + RingWidth + UiMotion::Texel;
    room = {far, far, far, far};
    if (useWorld) return;
    const Rect around = box.Grown(far);
    Stage::ForVisible([&](const Stage::Sight& sight) {
        const Node& node = sight.graphic.GetNode();
        if (!sight.graphic.Is<Label>() || node.IsUnder(target)) return;
        const float scale = canvas->ScaleFactor();
        const Rect text{sight.seen.x / scale, sight.seen.y / scale, sight.seen.width / scale, sight.seen.height / scale};
        if (!text.Overlaps(around)) return;
        const Vec2 at = text.Centre();
        if (at.y < box.Bottom()) room.bottom = std::min(room.bottom, box.Bottom() - text.Top());
        else if (at.y > box.Top()) room.top = std::min(room.top, text.Bottom() - box.Top());
        else if (at.x < box.Left()) room.left = std::min(room.left, box.Left() - text.Right());
        else if (at.x > box.Right()) room.right = std::min(room.right, text.Left() - box.Right());
    });
}

void TutorialSpot::PlaceDims(const Rect& hole) {
    const Vec2 screen = GetNode().Size();
    PutBar(dims[0], {0, 0}, {screen.x, hole.Bottom()});
    PutBar(dims[1], {0, hole.Top()}, {screen.x, screen.y - hole.Top()});
    PutBar(dims[2], {0, hole.Bottom()}, {hole.Left(), hole.height});
    PutBar(dims[3], {hole.Right(), hole.Bottom()}, {screen.x - hole.Right(), hole.height});
}

void TutorialSpot::PlacePull(const Rect& hole) {
    const bool closing = pulsesLeft > 0 && pullClock < ShrinkSeconds;
    pull.Show(closing);
    if (!closing) return;
    constexpr float ofSize = 0.6f, least = 72, most = 300;
    const float left = 1 - pullClock / ShrinkSeconds;
    const float away = Snap(Clamp(std::max(hole.width, hole.height) * ofSize, least, most) * left * left);
    Rect frame = hole.Grown(away);
    const Vec2 screen = GetNode().Size();
    frame.x += std::max(0.f, ScreenMargin - frame.Left()) - std::max(0.f, frame.Right() - (screen.x - ScreenMargin));
    frame.y += std::max(0.f, ScreenMargin - frame.Bottom()) - std::max(0.f, frame.Top() - (screen.y - ScreenMargin));
    pull.Place(frame, 12, 9);
}

// --- Frames ---

void TutorialSpot::Frame::Build(Node* parent, const char* name) {
    for (std::size_t i = 0; i < bars.size(); ++i) bars[i] = &AddBar(parent, name + std::to_string(i), i < 4 ? RingEdge : RingColor)->GetNode();
}

void TutorialSpot::Frame::Show(bool on) {
    for (Node* bar : bars) bar->SetActive(on);
}

void TutorialSpot::Frame::Place(const Rect& hole, float edge, float gold) {
    for (std::size_t first : {0, 4}) {
        const float width = first ? gold : edge;
        PutBar(bars[first], hole.Min() - Vec2{width, width}, {hole.width + 2 * width, width});
        PutBar(bars[first + 1], {hole.Left() - width, hole.Top()}, {hole.width + 2 * width, width});
        PutBar(bars[first + 2], {hole.Left() - width, hole.Bottom()}, {width, hole.height});
        PutBar(bars[first + 3], {hole.Right(), hole.Bottom()}, {width, hole.height});
    }
}

// --- Building ---

void TutorialSpot::Created() {
    if (Instance) return Destroy(&GetNode());
    Instance = this;
    canvas = UiKit::MakeOverlayCanvas(&GetNode(), SortingOrder, true);
    canvas->takesPointers = false;
    Build();
}

void TutorialSpot::Build() {
    root = Node::CreateRect("Spot", &GetNode());
    root->Stretch();
    for (std::size_t i = 0; i < dims.size(); ++i) {
        Image* dim = AddBar(root, "Dim" + std::to_string(i), DimColor);
        dim->takesPointers = true;
        dims[i] = &dim->GetNode();
    }
    Node* hole = Node::CreateRect("Hole", root);
    hole->SetAnchor({0, 0});
    hole->SetPivot({0, 0});
    free = hole->Add<KeepClear>();
    free->vital = true;
    ring.Build(root, "Ring");
    pull.Build(root, "Pull");
    pull.Show(false);
    BuildSkip();
    root->SetActive(false);
}

void TutorialSpot::BuildSkip() {
    Button* button = UiKit::MakeButton(root, Loc::T("tut.skip"), [this] {
        const auto skipped = std::exchange(onSkip, nullptr);
        Hide();
        if (skipped) skipped();
    }, UiKit::ButtonKind::Neutral, TextRole::Small);
    skip = &button->GetNode();
    UiKit::Hang(*skip, {1, 0}, {-24, 24}, {180, 45});
}

} // namespace Marrowvane
