// The settings' page of languages.
#include "game/ui/settings/SettingsWindow.h"

#include "game/devtools/testroom/TestRoom.h"
#include "game/platform/GameSettings.h"
#include "game/platform/Platform.h"
#include "game/ui/kit/PixelSprites.h"
#include "game/ui/kit/UiKit.h"
#include "game/ui/kit/UiMotion.h"
#include "game/ui/settings/LanguageSwitch.h"
#include "game/ui/settings/WindowParts.h"
#include "game/ui/text/Loc.h"

namespace Marrowvane {

// Builds each language row directly on the page and, with three or more languages, measures it and
// moves it into a shared line. The font and description rows follow below.
void SettingsWindow::BuildLanguage(Node* page) {
    constexpr float desktopWidth = 1092, spacing = 9, frame = 78;  // of a row around its name
    constexpr int mostInLine = 3;
    const auto& languages = Loc::Languages();
    const float room = (MobileFrame() ? mobileBodyWidth : desktopWidth) - WindowParts::BarGutter;

    // Two languages have a row each; more of them share lines, as many as their names allow.
    Node* line = nullptr;
    float used = 0;
    for (const std::string& code : languages) {
        const RowBase row = MakeRowBase(page, std::string(Loc::NativeName(code)), {}, 18, false);
        // The label needs the font of its own language before its width is measured below.
        UiFonts::ApplyFor(row.label, TextRole::Body, code);
        BuildLanguageRow(row.node, code);
        if (languages.size() <= 2) continue;
        const float width = std::ceil(row.label->PreferredWidth()) + frame;
        // A line closes at three rows or when the next would not fit: with 300 used, a row of 400
        // needs 300 + 9 + 400 = 709.
        if (!line || line->ChildCount() == mostInLine || used + spacing + width > room) {
            line = &WindowParts::Row(page, "LangLine", spacing)->GetNode();
            line->Get<LinearLayout>()->expandWidth = true;
            // Cancels the gap that is added with the first row, which has none before it.
            used = -spacing;
        }
        row.node->SetParent(line);
        WindowParts::Hold(*row.node, width, 0)->flexibleWidth = 1;
        used += width + spacing;
    }

    if (!Loc::Current().readableGroup.empty())
        AddStepper(page, "settings.font", [] { return GameSettings::FontChoiceLabels()[UiFonts::Readable(Loc::Lang())]; },
                   [](int) {
                       // The direction of the step is ignored: there are just two choices, and
                       // either way leads to the other.
                       if (!TestRoom::IsOpen()) LanguageSwitch::ApplyFont(!GameSettings::ReadableFontFor(Loc::Lang()));
                   },
                   [] { return !TestRoom::IsOpen(); });
    if (!Platform::IsMobile())
        UiKit::MakeLine(page, Loc::T("settings.language.desc"), TextRole::Caption, TextAnchor::MiddleLeft, UiKit::DimInk);
}

// A mark in front, filled for the language in use. The others can be pressed.
void SettingsWindow::BuildLanguageRow(Node* row, const std::string& code) {
    constexpr float markSize = 24, fillSize = 12;
    Image* mark = UiKit::MakeImage(row, "Radio", PixelSprites::Dot(), {0.12f, 0.1f, 0.1f});
    WindowParts::Hold(mark->GetNode(), markSize, markSize);
    // Puts the mark before the label, which MakeRowBase has already made.
    mark->GetNode().MoveToBack();
    // Decided when the row is built. Returning here leaves the language in use without a button.
    if (code == Loc::Lang()) {
        UiKit::MakeImage(&mark->GetNode(), "Pick", PixelSprites::Solid(), UiKit::PrimaryFallback)->GetNode().SetSizeDelta({fillSize, fillSize});
        return;
    }
    auto* button = row->Add<Button>();
    button->target = row->Get<Image>();
    // The code is copied, as a click may come after the caller's reference is gone.
    button->OnClick.Add(button, [code] { LanguageSwitch::Apply(code); });
    PressFeel::Attach(row);
    // While the test room is open the languages can be seen but not switched; each refresh checks
    // again.
    OnRefresh([button] { button->SetInteractable(!TestRoom::IsOpen()); });
}

} // namespace Marrowvane
