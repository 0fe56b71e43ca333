#pragma once

#include "Engine.h"
#include "progression/BoonCatalog.h"
#include "progression/LevelsById.h"
#include "run/LevelController.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Marrowvane {

class SkillTreeSystem;
struct CutleryDef;
struct SaveData;

// The cards on the table. Whoever shows them keeps the offer, also after it was closed.
struct BoonOffer {
    std::vector<const BoonDef*> cards;  // 1 to 3, all different
    std::vector<char> taken;            // by card
    int picksLeft = 1;
    int Untaken() const { return int(std::count(taken.begin(), taken.end(), 0)); }
    const BoonDef* At(int place) const { return place < int(cards.size()) && !taken[std::size_t(place)] ? cards[std::size_t(place)] : nullptr; }
};

// The boons of a run. Bosses that fall pay picks; a pick is dealt as up to three cards, and a taken card changes the run until
// it ends. Everything follows from the cards taken: they are counted, and what they add up to is worked out after every change
// and, while some of them grow with time, four times a second.
class BoonSystem final : public Component {
public:
    static inline Ref<BoonSystem> Instance;
    static constexpr std::string_view SpoilsId = "boon_spoils";  // comes by itself with every boss

    const BoonCatalog* catalog = nullptr;  // none: the game's own

    Event<> OnChanged;               // picks, the offer or the cards taken
    Event<const BoonDef&> OnPicked;  // a card was taken and works

    // What the run reads. Without boons all of it is neutral.
    static inline Fresh<double> GoldLayer{1}, DamageLayer{1}, KillGoldFactor{1};
    static inline Fresh<double> BossDamageMult{1}, ExecuteMult{1}, FrenzyMult{1};
    static inline Fresh<float> ExecuteThreshold{0};  // of the hit points
    static inline Fresh<float> FrenzySeconds{0};     // after a kill
    static inline Fresh<float> CrackedFraction{0};   // of each new fruit's hit points, gone at once
    static inline Fresh<float> CritDamageFactor{1}, LightningShareFactor{1};
    static inline Fresh<double> MineDamageFactor{1};
    static inline Fresh<float> CursorRadiusFactor{1}, JumpSpeedFactor{1}, MinionRestFactor{1};
    static inline Fresh<float> CritBonus{0}, ProjectileBonus{0}, LightningBonus{0};  // in points
    static inline Fresh<float> HoneyExtraSeconds{0};
    static inline Fresh<float> FlipChancePercent{0}, CrepeChancePercent{0};
    static inline const CutleryDef* TopTierDef = nullptr;  // a tier singled out, and its factor
    static inline Fresh<double> TopTierMult{1};
    static inline Fresh<double> EffectBoost{1};  // of relics, on whatever adds up

    // Picks and offers (BoonOffers.cpp).
    using Offer = std::shared_ptr<const BoonOffer>;
    int PendingCount() const { return run.pending; }  // the open offer counts as one
    Offer CurrentOffer() const { return run.offer; }
    Offer BeginOffer();  // the open one, or a new one when a pick is pending; else none
    bool Pick(const BoonOffer* offer, int index);
    float OfferDelaySeconds() const { return catalog->offerDelaySeconds; }
    bool DoublePickPending() const { return run.doubleNext; }
    static bool IsOfferedNow(const BoonDef& def);
    void DebugGrantPending(int picks);

    // The cards taken.
    const std::vector<BoonDef>& Defs() const { return catalog->boons; }
    const BoonDef* Def(std::string_view id) const { return catalog->Find(id); }
    int Stacks(std::string_view id) const { return run.stacks.Get(id); }
    const IdLevels& PickOrder() const { return run.stacks.Entries(); }  // each with its stacks, the first taken first
    int PickedCount() const;
    double LastPickAt() const { return pickedAt; }  // game time

    // Texts and pictures (BoonTexts.cpp).
    static constexpr std::string_view LiveGlyphs = "0123456789+-−×%/·→()—.:&…";
    static std::string EffectLine(const BoonDef* def);        // what one card does; on offer, as much of it as still fits
    static bool HasLimit(BoonEffect effect);
    bool AppendLive(const BoonDef* def, std::string& text) const;  // what all cards of a boon do now, in lines; false when none is owned
    static std::string RarityName(BoonRarity rarity);
    static int RarityTier(BoonRarity rarity);  // as a rarity of relics, for colours and sounds
    static Color RarityColor(BoonRarity rarity);
    static Sprite* Icon(const BoonDef* def);
    static bool TryCorner(const BoonDef* def, Sprite*& sprite);

    // Its part of a save (BoonSave.cpp), and the same for developers, to put aside and bring back.
    void Import(const SaveData& save);
    void Export(SaveData& save) const;
    struct Snapshot;
    std::shared_ptr<const Snapshot> Capture() const;
    void Restore(const Snapshot& snapshot);

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    struct AgingCard {
        const BoonDef* def;
        double since;  // game time of the pick
    };
    struct Run {
        int pending = 0, kills = 0, draws = 0;
        bool doubleNext = false;  // the next offer allows two picks
        std::shared_ptr<BoonOffer> offer;
        LevelsById stacks;
        std::vector<AgingCard> aging;
        LevelsById cutlery;       // pieces granted, by tier
    };

    static constexpr int MostStacks = 9999, MostPieces = 200;  // what a save may claim: no run grants more of a tier
    void Clear();
    void OnRunReset();
    void OnKillResolved(const LevelController::KillInfo& kill);
    void HookLevel();
    void AddStacks(std::string_view id, int count);

    // Dealing.
    struct Facts;
    Facts FactsNow() const;
    std::vector<const BoonDef*> BuildPool() const;
    std::vector<const BoonDef*> Draw();
    bool DoesAnything(const BoonDef& def, const Facts& facts) const;
    bool FitsNow(const BoonDef& def, const Facts& facts) const;
    void DropUseless(BoonOffer& offer) const;
    bool BeatsACommonCard(const BoonDef& def) const;
    static float WeightOf(const BoonDef& def);
    static std::optional<double> ChanceRoom(BoonEffect effect);  // points that still fit under the limit
    static bool CursorHasRoom(const SkillTreeSystem* tree);

    // What cards do (BoonEffects.cpp).
    void Apply(const BoonDef& def);
    void Rebake();
    void Bake(double boost);
    static double CurrentBoost();
    double CrackedPercent(const BoonDef* next = nullptr) const;  // with one more card
    int CrateRequested() const;
    int CrateGranted() const { return std::min(CrateRequested(), catalog->extraCutleryCap); }
    static std::vector<const CutleryDef*> UnlockedTiers();
    static const CutleryDef* BestTier();
    void GrantCutlery(const CutleryDef& def, int count);
    void GrantAll(int count);
    static void GrantTickets(int count);

    // Some grow by a step in every period, which is shorter the more cards of the kind there are.
    static constexpr double SpeedupPerCard = 0.25;
    double PeriodFor(const BoonDef& def) const;
    double PercentAfter(const BoonDef& def, double seconds) const;  // of one card, before relics help
    static double SinceKill();

    void ImportOffer(const SaveData& save);
    void Resume(int requests);
    void PutOutMissing();

    static std::string ChanceText(const BoonDef& def);
    std::string HeldChanceText(const BoonDef& def) const;
    struct Lines;
    void AppendGrowing(const BoonDef& def, Lines& lines) const;

    Run run;
    int runNumber = 0;  // counts up with every reset: what a run promised doesn't reach the next
    bool growing = false;
    double nextTick = 0, pickedAt = Time::LongAgo;
    Ref<LevelController> hookedLevel;
};

} // namespace Marrowvane
