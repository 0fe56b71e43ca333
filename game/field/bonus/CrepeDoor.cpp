#include "bonus/CrepeDoor.h"

#include "engine/picture/Renderer.h"
#include "kit/FruitGrid.h"
#include "surfaces/SurfaceTier.h"

namespace Marrowvane {
namespace {

constexpr int SortingOrder = -875;
constexpr float Shown = 0.01f;  // nothing is drawn of a door that is less open
constexpr double ThickSeconds = 0.5, SyrupSeconds = 0.5;

Vec2 OnTexelCorner(Vec2 at) {
    const auto [corner, texels] = FruitGrid::Now();
    const Vec2 away = (at - corner) * texels;
    return corner + Vec2{Round(away.x), Round(away.y)} / texels;
}

// The key screws the tunnel in.
float KeyTwist(double since) {
    const float rest = 1 - Clamp01(float(since) / 0.7f);
    return -1.2f - 1.5f * rest * rest * rest;
}

float Motion() { return std::min(SurfaceTier::EffectiveMotion(), 1.f); }

} // namespace

CrepeDoor::CrepeDoor() = default;
CrepeDoor::~CrepeDoor() = default;

float CrepeDoor::TexelsPerUnit() { return FruitGrid::Now().texels; }

void CrepeDoor::Build(Node& parent) {
    art.emplace();
    view = Node::Create("CrepePortal", &parent)->Add<SpriteRenderer>();
    view->SetOrder(SortingOrder);
    view->SetEnabled(false);
}

void CrepeDoor::FitSprite() {
    const float texels = TexelsPerUnit();
    if (sprite && Approximately(texels, spriteTexels)) return;
    spriteTexels = texels;
    sprite = Sprite::Create(art->Picture(), {0.5f, 0.5f}, texels);
    view->SetSprite(sprite);
}

void CrepeDoor::Advance(float layersPerSecond) { depth += layersPerSecond * Time::Delta() * Motion(); }

void CrepeDoor::Draw(Vec2 at, const Look& look) {
    if (!view) return;
    FitSprite();
    const double now = Time::Now(), keyed = look.keyTurnedAt ? now - *look.keyTurnedAt : -1;
    art->Render({.open = look.open, .age = look.age, .scallops = look.scallops, .hover = look.hover,
                 .thick = keyed >= 0 && keyed < ThickSeconds, .motion = (look.hover ? 2 : 1) * Motion(), .seconds = float(std::fmod(now, 1800)),
                 .syrup = SurfaceTier::CurrentId() == SurfaceTierId::C ? 0 : FloorToInt(now / SyrupSeconds),
                 .depth = depth + (keyed >= 0 ? KeyTwist(keyed) : 0)});
    view->GetNode().SetPosition(OnTexelCorner(at));
    if (const bool shown = look.open > Shown; view->EnabledSelf() != shown) view->SetEnabled(shown);
}

void CrepeDoor::Hide() {
    if (view && view->EnabledSelf()) view->SetEnabled(false);
}

} // namespace Marrowvane
