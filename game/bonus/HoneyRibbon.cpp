/*
 * Shows how much of a timed phase is left, with a shader on one quad that covers the view. Build
 * comes first and leaves the quad hidden; without its material there is no view, and Step and Hide
 * do nothing. Step then places the quad and passes the state to the shader, or hides it.
 */
#include "game/bonus/HoneyRibbon.h"

#include "engine/core/Assets.h"
#include "engine/picture/Renderer.h"
#include "game/bonus/CrepeDimension.h"
#include "game/surfaces/SurfaceTier.h"

namespace Marrowvane {
namespace {

constexpr int SortingOrder = -869;
constexpr double GlintEvery = 2.6, GlintSeconds = 1.2, FirstGlint = 0.8;

} // namespace

HoneyRibbon::HoneyRibbon() = default;
HoneyRibbon::~HoneyRibbon() = default;

void HoneyRibbon::Build(Node& parent) {
    const Material* look = Assets::Load<Material>("Materials/HoneyRibbon");
    if (!look) {
        Log::Error("HotTime: Materials/HoneyRibbon도 Marrowvane/HoneyRibbon 셰이더도 없다 — 허니타임 꿀 리본(남은 시간)이 안 그려진다.");
        return;
    }
    // A copy, so that the values set in Step don't reach the shared material.
    material = look->Copy();
    material->name = "HoneyRibbon (Instance)";
    quad = Mesh::Create();
    // One unit wide around zero, so that Step can use the field's middle as position and its size
    // as scale.
    quad->AddQuad({-0.5f, -0.5f, 1, 1}, {0, 0, 1, 1}, {255, 255, 255});
    quad->Changed();
    view = Node::Create("HoneyRibbon", &parent)->Add<MeshRenderer>();
    view->mesh = quad.Get();
    view->SetMaterial(material);
    view->SetOrder(SortingOrder);
    view->SetEnabled(false);
}

void HoneyRibbon::Hide() {
    if (view && view->EnabledSelf()) view->SetEnabled(false);
}

void HoneyRibbon::Step(bool active, double start, double until) {
    if (!view) return;
    const double now = Time::Now(), fillAt = start + double(Delay), full = fillAt + double(FillSeconds);
    Vec4 field;
    Vec2 middle, size;
    if (!active || now < fillAt || !CrepeDimension::FieldTexelRect(field, middle, size)) return Hide();

    static const ShaderId Place("_RibbonRect"), Anim("_RibbonAnim"), Crepe("_Crepe"), CrepeOn("_CrepeOn"), Motion("_Motion");
    // At an age of 3.2 the glint is 0.6 seconds into its turn and sweep is 0.5. From 1 on it
    // rests, and the shader gets -1.
    const double age = now - start, sweep = std::fmod(age, GlintEvery) / GlintSeconds;
    // Stays full until the filling ends, then falls evenly to 0. The lower bound keeps the divisor
    // above zero when the phase ends before that.
    const float drain = now < full ? 1 : float(Clamp01((until - now) / std::max(until - full, 0.01)));
    const float fill = float(Clamp01((now - fillAt) / double(FillSeconds)));
    view->GetNode().SetPosition(middle);
    view->GetNode().SetLocalScale(size);
    material->SetVector(Place, field);
    material->SetVector(Anim, {float(age), drain, fill, sweep < 1 && age > FirstGlint ? float(sweep) : -1});
    material->SetVector(Crepe, CrepeDimension::BorderAnim);
    material->SetFloat(CrepeOn, CrepeDimension::BorderShown ? 1 : 0);
    material->SetFloat(Motion, std::min(SurfaceTier::EffectiveMotion(), 1.f));
    if (!view->EnabledSelf()) view->SetEnabled(true);
}

} // namespace Marrowvane
