// The canvases: their graphics are brought to the screen's pixels here, and neighbours that look alike drawn together.

#include "engine/picture/CanvasDrawing.h"
#include "engine/picture/driver/PictureDriver.h"

#include <algorithm>
#include <cmath>

namespace Engine {
namespace {

// Both are filled anew by each call of DrawCanvasBatches, and keep their memory between calls.
std::vector<Vertex> vertices;
std::vector<std::uint32_t> indices;

// What must be the same for two graphics to be drawn in one go.
struct Run {
    Gpu::Look look;
    CanvasBatch::Mask mask;
    int level;
    bool clipped;
    Rect clip;
    // The indices of neighbouring graphics follow each other without a gap, so a run grows by its
    // count alone.
    std::uint32_t firstIndex, indexCount;

    bool Continues(const Run& o) const {
        // Masks are never joined. The clip is compared only where it is used: two unclipped
        // graphics go together whatever their rectangles hold.
        return mask == CanvasBatch::Mask::None && o.mask == mask && look == o.look && level == o.level && clipped == o.clipped && (!clipped || clip == o.clip);
    }
};
std::vector<Run> runs;

bool WithinPicture(std::span<const Vertex> corners) {
    // Beyond 0 to 1 a graphic would show its neighbours on the sheet instead of repeating or
    // clamping its own texture.
    return std::ranges::all_of(corners, [](const Vertex& v) { return v.uv.x >= 0 && v.uv.x <= 1 && v.uv.y >= 0 && v.uv.y <= 1; });
}

// The texture, and for a small one the window of the sheet that it lies on.
GLuint PictureOf(const CanvasBatch& batch, Rect& window) {
    if (!batch.texture) return 0;
    GLuint sheet = 0;
    // A material or values may use the texture in ways that a part of a sheet wouldn't fit. The
    // walk over all corners comes last, as it costs the most.
    const bool plain = !batch.material && !batch.values && PictureDriver::FitsSheet(*batch.texture) && WithinPicture(batch.vertices);
    // The sheet can still refuse; the texture is then drawn by its own handle.
    if (plain && PictureDriver::OnSheet(*batch.texture, sheet, window)) return sheet;
    return PictureDriver::Handle(*batch.texture);
}

// The cast cuts, so a half is added to round: 255 by 0.5 gives 128. The clamp keeps tints above 1
// from leaving the range of a byte.
std::uint8_t Tinted(std::uint8_t channel, float by) { return std::uint8_t(std::clamp(float(channel) * by + 0.5f, 0.f, 255.f)); }

void AddMesh(const CanvasBatch& batch, const Rect& window) {
    const auto first = std::uint32_t(vertices.size());
    const bool plain = batch.tint == Color::White();
    for (const Vertex& corner : batch.vertices) {
        const Color32 c = corner.color;
        const Color32 color = plain ? c : Color32(Tinted(c.r, batch.tint.r), Tinted(c.g, batch.tint.g), Tinted(c.b, batch.tint.b), Tinted(c.a, batch.tint.a));
        // The uv goes from the whole picture to its window: with a corner at 0.25, 0.5 and sides
        // of 0.125, a uv of 1, 0 becomes 0.375, 0.5.
        vertices.push_back({batch.place.Apply(corner.position.XY()), color, window.Min() + corner.uv * window.Size()});
    }
    // A batch counts from its own first corner. With 8 corners before it, its 0, 1, 2 become 8, 9,
    // 10.
    for (std::uint32_t index : batch.indices) indices.push_back(first + index);
}

// Whether the corners from this one on reach into a part of the screen.
bool Reaches(std::size_t first, const Rect& part) {
    // There must be a corner at `first`. The box around all corners is tested, so a slanted shape
    // may pass without touching the part; that only costs a needless drawing.
    Vec2 low = vertices[first].position.XY(), high = low;
    for (std::size_t i = first + 1; i < vertices.size(); ++i) {
        const Vec2 at = vertices[i].position.XY();
        low = {std::min(low.x, at.x), std::min(low.y, at.y)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y)};
    }
    return part.Overlaps(Rect::FromEdges(low.x, low.y, high.x, high.y));
}

void SetMask(CanvasBatch::Mask mask, int level, const Gpu::Target& whole) {
    if (mask == CanvasBatch::Mask::None && level == 0) return gl.Disable(GL_STENCIL_TEST);
    // Cleared when a mask is first needed, so pictures without any don't pay for it. The clear
    // must reach the whole target, not just the clip of the run before.
    if (!std::exchange(PictureDriver::masksCleared, true)) {
        Gpu::SetTarget(whole);
        gl.Clear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);  // both at once is the quickest
    }
    gl.Enable(GL_STENCIL_TEST);
    const bool raise = mask == CanvasBatch::Mask::Raise, lower = mask == CanvasBatch::Mask::Lower;
    // Raising at level 1 draws where the stencil is 1 and makes it 2, and graphics at level 2 then
    // show only there. Lowering at level 1 looks for 2 and brings it back to 1.
    gl.StencilFunc(GL_EQUAL, level + lower, 0xff);
    gl.StencilOp(GL_KEEP, GL_KEEP, raise ? GL_INCR : lower ? GL_DECR : GL_KEEP);
}

} // namespace

void DrawCanvasBatches(std::span<const CanvasBatch> batches) {
    if (!Picture::DrawsThisFrame()) return;
    vertices.clear();
    indices.clear();
    runs.clear();
    const Gpu::Target target = Gpu::CurrentTarget();
    for (const CanvasBatch& batch : batches) {
        if (batch.indices.empty()) continue;
        const std::size_t first = vertices.size();
        Rect window{0, 0, 1, 1};
        Run run{{}, batch.mask, batch.level, batch.clipped, batch.clip, std::uint32_t(indices.size()), std::uint32_t(batch.indices.size())};
        run.look.material = batch.material ? batch.material : Material::DefaultCanvas();
        // Values at version 0 count as none, so they don't part graphics that look alike.
        run.look.values = batch.values && batch.values->Version() ? batch.values : nullptr;
        run.look.texture = PictureOf(batch, window);
        run.look.mask = batch.mask != CanvasBatch::Mask::None;
        AddMesh(batch, window);
        // Outside the target's clip, both arrays shrink back to where they stood before this
        // batch, and no run is made for it.
        if (target.clipped && !Reaches(first, target.clip)) {
            vertices.resize(first);
            indices.resize(run.firstIndex);
            continue;
        }
        // Only the last run may grow. Joining an earlier one would draw this graphic beneath those
        // in between.
        if (!runs.empty() && runs.back().Continues(run)) runs.back().indexCount += run.indexCount;
        else runs.push_back(run);
    }
    if (runs.empty()) return;
    // Everything is sent once; each run then draws its own stretch of the indices.
    PictureDriver::SendTriangles(vertices, indices);
    for (const Run& run : runs) {
        // A look that can't be used costs only its own run.
        if (!PictureDriver::Use(run.look)) continue;
        // A mask leaves its mark in the stencil and no colour.
        if (run.look.mask) Gpu::SetChannels({false, false, false, false});
        SetMask(run.mask, run.level, target);
        // After SetMask, which may have set the whole target in order to clear it.
        Gpu::SetTarget(run.clipped ? target.Within(run.clip) : target);
        PictureDriver::BindSentTriangles();
        PictureDriver::DrawTriangles(run.firstIndex, run.indexCount);
    }
    // The last run's clip and stencil test would otherwise stay for whatever is drawn next.
    Gpu::SetTarget(target);
    SetMask(CanvasBatch::Mask::None, 0, target);
}

bool Opaque(const Texture& texture, const Rect& uv) { return PictureDriver::Opaque(texture, uv); }

} // namespace Engine
