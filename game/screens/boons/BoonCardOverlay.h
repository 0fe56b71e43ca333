#pragma once
#include "engine/canvas/Canvas.h"
#include "Engine.h"
#include "boons/BoonBadge.h"
#include "boons/BoonCard.h"
#include "boons/BoonFlights.h"
#include "boons/BoonKeyHold.h"
#include "progression/BoonSystem.h"

#include <array>
#include <optional>

namespace Marrowvane {

// Deals the cards that a fallen boss pays, in a row along the lower edge of the field, while the game goes on. It decides when
// an offer opens, takes the player's pick and lets the next one follow.
class BoonCardOverlay final : public Component {
public:
    static inline Ref<BoonCardOverlay> Instance;
    static constexpr int Slots = 3;

    int canvasSortingOrder = 57;
    float nextOfferGap = 0.5f;  // seconds between two offers

    static bool Showing() { return Instance && Instance->offer; }
    static Rect OnScreen();  // its cards, while they show
    static float CardsTop() { return CardBottom() + BoonCard::Size.y * CardScale(); }  // canvas units from the screen's lower edge
    static bool CoveredNow();  // by a window, a ceremony or a notice
    void HideForHomeward() { if (offer) Hide(); }

    // Where the row stands, in canvas units; x from the middle of the screen.
    static float CardBottom();
    static float RowCentre();
    static float CardPitch();
    static float CardScale();

    // What the held key asks and does.
    const BoonSystem::Offer& Offered() const { return offer; }  // none while nothing shows
    BoonCard& Card(int slot) const { return *cards[std::size_t(slot)]; }
    bool Covered() const { return covered; }
    bool TryPick(int slot, bool repeat);
    enum class Opening { Dealt, DealtForHold, AtOnce };
    void OpenOffer(Opening how);
    enum class Gap { None, AfterPick, AfterScene };
    Gap NextGap() const { return !chain.armed || chain.left <= 0 ? Gap::None : chain.afterScene ? Gap::AfterScene : Gap::AfterPick; }
    bool NextIsArmed() const { return chain.armed; }
    double LastPopAt() const;  // of the cards on the table, and not before now

    void Created() override;
    void Start() override;
    void Update() override;

private:
    void Bind();
    void ResetView();
    void Prewarm();
    void PlaceRow();
    void UpdateCovered();

    void FollowModel();
    void WaitForNext(float dt);
    void ShowOffer(BoonSystem::Offer next, Opening how);
    void MatchTitles();
    void CloseRow(const std::optional<LegendBoonFx::Launched>& scene, bool repeat);
    void Hide();

    void ReadKeys();
    void PlayPick(bool repeat);
    void RefreshRooms();
    void UpdateTip();
    void HideTip();
    void OpenNow();

    Ref<Node> layer, light;  // behind the cards, and only on the field
    Ref<CanvasGroup> group;
    std::array<Ref<BoonCard>, Slots> cards;
    BoonBadge badge;
    BoonFlights flights;
    BoonKeyHold hold{*this};

    Ref<BoonSystem> boons;
    BoonSystem::Offer offer;  // on the table
    bool covered = false, prewarmed = false, testRoomWasOpen = false;
    Rect placedFor;           // the visible field

    // The next offer: a pick that waits opens after a while, one that follows another after a gap.
    struct Chain {
        bool armed = false, afterScene = false;
        float left = 0;
    };
    Chain chain;
    float waited = 0, sceneLeft = 0;
    bool openNow = false;

    int pickStep = 0;
    double pickStepAt = Time::LongAgo, roomCheckAt = 0;
    int tipSlot = -1;
    std::optional<double> tipHideAt;
};

} // namespace Marrowvane
