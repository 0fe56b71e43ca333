/*
 * Turns the renderers that are switched on into a short list of draw calls for one camera. Collect
 * empties the lists of the last pass, lets the renderers on the wanted layers add their items and
 * sorts these by key; Arrange then flattens the groups and joins neighbours into runs, which Draw
 * sends. The list of renderers is static, so every WorldList shares it, and it is sorted by the
 * keys of earlier passes so that items tend to arrive in order. Items name looks, specials, quads
 * and groups by index, so those indices must hold until the next Collect.
 */
#include "engine/picture/driver/WorldList.h"

#include "engine/core/Node.h"

#include <algorithm>
#include <bit>

namespace Engine::Gpu {
namespace {

std::vector<OrderGroup*>& Groups() {
    // Never freed, so that a group can still leave while static objects are being destroyed.
    static auto& groups = *new std::vector<OrderGroup*>;
    return groups;
}

// A function that does nothing else seems useless to the compiler: unless it is inlined, its calls are left out.
[[gnu::always_inline]] inline void Fetch(const void* object, int lines) {
    for (int line = 0; line < lines; ++line) __builtin_prefetch(static_cast<const char*>(object) + 64 * line);
}

// Quick where little has changed since the last time.
template <class T, class Before> void SortMostly(std::span<T> all, const Before& before) {
    // An insertion sort costs about one comparison per element when little is out of place, but a
    // quadratic number of moves when much is. 100 elements may take 864 moves before it gives up.
    std::size_t patience = 8 * all.size() + 64;  // moves
    for (std::size_t i = 1; i < all.size(); ++i)
        for (std::size_t at = i; at > 0 && before(all[at], all[at - 1]); --at) {
            // Swapping loses no element, so std::sort can take over halfway. It isn't stable,
            // which is why the order of items ends with `added`.
            if (--patience == 0) return std::sort(all.begin(), all.end(), before);
            std::swap(all[at], all[at - 1]);
        }
}

} // namespace

// A place below zero means that it isn't listed, so entering twice changes nothing. The key 0
// sorts a newcomer to the front until its first item brings a real key.
void WorldList::Enter(Renderer& renderer) {
    if (renderer.place >= 0) return;
    unsorted = true;
    renderer.place = int(all.size());
    all.push_back({&renderer, 0});
}

void WorldList::Leave(Renderer& renderer) {
    if (renderer.place < 0) return;
    // The slot is emptied but not removed, because removing it would shift the places of those
    // behind it.
    all[std::size_t(renderer.place)].renderer = nullptr;
    holes = true;
    renderer.place = -1;
}

void WorldList::TidyUp() {
    if (!holes && !unsorted) return;
    // The holes have to go before the sorting, whose comparison reads the number through the
    // pointer.
    std::erase_if(all, [](const Listed& listed) { return !listed.renderer; });
    const auto before = [](const Listed& a, const Listed& b) {
        return a.key != b.key ? a.key < b.key : a.renderer->number < b.renderer->number;
    };
    if (unsorted) SortMostly(std::span(all), before);
    // AddItem stores the key through this place, so it must be right again before anything is
    // added.
    for (std::size_t i = 0; i < all.size(); ++i) all[i].renderer->place = int(i);
    holes = unsorted = false;
}

void WorldList::Enter(OrderGroup& group) { Groups().push_back(&group); }
void WorldList::Leave(OrderGroup& group) { std::erase(Groups(), &group); }

void WorldList::Collect(const Rect& view, std::uint32_t layers) {
    visible = view;
    // Doubled, and with right and top negated, so that Put can test four sides with one ">". For a
    // view from −5 to 5 the first and third numbers are −10; a quad from 4 to 6 gives 10 + 2 and
    // −10 + 2, both greater, so it shows.
    edges = Four{2 * view.Left(), 2 * view.Bottom(), -2 * view.Right(), -2 * view.Top()};
    ++pass;
    pictures = 0;
    added = 0;
    specials.clear();
    looks.clear();
    vertices.clear();
    indices.clear();
    runs.clear();
    quads.Clear();
    ordered.Clear();
    facts.Clear();
    quadCount = 0;
    // The size must stay a power of two, because FindLook masks with size − 1. A table that has
    // grown keeps its size.
    lookTable.assign(std::max<std::size_t>(lookTable.size(), 256), 0);
    groupCount = 0;
    // The world has to be group 0: AddItem falls back to it, and a parent of 0 ends the climb in
    // EnterGroup.
    NewGroup(0, 0, 0);
    MarkGroups();

    TidyUp();
    for (std::size_t i = 0; i < all.size(); ++i) {
        // In the order of drawing they lie all over the memory, so they are asked for before they are needed.
        if (i + 16 < all.size()) Fetch(all[i + 16].renderer, 5);
        if (i + 8 < all.size()) Fetch(&all[i + 8].renderer->GetNode(), 4);
        Renderer& renderer = *all[i].renderer;
        // The mask keeps the shift below the 32 bits of `layers`: layer 33 counts as layer 1.
        if (!renderer.forceOff && layers >> (renderer.GetNode().layer & 31) & 1) renderer.AddTo(*this);
    }

    const auto before = [](const Item& a, const Item& b) { return a.Before(b); };
    asAdded = groupCount == 1 && std::is_sorted(groups[0].items.begin(), groups[0].items.end(), before);
    if (!asAdded) {
        // Makes the next TidyUp sort the renderers by the keys that this pass has just written.
        unsorted = true;
        for (int i = 0; i < groupCount; ++i) SortMostly(std::span(groups[std::size_t(i)].items), before);
    }
    Arrange(groups[0]);
}

// --- Collecting ---

void WorldList::FindPicture(const Sprite& sprite) {
    // Stamped before the texture is looked at, so that a sprite without one isn't searched for
    // again in this pass.
    sprite.drawn = {pass, 0, 0, {}, sprite.Bounds()};
    const Texture* texture = sprite.texture;
    if (!texture) return;
    pictures += PictureDriver::Changes(*texture);
    Rect window{0, 0, 1, 1};
    if (!PictureDriver::OnSheet(*texture, sprite.drawn.texture, window)) sprite.drawn.texture = PictureDriver::Handle(*texture);
    // A hair inside its edges, so that no rounding ever shows a neighbour's texel.
    constexpr float hair = 1.f / 512;
    // The size of one texel within the window. In a window 0.5 wide, a texture of 256 texels has u
    // = 1/512, so a rectangle at x = 64 begins 0.125 behind the window's edge.
    const float u = window.width / float(texture->Width()), v = window.height / float(texture->Height());
    const Rect& rect = sprite.rect;
    sprite.drawn.uv = {window.x + (rect.x + hair) * u, window.y + (rect.y + hair) * v, (rect.width - 2 * hair) * u, (rect.height - 2 * hair) * v};
    sprite.drawn.look = Number({.texture = sprite.drawn.texture, .shape = Shape::Sprites});
}

Quad* WorldList::AddQuads(const Renderer& renderer, float depth, std::uint32_t look, int count, ParticleFacts** particleFacts) {
    std::int32_t special = -1;
    if (particleFacts) {
        // The size before Take is the index of the first new entry, so this line can't move below
        // the next one.
        special = AddSpecial({Kind::Particles, std::int32_t(facts.Size()), nullptr, nullptr});
        *particleFacts = facts.Take(std::size_t(count));
    }
    AddItem(renderer, depth, look, quadCount, std::uint32_t(count), special);
    quadCount += std::uint32_t(count);
    return quads.Take(std::size_t(count));
}

// Only the addresses of the mesh and the renderer are kept, so both must live until Draw, which
// also reads the node's transform then. An indexCount of 0 draws the whole mesh.
void WorldList::AddMesh(const Renderer& renderer, float depth, const Look& look, Mesh& mesh, std::uint32_t firstIndex, std::uint32_t indexCount) {
    AddItem(renderer, depth, Number(look), firstIndex, indexCount, AddSpecial({Kind::Mesh, -1, &mesh, &renderer}));
}

void WorldList::AddBand(const Renderer& renderer, float depth, const Look& look, std::span<const Vertex> sections) {
    const auto firstIndex = std::uint32_t(indices.size()), start = std::uint32_t(vertices.size());
    vertices.insert(vertices.end(), sections.begin(), sections.end());
    // Each step joins two cross-sections by two triangles: vertices 0 to 3 give 0 1 2 and 2 1 3.
    // The sections must hold an even number of vertices, and a single pair gives no triangle.
    for (std::uint32_t next = start + 2; next < vertices.size(); next += 2)
        indices.insert(indices.end(), {next - 2, next - 1, next, next, next - 1, next + 1});
    AddItem(renderer, depth, Number(look), firstIndex, std::uint32_t(indices.size()) - firstIndex, AddSpecial({Kind::Triangles, -1, nullptr, nullptr}));
}

std::int32_t WorldList::AddSpecial(const Special& special) {
    specials.push_back(special);
    return std::int32_t(specials.size()) - 1;
}

std::uint32_t WorldList::FindLook(const Look& look) {
    // At most half of the table is filled, so the search below is sure to meet an empty slot. The
    // 129th look makes 256 slots into 512. The known looks go in again in their old order and keep
    // their numbers, which items already hold.
    if (looks.size() * 2 >= lookTable.size()) {
        lookTable.assign(lookTable.size() * 2, 0);
        const auto known = std::move(looks);
        looks.clear();
        for (const Look& each : known) Number(each);
    }
    const auto mix = std::uintptr_t(look.material) / 16 * 31 + std::uintptr_t(look.values) / 16 * 17 + look.texture * 7 + std::size_t(look.shape);
    for (std::size_t at = mix & (lookTable.size() - 1);; at = (at + 1) & (lookTable.size() - 1)) {
        if (!lookTable[at]) {
            looks.push_back(look);
            lookTable[at] = std::uint32_t(looks.size());
        } else if (!(looks[lookTable[at] - 1] == look)) continue;
        return lastLook = lookTable[at] - 1;
    }
}

// --- Groups: a subtree that stands among the others as one ---

int WorldList::NewGroup(int parent, int order, float depth) {
    // Groups are kept from pass to pass and only emptied, so groupCount, and not the size of the
    // vector, tells how many are in use.
    if (groupCount == int(groups.size())) groups.emplace_back();
    Group& group = groups[std::size_t(groupCount)];
    group.items.Clear();
    group.parent = parent;
    group.order = std::uint32_t(order);
    group.depth = depth;
    group.entered = 0;
    return groupCount++;
}

// A nested group that was reached through an outer one is already stamped and is skipped. If the
// inner one comes first, the outer one later marks it again under the right parent, and the
// earlier number stays without members.
void WorldList::MarkGroups() {
    for (OrderGroup* group : Groups())
        if (group->pass != pass) MarkBelow(group->GetNode(), 0);
}

void WorldList::MarkBelow(Node& node, int group) {
    if (!node.Active()) return;
    // All groups of the node come before its renderers, so that a renderer beside a group belongs
    // to it. `group` is this call's own copy, so siblings of the node are untouched.
    for (Component* component : node.Components())
        if (component->Is<OrderGroup>() && component->ActiveAndEnabled()) {
            auto& own = static_cast<OrderGroup&>(*component);
            own.pass = pass;
            group = NewGroup(group, own.order, node.Position().z);
        }
    for (Component* component : node.Components())
        if (component->Is<Renderer>()) {
            auto& renderer = static_cast<Renderer&>(*component);
            renderer.groupPass = pass;
            renderer.group = std::uint32_t(group);
        }
    for (Node* child : node.Children()) MarkBelow(*child, group);
}

// A group takes its place among its neighbours when its first member does.
void WorldList::EnterGroup(int number, std::uint32_t member) {
    Group& group = groups[std::size_t(number)];
    Pile<Item>& around = groups[std::size_t(group.parent)].items;
    if (group.entered) {
        // The group's item carries the smallest number among its members, which decides between
        // equal keys. The change is passed upwards, because the parent's item must count this
        // member too.
        std::uint32_t& first = around.begin()[group.entered - 1].number;
        first = std::min(first, member);
        if (group.parent) EnterGroup(group.parent, member);
        return;
    }
    if (group.parent) EnterGroup(group.parent, member);
    const std::int32_t special = AddSpecial({Kind::Group, -1, nullptr, nullptr});
    *around.Take(1) = {Key(false, int(group.order), group.depth), member, added++, 0, std::uint32_t(number), 0, special};
    // The size after Take is the place plus one, which leaves 0 to mean "not entered".
    group.entered = around.Size();
}

// --- Order ---

// Where its quads are sent from.
std::uint32_t WorldList::InOrder(const Item& item) {
    if (asAdded) return item.first;
    const auto first = std::uint32_t(ordered.Size());
    std::copy_n(quads.begin() + item.first, item.count, ordered.Take(item.count));
    return first;
}

void WorldList::Arrange(Group& group) {
    for (const Item& item : group.items) {
        // Above bit 47 the key holds nothing but the mark of the last layer. A group's own item
        // never has it, while its members keep theirs.
        const bool lastLayer = item.key >> 48;
        if (item.special < 0) {
            // Neighbours that look alike become one draw call.
            const std::uint32_t first = InOrder(item);
            // Quads of successive items lie one behind the other, so joining only raises the
            // count: 3 from 0 and 1 from 3 become 4 from 0. Particles, meshes and bands end a run.
            const bool alike = !runs.empty() && runs.back().special < 0 && runs.back().look == item.look && runs.back().lastLayer == lastLayer;
            if (alike) runs.back().count += item.count;
            else runs.push_back({item.look, first, item.count, -1, lastLayer});
            continue;
        }
        const Kind kind = specials[std::size_t(item.special)].kind;
        if (kind == Kind::Group) Arrange(groups[item.first]);
        else runs.push_back({item.look, kind == Kind::Particles ? InOrder(item) : item.first, item.count, item.special, lastLayer});
    }
}

void WorldList::Draw() {
    PictureDriver::SendQuads(Quads(), std::span(facts));
    if (!indices.empty()) PictureDriver::SendTriangles(vertices, indices);
    // The picture below is copied at most once, just before the first run that reads it. Later
    // runs read the same copy and don't see each other in it.
    bool copied = false;
    for (const Run& run : runs) {
        const Look& look = looks[run.look];
        if (run.lastLayer && !copied && look.material && PictureDriver::ReadsPictureBelow(*look.material)) {
            copied = true;
            PictureDriver::CopyPictureBelow();
        }
        const Special* special = run.special < 0 ? nullptr : &specials[std::size_t(run.special)];
        if (special && special->kind == Kind::Mesh) {
            if (!PictureDriver::Use(look, special->renderer->GetNode().ToWorld())) continue;
            PictureDriver::BindMesh(*special->mesh);
            PictureDriver::DrawTriangles(run.first, run.count ? run.count : std::uint32_t(special->mesh->driver->indexCount));
        } else if (!PictureDriver::Use(look)) {
            continue;
        } else if (special && special->kind == Kind::Triangles) {
            PictureDriver::BindSentTriangles();
            PictureDriver::DrawTriangles(run.first, run.count);
        } else {
            PictureDriver::DrawQuads(int(run.first), int(run.count), special ? special->facts : -1);
        }
    }
}

} // namespace Engine::Gpu
