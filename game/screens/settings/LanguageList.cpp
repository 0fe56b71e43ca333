#include "settings/LanguageList.h"

#include "engine/canvas/Layout.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiSprites.h"
#include "settings/WindowParts.h"
#include "text/Loc.h"

namespace Marrowvane {
namespace {

constexpr int MostColumns = 3;
constexpr float SidePadding = 18, MarkGap = 18, MarkSize = 24, PickSize = 12, Frame = 2 * SidePadding + MarkGap + MarkSize;

LanguageList::Row MakeRow(Node* parent, const std::string& code) {
    LinearLayout* row = WindowParts::Row(parent, "Row_" + code, MarkGap);
    row->padding = {SidePadding, SidePadding, 9, 9};
    row->align = TextAnchor::MiddleLeft;
    Node& node = row->GetNode();
    auto* plate = node.Add<Image>();
    UiSprites::Paint(plate, UiSprites::SkinPanelInset(), PixelSprites::Inset(), UiKit::RowColor);

    Image* mark = UiKit::MakeImage(&node, "Radio", PixelSprites::Dot(), {0.12f, 0.1f, 0.1f});
    WindowParts::Hold(mark->GetNode(), MarkSize, MarkSize);
    Image* pick = UiKit::MakeImage(&mark->GetNode(), "Pick", PixelSprites::Solid(), UiKit::PrimaryFallback);
    pick->GetNode().SetSizeDelta({PickSize, PickSize});

    Label* name = UiKit::MakeText(&node, Loc::NativeName(code), TextRole::Body, TextAnchor::MiddleLeft, Color::White());
    UiFonts::ApplyFor(name, TextRole::Body, code);
    name->GetNode().Add<LayoutElement>()->flexibleWidth = 1;
    return {code, &node, plate, pick};
}

// Every column is as wide as its widest name needs.
std::vector<float> ColumnWidths(const std::vector<LanguageList::Row>& rows, std::size_t columns) {
    std::vector<float> widths(columns);
    for (std::size_t i = 0; i < rows.size(); ++i)
        widths[i % columns] = std::max(widths[i % columns], UiMotion::SnapUp(rows[i].node->InChildren<Label>(true)->PreferredWidth()) + Frame);
    return widths;
}

float Sum(const std::vector<float>& widths) {
    float sum = -LanguageList::Spacing;
    for (float width : widths) sum += width + LanguageList::Spacing;
    return sum;
}

} // namespace

LanguageList LanguageList::Build(Node* parent, float room) {
    LanguageList list;
    for (const std::string& code : Loc::Languages()) list.rows.push_back(MakeRow(parent, code));
    std::size_t columns = list.rows.size() > 2 ? MostColumns : 1;
    std::vector<float> widths = ColumnWidths(list.rows, columns);
    while (columns > 1 && Sum(widths) > room) widths = ColumnWidths(list.rows, --columns);
    list.width = Sum(widths);
    list.lines = int((list.rows.size() + columns - 1) / columns);

    Node* line = nullptr;
    for (std::size_t i = 0; i < list.rows.size() || i % columns > 0; ++i) {
        if (i % columns == 0) line = &WindowParts::Row(parent, "LangLine", Spacing)->GetNode();
        Node* cell = i < list.rows.size() ? list.rows[i].node.Get() : Node::CreateRect("Pad", line);
        cell->SetParent(line);
        WindowParts::Hold(*cell, widths[i % columns], 0)->flexibleWidth = 1;
    }
    return list;
}

void LanguageList::Choose(const std::string& code) const {
    for (const Row& row : rows) row.pick->SetEnabled(row.code == code);
}

void LanguageList::SetRowHeight(float height) const {
    constexpr float Accents = 54;  // from which on they fit above capital letters
    for (const Row& row : rows) {
        WindowParts::Hold(*row.node, 0, height)->flexibleWidth = 1;
        UiFonts::ApplyFor(row.node->InChildren<Label>(true), height < Accents ? TextRole::Small : TextRole::Body, row.code);
    }
}

} // namespace Marrowvane
