/*
 * Turns a key into a popup of words beside the picture that the key stands for. Show fills the
 * popup before it is placed, because the place depends on the size of what was filled in; Follow
 * repeats only the placing, with the key that Show kept. On the desktop the terms have a box of
 * their own, which the popup must keep clear of, while on touch they go into the popup itself.
 */
#include "transcend/void/VoidTips.h"

#include "progression/VoidPerks.h"
#include "transcend/void/VoidWords.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;

constexpr int Texel = VoidShapes::Texel;

} // namespace

void VoidTips::Show(VoidKey key) {
    const VoidPopup::Content told = VoidWords::Told(key, map.touch, s.peek);
    const std::string words = VoidWords::Terms(key, told);
    shown = key;
    if (!map.touch) terms.Show(words);
    const std::string& below = map.touch ? words : std::string();
    // With nothing to tell the popup goes, but the key stays in shown, and on the desktop the
    // terms stay as they were just set.
    if (told.lines.empty() && below.empty()) return popup.Hide();
    popup.Fill(told, below);
    Place();
}

void VoidTips::Hide() {
    popup.Hide();
    terms.Hide();
    shown = {};
}

void VoidTips::Follow() {
    // Place ends by showing the popup, so a hidden one must be left alone here or it would come
    // back.
    if (popup.Shown()) Place();
}

TexelRect VoidTips::PicOf(VoidKey key) const {
    switch (key.kind) {
        case VoidKey::Branch: return map.WorldToScreen(map.PicOf(*Board::BranchById(key.id)));
        case VoidKey::Trunk: return map.WorldToScreen(map.PicOf(*Board::TrunkById(key.id)));
        case VoidKey::Homeward: return map.WorldToScreen(map.HomewardPic());
        case VoidKey::Origin: return map.WorldToScreen(origin.Pic());
        // The card's index is the door's position in the array, so DoorById must return a pointer
        // into Board::Doors itself.
        case VoidKey::Door: return map.CardPic(int(Board::DoorById(key.id) - Board::Doors.data()));
        case VoidKey::Item: return map.PicOf(*VoidPerks::ItemById(key.id));
        case VoidKey::Dust: return map.dust;
        case VoidKey::Stars: return map.stars;
        default: return map.cycle;
    }
}

// Beside the thing, and clear of the box of terms.
void VoidTips::Place() {
    const TexelRect pic = PicOf(shown);
    if (map.touch) return PlaceOnPhone(pic);
    constexpr float Edge = 24, Shadow = 6, Free = 12;
    const auto snap = [](float v) { return Round(v / Texel) * Texel; };
    const auto width = float(Texel * map.W), height = float(Texel * map.H);
    const Vec2 size = popup.Size();
    const bool inPanel = shown.kind == VoidKey::Item || shown.kind == VoidKey::Door || shown.kind == VoidKey::CycleLine;
    const float gap = inPanel ? 42 : 24, middle = float(Texel * pic.Middle().y);
    const float afterX = float(Texel * pic.Right()) + gap, beforeX = float(Texel * pic.x) - gap - size.x;
    // Right of the picture if it fits, else left: at a width of 1920, a popup 400 wide starting at
    // 1500 would end at 1900, past 1896, and changes sides. The outer max lets the upper edge win
    // when the popup is too tall for both.
    Vec2 at{afterX + size.x <= width - Edge ? afterX : std::max(Edge, beforeX), std::max(Edge, std::min(middle - size.y / 2, height - Edge - size.y))};
    if (terms.Shown()) {
        // On narrow screens the tree's names reach into the lower corner; above them is nothing but the readings.
        const bool inTree = !inPanel && shown.kind != VoidKey::Dust && shown.kind != VoidKey::Stars, high = inTree && map.Folded();
        const float top = high ? float(Texel * map.readings.Bottom()) + Free : height - VoidTermBox::FromCorner - terms.Size().y;
        terms.HangAt(high ? top : 0);
        const auto beside = [&](float left) { return left + size.x + Shadow + Free <= width - terms.Size().x - VoidTermBox::FromCorner; };
        const bool level = high ? at.y < top + terms.Size().y + Free : at.y + size.y + Shadow + Free > top;
        // Both boxes share a height and would touch. The other side of the picture is tried first,
        // since it keeps the popup level with it; only then does the popup move below or above the
        // terms.
        if (level && !beside(at.x)) {
            if (beforeX >= Edge && beside(beforeX)) at.x = beforeX;
            else at.y = high ? top + terms.Size().y + Free : std::max(Edge, top - Free - Shadow - size.y);
        }
    }
    popup.Show({snap(at.x), snap(at.y)});
}

void VoidTips::PlaceOnPhone(const TexelRect& pic) {
    const int w = CeilToInt(popup.Size().x / Texel), h = CeilToInt(popup.Size().y / Texel);
    const TexelPoint at = [&]() -> TexelPoint {
        switch (shown.kind) {
            case VoidKey::Door: return map.layout.PopupForDrawer(pic, w, h);
            case VoidKey::CycleLine: return map.layout.PopupBelow(pic, w, h);
            case VoidKey::Origin: return map.layout.PopupAbove(pic, w);  // it speaks of the branches, and hides none
            case VoidKey::Item: case VoidKey::Dust: case VoidKey::Stars: return map.layout.PopupForPanel(pic, w, h);
            default: return map.layout.PopupForWorld(pic, w, h);
        }
    }();
    // Kept in texels for Covers; the desktop path never sets it.
    place = {at.x, at.y, w, h};
    popup.Show({float(Texel * at.x), float(Texel * at.y)});
}

} // namespace Marrowvane
