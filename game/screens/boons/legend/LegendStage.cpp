/*
 * Draws what the legendary scenes ask for: single texels on a field layer and an overlay layer,
 * and tints, rage and ripples on quads with shaders of their own. Build comes first. In a frame,
 * Clear drops the last frame's requests, Begin opens the two layers, the scene makes its calls,
 * and Show turns the collected light into quads and switches quads and counter on or off. An
 * effect that isn't asked for again is therefore gone in the next frame. Sound and shake go
 * straight to their systems and bypass this cycle.
 */
#include "boons/legend/LegendStage.h"

#include "engine/core/Ease.h"
#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Drawing.h"
#include "audio/AudioPool.h"
#include "bonus/CrepeDimension.h"
#include "cutlery/CutleryInstance.h"
#include "effects/LevelBurstFx.h"
#include "kit/FruitGrid.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "platform/GameSettings.h"
#include "run/CutleryTable.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {

namespace {
// The first four share the world's order: tints lowest, then rage, then the field's texels above
// them. The last is for the overlay and the counter.
constexpr int MultiplyOrder = 832, ScreenOrder = 833, RageOrder = 834, FieldOrder = 836, OverlayOrder = 58;
const ShaderId TintColor("_TintColor"), SrcBlend("_SrcBlend"), DstBlend("_DstBlend");
constexpr Color32 White{255, 255, 255};
} // namespace

void LegendStage::Build(Node* parent) {
    root = parent;
    field = TexelLayer::Create(parent, "LegendFieldTexels", TexelLayer::Kind::World, FieldOrder);
    overlay = TexelLayer::Create(parent, "LegendOverlayTexels", TexelLayer::Kind::Overlay, OverlayOrder);
    // One unit square around the origin, shared by the quads, so a node's position is the centre
    // and its scale the size. MakeQuad takes its pointer, so it has to exist first.
    square = Mesh::Create();
    square->AddQuad({-0.5f, -0.5f, 1, 1}, {0, 0, 1, 1}, White);
    square->Changed();

    multiply = MakeQuad(parent, "LegendTintMul", "Marrowvane/LegendTint", MultiplyOrder);
    screen = MakeQuad(parent, "LegendTintScreen", "Marrowvane/LegendTint", ScreenOrder);
    const auto blend = [](Quad& quad, float source, float destination) {
        if (!quad) return;
        quad.material->SetFloat(SrcBlend, source);
        quad.material->SetFloat(DstBlend, destination);
    };
    blend(multiply, 2, 0);
    blend(screen, 4, 1);
    rage = MakeQuad(parent, "LegendRage", "Marrowvane/LegendRage", RageOrder);
    // Where the picture below can't be read, the quad stays empty and Ripple returns at once.
    if (Picture::CanReadPictureBelow()) {
        ripple = MakeQuad(parent, "LegendRipple", "Marrowvane/LegendRipple", 0);
        if (ripple) ripple.view->lastLayer = true;
    }
}

// Without its shader the quad comes back empty after a log entry, and the methods that use it test
// for that, so just this one layer is lost.
LegendStage::Quad LegendStage::MakeQuad(Node* parent, const char* name, const char* shader, int order) const {
    Quad quad;
    quad.material = Material::Create(shader);
    if (!quad.material) {
        Log::Error("LegendBoonFx: {} 셰이더가 없다 — 전설 비법 연출의 그 층이 안 그려진다.", shader);
        return quad;
    }
    quad.view = Node::Create(name, parent)->Add<MeshRenderer>();
    quad.view->mesh = square.Get();
    quad.view->SetMaterial(quad.material);
    quad.view->SetOrder(order);
    quad.view->SetEnabled(false);
    return quad;
}

// Needs a main camera; the callers check for one. The quad reaches one world unit beyond the view
// on each side.
void LegendStage::Cover(const Quad& quad) {
    const Rect view = Camera::Main()->WorldView();
    quad.view->GetNode().SetPosition(view.Centre());
    quad.view->GetNode().SetLocalScale(view.Size() + Vec2{2, 2});
}

// --- A frame ---

void LegendStage::Clear() {
    // White changes nothing when multiplied. Darken multiplies onto this value, so without the
    // reset the picture would get darker from frame to frame.
    darkness = Color::White();
    lightStrength = 0;
    plusShown = false;
    for (Quad* quad : {&multiply, &screen, &rage, &ripple}) quad->on = false;
}

// The result tells of the field alone; what the overlay returns is dropped.
bool LegendStage::Begin() {
    overlay->Begin();
    return field->Begin();
}

void LegendStage::Show() {
    if (Camera::Main()) {
        // A tint this close to white would not be seen, so its quad stays off and costs no pass
        // over the view.
        if (multiply && std::min({darkness.r, darkness.g, darkness.b}) < 0.999f) {
            multiply.on = true;
            multiply.material->SetColor(TintColor, darkness);
            Cover(multiply);
        }
        if (screen && lightStrength > 0.001f) {
            screen.on = true;
            screen.material->SetColor(TintColor, {light.r * lightStrength, light.g * lightStrength, light.b * lightStrength});
            Cover(screen);
        }
    }
    // Rage and Ripple have set their own flags by now. The renderer is touched only when its state
    // changes, and quads without a view are passed over.
    for (const Quad* quad : {&multiply, &screen, &rage, &ripple})
        if (quad->view && quad->view->EnabledSelf() != quad->on) quad->view->SetEnabled(quad->on);
    if (plus && plus->EnabledSelf() != plusShown) plus->SetEnabled(plusShown);
}

// --- Light ---

void LegendStage::Darken(Color32 color, float strength) {
    if (strength <= 0) return;
    const Color tint = Lerp(Color::White(), color, std::min(strength, 1.f));
    // Several calls in a frame add up by multiplying: two halves of black leave 0.5 * 0.5 = 0.25
    // of the light.
    darkness = darkness * tint;
}

void LegendStage::Brighten(Color32 color, float strength) {
    // Here the strongest call wins instead, and of two equal ones the first stays.
    if (strength <= lightStrength) return;
    light = color;
    lightStrength = strength;
}

void LegendStage::Rage(float time, float strength, float beat) {
    Vec4 edges;
    Vec2 middle, size;
    // If the field has no rectangle now, the flag stays off and Show hides the quad.
    if (!rage || strength <= 0 || !CrepeDimension::FieldTexelRect(edges, middle, size)) return;
    static const ShaderId Place("_Rect"), Anger("_Rage");
    rage.material->SetVector(Place, edges);
    rage.material->SetVector(Anger, {time, strength, beat, Calm() ? 1.f : 0.f});
    rage.view->GetNode().SetPosition(middle);
    rage.view->GetNode().SetLocalScale(size);
    rage.on = true;
}

void LegendStage::Ripple(Vec2 centre, const Ring& first, const Ring& second) {
    if (!ripple || !Camera::Main()) return;
    static const ShaderId Flatness("_K");
    struct Values { ShaderId place, look, color; };
    static const Values values[] = {{"_W0", "_P0", "_C0"}, {"_W1", "_P1", "_C1"}};
    const FruitGrid grid = FruitGrid::Now();
    const Vec2 at = (centre - grid.origin) * grid.texels;
    // Both places are written on each call, so a ring that has ended leaves no old values in the
    // material.
    for (int i = 0; i < 2; ++i) {
        const Ring& ring = i == 0 ? first : second;
        ripple.material->SetVector(values[i].place, {at.x, at.y, ring.radius, ring.width});
        ripple.material->SetVector(values[i].look, {ring.bend, ring.crest, ring.flash, ring.steps});
        ripple.material->SetColor(values[i].color, ring.color);
    }
    // The same value as Flat in GiantScene.cpp, which flattens the cracks and dust of that impact.
    // Change both together.
    ripple.material->SetFloat(Flatness, 0.36f);
    Cover(ripple);
    ripple.on = true;
}

// --- Places ---

Rect LegendStage::ToOverlay(const Rect& on) const {
    const Vec2 corner = overlay->ScreenToTexel({on.Left(), on.Top()}), end = overlay->ScreenToTexel({on.Right(), on.Bottom()});
    return {corner.x, corner.y, end.x - corner.x, end.y - corner.y};
}

Vec2 LegendStage::OverlayToWorld(Vec2 texel) const {
    const Camera* camera = Camera::Main();
    const float pixels = overlay->OverlayPx();
    // Texels count downwards and the screen upwards: with a height of 1080 and 3 pixels a texel,
    // row 60 is at 900.
    return camera ? camera->ScreenToWorld({texel.x * pixels, float(Screen::Height()) - texel.y * pixels}) : Vec2{};
}

Rect LegendStage::VisibleField() {
    const Camera* camera = Camera::Main();
    if (!camera) return PlayfieldBounds::PlayfieldRect;
    const Rect view = camera->WorldView(), part = PlayfieldBounds::VisibleFieldFrac;
    return {view.x + view.width * part.x, view.y + view.height * part.y, view.width * part.width, view.height * part.height};
}

// --- Cutlery ---

const std::array<TexelImage, 4>* LegendStage::LooksOf(Sprite* sprite) {
    const TexelImage* source = TexelImage::Of(sprite);
    if (!source) return nullptr;
    auto found = looks.find(sprite->Id());
    // Made once for each sprite and kept. The four pictures are indexed by Glow, so their order
    // must follow that enum.
    if (found == looks.end()) {
        const TexelImage outlined = source->WithOutline(White.WithAlpha(204));
        found = looks.emplace(sprite->Id(), std::array{outlined.Silhouette(White), source->RingOf(White),
                                                       outlined.RingOf(TexelArt::Rgb(0x8e97ff)), outlined.RingOf(White)}).first;
    }
    return &found->second;
}

void LegendStage::LightUp(const CutleryInstance* piece, Glow glow, float alpha) {
    const SpriteRenderer* renderer = piece ? piece->visualRenderer.Get() : nullptr;
    if (alpha <= 0 || !renderer || !renderer->EnabledSelf()) return;
    Sprite* sprite = renderer->GetSprite();
    const auto* images = LooksOf(sprite);
    if (!images) return;
    const TexelImage& image = (*images)[std::size_t(glow)];
    const Node& node = renderer->GetNode();
    // The outline and the ring each add a texel on every side. The first two pictures have grown
    // by one, the last two by both, and the anchor must move along.
    const float margin = glow < Glow::BlueHalo ? 1 : 2, height = sprite->PixelRect().height;
    const Vec2 pivot = sprite->PivotPixels(), at = field->WorldToTexel(node.Position().XY()), scale = node.WorldScale();
    // The angle is negated because y points down in texels. The pivot's height is turned over
    // above for the same reason.
    image.Draw(*field, at.x, at.y, margin + pivot.x, margin + height - pivot.y,
               {.k = field->TexelsPerUnit() / sprite->PixelsPerUnit(), .rot = -node.Angle() * DegToRad, .sx = scale.x, .sy = scale.y, .alpha = alpha});
}

std::vector<Ref<CutleryInstance>> LegendStage::TallTargets(int want) {
    std::vector<CutleryInstance*> standing;
    for (CutleryInstance* piece : CutleryInstance::Active)
        if (piece->IsGrounded() && piece->visualRenderer && piece->visualRenderer->EnabledSelf()) standing.push_back(piece);
    const auto height = [](const CutleryInstance* piece) { return piece->visualRenderer->WorldBounds().height; };
    std::ranges::stable_sort(standing, [&](const CutleryInstance* a, const CutleryInstance* b) {
        return a->def->tier != b->def->tier ? a->def->tier > b->def->tier : height(a) > height(b);
    });

    std::vector<Ref<CutleryInstance>> picked;
    // Three passes at distances of 2.2, 1.32 and about 0.79: well spread pieces first, closer ones
    // only if too few were found. The result can still be shorter than asked.
    for (float apart = 2.2f; apart > 0.5f && int(picked.size()) < want; apart *= 0.6f)
        for (CutleryInstance* piece : standing) {
            if (int(picked.size()) >= want) break;
            // One that was picked already is too near to itself.
            const auto tooNear = [&](const Ref<CutleryInstance>& other) {
                return Distance(other->GetNode().Position().XY(), piece->GetNode().Position().XY()) < apart;
            };
            if (std::ranges::none_of(picked, tooNear)) picked.push_back(piece);
        }
    if (picked.size() > 1) {
        // Moves the one with the lowest ground to the end and keeps the order of the others: a, b,
        // c with a lowest becomes b, c, a.
        const auto lowest = std::ranges::min_element(picked, {}, [](const Ref<CutleryInstance>& piece) { return piece->GroundY(); });
        std::rotate(lowest, lowest + 1, picked.end());
    }
    return picked;
}

// --- The counter ---

void LegendStage::BuildPlus() {
    Node* canvas = Node::CreateRect("LegendPlus", root);
    canvas->Add<Canvas>()->order = OverlayOrder;
    plus = UiKit::MakeText(canvas, {}, TextRole::Stamp, TextAnchor::MiddleCenter, Color::White());
    plus->GetNode().name = "Plus";
    plus->GetNode().SetAnchor({0, 0});
    plus->GetNode().SetSizeDelta({360, 120});
}

void LegendStage::ShowPlus(int count, Vec2 texel, float age) {
    // The same 1.1 s as PlusSeconds in JackpotScene.cpp, which keeps its scene alive for the
    // counter. It must be called again in each frame, as Clear hides it.
    constexpr float seconds = 1.1f, height = 42 / 1080.f;
    const float p = age / seconds;
    if (p >= 1) return;
    if (!plus) BuildPlus();
    plusShown = true;
    // Starts 6 texels above the point and has risen to 26 after about 0.69 s, then stands still.
    const float rise = 20 * Ease::OutCubic(Clamp01(std::min(1.f, 1.6f * p))) + 6, pixels = overlay->OverlayPx();
    // The anchor is the lower left corner, so y is turned over; rounding keeps the text on whole
    // pixels.
    plus->GetNode().SetAnchoredPosition({Round(texel.x * pixels), Round(float(Screen::Height()) - pixels * (texel.y - rise))});
    const int size = UiFonts::ScreenSize(TextRole::Stamp, UiScale::RefHeight() * height);
    plus->SetSize(float(size));
    plus->GetNode().GetOrAdd<PixelOutline>()->Configure(Color32(42, 22, 6), float(size) / float(UiFonts::Em(TextRole::Stamp)));
    plus->SetText(fmt::format("+{}", count));
    plus->SetColor({1, 0.824f, 0.247f});
    // Opaque for the first 70% of the time, then fading evenly: half at p = 0.85.
    plus->SetRenderAlpha(p < 0.7f ? 1 : 1 - (p - 0.7f) / 0.3f);
}

// --- What else they need ---

bool LegendStage::Calm() { return GameSettings::ReduceFlashing(); }

void LegendStage::Shake(float trauma) {
    if (trauma <= 0 || !LevelBurstFx::Instance) return;
    trauma = std::min(trauma, 1.f);
    // The square keeps small shakes faint: 0.3 gives 0.015 and 0.85 gives 0.12. The time grows
    // evenly with the trauma but doesn't drop under 0.12 s.
    LevelBurstFx::Instance->Shake(trauma * trauma / 6, std::max(0.12f, trauma / 1.6f), FxWeight::Big);
}

void LegendStage::Sound(std::string_view boon, std::string_view layer, float semitones, int variant) {
    if (AudioPool::Instance) AudioPool::Instance->PlayLegend(boon, layer, semitones, variant, 1);
}
float LegendStage::Lead(std::string_view boon, std::string_view layer) { return AudioPool::LegendLead(boon, layer); }

} // namespace Marrowvane
