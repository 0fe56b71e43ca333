#pragma once
// Arranging children. First everyone gets a width, then heights follow from the widths.

#include "engine/canvas/TextGraphic.h"

namespace Engine {

// What a node would like to measure on each axis; −1 is no opinion. Of several on one node the higher priority wins,
// with equal ones the larger number; the node's graphic and its layout have priority 0.
class LayoutElement final : public Component {
public:
    float minWidth = -1, minHeight = -1, preferredWidth = -1, preferredHeight = -1, flexibleWidth = -1, flexibleHeight = -1;
    bool ignore = false;  // stands where it was put
    int priority = 1;
    void Changed();  // after writing the fields
    void Enabled() override { Changed(); }
    void Disabled() override { Changed(); }
    void Fields(auto& f) {
        f("minWidth", minWidth); f("minHeight", minHeight); f("preferredWidth", preferredWidth);
        f("preferredHeight", preferredHeight); f("flexibleWidth", flexibleWidth); f("flexibleHeight", flexibleHeight);
        f("ignore", ignore); f("priority", priority);
    }
};

struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;
    bool operator==(const Padding&) const = default;
};

// A row or a column.
class LinearLayout final : public Component {
public:
    enum class Direction { Row, Column } direction = Direction::Column;
    Padding padding;
    float spacing = 0;
    TextAnchor align = TextAnchor::UpperLeft;
    bool controlWidth = true, controlHeight = true;  // sets the children's sizes
    bool expandWidth = false, expandHeight = false;  // shares out what is left
    bool reversed = false;
    void Changed();  // after writing the fields
    void Enabled() override { Changed(); }
    void Disabled() override { Changed(); }
    void RectChanged() override;
    void Fields(auto& f) {
        f("direction", direction); f("padding.left", padding.left); f("padding.right", padding.right);
        f("padding.top", padding.top); f("padding.bottom", padding.bottom); f("spacing", spacing); f("align", align);
        f("controlWidth", controlWidth); f("controlHeight", controlHeight); f("expandWidth", expandWidth);
        f("expandHeight", expandHeight); f("reversed", reversed);
    }
private:
    friend struct LayoutPass;
    Vec2 arrangedFor{-1, -1};
};

// Cells of one size, row by row from the upper left.
class GridLayout final : public Component {
public:
    Padding padding;
    Vec2 cell{100, 100}, spacing;
    TextAnchor align = TextAnchor::UpperLeft;
    int columns = 0, rows = 0;  // 0: as many as fit
    void Changed();  // after writing the fields
    void Enabled() override { Changed(); }
    void Disabled() override { Changed(); }
    void RectChanged() override;
    void Fields(auto& f) {
        f("padding.left", padding.left); f("padding.right", padding.right); f("padding.top", padding.top);
        f("padding.bottom", padding.bottom); f("cell", cell); f("spacing", spacing); f("align", align); f("columns", columns);
        f("rows", rows);
    }
private:
    friend struct LayoutPass;
    Vec2 arrangedFor{-1, -1};
};

// Gives its node the size that its contents prefer.
class FitToContent final : public Component {
public:
    bool width = false, height = false;
    void Changed();  // after writing the fields
    void Enabled() override { Changed(); }
    void Disabled() override { Changed(); }
    void Fields(auto& f) { f("width", width); f("height", height); }
};

// Inactive children take neither room nor spacing. A node counts by its own switch, so that a window can be laid out
// before it is shown.
namespace Layout {
void Now(Node* root);   // lays out at once; sizes can be read in the next statement
void Mark(Node* node);  // before drawing; also for what arranges the node
void RunMarked();       // the frame's own layout
float PreferredWidth(Node* node);
float PreferredHeight(Node* node);  // at the widths that its contents have
} // namespace Layout

} // namespace Engine
