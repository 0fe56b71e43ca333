#pragma once

#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <array>
#include <span>
#include <vector>

namespace Marrowvane {

class GachaMachineDisplay;
class GachaPullTimeline;

// What flies while a pull is shown: tickets into the machine, capsules out of it to their places, with sparkles and dust. It
// has no clock of its own: every picture follows from the script.
class GachaPullEffects final : public Component {
public:
    enum class Kind { Sparkles, Dust, Tickets, Capsules };  // in drawing order

    static GachaPullEffects* Attach(Node* panel, GachaMachineDisplay* machine);

    // Tickets come from `origin`. Capsules fly to these places of the panel; those beyond the last one vanish at `overflow`.
    void Begin(const GachaPullTimeline* script, const Node* origin, std::span<const Vec2> places, Vec2 overflow);
    void Render();  // in every frame, after the script's step
    void Clear();

    void Disabled() override { timeline = nullptr; }

private:
    class Batch;
    void FindMachine();
    Vec2 PointOf(const Node& node) const;
    void Fill(Kind kind, MeshBuilder& mesh) const;
    void FillTickets(MeshBuilder& mesh) const;
    void FillSparkles(MeshBuilder& mesh) const;
    void FillCapsules(MeshBuilder& mesh) const;
    void FillFlying(MeshBuilder& mesh, int index, const Rect& uv) const;
    void FillLanded(MeshBuilder& mesh, int index, const Rect& uv) const;
    void FillOpening(MeshBuilder& mesh, int index, const Rect& uv) const;
    void FillDust(MeshBuilder& mesh) const;
    Vec2 TicketAt(int index, float progress) const;
    Vec2 Destination(int index) const;

    Ref<Node> panel;
    Ref<GachaMachineDisplay> machine;
    const GachaPullTimeline* timeline = nullptr;  // the owner's; none when nothing is shown
    std::array<Ref<Batch>, 4> batches;
    Vec2 origin, inlet, outlet, overflow;
    std::vector<Vec2> bursts, destinations;  // of each ticket out of the chip; of each capsule that has a place
    bool reduced = false;
};

} // namespace Marrowvane
