#include "settings/LanguageSwitch.h"

#include "engine/core/Scene.h"
#include "persistence/PlayLog.h"
#include "persistence/SaveSystem.h"
#include "platform/GameSettings.h"
#include "platform/TimeDirector.h"
#include "text/Loc.h"

namespace Marrowvane {

void LanguageSwitch::Apply(std::string_view code) {
    if (code == Loc::Lang()) return;
    Loc::SetLanguage(code);
    Reload();
}

void LanguageSwitch::ApplyFont(bool readable) {
    if (readable == GameSettings::ReadableFontFor(Loc::Lang())) return;
    GameSettings::SetFontChoice(readable ? 1 : 0);
    Reload();
}

void LanguageSwitch::ApplyTextSize(int step) {
    if (step == GameSettings::TextSize()) return;
    GameSettings::SetTextSize(step);
    Reload();
}

const std::string& LanguageSwitch::Next(std::string_view code) {
    const auto& all = Loc::Languages();
    const auto found = std::find(all.begin(), all.end(), code);
    return found == all.end() || found + 1 == all.end() ? all.front() : *(found + 1);
}

void LanguageSwitch::Reload() {
    SaveSystem::SaveAndLeave();
    if (PlayLog::Instance) PlayLog::Instance->Save();
    TimeDirector::ReleaseAll();
    Scenes::Reload();
}

} // namespace Marrowvane
