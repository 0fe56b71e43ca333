/*
 * Shows the button that opens the tree in a slot of a column, slides it in, and keeps its jam
 * count, tip and badge current. SetUpOpenSlot comes first, as it finds the slot's full height, on
 * which the slide and the press area depend. UpdateOpenButton is the step for a frame: it compares
 * the wallet with openButtonShown, moves the spring that sets the slot's height, then refreshes
 * counter, tip and badge. The badge is counted again only when the jam an ascension would give
 * differs or the tree has changed.
 */
#include "ascension/tree/TreeOpenButton.h"

#include "kit/UiMotion.h"
#include "ascension/tree/TreeHeader.h"
#include "audio/AudioPool.h"
#include "effects/art/TreeNodeIcons.h"
#include "hud/HudTip.h"
#include "hud/KitchenStripController.h"
#include "kit/CounterText.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "kit/UiSprites.h"
#include "platform/Platform.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "text/Loc.h"

namespace Marrowvane {

namespace {
constexpr float BadgeHeight = 45;  // digits of 11 texels, with one free above and below them
constexpr Color BadgeRed{0.95f, 0.25f, 0.2f}, JamPlateFallback{0.16f, 0.19f, 0.2f};
}

// The slot shrinks over the button, which stands on its lower edge.
void TreeOpenButton::SetUpOpenSlot() {
    Button* button = window->openButton;
    Node* slot = button ? button->GetNode().Parent() : nullptr;
    if (!slot || !slot->HasRect()) return;
    openButtonShown = button->GetNode().ActiveSelf();
    openSlot = slot;
    openSlotLayout = slot->GetOrAdd<LayoutElement>();
    // A height already set in the layout wins over the default of 60.
    if (openSlotLayout->preferredHeight > 0) openSlotFull = openSlotLayout->preferredHeight;
    if (const auto* column = slot->Parent() ? slot->Parent()->Get<LinearLayout>() : nullptr) spacing = column->spacing;
    openSlotMask = slot->GetOrAdd<RectClip>();
    openSlotMask->SetEnabled(false);
    Node& node = button->GetNode();
    // Tied to the slot's lower edge with a height of its own, so a smaller slot cuts the button
    // off at the top instead of squashing it.
    node.SetAnchors({0, 0}, {1, 0});
    node.SetPivot({0.5f, 0});
    node.SetSizeDelta({0, openSlotFull});
    node.SetAnchoredPosition({});
    // Starts at its end position, so nothing slides during setup.
    openSlotOpen = UiSpring(SpringPreset::Glide, openButtonShown ? OpenSlotTotal() : 0);
    StepOpenSlot();
    if (window->skillTree) window->skillTree->OnTreeChanged.Add(this, [this] { countedJam = -1; });
}

float TreeOpenButton::OpenSlotTotal() const { return openSlotFull + spacing; }

// The slot takes its spacing with it when it goes.
void TreeOpenButton::StepOpenSlot() {
    if (!openSlot) return;
    const float height = UiMotion::Snap(openSlotOpen.Step(UiMotion::FrameStep()));
    // Clipping is needed just while the slot is smaller than the button.
    if (openSlotOpen.Resting()) openSlotMask->SetEnabled(false);
    // An unchanged height spares the column a new layout. The initial -1 lets the first call
    // through.
    if (height == openSlotApplied) return;
    openSlotApplied = height;
    // The spring's value covers the slot and the column's spacing together. With 60 and 12 it runs
    // to 72; at 30 the slot is 18 high and the spacing adds 12. Below 12 the slot is switched off,
    // which takes its spacing away too. The test against 0 matters when the spacing is 0.
    openSlot->SetActive(height >= spacing && height > 0);
    openSlotLayout->minHeight = openSlotLayout->preferredHeight = std::max(0.f, height - spacing);
    openSlotLayout->Changed();
}

void TreeOpenButton::StyleOpenButton() {
    Button* button = window->openButton;
    if (!button) return;
    Node& node = button->GetNode();
    FitOpenPress();
    if (auto* plate = node.Get<Image>()) UiSprites::Paint(plate, UiSprites::SkinPanelInset(), PixelSprites::Inset(), JamPlateFallback);
    button->tinted = true;
    button->tints.normal = button->tints.highlighted = button->tints.selected = Color::White();
    button->tints.pressed = {0.85f, 0.85f, 0.85f};

    Node* jar = Node::CreateRect("Jar", &node);
    UiKit::Hang(*jar, {0, 0.5f}, {12, 0}, {48, 48});
    PixelIcon::Fit(jar, TreeNodeIcons::JamJar(), 3);

    if (auto* text = node.InChildren<Label>(true)) {
        UiFonts::Apply(text, TextRole::Heading);
        text->SetColor(KitchenStripController::JamColor);
        text->SetAnchor(TextAnchor::UpperLeft);
        text->SetWrap(false);
        text->takesPointers = false;
        Node& line = text->GetNode();
        line.SetAnchors({0, 1}, {1, 1});
        line.SetPivot({0, 0.5f});
        // The jar takes 12 to 60 from the left, so the number begins at 60. The 78 on the right
        // are left to the badge.
        line.SetOffsetMin({60, -12 - UiFonts::LineHeight(TextRole::Heading)});
        line.SetOffsetMax({-78, -12});
        hudJam = line.GetOrAdd<CounterText>();
        if (!hudJam->Known()) text->SetText("");
    }
    PressFeel::Attach(&node);
}

void TreeOpenButton::FitOpenPress() {
    Button* button = window->openButton;
    Graphic* plate = button ? button->GetNode().Get<Image>() : nullptr;
    if (!plate || !Platform::IsMobile()) return;
    // If 10 mm come to 90 units and the slot has 60, the negative padding adds 30 to the press
    // area.
    plate->hitPadding.w = -std::max(0.f, UiScale::MmCanvas(10) - std::max(openSlotFull, 60.f));
}

// --- A frame ---

void TreeOpenButton::UpdateOpenButton() {
    const AscensionSystem* wallet = window->ascension;
    if (!window->openButton || !wallet) return;
    // Once the wallet is experienced, the button stays even with no jam left.
    const bool shown = wallet->Jam() > 0 || wallet->Experienced() || wallet->AwaitingReentry();
    // Before StepOpenSlot, so that the spring has its new target in this same frame.
    if (shown != openButtonShown) Appear(shown);
    StepOpenSlot();
    if (!openButtonShown) return;
    if (hudJam) {
        // The exchange stands first, so the flag is used up even while restoring.
        if (std::exchange(hudJamJump, false) || wallet->Restoring()) hudJam->Jump(double(wallet->Jam()));
        else hudJam->Set(double(wallet->Jam()));
    }
    UpdateTip();
    UpdateBadge();
}

// In play it slides in and counts up from nothing; at the start of a scene it is simply there.
void TreeOpenButton::Appear(bool shown) {
    openButtonShown = shown;
    window->openButton->GetNode().SetActive(shown);
    // Without a slide the flag stays set, and the next update shows the true amount at once. With
    // a slide the counter starts at 0 and Set counts it up.
    hudJamJump = true;
    openSlotOpen.Target = shown ? OpenSlotTotal() : 0;
    if (!shown || Time::SinceSceneLoad() <= 1 || window->ascension->Restoring()) return openSlotOpen.SnapToTarget();
    if (openSlotMask) openSlotMask->SetEnabled(true);
    if (hudJam) hudJam->Jump(0);
    hudJamJump = false;
    if (AudioPool::Instance) AudioPool::Instance->PlayJar();
}

void TreeOpenButton::UpdateTip() {
    Node* button = &window->openButton->GetNode();
    const bool hovered = window->openButton->Hovered() && !window->PreviewLocked();
    if (!hovered && HudTip::IsShowing(this)) HudTip::Hide(this);
    if (hovered || HudTip::IsShowing(this)) {  // what a finger has opened stays, and tells how things stand
        std::string body = Loc::T("tree.hud_tip");
        if (openBadgeCount > 0) body += "\n" + Loc::F("tree.hud_tip.count", openBadgeCount);
        if (openBadgeCount > 0 && openBadgeKey) body += "\n" + Loc::T("tree.hud_tip.goal");
        HudTip::Show(this, button, HudTip::Side::Left, {}, body, openSlot ? openSlot->Parent() : button);
    }
}

bool TreeOpenButton::NextKeyAffordable() const {
    const SkillTreeSystem* tree = window->skillTree;
    const TreeNodeDef* key = tree ? tree->NextKeyNode() : nullptr;
    // Measured by JamIfAscendNow, not by the jam in hand. A key node that is still locked doesn't
    // count.
    return key && window->ascension && tree->IsUnlocked(key) && window->ascension->JamIfAscendNow() >= tree->GetCost(key);
}

int TreeOpenButton::AffordableNodeCount() const {
    return window->skillTree && window->ascension ? window->skillTree->AffordableNodeCount(window->ascension->JamIfAscendNow()) : 0;
}

void TreeOpenButton::UpdateBadge() {
    const std::int64_t jam = window->ascension->JamIfAscendNow();
    if (jam == countedJam) return;
    countedJam = jam;
    if (!openBadge) BuildOpenBadge();
    const int count = AffordableNodeCount();
    const bool key = NextKeyAffordable();
    // The initial -1 makes the first call write even a 0. One digit makes the badge 45 wide, two
    // make it 72.
    if (count != openBadgeCount) {
        openBadgeCount = count;
        openBadge->SetActive(count > 0);
        const std::string digits = std::to_string(count);
        openBadgeText->SetText(digits);
        openBadge->SetSizeDelta({27 * float(digits.size()) + 18, BadgeHeight});
    }
    if (key != openBadgeKey) {
        openBadgeKey = key;
        openBadgeImage->SetColor(key ? UiKit::EffectInk : BadgeRed);
        openBadgeText->SetColor(key ? TreeHeader::ButtonInk : Color::White());
    }
}

void TreeOpenButton::BuildOpenBadge() {
    Node& button = window->openButton->GetNode();
    openBadgeImage = UiKit::MakePlate(&button, "Badge", PixelSprites::Pill(), BadgeRed);
    openBadge = &openBadgeImage->GetNode();
    UiKit::Hang(*openBadge, {1, 0.5f}, {-9, UiMotion::Texel / 2}, {45, BadgeHeight});
    openBadgeText = UiKit::MakeText(openBadge, "", TextRole::Heading, TextAnchor::MiddleCenter, Color::White());
    UiFonts::ApplyFor(openBadgeText, TextRole::Heading, "en");  // whose 5 is no S
    openBadgeText->GetNode().SetSizeDelta({200, UiFonts::LineHeight(TextRole::Heading)});
    openBadgeText->GetNode().SetAnchoredPosition({UiMotion::Texel, -UiMotion::Texel / 2});
    openBadge->SetActive(false);
    PressFeel::Attach(&button);
}

} // namespace Marrowvane
