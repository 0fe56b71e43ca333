#pragma once
#include "engine/canvas/Controls.h"
#include "engine/canvas/Layout.h"
#include "Engine.h"
#include "persistence/SaveSlots.h"
#include "settings/CanvasWindow.h"
#include "settings/SlotCopies.h"
#include "text/UiFonts.h"

#include <array>
#include <functional>
#include <vector>

namespace Marrowvane {

class ConfirmButton;

// The three save slots as cards: to go on with one, to begin anew, to delete one. An empty slot can also take over a save of
// the demo or, on phones, a backup; then the cards show those until one is picked.
class SaveSlotPanel final : public CanvasWindow<SaveSlotPanel> {
public:
    // The chosen slot, 1 to 3, is told once. None without a canvas.
    static SaveSlotPanel* Open(Canvas* canvas, std::function<void(int)> onChoose);
    void Back();  // to the slots, or out of the panel

    void Update() override;

private:
    enum class Mode { Slots, Demo, Backups };

    void Build();
    void FitFingers();
    void OnScreenChanged() override;
    void Refresh();
    void Show(Mode newMode, int newTarget = 0);
    void Choose(int slot);
    void FitCards();
    void RebuildCard(int slot);
    void ShowToast(const std::string& text);

    // The cards (SaveSlotCards.cpp).
    Node* MakeCard(int slot);
    void FillSlot(Node* card, int slot);
    void FillDemo(Node* card, int slot);
    void FillCopy(Node* card, int slot);
    void AddSummary(Node* card, const SaveSlots::SlotSummaryData& save);
    void StampEnding(Node* card);
    void AddNote(Node* card, const char* key);
    Button* AddPick(Node* card, const char* key, std::function<void()> onClick);
    void AddDelete(Node* card, int slot);
    void AddRestoreEntry(Node* card, int slot);
    void AddSteps(Node* card, int slot);
    void FitDelete(ConfirmButton* button);
    void ScanRestore();

    std::function<void(int)> onChoose;
    bool built = false;
    Mode mode = Mode::Slots;
    int target = 0;             // the empty slot that takes over what is picked
    Ref<Node> panel, cardsRow;
    Ref<Button> back;
    Ref<Label> title;
    std::array<Ref<Node>, SaveSlots::Count> cards;
    std::vector<SlotCopies> copies;  // of each slot, while backups are shown
    bool restoreReady = false;  // there is a backup that can be read
    int firstEmpty = 0;         // 0: none
    Ref<Image> toast;
    Ref<Label> toastText;
    double toastUntil = Time::LongAgo;
};

} // namespace Marrowvane
