/*
 * Builds the test room's scrolling panel at the left of the screen from a few kinds of rows:
 * texts, grids, lists, buttons and values to step through. Open has to come first, since it makes
 * the plate and the column that rows are added to. A text that can change is given as a function
 * and handed to OnRefresh, and Refresh writes all of these again after each button's action, so
 * the rows keep no copy of the values they show. A switch is a knob with two values, a knob is a
 * stepper over a list, and a stepper is two buttons around a text. Show swaps the panel for a
 * small button in the same corner.
 */
#include "devtools/testroom/TestPanel.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/core/Text.h"
#include "devtools/ToolParts.h"
#include "kit/UiKit.h"
#include "kit/UiSprites.h"

namespace Marrowvane {
namespace {

constexpr Vec2 Corner{292, -16};  // from the upper left one of the screen
constexpr float Width = 400, Gap = 4, SmallText = 12, LargeText = 24, ButtonHeight = 26, ButtonInset = 4, WheelStep = 24;
constexpr Padding Margins{12, 12, 10, 10};
constexpr Color Back{0.1f, 0.09f, 0.11f, 0.92f}, SectionInk{1, 0.85f, 0.5f}, LeaveColor{0.75f, 0.3f, 0.35f}, ShowColor{0.42f, 0.32f, 0.5f, 0.9f};

// Texts are measured and grids divided by this width before any layout has run, so it has to
// follow the panel's width and margins.
constexpr float Inner = Width - Margins.left - Margins.right;

void Prefer(Node* node, float height) {
    auto* element = node->GetOrAdd<LayoutElement>();
    // Refreshing sets the same heights again after every press, and this keeps the layout from
    // being told of a change when there is none.
    if (element->preferredHeight == height) return;
    element->preferredHeight = height;
    element->Changed();
}

// A text that needs more lines gets them.
void Say(Label* label, std::string_view words, Node* row, float width, float least) {
    label->SetWrap(true);
    label->SetText(words);
    // Measured only after wrapping and words are set, as both decide the height. With a least of
    // 24, a text that needs 45 makes the row 45 high, and a short one brings it back to 24.
    Prefer(row, std::max(least, label->PreferredHeight(width)));
}

} // namespace

// --- The panel ---

void TestPanel::Open(Canvas& canvas, std::function<void()> leave) {
    host = &canvas;
    // What is left from an earlier opening would write to labels that are gone.
    refreshers.clear();
    root = &UiKit::MakePlate(&canvas.GetNode(), "TestRoomPanel", UiSprites::Panel(), Back)->GetNode();
    // Corner.y is negative, so adding it twice leaves the same gap below as above: a canvas 1080
    // high gets a panel of 1048.
    UiKit::Hang(*root, {0, 1}, Corner, {Width, canvas.GetNode().Size().y + 2 * Corner.y});
    root->Get<Image>()->takesPointers = true;
    UiKit::RaiseWindow(*root);
    body = Column(root, 6);
    auto* column = body->Get<LinearLayout>();
    column->padding = Margins;
    // Column has already set up the layout, so it must be told of the new margins.
    column->Changed();

    // The head is a row of the column like the others and scrolls away with them.
    Node* head = Row(34);
    Place(&Write(head, "테스트 룸", LargeText, TextAnchor::MiddleLeft)->GetNode(), {0, 0.34f});
    Press(head, "숨기기 (H)", [this] { Show(false); }, {.part = {0.36f, 0.62f}});
    Press(head, "나가기 (복원)", std::move(leave), {LeaveColor, {0.64f, 1}});
}

void TestPanel::Close() {
    // The refreshers hold plain pointers to the panel's labels, so they go before the labels do.
    refreshers.clear();
    // The small button hangs on the canvas and not on the panel, so it has to be destroyed by
    // itself.
    for (Node* node : {root.Get(), showButton.Get()}) Destroy(node);
}

void TestPanel::Show(bool on) {
    if (!root) return;
    root->SetActive(on);
    // Made on the first call and kept from then on. One of the two is always hidden while the
    // other shows.
    if (!showButton) {
        // Press gives back the label, and its parent is the plate that has to be placed and
        // hidden.
        showButton = Press(&host->GetNode(), "테스트 룸 패널 (H)", [this] { Show(true); }, {ShowColor})->GetNode().Parent();
        UiKit::Hang(*showButton, {0, 1}, Corner, {170, 30});
    }
    showButton->SetActive(!on);
}

void TestPanel::Refresh() const {
    for (const auto& refresh : refreshers) refresh();
}

// --- Rooms ---

// A column that scrolls within its view.
Node* TestPanel::Column(Node* view, float spacing) {
    Node* column = ToolParts::Scroll(view, WheelStep)->content.Get();
    auto* layout = column->Add<LinearLayout>();
    layout->spacing = spacing;
    layout->expandWidth = true;
    // The column grows with its rows, and what is higher than the view can be scrolled to.
    column->Add<FitToContent>()->height = true;
    return column;
}

Node* TestPanel::Row(float height) {
    Node* row = Node::CreateRect("Row", body);
    Prefer(row, height);
    return row;
}

Node* TestPanel::Grid(int columns, float cellHeight) {
    Node* grid = Node::CreateRect("Grid", body);
    auto* layout = grid->Add<GridLayout>();
    layout->columns = columns;
    // The gaps between the cells are taken off before dividing. With an Inner of 376, four columns
    // have three gaps of 4 and cells 91 wide.
    layout->cell = {(Inner - float(columns - 1) * Gap) / float(columns), cellHeight};
    layout->spacing = {Gap, Gap};
    return grid;
}

Node* TestPanel::Grid(int columns, float cellHeight, std::span<const std::string> names) {
    // A label made only to measure the names in the size the buttons use, and destroyed before the
    // grid is built.
    const Label* ruler = Write(body, {}, SmallText, TextAnchor::MiddleLeft);
    float widest = 0;
    for (const std::string& name : names) widest = std::max(widest, ruler->Measure(name).x);
    Destroy(&ruler->GetNode());
    // One gap is added to Inner because the last cell has none after it. With an Inner of 376 and
    // a widest name of 100, 380 / 112 gives 3 columns. A name wider than the panel still gets one
    // column, and short names get no more than were asked for.
    return Grid(Clamp(int((Inner + Gap) / (widest + 2 * ButtonInset + Gap)), 1, columns), cellHeight);
}

Node* TestPanel::List(float height) {
    Image* view = UiKit::MakeImage(body, "Scroll", nullptr, {0, 0, 0, 0.25f});
    view->takesPointers = true;
    Prefer(&view->GetNode(), height);
    // Gives back the column inside the view, so that what is added to it scrolls.
    return Column(&view->GetNode(), 2);
}

Node* TestPanel::Place(Node* node, Part part) {
    node->SetAnchors({part.from, 0}, {part.to, 1});
    // With both offsets at zero the node fills exactly its share of the parent's width, and all of
    // its height.
    node->SetOffsetMin({});
    node->SetOffsetMax({});
    return node;
}

// --- Texts ---

Label* TestPanel::Write(Node* parent, std::string_view text, float size, TextAnchor anchor) const {
    Label* label = UiKit::MakeText(parent, text, TextRole::Body, anchor, White);
    label->SetSize(size);
    return label;
}

void TestPanel::Section(std::string_view title) {
    Label* label = Write(body, title, SmallText, TextAnchor::MiddleLeft);
    label->SetColor(SectionInk);
    Prefer(&label->GetNode(), 20);
}

void TestPanel::Note(std::string_view text) {
    Label* label = Write(body, {}, SmallText, TextAnchor::UpperLeft);
    label->SetColor(Faint);
    Say(label, text, &label->GetNode(), Inner, 0);
}

Label* TestPanel::Line(float height, Color color, Words words, TextAnchor anchor) {
    Label* label = Write(body, {}, SmallText, anchor);
    label->SetColor(color);
    // The words are asked for anew at each refresh, so whatever they refer to must last as long as
    // the panel does.
    OnRefresh([label, height, words = std::move(words)] { Say(label, words(), &label->GetNode(), Inner, height); });
    return label;
}

Label* TestPanel::Caption(Node* parent, Part part, Words words) {
    Label* label = Write(parent, {}, SmallText, TextAnchor::MiddleLeft);
    Place(&label->GetNode(), part);
    // Only the text changes here, never the height, as a caption shares its parent with other
    // things.
    OnRefresh([label, words = std::move(words)] { label->SetText(words()); });
    return label;
}

std::string TestPanel::Shortened(const std::string& text) {
    constexpr int Most = 46, Kept = 44;
    // A text of 46 stays whole, and one of 47 becomes 44 and the ellipsis. Cutting starts two
    // above what is kept, so it always makes the text shorter.
    return Text::Length16(text) <= Most ? text : std::string(Text::Cut(text, Kept)) + "…";
}

// --- What can be pressed ---

Label* TestPanel::Press(Node* parent, std::string_view caption, std::function<void()> action, Look look) {
    Image* plate = UiKit::MakePlate(parent, "Button_" + std::string(caption), UiSprites::PanelSmall(), look.color);
    Node* node = Place(&plate->GetNode(), look.part);
    Prefer(node, ButtonHeight);
    // The lambda has its own copy of the panel's handle, so it can tell after the action whether
    // the panel is still there without asking this object.
    ToolParts::MakeButton(plate, [this, panel = root, action = std::move(action)] {
        action();
        if (panel) Refresh();  // it may have closed the room, and with it this panel
    });
    Label* label = Write(node, caption, SmallText, TextAnchor::MiddleCenter);
    // The same inset that Grid adds on both sides of the widest name when it counts its columns.
    label->GetNode().Stretch(ButtonInset, 0, ButtonInset, 0);
    return label;
}

void TestPanel::Stepper(float height, Words words, std::function<void(int direction)> step) {
    Node* row = Row(height);
    // Each arrow holds its own copy of step, so a step that keeps a count inside itself would keep
    // two.
    Press(row, "◀", [step] { step(-1); }, {.part = {0, 0.1f}});
    constexpr Part middle{0.12f, 0.88f};
    Label* label = Write(row, {}, SmallText, TextAnchor::MiddleLeft);
    Place(&label->GetNode(), middle);
    // The text has only the middle 0.76 of the row to wrap in. The height goes to the row, which
    // the label and both arrows fill.
    OnRefresh([label, row, height, width = (middle.to - middle.from) * Inner, words = std::move(words)] { Say(label, words(), row, width, height); });
    Press(row, "▶", [step] { step(1); }, {.part = {0.9f, 1}});
}

void TestPanel::Knob(std::string label, std::vector<float> values, std::function<float()> get, std::function<void(float)> set, Format format) {
    if (!format) format = [](float value) { return Text::Number(double(value), "0.###"); };
    // The value is read through get both for the text and at the moment of a press, so a change
    // made elsewhere is taken up by the next step.
    Stepper(24, [label = std::move(label), get, format = std::move(format)] { return label + ": " + format(get()); },
            [values = std::move(values), get, set = std::move(set)](int direction) { set(Step(values, get(), direction)); });
}

void TestPanel::Switch(std::string label, std::function<bool()> get, std::function<void(bool)> set) {
    // With only 0 and 1 to step through, either arrow flips the switch.
    const auto read = [get] { return get() ? 1.f : 0.f; };
    const auto write = [set](float value) { set(value > 0.5f); };
    Knob(std::move(label), {0, 1}, read, write, [](float value) { return value > 0.5f ? "켬" : "끔"; });
}

float TestPanel::Step(const std::vector<float>& values, float current, int direction) {
    // The current value needn't be in the list, so the step starts from the nearest one, or the
    // earlier of two equally near. With 0.5, 1 and 2, a value of 1.2 counts as 1 and goes up to 2.
    // The list must not be empty.
    const auto nearest = std::ranges::min_element(values, {}, [current](float value) { return std::abs(value - current); });
    // Goes round at both ends: of three values, one step up from the last gives the first, and one
    // step down from the first gives the last.
    return values[std::size_t(Mod(int(nearest - values.begin()) + direction, int(values.size())))];
}

RawImage* TestPanel::Swatch(Node* row, float from) {
    // Takes a little less than half of the row, so two fit side by side with a gap between.
    RawImage* image = ToolParts::Show(Place(Node::CreateRect("Thumb", row), {from, from + 0.48f}), nullptr);
    // The window is wider and higher than one picture, which shows as tiles only because Tile sets
    // the texture to repeat.
    image->SetWindow({0, 0, 3, 1.2f});
    return image;
}

void TestPanel::Tile(RawImage* swatch, Texture* texture, Color tint) {
    // The wrap mode belongs to the texture and not to the swatch, so it holds wherever that
    // texture is drawn.
    if (texture) texture->wrap = TextureWrap::Repeat;  // the fruit itself doesn't ask for it
    swatch->SetTexture(texture);
    swatch->SetColor(tint);
}

} // namespace Marrowvane
