#include "minions/MiniFruitTemplate.h"

#include "engine/core/Assets.h"
#include "engine/picture/Renderer.h"
#include "engine/picture/Rig.h"
#include "minions/MiniFruitController.h"
#include "platform/FieldScale.h"

#include <initializer_list>

namespace Marrowvane {
namespace {

constexpr float Texel = 1 / 36.f;

// A berry's parts and where they stand, in texels from its middle. All but the feet lean and squash with the trunk, whose
// own place is on the ground.
constexpr Vec2 Ground{0.5f, -10};
struct PartRow {
    const char *name, *picture;
    bool onTrunk;
    Vec2 at;
    int order;
};
constexpr PartRow Parts[] = {
    {"FootBack", "foot", false, {5.5f, -9}, 0},
    {"FootFront", "foot", false, {-3.5f, -9}, 1},
    {"HandBack", "hand", true, {10, -2.5f}, 2},
    {"Skin", "body", true, {0.5f, 0}, 3},
    {"Namo_Eye", "eyes", true, {1.5f, 1}, 4},
    {"Lids", "lids", true, {1.5f, 1}, 5},  // closed over the eyes in its sleep
    {"HandFront", "hand", true, {-9, -2.5f}, 6},
};

// How they move: texels from rest, degrees counter-clockwise, and scale. It looks to the right.
struct Pose { float at, x = 0, y = 0, angle = 0, width = 1, height = 1; };
Rig::Track Move(const char* part, std::initializer_list<Pose> poses) {
    Rig::Track track{.part = part};
    for (const Pose& pose : poses) track.keys.push_back({pose.at, Vec2{pose.x, pose.y} * Texel, pose.angle, {pose.width, pose.height}});
    return track;
}

std::vector<Rig::Clip> Clips() {
    const Rig::Track awake = Move("Trunk/Lids", {{0, 0, 0, 0, 0, 0}});
    return {
        {"Stand", 1.1f, true, {
            Move("Trunk", {{0}, {0.55f, 0, 0, 0, 1.05f, 0.95f}, {1.1f}}),
            Move("Trunk/HandBack", {{0}, {0.55f, 0, -1}, {1.1f}}),
            Move("Trunk/HandFront", {{0}, {0.55f, 0, -1}, {1.1f}}),
            awake,
        }},
        // A waddle: it leans over the foot that stands while the other one swings.
        {"Walk", 0.44f, true, {
            Move("Trunk", {{0, 0, 0, 7, 1.04f, 0.96f}, {0.11f, 0, 2, 3, 0.97f, 1.04f}, {0.22f, 0, 0, -7, 1.04f, 0.96f}, {0.33f, 0, 2, -3, 0.97f, 1.04f}, {0.44f, 0, 0, 7, 1.04f, 0.96f}}),
            Move("FootFront", {{0, -2, 0}, {0.11f, 0, 3}, {0.22f, 3, 0}, {0.44f, -2, 0}}),
            Move("FootBack", {{0, 2, 0}, {0.22f, -3, 0}, {0.33f, 0, 3}, {0.44f, 2, 0}}),
            Move("Trunk/HandFront", {{0, 2, 1}, {0.22f, -1, 0}, {0.44f, 2, 1}}),
            Move("Trunk/HandBack", {{0, -1, 0}, {0.22f, 1, 2}, {0.44f, -1, 0}}),
            awake,
        }},
        // It ducks, leans back with both fists behind it, and headbutts; the piece hops at 5/12.
        {"Attack", 7 / 12.f, false, {
            Move("Trunk", {{0}, {0.16f, -3, 0, 14, 1.12f, 0.84f}, {0.29f, -4, 0, 18, 1.1f, 0.86f}, {0.38f, 3, 3, -16, 0.9f, 1.14f}, {5 / 12.f, 6, 1, -26, 1.14f, 0.88f}, {0.49f, 2, 0, -8, 1.06f, 0.95f}, {7 / 12.f}}),
            Move("FootFront", {{0}, {0.29f, -1, 0}, {0.38f, 1, 3}, {5 / 12.f, 4, 0}, {7 / 12.f}}),
            Move("FootBack", {{0}, {0.29f, 0, 0}, {0.38f, 2, 2}, {5 / 12.f, 3, 0}, {7 / 12.f}}),
            Move("Trunk/HandFront", {{0}, {0.29f, -2, 3}, {5 / 12.f, 5, 1}, {7 / 12.f}}),
            Move("Trunk/HandBack", {{0}, {0.29f, -3, 3}, {5 / 12.f, 3, 2}, {7 / 12.f}}),
            awake,
        }},
        // It sits down with its legs stretched out, and breathes deeply.
        {"Sleep", 1.8f, true, {
            Move("Trunk", {{0, 0, -1, 0, 1.08f, 0.9f}, {0.9f, 0, -1, 0, 1.03f, 0.99f}, {1.8f, 0, -1, 0, 1.08f, 0.9f}}),
            Move("FootFront", {{0, -3, 0, 20}}),
            Move("FootBack", {{0, 3, 0, -20}}),
            Move("Trunk/HandFront", {{0, 2, -3}, {0.9f, 2, -2}, {1.8f, 2, -3}}),
            Move("Trunk/HandBack", {{0, -2, -3}, {0.9f, -2, -2}, {1.8f, -2, -3}}),
        }},
    };
}

} // namespace

MiniFruitController* BuildMiniFruitTemplate() {
    Node* shelf = Node::Create("MinionTemplate");
    shelf->SetActive(false);
    Node* root = Node::Create("Minion", shelf);
    auto* minion = root->Add<MiniFruitController>();
    minion->sortingGroup = root->Add<OrderGroup>();
    minion->bodyScale = 1 / FieldScale::Default;  // texel by texel at the field's usual scale
    minion->reach = 0.42f;
    minion->shadowSize = {0.58f, 0.2f};
    minion->restTint = {0.8f, 0.74f, 0.84f};
    Node* body = Node::Create("Body", root);
    minion->body = body;

    Node* trunk = Node::Create("Trunk", body);
    trunk->SetLocalPosition(Ground * Texel);
    for (const PartRow& row : Parts) {
        Node* part = Node::Create(row.name, row.onTrunk ? trunk : body);
        part->SetLocalPosition((row.onTrunk ? row.at - Ground : row.at) * Texel);
        auto* renderer = part->Add<SpriteRenderer>();
        renderer->SetSprite(Assets::Load<Sprite>(std::string("Art/Minion/") + row.picture));
        renderer->SetOrder(row.order);
    }

    auto* rig = body->Add<Rig>();
    rig->clips = Clips();
    rig->states = {{"Attack", "Attack", true}, {"Sleep", "Resting"}, {"Walk", "Moving"}, {"Stand", ""}};
    minion->animator = rig;
    return minion;
}

} // namespace Marrowvane
