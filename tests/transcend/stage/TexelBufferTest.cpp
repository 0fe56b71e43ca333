// What everything in the void is drawn with.

#include "tests/transcend/stage/TexelRows.h"

namespace Marrowvane {
namespace {

TEST(TexelBuffer, DrawsShapesInsideItself) {
    constexpr std::string_view sign[] = {"#.#", "###"};
    struct Case { const char* what; std::function<void(TexelBuffer&)> draw; Rows expected; };
    const Case cases[] = {
        {"lines end on rounded texels", [](TexelBuffer& b) { b.Line({2.5f, 0}, {3.5f, 0}, TT::Paper); b.Line({0, 1}, {4, 3}, TT::Mid); b.Line({1, 4}, {1, 4}, TT::Deep); },
         {"  ###", "+    ", " ++  ", "   ++", " -   "}},
        {"dashes begin with a texel", [](TexelBuffer& b) { b.Line({0, 2}, {4, 2}, TT::Paper, true); }, {"     ", "     ", "# # #", "     ", "     "}},
        {"what lies outside is cut", [](TexelBuffer& b) { b.Rect(-2, -2, 4, 3, TT::Paper); b.Box(3, 3, 4, 4, TT::Mid); b.Plot(Vec2{-0.5f, 2}, TT::Deep); },
         {"##   ", "     ", "-    ", "   ++", "   + "}},
        {"a ring", [](TexelBuffer& b) { b.Ring(2, 2, 2, TT::Paper); b.Ring(2, 2, 0, TT::Mid); }, {" ### ", "#   #", "# + #", "#   #", " ### "}},
        {"a quarter of it goes clockwise from above", [](TexelBuffer& b) { b.Ring(2, 2, 2, TT::Paper, 0.25f); }, {"  ## ", "    #", "    #", "     ", "     "}},
        {"none of it is its uppermost texel", [](TexelBuffer& b) { b.Ring(2, 2, 2, TT::Paper, 0); }, {"  #  ", "     ", "     ", "     ", "     "}},
        {"its left half has the axis", [](TexelBuffer& b) { b.HalfRing(2, 2, 2, TT::Paper, -1); }, {" ##  ", "#    ", "#    ", "#    ", " ##  "}},
        {"a glyph stands around its point", [&](TexelBuffer& b) { b.Glyph(sign, 2, 2, TT::Paper); }, {"     ", " # # ", " ### ", "     ", "     "}},
        {"corners point away from their square", [](TexelBuffer& b) { b.Corners(2, 2, -1, TT::Paper); }, {" # # ", "## ##", "     ", "## ##", " # # "}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        TexelBuffer buffer(5, 5, "Test");
        c.draw(buffer);
        EXPECT_EQ(RowsOf(buffer), c.expected);
    }
}

TEST(TexelBuffer, StopsOnEndlessLines) {
    int visited = 0;
    TexelBuffer::Walk({0, 0}, {4999, 0}, [&](int, int, int) { ++visited; });
    EXPECT_EQ(visited, 4096);
}

TEST(TexelBuffer, BigDigitsAppearThroughTheDither) {
    EXPECT_EQ(TexelBuffer::BigTextWidth("0:00:00", 11), 333);
    TexelBuffer buffer(8, 3, "Test");
    buffer.BigText("1x", 0, 0, 2, TT::Paper, 0);
    EXPECT_EQ(Count(buffer, TT::Paper), 0);
    buffer.BigText("1x", 0, 0, 2, TT::Paper, 1);
    EXPECT_EQ(RowsOf(buffer), (Rows{"      ##", "      ##", "      ##"}));
    buffer.Fill(TT::Ink);
    buffer.BigText("1", 0, 0, 2, TT::Paper, 0.5f);
    EXPECT_EQ(RowsOf(buffer), (Rows{"......#.", ".......#", "......#."}));
}

TEST(TexelBuffer, ShowsItsFirstRowAtTheTop) {
    TexelBuffer buffer(2, 2, "Test");
    Draw(buffer, {"#.", ".."});
    buffer.Upload();
    EXPECT_EQ(buffer.Tex()->Pixel(0, 1), TT::Paper);
}

} // namespace
} // namespace Marrowvane
