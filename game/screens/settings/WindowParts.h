#pragma once
#include "engine/canvas/Controls.h"
#include "engine/canvas/Layout.h"
#include "Engine.h"
#include "kit/ClickFirstScrollRect.h"
#include "text/UiFonts.h"

#include <initializer_list>
#include <span>
#include <string>

namespace Marrowvane {

// Rows, columns and lists: what these windows are built of, beside the kit.
struct WindowParts {
    static LinearLayout* Row(Node* parent, std::string name, float spacing);     // children as wide as they like
    static LinearLayout* Column(Node* parent, std::string name, float spacing);  // children as wide as the column
    static void Spacer(Node* row);                                               // takes an even share of what is left
    // The size that a node gets from its row or column; 0 leaves a side to its contents.
    static LayoutElement* Hold(Node& node, float width, float height);
    // The height alone, that the node can give up.
    static void Prefer(Node& node, float height);

    // Neighbours have letters of one size: as small as the longest needs, which breaks into lines when no step is enough.
    static void FitTogether(std::span<Label* const> lines, float width, std::initializer_list<TextRole> steps);

    static Button* ArrowButton(Node* parent, const char* name, bool left, Vec2 size);

    // Cuts `content` to the view and lets it be moved there, with a bar at the right edge on request.
    static ClickFirstScrollRect* Scroll(Node* view, Node* content, bool withBar);
    // Lists come to rest on whole texels.
    static void RestOnTexels(ScrollView* scroll);
    static constexpr float BarGutter = 18;  // what a list leaves free for its bar

    static std::string Percent(double share);  // "12%"
    // A term of the game that stands alone: in running text it begins with a small letter.
    static std::string Term(std::string_view key);
};

} // namespace Marrowvane
