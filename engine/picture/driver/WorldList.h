#pragma once
// What one camera draws: collected from all renderers, put in order, and sent in as few draw calls as it takes.

#include "engine/picture/driver/PictureDriver.h"
#include "engine/picture/driver/Pile.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <span>
#include <vector>

namespace Engine::Gpu {

// Four numbers that the processor works on at once.
using Four [[gnu::vector_size(16)]] = float;
inline Four FourOf(const float& first) {
    Four four;
    std::memcpy(&four, &first, sizeof(four));
    return four;
}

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
    std::span<const Quad> Quads() const { return std::span(asAdded ? quads : ordered); }
    void Draw();                  // … and draws it into the present target

    // For the renderers, while they add themselves.
    const Rect& Visible() const { return visible; }
    // Puts a rectangle (x, y, width, height) of some place into the world. False when nothing of it can be seen.
    bool Put(Quad& quad, const Affine& place, Four rect) const {
        const Four axes = FourOf(place.a);
        const Four corner = axes * __builtin_shufflevector(rect, rect, 0, 0, 1, 1);
        const Four ways = axes * __builtin_shufflevector(rect, rect, 2, 2, 3, 3);
        const Four origin = corner + Swapped(corner) + Four{place.tx, place.ty, place.tx, place.ty};  // twice
        std::memcpy(&quad.origin.x, &origin, sizeof(quad.origin));
        std::memcpy(&quad.right.x, &ways, sizeof(ways));
        // The upright rectangle around it, twice as large: its middle and half of its size.
        const Four others = Swapped(ways), middle = origin + origin + ways + others;
        const Four reach = Magnitude(ways) + Magnitude(others);
        const auto inside = Halves(middle * Four{1, 1, -1, -1} + reach > edges);
        return (inside[0] & inside[1]) == -1;
    }
    const Sprite::Drawn& PictureOf(const Sprite& sprite) {  // texture 0: there is none
        if (sprite.drawn.pass != pass) FindPicture(sprite);
        return sprite.drawn;
    }
    Quad* AddQuads(const Renderer& renderer, float depth, std::uint32_t look, int count, ParticleFacts** facts = nullptr);
    // The same for a single one, which is by far the most frequent: fill it, then add it if it shows.
    Quad& NextQuad() { return quads.Next(); }
    [[gnu::always_inline]] void AddQuad(const Renderer& renderer, float depth, std::uint32_t look) {
        AddItem(renderer, depth, look, quadCount++, 1);
        quads.Take();
    }
    std::uint32_t Number(const Look& look) { return lastLook < looks.size() && looks[lastLook] == look ? lastLook : FindLook(look); }
    void AddMesh(const Renderer& renderer, float depth, const Look& look, Mesh& mesh, std::uint32_t firstIndex, std::uint32_t indexCount);
    // A band in the world, made anew for every camera: two vertices for each cross-section, each joined with the next.
    void AddBand(const Renderer& renderer, float depth, const Look& look, std::span<const Vertex> sections);

private:
    using FourBits [[gnu::vector_size(16)]] = std::int32_t;
    using Halves [[gnu::vector_size(16)]] = std::int64_t;
    static Four Swapped(Four four) { return __builtin_shufflevector(four, four, 2, 3, 0, 1); }
    static Four Magnitude(Four four) { return Four(FourBits(four) & 0x7fffffff); }

    // What is drawn, by its place in the order: the key, then the number of the renderer, then as it was added. By far most are
    // single quads, so these stay small, and the rest has its own list.
    struct Item {
        std::uint64_t key;
        std::uint32_t number, added, look, first, count;
        std::int32_t special;
        bool Before(const Item& o) const {
            if (key != o.key) return key < o.key;
            return number != o.number ? number < o.number : added < o.added;
        }
    };
    enum class Kind : std::uint8_t { Particles, Mesh, Triangles, Group };
    struct Special { Kind kind; std::int32_t facts; Mesh* mesh; const Renderer* renderer; };
    struct Group { Pile<Item> items; int parent; std::uint32_t order; float depth; std::size_t entered; };  // entered: its place in the parent, + 1
    struct Run { std::uint32_t look, first, count; std::int32_t special; bool lastLayer; };

    // All that are switched on, in the order in which they were drawn last: there is nothing to sort while that stays. Those
    // that left are holes until the next drawing.
    struct Listed { Renderer* renderer; std::uint64_t key; };
    static inline std::vector<Listed> all;
    static inline bool holes = false, unsorted = false;
    static void TidyUp();

    void FindPicture(const Sprite& sprite);
    void MarkGroups();
    void MarkBelow(Node& node, int group);
    int NewGroup(int parent, int order, float depth);
    void EnterGroup(int group, std::uint32_t number);
    [[gnu::always_inline]] void AddItem(const Renderer& renderer, float depth, std::uint32_t look, std::uint32_t first, std::uint32_t count,
                                        std::int32_t special = -1) {
        const int group = renderer.groupPass == pass ? int(renderer.group) : 0;
        if (group) EnterGroup(group, renderer.number);
        const std::uint64_t key = Key(renderer.lastLayer, renderer.order, depth);
        all[std::size_t(renderer.place)].key = key;
        Pile<Item>& items = groups[std::size_t(group)].items;
        items.Next() = {key, renderer.number, added++, look, first, count, special};
        items.Take();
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
    std::uint32_t FindLook(const Look& look);
    void Arrange(Group& group);
    std::uint32_t InOrder(const Item& item);

    std::uint32_t pass = 0;
    std::uint64_t pictures = 0;  // counts up with every change of a sprite's texture
    Rect visible;
    Four edges;  // of it, twice as far: left, bottom, −right, −top
    std::uint32_t added = 0;  // items
    std::vector<Special> specials;
    std::vector<Group> groups;  // the first one is the world itself
    int groupCount = 0;
    std::vector<Look> looks;
    std::vector<std::uint32_t> lookTable;  // by hash, number + 1
    std::uint32_t lastLook = 0;
    Pile<Quad> quads, ordered;  // as added, and in drawing order where that differs
    bool asAdded = false;
    std::uint32_t quadCount = 0;  // kept beside them, because working it out takes a division
    Pile<ParticleFacts> facts;
    std::vector<Vertex> vertices;        // of triangles
    std::vector<std::uint32_t> indices;
    std::vector<Run> runs;
};

} // namespace Engine::Gpu
