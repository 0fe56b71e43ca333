/*
 * Works out where things lie on the touch screen of the void, in texels, and draws nothing.
 * Measure sets the scale and the safe edges that the other methods build on, so it has to come
 * first and again when the screen changes. Pan, zoom and View together define both conversions
 * between world and screen. Rows places the parts of the shop in scrolled content, and the star,
 * popup and plate helpers derive their rectangles from those numbers.
 */
#include "transcend/void/touch/VoidTouchLayout.h"

#include "kit/UiScale.h"

namespace Marrowvane {
namespace {

// Where both limits can't be kept, the lower one wins.
int Within(int v, int low, int high) { return std::max(std::min(v, high), low); }

} // namespace

void VoidTouchLayout::Measure(int width, int height, Rect safe, int n, int cornerPad) {
    scale = std::max(n, 1);
    const auto texel = float(scale);
    screenWidth = CeilToInt(float(width) / texel);
    screenHeight = CeilToInt(float(height) / texel);
    left = UiScale::InsetTexels(safe.x, scale);
    // The safe area counts from the bottom and texels from the top, so the top inset is what
    // remains above the safe area.
    top = UiScale::InsetTexels(float(height) - safe.Top(), scale);
    // The screen's size rounds up to cover it, the safe edges round down to stay inside. The small
    // addition keeps a quotient such as 359.9999 from losing a texel.
    right = FloorToInt(safe.Right() / texel + 0.001f);
    bottom = FloorToInt((float(height) - safe.y) / texel + 0.001f);
    padLeft = left <= 0 ? cornerPad : 0;
    // Padding is for a side where the safe area reaches the screen's edge. One texel of difference
    // is allowed for rounding: 1081 pixels at scale 3 give a width of 361 but a right edge of 360.
    padRight = screenWidth - right <= 1 ? cornerPad : 0;
}

// --- The view ---

TexelRect VoidTouchLayout::View() const {
    // At zoom 1 the view leaves room for the panel, otherwise it runs to the right edge. On a
    // screen too narrow for that, the two ends are swapped so that the size doesn't turn negative.
    const int from = left + Rail, to = zoom == 1 ? right - PanelW : right;
    return {std::min(from, to), std::min(top, bottom), std::abs(to - from), std::abs(bottom - top)};
}

Vec2 VoidTouchLayout::Seen() const {
    const TexelRect view = View();
    return Vec2{float(view.width), float(view.height)} / float(zoom);
}

void VoidTouchLayout::SetPan(int x, int y) {
    const Vec2 seen = Seen();
    // If more is seen than there is, the world is centred. Otherwise, with a range of 0 to 200 and
    // 120 seen, x stays between 0 and 80.
    panX = seen.x >= float(PanXMax - PanXMin) ? RoundToInt(float(PanXMin + PanXMax) / 2 - seen.x / 2) : Within(x, PanXMin, PanXMax - CeilToInt(seen.x));
    // Vertically a view that is tall enough stands on the world's bottom instead of being centred.
    panY = seen.y >= float(LeastWhole) ? RoundToInt(float(WorldBottom) - seen.y) : Within(y, PanTop, WorldBottom - CeilToInt(seen.y));
}

void VoidTouchLayout::PanRest(int nextY) {
    const Vec2 seen = Seen();
    // A negative nextY rests at the bottom. Otherwise that height comes 35% down the view: 500
    // with 200 seen gives a pan of 430.
    SetPan(RoundToInt(float(PanCentre) - seen.x / 2), RoundToInt(nextY < 0 ? float(WorldBottom) - seen.y : float(nextY) - 0.35f * seen.y));
}

void VoidTouchLayout::SetZoom(int z, TexelPoint anchor) {
    // Asked twice, before and after the change, because the view itself depends on the zoom and
    // may no longer contain the anchor.
    const auto held = [&] {
        const TexelRect view = View();
        return TexelPoint{Within(anchor.x, view.x, view.Right()), Within(anchor.y, view.y, view.Bottom())};
    };
    // This must be read before the zoom changes, as it finds the world point that is to stay under
    // the anchor. If that is at 100 and the anchor 60 texels into the view, zoom 2 puts the corner
    // at 70; SetPan may still shift it to keep its limits.
    const Vec2 world = ScreenToWorld(held());
    zoom = z;
    drawer = sheet = false;
    const TexelRect view = View();
    const Vec2 corner = world - (Vec2(held()) - Vec2{float(view.x), float(view.y)}) / float(z);
    SetPan(RoundToInt(corner.x), RoundToInt(corner.y));
}

Vec2 VoidTouchLayout::WorldToScreen(Vec2 world) const {
    const TexelRect view = View();
    return (world - Vec2{float(panX), float(panY)}) * float(zoom) + Vec2{float(view.x), float(view.y)};
}

// The exact reverse of WorldToScreen; change both together, or hits and pictures drift apart.
Vec2 VoidTouchLayout::ScreenToWorld(Vec2 screen) const {
    const TexelRect view = View();
    return (screen - Vec2{float(view.x), float(view.y)}) / float(zoom) + Vec2{float(panX), float(panY)};
}

// --- The panel ---

void VoidTouchLayout::Rows(bool powerOpen, int shelves, bool (*isOpen)(int shelf)) {
    constexpr int StarRows = 3, ClosedShelf = 27;
    // -1 says that there is no power row; the strip then moves up into its place.
    powerY = powerOpen ? RowGap : -1;
    stripY = powerOpen ? RowGap + Hit + RowGap : RowGap;
    int y = stripY + StarRows * Hit + RowGap;
    for (int i = 0; i < std::min(shelves, MaxShelves); ++i) {
        shelfY[std::size_t(i)] = y;
        y += isOpen(i) ? Hit : ClosedShelf;
    }
    content = y + RowGap;
    // Opening or closing a shelf changes the content's height, so the old scroll is set again
    // against the new one.
    SetScroll(scroll);
}

// Here y is a place on the screen, already scrolled. What is fully visible stays put; otherwise
// the shortest move brings it in, with a gap to the edge.
void VoidTouchLayout::Reveal(int y, int height) {
    if (y < BodyTop()) SetScroll(scroll + y - BodyTop() - RowGap);
    else if (y + height > bottom) SetScroll(scroll + y + height - bottom + RowGap);
}

TexelRect VoidTouchLayout::ScrollBar() const {
    if (MaxScroll() < 1) return {};
    // The thumb's share is the body's share of the content: 200 of 400 gives 100. It doesn't
    // shrink below 12.
    const int thumb = std::max(12, RoundToInt(float(BodyH()) * float(BodyH()) / float(content)));
    return {right - 2, BodyTop() + RoundToInt(float((BodyH() - thumb) * scroll) / float(MaxScroll())), 1, thumb};
}

TexelRect VoidTouchLayout::HitOf(int column, int y) const {
    // The outer columns reach a little further, so the fingers have more room at the panel's
    // edges.
    constexpr int Last = 4, Edge = 6;
    if (column == 0) return {PanelX(), y, Hit + Edge, Hit};
    return {X0() + Hit * column, y, column == Last ? Hit + Edge : Hit, Hit};
}

VoidTouchLayout::Cell VoidTouchLayout::StarCell(int star, int split) {
    if (split < 0 || star < split) return {0, star};
    // After the split the stars fill column by column: with 3 to a column and a split of 2, star 7
    // is in column 2, row 2, counted from 0. A negative split puts them in column 0.
    return {(star - split) / StarsPerRow + 1, (star - split) % StarsPerRow};
}

TexelRect VoidTouchLayout::StarHit(int star, int split) const {
    const Cell at = StarCell(star, split);
    return HitOf(at.column, Y(stripY + Hit * at.row));
}

TexelRect VoidTouchLayout::StarPic(int star, int split) const {
    const Cell at = StarCell(star, split);
    return {right - 174 + Hit * at.column, Y(stripY + 12 + Hit * at.row), StarPicSide, StarPicSide};
}

// --- Popups ---

int VoidTouchLayout::BesideY(const TexelRect& pic, int h) const { return Within(pic.y + pic.height / 2 - h / 2, top + 2, bottom - h - 2); }

TexelPoint VoidTouchLayout::PopupForPanel(const TexelRect& pic, int w, int h) const { return {std::max(PanelX() - w - 6, left + 2), BesideY(pic, h)}; }

TexelPoint VoidTouchLayout::PopupForDrawer(const TexelRect& pic, int w, int h) const { return {Within(left + 218, left + 2, right - w - 2), BesideY(pic, h)}; }

TexelPoint VoidTouchLayout::PopupBelow(const TexelRect& pic, int w, int h) const {
    return {Within(pic.x, left + 2, right - w - 2), Within(pic.Bottom() + 6, top + 2, bottom - h - 2)};
}

TexelPoint VoidTouchLayout::PopupAbove(const TexelRect& pic, int w) const { return {Within(pic.Middle().x - w / 2, left + 2, right - w - 2), top + 2}; }

TexelPoint VoidTouchLayout::PopupForWorld(const TexelRect& pic, int w, int h) const {
    const int centred = Within(pic.x + pic.width / 2 - w / 2, left + 2, right - 2 - w);
    // Above comes first, then right, then left, each only if the whole popup fits there. Below is
    // the last resort and is pushed into the safe area, even if it then covers the picture.
    if (pic.y - h - 6 >= top + 2) return {centred, pic.y - h - 6};
    if (pic.Right() + 8 + w <= right - 2) return {pic.Right() + 8, BesideY(pic, h)};
    if (pic.x - w - 8 >= left + 2) return {pic.x - w - 8, BesideY(pic, h)};
    return {centred, PopupBelow(pic, w, h).y};
}

// --- Helpers ---

TexelRect VoidTouchLayout::WidenToHit(const TexelRect& pic) {
    const int w = std::max(Hit, pic.width), h = std::max(Hit, pic.height);
    // Grows around the middle: for a least size of 30, a picture 10 wide at 50 gets a hit area
    // from 40 to 70.
    return {pic.x + pic.width / 2 - w / 2, pic.y + pic.height / 2 - h / 2, w, h};
}

TexelRect VoidTouchLayout::ClipToPlate(const TexelRect& view, int plateW, int plateH) {
    const int left = std::max(0, view.x), right = std::min(plateW, view.Right()), top = std::max(0, view.y), bottom = std::min(plateH, view.Bottom());
    return left < right && top < bottom ? TexelRect{left, top, right - left, bottom - top} : TexelRect{};
}

TexelPoint VoidTouchLayout::OriginOnPlate(TexelPoint origin, const TexelRect& view, int n, int screenW, int screenH, int plateW,
                                          int plateH, TexelPoint fallback) {
    if (!view.Contains(origin)) return fallback;
    const auto along = [n](int at, int plate, int screen) {
        // The half aims at the texel's middle. Texel 10 at scale 3 is pixel 31.5, which on a plate
        // of 108 for 1080 pixels is 3.
        return Clamp(FloorToInt((float(at) + 0.5f) * float(n) * float(plate) / float(screen)), 0, plate - 1);
    };
    return {along(origin.x, plateW, screenW), along(origin.y, plateH, screenH)};
}

} // namespace Marrowvane
