/*
 * Builds and updates the fixed frame around the skill tree: ground, title bar with its buttons, a
 * tip and a short-lived message. LayOutWindow has to run first, since Refresh and UpdatePeekTip
 * use the nodes it makes. Refresh decides what is visible; LineUp then gives the visible things
 * their places from right to left and answers the width left for the title, which
 * TreeRetrace::FitTitle uses. The message stands apart: BuildToast makes it, Toast fills it and
 * starts its clock, and FadeToast works out its opacity from that clock.
 */
#include "ascension/tree/TreeHeader.h"

#include "engine/canvas/Layout.h"
#include "ascension/tree/TreeOpenButton.h"
#include "ascension/tree/TreeRetrace.h"
#include "ascension/tree/TreeTouch.h"
#include "audio/AudioPool.h"
#include "effects/art/TreeNodeIcons.h"
#include "hud/KitchenStripController.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiSprites.h"
#include "progression/TranscendSystem.h"
#include "relics/RelicCollectionWindow.h"
#include "text/Hearing.h"
#include "text/Loc.h"
#include "transcend/TranscendCeremony.h"

namespace Marrowvane {

namespace {

constexpr Color TitleInk{1, 0.95f, 0.85f}, CloseColor{0.8f, 0.24f, 0.2f}, CodexColor{0.8f, 0.58f, 0.2f}, StartOn{0.95f, 0.6f, 0.2f},
    StartOff{0.55f, 0.55f, 0.57f}, PeekBody{0.11f, 0.11f, 0.13f}, JamChipFallback{0.2f, 0.23f, 0.25f}, ToastPlate{0.07f, 0.055f, 0.05f, 0.96f},
    ToastInk{1, 0.9f, 0.5f}, GridInk{0.55f, 0.75f, 0.75f, 0.035f};
// The row's items at the panel's right end, and those around its middle, as far as they have their own places.
constexpr float TitleLeft = 36, TitleWidth = 720, LeastTitle = 240, Gap = 18, ItemSize = 78, StartRight = 176, RoomyWidth = 1744, CodexRight = 494;
constexpr float RightClear = 80;  // for the game's pause button
constexpr float ButtonWidth = 210, WordAside = 18, WideButtonsFrom = 1300;
constexpr float JamRight = 135, PeekRight = 234, RetraceRight = -153;
constexpr double PeekTipDwell = 0.12, ToastFade = 1.6;

Image* ImageOf(Button& button) {
    // The target counts only if it is an Image. Otherwise the button's own Image is taken, which
    // may be null, so callers check.
    Graphic* target = button.target;
    return target && target->Is<Image>() ? static_cast<Image*>(target) : button.GetNode().Get<Image>();
}

} // namespace

void TreeHeader::PutIntoBar(Node& node, Vec2 size) {
    // Anchored to the panel's top right corner by the right edge at half height. An x of -80 thus
    // puts the right edge 80 units inside the panel, and LineUp can reckon with right edges alone.
    node.SetAnchor({1, 1});
    node.SetPivot({1, 0.5f});
    node.SetSizeDelta(size);
}

// Long words get a wider button where there is room, and smaller letters elsewhere.
void TreeHeader::FitButtons() {
    const bool roomy = window->panelRoot->Size().x >= WideButtonsFrom;
    for (Node* node : {codexButton.Get(), window->retrace->Button()}) {
        Label* word = node ? node->InChildren<Label>(true) : nullptr;
        if (!word) continue;
        // An earlier call may have left smaller letters, so the heading size comes back before the
        // width is measured.
        UiFonts::Apply(word, TextRole::Heading);
        const float wanted = UiMotion::SnapUp(word->PreferredWidth() + 2 * WordAside);
        // A word 200 wide wants at least 236 and gets it on a panel of 1300 or more. A narrower
        // panel keeps 210, and FitLine then has to bring the letters into 183.
        node->SetSize(Node::Axis::Horizontal, roomy ? std::max(ButtonWidth, wanted) : ButtonWidth);
        UiKit::FitLine(word, node->Size().x - 1.5f * WordAside, {TextRole::Body, TextRole::Small});
    }
}

// From the right, each at its own place. On narrow windows it moves aside for those before it, and leaves those behind it
// their room.
float TreeHeader::LineUp() {
    const float width = window->panelRoot->Size().x, middle = width / 2;
    const auto node = [](const auto& part) { return part ? &part->GetNode() : nullptr; };
    // The order counts, as each item is bounded by the one before it. Refresh shows either start
    // or close, and RefreshRetraceButton either the button or its switch, so the last two can
    // share one place.
    const struct { Node* node; float right; } items[] = {
        {node(window->ascendButton), width - Clamp(width - RoomyWidth, RightClear, StartRight)}, {node(window->closeButton), width - RightClear}, {codexButton, width - CodexRight},
        {node(peekButton), middle + PeekRight}, {jamPlate, middle + JamRight}, {window->retrace->Button(), middle + RetraceRight}, {window->retrace->Switch(), middle + RetraceRight},
    };
    const auto shown = [](const auto& item) { return item.node && item.node->ActiveSelf(); };
    // free is the furthest right the next item may reach. needed is the least its right edge must
    // be if it, everything still to come and the title are to fit.
    float free = width - RightClear, needed = TitleLeft + LeastTitle;
    for (const auto& item : items)
        if (shown(item)) needed += Gap + item.node->Size().x;
    if (needed > free) needed -= LeastTitle;  // there is no room for the title
    for (const auto& item : items) {
        if (!shown(item)) continue;
        // At a width of 1000 with close (78), codex (210), peek (78) and jam (270), needed is 984,
        // more than the 920 free, so the title's 240 go and 744 remain. Close ends at 920. Codex
        // has its place at 506 but moves to 648, which leaves just enough for peek and jam: they
        // go from 734 and 635 to 420 and 324, and the title gets 0.
        const float right = std::min(std::max(item.right, needed), free), own = Gap + item.node->Size().x;
        item.node->SetAnchoredPosition({UiMotion::Snap(right - width), -Height / 2});
        free = right - own;
        needed -= own;
    }
    // Falls below 0 where the items alone are too wide, so FitTitle clamps it.
    return std::min(free - TitleLeft, TitleWidth);
}

Button* TreeHeader::MakeButton(Node* parent, std::string name, Color color, std::string_view label) {
    Image* plate = UiKit::MakePlate(parent, std::move(name), PixelSprites::Plate(), color);
    plate->takesPointers = true;
    auto* button = plate->GetNode().Add<Button>();
    button->target = plate;
    // An empty label makes no text at all and leaves the plate to a picture, as with the peek
    // button.
    if (!label.empty()) UiKit::MakeText(&plate->GetNode(), label, TextRole::Heading, TextAnchor::MiddleCenter, ButtonInk)->GetNode().Stretch(0, 3, 0, 0);
    PressFeel::Attach(&plate->GetNode());
    return button;
}

void TreeHeader::LayOutWindow() {
    // The ground comes first because the other layers lie above it. FitButtons comes last because
    // it measures the codex and retrace buttons built in between.
    BuildGround();
    BuildBar();
    BuildJamChip();
    BuildCodexButton();
    window->retrace->BuildRetraceButton();
    BuildPeekButton();
    StyleStartButton();
    StyleCloseButton();
    window->hudButton->StyleOpenButton();
    FitButtons();
}

// The panel takes the clicks that were meant for the field.
void TreeHeader::BuildGround() {
    Node* panel = window->panelRoot;
    auto* ground = panel->GetOrAdd<Image>();
    ground->SetSprite(nullptr);
    ground->SetColor(Backdrop);
    Image* grid = UiKit::MakeImage(panel, "Grid", PixelSprites::GridDot(), GridInk);
    grid->SetType(Image::Type::Tiled);
    grid->GetNode().Stretch();
    grid->GetNode().MoveToBack();
    window->viewport->Stretch(0, BarBand, 0, Height);
    // Just above the grid, which was moved to the very back: the tree covers the dots, and the
    // bars added later cover the tree.
    window->viewport->SetSiblingIndex(1);
    window->viewport->GetOrAdd<RectClip>();
}

void TreeHeader::BuildBar() {
    Node* panel = window->panelRoot;
    barBand = &UiKit::MakeImage(panel, "BarBand", nullptr, Backdrop)->GetNode();
    barBand->SetAnchors({0, 0}, {1, 0});
    barBand->SetPivot({0.5f, 0});
    barBand->SetSizeDelta({0, BarBand});
    barBand->SetAnchoredPosition({});
    if (window->touch) window->touch->BuildTouchBands();

    Image* bar = UiKit::MakeImage(panel, "HeaderBar", nullptr, HeaderFallback);
    UiSprites::Paint(bar, UiSprites::SkinPanel(), PixelSprites::PlateFlat(), HeaderFallback);
    headerBar = &bar->GetNode();
    headerBar->SetAnchors({0, 1}, {1, 1});
    headerBar->SetPivot({0.5f, 1});
    // The bar reaches 9 units past the panel on the left, right and top, so of its edges just the
    // lower one lies inside, Height below the top.
    headerBar->SetOffsetMin({-9, -Height});
    headerBar->SetOffsetMax({9, 9});

    Label* title = window->titleText;
    if (!title) return;
    UiFonts::Apply(title, TextRole::Title);
    title->SetAnchor(TextAnchor::MiddleLeft);
    title->SetColor(TitleInk);
    title->SetWrap(false);
    title->takesPointers = false;
    Node& node = title->GetNode();
    node.SetAnchor({0, 1});
    node.SetPivot({0, 0.5f});
    node.SetSizeDelta({TitleWidth, UiFonts::LineHeight(TextRole::Title)});
    node.SetAnchoredPosition({TitleLeft, -Height / 2});
    // The bar was added after the title and would cover it, so the title comes forward again.
    node.MoveToFront();
}

void TreeHeader::BuildJamChip() {
    Image* chip = UiKit::MakeImage(window->panelRoot, "JamChip", nullptr, JamChipFallback);
    UiSprites::Paint(chip, UiSprites::SkinPanelInset(), PixelSprites::Inset(), JamChipFallback);
    jamPlate = &chip->GetNode();
    PutIntoBar(*jamPlate, {270, 84});
    auto* row = jamPlate->Add<LinearLayout>();
    row->direction = LinearLayout::Direction::Row;
    row->align = TextAnchor::MiddleCenter;
    row->spacing = 9;
    // The row leaves heights alone, so the jar keeps its 48 and the label its line height.
    row->controlHeight = false;
    Image* jar = UiKit::MakeImage(jamPlate, "Jar", TreeNodeIcons::JamJar(), Color::White());
    jar->SetKeepAspect(true);
    jar->GetNode().SetSizeDelta({48, 48});
    auto* size = jar->GetNode().Add<LayoutElement>();
    size->minWidth = size->preferredWidth = 48;
    Label* jam = window->jamText;
    if (!jam) return;
    jam->GetNode().SetParent(jamPlate);
    UiFonts::Apply(jam, TextRole::Heading);
    jam->SetAnchor(TextAnchor::MiddleLeft);
    jam->SetColor(KitchenStripController::JamColor);
    jam->SetWrap(false);
    jam->takesPointers = false;
    jam->GetNode().SetSizeDelta({0, UiFonts::LineHeight(TextRole::Heading)});
}

void TreeHeader::BuildCodexButton() {
    Button* button = MakeButton(window->panelRoot, "RelicCodexButton", CodexColor, Loc::T("tree.codex"));
    button->OnClick.Add(this, [] { if (RelicCollectionWindow::Instance) RelicCollectionWindow::Instance->Open(-1); });
    codexButton = &button->GetNode();
    PutIntoBar(*codexButton, {ButtonWidth, ItemSize});
    codexButton->SetActive(false);
}

void TreeHeader::BuildPeekButton() {
    peekButton = MakeButton(window->panelRoot, "TranscendPeekButton", PixelSprites::PlateTint(PeekBody), {});
    peekButton->OnClick.Add(this, &TreeHeader::OnPeekClicked);
    Node& node = peekButton->GetNode();
    PutIntoBar(node, {ItemSize, ItemSize});
    UiKit::Hang(UiKit::MakeImage(&node, "Star", TreeNodeIcons::Get(TreeNodeIcons::Glyph::Star), Color::White())->GetNode(), {0.5f, 1}, {0, -12}, {48, 48});
    PressFeel::Attach(&node);
    node.SetActive(false);

    peekTip = &UiKit::MakePlate(window->panelRoot, "TranscendPeekTip", PixelSprites::PlateFlat(), UiKit::TipPlate)->GetNode();
    // The same anchor as the peek button's, so UpdatePeekTip gets the tip's position from the
    // button's by plain subtraction.
    peekTip->SetAnchor({1, 1});
    peekTip->SetPivot({0.5f, 1});
    peekTipText = UiKit::MakeText(peekTip, "", TextRole::Body, TextAnchor::MiddleCenter, Color::White());
    peekTipText->GetNode().Stretch();
    peekTip->SetActive(false);
}

void TreeHeader::OnPeekClicked() {
    if (!TranscendCeremony::OpenPeek()) return;
    peekTip->SetActive(false);
    if (AudioPool::Instance) AudioPool::Instance->PlayWindowOpen();
}

void TreeHeader::UpdatePeekTip() {
    const double now = Time::Real();
    // Leaving the button, hiding it or a running ceremony resets the clock, so a new hover waits
    // the full dwell again.
    if (!peekButton->Hovered() || !peekButton->GetNode().Active() || TranscendCeremony::Active()) peekHoverSince.reset();
    else if (!peekHoverSince) peekHoverSince = now;
    const bool shown = peekHoverSince && now - *peekHoverSince >= PeekTipDwell;
    if (shown && !peekTip->ActiveSelf()) {
        peekTipText->SetText(Loc::T("tree.peek"));
        peekTip->SetSizeDelta({UiMotion::SnapUp(peekTipText->PreferredWidth() + 36), UiMotion::SnapUp(UiFonts::LineHeight(TextRole::Body) + 24)});
        const Node& star = peekButton->GetNode();
        // The button hangs by its right edge at half height, the tip by the middle of its top. For
        // a button of 78 at (-726, -75) the tip goes to (-765, -120), centred and 6 units below
        // it.
        peekTip->SetAnchoredPosition(star.AnchoredPosition() - Vec2{star.Size().x / 2, star.Size().y / 2 + 6});
        peekTip->MoveToFront();
    }
    peekTip->SetActive(shown);
}

void TreeHeader::StyleStartButton() {
    Button* start = window->ascendButton;
    if (!start) return;
    PutIntoBar(start->GetNode(), {300, 102});
    // White when disabled too: how the button looks when off is left to PaintToggle in Refresh.
    start->tints.normal = start->tints.selected = start->tints.disabled = Color::White();
    if (Label* label = window->ascendButtonText) {
        UiFonts::Apply(label, TextRole::Heading);
        label->SetText(Loc::T("tree.ascend.start"));
        label->SetAnchor(TextAnchor::MiddleCenter);
        label->SetColor(ButtonInk);
        label->SetWrap(false);
        label->takesPointers = false;
        label->GetNode().Stretch(6, 9, 6, 0);
    }
    start->GetNode().MoveToFront();
    PressFeel::Attach(&start->GetNode());
}

void TreeHeader::StyleCloseButton() {
    Button* close = window->closeButton;
    if (!close) return;
    Node& node = close->GetNode();
    PutIntoBar(node, {ItemSize, ItemSize});
    if (Image* image = ImageOf(*close)) UiSprites::Paint(image, nullptr, PixelSprites::Plate(), CloseColor);
    for (Label* text : node.AllInChildren<Label>(true)) text->SetEnabled(false);
    UiKit::MakeImage(&node, "Cross", PixelSprites::Cross(), Color::White())->GetNode().SetSizeDelta({42, 42});
    node.MoveToFront();
    PressFeel::Attach(&node);
}

void TreeHeader::Refresh() {
    // Awaiting a run shows start and hides close, otherwise the reverse. Nothing is moved here:
    // the places follow when FitTitle next calls LineUp.
    const bool awaited = window->RunAwaited();
    if (Button* start = window->ascendButton) {
        start->GetNode().SetActive(awaited);
        if (Image* image = ImageOf(*start)) UiSprites::PaintToggle(image, awaited, StartOn, StartOff);
    }
    if (window->closeButton) window->closeButton->GetNode().SetActive(!awaited);
    if (window->titleText) window->titleText->SetText(Loc::T(awaited ? "tree.title" : "tree.title_preview"));
    codexButton->SetActive(RelicCollectionWindow::Available() && RelicCollectionWindow::Instance);
    peekButton->GetNode().SetActive(TranscendSystem::Count() > 0);
}

// --- The toast ---

void TreeHeader::BuildToast() {
    toast = &UiKit::MakePlate(window->panelRoot, "Toast", PixelSprites::PlateFlat(), ToastPlate)->GetNode();
    UiKit::Hang(*toast, {0.5f, 0}, {0, 99}, {});
    auto* row = toast->Add<LinearLayout>();
    row->direction = LinearLayout::Direction::Row;
    row->padding = {24, 24, 12, 12};
    auto* fit = toast->Add<FitToContent>();
    fit->width = fit->height = true;
    toastGroup = toast->Add<CanvasGroup>();
    toastGroup->SetAlpha(0);
    // The toast stays active when it is invisible, so it has to let pointers through to the tree.
    toastGroup->blocksPointers = toastGroup->interactable = false;
    toastText = UiKit::MakeText(toast, "", TextRole::Body, TextAnchor::MiddleCenter, ToastInk);
}

void TreeHeader::Toast(std::string_view message) {
    if (!toastText) return;
    toastText->SetText(message);
    // A new message replaces the old one and gets its full time, even in the middle of a fade.
    toastStart = Time::Real();
}

void TreeHeader::FadeToast() {
    if (!toastGroup) return;
    // The toast stays opaque for the reading time of its words, then fades over 1.6 seconds,
    // slowly at first: halfway through, 1 - 0.5 * 0.5 leaves 0.75. Before the first message
    // toastStart lies long ago, so the group stays at 0.
    const double read = double(Hearing::Seconds(toastText->GetText()));
    const float t = Time::Share(Time::Real(), toastStart + read, ToastFade);
    toastGroup->SetAlpha(1 - t * t);
}

} // namespace Marrowvane
