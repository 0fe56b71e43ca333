/*
 * Shows the save slots as a row of cards and lets the same cards stand for three views: the slots,
 * the demo's saves and the backups. Open builds the frame and hands over to Show, which sets mode
 * and target, clears what the last view left behind and calls Refresh. Refresh replaces the cards
 * for the current mode and then fits their common height. Build has to come before Show, since
 * Refresh writes to the title and the row that Build makes. Choose ends the window and tells the
 * slot, while Back leads from a side view to the slots first.
 */
#include "settings/SaveSlotPanel.h"

#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "platform/Platform.h"
#include "settings/WindowParts.h"
#include "text/Hearing.h"
#include "text/Loc.h"

namespace Marrowvane {
namespace {

constexpr float CardWidth = 372, CardGap = 30, CardsHeight = 360, BackHeight = 60, LeastGap = 18;
constexpr Padding PanelPadding{30, 30, 21, 30};
constexpr float PressMm = 8, PressGapMm = 2;
constexpr float ToastSeconds = 3, ToastFromTop = 78;

} // namespace

SaveSlotPanel* SaveSlotPanel::Open(Canvas* canvas, std::function<void(int)> onChoose) {
    if (!canvas) return nullptr;
    SaveSlotPanel* panel = Bring(canvas, "Save Slot Panel", {});
    panel->onChoose = std::move(onChoose);
    panel->Build();
    // Reopening starts with the slots again, whichever view was left last.
    panel->Show(Mode::Slots);
    return panel;
}

void SaveSlotPanel::Build() {
    // The exchange answers the old value, so a second Open finds true here and keeps the frame it
    // has.
    if (std::exchange(built, true)) return;
    UiKit::MakeDim(&GetNode(), "Dim", 0.72f, [this] { Back(); });
    // Three cards and two gaps make 3 * 372 + 2 * 30 = 1176, to which the side paddings are added.
    const float width = SaveSlots::Count * CardWidth + (SaveSlots::Count - 1) * CardGap + PanelPadding.left + PanelPadding.right;
    panel = UiKit::MakePanel(&GetNode(), "Panel", width, PanelPadding, LeastGap);
    title = UiKit::MakeLine(panel, "", TextRole::Title, TextAnchor::MiddleCenter, UiKit::TitleInk);
    cardsRow = UiKit::MakeRow(panel, "Cards", CardsHeight, CardGap);

    Node* row = UiKit::MakeRow(panel, "BackRow", BackHeight, CardGap);
    WindowParts::Spacer(row);
    back = UiKit::MakeButton(row, Loc::T("slots.back"), [this] { Back(); }, UiKit::ButtonKind::Neutral);
    WindowParts::Spacer(row);
    FitFingers();
}

// On phones a finger hits no two things at once.
void SaveSlotPanel::FitFingers() {
    if (!Platform::IsMobile()) return;
    panel->Get<LinearLayout>()->spacing = std::max(LeastGap, UiScale::MmCanvas(PressGapMm));
    // A negative padding reaches beyond the button. Where 8 mm come to 80 canvas units it is -(80
    // - 60) = -20; where they come to 60 or less the max keeps it at 0, so the target never
    // shrinks.
    back->target->hitPadding = {0, -std::max(0.f, UiScale::MmCanvas(PressMm) - BackHeight), 0, 0};
}

void SaveSlotPanel::OnScreenChanged() {
    if (!built) return;
    FitFingers();
    // A hidden panel is left as it is, because Show refreshes it at the next Open.
    if (GetNode().Active()) Refresh();
}

// --- What the cards show ---

void SaveSlotPanel::Show(Mode newMode, int newTarget) {
    mode = newMode;
    target = newTarget;
    // Holds entries only in the backup view, in slot order, so slot 1 lies at index 0.
    copies.clear();
    if (mode == Mode::Backups)
        for (int slot = 1; slot <= SaveSlots::Count; ++slot) copies.emplace_back(slot);
    if (toast) toast->GetNode().SetActive(false);
    Refresh();
}

void SaveSlotPanel::Refresh() {
    title->SetText(mode == Mode::Backups ? Loc::F("slots.restore.title", target) : Loc::T(mode == Mode::Demo ? "slots.demo.title" : "slots.title"));
    ScanRestore();
    for (int slot = 1; slot <= SaveSlots::Count; ++slot) RebuildCard(slot);
    FitCards();
    UiKit::Exchanged(panel);
}

void SaveSlotPanel::RebuildCard(int slot) {
    Ref<Node>& card = cards[std::size_t(slot - 1)];
    if (card) Destroy(card);
    card = MakeCard(slot);
    // Keeps the cards in slot order even when a single one is replaced.
    card->SetSiblingIndex(slot - 1);
    if (mode == Mode::Slots) FillSlot(card, slot);
    else if (mode == Mode::Demo) FillDemo(card, slot);
    else FillCopy(card, slot);
}

// All cards are as tall as the tallest.
void SaveSlotPanel::FitCards() {
    WindowParts::Prefer(*cardsRow, CardsHeight);
    // The cards must have their final widths before their heights are read, as a wrapped text is
    // taller in a narrow card.
    Layout::Now(panel);
    float tallest = CardsHeight;
    // The 0.01 takes off rounding noise: a height of 360.004 would otherwise be snapped up a whole
    // step past 360.
    for (Node* card : cards) tallest = std::max(tallest, UiMotion::SnapUp(Layout::PreferredHeight(card) - 0.01f));
    WindowParts::Prefer(*cardsRow, tallest);
}

// --- Out of it ---

void SaveSlotPanel::Back() {
    if (mode == Mode::Slots) Close();
    else Show(Mode::Slots);
}

void SaveSlotPanel::Choose(int slot) {
    // Emptied before anything else, so a second pick finds no callback and leaves. The local copy
    // stays valid whatever Close does to the panel.
    const auto chosen = std::exchange(onChoose, {});
    if (!chosen) return;
    Close();
    chosen(slot);
}

void SaveSlotPanel::Update() {
    if (BackKey::Pressed()) {
        // Marks the key as used, so that the pause menu, which asks BackKey::Taken(), does not act
        // on the same press.
        BackKey::Take();
        return Back();
    }
    if (toast && Time::Real() >= toastUntil) toast->GetNode().SetActive(false);
}

void SaveSlotPanel::ShowToast(const std::string& text) {
    if (!toast) {
        toast = UiKit::MakePlate(&GetNode(), "Toast", PixelSprites::PlateFlat(), UiKit::ToastPlate);
        toast->GetNode().SetAnchor({0.5f, 1});
        toast->GetNode().SetAnchoredPosition({0, -ToastFromTop});
        toastText = UiKit::MakeText(&toast->GetNode(), "", TextRole::Body, TextAnchor::MiddleCenter, UiKit::TitleInk);
        toastText->GetNode().Stretch();
    }
    // Sizes are rounded up to an even number of texels, so half of one is whole too. With a texel
    // of 3, a width of 100 becomes 102, and its half is 17 texels.
    constexpr float pixels = 2 * UiMotion::Texel;  // its centre stays on a texel
    toastText->SetText(text);
    const Vec2 size{toastText->PreferredWidth() + 48, UiFonts::LineHeight(TextRole::Body) + 24};
    toast->GetNode().SetSizeDelta({std::ceil(size.x / pixels) * pixels, std::ceil(size.y / pixels) * pixels});
    toast->GetNode().MoveToFront();
    toast->GetNode().SetActive(true);
    // Long texts stay longer: one that Hearing rates at 5 seconds stays for 5, one rated at 1
    // still for 3. A new toast replaces the text and the end time of the old one.
    toastUntil = Time::Real() + double(std::max(ToastSeconds, Hearing::Seconds(text)));
}

} // namespace Marrowvane
