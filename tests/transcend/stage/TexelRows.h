#pragma once
// Texel pictures as rows of text: a space is clear, then . - + # from ink to paper.

#include "kit/TexelBuffer.h"

#include <gtest/gtest.h>

namespace Marrowvane {

using Rows = std::vector<std::string>;

inline Rows RowsOf(const TexelBuffer& picture) {
    Rows rows;
    for (int y = 0; y < picture.H; ++y) {
        std::string& row = rows.emplace_back();
        for (int x = 0; x < picture.W; ++x) row += picture.Get(x, y).a ? ".-+#"[TT::ToneOf(picture.Get(x, y))] : ' ';
    }
    return rows;
}

inline void Draw(TexelBuffer& picture, const Rows& rows) {
    for (int y = 0; y < int(rows.size()); ++y)
        for (int x = 0; x < int(rows[std::size_t(y)].size()); ++x) {
            const std::size_t tone = std::string_view(".-+#").find(rows[std::size_t(y)][std::size_t(x)]);
            picture.Plot(x, y, tone < 4 ? TT::Tone[tone] : Color32());
        }
}

inline int Count(const TexelBuffer& picture, Color32 c) { return int(std::count(picture.Buf.begin(), picture.Buf.end(), c)); }

} // namespace Marrowvane
