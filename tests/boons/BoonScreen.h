#pragma once
// The game with boons of the test's own, and picks to spend.

#include "boons/BoonCardOverlay.h"
#include "boons/BoonTray.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "run/AscensionSystem.h"
#include "text/Loc.h"
#include "tests/ui/hud/GameScreen.h"

namespace Marrowvane {

class BoonScreen : public GameScreen {
protected:
    static constexpr const char* Plain = R"({"id": "a", "rarity": "common", "effect": "GoldPercent", "value": 10}, {"id": "b", "rarity": "common", "effect": "DamagePercent", "value": 10},
                                            {"id": "c", "rarity": "common", "effect": "JumpSpeed", "value": 10})";
    void TearDown() override {
        Frame::Restart();
        GameScreen::TearDown();
    }
    void Deal(int picks, std::string_view rows = Plain) {
        ASSERT_TRUE(catalog.Read(fmt::format(R"({{"boons": [{}]}})", rows)));
        Boons().catalog = &catalog;
        AscensionSystem::OnRunReset();
        Boons().DebugGrantPending(picks);
    }
    static BoonSystem& Boons() { return *BoonSystem::Instance; }
    static BoonCardOverlay& Row() { return *BoonCardOverlay::Instance; }
    static BoonTray& Tray() { return *BoonTray::Instance; }
    static void Hold(Key key, double seconds) {
        Input::Feed::Press(key, true);
        Play(seconds);
        Input::Feed::Press(key, false);
        Play(0.05);
    }
    BoonCatalog catalog;
};

} // namespace Marrowvane
