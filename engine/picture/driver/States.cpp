// What decides how something looks, as one number. While that stays, nothing has to be drawn anew.

#include "engine/core/Mix.h"
#include "engine/core/Node.h"
#include "engine/core/Time.h"
#include "engine/picture/CanvasDrawing.h"
#include "engine/picture/driver/ShaderSource.h"
#include "engine/picture/driver/WorldList.h"

#include <functional>

namespace Engine {
namespace {

void AddValues(Mix& mix, const ShaderValues& values) {
    mix.Add(values.Version());
    for (const ShaderValues::Entry& entry : values.Entries())
        if (const Texture* texture = entry.texture) mix.Add(PictureDriver::Changes(*texture));
}

void AddMaterial(Mix& mix, const Material& material) {
    mix.Add(std::uint64_t(Gpu::context));  // a new one has lost what was drawn into textures
    mix.Add(std::uint64_t(material.Id()));
    AddValues(mix, material);
    for (const std::string& keyword : material.Keywords()) mix.Add(std::hash<std::string>()(keyword));
    PictureDriver::AddSeen(mix, material);
}

} // namespace

// A value that all shaders could see changes only those that look at it. What they look at is known once they were drawn.
void PictureDriver::AddSeen(Mix& mix, const Material& material) {
    const Shader* shader = material.shader;
    if (!shader) return;
    const ShaderValues& global = GlobalShaderValues();
    const auto add = [&](ShaderId id) {
        const ShaderValues::Entry* entry = static_cast<const ShaderValues&>(material).Find(id) ? nullptr : global.Find(id);
        if (!entry) return;
        mix.AddFields(entry->vector);
        mix.AddAll(std::span<const Vec4>(entry->vectors));
        if (const Texture* texture = entry->texture) mix.Add(Changes(*texture));
    };
    const std::uint64_t variant = VariantOf(*shader->source, material);
    for (const auto& [key, program] : shader->source->programs) {
        if (key >> 8 != variant >> 8 || !program->handle) continue;
        mix.Add(key);
        for (const Gpu::Program::Value& value : program->values) add(value.id);
        for (const Gpu::Program::Sampler& sampler : program->samplers) add(sampler.id);
        if (program->time >= 0) mix.AddFields(Time::Now());
    }
}

std::uint64_t Picture::StateOf(const Material& material) {
    Mix mix;
    AddMaterial(mix, material);
    return mix.Sum();
}

std::uint64_t StateOf(const CanvasBatch& batch) {
    Mix mix;
    if (batch.texture) mix.Add(PictureDriver::Changes(*batch.texture));
    if (batch.values) AddValues(mix, *batch.values);
    if (batch.material) AddMaterial(mix, *batch.material);
    return mix.Sum();
}

std::uint64_t Gpu::WorldList::State() const {
    Mix mix;
    mix.Add(pictures);
    for (const Look& look : looks) {
        mix.Add(std::uint64_t(look.texture) << 32 | std::uint64_t(look.shape));
        if (look.values) AddValues(mix, *look.values);
        if (look.material) AddMaterial(mix, *look.material);
    }
    for (const Run& run : runs) {
        mix.Add(std::uint64_t(run.look) << 32 | run.first);
        mix.Add(std::uint64_t(run.count) << 1 | std::uint64_t(run.lastLayer));
        const Special* special = run.special < 0 ? nullptr : &specials[std::size_t(run.special)];
        if (!special || special->kind != Kind::Mesh) continue;
        mix.AddFields(special->renderer->GetNode().ToWorld());
        if (special->mesh->drop) mix.Add(special->mesh->version);
        else mix.AddAll(std::span<const Vertex>(special->mesh->vertices));  // some are filled anew in every frame, and look the same
    }
    mix.AddAll(std::span<const ParticleFacts>(facts));
    mix.AddAll(std::span<const Vertex>(vertices));
    return mix.Sum();
}

} // namespace Engine
