#pragma once
#include "hud/FieldTip.h"

namespace Marrowvane {

// The one small tip of the status displays: a dark plate with a title and a line, beside what it explains.
// It serves whoever asked last.
class HudTip final : public FieldTip {
public:
    static inline Ref<HudTip> Instance;
    enum class Side { Left, Right };

    // May be called again and again while the owner is hovered or its tip still stands. `edge` replaces the anchor's left and
    // right sides. What answers a tap comes at once.
    static void Show(Object* owner, Node* anchor, Side side, std::string_view title, std::string_view body, Node* edge = nullptr, bool atOnce = false);
    static void Hide(Object* owner);
    static bool IsShowing(Object* owner);
    static bool LiesOn(const Node& node) { return Instance && Instance->plate.Open() && Instance->panel->WorldRect().Overlaps(node.WorldRect()); }
    static bool Speaks() { return Instance && Instance->BeingRead(); }  // nobody else does then

    void Created() override;

private:
    struct Request {
        Ref<Object> owner;
        Ref<Node> anchor, edge;
        Side side = Side::Left;
        std::string title, body;
        bool atOnce = false;
    };
    void ShowNow(Request request);
    void Reveal(const Request& request);
    bool SetLines(const Request& request);
    void FitWidth(float room);

    bool Waiting() const override { return bool(pending.owner); }
    void RevealWaiting() override { Reveal(Request(pending)); }
    void DropWaiting() override { pending = {}; }
    Rect Explains() const override { return pending.anchor ? pending.anchor->WorldRect() : Rect(); }
    bool Anchored() const override { return shown.anchor && shown.anchor->Active(); }
    void Place() override;
    void HideNow() override;

    Ref<Label> titleText, bodyText;
    Request shown, pending;
};

} // namespace Marrowvane
