/*
 * Keeps a getter and a setter instead of a value, so the bool has one owner, outside. Create
 * builds the nodes and paints once; after that, polling and pointer events lead to Paint.
 */
#pragma once

#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "kit/RunningBorder.h"
#include "text/UiFonts.h"

#include <functional>

namespace Marrowvane {

// A labelled switch over somebody's bool.
class AutoSwitch final : public Component {
public:
    static AutoSwitch* Create(Node* parent, std::string name, std::string_view text, TextRole role, Vec2 size, std::function<bool()> get,
                              std::function<void(bool)> set);
    // Without a getter it reads as off.
    bool On() const { return get && get(); }
    void SetText(std::string_view text);
    RunningBorder* Border() const { return border; }

    // The bool may change from elsewhere, so it is asked every frame.
    void Update() override { Paint(); }
    void PointerEnter(PointerEvent&) override;
    void PointerExit(PointerEvent&) override;
    void PointerClick(PointerEvent& event) override;

private:
    void Paint();

    std::function<bool()> get;
    std::function<void(bool)> set;
    Ref<Image> plate, boxOuter, boxInner, mark;
    Ref<Label> label;
    float room = 0;  // of the label
    Ref<RunningBorder> border;
    bool hover = false;
    int painted = -1;  // bit 0 on, bit 1 hovered
    double turnedAt = Time::LongAgo;
};

} // namespace Marrowvane
