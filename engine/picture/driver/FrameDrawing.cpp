#include "engine/picture/driver/FrameDrawing.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/picture/CanvasDrawing.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Png.h"
#include "engine/picture/Window.h"
#include "engine/picture/driver/PaintedPixels.h"
#include "engine/picture/driver/Surface.h"
#include "engine/picture/driver/WorldChanges.h"

#include <algorithm>

namespace Engine {

Event<> OnDrawCanvases;
Event<Rect&> OnCoverWorld;
Event<ChangedParts&> OnRepaint;
Picture::Counters PictureDriver::counters;
GLuint PictureDriver::pictureBelow = 0;
bool PictureDriver::masksCleared = false;

namespace {

Gpu::WorldList world;
Gpu::Surface frame, apart, below;
Picture::Counters lastFrame;
bool onlyCaptures = false, drawing = false;
bool untouched = false;  // the frame still shows the last picture
bool complete = false;   // and that one was finished
bool kept = false;       // it is also that of this frame
Rect seen;               // of the world, in pixels of the frame
bool hidden = false;     // nothing of it is seen
bool again = false;      // the next picture is this one

// While it hardly moves, the world has a picture of its own, as always where it is drawn smaller than the screen. Then only what
// has moved is drawn anew.
Gpu::WorldChanges moved;
bool worldApart = false;
std::vector<std::function<void(int, int, std::span<const Color32>)>> captures;

// By how much the world is drawn smaller than the screen.
int Divisor() {
    const int d = Camera::worldDivisor;
    return d > 1 && Screen::Width() % d == 0 && Screen::Height() % d == 0 ? d : 1;
}

// The pixels of the smaller world that show within these of the screen.
Rect Reduced(const Rect& pixels, int divisor) {
    const float d = float(divisor);
    return Rect::FromEdges(std::floor(pixels.Left() / d), std::floor(pixels.Bottom() / d), std::ceil(pixels.Right() / d), std::ceil(pixels.Top() / d));
}

// Clearing costs as much as a layer of the picture, so nothing is cleared twice.
void DrawWorld(const Camera& camera, const Gpu::Target& target) {
    const Gpu::Target before = Gpu::CurrentTarget();
    Gpu::SetTarget(target);
    const bool fresh = target.framebuffer == frame.framebuffer && std::exchange(untouched, false);
    if (camera.clear == Camera::Clear::Color) Gpu::Clear(camera.background);
    else if (fresh) Gpu::Clear(Color::Black());
    world.Draw();
    Gpu::SetTarget(before);
}

void DrawOnScreen(const Camera& camera) {
    const int divisor = Divisor();
    moved.Look(world, camera, seen, {float(frame.width), float(frame.height)}, float(divisor));
    const bool wasApart = std::exchange(worldApart, divisor > 1 || !moved.All());
    if (!worldApart && moved.Restless()) apart.Free();
    const bool fresh = worldApart && (apart.Fit(frame.width / divisor, frame.height / divisor, true) || !wasApart);
    const Gpu::Target target = (worldApart ? apart : frame).Whole(camera.View()).Within(Reduced(seen, divisor));
    if (fresh || moved.All()) return DrawWorld(camera, target);
    for (const Rect& part : moved.Changed().Parts()) DrawWorld(camera, target.Within(Reduced(part, divisor)));
}

void ShowInWindow() {
    if (!Window::Handle()) return;
    // A screen of another shape than the window keeps its own.
    const int width = Window::Width(), height = Window::Height();
    const float scale = std::min(float(width) / float(frame.width), float(height) / float(frame.height));
    const int shownWidth = std::min(width, int(float(frame.width) * scale + 0.5f)), shownHeight = std::min(height, int(float(frame.height) * scale + 0.5f));
    if (shownWidth != width || shownHeight != height) {
        Gpu::SetTarget({0, 0, 0, width, height, {}});
        Gpu::Clear(Color::Black());
    }
    Gpu::Blit(frame.framebuffer, frame.width, frame.height, 0, (width - shownWidth) / 2, (height - shownHeight) / 2, shownWidth, shownHeight);
}

} // namespace

void PictureDriver::ContextMade() {
    static int contexts = 0;
    Gpu::context = ++contexts;
    Gpu::ForgetState();
}

void PictureDriver::ContextGone() {
    Gpu::context = 0;
    Gpu::sheets.Forget();
}

void PictureDriver::CopyPictureBelow() {
    const Gpu::Target& target = Gpu::CurrentTarget();
    below.Fit(target.width, target.height);
    pictureBelow = below.texture;
    Gpu::Blit(target.framebuffer, target.width, target.height, below.framebuffer, 0, 0, target.width, target.height);
}

void FrameDrawing::DrawCamera(Camera& camera) {
    const Ref<Camera> kept = &camera;
    Camera::OnBegin(&camera);
    if (!kept || !camera.ActiveAndEnabled()) return;
    Texture* target = camera.target;
    if (target ? Picture::Available() : drawing) world.Collect(camera.WorldView(), camera.layers);
    if (!target && drawing) DrawOnScreen(camera);
    else if (target && Picture::Available()) DrawWorld(camera, PictureDriver::Into(*target, 0, camera.View()));
    Camera::OnEnd(&camera);
}

// By their order; those whose picture nobody sees are left out. True when one has drawn the world.
static bool DrawCameras() {
    static std::vector<Ref<Camera>> cameras;
    cameras.assign(Camera::All().begin(), Camera::All().end());
    const auto order = [](const Ref<Camera>& camera) { return camera ? camera->order : 0; };
    for (std::size_t i = 1; i < cameras.size(); ++i)
        for (std::size_t at = i; at > 0 && order(cameras[at]) < order(cameras[at - 1]); --at) std::swap(cameras[at], cameras[at - 1]);
    const auto onScreen = std::ranges::count_if(cameras, [](const Ref<Camera>& camera) { return camera && camera->ActiveAndEnabled() && !camera->target; });
    // While the clock runs something often moves everywhere. A picture apart would then cost a layer more.
    moved.BeginFrame(onScreen == 1, Time::Scale() == 0 || Divisor() > 1 ? 0 : 20);
    if (drawing && (hidden || onScreen == 0)) moved.Forget();
    bool worldDrawn = false;
    for (const Ref<Camera>& camera : cameras) {
        if (!camera || !camera->ActiveAndEnabled()) continue;
        if (camera->target ? onlyCaptures && !drawing : hidden) continue;
        worldDrawn |= !camera->target;
        FrameDrawing::DrawCamera(*camera);
    }
    return worldDrawn;
}

// The world's picture, where it has one, and the canvases above it.
static void DrawPart(const Gpu::Target& part, bool withWorld) {
    PictureDriver::masksCleared = false;
    if (withWorld && worldApart) {
        Gpu::SetTarget(part.Within(seen));
        Gpu::Blit(apart.framebuffer, apart.width, apart.height, frame.framebuffer, 0, 0, frame.width, frame.height);
    }
    Gpu::SetTarget(part);
    if (!withWorld && untouched) Gpu::Clear(Color::Black());
    OnDrawCanvases();
}

void FrameDrawing::Draw() {
    PictureDriver::LookForReadings();
    drawing = Picture::DrawsThisFrame();
    kept = false;
    if (drawing) {
        if (frame.Fit(std::max(1, Screen::Width()), std::max(1, Screen::Height()), true)) complete = false;
        untouched = true;
    }
    if (std::exchange(again, false) && drawing && complete) {
        kept = hidden = true;
        return;
    }
    const Rect all{0, 0, float(frame.width), float(frame.height)};
    seen = all;
    if (drawing) OnCoverWorld(seen);
    seen = Reduced(seen, 1);  // a panel may end within a pixel: there both are painted
    hidden = drawing && (seen.width <= 0 || seen.height <= 0);
    Camera::OnBeginFrame();
    const bool worldDrawn = DrawCameras();
    if (!drawing) return;

    ChangedParts changed(all.Size());
    if (!complete || (!hidden && !worldDrawn)) changed.AddAll();
    if (worldDrawn && moved.All()) changed.Add(seen);
    else if (worldDrawn) changed.Add(moved.Changed());
    OnRepaint(changed);
    kept = changed.Parts().empty();
    const Gpu::Target whole = frame.Whole(Gpu::ViewOf(all));
    if (hidden) untouched = false;
    if (changed.All()) DrawPart(whole, worldDrawn);
    else for (const Rect& part : changed.Parts()) DrawPart(whole.Within(part), worldDrawn);
    Gpu::SetTarget(whole);
    complete = true;
}

void FrameDrawing::Take() {
    if ((drawing || !Picture::Available()) && !captures.empty()) {
        const auto wanted = std::exchange(captures, {});
        std::vector<Color32> pixels;
        if (drawing) {
            pixels.resize(std::size_t(frame.width) * std::size_t(frame.height));
            Gpu::SetTarget(frame.Whole({}));
            gl.ReadPixels(0, 0, frame.width, frame.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
            for (Color32& pixel : pixels) pixel.a = 255;
        }
        for (const auto& taken : wanted) taken(pixels.empty() ? 0 : frame.width, pixels.empty() ? 0 : frame.height, pixels);
    }
}

void FrameDrawing::Show() {
    Take();  // what routines at the end of the frame have asked for
    const bool fresh = drawing && (!kept || Window::Uncovered());
    if (fresh) ShowInWindow();
    else if (Gpu::context) gl.Flush();  // what was drawn into targets would wait, in ever more memory, for a picture that doesn't come
    Window::Show(fresh);
    drawing = false;
    lastFrame = std::exchange(PictureDriver::counters, {});
    lastFrame.pixels = Gpu::PaintedPixels::Take();
}

// --- What the game asks ---

bool Picture::Available() { return Gpu::context != 0 && Window::IsOpen(); }
bool Picture::DrawsThisFrame() { return Available() && !Window::Minimised() && (!onlyCaptures || !captures.empty()); }
bool Picture::ShowsWorld() { return DrawsThisFrame() && !hidden; }
void Picture::DrawOnlyCaptures(bool on) { onlyCaptures = on; }
void Picture::ShowAgain() { again = drawing; }
bool Picture::CanReadPictureBelow() { return Available(); }
const Picture::Counters& Picture::LastFrame() { return lastFrame; }
void Picture::CountPixels(bool on) { Gpu::PaintedPixels::counted = on; }

void Picture::Capture(std::function<void(int, int, std::span<const Color32>)> taken) { captures.push_back(std::move(taken)); }

void Picture::CaptureTo(std::function<void(Texture*)> taken) {
    Capture([taken = std::move(taken)](int width, int height, std::span<const Color32> pixels) {
        if (pixels.empty()) return taken(nullptr);
        Texture* picture = Texture::Create(width, height);
        picture->name = "Capture";
        picture->UploadBottomFirst(pixels);
        taken(picture);
    });
}

bool Picture::SavePng(const std::string& path, int width, int height, std::span<const Color32> pixels) {
    const std::string error = Png::Write(path, width, height, pixels);
    if (!error.empty()) Log::Error("[Picture] {}: {}", path, error);
    return error.empty();
}

} // namespace Engine
