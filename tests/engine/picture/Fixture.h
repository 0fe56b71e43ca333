#pragma once
// A small screen without a display, to draw on and to read. With PICTURES=FOLDER in the environment every picture taken
// is saved there, four times enlarged, to be looked at.

#include "engine/core/Frame.h"
#include "engine/core/Node.h"
#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Renderer.h"
#include "engine/picture/Window.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace Engine {

struct Shot {
    int width = 0, height = 0;
    std::vector<Color32> pixels;
    Color32 At(int x, int y) const { return pixels.at(std::size_t(y) * std::size_t(width) + std::size_t(x)); }  // from the bottom left
    int Count(Color32 color) const { return int(std::ranges::count(pixels, color)); }
};

class PictureTest : public testing::Test {
protected:
    // One texel a pixel: a unit is 1 texel wide, and the world's origin lies at the bottom left.
    void SetUp() override {
        if (!Window::IsOpen()) { ASSERT_EQ(Window::Open("", 0, 0, false, true), ""); }
        Picture::DrawOnlyCaptures(false);
        Camera::worldDivisor = 1;
        SetScreen(64, 48);
    }

    void SetScreen(int width, int height) {
        Device::EditProfile().width = width;
        Device::EditProfile().height = height;
        if (!camera) {
            camera = Node::Create("Camera")->Add<Camera>();
            camera->main = true;
        }
        camera->halfHeight = float(height) / 2;
        camera->GetNode().SetPosition({float(width) / 2, float(height) / 2, -10});
    }

    // A square of one colour, or a picture from rows of letters, the top row first.
    static Texture* Drawn(std::vector<std::string> rows) {
        Texture* texture = Texture::Create(int(rows[0].size()), int(rows.size()));
        std::vector<Color32> pixels;
        for (const std::string& row : rows)
            for (char letter : row) pixels.push_back(Ink(letter));
        texture->UploadTopFirst(pixels);
        return texture;
    }
    static Color32 Ink(char letter) {
        switch (letter) {
            case 'r': return {255, 0, 0};
            case 'g': return {0, 255, 0};
            case 'b': return {0, 0, 255};
            case 'w': return {255, 255, 255};
            case 'y': return {255, 255, 0};
            default: return {0, 0, 0, 0};
        }
    }

    static SpriteRenderer* Put(Texture* texture, Vec2 lowerLeft, int order = 0) {
        auto* renderer = Node::Create("Sprite")->Add<SpriteRenderer>();
        renderer->SetSprite(Sprite::Create(texture, {0, 0}, 1));
        renderer->SetOrder(order);
        renderer->GetNode().SetPosition({lowerLeft.x, lowerLeft.y, 0});
        return renderer;
    }

    Shot Take(const std::string& name = {}) {
        Shot shot;
        Picture::Capture([&](int width, int height, std::span<const Color32> pixels) {
            shot = {width, height, {pixels.begin(), pixels.end()}};
        });
        Frame::Step(1.0 / 60);
        if (const char* folder = std::getenv("PICTURES"); folder && !name.empty()) Save(shot, std::string(folder) + "/" + name + ".png");
        return shot;
    }

    static void Save(const Shot& shot, const std::string& file) {
        constexpr int times = 4;
        std::vector<Color32> large;
        for (int y = 0; y < shot.height * times; ++y)
            for (int x = 0; x < shot.width * times; ++x) large.push_back(shot.At(x / times, y / times));
        Picture::SavePng(file, shot.width * times, shot.height * times, large);
    }

    Ref<Camera> camera;
};

} // namespace Engine
