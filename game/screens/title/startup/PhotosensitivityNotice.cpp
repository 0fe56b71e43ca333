#include "title/startup/PhotosensitivityNotice.h"

#include "engine/core/Scene.h"
#include "Scenes.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "platform/GameSettings.h"
#include "platform/TimeDirector.h"
#include "text/Loc.h"
#include "title/startup/FirstLanguagePicker.h"
#include "title/startup/StartScreens.h"

namespace Marrowvane {

bool PhotosensitivityNotice::Showing() { return instance || FirstLanguagePicker::Showing(); }

void PhotosensitivityNotice::Init() {
    if (StartScreens::Wanted() && !FirstLanguagePicker::Needed()) ShowIfNeeded();
}

void PhotosensitivityNotice::ShowIfNeeded() {
    if (!GameSettings::PhotoNoticeSeen() && !instance) Node::CreateRect("PhotosensitivityNotice")->Add<PhotosensitivityNotice>();
}

void PhotosensitivityNotice::Start() {
    Build();
    if (IsGameplayScene(Scenes::Active())) TimeDirector::Pause(this);
}

void PhotosensitivityNotice::Update() { if (StartScreens::Confirmed()) Press(); }
void PhotosensitivityNotice::Press() { if (StartScreens::Stood(cameUp)) Confirm(); }
void PhotosensitivityNotice::Destroyed() { TimeDirector::Resume(this); }

void PhotosensitivityNotice::Build() {
    constexpr float panelWidth = 1200, buttonHeight = 66;
    GetNode().Add<Canvas>()->order = CanvasOrder;
    auto* scaler = GetNode().Add<CanvasScaler>();
    scaler->SetWithScreen({1920, 1080}, 1);
    UiScale::Bind(scaler);

    UiKit::MakeDim(&GetNode(), "Dim", 0.85f, {});
    Node* panel = UiKit::MakePanel(&GetNode(), "Panel", panelWidth, {36, 36, 30, 30}, 18);
    UiKit::MakeLine(panel, Loc::T("notice.title"), TextRole::Title, TextAnchor::MiddleCenter, {1, 0.86f, 0.62f});
    // The text's own line breaks are all that it has.
    const std::string& body = Loc::T("notice.body");
    Label* text = UiKit::MakeLine(panel, body, TextRole::Body, TextAnchor::UpperLeft, {0.96f, 0.93f, 0.88f});
    text->GetNode().Get<LayoutElement>()->preferredHeight = UiFonts::LineHeight(TextRole::Body) * float(1 + std::count(body.begin(), body.end(), '\n'));
    Button* ok = UiKit::MakeButton(panel, Loc::T("notice.ok"), [this] { Press(); }, UiKit::ButtonKind::Primary);
    ok->GetNode().Get<LayoutElement>()->preferredHeight = buttonHeight;
}

void PhotosensitivityNotice::Confirm() {
    GameSettings::SetPhotoNoticeSeen(true);
    Destroy(&GetNode());
}

} // namespace Marrowvane
