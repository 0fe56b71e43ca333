#pragma once

#include "engine/canvas/TextGraphic.h"
#include "Engine.h"

#include <optional>

namespace Marrowvane {

class RelicCard;
struct RelicGrant;

// Tells what a relic that was just won does, beside its card. It opens after a short rest of the pointer, grows in whole
// texels, and passes from card to card at once.
class PullTip final : public Component {
public:
    static PullTip* Create(Node* overlay);

    // What the pointer is on in this frame; `slot` tells one card from another, −1 is none.
    struct Subject {
        int slot = -1;
        const RelicCard* card = nullptr;
        const RelicGrant* won = nullptr;
    };
    void Point(const Subject& at, double now);
    void Hide();
    bool Visible() const { return GetNode().ActiveSelf(); }
    bool Tells(int slot) const { return Visible() && shown == slot && !closingSince; }

private:
    void Open(const Subject& at, double now);
    void Place(const Node& card);
    void Grow(float share);
    void ShowTexts(bool on);
    void Animate(double now);

    Ref<Label> title, effect;
    int shown = -1, pending = -1;
    double opensAt = 0, openedAt = Time::LongAgo;
    std::optional<double> closingSince;
    bool textsShown = true;
};

} // namespace Marrowvane
