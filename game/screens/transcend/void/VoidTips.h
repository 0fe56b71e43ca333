#pragma once

#include "transcend/void/VoidMap.h"
#include "transcend/void/VoidOrigin.h"
#include "transcend/void/VoidPopup.h"
#include "transcend/void/VoidState.h"

namespace Marrowvane {

// Explains what the pointer is over, in a popup beside it.
class VoidTips {
public:
    VoidTips(Node* parent, const VoidState& state, const VoidMap& map, const VoidOrigin& origin)
        : s(state), map(map), origin(origin), popup(parent), terms(parent) {}
    void Show(VoidKey key);
    void Follow();  // after the view moved
    void Hide();
    VoidKey Shown() const { return shown; }
    bool InTree() const { return shown.kind < VoidKey::Door; }  // what it explains
    bool Covers(Vec2 at) const { return popup.Shown() && place.Contains(at); }  // on phones
    TexelRect PicOf(VoidKey key) const;  // on the screen

private:
    void Place();
    void PlaceOnPhone(const TexelRect& pic);

    const VoidState& s;
    const VoidMap& map;
    const VoidOrigin& origin;
    VoidPopup popup;
    VoidTermBox terms;  // on the desktop
    VoidKey shown;
    TexelRect place;
};

} // namespace Marrowvane
