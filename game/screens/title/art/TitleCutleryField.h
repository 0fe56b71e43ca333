#pragma once
#include "engine/picture/Camera.h"
#include "engine/sound/Sound.h"
#include "Engine.h"
#include "kit/Mulberry.h"
#include "title/art/TitleCutleryBody.h"

#include <array>
#include <vector>

namespace Marrowvane {

// The cutlery that floats over the title without weight, between the edges of the screen, and the soft clinks when it meets.
class TitleCutleryField final : public Component {
public:
    static constexpr float EdgePadding = 0.12f, ImpactSoundInterval = 0.06f, ImpactPitchJitter = 0.03f;
    static constexpr int SortingOrder = -200;

    // Set by the scene.
    std::vector<Owned<Sprite>> cutlerySprites;
    int spawnCount = 10;
    Ref<Clip> impactClip;

    const std::vector<Ref<TitleCutleryBody>>& Bodies() const { return bodies; }
    const Rect& VisibleRect() const { return visibleRect; }
    bool TryPlayImpact(float relativeSpeed);
    struct Clink { float volume, pitch; };
    static Clink EvaluateImpactAudio(float relativeSpeed);

    void Created() override;
    void LateUpdate() override { RefreshBounds(); }
    void Destroyed() override;

private:
    void RefreshBounds();
    std::vector<Sprite*> SpawnPlan();
    void Spawn(Sprite* sprite, std::vector<Rect>& taken);
    float Draw(float low, float high) { return Lerp(low, high, chance.Next()); }

    Ref<Camera> camera;
    std::vector<Ref<TitleCutleryBody>> bodies;
    std::array<Ref<BoxCollider>, 4> walls;  // left, right, bottom, top
    std::array<Ref<SoundSource>, 3> impactSources;
    std::size_t nextImpactSource = 0;
    double lastImpactSoundTime = Time::LongAgo;
    Rect visibleRect;
    float previousBounceThreshold = 0;
    Mulberry chance{0};
};

} // namespace Marrowvane
