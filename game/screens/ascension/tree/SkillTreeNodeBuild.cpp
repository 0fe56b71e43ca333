// What a node of the skill tree is made of.

#include "ascension/tree/SkillTreeNodeView.h"

#include "engine/core/Text.h"
#include "effects/art/TreeNodeIcons.h"
#include "hud/KitchenStripController.h"
#include "kit/KeepClear.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "progression/SkillTreeDef.h"
#include "text/NumberFormat.h"

namespace Marrowvane {

namespace {

constexpr Color ShadowInk{0.015f, 0.025f, 0.03f, 0.9f}, PillInk{0.08f, 0.06f, 0.05f}, GaugeBack{0.03f, 0.04f, 0.05f, 0.9f};

Image* MakePart(Node* parent, std::string name, Sprite* sprite, Color color, Vec2 size, Vec2 position = {}) {
    Image* image = UiKit::MakePlate(parent, std::move(name), sprite, color);
    image->GetNode().SetSizeDelta(size);
    image->GetNode().SetAnchoredPosition(position);
    return image;
}

// Anchor and pivot are fractions of the parent's and the image's own size; the position is the
// offset between the two points. With {1, 1}, {0.5, 0.5} and {-3, -3} the image's middle lies 3
// inside that corner on both axes.
void Hang(Image* image, Vec2 anchor, Vec2 pivot, Vec2 position) {
    Node& node = image->GetNode();
    node.SetAnchor(anchor);
    node.SetPivot(pivot);
    node.SetAnchoredPosition(position);
}

} // namespace

// Makes only the empty square, switched off. BuildLooks fills it later and relies on the def and
// size stored here. The view keeps a pointer to def, so def has to outlive it.
SkillTreeNodeView* SkillTreeNodeView::Build(Node* parent, const TreeNodeDef& def, float size) {
    Node* root = Node::CreateRect("node." + def.id, parent);
    root->SetActive(false);
    root->SetSizeDelta({size, size});
    root->Add<Image>()->SetColor(Color::Clear());  // takes the hits of the whole square
    root->Add<KeepClear>()->where = KeepClear::Where::Window;
    auto* view = root->Add<SkillTreeNodeView>();
    view->def = &def;
    view->size = size;
    return view;
}

void SkillTreeNodeView::BuildLooks() {
    const Vec2 socket{size + 6, size + 6};
    // The shadow hangs from the node itself and the other parts from the body, so moving the body
    // leaves the shadow in place.
    shadow = MakePart(&GetNode(), "Shadow", PixelSprites::Socket(), ShadowInk, socket, {0, -6});
    body = Node::CreateRect("Body", &GetNode());
    body->Stretch();
    frame = MakePart(body, "Frame", PixelSprites::Socket(), Color::White(), socket);
    plate = MakePart(body, "Plate", PixelSprites::Inset(), Color::White(), {size - 12, size - 12});
    BuildIcon();
    plateFx = plate->GetNode().Add<MotionOffset>();
    frameFx = frame->GetNode().Add<MotionOffset>();
    // Needs BuildIcon to have run. iconFx gets one entry per icon part in the same order, and a
    // corner badge counts as such a part.
    for (const auto& part : icon) iconFx.emplace_back(part->GetNode().Add<MotionOffset>());

    buyDot = MakePart(body, "BuyDot", PixelSprites::Plus(), FrameAffordable, {21, 21});
    Hang(buyDot, {1, 1}, {0.5f, 0.5f}, {-3, -3});
    buyDot->GetNode().SetActive(false);
    if (def->isMilestone) {
        star = MakePart(body, "Milestone", TreeNodeIcons::Get(TreeNodeIcons::Corner::Star), Color::White(), {24, 24});
        Hang(star, {0, 1}, {0, 1}, {-6, 6});
    }
    bracket = MakePart(body, "Hover", PixelSprites::Bracket(), Color::White(), {size + 24, size + 24});
    bracket->SetHollow(true);
    bracket->GetNode().SetActive(false);
}

// Its own picture, else the cutlery that it is about, else the glyph of what it does, else a letter.
void SkillTreeNodeView::BuildIcon() {
    const auto box = [&](const char* name, float edge) {
        Node* node = Node::CreateRect(name, body);
        node->SetSizeDelta({edge, edge});
        return node;
    };
    if (Sprite* own = def->icon) {
        AddIcon(PixelIcon::Fit(box("IconBox", size - 18), own));
        return AddCorner(def->badge);
    }
    if (Sprite* cutlery = TreeNodeIcons::CutleryArt(TreeNodeIcons::CutleryOf(def))) {
        AddIcon(PixelIcon::Head(box("HeadBox", 54), cutlery, UiMotion::Texel));
        // The cutlery's picture doesn't tell what the node does to it, so without a badge of its
        // own the corner is chosen from the def. The other two cases leave the corner empty then.
        Sprite* badge = def->badge;
        return AddCorner(badge ? badge : TreeNodeIcons::Get(TreeNodeIcons::CornerOf(def)));
    }
    if (Sprite* glyph = TreeNodeIcons::Get(TreeNodeIcons::GlyphOf(def))) {
        AddIcon(MakePart(body, "Icon", glyph, Color::White(), {48, 48}));
        return AddCorner(def->badge);
    }
    Label* letter = UiKit::MakeText(body, def->Name().empty() ? "?" : Text::Cut(def->Name(), 1), TextRole::Caption, TextAnchor::MiddleCenter, Color::White());
    letter->GetNode().SetSizeDelta({size, size});
    AddIcon(letter);
}

// Null is dropped here, so BuildLooks can go through the icon parts without checking them.
void SkillTreeNodeView::AddIcon(Graphic* part) {
    if (part) icon.emplace_back(part);
}

// It pokes one texel out of the frame.
void SkillTreeNodeView::AddCorner(Sprite* badge) {
    if (!badge) return;
    Image* corner = MakePart(body, "Corner", badge, Color::White(), {24, 24});
    Hang(corner, {0, 0}, {0, 0}, {-3, -3});
    AddIcon(corner);
}

SkillTreeNodeView::Pill SkillTreeNodeView::MakePill(std::string name, Vec2 anchor, Vec2 pivot, Vec2 position, Color ink) {
    Image* pill = MakePart(body, std::move(name), PixelSprites::Pill(), PillInk, {45, 36});
    Hang(pill, anchor, pivot, position);
    Label* text = UiKit::MakeText(&pill->GetNode(), "", TextRole::Small, TextAnchor::MiddleCenter, ink);
    // The text has a fixed width of its own, so Write only needs to resize the plate around it.
    text->GetNode().SetSizeDelta({200, UiFonts::LineHeight(TextRole::Small)});
    return {pill, text};
}

void SkillTreeNodeView::Pill::Write(std::string_view value) {
    text->SetText(value);
    // The 18 leaves 9 on either side of the centred text: 40 wide asks for 58 before snapping.
    // Short texts keep the 45 that MakePill began with.
    plate->GetNode().SetSizeDelta({std::max(UiMotion::SnapUp(text->PreferredWidth() + 18), 45.f), 36});
}

void SkillTreeNodeView::BuildGauge() {
    gauge = MakePart(body, "Gauge", PixelSprites::Solid(), GaugeBack, {size - 12, 12});
    // The pivot puts the gauge wholly outside the body, from 9 to 21 beyond its edge. The price
    // pill reaches from 12 inside to 24 outside at the same edge, so the two would overlap;
    // SetPrice shows the gauge only while there is no price.
    Hang(gauge, {0.5f, 0}, {0.5f, 1}, {0, -9});
    gauge->GetNode().SetActive(false);
    // Begins with no width and is held at its side, so it grows in one direction. With 3 free at
    // both ends, size - 18 fills it.
    gaugeFill = MakePart(&gauge->GetNode(), "Fill", PixelSprites::Solid(), KitchenStripController::JamColor, {0, 6});
    Hang(gaugeFill, {0, 0.5f}, {0, 0.5f}, {3, 0});
}

void SkillTreeNodeView::BuildSparks() {
    for (auto& spark : sparks) {
        spark = MakePart(body, "Spark", PixelSprites::Solid(), KitchenStripController::JamColor, {6, 6});
        spark->SetEnabled(false);
    }
}

void SkillTreeNodeView::ShowRank() {
    // Reads priceOn, so SetPrice has to settle that before it calls this.
    const bool shown = !priceOn && level >= 1 && (state == State::Adjacent || state == State::Open);
    if (!shown) return rank.Show(false);
    if (!rank.plate) rank = MakePill("Badge", {1, 0}, {0.5f, 0.5f}, {-3, 3}, UiKit::EffectInk);
    rank.Write(fmt::format("{}/{}", level, def->maxLevel));
    rank.Show(true);
}

// How a price stands to the jam there is: a trifle, payable, soon, or far off.
static int PriceBand(std::int64_t cost, std::int64_t jam) {
    // Also keeps the division below from meeting zero. With 200 jam, a cost up to 20 gives 0, up
    // to 200 gives 1, up to 2000 gives 2, and more gives 3.
    if (jam < 1) return 3;
    const double ratio = double(cost) / double(jam);
    if (cost <= jam) return ratio <= 0.1 ? 0 : 1;
    return ratio <= 10 ? 2 : 3;
}

void SkillTreeNodeView::SetPrice(std::int64_t cost, std::int64_t jam, bool show) {
    if (!body) return;
    constexpr Color cheap{0.55f, 1, 0.6f}, payable{0.5f, 0.8f, 1}, near{1, 0.42f, 0.38f}, far{0.72f, 0.36f, 0.34f};
    priceOn = cost >= 1 && show && (state == State::Adjacent || state == State::Open);
    if (gauge) gauge->GetNode().SetActive(!priceOn && state == State::Open && !affordable);
    ShowRank();
    if (!priceOn) {
        price.Show(false);
        // No shown price is below 1 and no band is negative, so -1 matches neither, and the next
        // price gets its text and colour anew.
        priceShown = priceBand = -1;
        return;
    }
    if (!price.plate) price = MakePill("Price", {0.5f, 0}, {0.5f, 1}, {0, 12}, KitchenStripController::JamColor);
    price.Show(true);
    if (cost != priceShown) price.Write(NumberFormat::Short(double(cost)));
    priceShown = cost;
    const int band = PriceBand(cost, jam);
    if (band == priceBand) return;
    priceBand = band;
    // The colours stand in the order of PriceBand's results, so a change to one needs the same
    // change in the other.
    price.text->SetColor(std::array{cheap, payable, near, far}[std::size_t(band)]);
}

} // namespace Marrowvane
