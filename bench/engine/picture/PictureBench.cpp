// What a frame's picture costs the main thread. The driver's functions are empty while the clock runs, so that a software
// driver doesn't count.

#include "engine/core/Frame.h"
#include "engine/core/Node.h"
#include "engine/core/Random.h"
#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "engine/picture/CanvasDrawing.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Particles.h"
#include "engine/picture/Window.h"
#include "engine/picture/driver/Gl.h"
#include "engine/picture/driver/PictureDriver.h"
#include "bench/Bench.h"

#include <cstdio>
#include <cstdlib>
#include <ctime>

using namespace Engine;

namespace {

void CleanScreen() {
    if (!Window::IsOpen())
        if (const std::string missing = Window::Open("", 0, 0, false, true); !missing.empty()) std::fputs(missing.c_str(), stderr), std::exit(1);
    Frame::Restart();
    Device::EditProfile().width = 1920;
    Device::EditProfile().height = 1080;
    auto* camera = Node::Create("Camera")->Add<Camera>();
    camera->main = true;
}

Texture* Picture16(int number) {
    Texture* texture = Texture::Create(16, 16);
    for (Color32& pixel : texture->Pixels()) pixel = {number * 12, 255 - number * 12, 128};
    texture->Apply();
    return texture;
}

// What this thread has worked so far, in seconds: what else the machine does in the meantime doesn't count.
double Worked() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

// The time of one call with empty driver functions.
template <class Call> double TimeOf(Call call) {
    const GlFunctions real = gl;
    gl = GlFunctions::Empty();
    const double start = Worked();
    call();
    const double took = Worked() - start;
    gl = real;
    return took;
}

// 10,000 sprites of 20 textures; all of them have moved, turned and changed colour since the last frame.
void Sprites(benchmark::State& state) {
    CleanScreen();
    std::vector<Sprite*> pictures;
    for (int i = 0; i < 20; ++i) pictures.push_back(Sprite::Create(Picture16(i), {0.5f, 0.5f}, 36));
    std::vector<SpriteRenderer*> sprites;
    for (int i = 0; i < 10'000; ++i) {
        auto* sprite = Node::Create("Sprite")->Add<SpriteRenderer>();
        sprite->SetSprite(pictures[std::size_t(i * 7 % 20)]);
        sprite->SetOrder(Random::Range(-400, 400));
        sprites.push_back(sprite);
    }
    Frame::Step(1.0 / 60);
    for (auto _ : state) {
        for (SpriteRenderer* sprite : sprites) {
            sprite->GetNode().SetLocalPosition({Random::Range(-8.f, 8.f), Random::Range(-4.5f, 4.5f), 0});
            sprite->GetNode().SetLocalAngle(Random::Range(0.f, 360.f));
            sprite->color = {Random::Value(), 1, 1, 1};
        }
        state.SetIterationTime(TimeOf([] { Frame::Draw(); }));
        Frame::Drawn();
        Frame::Show();
    }
    state.counters["drawCalls"] = Picture::LastFrame().drawCalls;
}
BENCHMARK(Sprites)->UseManualTime()->Unit(benchmark::kMillisecond);

// What the same quads cost at the very least: a loop over a plain array that only fills them.
void PlainLoop(benchmark::State& state) {
    struct Plain { Vec2 position; float angle; Color color; } plain[10'000];
    std::vector<Gpu::Quad> quads(std::size(plain));
    for (auto _ : state) {
        for (Plain& each : plain) each = {{Random::Range(-8.f, 8.f), Random::Range(-4.5f, 4.5f)}, Random::Range(0.f, 360.f), {Random::Value(), 1, 1, 1}};
        state.SetIterationTime(TimeOf([&] {
            for (std::size_t i = 0; i < quads.size(); ++i) {
                const Affine place = Affine::Place(plain[i].position, plain[i].angle, {1, 1});
                const Vec2 right = Vec2{place.a, place.b} * (16 / 36.f), up = Vec2{place.c, place.d} * (16 / 36.f);
                quads[i] = {plain[i].position - (right + up) * 0.5f, right, up, plain[i].color, {0, 0, 1, 1}};
            }
        }));
        benchmark::DoNotOptimize(quads.data());
    }
}
BENCHMARK(PlainLoop)->UseManualTime()->Unit(benchmark::kMillisecond);

// 10,000 particles moved and sent.
void Particles(benchmark::State& state) {
    CleanScreen();
    auto* particles = Node::Create("Particles")->Add<ParticleSystem>();
    particles->capacity = 10'000;
    particles->gravity = 0.1f;
    particles->drag = 1.4f;
    particles->colorOverLife.keys = {{0, {1, 1, 1, 1}}, {0.75f, {1, 1, 1, 1}}, {1, {1, 1, 1, 0}}};
    particles->custom = state.range(0);
    for (int i = 0; i < 10'000; ++i)
        particles->Emit({.position = Random::InUnitDisc() * 4, .velocity = Random::InUnitDisc(), .life = 1e6f, .size = {0.1f, 0.1f}, .angle = state.range(1) ? Random::Range(0.f, 360.f) : 0});
    Frame::Step(1.0 / 60);
    for (auto _ : state) {
        state.SetIterationTime(TimeOf([&] {
            particles->LateUpdate();
            Frame::Draw();
        }));
        Frame::Drawn();
        Frame::Show();
    }
}
BENCHMARK(Particles)->ArgNames({"custom", "turned"})->Args({0, 0})->Args({0, 1})->Args({1, 0})->UseManualTime()->Unit(benchmark::kMillisecond);

// A layer of 640 × 360 pixels cleared, drawn on and uploaded.
void PixelLayer(benchmark::State& state) {
    CleanScreen();
    Texture* texture = Texture::Create(640, 360);
    auto* sprite = Node::Create("Layer")->Add<SpriteRenderer>();
    sprite->SetSprite(Sprite::Create(texture, {0.5f, 0.5f}, 36));
    Frame::Step(1.0 / 60);
    for (auto _ : state) {
        state.SetIterationTime(TimeOf([&] {
            const std::span<Color32> pixels = texture->Pixels();
            std::fill(pixels.begin(), pixels.end(), Color32());
            for (int y = 100; y < 260; ++y)
                for (int x = 200; x < 440; ++x) pixels[std::size_t(y * 640 + x)] = {x, y, 128};
            texture->Apply();
            Frame::Draw();
        }));
        Frame::Drawn();
        Frame::Show();
    }
}
BENCHMARK(PixelLayer)->UseManualTime()->Unit(benchmark::kMillisecond);

// A resting interface: 1,000 graphics of ten quads each, handed over as they are.
void Canvases(benchmark::State& state) {
    CleanScreen();
    Mesh* mesh = Mesh::Create();
    for (int i = 0; i < 10; ++i) mesh->AddQuad({float(i) * 8, 0, 8, 12}, {0, 0, 1, 1}, {255, 255, 255});
    Texture* textures[2] = {Picture16(1), Picture16(2)};
    std::vector<CanvasBatch> batches;
    for (int i = 0; i < 1000; ++i) {
        CanvasBatch batch;
        batch.vertices = mesh->vertices;
        batch.indices = mesh->indices;
        batch.place = Affine::Place({float(i % 20) * 90, float(i / 20) * 20}, 0, {1, 1});
        batch.texture = textures[i % 2];
        batches.push_back(batch);
    }
    Node* owner = Node::Create("Owner");
    OnDrawCanvases.Add(owner, [&] { DrawCanvasBatches(batches); });
    Frame::Step(1.0 / 60);
    for (auto _ : state) {
        state.SetIterationTime(TimeOf([] { Frame::Draw(); }));
        Frame::Drawn();
        Frame::Show();
    }
    state.counters["drawCalls"] = Picture::LastFrame().drawCalls;
    DestroyNow(owner);
}
BENCHMARK(Canvases)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
