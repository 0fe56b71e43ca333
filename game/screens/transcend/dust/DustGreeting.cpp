#include "transcend/dust/DustGreeting.h"

#include "engine/core/Ease.h"
#include "engine/picture/Camera.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "hud/RightPanelController.h"
#include "kit/HideWhenCovered.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "progression/TranscendSystem.h"
#include "run/AscensionSystem.h"
#include "run/LevelController.h"
#include "story/HomewardDirector.h"
#include "text/NumberFormat.h"
#include "transcend/void/VoidShapes.h"

namespace Marrowvane {
namespace {

constexpr int CanvasOrder = 55;
constexpr double InSeconds = 0.25, OutSeconds = 0.22, HoldSeconds = 0.9, BumpSeconds = 0.08;

// Canvas units.
constexpr float Texel = UiMotion::Texel, PlateHeight = 15 * Texel, GlyphSize = 7 * Texel, GlyphLeft = 12, NumberLeft = 42, AfterNumber = 24;
constexpr float Gap = 6;                             // between the plate and the shop
constexpr float ShopWidth = 315, TreeButtonTop = 196;  // where there is no shop

Rect OnCanvas(const Node& node, const Canvas& canvas) {
    const Rect pixels = node.WorldRect();
    const float scale = canvas.ScaleFactor();
    return {pixels.x / scale, pixels.y / scale, pixels.width / scale, pixels.height / scale};
}

} // namespace

void DustGreeting::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, [this] { lastTotal = Total(); });
}

void DustGreeting::Start() {
    Build();
    if (LevelController* level = LevelController::Instance) level->OnKillResolved.Add(this, [this](const LevelController::KillInfo&) { OnKill(); });
    lastTotal = Total();
}

// --- What there is to greet ---

double DustGreeting::Total() {
    const LevelController* level = LevelController::Instance;
    return TranscendSystem::Dust() + (level ? TranscendSystem::DustForCycle(level->levels) : 0);
}

void DustGreeting::OnKill() {
    killed = true;
    if (const Camera* camera = Camera::Main()) killedAt = camera->WorldToScreen(LevelController::Instance->LastHitPosition());
}

void DustGreeting::CompareTotals() {
    const double total = Total(), gain = std::floor(total) - std::floor(lastTotal);
    lastTotal = total;
    if (gain >= 1 && TranscendSystem::Count() > 0 && !TranscendSystem::State.inVoid && !HomewardDirector::Quiet()) Greet(gain, std::floor(total));
}

void DustGreeting::Greet(double gain, double total) {
    const double now = Time::Real();
    if (phase == Phase::Hidden) {
        arrived = shown = total - gain;
        Enter(Phase::In);
    } else if (phase == Phase::Out) {  // back from where it is
        const double left = 1 - Clamp01((now - phaseSince) / OutSeconds);
        Enter(Phase::In);
        phaseSince = now - InSeconds * left;
    }
    target = total;
    FitPlate();
    holdUntil = now + double(motes.Launch(killedAt / canvas->ScaleFactor(), gain)) + HoldSeconds;
}

// --- In each frame ---

void DustGreeting::LateUpdate() {
    if (std::exchange(killed, false)) CompareTotals();
    if (phase != Phase::Hidden) Step();
}

void DustGreeting::Enter(Phase next) {
    phase = next;
    phaseSince = Time::Real();
    clip->SetActive(phase != Phase::Hidden);
}

float DustGreeting::Shown() const {
    const double since = Time::Real() - phaseSince;
    switch (phase) {
    case Phase::In: return UiMotion::Off() ? 1 : float(Clamp01(since / InSeconds));
    case Phase::Out: return UiMotion::Off() ? 0 : float(1 - Clamp01(since / OutSeconds));
    case Phase::Hold: return 1;
    default: return 0;
    }
}

void DustGreeting::Step() {
    const double now = Time::Real(), since = now - phaseSince;
    if (phase == Phase::In && since >= InSeconds) Enter(Phase::Hold);
    else if (phase == Phase::Hold && now >= holdUntil && !motes.Flying()) Enter(Phase::Out);
    else if (phase == Phase::Out && since >= OutSeconds) return Enter(Phase::Hidden);

    const float away = 1 - Shown();
    plate->SetAnchoredPosition({UiMotion::Snap(Ease::InCubic(away) * (plate->Size().x + 3 * Texel)), now < bumpUntil ? Texel : 0});
    motes.Step(OnCanvas(*glyph, *canvas).Centre(), [&](double value) {
        arrived = motes.Flying() ? std::min(target, arrived + value) : target;
        bumpUntil = now + BumpSeconds;
    });
    CountUp();
}

void DustGreeting::CountUp() {
    constexpr double Eagerness = 12, LeastSpeed = 4;  // a second
    if (shown >= arrived) return;
    const double dt = double(Time::RealStep(1 / 30.f));
    shown = std::min(arrived, shown + std::max((1 - std::exp(-Eagerness * dt)) * (arrived - shown), LeastSpeed * dt));
    number->SetText(NumberFormat::Short(std::floor(shown)));
}

// --- The plate ---

void DustGreeting::Build() {
    canvas = UiKit::MakeOverlayCanvas(Node::CreateRect("DustGreeting", &GetNode()), CanvasOrder, false);
    HideWhenCovered::Attach(canvas);
    clip = Node::CreateRect("Clip", &canvas->GetNode());
    clip->Add<RectClip>();
    plate = Node::CreateRect("Plate", clip);
    plateImage = plate->Add<RawImage>();
    plateImage->takesPointers = false;

    glyphPicture = VoidShapes::DustGlyph();
    RawImage* picture = VoidShapes::Picture(plate, "Glyph", glyphPicture);
    picture->SetColor(TT::Paper);
    glyph = &picture->GetNode();
    UiKit::Hang(*glyph, {0, 0}, {GlyphLeft, GlyphLeft}, {GlyphSize, GlyphSize});

    number = UiKit::MakeText(plate, {}, TextRole::Body, TextAnchor::MiddleLeft, TT::Paper);
    number->SetWrap(false);
    UiKit::Hang(number->GetNode(), {0, 0.5f}, {NumberLeft, -Texel}, {400, PlateHeight});
    motes.Build(canvas->GetNode());
    clip->SetActive(false);
}

Vec2 DustGreeting::PlateCorner() const {
    const Vec2 size = canvas->GetNode().Size();
    const RightPanelController* shop = RightPanelController::Instance;
    const float right = shop ? OnCanvas(shop->GetNode(), *canvas).Left() : size.x - ShopWidth;
    const SkillTreeWindow* tree = SkillTreeWindow::Instance;
    const Node* button = tree && tree->openButton ? &tree->openButton->GetNode() : nullptr;
    const float bottom = button && button->Active() ? OnCanvas(*button, *canvas).Centre().y - PlateHeight / 2 : size.y - TreeButtonTop - PlateHeight;
    return {UiMotion::SnapDown(right) - Gap, UiMotion::Snap(bottom)};
}

// As wide as the figure at the end.
void DustGreeting::FitPlate() {
    number->SetText(NumberFormat::Short(target));
    const float width = UiMotion::SnapUp(std::ceil(number->PreferredWidth()) + NumberLeft + AfterNumber);
    number->SetText(NumberFormat::Short(std::floor(shown)));
    const Vec2 corner = PlateCorner();
    UiKit::Hang(*clip, {0, 0}, {corner.x - width, corner.y}, {width + Gap, PlateHeight + Texel});
    UiKit::Hang(*plate, {0, 0}, plate->AnchoredPosition(), {width, PlateHeight});
    PaintPlate(RoundToInt(double(width / Texel)));
}

// Ink with a dashed frame.
void DustGreeting::PaintPlate(int width) {
    if (platePicture && platePicture->Width() == width) return;
    const int height = RoundToInt(double(PlateHeight / Texel));
    platePicture = Texture::Create(width, height);
    const auto dash = [](int along) { return along % 3 != 2; };
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const bool frame = ((y == 0 || y == height - 1) && dash(x)) || ((x == 0 || x == width - 1) && dash(y));
            platePicture->Pixels()[std::size_t(y * width + x)] = frame ? TT::Mid : TT::Ink;
        }
    platePicture->Apply();
    plateImage->SetTexture(platePicture);
}

} // namespace Marrowvane
