/*
 * Builds the little that a surface needs to be worn down: a level controller, a surface renderer
 * and an erosion mask, linked to each other under one root. A test calls Look for the screen, then
 * Grow for the levels, and goes on with Wait and Kill. SetUp doesn't run that of PictureTest; Look
 * does, so it has to come before anything that uses the camera.
 */
#pragma once
// A field with one fruit after another on it, each under a surface of the test's choice.

#include "engine/core/Assets.h"
#include "platform/IntensityDirector.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "surfaces/ErosionMask.h"
#include "surfaces/SurfaceRenderer.h"
#include "tests/engine/picture/Fixture.h"

#include <fmt/format.h>

namespace Marrowvane {

class FruitField : public PictureTest {
protected:
    void SetUp() override {
        Device::EditProfile() = DeviceProfile::Of(DeviceForm::Desktop);
        SurfaceTier::SetOverride(SurfaceTierId::A);
        SurfaceTier::SetKnob({1, 1, 0, 1});  // nothing moves by itself
    }
    void TearDown() override {
        // There is no root if the test never got as far as Grow.
        if (root) DestroyNow(root);
        Device::EditProfile() = DeviceProfile::Of(DeviceForm::Phone);
    }

    // Levels as "surface fruit".
    void Grow(std::vector<std::string> levels) {
        std::string rows;
        for (const std::string& level : levels) {
            const std::size_t space = level.find(' ');
            // An entry like raw kiwi is cut at its first space into surface raw and fruit kiwi, so
            // it can't do without one. The doubled braces are how fmt writes a single one.
            rows += fmt::format(R"({}{{"group": 0, "surface": "{}", "fruit": "{}", "hp": 1000, "jam": 1}})", rows.empty() ? "" : ",", level.substr(0, space), level.substr(space + 1));
        }
        ASSERT_TRUE(table.Read(*Assets::LoadText("Data/fruit"), *Assets::LoadText("Data/surfaces"), "{\"levels\": [" + rows + "]}"));
        root = Node::Create("Field");
        // The root stays inactive until all links are set, so that no component starts with its
        // fields still empty.
        root->SetActive(false);
        level = Node::Create("Level", root)->Add<LevelController>();
        level->levels = &table;
        surface = Node::Create("Fruit", root)->Add<SurfaceRenderer>();
        surface->fruit = level;
        surface->surfaceMaterial = Assets::Load<Material>("Materials/FruitSurface");
        mask = surface->GetNode().Add<ErosionMask>();
        mask->surface = surface;
        mask->fruit = level;
        mask->stampMaterial = Assets::Load<Material>("Materials/ErosionStamp");
        root->SetActive(true);
    }

    // The screen shows that many texels, each `pixels` wide.
    void Look(int width, int height, int pixels = 1) {
        PictureTest::SetUp();
        SetScreen(width * pixels, height * pixels);
        // 36 texels make a unit, and the camera takes half the height: 150 texels are 4.17 units,
        // so 2.08.
        camera->halfHeight = float(height) / 72;
        camera->GetNode().SetPosition({0, 0, -10});
        PlayfieldBounds::PlayfieldRect = Rect::Around({}, Vec2{float(width), float(height)} / 36);
    }
    // The slack of 0.001 keeps rounding errors in the sum from adding a frame, so 0.5 seconds are
    // 30 frames.
    static void Wait(double seconds) { for (double t = 0; t < seconds - 0.001; t += 1.0 / 60) Frame::Step(1.0 / 60); }

    // As the burst of a kill does it.
    bool Kill(Vec2 at = {}) {
        // The wipe has to begin while the old fruit is still on, before SetLevel brings the next.
        const bool began = surface->BeginKillWipe(at, 0);
        level->SetLevel(level->LevelIndex() + 1);
        return began;
    }

    // The controller keeps a pointer to this table, so the nodes have to go first, which TearDown
    // sees to.
    LevelTable table;
    Ref<Node> root;
    Ref<LevelController> level;
    Ref<SurfaceRenderer> surface;
    Ref<ErosionMask> mask;
};

} // namespace Marrowvane
