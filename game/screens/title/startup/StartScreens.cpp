#include "title/startup/StartScreens.h"

#include "engine/device/Input.h"
#include "engine/device/Options.h"
#include "engine/picture/Drawing.h"
#include "engine/script/Script.h"
#include "kit/Reading.h"
#include "title/startup/BootLogo.h"

namespace Marrowvane {

static bool greeted = false;

bool StartScreens::Wanted() { return Picture::Available() && !BootLogo::IsAutomation() && !Options::ToolChosen() && (!Script::Running() || greeted); }

bool StartScreens::Confirmed() { return Input::Down(Key::Return) || Input::Down(Key::KeypadEnter) || Input::Down(Key::Space); }

bool StartScreens::Stood(double cameUp) { return Reading::Stood(std::max(cameUp, BootLogo::GoneAt())); }

void StartScreens::OfferToScripts() {
    Script::Add("greet", "", Script::When::BeforeStart, [](const Script::Arguments&) { greeted = true; });
}

} // namespace Marrowvane
