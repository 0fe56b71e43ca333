#pragma once
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"

#include <array>

namespace Marrowvane {

// How many levels a click buys: one, five, or as many as the gold pays. Three keys on the desktop; on phones one key that
// steps through them.
class BulkSelector final : public Component {
public:
    static constexpr int One = 1, Five = 5, Max = 0;  // as the save keeps them; any other number is Max

    static BulkSelector* Build(Node* panel);
    bool IsChip() const { return chipText; }
    void Show(int mode);

    Event<int> OnPicked;

    void RectChanged() override { if (!IsChip()) ShareWidth(); }

private:
    void ShareWidth();
    void BuildChip();
    void Next();
    static int IndexOf(int mode) { return mode == One ? 0 : mode == Five ? 1 : 2; }

    std::array<Ref<Image>, 3> keys, dots;  // a chip is the only key
    Ref<Label> chipText;
    int shown = One;
};

} // namespace Marrowvane
