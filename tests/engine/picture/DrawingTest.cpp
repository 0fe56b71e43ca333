/*
 * Draws small pictures and reads their pixels back, through three ways: DirectDrawing into a
 * target at once, cameras during a frame, and canvas batches from a hook. With the fixture's
 * camera one unit is one pixel, so expected colours and counts can be worked out by hand. Take()
 * runs the frame whose pixels it returns; what is put into the scene before it is seen, while
 * direct drawing needs no frame.
 */
#include "engine/core/Assets.h"
#include "engine/picture/CanvasDrawing.h"
#include "engine/picture/driver/PictureDriver.h"
#include "tests/engine/picture/Fixture.h"

namespace Engine {
namespace {

// None and Black differ in alpha alone, which tells an untouched pixel from one drawn black.
constexpr Color32 None{0, 0, 0, 0}, Black{0, 0, 0}, Red{255, 0, 0}, Green{0, 255, 0}, Blue{0, 0, 255}, White{255, 255, 255};

using Drawing = PictureTest;

Mesh* Square(const Rect& place, Color32 color) {
    Mesh* mesh = Mesh::Create();
    mesh->AddQuad(place, {0, 0, 1, 1}, color);
    mesh->Changed();
    return mesh;
}

TEST_F(Drawing, TexturesTakeRowsInBothOrdersAndComeBack) {
    const std::vector<Color32> rows{Red, Green, Blue, White};
    Texture* texture = Texture::Create(2, 2);
    EXPECT_EQ(texture->Pixel(1, 1), None);
    texture->UploadBottomFirst(rows);
    EXPECT_EQ(texture->Pixel(0, 0), Red);
    // The same list now starts with the top row, so the bottom left pixel is its third entry,
    // Blue, with White beside it and Red and Green above.
    texture->UploadTopFirst(rows);
    EXPECT_EQ(texture->Pixel(0, 0), Blue);
    texture->Apply(true);
    EXPECT_FALSE(texture->Readable());
    EXPECT_EQ(texture->ReadBack()[0], Blue);  // still with the processor
    // Drawing the texture in a frame sends it to the driver; reading back has to work from there
    // as well.
    Put(texture, {0, 0});
    Take();
    EXPECT_EQ(texture->ReadBack()[0], Blue);  // with the driver alone

    // A copied rectangle can be read at once, from whatever side it comes.
    Texture* copy = Texture::Create(4, 4);
    // Takes the right column, one wide and two high, to (2, 1): White below, Green above it.
    texture->CopyTo(*copy, 1, 0, 1, 2, 2, 1);
    EXPECT_EQ(copy->Pixel(2, 1), White);
    EXPECT_EQ(copy->Pixel(2, 2), Green);
    EXPECT_EQ(copy->Pixel(1, 1), None);
    // Here the target place sticks out at the right and at the bottom. Of the four pixels just the
    // upper left one, Red, lands inside, at (3, 0).
    texture->CopyTo(*copy, 0, 0, 2, 2, 3, -1);
    EXPECT_EQ(copy->Pixel(3, 0), Red);
}

TEST_F(Drawing, WhenMemoryIsShortPicturesStayAndAreSentAgain) {
    auto* apple = Assets::Load<Texture>("Art/Fruit/apple");
    // A copy of the material, because setting the texture on the shared default would change every
    // other sprite.
    Owned<Material> material = Material::DefaultSprite()->Copy();
    material->SetTexture("_MainTex", apple);
    Texture* target = Texture::CreateTarget(16, 16);
    DirectDrawing(*target).Clear(Color::Clear());
    // Returns how many uploads one drawing caused, as the difference of a running counter.
    const auto draw = [&] {
        const int before = PictureDriver::counters.uploads;
        DirectDrawing drawing(*target);
        drawing.Clear(Color::Clear());
        drawing.Draw(*Square({0, 0, 1, 1}, White), *material);
        return PictureDriver::counters.uploads - before;
    };
    EXPECT_EQ(draw(), 1);
    const std::vector<Color32> seen = target->ReadBack();
    // Makes sure that something was drawn, or the comparison at the end would hold for two blank
    // pictures.
    EXPECT_NE(seen, std::vector<Color32>(16 * 16));
    EXPECT_EQ(draw(), 0);
    // The material still uses the texture, so it has to survive this; what goes is the driver's
    // copy, and the next drawing sends it again.
    Assets::UnloadUnused();
    EXPECT_EQ(draw(), 1) << "the driver's copy was kept";
    EXPECT_EQ(target->ReadBack(), seen);
}

TEST_F(Drawing, TargetsAreDrawnIntoAtOnce) {
    Texture* target = Texture::CreateTarget(8, 4);
    ASSERT_NE(target, nullptr);
    EXPECT_EQ(target->ReadBack()[0], None);
    Texture* other = Texture::CreateTarget(2, 2);
    {
        DirectDrawing drawing(*target);
        drawing.Clear(Color::Clear());
        // Until a projection is set, the target spans 0 to 1 both ways: half the width is pixels 0
        // to 3 of 8.
        drawing.Draw(*Square({0, 0, 0.5f, 1}, Red), *Material::DefaultSprite());
        DirectDrawing(*other).Clear(Color::White());  // and the first one comes back
        // From here one unit is one pixel, so the blue square placed at (6, 1) fills the pixel
        // with index 8 + 6.
        drawing.Projection({0, 0, 8, 4});
        drawing.Draw(*Square({0, 0, 1, 1}, Blue), *Material::DefaultSprite(), 0, Affine::Place({6, 1}, 0, {1, 1}));
        // The projection's 8 by 4 units are now squeezed into the right half, 4 pixels wide. A
        // square 2 units wide covers a single pixel there, x = 4, and leaves x = 5 untouched.
        drawing.Viewport(4, 0, 4, 4);
        drawing.Draw(*Square({0, 0, 2, 1}, {0, 255, 0, 1}), *Material::DefaultSprite());
    }
    const std::vector<Color32> pixels = target->ReadBack();
    EXPECT_EQ(pixels[3], Red);
    EXPECT_EQ(pixels[8 + 6], Blue);
    EXPECT_EQ(target->ReadBackPixel(6, 1), Blue);
    EXPECT_GT(pixels[4].a, 0);  // the faintest touch leaves a trace
    EXPECT_EQ(pixels[5], None);
    EXPECT_EQ(other->ReadBack()[3], White);

    Texture* whole = Texture::CreateTarget(8, 4);
    target->CopyTo(*whole);
    EXPECT_EQ(whole->ReadBack(), pixels);
    // The reading isn't ready when it is handed out; FinishReadings() waits for it, so its pixels
    // may be read afterwards.
    const auto reading = Picture::ReadLater(*target);
    Picture::FinishReadings();
    EXPECT_TRUE(reading->done && !reading->failed);
    EXPECT_EQ(reading->pixels, pixels);

    // A new size drops the old contents: nine blank pixels.
    target->Resize(3, 3);
    EXPECT_EQ(target->ReadBack(), std::vector<Color32>(9));
    Texture::failTargets = true;
    EXPECT_EQ(Texture::CreateTarget(8, 8), nullptr);
    // The flag is shared by all textures, so it must be off again before another test creates a
    // target.
    Texture::failTargets = false;
}

TEST_F(Drawing, FloatsKeepWhatBytesCant) {
    if (!Texture::Supports(TextureFormat::RgbaHalf, true)) GTEST_SKIP();
    Texture* ramp = Texture::Create(8, 2, TextureFormat::RgbaHalf);
    std::vector<float> values(8 * 2 * 4, 0.25f);
    values[0] = 2.5f;
    ramp->UploadFloats(values);
    Texture* target = Texture::CreateTarget(8, 2, TextureFormat::RgbaHalf);
    Material* material = Material::DefaultSprite()->Copy();
    material->SetTexture("_MainTex", ramp);
    DirectDrawing(*target).Draw(*Square({0, 0, 1, 1}, White), *material);
    const std::vector<float> back = target->ReadBackFloats();
    // Blending multiplies by the alpha of 0.25: 2.5 becomes 0.625. Stored in bytes, 2.5 would have
    // been cut to 1 and come out as 0.25. Index 4 is the red of the next pixel, which stayed at
    // 0.25.
    EXPECT_FLOAT_EQ(back[0], 2.5f * 0.25f);
    EXPECT_FLOAT_EQ(back[4], 0.25f * 0.25f);
}

TEST_F(Drawing, ACameraDrawsIntoItsTargetWithItsHooks) {
    SpriteRenderer* sprite = Put(Drawn({"r"}), {100, 100});
    auto* other = Node::Create("Other")->Add<Camera>();
    other->target = Texture::CreateTarget(4, 4);
    // Four units high on four pixels, centred on (101, 101), the camera sees 99 to 103. The sprite
    // at (100, 100) is therefore pixel (1, 1).
    other->halfHeight = 2;
    other->background = Color::Clear();
    other->order = -2;
    other->GetNode().SetPosition({101, 101, -10});
    std::vector<Camera*> begun;
    Camera::OnBegin.Add(&other->GetNode(), [&](Camera* camera) {
        begun.push_back(camera);
        // The hook runs before the camera draws, so a change made in it shows in that camera's
        // picture.
        sprite->color = camera == other ? Color(0, 0, 0, 1) : Color();
    });
    other->Render();
    EXPECT_EQ(other->target->ReadBack()[4 + 1], Black);
    EXPECT_EQ(other->target->ReadBack()[0], None);
    Take();
    // The first entry is from Render(), the other two from the frame in Take(), where the order of
    // -2 puts this camera before the main one.
    EXPECT_EQ(begun, (std::vector<Camera*>{other, other, camera}));
}

// --- Canvases ---

TEST_F(Drawing, CanvasesAreClippedMaskedAndFaded) {
    // The second mesh needs no Changed(), since its vertices and indices are merely copied into a
    // batch.
    Mesh *square = Square({0, 0, 8, 8}, White), *shape = Mesh::Create();
    shape->AddQuad({0, 0, 8, 8}, {0, 0, 1, 1}, White);
    Texture* hole = Drawn({"w.", "ww"});
    const auto batch = [&](Mesh* mesh, Vec2 at, Color tint) {
        CanvasBatch made;
        made.vertices = mesh->vertices;
        made.indices = mesh->indices;
        made.place = Affine::Place(at, 0, {1, 1});
        made.tint = tint;
        return made;
    };
    std::vector<CanvasBatch> batches;
    batches.push_back(batch(square, {0, 0}, {1, 0, 0, 1}));
    batches.push_back(batch(square, {10, 0}, {0, 0, 1, 1}));
    batches.back().clipped = true;
    // The clip runs from 12.4 to 15.6 and starts at y = 2. On whole pixels that leaves columns 12
    // to 15 and rows 2 to 7 of the square, the 4 * 6 counted below.
    batches.back().clip = {12.4f, 2, 3.2f, 100};
    // A mask with a transparent quarter, something inside it, something after it.
    batches.push_back(batch(shape, {20, 0}, {}));
    batches.back().texture = hole;
    batches.back().mask = CanvasBatch::Mask::Raise;
    batches.push_back(batch(square, {20, 0}, {0, 1, 0, 1}));
    // Drawn only where the mask has raised the level to 1, so the mask's transparent upper right
    // quarter stays free of green.
    batches.back().level = 1;
    // The same shape again takes the level back, so that what follows is drawn without the mask.
    batches.push_back(batches[2]);
    batches.back().mask = CanvasBatch::Mask::Lower;
    batches.push_back(batch(square, {24, 0}, {1, 1, 1, 0.5f}));
    Node* owner = Node::Create("Owner");
    OnDrawCanvases.Add(owner, [&] { DrawCanvasBatches(batches); });

    const Shot shot = Take("canvas");
    EXPECT_EQ(shot.Count(Red), 64);
    EXPECT_EQ(shot.Count(Blue), 4 * 6);
    EXPECT_EQ(shot.At(12, 2), Blue);
    EXPECT_EQ(shot.At(15, 7), Blue);
    EXPECT_EQ(shot.At(23, 7), Green);
    // The mask lets 48 green pixels through. The half transparent square covers the 16 of them
    // from column 24 on, which leaves 32 pure ones; the mixed ones are checked next, over green
    // and over the bare quarter.
    EXPECT_EQ(shot.Count(Green), 32);
    EXPECT_EQ(shot.At(25, 1), Color32(128, 255, 128));
    EXPECT_EQ(shot.At(25, 6), Color32(128, 128, 128));
}

TEST_F(Drawing, APictureIsShownAgainForOneFrame) {
    const auto showAgain = [] {
        // ShowAgain() is called from within the capture, when the picture to be kept has just been
        // finished.
        Picture::Capture([](int, int, std::span<const Color32>) { Picture::ShowAgain(); });
        Frame::Step(1.0 / 60);
    };
    Put(Drawn({"r"}), {0, 0});
    showAgain();
    Put(Drawn({"g"}), {0, 0}, 1);
    EXPECT_EQ(Take().At(0, 0), Ink('r'));
    EXPECT_EQ(Take().At(0, 0), Ink('g'));
    showAgain();
    SetScreen(32, 24);
    EXPECT_EQ(Take().At(0, 0), Ink('g')) << "a screen of another size has no picture yet";
}

TEST_F(Drawing, WithoutAPictureEverythingElseWorks) {
    // The fixture's SetUp opens a window again for the next test, since it asks whether one is
    // open.
    Window::Close();
    EXPECT_FALSE(Picture::Available());
    Texture* target = Texture::CreateTarget(2, 2);
    ASSERT_NE(target, nullptr);
    DirectDrawing(*target).Clear(Color::White());
    EXPECT_EQ(target->ReadBack().size(), 4u);
    // Starts at -1, so that 0 proves the callback was called, with an empty picture, and not left
    // out.
    int hooks = 0, captured = -1;
    Camera::OnBegin.Add(camera, [&](Camera*) { ++hooks; });
    Picture::Capture([&](int width, int, std::span<const Color32>) { captured = width; });
    Put(Drawn({"r"}), {0, 0});
    Frame::Step(0.1);
    EXPECT_EQ(hooks, 1);
    EXPECT_EQ(captured, 0);
}

} // namespace
} // namespace Engine
