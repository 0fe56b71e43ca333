// Finds the shaders under assets/shaders and reads what their files declare.

#include "engine/picture/driver/ShaderSource.h"

#include "engine/core/Assets.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <cstdlib>
#include <map>

namespace Engine {
namespace {

constexpr std::string_view PlainName = "Sprites/Default", PlainCanvasName = "UI/Default";
// Stands in when a shader's file can't be read, and for the two plain names when there is none, so
// that sprites and canvases can be drawn without assets.
constexpr std::string_view PlainText = "vec4 Fragment() { return texture(_MainTex, uv) * color; }\n";

// The words of a line, without punctuation.
std::vector<std::string_view> Words(std::string_view line) {
    // The words are views into `line` and must not outlive its text. "uniform vec4 _List[8]" gives
    // "uniform", "vec4", "_List" and "8".
    std::vector<std::string_view> words;
    constexpr std::string_view between = " \t,;()[]!|&";
    for (std::size_t at = 0; (at = line.find_first_not_of(between, at)) != std::string_view::npos;) {
        // At the last word nothing is found and `end` becomes the length of the line.
        const std::size_t end = std::min(line.find_first_of(between, at), line.size());
        words.push_back(line.substr(at, end - at));
        at = end;
    }
    return words;
}

// Judges by the first character alone, which is enough to tell numbers from the names of
// properties.
bool IsNumber(std::string_view word) { return !word.empty() && (std::isdigit(static_cast<unsigned char>(word[0])) || word[0] == '-' || word[0] == '.'); }

// Sorts the lines of a shader into its two stages and notes what they declare on the way. A file
// that names no section is all fragment stage. The section is kept across includes, so one that an
// included file begins goes on in the file that included it.
class Reader {
public:
    explicit Reader(Shader::Source& source) : source(source) {}

    // `number` is the file's index in source.files, by which Readable finds its name again.
    void Read(const std::string& file, std::string_view text, int depth = 0) {
        const int number = int(source.files.size());
        source.files.push_back(file);
        Both(fmt::format("#line 1 {}\n", number));
        int line = 0;
        for (std::string_view rest = text; !rest.empty();) {
            ++line;
            const std::size_t end = rest.find('\n');
            const std::string_view whole = rest.substr(0, end), trimmed = Text::Trim(whole);
            rest = end == std::string_view::npos ? std::string_view{} : rest.substr(end + 1);
            // The depth ends a file that includes itself; beyond it the line is passed on like any
            // other.
            if (trimmed.starts_with("#include") && depth < 8) {
                Include(trimmed, depth);
                // The included text has set its own file and line, so both are set back for the
                // line after the #include.
                Both(fmt::format("#line {} {}\n", line + 1, number));
                continue;
            }
            // Comes before the line is stored, so that the line which begins a section already
            // belongs to it.
            if (trimmed.starts_with("//!")) Directive(Words(trimmed.substr(3)));
            if (trimmed.starts_with("uniform ")) Uniform(trimmed);
            if (trimmed.starts_with("#if") || trimmed.starts_with("#elif")) Condition(trimmed);
            // The text goes to the stages of its section, but the line break to both, so that
            // lines keep their numbers in either stage.
            if (section != Section::Fragment) source.vertex += whole;
            if (section != Section::Vertex) source.fragment += whole;
            Both("\n");
        }
    }

private:
    enum class Section { Shared, Vertex, Fragment } section = Section::Fragment;
    Shader::Source& source;

    void Both(std::string_view text) { source.vertex += text; source.fragment += text; }

    void Include(std::string_view line, int depth) {
        // Equal when there are no quotes, or just one: nothing is included then.
        const std::size_t from = line.find('"'), to = line.rfind('"');
        if (from == to) return;
        const std::string file = fmt::format("{}/shaders/include/{}", Assets::Root(), line.substr(from + 1, to - from - 1));
        std::string text;
        if (auto result = Files::Read(file, text); !result) return Log::Error("[Shader] {}: {}", source.files.back(), result.error);
        Read(file, text, depth + 1);
    }

    static Shader::Source::Factor Factor(std::string_view word) {
        // A number is fixed here; any other word names a property that SetBlending looks up at
        // every draw.
        if (IsNumber(word)) return {std::atoi(std::string(word).c_str()), {}};
        return {0, ShaderId(word)};
    }

    // "blend 5 10", "blend _SrcBlend _DstBlend", "blend subtract", "channels _Mask", each also after "pass 1";
    // "choose _Style 19 _ST"; "vertex", "fragment", "shared".
    void Directive(std::vector<std::string_view> words) {
        std::size_t pass = 0;
        // "pass 1 blend 5 10" loses its first two words and then acts on pass 1. A number that is
        // too high means the last pass.
        if (words.size() > 2 && words[0] == "pass") {
            pass = std::min(std::size_t(std::atoi(std::string(words[1]).c_str())), source.passes.size() - 1);
            words.erase(words.begin(), words.begin() + 2);
        }
        if (words.empty()) return;
        Shader::Source::Pass& blending = source.passes[pass];
        // `ownVertex` makes Beginning define OWN_VERTEX, in both stages.
        if (words[0] == "vertex") section = Section::Vertex, source.ownVertex = true;
        else if (words[0] == "fragment") section = Section::Fragment;
        else if (words[0] == "shared") section = Section::Shared;
        else if (words[0] == "blend" && words.size() == 2 && words[1] == "subtract") {
            blending.subtract = true;
            blending.source.number = blending.destination.number = 1;
        } else if (words[0] == "blend" && words.size() == 3) blending.source = Factor(words[1]), blending.destination = Factor(words[2]);
        else if (words[0] == "channels" && words.size() == 2) blending.channels = ShaderId(words[1]);
        else if (words[0] == "choose" && words.size() >= 3) {
            source.choice = ShaderId(words[1]);
            source.choices = std::atoi(std::string(words[2]).c_str());
            if (words.size() > 3) source.choiceKeyword = words[3];
        } else Log::Error("[Shader] {}: '{}' says nothing", source.files.back(), words[0]);
    }

    // uniform vec4 _Tint;  // = 1, 0.5, 0, 1
    void Uniform(std::string_view line) {
        const std::size_t end = line.find(';');
        const std::vector<std::string_view> words = Words(line.substr(0, end));
        // Goes from the back so that the size of an array is passed over: in "_List[8]" the "8" is
        // skipped and "_List" is taken. One name is noted for each line.
        for (std::size_t i = words.size(); i-- > 1;)
            if (words[i][0] == '_') { source.declared.emplace_back(words[i]); break; }
        const std::size_t value = line.find("// =");
        if (value == std::string_view::npos || source.declared.empty()) return;
        // Numbers that aren't given stay 0: "// = 1" means 1, 0, 0, 0. More than four are ignored.
        float numbers[4] = {};
        int count = 0;
        for (std::string_view word : Words(line.substr(value + 4)))
            if (count < 4 && IsNumber(word)) numbers[count++] = std::strtof(std::string(word).c_str(), nullptr);
        source.defaults.push_back({source.declared.back(), {numbers[0], numbers[1], numbers[2], numbers[3]}});
    }

    void Condition(std::string_view line) {
        // Words that begin with an underscore become keywords, also those after #ifdef and
        // #ifndef. Their order of appearance decides their bits in VariantOf, which has room for
        // 32; further ones are never defined.
        for (std::string_view word : Words(line))
            if (word[0] == '_' && std::ranges::find(source.keywords, word) == source.keywords.end() && source.keywords.size() < 32)
                source.keywords.emplace_back(word);
    }
};

// The shaders by each of their names.
struct Library {
    std::map<std::string, std::string, std::less<>> files;
    // Holds each shader under the name it was asked for. Two names of one file give two shaders,
    // each with its own programs.
    std::map<std::string, Ref<Shader>, std::less<>> shaders;
    bool read = false;

    // The names of a shader stand in its first line.
    void Read() {
        read = true;
        for (const std::string& name : Assets::List("shaders", ".glsl")) {
            const std::string file = fmt::format("{}/shaders/{}.glsl", Assets::Root(), name);
            std::string text;
            // A file whose first line isn't a comment is left out altogether, also under its path.
            if (!Files::Read(file, text) || !text.starts_with("// ")) continue;
            // A file that begins with "// Sprites/Glow, UI/Glow" is found under its path and under
            // both names. If two files claim the same name, the later one in the list gets it.
            files["shaders/" + name] = file;
            for (std::string_view alias : Text::Split(std::string_view(text).substr(3, text.find('\n') - 3), ','))
                files[std::string(Text::Trim(alias))] = file;
        }
    }
};
Library library;

} // namespace

// Only reads and sorts the text; programs are compiled when FindProgram first needs them. The
// shader is new and held by nobody yet: FindShader puts it into the library's Ref.
Shader* PictureDriver::MakeShader(std::string name, std::string file, std::string text) {
    auto* shader = new Shader;
    shader->name = std::move(name);
    shader->source = std::make_unique<Shader::Source>();
    Reader(*shader->source).Read(file, text);
    return shader;
}

Shader* PictureDriver::FindShader(std::string_view name) {
    if (!library.read) library.Read();
    // An entry whose Ref has become empty counts as unknown, and the shader is made anew.
    if (const auto known = library.shaders.find(name); known != library.shaders.end() && known->second) return known->second;
    const auto file = library.files.find(name);
    const bool always = name == PlainName || name == PlainCanvasName;
    if (file == library.files.end() && !always) return nullptr;
    std::string text;
    // The order matters: without an entry there is no path to read.
    if (file == library.files.end() || !Files::Read(file->second, text)) text = PlainText;
    Shader* shader = MakeShader(std::string(name), file == library.files.end() ? "" : file->second, std::move(text));
    library.shaders[std::string(name)] = shader;
    return shader;
}

// Unlike PictureDriver::FindShader, it reports a missing name; the result is null all the same.
Shader* Shader::Find(std::string_view name) {
    Shader* shader = PictureDriver::FindShader(name);
    if (!shader) Log::Error("[Shader] there is no '{}'", name);
    return shader;
}

// Made at the first call and held from then on. The plain name always yields a shader, from its
// file or from PlainText, so Create is never given null.
Material* Material::DefaultSprite() {
    static Ref<Material> material;
    if (!material) material = Create(PictureDriver::FindShader(PlainName));
    return material;
}

Material* Material::DefaultCanvas() {
    static Ref<Material> material;
    if (!material) material = Create(PictureDriver::FindShader(PlainCanvasName));
    return material;
}

} // namespace Engine
