/*
 * Turns landings on a fruit into marks in a mask picture and lets the glow of new tears die down.
 * The stamping methods only add to `pending`; LateUpdate ages what waits there, moves `settled` to
 * the end of the queue and, when the picture is wanted, has DrawFirst build one mesh of tears and
 * one of cracks. Fading gathers in `undrawnFade` until the next drawing, which applies it before
 * the new marks. Around a wipe, BeginUnder comes before FlushPendingClear: between them drawings
 * go into both textures, and the second then replaces the first.
 */
#include "surfaces/ErosionMask.h"

#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Drawing.h"
#include "kit/UiScale.h"
#include "platform/FieldScale.h"
#include "platform/IntensityDirector.h"
#include "run/LevelController.h"
#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {
namespace {

// Going over this draws the oldest and leaves half as many waiting: with 193 settled, 97 are drawn
// and 96 stay.
constexpr std::size_t MostWaiting = 192;
constexpr float Step = 1.f / 255;  // the masks know no smaller one

float Between(ErosionAtlases::Span span, float t) { return LerpUnclamped(span.low, span.high, t); }
std::uint8_t ToByte(float value) { return std::uint8_t(RoundToInt(Clamp01(value) * 255)); }

const ShaderId MainTex("_MainTex"), ChannelMask("_ChannelMask"), SrcBlend("_SrcBlend"), DstBlend("_DstBlend"), Fade("_Decay"), MaskRect("_MaskRect");

} // namespace

// --- The curves ---

float ErosionMask::Intensity(float damageFraction) const {
    // The logarithm lifts small landings: with a scale of 1000, a hundredth of the fruit gives
    // log(11) / log(1001), about 0.35, and a tenth about 0.67. The scale must stay above zero, or
    // the divisor is zero.
    return Clamp01(std::log(1 + Clamp01(damageFraction) * impactScale) / std::log(1 + impactScale));
}

float ErosionMask::DamageFractionForIntensity(float intensity) const {
    // The inverse of Intensity, so both must change together: 0.5 gives (sqrt(1001) - 1) / 1000,
    // about 0.031.
    return Clamp01((std::pow(1 + impactScale, Clamp01(intensity)) - 1) / impactScale);
}

// Stretches what lies above crackStart to 0 to 1: with 0.3, an intensity of 0.67 becomes about
// 0.53. Anything below it gives 0, which still leaves the low end of a style's crack chance. The
// 0.01 keeps a crackStart of 1 from dividing by zero.
float ErosionMask::CrackIntensity(float damageFraction) const {
    return Clamp01((Intensity(damageFraction) - crackStart) / std::max(1 - crackStart, 0.01f));
}

// --- Stamps ---

const ErosionAtlases::Break& ErosionMask::CurrentBreak() const {
    // The override wins over the level's style; without a fruit, a level or a surface it is Raw,
    // which Created has prewarmed.
    if (styleOverride) return ErosionAtlases::Of(*styleOverride);
    const LevelDef* level = fruit ? fruit->CurrentLevel() : nullptr;
    return ErosionAtlases::Of(level && level->surface ? level->surface->style : SurfaceStyle::Raw);
}

void ErosionMask::Stamp(Vec2 at, float damageFraction) {
    const ErosionAtlases::Break& breaks = CurrentBreak();
    const float crackIntensity = CrackIntensity(damageFraction), intensity = Intensity(damageFraction);
    float crack = 0;
    // When the chance fails, crack stays 0 and BuildMesh leaves it out, though the stamp still
    // carries a crack scale.
    if (Random::Value() < Between(breaks.crackChance, crackIntensity)) crack = Random::Range(0.7f, 1.f) * Between(crackStrengthByIntensity, crackIntensity);
    // Busy play glows less.
    const float fresh = Between(freshByIntensity, intensity) * LerpUnclamped(1, look.freshDensityFloor, Clamp01(IntensityDirector::Density()));
    const float tear = LerpUnclamped(look.tearFloor, deepestTear, intensity);
    // Squaring keeps middling tears small: an intensity of 0.5 counts as 0.25 and gives a scale of
    // about 1.64 from the span 0.85 to 4, before the random factor.
    const float tearScale = Between(brushScaleByIntensity, intensity * intensity) * Random::Range(brushRandomScale.low, brushRandomScale.high);
    const float crackScale = Between(breaks.crackScale, crackIntensity) * Random::Range(0.85f, 1.15f);
    Enqueue(at, tear, crack, fresh, tearScale, crackScale);
}

void ErosionMask::StampRaw(Vec2 at, float tear, float crack, float scale) { Enqueue(at, Clamp01(tear), Clamp01(crack), 1, scale, scale); }

// One tear without a crack, then cracks without a tear, each as a stamp of its own. A zero
// strength keeps a stamp out of the other kind's mesh, and the zero fresh of the cracks starts no
// glow.
void ErosionMask::StampShatter(Vec2 at, float tear, float scale, float crack, int count) {
    const ErosionAtlases::Break& breaks = CurrentBreak();
    const float jitter = breaks.JitterDegrees(look.brushRotationJitterDegrees);
    // Drawn here and handed to Enqueue, because the ring below must be turned by the same angle as
    // the tear.
    const float angle = Random::Range(-jitter, jitter) * DegToRad;
    Enqueue(at, Clamp01(tear), 0, 1, scale, 0, angle);
    // Rounds to the nearest whole: a chance of 0.5 and a count of 5 give 3 cracks. With none, the
    // loop doesn't run, so the division by `cracks` can't meet a zero.
    const int cracks = FloorToInt(breaks.crackChance.high * float(count) + 0.5f);
    const float radius = brushRadius * scale * FieldScale::Value() * 0.75f;
    const float c = std::cos(angle), s = std::sin(angle);
    for (int i = 0; i < cracks; ++i) {
        const float stray = Random::Range(-0.35f, 0.35f), far = Random::Range(0.85f, 1.1f) * radius;
        // Crack i sits at i / cracks of a full turn, moved by at most 0.35 of the spacing.
        // Neighbours thus keep at least 0.3 of it between them and stay in order.
        const float around = (stray + float(i)) * 2 * Pi / float(cracks);
        // The ring is flattened like the brush, then turned with it, so that the cracks follow the
        // tear's outline.
        const Vec2 local{far * std::cos(around), far * brushAspect * std::sin(around)};
        const float strength = Clamp01(crack) * Random::Range(0.8f, 1.f), crackScale = breaks.crackScale.high * Random::Range(0.8f, 1.f);
        Enqueue(at + Vec2{local.x * c - local.y * s, local.x * s + local.y * c}, 0, strength, 0, 0, crackScale);
    }
}

// Everything random about a stamp's shape is settled here and not at drawing, so a stamp that
// waits many frames, or goes into both textures, looks the same. The crack scale is capped here
// for all callers.
void ErosionMask::Enqueue(Vec2 at, float tear, float crack, float fresh, float tearScale, float crackScale, std::optional<float> angle) {
    const ErosionAtlases::Break& breaks = CurrentBreak();
    const float jitter = breaks.JitterDegrees(look.brushRotationJitterDegrees);
    PendingStamp stamp{at, tear, crack, fresh, tearScale, std::min(crackScale, CrackScaleMax)};
    stamp.angle = angle ? *angle : Random::Range(-jitter, jitter) * DegToRad;
    stamp.crackAngle = breaks.CrackRotates() ? Random::Range(0.f, 2 * Pi) : 0;
    stamp.tearVariant = look.useTearVariants ? Random::Range(0, ErosionAtlases::TearVariants) : 0;
    stamp.crackVariant = Random::Range(0, ErosionAtlases::CrackVariants);
    stamp.mirror = look.mirrorTearBrush && Random::Value() < 0.5f;
    pending.push_back(stamp);
}

// --- Once a frame ---

void ErosionMask::LateUpdate() {
    // Must come first: a changed view clears the queue as well as the mask, and nothing of the old
    // view may be drawn into the new rectangle.
    FitRectToCamera(false);
    if (fadeLeft <= 0 && pending.empty()) return;
    // Taken before the loop, since Glow sets fadeLeft anew and this frame's stamps must not pay
    // for time before them.
    const float fade = fadeLeft > 0 ? StepFade() : 0;
    undrawnFade += fade;
    for (std::size_t i = 0; i < pending.size(); ++i) {
        // A settled stamp isn't in the mask yet, so the fade drawn there misses it; its own glow
        // is lowered by the same amount instead. Newer ones start at full strength.
        if (i < settled) pending[i].fresh = std::max(0.f, pending[i].fresh - fade);
        else if (pending[i].tear > 0) Glow(pending[i]);
    }
    settled = pending.size();
    if (!Picture::Available() || Picture::ShowsWorld() || (shownApart && Picture::DrawsThisFrame())) Draw();
    else if (settled > MostWaiting) DrawFirst(settled - MostWaiting / 2);  // seldom, for each time the glow fades all over the mask
}

void ErosionMask::Glow(const PendingStamp& stamp) {
    // The brush may be turned, so a square has to hold its corners. With an aspect of 0.45 they
    // lie sqrt(1 + 0.45 * 0.45), about 1.097 half widths, from the centre, just within the 1.1.
    // Glow outside this rectangle would not be faded.
    const Rect here = Rect::Around(stamp.position, Vec2{2, 2} * (FieldScale::Value() * stamp.tearScale * brushRadius * 1.1f));
    // The old area may be dropped only when it owes nothing, including fading that was counted but
    // not drawn; otherwise the two are joined.
    glowing = fadeLeft <= 0 && undrawnFade <= 0 ? here
                                                : Rect::FromEdges(std::min(glowing.Left(), here.Left()), std::min(glowing.Bottom(), here.Bottom()),
                                                                  std::max(glowing.Right(), here.Right()), std::max(glowing.Top(), here.Top()));
    fadeLeft = FullFade;
}

// The field is seen again, or someone asked for this frame's picture only after the updates.
void ErosionMask::CatchUp() {
    // Leaves stamps asked for since the last LateUpdate in the queue; they aren't settled yet.
    if ((settled > 0 || undrawnFade > 0) && Picture::ShowsWorld()) Draw();
}

// Fades in whole steps of the mask. What a step takes too much is given back later, so that the mean rate is right.
float ErosionMask::StepFade() {
    fadeAcc += Time::RealDelta() / std::max(look.freshSeconds, 0.01f);
    // Rounding up means that the smallest amount due takes a whole step. At 60 frames a second and
    // 0.22 seconds about 19.3 steps are due, 20 are taken, and fadeAcc goes on at about -0.7 of a
    // step.
    float fade = std::min(std::ceil(fadeAcc * 255) / 255, fadeLeft);
    if (fade >= Step) {
        fadeAcc -= fade;
        fadeLeft -= fade;
    } else fade = 0;
    // Less than one step can't be shown in a byte, so the fade ends here and the accumulator
    // starts clean for the next glow.
    if (fadeLeft < Step) {
        fadeLeft = fadeAcc = 0;
        fade += 2 * Step;  // and what rounding has left
    }
    return fade;
}

// Draws the oldest `count` stamps and removes them. They leave the queue even if there is no
// material or texture to draw with, so it can't grow without end. Callers count settled stamps
// only, which lie at the front.
void ErosionMask::DrawFirst(std::size_t count) {
    const auto drawn = std::span(pending).first(std::min(count, pending.size()));
    int tears = 0, cracks = 0;
    if (!drawn.empty()) {
        BindAtlases();
        tears = BuildMesh(*tearMesh, Kind::Tear, drawn);
        cracks = BuildMesh(*crackMesh, Kind::Crack, drawn);
    }
    if (tears > 0 && fadeLeft > 0) fadeLeft = FullFade;  // glows that waited add up where they overlap
    DrawInto(maskTexture, tears, cracks);
    if (underActive) DrawInto(underTexture, tears, cracks);
    settled -= std::min(settled, drawn.size());
    pending.erase(pending.begin(), pending.begin() + std::ptrdiff_t(drawn.size()));
    // Only now, as DrawInto needs the sum for each of the two textures.
    undrawnFade = 0;
}

void ErosionMask::DrawInto(Texture* target, int tears, int cracks) {
    if (!target || !tearMaterial) return;
    DirectDrawing drawing(*target);
    // Before the new stamps, or their glow would be dimmed by time that passed before they were
    // drawn.
    if (undrawnFade > 0) {
        fadeMaterial->SetFloat(Fade, undrawnFade);
        const Vec2 corner = glowing.Min() - worldRect.Min();
        // Places the unit quad over the glowing part in fractions of the mask: in a view 12.6 wide
        // that begins at -7, an edge at -0.7 lands at 6.3 / 12.6 = 0.5.
        drawing.Draw(*fadeMesh, *fadeMaterial, 1, {glowing.width / worldRect.width, 0, 0, glowing.height / worldRect.height,
                                                   corner.x / worldRect.width, corner.y / worldRect.height});
    }
    // Set at each drawing, so that a change of `look` works at once.
    tearMaterial->SetFloat(SrcBlend, look.softAccumulation ? 4 : 1);
    if (tears > 0) drawing.Draw(*tearMesh, *tearMaterial);
    if (cracks > 0) drawing.Draw(*crackMesh, *crackMaterial);
}

// Builds one quad for each stamp that has this kind of mark and returns their number; zero tells
// DrawInto to skip the mesh. Positions become fractions of worldRect as it is now, not as it was
// when the stamp was asked for.
int ErosionMask::BuildMesh(Mesh& mesh, Kind kind, std::span<const PendingStamp> stamps) const {
    mesh.Clear();
    const float field = FieldScale::Value();
    int count = 0;
    for (const PendingStamp& stamp : stamps) {
        const bool torn = kind == Kind::Tear;
        if ((torn ? stamp.tear : stamp.crack) <= 0) continue;
        const float angle = torn ? stamp.angle : stamp.crackAngle, c = std::cos(angle), s = std::sin(angle);
        const float halfWidth = field * (torn ? stamp.tearScale * brushRadius : stamp.crackScale * crackRadius);
        const float halfHeight = torn ? halfWidth * brushAspect : halfWidth;
        const float tile = 1.f / float(torn ? ErosionAtlases::TearVariants : ErosionAtlases::CrackVariants);
        // Variant 2 of 4 tears covers 0.5 to 0.75 of the strip; swapping the edges mirrors the
        // brush without a picture of its own.
        float left = tile * float(torn ? stamp.tearVariant : stamp.crackVariant), right = left + tile;
        if (torn && stamp.mirror) std::swap(left, right);
        const std::uint8_t depth = ToByte(torn ? stamp.tear : stamp.crack);
        // Red and green both carry the depth; the channel masks set in Created let tears write
        // only red and blue, and cracks only green.
        const Color32 color{depth, depth, torn ? ToByte(stamp.fresh) : depth, 255};
        const Vec2 centre = stamp.position - worldRect.Min();
        const auto corner = [&](float x, float y, float u, float v) {
            mesh.vertices.push_back({Vec3{(centre.x + x * c - y * s) / worldRect.width, (centre.y + y * c + x * s) / worldRect.height}, color, {u, v}});
        };
        const auto first = std::uint32_t(mesh.vertices.size());
        corner(-halfWidth, -halfHeight, left, 0);
        corner(halfWidth, -halfHeight, right, 0);
        corner(-halfWidth, halfHeight, left, 1);
        corner(halfWidth, halfHeight, right, 1);
        for (std::uint32_t i : {0, 2, 1, 2, 3, 1}) mesh.indices.push_back(first + i);
        ++count;
    }
    mesh.Changed();
    return count;
}

// --- Brushes ---

Texture* ErosionMask::Atlas(Kind kind, std::string_view name) {
    const bool torn = kind == Kind::Tear;
    // An entry of the map keeps its place when others are added, so the reference holds. The
    // pixels are drawn once per name and kept for later levels.
    Owned<Texture>& atlas = (torn ? tearAtlases : crackAtlases)[std::string(name)];
    if (!atlas) {
        const int size = torn ? ErosionAtlases::TearSize : ErosionAtlases::CrackSize;
        const int variants = torn ? ErosionAtlases::TearVariants : ErosionAtlases::CrackVariants;
        atlas = ErosionAtlases::ToTexture(torn ? ErosionAtlases::TearPixels(name, size, variants) : ErosionAtlases::CrackPixels(name, size, variants),
                                          size * variants, size, (torn ? "ErosionTear " : "ErosionCrack ") + std::string(name));
    }
    return atlas;
}

void ErosionMask::BindAtlases() {
    if (!tearMaterial) return;
    // One strip of each kind serves the whole batch, chosen by the style at drawing time.
    const ErosionAtlases::Break& breaks = CurrentBreak();
    const auto bind = [](Material& material, Texture* atlas) { if (material.GetTexture(MainTex) != atlas) material.SetTexture(MainTex, atlas); };
    bind(*tearMaterial, Atlas(Kind::Tear, breaks.brush));
    bind(*crackMaterial, Atlas(Kind::Crack, breaks.crack));
}

void ErosionMask::PrewarmAtlases(SurfaceStyle style) {
    const ErosionAtlases::Break& breaks = ErosionAtlases::Of(style);
    Atlas(Kind::Tear, breaks.brush);
    Atlas(Kind::Crack, breaks.crack);
}

// --- The view ---

void ErosionMask::FitRectToCamera(bool force) {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    const float aspect = float(Screen::Width()) / float(std::max(Screen::Height(), 1));
    const bool scaled = UiScale::Active();
    // Without UI scaling the first half height seen is kept, so a later zoom of the camera neither
    // moves the marks nor clears them.
    if (!scaled && fittedOrtho < 0) fittedOrtho = camera->halfHeight;
    const float ortho = scaled ? UiScale::Ortho() : fittedOrtho;
    const Vec2 centre = scaled ? UiScale::CameraRest().XY() : camera->GetNode().Position().XY();
    // Small differences are ignored because a new fit costs all marks.
    if (!force && std::abs(aspect - fittedAspect) < 0.005f
        && (!scaled || std::abs(ortho - fittedOrtho) <= 1e-6f * std::max(std::abs(ortho), std::abs(fittedOrtho)))) return;
    fittedOrtho = ortho;
    fittedAspect = aspect;
    // Half sizes, doubled: an aspect of 1.6 and a half height of 5 give (8 + 1) * 2 = 18 by 12,
    // with a margin of 1 on each side.
    worldRect = Rect::Around(centre, Vec2{aspect * ortho + EdgeMargin, ortho + EdgeMargin} * 2);
    if (surface) {
        if (Material* material = surface->GetMaterial()) material->SetVector(MaskRect, {worldRect.x, worldRect.y, worldRect.width, worldRect.height});
        surface->SetUnderMaskRect(worldRect);
    }
    if (!force) Clear();  // the old marks lie elsewhere now
}

// --- Clearing and wipes ---

void ErosionMask::Clear() {
    // Stamps and owed fading go too, or they would appear on the emptied mask.
    pending.clear();
    settled = 0;
    undrawnFade = fadeLeft = fadeAcc = 0;
    if (maskTexture) DirectDrawing(*maskTexture).Clear(Color::Black());
    if (underActive && underTexture) DirectDrawing(*underTexture).Clear(Color::Black());
}

void ErosionMask::BeginUnder() {
    if (!underTexture) return;
    // Must run before underActive is set, or these stamps would mark the next fruit as well. Those
    // of the current frame stay in the queue and go into both.
    if (settled > 0) Draw();  // what waits is the old fruit's
    DirectDrawing(*underTexture).Clear(Color::Black());
    underActive = true;
    if (surface) surface->SetUnderErosionMask(underTexture);
}

void ErosionMask::FlushPendingClear() {
    if (underActive) {
        // While both textures are still drawn into, so that the copy below has these marks.
        if (settled > 0) Draw();
        // A clearing that OnLevelChanged put off is dropped, since the copy overwrites the old
        // marks anyway, and Clear would also lose the stamps still waiting.
        underActive = clearPending = false;
        if (maskTexture) underTexture->CopyTo(*maskTexture);
        if (surface) surface->SetUnderErosionMask(nullptr);
    } else if (clearPending) {
        clearPending = false;
        Clear();
    }
}

void ErosionMask::OnLevelChanged() {
    // The old fruit's marks are still needed while it is wiped away; FlushPendingClear does the
    // clearing afterwards.
    if (SurfaceRenderer::Instance && SurfaceRenderer::Instance->IsWiping()) clearPending = true;
    else Clear();
}

// --- Life ---

void ErosionMask::Created() {
    Instance = this;
    authoredLook = look;
    const auto target = [&](const char* name) {
        Texture* texture = Texture::CreateTarget(width, height, TextureFormat::Rgba8, Filter::Bilinear);
        if (texture) texture->name = name;
        return texture;
    };
    maskTexture = target("ErosionMask");
    underTexture = target("ErosionMask Under");
    if (underTexture) DirectDrawing(*underTexture).Clear(Color::Black());
    // Without a stamp material the three copies stay empty and DrawInto does nothing.
    if (stampMaterial) {
        const auto copy = [&](const char* name, Vec4 channels) {
            Material* material = stampMaterial->Copy();
            material->name = name;
            material->SetVector(ChannelMask, channels);
            material->SetFloat(SrcBlend, 1);
            material->SetFloat(DstBlend, 1);
            return material;
        };
        tearMaterial = copy("ErosionStamp Tear (Instance)", {1, 0, 1, 0});
        crackMaterial = copy("ErosionStamp Crack (Instance)", {0, 1, 0, 0});
        fadeMaterial = copy("ErosionStamp Decay (Instance)", {});
    }
    pending.reserve(256);
    tearMesh = Mesh::Create();
    crackMesh = Mesh::Create();
    fadeMesh = Mesh::Create();
    fadeMesh->AddQuad({0, 0, 1, 1}, {0, 0, 1, 1}, {255, 255, 255, 255});
    fadeMesh->Changed();
    PrewarmAtlases(SurfaceStyle::Raw);
    Camera::OnBeginFrame.Add(this, &ErosionMask::CatchUp);
    Clear();
}

void ErosionMask::Start() {
    if (surface) {
        surface->SetErosionMask(maskTexture);
        surface->SetUnderErosionMask(nullptr);
    }
    // Forced, so that the surface gets its rectangle even if the view would count as unchanged;
    // this doesn't clear the mask.
    FitRectToCamera(true);
    if (fruit) fruit->OnLevelChanged.Add(this, &ErosionMask::OnLevelChanged);
}

void ErosionMask::Destroyed() {
    if (fruit) fruit->OnLevelChanged.Remove(this, &ErosionMask::OnLevelChanged);
}

} // namespace Marrowvane
