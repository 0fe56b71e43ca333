#pragma once
// How the canvases hand over what they want drawn.

#include "engine/core/Event.h"
#include "engine/core/Geometry.h"
#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"

#include <algorithm>
#include <cstdint>
#include <optional>
#include <span>

namespace Engine {

// One graphic of a canvas: a mesh in its own space and where that lies on the screen. Neighbours that look alike are
// drawn together, so a graphic that only moved or faded keeps its mesh.
struct CanvasBatch {
    std::span<const Vertex> vertices;
    std::span<const std::uint32_t> indices;
    Affine place;                          // from the mesh to screen pixels from the bottom left
    Color tint;                            // over the colours of the vertices; all alphas of groups multiplied
    Material* material = nullptr;          // none: the default one of the canvas
    Texture* texture = nullptr;            // "_MainTex"; none: white, or the material's own
    const ShaderValues* values = nullptr;  // over the material's

    // An upright clip in screen pixels. For a turned one, raise its rectangle as a mask.
    bool clipped = false;
    Rect clip;

    // Masks by shape. A mask raises the level where it has a texel that isn't transparent, the graphics below it are
    // drawn with that level, and afterwards the same mesh lowers it again. Masks themselves are invisible.
    enum class Mask : std::uint8_t { None, Raise, Lower } mask = Mask::None;
    int level = 0;  // how many masks stand around this graphic; for a mask without itself
};

// Draws them in their order over the picture. To be called inside OnDrawCanvases.
void DrawCanvasBatches(std::span<const CanvasBatch> batches);

// Whether nothing shows through any of the texels within a part of it. False for what only the driver knows.
bool Opaque(const Texture& texture, const Rect& uv);
// Another number after every change of what it shows by its texture and material; none while it follows the clock.
std::optional<std::uint64_t> StateOf(const CanvasBatch& batch);

// After all cameras of a frame, in frames that are drawn at all.
extern Event<> OnDrawCanvases;
// Before them: who draws there takes away from `seen` what will lie below something opaque, in screen pixels. Cameras
// draw only the rest.
extern Event<Rect&> OnCoverWorld;
// While nothing of the world is seen: who draws there adds the part of the last picture that is no longer true, in screen
// pixels. Only that is drawn anew.
extern Event<Rect&> OnRepaint;
inline void Include(Rect& part, const Rect& more) {
    if (part.width <= 0 || part.height <= 0) part = more;
    else if (more.width > 0 && more.height > 0)
        part = Rect::FromEdges(std::min(part.Left(), more.Left()), std::min(part.Bottom(), more.Bottom()), std::max(part.Right(), more.Right()), std::max(part.Top(), more.Top()));
}

} // namespace Engine
