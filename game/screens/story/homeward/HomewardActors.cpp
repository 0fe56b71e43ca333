/*
 * Fades what stands on the field through two global shader values, how far it is gone and the hole
 * in which it shows, and switches other renderers off meanwhile. WarmUp makes the material that
 * Capture puts on the minion fruits, and HideOthers spares what Capture collected, so they are
 * called in that order. ShowOthers and Restore each undo their own part.
 */
#include "story/homeward/HomewardActors.h"

#include "engine/picture/Drawing.h"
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

} // namespace

// So that the game doesn't stutter when they begin to fade.
void HomewardActors::WarmUp() {
    fading = Material::Create("Marrowvane/SpriteHomeward");
    if (fading) Picture::WarmUp(*fading);
}

void HomewardActors::Capture() {
    actors.clear();
    minionParts.clear();
    for (CutleryInstance* piece : CutleryInstance::Active) actors.emplace_back(&piece->GetNode());
    if (!MiniFruitManager::Instance) return;
    for (MiniFruitController* minion : MiniFruitManager::Instance->Minions()) {
        Node* node = &minion->GetNode();
        actors.emplace_back(node);
        for (SpriteRenderer* part : node->AllInChildren<SpriteRenderer>(true)) {
            // Only parts in the default material are changed, so Restore can reset them with a
            // null one and needn't remember what each wore.
            if (part->GetMaterial() != Material::DefaultSprite()) continue;  // shadows fade as cutlery does
            part->SetMaterial(fading);
            minionParts.emplace_back(part);
        }
    }
}

void HomewardActors::Reveal(Vec4 hole, float gone) {
    GlobalShaderValues().SetFloat(FieldFade, gone);
    GlobalShaderValues().SetVector(FieldReveal, hole);
}

void HomewardActors::HideOthers(const Node* director, const Node* field) {
    std::unordered_set<const Node*> spared{director, field};
    for (const auto& actor : actors) spared.insert(actor.Get());
    if (const auto* lighting = FindFirst<TableAmbience>()) spared.insert(&lighting->GetNode());  // the field looks the same after it
    // Climbs through the parents, so whatever hangs below a spared node is spared as well.
    const auto isSpared = [&](const Node* node) {
        while (node && !spared.contains(node)) node = node->Parent();
        return node != nullptr;
    };
    // ShowOthers belongs between two calls: this forgets the first list, and what is still off
    // isn't listed again.
    others.clear();
    for (Renderer* renderer : FindAll<Renderer>()) {
        // What someone else has forced off is left out, or ShowOthers would switch it on.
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
    // The shader values are global and stay until they are set again, so they are cleared along
    // with the materials.
    Fade(0);
    for (const auto& part : minionParts)
        if (part) part->SetMaterial(nullptr);
    actors.clear();
    minionParts.clear();
}

void HomewardActors::ResetShaders() {
    GlobalShaderValues().SetFloat(FieldFade, 0);
    GlobalShaderValues().SetVector(FieldReveal, {});
}

} // namespace Marrowvane
