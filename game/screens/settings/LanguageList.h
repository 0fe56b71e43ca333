#pragma once
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"

#include <string>
#include <vector>

namespace Marrowvane {

// The languages on offer, each in its own name and letters, in as many columns as their names allow. The first start and the
// settings share it.
struct LanguageList {
    struct Row {
        std::string code;
        Ref<Node> node;
        Ref<Image> plate, pick;  // the pick is shown in the row that is chosen
    };
    static constexpr float Spacing = 9;

    std::vector<Row> rows;
    float width = 0;  // that its columns need
    int lines = 0;

    static LanguageList Build(Node* parent, float room);  // no line is wider than the room
    void Choose(const std::string& code) const;
    void SetRowHeight(float height) const;
};

} // namespace Marrowvane
