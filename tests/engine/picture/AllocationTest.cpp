// A frame that only moves things takes no memory.

#include "engine/picture/Particles.h"
#include "engine/picture/driver/Gl.h"
#include "tests/CountAllocations.h"
#include "tests/engine/picture/Fixture.h"

namespace Engine {
namespace {

using Memory = PictureTest;

TEST_F(Memory, AFrameThatOnlyMovesThingsTakesNone) {
    std::vector<SpriteRenderer*> sprites;
    Node* group = Node::Create("Group");
    group->Add<OrderGroup>();
    for (int i = 0; i < 200; ++i) sprites.push_back(Put(Drawn({"rg"}), {float(i % 60), 5}, i % 7));
    // Twenty of them go under the group, so that sorting within an OrderGroup is measured too.
    for (int i = 0; i < 20; ++i) sprites[std::size_t(i)]->GetNode().SetParent(group);
    auto* particles = Node::Create("Particles")->Add<ParticleSystem>();
    auto* line = Node::Create("Line")->Add<LineRenderer>();
    line->points = {{1, 1, 0}, {20, 5, 0}, {30, 1, 0}};
    Mesh* mesh = Mesh::Create();
    Node::Create("Mesh")->Add<MeshRenderer>()->mesh = mesh;
    const ShaderId tint("_TestTint");

    const auto step = [&](int frame) {
        for (SpriteRenderer* sprite : sprites) sprite->GetNode().SetLocalAngle(float(frame));
        // A new order in every frame keeps the sorting at work; the value set below does the same
        // for a sprite with values of its own.
        sprites[0]->SetOrder(frame);
        sprites[1]->Values().SetFloat(tint, float(frame));
        // A life of 0.05 seconds is about three frames, so old particles go as new ones come and
        // their number settles.
        particles->Emit({.position = {5, 5, 0}, .velocity = {1, 1, 0}, .life = 0.05f});
        line->points[1].y = float(frame);
        mesh->Clear();
        mesh->AddQuad({float(frame), 0, 3, 3}, {0, 0, 1, 1}, {255, 0, 0});
        mesh->Changed();
        Frame::Step(1.0 / 60);
    };
    // The first ten frames may take memory while lists and buffers grow to their size; the ten
    // after them are counted.
    for (int frame = 0; frame < 10; ++frame) step(frame);
    const GlFunctions real = gl;  // the driver's own memory doesn't count
    gl = GlFunctions::Empty();
    const int before = allocations;
    for (int frame = 10; frame < 20; ++frame) step(frame);
    // Read before the driver's functions return and before the check, so that neither can add to
    // the count.
    const int after = allocations;
    gl = real;
    EXPECT_EQ(after - before, 0);
}

} // namespace
} // namespace Engine
