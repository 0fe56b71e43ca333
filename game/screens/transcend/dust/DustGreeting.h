#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "transcend/dust/DustMotes.h"

namespace Marrowvane {

// Greets the dust that the next transcend will pay. When a kill adds some, a plate slides out beside the shop, motes fly to it
// from the fruit, and it counts them.
class DustGreeting final : public Component {
public:
    static inline Ref<DustGreeting> Instance;

    void Created() override;
    void Start() override;
    void LateUpdate() override;

private:
    enum class Phase { Hidden, In, Hold, Out };

    static double Total();  // what is owned, and what a transcend would pay now
    void OnKill();
    void CompareTotals();
    void Greet(double gain, double total);

    void Build();
    void FitPlate();
    void PaintPlate(int width);
    Vec2 PlateCorner() const;  // its lower right one
    void Enter(Phase next);
    void Step();
    float Shown() const;
    void CountUp();

    Ref<Canvas> canvas;
    Ref<Node> clip, plate, glyph;
    Ref<RawImage> plateImage;
    Ref<Label> number;
    Owned<Texture> platePicture, glyphPicture;
    DustMotes motes;

    Phase phase = Phase::Hidden;
    double phaseSince = 0, holdUntil = 0, bumpUntil = 0;
    double shown = 0, arrived = 0, target = 0;  // figures on the plate: now, of the motes that are home, at the end
    double lastTotal = 0;
    bool killed = false;                        // in this frame
    Vec2 killedAt;                              // on the screen
};

} // namespace Marrowvane
