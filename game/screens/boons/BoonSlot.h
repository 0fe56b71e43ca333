#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"

namespace Marrowvane {

struct BoonDef;

// A boon's picture in a frame of its rarity, as the tray and the list show it.
class BoonSlot final : public Component {
public:
    static BoonSlot* Create(Node* parent, std::string name, float size);

    void Show(const BoonDef* def);  // none: an unknown boon
    bool HasCorner() const { return corner->EnabledSelf(); }
    bool Hovered() const { return hovered; }
    void TakePointers() { ground->takesPointers = true; }

    void PointerEnter(PointerEvent&) override { hovered = true; }
    void PointerExit(PointerEvent&) override { hovered = false; }
    void Disabled() override { hovered = false; }

private:
    Ref<Image> ground, icon, frame, corner;
    bool hovered = false;
};

} // namespace Marrowvane
