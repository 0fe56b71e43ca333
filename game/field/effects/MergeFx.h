#pragma once

#include "Engine.h"
#include "effects/ParticleLayers.h"
#include "text/UiFonts.h"

#include <array>

namespace Engine {
class Canvas;
class Clip;
class Label;
}

namespace Marrowvane {

class CutleryInstance;
class PixelOutline;
struct CutleryDef;

// Celebrates a piece that rose to a higher grade: a star above it, its new name, and a chord that climbs with the grade.
class MergeFx final : public Component {
public:
    static inline Ref<MergeFx> Instance;
    static constexpr int TopGrade = 6;
    static inline Event<int> OnPromoted;  // the grade

    void Promoted(CutleryInstance* piece, int grade);
    void ClearAll();
    int LabelCount() const;

    void Created() override;
    void LateUpdate() override;

private:
    struct Line {
        Ref<Label> text;
        Ref<PixelOutline> outline;
    };
    struct Tag {  // a caption, and the name below it
        Ref<Node> root;
        Line caption, name;
        int grade = 0;
        bool live = false, half = false;
        double born = 0;
        Vec2 world;
        Rect place;  // on the canvas, when it was shown
    };

    void BuildTags();
    Line MakeLine(Node& parent, const char* name, TextRole role);
    void EmitStar(Vec2 top, int grade);
    void PlayChord(int grade);
    void ShowTag(Vec2 top, int grade, const CutleryDef& def);
    void StepTag(Tag& tag, float age);
    void Paint(Tag& tag, bool half);
    static Vec2 Measure(const Tag& tag);
    Vec2 PlaceOf(const Tag& tag, Vec2 size, float lift) const;
    static void Hide(Tag& tag);
    void PrewarmFonts();

    ParticleLayers layers;
    Ref<ParticleSystem> stars;
    Ref<Canvas> canvas;
    std::array<Tag, 3> tags;
    Owned<Material> halfGone;
    bool prewarmed = false;
    Ref<Clip> chord;
    Owned<Clip> madeChord;
    double lastChord = Time::LongAgo;
};

} // namespace Marrowvane
