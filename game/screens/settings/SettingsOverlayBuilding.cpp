// The pause button, and the menu behind it: one list on the desktop, two columns under the thumbs of a phone.
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "effects/NumberPopup.h"
#include "kit/PixelSprites.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "persistence/SaveSlots.h"
#include "persistence/SaveStore.h"
#include "persistence/SaveSystem.h"
#include "platform/AudioMute.h"
#include "platform/Moment.h"
#include "platform/Platform.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidDoors.h"
#include "relics/RelicCollectionWindow.h"
#include "run/AscensionSystem.h"
#include "run/UpgradeSystem.h"
#include "settings/ConfirmButton.h"
#include "settings/MuteIconArt.h"
#include "settings/SettingsOverlay.h"
#include "settings/WindowParts.h"
#include "text/Loc.h"

namespace Marrowvane {
namespace {

constexpr float ButtonSize = 45, ButtonMargin = 15, PauseButtonMm = 10;
constexpr float PanelWidth = 660, SidePadding = 24, ButtonHeight = 60, PrimaryHeight = 72;
constexpr Color PlateColor{0.24f, 0.2f, 0.2f, 0.95f}, Ink{1, 0.95f, 0.85f};

// Of phones.
constexpr float MobilePanelWidth = 900, ColumnWidth = 411, ColumnGap = 30, RowMm = 8, RowMinHeight = 108, GapMm = 2;
constexpr float CellTextInset = 12, MutePlateSide = 57, MuteHitMm = 8;

bool PhoneOverStage() { return Platform::IsMobile() && SettingsOverlay::OverStage(); }

Node* MakeColumn(Node* parent, const char* name, TextAnchor align) {
    LinearLayout* column = WindowParts::Column(parent, name, 0);
    column->align = align;
    WindowParts::Hold(column->GetNode(), ColumnWidth, 0);
    return &column->GetNode();
}

} // namespace

// --- The button ---

void SettingsOverlay::BuildButton() {
    Image* plate = UiKit::MakePlate(&canvas->GetNode(), "SettingsButton", PixelSprites::Plate(), PlateColor);
    plate->takesPointers = true;
    pauseButton = &plate->GetNode();
    NumberPopup::CornerButton = pauseButton;
    UiKit::Hang(*pauseButton, {1, 1}, {}, {ButtonSize, ButtonSize});
    UiKit::MakeImage(pauseButton, "Icon", PixelSprites::Pause(), Ink)->GetNode().SetSizeDelta({27, 27});
    auto* button = pauseButton->Add<Button>();
    button->target = plate;
    button->OnClick.Add(this, [this] { IsOpen() ? Close() : Open(); });
    PressFeel::Attach(pauseButton);
    buttonCanvas = pauseButton->Add<Canvas>();
    buttonCanvas->order = SkillTreeWindow::CanvasOrder + 1;
    PlaceButton();
}

// The tree covers the display around the field, and leaves this corner free.
void SettingsOverlay::KeepButtonInSight() { buttonCanvas->overrideOrder = SkillTreeWindow::PanelOpen(); }

// In the corner of what a phone's edges leave free.
void SettingsOverlay::PlaceButton() {
    pauseButton->SetAnchoredPosition({-ButtonMargin - UiScale::RightCanvas(), -ButtonMargin - UiScale::TopCanvas()});
    UiKit::PressAtLeast(pauseButton->Get<Image>(), {ButtonSize, ButtonSize}, PauseButtonMm);
}

// --- The menu ---

void SettingsOverlay::BuildPopup() {
    const bool mobile = Platform::IsMobile();
    popup = &UiKit::MakeDim(&canvas->GetNode(), "SettingsPopup", 0.8f, [this] { Close(); })->GetNode();
    popup->SetActive(false);
    menuCanvas = UiKit::RaiseWindow(*popup);
    panel = UiKit::MakePanel(popup, "Panel", mobile ? MobilePanelWidth : PanelWidth, {SidePadding, SidePadding, 18, 24}, 12);
    Label* title = UiKit::MakeLine(panel, Loc::T("settings.title"), TextRole::Title, TextAnchor::MiddleCenter, UiKit::TitleInk);
    if (mobile) BuildMuteButton(&title->GetNode());
    caption = UiKit::MakeLine(panel, "", UiFonts::Fine(), TextAnchor::MiddleCenter, UiKit::DimInk);
    caption->SetWrap(true);
    refreshers.push_back([this] { RefreshCaption(); });
    BuildRows();
    if (mobile) refreshers.push_back([this] { FitMenuColumns(); });
}

void SettingsOverlay::RefreshCaption() {
    const bool failing = SaveStore::LastWriteFailed();
    const std::string played = UiKit::Clock(SaveSystem::Instance ? SaveSystem::Instance->PlaytimeSeconds() : 0);
    const int ascensions = AscensionSystem::Instance ? AscensionSystem::Instance->TotalAscensions() : 0, transcends = TranscendSystem::Count();
    caption->SetText(transcends < 1 ? Loc::F("pause.caption", SaveSlots::Current(), played, ascensions)
                     : ascensions < 1 ? Loc::F("pause.caption_transcend_only", SaveSlots::Current(), played, transcends)
                                      : Loc::F("pause.caption_transcend", SaveSlots::Current(), played, transcends, ascensions));
    if (failing) caption->SetText(Loc::T("save.warn.storage"));  // whoever leaves now should know
    caption->SetColor(failing ? UiKit::GoldInk : UiKit::DimInk);
    const float width = Platform::IsMobile() ? MobilePanelWidth : PanelWidth;
    WindowParts::Prefer(caption->GetNode(), caption->PreferredHeight(width - 2 * SidePadding));
}

// Whatever isn't there has no row. Above the void, phones show only what makes sense there.
void SettingsOverlay::BuildRows() {
    using Kind = UiKit::ButtonKind;
    const bool mobile = Platform::IsMobile();
    calm = risky = panel;
    if (mobile) {
        LinearLayout* columns = WindowParts::Row(panel, "Columns", ColumnGap);
        columns->expandHeight = true;
        calm = MakeColumn(&columns->GetNode(), "Calm", TextAnchor::UpperCenter);
        risky = MakeColumn(&columns->GetNode(), "Risky", TextAnchor::LowerCenter);
    }
    const auto add = [&](Node* column, const char* key, Kind kind, std::function<void()> action, float height = ButtonHeight) {
        Node* row = &UiKit::MakeButton(column, Loc::T(key), std::move(action), kind)->GetNode();
        WindowParts::Prefer(*row, height);
        return row;
    };
    const auto addConfirmed = [&](const char* key, std::function<void()> action) {
        ConfirmButton* button = ConfirmButton::Create(risky, key, Kind::Danger, TextRole::Heading, std::move(action));
        WindowParts::Prefer(button->GetNode(), ButtonHeight);
        if (mobile) {
            button->Text()->SetWrap(true);
            button->Text()->GetNode().Stretch(CellTextInset, 0, CellTextInset, 0);
        }
        return &button->GetNode();
    };
    const auto shownWhile = [&](Node* row, bool (*visible)()) { refreshers.push_back([=] { row->SetActive(visible()); }); };

    add(calm, "settings.resume", Kind::Primary, [this] { Close(); }, PrimaryHeight);
    add(calm, "settings.open", Kind::Neutral, [this] { OpenSettings(); });
    shownWhile(add(calm, "settings.codex", Kind::Neutral, [this] { OpenCodex(); }),
               [] { return !PhoneOverStage() && RelicCollectionWindow::Available() && RelicCollectionWindow::Instance; });
    shownWhile(add(calm, "pause.record", Kind::Neutral, [this] { OpenRecord(); }),
               [] { return !PhoneOverStage() && UpgradeSystem::Instance && !Moment::Is(Moment::TestRoom); });
    giveUp = addConfirmed("pause.give_up", [this] { GiveUpDoor(); });
    shownWhile(giveUp, [] { return !PhoneOverStage() && VoidDoors::CanGiveUp() && !Moment::Is(Moment::TestRoom); });
    if (!mobile) UiKit::MakeRule(panel);
    shownWhile(add(risky, "pause.to_title", Kind::Neutral, [this] { ToTitle(); }), [] { return !Moment::Is(Moment::TestRoom); });
    if (Platform::IsIOS()) return;
    addConfirmed("pause.quit", Application::Quit)->Get<ConfirmButton>()->question = [] {
        return SaveStore::LastWriteFailed() ? std::string_view("pause.quit.unsaved") : std::string_view();
    };
}

// --- What only phones have ---

// Rows as high as a finger needs, or as the screen allows.
void SettingsOverlay::FitMenuColumns() {
    const auto setRows = [&](float height) {
        for (Node* column : {calm.Get(), risky.Get()})
            for (Node* row : column->Children()) WindowParts::Hold(*row, 0, height);
    };
    for (Node* column : {calm.Get(), risky.Get()}) column->Get<LinearLayout>()->spacing = UiScale::MmCanvas(GapMm);
    const float height = std::max(RowMinHeight, UiScale::MmCanvas(RowMm));
    setRows(height);
    Layout::Now(panel);
    const float over = panel->Size().y - (UiScale::CanvasHeight() - UiScale::TopCanvas() - UiScale::BottomCanvas());
    const auto rows = std::count_if(calm->Children().begin(), calm->Children().end(), [](Node* row) { return row->ActiveSelf(); });
    if (over > 0) setRows(UiMotion::SnapDown(height - over / float(rows)));
}

void SettingsOverlay::BuildMuteButton(Node* title) {
    muteHit = UiKit::MakeImage(title, "MuteButton", nullptr, {1, 1, 1, 0});
    muteHit->takesPointers = true;
    Node& node = muteHit->GetNode();
    node.SetAnchor({1, 0.5f});
    node.SetAnchoredPosition({-MutePlateSide / 2, 0});
    Image* plate = UiKit::MakePlate(&node, "Plate", PixelSprites::Plate(), PlateColor);
    plate->GetNode().SetSizeDelta({MutePlateSide, MutePlateSide});
    muteIcon = UiKit::MakeImage(&plate->GetNode(), "Icon", nullptr, Ink);
    muteIcon->GetNode().SetSizeDelta(Vec2{MuteIconArt::Width, MuteIconArt::Height} * UiMotion::Texel);
    auto* button = node.Add<Button>();
    button->target = plate;
    UiKit::OnSwitch(button, [] { AudioMute::Toggle(); });
    PressFeel::Attach(&node, &plate->GetNode());
    AudioMute::Changed.Add(this, &SettingsOverlay::RefreshMute);
    refreshers.push_back([this] { RefreshMute(); });
    refreshers.push_back([this] { FitMuteHit(); });
}

void SettingsOverlay::RefreshMute() { muteIcon->SetSprite(MuteIconArt::For(AudioMute::IsMuted())); }

// As large as a finger needs, and no larger than the lines around it leave free.
void SettingsOverlay::FitMuteHit() {
    const float dpi = UiScale::Dpi();
    const float scale = canvas ? canvas->ScaleFactor() : float(Screen::Height()) / 1080;
    const float room = UiFonts::LineHeight(TextRole::Title) + 2 * (UiFonts::LineHeight(UiFonts::Fine()) + 12);
    const float side = UiMotion::Snap(Clamp(dpi * MuteHitMm / 25.4f / scale, MutePlateSide, std::max(MutePlateSide, room)));
    muteHit->GetNode().SetSizeDelta({side, side});
}

} // namespace Marrowvane
