// Labels, measured and drawn by hand onto a small picture.

#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "engine/core/Frame.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace Engine;

namespace {

// Builds labels under a canvas and checks what they measure, where their lines break and which
// pixels they show. Pictures need no screen: a label fills a mesh, and the mesh is read back
// against the texels of the label's glyph sheet. The layout tests ask the label for widths,
// heights and lines instead. Expected numbers are font pixels of particular font files and change
// with those files. Labels can share a font and its sheet, so a change to either reaches other
// texts.
Font* Small() { return Font::FromFile("Fonts/Galmuri11", true); }

// The pivot makes the upper left corner the origin of the mesh: x grows to the right from 0 and y
// falls below 0. Drawn and the anchor test count on this.
Label* MakeLabel(std::string_view text, float size = 12, Vec2 room = {600, 100}) {
    Canvas* canvas = FindFirst<Canvas>();
    if (!canvas) canvas = Canvas::Make("Canvas", 0);
    Node* node = Node::CreateRect("Label", &canvas->GetNode());
    node->SetSizeDelta(room);
    node->SetPivot({0, 1});
    auto* label = node->Add<Label>();
    label->SetFont(Small());
    label->SetSize(size);
    label->SetText(text);
    return label;
}

MeshBuilder Filled(Label* label) {
    MeshBuilder mesh;
    label->Fill(mesh);
    return mesh;
}

// The label's upper left corner as rows of '#' and '.', a character a unit.
std::string Drawn(Label* label, int width, int height) {
    const MeshBuilder mesh = Filled(label);
    const Texture& sheet = *label->MainTexture();
    std::string rows;
    for (int y = 0; y < height; ++y, rows += '\n')
        for (int x = 0; x < width; ++x) {
            bool ink = false;
            // Samples the middle of a unit, with y negative since the mesh runs down from 0:
            // column 3 of row 2 is (3.5, -2.5).
            const Vec2 at{float(x) + 0.5f, -float(y) - 0.5f};
            for (std::size_t i = 0; i < mesh.vertices.size(); i += 4) {
                const Vertex &low = mesh.vertices[i], &high = mesh.vertices[i + 2];
                const Rect place = Rect::FromEdges(low.position.x, low.position.y, high.position.x, high.position.y);
                if (!place.Contains(at)) continue;
                // Maps the sample to the sheet by its share of the quad: 3.5 units into a quad 12
                // wide is 3.5 / 12 of the way between the two u values.
                const Vec2 uv{low.uv.x + (at.x - place.x) / place.width * (high.uv.x - low.uv.x), low.uv.y + (at.y - place.y) / place.height * (high.uv.y - low.uv.y)};
                ink |= sheet.Pixel(int(uv.x * sheet.Size().x), int(uv.y * sheet.Size().y)).a > 127;
            }
            rows += ink ? '#' : '.';
        }
    return rows;
}

} // namespace

TEST(Text, IsExactAtWholeMultiplesOfTheEm) {
    EXPECT_EQ(Drawn(MakeLabel("A"), 8, 14),
              "........\n........\n"
              "...#....\n..#.#...\n..#.#...\n..#.#...\n.#...#..\n.#...#..\n.#...#..\n.#####..\n#.....#.\n#.....#.\n#.....#.\n"
              "........\n");
    // Three times as large every pixel is a square of three.
    const std::string once = Drawn(MakeLabel("한g"), 24, 16), thrice = Drawn(MakeLabel("한g", 36), 72, 48);
    // A row is its width plus a newline, hence 73 and 25. At x 5, y 4 the large picture's
    // character 297 must equal the small one's character 26, at x 1, y 1.
    for (int y = 0; y < 48; ++y)
        for (int x = 0; x < 72; ++x) ASSERT_EQ(thrice[std::size_t(y * 73 + x)], once[std::size_t(y / 3 * 25 + x / 3)]) << x << ' ' << y;
}

TEST(Text, AHeavyFontKeepsTheGapsInItsLetters) {
    Font* heavy = Font::FromFile("Fonts/Galmuri11+", true);
    ASSERT_TRUE(heavy);
    Label *plain = MakeLabel("eA"), *bold = MakeLabel("eA");
    bold->SetFont(heavy);
    EXPECT_EQ(bold->PreferredWidth(), plain->PreferredWidth() + 2);  // each would touch the next letter
    EXPECT_EQ(Drawn(bold, 8, 14),
              "........\n........\n........\n........\n........\n"
              "..####..\n.######.\n##....##\n########\n######..\n##....##\n.#######\n..####..\n"
              "........\n");
}

// "402Oc" is no "4020c", and "8Dc" no "8Oc", in any letters.
TEST(Text, NoUnitPassesForAFigureOrAnotherUnit) {
    for (const char* file : {"Galmuri14+", "Galmuri11", "Galmuri11+", "Galmuri11-Bold", "Galmuri11-Condensed", "Galmuri9", "Galmuri7", "GalmuriMono11", "Stamp", "WenQuanYi12", "WenQuanYi15+"}) {
        const auto drawn = [&](const char* letter) {
            Font* font = Font::FromFile(std::string("Fonts/") + file, true);
            // At the font's own em a font pixel is one unit, so each differing pixel counts once.
            Label* label = MakeLabel(letter, font->em);
            label->SetFont(font);
            return Drawn(label, 16, 20);
        };
        const std::string zero = drawn("0"), o = drawn("O"), d = drawn("D");
        const auto differences = [](const std::string& a, const std::string& b) {
            int count = 0;
            for (std::size_t i = 0; i < a.size(); ++i) count += a[i] != b[i];
            return count;
        };
        EXPECT_GE(differences(zero, o), 2) << file << '\n' << zero << o;
        EXPECT_GE(differences(d, o), 6) << file << '\n' << d << o;
        const std::string b = drawn("B"), eight = drawn("8");
        EXPECT_GE(differences(b, eight), 6) << file << '\n' << b << eight;
        EXPECT_EQ(drawn("0"), zero) << file;
    }
    for (const std::string unit : {"Oc", "Sx", "Qa"})
        EXPECT_GT(MakeLabel("2" + unit)->PreferredWidth(), MakeLabel("2")->PreferredWidth() + MakeLabel(unit)->PreferredWidth()) << unit << " stands apart";
}

TEST(Text, IsMeasuredAtOnce) {
    struct Case { const char* text; float room; float width; int lines; };
    // A room of 0 sets no limit. Two Hangul signs of 12 fit a room of 24, while 23 needs a second
    // line; a space adds 5, so four signs and a space are 53 wide. An empty text still has one
    // line, and a final newline opens another. Six Han signs could fill two lines of 36, but the
    // comma may not begin a line, so there are three.
    for (const Case& c : {Case{"", 0, 0, 1}, {"가나", 0, 24, 1}, {"가나", 24, 24, 1}, {"가나", 23, 24, 2}, {"가나 다라", 30, 53, 2}, {"a\nb\n", 0, 8, 3},
                          {"日本語、日本", 36, 72, 3}, {"unbreakable", 30, 78, 3}, {"가 나", 100, 29, 1}}) {
        Label* label = MakeLabel(c.text);
        EXPECT_EQ(label->PreferredWidth(), c.width) << c.text;
        EXPECT_EQ(label->LineCount(c.room), c.lines) << c.text;
        EXPECT_EQ(label->PreferredHeight(c.room), 16.f * float(c.lines)) << c.text;
        EXPECT_EQ(label->Measure(c.text), Vec2(c.width, label->PreferredHeight(0))) << c.text;
    }
    // In units, whatever the size, and never twice for the same question.
    Label* label = MakeLabel("가나", 36);
    EXPECT_EQ(label->PreferredWidth(), 72);
    EXPECT_EQ(label->Measure("가 · 나", 84).x, 36) << "a divider says nothing at the end of a line";
    // The sums below are 2 × 36 wide and 3 × 16 high. Neither asking again nor setting the same
    // text may cost a measure, though this test asks for the height at 600 here for the first
    // time.
    const int before = CountCanvasWork().measures;
    EXPECT_EQ(label->PreferredWidth() + label->PreferredHeight(600), 72 + 48);
    label->SetText("가나");
    EXPECT_EQ(label->PreferredHeight(600), 48);
    EXPECT_EQ(CountCanvasWork().measures, before);
}

// In font pixels of Galmuri11: a Hangul or Han sign takes 12, a small letter 7.
TEST(Text, ItsLinesAreEvenAndEndWhereOneWouldPause) {
    struct Case { const char* text; float room; const char* lines; };
    // A bar marks each break. Three words would fit the first line, at about 11 × 7 + 2 × 5 = 87
    // of 100, yet breaking after two makes the lines more even. A minus stays with its number and
    // a lone article goes with the next word. A divider left at a line's end becomes a space,
    // hence the three spaces after "3× up". A no-break space holds its neighbours together even
    // between Han signs.
    for (const Case& c : {Case{"one two three four", 100, "one two |three four"},
                          {"잼 단지에 살아.", 66, "잼 단지에 |살아."},
                          {"嗨！我是迪維爾。我住在果醬罐裡。", 168, "嗨！我是迪維爾。|我住在果醬罐裡。"},
                          {"按住我的罐子试试？", 96, "按住我的|罐子试试？"},
                          {"銀じゃない。でも光る。", 110, "銀じゃない。|でも光る。"},
                          {"ダメージ ×1525.88（8枚）", 100, "ダメージ |×1525.88|（8枚）"},
                          {"Volltreffer-Schaden", 90, "Volltreffer-|Schaden"},
                          {"um −5-10", 46, "um |−5-10"},
                          {"strawberry — one", 100, "strawberry — |one"},
                          {"straw a berries", 80, "straw |a berries"},
                          {"3× up · 0× down", 80, "3× up   |0× down"},
                          {"3× up\u00A0· 0× down", 80, "3× up\u00A0  |0× down"},
                          {"25\u00A0Gold je Hit", 60, "25\u00A0Gold |je Hit"},
                          {"日本\u00A0日本", 40, "日|本\u00A0日|本"}}) {
        Label* label = MakeLabel(c.text, 12, {c.room, 100});
        std::string lines;
        for (const std::string& line : label->Lines()) lines += (lines.empty() ? "" : "|") + line;
        EXPECT_EQ(lines, c.lines);
    }
}

TEST(Text, AWordThatIsTooLongIsWrittenNarrower) {
    Font *wide = Font::FromFile("Fonts/Galmuri11-Bold", true), *narrow = Font::FromFile("Fonts/Galmuri11-Condensed", true);
    // The list belongs to the font, not to a label, so it is emptied at the end; otherwise later
    // texts in this font would be narrowed too.
    wide->SetNarrower({narrow});
    const auto lines = [&](const char* text, float room) {
        Label* label = MakeLabel(text, 12, {room, 100});
        label->SetFont(wide);
        EXPECT_LE(label->Measure(text, room).x, room);
        return label->Lines();
    };
    EXPECT_EQ(lines("one strawberry", 58), (std::vector<std::string>{"one ", "strawberry"}));
    EXPECT_EQ(lines("strawberry", 20).size(), 3u) << "a word that no font can help is cut";

    Label* unfolded = MakeLabel("strawberry");
    unfolded->SetFont(wide);
    EXPECT_LT(unfolded->PreferredWidth(58), unfolded->PreferredWidth(600)) << "with room again it has its own letters";
    wide->SetNarrower({});
}

TEST(Text, DrawsOneQuadForEachVisibleCharacter) {
    Label* label = MakeLabel("a <color=#FF000080>b</color>\nc");
    label->SetColor({1, 1, 1, 0.5f});
    // The 28 are a, 17 characters of the opening tag, b, 8 of the closing one and c. The space and
    // the newline make no quad.
    EXPECT_EQ(Filled(label).VertexCount(), 4 * 28);  // shown raw
    label->SetColorTags(true);
    const MeshBuilder mesh = Filled(label);
    ASSERT_EQ(mesh.VertexCount(), 4 * 3);
    EXPECT_EQ(mesh.vertices[0].color, Color32(255, 255, 255, 128));
    // The label's alpha multiplies the tag's: half of 128 is 64.
    EXPECT_EQ(mesh.vertices[4].color, Color32(255, 0, 0, 64));
    // Spaces and newlines count here though they draw nothing, so the first three characters are
    // a, the space and b, which make two quads.
    EXPECT_EQ(label->CharacterCount(), 5);
    label->SetVisibleCharacters(3);
    EXPECT_EQ(Filled(label).VertexCount(), 4 * 2);
    label->SetVisibleCharacters(-1);
    label->SetCut(true);
    label->GetNode().SetSizeDelta({600, 20});
    EXPECT_EQ(Filled(label).VertexCount(), 4 * 2);  // the second line has no room
}

TEST(Text, StandsWhereItsAnchorSays) {
    struct Case { TextAnchor anchor; float x, top; };
    // A "가" of 12 by 16 in a room of 100 by 40; its picture begins at the pen and 2 below the line's top.
    for (const Case& c : {Case{TextAnchor::UpperLeft, 0, 0}, {TextAnchor::MiddleCenter, 44, 12}, {TextAnchor::LowerRight, 88, 24}}) {
        Label* label = MakeLabel("가", 12, {100, 40});
        label->SetAnchor(c.anchor);
        const MeshBuilder mesh = Filled(label);
        // Vertex 1 is the quad's upper left corner. For the middle anchor it lies at (100 - 12) /
        // 2 = 44 and -(40 - 16) / 2 - 2 = -14.
        EXPECT_EQ(mesh.vertices[1].position.XY(), Vec2(c.x, -c.top - 2)) << int(c.anchor);
    }
}

TEST(Text, ScriptsMixInOneText) {
    Font* bold = Font::FromFile("Fonts/Galmuri11-Bold", true);
    ASSERT_TRUE(bold);
    EXPECT_FALSE(bold->HasGlyph(U'Ж'));
    EXPECT_EQ(bold->Advance(U'Ж', 24), Small()->Advance(U'Ж', 24));
    EXPECT_EQ(bold->Advance(U'们', 12), 12);
    EXPECT_EQ(bold->Advance(0x2FFFE, 12), 0);  // nobody has it
    Label* label = MakeLabel("가Ж们\xF0\xAF\xBF\xBE");
    label->SetFont(bold);
    // The last four bytes are U+2FFFE: even a sign without a glyph or an advance makes a quad.
    EXPECT_EQ(Filled(label).VertexCount(), 4 * 4);
}

TEST(Text, AFullSheetSpoilsNoText) {
    Label* old = MakeLabel("가나다 abc");
    const std::string before = Drawn(old, 80, 16);
    const MeshBuilder mesh = Filled(old);
    const Ref<Texture> sheet = old->MainTexture();
    std::string many;
    // Each Hangul syllable takes three UTF-8 bytes: 0xAC00 becomes EA B0 80. The last one stays
    // below the surrogates at 0xD800, so the text is valid.
    for (char32_t c = 0xAC00; c < 0xAC00 + 11000; ++c) {
        many += char(0xE0 | (c >> 12));
        many += char(0x80 | (c >> 6 & 63));
        many += char(0x80 | (c & 63));
    }
    Small()->Request(many, 12);
    Label* young = MakeLabel("가");
    Filled(young);
    EXPECT_NE(young->MainTexture(), sheet);
    EXPECT_TRUE(sheet);  // still holds what the old text shows
    // A label keeps its sheet until it is filled again, which Drawn does next.
    EXPECT_EQ(old->MainTexture(), sheet);
    EXPECT_EQ(Drawn(old, 80, 16), before);  // moves over
    EXPECT_EQ(old->MainTexture(), young->MainTexture());
    // The reference does not keep the texture alive. Once the last label has left the sheet, the
    // frame step lets it go and the reference turns false.
    Frame::Step(0.1);
    EXPECT_FALSE(sheet);
}

TEST(Text, AMissingFontIsTheBuiltInOne) {
    EXPECT_EQ(Font::FromFile("Fonts/Nowhere", true), nullptr);
    EXPECT_EQ(Font::FromFile("../Fonts/Galmuri11", true), nullptr);
    Label* label = MakeLabel("a");
    label->SetFont(nullptr);
    EXPECT_GT(label->PreferredWidth(), 0);
}
