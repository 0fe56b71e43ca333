// What a frame costs the main thread beside drawing.

#include "engine/picture/driver/Gl.h"
#include "tests/engine/picture/Fixture.h"

#include <ctime>

namespace Engine {
namespace {

using Cost = PictureTest;

double Worked() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

// To find out what stands still is worth its price only where something does. In a target nobody looks for it, so the same
// things drawn there are the measure, whatever else this machine does.
TEST_F(Cost, WhereEverythingMovesNothingIsSpentOnWhatStandsStill) {
    constexpr int Things = 5000, Frames = 90;
    SetScreen(640, 480);
    std::vector<SpriteRenderer*> sprites;
    Texture *picture = Drawn({"rg"}), *target = Texture::CreateTarget(640, 480);
    for (int i = 0; i < Things; ++i) sprites.push_back(Put(picture, {}));
    Frame::Step(1.0 / 60);
    const GlFunctions real = gl;
    gl = GlFunctions::Empty();

    const auto usual = [&](Texture* into) {
        camera->target = into;
        std::vector<double> taken;
        for (int frame = 0; frame < Frames; ++frame) {  // the rim of the screen stays as it is
            for (int i = 0; i < Things; ++i)
                sprites[std::size_t(i)]->GetNode().SetPosition({float((i * 7 + frame * 3) % 560 + 40), float((i * 3 + frame * 5) % 400 + 40), 0});
            const double start = Worked();
            Frame::Draw();
            taken.push_back(Worked() - start);
            Frame::Drawn();
            Frame::Show();
        }
        std::ranges::nth_element(taken, taken.begin() + Frames / 2);
        return taken[Frames / 2];
    };
    const double inTarget = usual(target), onScreen = usual(nullptr);
    gl = real;
    EXPECT_LT(onScreen, 2 * inTarget);
}

} // namespace
} // namespace Engine
