/*
 * Drives a text field and a scripted player through the same input and frame steps that a running
 * program goes through. The first test feeds text, keys and clicks, steps a frame after each piece
 * of typed text and each key change, then reads the field, its two labels and what its listeners
 * noted. The second writes short scripts to a file, runs them against a small scene and checks
 * only whether each run returns zero.
 */
#include "engine/core/Files.h"
#include "engine/core/Scene.h"
#include "engine/script/Script.h"
#include "tests/engine/canvas/CanvasTest.h"

namespace Engine {
namespace {

Label* Text(Node* parent, const char* name, std::string_view text, Rect place) {
    Node* node = Node::CreateRect(name, parent);
    CanvasTest::Put(node, place);
    auto* label = node->Add<Label>();
    label->SetText(text);
    return label;
}

struct TextInputTest : CanvasTest {};

TEST_F(TextInputTest, AFieldTakesWhatIsTyped) {
    Node* node = &Box(&canvas->GetNode(), "Field", {100, 100, 300, 40})->GetNode();
    auto* field = node->Add<TextField>();
    field->label = Text(node, "Text", "", {0, 0, 300, 40});
    field->placeholder = Text(node, "Placeholder", "Search", {0, 0, 300, 40});
    // The limit counts characters, not bytes: "딸기" uses two of the four, so "jam" is cut to "ja",
    // although the result is eight bytes in UTF-8.
    field->limit = 4;
    std::string changes, submitted;
    field->OnChanged.Add(canvas, [&](const std::string& text) { changes += text + "|"; });
    field->OnSubmitted.Add(canvas, [&](const std::string& text) { submitted = text; });
    const auto type = [](const char* text) { Input::Feed::Type(text); Step(); };
    const auto key = [](Key key) { Input::Feed::Press(key, true); Step(); Input::Feed::Press(key, false); Step(); };

    type("lost");
    EXPECT_EQ(field->GetText(), "");
    Click({150, 120});
    EXPECT_TRUE(field->HasFocus());
    EXPECT_TRUE(field->placeholder->ActiveAndEnabled()) << "until something is typed";
    type("딸기");
    EXPECT_FALSE(field->placeholder->ActiveAndEnabled());
    type("jam");  // one too many
    EXPECT_EQ(field->GetText(), "딸기ja");
    for (int i = 0; i < 3; ++i) key(Key::Backspace);
    EXPECT_EQ(field->GetText(), "딸");
    // One entry per frame that altered the text: two for typing, three for Backspace, which
    // removes a whole Korean character at a time.
    EXPECT_EQ(changes, "딸기|딸기ja|딸기j|딸기|딸|");
    key(Key::Return);
    EXPECT_EQ(submitted, "딸");
    EXPECT_FALSE(field->HasFocus());
    EXPECT_EQ(field->label->GetText(), "딸");
    Click({150, 120});
    Click({900, 500});
    EXPECT_FALSE(field->HasFocus());
}

// What scripts press and expect, and which line of them fails.
TEST(ScriptedHandTest, PressesTheTextsThatAreShown) {
    Scenes::Define("Shop", [] {
        Node* root = &Canvas::Make("Canvas", 0)->GetNode();
        Label* level = Text(root, "Level", "Level 12", {100, 500, 300, 40});
        Node* buy = &CanvasTest::Box(root, "Buy", {100, 100, 200, 60})->GetNode();
        Text(buy, "Text", "<color=#ff0000>Buy</color> now", {0, 0, 200, 60})->SetColorTags(true);
        buy->Add<Button>()->OnClick.Add(level, [level] { level->SetText("Level 13"); });
        Text(root, "Hidden", "Secret", {100, 300, 200, 60})->SetRenderAlpha(0);
    });
    struct Case {
        const char* lines;
        bool works;
    };
    // Quoted words must match more than the beginning of a text, so "Level 1" doesn't find "Level
    // 12", while a bare 13 is found within "Level 13". Color tags don't count as text, and a label
    // with zero alpha counts as not shown.
    const Case cases[] = {
        {"expect \"Level 12\"\nclick \"Buy now\"\nexpect \"Level 13\"", true},
        {"click Buy\nexpect 13", true},
        {"expect \"Level 1\"", false},
        {"expect Secret", false},
        {"click Sell", false},
    };
    const std::string file = Files::DataFolder() + "/script.txt";
    for (const Case& test : cases) {
        SCOPED_TRACE(test.lines);
        Files::Write(file, std::string("scene Shop\n") + test.lines);
        // Each capture must be ended by GetCapturedStderr before the next begins, as GoogleTest
        // allows one at a time.
        testing::internal::CaptureStderr();
        const bool worked = Script::Run(file) == 0;
        const std::string said = testing::internal::GetCapturedStderr();
        EXPECT_EQ(worked, test.works) << said;
    }
}

} // namespace
} // namespace Engine
