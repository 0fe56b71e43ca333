// How a minion looks; what it does stands in MiniFruitController.cpp.

#include "game/minions/MiniFruitController.h"

#include "engine/picture/Renderer.h"
#include "engine/picture/Rig.h"
#include "game/cutlery/CutleryShadow.h"
#include "game/platform/FieldScale.h"
#include "game/ui/kit/UiMotion.h"

#include <unordered_map>

namespace Marrowvane {
namespace {

constexpr float SuperBodyScale = 1.7f, GlowDiameter = 1.9f;
constexpr Color SuperTint{1, 0.86f, 0.45f}, GlowColor{1, 0.82f, 0.3f};
constexpr float BlinkMin = 3, BlinkMax = 6, BlinkSeconds = 0.12f;
constexpr float CheerSeconds = 0.3f, CheerHeight = 0.3f;
constexpr std::string_view EyeName = "Namo_Eye", ShadowName = "Shadow";

double In(float least, float most) { return Time::Now() + double(Random::Range(least, most)); }

} // namespace

// --- Made once ---

void MiniFruitController::Created() {
    if (body) {
        // PlaceBody overwrites the body's scale, so the rig's own size has to be read before that.
        // A scale near 0 is passed over, because multiplying by it would make the body vanish.
        if (const float scale = std::abs(body->LocalScale().y); scale > 0.0001f) rigBaseScale = scale;
        bodyRest = body->LocalPosition();
    }
    restPhase = Random::Value() * 2 * Pi;
    if (!sortingGroup) sortingGroup = GetNode().GetOrAdd<OrderGroup>();
}

void MiniFruitController::Start() {
    PickWander(Clearing::Now());
    AddShadow();
    // This comes after the shadow because the glow goes below the lowest part it finds: with that
    // part at order 0, the shadow takes -1 and the glow -2.
    if (superMode) AddGlow();
    for (const Part& part : parts)
        if (part.renderer && part.renderer->GetNode().name == EyeName) {
            eye = part.renderer;
            eyeOpen = eye->GetSprite();
            break;
        }
}

void MiniFruitController::CacheParts() {
    // Only the first call that finds parts fills the list, so a tint shown later is never taken
    // for a part's own colour.
    if (!body || !parts.empty()) return;
    for (SpriteRenderer* part : body->AllInChildren<SpriteRenderer>(true)) parts.push_back({part, part->color});
}

void MiniFruitController::AddShadow() {
    Node& parent = body ? *body : GetNode();
    if (parent.Find(ShadowName)) return;
    const SpriteRenderer* lowest = nullptr;
    for (const SpriteRenderer* part : parent.AllInChildren<SpriteRenderer>())
        if (!lowest || part->Order() < lowest->Order()) lowest = part;
    if (!lowest) return;
    auto* shadow = Node::Create(std::string(ShadowName), &parent)->Add<SpriteRenderer>();
    CutleryShadow::ApplyLook(shadow);
    shadow->color = shadowColor;
    shadow->SetOrder(lowest->Order() - 1);
    shadow->GetNode().SetLocalPosition({0, shadowY});
    shadow->GetNode().SetLocalScale(CutleryShadow::QuadScale(shadow->GetSprite(), shadowSize.x, shadowSize.y));
}

void MiniFruitController::AddGlow() {
    if (glow) return;
    int order = -9;
    bool any = false;
    for (const SpriteRenderer* part : GetNode().AllInChildren<SpriteRenderer>()) {
        if (any && part->Order() >= order) continue;
        order = part->Order();
        any = true;
    }
    glow = Node::Create("SuperGlow", &GetNode())->Add<SpriteRenderer>();
    CutleryShadow::ApplyLook(glow);  // an even disc of the field's texels
    glow->SetOrder(order - 1);
    glow->GetNode().SetLocalPosition({bodyRest.x, bodyRest.y});
}

// Works once, since a second call would enlarge and tint the minion again.
void MiniFruitController::MakeSuper() {
    if (superMode) return;
    superMode = true;
    bodyScale *= SuperBodyScale;
    // No field scale comes near -1, so the next PlaceBody has to apply the new body scale.
    appliedFieldScale = -1;
    // The tint goes into the stored colours, not just the renderers, so that it outlasts the
    // changes of the rest tint.
    for (Part& part : parts)
        if (part.renderer && part.renderer->GetNode().name != ShadowName) part.color = part.color * SuperTint;
    ShowTint();
}

// --- In every frame ---

void MiniFruitController::StepLook() {
    PlaceBody();
    // Whoever stands lower on the field is drawn in front: feet at 1.25 give order -125, feet at 1
    // give -100.
    if (const int order = -RoundToInt(FeetPoint().y * 100); sortingGroup->order != order) sortingGroup->order = order;
    StepGlow();
    StepBlink();
}

void MiniFruitController::PlaceBody() {
    if (!body) return;
    const float field = FieldScale::Value();
    if (facing != appliedFacing || !Approximately(field, appliedFieldScale)) {
        const float scale = field * bodyScale * rigBaseScale;
        body->SetLocalScale({scale * float(facing), scale});
        appliedFacing = facing;
        appliedFieldScale = field;
    }
    if (IsResting()) return;
    const float u = float(Time::Real() - cheerAt) / CheerSeconds;
    // The hop is a parabola: at a field scale of 1 it reaches 0.225 after a quarter of the time
    // and 0.3 at the half. Before a delayed cheer starts u is below 0, and the body stays at its
    // rest position.
    const float up = u > 0 && u < 1 ? field * 4 * u * (1 - u) * CheerHeight : 0;
    body->SetLocalPosition(bodyRest + Vec3{0, up});
}

void MiniFruitController::Cheer(float delay) {
    if (!IsResting()) cheerAt = Time::Real() + double(std::max(0.f, delay));
}

void MiniFruitController::StepGlow() {
    if (!glow) return;
    // The pulse runs from 0 to 1, which moves the alpha between 0.3 and 0.5 and the size between
    // 94 and 100 percent. The random phase keeps minions from glowing in step.
    const float pulse = 0.5f + 0.5f * float(std::sin(3.2 * Time::Now() + double(restPhase)));
    glow->color = GlowColor.WithAlpha(0.3f + 0.2f * pulse);
    const float size = GlowDiameter * FieldScale::Value() * (0.94f + 0.06f * pulse);
    glow->GetNode().SetLocalScale(CutleryShadow::QuadScale(glow->GetSprite(), size, size));
}

// Two times hold the state: blinkUntil is at least 0 while the eye is closed, and blinkAt is below
// 0 while no blink is planned. Resting opens the eye and unsets both, so a minion that gets up
// plans its first blink anew.
void MiniFruitController::StepBlink() {
    if (!eye || !eyeOpen) return;
    const double now = Time::Now();
    if (IsResting()) {
        if (blinkUntil >= 0) eye->SetSprite(eyeOpen);
        blinkUntil = blinkAt = -1;
    } else if (blinkUntil >= 0) {
        if (now < blinkUntil) return;
        eye->SetSprite(eyeOpen);
        blinkUntil = -1;
        blinkAt = In(BlinkMin, BlinkMax);
    } else if (blinkAt < 0) {
        blinkAt = In(0.5f, BlinkMax);
    } else if (now >= blinkAt) {
        if (Sprite* closed = UiMotion::Reduced() ? nullptr : ClosedEye(eyeOpen)) {
            eye->SetSprite(closed);
            blinkUntil = now + double(BlinkSeconds);
        } else {
            // With reduced motion, or without a picture of the closed eye, the blink is skipped
            // and the next one planned, which saves trying again in every frame.
            blinkAt = In(BlinkMin, BlinkMax);
        }
    }
}

void MiniFruitController::SetRestTint(bool on) {
    if (std::exchange(tinted, on) != on) ShowTint();
}

void MiniFruitController::ShowTint() {
    for (const Part& part : parts)
        if (part.renderer && part.renderer->GetNode().name != ShadowName) part.renderer->color = tinted ? part.color * restTint : part.color;
}

// --- The closed eye ---

namespace {

// Derives a closed eye from the open one's pixels, with the same size, pivot and scale so that the
// two can be swapped in place. Gives null when the texture can't be read or the sprite has no
// pixel of at least half opacity.
Sprite* DrawClosedEye(const Sprite& open) {
    const Texture* texture = open.GetTexture();
    if (!texture || !texture->Readable()) return nullptr;
    const Rect& rect = open.PixelRect();
    const int left = RoundToInt(rect.x), bottom = RoundToInt(rect.y), width = RoundToInt(rect.width), height = RoundToInt(rect.height);
    if (height < 1) return nullptr;

    // Which columns have anything, and between which rows.
    std::vector<char> column(std::size_t(std::max(width, 0)));
    int lowest = height, highest = -1;
    Color32 ink{13, 13, 16};
    bool inked = false;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const Color32 pixel = texture->Pixel(left + x, bottom + y);
            if (pixel.a < 128) continue;
            column[std::size_t(x)] = true;
            lowest = std::min(lowest, y);
            highest = y;
            // The first fully opaque pixel, searched from the bottom row up, gives the lash its
            // colour. If there is none, the dark default stays.
            if (pixel.a == 255 && !std::exchange(inked, true)) ink = pixel;
        }
    if (highest < 0) return nullptr;

    // A lash through each run of columns, thinner where it is alone.
    Texture* closed = Texture::Create(width, height);
    closed->name = "NamoEyeClosed";
    // The lash lies about a third of the way up: with rows 2 to 22 in use it is row 2 + 7 = 9. The
    // upper limit leaves room for a second row above it.
    const int row = Clamp(lowest + RoundToInt(0.35f * float(highest - lowest)), 0, std::max(height - 2, 0));
    for (int x = 1; x < width - 1; ++x) {
        const int beside = column[std::size_t(x - 1)] + column[std::size_t(x + 1)];
        // The end columns of a run have one neighbour and are left out. A run from 3 to 7 gives a
        // lash from 4 to 6, two rows thick, while a column that stands alone gets a single texel.
        if (!column[std::size_t(x)] || beside == 1) continue;
        const auto at = [&](int y) { return std::size_t(y * width + x); };
        closed->Pixels()[at(row)] = ink.WithAlpha(255);
        if (beside == 2 && row + 1 < height) closed->Pixels()[at(row + 1)] = ink.WithAlpha(255);
    }
    closed->Apply();
    Sprite* sprite = Sprite::Create(closed, open.Pivot(), open.PixelsPerUnit());
    sprite->name = closed->name;
    return sprite;
}

} // namespace

Sprite* MiniFruitController::ClosedEye(Sprite* open) {
    static auto& drawn = *new std::unordered_map<Ref<Sprite>, Ref<Sprite>>;
    if (!open) return nullptr;
    // Minions with the same open sprite share one closed eye. A failed drawing is kept as null
    // too, so it isn't tried again.
    const auto [entry, fresh] = drawn.try_emplace(open);
    if (fresh) entry->second = DrawClosedEye(*open);
    return entry->second;
}

} // namespace Marrowvane
