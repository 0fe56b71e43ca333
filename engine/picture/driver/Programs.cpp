// Compiles shaders, once for each combination that is drawn, and hands them their values.

#include "engine/picture/driver/PaintedPixels.h"
#include "engine/picture/driver/ShaderSource.h"

#include "engine/core/Assets.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"

#include <algorithm>
#include <cstdlib>

namespace Engine {
namespace {

constexpr int CommonFile = 99;  // its number in the driver's messages

// Read at the first need and kept for all later shaders; as long as the text is empty, the next
// call tries again.
const std::string& CommonText() {
    static std::string text;
    if (text.empty())
        if (auto result = Files::Read(Assets::Root() + "/shaders/include/Common.glsl", text); !result) Log::Error("[Shader] {}", result.error);
    return text;
}

// "0:12(5): error: …" or "ERROR: 0:12: …" with the file's name in place of its number.
std::string Readable(const std::string& message, const std::vector<std::string>& files) {
    // Looks for a colon with a digit on both sides. In "ERROR: 0:12: …" the first colon follows a
    // letter and is passed over; the second gives file 0, and the result is that file's name
    // followed by ":12: …". What stood before the number is dropped, and later places in the same
    // message keep their numbers.
    for (std::size_t colon = message.find(':'); colon != std::string::npos; colon = message.find(':', colon + 1)) {
        std::size_t from = colon;
        while (from > 0 && std::isdigit(static_cast<unsigned char>(message[from - 1]))) --from;
        if (from == colon || colon + 1 >= message.size() || !std::isdigit(static_cast<unsigned char>(message[colon + 1]))) continue;
        const int number = std::atoi(message.c_str() + from);
        std::string file = number == CommonFile ? "Common.glsl" : std::size_t(number) < files.size() ? files[std::size_t(number)] : "?";
        // Cuts away the folders before "shaders/", so that the message names the file as it lies
        // among the assets.
        if (const std::size_t folder = file.find("shaders/"); folder != std::string::npos) file = "assets/" + file.substr(folder);
        return file + message.substr(colon);
    }
    return message;
}

// Gives 0 and fills `error` on failure; on success `error` stays as it was. Messages are cut at
// 2047 characters.
GLuint Compile(GLenum stage, const std::string& text, std::string& error) {
    const GLuint shader = gl.CreateShader(stage);
    const char* start = text.c_str();
    gl.ShaderSource(shader, 1, &start, nullptr);
    gl.CompileShader(shader);
    GLint worked = 0;
    gl.GetShaderiv(shader, GL_COMPILE_STATUS, &worked);
    if (worked) return shader;
    char message[2048] = "";
    gl.GetShaderInfoLog(shader, sizeof message, nullptr, message);
    error = message;
    gl.DeleteShader(shader);
    return 0;
}

// In the order of Gpu::Shape, whose number is the index here.
constexpr const char* ShapeNames[] = {"TRIANGLES", "SPRITES", "PARTICLES"};

// The #version line has to come first. The defines stand before the common text, so that it can
// depend on them as well as the shader's own text.
std::string Beginning(const char* stage, const Shader::Source& source, const Gpu::Look& look, std::uint32_t keywords, int choice) {
    std::string text = fmt::format("#version 300 es\n#define {}\n#define {}\n#define PASS {}\n", stage, ShapeNames[int(look.shape)], look.pass);
    if (look.mask) text += "#define MASK\n";
    if (source.ownVertex) text += "#define OWN_VERTEX\n";
    // Bit i stands for the keyword at index i: 5 defines the first and the third. VariantOf sets
    // the bits in the same order.
    for (std::size_t i = 0; i < source.keywords.size(); ++i)
        if (keywords >> i & 1) text += fmt::format("#define {}\n", source.keywords[i]);
    if (source.choices) text += fmt::format("#define CHOICE {}\n", choice);
    // Lines are counted anew from here, so that messages about the common text give its own lines.
    // The shader's text, which Link adds behind, begins with a #line of its own.
    return text + fmt::format("#line 1 {}\n", CommonFile) + CommonText();
}

GLenum KindOfSampler(GLenum type) { return type == GL_SAMPLER_2D_ARRAY ? GL_TEXTURE_2D_ARRAY : GL_TEXTURE_2D; }

// What the linked program asks for.
void Inspect(Gpu::Program& program) {
    GLint count = 0;
    gl.GetProgramiv(program.handle, GL_ACTIVE_UNIFORMS, &count);
    int unit = 0;
    // Uniform1i below speaks to the program in use, so this one has to be bound first.
    Gpu::UseProgram(program.handle);
    for (GLint i = 0; i < count; ++i) {
        char name[256] = "";
        GLint size = 0;
        GLenum type = 0;
        gl.GetActiveUniform(program.handle, GLuint(i), sizeof name, nullptr, &size, &type, name);
        const GLint location = gl.GetUniformLocation(program.handle, name);
        std::string_view plain = name;
        // The driver lists an array as "_List[0]"; the bare name is the one that values are found
        // by.
        plain = plain.substr(0, plain.find('['));
        // Each sampler gets its unit once, counted from 0 in the driver's order; BindTextures then
        // only puts textures on those units. The highest is 14, as 15 is kept for uploads.
        if (type == GL_SAMPLER_2D || type == GL_SAMPLER_2D_ARRAY) {
            if (unit >= Gpu::UploadUnit) continue;
            gl.Uniform1i(location, unit);
            program.samplers.push_back({plain, unit++, KindOfSampler(type)});
        } else if (plain != "_ViewAxes" && plain != "_ViewPlace" && plain != "_ModelAxes" && plain != "_ModelPlace" && plain != "_Time"
                   && plain != "_TargetSize") {
            // Whatever isn't told by TellFrame is left for TellValues, with nothing sent yet.
            program.values.push_back({plain, location, type, size, {}, false});
        }
    }
    // The location is −1 for what the program doesn't use. TellFrame tests for that where it can
    // save work.
    const auto place = [&](const char* name) { return gl.GetUniformLocation(program.handle, name); };
    program.viewAxes = place("_ViewAxes"), program.viewPlace = place("_ViewPlace");
    program.modelAxes = place("_ModelAxes"), program.modelPlace = place("_ModelPlace");
    program.time = place("_Time"), program.targetSize = place("_TargetSize");
}

// Gives the driver's message, or an empty string when the program was linked. The fragment stage
// is compiled only after the vertex stage worked, so the message is that of the first step that
// failed.
std::string Link(Gpu::Program& program, const Shader::Source& source, const Gpu::Look& look, std::uint32_t keywords, int choice) {
    std::string error;
    // The line break keeps the #line at the start of the shader's text on a line of its own, even
    // when the common text ends without one.
    const GLuint vertex = Compile(GL_VERTEX_SHADER, Beginning("VERTEX", source, look, keywords, choice) + "\n" + source.vertex, error);
    const GLuint fragment = vertex ? Compile(GL_FRAGMENT_SHADER, Beginning("FRAGMENT", source, look, keywords, choice) + "\n" + source.fragment, error) : 0;
    if (fragment) {
        program.handle = gl.CreateProgram();
        gl.AttachShader(program.handle, vertex);
        gl.AttachShader(program.handle, fragment);
        gl.LinkProgram(program.handle);
        GLint worked = 0;
        gl.GetProgramiv(program.handle, GL_LINK_STATUS, &worked);
        if (!worked) {
            char message[2048] = "";
            gl.GetProgramInfoLog(program.handle, sizeof message, nullptr, message);
            error = message;
            gl.DeleteProgram(program.handle);
            program.handle = 0;
        }
    }
    // A shader that is attached to a program lives on until the program is deleted, so both can be
    // given up here whether linking worked or not.
    if (vertex) gl.DeleteShader(vertex);
    if (fragment) gl.DeleteShader(fragment);
    return error;
}

// `numbers` must hold as many floats as type and count ask for. TellValues comes here with single
// values and a whole Vec4, which is enough for each of the types; whole numbers and switches take
// its first component, cut to an integer.
void Send(const Gpu::Program::Value& value, const float* numbers) {
    switch (value.type) {
        case GL_FLOAT: gl.Uniform1fv(value.location, value.count, numbers); break;
        case GL_FLOAT_VEC2: gl.Uniform2fv(value.location, value.count, numbers); break;
        case GL_FLOAT_VEC3: gl.Uniform3fv(value.location, value.count, numbers); break;
        case GL_FLOAT_VEC4: gl.Uniform4fv(value.location, value.count, numbers); break;
        default: gl.Uniform1i(value.location, GLint(numbers[0])); break;
    }
}

// Clocks start over long before a float becomes too coarse for a frame.
constexpr double ClockLength = 4096;
// At 5000 seconds the start is 4096, and the clock shows 904. Just below 4096 a float still has
// steps of 1/4096 second.
double ClockStart(double seconds) { return std::floor(seconds / ClockLength) * ClockLength; }

} // namespace

// The subtraction is done in doubles and only its small result becomes a float. The start comes
// from Time::Now() for every clock, so all of them jump back at the same moment; a game time that
// lags behind can be negative for a while after it.
float Picture::ShaderClock(double gameTime) { return float(gameTime - ClockStart(Time::Now())); }

// Keywords fill the upper 32 bits and the choice those from bit 8 on; the lowest 8 stay 0 for
// FindProgram to add pass, mask and shape. The first and third keyword with choice 3 give 5 << 32
// | 3 << 8.
std::uint64_t PictureDriver::VariantOf(const Shader::Source& source, const Material& material) {
    std::uint32_t keywords = 0;
    if (!material.keywords.empty())
        for (std::size_t i = 0; i < source.keywords.size(); ++i)
            if (material.HasKeyword(source.keywords[i])) keywords |= 1u << i;
    int choice = 0;
    if (source.choices) {
        // The property gives the choice first, and a keyword of the material can replace it. With
        // 19 choices and the beginning "_ST", the keyword "_ST4" chooses 4 and "_ST25" is held at
        // 18, while "_STYLE" is passed over for want of a digit. If several fit, the last one
        // counts.
        choice = std::clamp(int(material.GetFloat(*source.choice)), 0, source.choices - 1);
        for (std::string_view keyword : material.keywords)
            if (!source.choiceKeyword.empty() && keyword.starts_with(source.choiceKeyword)
                && keyword.size() > source.choiceKeyword.size()
                && std::isdigit(static_cast<unsigned char>(keyword[source.choiceKeyword.size()])))
                choice = std::clamp(std::atoi(std::string(keyword.substr(source.choiceKeyword.size())).c_str()), 0, source.choices - 1);
    }
    return std::uint64_t(keywords) << 32 | std::uint64_t(choice) << 8;
}

Gpu::Program* PictureDriver::FindProgram(Shader& shader, const Material& material, const Gpu::Look& look) {
    Shader::Source& source = *shader.source;
    // The names of programs made in an earlier context mean nothing in this one, so all are
    // forgotten and made again when they are drawn.
    if (source.context != Gpu::context) {
        source.programs.clear();
        source.context = Gpu::context;
    }
    const std::uint64_t variant = VariantOf(source, material);
    // Shape takes bits 0 to 2, mask bit 3 and pass the bits from 4 on: sprites with a mask in pass
    // 1 give 16 + 8 + 1 = 25 beside the variant. A pass above 15 would run into the choice.
    const std::uint64_t key = variant | std::uint64_t(look.pass) << 4 | std::uint64_t(look.mask) << 3 | std::uint64_t(look.shape);
    for (auto& [made, program] : source.programs)
        if (made == key) return program.get();

    ++counters.programs;
    auto program = std::make_unique<Gpu::Program>();
    // Splits the variant again into keywords and choice. `complained` is set only when there is an
    // error, so each shader is reported once, however many of its combinations fail.
    if (const std::string error = Link(*program, source, look, std::uint32_t(variant >> 32), int(variant >> 8 & 0xffffff)); !error.empty() && !std::exchange(source.complained, true))
        Log::Error("[Shader] {}", Readable(error, source.files));
    if (program->handle) Inspect(*program);
    // A program that failed is kept too, with handle 0; otherwise it would be compiled again at
    // every draw. The pointer stays good while the list grows, until the context changes.
    return source.programs.emplace_back(key, std::move(program)).second.get();
}

// Nothing can be compiled without a context, so the answer is then yes. Otherwise the sprite shape
// is tried in pass 0 with the keywords of the default material, and the program is kept for
// drawing.
bool PictureDriver::Supported(Shader& shader) {
    if (!Gpu::context) return true;
    const Material* plain = Material::DefaultSprite();
    return FindProgram(shader, *plain, {.shape = Gpu::Shape::Sprites})->handle != 0;
}

bool PictureDriver::ReadsPictureBelow(const Material& material) {
    static const ShaderId copy("_SceneCopy");
    return material.shader && material.shader->Declares(copy);
}

// Where a look's values come from: the renderer's own, then its material's, then those that everything sees.
struct PictureDriver::Values {
    // `renderer` may be null; the other two may not.
    const ShaderValues *renderer, *material, *global;

    // The first entry found hides the later ones completely; null when none of the three has the
    // name.
    const ShaderValues::Entry* Find(ShaderId id) const {
        if (renderer)
            if (const auto* own = renderer->Find(id)) return own;
        if (const auto* own = material->Find(id)) return own;
        return global->Find(id);
    }
};

// Chooses a program and then tells it the frame, the textures and the values. A look without a
// material takes the default sprite's.
bool PictureDriver::Use(const Gpu::Look& look, const Affine& model) {
    const Material* material = look.material ? look.material : Material::DefaultSprite();
    Shader* shader = material->shader;
    Gpu::Program* program = shader ? FindProgram(*shader, *material, look) : nullptr;
    if (!program || !program->handle) {
        // The fallback keeps shape and mask, since the vertices sent and the masking depend on
        // them, but is taken in pass 0. `material` is left alone, so the fallback still finds the
        // values of the look's own material.
        shader = Material::DefaultSprite()->shader;
        program = shader ? FindProgram(*shader, *Material::DefaultSprite(), {.shape = look.shape, .mask = look.mask}) : nullptr;
        if (!program || !program->handle) return false;
    }
    // Must come before the Tell functions, whose calls reach whichever program is in use.
    Gpu::UseProgram(program->handle);
    // For PaintedPixels::AddPlaced, which has to put corners where the vertex stage will.
    Gpu::PaintedPixels::place = model;
    const Values values{look.values, material, &GlobalShaderValues()};
    TellFrame(*program, model);
    BindTextures(*program, values, look.texture);
    TellValues(*program, values);
    SetBlending(*shader->source, look.pass, values);
    return true;
}

// The view, the place, the clocks.
void PictureDriver::TellFrame(Gpu::Program& program, const Affine& model) {
    const Gpu::Target& target = Gpu::CurrentTarget();
    // The driver keeps such values with each program, so what was told last is remembered there as
    // well and only a difference is sent.
    const auto tell = [](const Affine& now, Affine& told, GLint axesAt, GLint placeAt) {
        if (told == now) return;
        told = now;
        const float axes[4] = {now.a, now.b, now.c, now.d}, place[4] = {now.tx, now.ty, 0, 0};
        gl.Uniform4fv(axesAt, 1, axes);
        gl.Uniform4fv(placeAt, 1, place);
    };
    // Needs no test of the location, as the driver ignores values sent to −1.
    tell(target.view, program.view, program.viewAxes, program.viewPlace);
    if (program.modelAxes >= 0) tell(model, program.model, program.modelAxes, program.modelPlace);
    if (program.time >= 0) {
        const float clock = Picture::ShaderClock(Time::Now());
        if (program.clock != clock) gl.Uniform1fv(program.time, 1, &clock);
        program.clock = clock;
    }
    if (program.targetSize >= 0) {
        // Width and height, then one divided by each: 800 × 600 gives 800, 600, 0.00125 and about
        // 0.00167. A target without extent divides by 1 instead of 0.
        const Vec4 size{float(target.width), float(target.height), 1.f / float(std::max(1, target.width)), 1.f / float(std::max(1, target.height))};
        if (!(program.size == size)) gl.Uniform4fv(program.targetSize, 1, &size.x);
        program.size = size;
    }
}

// Contents may have changed although the textures' names have not.
void PictureDriver::BindTextures(const Gpu::Program& program, const Values& values, GLuint ownTexture) {
    static const ShaderId mainTexture("_MainTex"), sceneCopy("_SceneCopy");
    // Runs at every Use, unlike TellValues, which may return early: Handle brings a changed
    // texture up to date, and other programs use the same units.
    for (const Gpu::Program::Sampler& sampler : program.samplers) {
        GLuint handle = 0;
        if (sampler.id == mainTexture && ownTexture) handle = ownTexture;
        else if (sampler.id == sceneCopy) handle = pictureBelow;
        else if (const auto* entry = values.Find(sampler.id)) {
            const Texture* texture = entry->texture;
            // An array can't be read through a flat sampler, nor the other way round. Such a
            // texture is left out and replaced below.
            if (texture && (texture->slices > 1) == (sampler.kind == GL_TEXTURE_2D_ARRAY)) handle = Handle(*texture);
        }
        // Every sampler gets something, or it would read what an earlier program left on the unit.
        // A missing main texture is white, so that multiplying by it leaves the colour as it is;
        // others are transparent.
        if (!handle) handle = sampler.id == mainTexture && sampler.kind == GL_TEXTURE_2D ? White() : Nothing(sampler.kind);
        Gpu::BindTexture(sampler.unit, sampler.kind, handle);
    }
}

// Only what differs from what the program was told last.
void PictureDriver::TellValues(Gpu::Program& program, const Values& values) {
    const std::uint32_t renderer = values.renderer ? values.renderer->version : 0;
    // Only the versions are compared, not the objects they belong to, so two sets with different
    // contents must not share a version. 0 stands for a renderer without values.
    if (program.told && program.materialVersion == values.material->version && program.rendererVersion == renderer
        && program.globalVersion == values.global->version)
        return;
    program.told = true;
    program.materialVersion = values.material->version;
    program.rendererVersion = renderer;
    program.globalVersion = values.global->version;
    for (Gpu::Program::Value& value : program.values) {
        const ShaderValues::Entry* entry = values.Find(value.id);
        if (value.count > 1) {
            static std::vector<Vec4> list;
            // Filled with zeros first: a list shorter than the shader's array leaves the rest at 0
            // instead of at older numbers, and a longer one is cut. Lists aren't compared with
            // what was sent before.
            list.assign(std::size_t(value.count), {});
            if (entry) std::copy_n(entry->vectors.begin(), std::min(entry->vectors.size(), list.size()), list.begin());
            if (value.type == GL_FLOAT_VEC4) gl.Uniform4fv(value.location, value.count, &list[0].x);
            continue;
        }
        // A value that nobody has set is sent as zeros, which also wipes out what the program was
        // told for another material.
        const Vec4 vector = entry ? entry->vector : Vec4{};
        // `known` is needed because before the first sending `sent` says nothing about what the
        // program holds.
        if (value.known && value.sent == vector) continue;
        value.known = true;
        value.sent = vector;
        Send(value, &vector.x);
    }
}

// How it mixes with what is there.
void PictureDriver::SetBlending(const Shader::Source& source, int number, const Values& values) {
    const Shader::Source::Pass& pass = source.passes[std::size_t(std::clamp(number, 0, 3))];
    // A factor is either a fixed number or the name of a property, looked up for each draw so that
    // a material can change it. A property that nobody has set counts as 1.
    const auto factor = [&](const Shader::Source::Factor& from) {
        if (!from.property) return from.number;
        const auto* entry = values.Find(*from.property);
        return entry ? int(entry->vector.x) : 1;
    };
    Gpu::SetBlending({factor(pass.source), factor(pass.destination), pass.subtract});
    // Without such a property, or without a value for it, all four channels are written. A value
    // of 0, 0, 0, 1 writes only alpha.
    const auto* channels = pass.channels ? values.Find(*pass.channels) : nullptr;
    const Vec4 mask = channels ? channels->vector : Vec4{1, 1, 1, 1};
    Gpu::SetChannels({mask.x > 0, mask.y > 0, mask.z > 0, mask.w > 0});
}

} // namespace Engine
