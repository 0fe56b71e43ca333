// How textures, sprites, shaders and materials are loaded by their path.

#include "engine/core/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/Records.h"
#include "engine/core/Unloading.h"
#include "engine/picture/Png.h"
#include "engine/picture/driver/PictureDriver.h"

#include <map>

namespace Engine {
namespace {

// What a sprite has of its own, in the table beside its picture. By default it is the whole picture.
struct SpriteRow {
    std::string name, file;
    std::vector<float> rect, pivot{0.5f, 0.5f}, border;  // x y width height; a share each way; left bottom right top
    float ppu = 100;
    void Fields(auto& f) { f("name", name); f("file", file); f("rect", rect); f("pivot", pivot); f("border", border); f("ppu", ppu); }
};
struct SpriteTable {
    std::vector<SpriteRow> sprites;
    void Fields(auto& f) { f("sprites", sprites); }
};

// What LoadTexture made, so that ReleaseLoaded can find it again. References that have become
// empty stay in here until then.
std::vector<Ref<Texture>> fromFiles;

Object* LoadTexture(const std::string& path) {
    const std::string file = Assets::Find(path, {".png"});
    // A missing file gives none without a log line; one that can't be read as a PNG is logged
    // below.
    if (file.empty()) return nullptr;
    int width = 0, height = 0;
    std::vector<Color32> pixels;
    if (const std::string error = Png::Read(file, width, height, pixels); !error.empty()) {
        Log::Error("[Picture] {}: {}", path, error);
        return nullptr;
    }
    Texture* texture = Texture::Create(width, height);
    texture->UploadBottomFirst(pixels);
    fromFiles.push_back(texture);
    return texture;
}

Object* LoadSprite(const std::string& path) {
    static std::map<std::string, SpriteTable> tables;  // by folder
    const std::size_t slash = path.rfind('/');
    // "Art/UI/Button" splits into "Art/UI/" and "Button". The folder keeps its slash, so that
    // "sprites" and the picture's name can simply be appended; a path without a slash has an empty
    // folder.
    const std::string folder = slash == path.npos ? "" : path.substr(0, slash + 1), name = path.substr(folder.size());
    const auto [table, fresh] = tables.try_emplace(folder);
    // A folder's table is asked for once, even if that fails, and kept for the whole run. Later
    // changes to it are not seen.
    if (fresh) Assets::LoadRecord(folder + "sprites", table->second);

    SpriteRow row;
    // Without a matching row the defaults stay, and the picture is looked for under the sprite's
    // own name. If several rows bear the name, the last one wins.
    for (const SpriteRow& each : table->second.sprites)
        if (each.name == name) row = each;
    Texture* texture = Assets::Load<Texture>(folder + (row.file.empty() ? name : row.file));
    if (!texture) return nullptr;
    // Lists may be short, as what is missing is filled in place by place. An empty rect on a
    // texture of 64 by 32 becomes 0 0 64 32, and a pivot list with just a 0 becomes 0 and 0.5.
    const auto number = [](const std::vector<float>& list, std::size_t at, float otherwise) { return at < list.size() ? list[at] : otherwise; };
    const Rect rect{number(row.rect, 0, 0), number(row.rect, 1, 0), number(row.rect, 2, float(texture->Width())),
                    number(row.rect, 3, float(texture->Height()))};
    const Vec4 border{number(row.border, 0, 0), number(row.border, 1, 0), number(row.border, 2, 0), number(row.border, 3, 0)};
    Sprite* sprite = Sprite::Create(texture, rect, {number(row.pivot, 0, 0.5f), number(row.pivot, 1, 0.5f)}, row.ppu, border);
    sprite->name = name;
    return sprite;
}

Object* LoadShader(const std::string& path) { return PictureDriver::FindShader(path); }

// {"shader": "Marrowvane/Name", "keywords": ["_SOFT"], "values": {"_Texel": 3, "_Tint": [1, 0.5, 0, 1], "_Noise": "Art/Noise"}}
void ReadValue(Material& material, std::string_view name, Json::Value value) {
    double number = 0;
    std::string text;
    if (value.IsArray()) {
        // Entries that are missing or aren't numbers stay 0, and those after the fourth are
        // ignored: [1, 0.5] is set as 1, 0.5, 0, 0.
        float numbers[4] = {};
        for (int i = 0; i < std::min(value.Size(), 4); ++i)
            if (value.At(i).Get(number)) numbers[i] = float(number);
        material.SetVector(name, {numbers[0], numbers[1], numbers[2], numbers[3]});
    } else if (value.Get(number)) {
        material.SetFloat(name, float(number));
    } else if (value.Get(text)) {
        // A text is the path of a texture, loaded here along with the material. A value that is
        // neither list, number nor text sets nothing.
        material.SetTexture(name, Assets::Load<Texture>(text));
    }
}

Object* LoadMaterial(const std::string& path) {
    // A shader may bear the material's name itself; then its own values are all it needs.
    const std::string file = Assets::Find(path, {".json"});
    // Create passes a missing shader on as none, so a path with neither file nor shader loads as
    // none.
    if (file.empty()) return Material::Create(PictureDriver::FindShader(path));
    Json json;
    std::string error, shader;
    if (!json.Parse(Assets::LoadText(path).value_or(""), error)) {
        Log::Error("[Picture] {}: {}", path, error);
        return nullptr;
    }
    json.Root().Find("shader").Get(shader);
    Material* material = Material::Create(shader);
    if (!material) return nullptr;
    const Json::Value keywords = json.Root().Find("keywords"), values = json.Root().Find("values");
    std::string keyword;
    // An absent list is skipped. The order in the file doesn't matter, since SetKeyword sorts and
    // drops repeated ones.
    for (int i = 0; keywords && i < keywords.Size(); ++i)
        if (keywords.At(i).Get(keyword)) material->SetKeyword(keyword, true);
    // This must follow Create, which has already set the shader's defaults: the file's values
    // replace those of the same name, and the other defaults stay.
    for (int i = 0; values && i < values.Size(); ++i) ReadValue(*material, values.Key(i), values.At(i));
    return material;
}

} // namespace

// The driver's copies go. Those that are still seen are sent again with the next frame.
void PictureDriver::ReleaseLoaded() {
    // The empty references go first, because the loop below looks into each texture that is left.
    std::erase_if(fromFiles, [](const Ref<Texture>& texture) { return !texture; });
    for (const Ref<Texture>& texture : fromFiles)
        if (!texture->pixels.empty()) Release(*texture);
}

void PictureDriver::RegisterAssets() {
    // Sprites and materials get their textures through Assets as well, so the texture loader has
    // to be there before either of them is loaded.
    Assets::OnUnload.Add(ReleaseLoaded);
    Assets::RegisterLoader(Texture::AssetType, LoadTexture);
    Assets::RegisterLoader(Sprite::AssetType, LoadSprite);
    Assets::RegisterLoader(Shader::AssetType, LoadShader);
    Assets::RegisterLoader(Material::AssetType, LoadMaterial);
}

} // namespace Engine
