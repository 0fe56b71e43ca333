/*
 * Picks the scene for a boon by its effect alone and hands the cue on to its factory; an effect
 * without a scene gives null, so callers must check.
 */
#include "boons/legend/LegendScene.h"

#include "progression/BoonSystem.h"

namespace Marrowvane {

std::unique_ptr<LegendScene> LegendScene::Of(const BoonDef& boon, const Cue& cue) {
    switch (boon.effect) {
        case BoonEffect::Frenzy: return Frenzy(cue);
        case BoonEffect::TopTierMult: return Giant(cue);
        case BoonEffect::TicketBundle: return Jackpot(cue);
        case BoonEffect::LegionCall: return Legion(cue);
        case BoonEffect::CrepeNow: return Portal(cue);
        case BoonEffect::LightningStorm: return Thunder(cue);
        default: return nullptr;
    }
}

} // namespace Marrowvane
