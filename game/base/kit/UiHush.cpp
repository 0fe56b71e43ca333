#include "kit/UiHush.h"

#include "engine/canvas/Canvas.h"
#include "engine/core/Assets.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"

namespace Marrowvane {

namespace {

const char* const DitherMaterial = "Materials/UIDitherFade";
Ref<Material> hushMaterial;
std::vector<Ref<Graphic>> hushed;

// Those that still stand and wear this material get their default one back.
void GiveBack(std::vector<Ref<Graphic>>& graphics, Material* worn) {
    for (const auto& graphic : graphics)
        if (graphic && graphic->GetMaterial() == worn) graphic->SetMaterial(nullptr);
    graphics.clear();
}

} // namespace

bool UiHush::Is(Material* material) { return material && material == hushMaterial.Get(); }

void UiHush::Apply(std::span<Node* const> roots, Node* except) {
    if (!hushMaterial) {
        auto* asset = Assets::Load<Material>(DitherMaterial);
        if (!asset) return;
        hushMaterial = asset->Copy();
        hushMaterial->name = "UIHush";
        hushMaterial->SetFloat("_Fade", 0);
    }
    for (Node* root : roots) {
        if (!root) continue;
        for (Graphic* graphic : root->AllInChildren<Graphic>(true)) {
            if (graphic->HasOwnMaterial() || (except && graphic->GetNode().IsUnder(except))) continue;
            graphic->SetMaterial(hushMaterial);
            hushed.push_back(graphic);
        }
    }
}

void UiHush::Set(float hush) {
    static const ShaderId id("_HomewardHushUi");
    GlobalShaderValues().SetFloat(id, Clamp01(hush));
}

bool UiHush::Worn() { return !hushed.empty(); }

void UiHush::Clear() {
    GiveBack(hushed, hushMaterial);
    Set(0);
}

DitherDissolve* DitherDissolve::Run(Node* root, float seconds, std::function<void()> done) {
    if (!root) {
        if (done) done();
        return nullptr;
    }
    auto* dissolve = root->GetOrAdd<DitherDissolve>();
    if (!dissolve->gone) dissolve->Begin(seconds, std::move(done));
    else if (done) done();
    return dissolve;
}

Owned<Material> DitherDissolve::HalfGone(const char* name) {
    Owned<Material> half;
    if (auto* asset = Assets::Load<Material>(DitherMaterial)) {
        half = asset->Copy();
        half->name = name;
        half->SetFloat("_Fade", 0.5f);
        if (UiScale::Active()) half->SetFloat("_Texel", float(UiScale::N()));
    }
    return half;
}

void DitherDissolve::HideNow(Node* root) {
    if (root) root->GetOrAdd<DitherDissolve>()->Finish(false);
}

void DitherDissolve::Begin(float duration, std::function<void()> callback) {
    done = std::move(callback);
    gone = true;
    seconds = std::max(duration, 0.05f);
    start = Time::Real();
    auto* asset = Assets::Load<Material>(DitherMaterial);
    if (!asset) return Finish(true);
    mat = asset->Copy();
    mat->name = "UIDitherFade (" + GetNode().name + ")";
    mat->SetFloat("_Fade", 0);
    if (UiScale::Active()) mat->SetFloat("_Texel", float(TexelPx()));
    touched.clear();
    for (Graphic* graphic : GetNode().AllInChildren<Graphic>(true)) {
        if (graphic->HasOwnMaterial() && !UiHush::Is(graphic->GetMaterial())) continue;
        graphic->SetMaterial(mat);
        touched.push_back(graphic);
    }
    running = true;
}

void DitherDissolve::Update() {
    if (!running) return;
    const float t = UiMotion::Off() ? 1 : float((Time::Real() - start) / double(seconds));
    // Slightly past the end, so that the last cells go too.
    mat->SetFloat("_Fade", Clamp01(t) * 1.02f);
    if (t >= 1) Finish(true);
}

void DitherDissolve::Finish(bool call) {
    running = false;
    gone = true;
    auto* group = GetNode().GetOrAdd<CanvasGroup>();
    group->SetAlpha(0);
    group->blocksPointers = group->interactable = false;
    GiveBack(touched, mat);
    mat.Reset();
    const auto callback = std::exchange(done, {});
    if (call && callback) callback();
}

int DitherDissolve::TexelPx() const {
    Canvas* canvas = GetNode().GetCanvas();
    return canvas ? std::max(1, RoundToInt(canvas->Root()->ScaleFactor() * 3)) : UiScale::N();
}

} // namespace Marrowvane
