// The story's living pictures are composed by the processor: what one costs to build, and what each of its frames costs,
// of which there are thirty a second.

#include "story/canvas/StoryScene.h"
#include "bench/Bench.h"

namespace Marrowvane {
namespace {

void BuildPicture(benchmark::State& state) {
    const StoryArtSet& art = StoryArtSet::Load();
    Measure(state, [&] { StoryScene::Create(int(state.range(0)))->Build(art); });
}
BENCHMARK(BuildPicture)->DenseRange(0, 4)->Unit(benchmark::kMillisecond)->UseRealTime();

void PictureFrame(benchmark::State& state) {
    const auto scene = StoryScene::Create(int(state.range(0)));
    scene->Build(StoryArtSet::Load());
    Px frame(StoryScene::OutW, StoryScene::OutH);
    double t = 0;
    Measure(state, [&] { scene->Render(frame, t += 1 / 30.0); });
}
BENCHMARK(PictureFrame)->DenseRange(0, 4)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Marrowvane
