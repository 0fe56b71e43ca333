// What a piece is and how it looks; how it hops stands in CutleryHop.cpp, how it merges and is held in CutleryGrade.cpp.

#include "cutlery/CutleryInstance.h"

#include "engine/picture/Renderer.h"
#include "cutlery/CutleryOutline.h"
#include "cutlery/CutleryShadow.h"
#include "cutlery/CutleryShadowBatch.h"
#include "input/SweepMath.h"
#include "platform/FieldScale.h"
#include "run/CutleryTable.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {

// --- Life ---

void CutleryInstance::Created() {
    if (visual) visualBaseScale = visual->LocalScale();
    shadowBaseColor = cartoonShadowColor;
    if (shadowRenderer) {
        CutleryShadow::ApplyLook(shadowRenderer);
        shadowRenderer->color = cartoonShadowColor;
        shadowRenderer->SetOrder(ShadowSortingOrder);
    }
    ApplyColor();
    UpdateOrder();
}

void CutleryInstance::Enabled() {
    if (!shadowBatched) shadowBatched = CutleryShadowBatch::Register(shadowRenderer);
    if (!showcase) Active.push_back(this);
    if (def && !Approximately(fittedFieldScale, FieldScale::Value())) RefitFieldScale();
}

void CutleryInstance::Disabled() {
    if (!showcase) std::erase(Active, this);
}

void CutleryInstance::Remove() {
    GetNode().SetActive(false);
    Destroy(&GetNode());
}

void CutleryInstance::Initialize(const CutleryDef* definition) {
    def = definition;
    if (!def) return;
    Sprite* sprite = def->sprite;
    if (sprite) {
        Sprite* drawn = CutleryOutline::Padded(sprite);
        if (visualRenderer) visualRenderer->SetSprite(drawn);
        CutleryOutline::BodyUvRange(drawn, sprite, clipUvMin, clipUvRange);
    } else if (visualRenderer) {
        sprite = visualRenderer->GetSprite();
    }
    const Rect bounds = sprite ? sprite->Bounds() : Rect{};
    bodyCentre = bounds.Centre();
    bodyHalf = bounds.Size() / 2;
    if (visual) visual->SetLocalScale(BaseScale());
    FitShadow();
    ApplyColor();
}

void CutleryInstance::Update() {
    switch (phase) {
    case Phase::Idle: if (promoting) StepPromotion(); else if (settling) StepSettle(); break;
    case Phase::Windup: StepWindup(); break;
    case Phase::Flight: StepFlight(); break;
    case Phase::DropIn: StepDropIn(); break;
    case Phase::Held: break;  // whoever holds it moves it
    case Phase::Slam: StepSlam(); break;
    }
}

// --- Look ---

Vec2 CutleryInstance::BaseScale() const { return visualBaseScale * ((def ? def->visualScale : 1) * FieldScale::Value()); }

float CutleryInstance::EmbedFraction() const { return def ? Clamp01(def->embedFraction) : 0; }

void CutleryInstance::Pose(Vec2 offset, float degrees, Vec2 scale) {
    if (!visual) return;
    Node& body = *visual;
    body.SetLocalPosition(offset);
    body.SetLocalAngle(degrees);
    body.SetLocalScale(scale);
}

// Squashes and tilts the body about the point where it stands in the fruit.
void CutleryInstance::PoseOnGround(float degrees, Vec2 squash) {
    const float foot = groundOffsetY * squash.y, angle = degrees * DegToRad;
    Pose({foot * std::sin(angle), groundOffsetY - foot * std::cos(angle)}, degrees, BaseScale() * squash);
}

// The colour of the body isn't a tint: it tells the shader the grade, the flash and how deep the body is buried.
void CutleryInstance::ApplyColor() {
    if (!visualRenderer) return;
    const float buried = clipFraction > 0 ? clipUvMin + clipFraction * clipUvRange : 0;
    visualRenderer->color = {CutleryOutline::GradeVertexR(shownGrade), 1 - promoFlash, CutleryOutline::GradeVertexB(shownGrade), 1 - buried};
}

void CutleryInstance::SetClip(float fraction) {
    clipFraction = Clamp01(fraction);
    ApplyColor();
}

void CutleryInstance::UpdateOrder() {
    const bool inHand = phase == Phase::Held || phase == Phase::Slam;
    if (visualRenderer) visualRenderer->SetOrder(inHand ? HeldSortingOrder : 1 + PlayfieldBounds::OrderAt(GroundY()));
}

void CutleryInstance::FitShadow() {
    if (!visualRenderer || !shadowRenderer || !shadowRenderer->GetSprite() || !visualRenderer->GetSprite()) return;
    const Vec2 scale = BaseScale();
    const float embed = def ? def->embedFraction : 0;
    groundOffsetY = scale.y * (2 * embed * bodyHalf.y - bodyHalf.y);
    const float width = 2 * (CutleryShadow::SizeFromSpriteHeight ? scale.y * bodyHalf.y : scale.x * bodyHalf.x) * shadowWidthFraction;
    shadowBaseScale = CutleryShadow::QuadScale(shadowRenderer->GetSprite(), width, width * shadowAspect);
    shadowRenderer->GetNode().SetLocalScale(shadowBaseScale);
    shadowRenderer->GetNode().SetPosition(CutleryShadow::OnTexel(GroundPoint()));
    fittedFieldScale = FieldScale::Value();
    UpdateOrder();
}

// 0 on the ground, 1 at the top of a plain hop.
void CutleryInstance::ApplyShadowHeight(float height) {
    if (!shadowRenderer) return;
    const float up = Clamp01(height);
    Node& shadow = shadowRenderer->GetNode();
    shadow.SetPosition(CutleryShadow::OnTexel(GroundPoint()));
    shadow.SetLocalScale(shadowBaseScale * (1 + up * (CutleryShadow::MinScale() - 1)));
    shadowRenderer->color = shadowBaseColor.WithAlpha(shadowBaseColor.a * (1 + up * (CutleryShadow::MinAlphaFraction() - 1)));
}

void CutleryInstance::RefitFieldScale() {
    if (visual && phase == Phase::Idle && !settling) visual->SetLocalScale(BaseScale());
    FitShadow();
}

void CutleryInstance::RefitAll() {
    for (std::size_t i = 0; i < Active.size(); ++i)
        if (Active[i]->def) Active[i]->RefitFieldScale();
}

// --- Where the body is, and what touches it ---

CutleryInstance::Body CutleryInstance::BodyBox() const {
    const Affine& place = (visualRenderer ? visualRenderer->GetNode() : GetNode()).ToWorld();
    return {place.Apply(bodyCentre), {std::abs(place.a) * bodyHalf.x + std::abs(place.c) * bodyHalf.y,
                                      std::abs(place.b) * bodyHalf.x + std::abs(place.d) * bodyHalf.y}};
}

CutleryInstance::Body CutleryInstance::BodyAboveGround() const {
    Body body = BodyBox();
    const float buried = def ? def->embedFraction * body.half.y : 0;
    return {{body.centre.x, body.centre.y + buried}, {body.half.x, body.half.y - buried}};
}

CutleryInstance::Body CutleryInstance::BodyUnscaled(float padding) const {
    const Body body = BodyBox();
    return {body.centre, body.half / std::max(FieldScale::Value(), 0.05f) + Vec2{padding, padding}};
}

Vec2 CutleryInstance::TopPoint() const {
    const Body body = BodyBox();
    return {GetNode().Position().x, body.centre.y + body.half.y};
}

Vec2 CutleryInstance::BodyPointAt(float height) const {
    if (!visualRenderer || bodyHalf.x <= 0) return GetNode().Position().XY();
    const Vec2 point{bodyCentre.x + 2 * bodyHalf.x * (Random::Value() - 0.5f) * 0.6f, bodyCentre.y + bodyHalf.y * (2 * Clamp01(height) - 1)};
    return visualRenderer->GetNode().ToWorld(point);
}

bool CutleryInstance::ContainsPoint(Vec2 point, float padding) const {
    const Body body = BodyUnscaled(padding);
    return std::abs(point.x - body.centre.x) <= body.half.x && std::abs(point.y - body.centre.y) <= body.half.y;
}

bool CutleryInstance::ContainsSweep(Vec2 a, Vec2 b, float padding) const {
    const Body body = BodyUnscaled(padding);
    return SweepMath::SegmentHitsRect(a, b, body.centre - body.half, body.centre + body.half);
}

bool CutleryInstance::TouchesCircle(Vec2 centre, float radius) const {
    const Body body = BodyAboveGround();
    return SweepMath::PointRectDistanceSq(centre, body.centre - body.half, body.centre + body.half) <= radius * radius;
}

bool CutleryInstance::TouchesSweep(Vec2 a, Vec2 b, float radius) const {
    const Body body = BodyAboveGround();
    return SweepMath::SegmentRectDistanceSq(a, b, body.centre - body.half, body.centre + body.half) <= radius * radius;
}

const SweepMath::Way* CutleryInstance::FirstTouching(std::span<const SweepMath::Way> ways, float radius) const {
    const Body body = BodyAboveGround();
    const Vec2 min = body.centre - body.half, max = body.centre + body.half;
    for (const SweepMath::Way& way : ways) {
        const Rect& reach = way.reach;
        if (way.path.empty() || max.x < reach.Left() || min.x > reach.Right() || max.y < reach.Bottom() || min.y > reach.Top()) continue;
        if (SweepMath::PolylineRectDistanceSq(way.path, min, max) <= radius * radius) return &way;
    }
    return nullptr;
}

} // namespace Marrowvane
