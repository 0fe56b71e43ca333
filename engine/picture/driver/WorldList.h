#pragma once
// What one camera draws: collected from all renderers, put in order, and sent in as few draw calls as it takes.

#include "engine/picture/driver/PictureDriver.h"

#include <algorithm>
#include <bit>
#include <span>
#include <vector>

namespace Engine::Gpu {

class WorldList {
public:
    // The renderers and groups that are switched on.
    static void Enter(Renderer& renderer);
    static void Leave(Renderer& renderer);
    static void Enter(OrderGroup& group);
    static void Leave(OrderGroup& group);

    // Looks at everything on these layers …
    void Collect(const Rect& visible, std::uint32_t layers);
    std::uint64_t State() const;  // … another number when more than the quads have changed
    std::span<const Quad> Quads() const { return asAdded ? std::span(quads.data(), quadCount) : std::span(ordered.data(), orderedCount); }
    void Draw();                  // … and draws it into the present target

    // For the renderers, while they add themselves.
    const Rect& Visible() const { return visible; }
    bool Shows(const Quad& quad) const {
        const Vec2 twice = quad.origin * 2 + quad.right + quad.up;
        const float width = std::abs(quad.right.x) + std::abs(quad.up.x), height = std::abs(quad.right.y) + std::abs(quad.up.y);
        return twice.x + width > 2 * visible.Left() && twice.x - width < 2 * visible.Right() && twice.y + height > 2 * visible.Bottom()
                && twice.y - height < 2 * visible.Top();
    }
    const Sprite::Drawn& PictureOf(const Sprite& sprite) const {  // texture 0: there is none
        if (sprite.drawn.pass != pass) FindPicture(sprite);
        return sprite.drawn;
    }
    Quad* AddQuads(const Renderer& renderer, float depth, const Look& look, int count, ParticleFacts** facts = nullptr);
    // The same for a single one, which is by far the most frequent: fill it, then add it if it shows.
    Quad& NextQuad() {
        if (quadCount == quads.size()) quads.resize(std::max<std::size_t>(1024, quads.size() * 2));
        return quads[quadCount];
    }
    void AddQuad(const Renderer& renderer, float depth, const Look& look) {
        AddItem(renderer, depth, {Number(look), std::uint32_t(quadCount), 1, -1});
        ++quadCount;
    }
    void AddMesh(const Renderer& renderer, float depth, const Look& look, Mesh& mesh, std::uint32_t firstIndex, std::uint32_t indexCount);
    // A band in the world, made anew for every camera: two vertices for each cross-section, each joined with the next.
    void AddBand(const Renderer& renderer, float depth, const Look& look, std::span<const Vertex> sections);

private:
    // What is drawn: by far most are single quads, so these stay small, and the rest has its own list.
    struct Item { std::uint32_t look, first, count; std::int32_t special; };
    enum class Kind : std::uint8_t { Particles, Mesh, Triangles, Group };
    struct Special { Kind kind; std::int32_t facts; Mesh* mesh; const Renderer* renderer; };
    struct Place { std::uint64_t key; std::uint32_t number, item; };  // number: of the renderer, where keys are equal
    struct Group { std::vector<Place> places; int parent; std::uint32_t order; float depth; std::size_t entered; };  // entered: its place in the parent, + 1
    struct Run { std::uint32_t look, first, count; std::int32_t special; bool lastLayer; };

    // All that are switched on, in the order in which they were drawn last: there is nothing to sort while that stays. Those
    // that left are holes until the next drawing.
    struct Listed { Renderer* renderer; std::uint64_t key; };
    static inline std::vector<Listed> all;
    static inline bool holes = false, unsorted = false;
    static void TidyUp();

    void FindPicture(const Sprite& sprite) const;
    void MarkGroups();
    void MarkBelow(Node& node, int group);
    int NewGroup(int parent, int order, float depth);
    void EnterGroup(int group, std::uint32_t number);
    void AddItem(const Renderer& renderer, float depth, const Item& item) {
        const int group = renderer.groupPass == pass ? int(renderer.group) : 0;
        if (group) EnterGroup(group, renderer.number);
        const std::uint64_t key = Key(renderer.lastLayer, renderer.order, depth);
        all[std::size_t(renderer.place)].key = key;
        groups[std::size_t(group)].places.push_back({key, renderer.number, std::uint32_t(items.size())});
        items.push_back(item);
    }
    // Lower keys are drawn first: the last layer, the order, and what lies farther away.
    static std::uint32_t Farthest(float depth) {
        const auto bits = std::bit_cast<std::uint32_t>(depth + 0.f);  // −0 is 0
        return bits & 0x80000000u ? bits : ~bits & 0x7fffffffu;
    }
    static std::uint64_t Key(bool lastLayer, int order, float depth) {
        return std::uint64_t(lastLayer) << 48 | std::uint64_t(std::uint16_t(order + 32768)) << 32 | Farthest(depth);
    }
    std::int32_t AddSpecial(const Special& special);
    std::uint32_t Number(const Look& look) { return lastLook < looks.size() && looks[lastLook] == look ? lastLook : FindLook(look); }
    std::uint32_t FindLook(const Look& look);
    void Arrange(Group& group);
    std::uint32_t InOrder(const Item& item);

    std::uint32_t pass = 0;
    mutable std::uint64_t pictures = 0;  // counts up with every change of a sprite's texture
    Rect visible;
    std::vector<Item> items;
    std::vector<Special> specials;
    std::vector<Group> groups;  // the first one is the world itself
    int groupCount = 0;
    std::vector<Look> looks;
    std::vector<std::uint32_t> lookTable;  // by hash, number + 1
    std::uint32_t lastLook = 0;
    std::vector<Quad> quads, ordered;      // as added, and in drawing order where that differs
    bool asAdded = false;
    std::size_t quadCount = 0, orderedCount = 0;
    std::vector<ParticleFacts> facts;
    std::size_t factCount = 0;
    std::vector<Vertex> vertices;        // of triangles
    std::vector<std::uint32_t> indices;
    std::vector<Run> runs;
};

} // namespace Engine::Gpu
