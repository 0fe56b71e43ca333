#pragma once

#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "boons/BoonDetails.h"
#include "boons/BoonPanel.h"

#include <span>
#include <vector>

namespace Marrowvane {

class BoonSlot;
struct BoonDef;

// The list of the run's boons on phones, where nothing can be hovered. A tap on the tray opens it, a tap on a row tells more.
class BoonListPopup final : public Component {
public:
    static inline Ref<BoonListPopup> Instance;  // never on the desktop
    static constexpr int CanvasOrder = 57;

    static void Ensure();
    static void Toggle();
    static bool IsOpen() { return Instance && Instance->list.IsOpen(); }
    static bool DetailOpen() { return IsOpen() && Instance->details.IsOpen(); }

    void Open();
    void Close();
    void OpenDetail(int row);
    int RowCount() const { return shown; }

    void Created() override;
    void Update() override;

private:
    struct Row {
        Ref<Node> node;
        Ref<BoonSlot> slot;
        Ref<Label> name, effect;
        const BoonDef* def = nullptr;
    };
    void Build();
    Row& RowAt(int index);
    int Fill();  // answers how many cards there are
    void LayOut();
    static float PlaceLine(std::span<const Row> line, float width, float y);
    void ReadInput();

    BoonPanel list;
    BoonDetails details;
    Ref<Label> count;
    std::vector<Row> rows;  // those of earlier openings are used again
    int shown = 0;
    Rect placedFor;         // the visible field
    bool prewarmed = false;
    double turnedAt = Time::LongAgo;
};

} // namespace Marrowvane
