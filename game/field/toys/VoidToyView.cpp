/*
 * Paints a toy's picture into a texel grid and shows it as one sprite on the field. Build has to
 * come first, since it makes the grid, the texture and a hidden renderer. After that a toy clears,
 * paints and calls Show, which copies the grid to the texture and places it.
 */
#include "toys/VoidToyView.h"

#include "kit/FruitGrid.h"
#include "toys/VoidToyArt.h"

namespace Marrowvane {

void VoidToyView::Build(Node& parent, const std::string& name, int width, int height, TexelPoint at, int order) {
    foot = at;
    texels = TexelGrid(width, height);
    texture = Texture::Create(width, height);
    texture->name = name;
    view = Node::Create(name + "View", &parent)->Add<SpriteRenderer>();
    view->SetOrder(order);
    view->SetEnabled(false);
}

// Places count upward and the grid's rows downward: in a grid 10 high with the foot at 2, y 0
// lands in row 10 - 1 - 0 - 2 = 7.
void VoidToyView::Put(int x, int y, Color32 color) { texels.Put(x + foot.x, texels.H - 1 - y - foot.y, color); }

void VoidToyView::Ellipse(Vec2 centre, Vec2 half, Color32 color, float density, float thick) {
    if (half.x < 0.5f || half.y < 0.5f || density <= 0) return;
    const Vec2 reach = half + Vec2{thick + 1, thick + 1};
    for (int y = FloorToInt(centre.y - reach.y); y <= CeilToInt(centre.y + reach.y); ++y)
        for (int x = FloorToInt(centre.x - reach.x); x <= CeilToInt(centre.x + reach.x); ++x) {
            const float away = Vec2{(float(x) - centre.x) / half.x, (float(y) - centre.y) / half.y}.Length();
            // away is 1 on the rim. With halves of 10 and a thickness of 2, a ring takes what lies
            // between 0.9 and 1.1, a texel to either side.
            const bool within = thick > 0 ? std::min(half.x, half.y) * std::abs(away - 1) <= thick / 2 : away <= 1;
            if (within && TT::BayAt(x, y) < density) Put(x, y, color);
        }
}

void VoidToyView::Draw(const VoidToyArt& art, int rows, const std::function<int(int row)>& shift, float dissolved) {
    constexpr Color32 Colors[] = {{}, TT::Ink, TT::Deep, TT::Mid, TT::Paper};
    for (int row = 0; row < std::min(rows, art.height); ++row) {
        const int y = texels.H - 1 - row - foot.y, left = shift(row) - foot.x;
        for (int x = 0; x < art.width; ++x)
            if (const auto tone = art.At(x, row); tone != VoidToyArt::Empty && TT::BayAt(x + left, y) >= dissolved) Put(x + left, y, Colors[tone]);
    }
}

void VoidToyView::Show(Vec2 at) {
    const FruitGrid grid = FruitGrid::Now();
    // A sprite's texel size is fixed when it is made, so another size of the field's texels needs
    // a new one.
    if (!sprite || !Approximately(sprite->PixelsPerUnit(), grid.texels)) {
        const Vec2 pivot = (Vec2(foot) + Vec2{0.5f, 0.5f}) * Vec2{1 / float(texels.W), 1 / float(texels.H)};
        sprite = Sprite::Create(texture, pivot, grid.texels);
        view->SetSprite(sprite);
    }
    texels.ShowOn(*texture);
    view->GetNode().SetPosition(grid.Middle(at));
    view->SetEnabled(true);
}

void VoidToyView::Hide() {
    if (view && view->EnabledSelf()) view->SetEnabled(false);
}

} // namespace Marrowvane
