/*
 * Shows which sources bring in the damage or the gold, as a bar of coloured segments with a row of
 * name and percentage for each. Build makes the body and its key and restores the saved state.
 * Update then places the field in each frame and, while it is open, reads the Contribution figures
 * every quarter of a second. Next changes the state, saves it and calls Paint, which makes the
 * next Update refresh at once.
 */
#include "hud/ContributionField.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/core/Preferences.h"
#include "engine/core/Text.h"
#include "hud/PanelBar.h"
#include "hud/RightPanelController.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "run/PlayfieldBounds.h"
#include "text/NumberFormat.h"

namespace Marrowvane {

namespace {

constexpr float Width = 291, Gap = 12, Bottom = 30, Spacing = 6, BarHeight = 24, RowTight = 6, Swatch = 12, KeyHeight = 36, KeyBaseline = 27;
constexpr double RefreshInterval = 0.25, StaysUpFor = 1;
constexpr Color PlateInk{0.06f, 0.08f, 0.09f, 0.6f}, BarInk{0, 0, 0, 0.35f}, Cream{1, 0.92f, 0.75f};
constexpr const char *OpenKey = "rightpanel.contrib", *KindKey = "rightpanel.contrib.kind";

void SetHeight(Node* node, float height) {
    auto* element = node->GetOrAdd<LayoutElement>();
    element->minHeight = element->preferredHeight = height;
    element->flexibleWidth = 1;
}

// Along the top of its parent.
void PlaceLine(Label& text, float left, float right, float top = 0) {
    Node& node = text.GetNode();
    node.SetAnchors({0, 1}, {1, 1});
    node.SetPivot({0.5f, 1});
    node.SetOffsetMin({left, -top - UiFonts::LineHeight(TextRole::Caption)});
    node.SetOffsetMax({-right, -top});
}

} // namespace

ContributionField* ContributionField::Build(Node* panel, const CutleryTable* table) {
    Node* root = Node::CreateRect("Contribution", panel);
    // The panel's own layout passes it by, since Place sets the position itself.
    root->Add<LayoutElement>()->ignore = true;
    root->SetAnchor({0, 0});
    // With the pivot at its right edge and the anchor at the panel's lower left corner, the field
    // grows to the left and upwards, out of the panel.
    root->SetPivot({1, 0});
    root->SetSizeDelta({Width, 0});
    auto* column = root->Add<LinearLayout>();
    column->spacing = Spacing;
    column->expandWidth = true;
    root->Add<FitToContent>()->height = true;

    auto* field = root->Add<ContributionField>();
    field->table = table;
    field->open = Preferences::GetInt(OpenKey) != 0;
    field->kind = Preferences::GetInt(KindKey) != 0 ? Contribution::Kind::Gold : Contribution::Kind::Damage;
    // Body and key must both exist before Paint and Place, which use them without a check.
    field->BuildBody();
    field->BuildKey();
    field->Paint();
    field->Place();
    return field;
}

// At the screen's lower edge, and above the boon cards while they would cover it.
void ContributionField::Place() {
    const double now = Time::Real();
    if (const Rect offer = PlayfieldBounds::Offer(); offer.width > 0) {
        // When closed only the key counts, as the root keeps its full width of 291 and would seem
        // to be in the way too early.
        const Rect own = open ? GetNode().WorldRect() : key->GetNode().WorldRect();
        // The gap is in canvas units while the rects are in world units, hence the scale. Each
        // frame of overlap renews the time: if the cards go at second 10, the field comes down at
        // second 11.
        if (offer.Right() + Gap * GetNode().WorldScale().x > own.Left()) upUntil = now + StaysUpFor;  // the next cards may follow at once
    }
    const float bottom = now < upUntil ? PlayfieldBounds::CardsTop() + Gap : Bottom + Round(UiScale::BottomCanvas());
    if (const Vec2 at{-Gap, bottom}; at != GetNode().AnchoredPosition()) GetNode().SetAnchoredPosition(at);
}

void ContributionField::BuildBody() {
    body = RightPanelController::MakeContent("Body", &GetNode());
    auto* plate = body->Add<Image>();
    plate->SetSprite(PixelSprites::PlateFlat());
    plate->SetType(Image::Type::Sliced);
    plate->SetColor(PlateInk);
    plate->takesPointers = false;
    body->Get<LinearLayout>()->padding = {9, 9, 9, 6};
    bar = &UiKit::MakeImage(body, "Bar", PixelSprites::Solid(), BarInk)->GetNode();
    SetHeight(bar, BarHeight);
    for (Row& row : rows) {
        row.segment = UiKit::MakeImage(bar, "Segment", PixelSprites::Solid(), Color::White());
        // Anchored to the bar's left edge over its full height, so Show only has to set x and
        // width.
        row.segment->GetNode().SetAnchors({0, 0}, {0, 1});
        row.segment->GetNode().SetPivot({0, 0.5f});
        row.segment->GetNode().SetActive(false);

        row.node = Node::CreateRect("Row", body);
        // The row is 6 units lower than its line of text, which hangs out below and so brings the
        // rows closer together.
        SetHeight(row.node, UiFonts::LineHeight(TextRole::Caption) - RowTight);
        row.swatch = UiKit::MakeImage(row.node, "Swatch", PixelSprites::Solid(), Color::White());
        UiKit::Hang(row.swatch->GetNode(), {0, 0.5f}, {3, 0}, {Swatch, Swatch});
        row.name = UiKit::MakeText(row.node, {}, TextRole::Caption, TextAnchor::UpperLeft, Cream);
        PlaceLine(*row.name, 24, 0);
        row.percent = UiKit::MakeText(row.node, {}, TextRole::Caption, TextAnchor::UpperRight, Cream);
        PlaceLine(*row.percent, 0, 3);
        row.node->SetActive(false);
    }
}

void ContributionField::BuildKey() {
    Node* head = Node::CreateRect("Head", &GetNode());
    SetHeight(head, KeyHeight);
    const PanelBar::Key made = PanelBar::AddKey(head, "Relay", "dps", TextRole::Caption, 0, [this] { Next(); });
    key = made.image;
    keyText = made.text;
    Node& node = key->GetNode();
    node.SetAnchor({1, 1});
    node.SetPivot({1, 1});
    // Measured for both labels, so the key keeps its width when they change. The size is rounded
    // up to a multiple of 3: a text of 40 needs 58 and gets 60.
    const float widest = std::max(keyText->Measure("dps").x, keyText->Measure("gps").x);
    const Vec2 size{std::ceil((widest + 18) / 3) * 3, KeyHeight};
    node.SetSizeDelta(size);
    node.SetAnchoredPosition({});
    node.Add<CanvasGroup>()->SetAlpha(0.8f);
    UiKit::PressAtLeast(key, size, 8);
}

void ContributionField::Next() {
    // The old kind is kept because both lines below need it, and kind must be set before open
    // changes. Closed goes to open with damage, that to open with gold, and that to closed with
    // the kind back at damage.
    const bool gold = kind == Contribution::Kind::Gold;
    kind = open && !gold ? Contribution::Kind::Gold : Contribution::Kind::Damage;
    open = !open || !gold;
    Preferences::SetInt(OpenKey, open ? 1 : 0);
    Preferences::SetInt(KindKey, kind == Contribution::Kind::Gold ? 1 : 0);
    Preferences::Flush();
    Paint();
}

void ContributionField::Paint() {
    if (body->ActiveSelf() != open) body->SetActive(open);
    PanelBar::Paint(key, open);
    // A closed field says dps, which is what the next click opens.
    SetLabel(open && kind == Contribution::Kind::Gold ? "gps" : "dps");
    refreshedAt = Time::LongAgo;
}

void ContributionField::SetLabel(std::string_view text) {
    keyText->SetText(text);
    // Counted in steps of 3 units, after the new text is set. A key of 60 with a text of 45 leaves
    // 5 steps, which cannot be halved, so the left edge moves in by one step.
    const bool odd = RoundToInt((key->GetNode().Size().x - keyText->PreferredWidth()) / 3) % 2 != 0;
    PlaceLine(*keyText, odd ? 3 : 0, 0, KeyBaseline - UiFonts::Baseline(TextRole::Caption));
}

void ContributionField::Update() {
    Place();
    // Until the layout has given the bar a width there is nothing to share out. refreshedAt stays
    // as it was, so the next frame tries again.
    if (!open || Time::Real() - refreshedAt < RefreshInterval || bar->Size().x <= 0) return;
    refreshedAt = Time::Real();
    Refresh();
}

// The largest four by name, all others together.
void ContributionField::Refresh() {
    std::array<double, Contribution::MaxSources> values{};
    std::array<int, Contribution::MaxSources> order{};
    const int count = std::min(Contribution::Count(), Contribution::MaxSources);
    double total = 0;
    for (int i = 0; i < count; ++i) {
        order[std::size_t(i)] = i;
        total += values[std::size_t(i)] = Contribution::Read(kind, i);
    }
    // A stable sort leaves equal sources in their own order, so they don't swap places from one
    // refresh to the next.
    std::stable_sort(order.begin(), order.begin() + count, [&](int a, int b) { return values[std::size_t(a)] > values[std::size_t(b)]; });

    std::size_t shown = 0;
    float x = 0;
    double rest = 0;
    for (int i = 0; i < count; ++i) {
        const int source = order[std::size_t(i)];
        const double value = values[std::size_t(source)];
        if (value <= 0) break;
        // The last row is kept for the others. Of 50, 30, 10, 5, 3 and 2 the first four get rows
        // and the rest is 5; with exactly five sources the fifth is shown as the others too.
        if (shown + 1 < rows.size()) x = Show(rows[shown++], Contribution::IdAt(source), value / total, x);
        else rest += value;
    }
    if (rest > 0) Show(rows[shown++], Contribution::Other, rest / total, x);
    for (; shown < rows.size(); ++shown) Hide(rows[shown]);
}

float ContributionField::Show(Row& row, std::string_view id, double share, float x) {
    // At least 3 units, so that a tiny share can still be seen, but never beyond the end of the
    // bar. On a bar of 270 a share of 0.004 would be 1 unit and gets 3.
    const float whole = bar->Size().x, width = std::min(std::max(3.f, std::floor(float(share) * whole)), std::max(0.f, whole - x));
    Node& segment = row.segment->GetNode();
    segment.SetActive(true);
    segment.SetAnchoredPosition({x, 0});
    // Stretched over the bar's height less 6, which leaves 3 free above and below.
    segment.SetSizeDelta({width, -6});
    row.node->SetActive(true);
    // Colours and names are looked up only when the row changes its source. Hide leaves id and
    // percentShown alone, so a row that returns with the same source is still right.
    if (row.id != id) {
        row.id = id;
        const Color color = Contribution::ColorOf(id, table);
        row.segment->SetColor(color);
        row.swatch->SetColor(color);
        row.name->SetText(Text::Capitalized(Contribution::DisplayName(id, table)));
    }
    const int percent = Clamp(RoundToInt(float(share) * 100), 0, 100);
    if (percent != row.percentShown) {
        row.percentShown = percent;
        // A share that rounds to 0 still brought something in, so it reads <1.
        row.percent->SetText(NumberFormat::Percent(percent == 0 ? "<1" : std::to_string(percent)));
    }
    return x + width;
}

void ContributionField::Hide(Row& row) {
    if (row.node->ActiveSelf()) row.node->SetActive(false);
    if (row.segment->GetNode().ActiveSelf()) row.segment->GetNode().SetActive(false);
}

} // namespace Marrowvane
