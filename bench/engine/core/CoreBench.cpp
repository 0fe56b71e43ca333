#include "engine/core/Event.h"
#include "engine/core/Frame.h"
#include "engine/core/Records.h"
#include "engine/core/Scene.h"

#include <benchmark/benchmark.h>

using namespace Engine;

namespace {

class Idle final : public Component {
public:
    int frames = 0;
    void Update() override { ++frames; }
};

class Part final : public Component {
public:
    Ref<Node> partner;
    void Created() override { partner = GetNode().Parent(); }
    void Update() override {}
    void Fields(auto& f) { f("partner", partner); }
};

struct Row {
    std::string id = "cutlery.fork.golden";
    int level = 17;
    double earned = 12345.678901234567;
    void Fields(auto& f) { f("id", id); f("level", level); f("earned", earned); }
};

// 55 fields and 500 rows: the size of a save.
struct Save {
    std::array<double, 20> doubles;
    std::array<int, 20> ints{};
    std::array<bool, 13> flags{};
    std::string name = "고슴도치";
    std::vector<Row> rows = std::vector<Row>(500);
    void Fields(auto& f) {
        static constexpr const char* names[] = {"a00", "a01", "a02", "a03", "a04", "a05", "a06", "a07", "a08", "a09", "a10", "a11", "a12", "a13",
                                                "a14", "a15", "a16", "a17", "a18", "a19"};
        for (std::size_t i = 0; i < doubles.size(); ++i) f(names[i], doubles[i]);
        for (std::size_t i = 0; i < ints.size(); ++i) f(names[i], ints[i]);
        for (std::size_t i = 0; i < flags.size(); ++i) f(names[i], flags[i]);
        f("name", name);
        f("rows", rows);
    }
    Save() { for (std::size_t i = 0; i < doubles.size(); ++i) doubles[i] = 1e9 / double(i + 3); }
};

void BuildTree(int nodes) {
    Node* root = Node::Create("Root");
    for (int i = 0; i < nodes / 10; ++i) {
        Node* group = Node::Create("Group", root);
        for (int j = 0; j < 9; ++j) Node::Create("Part", group)->Add<Part>();
    }
}

} // namespace

static void TenThousandEmptyUpdates(benchmark::State& state) {
    Frame::Restart();
    for (int i = 0; i < 10'000; ++i) Node::Create("x")->Add<Idle>();
    Frame::Step(0.01);
    for (auto _ : state) Frame::Step(0.01);
    Frame::Restart();
}
BENCHMARK(TenThousandEmptyUpdates)->Unit(benchmark::kMicrosecond);

static void ASaveIsWritten(benchmark::State& state) {
    const Save save;
    std::string text;
    for (auto _ : state) {
        text.clear();
        WriteRecord(text, save);
    }
    state.counters["bytes"] = double(text.size());
}
BENCHMARK(ASaveIsWritten)->Unit(benchmark::kMicrosecond);

static void ASaveIsRead(benchmark::State& state) {
    std::string text, error;
    WriteRecord(text, Save());
    for (auto _ : state) {
        Save save;
        ReadRecord(text, save, error);
    }
}
BENCHMARK(ASaveIsRead)->Unit(benchmark::kMicrosecond);

static void ASceneOfAThousandNodesIsBuilt(benchmark::State& state) {
    Frame::Restart();
    Scenes::Define("Thousand", [] { BuildTree(1000); });
    Scenes::Define("Empty", [] {});
    for (auto _ : state) {
        Scenes::Load("Thousand");
        Frame::Step(0.01);
        state.PauseTiming();
        Scenes::Load("Empty");
        Frame::Step(0.01);
        state.ResumeTiming();
    }
    state.counters["left"] = Objects::Count() - 1;
}
BENCHMARK(ASceneOfAThousandNodesIsBuilt)->Unit(benchmark::kMicrosecond);

static void AThousandNodesAreTakenDown(benchmark::State& state) {
    Frame::Restart();
    for (auto _ : state) {
        state.PauseTiming();
        BuildTree(1000);
        state.ResumeTiming();
        Destroy(Scenes::Active()->Roots().front());
        Frame::Step(0.01);
    }
}
BENCHMARK(AThousandNodesAreTakenDown)->Unit(benchmark::kMicrosecond);

static void AnEventReachesTenListeners(benchmark::State& state) {
    Frame::Restart();
    Event<int> event;
    int sum = 0;
    for (int i = 0; i < 10; ++i) event.Add(Node::Create("x"), [&](int by) { sum += by; });
    for (auto _ : state) event.Raise(1);
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(AnEventReachesTenListeners);

static void AComponentIsFound(benchmark::State& state) {
    Frame::Restart();
    BuildTree(1000);
    for (auto _ : state) benchmark::DoNotOptimize(FindFirst<Part>());
}
BENCHMARK(AComponentIsFound);
