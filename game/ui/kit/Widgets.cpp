/*
 * Builds and drives small interface pieces. RunningBorder and AutoSwitch make their child images
 * once and afterwards only move, resize, recolour or switch them, the border in LateUpdate and the
 * switch when its state differs from the one last painted. RuntimeSheet packs pixel blocks in rows
 * onto shared textures and returns sprites that point into them. BezierLineUI turns the positions
 * of two nodes into a chain of bars, each added by AddBar.
 */
#include "game/ui/kit/Widgets.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Pointer.h"
#include "game/ui/kit/PixelSprites.h"
#include "game/ui/kit/UiKit.h"
#include "game/ui/kit/UiMotion.h"
#include "game/ui/kit/UiSfx.h"

namespace Marrowvane {

RunningBorder* RunningBorder::Attach(Node* target) {
    Node* node = Node::CreateRect("RunningBorder", target);
    node->Stretch(-UiMotion::Texel, -UiMotion::Texel, -UiMotion::Texel, -UiMotion::Texel);
    if (!target->InParents<RectClip>()) node->Add<Canvas>()->takesPointers = false;
    auto* border = node->Add<RunningBorder>();
    for (auto& part : border->parts) {
        Image* dash = UiKit::MakeImage(node, "Dash", PixelSprites::Solid(), Color::White());
        dash->GetNode().SetAnchor({0, 1});
        dash->GetNode().SetPivot({0, 1});
        // Must match shown = false: Hide returns early then and would leave the white dashes
        // visible.
        dash->SetEnabled(false);
        part = dash;
    }
    return border;
}

void RunningBorder::Pulse(float seconds) { pulseUntil = std::max(pulseUntil, Time::Real() + double(seconds)); }

void RunningBorder::SetInk(Color ink) {
    for (auto& part : parts)
        if (part) part->SetColor(ink);
}

void RunningBorder::Hide() {
    if (!shown) return;
    shown = false;
    for (auto& part : parts)
        if (part) part->SetEnabled(false);
}

void RunningBorder::LateUpdate() {
    if (!parts[0]) return;
    const Vec2 size = GetNode().Size();
    const int w = FloorToInt(size.x / UiMotion::Texel), h = FloorToInt(size.y / UiMotion::Texel);
    if ((!Running && Time::Real() >= pulseUntil) || w <= 2 || h <= 2) return Hide();
    // Corners count once, hence the 4: 10 by 6 texels make 2 * 16 - 4 = 28 cells.
    const int ring = 2 * (w + h) - 4;
    if (!UiMotion::Off()) offset = Repeat(offset + Time::RealDelta() * BaseSpeed * std::max(SpeedScale, 0.1f), float(ring));

    // Where a cell of the ring lies, clockwise from the top left, y downwards; and on which side.
    struct Cell { int x, y, side; };
    // The sides take w, h - 1, w - 1 and h - 2 cells, so each corner belongs to the side that
    // reaches it first. With w = 10 and h = 6, cell 9 is the top right corner, 10 lies just below
    // it and 27 just below the top left.
    const auto cellAt = [&](int i) -> Cell {
        i = Mod(i, ring);
        if (i < w) return {i, 0, 0};
        if ((i -= w) < h - 1) return {w - 1, i + 1, 1};
        if ((i -= h - 1) < w - 1) return {w - 2 - i, h - 1, 2};
        return {0, h - 2 - (i - (w - 1)), 3};
    };
    // A dash has only two images, so it must not reach a third side. With h = 4 as the short side
    // it gets 3 cells: from the last bottom cell it covers the 2 cells of the left side and ends
    // there.
    const int shortSide = std::min(w, h), length = shortSide < 6 ? shortSide - 1 : DashTexels;
    for (int dash = 0; dash < Pieces; ++dash) {
        const int first = FloorToInt(float(ring) * float(dash) / Pieces + offset);
        const int firstSide = cellAt(first).side;
        for (int half = 0; half < 2; ++half) {
            // Each half grows a box around its cells; right = -1 means it got none. In the 10 by 6
            // ring a dash from cell 7 covers 7 to 9 on top and 10 to 11 on the right, so its
            // halves measure 3 by 1 and 1 by 2.
            int left = w, right = -1, top = h, bottom = -1;
            for (int i = 0; i < length; ++i) {
                const Cell cell = cellAt(first + i);
                if ((cell.side == firstSide) != (half == 0)) continue;
                left = std::min(left, cell.x); right = std::max(right, cell.x);
                top = std::min(top, cell.y); bottom = std::max(bottom, cell.y);
            }
            Image* image = parts[std::size_t(dash * 2 + half)];
            if (!image) continue;
            image->SetEnabled(right >= 0);
            if (right < 0) continue;
            image->GetNode().SetAnchoredPosition({float(left) * UiMotion::Texel, -float(top) * UiMotion::Texel});
            image->GetNode().SetSizeDelta({float(right - left + 1) * UiMotion::Texel, float(bottom - top + 1) * UiMotion::Texel});
        }
    }
    shown = true;
}

RuntimeSheet& RuntimeSheet::Garden() {
    static RuntimeSheet sheet("GardenSheet", 512);
    return sheet;
}

Texture* RuntimeSheet::NewTexture(int w, int h) {
    Texture* texture = Texture::Create(w, h);
    texture->name = name + std::to_string(pages.size());
    return texture;
}

Sprite* RuntimeSheet::Add(std::span<const Color32> src, int w, int h, Vec2 pivot, float pixelsPerUnit, std::string spriteName) {
    const int blockW = w + 2 * Pad, blockH = h + 2 * Pad;
    Page own, *page = &own;
    if (blockW > size || blockH > size) {
        own.tex = NewTexture(blockW, blockH);
    } else {
        // Adding a page may move the older ones in the vector, so only the returned pointer is
        // valid afterwards.
        const auto open = [&] {
            Texture* texture = NewTexture(size, size);
            return &pages.emplace_back(Page{texture});
        };
        page = pages.empty() || !pages.back().tex ? open() : &pages.back();
        // Blocks stand in rows. On a 512 page five blocks of 100 fill 500, so the sixth starts a
        // new row past the tallest block of this one.
        if (page->x + blockW > size) {
            page->x = 0;
            page->y += page->rowH;
            page->rowH = 0;
        }
        // Tested after the row break, which may itself push the block off the page.
        if (page->y + blockH > size) page = open();
    }
    Texture& texture = *page->tex;
    for (int y = 0; y < blockH; ++y)
        for (int x = 0; x < blockW; ++x) {
            // Clamping repeats the outermost pixels in the padding, so filtering at the sprite's
            // edge blends in its own colours and not a neighbour's.
            const int fromX = Clamp(x - Pad, 0, w - 1), fromY = Clamp(y - Pad, 0, h - 1);
            texture.Pixels()[std::size_t(page->y + y) * std::size_t(texture.Width()) + std::size_t(page->x + x)] = src[std::size_t(fromY * w + fromX)];
        }
    texture.Apply();  // one upload a frame, however many blocks were added
    Sprite* sprite = Sprite::Create(&texture, Rect{float(page->x + Pad), float(page->y + Pad), float(w), float(h)}, pivot, pixelsPerUnit);
    sprite->name = std::move(spriteName);
    page->rowH = std::max(page->rowH, blockH);
    page->x += blockW;
    return sprite;
}

namespace {
constexpr Color PlateInk{0.1f, 0.12f, 0.14f, 0.92f}, PlateHover{0.17f, 0.2f, 0.23f, 0.95f}, Paper{0.95f, 0.95f, 0.92f}, Mid{0.52f, 0.55f, 0.57f},
    Deep{0.3f, 0.33f, 0.35f};
}

AutoSwitch* AutoSwitch::Create(Node* parent, std::string name, std::string_view text, TextRole role, Vec2 size, std::function<bool()> get,
                               std::function<void(bool)> set) {
    Image* plate = UiKit::MakeImage(parent, std::move(name), PixelSprites::Plate(), PlateInk);
    plate->SetType(Image::Type::Sliced);
    plate->takesPointers = true;
    Node* node = &plate->GetNode();
    node->SetSizeDelta(size);
    auto* result = node->Add<AutoSwitch>();
    result->get = std::move(get);
    result->set = std::move(set);
    result->plate = plate;

    // Sizes are counted in units of 3. A height of 60 gives box 7 and inset 4, so the box is 27 by
    // 21 and a margin of 3 centres the 21 by 15 check in it.
    int box = RoundToInt(size.y / 3 * 0.36f), inset = RoundToInt(size.y / 3 * 0.22f);
    if (box < 6) box = 5;
    if (inset < 4) inset = 3;
    const float right = 3 * float(inset), boxWidth = 3 * float(box) + 6;
    const auto place = [](Image* image, Vec2 anchor, Vec2 size, Vec2 position) {
        Node& at = image->GetNode();
        at.SetAnchor(anchor);
        at.SetPivot(anchor);
        at.SetSizeDelta(size);
        at.SetAnchoredPosition(position);
        return image;
    };
    Image* outer = place(UiKit::MakeImage(node, "Box", PixelSprites::Solid(), Deep), {1, 0.5f}, {boxWidth, 3 * float(box)}, {-right, 1.5f});
    Image* inner = UiKit::MakeImage(&outer->GetNode(), "Inner", PixelSprites::Solid(), PlateInk);
    inner->GetNode().Stretch(3, 3, 3, 3);
    const float margin = std::floor(float(box - 5) / 2) * 3;
    result->mark = place(UiKit::MakeImage(&outer->GetNode(), "Check", PixelSprites::Check(), PlateInk), {0, 0}, {21, 15}, {margin, margin});
    result->boxOuter = outer;
    result->boxInner = inner;

    result->label = UiKit::MakeText(node, text, role, TextAnchor::MiddleLeft, Mid);
    result->label->GetNode().name = "Label";
    result->label->GetNode().Stretch(right, 3, right + boxWidth + 6, 0);
    result->border = RunningBorder::Attach(node);
    // Comes last, because Paint uses the label, the box parts and the mark without checking them.
    result->Paint();
    return result;
}

void AutoSwitch::SetText(std::string_view text) {
    if (label) label->SetText(text);
}

void AutoSwitch::Paint() {
    const bool on = On();
    const int state = (on ? 1 : 0) + (hover ? 2 : 0);
    // Update calls this each frame, so a bool changed elsewhere shows up without recolouring an
    // unchanged switch. The -1 in painted matches no state and forces the colours.
    if (state == painted || !plate) return;
    painted = state;
    plate->SetColor(hover ? PlateHover : PlateInk);
    label->SetColor(on ? Paper : Mid);
    boxOuter->SetColor(on ? Paper : hover ? Mid : Deep);
    boxInner->SetColor(on ? Paper : hover ? PlateHover : PlateInk);
    mark->SetEnabled(on);
}

void AutoSwitch::PointerEnter(PointerEvent&) { hover = true; Paint(); }
void AutoSwitch::PointerExit(PointerEvent&) { hover = false; Paint(); }

void AutoSwitch::PointerClick(PointerEvent& event) {
    if (event.button != 0 || !set) return;
    const bool on = !On();
    set(on);
    UiSfx::Toggle(on);
    // Paint asks the getter again, so a setter that refuses the change leaves the old look.
    painted = -1;
    Paint();
}

void AddBar(MeshBuilder& mesh, Vec2 from, Vec2 to, float thickness, Color32 ink) {
    const Vec2 way = to - from, side = Vec2{-way.y, way.x}.Normalized() * (thickness / 2);
    const int first = mesh.AddVertex(from - side, ink);
    mesh.AddVertex(from + side, ink);
    mesh.AddVertex(to + side, ink);
    mesh.AddVertex(to - side, ink);
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first, first + 2, first + 3);
}

void BezierLineUI::Set(Node* a, Node* b) {
    pointA = a;
    pointB = b;
    MarkMesh();
}

void BezierLineUI::Fill(MeshBuilder& mesh) {
    if (!pointA || !pointB || segments < 1) return;
    const Vec2 a = GetNode().ToLocal(pointA->Position().XY()), b = GetNode().ToLocal(pointB->Position().XY()), d = b - a;
    // The middle control point stands off the chord by curveStrength of its length. For a = (0,
    // 0), b = (100, 0) and 0.18 it is (50, 18), and the curve itself rises to 9 at t = 0.5.
    const Vec2 left = Vec2{-d.y, d.x}.Normalized(), bow = (a + b) / 2 + left * (d.Length() * curveStrength);
    const Color32 ink = GetColor();
    Vec2 from = a;
    for (int i = 1; i <= segments; ++i) {
        const float t = float(i) / float(segments), u = 1 - t;
        const Vec2 to = a * (u * u) + bow * (2 * t * u) + b * (t * t);
        AddBar(mesh, from, to, thickness, ink);
        from = to;
    }
}

} // namespace Marrowvane
