#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "kit/UnfoldingPlate.h"

namespace Marrowvane {

// The one small tip of the status displays: a dark plate with a title and a line, beside what it explains.
// It serves whoever asked last, opens after a short rest and hides while a window covers the field.
class HudTip final : public Component {
public:
    static inline Ref<HudTip> Instance;
    enum class Side { Left, Right };
    static constexpr int SortingOrder = 59;

    // May be called again and again while the owner is hovered. `edge` replaces the anchor's left and right sides.
    static void Show(Object* owner, Node* anchor, Side side, std::string_view title, std::string_view body, Node* edge = nullptr);
    static void Hide(Object* owner);
    static bool IsShowing(Object* owner);
    static bool Showing() { return Instance && Instance->plate.Open() && !Instance->plate.Closing(); }

    void Created() override;
    void Update() override;

private:
    struct Request {
        Ref<Object> owner;
        Ref<Node> anchor, edge;
        Side side = Side::Left;
        std::string title, body;
    };
    void ShowNow(Request request);
    void Reveal(const Request& request);
    bool SetLines(const Request& request);
    void Fold();
    void HideNow();
    void Place();
    void FitWidth(float room);
    float Scale() const;

    Ref<Canvas> mainCanvas, canvas;
    Ref<Node> panel;
    UnfoldingPlate plate;
    Ref<Label> titleText, bodyText;
    Request shown, pending;
    double showAt = 0;
    Vec2 placedFor;  // the screen's size
};

} // namespace Marrowvane
