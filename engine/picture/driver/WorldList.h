#pragma once
// What one camera draws: collected from all renderers, put in order, and sent in as few draw calls as it takes.

#include "engine/picture/driver/PictureDriver.h"

#include <vector>

namespace Engine::Gpu {

class WorldList {
public:
    // The renderers and groups that are switched on.
    static void Enter(Renderer& renderer);
    static void Leave(Renderer& renderer);
    static void Enter(OrderGroup& group);
    static void Leave(OrderGroup& group);

    // Draws everything on these layers into the present target.
    void Draw(const Rect& visible, std::uint32_t layers);

    // For the renderers, while they add themselves.
    const Rect& Visible() const { return visible; }
    bool Shows(const Quad& quad) const {
        const Vec2 twice = quad.origin * 2 + quad.right + quad.up;
        const float width = std::abs(quad.right.x) + std::abs(quad.up.x), height = std::abs(quad.right.y) + std::abs(quad.up.y);
        return twice.x + width > 2 * visible.Left() && twice.x - width < 2 * visible.Right() && twice.y + height > 2 * visible.Bottom() && twice.y - height < 2 * visible.Top();
    }
    const Sprite::Drawn& PictureOf(const Sprite& sprite) const {  // texture 0: there is none
        if (sprite.drawn.pass != pass) FindPicture(sprite);
        return sprite.drawn;
    }
    Quad* AddQuads(const Renderer& renderer, float depth, const Look& look, int count, ParticleFacts** facts = nullptr);
    void AddMesh(const Renderer& renderer, float depth, const Look& look, Mesh& mesh, std::uint32_t firstIndex, std::uint32_t indexCount);
    // Triangles in the world, made anew for every camera.
    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;
    void AddTriangles(const Renderer& renderer, float depth, const Look& look, std::uint32_t firstIndex);

private:
    // What is drawn: by far most are single quads, so these stay small, and the rest has its own list.
    struct Item { std::uint32_t look, first, count; std::int32_t special; };
    enum class Kind : std::uint8_t { Particles, Mesh, Triangles, Group };
    struct Special { Kind kind; std::int32_t facts; Mesh* mesh; const Renderer* renderer; };
    struct Place { std::uint64_t key; std::uint32_t item; };
    struct Group { std::vector<Place> places; int parent; std::uint32_t order; float depth; bool entered; };
    struct Run { std::uint32_t look, first, count; std::int32_t special; bool lastLayer; };

    void FindPicture(const Sprite& sprite) const;
    void MarkGroups();
    void MarkBelow(Node& node, int group);
    int NewGroup(int parent, int order, float depth);
    void EnterGroup(int group);
    void AddItem(const Renderer& renderer, float depth, const Item& item);
    std::int32_t AddSpecial(const Special& special);
    std::uint32_t Number(const Look& look);
    void Sort(std::vector<Place>& places);
    void Arrange(Group& group);
    void Send();

    std::uint32_t pass = 0;
    Rect visible;
    std::vector<Item> items;
    std::vector<Special> specials;
    std::vector<Group> groups;  // the first one is the world itself
    int groupCount = 0;
    std::vector<Look> looks;
    std::vector<std::uint32_t> lookTable;  // by hash, number + 1
    std::uint32_t lastLook = 0;
    std::vector<Quad> quads, ordered;      // as added, and in drawing order
    std::size_t quadCount = 0, orderedCount = 0;
    std::vector<ParticleFacts> facts;
    std::size_t factCount = 0;
    std::vector<Run> runs;
    std::vector<Place> sorting;
};

} // namespace Engine::Gpu
