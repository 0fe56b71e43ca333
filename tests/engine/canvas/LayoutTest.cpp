#include "tests/engine/canvas/CanvasTest.h"

namespace Engine {
namespace {

// A text whose width is 10 a letter and whose lines break at the width it gets; every line is 20 high.
struct Letters : Graphic {
    int count = 0;
    static inline int measured = 0;
    Vec2 PreferredSize(float width) override {
        ++measured;
        const int perLine = width < 10 ? count : int(width / 10);
        return {float(count) * 10, 20 * std::ceil(float(count) / float(perLine))};
    }
};

struct LayoutTest : CanvasTest {
    static Node* Child(Node* parent, const char* name = "Child") { return Node::CreateRect(name, parent); }
    static Node* Sized(Node* parent, float width, float height, float flexible = -1) {
        Node* node = Child(parent);
        auto* element = node->Add<LayoutElement>();
        element->preferredWidth = width;
        element->preferredHeight = height;
        element->flexibleWidth = flexible;
        return node;
    }
    // From the upper left corner of the parent, y downwards.
    static Rect PlaceIn(const Node* node) {
        const Rect outer = node->Parent()->LocalRect(), own = node->LocalRect();
        const Vec2 corner = Vec2{own.Left(), own.Top()} + node->LocalPosition().XY();
        return {corner.x - outer.Left(), outer.Top() - corner.y, own.width, own.height};
    }
    Node* Line(LinearLayout::Direction direction, float width, float height) {
        Node* node = Child(&canvas->GetNode(), "Line");
        node->SetSizeDelta({width, height});
        auto* line = node->Add<LinearLayout>();
        line->direction = direction;
        return node;
    }
};

TEST_F(LayoutTest, ARowSharesItsWidth) {
    struct Case {
        const char* name;
        float width;
        void (*change)(LinearLayout& line);
        Rect first, second;
    };
    // Two children: 100 × 30, and 60 × 50 that is flexible.
    const Case cases[] = {
        {"the rest goes to the flexible one", 300, [](LinearLayout&) {}, {0, 0, 100, 30}, {100, 0, 200, 50}},
        {"padding and spacing", 300, [](LinearLayout& l) { l.padding = {10, 20, 5, 0}; l.spacing = 7; }, {10, 5, 100, 30}, {117, 5, 163, 50}},
        {"less room than preferred", 80, [](LinearLayout&) {}, {0, 0, 50, 30}, {50, 0, 30, 50}},
        {"all expand", 300, [](LinearLayout& l) { l.expandWidth = true; l.expandHeight = true; }, {0, 0, 170, 100}, {170, 0, 130, 100}},
        {"aligned, own sizes", 300, [](LinearLayout& l) { l.controlWidth = l.controlHeight = false; l.align = TextAnchor::LowerRight; }, {100, 60, 100, 40}, {200, 60, 100, 40}},
        {"reversed", 300, [](LinearLayout& l) { l.reversed = true; }, {200, 0, 100, 30}, {0, 0, 200, 50}},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        Node* row = Line(LinearLayout::Direction::Row, test.width, 100);
        Node *first = Sized(row, 100, 30), *second = Sized(row, 60, 50, 1);
        for (Node* child : {first, second}) child->SetSizeDelta({100, 40});
        test.change(*row->Get<LinearLayout>());
        Layout::Now(row);
        EXPECT_EQ(PlaceIn(first), test.first);
        EXPECT_EQ(PlaceIn(second), test.second);
    }
}

TEST_F(LayoutTest, NestedGroupsFitTheirContentsInTheSameCall) {
    Node* window = Line(LinearLayout::Direction::Column, 200, 0);
    window->Get<LinearLayout>()->padding = {10, 10, 10, 10};
    window->Get<LinearLayout>()->expandWidth = true;
    window->Add<FitToContent>()->height = true;
    Node* inner = Child(window);
    inner->Add<LinearLayout>()->spacing = 5;
    Node* text = Child(inner);
    text->Add<Letters>()->count = 40;  // 18 fit into the width of 180: three lines
    Sized(inner, 10, 15);
    Node* hidden = Sized(inner, 10, 1000);
    hidden->SetActive(false);
    Layout::Now(window);
    EXPECT_EQ(text->Size(), Vec2(180, 60));
    EXPECT_EQ(inner->Size(), Vec2(180, 80));
    EXPECT_EQ(window->Size(), Vec2(200, 100));
    EXPECT_EQ(Layout::PreferredHeight(inner), 80);

    // The same before the next picture, when only something deep inside changes; a layout of a hidden window works too.
    hidden->SetActive(true);
    Step();
    EXPECT_EQ(window->Size().y, 100 + 1000 + 5);
    window->SetActive(false);
    hidden->SetActive(false);
    Layout::Now(window);
    EXPECT_EQ(window->Size().y, 100);
}

TEST_F(LayoutTest, TheStrongestOpinionWins) {
    Node* row = Line(LinearLayout::Direction::Row, 500, 100);
    Node* node = Child(row);
    node->Add<Letters>()->count = 12;
    EXPECT_EQ(Layout::PreferredWidth(node), 120);
    auto* weak = node->Add<LayoutElement>();
    weak->preferredWidth = 50;
    EXPECT_EQ(Layout::PreferredWidth(node), 50);
    auto* strong = node->Add<LayoutElement>();
    strong->priority = 2;
    strong->preferredWidth = 30;
    strong->minWidth = 40;
    EXPECT_EQ(Layout::PreferredWidth(node), 40);
    strong->SetEnabled(false);
    weak->priority = 0;  // as strong as the text itself: the larger one
    EXPECT_EQ(Layout::PreferredWidth(node), 120);
    weak->ignore = true;
    node->SetAnchoredPosition({7, 7});
    Layout::Now(row);
    EXPECT_EQ(node->AnchoredPosition(), Vec2(7, 7));
}

TEST_F(LayoutTest, AGridFillsItsRows) {
    Node* grid = Child(&canvas->GetNode());
    grid->SetSizeDelta({330, 0});
    auto* layout = grid->Add<GridLayout>();
    layout->cell = {100, 50};
    layout->spacing = {10, 20};
    grid->Add<FitToContent>()->height = true;
    Node* last = nullptr;
    for (int i = 0; i < 7; ++i) last = Child(grid);
    Layout::Now(grid);
    EXPECT_EQ(grid->Size().y, 3 * 50 + 2 * 20);
    EXPECT_EQ(PlaceIn(last), (Rect{0, 140, 100, 50}));
    EXPECT_EQ(PlaceIn(grid->Child(2)), (Rect{220, 0, 100, 50}));
    layout->columns = 2;
    layout->Changed();
    Step();
    EXPECT_EQ(grid->Size().y, 4 * 50 + 3 * 20);
}

TEST_F(LayoutTest, OnlyChangesCost) {
    Node* window = Line(LinearLayout::Direction::Column, 300, 0);
    window->Add<FitToContent>()->height = true;
    std::vector<Node*> texts;
    for (int i = 0; i < 50; ++i) {
        Node* row = Child(window);
        row->Add<LinearLayout>()->direction = LinearLayout::Direction::Row;
        texts.push_back(Child(row));
        texts.back()->Add<Letters>()->count = 5;
    }
    Step();
    EXPECT_EQ(CanvasWork().layouts, 1);
    EXPECT_EQ(CanvasWork().meshes, 50);
    Letters::measured = 0;
    Step();
    EXPECT_EQ(CanvasWork().layouts, 0);
    EXPECT_EQ(CanvasWork().meshes, 0);
    EXPECT_EQ(Letters::measured, 0);

    // Moving and fading builds nothing.
    window->SetAnchoredPosition({30, 40});
    window->Add<CanvasGroup>()->SetAlpha(0.5f);
    texts[3]->Get<Letters>()->SetRenderAlpha(0.3f);
    texts[4]->SetLocalAngle(30);
    Step();
    EXPECT_EQ(CanvasWork().layouts, 0);
    EXPECT_EQ(CanvasWork().meshes, 0);

    // A new colour costs one mesh; a text that grows one layout.
    texts[3]->Get<Letters>()->SetColor({1, 0, 0});
    Step();
    EXPECT_EQ(CanvasWork().layouts, 0);
    EXPECT_EQ(CanvasWork().meshes, 1);
    texts[3]->Get<Letters>()->count = 7;
    texts[3]->Get<Letters>()->MarkLayout();
    Step();
    EXPECT_EQ(CanvasWork().layouts, 1);
    EXPECT_EQ(texts[3]->Size().x, 70);
}

// --- The canvas itself ---

TEST_F(LayoutTest, ACanvasHasTheScreenInItsOwnUnits) {
    struct Case {
        int width, height;
        void (*scale)(CanvasScaler& scaler);
        Vec2 size;
    };
    const Case cases[] = {
        {2400, 1080, [](CanvasScaler&) {}, {2400, 1080}},
        {2400, 1080, [](CanvasScaler& s) { s.SetConstant(4 / 3.f); }, {1800, 810}},
        {800, 480, [](CanvasScaler& s) { s.SetWithScreen({1920, 1080}, 0); }, {1920, 1152}},
        {800, 480, [](CanvasScaler& s) { s.SetWithScreen({1920, 1080}, 1); }, {1800, 1080}},
        {2400, 1080, [](CanvasScaler& s) { s.SetExpand({1920, 1080}); }, {2400, 1080}},
        {1350, 1080, [](CanvasScaler& s) { s.SetExpand({1920, 1080}); }, {1920, 1536}},
        {3840, 540, [](CanvasScaler& s) { s.SetWithScreen({1920, 1080}, 0.5f); }, {3840, 540}},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(testing::Message() << test.width << " × " << test.height);
        Restart(DeviceForm::Desktop, test.width, test.height);
        Node& node = canvas->GetNode();
        test.scale(*node.Get<CanvasScaler>());
        EXPECT_NEAR(node.Size().x, test.size.x, 0.01);
        EXPECT_NEAR(node.Size().y, test.size.y, 0.01);
        const auto corners = node.WorldCorners();
        EXPECT_NEAR(Distance(corners[0], {0, 0}), 0, 0.01);
        EXPECT_NEAR(Distance(corners[2], Screen::Size()), 0, 0.01);
        // What is built into it now stands where it should, in the same breath.
        const Node* corner = Child(&node);
        const_cast<Node*>(corner)->SetAnchor({1, 1});
        EXPECT_NEAR(Distance(corner->Position().XY(), Screen::Size()), 0, 0.01);
    }
}

TEST_F(LayoutTest, CanvasesAreListedAsDrawn) {
    const auto names = [] {
        std::string all;
        for (const Canvas* c : Canvas::All()) all += c->GetNode().name + " ";
        return all;
    };
    Canvas* low = Canvas::Make("Low", -5);
    Canvas* inner = Child(&low->GetNode(), "Inner")->Add<Canvas>();
    EXPECT_EQ(names(), "Low Inner Canvas ");
    EXPECT_FALSE(inner->IsRoot());
    EXPECT_EQ(inner->Root(), low);
    inner->overrideOrder = true;
    inner->order = 2;
    EXPECT_EQ(names(), "Low Canvas Inner ");
}

} // namespace
} // namespace Engine
