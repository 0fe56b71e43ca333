#include "story/homeward/HomewardActors.h"

#include "engine/picture/Particles.h"
#include "engine/picture/Renderer.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutleryShadowBatch.h"
#include "effects/TableAmbience.h"
#include "minions/MiniFruitController.h"
#include "minions/MiniFruitManager.h"

#include <unordered_set>

namespace Marrowvane {
namespace {

constexpr int LowestOther = -989;  // what lies lower is the covered field
const ShaderId FieldFade("_HomewardFieldFade"), FieldReveal("_HomewardReveal");

bool Within(Vec4 hole, Vec2 at) {
    return Vec2{(at.x - hole.x) / std::max(hole.w, 0.001f), at.y - hole.y}.SqrLength() < hole.z * hole.z;
}

} // namespace

void HomewardActors::Capture() {
    actors.clear();
    minionParts.clear();
    for (CutleryInstance* piece : CutleryInstance::Active) actors.emplace_back(&piece->GetNode());
    if (!MiniFruitManager::Instance) return;
    for (MiniFruitController* minion : MiniFruitManager::Instance->Minions()) {
        Node* node = &minion->GetNode();
        actors.emplace_back(node);
        for (SpriteRenderer* part : node->AllInChildren<SpriteRenderer>(true)) minionParts.push_back({part, part->color, node});
    }
}

// As include/Homeward.glsl does it for the cutlery.
void HomewardActors::Reveal(Vec4 hole, float gone) {
    GlobalShaderValues().SetFloat(FieldFade, gone);
    GlobalShaderValues().SetVector(FieldReveal, hole);
    const float left = std::ceil((1 - gone) * 3 - 0.0001f) / 3;
    for (const Part& part : minionParts) {
        if (!part.renderer) continue;
        const bool hidden = hole.z > 0 && part.minion && !Within(hole, part.minion->Position().XY());
        part.renderer->color = part.color.WithAlpha(hidden ? 0 : part.color.a * left);
    }
}

void HomewardActors::HideOthers(const Node* director, const Node* field) {
    std::unordered_set<const Node*> spared{director, field};
    for (const auto& actor : actors) spared.insert(actor.Get());
    if (const auto* lighting = FindFirst<TableAmbience>()) spared.insert(&lighting->GetNode());  // the field looks the same after it
    const auto isSpared = [&](const Node* node) {
        while (node && !spared.contains(node)) node = node->Parent();
        return node != nullptr;
    };
    others.clear();
    for (Renderer* renderer : FindAll<Renderer>()) {
        if (renderer->forceOff || renderer->Is<ParticleSystem>() || renderer->Order() < LowestOther) continue;
        if (CutleryShadowBatch::IsBatchRenderer(renderer) || isSpared(&renderer->GetNode())) continue;
        renderer->forceOff = true;  // many are switched on and off by their owners meanwhile
        others.emplace_back(renderer);
    }
}

void HomewardActors::ShowOthers() {
    for (const auto& renderer : others)
        if (renderer) renderer->forceOff = false;
    others.clear();
}

void HomewardActors::Restore() {
    Fade(0);
    actors.clear();
    minionParts.clear();
}

void HomewardActors::ResetShaders() {
    GlobalShaderValues().SetFloat(FieldFade, 0);
    GlobalShaderValues().SetVector(FieldReveal, {});
}

} // namespace Marrowvane
