// The settings' page of languages.
#include "settings/SettingsWindow.h"

#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "platform/GameSettings.h"
#include "platform/Moment.h"
#include "platform/Platform.h"
#include "settings/LanguageList.h"
#include "settings/LanguageSwitch.h"
#include "settings/WindowParts.h"
#include "text/Loc.h"

namespace Marrowvane {

void SettingsWindow::BuildLanguage(Node* page) {
    // Equal to the 1140 of the desktop panel less twice 24, so it has to change along with that
    // width and its side padding.
    constexpr float desktopWidth = 1092;
    // The gutter is taken off from the start, so the columns still fit if the page turns out to
    // need the scroll bar.
    const float room = (MobileFrame() ? mobileBodyWidth : desktopWidth) - WindowParts::BarGutter;
    const LanguageList list = LanguageList::Build(page, room);
    if (MobileFrame()) list.SetRowHeight(mobileRow + 6);
    list.Choose(Loc::Lang());
    for (const LanguageList::Row& row : list.rows) {
        // The language in use stays marked but gets no button, so it cannot be applied again.
        if (row.code == Loc::Lang()) continue;
        auto* button = row.node->Add<Button>();
        button->target = row.plate;
        // The code is copied into the lambda, because the list and its rows are local and gone
        // when this method returns.
        button->OnClick.Add(button, [code = row.code] { LanguageSwitch::Apply(code); });
        PressFeel::Attach(row.node);
        OnRefresh([button] { button->SetInteractable(!Moment::Is(Moment::TestRoom)); });
    }

    if (!Loc::Current().readableGroup.empty())
        AddStepper(page, "settings.font", [] { return GameSettings::FontChoiceLabels()[UiFonts::Readable(Loc::Lang())]; },
                   [](int) {
                       // The step's direction is ignored: with only two fonts, either way leads to
                       // the other one.
                       if (!Moment::Is(Moment::TestRoom)) LanguageSwitch::ApplyFont(!GameSettings::ReadableFontFor(Loc::Lang()));
                   },
                   [] { return !Moment::Is(Moment::TestRoom); });
    if (!Platform::IsMobile())
        UiKit::MakeText(page, Loc::T("settings.language.desc"), TextRole::Caption, TextAnchor::MiddleLeft, UiKit::DimInk)->SetWrap(true);
}

} // namespace Marrowvane
