#pragma once

#include "ascension/ceremony/AscendBurst.h"
#include "ascension/ceremony/AscendCurtain.h"
#include "ascension/ceremony/AscendFabric.h"
#include "ascension/ceremony/AscendPotView.h"

#include <functional>

namespace Marrowvane {

class AscendCapture;

// All that is seen of the ceremony, on a canvas above everything else: the frozen screen, the pot that comes to the front and
// swallows it, the burst, and the curtain. It takes every press.
class AscendStage {
public:
    // Both must outlive it; the cloth may be missing.
    AscendStage(const AscendCapture& capture, AscendFabric* fabric, std::function<void()> onPress);
    ~AscendStage();

    void Draw(float t, const CurtainTiming& curtain, bool uncovered);  // t: on the ceremony's clock
    void Uncover();                                                            // only the curtain is left

private:
    Image* AddFlat(Node* parent, const char* name, Color color);
    RawImage* AddPicture(Node* parent, const char* name, Texture* picture);
    Image* AddGlow(const char* name, Color32 color, Node* parent);
    using Light = AscendFabric::Moment::Light;
    Light LightAt(const AscendPose& pose, float t) const;
    PixelBox AroundPot(Vec2 corner, float texel, float t) const;
    void DrawCloth(const AscendPose& pose, float t, const Light& light);
    void DrawLights(const AscendPose& pose, float t, const Light& light);
    void DrawFlash(float sinceBurst);
    void Shake(float sinceBurst);

    const AscendCapture& capture;
    AscendFabric* fabric;
    Vec2 screen;
    float scale;  // see AscendScale
    float lastTime = -1;

    Ref<Node> canvas, root, shaken, brightFrame;
    Ref<RectClip> lights;  // around the pot, where the cloth has its own
    Ref<Graphic> ground, cover, brightJam;
    Ref<RawImage> under, over;
    Ref<Image> heatGlow, dark, jamGlow, flash;
    Owned<Texture> lightPicture;
    Owned<Sprite> lightSprite;
    std::unique_ptr<AscendPotView> pot;
    std::unique_ptr<AscendBurst> burst;
    std::unique_ptr<AscendCurtain> curtain;
};

} // namespace Marrowvane
