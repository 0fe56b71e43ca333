/*
 * Draws the captured screen sinking into the jam, as two pictures: the whole scene below the pot,
 * and the part seen above its rim. Create lists the items once and finds the rim's texels. Render
 * then runs Pull, FindOverPlace and SetLook before both DrawAll calls, which read the pulls, rim
 * places and shader values these leave behind. An item's pull follows from the moment and its own
 * lead and swirl, not from the frame before. The capture is held by reference and has to outlive
 * the fabric.
 */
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
constexpr Vec2 ShadowOffset{10, 14};
enum Pass { Cloth, Bare };
constexpr float JamSeen = 0.3f;  // of the jam's height: nearer to the sink the jam hides everything
constexpr float RimSeen = 0.35f;  // so far below the sink something may still be seen above the pot

const ShaderId Size("_WH"), Sink("_S"), JamEllipse("_Ell"), JamColor("_Jam"), IdTexture("_IdTex"), MainTexture("_MainTex"), Mode("_Mode"), Place("_Rect"),
    Bright("_Bright"), Ground("_Ground"), Glow("_Glow"), GlowPlace("_GlowPlace"), Dark("_Dark"), Except("_Except");

// How far it is to the farthest corner of a box.
float Farthest(const PixelBox& box, Vec2 from) {
    float farthest = 0;
    for (int x : {box.x, box.Right()})
        for (int y : {box.y, box.Bottom()}) farthest = std::max(farthest, Distance({float(x), float(y)}, from));
    return farthest;
}

} // namespace

std::unique_ptr<AscendFabric> AscendFabric::Create(const AscendCapture& capture) {
    if (!capture.TakenApart()) return nullptr;
    const auto* look = Assets::Load<Material>("Materials/AscendFabric");
    if (!look) {
        Log::Warning("[AscendFabric] Resources/Materials/AscendFabric.mat이 없다 — 화면 빨아들이기 없이 연출한다.");
        return nullptr;
    }
    std::unique_ptr<AscendFabric> made(new AscendFabric(capture, look->Copy()));
    return made->under && made->over ? std::move(made) : nullptr;
}

AscendFabric::AscendFabric(const AscendCapture& capture, Material* look)
    : capture(capture), scale(AscendScale(float(capture.height))), look(look), net({float(capture.width), float(capture.height)}) {
    under = Texture::CreateTarget(capture.width, capture.height);
    over = Texture::CreateTarget(1, 1);
    if (under) under->opaque = true;
    AddItems();
    FindRim();
    // DrawAll looks up an item's pull under the item's own index, so the list must not change
    // after this.
    pulled.resize(items.size());
    look->SetVector(Size, {float(capture.width), float(capture.height), 0, 0});
    look->SetTexture(IdTexture, capture.ids);
}

// The order here is the order of drawing: field, cutlery, panels, interface. The seed is fixed,
// and the braces guarantee that a piece draws its lead before its swirl; one more draw would shift
// the values of the pieces after it. The second argument of next is a span: next(0.4f, 0.45f) ends
// at 0.85.
void AscendFabric::AddItems() {
    Mulberry chance(909);
    const auto next = [&](float least, float more) { return least + more * chance.Next(); };
    items.push_back({capture.field, Field, capture.Screen(), 0, 0, 1});
    for (int n = 0; n < int(capture.pieces.size()); ++n) {
        items.push_back({capture.cutlery, Cutlery, capture.pieces[std::size_t(n)], n + 1, next(0.4f, 0.45f), next(1, 0.9f)});
    }
    for (std::size_t n = 0; n < capture.shells.size(); ++n) items.push_back({capture.shell, Panel, capture.shells[n], 0, n == 0 ? 0.12f : 0.18f, 1.05f});
    for (const PixelBox& box : capture.rest) items.push_back({capture.cover, Interface, box, 0, 0.12f, 1.05f});
    for (int n = 0; n < int(capture.uiPieces.size()); ++n) {
        items.push_back({capture.cover, Interface, capture.uiPieces[std::size_t(n)], n + 1, next(0.3f, 0.35f), next(0.8f, 0.8f)});
    }
}

// The lead is blended in over the first second, so that no piece jumps ahead at 0. For the field,
// with lead 0, the share at 1.55 s is (1.35 / 2.7) ^ 2.4, about 0.19 of the whole; at 2.9 s it is
// 1. A piece with lead 0.45 gets there at 2.45 s.
float AscendFabric::RhoAt(float seconds, float lead, float whole) {
    const float t = std::max(seconds, 0.f);
    return whole * std::pow(Clamp01((t + lead * Ease::InOutCubic(std::min(t, 1.f)) - FieldStart) / FieldSeconds), PullPower);
}

void AscendFabric::Pull(const Moment& moment) {
    const float whole = 1.02f * Farthest(capture.Screen(), moment.sink), fieldRho = RhoAt(moment.seconds, 0, whole);
    Whirl whirl{moment.sink, 0, 0, WellDepth * Ease::InOutCubic(Clamp01(moment.seconds / WellSeconds)), WellShare * whole};
    for (std::size_t i = 0; i < items.size(); ++i) {
        const Item& item = items[i];
        whirl.rho = RhoAt(moment.seconds, item.lead, whole);
        whirl.kappa = item.swirl * moment.swirl;
        // With 1440 rows, a piece of the interface 60 pixels ahead of the field gets 60 / 120 =
        // 0.5 and so a shadow of 0.19. One that lags comes out negative and gets none.
        const float ahead = item.kind == Interface ? std::min((whirl.rho - fieldRho) / (FullShadowAhead * scale), 1.f) : 0;
        pulled[i] = {whirl, ahead > 0.01f ? ShadowStrength * ahead : 0};
    }
}

// Above the pot lies only what has come over its far rim, and it thins out as it goes under.
void AscendFabric::FindRim() {
    const AscendPot& pot = capture.pot;
    if (!pot.classes) return;
    for (int y = 0; y < pot.height; ++y)
        for (int x = 0; x < pot.width; ++x) {
            const Vec2 from = Vec2{float(x) + 0.5f, float(y) + 0.5f} - pot.surface;
            const float depth = 1 - Vec2{from.x / pot.surfaceHalf.x, from.y / pot.surfaceHalf.y}.Length();
            // An ordered pattern of 0.125, 0.375, 0.625 and 0.875, which makes the depth limit
            // below 0.17, 0.27, 0.37 or 0.47. Depth is 0 on the edge of the jam's ellipse and 1 in
            // its middle, so the texels thin out between 0.17 and 0.47.
            const float threshold = Repeat(float(x) * 0.5f + float(y) * 0.25f + 0.125f, 1.f);
            const Color32 kind = pot.classes->Pixel(x, pot.height - 1 - y);
            const bool behindJam = from.y < RimSeen * pot.surfaceHalf.y;
            if (kind.r && !kind.b && behindJam && depth < 0.12f + 0.4f * threshold) rim.push_back({float(x), float(y)});
        }
}

// Each of the pot's texels shows wholly the one or the other. What lay below the pot doesn't come over its rim.
void AscendFabric::AddOverRim(const Item& item, const Whirl& whirl) {
    const AscendPot& pot = capture.pot;
    net.AddSquares(item.place, {item.id}, whirl, rimPlaces, potTexel, [&](Vec2 source) {
        // Rounding down matters left of and above the pot: -0.4 becomes -1 and falls outside,
        // where a plain cast would make it texel 0.
        const int x = FloorToInt((source.x - potCorner.x) / potTexel), y = FloorToInt((source.y - potCorner.y) / potTexel);
        return PixelBox{0, 0, pot.width, pot.height}.Contains(x, y) && pot.classes->Pixel(x, pot.height - 1 - y).r;
    });
}

// The pot's upper part.
void AscendFabric::FindOverPlace(const Moment& moment) {
    potCorner = moment.potCorner;
    potTexel = moment.potTexel;
    rimPlaces.clear();
    for (const Vec2 texel : rim) rimPlaces.push_back(potCorner + potTexel * texel);
    const Vec2 corner = moment.potCorner, size = Vec2{float(capture.pot.width), float(capture.pot.height)} * moment.potTexel;
    // The same limit as in FindRim, in screen pixels. FindRim measures from texel centres, so the
    // extra texel keeps its last row from being cut.
    const float lowest = moment.sink.y + RimSeen * capture.pot.surfaceHalf.y * moment.potTexel + moment.potTexel;
    const int left = FloorToInt(corner.x), top = FloorToInt(corner.y);
    overPlace = PixelBox{left, top, CeilToInt(corner.x + size.x) - left, CeilToInt(lowest) - top}.Intersect(capture.Screen());
    over->Resize(overPlace.width, overPlace.height);
}

void AscendFabric::Render(const Moment& moment) {
    const bool moves = moment.seconds > 0;
    if (moves) pixelSize = Coarse;  // the other picture follows the pot's texels
    // Rounded up, so that the screen is covered: 1921 pixels at 2 to one give 961, which reach to
    // 1922. UnderWindow leaves the surplus out again.
    under->Resize((capture.width + pixelSize - 1) / pixelSize, (capture.height + pixelSize - 1) / pixelSize);
    Pull(moment);
    FindOverPlace(moment);
    SetLook(moment);

    const float nearest = JamSeen * capture.pot.surfaceHalf.y * moment.potTexel;
    DrawAll(*under, false, {0, 0, under->Width() * pixelSize, under->Height() * pixelSize}, nearest);
    DrawAll(*over, true, moves ? overPlace : PixelBox{}, nearest);
}

// Each call draws a single screen pixel with the next kind of item, until the list is through.
// Items of one kind lie next to each other, so skipping those like the last one drawn leaves at
// most four draws. They go into the picture under the pot, which Render clears anyway.
void AscendFabric::WarmUp() {
    while (warm < items.size() && warm > 0 && items[warm].kind == items[warm - 1].kind) ++warm;
    if (warm == items.size()) return;
    DirectDrawing drawing(*under);
    net.Begin(capture.Screen(), 0);
    net.Add({0, 0, 1, 1}, {}, {});
    look->SetTexture(MainTexture, items[warm].picture);
    look->SetInt(Mode, items[warm].kind);
    drawing.Draw(net.Finished(), *look, Cloth);
    ++warm;
}

// Its pixels are whole ones, also on a screen with an odd number of them.
Rect AscendFabric::UnderWindow() const {
    const float width = float(capture.width) / float(under->Width() * pixelSize), height = float(capture.height) / float(under->Height() * pixelSize);
    // The surplus row lies at the bottom, because DrawAll lines the picture up with the screen's
    // top. With 1081 rows at 2 to one the window therefore starts at 1 / 1082.
    return {0, 1 - height, width, height};
}

void AscendFabric::SetLook(const Moment& moment) {
    const Vec2 jam = capture.pot.surfaceHalf * moment.potTexel;
    look->SetVector(Sink, {moment.sink.x, moment.sink.y, 0, 0});
    look->SetVector(JamEllipse, {moment.sink.x, moment.sink.y, jam.x, jam.y});
    look->SetColor(JamColor, moment.jam);
    look->SetFloat(Bright, moment.bright);
    look->SetColor(Ground, moment.ground);
    const Moment::Light& light = moment.light;
    look->SetColor(Glow, light.glow);
    look->SetVector(GlowPlace, {light.middle.x, light.middle.y, light.radius, 0});
    look->SetColor(Dark, light.dark);
    look->SetVector(Except, {float(light.except.x), float(light.except.y), float(light.except.width), float(light.except.height)});
}

void AscendFabric::DrawAll(Texture& target, bool overPot, const PixelBox& seen, float nearest) {
    DirectDrawing drawing(target);
    // Comes before the test for an empty box, or the last picture would stay in the target.
    drawing.Clear(Color::Clear());
    if (seen.Empty()) return;
    // Boxes count y downwards, the projection upwards: with 1440 rows, a box from 100 to 300
    // starts at 1140.
    drawing.Projection({float(seen.x), float(capture.height - seen.Bottom()), float(seen.width), float(seen.height)});
    if (!overPot) {
        net.Begin(seen, 0);
        net.Add(seen, {}, {});
        look->SetInt(Mode, Field);
        drawing.Draw(net.Finished(), *look, Bare);
    }
    for (std::size_t next = 0; next < items.size();) {
        const Item& item = items[next];
        net.Begin(seen, nearest);
        next = AddAlike(next, overPot);
        if (net.Empty()) continue;
        look->SetTexture(MainTexture, item.picture);
        look->SetInt(Mode, item.kind);
        look->SetVector(Place, {float(item.place.x), float(item.place.y), float(item.place.width), float(item.place.height)});
        drawing.Draw(net.Finished(), *look, Cloth);
    }
}

// Pieces with numbers are drawn together. Answers which item comes next.
std::size_t AscendFabric::AddAlike(std::size_t first, bool overPot) {
    // Takes at least one item, so that DrawAll moves on. Numbered items of one kind share a
    // picture and can go into one draw; an item with id 0 stays alone. A field, 30 pieces of
    // cutlery, 2 shells and 50 numbered pieces of interface make 1 + 1 + 2 + 1 = 5 draws.
    std::size_t next = first;
    do {
        const Item& item = items[next];
        const Pulled& pull = pulled[next];
        ++next;
        // In this loop continue still tests the condition at the end, so an empty piece doesn't
        // part its neighbours.
        if (item.place.Empty()) continue;
        if (overPot) {
            AddOverRim(item, pull.whirl);
            continue;
        }
        if (pull.shadow > 0) net.Add(item.place, {item.id, pull.shadow, ShadowOffset * scale}, pull.whirl);
        net.Add(item.place, {item.id}, pull.whirl);
    } while (next < items.size() && items[first].id && items[next].id && items[next].kind == items[first].kind);
    return next;
}

} // namespace Marrowvane
