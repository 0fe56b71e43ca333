#pragma once
// How the canvases hand over what they want drawn.

#include "engine/core/Event.h"
#include "engine/core/Geometry.h"
#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"

#include <cstdint>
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
// Another number after every change of what it shows by its texture and material.
std::uint64_t StateOf(const CanvasBatch& batch);

// The parts of the last picture that are no longer true, in screen pixels: a few rectangles, for each takes a pass over all
// that is drawn. None lies over another.
class ChangedParts {
public:
    explicit ChangedParts(Vec2 screen) : screen{0, 0, screen.x, screen.y} {}
    void Add(const Rect& part);
    void AddAll();
    void Add(const ChangedParts& others);
    bool All() const { return all; }
    std::span<const Rect> Parts() const { return {parts, std::size_t(count)}; }
private:
    static constexpr int Most = 4;
    bool JoinTwo(float waste);
    void KeepApart();
    Rect screen, parts[Most + 1];
    int count = 0;
    bool all = false;
};

// After all cameras of a frame, while something is drawn anew.
extern Event<> OnDrawCanvases;
// Before them: who draws there takes away from `seen` what will lie below something opaque, in screen pixels. Cameras
// draw only the rest. Asked for the whole screen first, then for parts of it.
extern Event<Rect&> OnCoverWorld;
// After the cameras: who draws there adds what has changed since the last picture. Only that is drawn anew, by a call of
// OnDrawCanvases for each part.
extern Event<ChangedParts&> OnRepaint;

} // namespace Engine
