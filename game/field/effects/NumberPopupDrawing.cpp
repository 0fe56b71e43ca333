// How flying numbers look: one mesh for all damage, one for all gold, made anew in every frame that shows any.

#include "engine/canvas/Canvas.h"
#include "engine/core/Ease.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "effects/NumberGlyphs.h"
#include "effects/NumberPopup.h"
#include "effects/NumberTiers.h"
#include "effects/art/EffectMaterials.h"
#include "hud/LevelHpBarController.h"
#include "input/ClickRadiusController.h"
#include "input/TouchBrushes.h"
#include "kit/HideWhenCovered.h"
#include "kit/UiScale.h"
#include "platform/Platform.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {
namespace {

constexpr int WorldOrder = 800, DamageCanvasOrder = -5, GoldCanvasOrder = 55;
// One texel of a cell is 1/36 of a world unit, as the cell is 10 texels high.
constexpr float FontHeight = 10 / 36.f, DamageRise = 0.6f;     // world units: a plain number stands on the texels of the field
constexpr float DamageStart = 0.36f;                            // above the hit, so that the piece can be seen as it lands
constexpr float GoldFontHeight = 0.031f, GoldRise = 0.022f;    // times the reference height
constexpr float PopInSeconds = 0.09f, GoldGrowFrom = 0.6f, FadeStart = 0.55f;
constexpr float CursorFadeAlpha = 0.35f, CursorFadeMargin = 0.37f;
constexpr Color GoldColor{1, 0.86f, 0.3f}, SpendColor{1, 0.58f, 0.48f};
constexpr int BadgeOverlap = 2, BadgeRaise = 4;  // texels over the upper right corner

// Age is a share of the lifetime: full until 0.55, half at 0.775, gone at 1. Expire runs earlier
// in the frame, so older ones don't get here.
float AlphaAt(float age) { return age < FadeStart ? 1 : 1 - (age - FadeStart) / (1 - FadeStart); }
float PopAt(double now, const NumberPopup::Popup& popup) { return Time::Share(now, popup.punchTime, PopInSeconds); }

// A number in screen pixels. Once it stands, its texels cover whole pixels.
struct Writer {
    Mesh& mesh;
    Affine place;  // from screen pixels to the mesh
    float left = std::numeric_limits<float>::lowest(), right = std::numeric_limits<float>::max();  // it stays between them
    Rect bar;                                                                                      // and below this

    void Write(const NumberPopup::Popup& popup, Vec2 bottom, float texel, bool stands, Color color) const {
        // While a number pops its texels may have any size, so that it scales smoothly; rounding
        // then would make it jump.
        if (stands) texel = std::max(1.f, RoundHalfUp(texel));
        const float width = NumberGlyphs::CellWidth * texel, height = NumberGlyphs::CellHeight * texel;
        const auto apart = [&](int i) {
            // Ten digits open the Charset, so a glyph below 10 is a digit. A letter that looks
            // like one gets three texels of distance after it, or it would read as part of the
            // number.
            return i > 0 && popup.glyphs[i - 1] < 10 && Text::LooksLikeDigit(NumberGlyphs::Charset[std::size_t(popup.glyphs[i])]) ? 3 * texel : 0;
        };
        float length = width * popup.glyphCount;
        for (int i = 0; i < popup.glyphCount; ++i) length += apart(i);
        // The left limit is applied last: a number too long for the space keeps its beginning and
        // runs over on the right.
        float x = std::max(left, std::min(right - length, bottom.x - length / 2)), y = bottom.y;
        if (x < bar.Right() && x + length > bar.Left()) y = std::min(y, bar.Bottom() - height);
        if (stands) {
            x = RoundHalfUp(x);
            y = RoundHalfUp(y);
        }
        // The gap is added to x before the quad is placed. After the loop x is the number's right
        // edge, from which the badge is measured.
        for (int i = 0; i < popup.glyphCount; ++i, x += width) Add({x += apart(i), y, width, height}, NumberGlyphs::Uv(popup.glyphs[i]), color);

        // Relies on the order of Mark, where both crits come last.
        if (popup.mark < NumberPopup::Mark::Crit) return;
        const float size = NumberGlyphs::BadgeSize * texel;
        // At three pixels a texel, the badge begins 6 pixels left of the number's end and rises 12
        // above its top. White keeps the badge's own colours, and only the alpha follows the
        // number.
        Add({x - BadgeOverlap * texel, y + height + BadgeRaise * texel - size, size, size},
            NumberGlyphs::BadgeUv(popup.mark == NumberPopup::Mark::SuperCrit), Color::White().WithAlpha(color.a));
    }
    void Add(const Rect& at, const Rect& uv, Color32 color) const {
        // Two corners are enough because the transforms used here only scale and shift.
        const Vec2 low = place.Apply(at.Min()), high = place.Apply(at.Max());
        mesh.AddQuad(Rect::FromEdges(low.x, low.y, high.x, high.y), uv, color);
    }
};

Canvas* MakeCanvas(const char* name, Node& parent, int order, Mesh* mesh, Texture* atlas) {
    auto* canvas = Node::CreateRect(name, &parent)->Add<Canvas>();
    canvas->order = order;
    canvas->takesPointers = false;
    canvas->SetMesh(mesh, nullptr, atlas);
    return canvas;
}

} // namespace

// With a RefHeight of 1080, 33.48 / 10 rounds to 3 pixels. FindGoldSpot measures with the same
// value, so the place it reserves fits what is drawn.
float NumberPopup::GoldTexel() { return std::max(1.f, RoundHalfUp(GoldFontHeight * UiScale::RefHeight() / NumberGlyphs::CellHeight)); }

Vec2 NumberPopup::GoldPlace(const Popup& popup) {
    // Also used by FindGoldSpot, so new numbers avoid where the others are now, not where they
    // began.
    return popup.origin + Vec2{0, Ease::OutQuad(float((Time::Now() - popup.born) / double(popup.lifetime))) * GoldRise * UiScale::RefHeight()};
}

void NumberPopup::MakeLook() {
    // Must come first, as the material and the canvases take the atlas.
    atlas = NumberGlyphs::Paint();
    for (Owned<Mesh>* mesh : {&damageMesh, &goldMesh}) {
        *mesh = Mesh::Create();
        (*mesh)->vertices.reserve(4096);
        (*mesh)->indices.reserve(6144);
    }
    damageMesh->name = "NumberPopups";
    // Covers 20 units to either side of the origin and 12 up and down; FillDamage doesn't set it
    // again.
    damageMesh->bounds = {-20, -12, 40, 24};
    material = EffectMaterials::UnlitTransparent("NumberPopups (Instance)", atlas);
    worldNumbers = GetNode().GetOrAdd<MeshRenderer>();
    worldNumbers->mesh = damageMesh.Get();
    worldNumbers->SetMaterial(material);
    worldNumbers->SetOrder(WorldOrder);

    goldCanvas = MakeCanvas("GoldPopupCanvas", GetNode(), GoldCanvasOrder, goldMesh, atlas);
    HideWhenCovered::Attach(goldCanvas);
    const bool phone = Platform::IsMobile();
    if (phone) damageCanvas = MakeCanvas("DamagePopupCanvas", GetNode(), DamageCanvasOrder, damageMesh, atlas);
    // On phones the damage mesh is in screen pixels for its canvas, so the world renderer mustn't
    // draw it as well.
    worldNumbers->SetEnabled(!phone);
}

void NumberPopup::LateUpdate() {
    const double now = Time::Now();
    // Expired numbers go first, so that waiting gold can take their place in the same frame.
    if (activeCount > 0) Expire(now);
    if (waitingGold > 0) ShowGold(std::exchange(waitingGold, 0));
    // After the last number has gone, the meshes still hold its quads, so one more fill empties
    // them before this returns early.
    if (activeCount == 0 && damageMesh->vertices.empty() && goldMesh->vertices.empty()) return;
    FillDamage(now);
    FillGold(now);
}

void NumberPopup::Expire(double now) {
    for (Popup& popup : popups)
        if (popup.alive && now - popup.born >= double(popup.lifetime)) {
            popup.alive = false;
            --activeCount;
        }
}

// Numbers make way for the cursor and the rings that fingers leave.
float NumberPopup::CursorFade(Vec2 at) const {
    float away = 1;
    // Distance from the ring's edge, in margins: 0 at the edge gives an alpha of 0.35, and 0.185
    // units outside gives 0.675.
    if (ClickRadiusController::CursorShown) away = (Distance(at, ClickRadiusController::CursorWorld) - ClickRadiusController::CursorRadius) / CursorFadeMargin;
    // damageCanvas exists only on phones, so touches count only there. The nearer of cursor and
    // finger decides.
    if (damageCanvas && TouchBrushes::CursorCount() > 0)
        away = std::min(away, (std::sqrt(TouchBrushes::NearestCursorSq(at)) - TouchBrushes::HitRadius()) / CursorFadeMargin);
    return Lerp(CursorFadeAlpha, 1.f, away);
}

void NumberPopup::FillDamage(double now) {
    damageMesh->Clear();
    if (const Camera* camera = Camera::Main()) {
        const Rect view = camera->WorldView();
        const float perUnit = camera->PixelRect().height / view.height;
        // Numbers are laid out in screen pixels even for the world mesh, so that texels can be
        // rounded to whole pixels, and are then brought back. At 72 pixels a unit, pixel 144 is 2
        // units from the view's left edge.
        const Affine toWorld{1 / perUnit, 0, 0, 1 / perUnit, view.x, view.y};
        const Rect& field = PlayfieldBounds::VisibleFieldFrac;  // the panels beside it would cover digits
        const float width = float(Screen::Width());
        const Writer writer{*damageMesh, damageCanvas ? Affine{} : toWorld, field.Left() * width, field.Right() * width,
                            LevelHpBarController::Instance ? LevelHpBarController::Instance->Covered() : Rect()};
        for (const Popup& popup : popups) {
            if (!popup.alive || popup.kind != Kind::Damage) continue;
            const NumberTier& tier = NumberTiers[popup.tier];
            const float age = float((now - popup.born) / double(popup.lifetime)), pop = PopAt(now, popup);
            const Vec2 at = popup.origin + Vec2{0, DamageStart + Ease::OutQuad(age) * DamageRise};
            // Shrinks from the overshoot, slowly at first: with an overshoot of 1.4, half of the
            // pop still leaves a factor of 1.3.
            const float scale = tier.scale * Lerp(tier.overshoot, 1.f, pop * pop);
            writer.Write(popup, camera->WorldToScreen(at), FontHeight / NumberGlyphs::CellHeight * perUnit * scale, pop >= 1,
                         tier.color.WithAlpha(AlphaAt(age) * CursorFade(at)));
        }
    }
    // Called without a camera too, so that the emptied mesh takes effect.
    damageMesh->Changed();
}

void NumberPopup::FillGold(double now) {
    goldMesh->Clear();
    const Writer writer{*goldMesh, {}};
    for (const Popup& popup : popups) {
        if (!popup.alive || popup.kind == Kind::Damage) continue;
        const float age = float((now - popup.born) / double(popup.lifetime)), pop = PopAt(now, popup);
        // The root makes gold grow quickly at first: a quarter of the pop already brings it from
        // 0.6 to 0.8.
        const float grown = Lerp(GoldGrowFrom, 1.f, std::sqrt(pop));
        const Color color = popup.kind == Kind::Spend ? SpendColor : GoldColor;
        writer.Write(popup, GoldPlace(popup), GoldTexel() * grown, pop >= 1, color.WithAlpha(AlphaAt(age)));
    }
    goldMesh->Changed();
}

} // namespace Marrowvane
