#pragma once
#include "Engine.h"
#include "title/waves/TitleWaveSettings.h"

#include <string>

namespace Marrowvane {

// How the title looks: the logo's place, the light behind it, the sky, the sea. Lengths are pixels of the title.
struct TitleLookSettings {
    float logoX = 0, logoLift = 8;
    // Rays that turn behind the logo; they follow it.
    Color rayColor{1, 0.9f, 0.74f};
    float rayStrength = 0.24f, rayLength = 156, rayWidth = 0.06f, raySway = 5;
    float rayRotationPeriod = 180;  // seconds a turn; 0: they stand still
    float glowStrength = 0.08f;
    Vec2 rayOrigin{199, 77};
    Color baseColor{0.192f, 0.129f, 0.192f}, topColor{0.129f, 0.125f, 0.18f}, bottomColor{0.341f, 0.141f, 0.212f};
    // What drifts over the sky.
    Color patternColor{0.075f, 0.071f, 0.114f};
    bool showPattern = true;
    float patternOpacity = 0.12f, patternSpeed = 8;
    TitleWaveSettings waves;

    // Every value within what the title can show.
    TitleLookSettings SanitizedCopy() const;

    void Fields(auto& f) {
        const auto color = [&](const char* name, Color& value) {
            std::string hex;
            f(name, hex);
            if (!hex.empty()) Color::Parse(hex.c_str(), value);
        };
        f("logoX", logoX), f("logoLift", logoLift);
        color("rayColor", rayColor), f("rayStrength", rayStrength), f("rayLength", rayLength), f("rayWidth", rayWidth), f("raySway", raySway);
        f("rayRotationPeriod", rayRotationPeriod), f("glowStrength", glowStrength), f("rayOriginX", rayOrigin.x), f("rayOriginY", rayOrigin.y);
        color("baseColor", baseColor);
        color("topColor", topColor);
        color("bottomColor", bottomColor);
        color("patternColor", patternColor), f("showPattern", showPattern), f("patternOpacity", patternOpacity), f("patternSpeed", patternSpeed);
        f("waves", waves);
    }
};

} // namespace Marrowvane
