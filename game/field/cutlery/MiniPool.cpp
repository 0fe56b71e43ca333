// Small pieces that landings lend for a few seconds. They are made once and then only switched on and off.

#include "cutlery/CutlerySpawner.h"

#include "cutlery/CutleryInstance.h"
#include "progression/SkillTreeSystem.h"
#include "run/CutleryTable.h"
#include "run/Homeward.h"
#include "run/SpecialKeys.h"

namespace Marrowvane {

int CutlerySpawner::MiniPoolTarget() {
    static const EffectTarget miniCutlery(SpecialKeys::MiniCutlery);
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    return tree && tree->SpecialChance(miniCutlery) > 0 ? std::max(0, tree->MiniCutleryMax()) : 0;
}

// Only grows. When the target falls, the surplus stays in the pool, and LendTemporary passes over
// it.
void CutlerySpawner::GrowMiniPool() {
    const CutleryDef* def = cutlery ? cutlery->Get(0) : nullptr;
    for (int wanted = MiniPoolTarget(); int(minis.size()) < wanted;) {
        CutleryInstance* piece = Create(def, spawnPoint ? spawnPoint->Position().XY() : Vec2{});
        // A failed Create leaves the size as it was, so without this way out the loop would not
        // end.
        if (!piece) return;
        piece->GetNode().SetLocalScale(miniScale);
        piece->GetNode().SetActive(false);
        minis.push_back({piece, 0});
    }
}

// Answers fewer than count when too few pieces are idle, and an unknown id falls back to the
// lowest entry of the table.
int CutlerySpawner::LendTemporary(int count, Vec2 near, float seconds, std::string_view cutleryId, int weight) {
    if (Homeward::Quiet() || !cutlery || count < 1) return 0;
    const CutleryDef* def = cutlery->Find(cutleryId);
    if (!def) def = cutlery->Get(0);
    if (!def) return 0;

    const std::size_t usable = std::min(minis.size(), std::size_t(MiniPoolTarget()));
    int lent = 0;
    // First those that already are of this tier, then any.
    for (bool sameTier : {true, false})
        for (std::size_t i = 0; i < usable && lent < count; ++i) {
            CutleryInstance* piece = minis[i].piece;
            // Being switched off is what marks a piece as free. With two idle pieces of the tier
            // and count 3, the first pass lends both, and the second makes a third over with
            // Initialize; the two are active by then and are skipped.
            if (!piece || piece->GetNode().ActiveSelf() || (sameTier && piece->def != def)) continue;
            if (piece->def != def) piece->Initialize(def);
            piece->GetNode().SetPosition(piece->OntoField(near + Random::InUnitDisc() * spawnScatterRadius));
            piece->SetWeight(weight, false);
            piece->ResetToIdle();
            // Switched on last, when place, weight and state are already those of the new loan.
            piece->GetNode().SetActive(true);
            minis[i].until = Time::Now() + seconds;
            ++lent;
        }
    return lent;
}

// Who is in the air when its time is over may still land.
void CutlerySpawner::StepMinis() {
    constexpr double Overstay = 2;
    for (const Mini& mini : minis) {
        CutleryInstance* piece = mini.piece;
        if (!piece || !piece->GetNode().ActiveSelf() || Time::Now() < mini.until) continue;
        // With until at 10, a grounded piece goes at 10. One in the air goes after landing at
        // 10.4, even if it has hopped again by then, and at 12 it goes wherever it is.
        if (piece->IsGrounded() || piece->LastLandTime() >= mini.until || Time::Now() >= mini.until + Overstay) piece->GetNode().SetActive(false);
    }
}

void CutlerySpawner::RecallMinis() {
    for (const Mini& mini : minis)
        if (mini.piece) mini.piece->GetNode().SetActive(false);
}

} // namespace Marrowvane
