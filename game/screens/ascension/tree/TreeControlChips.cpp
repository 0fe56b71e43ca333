// How the controls of the tree look.

#include "ascension/tree/TreeControlBar.h"

#include "ascension/tree/SkillTreeNodeView.h"
#include "kit/KeepClear.h"
#include "kit/LinearBlend.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "text/Loc.h"

namespace Marrowvane {

namespace {

constexpr Color BarPlate{0.07f, 0.055f, 0.05f, 0.96f}, BarInk{0.62f, 0.64f, 0.62f}, BarInkStar{0.9f, 0.9f, 0.86f}, ChipHeld{1, 0.92f, 0.75f},
    KeyFace{0.27f, 0.3f, 0.31f}, KeyInk{0.9f, 0.92f, 0.88f}, KeyInkHeld{0.16f, 0.12f, 0.09f}, MouseBodyInk = KeyFace,
    MousePartInk{0.36f, 0.39f, 0.4f}, MouseWheelInk{0.55f, 0.58f, 0.58f}, MouseLit{0.8f, 0.82f, 0.8f};
constexpr Color TouchChipBody{0.1725f, 0.2039f, 0.2196f}, TouchPriceOn{0.4157f, 0.3529f, 0.1647f}, TouchJumpBody{0.1843f, 0.3529f, 0.298f},
    TouchJumpFlash{0.2902f, 0.5412f, 0.4627f};
constexpr float BarHeight = 63, BuyDimAlpha = 0.4f, NudgeBgLum = 0.058f;
constexpr double NudgeSeconds = 1.6, JumpFlashSeconds = 0.25;

} // namespace

// Touch gets two loose chips, the mouse a bar of five items in one row. The counts are loaded
// before the first paint, because painting asks Retired whether a chip may still nudge.
void TreeControlBar::BuildControlChips() {
    LoadControlCounts();
    if (window->touch) {
        BuildTouchChip(Ctl::Jump, "tree.bar.jump");
        BuildTouchChip(Ctl::Price, "tree.bar.price");
        return PaintControlChips();
    }
    Node* bar = &UiKit::MakePlate(window->panelRoot, "ControlBar", PixelSprites::PlateFlat(), BarPlate)->GetNode();
    // Makes up for the gap that the loop adds: -12 + 18 puts the first item at 6. If that item is
    // 160 wide it ends at 166, and the next begins at 184. The bar's own width is known after the
    // last item, so the bar is hung last.
    float right = 12 - 24;
    for (const BarItem item : {BarItem::Pan, BarItem::Zoom, BarItem::Buy, BarItem::Jump, BarItem::Price}) right = BuildBarItem(bar, item, right + 18);
    UiKit::Hang(*bar, {0.5f, 0}, {0, 24}, {right + 12, BarHeight});
    auto* keys = bar->Add<KeepClear>();
    keys->where = KeepClear::Where::Window;
    keys->vital = true;
    PaintControlChips();
}

// Answers where it ends.
float TreeControlBar::BuildBarItem(Node* bar, BarItem item, float left) {
    static constexpr std::pair<const char*, const char*> texts[] = {
        {"BarPan", "tree.bar.pan"}, {"BarZoom", "tree.bar.zoom"}, {"BarBuy", "tree.bar.buy"}, {"BarJump", "tree.bar.jump"}, {"BarPrice", "tree.bar.price"}};
    const auto& [name, text] = texts[std::size_t(item)];
    const bool chip = item == BarItem::Jump || item == BarItem::Price;
    Node* root = Node::CreateRect(name, bar);
    const float icon = item == BarItem::Price ? BuildKey(root) : BuildMouse(root, item);
    Label* label = UiKit::MakeText(root, Loc::T(text), TextRole::Small, TextAnchor::MiddleLeft, chip ? BarInkStar : BarInk);
    // The 400 is just room for the text; the item's width comes from what the text measures. With
    // an icon of 39 and a text of 100 that is 39 + 15 + 100 + 6 = 160, before it is snapped up.
    UiKit::Hang(label->GetNode(), {0, 0.5f}, {icon + 15, 0}, {400, BarHeight});
    const float width = UiMotion::SnapUp(icon + 15 + label->PreferredWidth() + 6);
    UiKit::Hang(*root, {0, 0.5f}, {left, 0}, {width, BarHeight});
    // Collected once icon and label both exist, with the colours they were built in. DimBuy
    // reckons from these, so repeated dimming can't add up.
    if (item == BarItem::Buy)
        for (Graphic* part : root->AllInChildren<Graphic>(true)) buyParts.emplace_back(part, part->GetColor());
    if (chip) MakeChip(root, item == BarItem::Jump ? Ctl::Jump : Ctl::Price, label);
    return left + width;
}

float TreeControlBar::BuildMouse(Node* root, BarItem item) {
    const auto part = [](Node* parent, const char* name, Sprite* sprite, Color ink) {
        Image* image = UiKit::MakeImage(parent, name, sprite, ink);
        image->GetNode().Stretch();
        return image;
    };
    // The body is the parent of the other parts, which stretch over it. Their pictures therefore
    // need the same frame as the body's to fall into place.
    Node* mouse = &part(root, "Mouse", PixelSprites::MouseBody(), MouseBodyInk)->GetNode();
    UiKit::Hang(*mouse, {0, 0.5f}, {6, 0}, {39, 51});
    part(mouse, "Left", PixelSprites::MouseLeft(), item == BarItem::Pan || item == BarItem::Buy ? MouseLit : MousePartInk);
    part(mouse, "Wheel", PixelSprites::MouseWheel(), item == BarItem::Zoom ? MouseLit : MouseWheelInk);
    Image* right = part(mouse, "Right", PixelSprites::MouseRight(), item == BarItem::Jump ? SkillTreeNodeView::FrameAffordable : MousePartInk);
    if (item != BarItem::Jump) return 39;
    ChipView& chip = Of(Ctl::Jump);
    chip.mouseRight = right;
    const Vec2 marks[] = {{42, 3}, {45, -6}, {42, -15}};
    for (std::size_t i = 0; i < chip.ticks.size(); ++i) {
        chip.ticks[i] = UiKit::MakeImage(mouse, "Tick", PixelSprites::Solid(), Color::White());
        UiKit::Hang(chip.ticks[i]->GetNode(), {0, 1}, marks[i], {6, 3});
        chip.ticks[i]->SetEnabled(false);
    }
    return 39;
}

float TreeControlBar::BuildKey(Node* root) {
    ChipView& chip = Of(Ctl::Price);
    chip.key = UiKit::MakePlate(root, "Key", PixelSprites::KeyCap(), KeyFace);
    chip.keyLabel = UiKit::MakeText(&chip.key->GetNode(), Loc::T("tree.key.ctrl"), TextRole::Caption, TextAnchor::MiddleCenter, KeyInk);
    chip.keyLabel->GetNode().SetSizeDelta({200, 45});
    // The cap is fitted to its word: a text 40 wide asks for 64, snapped up. BuildBarItem places
    // the label by the answer, so a longer key name pushes the rest of the bar along.
    const float width = UiMotion::SnapUp(chip.keyLabel->PreferredWidth() + 24);
    UiKit::Hang(chip.key->GetNode(), {0, 0.5f}, {6, 0}, {width, 45});
    return width;
}

void TreeControlBar::MakeChip(Node* root, Ctl which, Label* label) {
    ChipView& chip = Of(which);
    chip.root = root;
    chip.label = label;
    if (!chip.plate) root->Add<Image>()->SetColor(Color::Clear());  // all of it can be clicked
    root->Add<ChipButton>()->onClick = [this, which] {
        // A plate marks a touch chip. Its click is counted here, before the action runs; a click
        // on a chip of the mouse bar isn't.
        if (Of(which).plate) CountControlUse(which);
        which == Ctl::Jump ? OnJumpChipClicked() : OnPriceChipClicked();
    };
    chip.ring = MakeNudgeRing(root);
    PressFeel::Attach(root);
}

void TreeControlBar::BuildTouchChip(Ctl which, std::string_view key) {
    Image* plate = UiKit::MakePlate(window->panelRoot, which == Ctl::Jump ? "ChipJump" : "ChipPrice", PixelSprites::Plate(), TouchChipBody);
    plate->takesPointers = true;
    // Stored before MakeChip, which tells by the plate what kind of chip it has. Without it the
    // painting would take this for a chip of the bar and reach for a key or mouse picture that was
    // not built.
    Of(which).plate = plate;
    Label* label = UiKit::MakeText(&plate->GetNode(), Loc::T(key), TextRole::Heading, TextAnchor::MiddleCenter, BarInkStar);
    label->GetNode().Stretch(9, 3, 9, 0);
    MakeChip(&plate->GetNode(), which, label);
}

TreeControlBar::Chip TreeControlBar::TouchChip(Ctl which) const {
    const ChipView& chip = chips[std::size_t(which)];
    return {chip.root, chip.plate, chip.label};
}

Image* TreeControlBar::MakeNudgeRing(Node* chip) {
    Image* ring = UiKit::MakePlate(chip, "Nudge", PixelSprites::Frame1(), Color::White().WithAlpha(0));
    ring->SetHollow(true);
    ring->GetNode().Stretch(-3, -6, -3, -6);
    ring->SetEnabled(false);
    return ring;
}

// --- Painting ---

void TreeControlBar::PaintControlChips() {
    const double now = Time::Real();
    for (const Ctl which : {Ctl::Price, Ctl::Jump}) {
        ChipView& chip = Of(which);
        if (!chip.root) continue;
        const float age = chip.nudgeStart ? float(now - *chip.nudgeStart) : 0;
        // Cleared before level and tick are worked out, so an expired or retired nudge loses its
        // ring in this same paint.
        if (age >= float(NudgeSeconds) || Retired(chip)) chip.nudgeStart.reset();
        const bool nudges = chip.nudgeStart.has_value();
        // Rises for 0.4 seconds, stays full until 0.8 and fades until 1.6. At 0.2 it is 0.2 / 0.4
        // = 0.5, at 1.2 it is (1.6 - 1.2) / 0.8 = 0.5 again.
        const float level = nudges ? std::min(Clamp01(age / 0.4f), Clamp01((float(NudgeSeconds) - age) / 0.8f)) : 0;
        // Two pretended presses of 0.15 seconds each. With reduced motion they are left out and
        // the ring alone nudges, as it does on touch chips, which aren't given the tick.
        const bool tick = nudges && !UiMotion::Reduced() && ((age > 0.25f && age < 0.4f) || (age > 0.65f && age < 0.8f));
        chip.ring->SetEnabled(level > 0.01f);
        if (level > 0.01f) chip.ring->SetColor(Color::White().WithAlpha(LinearBlend::Over(level * 0.85f, 1, NudgeBgLum)));
        if (chip.plate) PaintTouchChip(chip, which);
        else if (which == Ctl::Jump) PaintJump(chip, tick);
        else PaintPrice(chip, tick);
    }
    DimBuy();
}

void TreeControlBar::PaintTouchChip(ChipView& chip, Ctl which) {
    const bool priceOn = which == Ctl::Price && showPrices, flash = Time::Real() - jumpFlashAt < JumpFlashSeconds;
    Color body = priceOn ? TouchPriceOn : TouchChipBody;
    if (which == Ctl::Jump) body = flash ? TouchJumpFlash : TouchJumpBody;
    chip.plate->SetColor(PixelSprites::PlateTint(body));
    chip.label->SetColor(priceOn ? ChipHeld : BarInkStar);
}

void TreeControlBar::PaintJump(ChipView& chip, bool tick) {
    const bool flash = tick || Time::Real() - jumpFlashAt < JumpFlashSeconds;
    chip.mouseRight->SetColor(flash ? Color::White() : SkillTreeNodeView::FrameAffordable);
    for (const auto& mark : chip.ticks) mark->SetEnabled(flash);
}

void TreeControlBar::PaintPrice(ChipView& chip, bool tick) {
    // The key sinks as soon as ctrlDownAt is set, and its word sinks 3 with it. The colours wait
    // until the prices really show.
    const bool down = tick || showPrices || ctrlDownAt;
    chip.key->SetSprite(down ? PixelSprites::KeyCapDown() : PixelSprites::KeyCap());
    chip.key->SetColor(showPrices ? ChipHeld : KeyFace);
    chip.keyLabel->SetColor(showPrices ? KeyInkHeld : KeyInk);
    if (const Vec2 place{0, down ? -3.f : 0.f}; chip.keyLabel->GetNode().AnchoredPosition() != place) chip.keyLabel->GetNode().SetAnchoredPosition(place);
    chip.label->SetColor(showPrices ? ChipHeld : BarInkStar);
}

// During a run nothing is for sale.
void TreeControlBar::DimBuy() {
    // Nothing to do while the state already fits. Otherwise the flag flips and the stored alpha is
    // taken times 0.4 or 1, which brings back the exact first colour when a run is awaited again.
    if (buyDimmed == !window->RunAwaited()) return;
    buyDimmed = !buyDimmed;
    for (const auto& [part, ink] : buyParts) part->SetColor(ink.WithAlpha(ink.a * (buyDimmed ? BuyDimAlpha : 1)));
}

} // namespace Marrowvane
