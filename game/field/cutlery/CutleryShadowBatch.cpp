/*
 * Gathers the shadows of the pieces into one mesh and switches between that and their own
 * renderers. Register takes in shadows that share one look; Apply decides from hostReady, wanted
 * and the suspend count who draws, and sets forceOff on the shadows to match. Before a camera's
 * frame, BeforeDrawing has Fill rebuild the mesh from the registered shadows. The state is static,
 * so shadows can register before the component exists, and they draw themselves until it is
 * enabled.
 */
#include "cutlery/CutleryShadowBatch.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutleryShadow.h"
#include "kit/FruitGrid.h"
#include "platform/DevArgs.h"
#include "platform/Platform.h"

namespace Marrowvane {
namespace {

std::vector<Ref<SpriteRenderer>> shadows;
bool wanted = true, hostReady = false, drawing = false;
int suspended = 0, lastQuads = 0;
int sharedLayer = -1;  // of the nodes; −1 before the first shadow

bool LooksLikeTheOthers(const SpriteRenderer& shadow) {
    // One mesh has one material, texture and sorting order, so a shadow that differs in any of
    // them can't join. The first one accepted also fixes the layer.
    return CutleryShadow::LookQuad() && shadow.GetSprite() == CutleryShadow::LookQuad() && shadow.GetMaterial() == CutleryShadow::LookMaterial()
        && shadow.drawMode == SpriteRenderer::DrawMode::Simple && !shadow.flipX && !shadow.flipY
        && shadow.Order() == CutleryInstance::ShadowSortingOrder && (sharedLayer < 0 || shadow.GetNode().layer == sharedLayer);
}

// Order doesn't matter: the last one takes the free place.
void DropDestroyed() {
    // Walking backwards, the element moved into the gap has already been checked.
    for (std::size_t i = shadows.size(); i-- > 0;)
        if (!shadows[i]) {
            shadows[i] = shadows.back();
            shadows.pop_back();
        }
}

} // namespace

bool CutleryShadowBatch::Register(SpriteRenderer* shadow) {
    if (!shadow || !LooksLikeTheOthers(*shadow)) return false;
    sharedLayer = shadow->GetNode().layer;
    shadows.push_back(shadow);
    // A shadow that joins while the batch draws must go dark at once, or it would be drawn twice.
    shadow->forceOff = drawing;
    return true;
}

void CutleryShadowBatch::Suspend() { ++suspended, Apply(); }
// Calls nest: after two of Suspend, the first Resume changes nothing. A surplus Resume stops at
// zero.
void CutleryShadowBatch::Resume() { suspended = std::max(0, suspended - 1), Apply(); }
bool CutleryShadowBatch::Drawing() { return drawing; }
int CutleryShadowBatch::LastQuadCount() { return lastQuads; }
int CutleryShadowBatch::RegisteredCount() { return int(shadows.size()); }
bool CutleryShadowBatch::IsBatchRenderer(const Renderer* other) { return other && Instance && other == Instance->renderer.Get(); }

// Either the batch draws the shadows, or each one draws itself.
void CutleryShadowBatch::Apply() {
    const bool draw = hostReady && wanted && suspended == 0;
    if (draw != drawing) {
        drawing = draw;
        // The loop below follows every reference, so destroyed shadows must be gone first.
        DropDestroyed();
        for (const auto& shadow : shadows) shadow->forceOff = drawing;
    }
    // Apply only ever turns the batch's renderer off. BeforeDrawing turns it on, once the mesh
    // holds this frame's quads.
    if (!draw && Instance && Instance->renderer) Instance->renderer->forceOff = true;
}

void CutleryShadowBatch::Created() {
    // A second batch destroys its own node; the other callbacks then do nothing, as Instance isn't
    // this one.
    if (Instance) return Destroy(&GetNode());
    Instance = this;
    Node& node = GetNode();
    node.name = "[Auto] CutleryShadowBatch";
    node.SetParent(nullptr);
    node.SetLocalPosition({});
    node.SetLocalAngle(0);
    node.SetLocalScale(1);
    mesh = Mesh::Create();
    mesh->name = "CutleryShadowBatch";
    renderer = node.Add<MeshRenderer>();
    renderer->forceOff = true;
    renderer->mesh = mesh.Get();
    renderer->SetMaterial(CutleryShadow::LookMaterial());
    renderer->SetOrder(CutleryInstance::ShadowSortingOrder);
    if (const Sprite* quad = CutleryShadow::LookQuad()) renderer->Values().SetTexture("_MainTex", quad->GetTexture());
    wanted = StartsOn(Platform::IsMobile(), DevArgs::Has(EnableFlag), DevArgs::Has(DisableFlag));
}

void CutleryShadowBatch::Enabled() {
    if (Instance.Get() != this) return;
    Camera::OnBeginFrame.Remove(this, &CutleryShadowBatch::BeforeDrawing);
    Camera::OnBeginFrame.Add(this, &CutleryShadowBatch::BeforeDrawing);
    // After a failure this stays false, so enabling the component again doesn't bring the batch
    // back.
    hostReady = !failed && mesh && CutleryShadow::LookQuad();
    Apply();
}

void CutleryShadowBatch::Disabled() {
    if (Instance.Get() != this) return;
    Camera::OnBeginFrame.Remove(this, &CutleryShadowBatch::BeforeDrawing);
    hostReady = false;
    Apply();
}

void CutleryShadowBatch::Destroyed() {
    if (Instance.Get() != this) return;
    hostReady = false;
    // Before Instance is cleared, because Apply reaches the batch's renderer through it.
    Apply();
    Instance = nullptr;
}

void CutleryShadowBatch::BeforeDrawing() {
    if (!drawing || failed) return;
    try {
        lastQuads = Fill();
        renderer->forceOff = lastQuads == 0;
    } catch (const std::exception& error) {
        failed = true;
        // With hostReady false, Apply gives the shadows their own renderers back.
        hostReady = false;
        Log::Exception(error);
        Log::Error("[CutleryShadowBatch] 묶음 그리기를 끄고 자루마다의 그림자 렌더러로 돌아간다.");
        Apply();
    }
}

int CutleryShadowBatch::Fill() {
    DropDestroyed();
    const Rect quad = CutleryShadow::GroundQuad()->Bounds();
    const float texels = FruitGrid::Now().texels;
    // Room for every shadow, so that the writing pointer stays valid; hidden and fully transparent
    // ones are skipped and the rest is cut off after the loop.
    mesh->vertices.resize(shadows.size() * 4);
    Vertex* corner = mesh->vertices.data();
    for (const auto& ref : shadows) {
        const SpriteRenderer& shadow = *ref;
        const Color32 color = shadow.color;
        if (!shadow.ActiveAndEnabled() || color.a == 0) continue;
        const Affine place = shadow.GetNode().ToWorld();
        // The shader does the same with a single shadow: no more is painted than it may need.
        const auto around = [&](float size) { return std::min(0.5f, 0.25f + 1.25f / std::max(std::abs(size) * texels, 0.01f)); };
        // The shadow reaches a quarter of the quad from its middle, plus 1.25 texels for the edge.
        // A quad 20 texels wide gets 0.3125 instead of 0.5; at 5 texels or fewer it is painted
        // whole.
        const Vec2 reach{around(place.a * quad.width), around(place.d * quad.height)};
        const Vec2 low = Vec2{0.5f, 0.5f} - reach, high = Vec2{0.5f, 0.5f} + reach;
        const Vec2 from = quad.Min() + low * quad.Size(), to = quad.Min() + high * quad.Size();
        *corner++ = {place.Apply(from), color, low};
        *corner++ = {place.Apply({from.x, to.y}), color, {low.x, high.y}};
        *corner++ = {place.Apply(to), color, high};
        *corner++ = {place.Apply({to.x, from.y}), color, {high.x, low.y}};
    }
    mesh->vertices.resize(std::size_t(corner - mesh->vertices.data()));
    // The triangles stay the same; they only become more.
    const auto quads = std::uint32_t(mesh->vertices.size() / 4);
    for (auto q = std::uint32_t(mesh->indices.size() / 6); q < quads; ++q)
        for (std::uint32_t i : {0, 1, 2, 0, 2, 3}) mesh->indices.push_back(q * 4 + i);
    // The index list never shrinks, so the part must say how many of the indices count in this
    // frame.
    mesh->parts.assign(1, {0, quads * 6});
    mesh->Changed();
    return int(quads);
}

void CutleryShadowBatch::ResetStatics() {
    shadows.clear();
    wanted = true;
    hostReady = drawing = false;
    suspended = lastQuads = 0;
    sharedLayer = -1;
    Instance = nullptr;
}

} // namespace Marrowvane
