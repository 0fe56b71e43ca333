#pragma once
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"

#include <optional>

namespace Marrowvane {

class CounterText;
class EconomyManager;
class GoldVoidHole;

// The purse at the top of the shop: the gold that has arrived, and what landings bring in a second. Coins fly to its number.
class GoldPlate final : public Component {
public:
    static constexpr float Height = 96;

    static GoldPlate* Build(Node* panel, EconomyManager* economy);

    Node* TextRect() const { return &goldText->GetNode(); }
    void Punch();                    // coins arrived that no pickup carried
    void BeginDrain(float seconds);  // the number runs to 0; the wallet keeps its gold
    bool Draining() const { return drainStart.has_value(); }
    void OpenHole(bool open);        // into the void, in place of the plate and all on it

    void Update() override;

private:
    void OnGoldChanged(double gold);
    void ShowDrain(double now);
    void ShowIncome(double now);

    Ref<EconomyManager> economy;
    Ref<Image> coin;
    Ref<Label> goldText, incomeText;
    Ref<CounterText> counter;
    Ref<GoldVoidHole> hole;  // once it was needed
    double incomeShown = 0, incomeAt = Time::LongAgo;
    double drainSeconds = 0, drainFrom = 0;
    std::optional<double> drainStart;
};

} // namespace Marrowvane
