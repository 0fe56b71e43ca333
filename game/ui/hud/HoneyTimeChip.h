#pragma once

#include "game/Engine.h"
#include "game/ui/kit/UiMotion.h"

#include <array>
#include <string>

namespace Engine {
class CanvasGroup;
class Image;
class Label;
}

namespace Marrowvane {

// Tells what honey time is worth: drops fly from the caught jar to a chip under the level's bar, which shows the factors for
// a moment. It is made when it is first needed.
class HoneyTimeChip final : public Component {
public:
    static void Launch(Vec2 jarWorld, double gold, double damage);
    static bool Showing() { return Instance && Instance->shown; }
    static void ClearAll();

    void Update() override;

private:
    static HoneyTimeChip* Make();
    void Build(Node* canvas);
    void BuildChip();
    void Begin(Vec2 jarWorld, double gold, double damage);
    void SetText(const std::string& text);
    Vec2 IconTarget() const;
    void StepFlight(float dt);
    void Arrive(Vec2 at);
    void StepSplash(float dt);
    void StepChip(float dt);
    void Clear();

    static inline Ref<HoneyTimeChip> Instance;

    Ref<Node> chip, layer;  // the drops fly on a layer of their own
    Ref<CanvasGroup> group;
    Ref<Label> label;
    std::string builtFor;

    bool flying = false;
    float flightAge = 0;
    Vec2 flightFrom;
    std::array<Ref<Image>, 4> flight;

    bool shown = false;
    float shownAge = 0;
    UiSpring rise, fade, lift;

    struct Drop {
        Ref<Image> image;
        Vec2 velocity;
        float age = 0, life = 0;
    };
    std::array<Drop, 4> splash;
};

} // namespace Marrowvane
