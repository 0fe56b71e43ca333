/*
 * Draws a quad over the whole screen with a shader written in the test and reads the colour of the
 * middle pixel as the answer. Show turns the text into shader, material and renderer; Middle takes
 * a new picture at each call, so a value set between two calls shows in the second. A value of the
 * renderer goes before one of the material, and that before a global one. The last tests look at
 * the log, at the copy of the picture below, and at the shaders in the assets.
 */
#include "engine/core/Assets.h"
#include "engine/core/Log.h"
#include "engine/picture/driver/PictureDriver.h"
#include "tests/engine/picture/Fixture.h"

namespace Engine {
namespace {

constexpr Color32 Black{0, 0, 0}, Red{255, 0, 0}, Green{0, 255, 0}, White{255, 255, 255};

// A square over the whole screen with a shader of the test's own.
class Shaders : public PictureTest {
protected:
    // Each shader gets the same name and path, whatever its text; the test of error messages
    // relies on that path.
    MeshRenderer* Show(const std::string& text) {
        Mesh* mesh = Mesh::Create();
        mesh->AddQuad({0, 0, 64, 48}, {0, 0, 1, 1}, White);
        mesh->Changed();
        auto* renderer = Node::Create("Mesh")->Add<MeshRenderer>();
        renderer->mesh = mesh;
        renderer->SetMaterial(Material::Create(PictureDriver::MakeShader("Test", "shaders/Test.glsl", text)));
        return renderer;
    }
    Color32 Middle() { return Take().At(32, 24); }
};

TEST_F(Shaders, TheNearestValueCounts) {
    const ShaderId tint("_TestTint"), early("_TestEarly");
    // The remark behind _TestEarly is read: it gives the material a value of its own from the
    // start. _TestTint has none and falls through to the global value.
    auto* renderer = Show("uniform vec4 _TestTint;\nuniform float _TestEarly;  // = 1\nvec4 Fragment() { return vec4(_TestTint.r, _TestEarly, 0, 1); }\n");
    EXPECT_EQ(Middle(), Green);  // unset is 0, and the material began with its 1
    GlobalShaderValues().SetColor(tint, {1, 0, 0, 1});
    // The material's own 1 hides this, so green stays at 255.
    GlobalShaderValues().SetFloat(early, 0.5f);
    EXPECT_EQ(Middle(), Color32(255, 255, 0));
    // 0.6 of 255 is 153, and the 0.2 set on the renderer below is 51.
    renderer->GetMaterial()->SetColor(tint, {0.6f, 0, 0, 1});
    EXPECT_EQ(Middle(), Color32(153, 255, 0));
    renderer->Values().SetColor(tint, {0.2f, 0, 0, 1});
    EXPECT_EQ(Middle(), Color32(51, 255, 0));
    renderer->Values().Clear();
    EXPECT_EQ(Middle(), Color32(153, 255, 0));
    EXPECT_TRUE(renderer->GetMaterial()->Has(early));
    EXPECT_FALSE(renderer->GetMaterial()->Has("_TestUnknown"));
}

TEST_F(Shaders, ListsTexturesAndArraysArrive) {
    auto* renderer = Show("uniform vec4 _TestList[3];\nuniform sampler2D _TestTex;\nuniform sampler2DArray _TestSheets;\n"
                          "vec4 Fragment() { return vec4(_TestList[2].x, texture(_TestTex, uv).g, texture(_TestSheets, vec3(uv, 1)).b, 1); }\n");
    // Nothing is set yet: the list, the texture and the array each read as 0 in their channel.
    EXPECT_EQ(Middle(), Black);
    // Only the last entry has a value, so a list that arrives short or shifted leaves red at 0.
    const Vec4 list[3] = {{}, {}, {1, 0, 0, 0}};
    GlobalShaderValues().SetVectors("_TestList", list);
    renderer->GetMaterial()->SetTexture("_TestTex", Drawn({"g"}));
    // Two layers, of which only layer 1 is painted blue. The shader reads that one, and ReadBack
    // shows that layer 0 stayed empty.
    Texture* sheets = Texture::CreateTarget(4, 4, TextureFormat::Rgba8, Filter::Point, 2);
    { DirectDrawing(*sheets, 1).Clear({0, 0, 1, 1}); }
    renderer->GetMaterial()->SetTexture("_TestSheets", sheets);
    EXPECT_EQ(Middle(), White);
    EXPECT_EQ(sheets->ReadBack(0)[0], Color32(0, 0, 0, 0));
    EXPECT_EQ(sheets->ReadBack(1)[0], Color32(0, 0, 255, 255));
}

TEST_F(Shaders, KeywordsAndNumbersChooseTheProgram) {
    // CHOICE can come from the number _TestStyle or from a keyword that ends in the number. The
    // keyword wins: with 7 set, _TEST_ST12 gives 12.
    auto* renderer = Show("//! choose _TestStyle 19 _TEST_ST\n#ifdef _TEST_SOFT\nconst float soft = 1.0;\n#else\nconst float soft = 0.0;\n#endif\n"
                          "vec4 Fragment() { return vec4(soft, float(CHOICE) / 255.0, 0, 1); }\n");
    Material* material = renderer->GetMaterial();
    EXPECT_EQ(Middle(), Black);
    material->SetFloat("_TestStyle", 7);
    material->SetKeyword("_TEST_SOFT", true);
    EXPECT_EQ(Middle(), Color32(255, 7, 0));
    material->SetKeyword("_TEST_ST12", true);
    EXPECT_EQ(Middle(), Color32(255, 12, 0));
    // The copy takes over the choice of 12. What is switched on it afterwards doesn't reach the
    // material it came from.
    Material* copy = material->Copy();
    copy->SetKeyword("_TEST_SOFT", false);
    renderer->SetMaterial(copy);
    EXPECT_EQ(Middle(), Color32(0, 12, 0));
    EXPECT_TRUE(material->HasKeyword("_TEST_SOFT"));
}

TEST_F(Shaders, BlendsByNumbersValuesAndPasses) {
    camera->background = Color(0.5f, 0.5f, 0.5f);
    // The two numbers matter only to cases whose line names _TestSrc and _TestDst.
    struct Case { const char* what; const char* line; float source, destination; Color color; Color32 expected; };
    // All are worked against a grey of 0.5. The usual way, red gives 0.5 * 1 + 0.5 * 0.5 = 0.75,
    // or 191. Screen gives blue 0.5 * 0.5 + 0.5 = 0.75. Take away gives red 0.5 - 0.25, and green
    // stops at 0 instead of going below it. In the last case the mask's 0 leaves green at 128.
    const Case cases[] = {
        {"usual", "", 0, 0, {1, 0, 0, 0.5f}, {191, 64, 64}},
        {"multiply", "//! blend _TestSrc _TestDst\n", 2, 0, {1, 0.5f, 0, 1}, {128, 64, 0}},
        {"screen", "//! blend _TestSrc _TestDst\n", 4, 1, {1, 0, 0.5f, 1}, {255, 128, 192}},
        {"add", "//! blend 5 1\n", 0, 0, {0.5f, 0, 0, 0.5f}, {192, 128, 128}},
        {"take away", "//! blend subtract\n", 0, 0, {0.25f, 1, 0, 0}, {64, 0, 128}},
        {"some channels", "//! blend 1 0\n//! channels _TestMask\n", 0, 0, {1, 1, 1, 1}, {255, 128, 255}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        auto* renderer = Show(std::string(each.line) + "uniform vec4 _TestColor;\nvec4 Fragment() { return _TestColor; }\n");
        renderer->GetMaterial()->SetColor("_TestColor", each.color);
        renderer->GetMaterial()->SetVector("_TestMask", {1, 0, 1, 1});
        renderer->Values().SetFloat("_TestSrc", each.source);
        renderer->Values().SetFloat("_TestDst", each.destination);
        const Color32 seen = Middle();
        // Halves such as 127.5 may be rounded either way.
        EXPECT_NEAR(seen.r, each.expected.r, 1);
        EXPECT_NEAR(seen.g, each.expected.g, 1);
        EXPECT_NEAR(seen.b, each.expected.b, 1);
        // The next case has to blend with the grey, not with this quad.
        DestroyNow(&renderer->GetNode());
    }
}

TEST_F(Shaders, AnErrorNamesFileAndLineAndLeavesThePlainPicture) {
    Log::Capture log;
    Show("vec4 Fragment() {\n    return nonsense;\n}\n");
    EXPECT_EQ(Middle(), White);
    // A second picture with the same broken shader must not report it again; the count below stays
    // at 1.
    EXPECT_EQ(Middle(), White);
    EXPECT_EQ(log.Count(Log::Level::Error), 1);
    // The line is counted in the text given to Show, where the mistake is on the second.
    EXPECT_TRUE(log.Has("assets/shaders/Test.glsl:2"));

    EXPECT_EQ(Material::Create("Nowhere/AtAll"), nullptr);
    EXPECT_TRUE(log.Has("there is no 'Nowhere/AtAll'"));
    EXPECT_EQ(Assets::Load<Material>("Materials/NotThere"), nullptr);
    // Of the two things not found, only one counts as an error.
    EXPECT_EQ(log.Count(Log::Level::Error), 2);
}

TEST_F(Shaders, TheLastLayerReadsThePictureBelow) {
    Put(Drawn({"r"}), {10, 10}, 32767);
    // Each pixel shows what lies eight pixels to its left, so the red of 10 appears at 18, and 10
    // itself shows the black of 2.
    auto* renderer = Show("uniform sampler2D _SceneCopy;\nvec4 Fragment() { return texture(_SceneCopy, ScreenUv() + vec2(-8, 0) * _TargetSize.zw); }\n");
    // This outweighs the order: the quad at -100 still comes after the sprite at 32767 and covers
    // it.
    renderer->lastLayer = true;
    renderer->SetOrder(-100);
    const Shot shot = Take();
    EXPECT_EQ(shot.At(10, 10), Black);
    EXPECT_EQ(shot.At(18, 10), Red);
    EXPECT_EQ(shot.Count(Red), 1);
}

TEST_F(Shaders, EveryShaderOfTheGameCompiles) {
    Log::Capture log;
    for (const std::string& name : Assets::List("shaders", ".glsl")) {
        Shader* shader = Assets::Load<Shader>("shaders/" + name);
        ASSERT_NE(shader, nullptr) << name;
        EXPECT_TRUE(shader->Supported()) << name;
        // A shader is built separately for meshes and for sprites, and either may fail alone.
        for (const auto what : {Picture::DrawnOn::Meshes, Picture::DrawnOn::Sprites}) Picture::WarmUp(*Material::Create(shader), what);
    }
    // Any line in the log fails the test, whatever its level.
    for (const Log::Line& line : log.lines) ADD_FAILURE() << line.text;
}

} // namespace
} // namespace Engine
