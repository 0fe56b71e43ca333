#pragma once

#include <string_view>

namespace Marrowvane::TutorialKeys {

// Each is in the save the mark that it was taught, and most are also the text that teaches it.
constexpr std::string_view
    Version = "divir.v1",  // this save knows of the tutorial
    Intro = "divir.intro", Throw = "divir.tut.throw", Ascend = "divir.tut.ascend", Tree = "divir.tut.tree",
    Jam = "divir.tip.jam", Shop = "divir.tip.shop", Honey = "divir.tip.honey", Flip = "divir.tip.flip", Upgrade = "divir.tip.upgrade",
    OpenUpgrades = "divir.tip.open_upgrades",
    Auto = "divir.tip.auto", Boss = "divir.tip.boss", Click = "divir.tip.click", Retrace = "divir.spot.retrace";

// Features of the skill tree, each pointed out once when the jam pays for it.
struct Feature { std::string_view node, key; };
constexpr Feature Features[] = {
    {"honey", "divir.tip.feat.honey_unlock"}, {"merge", "divir.tip.feat.cutlery_merge"}, {"garden", "divir.tip.feat.garden_unlock"},
    {"flip", "divir.tip.feat.flip_unlock"}, {"crepe", "divir.tip.feat.crepe_unlock"},
};

// What a save from before the tutorial needn't be taught any more, besides the features.
constexpr std::string_view Taught[] = {Intro, Throw, Ascend, Tree, Jam, Shop, Honey, Flip, OpenUpgrades, Upgrade, Auto, Boss, Click, Retrace};

} // namespace Marrowvane::TutorialKeys
