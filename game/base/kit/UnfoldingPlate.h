#pragma once
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"

#include <optional>

namespace Marrowvane {

// The plate of a tip. It unfolds in whole texels, its texts follow a moment later, and it folds away quickly.
class UnfoldingPlate {
public:
    static constexpr double Dwell = 0.12;  // seconds for which a pointer rests before a tip opens

    void Use(Node* newPlate) { plate = newPlate; }  // its labels are the texts
    bool Open() const { return plate && plate->ActiveSelf(); }
    bool Closing() const { return closeStart.has_value(); }

    void Unfold();  // one that is open stands there at once; lay it out before the first step
    void Fold();
    void Hide();
    bool Step();    // in every frame while it is open; false when it has just folded away

private:
    void SetHeight(float factor);
    void ShowTexts(bool show);

    Ref<Node> plate;
    double openStart = Time::LongAgo;
    std::optional<double> closeStart;
    bool textsShown = true;
};

} // namespace Marrowvane
