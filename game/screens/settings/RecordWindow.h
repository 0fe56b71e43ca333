#pragma once
#include "engine/canvas/Layout.h"
#include "Engine.h"
#include "run/RunRecord.h"
#include "settings/CanvasWindow.h"

#include <array>
#include <string>
#include <vector>

namespace Marrowvane {

struct CutleryDef;
class ClickFirstScrollRect;

// Where this run's damage and gold came from: by source, by tier of cutlery, and how one landing of a tier gets its value.
// Beside them, what the play log tells of the runs before.
class RecordWindow final : public CanvasWindow<RecordWindow> {
public:
    using Kind = RunRecord::Kind;

    // None without a canvas.
    static RecordWindow* Open(Canvas* canvas, std::function<void()> onClosed = {});
    void ShowTab(Kind kind);
    void ShowPastRuns();
    void Refresh();

    // What makes a landing's value: a base, and factors in the order in which they are shown.
    enum Factor { OfTier, OfAll, Shop, Nodes, Final, Honey, Relics, Boons, Transcends, FactorCount };
    struct Layers {
        double base = 0;
        std::array<double, FactorCount> factors;
        int Rows() const;  // a factor of 1 has none
    };
    static Layers LayersOf(Kind kind, const CutleryDef* def);
    static std::string Times(double factor);

    // Of the bars' rows.
    static constexpr float Pad = 9;
    static float PercentWidth();

    void Update() override;
    void LateUpdate() override;

private:
    // A name, a bar and a percentage.
    struct BarRow {
        Ref<Node> root, track;
        Ref<Image> plate, fill;
        Ref<Label> name, percent;
        const CutleryDef* def = nullptr;  // of a tier
    };
    struct TextRow { Ref<Node> root; Ref<Label> label, value; };
    struct Share { int index; double value; };

    // Building (RecordBuilding.cpp).
    void Build();
    void MakeTab(Node* row, const char* key, std::function<void()> show);
    void BuildColumns(Node* parent);
    void BuildPastRuns(Node* parent);
    void OnScreenChanged() override;
    void FitWidth();
    void FitViewport(float height);
    void FitPastRuns();
    void FitToScreen(Node& view, float height);
    void PinHeight();
    BarRow MakeBarRow(Node* column, bool pressable);
    TextRow MakeTextRow(Node* column);
    static float PanelWidth();
    void ShareWidth();

    enum Column { SourceColumn, TierColumn, ChainColumn };
    static constexpr int ColumnCount = 3;
    std::array<float, ColumnCount> WidthsNeeded() const;

    void FillPastRuns();
    void FillSources();
    void FillCutlery();
    void FillChain();
    void FitHeadings();
    void FitLabel(const TextRow& row) const;
    static void Paint(BarRow& row, const std::string& name, Color color, double share);
    static void FitNames(std::vector<BarRow>& rows, float columnWidth);

    bool built = false;
    Kind tab = Kind::Damage;
    bool pastShown = false;
    const CutleryDef* selected = nullptr;  // the tier whose landing is explained
    Ref<Node> panel, columns, viewport;    // the viewport exists on phones
    Ref<ClickFirstScrollRect> scroll;
    std::vector<Ref<Image>> tabPlates;
    Ref<Node> past;
    Ref<Label> pastText;
    Ref<ClickFirstScrollRect> pastScroll;
    Ref<Image> closePlate;
    Ref<Label> caption;
    std::array<Ref<Label>, ColumnCount> headings;
    std::array<Ref<LayoutElement>, ColumnCount> columnLayouts;
    std::array<float, ColumnCount> widths{};
    std::vector<BarRow> sources, cutlery;
    std::vector<TextRow> chain;
    TextRow total;
};

} // namespace Marrowvane
