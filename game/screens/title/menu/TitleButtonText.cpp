#include "title/menu/TitleButtonText.h"

#include "kit/PixelSprites.h"
#include "text/UiFonts.h"
#include "title/menu/TitleSceneController.h"

namespace Marrowvane {

static void Apply(Label* label, float pixel) {
    label->SetFont(UiFonts::Get(TextRole::Heading));
    label->SetSize(pixel * float(UiFonts::Em(TextRole::Heading)));
    label->GetNode().GetOrAdd<PixelOutline>()->Configure({0.16f, 0.06f, 0.1f}, pixel, {0, -pixel});
}

void TitleButtonText::Fit(std::span<Label* const> labels) {
    constexpr float margin = 14, smallest = 2;
    const auto fits = [](Label* label) { return label->PreferredWidth() <= label->GetNode().Parent()->Size().x - 2 * margin; };
    for (float pixel = TitleSceneController::CanvasPerPixel; pixel >= smallest; --pixel) {
        for (Label* label : labels) Apply(label, pixel);
        if (std::ranges::all_of(labels, fits)) return;
    }
}

} // namespace Marrowvane
