#pragma once

#include "engine/canvas/Graphic.h"
#include "Engine.h"
#include "relics/GachaPullTimeline.h"

#include <functional>
#include <optional>

namespace Marrowvane {

class GachaMachineDisplay;
class GachaPullEffects;
class PullResults;
class RelicSystem;
class TicketChip;

// The page of the ticket machine. Its crank spends all tickets at once. What they bring is won in that moment; the spectacle
// that follows only shows it, and a press skips to its end.
class GachaPage final : public Component {
public:
    void Build(Node* windowPanel, std::function<void()> onClosed);  // the results were put away
    void Refresh(const RelicSystem& relics);
    void Step(float dt);                                // in every frame while the window is open
    bool Busy() const { return state != State::Idle; }  // the window stays on this page
    void Leave();                                       // the window closes: cuts everything short

private:
    enum class State { Idle, Playing, Results };

    void PullAll();
    void Deny();
    void Begin();
    void BuildSkipArea();

    // One frame of the spectacle.
    void Play(float dt);
    void FeedTickets();
    void TurnHandle();
    void ShowChipCount();
    void ShowResults();

    void Finish(bool skipped);
    void Press();  // anywhere: skip, then close

    Ref<Node> panel;
    Ref<Image> skipArea;
    Ref<TicketChip> chip;
    Ref<GachaMachineDisplay> machine;
    Ref<GachaPullEffects> effects;
    Ref<PullResults> results;
    std::function<void()> closed;

    State state = State::Idle;
    std::optional<GachaPullTimeline> timeline;
    bool firstFrame = false, skipped = false;
    int ticketsHeard = 0, turnsHeard = 0, detentsHeard = 0;  // what of the script was answered
    double afterwards = 0, finishedAt = Time::LongAgo;
};

} // namespace Marrowvane
