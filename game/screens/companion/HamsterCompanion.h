#pragma once

#include "engine/canvas/Canvas.h"
#include "Engine.h"
#include "companion/DiVirHologram.h"
#include "companion/HamsterFrame.h"
#include "companion/HamsterIdleLife.h"
#include "companion/HamsterPuffs.h"
#include "companion/HamsterShadow.h"
#include "companion/HamsterSpoon.h"
#include "kit/UiMotion.h"
#include "text/Topic.h"

#include <functional>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

namespace Engine {
class Clip;
}

namespace Marrowvane {

// DiVir, the hamster that lives in the jam pot on the stove. It can be petted, lifted out and dropped, whereupon it runs home
// and bowls over whatever cutlery is in its way. Guides and the ending walk it over the screen and let it speak.
class HamsterCompanion final : public Component {
public:
    static inline Ref<HamsterCompanion> Instance;  // none while its pictures are incomplete: then a plain pot stands there
    enum class HamsterMotion { Idle, Hanging, Falling, Running, Standing };

    // What happens to it.
    static inline Event<> Petted, Lifted, Landed;
    static inline Event<int> Bumped;   // its run home has ended; how many pieces it knocked over
    static inline Event<> PettedAway;  // the empty pot was petted

    // What the scene sets.
    Ref<Node> artRoot;  // holds "Stove", "Shadow", "Hamster" with its "Visual", "Pot" and "Spoon"
    Ref<Texture> hangSheet, runSheet, speakSheet;
    Ref<Clip> liftClip, releaseClip, landClip, stepClip;

    // Puts the still art under a node. Its parts stand on whole texels, as high as ArtTexels (HamsterScene.cpp).
    static constexpr Vec2 ArtTexels{47, 74};
    static HamsterCompanion* Build(Node* jamPot);
    Node* ArtRoot() const { return artRoot; }
    Node* PotArt() const { return artRoot ? artRoot->Find("Pot") : nullptr; }

    // After the last door it is gone for good; the player may have it back as a hologram.
    static bool Left();
    static bool Hologram();
    static bool Departed() { return Left() && !Hologram(); }

    // How it is.
    bool Ready() const { return built; }
    bool AtHome() const { return built && motion == HamsterMotion::Idle; }
    bool Handled() const;  // held, falling, or on its run home
    bool Walking() const { return built && motion == HamsterMotion::Running; }
    bool Scripted = false;  // somebody else moves it: it can't be petted
    Node* HamsterRect() const { return hamster; }
    Node* VisualRect() const { return frame.visual; }
    Image* HamsterImage() const { return hamsterImage; }
    Sprite* FaceSprite() const;  // as it looks now, also while it talks
    Material* HologramMaterial() const;
    const HamsterSpoon& Spoon() const { return spoon; }

    // For those who lead it. Points are on the screen; a brisk walk is a run.
    void PlaceAtScreen(Vec2 screen);
    void WalkToScreen(Vec2 screen, std::function<void()> onArrive, bool brisk = false);
    void WalkHome(std::function<void()> onArrive, bool brisk = false);
    void StayWith(Vec2 screen);  // the place where it stands, or runs to, may have moved
    void Face(bool right);
    Vec2 FeetFromCenterScreen() const;
    float HamsterHeightScreen() const;
    static Vec2 FieldCentreOnScreen();
    void Say(std::string_view key, float seconds, std::function<void()> heard = {}, Topic topic = {});

    void Start() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;
    void Update() override;
    void LateUpdate() override;
    void PointerClick(PointerEvent& event) override;
    void BeginDrag(PointerEvent& event) override;
    void Drag(PointerEvent& event) override;
    void EndDrag(PointerEvent& event) override;

private:
    // Building.
    bool ArtIsComplete() const;
    bool FindParts();
    void CutSheets();

    // A frame.
    void UpdateLooks();
    void UpdateHamster(float dt);
    void UpdateSpeechAnimation(float dt);
    void UpdateShadow();
    void UpdateLayer();
    bool Engaged() const;
    void ApplyDeparted(bool gone);
    void ApplyHologram(bool on);

    // Handling it (HamsterHandling.cpp).
    void PlaySound(Clip* clip, float strength, float pitch = 1);
    bool ReadPointer(const PointerEvent& event);
    void PlaceHandAtPointer();
    void StepHanging(float dt);
    void BeginFall();
    void StepFalling(float dt);
    void Land();
    void KnockForks(Vec2 runDirection);

    // Running (HamsterWalks.cpp).
    void StepOut();
    void BeginRun(Vec2 target, bool home, std::function<void()> onArrive, bool brisk);
    void StepRunning(float dt);
    void Stand(HamsterMotion still, Vec2 at);
    void ReturnToPot();
    void FireArrive();
    Vec2 AnchoredForScreenCenter(Vec2 screen) const;

    bool built = false, departedShown = false, holoShown = false;
    HamsterMotion motion = HamsterMotion::Idle;
    Mulberry chance{std::uint32_t(Random::RunSeed()) ^ 0xD1F12};

    // Its pictures.
    HamsterFrame frame;
    Ref<Node> hamster, plainPot;
    std::vector<Ref<Canvas>> layers;  // of the hamster and its shadow
    Ref<Image> hamsterImage;
    Ref<Sprite> restingSprite;
    HamsterFrame::Cells hangFrames, runFrames, speakFrames;
    Vec2 seat, visualScale;
    HamsterShadow shadow;
    HamsterSpoon spoon;
    HamsterIdleLife idleLife;
    HamsterPuffs puffs;
    struct Plate {
        Ref<Node> node;
        Owned<Texture> texture;
        Owned<Sprite> sprite;
    } nameplate;
    void BuildNameplate();  // HamsterNameplate.cpp
    std::unique_ptr<DiVirHologram> hologram;

    // Talking.
    double speechUntil = 0;  // its own line holds so long
    bool speechAnimating = false;
    float speechTime = 0;
    std::size_t speechFrame = 0;

    // In the hand and on its feet.
    static constexpr float DropHeight = 65;  // canvas units
    UiSpring petSpring{SpringPreset::Pop};
    Owned<Clip> boing;
    std::optional<double> secondBounceAt;
    Vec2 pointer, releasedShadowOffset;  // in the art
    float animationTime = 0, fallTravel = 0, fallSpeed = 0;
    struct Run {
        Vec2 target;
        bool home = true, afterDrop = false;
        float speed = 0, fps = 0, nextStepAt = 0;
        int steps = 0, knocked = 0;
        std::function<void()> onArrive;
    } run;
};

} // namespace Marrowvane
