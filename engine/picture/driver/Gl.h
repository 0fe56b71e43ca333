#pragma once
// The driver's functions in one table, found when a context is made: the program starts without any driver, and a
// measurement can put empty ones in their place.

#include <GLES3/gl3.h>

namespace Engine {

#define ENGINE_GL_FUNCTIONS(F) \
    F(ActiveTexture) F(AttachShader) F(BindBuffer) F(BindFramebuffer) F(BindRenderbuffer) F(BindTexture) F(BindVertexArray) \
    F(BlendEquation) F(BlendFuncSeparate) F(BlitFramebuffer) F(BufferData) F(BufferSubData) F(CheckFramebufferStatus) \
    F(Clear) F(ClearColor) F(ClientWaitSync) F(ColorMask) F(CompileShader) F(CreateProgram) F(CreateShader) F(DeleteBuffers) \
    F(DeleteFramebuffers) F(DeleteProgram) F(DeleteRenderbuffers) F(DeleteShader) F(DeleteSync) F(DeleteTextures) \
    F(DeleteVertexArrays) F(Disable) F(DrawArraysInstanced) F(DrawElements) F(Enable) F(EnableVertexAttribArray) F(FenceSync) \
    F(Finish) F(Flush) F(FramebufferRenderbuffer) F(FramebufferTexture2D) F(FramebufferTextureLayer) F(GenBuffers) F(GenFramebuffers) \
    F(GenRenderbuffers) F(GenTextures) F(GenVertexArrays) F(GetActiveUniform) F(GetError) F(GetIntegerv) F(GetProgramInfoLog) \
    F(GetProgramiv) F(GetShaderInfoLog) F(GetShaderiv) F(GetString) F(GetStringi) F(GetUniformLocation) F(LinkProgram) \
    F(MapBufferRange) F(PixelStorei) F(ReadPixels) F(RenderbufferStorage) F(Scissor) F(ShaderSource) F(StencilFunc) \
    F(StencilOp) F(TexImage2D) F(TexImage3D) F(TexParameteri) F(TexSubImage2D) F(Uniform1i) F(Uniform1fv) F(Uniform2fv) \
    F(Uniform3fv) F(Uniform4fv) F(UnmapBuffer) F(UseProgram) F(VertexAttribDivisor) F(VertexAttribPointer) F(Viewport)

struct GlFunctions {
#define ENGINE_GL_MEMBER(name) decltype(&::gl##name) name = nullptr;
    ENGINE_GL_FUNCTIONS(ENGINE_GL_MEMBER)
#undef ENGINE_GL_MEMBER

    // The name of the first function that is missing, or none.
    const char* Load(void* (*find)(const char* name));
    static GlFunctions Empty();  // functions that do nothing
};

extern GlFunctions gl;

} // namespace Engine
