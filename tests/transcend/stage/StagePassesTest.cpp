// What changes a whole canvas at once.

#include "transcend/stage/StagePasses.h"
#include "tests/transcend/stage/TexelRows.h"

namespace Marrowvane {
namespace {

// A picture whose lines are the '#' of these rows; its lower half is region 1.
TexelScene Lines(const Rows& rows) {
    TexelScene scene(int(rows[0].size()), int(rows.size()));
    for (std::size_t i = 0; i < scene.Mask.size(); ++i) {
        const std::size_t w = rows[0].size();
        scene.Mask[i] = rows[i / w][i % w] == '#';
        scene.L[i] = scene.Mask[i];
        scene.Reg[i] = i / w >= rows.size() / 2;
    }
    return scene;
}

TEST(StagePasses, ChangeEveryTexelByItsOwnRule) {
    const TexelScene tree = Lines({"##..", "....", "....", "...#"}), world = Lines({"####", "....", "####", "...."});
    const StagePasses::Shifts shifts{{{0, 1}, {1, 0}}};
    struct Case { const char* what; Rows before; std::function<void(TexelBuffer&)> change; Rows after; };
    const Case cases[] = {
        {"a drawing", {}, [&](TexelBuffer& b) { StagePasses::Blueprint(b, tree, false); }, {"##..", "....", "....", "...#"}},
        {"its negative", {}, [&](TexelBuffer& b) { StagePasses::Blueprint(b, tree, true); }, {"..##", "####", "####", "###."}},
        {"the field behind it, wherever it is seen", {}, [&](TexelBuffer& b) { StagePasses::See(b, tree, &world, {0, 0}, 20); }, {"##++", "....", "++++", "...#"}},
        {"without a field", {}, [&](TexelBuffer& b) { StagePasses::See(b, tree, nullptr, {0, 0}, 99); }, {"##..", "....", "....", "...#"}},
        {"regions that drift apart", {"....", "....", "....", "...."}, [&](TexelBuffer& b) { StagePasses::ExplodeWorld(b, world, shifts, 0); }, {"....", "++++", ".+++", "...."}},
        {"sunk into the dark", {"....", "....", "....", "...."}, [&](TexelBuffer& b) { StagePasses::ExplodeWorld(b, world, shifts, 1); }, {"....", "----", ".---", "...."}},
        {"the tree above them", {"....", "....", "....", "...."}, [&](TexelBuffer& b) { StagePasses::ExplodeTree(b, tree, 0, 2); }, {"##..", "...#", "....", "...."}},
        {"ink and paper change places", {".-+#"}, StagePasses::SwapInkAndPaper, {"#-+.", "    ", "    ", "    "}},
        {"all but ink is dark", {".-+#"}, StagePasses::Negative, {"#...", "....", "....", "...."}},
        {"undimmed", {"#+-."}, [](TexelBuffer& b) { StagePasses::Dim(b, 0); }, {"#+-.", "    ", "    ", "    "}},
        {"three quarters dimmed", {"####", "++++", "----", "...."}, [](TexelBuffer& b) { StagePasses::Dim(b, 1); }, {"++++", "+-+-", "....", "...."}},
        {"the real screen in a diamond", {"....", "....", "....", "...."}, [](TexelBuffer& b) { StagePasses::Uncover(b, {1, 1}, 3); }, {"###.", "# ##", "###.", ".#.."}},
        {"nothing of it yet", {"....", "....", "....", "...."}, [](TexelBuffer& b) { StagePasses::Uncover(b, {1, 1}, 0); }, {"....", "....", "....", "...."}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        TexelBuffer buffer(4, 4, "Test");
        Draw(buffer, c.before);
        c.change(buffer);
        EXPECT_EQ(RowsOf(buffer), c.after);
    }
}

TEST(StagePasses, AHoldClosesInOnItsPoint) {
    TexelScene tree(40, 20);
    std::fill(tree.L.begin(), tree.L.end(), 1.f);
    TexelBuffer buffer(40, 20, "Test");
    const TexelPoint point{10, 10};
    int before = 0;
    for (float k : {0.f, 0.3f, 0.6f, 0.9f, 1.f}) {
        StagePasses::Hold(buffer, tree, point, k, 40);
        const int drawn = buffer.W * buffer.H - Count(buffer, {});
        EXPECT_GE(drawn, before) << k;
        before = drawn;
        EXPECT_EQ(buffer.Get(16, 4).a, k < 1 ? 0 : 255) << k;  // until the end the point's surroundings stay free
    }
    EXPECT_GT(before, 790);
}

TEST(StagePasses, TheGridHasDottedLinesOnPlatesThatAreOn) {
    TexelBuffer buffer(60, 30, "Test");
    buffer.Fill(TT::Ink);
    const GridPlate plates[] = {{0, 30, 0, 30, 0, 0, true}, {30, 60, 0, 30, 0, 0, false}};
    StagePasses::Grid(buffer, plates, 0);
    for (int y = 0; y < 30; ++y)
        for (int x = 0; x < 60; ++x)
            ASSERT_EQ(buffer.Get(x, y), x < 30 && (x % 24 == 0 || y % 24 == 0) && (x + y) % 2 == 0 ? TT::Deep : TT::Ink) << x << ' ' << y;
}

TEST(StagePasses, AViewShowsPartOfAPlateEnlarged) {
    TexelBuffer plate(3, 2, "Plate"), canvas(4, 4, "Canvas");
    Draw(plate, {"# +", "-#-"});
    Draw(canvas, {"....", "....", "....", "...."});
    StagePasses::Compose(plate, canvas, {1, 0, 3, 3}, 1, 0, 2);
    EXPECT_EQ(RowsOf(canvas), (Rows{"...+", "...+", ".##-", "...."}));
    TexelBuffer large(3, 2, "Large");
    StagePasses::Magnify(plate, large, 1, 1, 2, 1);
    EXPECT_EQ(RowsOf(large), (Rows{"##-", "##-"}));
    StagePasses::Magnify(plate, large, 1, 1, 2, 0);
    EXPECT_EQ(RowsOf(large), RowsOf(plate));
}

TEST(StagePasses, APictureFoldsIntoAPointAndUnfoldsFromOne) {
    TexelBuffer buffer(32, 32, "Test");
    buffer.Fill(TT::Ink);
    buffer.Line({0, 3}, {31, 3}, TT::Paper);
    buffer.Rect(16, 16, 16, 16, TT::Deep);
    std::vector<std::uint8_t> left(4);
    left[3] = 1;  // the lower right block stays
    std::vector<FoldPoint> points;
    StagePasses::Gather(buffer, {5, 30}, left, points);
    EXPECT_EQ(points.size(), 32u);
    StagePasses::Gather(buffer, {5, 30}, {}, points);
    EXPECT_GT(points.size(), 32u + 60);  // dark texels are thinned
    EXPECT_LT(points.size(), 32u + 150);

    const auto paperAt = [&](float t) {
        buffer.Fill(TT::Ink);
        StagePasses::Fold(buffer, points, {5, 30}, t, 1, 2);
        return Count(buffer, TT::Paper);
    };
    EXPECT_EQ(paperAt(1), 32);
    EXPECT_EQ(buffer.Get(31, 3), TT::Paper);
    EXPECT_GT(paperAt(2.2f), 0);
    EXPECT_EQ(buffer.Get(5, 3), TT::Ink);
    EXPECT_EQ(paperAt(3.1f), 0);

    const UnfoldPoint grown[] = {{20, 8, true, 0}, {2, 2, false, 0.4f}};
    buffer.Fill(TT::Ink);
    StagePasses::Unfold(buffer, grown, {5, 30}, 0.3f);
    EXPECT_EQ(Count(buffer, TT::Mid), 1);
    buffer.Fill(TT::Ink);
    StagePasses::Unfold(buffer, grown, {5, 30}, 1);
    EXPECT_EQ(buffer.Get(20, 8), TT::Paper);
    EXPECT_EQ(buffer.Get(2, 2), TT::Paper);
}

} // namespace
} // namespace Marrowvane
