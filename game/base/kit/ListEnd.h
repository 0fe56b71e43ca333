#pragma once

#include "Engine.h"

namespace Marrowvane {

class ClickFirstScrollRect;

// A list that goes on shows that it does: by its bar, which is there just then, or else by a sill with an arrow at its lower
// end, as high as it must be to cut a line in its middle. A tap on the sill moves the list on.
class ListEnd final : public Component {
public:
    static void Tell(ClickFirstScrollRect& list, Ref<ListEnd>& sill);  // in every frame

    float Seen() const { return GetNode().ActiveSelf() ? GetNode().AnchoredPosition().y : 0; }  // how much of the list it covers

    void PointerClick(PointerEvent& event) override;

private:
    static ListEnd* Make(ClickFirstScrollRect& list);
    void Place(float hidden);
    void CutALine();

    Ref<ClickFirstScrollRect> owner;
    float height = 0;
    Vec2 cutFor;  // the heights of the view and of the contents
};

} // namespace Marrowvane
