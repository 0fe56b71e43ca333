#include "title/menu/TitleContinue.h"

#include "persistence/SaveSlots.h"
#include "settings/SaveSlotPanel.h"
#include "text/Loc.h"
#include "text/LocalizedText.h"
#include "title/menu/TitleSceneController.h"

namespace Marrowvane {

int TitleContinue::Resolve() {
    return PickSlot(SaveSlots::Current(), [](int slot) {
        const auto summary = SaveSlots::Read(slot);
        return summary ? summary->lastSavedUtcTicks : Unreadable;
    });
}

int TitleContinue::PickSlot(int lastSlot, const std::function<std::int64_t(int)>& saveTicksOf) {
    if (!saveTicksOf) return 0;
    lastSlot = Clamp(lastSlot, 1, SaveSlots::Count);
    if (saveTicksOf(lastSlot) != Unreadable) return lastSlot;
    int best = 0;
    std::int64_t latest = Unreadable;
    for (int slot = 1; slot <= SaveSlots::Count; ++slot) {
        const std::int64_t ticks = slot == lastSlot ? Unreadable : saveTicksOf(slot);
        if (ticks <= latest) continue;
        latest = ticks;
        best = slot;
    }
    return best;
}

Button* TitleContinue::CloneButton(Button* start) {
    if (!start) return nullptr;
    Node& original = start->GetNode();
    Node* copy = original.Clone(original.Parent());
    copy->name = "Continue Button";
    for (auto* text : copy->AllInChildren<LocalizedText>(true)) Destroy(text);
    if (auto* label = copy->InChildren<Label>(true)) label->SetText(Loc::T("slots.continue"));
    return copy->Get<Button>();
}

void TitleContinue::Update() {
    const bool open = SaveSlotPanel::IsOpen();
    if (panelWasOpen && !open) Get<TitleSceneController>()->RefreshContinue();
    panelWasOpen = open;
}

} // namespace Marrowvane
