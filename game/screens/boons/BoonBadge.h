#pragma once
#include "engine/canvas/Controls.h"
#include "Engine.h"

#include <functional>

namespace Marrowvane {

// Tells how many picks are left. While no cards lie there a press on it deals them at once.
class BoonBadge {
public:
    struct State {
        bool shown = false, onCards = false, two = false;  // above the cards; two of them may be taken
        int more = 0;
        bool operator==(const State&) const = default;
    };
    void Build(Node* layer, std::function<void()> onClick);
    void Show(const State& wanted);  // in every frame
    void Place();

private:
    std::string Words() const;
    void Write();

    Ref<Node> node;
    Ref<Image> plate;
    Ref<Label> text;
    Ref<Button> button;
    State state;
};

} // namespace Marrowvane
