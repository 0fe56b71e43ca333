/*
 * Joins the grid of cards to the detail beside it, both showing the one selected index kept here.
 * A card's click goes through Press to Select, which also notes an owned relic as seen, and then
 * Refresh redraws both; Select alone redraws nothing.
 */
#include "relics/CodexPage.h"

#include "progression/RelicSystem.h"
#include "relics/CodexGrid.h"
#include "relics/RelicDetail.h"

namespace Marrowvane {

std::string CodexPage::SeenKey(const RelicDef& relic) { return "relic_" + relic.id; }

void CodexPage::Build(const RelicSystem* relics) {
    grid = GetNode().Add<CodexGrid>();
    if (relics) grid->Build(*relics, [this](int index) { Press(index); });
    detail = RelicDetail::Create(&GetNode());
}

void CodexPage::Refresh(const RelicSystem& relics) {
    grid->Refresh(relics, selected);
    detail->Refresh(relics, selected);
}

void CodexPage::Press(int index) {
    Select(index == selected ? -1 : index);
    if (RelicSystem::Instance) Refresh(*RelicSystem::Instance);
}

void CodexPage::Select(int index) {
    RelicSystem* relics = RelicSystem::Instance;
    // Without a relic system this gives −1, so the next line returns before using it.
    selected = relics && index >= 0 && index < int(relics->Defs().size()) ? index : -1;
    if (selected < 0 || relics->Stacks(selected) < 1) return;
    if (const std::string key = SeenKey(relics->Defs()[std::size_t(selected)]); !relics->SeenTip(key)) relics->MarkTip(key);
}

} // namespace Marrowvane
