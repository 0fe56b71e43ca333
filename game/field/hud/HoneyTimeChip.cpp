/*
 * Flies honey drops from a point in the world to the chip below the level's bar, then lets them
 * splash and shows the chip. Launch makes the single instance if need be, and Begin fills in the
 * chip's text while it stays hidden. Update then steps the flight until Arrive ends it and starts
 * the splash. Chip and drops hang under different parents, the bar and the canvas root, so both
 * ends of the flight are converted into the drops' layer.
 */
#include "hud/HoneyTimeChip.h"

#include "kit/UiMotion.h"
#include "engine/picture/Camera.h"
#include "bonus/HotTime.h"
#include "effects/art/HoneyArt.h"
#include "hud/LevelHpBarController.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "text/Loc.h"
#include "text/NumberFormat.h"

namespace Marrowvane {
namespace {

constexpr float Texel = UiMotion::Texel;

// The drops.
constexpr float FlightDelay = 0.05f, FlightSeconds = 0.36f, FlightLift = 120, DropDelay = 0.03f;
constexpr float SplashGravity = 1080, SplashSpeed = 108;

std::string Factor(double value) { return "<color=#FFD454>×" + NumberFormat::Plain(value) + "</color>"; }

Image* AddDrop(Node* parent, std::string name, int size) {
    Image* drop = UiKit::MakeImage(parent, std::move(name), HoneyArt::Drop(size), Color::White());
    const float side = Texel * float(HoneyArt::DropSize(size));
    UiKit::Hang(drop->GetNode(), {0.5f, 0.5f}, {}, {side, side});
    drop->SetEnabled(false);
    return drop;
}

} // namespace

// --- Building ---

void HoneyTimeChip::Launch(Vec2 jarWorld, double gold, double damage) {
    // Without the bar Make returns null and the launch is dropped. A launch during a flight starts
    // it over from the new jar.
    if (HoneyTimeChip* live = Instance ? Instance.Get() : Make()) live->Begin(jarWorld, gold, damage);
}

void HoneyTimeChip::ClearAll() {
    if (Instance) Instance->Clear();
}

HoneyTimeChip* HoneyTimeChip::Make() {
    const LevelHpBarController* bar = LevelHpBarController::Instance;
    if (!bar) {
        Log::Warning("HoneyTimeChip: LevelHpBarController가 씬에 없어 허니타임 칩을 못 띄운다.");
        return nullptr;
    }
    Instance = Node::CreateRect("HoneyTimeChip", bar->BarRect())->Add<HoneyTimeChip>();
    Instance->Build(&bar->GetNode().GetCanvas()->Root()->GetNode());
    return Instance;
}

void HoneyTimeChip::Build(Node* canvas) {
    UiKit::Hang(GetNode(), {0.5f, 1}, {0, -EffectChip::BelowBar()}, {});
    chip.Build(&GetNode(), "Chip");
    UiKit::Hang(*chip.Root(), {0.5f, 1}, {}, {});
    layer = Node::CreateRect("HoneyFlight", canvas);
    layer->Stretch();
    for (int i = 0; i < int(flight.size()); ++i) flight[std::size_t(i)] = AddDrop(layer, "Drop" + std::to_string(i), i);
    for (int i = 0; i < int(splash.size()); ++i) splash[std::size_t(i)].image = AddDrop(layer, "Splash" + std::to_string(i), 3);
}

// --- The flight ---

void HoneyTimeChip::Begin(Vec2 jarWorld, double gold, double damage) {
    GetNode().SetAnchoredPosition({0, -EffectChip::BelowBar()});
    chip.Prepare(Loc::F("fx.honey.chip", Factor(gold), Factor(damage)), {HoneyArt::Deep, {34, 20, 10}, HoneyArt::Icon(), 5});
    layer->MoveToFront();
    const Camera* camera = Camera::Main();
    flightFrom = layer->ToLocal(camera ? camera->WorldToScreen(jarWorld) : Vec2{});
    flying = true;
    // The negative age keeps the drops hidden for the first 0.05 s, since StepFlight enables a
    // drop only from age 0 on.
    flightAge = -FlightDelay;
    chip.Hide();
}

void HoneyTimeChip::Update() {
    const float dt = UiMotion::FrameStep();
    if (flying) StepFlight(dt);
    StepSplash(dt);
    chip.Step(dt);
    chip.Root()->SetAnchoredPosition({0, chip.Lift()});
}

void HoneyTimeChip::StepFlight(float dt) {
    flightAge += dt;
    // Taken anew each frame, because Update moves the chip's root by its lift.
    const Vec2 target = layer->ToLocal(chip.Root()->ToWorld(chip.IconPoint()));
    for (std::size_t i = 0; i < flight.size(); ++i) {
        // Each drop trails the one before by 0.03 s: at a flight age of 0.2 the first has t =
        // 0.56, while the fourth is aged 0.11 and has t = 0.31.
        const float age = flightAge - DropDelay * float(i), t = Clamp01(age / FlightSeconds);
        flight[i]->SetEnabled(age >= 0 && t < 1);
        const Vec2 at = Lerp(flightFrom, target, SmoothStep(0, 1, t)) + Vec2{0, FlightLift * std::sin(Pi * t)};
        flight[i]->GetNode().SetAnchoredPosition(UiMotion::Snap(at));
    }
    // The first drop ends the flight for all: the fourth is then 0.27 s old, and Arrive hides it
    // on its way.
    if (flightAge >= FlightSeconds) Arrive(target);
}

void HoneyTimeChip::Arrive(Vec2 at) {
    flying = false;
    for (Image* drop : flight) drop->SetEnabled(false);
    // Honey time may have run out during the flight; the drops still splash then, but no chip
    // appears.
    if (HotTime::Active()) chip.Show();
    for (Drop& drop : splash) {
        // Spread around straight up, from 20 to 160 degrees, so that each drop rises before
        // gravity pulls it down.
        const float angle = (Random::Range(-70.f, 70.f) + 90) * DegToRad, speed = Random::Range(0.9f, 1.6f) * SplashSpeed;
        drop.life = Random::Range(0.3f, 0.42f);
        drop.velocity = Vec2{std::cos(angle), std::sin(angle)} * speed;
        drop.age = 0;
        drop.image->GetNode().SetAnchoredPosition(at);
        drop.image->SetEnabled(true);
    }
}

void HoneyTimeChip::StepSplash(float dt) {
    for (Drop& drop : splash) {
        if (!drop.image->EnabledSelf()) continue;
        drop.age += dt;
        if (drop.age >= drop.life) {
            drop.image->SetEnabled(false);
            continue;
        }
        drop.velocity.y -= SplashGravity * dt;
        Node& node = drop.image->GetNode();
        node.SetAnchoredPosition(node.AnchoredPosition() + drop.velocity * dt);
        const int size = drop.age / drop.life >= 0.5f ? 4 : 3;
        drop.image->SetSprite(HoneyArt::Drop(size));
        node.SetSizeDelta(Vec2{1, 1} * (Texel * float(HoneyArt::DropSize(size))));
    }
}

void HoneyTimeChip::Clear() {
    flying = false;
    chip.Hide();
    for (Image* drop : flight) drop->SetEnabled(false);
    for (Drop& drop : splash) drop.image->SetEnabled(false);
}

} // namespace Marrowvane
