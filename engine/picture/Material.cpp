/*
 * Numbers the names of shader values, stores values under these numbers, and makes materials out
 * of shaders. A name gets its number at first use, from a table shared by the whole program.
 * ShaderValues keeps its entries sorted by number, so Find and Slot can search by halves; changes
 * go through Slot, which also renews the version. A new material starts with its shader's
 * defaults, and later settings replace them.
 */
#include "engine/picture/Material.h"

#include "engine/core/Assets.h"
#include "engine/core/Log.h"
#include "engine/picture/driver/ShaderSource.h"

#include <algorithm>
#include <map>

namespace Engine {
namespace {

struct Names {
    std::map<std::string, int, std::less<>> numbers;
    // These view the keys of the map. They stay valid because a map doesn't move its nodes and
    // nothing is erased from this one.
    std::vector<std::string_view> names;
};
Names& AllNames() {
    static Names names;
    return names;
}

} // namespace

ShaderId::ShaderId(std::string_view name) {
    Names& all = AllNames();
    // The next number is the count of names so far: the first name gets 0, the second 1, and a
    // known one keeps its own. Each call builds a string and searches the map, which is why an id
    // is best kept in a static.
    const auto [at, added] = all.numbers.try_emplace(std::string(name), int(all.names.size()));
    if (added) all.names.push_back(at->first);
    index = at->second;
}
std::string_view ShaderId::Name() const { return AllNames().names[std::size_t(index)]; }

// --- Values ---

const ShaderValues::Entry* ShaderValues::Find(ShaderId id) const {
    const auto at = std::lower_bound(entries.begin(), entries.end(), id, [](const Entry& e, ShaderId i) { return e.id.index < i.index; });
    return at != entries.end() && at->id == id ? &*at : nullptr;
}

ShaderValues::Entry& ShaderValues::Slot(ShaderId id) {
    static std::uint32_t last = 0;
    // The counter is shared by all tables, so changes to two of them don't end up with the same
    // version. 0 is skipped when it wraps around, as it stands for a table that is empty.
    version = ++last ? last : ++last;
    const auto at = std::lower_bound(entries.begin(), entries.end(), id, [](const Entry& e, ShaderId i) { return e.id.index < i.index; });
    // Inserting at the place found keeps the order. The reference holds until the next insertion
    // or Clear.
    return at != entries.end() && at->id == id ? *at : *entries.insert(at, Entry{id, {}, {}, {}});
}

void ShaderValues::SetVector(ShaderId id, Vec4 value) {
    const Entry* present = Find(id);
    // An equal value keeps the version. A missing entry is made even for a value of zero, because
    // Has tells unset from zero.
    if (!present || !(present->vector == value)) Slot(id).vector = value;
}
void ShaderValues::SetTexture(ShaderId id, Texture* value) {
    const Entry* present = Find(id);
    if (!present || present->texture != Ref<Texture>(value)) Slot(id).texture = value;
}
// Not compared with what is there, so the version changes even when the values are the same.
void ShaderValues::SetVectors(ShaderId id, std::span<const Vec4> values) { Slot(id).vectors.assign(values.begin(), values.end()); }

Vec4 ShaderValues::GetVector(ShaderId id) const {
    const Entry* entry = Find(id);
    return entry ? entry->vector : Vec4{};
}
Texture* ShaderValues::GetTexture(ShaderId id) const {
    const Entry* entry = Find(id);
    return entry ? entry->texture.Get() : nullptr;
}
std::span<const Vec4> ShaderValues::GetVectors(ShaderId id) const {
    const Entry* entry = Find(id);
    return entry ? std::span<const Vec4>(entry->vectors) : std::span<const Vec4>();
}
bool ShaderValues::Has(ShaderId id) const { return Find(id) != nullptr; }
void ShaderValues::Clear() {
    entries.clear();
    version = 0;
}

ShaderValues& GlobalShaderValues() {
    static ShaderValues values;
    return values;
}

// --- Shaders ---

Shader::Shader() = default;
Shader::~Shader() = default;

bool Shader::Supported() { return PictureDriver::Supported(*this); }
bool Shader::Declares(ShaderId value) const {
    // Counts as declared by every shader, whether its source lists it or not.
    static const ShaderId mainTexture("_MainTex");
    return value == mainTexture || std::ranges::find(source->declared, value) != source->declared.end();
}

// --- Materials ---

Material* Material::Create(Shader* shader) { return shader ? PictureDriver::MakeMaterial(shader) : nullptr; }
Material* Material::Create(std::string_view shaderName) { return Create(Shader::Find(shaderName)); }

Material* PictureDriver::MakeMaterial(Shader* shader) {
    auto* material = new Material;
    material->name = shader->name;
    material->shader = shader;
    for (const auto& value : shader->source->defaults) material->SetVector(value.id, value.value);
    return material;
}

Material* Material::Copy() const {
    auto* copy = new Material;
    copy->name = name;
    // Copies the values together with their version. Both materials share that number until one is
    // changed, which is sound since their contents are equal.
    static_cast<ShaderValues&>(*copy) = *this;
    copy->shader = shader;
    copy->keywords = keywords;
    copy->queue = queue;
    return copy;
}

bool Material::Has(ShaderId value) const { return ShaderValues::Has(value) || (shader && shader->Declares(value)); }

void Material::SetKeyword(std::string_view keyword, bool on) {
    // One search serves both cases: it finds where to insert as well as what to erase. The list
    // stays sorted and without duplicates, and HasKeyword's binary search depends on that order.
    const auto at = std::ranges::lower_bound(keywords, keyword);
    const bool present = at != keywords.end() && *at == keyword;
    if (on && !present) keywords.emplace(at, keyword);
    if (!on && present) keywords.erase(at);
}
bool Material::HasKeyword(std::string_view keyword) const { return std::ranges::binary_search(keywords, keyword); }

} // namespace Engine
