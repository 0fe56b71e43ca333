// Measuring and drawing texts. A shop refresh measures some hundred short texts ten times a second.

#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"

#include <benchmark/benchmark.h>

using namespace Engine;

namespace {

Label* MakeLabel() {
    auto* label = Node::CreateRect("Text", &Canvas::Make("Canvas", 0)->GetNode())->Add<Label>();
    label->SetFont(Font::FromFile("Fonts/Galmuri11", true));
    label->SetSize(36);
    label->GetNode().SetSizeDelta({600, 200});
    return label;
}

// The width of a text that was never seen before.
void MeasureRow(benchmark::State& state) {
    Label* label = MakeLabel();
    for (auto _ : state) benchmark::DoNotOptimize(label->Measure("골드 배수 ×12.5K"));
}
BENCHMARK(MeasureRow);

void WrapParagraph(benchmark::State& state) {
    Label* label = MakeLabel();
    const std::string text = "과일 위로 뛰어올라 골드를 벌고 껍질을 파내는 포크와 그 친구들. 건드리지 않아도 혼자 뛴다. Forks and friends hop on the fruit.";
    for (auto _ : state) benchmark::DoNotOptimize(label->Measure(text, 300));
}
BENCHMARK(WrapParagraph);

// A counter that rolls: another text and its mesh in every frame.
void RollCounter(benchmark::State& state) {
    Label* label = MakeLabel();
    MeshBuilder mesh;
    int value = 0;
    char text[16];
    for (auto _ : state) {
        std::snprintf(text, sizeof text, "%d", 1000000 + ++value % 900000);
        label->SetText(text);
        mesh.Clear();
        label->Fill(mesh);
        benchmark::DoNotOptimize(mesh.vertices.data());
    }
}
BENCHMARK(RollCounter);

} // namespace
