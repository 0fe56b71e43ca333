/*
 * Shows the relic window over the game and moves between its two pages, the codex and the ticket
 * machine. Open builds the nodes on first use, pauses game time, subscribes to the relic system,
 * fits the panel to the screen and then selects a page; Close undoes the pause and the
 * subscription and hides the nodes, which are kept for the next time. Changes in the relic system
 * arrive at Refresh, which hands them on to both pages. The opening motion is worked out from the
 * real time since opening, so Update only has to repeat it until it has settled.
 */
#include "relics/RelicCollectionWindow.h"

#include "engine/canvas/Controls.h"
#include "engine/core/Ease.h"
#include "audio/AudioPool.h"
#include "garden/ShelfMachine.h"
#include "kit/PixelSprites.h"
#include "kit/Reading.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "platform/FieldExit.h"
#include "platform/Platform.h"
#include "platform/TimeDirector.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "relics/CodexPage.h"
#include "relics/GachaPage.h"
#include "relics/RelicCard.h"
#include "relics/RelicPlaces.h"
#include "text/Loc.h"

namespace Marrowvane {
namespace {

constexpr double IntroSeconds = 0.22;
constexpr float Margin = 24, CloseSize = 51, PressMm = 8, CodexDrop = 66, SmallestScale = 0.92f;
constexpr Color CountInk{1, 0.82f, 0.35f}, MessageInk{0.85f, 0.8f, 0.7f}, CloseInk{1, 0.95f, 0.88f}, RuleInk{1, 1, 1, 0.1f};

} // namespace

bool RelicCollectionWindow::Available() {
    return (SkillTreeSystem::Instance && SkillTreeSystem::Instance->GardenUnlockedCached())
        || (RelicSystem::Instance && RelicSystem::Instance->TotalOwned() > 0);
}

void RelicCollectionWindow::Created() {
    Instance = this;
    UiScale::InsetsChanged.Add(this, &RelicCollectionWindow::OnScreenChanged);
    UiScale::Resized.Add(this, &RelicCollectionWindow::OnScreenChanged);
    ShelfMachine::Tapped.Add(this, &RelicCollectionWindow::OpenGacha);
}

// A window destroyed while open would otherwise leave the game paused. The open flag is static and
// outlives the window, so it is cleared here, but only if no newer window has taken over Instance.
void RelicCollectionWindow::Destroyed() {
    TimeDirector::Resume(this);
    if (Instance == this) isOpen = false;
}

// --- Building ---

void RelicCollectionWindow::Build() {
    // Runs once. A failure is remembered too, so the warning is logged a single time and later
    // calls of Open give up quietly.
    if (root || buildFailed) return;
    canvas = UiKit::FindMainCanvas();
    buildFailed = !canvas;
    if (buildFailed) {
        Log::Warning("[RelicCollectionWindow] 메인 Canvas를 못 찾아 도감을 만들 수 없다.");
        return;
    }
    root = &UiKit::MakeDim(&canvas->GetNode(), "RelicCollectionPopup", 0.8f, [this] { Close(); })->GetNode();
    UiKit::RaiseWindow(*root);  // above the jam tree, which opens it too
    group = root->Add<CanvasGroup>();
    Image* plate = UiKit::MakePlate(root, "Panel", PixelSprites::PlateFlat(), UiKit::PanelColor);
    plate->takesPointers = true;
    panel = &plate->GetNode();
    panel->SetSizeDelta(RelicPlaces::PanelSize);
    panel->Add<Button>();  // a press on it doesn't close the window
    BuildHeader();

    const Vec2 size = RelicPlaces::PanelSize;
    codex = RelicPlaces::Area(panel, "CollectionPage", 0, CodexDrop, size.x, size.y)->Add<CodexPage>();
    gacha = RelicPlaces::Area(panel, "GachaPage", 0, 0, size.x, size.y)->Add<GachaPage>();
    BuildTabs();
    // Fit sets RelicCard::WindowScale, so it has to come before the pages build their cards.
    Fit();  // the cards ask how large they will be seen
    codex->Build(RelicSystem::Instance);
    gacha->Build(panel, [this] { Refresh(); });
    PrewarmGlyphs();
    root->SetActive(false);
}

void RelicCollectionWindow::BuildHeader() {
    const auto line = [this](TextRole role, Color ink, float x, float y, float w, float h) {
        Label* label = UiKit::MakeText(panel, "", role, TextAnchor::MiddleLeft, ink);
        RelicPlaces::Put(label, x, y, w, h);
        return label;
    };
    // The title has 204 units. If it is wider it drops to the Heading letters and is measured
    // again, and what still sticks out moves the count and the message to the right: a remaining
    // width of 230 shifts both by 26, snapped up. The message loses that much width, since its
    // right end stays 18 before the close button.
    constexpr float titleWidth = 204, closeX = RelicPlaces::PanelSize.x - Margin - CloseSize;
    Label* title = line(TextRole::Title, RelicPlaces::TitleInk, 30, 12, titleWidth, 60);
    title->SetText(Loc::T("relic.title"));
    if (title->PreferredWidth() > titleWidth) UiFonts::Apply(title, TextRole::Heading);
    // A long title pushes aside what follows it.
    const float countX = 249 + UiMotion::SnapUp(std::max(0.f, title->PreferredWidth() - titleWidth)), messageX = countX + 126;
    count = line(TextRole::Heading, CountInk, countX, 12, 120, 60);
    message = line(TextRole::Small, MessageInk, messageX, 3, closeX - 18 - messageX, 78);
    message->SetWrap(true);

    Image* close = UiKit::MakePlate(panel, "Close", PixelSprites::Plate(), PixelSprites::PlateTint({0.4f, 0.27f, 0.26f}));
    RelicPlaces::Put(close, closeX, 16, CloseSize, CloseSize);
    close->takesPointers = true;
    UiKit::MakeImage(&close->GetNode(), "Icon", PixelSprites::Cross(), CloseInk)->GetNode().SetSizeDelta({21, 21});
    auto* button = close->GetNode().Add<Button>();
    button->target = close;
    button->tinted = true;
    // The press is checked against the time of opening first, so a tap that was meant for what lay
    // there before can be ignored.
    button->OnClick.Add(this, [this] { if (Reading::Stood(openedAt)) Close(); });
    UiKit::PressAtLeast(close, {CloseSize, CloseSize}, PressMm);
    PressFeel::Attach(&close->GetNode());
    RelicPlaces::Block(panel, RuleInk, Margin, 84, RelicPlaces::PanelSize.x - 2 * Margin, 3);
}

void RelicCollectionWindow::BuildTabs() {
    constexpr Vec2 size{192, 51};
    // Index 0 is the collection and 1 the machine, here as in SelectTab. The plates start at 24
    // and 228, which leaves 12 between them. The click handler copies i, because the loop variable
    // is gone by the time of a click.
    for (int i = 0; i < 2; ++i) {
        Tab& tab = tabs[std::size_t(i)];
        tab.plate = UiKit::MakePlate(panel, i ? "GachaTab" : "CollectionTab", PixelSprites::Plate(), Color::White());
        tab.plate->takesPointers = true;
        Node& node = tab.plate->GetNode();
        RelicPlaces::Put(node, Margin + 204 * float(i), 93, size.x, size.y);
        tab.label = UiKit::MakeText(&node, Loc::T(i ? "relic.tab.gacha" : "relic.tab.collection"), TextRole::Label,
                                    TextAnchor::MiddleCenter, RelicPlaces::TitleInk);
        tab.label->GetNode().Stretch();
        auto* button = node.Add<Button>();
        button->target = tab.plate;
        button->tinted = true;
        button->OnClick.Add(this, [this, i] { SelectTab(i == 1); });
        UiKit::PressAtLeast(tab.plate, size, PressMm);
        PressFeel::Attach(&node);
    }
}

// Collects the texts the pages can show and has their glyphs prepared at the canvas's scale, so
// that they needn't be made while the player looks on. Digits and signs are added by hand, because
// numbers are put into the texts later. Needs the canvas that Build has found.
void RelicCollectionWindow::PrewarmGlyphs() const {
    const RelicSystem* relics = RelicSystem::Instance;
    if (!relics) return;
    std::vector<std::string> texts = Loc::TextsWithPrefix("relic.");
    texts.push_back("0123456789 +-×%./·=→—()?!◆“”:");
    for (int i = 0; i < RelicRarityCount; ++i) texts.push_back(RelicSystem::RarityName(RelicRarity(i)));
    for (const RelicDef& relic : relics->Defs()) texts.insert(texts.end(), {relic.Name(), relic.Flavor(), relics->EffectText(&relic, 0)});
    constexpr TextRole roles[] = {TextRole::Heading, TextRole::Body, TextRole::Label, TextRole::Small, TextRole::Caption};
    UiFonts::Prewarm(texts, canvas->ScaleFactor(), roles);
}

// --- Open and closed ---

void RelicCollectionWindow::Open(int relic) {
    // Nothing opens once the player is leaving the field. Callers can't rely on the window being
    // open afterwards, and OpenGacha checks for it.
    if (FieldExit::UnderWay()) return;
    Build();
    if (!root) return;
    // Only for a window that was closed. If it is already open, a second call brings it to the
    // front and selects the relic, without another sound, pause or start of the motion.
    if (!isOpen) {
        isOpen = true;
        root->SetActive(true);
        if (AudioPool::Instance) AudioPool::Instance->PlayWindowOpen();
        TimeDirector::Pause(this);
        openedAt = Time::Real();
        Listen(RelicSystem::Instance);
    }
    root->MoveToFront();
    Fit();
    SwingIn();
    codex->Select(relic);
    // Does nothing while the machine is busy, so a call during a pull leaves the machine's page in
    // view.
    SelectTab(false);
    // The subscription reports only later changes, so the present state has to be fetched once.
    Refresh();
}

void RelicCollectionWindow::OpenGacha() {
    Open(-1);
    if (isOpen) SelectTab(true);
}

void RelicCollectionWindow::Close() {
    if (!isOpen) return;
    // The flag falls first, so a Refresh that is set off by the steps below returns at once.
    isOpen = false;
    gacha->Leave();
    root->SetActive(false);
    Listen(nullptr);
    TimeDirector::Resume(this);
}

// Leaves the system heard so far before it joins the new one, so Refresh is never subscribed twice
// through here. With null it only leaves.
void RelicCollectionWindow::Listen(RelicSystem* relics) {
    if (heard) heard->OnChanged.Remove(this, &RelicCollectionWindow::Refresh);
    heard = relics;
    if (heard) heard->OnChanged.Add(this, &RelicCollectionWindow::Refresh);
}

void RelicCollectionWindow::SelectTab(bool machine) {
    if (gacha->Busy()) return;
    codex->GetNode().SetActive(!machine);
    gacha->GetNode().SetActive(machine);
    for (int i = 0; i < 2; ++i) {
        // True for the tab whose index matches the page: with machine false that is tab 0, with
        // true tab 1.
        const bool chosen = machine == (i == 1);
        tabs[std::size_t(i)].plate->SetColor(PixelSprites::PlateTint(chosen ? Color{0.48f, 0.32f, 0.2f} : Color{0.21f, 0.18f, 0.18f}));
        tabs[std::size_t(i)].label->SetColor(chosen ? RelicPlaces::TitleInk : RelicPlaces::DimText);
    }
}

void RelicCollectionWindow::Refresh() {
    if (!root || !isOpen) return;
    const RelicSystem* relics = RelicSystem::Instance;
    count->SetText(relics ? fmt::format("{}/{}", relics->DistinctOwned(), relics->Defs().size()) : "");
    // Without a relic system the count is emptied, the error takes the message's place and the
    // pages keep what they last showed.
    message->SetText(relics ? "" : Loc::T("relic.error.no_system"));
    if (!relics) return;
    codex->Refresh(*relics);
    gacha->Refresh(*relics);
}

// --- On the screen ---

// Never larger than designed; on phones between the edges that are free.
void RelicCollectionWindow::Fit() {
    // Insets shrink the room and also move its middle by half their difference: 60 on the left and
    // none on the right put the panel 30 further right.
    Vec2 room = canvas->GetNode().Size(), middle;
    if (Platform::IsMobile()) {
        room -= {UiScale::LeftCanvas() + UiScale::RightCanvas(), UiScale::TopCanvas() + UiScale::BottomCanvas()};
        middle = {UiMotion::Snap((UiScale::LeftCanvas() - UiScale::RightCanvas()) / 2), UiMotion::Snap((UiScale::BottomCanvas() - UiScale::TopCanvas()) / 2)};
    }
    // Keeps 12 free on each side, so a room 24 larger than the panel in both directions gives
    // exactly 1. A room too small for any positive scale falls back to 1 instead of turning the
    // panel over or making it vanish.
    fitScale = std::min({1.f, (room.x - 24) / RelicPlaces::PanelSize.x, (room.y - 24) / RelicPlaces::PanelSize.y});
    fitScale = fitScale > 0 ? UiScale::WholeTexels(fitScale) : 1;
    RelicCard::WindowScale = fitScale;
    for (RelicCard* card : panel->AllInChildren<RelicCard>(true)) card->FitIcon();
    panel->SetAnchoredPosition(middle);
}

void RelicCollectionWindow::OnScreenChanged() {
    // A closed window needs nothing, as Open fits it again. Fit only stores the scale; SwingIn
    // puts it on the panel.
    if (!isOpen || !panel) return;
    Fit();
    SwingIn();
}

void RelicCollectionWindow::Update() {
    if (!isOpen || !panel) return;
    // Real time, because game time stands still under the window.
    gacha->Step(Time::RealDelta());
    // SwingIn ends on exactly these two values, so the comparison stops the work once the motion
    // is over.
    if (group->Alpha() != 1 || panel->LocalScale().x != fitScale) SwingIn();
}

void RelicCollectionWindow::SwingIn() {
    // Elapsed share of the motion, at 1 from the start when motion is switched off. The scale
    // begins at 0.92 of its goal and overshoots it a little before it settles. The alpha rises 2.5
    // times as fast and is full at a share of 0.4, after 0.088 seconds.
    const float open = UiMotion::Off() ? 1 : float((Time::Real() - openedAt) / IntroSeconds);
    panel->SetLocalScale(fitScale * (open >= 1 ? 1 : SmallestScale + (1 - SmallestScale) * Ease::OutBack(std::max(open, 0.f))));
    group->SetAlpha(open >= 1 ? 1 : 2.5f * std::max(open, 0.f));
}

} // namespace Marrowvane
