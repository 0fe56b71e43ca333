#pragma once
#include "Engine.h"
#include "kit/Mulberry.h"
#include "kit/UiMotion.h"
#include "title/waves/TitlePixels.h"
#include "title/waves/TitleSurferMotion.h"

#include <vector>

namespace Engine { class SpriteRenderer; }

namespace Marrowvane {

class TitleFruitWaves;

// The hamster that rides on the middle wave. Pressed it hops; pressed again in the air it turns over, and fruit come flying.
class TitleSurfer {
public:
    static constexpr int Cell = 64;  // pixels of a frame

    explicit TitleSurfer(TitleFruitWaves& waves) : waves(waves) {}

    void Build();
    bool TryClick(Vec2 screenPosition);  // true when the press hit one of its pixels
    void SetMotion(int setting);
    void Step(float dt);
    void Render();
    void Reset();

    // What fruit can hit: the picture shown now, and where. Places are pixels of the title, y downwards.
    using Place = TitleSurferEncounterMotion::Place;
    struct Body { const TitlePixels& art; Place at; double cosine, sine; int pivotRow, scale; };
    Body CurrentBody() const;
    Place At() const;
    double BodyRadius() const { return bodyRadius; }  // of its farthest pixel, at single size
    bool FruitFly() const { return airJumped && jump.airborne && !encounter.Recovering(); }
    void Knock(Place from, int direction);

    const TitleSurferJumpMotion& Jump() const { return jump; }
    const TitleSurferEncounterMotion& Encounter() const { return encounter; }
    double Airtime() const { return airtime; }
    bool StandsStill() const { return motion >= 2; }

private:
    struct Sheet { std::vector<TitlePixels> frames; int pivotRow = 0; };
    struct Pose { Vec2 position; float angle; };  // in the world, in degrees
    Sheet Cut(const char* name, int count, int pivotRow);
    const Sheet& CurrentSheet() const;
    double FramesOf(const Sheet& sheet) const;
    const TitlePixels& CurrentFrame() const;
    bool Spinning() const { return jump.airborne && jump.spinRemaining > 0 && !encounter.Recovering() && !StandsStill(); }

    Pose Board() const;  // without its rocking
    Vec2 OnBoard(const Pose& board) const;
    double Ceiling() const;
    double RiseOfAirJump();
    void Recover(float dt);
    void Land();
    void Rock(float strength);
    void StillBoard();
    void TrackAirtime(float dt);

    TitleFruitWaves& waves;
    Sheet surf, spin, fall, hit;
    TitlePixels board;
    Ref<SpriteRenderer> bodyDisplay, boardDisplay;
    double bodyRadius = 0;

    TitleSurferJumpMotion jump;
    TitleSurferEncounterMotion encounter;
    bool airJumped = false;  // in this hop
    double airtime = 0;
    UiSpring boardAngle{SpringPreset::Pop}, boardOffset{SpringPreset::Pop};  // degrees and pixels
    int motion = 0;
    Mulberry chance{0};
};

} // namespace Marrowvane
