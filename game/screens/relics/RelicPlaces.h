#pragma once

#include "kit/UiKit.h"
#include "relics/RelicFrame.h"

#include <string>

namespace Marrowvane {

// How the pages of the relic window put things to their places: in canvas units from the upper left corner, y downwards, in
// whole texels.
struct RelicPlaces {
    static constexpr Vec2 PanelSize{1240, 940};
    static constexpr Color TitleInk{1, 0.93f, 0.78f}, DimText{0.62f, 0.58f, 0.52f}, RelicInk{1, 0.95f, 0.85f};

    static void Put(Node& node, float x, float y, float w, float h) { UiKit::Hang(node, {0, 1}, {x, -y}, {w, h}); }
    static void Put(const Component* part, float x, float y, float w, float h) { Put(part->GetNode(), x, y, w, h); }
    static Node* Area(Node* parent, std::string name, float x, float y, float w, float h) {
        Node* area = Node::CreateRect(std::move(name), parent);
        Put(*area, x, y, w, h);
        return area;
    }
    static Image* Block(Node* parent, Color color, float x, float y, float w, float h) {
        Image* block = UiKit::MakeImage(parent, "Image", nullptr, color);
        Put(block, x, y, w, h);
        return block;
    }
    static Label* WrapText(Node* parent, TextRole role, Color ink) {
        Label* label = UiKit::MakeText(parent, "", role, TextAnchor::UpperCenter, ink);
        label->SetWrap(true);
        return label;
    }
    // The nearest whole texel, halves to the even one.
    static float Texels(float units) { return Round(units / 3) * 3; }
};

} // namespace Marrowvane
