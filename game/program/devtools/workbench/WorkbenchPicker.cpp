/*
 * Shows a window over the canvas in which pictures are searched by name and one is handed to the
 * caller. Build makes the controls once and must come before Open, which stores the title and the
 * callback, empties the search and shows the window. Open and each change of the search run List,
 * which throws all rows away and makes them anew. Pressing a row closes the window and calls back;
 * closing it otherwise calls nobody.
 */
#include "devtools/workbench/WorkbenchPicker.h"

#include "engine/core/Text.h"
#include "kit/UiKit.h"

#include <fmt/format.h>

namespace Marrowvane {
namespace {

using Parts = ToolParts;
// Rows of 68 at steps of 76 leave a gap of 8.
constexpr float RowHeight = 68, RowStep = 76, Side = 30, WheelStep = 35;

} // namespace

void WorkbenchPicker::Build(Node& canvas, WorkbenchImages& choices) {
    images = &choices;
    veil = Parts::Box(&canvas, "Image Picker", {}, {0, 0, 0, 0.75f});
    veil->Stretch();
    Node* panel = Parts::Box(veil, "Picker Panel", {}, Parts::Panel);
    panel->Stretch(80, 60, 80, 60);
    heading = Parts::Text(panel, {Side, 20, 1100, 65}, {}, TextRole::Title);
    UiKit::Hang(Parts::Press(panel, {}, "닫기", [this] { Close(); }).button->GetNode(), {1, 1}, {-25, -22}, {150, 56});

    Node* field = Parts::Box(panel, "Search", {}, Parts::Control);
    field->SetAnchors({0, 1}, {1, 1});
    field->SetOffsetMin({Side, -170});
    field->SetOffsetMax({-Side, -105});
    search = field->Add<TextField>();
    const auto line = [field](std::string_view text, Color color) {
        Label* label = UiKit::MakeText(field, text, TextRole::Body, TextAnchor::MiddleLeft, color);
        label->GetNode().Stretch(15, 0, 15, 0);
        return label;
    };
    search->placeholder = line("파일 이름 / 경로 검색", {0.55f, 0.6f, 0.65f});
    search->placeholder->GetNode().Stretch(25, 0, 15, 0);  // the caret stands before it
    search->label = line({}, Parts::Ink);
    search->OnChanged.Add(search, [this](const std::string&) { List(); });

    Node* list = Parts::Box(panel, "Asset List", {}, {0.11f, 0.13f, 0.15f});
    list->Stretch(Side, Side, Side, 195);
    scroll = Parts::Scroll(list, WheelStep);
    rows = scroll->content;
    // The window was built visible, so it is hidden until Open.
    Close();
}

void WorkbenchPicker::Open(std::string_view newTitle, std::function<void(const WorkbenchImage&)> newChosen) {
    title = newTitle;
    chosen = std::move(newChosen);
    search->SetText({}, false);
    veil->SetActive(true);
    // Called directly, after the title and the empty search are set, because List reads both.
    List();
    search->Focus(true);
}

void WorkbenchPicker::List() {
    rows->DestroyChildren();
    // An empty query is found in every name at position 0, so without a search all pictures match.
    const std::string query = Text::FoldCase(Text::Trim(search->GetText()));
    int matches = 0;
    for (const WorkbenchImage& image : images->all) {
        if (Text::FoldCase(image.name).find(query) == std::string::npos) continue;
        // Counting goes on past the limit, so the heading tells the true number while only the
        // first 150 get a row. The count has already risen when AddRow is called, hence matches -
        // 1: the first match is row 0.
        if (matches++ < MostRows) AddRow(image, matches - 1);
    }
    rows->SetSizeDelta({0, RowStep * float(std::min(matches, MostRows))});
    scroll->JumpToTop();
    heading->SetText(fmt::format("{}  ·  {}개{}", title, matches, matches > MostRows ? " (검색으로 좁혀주세요)" : ""));
}

void WorkbenchPicker::AddRow(const WorkbenchImage& image, int row) {
    // The row keeps its own copy of the picture, since the list it came from can be read anew.
    const auto made = Parts::Press(rows, {}, image.name, [this, image] {
        Close();
        chosen(image);
    });
    Node& node = made.button->GetNode();
    node.SetAnchors({0, 1}, {1, 1});
    // Offsets run downwards from the top edge, so they are negative: row 2 reaches from -152 to
    // -220.
    node.SetOffsetMin({0, -RowStep * float(row) - RowHeight});
    node.SetOffsetMax({0, -RowStep * float(row)});
    made.title->SetAnchor(TextAnchor::MiddleLeft);
    made.title->GetNode().Stretch(88, Parts::Inset, 15, Parts::Inset);

    Node* thumbnail = Parts::Place(Node::CreateRect("Thumbnail", &node), {8, 5, 58, 58});
    if (image.sprite) {
        auto* picture = thumbnail->Add<Image>();
        picture->SetSprite(image.sprite);
        picture->SetKeepAspect(true);
        picture->takesPointers = false;
    } else {
        // Files go through the shared store of previews, so a new search doesn't read them again.
        Parts::Show(thumbnail, images->Show(image));
    }
}

} // namespace Marrowvane
