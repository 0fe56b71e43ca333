// What the canvases look like, pixel by pixel: each case is a small screen.

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/picture/Camera.h"
#include "engine/picture/CanvasDrawing.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Renderer.h"
#include "engine/picture/Window.h"
#include "tests/engine/canvas/CanvasTest.h"

namespace Engine {
namespace {

struct DrawingTest : CanvasTest {
    static constexpr int Width = 12, Height = 8;

    void SetUp() override {
        if (!Window::IsOpen())
            if (const std::string missing = Window::Open("", Width, Height, false, true); !missing.empty()) GTEST_SKIP() << missing;
        Picture::DrawOnlyCaptures(true);
        Restart(DeviceForm::Desktop, Width, Height);
    }

    // The finished frame, the top row first: a letter for each plain colour, capital where it is dark.
    static std::vector<std::string> Look() {
        std::vector<std::string> rows;
        Picture::Capture([&](int width, int height, std::span<const Color32> pixels) {
            for (int y = height - 1; y >= 0; --y) {
                rows.emplace_back();
                for (int x = 0; x < width; ++x) {
                    const Color32 c = pixels[std::size_t(y * width + x)];
                    const int most = std::max({c.r, c.g, c.b});
                    const int bits = most < 40 ? 0 : (c.r > most / 2) + (c.g > most / 2) * 2 + (c.b > most / 2) * 4;
                    const char letter = ".rgybmcw"[bits];
                    rows.back() += most < 200 ? char(std::toupper(letter)) : letter;
                }
            }
        });
        Step();
        return rows;
    }

    // A picture from rows, the top one first.
    static Sprite* Picture(std::vector<std::string> rows, Vec4 border = {}, float pixelsPerUnit = 100) {
        Texture* texture = Texture::Create(int(rows[0].size()), int(rows.size()));
        std::vector<Color32> pixels;
        for (const std::string& row : rows)
            for (char letter : row) {
                const int bits = int(std::string(".rgybmcw").find(letter));
                pixels.push_back(bits ? Color32(bits & 1 ? 255 : 0, bits & 2 ? 255 : 0, bits & 4 ? 255 : 0) : Color32());
            }
        texture->UploadTopFirst(pixels);
        return Sprite::Create(texture, {0.5f, 0.5f}, pixelsPerUnit, border);
    }
};

constexpr Color Red{1, 0, 0}, Green{0, 1, 0}, Blue{0, 0, 1};

TEST_F(DrawingTest, EverythingStandsInItsPlace) {
    struct Case {
        const char* name;
        void (*build)(Node* root);
        std::vector<std::string> rows;
    };
    const Case cases[] = {
        {"later siblings lie in front",
         [](Node* root) {
             Box(root, "Red", {1, 1, 5, 4})->SetColor(Red);
             Box(root, "Green", {4, 3, 5, 4})->SetColor(Green);
             Box(root, "Blue", {7, 0, 2, 2})->SetColor(Blue);
             Box(root, "Red again", {8, 1, 3, 3})->SetColor(Red);
         },
         {"............",
          "....ggggg...",
          "....ggggg...",
          ".rrrggggg...",
          ".rrrggggrrr.",
          ".rrrrr..rrr.",
          ".rrrrr.brrr.",
          ".......bb..."}},
        {"a group fades, a render alpha hides",
         [](Node* root) {
             Image* red = Box(root, "Red", {0, 0, 6, 8});
             red->SetColor(Red);
             red->GetNode().Add<CanvasGroup>()->SetAlpha(0.5f);
             Box(&red->GetNode(), "Green", {0, 0, 3, 4})->SetColor(Green);
             Box(root, "Hidden", {6, 0, 6, 8})->SetRenderAlpha(0);
         },
         {"RRRRRR......", "RRRRRR......", "RRRRRR......", "RRRRRR......", "GGGRRR......", "GGGRRR......", "GGGRRR......", "GGGRRR......"}},
        {"a clip cuts its children, with its padding",
         [](Node* root) {
             Image* window = Box(root, "Window", {2, 2, 6, 4});
             window->SetColor(Red);
             window->GetNode().Add<RectClip>()->padding = {1, 0, -2, 0};
             Box(&window->GetNode(), "Green", {-5, 1, 50, 20})->SetColor(Green);
         },
         {"............",
          "............",
          "..rggggggg..",
          "..rggggggg..",
          "..rggggggg..",
          "..rrrrrr....",
          "............",
          "............"}},
        {"a turned clip",
         [](Node* root) {
             Node* window = Node::CreateRect("Window", root);
             Put(window, {2, 0, 6, 8});
             window->Add<RectClip>();
             window->SetLocalAngle(90);
             Box(window, "Green", {-20, -20, 50, 50})->SetColor(Green);
         },
         {"............",
          ".gggggggg...",
          ".gggggggg...",
          ".gggggggg...",
          ".gggggggg...",
          ".gggggggg...",
          ".gggggggg...",
          "............"}},
        {"a mask cuts by its shape and isn't seen",
         [](Node* root) {
             Image* shape = Box(root, "Shape", {1, 0, 8, 8});
             shape->SetSprite(Picture({"w..w", "wwww", ".ww.", "...."}));
             shape->GetNode().Add<ShapeMask>();
             Box(&shape->GetNode(), "Green", {0, 0, 8, 7})->SetColor(Green);
             Box(root, "Red", {10, 0, 2, 1})->SetColor(Red);
         },
         {"............",
          ".gg....gg...",
          ".gggggggg...",
          ".gggggggg...",
          "...gggg.....",
          "...gggg.....",
          "............",
          "..........rr"}},
        {"borders keep their size",
         [](Node* root) {
             Image* frame = Box(root, "Frame", {0, 0, 9, 7});
             frame->SetSprite(Picture({"rgr", "gbg", "rgr"}, {1, 1, 1, 1}, 50));
             frame->SetType(Image::Type::Sliced);
         },
         {"............",
          "rrgggggrr...",
          "rrgggggrr...",
          "ggbbbbbgg...",
          "ggbbbbbgg...",
          "ggbbbbbgg...",
          "rrgggggrr...",
          "rrgggggrr..."}},
        {"a hollow frame with a multiplier",
         [](Node* root) {
             Image* frame = Box(root, "Frame", {0, 0, 9, 7});
             frame->SetSprite(Picture({"rgr", "gbg", "rgr"}, {1, 1, 1, 1}, 50));
             frame->SetType(Image::Type::Sliced);
             frame->SetHollow(true);
             frame->SetPixelMultiplier(2);
         },
         {"............",
          "rgggggggr...",
          "g.......g...",
          "g.......g...",
          "g.......g...",
          "g.......g...",
          "g.......g...",
          "rgggggggr..."}},
        {"tiles start at the lower left",
         [](Node* root) {
             Image* tiles = Box(root, "Tiles", {1, 0, 10, 7});
             tiles->SetSprite(Picture({"rg", "bw"}, {}, 50));
             tiles->SetType(Image::Type::Tiled);
         },
         {"............",
          ".rrggrrggrr.",
          ".bbwwbbwwbb.",
          ".bbwwbbwwbb.",
          ".rrggrrggrr.",
          ".rrggrrggrr.",
          ".bbwwbbwwbb.",
          ".bbwwbbwwbb."}},
        {"partly filled from either side",
         [](Node* root) {
             Image* fill = Box(root, "Left", {0, 4, 12, 4});
             fill->SetType(Image::Type::Filled);
             fill->SetFillAmount(0.25f);
             fill = Box(root, "Top", {0, 0, 3, 4});
             fill->SetType(Image::Type::Filled);
             fill->SetFill(Image::FillMethod::Vertical, 1);
             fill->SetFillAmount(0.5f);
             fill = Box(root, "Round", {4, 0, 4, 4});
             fill->SetType(Image::Type::Filled);
             fill->SetFill(Image::FillMethod::Radial360, 2);
             fill->SetFillAmount(0.75f);
         },
         {"www.........", "www.........", "www.........", "www.........", "www...ww....", "www...ww....", "....wwww....", "....wwww...."}},
        {"a mirrored parent mirrors the picture",
         [](Node* root) {
             Node* mirror = Node::CreateRect("Mirror", root);
             Put(mirror, {0, 0, 12, 8});
             mirror->SetLocalScale({-1, 1});
             Box(mirror, "Picture", {0, 0, 4, 2})->SetSprite(Picture({"rgbw", "rrrr"}));
         },
         {"............", "............", "............", "............", "............", "............", "........wbgr", "........rrrr"}},
        {"part of a texture, flipped",
         [](Node* root) {
             Node* node = Node::CreateRect("Raw", root);
             Put(node, {0, 0, 4, 4});
             auto* raw = node->Add<RawImage>();
             raw->SetTexture(Picture({"rrgg", "bbww"})->GetTexture());
             raw->SetWindow({0.5f, 1, 0.5f, -1});
         },
         {"............", "............", "............", "............", "wwww........", "wwww........", "gggg........", "gggg........"}},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        Restart(DeviceForm::Desktop, Width, Height);
        test.build(&canvas->GetNode());
        const auto rows = Look();
        std::string seen, wanted;
        for (const auto& row : rows) seen += row + "\n";
        for (const auto& row : test.rows) wanted += row + "\n";
        EXPECT_EQ(seen, wanted);
    }
}

TEST_F(DrawingTest, CanvasesLieByTheirOrder) {
    Box(&canvas->GetNode(), "Red", {0, 0, 12, 8})->SetColor(Red);
    Canvas* below = Canvas::Make("Below", -1);
    Node* plate = &Box(&below->GetNode(), "Green", {0, 0, 4, 8})->GetNode();
    plate->Get<Image>()->SetColor(Green);
    EXPECT_EQ(Look()[0], "rrrrrrrrrrrr");
    Canvas* lifted = plate->Add<Canvas>();
    lifted->overrideOrder = true;
    lifted->order = 1;
    EXPECT_EQ(Look()[0], "ggggrrrrrrrr");
    lifted->overrideOrder = false;
    EXPECT_EQ(Look()[0], "rrrrrrrrrrrr");
    canvas->SetEnabled(false);
    EXPECT_EQ(Look()[0], "gggg........");
}

// Plates and texts of a list are two looks; they take few drawing calls.
TEST_F(DrawingTest, RowsOfOneLookAreDrawnTogether) {
    Sprite* letter = Picture({"rr", "rr"});
    Ref<Material> own = Material::DefaultCanvas()->Copy();
    for (int i = 0; i < 4; ++i) {
        Box(&canvas->GetNode(), "Plate", {0, float(i) * 2, 12, 2})->SetColor(i % 2 ? Green : Blue);
        Image* text = Box(&canvas->GetNode(), "Text", {2, float(i) * 2, 2, 1});
        text->SetSprite(letter);
        text->SetMaterial(own);
    }
    const auto rows = Look();
    EXPECT_EQ(rows[7], "bbrrbbbbbbbb");
    EXPECT_EQ(rows[5], "ggrrgggggggg");
    EXPECT_EQ(Picture::LastFrame().drawCalls, 2);
}

TEST_F(DrawingTest, WhatLiesBelowAnOpaqueWindowIsLeftOut) {
    struct Case {
        const char* name;
        void (*change)(Image* window);
        double layers;  // of the whole screen
    };
    const Case cases[] = {
        {"opaque", [](Image*) {}, 1},
        {"with a picture", [](Image* window) { window->SetSprite(Picture({"rg", "bw"})); }, 1},
        {"with a hole in its picture", [](Image* window) { window->SetSprite(Picture({"r.", "bw"})); }, 2},
        {"half faded", [](Image* window) { window->GetNode().Add<CanvasGroup>()->SetAlpha(0.5f); }, 2},
        {"invisible", [](Image* window) { window->SetColor(Color::Clear()); }, 1},
        {"clipped", [](Image* window) { window->GetNode().Parent()->Add<RectClip>()->padding = {0, 0, 6, 0}; }, 1.5},
        {"with a material of its own", [](Image* window) { window->SetMaterial(Material::DefaultCanvas()->Copy()); }, 2},
    };
    Picture::CountPixels(true);
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        Restart(DeviceForm::Desktop, Width, Height);
        Node::Create("Camera")->Add<Camera>()->main = true;
        Look();  // nothing of the last picture stays
        Box(&Canvas::Make("Below", -1)->GetNode(), "Plate", {0, 0, 12, 8})->SetColor(Green);
        Node* frame = Node::CreateRect("Frame", &canvas->GetNode());
        Put(frame, {0, 0, 12, 8});
        Image* window = Box(frame, "Window", {0, 0, 12, 8});
        test.change(window);
        Look();
        EXPECT_NEAR(Picture::LastFrame().pixels / (Width * Height), test.layers, 0.01);
        window->GetNode().SetActive(false);
        EXPECT_EQ(Look()[0], "gggggggggggg");
    }
    Picture::CountPixels(false);
}

TEST_F(DrawingTest, APictureThatBecomesClearShowsWhatItHid) {
    Node::Create("Camera")->Add<Camera>()->main = true;
    Box(&Canvas::Make("Below", -1)->GetNode(), "Plate", {0, 0, 12, 8})->SetColor(Green);
    Texture* painted = Texture::Create(2, 1);
    const Color32 red{255, 0, 0};
    painted->UploadTopFirst({{red, red}});
    Box(&canvas->GetNode(), "Window", {0, 0, 12, 8})->SetSprite(Sprite::Create(painted, {0.5f, 0.5f}));
    EXPECT_EQ(Look()[0], "rrrrrrrrrrrr");
    painted->UploadTopFirst({{red, Color32()}});
    EXPECT_EQ(Look()[0], "rrrrrrgggggg");
}

TEST_F(DrawingTest, TheWorldIsDrawnOnlyBesideOpaquePanels) {
    struct Case {
        const char* name;
        std::vector<std::string> picture;
        double columns;  // of the world, of 12
    };
    const Case cases[] = {
        {"opaque", {"rrr", "rrr", "rrr"}, 8},
        {"round at the field's side", {"rr.", "rrr", "rr."}, 9},
        {"round at the screen's edge", {".rr", "rrr", ".rr"}, 12},
        {"with a gap in the middle", {"rrr", "r.r", "rrr"}, 11},
    };
    Look();  // what was painted before doesn't matter then
    Picture::CountPixels(true);
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        Restart(DeviceForm::Desktop, Width, Height);
        Node::Create("Camera")->Add<Camera>()->main = true;
        Image* panel = Box(&canvas->GetNode(), "Panel", {0, 0, 4, 8});
        panel->SetSprite(Picture(test.picture, {1, 1, 1, 1}));
        panel->SetType(Image::Type::Sliced);
        Look();
        EXPECT_EQ(Picture::LastFrame().pixels, test.columns * 8 + 4 * 8);
        Look();
        EXPECT_NEAR(Picture::LastFrame().pixels, test.columns * 8 + (test.columns - 8) * 8, 0.01) << "of the panel only what the world reaches";
        for (int i = 0; i < 30; ++i) Look();
        EXPECT_EQ(Picture::LastFrame().pixels, 0) << "nor is a world that rests, though the clock runs";
    }
    Picture::CountPixels(false);
}

TEST_F(DrawingTest, TheWorldStaysBelowAPanelThatEndsWithinAPixel) {
    auto* camera = Node::Create("Camera")->Add<Camera>();
    camera->main = true;
    Box(&canvas->GetNode(), "Left", {0, 0, 3.6f, 8})->SetColor(Red);
    Box(&canvas->GetNode(), "Right", {8.4f, 0, 3.6f, 8})->SetColor(Red);
    for (const Color world : {Green, Blue, Green}) {
        camera->background = world;
        EXPECT_EQ(Look()[0], world == Blue ? "rrrrbbbbrrrr" : "rrrrggggrrrr");
    }
}

TEST_F(DrawingTest, APictureStaysUntilSomethingChanges) {
    Node::Create("Camera")->Add<Camera>()->main = true;
    Box(&canvas->GetNode(), "Window", {0, 0, 12, 8})->SetColor(Red);
    auto* raw = Node::CreateRect("Raw", &canvas->GetNode())->Add<RawImage>();
    Put(&raw->GetNode(), {0, 0, 2, 8});
    Texture* texture = Texture::Create(1, 1);
    raw->SetTexture(texture);
    Texture* target = Texture::CreateTarget(1, 1);
    Texture* cursor = Texture::Create(1, 1);
    cursor->UploadTopFirst(std::vector<Color32>{Color32(255, 255, 255)});
    Material* material = Material::Create("UI/Default");
    const auto stays = [] {
        Look();
        Look();
        return Picture::LastFrame().drawCalls == 0;
    };
    EXPECT_TRUE(stays());
    EXPECT_EQ(Look()[0], "rrrrrrrrrrrr");  // what stays can still be captured

    Image* unseen = Box(&Canvas::Make("Above", 1)->GetNode(), "Unseen", {0, 0, 4, 4});
    unseen->SetColor(Color::Clear());
    EXPECT_TRUE(stays());
    Put(&unseen->GetNode(), {2, 0, 4, 4});
    Look();
    EXPECT_EQ(Picture::LastFrame().drawCalls, 0) << "what moves without being seen changes nothing";

    const struct {
        const char* name;
        std::function<void()> change;
        const char* row;
    } changes[] = {
        {"a texture written anew", [&] { texture->UploadTopFirst(std::vector<Color32>{Color32(0, 255, 0)}); }, "ggrrrrrrrrrr"},
        {"a target", [&] { raw->SetTexture(target); }, "rrrrrrrrrrrr"},
        {"drawn into", [&] { DirectDrawing(*target).Clear(Blue); }, "bbrrrrrrrrrr"},
        {"a material", [&] { raw->SetMaterial(material); }, "bbrrrrrrrrrr"},
        {"with another texture", [&] { raw->SetTexture(nullptr), material->SetTexture("_MainTex", texture); }, "ggrrrrrrrrrr"},
        {"moved", [&] { raw->GetNode().SetAnchoredPosition({4, 4}); }, "rrrggrrrrrrr"},
        {"the game's own cursor", [&] { Input::Feed::MoveMouse({11, 7}), Cursor::Set(cursor, {0, 0}, true); }, "rrrggrrrrrrw"},
        {"which moves", [&] { Input::Feed::MoveMouse({10, 7}); }, "rrrggrrrrrwr"},
        {"and goes", [&] { Cursor::Set(nullptr, {}); }, "rrrggrrrrrrr"},
        {"another screen", [&] { Device::EditProfile().width = 6; }, "rrrggr"},
    };
    for (const auto& [name, change, row] : changes) {
        SCOPED_TRACE(name);
        change();
        EXPECT_EQ(Look()[0], row);
        EXPECT_TRUE(stays());
    }
    GlobalShaderValues().SetFloat("_NobodyLooksAtIt", 1);
    Look();
    EXPECT_EQ(Picture::LastFrame().drawCalls, 0) << "a value for all shaders changes only those that ask for it";
}

TEST_F(DrawingTest, ChangedPartsHoldAllThatChangedAndNothingTwice) {
    Random::Seed(1);
    for (int round = 0; round < 300; ++round) {
        ChangedParts parts({24, 16});
        bool wanted[24][16] = {};
        for (int i = 0; i < 5; ++i) {
            const Rect part{float(Random::Range(0, 20)), float(Random::Range(0, 12)), float(Random::Range(1, 12)), float(Random::Range(1, 8))};
            parts.Add(part);
            for (int x = 0; x < 24; ++x)
                for (int y = 0; y < 16; ++y) wanted[x][y] |= part.Contains(Vec2{float(x) + 0.5f, float(y) + 0.5f});
        }
        for (int x = 0; x < 24; ++x)
            for (int y = 0; y < 16; ++y) {
                const auto times = std::ranges::count_if(parts.Parts(), [&](const Rect& part) { return part.Contains(Vec2{float(x) + 0.5f, float(y) + 0.5f}); });
                ASSERT_LE(times, 1) << round;
                ASSERT_GE(times, wanted[x][y]) << round;
            }
    }
}

TEST_F(DrawingTest, OnlyThePartThatChangedIsPaintedAnew) {
    Node::Create("Camera")->Add<Camera>()->main = true;
    Box(&canvas->GetNode(), "Window", {0, 0, 12, 8})->SetColor(Red);
    Image* banner = Box(&Canvas::Make("Above", 1)->GetNode(), "Banner", {1, 0, 1, 1});
    banner->SetColor(Green);
    EXPECT_EQ(Look()[7], "rgrrrrrrrrrr");
    Picture::CountPixels(true);
    Put(&banner->GetNode(), {2, 0, 1, 1});
    EXPECT_EQ(Look()[7], "rrgrrrrrrrrr");
    EXPECT_LT(Picture::LastFrame().pixels, Width * Height / 4);
    banner->GetNode().SetActive(false);
    EXPECT_EQ(Look()[7], "rrrrrrrrrrrr");
    EXPECT_LT(Picture::LastFrame().pixels, Width * Height / 4);
    Picture::CountPixels(false);
}

// The world moves on by itself only while the game's clock runs.
TEST_F(DrawingTest, WhileTheClockStandsOnlyWhatMovesInTheWorldIsPaintedAnew) {
    for (const int divisor : {1, 2}) {
        SCOPED_TRACE(divisor);
        Restart(DeviceForm::Desktop, Width, Height);
        Camera::worldDivisor = divisor;
        auto* camera = Node::Create("Camera")->Add<Camera>();
        camera->main = true;
        camera->halfHeight = Height / 2;
        auto* dot = Node::Create("Dot")->Add<SpriteRenderer>();
        dot->SetSprite(Picture({"ww", "ww"}, {}, 1));
        dot->color = Red;
        const auto place = [&](float x, float y) { dot->GetNode().SetPosition(Vec2{x + 1, y + 1} - Vec2{Width, Height} / 2); };
        Image* window = Box(&canvas->GetNode(), "Window", {6, 2, 4, 4});
        window->SetColor(Green);
        place(0, 0);
        Time::SetScale(0);
        for (int i = 0; i < 4; ++i) Look();
        EXPECT_EQ(Picture::LastFrame().drawCalls, 0);
        EXPECT_EQ(Look()[7], "rr..........");

        Picture::CountPixels(true);
        place(2, 0);
        EXPECT_EQ(Look()[7], "..rr........");
        EXPECT_LT(Picture::LastFrame().pixels, Width * Height);
        place(8, 2);
        EXPECT_EQ(Look()[5], "......gggg..");
        EXPECT_EQ(Look()[7], "............");
        Picture::CountPixels(false);
        EXPECT_EQ(Picture::LastFrame().drawCalls, 0);
        window->GetNode().SetActive(false);
        EXPECT_EQ(Look()[5], "........rr..") << "what moved below the window shows when that goes";
        camera->background = Blue;
        EXPECT_EQ(Look()[5], "bbbbbbbbrrbb");
        Device::EditProfile().width = 16;
        EXPECT_EQ(Look()[5], "bbbbbbbbbbrrbbbb");
        Time::SetScale(1);
        dot->color = Green;
        EXPECT_EQ(Look()[5], "bbbbbbbbbbggbbbb");
    }
}

} // namespace
} // namespace Engine
