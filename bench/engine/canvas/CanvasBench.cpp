// What a window may cost: at most 10 ms to build and show one of 450 elements with 150 texts, 0.2 ms to move 150 images,
// 0.1 ms for the hit test of a resting screen of 1000 elements.

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/Layout.h"
#include "engine/core/Frame.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "bench/Bench.h"

namespace {

using namespace Engine;

Canvas* FreshCanvas() {
    Frame::Restart();
    Device::EditProfile().form = DeviceForm::Desktop;
    Canvas* canvas = Canvas::Make("Canvas", 0);
    canvas->GetNode().Get<CanvasScaler>()->SetWithScreen({1920, 1080}, 0);
    return canvas;
}

// A row with a plate, a name, a value and a button with its text: 6 elements, 2 texts.
void AddRow(Node* list, int number) {
    Node* row = Node::CreateRect("Row", list);
    row->Add<Image>();
    auto* line = row->Add<LinearLayout>();
    line->direction = LinearLayout::Direction::Row;
    line->padding = {18, 18, 9, 9};
    line->spacing = 9;
    line->expandHeight = true;
    row->Add<LayoutElement>()->minHeight = 48;

    Node* texts = Node::CreateRect("Texts", row);
    texts->Add<LinearLayout>()->expandWidth = true;
    texts->Add<LayoutElement>()->flexibleWidth = 1;
    Node* name = Node::CreateRect("Name", texts);
    auto* label = name->Add<Label>();
    label->SetWrap(false);
    label->SetText("Strawberry jam number " + std::to_string(number));
    label->takesPointers = false;

    Node* button = Node::CreateRect("Button", row);
    button->Add<Image>();
    button->Add<Button>();
    button->Add<LayoutElement>()->preferredWidth = 120;
    Node* caption = Node::CreateRect("Text", button);
    caption->Stretch();
    auto* price = caption->Add<Label>();
    price->SetText(std::to_string(number * 137));
    price->takesPointers = false;
    Node* icon = Node::CreateRect("Icon", row);
    icon->Add<Image>()->takesPointers = false;
    icon->Add<LayoutElement>()->preferredWidth = 30;
}

Node* BuildWindow(Canvas* canvas, int rows) {
    Node* window = Node::CreateRect("Window", &canvas->GetNode());
    window->SetSizeDelta({900, 0});
    auto* column = window->Add<LinearLayout>();
    column->spacing = 3;
    column->expandWidth = true;
    window->Add<FitToContent>()->height = true;
    for (int i = 0; i < rows; ++i) AddRow(window, i);
    return window;
}

void BuildAndShow(benchmark::State& state) {
    Canvas* canvas = FreshCanvas();
    for (auto _ : state) {
        Node* window = BuildWindow(canvas, 75);
        Layout::Now(window);
        Canvas::RebuildAll();
        state.PauseTiming();
        DestroyNow(window);
        Frame::Step(1 / 60.0);
        state.ResumeTiming();
    }
}
BENCHMARK(BuildAndShow)->Unit(benchmark::kMillisecond);

void LayOutAgain(benchmark::State& state) {
    Node* window = BuildWindow(FreshCanvas(), 75);
    for (auto _ : state) Layout::Now(window);
}
BENCHMARK(LayOutAgain)->Unit(benchmark::kMicrosecond);

void Move150Images(benchmark::State& state) {
    Canvas* canvas = FreshCanvas();
    std::vector<Node*> images;
    for (int i = 0; i < 150; ++i) {
        images.push_back(Node::CreateRect("Image", &canvas->GetNode()));
        images.back()->Add<Image>();
    }
    Frame::Step(1 / 60.0);
    float time = 0;
    for (auto _ : state) {
        time += 0.01f;
        for (std::size_t i = 0; i < images.size(); ++i) images[i]->SetAnchoredPosition({float(i) * 3 + time, time});
        Canvas::RebuildAll();
    }
    Frame::Step(1 / 60.0);  // ends the count
    images[0]->SetAnchoredPosition({});
    Frame::Step(1 / 60.0);
    state.counters["meshes"] = CanvasWork().meshes;
    state.counters["layouts"] = CanvasWork().layouts;
}
BENCHMARK(Move150Images)->Unit(benchmark::kMicrosecond);

// A garden shelf where every plant sways: 120 plants of 10 images from 30 pictures, one above the other.
void SwayAGarden(benchmark::State& state) {
    Canvas* canvas = FreshCanvas();
    std::vector<Sprite*> sprites;
    for (int i = 0; i < 30; ++i) sprites.push_back(Sprite::Create(Texture::Create(16, 16)));
    std::vector<Node*> plants;
    for (int i = 0; i < 120; ++i) {
        plants.push_back(Node::CreateRect("Plant", &canvas->GetNode()));
        for (int part = 0; part < 10; ++part) Node::CreateRect("Part", plants.back())->Add<Image>()->SetSprite(sprites[std::size_t((i * 7 + part) % 30)]);
    }
    Frame::Step(1 / 60.0);
    float time = 0;
    for (auto _ : state) {
        time += 0.1f;
        for (std::size_t i = 0; i < plants.size(); ++i) plants[i]->SetAnchoredPosition({float(i % 20) * 80 - 800 + time, float(i / 20) * 100 - 300});
        Canvas::RebuildAll();
    }
}
BENCHMARK(SwayAGarden)->Unit(benchmark::kMicrosecond);

// Numbers that pop up and go in every frame on a busy canvas.
void ComeAndGo(benchmark::State& state) {
    Canvas* canvas = FreshCanvas();
    BuildWindow(canvas, 100);
    Frame::Step(1 / 60.0);
    for (auto _ : state) {
        Node* number = Node::CreateRect("Number", &canvas->GetNode());
        number->Add<Image>();
        Destroy(number);
        Frame::Step(1 / 60.0);
    }
}
BENCHMARK(ComeAndGo)->Unit(benchmark::kMicrosecond);

// As the ticket machine does in every frame.
struct Confetti : Graphic {
    void Fill(MeshBuilder& mesh) override {
        for (int i = 0; i < 15360; ++i) mesh.AddQuad({float(i % 128) * 8, float(i / 128) * 8, 6, 6}, GetColor());
    }
};

void FillALargeMesh(benchmark::State& state) {
    Node* node = Node::CreateRect("Confetti", &FreshCanvas()->GetNode());
    auto* confetti = node->Add<Confetti>();
    for (auto _ : state) {
        confetti->MarkMesh();
        Canvas::RebuildAll();
    }
}
BENCHMARK(FillALargeMesh)->Unit(benchmark::kMicrosecond);

void HitTestOf1000(benchmark::State& state) {
    BuildWindow(FreshCanvas(), 167);
    Frame::Step(1 / 60.0);
    std::vector<Pointers::Hit> hits;
    for (auto _ : state) {
        Pointers::HitsAt({960, 540}, hits);
        benchmark::DoNotOptimize(hits.data());
    }
}
BENCHMARK(HitTestOf1000)->Unit(benchmark::kMicrosecond);

void RestingFrame(benchmark::State& state) {
    BuildWindow(FreshCanvas(), 167);
    Frame::Step(1 / 60.0);
    for (auto _ : state) Frame::Step(1 / 60.0);
    const CanvasCounters& work = CanvasWork();
    state.counters["work"] = work.layouts + work.meshes + work.measures;
}
BENCHMARK(RestingFrame)->Unit(benchmark::kMicrosecond);

} // namespace
