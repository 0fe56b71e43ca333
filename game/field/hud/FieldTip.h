#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "kit/KeepClear.h"
#include "kit/UnfoldingPlate.h"
#include "text/Hearing.h"
#include "text/UiFonts.h"

namespace Marrowvane {

// What the small tips over the field share: a dark plate with lines of text on a canvas of its own. It opens after a short rest
// of the pointer and hides while a window covers the field. Each tip has its own texts and its place.
//
// What the player has opened to read comes first, but not for ever: once it could be read twice over, others speak again. By then
// one that a finger has left goes; under a mouse that rests it stays.
class FieldTip : public Component {
public:
    static constexpr int SortingOrder = 59;
    static constexpr Color BodyInk{0.84f, 0.81f, 0.74f};

    void Update() override;

protected:
    static constexpr float SidePadding = 18;

    void BuildPlate();  // in which its lines stand below each other
    Label* AddLine(const char* name, TextRole role, Color ink);
    float Scale() const;

    void Rest() { showAt = Time::Real() + UnfoldingPlate::Dwell; }  // the pointer has just come to something new, or still moves
    void Unfold();
    void Leave();  // the pointer has gone
    void Fold();
    bool BeingRead() const { return plate.Open() && !plate.Closing() && !WasRead(); }
    bool WasRead() const { return twice.Done(); }  // the last one, even if it has gone since

    virtual bool Waiting() const = 0;  // something is to be shown when the pointer has rested
    virtual void RevealWaiting() = 0;
    virtual void DropWaiting() = 0;
    virtual Rect Explains() const = 0;  // where on the screen that something is
    virtual bool Anchored() const { return true; }  // what it explains is still there
    virtual void Place() = 0;
    virtual void HideNow() = 0;

    Ref<Node> panel;
    Ref<KeepClear> free;  // whoever speaks again looks for a place beside it
    UnfoldingPlate plate;
    Vec2 placedFor;     // the screen's size
    bool left = false;  // by the finger that read it

private:
    bool Rests();
    Ref<Canvas> mainCanvas, canvas;
    double showAt = 0;
    bool byFinger = false;  // it was opened
    Hearing twice;
    Vec2 pointerAt;  // where it began to rest
};

} // namespace Marrowvane
