/*
 * Makes textures that can be drawn into and copies between framebuffers. Fit keeps what it has
 * while context and size stay the same, and otherwise frees it and builds all anew. Both Fit and
 * Blit leave the caller's target bound.
 */
#include "engine/picture/driver/Surface.h"

#include "engine/picture/driver/PaintedPixels.h"

namespace Engine::Gpu {

GLuint MakeStencil(int width, int height) {
    GLuint stencil = 0;
    gl.GenRenderbuffers(1, &stencil);
    gl.BindRenderbuffer(GL_RENDERBUFFER, stencil);
    gl.RenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
    return stencil;
}

bool Surface::Fit(int newWidth, int newHeight, bool withStencil) {
    if (context == Gpu::context && width == newWidth && height == newHeight) return false;
    Free();
    // Must follow Free, which sets every field back.
    context = Gpu::context;
    width = newWidth;
    height = newHeight;
    const Target before = CurrentTarget();
    gl.GenTextures(1, &texture);
    BindTexture(UploadUnit, GL_TEXTURE_2D, texture);
    gl.TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) gl.TexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
    for (GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) gl.TexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
    gl.GenFramebuffers(1, &framebuffer);
    // The attachments below go to whatever framebuffer is bound, so this one has to be the target
    // first.
    SetTarget({framebuffer, 0, 0, width, height, {}});
    gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    if (withStencil) {
        stencil = MakeStencil(width, height);
        gl.FramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, stencil);
    }
    SetTarget(before);
    return true;
}

void Surface::Free() {
    // Names from a lost context mean nothing in the present one and could belong to newer objects
    // there, so they are only forgotten.
    if (context == Gpu::context && context) {
        if (CurrentTarget().framebuffer == framebuffer) SetTarget({});
        if (framebuffer) gl.DeleteFramebuffers(1, &framebuffer);
        if (texture) DeleteTexture(texture);
        if (stencil) gl.DeleteRenderbuffers(1, &stencil);
    }
    *this = {};
}

void Blit(GLuint from, int width, int height, GLuint to, int x, int y, int toWidth, int toHeight) {
    gl.BindFramebuffer(GL_READ_FRAMEBUFFER, from);
    gl.BindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    gl.BlitFramebuffer(0, 0, width, height, x, y, x + toWidth, y + toHeight, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    // The two binds above went past SetTarget. This one sets reading and drawing back to the
    // target that CurrentTarget still reports.
    gl.BindFramebuffer(GL_FRAMEBUFFER, CurrentTarget().framebuffer);
    PaintedPixels::Add({float(x), float(y), float(toWidth), float(toHeight)});
}

} // namespace Engine::Gpu
