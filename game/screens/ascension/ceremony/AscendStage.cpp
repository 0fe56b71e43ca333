/*
 * Puts the ceremony together on one canvas and works out, for each moment, how the pot stands, how
 * the light falls and what is visible. The constructor adds the nodes from back to front. On each
 * Draw a pose is computed from the time alone, the stage is shaken, and the light is derived from
 * both; cloth, pot, lights, burst and flash then share these values. The cloth draws its own light
 * once it moves, and from then on the light nodes cover just the pot. After Uncover, Draw has to
 * be called with `uncovered` set.
 */
#include "ascension/ceremony/AscendStage.h"

#include "engine/canvas/Canvas.h"
#include "engine/core/Assets.h"
#include "engine/core/Ease.h"
#include "engine/device/Device.h"
#include "engine/picture/Drawing.h"
#include "ascension/ceremony/AscendCapture.h"
#include "effects/art/FxBaking.h"
#include "kit/PixelSprites.h"
#include "kit/Reading.h"
#include "kit/UiKit.h"
#include "platform/GameSettings.h"

namespace Marrowvane {

namespace {

constexpr int SortingOrder = 61, LightSize = 128;
constexpr Color32 Void{0x07, 0x08, 0x0A}, FlashColor{0xDB, 0x38, 0x5C}, HeatColor{255, 120, 60}, GlowColor{255, 90, 110};
constexpr float Darkest = 0.62f, DarkSeconds = 0.3f, ShakeSeconds = 0.3f, Swirl = 0.45f;

// Below 0.003, less than one step of 255, the graphic is switched off and costs nothing. Its
// colour is kept, since only the alpha is set.
void Fade(Graphic& graphic, float alpha) {
    graphic.SetEnabled(alpha > 0.003f);
    if (alpha > 0.003f) graphic.SetColor(graphic.GetColor().WithAlpha(alpha));
}

Vec2 FromTop(const Node& node) { return {node.AnchoredPosition().x, -node.AnchoredPosition().y}; }

// The pivot is left as it is, so `fromTop` is where the node's pivot goes.
void PutMiddle(Node& node, Vec2 fromTop, Vec2 size) {
    node.SetAnchor({0, 1});
    node.SetAnchoredPosition({fromTop.x, -fromTop.y});
    node.SetSizeDelta(size);
}

} // namespace

// --- How the pot stands ---

AscendPose AscendPose::At(float t, const AscendPot& pot, Vec2 screen) {
    using T = AscendTimes;
    constexpr float rowAtBottom = 17.5f;  // of the pot, once it is in front
    AscendPose pose;
    // A whole number of pixels for each texel, and at least 1: a screen 960 high gives 20.
    const float largest = std::max(1.f, Round(screen.y / 48)), hot = Ease::InOutCubic(Ease::Seg(t, T::Heat, T::HeatEnd));
    pose.front = Ease::InOutCubic(Ease::Seg(t, T::Zoom, T::ZoomEnd));
    // It grows by equal ratios, not equal steps, so the approach looks even: from 4 to 16 it is 8
    // half way.
    pose.texel = pot.texel * std::exp(std::log(largest / pot.texel) * pose.front);
    // Its texels begin at whole pixels there, so that the cloth that goes over its rim ends where they do.
    const Vec2 corner{Round(screen.x / 2 - largest * pot.surface.x), Round(screen.y - largest * rowAtBottom)};
    const Vec2 rest = pot.corner + pot.texel * pot.surface, inFront = corner + largest * pot.surface;
    // The middle of the jam moves on a straight line, and the corner is derived from it at the
    // end. So the jam's middle stays on this path whatever the size.
    pose.sink = rest + (inFront - rest) * pose.front;
    // 1 at rest, 1.3 in front and 2.5 when fully heated. The steps below overwrite it, so their
    // order matters.
    pose.heat = 1 + 0.3f * pose.front + 1.2f * hot;
    if (t >= T::Dark) pose.heat = 1.6f;
    if (t >= T::Swell) {
        pose.heat = 3;
        // 18 swings a second, growing to 0.12 of a texel to each side just before the burst.
        if (t < T::Burst) pose.sink.x += Ease::Seg(t, T::Swell, T::Burst) * std::sin(36 * Pi * t) * pose.texel * 0.12f * GameSettings::ShakeMultiplier();
    }
    if (t >= T::Burst) {
        // Half a second long. The spring is clamped, so the pot goes from 1.06 wide and 0.95 high
        // back to its own shape without passing it.
        const float u = Clamp01((t - T::Burst) * 2), settled = Clamp01(Ease::Spring(u, 16, 0.5f));
        pose.squash = {1.06f - 0.06f * settled, 0.95f + 0.05f * settled};
        pose.heat = 2.4f - u;
    }
    pose.corner = pose.sink - pose.texel * pot.surface;
    return pose;
}

// --- Building, from the back to the front ---

AscendStage::AscendStage(const AscendCapture& capture, AscendFabric* fabric, std::function<void()> onPress)
    : capture(capture), fabric(fabric), screen(float(capture.width), float(capture.height)), scale(AscendScale(screen.y)) {
    canvas = &Canvas::Make("AscendStage", SortingOrder)->GetNode();
    root = Node::CreateRect("Picture", canvas);
    // As large as the captured screen, and Draw scales it to the current one. Everything below can
    // therefore count in captured pixels.
    root->SetAnchor({0.5f, 0.5f});
    root->SetSizeDelta(screen);
    ground = AddFlat(root, "Void", Color(Void));
    cover = AddPicture(root, "Cover", capture.cover);
    under = AddPicture(root, "Under", fabric ? fabric->Under() : nullptr);

    // What hangs here shakes at the burst. The ground, the cover, the lower cloth, the flash and
    // the curtain don't.
    shaken = Node::CreateRect("Shake", root);
    shaken->Stretch();
    pot = std::make_unique<AscendPotView>(capture.pot, shaken, capture.startTime);
    // Above the pot, as this is the part of the cloth that goes over its rim.
    over = AddPicture(shaken, "Over", fabric ? fabric->Over() : nullptr);
    Node* lit = Node::CreateRect("Lights", shaken);
    lights = lit->Add<RectClip>();
    heatGlow = AddGlow("HeatGlow", HeatColor, lit);
    dark = AddFlat(lit, "Dark", Color(Void).WithAlpha(0));

    // The jam once more, which stays bright in the dark.
    brightFrame = AscendPotView::AddFrame("PotBright", shaken, capture.pot);
    // It shares the texture that the pot paints its jam into, so it needs no painting of its own.
    // The same frame and margins lay it exactly over the pot's jam.
    brightJam = AddPicture(brightFrame, "JamBright", pot->JamPicture());
    UiKit::Hang(brightJam->GetNode(), {0, 1}, {-AscendPotView::Beside, AscendPotView::Above}, AscendPotView::LayerSize(capture.pot));
    jamGlow = AddGlow("JamGlow", GlowColor, shaken);
    burst = std::make_unique<AscendBurst>(shaken, screen);

    flash = AddFlat(root, "Flash", Color(FlashColor).WithAlpha(0));
    curtain = std::make_unique<AscendCurtain>(root, screen);
    // Last and so in front of everything, invisible, to catch every press.
    Image* blocker = AddFlat(root, "Blocker", Color::Clear());
    blocker->takesPointers = true;
    blocker->GetNode().Add<PressCatcher>()->onPress = std::move(onPress);
    under->SetEnabled(false);
    over->SetEnabled(false);
}

AscendStage::~AscendStage() { Destroy(canvas); }

Image* AscendStage::AddFlat(Node* parent, const char* name, Color color) {
    Image* image = UiKit::MakeImage(parent, name, PixelSprites::Solid(), color);
    image->GetNode().Stretch();
    return image;
}

RawImage* AscendStage::AddPicture(Node* parent, const char* name, Texture* picture) {
    auto* image = Node::CreateRect(name, parent)->Add<RawImage>();
    image->SetTexture(picture);
    image->takesPointers = false;
    image->SetEnabled(picture != nullptr);
    image->GetNode().Stretch();
    return image;
}

Image* AscendStage::AddGlow(const char* name, Color32 color, Node* parent) {
    // Painted for the first glow and shared by the later ones.
    if (!lightPicture) {
        lightPicture = FxBaking::Paint(LightSize, LightSize, [](int x, int y) {
            // From -1 to 1 across the picture, so the light falls off evenly from the middle to
            // nothing at the edges' middles, and the corners stay empty.
            const Vec2 at = Vec2{float(x) + 0.5f, float(y) + 0.5f} * (2.f / LightSize) - Vec2{1, 1};
            return Color32(255, 255, 255, RoundToInt(255 * Clamp01(1 - at.Length())));
        });
        lightPicture->filter = Filter::Bilinear;
        lightSprite = Sprite::Create(lightPicture);
    }
    Image* glow = UiKit::MakeImage(parent, name, lightSprite, color);
    Material* additive = Assets::Load<Material>("Materials/UIAdditive");
    if (additive) glow->SetMaterial(additive);
    // Without the additive material a glow would be laid over the picture as a flat colour. The
    // node is switched off instead, which Fade, working on the graphic alone, doesn't undo.
    glow->GetNode().SetActive(additive != nullptr);
    glow->SetEnabled(false);
    return glow;
}

// --- Showing ---

void AscendStage::Uncover() {
    // The blocker isn't among these, so presses are still caught. DrawCloth and DrawFlash would
    // switch their graphics on again, hence the flag that Draw takes.
    ground->SetEnabled(false);
    cover->SetEnabled(false);
    under->SetEnabled(false);
    flash->SetEnabled(false);
    shaken->SetActive(false);
}

void AscendStage::Draw(float t, const CurtainTiming& timing, bool uncovered) {
    // 0 on the first call, as `lastTime` is still negative, and also when the clock goes back.
    const float dt = lastTime < 0 ? 0 : std::max(0.f, t - lastTime);
    lastTime = t;
    root->SetLocalScale({float(Screen::Width()) / screen.x, float(Screen::Height()) / screen.y});  // it plays on in the pixels that it began with
    if (!uncovered) {
        const AscendPose pose = AscendPose::At(t, capture.pot, screen);
        const float sinceBurst = t - AscendTimes::Burst;
        // Before the light and the cloth, because LightAt and DrawLights read where `shaken` is.
        Shake(sinceBurst);
        const Light light = LightAt(pose, t);
        DrawCloth(pose, t, light);
        pot->Draw(pose, t, dt);
        DrawLights(pose, t, light);
        burst->Draw(pose, sinceBurst);
        DrawFlash(sinceBurst);
    }
    curtain->Draw(t, timing);
}

void AscendStage::Shake(float sinceBurst) {
    const float strength = sinceBurst >= 0 ? (1 - Clamp01(sinceBurst / ShakeSeconds)) * GameSettings::ShakeMultiplier() : 0;
    const float t = sinceBurst + AscendTimes::Burst;
    // Whole pixels, so the texels stay sharp. Strength is 0 before the burst, which keeps the
    // stage at its place.
    shaken->SetAnchoredPosition({Round(strength * std::sin(80 * t) * 10 * scale), -Round(strength * std::cos(67 * t) * 8 * scale)});
}

AscendStage::Light AscendStage::LightAt(const AscendPose& pose, float t) const {
    const float falls = Ease::Seg(t, AscendTimes::Dark, AscendTimes::Dark + DarkSeconds);
    // The glow is full at heat 2.5 and loses 70 percent as the dark falls. The two sines let it
    // flicker by at most 13 percent.
    const float heat = Clamp01((pose.heat - 1) / 1.5f) * (1 - 0.7f * falls), flicker = 1 + 0.08f * std::sin(13 * t) + 0.05f * std::sin(29 * t);
    // Dark within 0.3 seconds, and light again within 0.4 seconds of the burst.
    const float night = t < AscendTimes::Burst ? Ease::InOutCubic(falls) : 1 - Ease::Seg(t, AscendTimes::Burst, AscendTimes::Burst + 0.4f);
    // The middle lies below the screen's lower edge, so the warmth comes up from the fire.
    return {.middle = {pose.sink.x, 1.12f * screen.y}, .radius = 0.62f * screen.x,
            .glow = Color(HeatColor).WithAlpha(heat > 0.01f ? flicker * heat * 0.15f : 0),
            .dark = Color(Void).WithAlpha(Darkest * night),
            .except = AroundPot(pose.corner + FromTop(*shaken), pose.texel, t)};
}

// All that is seen of it, in whole pixels of the cloth.
PixelBox AscendStage::AroundPot(Vec2 corner, float texel, float t) const {
    constexpr int whole = AscendFabric::Coarse;
    // Once the spoon is gone, and the steam with it, 8 texels above the pot are enough for the
    // swelling jam.
    const bool stirs = t < AscendTimes::Suck + AscendPotView::SpoonSinks;
    const float beside = float(AscendPotView::Beside + 1), above = stirs ? float(AscendPotView::Above) : 8, width = float(capture.pot.width);
    // Left and top are rounded down and the width up, so no edge of the pot is cut off. If a cloth
    // pixel were 4 wide, a left edge at 10 would become 8. The height reaches past the bottom of
    // the screen.
    const int left = FloorToInt((corner.x - beside * texel) / whole) * whole, top = FloorToInt((corner.y - above * texel) / whole) * whole;
    return {left, top, CeilToInt((corner.x + (width + beside) * texel - float(left)) / whole) * whole, (capture.height - top + whole) / whole * whole};
}

// Until it is pulled, it is the frozen frame. Then it is lit and so is the bare ground, at less cost than the screen's own pixels.
void AscendStage::DrawCloth(const AscendPose& pose, float t, const Light& light) {
    const float sucking = t - AscendTimes::Suck, bright = 1 - 0.3f * pose.front;
    const bool moves = sucking > AscendFabric::FirstMoves;
    // Cover and cloth take turns. Without a cloth neither is shown, and the ground is what
    // remains.
    cover->SetEnabled(fabric && !moves);
    cover->SetColor({bright, bright, bright});
    under->SetEnabled(fabric && moves);
    over->SetEnabled(fabric && moves && sucking < AscendTimes::SuckSeconds);
    // The nodes are already switched by now, so a frame that isn't drawn skips just the costly
    // part.
    if (!fabric || !Picture::DrawsThisFrame()) return;
    if (!moves) return fabric->WarmUp();
    fabric->Render({.seconds = sucking, .potCorner = pose.corner, .potTexel = pose.texel, .sink = pose.sink,
                    .swirl = Swirl, .jam = AscendJam::Core, .ground = Void, .bright = bright, .light = light});
    // Window and place belong to what was just rendered, so they are read after Render.
    under->SetWindow(fabric->UnderWindow());
    const PixelBox& rim = fabric->OverPlace();
    UiKit::Hang(over->GetNode(), {0, 1}, {float(rim.x), -float(rim.y)}, {float(rim.width), float(rim.height)});
}

void AscendStage::DrawLights(const AscendPose& pose, float t, const Light& light) {
    // From here on the cloth has this light in it, and lighting it again would count twice.
    const bool onlyPot = fabric && t > AscendTimes::Suck + AscendFabric::FirstMoves;
    const int reach = CeilToInt(20 * scale);  // they are shaken too
    const PixelBox place = onlyPot ? light.except : PixelBox{-reach, -reach, capture.width + 2 * reach, capture.height + 2 * reach};
    // The box is given on the screen but hangs below the shaken node, so the shake is taken off
    // again.
    const Vec2 corner = Vec2{float(place.x), float(place.y)} - FromTop(*shaken);
    UiKit::Hang(lights->GetNode(), {0, 1}, {corner.x, -corner.y}, {float(place.width), float(place.height)});
    // Counted from the box's corner, so the light stays put when the box shrinks to the pot.
    PutMiddle(heatGlow->GetNode(), light.middle - Vec2{float(place.x), float(place.y)}, Vec2{2, 2} * light.radius);
    Fade(*heatGlow, light.glow.a);
    Fade(*dark, light.dark.a);

    const bool bright = t < AscendTimes::Burst && light.dark.a > 0.01f;
    AscendPotView::PlaceFrame(*brightFrame, capture.pot, pose);
    brightJam->SetEnabled(bright);
    const float width = 3.4f * capture.pot.surfaceHalf.x * pose.texel;
    PutMiddle(jamGlow->GetNode(), pose.sink, {width, width * 0.55f});
    // It follows the dark: divided by Darkest the alpha runs from 0 to 1, so the glow reaches 0.7
    // * 0.22 = 0.154.
    Fade(*jamGlow, bright ? light.dark.a / Darkest * 0.7f * 0.22f : 0);
}

void AscendStage::DrawFlash(float sinceBurst) {
    // With reduced flashing the alpha stays 0 and Fade keeps the flash switched off.
    const bool flashes = sinceBurst >= 0 && !GameSettings::ReduceFlashing();
    Fade(*flash, flashes ? 0.3f * (1 - Clamp01(sinceBurst / 0.35f)) : 0);
}

} // namespace Marrowvane
