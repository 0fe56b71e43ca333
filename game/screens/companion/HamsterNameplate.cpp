// The small sign behind the pot that tells who lives there.

#include "companion/HamsterCompanion.h"
#include "kit/UiKit.h"
#include "text/Loc.h"

namespace Marrowvane {

namespace {

constexpr Color32 Edge{14, 20, 22}, Body{26, 37, 41}, Lit{37, 52, 58}, Ink{236, 234, 230}, InkShadow{14, 20, 22};
constexpr int PadX = 3, PadY = 2, InkHeight = 7, BaseEm = 8;  // texels
constexpr float TopOverPot = 24;  // in pixels of the pot

Texture* Draw(int width, int height) {
    Texture* texture = Texture::Create(width, height);
    texture->name = "DiVirNameplate";
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const bool side = x == 0 || x == width - 1, end = y == 0 || y == height - 1;
            Color32& texel = texture->Pixels()[std::size_t(y * width + x)];
            // Clear corner texels make the plate look rounded.
            if (side && end) texel = {0, 0, 0, 0};
            else if (side || end) texel = Edge;
            else texel = y == height - 2 ? Lit : Body;
        }
    texture->Apply();
    return texture;
}

} // namespace

void HamsterCompanion::BuildNameplate() {
    constexpr Vec2 upperLeft{0, 1};
    Image* plate = UiKit::MakeImage(artRoot, "DiVirNameplate", nullptr, Color::White());
    nameplate.node = &plate->GetNode();
    nameplate.node->MoveToBack();

    // Made before the text so that the ink is drawn over its shadow.
    Label* shade = UiKit::MakeText(nameplate.node, Loc::T("divir.nameplate"), TextRole::Caption, TextAnchor::UpperLeft, InkShadow);
    Label* text = UiKit::MakeText(nameplate.node, Loc::T("divir.nameplate"), TextRole::Caption, TextAnchor::UpperLeft, Ink);
    // At least 1, so an empty text still gives a plate with a valid size.
    const int inkWidth = std::max(RoundToInt(text->PreferredWidth() / UiMotion::Texel) - 1, 1);
    const int taller = std::max(UiFonts::Em(TextRole::Caption) - BaseEm, 0);  // up, clear of the ears
    // Ink 20 texels wide at an em of 10 gives a plate of 20 + 6 = 26 by 2 + 7 + 4 = 13 texels.
    const int width = inkWidth + 2 * PadX, height = taller + InkHeight + 2 * PadY;
    nameplate.texture = Draw(width, height);
    nameplate.sprite = Sprite::Create(nameplate.texture, {0.5f, 1});
    plate->SetSprite(nameplate.sprite);

    // In the middle above the pot, on whole texels.
    const Node& pot = *PotArt();
    const Rect rim = pot.LocalRect();
    const Vec2 left = artRoot->ToLocal(pot.ToWorld(Vec2{rim.Left(), rim.Top()})), right = artRoot->ToLocal(pot.ToWorld(Vec2{rim.Right(), rim.Top()}));
    // Units in the art for one pixel of the pot, whatever the pot's scale: 76 units across for a
    // sprite of 38 pixels gives 2. The pot must have a sprite.
    const float potPixel = (right.x - left.x) / pot.Get<Image>()->GetSprite()->PixelRect().width;
    // The plate's upper left corner, in texels from the art's own point. An em larger than the
    // base raises it by one texel less than the plate has grown.
    const Vec2 at{(left.x + right.x) / 2 / UiMotion::Texel - float(width) / 2,
                  (left.y + TopOverPot * potPixel) / UiMotion::Texel + float(std::max(taller - 1, 0))};
    // `at` counts from the art's local origin, which is its pivot, so the anchor has to be there
    // too.
    nameplate.node->SetAnchor(artRoot->Pivot());
    nameplate.node->SetPivot(upperLeft);
    nameplate.node->SetSizeDelta(Vec2{float(width), float(height)} * UiMotion::Texel);
    // An odd width leaves half a texel after centring, 27 / 2 = 13.5, which would blur the plate's
    // pixels without the rounding.
    nameplate.node->SetAnchoredPosition(Vec2{Round(at.x), Round(at.y)} * UiMotion::Texel);

    for (Label* label : {shade, text}) {
        // The shadow hangs one texel below the ink. Half of the extra height, rounded down, lifts
        // both: with 3 extra texels the ink stands at 0 and the shadow at -1.
        UiKit::Hang(label->GetNode(), upperLeft, Vec2{PadX, float(taller / 2 - (label == shade ? 2 : 1))} * UiMotion::Texel,
                    {UiMotion::Texel * float(inkWidth + 2), UiFonts::LineHeight(TextRole::Caption)});
    }
}

} // namespace Marrowvane
