// The stage of the void redraws every texel in every frame. At rest nothing of that may allocate.

#include "transcend/stage/TranscendStage.h"
#include "bench/Bench.h"

namespace Marrowvane {
namespace {

// Of a phone's screen, with a tree and a field full of lines.
TranscendStage& OpenStage() {
    static TranscendStage* stage = [] {
        auto* made = new TranscendStage;
        auto tree = std::make_unique<TexelScene>(made->GW(), made->GH());
        static TexelScene world(made->GW(), made->GH());
        for (int y = 0; y < made->GH(); ++y)
            for (int x = 0; x < made->GW(); ++x) {
                const auto at = std::size_t(x + y * made->GW());
                tree->L[at] = TT::H2(x / 4, y / 4);
                tree->Mask[at] = x % 40 == 0 || y % 40 == 0;
                world.Mask[at] = x % 6 == 0;
            }
        made->SetTree(std::move(tree), {200, 300});
        made->SetWorld(&world);
        made->BuildDebris();
        return made;
    }();
    return *stage;
}

template <class Frame> void MeasureStage(benchmark::State& state, const Frame& frame) {
    TranscendStage& stage = OpenStage();
    frame(stage);
    Measure(state, [&] {
        frame(stage);
        stage.Upload();
    });
}

void HoldFrame(benchmark::State& state) { MeasureStage(state, [](TranscendStage& stage) { stage.RenderHold(0.5f); }); }
void SeeFrame(benchmark::State& state) { MeasureStage(state, [](TranscendStage& stage) { stage.RenderIn(2.2f, 1); }); }
void ExplodeFrame(benchmark::State& state) { MeasureStage(state, [](TranscendStage& stage) { stage.RenderIn(3.2f, 1); }); }
void FoldFrame(benchmark::State& state) { MeasureStage(state, [](TranscendStage& stage) { stage.RenderIn(4.1f, 1); }); }
void VoidFrame(benchmark::State& state) { MeasureStage(state, [](TranscendStage& stage) { stage.DrawVoidBack(5, 1, 3); }); }
BENCHMARK(HoldFrame);
BENCHMARK(SeeFrame);
BENCHMARK(ExplodeFrame);
BENCHMARK(FoldFrame);
BENCHMARK(VoidFrame);

} // namespace
} // namespace Marrowvane
