#include "engine/picture/driver/WorldList.h"

#include "engine/core/Node.h"

#include <algorithm>
#include <bit>

namespace Engine::Gpu {
namespace {

// In the order of creation; those that left are holes until the next drawing.
template <class T> struct Listed {
    std::vector<T*> all;
    bool holes = false, unsorted = false;
};
Listed<Renderer>& Renderers() {
    static auto& listed = *new Listed<Renderer>;
    return listed;
}
std::vector<OrderGroup*>& Groups() {
    static auto& groups = *new std::vector<OrderGroup*>;
    return groups;
}

// Lower keys are drawn first: the last layer, the order, and what lies farther away.
std::uint32_t Farthest(float depth) {
    const auto bits = std::bit_cast<std::uint32_t>(depth + 0.f);  // −0 is 0
    return bits & 0x80000000u ? bits : ~bits & 0x7fffffffu;
}
std::uint64_t Key(bool lastLayer, int order, float depth) {
    return std::uint64_t(lastLayer) << 48 | std::uint64_t(std::uint16_t(order + 32768)) << 32 | Farthest(depth);
}

} // namespace

void WorldList::Enter(Renderer& renderer) {
    auto& listed = Renderers();
    if (renderer.place >= 0) return;
    if (!listed.all.empty() && listed.all.back() && listed.all.back()->number > renderer.number) listed.unsorted = true;
    renderer.place = int(listed.all.size());
    listed.all.push_back(&renderer);
}

void WorldList::Leave(Renderer& renderer) {
    if (renderer.place < 0) return;
    auto& listed = Renderers();
    listed.all[std::size_t(renderer.place)] = nullptr;
    listed.holes = true;
    renderer.place = -1;
}

void WorldList::Enter(OrderGroup& group) { Groups().push_back(&group); }
void WorldList::Leave(OrderGroup& group) { std::erase(Groups(), &group); }

void WorldList::Draw(const Rect& view, std::uint32_t layers) {
    visible = view;
    ++pass;
    items.clear();
    specials.clear();
    looks.clear();
    vertices.clear();
    indices.clear();
    runs.clear();
    quadCount = orderedCount = factCount = 0;
    lookTable.assign(std::max<std::size_t>(lookTable.size(), 256), 0);
    groupCount = 0;
    NewGroup(0, 0, 0);
    MarkGroups();

    auto& listed = Renderers();
    if (listed.holes || listed.unsorted) {
        std::erase(listed.all, nullptr);
        if (listed.unsorted) std::sort(listed.all.begin(), listed.all.end(), [](const Renderer* a, const Renderer* b) { return a->number < b->number; });
        for (std::size_t i = 0; i < listed.all.size(); ++i) listed.all[i]->place = int(i);
        listed.holes = listed.unsorted = false;
    }
    for (Renderer* renderer : listed.all)
        if (!renderer->forceOff && layers >> (renderer->GetNode().layer & 31) & 1) renderer->AddTo(*this);

    if (ordered.size() < quadCount) ordered.resize(quads.size());
    Arrange(groups[0]);
    Send();
}

// --- Collecting ---

void WorldList::FindPicture(const Sprite& sprite) const {
    sprite.drawn = {pass, 0, {}, sprite.Bounds()};
    const Texture* texture = sprite.texture;
    if (!texture) return;
    Rect window{0, 0, 1, 1};
    if (!PictureDriver::OnSheet(*texture, sprite.drawn.texture, window)) sprite.drawn.texture = PictureDriver::Handle(*texture);
    // A hair inside its edges, so that no rounding ever shows a neighbour's texel.
    constexpr float hair = 1.f / 512;
    const float u = window.width / float(texture->Width()), v = window.height / float(texture->Height());
    const Rect& rect = sprite.rect;
    sprite.drawn.uv = {window.x + (rect.x + hair) * u, window.y + (rect.y + hair) * v, (rect.width - 2 * hair) * u, (rect.height - 2 * hair) * v};
}

Quad* WorldList::AddQuads(const Renderer& renderer, float depth, const Look& look, int count, ParticleFacts** particleFacts) {
    if (quadCount + std::size_t(count) > quads.size()) quads.resize(std::max(quads.size() * 2, quadCount + std::size_t(count) + 1024));
    Item item{Number(look), std::uint32_t(quadCount), std::uint32_t(count), -1};
    if (particleFacts) {
        if (factCount + std::size_t(count) > facts.size()) facts.resize(std::max(facts.size() * 2, factCount + std::size_t(count) + 256));
        item.special = AddSpecial({Kind::Particles, std::int32_t(factCount), nullptr, nullptr});
        *particleFacts = &facts[factCount];
        factCount += std::size_t(count);
    }
    AddItem(renderer, depth, item);
    quadCount += std::size_t(count);
    return &quads[item.first];
}

void WorldList::AddMesh(const Renderer& renderer, float depth, const Look& look, Mesh& mesh, std::uint32_t firstIndex, std::uint32_t indexCount) {
    AddItem(renderer, depth, {Number(look), firstIndex, indexCount, AddSpecial({Kind::Mesh, -1, &mesh, &renderer})});
}

void WorldList::AddTriangles(const Renderer& renderer, float depth, const Look& look, std::uint32_t firstIndex) {
    AddItem(renderer, depth, {Number(look), firstIndex, std::uint32_t(indices.size()) - firstIndex, AddSpecial({Kind::Triangles, -1, nullptr, nullptr})});
}

std::int32_t WorldList::AddSpecial(const Special& special) {
    specials.push_back(special);
    return std::int32_t(specials.size()) - 1;
}

void WorldList::AddItem(const Renderer& renderer, float depth, const Item& item) {
    const int group = renderer.groupPass == pass ? int(renderer.group) : 0;
    if (group) EnterGroup(group);
    groups[std::size_t(group)].places.push_back({Key(renderer.lastLayer, renderer.order, depth), std::uint32_t(items.size())});
    items.push_back(item);
}

std::uint32_t WorldList::Number(const Look& look) {
    if (lastLook < looks.size() && looks[lastLook] == look) return lastLook;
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
    if (groupCount == int(groups.size())) groups.emplace_back();
    Group& group = groups[std::size_t(groupCount)];
    group.places.clear();
    group.parent = parent;
    group.order = std::uint32_t(order);
    group.depth = depth;
    group.entered = groupCount == 0;
    return groupCount++;
}

void WorldList::MarkGroups() {
    for (OrderGroup* group : Groups())
        if (group->pass != pass) MarkBelow(group->GetNode(), 0);
}

void WorldList::MarkBelow(Node& node, int group) {
    if (!node.Active()) return;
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
void WorldList::EnterGroup(int number) {
    Group& group = groups[std::size_t(number)];
    if (group.entered) return;
    group.entered = true;
    EnterGroup(group.parent);
    groups[std::size_t(group.parent)].places.push_back({Key(false, int(group.order), group.depth), std::uint32_t(items.size())});
    items.push_back({0, std::uint32_t(number), 0, AddSpecial({Kind::Group, -1, nullptr, nullptr})});
}

// --- Order ---

// Equal keys keep their order.
void WorldList::Sort(std::vector<Place>& places) {
    if (places.size() <= 48) {
        for (std::size_t i = 1; i < places.size(); ++i)
            for (std::size_t at = i; at > 0 && places[at].key < places[at - 1].key; --at) std::swap(places[at], places[at - 1]);
        return;
    }
    constexpr int digits = 7;
    std::uint32_t counts[digits][256] = {};
    bool sorted = true;
    std::uint64_t before = 0;
    for (const Place& place : places) {
        sorted = sorted && before <= place.key;
        before = place.key;
        for (int digit = 0; digit < digits; ++digit) ++counts[digit][place.key >> digit * 8 & 255];
    }
    if (sorted) return;
    sorting.resize(places.size());
    for (int digit = 0; digit < digits; ++digit) {
        std::uint32_t* count = counts[digit];
        if (count[places[0].key >> digit * 8 & 255] == places.size()) continue;  // the same in all
        std::uint32_t start = 0;
        for (int i = 0; i < 256; ++i) start += std::exchange(count[i], start);
        for (const Place& place : places) sorting[count[place.key >> digit * 8 & 255]++] = place;
        places.swap(sorting);
    }
}

void WorldList::Arrange(Group& group) {
    Sort(group.places);
    for (const Place& place : group.places) {
        const Item& item = items[place.item];
        const bool lastLayer = place.key >> 48;
        if (item.special >= 0) {
            const Kind kind = specials[std::size_t(item.special)].kind;
            if (kind == Kind::Group) {
                Arrange(groups[item.first]);
                continue;
            }
            runs.push_back({item.look, kind == Kind::Particles ? std::uint32_t(orderedCount) : item.first, item.count, item.special, lastLayer});
            if (kind != Kind::Particles) continue;
        } else {
            // Neighbours that look alike become one draw call.
            const bool alike = !runs.empty() && runs.back().special < 0 && runs.back().look == item.look && runs.back().lastLayer == lastLayer;
            if (!alike) runs.push_back({item.look, std::uint32_t(orderedCount), 0, -1, lastLayer});
            runs.back().count += item.count;
        }
        if (item.count == 1) ordered[orderedCount] = quads[item.first];
        else std::copy_n(&quads[item.first], item.count, &ordered[orderedCount]);
        orderedCount += item.count;
    }
}

void WorldList::Send() {
    PictureDriver::SendQuads({ordered.data(), orderedCount}, {facts.data(), factCount});
    if (!indices.empty()) PictureDriver::SendTriangles(vertices, indices);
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
