#pragma once
#include "Engine.h"
#include "kit/UiKit.h"
#include "text/UiFonts.h"

namespace Marrowvane::RowLayout {

// Where things stand in a row of the shop, in canvas units below its top.
constexpr float TitleBaseline = 39, CoinTop = 42, Line2Baseline = 72, Line2Floor = 75;

// Where the large font's ascent fills its em, its letters stand a texel above their baseline.
inline float TitleTop(TextRole role) {
    const bool high = role == TextRole::Label && UiFonts::Ascent(role) >= UiFonts::Em(role);
    return TitleBaseline - UiFonts::Baseline(role) + (high ? 3 : 0);
}

// On the second line's baseline, unless descenders would then leave the row.
inline float Line2Top(TextRole role) {
    return std::min(Line2Baseline, Line2Floor - float(UiFonts::PixelOf(role) * UiFonts::Descent(role))) - UiFonts::Baseline(role);
}

// The widest text of this form.
inline std::string Eights(std::string text) {
    for (char& c : text)
        if (c >= '0' && c <= '9') c = '8';
    return text;
}

// Along the top edge, with an inset at each side.
inline void Place(Node& node, float left, float right, float top, float height) {
    node.SetAnchors({0, 1}, {1, 1});
    node.SetPivot({0, 1});
    node.SetOffsetMin({left, -top - height});
    node.SetOffsetMax({-right, -top});
}

// From the top right corner.
inline void PlaceRight(Node& node, float right, float top, float width, float height) {
    UiKit::Hang(node, {1, 1}, {-right, -top}, {width, height});
}

// Writes a line that hangs from its parent's top on this baseline, in the first size that fits, else in the narrowest.
inline void FitOnBaseline(Label& line, float room, float baseline, std::initializer_list<TextRole> sizes) {
    const auto write = [&](TextRole role) {
        UiFonts::Apply(&line, role);
        Node& node = line.GetNode();
        const float top = UiFonts::Baseline(role) - baseline;
        node.SetOffsetMin({node.OffsetMin().x, top - UiFonts::LineHeight(role)});
        node.SetOffsetMax({node.OffsetMax().x, top});
        return line.PreferredWidth();
    };
    TextRole narrowest = *sizes.begin();
    float least = std::numeric_limits<float>::infinity();
    for (const TextRole role : sizes) {
        const float width = write(role);
        if (width <= room) return;
        if (width < least) {
            least = width;
            narrowest = role;
        }
    }
    write(narrowest);
}

} // namespace Marrowvane::RowLayout
