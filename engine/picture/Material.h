#pragma once
// How something is drawn: a shader and its values.

#include "engine/core/Geometry.h"
#include "engine/core/Object.h"
#include "engine/picture/Texture.h"

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// The name of a shader value as a number: make it once, static const ShaderId wipe("_Wipe");
struct ShaderId {
    ShaderId(std::string_view name);
    ShaderId(const char* name) : ShaderId(std::string_view(name)) {}
    std::string_view Name() const;
    int index;
    bool operator==(const ShaderId&) const = default;
};

// Named values: of a material, of one renderer, or of everything.
class ShaderValues {
public:
    void SetFloat(ShaderId id, float value) { SetVector(id, {value, 0, 0, 0}); }
    void SetInt(ShaderId id, int value) { SetFloat(id, float(value)); }
    void SetVector(ShaderId id, Vec4 value);
    void SetColor(ShaderId id, Color value) { SetVector(id, {value.r, value.g, value.b, value.a}); }
    void SetTexture(ShaderId id, Texture* value);
    void SetVectors(ShaderId id, std::span<const Vec4> values);
    // What was never set reads as 0 and none.
    float GetFloat(ShaderId id) const { return GetVector(id).x; }
    int GetInt(ShaderId id) const { return int(GetFloat(id)); }
    Color GetColor(ShaderId id) const { const Vec4 v = GetVector(id); return {v.x, v.y, v.z, v.w}; }
    Vec4 GetVector(ShaderId id) const;
    Texture* GetTexture(ShaderId id) const;
    std::span<const Vec4> GetVectors(ShaderId id) const;
    bool Has(ShaderId id) const;
    void Clear();

    struct Entry { ShaderId id; Vec4 vector; Ref<Texture> texture; std::vector<Vec4> vectors; };
    std::span<const Entry> Entries() const { return entries; }
    std::uint32_t Version() const { return version; }

private:
    const Entry* Find(ShaderId id) const;
    Entry& Slot(ShaderId id);
    std::vector<Entry> entries;  // by id
    std::uint32_t version = 0;   // no two contents of this run share one
    friend struct PictureDriver;
};

// The values that every shader sees unless its material has its own.
ShaderValues& GlobalShaderValues();

// A program for the driver, one file under assets/shaders; how it is written stands in the README there. Found by a name
// in its first line or by its path (driver/ShaderFiles.cpp).
class Shader final : public Object {
public:
    static constexpr std::string_view AssetType = "shader";
    static Shader* Find(std::string_view name);  // none and one log line when missing
    bool Supported();
    bool Declares(ShaderId value) const;
    struct Source;
    const Source& Text() const { return *source; }
private:
    friend struct PictureDriver;
    Shader();
    ~Shader() override;
    std::unique_ptr<Source> source;
};

class Material final : public Object, public ShaderValues {
public:
    static constexpr std::string_view AssetType = "material";  // a small JSON with shader, values, keywords; or a shader of this name

    static Material* Create(Shader* shader);
    static Material* Create(std::string_view shaderName);  // none when the shader is missing
    Material* Copy() const;
    // The plain one for sprites and meshes, and the plain one of the canvas (driver/ShaderFiles.cpp). Never destroyed.
    static Material* DefaultSprite();
    static Material* DefaultCanvas();

    bool Has(ShaderId value) const;  // set, or known to the shader
    void SetKeyword(std::string_view keyword, bool on);
    bool HasKeyword(std::string_view keyword) const;
    std::span<const std::string> Keywords() const { return keywords; }
    int queue = 3000;

private:
    Material() = default;
    ~Material() override = default;
    Ref<Shader> shader;
    std::vector<std::string> keywords;  // sorted
    friend struct PictureDriver;
};

} // namespace Engine
