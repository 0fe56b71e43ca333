// Vertices on the driver: still meshes, and the buffers that are filled anew in every frame.

#include "engine/picture/driver/PaintedPixels.h"
#include "engine/picture/driver/PictureDriver.h"

#include <algorithm>
#include <cstddef>

namespace Engine {
namespace {

// With a buffer bound, the driver takes this pointer for a distance in bytes from the buffer's
// start.
const void* At(std::size_t offset) { return reinterpret_cast<const void*>(offset); }

// Notes the buffer now bound to GL_ARRAY_BUFFER in the bound vertex array, so both must be bound
// before. With each at 0 the value advances by vertex, with 1 by instance.
void Attribute(GLuint number, GLint size, GLsizei stride, std::size_t offset, GLuint each = 0) {
    gl.EnableVertexAttribArray(number);
    gl.VertexAttribPointer(number, size, GL_FLOAT, GL_FALSE, stride, At(offset));
    gl.VertexAttribDivisor(number, each);
}

void DescribeVertices() {
    Attribute(0, 3, sizeof(Vertex), offsetof(Vertex, position));
    gl.EnableVertexAttribArray(1);
    gl.VertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), At(offsetof(Vertex, color)));
    Attribute(2, 2, sizeof(Vertex), offsetof(Vertex, uv));
}

// The draw call has no parameter for a first instance, so the attributes themselves are moved: for
// first = 10 they begin 10 quads into the buffer.
void DescribeQuads(std::size_t first) {
    const std::size_t offset = first * sizeof(Gpu::Quad);
    Attribute(0, 2, sizeof(Gpu::Quad), offset + offsetof(Gpu::Quad, origin), 1);
    Attribute(1, 4, sizeof(Gpu::Quad), offset + offsetof(Gpu::Quad, right), 1);
    Attribute(2, 4, sizeof(Gpu::Quad), offset + offsetof(Gpu::Quad, color), 1);
    Attribute(3, 4, sizeof(Gpu::Quad), offset + offsetof(Gpu::Quad, uv), 1);
}

void DescribeFacts(std::size_t first) {
    // The facts are read as four groups of four floats, 16 bytes apart: i = 2 feeds attribute 6
    // from byte 32 of each particle's facts.
    for (GLuint i = 0; i < 4; ++i) Attribute(4 + i, 4, sizeof(Gpu::ParticleFacts), first * sizeof(Gpu::ParticleFacts) + i * 16, 1);
}

// What is filled anew: triangles (canvases, lines), quads (sprites, particles) and facts about particles.
struct Streams {
    int context = 0;
    GLuint triangles = 0, quads = 0, particles = 0;  // vertex arrays
    GLuint vertices = 0, indices = 0, quadData = 0, factData = 0;
} streams;

// Names from an earlier context are dropped without deleting, since they mean nothing in this one.
// The triangles' layout is described once here; that of quads changes with the first one drawn, so
// DrawQuads describes it each time.
const Streams& OpenStreams() {
    if (streams.context == Gpu::context) return streams;
    streams = {};
    streams.context = Gpu::context;
    gl.GenVertexArrays(1, &streams.triangles);
    gl.GenVertexArrays(1, &streams.quads);
    gl.GenVertexArrays(1, &streams.particles);
    gl.GenBuffers(1, &streams.vertices);
    gl.GenBuffers(1, &streams.indices);
    gl.GenBuffers(1, &streams.quadData);
    gl.GenBuffers(1, &streams.factData);
    Gpu::BindVertices(streams.triangles);
    gl.BindBuffer(GL_ARRAY_BUFFER, streams.vertices);
    // The index buffer is part of the vertex array, so this must follow BindVertices.
    gl.BindBuffer(GL_ELEMENT_ARRAY_BUFFER, streams.indices);
    DescribeVertices();
    return streams;
}

// The triangles that are bound, for whoever counts pixels. Those of a mesh that only the driver holds fill its extent.
struct Corners {
    std::span<const Vertex> vertices;
    std::span<const std::uint32_t> indices;
    Rect extent;
} sent, bound;
// A view, not a copy: while pixels are counted, the quads must live until they are drawn.
std::span<const Gpu::Quad> sentQuads;

void CountTriangles(std::uint32_t first, std::uint32_t count) {
    if (!Gpu::PaintedPixels::counted) return;
    // Without indices at hand the whole extent counts once, whichever part is drawn.
    if (bound.indices.empty()) return Gpu::PaintedPixels::AddPlaced(bound.extent);
    // An incomplete triangle at the end is left out: with first = 0 and count = 7, those at 0 and
    // 3 are counted.
    for (std::uint32_t i = first; i + 2 < first + count && i + 2 < bound.indices.size(); i += 3) {
        const auto corner = [&](std::uint32_t at) { return bound.vertices[bound.indices[at]].position.XY(); };
        const Vec2 corners[] = {corner(i), corner(i + 1), corner(i + 2)};
        Gpu::PaintedPixels::AddPlaced(corners);
    }
}

Rect ExtentOf(std::span<const Vertex> vertices) {
    if (vertices.empty()) return {};
    Vec2 low = vertices[0].position.XY(), high = low;
    for (const Vertex& vertex : vertices) {
        low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
        high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
    }
    return Rect::FromEdges(low.x, low.y, high.x, high.y);
}

// The whole storage is replaced, so draws already issued keep the old data. For indices the right
// vertex array must be bound, or another one gets this buffer.
template <class T> void Fill(GLenum kind, GLuint buffer, std::span<const T> data, GLenum use) {
    gl.BindBuffer(kind, buffer);
    gl.BufferData(kind, GLsizeiptr(data.size_bytes()), data.data(), use);
}

} // namespace

void PictureDriver::BindMesh(Mesh& mesh) {
    if (!mesh.driver) mesh.driver = new Mesh::Driver;
    Mesh::Driver& driver = *mesh.driver;
    if (driver.context != Gpu::context) {
        driver = {};
        driver.context = Gpu::context;
        gl.GenVertexArrays(1, &driver.vertexArray);
        gl.GenBuffers(2, driver.buffers);
        Gpu::BindVertices(driver.vertexArray);
        gl.BindBuffer(GL_ARRAY_BUFFER, driver.buffers[0]);
        gl.BindBuffer(GL_ELEMENT_ARRAY_BUFFER, driver.buffers[1]);
        DescribeVertices();
    }
    Gpu::BindVertices(driver.vertexArray);
    // Views of the mesh's own lists, which must stay unchanged until the draws that count them are
    // over.
    bound = {mesh.vertices, mesh.indices, driver.extent};
    // One more than the version is noted, so version 0 becomes 1 and differs from a note of zero.
    if (driver.uploaded == mesh.version + 1) return;
    driver.uploaded = mesh.version + 1;
    driver.indexCount = int(mesh.indices.size());
    Fill<Vertex>(GL_ARRAY_BUFFER, driver.buffers[0], mesh.vertices, mesh.drop ? GL_STATIC_DRAW : GL_STREAM_DRAW);
    Fill<std::uint32_t>(GL_ELEMENT_ARRAY_BUFFER, driver.buffers[1], mesh.indices, mesh.drop ? GL_STATIC_DRAW : GL_STREAM_DRAW);
    counters.vertices += int(mesh.vertices.size());
    // From here on the driver alone holds the mesh. The extent is taken before the lists are
    // emptied, and bound is set again because its views would point into freed memory.
    if (mesh.drop) {
        driver.extent = ExtentOf(mesh.vertices);
        mesh.vertices = {};
        mesh.indices = {};
        bound = {{}, {}, driver.extent};
    }
}

void PictureDriver::Release(Mesh& mesh) {
    Mesh::Driver* driver = std::exchange(mesh.driver, nullptr);
    if (driver && driver->context == Gpu::context && Gpu::context) {
        // Deleting a bound vertex array unbinds it behind the back of the noted state. A new array
        // given the same name would then pass for bound.
        Gpu::BindVertices(0);
        gl.DeleteVertexArrays(1, &driver->vertexArray);
        gl.DeleteBuffers(2, driver->buffers);
    }
    delete driver;
}

// The vertex array is bound first so that the indices end up in it. The spans are kept for
// counting, not copied.
void PictureDriver::SendTriangles(std::span<const Vertex> vertices, std::span<const std::uint32_t> indices) {
    const Streams& open = OpenStreams();
    Gpu::BindVertices(open.triangles);
    Fill(GL_ARRAY_BUFFER, open.vertices, vertices, GL_STREAM_DRAW);
    Fill(GL_ELEMENT_ARRAY_BUFFER, open.indices, indices, GL_STREAM_DRAW);
    counters.vertices += int(vertices.size());
    sent = {vertices, indices, {}};
}

// Sending and binding are apart, so meshes can be drawn in between and the sent triangles taken up
// again.
void PictureDriver::BindSentTriangles() {
    Gpu::BindVertices(OpenStreams().triangles);
    bound = sent;
}

void PictureDriver::SendQuads(std::span<const Gpu::Quad> quads, std::span<const Gpu::ParticleFacts> facts) {
    const Streams& open = OpenStreams();
    sentQuads = quads;
    if (!quads.empty()) Fill(GL_ARRAY_BUFFER, open.quadData, quads, GL_STREAM_DRAW);
    if (!facts.empty()) Fill(GL_ARRAY_BUFFER, open.factData, facts, GL_STREAM_DRAW);
    counters.vertices += int(quads.size()) * 4;
}

// Draws from what BindMesh or BindSentTriangles has bound last. The offset is in bytes: firstIndex
// 6 begins at byte 24.
void PictureDriver::DrawTriangles(std::uint32_t firstIndex, std::uint32_t count) {
    if (!count) return;
    gl.DrawElements(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT, At(firstIndex * sizeof(std::uint32_t)));
    ++counters.drawCalls;
    CountTriangles(firstIndex, count);
}

// A negative firstFacts means quads without facts. They have a vertex array of their own, in which
// attributes 4 to 7 are never enabled. The range must lie within the quads sent last.
void PictureDriver::DrawQuads(int first, int count, int firstFacts) {
    if (count <= 0) return;
    const Streams& open = OpenStreams();
    Gpu::BindVertices(firstFacts < 0 ? open.quads : open.particles);
    gl.BindBuffer(GL_ARRAY_BUFFER, open.quadData);
    DescribeQuads(std::size_t(first));
    if (firstFacts >= 0) {
        gl.BindBuffer(GL_ARRAY_BUFFER, open.factData);
        DescribeFacts(std::size_t(firstFacts));
    }
    // Each quad is one instance of a strip of 4 vertices; its data stay the same for all four.
    gl.DrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, count);
    ++counters.drawCalls;
    if (!Gpu::PaintedPixels::counted) return;
    for (const Gpu::Quad& quad : sentQuads.subspan(std::size_t(first), std::size_t(count))) {
        // Origin (10, 20), right (30, 0) and up (0, 40) give (10, 20), (40, 20), (40, 60) and (10,
        // 60).
        const Vec2 corners[] = {quad.origin, quad.origin + quad.right, quad.origin + quad.right + quad.up, quad.origin + quad.up};
        Gpu::PaintedPixels::AddPlaced(corners);
    }
}

} // namespace Engine
