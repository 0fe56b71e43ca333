#pragma once
// The driver's side of textures, meshes, shaders and renderers. Its parts stand in the files named for them.

#include "engine/picture/driver/Gpu.h"
#include "engine/picture/driver/Sheets.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Renderer.h"

#include <memory>

namespace Engine {

struct Texture::Driver {
    int context = 0;
    GLuint handle = 0;
    std::uint32_t uploaded = 0;  // the version that the driver has
    Filter filter{};
    TextureWrap wrap{};
    bool sampled = false;               // filter and wrap were told
    std::vector<GLuint> framebuffers;   // one for each slice
    GLuint stencil = 0;                 // of a target like the screen
    Gpu::Sheets::Place place;           // on a sheet
    std::uint32_t placed = 0;           // the version that the sheet has
    std::uint32_t drawings = 0;         // into it
    std::uint32_t searched = 0;         // the version that was searched for texels that let something through …
    bool opaque = false;                // … without finding any
};

struct Mesh::Driver {
    int context = 0;
    GLuint vertexArray = 0, buffers[2] = {};
    std::uint32_t uploaded = 0;
    int indexCount = 0;
    Rect extent;  // of its corners
};

namespace Gpu {

// What the vertex stage is given.
enum class Shape : std::uint8_t { Triangles, Sprites, Particles };

// A textured quad: its lower left corner, the ways to its right and upper neighbours, colour and window of the texture.
struct Quad {
    Vec2 origin, right, up;
    Color color;
    Rect uv;  // left, bottom, width, height
};
static_assert(sizeof(Quad) == 56);
// What shaders of single particles are told beside the quad.
struct ParticleFacts {
    Vec3 centre; float age;
    Vec2 size; float perLife, spare;
    Vec3 velocity; float spare2;
    Vec4 random;
};
static_assert(sizeof(ParticleFacts) == 64);

struct Program;

// Everything that decides how triangles look.
struct Look {
    Material* material = nullptr;
    const ShaderValues* values = nullptr;  // over the material's
    GLuint texture = 0;                    // "_MainTex"; 0: the material's own, or white
    Shape shape = Shape::Triangles;
    bool mask = false;                     // leaves transparent texels out
    int pass = 0;
    bool operator==(const Look&) const = default;
};

} // namespace Gpu

class Mix;

struct PictureDriver {
    // Textures.
    static GLuint Handle(const Texture& texture);  // up to date, with its filter
    // Small pictures lie together on sheets.
    static bool FitsSheet(const Texture& texture);
    static bool OnSheet(const Texture& texture, GLuint& sheet, Rect& window);  // false when it doesn't fit
    static GLuint Framebuffer(const Texture& texture, int slice);
    static Gpu::Target Into(const Texture& texture, int slice, const Affine& view);  // it is about to be drawn into
    static std::uint32_t Changes(const Texture& texture);  // another number after every change of its picture
    static bool Opaque(const Texture& texture, const Rect& uv);
    static void Release(Texture& texture);
    static Color32 ReadPixel(const Texture& texture, int slice, int x, int y);
    static void ReadPixels(const Texture& texture, int slice, std::vector<Color32>& pixels);
    static void ReadFloats(const Texture& texture, int slice, std::vector<float>& floats);
    static void Copy(const Texture& from, const Texture& to, const Rect& place, Vec2 toPlace);
    static GLuint White();
    static GLuint Nothing(GLenum kind);  // transparent

    // Meshes and the buffers for what changes in every frame.
    static void BindMesh(Mesh& mesh);
    static void Release(Mesh& mesh);
    static void SendTriangles(std::span<const Vertex> vertices, std::span<const std::uint32_t> indices);
    static void BindSentTriangles();
    static void SendQuads(std::span<const Gpu::Quad> quads, std::span<const Gpu::ParticleFacts> facts);
    static void DrawTriangles(std::uint32_t firstIndex, std::uint32_t count);  // of the mesh or the triangles that are bound
    static void DrawQuads(int first, int count, int firstFacts = -1);          // of those sent last

    // Shaders. False when even the fallback can't be drawn.
    static bool Use(const Gpu::Look& look, const Affine& model = {});
    static bool Supported(Shader& shader);
    static std::uint64_t VariantOf(const Shader::Source& source, const Material& material);  // which programs it needs, for all shapes and passes
    static Gpu::Program* FindProgram(Shader& shader, const Material& material, const Gpu::Look& look);
    static bool ReadsPictureBelow(const Material& material);
    static void AddSeen(Mix& mix, const Material& material);  // of what its programs ask for beside its own values
    static Shader* FindShader(std::string_view name);  // none when missing, and no complaint
    static Shader* MakeShader(std::string name, std::string file, std::string text);
    static Material* MakeMaterial(Shader* shader);

    // A new drawing context, and the end of one.
    static void ContextMade();
    static void ContextGone();

    // The picture below the last layer ("_SceneCopy"), copied from the present target when something reads it.
    static void CopyPictureBelow();
    static GLuint pictureBelow;
    static bool masksCleared;  // in this frame; most frames have no masks

    static void LookForReadings();  // those that have arrived are done
    static void ReleaseLoaded();    // when memory is short
    static void RegisterAssets();  // how textures, sprites, materials and shaders are loaded
    static Picture::Counters counters;  // of this frame

private:
    // What a program is told before it draws.
    struct Values;
    static void TellFrame(Gpu::Program& program, const Affine& model);
    static void BindTextures(const Gpu::Program& program, const Values& values, GLuint ownTexture);
    static void TellValues(Gpu::Program& program, const Values& values);
    static void SetBlending(const Shader::Source& source, int pass, const Values& values);
};

} // namespace Engine
