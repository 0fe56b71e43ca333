#pragma once
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "run/Contribution.h"

#include <array>
#include <string>

namespace Marrowvane {

class CutleryTable;

// Who does the work: a small field beside the shop with a bar in colours and up to five names. Its key steps from closed to
// damage to gold.
class ContributionField final : public Component {
public:
    static constexpr int MaxRows = 5;

    static ContributionField* Build(Node* panel, const CutleryTable* table);
    void Next();
    bool Open() const { return open; }

    void Update() override;

private:
    struct Row {
        Ref<Node> node;
        Ref<Image> segment, swatch;
        Ref<Label> name, percent;
        std::string id;
        int percentShown = -1;
    };

    void Place();
    void BuildBody();
    void BuildKey();
    void Paint();
    void SetLabel(std::string_view text);
    void Refresh();
    // Answers where the next segment begins.
    float Show(Row& row, std::string_view id, double share, float x);
    static void Hide(Row& row);

    const CutleryTable* table = nullptr;
    Ref<Node> body, bar;
    Ref<Image> key;
    Ref<Label> keyText;
    std::array<Row, MaxRows> rows;
    bool open = false;
    Contribution::Kind kind = Contribution::Kind::Damage;
    double refreshedAt = Time::LongAgo, upUntil = Time::LongAgo;
};

} // namespace Marrowvane
