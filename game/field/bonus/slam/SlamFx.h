#pragma once

#include "bonus/slam/SlamRun.h"
#include "bonus/slam/SlamSprite.h"

#include <optional>

namespace Marrowvane {

class SlamQuads;
class SlamTower;

// All that flies and splashes around the slam: marks where slabs land, a twinkle, cream on the bar that drips and sprays, the
// strawberry that is knocked off. Places are those of the slam's layout, times those of its clock.
class SlamFx {
public:
    void Build(Node& canvas);
    void Clear();
    void Hide();

    void Mark(const SlamRun& run, const SlamTower& tower);     // where a slab landed
    void Twinkle(const SlamRun& run, const SlamTower& tower);
    void Impact(const SlamRun& run);
    void Peel(const SlamRun& run);                             // of the slab that was peeled last
    void Star(const SlamRun& run) { stars.push_back(run.now); }  // a fruit was killed

    void Draw(const SlamRun& run, SlamQuads& quads);

private:
    struct LandingMark { float since; Vec2 at; float width; };
    struct Drop { float since; Vec2 at, speed; int size; };
    struct Drip { float since, dx; int width; float length; };
    struct Spark { float since; Vec2 at; int size; };
    struct Berry { float since = SlamRun::Never; Vec2 at, speed; };

    void Splash(const SlamRun& run, float y, int count, float power, bool big);
    void AddDrip(const SlamRun& run, float dx, float after);

    // Each is one step of Draw.
    void DrawSplat(const SlamRun& run);
    void DrawSmear(const SlamRun& run);
    void DrawDrips(const SlamRun& run);
    void DrawDrops(const SlamRun& run);
    void DrawBerry(const SlamRun& run);
    void DrawMarks(const SlamRun& run);
    void DrawTwinkle(const SlamRun& run);
    void DrawSparks(const SlamRun& run);
    void DrawStars(const SlamRun& run);
    void DrawTwice(Color32 shadow, const std::function<void(Vec2 by, Color32 c)>& draw);  // its shadow, then itself

    std::vector<LandingMark> marks;
    std::vector<Drop> drops;
    std::vector<Drip> drips;
    std::vector<Spark> sparks;
    std::vector<float> stars;
    Berry berry;
    float twinkleSince = SlamRun::Never;
    Vec2 twinkles[2];
    float splashSeed = 0;

    std::optional<SlamSprite> splat, berrySprite;
    SlamQuads* out = nullptr;  // while it draws
    Color32 highlight, shadow, deepShadow;
};

} // namespace Marrowvane
