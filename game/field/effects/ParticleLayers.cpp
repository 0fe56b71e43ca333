/*
 * Makes particle layers as child nodes and keeps them with their materials, so that one Clear
 * empties them together. The sheet version of Add first calls the picture version, then turns the
 * layer into a flip book whose pace follows the ticks.
 */
#include "effects/ParticleLayers.h"

#include "effects/art/EffectMaterials.h"

#include <numeric>

namespace Marrowvane {

ParticleSystem* ParticleLayers::Add(Node& node, const Look& look, Texture* picture) {
    auto* layer = Node::Create(look.name, &node)->Add<ParticleSystem>();
    layer->SetOrder(look.order);
    layer->capacity = look.capacity;
    layer->gravity = look.gravity;
    layer->drag = look.drag;
    layer->dampening = look.drag > 0 ? 0.05f : 0;
    layer->realTime = true;
    layer->colorOverLife.keys = {{0, {}}, {0.75f, {}}, {1, Color::White().WithAlpha(0)}};
    materials.emplace_back(EffectMaterials::UnlitTransparent(std::string(look.name) + " (Fx)", picture));
    layer->SetMaterial(materials.back());
    layers.push_back(layer);
    return layer;
}

ParticleSystem* ParticleLayers::Add(Node& node, const Look& look, const FxArt::Sheet& sheet, std::span<const int> ticks) {
    ParticleSystem* layer = Add(node, look, sheet.picture);
    layer->columns = sheet.frames;
    layer->rows = sheet.rows;
    layer->frames = ParticleSystem::Frames::OverLife;
    if (int(ticks.size()) != sheet.frames) return layer;
    const float all = float(std::accumulate(ticks.begin(), ticks.end(), 0));
    float passed = 0;
    for (std::size_t i = 0; i <= ticks.size(); ++i) {
        // One key more than there are frames, so the last frame has an end too. Ticks of 2, 1, 1
        // give (0, 0), (0.5, 0.333), (0.75, 0.667) and (1, 0.999); the cap keeps the end below 1,
        // inside the last frame.
        layer->frameOverLife.keys.push_back({passed / all, std::min(float(i) / float(ticks.size()), 0.999f)});
        if (i < ticks.size()) passed += float(ticks[i]);
    }
    return layer;
}

void ParticleLayers::Clear() {
    for (const auto& layer : layers)
        if (layer) layer->Clear();
}

} // namespace Marrowvane
