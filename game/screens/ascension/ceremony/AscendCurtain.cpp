/*
 * Lets jars fall before a shade that darkens and clears again, all worked out from the time and
 * the curtain's progress at each Draw. The constructor makes the shade first and then the jars
 * layer by layer, hidden, with chances from a fixed seed. If the jar's picture can't be loaded,
 * the shade works alone.
 */
#include "ascension/ceremony/AscendCurtain.h"

#include "engine/core/Assets.h"
#include "engine/core/Ease.h"
#include "kit/Mulberry.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "platform/GameSettings.h"

namespace Marrowvane {

namespace {

constexpr Color32 ShadeColor{0x2A, 0x0A, 0x14};
constexpr float JarColumns = 24, JarRows = 29, LaterBetween = 0.3f;
constexpr Color HalfLight{0.6f, 0.52f, 0.55f};  // of the jars where flashes are reduced: so many labels would flicker

} // namespace

AscendCurtain::AscendCurtain(Node* stage, Vec2 screen) : screen(screen), scale(AscendScale(screen.y)) {
    shade = UiKit::MakeImage(stage, "Shade", PixelSprites::Solid(), Color(ShadeColor).WithAlpha(0));
    shade->GetNode().Stretch();
    constexpr Layer layers[] = {{8, 8, 16, 140, 0, 0.45f, 1.35f, 0.2f}, {11, 6, 22, 120, 0, 0.3f, 1.05f, 0.2f}, {5, 5, 30, 160, 0.25f, 0.35f, 0.85f, 0.15f}};
    auto* picture = Assets::Load<Sprite>("UI/title_jam");
    if (!picture) return;
    Mulberry chance(77);
    for (const Layer& layer : layers) AddLayer(stage, layer, picture, chance);
}

void AscendCurtain::AddLayer(Node* stage, const Layer& layer, Sprite* picture, Mulberry& chance) {
    const float pixel = std::max(1.f, Round(scale * layer.size));
    for (int i = 0; i < layer.count; ++i) {
        const bool between = i >= layer.columns;
        // Jars of the columns hang in their middles, the others on the borders between them: with
        // 6 columns, jars 0 to 5 stand at 0.5 to 5.5 and jars 6 to 10 at 1 to 5.
        const float column = between ? float(i - layer.columns + 1) : float(i) + 0.5f;
        const float middle = column / float(layer.columns) * screen.x + scale * (chance.Next() - 0.5f) * layer.wander;
        Jar jar{&UiKit::MakeImage(stage, "CurtainJar", picture, GameSettings::ReduceFlashing() ? HalfLight : Color::White())->GetNode(), middle - JarColumns / 2 * pixel,
                JarColumns * pixel, JarRows * pixel, 0, 0, 0, 0, 0};
        jar.start = layer.start + chance.Next() * layer.startSpread + (between ? LaterBetween : 0);
        jar.seconds = layer.seconds + chance.Next() * layer.secondsSpread;
        // The lower edge starts at the top of the screen or up to 120 scaled pixels above it, so
        // no jar pops into view.
        jar.from = -jar.height - scale * 120 * chance.Next();
        jar.sway = chance.Next() * 6.28f;
        jar.tilt = (chance.Next() - 0.5f) * 2;
        jar.node->SetAnchor({0, 1});
        jar.node->SetSizeDelta({jar.width, jar.height});
        jar.node->SetActive(false);
        jars.push_back(jar);
    }
}

float AscendCurtain::ShadeAt(float progress) {
    constexpr float peak = 0.95f;
    if (progress < 0) return 0;
    // Fully dark from 0.95 to 1.07, which is the time to change what lies behind, and clear again
    // at 1.65.
    return progress < peak ? Ease::InOutCubic(Ease::Seg(progress, 0.3f, peak)) : 1 - Ease::InOutCubic(Ease::Seg(progress, 1.07f, 1.65f));
}

void AscendCurtain::Draw(float t, const CurtainTiming& timing) {
    const float progress = timing.Progress(t), dark = ShadeAt(progress);
    shade->SetColor(Color(ShadeColor).WithAlpha(dark));
    for (const Jar& jar : jars) {
        const float u = (progress - jar.start) / jar.seconds;
        const bool seen = u > 0 && u < 1;
        jar.node->SetActive(seen);
        if (!seen) continue;
        // Starts at 0.3 of the average speed and gets faster; it is 0 at u = 0 and 1 at u = 1.
        const float fall = 0.3f * u + 0.7f * u * u;
        const float x = jar.x + std::sin(1.6f * t + jar.sway) * 10 * scale + jar.width / 2;
        // At u = 1 the upper edge is 40 scaled pixels below the screen, so the jar is out of sight
        // before it is switched off.
        const float y = jar.height / 2 + jar.from + fall * (40 * scale + screen.y - jar.from);
        jar.node->SetAnchoredPosition({Round(x), -Round(y)});
        jar.node->SetLocalAngle(-(jar.tilt + 4 * std::sin(1.8f * t + jar.sway)));
    }
}

} // namespace Marrowvane
