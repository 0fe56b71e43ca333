// Drawing into targets at any moment, and reading them back without waiting.

#include "engine/picture/driver/PictureDriver.h"
#include "engine/picture/driver/Surface.h"

#include <algorithm>

namespace Engine {

// Used again and again: drawing takes no memory.
struct DirectDrawing::Saved {
    Gpu::Target before;
    static inline std::vector<Saved*> spare;

    // Each open drawing holds a Saved of its own, so drawings can be nested; the list grows to the
    // deepest nesting and no further.
    static Saved* Take() {
        if (spare.empty()) spare.push_back(new Saved);
        Saved* taken = spare.back();
        spare.pop_back();
        taken->before = Gpu::CurrentTarget();
        return taken;
    }
};

// Without a picture nothing is saved, and every call does nothing.
DirectDrawing::DirectDrawing(Texture& target, int slice) : saved(Picture::Available() ? Saved::Take() : nullptr) {
    // This view maps 0 to 1 onto the whole target: 0 lands at -1, 0.5 at 0 and 1 at 1, until
    // Projection sets another.
    if (saved) Gpu::SetTarget(PictureDriver::Into(target, slice, Gpu::ViewOf({0, 0, 1, 1})));
}

DirectDrawing::~DirectDrawing() {
    if (!saved) return;
    // Nested drawings must end in reverse order, or this puts back a target that another one has
    // set.
    Gpu::SetTarget(saved->before);
    Saved::spare.push_back(saved);
}

void DirectDrawing::Clear(Color color) {
    if (saved) Gpu::Clear(color);
}

void DirectDrawing::Viewport(int x, int y, int width, int height) {
    if (!saved) return;
    Gpu::Target target = Gpu::CurrentTarget();
    target.x = x, target.y = y, target.width = width, target.height = height;
    Gpu::SetTarget(target);
}

void DirectDrawing::Projection(Rect view) {
    if (!saved) return;
    Gpu::Target target = Gpu::CurrentTarget();
    target.view = Gpu::ViewOf(view);
    Gpu::SetTarget(target);
}

// BindMesh must come before the counts are read: it makes mesh.driver and notes indexCount, which
// still holds after a mesh has dropped its own indices. The cast is there because binding may
// upload the mesh and empty it.
void DirectDrawing::Draw(const Mesh& mesh, Material& material, int pass, const Affine& place, const ShaderValues* values) {
    if (!saved || !PictureDriver::Use({.material = &material, .values = values, .pass = pass}, place)) return;
    PictureDriver::BindMesh(const_cast<Mesh&>(mesh));
    if (mesh.parts.empty()) return PictureDriver::DrawTriangles(0, std::uint32_t(mesh.driver->indexCount));
    for (const Mesh::Part& part : mesh.parts) PictureDriver::DrawTriangles(part.firstIndex, part.indexCount);
}

// One triangle or quad goes the whole way of a real draw, because drivers may put off part of a
// program's work until it is first drawn with.
static void DrawNothing(Material& material, Picture::DrawnOn what) {
    const Gpu::Look look{.material = &material, .shape = Gpu::Shape(what)};
    if (what == Picture::DrawnOn::Meshes) {
        const Vertex corners[3];
        const std::uint32_t triangle[] = {0, 1, 2};
        PictureDriver::SendTriangles(corners, triangle);
        if (!PictureDriver::Use(look)) return;
        PictureDriver::BindSentTriangles();
        PictureDriver::DrawTriangles(0, 3);
    } else {
        const Gpu::Quad quad{};
        const Gpu::ParticleFacts facts{};
        PictureDriver::SendQuads({&quad, 1}, {&facts, 1});
        if (PictureDriver::Use(look)) PictureDriver::DrawQuads(0, 1, what == Picture::DrawnOn::Particles ? 0 : -1);
    }
}

// Into a surface like that of the frame: drivers may want another program for another kind.
void Picture::WarmUp(Material& material, DrawnOn what) {
    if (!Available()) return;
    static Gpu::Surface surface;
    surface.Fit(4, 4, true);
    const Gpu::Target before = Gpu::CurrentTarget();
    Gpu::SetTarget(surface.Whole(Gpu::ViewOf({0, 0, 1, 1})));
    DrawNothing(material, what);
    Gpu::SetTarget(before);
}

// --- Reading back ---

namespace {

// Buffer and fence belong to the context noted here and mean nothing in another.
struct Pending {
    std::shared_ptr<Picture::Reading> reading;
    GLuint buffer;
    GLsync arrived;
    int context;
};
std::vector<Pending> pending;

// True means that the entry can go, even if the reading failed. Without waiting, a timeout of 0
// just asks; with it, up to 1'000'000'000 nanoseconds, one second, may pass, and then the mapping
// is tried in any case.
bool Complete(Pending& each, bool wait) {
    if (each.context != Gpu::context) {
        each.reading->failed = each.reading->done = true;
        return true;
    }
    const GLenum state = gl.ClientWaitSync(each.arrived, GL_SYNC_FLUSH_COMMANDS_BIT, wait ? 1'000'000'000 : 0);
    if (state == GL_TIMEOUT_EXPIRED && !wait) return false;
    auto& pixels = each.reading->pixels;
    gl.BindBuffer(GL_PIXEL_PACK_BUFFER, each.buffer);
    const auto* read = static_cast<const Color32*>(gl.MapBufferRange(GL_PIXEL_PACK_BUFFER, 0, GLsizeiptr(pixels.size() * 4), GL_MAP_READ_BIT));
    if (read) std::copy_n(read, pixels.size(), pixels.begin());
    else each.reading->failed = true;
    gl.UnmapBuffer(GL_PIXEL_PACK_BUFFER);
    gl.BindBuffer(GL_PIXEL_PACK_BUFFER, 0);
    gl.DeleteBuffers(1, &each.buffer);
    gl.DeleteSync(each.arrived);
    each.reading->done = true;
    return true;
}

} // namespace

std::shared_ptr<const Picture::Reading> Picture::ReadLater(Texture& target, std::shared_ptr<const Reading> again) {
    auto reading = again ? std::const_pointer_cast<Reading>(again) : std::make_shared<Reading>();
    reading->done = reading->failed = false;
    // The copy below has four bytes for a pixel, too few for half and float formats. These are
    // read at once, as is any target while there is no picture, and the reading is done on return.
    if (!Available() || target.Format() == TextureFormat::RgbaHalf || target.Format() == TextureFormat::RgbaFloat) {
        reading->pixels = target.ReadBack();
        reading->done = true;
        return reading;
    }
    reading->pixels.resize(std::size_t(target.Width()) * std::size_t(target.Height()));
    const Gpu::Target before = Gpu::CurrentTarget();
    Gpu::SetTarget({PictureDriver::Framebuffer(target, 0), 0, 0, target.Width(), target.Height(), {}});
    Pending next{reading, 0, nullptr, Gpu::context};
    gl.GenBuffers(1, &next.buffer);
    gl.BindBuffer(GL_PIXEL_PACK_BUFFER, next.buffer);
    gl.BufferData(GL_PIXEL_PACK_BUFFER, GLsizeiptr(reading->pixels.size() * 4), nullptr, GL_STREAM_READ);
    // With a pack buffer bound, null is an offset into it, and the call needn't wait for the
    // pixels: 4 by 4 of them take 64 bytes there.
    gl.ReadPixels(0, 0, target.Width(), target.Height(), GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    // Left bound, the buffer would make a later ReadPixels take its pointer for an offset.
    gl.BindBuffer(GL_PIXEL_PACK_BUFFER, 0);
    // The fence follows the read, so once it is signalled the pixels have arrived in the buffer.
    next.arrived = gl.FenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    Gpu::SetTarget(before);
    pending.push_back(std::move(next));
    return reading;
}

void Picture::FinishReadings() {
    for (Pending& each : pending) Complete(each, true);
    pending.clear();
}

void PictureDriver::LookForReadings() {
    std::erase_if(pending, [](Pending& each) { return Complete(each, false); });
}

} // namespace Engine
