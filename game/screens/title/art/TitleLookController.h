#pragma once
#include "Engine.h"
#include "title/art/TitleLookSettings.h"

namespace Marrowvane {

class TitleBackgroundFitter;
class TitleFruitWaves;

// Gives the title its look, before its other parts begin: that of the table "TitleLookDefaults".
class TitleLookController final : public Component {
public:
    static constexpr int ExecutionOrder = -80;

    // Set by the scene; any of them may be missing.
    Ref<TitleFruitWaves> waves;
    Ref<TitleBackgroundFitter> background;
    Ref<Node> logo;

    static TitleLookSettings DefaultSettings();
    void ApplySettings(const TitleLookSettings& value);
    const TitleLookSettings& Current() const { return current; }

    void Created() override;

private:
    TitleLookSettings current;
    Vec3 authoredLogoPosition;
};

} // namespace Marrowvane
