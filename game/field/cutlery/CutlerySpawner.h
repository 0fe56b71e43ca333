#pragma once

#include "Engine.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace Engine {
class SpriteRenderer;
}

namespace Marrowvane {

struct CutleryDef;
class CutleryInstance;
class CutleryTable;
class SkillTreeSystem;

// Owns the cutlery on the field.
//
// The player owns a number of units of each tier, but the field shows only as many pieces as its budget allows. The rest is
// merged: fewer pieces stand there, and each has a weight, the number of units it stands for. What merges flies there as a
// courier (CutleryCouriers.cpp). Besides, it lends small pieces for a few seconds (MiniPool.cpp).
class CutlerySpawner final : public Component {
public:
    static inline Ref<CutlerySpawner> Instance;

    // What the scene sets.
    Ref<CutleryInstance> cutleryPrefab;  // under an inactive node
    const CutleryTable* cutlery = nullptr;
    Ref<Node> spawnPoint;
    float spawnScatterRadius = 1.5f, miniScale = 0.6f;
    void Fields(auto& f) {
        f("cutleryPrefab", cutleryPrefab), f("cutlery", cutlery), f("spawnPoint", spawnPoint);
        f("spawnScatterRadius", spawnScatterRadius), f("miniScale", miniScale);
    }

    // While held, counts change but the field doesn't: before the first game's opening, and on the way home.
    static inline Fresh<bool> HoldForIntro{false}, HomewardHold{false};
    static inline Fresh<int> HomewardBudget{0};  // replaces the budget when set
    void ReleaseIntro();

    // When set, it may name a point in the sky and a tilt from which new pieces of a tier come.
    std::function<bool(const CutleryDef& def, Vec2& from, float& degrees)> SkyFrom;

    // How many, and how many of them are shown.
    const CutleryTable* Table() const { return cutlery; }
    int Owned(int tier, const CutleryDef* def) const;
    static int DisplayBudgetFull();
    static int BudgetByKeys(const SkillTreeSystem& tree);  // the same, where cutlery merges
    static int DisplayBudgetNow() { return HomewardBudget >= 1 ? HomewardBudget : DisplayBudgetFull(); }
    static float MinionShareNow();  // of the full budget, for the minion fruits
    // Splits a budget over the tiers: the highest take first, the lower ones keep a reserve, and each shows at least one.
    static void Allocate(int budget, const std::vector<int>& owned, std::vector<int>& shown);

    // Brings the field in line with the counts.
    void Reconcile(const CutleryDef* purchased, bool dropInNew);
    void OnPurchased(const CutleryDef* def) { Reconcile(def, true); }
    void ResetForAscension();
    void Settle();  // whatever flies has arrived, and nobody celebrates it

    // Pieces granted for this run alone.
    int SpawnBonus(const CutleryDef* def, int count, bool dropIn);  // answers how many were added
    int SpawnBonusMany(const std::vector<const CutleryDef*>& defs, int each, bool dropIn);
    int BonusCount(const CutleryDef* def) const;
    const std::map<std::string, int>& BonusCounts() const { return bonusCounts; }
    int BonusTotal() const { return bonusTotal; }

    // Small pieces lent for some seconds, worth as much as whoever calls them; answers how many.
    int LendTemporary(int count, Vec2 near, float seconds, std::string_view cutleryId, int weight = 1);
    static int MiniPoolTarget();
    void RecallMinis();

    // Handing pieces over.
    void Release(CutleryInstance* piece);  // forgets it; it stays where it is
    void CollectPieces(std::vector<CutleryInstance*>& into) const;
    CutleryInstance* SpawnShowcase(Vec2 at, Rect area);  // belongs to the caller

    // For developers: pieces beside those that are owned, and the way back to what belonged to the run.
    void DebugSpawn(int count);
    struct Snapshot {
        std::map<std::string, int> bonusCounts;
        int bonusTotal = 0;
    };
    Snapshot Capture() const { return {bonusCounts, bonusTotal}; }
    void Restore(const Snapshot& snapshot);

    void Created() override { Instance = this; }
    void Start() override;
    void Update() override;

private:
    using Pieces = std::vector<Ref<CutleryInstance>>;

    void SpawnBaseline();
    CutleryInstance* Spawn(const CutleryDef* def, bool dropIn);
    CutleryInstance* Create(const CutleryDef* def, Vec2 at);
    void RemoveExtras();
    void MergeOne(Pieces& pieces, std::vector<Vec2>& leaving);
    void SpreadWeights(const Pieces& pieces, int units);
    void OnTreeChanged();

    // Couriers: copies that fly from what merges to what absorbs it. A wave of them spreads from its cause.
    struct Wave {
        Vec2 cause;
        float delay = 0;
        bool hasCause = false;
        void Begin(Vec2 at, float seconds) {
            if (!hasCause) *this = {at, seconds, true};
        }
    };
    struct WaveGroup {
        Ref<CutleryInstance> target;
        std::vector<Vec2> from;
        bool sky = false;  // what it gained was bought and comes from above
        float distance = 0;
    };
    struct Courier {
        Ref<Node> node;
        Ref<SpriteRenderer> renderer;
        Ref<CutleryInstance> target;
        Vec2 from;
        double start = 0;
        float seconds = 0, spin = 0, tilt = 0;
        bool drops = false, visible = false, lateral = false;
    };
    void RouteTier(const Pieces& pieces, std::vector<Vec2>& leaving, bool dropInNew, Wave& wave);
    WaveGroup& AddGroup(CutleryInstance* target);
    void LaunchWave(const Wave& wave);
    void LaunchFromSky(CutleryInstance& target, bool visible);
    void LaunchCourier(CutleryInstance& target, Vec2 from, float delay, bool visible, bool drops = false, const float* tilt = nullptr);
    void ArriveCourier(CutleryInstance& target);
    void StepCouriers();
    void RecallCouriers();
    void PlayMergeChime();

    void GrowMiniPool();
    void StepMinis();
    void CallStraysBack();

    std::vector<Pieces> tiers;
    Pieces extras;  // beside what is owned
    Pieces newPieces, gainers;
    std::vector<int> owned, shown;  // by tier
    std::vector<Vec2> leaving;
    std::map<std::string, int> bonusCounts;
    int bonusTotal = 0;

    std::vector<WaveGroup> waveGroups;
    std::vector<Courier> couriers, idleCouriers;
    int chimesLeft = 0;

    struct Mini {
        Ref<CutleryInstance> piece;
        double until = 0;
    };
    std::vector<Mini> minis;

    Rect searchedField, searchedBar, searchedCards;  // every piece was found in the first and outside the others
};

} // namespace Marrowvane
