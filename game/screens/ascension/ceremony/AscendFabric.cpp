#include "ascension/ceremony/AscendFabric.h"

#include "engine/core/Assets.h"
#include "engine/core/Ease.h"
#include "engine/picture/Drawing.h"
#include "ascension/ceremony/AscendCapture.h"
#include "ascension/ceremony/AscendPose.h"
#include "kit/Mulberry.h"

namespace Marrowvane {

namespace {

constexpr float FieldStart = 0.2f, FieldSeconds = 2.7f, PullPower = 2.4f;
constexpr float WellDepth = 0.35f, WellSeconds = 1.4f, WellShare = 0.3f;  // of the radius that swallows the screen
constexpr float FullShadowAhead = 120, ShadowStrength = 0.38f;
constexpr int Coarse = 2;  // pixels of the screen to one of the cloth, each way, as soon as it moves
constexpr Vec2 ShadowOffset{10, 14};
constexpr int FieldMeshes = 48, PieceMeshes = 8;  // along a net's side

const ShaderId Size("_WH"), Sink("_S"), PotRect("_PotRect"), JamEllipse("_Ell"), JamColor("_Jam"), Well("_Well"), WellRadius("_WellR"), PotTexture("_PotTex"),
    IdTexture("_IdTex"), MainTexture("_MainTex"), Rho("_Rho"), Kappa("_Kappa"), Mode("_Mode"), MyId("_MyId"), Place("_Rect"), Shadow("_Shadow");

// How far it is to the farthest corner of a box.
float Farthest(const PixelBox& box, Vec2 from) {
    float farthest = 0;
    for (int x : {box.x, box.Right()})
        for (int y : {box.y, box.Bottom()}) farthest = std::max(farthest, Distance({float(x), float(y)}, from));
    return farthest;
}

// A unit square of so many meshes each way.
Mesh* MakeNet(int meshes) {
    Mesh* net = Mesh::Create();
    const auto knot = [&](int x, int y) { return std::uint32_t(y * (meshes + 1) + x); };
    for (int y = 0; y <= meshes; ++y)
        for (int x = 0; x <= meshes; ++x) net->vertices.push_back({{float(x) / float(meshes), float(y) / float(meshes)}});
    for (int y = 0; y < meshes; ++y)
        for (int x = 0; x < meshes; ++x)
            for (std::uint32_t index : {knot(x, y), knot(x, y + 1), knot(x + 1, y + 1), knot(x, y), knot(x + 1, y + 1), knot(x + 1, y)}) net->indices.push_back(index);
    net->Changed(true);
    return net;
}

} // namespace

Vec2 Whirl::Forward(Vec2 source) const {
    constexpr float exact = 0.25f;  // pixels
    const Vec2 from = source - sink;
    const float distance = from.Length();
    if (distance <= rho * (1 + well)) return sink;
    // It lies between where it would be in the deepest part of the well, and without any.
    float low = std::sqrt(std::max(0.f, std::pow(distance / (1 + well), 2.f) - rho * rho)), high = std::sqrt(distance * distance - rho * rho);
    while (high - low > exact) {
        const float middle = (low + high) / 2;
        (SourceDistance(middle) < distance ? low : high) = middle;
    }
    const float seen = std::max(low, 0.5f), angle = std::atan2(from.y, from.x) + kappa * std::log(distance / seen);
    return sink + seen * Vec2{std::cos(angle), std::sin(angle)};
}

std::unique_ptr<AscendFabric> AscendFabric::Create(const AscendCapture& capture) {
    if (!capture.TakenApart()) return nullptr;
    const auto* look = Assets::Load<Material>("Materials/AscendFabric");
    if (!look) {
        Log::Warning("[AscendFabric] Resources/Materials/AscendFabric.mat이 없다 — 화면 빨아들이기 없이 연출한다.");
        return nullptr;
    }
    return std::unique_ptr<AscendFabric>(new AscendFabric(capture, look->Copy()));
}

AscendFabric::AscendFabric(const AscendCapture& capture, Material* look) : capture(capture), scale(AscendScale(float(capture.height))), look(look) {
    under = Texture::CreateTarget(capture.width, capture.height);
    over = Texture::CreateTarget(capture.width, capture.height);
    fieldNet = MakeNet(FieldMeshes);
    pieceNet = MakeNet(PieceMeshes);
    AddItems();
    pulls.resize(items.size());
    look->SetVector(Size, {float(capture.width), float(capture.height), 0, 0});
    look->SetTexture(PotTexture, capture.pot.classes);
    look->SetTexture(IdTexture, capture.ids);
}

void AscendFabric::AddItems() {
    Mulberry chance(909);
    const auto next = [&](float least, float more) { return least + more * chance.Next(); };
    items.push_back({capture.field, Field, {}, 0, 0, 1});
    for (int n = 0; n < int(capture.pieces.size()); ++n) {
        items.push_back({capture.cutlery, Cutlery, capture.pieces[std::size_t(n)], n + 1, next(0.4f, 0.45f), next(1, 0.9f)});
    }
    for (std::size_t n = 0; n < capture.shells.size(); ++n) items.push_back({capture.shell, Panel, capture.shells[n], 0, n == 0 ? 0.12f : 0.18f, 1.05f});
    for (const PixelBox& box : capture.rest) items.push_back({capture.ui, Interface, box, 0, 0.12f, 1.05f});
    for (int n = 0; n < int(capture.uiPieces.size()); ++n) {
        items.push_back({capture.ui, Interface, capture.uiPieces[std::size_t(n)], n + 1, next(0.3f, 0.35f), next(0.8f, 0.8f)});
    }
}

float AscendFabric::RhoAt(float seconds, float lead, float whole) {
    const float t = std::max(seconds, 0.f);
    return whole * std::pow(Clamp01((t + lead * Ease::InOutCubic(std::min(t, 1.f)) - FieldStart) / FieldSeconds), PullPower);
}

PixelBox AscendFabric::BoxOf(const PixelBox& place, const Whirl& whirl) const {
    if (whirl.rho <= 0) return place.Intersect(capture.Screen());
    if ((1 + whirl.well) * whirl.rho >= Farthest(place, whirl.sink)) return {};

    const float left = float(place.x), top = float(place.y), right = float(place.Right()), bottom = float(place.Bottom());
    // Around its border as it is bent, and as far beyond as that may bulge between two of these points.
    constexpr int aSide = 12;
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f}, before = whirl.Forward({left, top});
    float widest = 0;
    const auto include = [&](float x, float y) {
        const Vec2 at = whirl.Forward({x, y});
        low = {std::min(low.x, at.x), std::min(low.y, at.y)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y)};
        widest = std::max(widest, Distance(before, at));
        before = at;
    };
    const float stepX = float(place.width) / aSide, stepY = float(place.height) / aSide;
    for (int i = 1; i <= aSide; ++i) include(left + stepX * float(i), top);
    for (int i = 1; i <= aSide; ++i) include(right, top + stepY * float(i));
    for (int i = 1; i <= aSide; ++i) include(right - stepX * float(i), bottom);
    for (int i = 1; i <= aSide; ++i) include(left, bottom - stepY * float(i));
    const float margin = 2 + widest / 2;
    const int x = FloorToInt(low.x - margin), y = FloorToInt(low.y - margin);
    return PixelBox{x, y, CeilToInt(high.x + margin) - x, CeilToInt(high.y + margin) - y}.Intersect(capture.Screen());
}

void AscendFabric::Render(const Moment& moment) {
    if (!under || !over) return;
    if (moment.seconds > 0) under->Resize(capture.width / Coarse, capture.height / Coarse);  // the other one follows the pot's texels
    const float whole = 1.02f * Farthest(capture.Screen(), moment.sink), fieldRho = RhoAt(moment.seconds, 0, whole);
    Whirl whirl{moment.sink, 0, 0, WellDepth * Ease::InOutCubic(Clamp01(moment.seconds / WellSeconds)), WellShare * whole};
    for (std::size_t i = 0; i < items.size(); ++i) {
        const Item& item = items[i];
        whirl.rho = RhoAt(moment.seconds, item.lead, whole);
        whirl.kappa = item.swirl * moment.swirl;
        PixelBox box;
        if (item.kind != Field) box = BoxOf(item.place, whirl);
        else if (whirl.rho < whole) box = capture.Screen();
        const float ahead = item.kind == Interface ? std::min((whirl.rho - fieldRho) / (FullShadowAhead * scale), 1.f) : 0;
        pulls[i] = {whirl, box, ahead > 0.01f ? ShadowStrength * ahead : 0};
    }

    const AscendPot& pot = capture.pot;
    const Vec2 corner = moment.potCorner, size = Vec2{float(pot.width), float(pot.height)} * moment.potTexel, jam = pot.surfaceHalf * moment.potTexel;
    look->SetVector(Sink, {moment.sink.x, moment.sink.y, 0, 0});
    look->SetVector(PotRect, {corner.x, corner.y, size.x, size.y});
    look->SetVector(JamEllipse, {moment.sink.x, moment.sink.y, jam.x, jam.y});
    look->SetColor(JamColor, moment.jam);
    look->SetFloat(Well, whirl.well);
    look->SetFloat(WellRadius, whirl.wellRadius);

    const int left = FloorToInt(corner.x), top = FloorToInt(corner.y);
    DrawAll(*under, false, capture.Screen());
    DrawAll(*over, true, {left, top, CeilToInt(corner.x + size.x) - left, CeilToInt(corner.y + size.y) - top});
}

void AscendFabric::DrawAll(Texture& target, bool overPot, const PixelBox& within) {
    DirectDrawing drawing(target);
    drawing.Clear(Color::Clear());
    drawing.Projection({0, 0, float(capture.width), float(capture.height)});
    enum Pass { AroundPot, OverPot, DropShadow };
    const auto draw = [&](Pass pass, const Mesh& net, const PixelBox& box) {
        const Affine place{float(box.width), 0, 0, float(box.height), float(box.x), float(capture.height - box.Bottom())};
        drawing.Draw(net, *look, pass, place);
    };
    for (std::size_t i = 0; i < items.size(); ++i) {
        const Item& item = items[i];
        const Pull& pull = pulls[i];
        const PixelBox box = pull.box.Intersect(within);
        if (box.Empty()) continue;
        const Mesh& net = item.place.width > capture.width / 4 || item.kind < Cutlery ? *fieldNet : *pieceNet;
        look->SetTexture(MainTexture, item.picture);
        look->SetFloat(Rho, pull.whirl.rho);
        look->SetFloat(Kappa, pull.whirl.kappa);
        look->SetInt(Mode, item.kind);
        look->SetInt(MyId, item.id);
        look->SetVector(Place, {float(item.place.x), float(item.place.y), float(item.place.width), float(item.place.height)});
        if (!overPot && pull.shadow > 0) {
            const Vec2 offset = ShadowOffset * scale;
            look->SetVector(Shadow, {offset.x, offset.y, pull.shadow, 0});
            draw(DropShadow, net, {box.x + RoundToInt(offset.x), box.y + RoundToInt(offset.y), box.width, box.height});
        }
        look->SetVector(Shadow, {});
        draw(overPot ? OverPot : AroundPot, net, box);
    }
}

} // namespace Marrowvane
