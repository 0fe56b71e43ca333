/*
 * Builds a plate out of coloured layers and one line of text, and runs its short life through
 * three springs. The owner calls Build() once, then Prepare() and Show() for each message, and
 * Step() every frame. Step() changes only the alpha and the springs: the owner moves the root
 * itself, adding Lift() to the place it has chosen. Hide() ends it early, and Step() also calls it
 * when the fade is over.
 */
#include "hud/EffectChip.h"

#include "effects/ScreenFx.h"
#include "hud/HudTip.h"
#include "hud/LevelHpBarController.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {
namespace {

constexpr float Texel = UiMotion::Texel, AfterText = 18, HoldSeconds = 1.6f, LongestWait = 4, FadeLift = 6, RiseFrom = -9;
constexpr Color32 PlateInk{10, 8, 8}, TextInk{255, 240, 214};

// Each channel becomes 1.6 times itself plus 8, capped at 255: 10 gives 24, and 200 would give 328
// and stays at 255.
Color32 Brighter(Color32 c) {
    const auto lit = [](int channel) { return std::min(255, int(float(channel) * 1.6f + 8)); };
    return {lit(c.r), lit(c.g), lit(c.b)};
}

bool SpeechLiesOn(const Node& node) {
    const Rect speech = PlayfieldBounds::Speech();
    return speech.width > 0 && speech.Overlaps(node.WorldRect());
}

} // namespace

float EffectChip::BelowBar() {
    constexpr float WithoutDoor = 102, Gap = 6;
    // Without a bar or a door chip 102 holds. A door chip that ends at 120 pushes the edge down to
    // 126.
    const LevelHpBarController* bar = LevelHpBarController::Instance;
    return std::max(WithoutDoor, bar ? bar->DoorChipEnd() + Gap : 0);
}

void EffectChip::Build(Node* parent, std::string name) {
    root = Node::CreateRect(std::move(name), parent);
    group = root->Add<CanvasGroup>();
    group->interactable = group->blocksPointers = false;
    UiKit::MakePlate(root, "Plate", PixelSprites::PlateFlat(), PlateInk)->GetNode().Stretch();
    const auto layer = [&](const char* part) { return UiKit::MakeImage(root, part, PixelSprites::Solid(), Color::White()); };
    frame = layer("Frame");
    inner = layer("Inner");
    shine = layer("InnerTop");
    icon = layer("Icon");
    frame->GetNode().Stretch(3, 3, 3, 3);
    inner->GetNode().Stretch(6, 6, 6, 6);
    Node& top = shine->GetNode();
    top.SetAnchors({0, 1}, {1, 1});
    top.SetPivot({0.5f, 1});
    top.SetOffsetMin({6, -9});
    top.SetOffsetMax({-6, -6});
    label = UiKit::MakeLine(root, {}, TextRole::Small, TextAnchor::MiddleLeft, TextInk);
    label->SetColorTags(true);
    label->GetNode().SetAnchors({0, 0}, {0, 1});
    label->GetNode().SetPivot({0, 0.5f});
    root->SetActive(false);
}

void EffectChip::Prepare(const std::string& text, const Look& look) {
    frame->SetColor(look.frame);
    inner->SetColor(look.inner);
    shine->SetColor(Brighter(look.inner));
    // Without an icon the width counts as minus one texel, which draws the text nearer to the left
    // edge. With a margin of 4 it starts at 5 texels; a 10 texel icon spans 4 to 14 and the text
    // starts at 16.
    const Vec2 size = look.icon ? look.icon->PixelRect().Size() * Texel : Vec2{-Texel, 0};
    icon->SetEnabled(bool(look.icon));
    icon->SetSprite(look.icon);
    UiKit::Hang(icon->GetNode(), {0, 0.5f}, {float(look.margin) * Texel, 0}, size);

    label->SetText(text);
    const float width = UiMotion::SnapUp(label->PreferredWidth()), left = size.x + float(2 * look.margin - 2) * Texel;
    label->GetNode().SetSizeDelta({width + Texel, 0});
    label->GetNode().SetAnchoredPosition({left, 0});
    root->SetSizeDelta({left + width + AfterText, Height});
}

void EffectChip::Show() {
    shown = true;
    age = waited = 0;
    rise = UiSpring(SpringPreset::Chew, UiMotion::Off() ? 0 : RiseFrom);
    rise.Target = 0;
    fade = UiSpring(SpringPreset::Snap, 1);
    lift = UiSpring(SpringPreset::Snap, 0);
    group->SetAlpha(1);
    root->SetActive(true);
}

void EffectChip::Step(float dt) {
    if (!shown) return;
    // While something else speaks here the chip is only transparent and its age stands still, so
    // it still gets its full time afterwards. The waits add up over one showing.
    if (ScreenFx::SpeaksOver(*root) || HudTip::LiesOn(*root) || SpeechLiesOn(*root)) {
        group->SetAlpha(0);
        if ((waited += dt) > LongestWait) Hide();  // no news any more
        return;
    }
    age += dt;
    if (age >= HoldSeconds && fade.Target > 0) {
        fade.Target = 0;
        lift.Target = UiMotion::Off() ? 0 : FadeLift;
    }
    for (UiSpring* spring : {&rise, &fade, &lift}) spring->Step(dt);
    group->SetAlpha(fade.Value);
    // The spring only nears 0, so a small remainder counts as gone.
    if (fade.Target == 0 && fade.Value <= 0.01f) Hide();
}

void EffectChip::Hide() {
    shown = false;
    if (root) root->SetActive(false);
}

Vec2 EffectChip::IconPoint() const {
    const Node& node = icon->GetNode();
    return root->LocalRect().Min() + Vec2{node.AnchoredPosition().x + node.Size().x / 2, Height / 2};
}

} // namespace Marrowvane
