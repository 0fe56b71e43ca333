#include "engine/canvas/Layout.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Roles.h"
#include "engine/core/Maths.h"

#include <algorithm>
#include <unordered_set>
#include <vector>

namespace Engine {
namespace {

struct Wish { float min = 0, preferred = 0, flexible = 0; };

// A node under layout, in tree order: its children follow it, up to `end`.
struct Item {
    Node* node;
    int end = 0;
    bool arranged = false;  // by its parent
    LinearLayout* line = nullptr;
    GridLayout* grid = nullptr;
    FitToContent* fit = nullptr;
    Wish wish{};

    bool Arranges() const { return line || grid; }
    bool Fits(int axis) const { return fit && (axis == 0 ? fit->width : fit->height); }
};

float Along(Vec2 v, int axis) { return axis == 0 ? v.x : v.y; }
Vec2 With(Vec2 v, int axis, float value) { return axis == 0 ? Vec2{value, v.y} : Vec2{v.x, value}; }
float Lead(const Padding& p, int axis) { return axis == 0 ? p.left : p.top; }
float Both(const Padding& p, int axis) { return axis == 0 ? p.left + p.right : p.top + p.bottom; }
float Share(TextAnchor align, int axis) { return float(axis == 0 ? int(align) % 3 : int(align) / 3) / 2; }
Node::Axis AxisOf(int axis) { return axis == 0 ? Node::Axis::Horizontal : Node::Axis::Vertical; }

// What arranges the children of a node.
Component* ArrangerOf(const Node& node) {
    for (Component* component : node.Components()) {
        const Roles roles = RolesOf(*component);
        if ((roles.Has(Role::Line) || roles.Has(Role::Grid)) && component->EnabledSelf() && !component->Gone()) return component;
    }
    return nullptr;
}

bool IgnoresLayout(const Node& node) {
    for (Component* component : node.Components())
        if (RolesOf(*component).Has(Role::Element) && component->EnabledSelf() && static_cast<LayoutElement*>(component)->ignore) return true;
    return false;
}

} // namespace

// One layout of a subtree.
struct LayoutPass {
    std::vector<Item> items;

    explicit LayoutPass(Node& root) {
        static auto& room = *new std::vector<Item>;
        items = std::exchange(room, {});
        items.clear();
        Collect(root, false);
        spare = &room;
    }
    ~LayoutPass() { *spare = std::move(items); }

    // Everyone's widths, then everyone's heights.
    void Run() {
        for (int axis : {0, 1}) {
            for (int i = int(items.size()) - 1; i >= 0; --i) Measure(i, axis);
            for (int i = 0; i < int(items.size()); ++i) Arrange(i, axis);
        }
    }

    // What the root would like, at the sizes that its contents have.
    Wish Ask(int axis) {
        for (int i = int(items.size()) - 1; i > 0; --i) Measure(i, axis);
        return WishOf(0, axis);
    }

private:
    std::vector<Item>* spare;

    void Collect(Node& node, bool arranged) {
        const int index = int(items.size());
        items.push_back({&node});
        bool ignored = false;
        for (Component* component : node.Components()) {
            const Roles roles = RolesOf(*component);
            if (!roles.Any() || !component->EnabledSelf() || component->Gone()) continue;
            if (roles.Has(Role::Line)) items.back().line = static_cast<LinearLayout*>(component);
            else if (roles.Has(Role::Grid)) items.back().grid = static_cast<GridLayout*>(component);
            else if (roles.Has(Role::Fit)) items.back().fit = static_cast<FitToContent*>(component);
            else if (roles.Has(Role::Element)) ignored |= static_cast<LayoutElement*>(component)->ignore;
        }
        items.back().arranged = arranged && !ignored;
        const bool arranges = items.back().Arranges();
        for (Node* child : node.Children())
            if (child->ActiveSelf() && child->HasRect()) Collect(*child, arranges);
        items[std::size_t(index)].end = int(items.size());
    }

    // --- From the leaves to the root: wishes ---

    // Only who is asked answers: texts that stand where they were put aren't measured.
    void Measure(int i, int axis) {
        Item& item = items[std::size_t(i)];
        if (item.arranged || item.Fits(axis)) item.wish = WishOf(i, axis);
    }

    // The strongest opinion on each of the three numbers.
    struct Opinion {
        float value = -1;
        int priority = -1 << 30;
        void Hear(float said, int from) {
            if (said < 0 || from < priority) return;
            value = from == priority ? std::max(value, said) : said;
            priority = from;
        }
    };

    Wish WishOf(int i, int axis) {
        const Item& item = items[std::size_t(i)];
        Opinion min, preferred, flexible;
        for (Component* component : item.node->Components()) {
            const Roles roles = RolesOf(*component);
            if (!roles.Any() || !component->EnabledSelf() || component->Gone()) continue;
            if (roles.Has(Role::Element)) {
                const auto& element = *static_cast<LayoutElement*>(component);
                min.Hear(axis == 0 ? element.minWidth : element.minHeight, element.priority);
                preferred.Hear(axis == 0 ? element.preferredWidth : element.preferredHeight, element.priority);
                flexible.Hear(axis == 0 ? element.flexibleWidth : element.flexibleHeight, element.priority);
            } else if (axis == 0 && roles.Has(Role::Effect)) {
                preferred.Hear(static_cast<MeshEffect*>(component)->PreferredWidth(), 1);
            }
        }
        if (item.Arranges()) {
            const Wish own = item.line ? LineWish(i, axis) : GridWish(i, axis);
            min.Hear(own.min, 0);
            preferred.Hear(own.preferred, 0);
            flexible.Hear(own.flexible, 0);
        }
        if (preferred.priority <= 0)  // else nobody needs to measure it
            for (Component* component : item.node->Components())
                if (RolesOf(*component).Has(Role::Graphic) && component->EnabledSelf() && !component->Gone()) {
                    auto& graphic = *static_cast<Graphic*>(component);
                    preferred.Hear(Along(graphic.PreferredSize(axis == 0 ? -1 : item.node->Size().x), axis), 0);
                }
        const float least = std::max(min.value, 0.f);
        return {least, std::max(preferred.value, least), std::max(flexible.value, 0.f)};
    }

    template <class Call> void ForChildren(int i, Call call) {
        for (int c = i + 1; c < items[std::size_t(i)].end; c = items[std::size_t(c)].end)
            if (items[std::size_t(c)].arranged) call(items[std::size_t(c)]);
    }

    // What a child gets from its row or column.
    static Wish ChildWish(const LinearLayout& line, const Item& child, int axis) {
        Wish wish = child.wish;
        if (!(axis == 0 ? line.controlWidth : line.controlHeight)) {
            const float size = child.Fits(axis) ? wish.preferred : Along(child.node->SizeDelta(), axis);
            wish = {size, size, 0};
        }
        if (axis == 0 ? line.expandWidth : line.expandHeight) wish.flexible = std::max(wish.flexible, 1.f);
        return wish;
    }

    static bool RunsAlong(const LinearLayout& line, int axis) { return (line.direction == LinearLayout::Direction::Row) == (axis == 0); }

    Wish LineWish(int i, int axis) {
        const LinearLayout& line = *items[std::size_t(i)].line;
        Wish sum;
        int count = 0;
        ForChildren(i, [&](const Item& child) {
            const Wish wish = ChildWish(line, child, axis);
            if (RunsAlong(line, axis)) sum = {sum.min + wish.min, sum.preferred + wish.preferred, sum.flexible + wish.flexible};
            else sum = {std::max(sum.min, wish.min), std::max(sum.preferred, wish.preferred), std::max(sum.flexible, wish.flexible)};
            ++count;
        });
        const float around = Both(line.padding, axis) + (RunsAlong(line, axis) && count > 1 ? line.spacing * float(count - 1) : 0);
        return {sum.min + around, std::max(sum.preferred, sum.min) + around, sum.flexible};
    }

    int CountChildren(int i) {
        int count = 0;
        ForChildren(i, [&](const Item&) { ++count; });
        return count;
    }

    // How many cells stand side by side in the width that the grid has.
    static int Columns(const GridLayout& grid, int count) {
        if (grid.columns > 0) return grid.columns;
        if (grid.rows > 0) return std::max((count + grid.rows - 1) / grid.rows, 1);
        const float step = grid.cell.x + grid.spacing.x;
        return step > 0 ? std::max(FloorToInt((grid.GetNode().Size().x - Both(grid.padding, 0) + grid.spacing.x + 0.001f) / step), 1) : std::max(count, 1);
    }

    Wish GridWish(int i, int axis) {
        const GridLayout& grid = *items[std::size_t(i)].grid;
        const int count = CountChildren(i);
        const auto size = [&](int cells) {
            return Both(grid.padding, axis) + float(cells) * Along(grid.cell + grid.spacing, axis) - (cells > 0 ? Along(grid.spacing, axis) : 0);
        };
        if (axis == 1) {
            const int columns = Columns(grid, count), rows = (count + columns - 1) / columns;
            return {size(rows), size(rows), 0};
        }
        if (grid.columns > 0 || grid.rows > 0) return {size(Columns(grid, count)), size(Columns(grid, count)), 0};
        return {size(std::min(count, 1)), size(CeilToInt(std::sqrt(double(count)))), 0};
    }

    // --- From the root to the leaves: sizes and places ---

    void Arrange(int i, int axis) {
        Item& item = items[std::size_t(i)];
        if (item.Fits(axis) && !SizedByParent(i, axis)) item.node->SetSize(AxisOf(axis), item.wish.preferred);
        if (item.line) {
            ArrangeLine(i, axis);
            if (axis == 1) item.line->arrangedFor = item.node->Size();
        } else if (item.grid) {
            ArrangeGrid(i, axis);
            if (axis == 1) item.grid->arrangedFor = item.node->Size();
        }
    }

    static bool SizedByParent(const Node& node, int axis) {
        const Node* parent = node.Parent();
        const Component* arranger = parent ? ArrangerOf(*parent) : nullptr;
        if (!arranger || IgnoresLayout(node)) return false;
        if (!RolesOf(*arranger).Has(Role::Line)) return true;
        const auto& line = static_cast<const LinearLayout&>(*arranger);
        return axis == 0 ? line.controlWidth : line.controlHeight;
    }
    bool SizedByParent(int i, int axis) const {
        const Item& item = items[std::size_t(i)];
        return (item.arranged || i == 0) && SizedByParent(*item.node, axis);
    }

    // Measured from the upper left corner of the parent. Without a size the child keeps its own.
    static void Put(Node& child, int axis, float start, float size, bool resize) {
        const Vec2 corner{0, 1};
        child.SetAnchors(With(child.AnchorMin(), axis, Along(corner, axis)), With(child.AnchorMax(), axis, Along(corner, axis)));
        if (resize) child.SetSizeDelta(With(child.SizeDelta(), axis, size));
        const float pivot = Along(child.Pivot(), axis);
        child.SetAnchoredPosition(With(child.AnchoredPosition(), axis, axis == 0 ? start + size * pivot : -start - size * (1 - pivot)));
    }

    void ArrangeLine(int i, int axis) {
        const LinearLayout& line = *items[std::size_t(i)].line;
        const float room = Along(items[std::size_t(i)].node->Size(), axis) - Both(line.padding, axis);
        const float lead = Lead(line.padding, axis), share = Share(line.align, axis);
        const bool control = axis == 0 ? line.controlWidth : line.controlHeight;
        if (RunsAlong(line, axis)) return ShareOut(i, axis, lead, room, share, control);
        ForChildren(i, [&](const Item& child) {
            const Wish wish = ChildWish(line, child, axis);
            const float size = control ? Clamp(room, wish.min, wish.flexible > 0 ? std::max(room, wish.min) : wish.preferred) : wish.preferred;
            Put(*child.node, axis, lead + (room - size) * share, size, control);
        });
    }

    // First everyone gets the minimum, then what they prefer, in equal shares of what is missing; the rest goes by how
    // flexible they are, or stays empty around them.
    void ShareOut(int i, int axis, float lead, float room, float share, bool control) {
        const LinearLayout& line = *items[std::size_t(i)].line;
        Wish sum;
        std::vector<int>& order = Order();
        order.clear();
        for (int c = i + 1; c < items[std::size_t(i)].end; c = items[std::size_t(c)].end) {
            if (!items[std::size_t(c)].arranged) continue;
            const Wish wish = ChildWish(line, items[std::size_t(c)], axis);
            sum = {sum.min + wish.min, sum.preferred + wish.preferred, sum.flexible + wish.flexible};
            order.push_back(c);
        }
        if (order.empty()) return;
        if (line.reversed) std::reverse(order.begin(), order.end());
        room -= line.spacing * float(order.size() - 1);
        const float towardsPreferred = sum.preferred > sum.min ? Clamp01((room - sum.min) / (sum.preferred - sum.min)) : 0;
        const float left = std::max(room - sum.preferred, 0.f);
        const float perFlexible = sum.flexible > 0 ? left / sum.flexible : 0;
        float at = lead + (sum.flexible > 0 ? 0 : left * share);
        for (int c : order) {
            const Item& child = items[std::size_t(c)];
            const Wish wish = ChildWish(line, child, axis);
            const float cell = wish.min + (wish.preferred - wish.min) * towardsPreferred + wish.flexible * perFlexible;
            const float size = control ? cell : wish.preferred;
            Put(*child.node, axis, at + (cell - size) * share, size, control);
            at += cell + line.spacing;
        }
    }
    static std::vector<int>& Order() {
        static auto& order = *new std::vector<int>;
        return order;
    }

    void ArrangeGrid(int i, int axis) {
        const GridLayout& grid = *items[std::size_t(i)].grid;
        const int count = CountChildren(i), columns = Columns(grid, count), rows = (count + columns - 1) / columns;
        const int cells = axis == 0 ? std::min(columns, std::max(count, 1)) : rows;
        const float step = Along(grid.cell + grid.spacing, axis);
        const float free = Along(items[std::size_t(i)].node->Size(), axis) - Both(grid.padding, axis) - (float(cells) * step - Along(grid.spacing, axis));
        const float start = Lead(grid.padding, axis) + free * Share(grid.align, axis);
        int n = 0;
        ForChildren(i, [&](const Item& child) {
            Put(*child.node, axis, start + float(axis == 0 ? n % columns : n / columns) * step, Along(grid.cell, axis), true);
            ++n;
        });
    }
};

// --- When ---

namespace {

std::vector<Ref<Node>>& Marked() {
    static auto& nodes = *new std::vector<Ref<Node>>;
    return nodes;
}

int Depth(const Node* node) {
    int depth = 0;
    for (; node; node = node->Parent()) ++depth;
    return depth;
}

void LayOut(Node& root) {
    ++CountCanvasWork().layouts;
    LayoutPass(root).Run();
}

} // namespace

void Layout::Now(Node* root) {
    if (!root || !root->HasRect()) return;
    LayOut(*root);
    Node::TellRectChanges();
}

void Layout::Mark(Node* node) {
    if (!node) return;
    // The highest one whose arrangement depends on this node.
    Node* top = nullptr;
    for (Component* component : node->Components()) {
        const Roles roles = RolesOf(*component);
        if (roles.Has(Role::Line) || roles.Has(Role::Grid) || roles.Has(Role::Fit)) top = node;
    }
    for (Node* at = node; Node* parent = at->Parent(); at = parent) {
        if (!ArrangerOf(*parent)) break;
        top = parent;
    }
    auto& marked = Marked();
    if (top && (marked.empty() || !marked.back().Same(Ref<Node>(top)))) marked.push_back(top);
}

void Layout::RunMarked() {
    constexpr int mostRounds = 5;  // what a notice about a new size changes is laid out in the same frame
    for (int round = 0; round < mostRounds; ++round) {
        Node::TellRectChanges();
        if (Marked().empty()) return;
        std::vector<std::pair<int, Node*>> roots;
        for (const Ref<Node>& node : std::exchange(Marked(), {}))
            if (node && node->Active()) roots.push_back({Depth(node), node});
        // A layout covers all below it, so outer ones come first.
        std::sort(roots.begin(), roots.end());
        roots.erase(std::unique(roots.begin(), roots.end()), roots.end());
        std::unordered_set<const Node*> done;
        for (const auto& [depth, node] : roots) {
            const Node* above = node;
            while (above && !done.contains(above)) above = above->Parent();
            if (above) continue;
            LayOut(*node);
            done.insert(node);
        }
    }
}

float Layout::PreferredWidth(Node* node) { return node ? LayoutPass(*node).Ask(0).preferred : 0; }
float Layout::PreferredHeight(Node* node) { return node ? LayoutPass(*node).Ask(1).preferred : 0; }

void LayoutElement::Changed() { Layout::Mark(&GetNode()); }
void LinearLayout::Changed() { Layout::Mark(&GetNode()); }
void GridLayout::Changed() { Layout::Mark(&GetNode()); }
void FitToContent::Changed() { Layout::Mark(&GetNode()); }

// A layout sets sizes itself; what it arranged for just this size rests.
void LinearLayout::RectChanged() {
    if (GetNode().Size() != arrangedFor) Changed();
}
void GridLayout::RectChanged() {
    if (GetNode().Size() != arrangedFor) Changed();
}

} // namespace Engine
