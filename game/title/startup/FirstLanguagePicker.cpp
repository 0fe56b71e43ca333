/*
 * Shows a panel with a row for each language and stays until one is confirmed. Init makes it if
 * needed, Start builds the panel with the current language picked, and each row's click goes
 * through Pick, which only moves the mark. Confirm applies the choice: the same language just
 * closes the panel, another one goes through LanguageSwitch and a scene load. Both ways end at
 * PhotosensitivityNotice::ShowIfNeeded. The field chosen outlives a rebuild of the panel, while
 * the rows and their marks don't.
 */
#include "game/title/startup/FirstLanguagePicker.h"

#include "engine/core/Preferences.h"
#include "engine/core/Scene.h"
#include "game/platform/Platform.h"
#include "game/platform/TimeDirector.h"
#include "game/title/startup/PhotosensitivityNotice.h"
#include "game/title/startup/StartScreens.h"
#include "game/ui/kit/PixelSprites.h"
#include "game/ui/kit/UiKit.h"
#include "game/ui/kit/UiMotion.h"
#include "game/ui/kit/UiScale.h"
#include "game/ui/kit/UiSprites.h"
#include "game/ui/settings/LanguageSwitch.h"
#include "game/ui/text/Loc.h"

namespace Marrowvane {
namespace {

// MobileRowHeight counts this padding too, so a larger one makes the rows on mobile lower.
constexpr Padding PanelPadding{36, 36, 30, 30};

// In the scene that was loaded in the new language.
void AfterReload(Scene*) {
    // Takes itself off the list first, so that later scene loads don't bring up the notice again.
    Scenes::OnLoaded.Remove(AfterReload);
    PhotosensitivityNotice::ShowIfNeeded();
}

} // namespace

bool FirstLanguagePicker::Needed() { return !Preferences::Has("settings.language") && Loc::Languages().size() >= 2 && StartScreens::Wanted(); }

void FirstLanguagePicker::Init() {
    // Created sets instance, so a second call while the picker is up adds no other.
    if (Needed() && !instance) Node::CreateRect("FirstLanguagePicker")->Add<FirstLanguagePicker>();
}

void FirstLanguagePicker::Start() {
    chosen = Loc::Lang();
    UiKit::MakeOverlayCanvas(&GetNode(), CanvasOrder, true);
    Build();
    // Only on mobile does the row height depend on the screen, so only there a new size calls for
    // a rebuild.
    if (Platform::IsMobile()) UiScale::Resized.Add(this, &FirstLanguagePicker::Rebuild);
    if (Scenes::Active()->name == "SampleScene") TimeDirector::Pause(this);
}

// Runs whether or not Start paused the game.
void FirstLanguagePicker::Destroyed() { TimeDirector::Resume(this); }

// Shares out among the rows what the screen's height leaves after margins, padding, title, hint
// and button. The panel stacks the rows and three more parts, hence lines + 2 gaps: four rows make
// seven parts with six gaps between them. The result is rounded down to whole texels and then held
// between 42 and 66, so with very many rows the lower bound wins over fitting the screen.
float FirstLanguagePicker::MobileRowHeight(int lines, float gap) {
    constexpr float least = 42, most = 66;
    const float margin = std::max({MobileScreenMargin, UiScale::TopCanvas(), UiScale::BottomCanvas()});
    const float others = float(lines + 2) * gap + UiFonts::LineHeight(TextRole::Title) + PanelPadding.top + PanelPadding.bottom
                         + UiFonts::LineHeight(UiFonts::Fine()) + ButtonHeight;
    const float each = (UiScale::CanvasHeight() - 2 * margin - others) / float(std::max(1, lines));
    return Clamp(std::floor(each / UiMotion::Texel) * UiMotion::Texel, least, most);
}

void FirstLanguagePicker::Build() {
    const bool mobile = Platform::IsMobile();
    const auto& languages = Loc::Languages();
    // Rounds up to full lines: 10 languages in 3 columns give (10 + 2) / 3 = 4 lines with 12
    // cells, the last two of them pads.
    const int count = int(languages.size()), lines = (count + Columns - 1) / Columns;
    const float rowHeight = mobile ? MobileRowHeight(lines, MobileGap) : 0;

    UiKit::MakeDim(&GetNode(), "Dim", 0.85f, {});
    Node* panel = UiKit::MakePanel(&GetNode(), "Panel", PanelWidth, PanelPadding, mobile ? MobileGap : 18);
    UiKit::MakeLine(panel, Loc::T("settings.language"), TextRole::Title, TextAnchor::MiddleCenter, {1, 0.86f, 0.62f});
    Node* line = nullptr;
    for (int i = 0; i < lines * Columns; ++i) {
        if (i % Columns == 0) {
            line = Node::CreateRect("LangLine", panel);
            auto* row = line->Add<LinearLayout>();
            row->direction = LinearLayout::Direction::Row;
            row->spacing = 9;
            row->expandWidth = true;
        }
        if (i < count) MakeLanguageRow(line, languages[std::size_t(i)], rowHeight);
        else Node::CreateRect("Pad", line)->Add<LayoutElement>()->flexibleWidth = 1;  // keeps the last rows as wide as the others
    }
    UiKit::MakeLine(panel, Loc::T("firstlang.hint"), UiFonts::Fine(), TextAnchor::MiddleCenter, UiKit::DimInk);
    Button* ok = UiKit::MakeButton(panel, Loc::T("notice.ok"), [this] { Confirm(); }, UiKit::ButtonKind::Primary);
    ok->GetNode().Get<LayoutElement>()->preferredHeight = ButtonHeight;
    // Marks the row of the current choice, since new rows don't know it yet.
    Pick(chosen);
}

void FirstLanguagePicker::MakeLanguageRow(Node* parent, const std::string& code, float height) {
    constexpr float radioSize = 24, pickSize = 12;
    Node* node = Node::CreateRect("Row_" + code, parent);
    auto* plate = node->Add<Image>();
    UiSprites::Paint(plate, UiSprites::SkinPanelInset(), PixelSprites::Inset(), UiKit::RowColor);
    auto* row = node->Add<LinearLayout>();
    row->direction = LinearLayout::Direction::Row;
    // A height of 0 means that the row grows with its content and needs padding above and below; a
    // fixed height already includes that room.
    row->padding = height > 0 ? Padding{18, 18, 0, 0} : Padding{18, 18, 9, 9};
    row->spacing = 18;
    row->align = TextAnchor::MiddleLeft;
    auto* element = node->Add<LayoutElement>();
    element->flexibleWidth = 1;
    if (height > 0) element->preferredHeight = element->minHeight = height;

    Image* radio = UiKit::MakeImage(node, "Radio", PixelSprites::Dot(), {0.12f, 0.1f, 0.1f});
    auto* radioElement = radio->GetNode().Add<LayoutElement>();
    radioElement->preferredWidth = radioElement->minWidth = radioElement->preferredHeight = radioElement->minHeight = radioSize;
    Image* pick = UiKit::MakeImage(&radio->GetNode(), "Pick", PixelSprites::Solid(), UiKit::PrimaryFallback);
    pick->GetNode().SetSizeDelta({pickSize, pickSize});
    pips.push_back({code, pick});

    Label* name = UiKit::MakeText(node, Loc::NativeName(code), TextRole::Body, TextAnchor::MiddleLeft, Color::White());
    UiFonts::ApplyFor(name, TextRole::Body, code);
    name->GetNode().Add<LayoutElement>()->flexibleWidth = 1;

    auto* button = node->Add<Button>();
    button->target = plate;
    // Captures a copy of the code, because the click comes long after this call and its reference
    // are gone.
    button->OnClick.Add(this, [this, code] { Pick(code); });
    PressFeel::Attach(node);
}

void FirstLanguagePicker::Pick(const std::string& code) {
    chosen = code;
    for (const Pip& pip : pips) pip.pick->SetEnabled(pip.code == chosen);
}

void FirstLanguagePicker::Confirm() {
    if (chosen == Loc::Lang()) {
        Loc::SetLanguage(chosen);  // remembered as chosen
        Destroy(&GetNode());
        PhotosensitivityNotice::ShowIfNeeded();
        return;
    }
    // Has to be added before Apply, which may start the load that it waits for.
    Scenes::OnLoaded.Add(AfterReload);
    LanguageSwitch::Apply(chosen);
}

void FirstLanguagePicker::Rebuild() {
    GetNode().DestroyChildren();
    // The old marks belong to destroyed rows, and Build appends to the list, so it must be emptied
    // in between.
    pips.clear();
    Build();
}

} // namespace Marrowvane
