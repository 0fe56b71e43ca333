// One of everything in one picture. Look at it with PICTURES=FOLDER; the same scene always gives the same picture.

#include "engine/core/Assets.h"
#include "engine/core/Random.h"
#include "engine/picture/Particles.h"
#include "tests/engine/picture/Fixture.h"

namespace Engine {
namespace {

// Build sets up the whole scene, so the test can make it a second time from nothing and compare
// pixel by pixel. Whatever is added here must depend on nothing but the scene and the seed of
// Random.
class Gallery : public PictureTest {
protected:
    // The path serves as the name of the node too. The renderer is returned so that callers can
    // mirror, tint or turn the piece afterwards.
    SpriteRenderer* Piece(const char* path, Vec2 at, int order = 0) {
        auto* renderer = Node::Create(path)->Add<SpriteRenderer>();
        renderer->SetSprite(Assets::Load<Sprite>(path));
        renderer->SetOrder(order);
        renderer->GetNode().SetPosition({at.x, at.y, 0});
        return renderer;
    }

    void Build() {
        SetScreen(320, 180);
        camera->halfHeight = 2.5f;  // 36 texels a unit
        camera->GetNode().SetPosition({0, 0, -10});
        camera->background = Color(0.85f, 0.25f, 0.27f);

        // A tiled ground, and a row of pieces: as drawn, mirrored, turned, tinted, faint, scaled, squashed.
        auto* ground = Piece("Art/Fruit/strawberry_rind", {-4.4f, -2.5f}, -1000);
        // This takes the place of the sprite Piece has just loaded. Its pivot is the lower left
        // corner, so the ground grows from (-4.4, -2.5) to (4.5, 2.5), while the camera sees from
        // about -4.44 to 4.44.
        ground->SetSprite(Sprite::Create(Assets::Load<Texture>("Art/Fruit/strawberry_rind"), {0, 0}, 36));
        ground->drawMode = SpriteRenderer::DrawMode::Tiled;
        ground->size = {8.9f, 5};
        const char* pieces[] = {"fork", "spatula", "knife", "kunai", "machete", "chainsaw", "trident"};
        for (int i = 0; i < 7; ++i) Piece((std::string("Art/Cutlery/") + pieces[i]).c_str(), {-3.9f + 0.8f * float(i), 1.7f});
        Piece("Art/Cutlery/knife", {1.9f, 1.7f})->flipX = true;
        Piece("Art/Cutlery/knife", {2.5f, 1.7f})->flipY = true;
        Piece("Art/Cutlery/trident", {3.4f, 1.7f})->color = Color(0.5f, 1, 0.6f, 0.6f);
        // Eight turns from 0 to 315 degrees.
        for (int i = 0; i < 8; ++i) Piece("Art/Cutlery/trident", {-3.8f + 1.1f * float(i), 0.5f})->GetNode().SetAngle(float(i) * 45);
        Piece("Art/Cutlery/fork", {-3.6f, -0.9f})->GetNode().SetLocalScale(2);
        Piece("Art/Cutlery/fork", {-2.6f, -0.9f})->GetNode().SetLocalScale({2, 1});
        // Lower on the screen is in front.
        for (int i = 0; i < 6; ++i) Piece("Art/Fruit/kiwi", {-1.6f + 0.25f * float(i), -0.6f - 0.15f * float(i)}, i);

        auto* line = Node::Create("Bolt")->Add<LineRenderer>();
        line->points = {{0.6f, -0.4f, 0}, {1.3f, -0.9f, 0}, {1.1f, -1.3f, 0}, {2, -1.2f, 0}, {2.6f, -2, 0}};
        line->startWidth = 0.25f;
        line->endWidth = 0.05f;
        line->startColor = Color(1, 0.95f, 0.5f, 0.8f);
        line->endColor = Color(1, 0.6f, 0.2f, 0.8f);
        line->capVertices = line->cornerVertices = 2;
        // Above the pieces, whose orders end at 5; the particles at 620 lie above the line in
        // turn.
        line->SetOrder(610);

        for (const bool stretched : {false, true}) {
            auto* particles = Node::Create("Bits")->Add<ParticleSystem>();
            particles->SetOrder(620);
            particles->gravity = 0.3f;
            particles->facing = stretched ? ParticleSystem::Facing::Stretched : ParticleSystem::Facing::Camera;
            particles->lengthScale = 3;
            particles->colorOverLife.keys = {{0, {1, 1, 1, 1}}, {1, {1, 1, 1, 0.2f}}};
            for (int i = 0; i < 40; ++i) {
                // These draws are why the seed matters: one draw more or less before them sends
                // every later bit another way.
                const Vec2 way = Random::Direction() * Random::Range(0.5f, 2.f);
                // Two pixels wide at 36 texels a unit.
                particles->Emit({.position = {stretched ? 3.3f : 2.3f, -0.8f, 0}, .velocity = way, .size = {2 / 36.f, 2 / 36.f}, .color = {255, 240, 160}, .angle = stretched ? 0 : Random::Range(0.f, 90.f)});
            }
        }
        // Twelve frames are 0.2 seconds. At 0.5 to 2 units a second the bits fly 0.1 to 0.4 units
        // apart, gravity aside, so movement is compared too.
        for (int i = 0; i < 12; ++i) Frame::Step(1.0 / 60);
    }
};

TEST_F(Gallery, TheSameSceneGivesTheSamePicture) {
    Build();
    const Shot first = Take("gallery");
    Frame::Restart();
    // From here until SetScreen in Build nothing may use the camera.
    camera = nullptr;
    // The first Build has to have begun with this same seed, or the bits would differ.
    Random::Seed(1);
    Build();
    EXPECT_EQ(first.pixels, Take().pixels);
}

} // namespace
} // namespace Engine
