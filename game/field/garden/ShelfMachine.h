#pragma once

#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "kit/UiMotion.h"

namespace Marrowvane {

class GachaMachineDisplay;

// The ticket machine below the garden, with a chip that counts the tickets. A click opens it.
class ShelfMachine {
public:
    static constexpr float Height = 180;
    static inline Event<> Tapped;

    void Build(Node* shelf);
    void Show(bool shown, bool pop = false);
    void Update();
    void Punch() { punchAt = Time::Real(); }  // a ticket fell in
    void Jostle();
    Vec2 ArtOnScreen() const;  // its middle
    Node* Root() const { return root; }

    // A ceremony may show tickets one by one as they arrive, though all of them were granted before.
    void HoldTickets(int count) { held = std::max(0, held + count); }
    void LegendTicketArrived(int carried);
    void LegendTicketsDone();
    void ReleaseTicketHold() { held = 0; }
    Vec2 LegendSquash{1, 1};                             // of its picture now
    bool TryGetArt(Rect& onScreen, Ref<Sprite>& art) const;  // at rest
    bool TryGetScreenRect(Rect& onScreen) const;

private:
    void Tap();
    void ShowTickets(int count);
    void UpdateLegend();
    Color TextInk() const;

    Ref<Node> root, artBox;
    Ref<Image> art, ticketIcon, chip;
    Ref<Label> ticketText;
    Ref<GachaMachineDisplay> display;
    int shownTickets = -1, held = 0;
    double punchAt = Time::LongAgo;
    float wobble = 0, countPop = 0;  // run down to 0
};

} // namespace Marrowvane
