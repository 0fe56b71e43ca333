/*
 * Sends four drops from a point in the world to a chip under the level's bar, then shows two
 * factors on that chip for a moment. Launch finds or makes the one instance and starts it over;
 * from then on Update drives the flight, the splash that Arrive sets off, and the chip's hold and
 * fade. The flags flying and shown decide whether the first and the last of these run, while each
 * splash drop carries its own state. The chip hangs from the bar, but the drops live on a layer of
 * the root canvas.
 */
#include "game/ui/hud/HoneyTimeChip.h"

#include "engine/picture/Camera.h"
#include "game/bonus/HotTime.h"
#include "game/effects/art/HoneyArt.h"
#include "game/ui/hud/LevelHpBarController.h"
#include "game/ui/kit/PixelSprites.h"
#include "game/ui/kit/UiKit.h"
#include "game/ui/text/Loc.h"
#include "game/ui/text/NumberFormat.h"

namespace Marrowvane {
namespace {

constexpr float Texel = UiMotion::Texel;

// The chip.
constexpr float TopFromBar = 102, Height = 42, BeforeText = 39, AfterText = 18;
constexpr Vec2 IconSize{15, 21}, IconPlace{15, -9};
// Positive y is up, so the chip springs 9 units up into place and drifts 6 further up as it fades.
constexpr float HoldSeconds = 1.6f, FadeLift = 6, RiseFrom = -9;
constexpr Color PlateInk = Color32(10, 8, 8), Inner = Color32(34, 20, 10), InnerTop = Color32(58, 34, 14), TextInk = Color32(255, 240, 214);

// The drops.
constexpr float FlightDelay = 0.05f, FlightSeconds = 0.36f, FlightLift = 120, DropDelay = 0.03f;
constexpr float SplashGravity = 1080, SplashSpeed = 108;

std::string Factor(double value) { return "<color=#FFD454>×" + NumberFormat::Plain(value) + "</color>"; }

Image* AddDrop(Node* parent, std::string name, int size) {
    Image* drop = UiKit::MakeImage(parent, std::move(name), HoneyArt::Drop(size), Color::White());
    const float side = Texel * float(HoneyArt::DropSize(size));
    UiKit::Hang(drop->GetNode(), {0.5f, 0.5f}, {}, {side, side});
    // Drops wait disabled; StepSplash takes the enabled flag to mean that a drop is in the air.
    drop->SetEnabled(false);
    return drop;
}

} // namespace

// --- Building ---

void HoneyTimeChip::Launch(Vec2 jarWorld, double gold, double damage) {
    // Without a bar Make returns null, and the call does nothing.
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
    UiKit::Hang(GetNode(), {0.5f, 1}, {0, -TopFromBar}, {});
    BuildChip();
    // The layer fills the root canvas, as drops can start far outside the bar.
    layer = Node::CreateRect("HoneyFlight", canvas);
    layer->Stretch();
    for (int i = 0; i < int(flight.size()); ++i) flight[std::size_t(i)] = AddDrop(layer, "Drop" + std::to_string(i), i);
    for (int i = 0; i < int(splash.size()); ++i) splash[std::size_t(i)].image = AddDrop(layer, "Splash" + std::to_string(i), 3);
}

void HoneyTimeChip::BuildChip() {
    chip = Node::CreateRect("Chip", &GetNode());
    UiKit::Hang(*chip, {0.5f, 1}, {}, {0, Height});
    group = chip->Add<CanvasGroup>();
    group->interactable = group->blocksPointers = false;

    // Each of the first three images is inset 3 units more than the one before, which leaves a
    // dark rim and then a honey ring, both 3 units wide.
    UiKit::MakePlate(chip, "Plate", PixelSprites::PlateFlat(), PlateInk)->GetNode().Stretch();
    UiKit::MakeImage(chip, "HoneyFrame", PixelSprites::Solid(), HoneyArt::Deep)->GetNode().Stretch(3, 3, 3, 3);
    UiKit::MakeImage(chip, "Inner", PixelSprites::Solid(), Inner)->GetNode().Stretch(6, 6, 6, 6);
    Node& top = UiKit::MakeImage(chip, "InnerTop", PixelSprites::Solid(), InnerTop)->GetNode();
    top.SetAnchors({0, 1}, {1, 1});
    top.SetPivot({0.5f, 1});
    top.SetOffsetMin({6, -9});
    top.SetOffsetMax({-6, -6});
    UiKit::Hang(UiKit::MakeImage(chip, "Icon", HoneyArt::Icon(), Color::White())->GetNode(), {0, 1}, IconPlace, IconSize);

    label = UiKit::MakeLine(chip, {}, TextRole::Small, TextAnchor::MiddleLeft, TextInk);
    label->SetColorTags(true);
    label->GetNode().SetAnchors({0, 0}, {0, 1});
    label->GetNode().SetPivot({0, 0.5f});
    label->GetNode().SetAnchoredPosition({BeforeText, Texel});
    chip->SetActive(false);
}

// --- The flight ---

void HoneyTimeChip::Begin(Vec2 jarWorld, double gold, double damage) {
    // The text comes first: its width sets the chip's, and IconTarget needs that width to aim.
    SetText(Loc::F("fx.honey.chip", Factor(gold), Factor(damage)));
    layer->MoveToFront();
    const Camera* camera = Camera::Main();
    flightFrom = layer->ToLocal(camera ? camera->WorldToScreen(jarWorld) : Vec2{});
    flying = true;
    // A negative age is the delay: the drops stay hidden until it reaches zero.
    flightAge = -FlightDelay;
    shown = false;
    chip->SetActive(false);
}

void HoneyTimeChip::SetText(const std::string& text) {
    if (text == builtFor) return;
    builtFor = text;
    label->SetText(text);
    // A snapped width of 120 gives a chip of 120 + 39 + 18 = 177.
    const float width = UiMotion::SnapUp(label->PreferredWidth());
    label->GetNode().SetSizeDelta({width + Texel, 0});
    chip->SetSizeDelta({width + BeforeText + AfterText, Height});
}

// The icon's centre, measured from the chip's top centre. For a chip 177 wide, x is -88.5 + 15 +
// 7.5 = -66 and y is -9 - 10.5 = -19.5.
Vec2 HoneyTimeChip::IconTarget() const {
    const Vec2 icon{-chip->Size().x / 2 + IconPlace.x + IconSize.x / 2, IconPlace.y - IconSize.y / 2};
    return layer->ToLocal(chip->ToWorld(icon));
}

void HoneyTimeChip::Update() {
    // A long frame counts as a 30th of a second at most, so a hitch can't swallow the animation:
    // delay and flight, 0.41 seconds together, take at least 13 frames.
    const float dt = std::min(Time::RealDelta(), 1 / 30.f);
    if (flying) StepFlight(dt);
    StepSplash(dt);
    if (shown) StepChip(dt);
}

void HoneyTimeChip::StepFlight(float dt) {
    flightAge += dt;
    // Worked out anew each frame, so the drops still hit the icon if the bar moves.
    const Vec2 target = IconTarget();
    for (std::size_t i = 0; i < flight.size(); ++i) {
        // Each drop starts 0.03 seconds after the one before. When the first has flown 0.36
        // seconds the fourth has flown 0.27, so its t is 0.75.
        const float age = flightAge - DropDelay * float(i), t = Clamp01(age / FlightSeconds);
        flight[i]->SetEnabled(age >= 0 && t < 1);
        const Vec2 at = Lerp(flightFrom, target, SmoothStep(0, 1, t)) + Vec2{0, FlightLift * std::sin(Pi * t)};
        flight[i]->GetNode().SetAnchoredPosition({UiMotion::Snap(at.x), UiMotion::Snap(at.y)});
    }
    // The first drop's arrival ends the flight for all four; Arrive hides those still under way.
    if (flightAge >= FlightSeconds) Arrive(target);
}

void HoneyTimeChip::Arrive(Vec2 at) {
    flying = false;
    for (Image* drop : flight) drop->SetEnabled(false);
    // Honey time may have ended during the flight; the drops then still splash, but no chip
    // appears.
    if (HotTime::Active()) {
        shown = true;
        shownAge = 0;
        rise = UiSpring(SpringPreset::Chew, UiMotion::Off() ? 0 : RiseFrom);
        rise.Target = 0;
        fade = UiSpring(SpringPreset::Snap, 1);
        lift = UiSpring(SpringPreset::Snap, 0);
        chip->SetAnchoredPosition({0, rise.Value});
        group->SetAlpha(1);
        chip->SetActive(true);
    }
    for (Drop& drop : splash) {
        // Up to 70 degrees to either side of straight up, at 97.2 to 172.8 units a second.
        const float angle = (Random::Range(-70.f, 70.f) + 90) * DegToRad, speed = Random::Range(0.9f, 1.6f) * SplashSpeed;
        drop.life = Random::Range(0.3f, 0.42f);
        drop.velocity = Vec2{std::cos(angle), std::sin(angle)} * speed;
        drop.age = 0;
        drop.image->GetNode().SetAnchoredPosition(at);
        // StepSplash runs later in the same Update and gives a reused drop its first sprite and
        // size back.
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

// --- The chip ---

void HoneyTimeChip::StepChip(float dt) {
    shownAge += dt;
    // The check of the target lets the fade begin just once.
    if (shownAge >= HoldSeconds && fade.Target > 0) {
        fade.Target = 0;
        lift.Target = UiMotion::Off() ? 0 : FadeLift;
    }
    for (UiSpring* spring : {&rise, &fade, &lift}) spring->Step(dt);
    chip->SetAnchoredPosition({0, UiMotion::Snap(rise.Value) + UiMotion::Snap(lift.Value)});
    group->SetAlpha(fade.Value);
    // The chip stays active until the fade has all but run out; 0.01 counts as gone.
    if (fade.Target > 0 || fade.Value > 0.01f) return;
    shown = false;
    chip->SetActive(false);
}

// Hides everything but keeps the nodes and the built text for the next Launch.
void HoneyTimeChip::Clear() {
    flying = shown = false;
    chip->SetActive(false);
    for (Image* drop : flight) drop->SetEnabled(false);
    for (Drop& drop : splash) drop.image->SetEnabled(false);
}

} // namespace Marrowvane
