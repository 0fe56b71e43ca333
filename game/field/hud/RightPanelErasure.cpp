// How the shop leaves on the way home: the row of a tier, its bars, in the end all of it.

#include "engine/canvas/Layout.h"
#include "hud/BulkSelector.h"
#include "hud/RightPanelController.h"
#include "kit/UiHush.h"
#include "run/CutleryTable.h"

namespace Marrowvane {

void RightPanelController::EraseTierRow(const CutleryDef* def, float seconds) {
    if (!def || erasedTiers.contains(def->id)) return;
    const auto row = std::ranges::find_if(shopRows, [&](const auto& shopRow) { return shopRow->Def() == def; });
    // Runs when the gap has closed, not at the start: marking the tier erased earlier would let a
    // pass hide the row in the middle of its dissolve. The id is copied, so def isn't needed by
    // then.
    const auto forget = [this, id = def->id] {
        erasedTiers.insert(id);
        MarkDirty();
    };
    // A row that isn't on screen has nothing to dissolve, so it is marked at once.
    if (row == shopRows.end() || !(*row)->GetNode().Active()) return forget();
    DissolveAndClose(&(*row)->GetNode(), seconds, forget);
}

void RightPanelController::EraseBars(float seconds) {
    // The key to the other tab is about to go, so the shop tab has to be in front first.
    ShowShopTab();
    for (Node* bar : {tabBar.Get(), &bulk->GetNode()})
        DissolveAndClose(bar, seconds, [bar = Ref<Node>(bar)] {
            if (bar) bar->SetActive(false);
        });
}

void RightPanelController::ErasePanel(float seconds) { DitherDissolve::Run(&GetNode(), seconds); }

void RightPanelController::DissolveAndClose(Node* part, float seconds, std::function<void()> closed) {
    DitherDissolve::Run(part, seconds, [this, part = Ref<Node>(part), closed = std::move(closed)] {
        if (part) StartRoutine(CloseGap(part, closed));
    });
}

// What stands below moves up.
Routine RightPanelController::CloseGap(Ref<Node> part, std::function<void()> closed) {
    auto* element = part->GetOrAdd<LayoutElement>();
    element->minHeight = 0;
    // Runs from the present height down to 0, and ends early if the part is destroyed. The
    // callback runs in both cases, which is why EraseBars tests its bar. The clamp keeps a spring
    // that swings past 0 from giving a negative height.
    for (UiSpring height(SpringPreset::Glide, part->Size().y); part;) {
        height.Target = 0;
        if (height.Resting()) break;
        element->preferredHeight = std::max(0.f, UiMotion::Snap(height.Step(Time::RealDelta())));
        element->Changed();
        co_await NextFrame();
    }
    closed();
}

} // namespace Marrowvane
