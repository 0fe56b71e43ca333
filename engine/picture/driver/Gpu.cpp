/*
 * Passes bindings, blending and the target on to the driver, and notes them so that calls which
 * would change nothing are skipped. The notes hold only while such changes go through here, and
 * ForgetState must run for each new context before anything is drawn. A target carries
 * framebuffer, viewport, clip and view together, so whoever copies the current one can later put
 * all of it back.
 */
#include "engine/picture/driver/Gpu.h"

#include "engine/picture/driver/PaintedPixels.h"

#include <algorithm>
#include <iterator>

namespace Engine::Gpu {

int context = 0;

namespace {

struct State {
    struct Unit { GLenum kind; GLuint texture; } units[16];
    int activeUnit;
    GLuint program, vertices;
    Blending blending;
    Channels channels;
    bool known;  // blending and channels are as noted
};
State state{};
Target target;

constexpr GLenum Factors[] = {GL_ZERO, GL_ONE, GL_DST_COLOR, GL_SRC_COLOR, GL_ONE_MINUS_DST_COLOR, GL_SRC_ALPHA,
                              GL_ONE_MINUS_SRC_COLOR, GL_DST_ALPHA, GL_ONE_MINUS_DST_ALPHA, GL_SRC_ALPHA_SATURATE, GL_ONE_MINUS_SRC_ALPHA};
GLenum Factor(int number) { return Factors[std::clamp(number, 0, int(std::size(Factors)) - 1)]; }

} // namespace

void ForgetState() {
    state = {};
    // No unit has this number, so the first BindTexture selects its unit in any case.
    state.activeUnit = -1;
    target = {};
    // Rows are packed without gaps: three pixels of three bytes take 9 bytes, not the 12 of the
    // usual alignment of 4.
    gl.PixelStorei(GL_UNPACK_ALIGNMENT, 1);
    gl.PixelStorei(GL_PACK_ALIGNMENT, 1);
    gl.Enable(GL_BLEND);
    gl.Disable(GL_DITHER);
}

void BindTexture(int unit, GLenum kind, GLuint texture) {
    State::Unit& bound = state.units[unit];
    if (state.activeUnit != unit) gl.ActiveTexture(GL_TEXTURE0 + GLenum(unit));  // also for an upload that follows
    state.activeUnit = unit;
    if (bound.texture == texture && bound.kind == kind) return;
    gl.BindTexture(kind, texture);
    bound = {kind, texture};
}

void DeleteTexture(GLuint texture) {
    gl.DeleteTextures(1, &texture);
    // The driver may give the name to a new texture, which would then pass for bound already.
    for (State::Unit& unit : state.units)
        if (unit.texture == texture) unit = {};
}

void UseProgram(GLuint program) {
    if (state.program != program) gl.UseProgram(program);
    state.program = program;
}

void BindVertices(GLuint vertexArray) {
    if (state.vertices != vertexArray) gl.BindVertexArray(vertexArray);
    state.vertices = vertexArray;
}

void SetBlending(const Blending& blending) {
    if (state.known && state.blending == blending) return;
    state.blending = blending;
    gl.BlendEquation(blending.subtract ? GL_FUNC_REVERSE_SUBTRACT : GL_FUNC_ADD);
    const GLenum source = Factor(blending.source), destination = Factor(blending.destination);
    // Covering by alpha must leave a trace of the faintest touch: layers are cut out by the alpha of their target.
    const bool covers = source == GL_SRC_ALPHA;
    // Alpha 0.5 over 0.5 leaves 0.5 + 0.5 * 0.5 = 0.75; with the color's factors it would stay at
    // 0.5.
    gl.BlendFuncSeparate(source, destination, covers ? GL_ONE : source, covers ? GL_ONE_MINUS_SRC_ALPHA : destination);
    if (!state.known) {
        state.known = true;
        state.channels = {};
        gl.ColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    }
}

void SetChannels(const Channels& channels) {
    // SetBlending opens all channels on its first call, so it has to run before the mask is
    // compared.
    if (!state.known) SetBlending({});
    if (state.channels == channels) return;
    state.channels = channels;
    gl.ColorMask(channels.r, channels.g, channels.b, channels.a);
}

const Target& CurrentTarget() { return target; }

Target Target::Within(const Rect& pixels) const {
    Target part = *this;
    part.clipped = true;
    part.clip = pixels;
    if (!clipped) return part;
    const float left = std::max(clip.Left(), pixels.Left()), bottom = std::max(clip.Bottom(), pixels.Bottom());
    // Clips narrow each other: 0 to 100 and 50 to 150 leave 50 to 100. Without overlap the size is
    // 0, never negative.
    part.clip = {left, bottom, std::max(0.f, std::min(clip.Right(), pixels.Right()) - left), std::max(0.f, std::min(clip.Top(), pixels.Top()) - bottom)};
    return part;
}

namespace {

void Clip(const Target& next) {
    if (next.clipped != target.clipped) next.clipped ? gl.Enable(GL_SCISSOR_TEST) : gl.Disable(GL_SCISSOR_TEST);
    if (!next.clipped || (target.clipped && next.clip == target.clip)) return;
    // Halves go down: 2.5 becomes 2, and 2.6 becomes 3. Parts that share an edge get the same
    // number, so they neither overlap nor leave a gap.
    const auto edge = [](float at) { return GLint(std::ceil(std::clamp(at, 0.f, 65536.f) - 0.5f)); };
    const GLint left = edge(next.clip.Left()), bottom = edge(next.clip.Bottom());
    gl.Scissor(left, bottom, std::max(0, edge(next.clip.Right()) - left), std::max(0, edge(next.clip.Top()) - bottom));
}

} // namespace

void SetTarget(const Target& next) {
    if (target.framebuffer != next.framebuffer) gl.BindFramebuffer(GL_FRAMEBUFFER, next.framebuffer);
    if (next.width > 0) gl.Viewport(next.x, next.y, next.width, next.height);
    // Clip compares with the old target, so it must run before that is replaced.
    Clip(next);
    target = next;
}

Affine ViewOf(const Rect& visible) {
    const float width = visible.width != 0 ? visible.width : 1, height = visible.height != 0 ? visible.height : 1;
    // With x = 10 and width = 20, 10 lands at -1 and 30 at 1.
    return {2 / width, 0, 0, 2 / height, -1 - 2 * visible.x / width, -1 - 2 * visible.y / height};
}

void Clear(Color color) {
    // The channel mask also holds for clearing, so all channels are opened first. A clip still
    // limits what is cleared.
    SetChannels({});
    gl.ClearColor(color.r, color.g, color.b, color.a);
    gl.Clear(GL_COLOR_BUFFER_BIT);
    PaintedPixels::AddAll();
}

} // namespace Engine::Gpu
