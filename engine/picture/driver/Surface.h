#pragma once
// What the engine itself draws into: the frame, the reduced world, the picture below the last layer.

#include "engine/picture/driver/Gpu.h"

namespace Engine::Gpu {

struct Surface {
    int context = 0, width = 0, height = 0;
    GLuint texture = 0, framebuffer = 0, stencil = 0;

    bool Fit(int newWidth, int newHeight, bool withStencil = false);  // true: it was made anew, and its picture is lost
    void Free();
    Target Whole(const Affine& view) const { return {framebuffer, 0, 0, width, height, view}; }
};

GLuint MakeStencil(int width, int height);

// Copies a picture into another, enlarged without smoothing where they differ in size. The present target comes back.
void Blit(GLuint from, int width, int height, GLuint to, int x, int y, int toWidth, int toHeight);

} // namespace Engine::Gpu
