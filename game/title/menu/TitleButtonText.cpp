/*
 * Sets a title button's text in the largest size that fits between the margins of its parent,
 * going down one canvas unit per font pixel at a time.
 */
#include "game/title/menu/TitleButtonText.h"

#include "game/title/menu/TitleSceneController.h"
#include "game/ui/kit/PixelSprites.h"
#include "game/ui/text/UiFonts.h"

namespace Marrowvane {

void TitleButtonText::Fit(Label* label) {
    constexpr float margin = 20, smallest = 2;
    const float room = label->GetNode().Parent()->Size().x - 2 * margin;
    label->SetFont(UiFonts::Get(TextRole::Heading));
    float pixel = TitleSceneController::CanvasPerPixel;
    for (;; --pixel) {
        label->SetSize(pixel * float(UiFonts::Em(TextRole::Heading)));
        // The smallest size is kept even if the text is still too wide, so the loop ends.
        if (pixel <= smallest || label->PreferredWidth() <= room) break;
    }
    label->GetNode().GetOrAdd<PixelOutline>()->Configure({0.16f, 0.06f, 0.1f}, pixel, {0, -pixel});
}

} // namespace Marrowvane
