#pragma once
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "boons/BoonShards.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

class BoonSlot;
class BoonSystem;
class KitchenStripController;
struct BoonDef;

// The run's boons under the kitchen strip, in the order in which they were first taken. A card that was just picked flies
// here, and its stack shows when it lands. On phones a tap opens the whole list.
class BoonTray final : public Component {
public:
    static inline Ref<BoonTray> Instance;
    static constexpr int SlotCount = 18;

    // The flight of a picked card: until it lands, its stack stays hidden.
    void BeginArrival(std::string_view id);
    void CompleteArrival(std::string_view id, bool silent);
    std::optional<Rect> SlotOnScreen(std::string_view id);  // in pixels; none when it has no slot

    bool ContainsScreen(Vec2 point) const;
    int ShownCount(std::string_view id) const;  // as the player sees it

    void Created() override;
    void LateUpdate() override;
    void Disabled() override;

private:
    struct Slot {
        Ref<BoonSlot> view;
        Ref<Label> badge;
        std::string id;
        int count = 0;
        double punchAt = Time::LongAgo;
    };
    // A stack that waits for its card.
    struct Hold {
        std::string id;
        bool picked, flying;  // the model has the pick; a card is on its way
        float age = 0;
    };

    bool EnsureBuilt();
    void Build();
    void BindBoons();
    void OnPicked(const BoonDef& def);
    void OnChanged();
    void OnRunReset();

    void Refresh();
    void Fill(Slot& slot, std::string_view id, int count);
    Slot* Find(std::string_view id);
    static Vec2 CentreOf(std::size_t index);

    Hold* FindHold(std::string_view id, bool picked, bool flying);
    void DropHold(Hold* hold) { holds.erase(holds.begin() + (hold - holds.data())); }
    int HeldCount(std::string_view id) const;
    void TickHolds();
    bool Quiet() const;  // nothing is celebrated now
    void Arrive(std::string_view id, bool sound);
    void UpdatePunches();
    void UpdateTip();

    Ref<KitchenStripController> strip;  // in which it is built
    int searches = 0;
    std::array<Slot, SlotCount> slots;
    Ref<Label> title, total;
    BoonShards shards;
    int filled = 0;
    bool dirty = true, punching = false, testRoomWasOpen = false;

    Ref<BoonSystem> boons;
    std::vector<Hold> holds;
    std::int64_t resetFrame = -1;
    std::string tipId;  // whose tip it asked for
};

} // namespace Marrowvane
