#include "title/startup/FirstLanguagePicker.h"

#include "engine/core/Preferences.h"
#include "engine/core/Scene.h"
#include "Scenes.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "platform/TimeDirector.h"
#include "settings/LanguageSwitch.h"
#include "settings/WindowParts.h"
#include "text/Loc.h"
#include "title/startup/PhotosensitivityNotice.h"
#include "title/startup/StartScreens.h"

namespace Marrowvane {
namespace {

constexpr Padding PanelPadding{36, 36, 30, 30};
constexpr float PanelWidth = 1140, MostWidth = 1700, ScreenMargin = 12, ButtonHeight = 66, LeastRow = 48, ScrolledRow = 57, MostRow = 66;

// In the scene that was loaded in the new language.
void AfterReload(Scene*) {
    Scenes::OnLoaded.Remove(AfterReload);
    PhotosensitivityNotice::ShowIfNeeded();
}

} // namespace

bool FirstLanguagePicker::Needed() { return !Preferences::Has("settings.language") && Loc::Languages().size() >= 2 && StartScreens::Wanted(); }

void FirstLanguagePicker::Init() {
    if (Needed() && !instance) Node::CreateRect("FirstLanguagePicker")->Add<FirstLanguagePicker>();
}

void FirstLanguagePicker::Start() {
    chosen = Loc::Lang();
    UiKit::MakeOverlayCanvas(&GetNode(), CanvasOrder, true);
    Build();
    UiScale::Resized.Add(this, &FirstLanguagePicker::Rebuild);
    if (IsGameplayScene(Scenes::Active())) TimeDirector::Pause(this);
}

void FirstLanguagePicker::Destroyed() { TimeDirector::Resume(this); }

void FirstLanguagePicker::Update() { if (StartScreens::Confirmed()) Press(); }
void FirstLanguagePicker::Press() { if (StartScreens::Stood(cameUp)) Confirm(); }
void FirstLanguagePicker::LateUpdate() { WindowParts::RestOnTexels(scroll); }

void FirstLanguagePicker::Build() {
    const float sides = PanelPadding.left + PanelPadding.right;
    const float most = std::min(MostWidth, UiScale::CanvasWidth() - UiScale::LeftCanvas() - UiScale::RightCanvas() - 2 * ScreenMargin);
    UiKit::MakeDim(&GetNode(), "Dim", 0.85f, {});
    panel = UiKit::MakePanel(&GetNode(), "Panel", PanelWidth, PanelPadding, 12);
    UiKit::MakeLine(panel, Loc::T("settings.language"), TextRole::Title, TextAnchor::MiddleCenter, {1, 0.86f, 0.62f});
    view = Node::CreateRect("Languages", panel);
    lines = &WindowParts::Column(view, "Lines", LanguageList::Spacing)->GetNode();
    lines->SetAnchors({0, 1}, {1, 1});
    lines->SetPivot({0.5f, 1});
    lines->Add<FitToContent>()->height = true;
    list = LanguageList::Build(lines, UiMotion::SnapDown(most - sides) - WindowParts::BarGutter);
    for (const LanguageList::Row& row : list.rows) {
        auto* button = row.node->Add<Button>();
        button->target = row.plate;
        button->OnClick.Add(this, [this, code = row.code] { Pick(code); });
        PressFeel::Attach(row.node);
    }
    UiKit::MakeLine(panel, Loc::T("firstlang.hint"), UiFonts::Fine(), TextAnchor::MiddleCenter, UiKit::DimInk);
    Button* ok = UiKit::MakeButton(panel, Loc::T("notice.ok"), [this] { Press(); }, UiKit::ButtonKind::Primary);
    ok->GetNode().Get<LayoutElement>()->preferredHeight = ButtonHeight;
    panel->SetSizeDelta({std::max(PanelWidth, list.width + sides + WindowParts::BarGutter), 0});
    FitHeight();
    Pick(chosen);
}

// The rows become lower until all of them fit on the screen, and scroll where they would be too low to press.
void FirstLanguagePicker::FitHeight() {
    Layout::Now(panel);
    const float margin = std::max({ScreenMargin, UiScale::TopCanvas(), UiScale::BottomCanvas()});
    const float room = UiMotion::SnapDown(UiScale::CanvasHeight() - 2 * margin - panel->Size().y), spacing = LanguageList::Spacing;
    const float fitting = UiMotion::SnapDown((room + spacing) / float(list.lines) - spacing), row = fitting < LeastRow ? ScrolledRow : std::min(fitting, MostRow),
        all = float(list.lines) * (row + spacing) - spacing;
    list.SetRowHeight(row);
    WindowParts::Prefer(*view, std::min(all, room));
    lines->SetSizeDelta({});
    lines->SetAnchoredPosition({});
    if (all <= room) return;
    lines->SetOffsetMax({-WindowParts::BarGutter, 0});
    scroll = WindowParts::Scroll(view, lines, true);
}

void FirstLanguagePicker::Pick(const std::string& code) {
    chosen = code;
    list.Choose(code);
}

void FirstLanguagePicker::Confirm() {
    if (chosen == Loc::Lang()) {
        Loc::SetLanguage(chosen);  // remembered as chosen
        Destroy(&GetNode());
        PhotosensitivityNotice::ShowIfNeeded();
        return;
    }
    Scenes::OnLoaded.Add(AfterReload);
    LanguageSwitch::Apply(chosen);
}

void FirstLanguagePicker::Rebuild() {
    GetNode().DestroyChildren();
    Build();
}

} // namespace Marrowvane
