#pragma once
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "boons/BoonPanel.h"

namespace Marrowvane {

struct BoonDef;

// Everything about one boon of the run, over the list.
class BoonDetails {
public:
    void Build(Node* canvas);
    void Open(const BoonDef& boon, const Node& list);
    void Close();
    bool IsOpen() const { return panel.IsOpen(); }
    const BoonPanel& Panel() const { return panel; }

    void Refresh();  // in every frame: what its cards do may grow
    void Place();

private:
    void Fill();
    bool ShowLive();

    BoonPanel panel;
    Ref<const Node> list;  // below it
    Ref<Label> name, rarity, effect, live, description, detail, terms;
    const BoonDef* def = nullptr;
    double pollAt = 0;
};

} // namespace Marrowvane
