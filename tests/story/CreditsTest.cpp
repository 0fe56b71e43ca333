#include "story/ending/CreditsData.h"

#include <gtest/gtest.h>

namespace Marrowvane {

TEST(Credits, LicencesComeInPiecesThatALabelHolds) {
    using Pieces = std::vector<CreditsData::LicensePiece>;
    const std::string x(10, 'x');
    const struct { std::string bundle; Pieces pieces; } cases[] = {
        {"", {}},
        {"@@ Title\r\nline one\n\nline two", {{true, "Title"}, {false, "line one\n\nline two"}}},
        {"a\n@@ \nb", {{false, "a"}, {false, "b"}}},
        {x + "\n\n" + x + "\n\n" + x, {{false, x + "\n\n" + x}, {false, x}}},
        {x + x + x + "\ny", {{false, x + x + "xxxx"}, {false, "xxxxxx\ny"}}},
    };
    for (const auto& c : cases) EXPECT_EQ(CreditsData::LicensePieces(c.bundle, 24), c.pieces) << c.bundle;
}

} // namespace Marrowvane
