#pragma once
// The state of the driver, changed only where it differs, and what is drawn into at the moment.

#include "engine/core/Geometry.h"
#include "engine/picture/driver/Gl.h"

namespace Engine::Gpu {

// Counts up with every drawing context; 0 without one. Names of the driver's objects are valid in their own context.
extern int context;
void ForgetState();  // a new context, or one that others have changed

void BindTexture(int unit, GLenum kind, GLuint texture);
void DeleteTexture(GLuint texture);
constexpr int UploadUnit = 15;  // no program reads from it

void UseProgram(GLuint program);
void BindVertices(GLuint vertexArray);

// The number of a blend factor in a material: 0 zero, 1 one, 2 destination colour, 5 source alpha, 10 one minus it …
struct Blending {
    int source = 5, destination = 10;
    bool subtract = false;  // takes the source away from what is there
    bool operator==(const Blending&) const = default;
};
void SetBlending(const Blending& blending);
struct Channels {
    bool r = true, g = true, b = true, a = true;
    bool operator==(const Channels&) const = default;
};
void SetChannels(const Channels& channels);

// A framebuffer, the part of it that is drawn on, and the view: from the world to −1 … 1.
struct Target {
    GLuint framebuffer = 0;
    int x = 0, y = 0, width = 0, height = 0;
    Affine view;
    // Then only pixels whose middle lies inside are touched, also by clearing.
    bool clipped = false;
    Rect clip;
    bool operator==(const Target&) const = default;
    Target Within(const Rect& pixels) const;  // and within the clip that it has
};
const Target& CurrentTarget();
void SetTarget(const Target& target);
Affine ViewOf(const Rect& visible);
void Clear(Color color);

} // namespace Engine::Gpu
