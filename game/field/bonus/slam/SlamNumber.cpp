/*
 * Shows the running damage total of a slam as one line of text below the bar. Draw works
 * everything out from the run's clock: the total, the pop at each peel, and the sinking and fading
 * after the last one. It keeps no animation state besides the font size it set last. Build must
 * come before Draw and Hide, which use the label unchecked.
 */
#include "bonus/slam/SlamNumber.h"

#include "engine/canvas/TextGraphic.h"
#include "engine/core/Ease.h"
#include "bonus/slam/SlamLayout.h"
#include "kit/PixelSprites.h"
#include "kit/TexelArt.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "platform/GameSettings.h"
#include "text/NumberFormat.h"

namespace Marrowvane {
namespace {

constexpr float Height = 52, Below = 119, Sink = 22;  // units of the layout
constexpr float Stay = 0.75f, Fade = 0.25f;           // seconds after the last peel
constexpr int NumbersOff = 2;
constexpr Color32 Ink{255, 243, 196};

} // namespace

void SlamNumber::Build(Node& canvas) {
    text = UiKit::MakeLine(&canvas, {}, TextRole::Stamp, TextAnchor::MiddleCenter, Ink);
    Node& node = text->GetNode();
    node.name = "Number";
    node.SetAnchor({0, 0});
    node.SetPivot({0.5f, 0.5f});
    node.SetSizeDelta({900, 200});
    node.GetOrAdd<PixelOutline>();
    node.SetActive(false);
}

void SlamNumber::Hide() { text->GetNode().SetActive(false); }

void SlamNumber::Draw(const SlamRun& run) {
    // Held at 0 until the last peel, so that fading and sinking don't start early.
    const float over = run.Past(run.finishedAt) ? run.Since(run.finishedAt) : 0;
    if (run.dealt <= 0 || over >= Stay + Fade || GameSettings::DamageNumbers() == NumbersOff) return Hide();

    const auto wanted = float(UiFonts::ScreenSize(TextRole::Stamp, Height * SlamLayout::Scale()));
    Node& node = text->GetNode();
    // Font size and outline are set again just when the scale of the layout has changed the
    // result.
    if (wanted != size) {
        size = wanted;
        text->SetSize(size);
        node.Get<PixelOutline>()->Configure({0.12f, 0.05f, 0.1f, 0.95f}, std::max(1.f, std::floor(size / float(UiFonts::Em(TextRole::Stamp)))));
    }
    text->SetFont(UiFonts::Get(TextRole::Stamp));
    text->SetText(NumberFormat::Short(run.dealt));
    // Opaque for 0.75 s, then fading: at 0.875 s the alpha is 1 - 0.125 / 0.25 = 0.5.
    text->SetRenderAlpha(1 - Clamp01((over - Stay) / Fade));

    float scale = 1;  // it pops with each peel, and more with the last one
    if (!UiMotion::Reduced()) {
        // Something has been dealt by now, so peeledAt is a real moment. While it is Never, this
        // term would stay at its full 0.18.
        scale += 0.18f * Clamp01(1 - run.Since(run.peeledAt) / 0.1f);
        if (run.Past(run.finishedAt)) scale += 0.45f * Clamp01(1 - over / 0.16f);
    }
    const Vec2 at = SlamLayout::ToScreen({run.aimX, SlamLayout::BarBottom() + Below + Sink * Ease::OutCubic(Clamp01(over / 0.6f))});
    node.SetActive(true);
    node.SetLocalScale(scale);
    node.SetAnchoredPosition({Round(at.x), Round(at.y)});
}

} // namespace Marrowvane
