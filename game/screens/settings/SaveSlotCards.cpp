// What a card of the save slots shows, and what can be done with it.
#include "settings/SaveSlotPanel.h"

#include "engine/core/Text.h"
#include "engine/device/Device.h"
#include "hud/KitchenStripController.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "kit/UiSprites.h"
#include "persistence/DemoSaveImport.h"
#include "platform/Platform.h"
#include "run/LevelTable.h"
#include "settings/ConfirmButton.h"
#include "settings/WindowParts.h"
#include "text/Loc.h"

namespace Marrowvane {
namespace {

constexpr float CardWidth = 372, PadBottom = 21, Spacing = 6;
// LineWidth is the card's 372 less the padding of 24 on both sides. Text on buttons gets 24 less
// than that.
constexpr float LineWidth = 324, ButtonTextWidth = 300, PickHeight = 60, SmallHeight = 51, StepWidth = 96, StepHeight = 48;

// Fingers need room around small buttons, and a gap between two of them.
constexpr float PressMm = 8, PressGapMm = 2, DeleteGapMm = 5, DeleteGapMin = 24, DeleteGapMax = 120;
// How much a button of this height lacks to be as high as a finger needs, or 0 if it is high
// enough. If 8 mm were 80 units on the canvas, a button of 51 would lack 29, and MissingAbove
// would leave 8 of them after the 21 of the lower padding.
float Missing(float height) { return std::max(0.f, UiScale::MmCanvas(PressMm) - height); }
// Above a button that also takes presses in the card's lower padding.
float MissingAbove(float height) { return std::max(0.f, Missing(height) - PadBottom); }

void Widen(Button* button, float up, float down, float sides = 0) {
    // Negative padding makes the area that takes presses larger than the button, without moving
    // anything in the layout. Vertical room comes from the gaps between the buttons, so a larger
    // area needs a matching gap.
    if (Platform::IsMobile()) button->target->hitPadding = {-sides, -down, -sides, -up};
}

void AddGap(Node* card, const char* name, float height) {
    // Elsewhere than on phones no node is made at all, so the layout adds no spacing for it
    // either.
    if (Platform::IsMobile()) WindowParts::Hold(*Node::CreateRect(name, card), 0, UiMotion::Snap(height));
}

// Keeps fingers off the button that deletes.
void AddDeleteGap(Node* card) {
    const float dpi = UiScale::Dpi();
    const Canvas* canvas = card->GetCanvas();
    // Without a canvas the scale is estimated from the screen's height, with 1080 as scale 1.
    const float scale = canvas ? canvas->ScaleFactor() : float(Screen::Height()) / 1080;
    // The button below takes presses above its own edge, so the gap has to cover that strip as
    // well as the space between two presses.
    const float least = std::max(0.f, UiScale::MmCanvas(PressGapMm) + MissingAbove(SmallHeight) - 2 * Spacing);
    // Turns millimetres into pixels and then into canvas units. The layout puts its spacing on
    // both sides of the gap, so that is taken off: at 254 dpi and scale 1, 5 mm are 50, and the
    // gap becomes 50 - 12 = 38. The limits apply last.
    AddGap(card, "DeleteGap", Clamp(std::max(dpi * DeleteGapMm / 25.4f / scale - 2 * Spacing, least), DeleteGapMin, DeleteGapMax));
}

// Takes up the free height, so that whatever is added after it sits at the bottom of the card. The
// buttons that take presses in the lower padding depend on being there.
void AddSpacer(Node* card) { Node::CreateRect("Spacer", card)->Add<LayoutElement>()->flexibleHeight = 1; }

Label* AddLine(Node* card, const std::string& text, TextRole role, Color ink, std::initializer_list<TextRole> smaller) {
    Label* line = UiKit::MakeLine(card, text, role, TextAnchor::MiddleLeft, ink);
    UiKit::FitLine(line, LineWidth, smaller);
    return line;
}

// A text that needs a second line makes its button higher, and so do tall letters.
void FitSmallText(Node& button, Label* text) {
    // Starts from the normal size again, because the same button may come here several times with
    // different texts.
    UiFonts::Apply(text, TextRole::Small);
    UiKit::FitLine(text, ButtonTextWidth, {UiFonts::Fine(), TextRole::Caption});
    // A wrapped text of height 80 asks for 92, a single line of height 45 for 54. Anything below
    // SmallHeight is raised to it.
    const float height = UiMotion::Snap(text->Wraps() ? text->PreferredHeight(ButtonTextWidth) + 12 : text->LineHeight() + 9);
    WindowParts::Prefer(button, std::max(SmallHeight, height));
}

Button* AddSmallButton(Node* card, const char* key, std::function<void()> onClick) {
    Button* button = UiKit::MakeButton(card, Loc::T(key), std::move(onClick), UiKit::ButtonKind::Neutral, TextRole::Small);
    FitSmallText(button->GetNode(), button->GetNode().InChildren<Label>(true));
    return button;
}

// "Fresh Strawberry": how far the save got. A damaged one may name anything.
std::string ReachName(const SaveSlots::SlotSummaryData& save) {
    // Without both names there is nothing to tell, and AddSummary leaves the line out.
    if (save.reachSurfaceId.empty() || save.reachFruitId.empty()) return {};
    const SurfaceDef* surface = LevelTable::Shared().FindSurface(save.reachSurfaceId);
    const FruitDef* fruit = LevelTable::Shared().FindFruit(save.reachFruitId);
    constexpr int LongestId = 16;
    // An id that the level table doesn't know is shown as it is, but cut, so that a damaged save
    // can't flood the card.
    const auto shown = [](const std::string& id) { return std::string(Text::Cut(id, LongestId)); };
    return Loc::F("level.name", surface ? surface->Name() : shown(save.reachSurfaceId), fruit ? fruit->Name() : shown(save.reachFruitId));
}

// Not before there was a game, nor after tomorrow.
bool IsPossible(std::int64_t savedTicks) {
    // Ticks count from the start of year 1: 2020 years of 365 days and 490 leap days make 737,790
    // days up to 2021.
    constexpr std::int64_t Day = 86'400 * Time::TicksPerSecond, Start = 737'790 * Day;  // 2021
    return savedTicks >= Start && savedTicks <= Time::UtcTicks() + Day;
}

std::string SavedAt(std::int64_t utcTicks) {
    // Shifts by the difference between local time and UTC as it is now. A save from the other half
    // of the year may thus read an hour off where clocks are changed.
    return Time::FormatTicks(utcTicks + Time::LocalTicks() - Time::UtcTicks(), "yyyy-MM-dd HH:mm");
}

} // namespace

Node* SaveSlotPanel::MakeCard(int slot) {
    LinearLayout* layout = WindowParts::Column(cardsRow, "Slot" + std::to_string(slot), Spacing);
    // Left, right, top, bottom. The bottom value is shared with MissingAbove and Widen, which
    // count on this strip being free for presses.
    layout->padding = {24, 24, 21, PadBottom};
    Node& card = layout->GetNode();
    auto* element = card.Add<LayoutElement>();
    element->preferredWidth = CardWidth;
    element->flexibleWidth = 1;
    auto* plate = card.Add<Image>();
    UiSprites::Paint(plate, UiSprites::SkinPanelInset(), PixelSprites::Inset(), UiKit::RowColor);
    plate->takesPointers = false;
    UiKit::MakeLine(&card, Loc::F("slots.slot", slot), TextRole::Heading, TextAnchor::MiddleLeft, UiKit::TitleInk);
    return &card;
}

// --- The slots themselves ---

void SaveSlotPanel::FillSlot(Node* card, int slot) {
    // There are three outcomes: a save that can be read, an empty slot, and one that is damaged or
    // too new. ScanRestore must have run before, since `restoreReady` and `firstEmpty` decide
    // which buttons appear.
    const SaveSlots::Summary save = SaveSlots::Read(slot);
    if (save) {
        AddSummary(card, *save.data);
        if (save->endingSeen) StampEnding(card);
        AddSpacer(card);
        // The area grows only upwards, into the space of the spacer. Below lies the gap that keeps
        // fingers from the next button.
        Widen(AddPick(card, "slots.continue", [this, slot] { Choose(slot); }), Missing(PickHeight), 0);
        AddDeleteGap(card);
        AddDelete(card, slot);
    } else if (!save.broken) {
        AddNote(card, "slots.empty");
        AddSpacer(card);
        Widen(AddPick(card, "slots.new", [this, slot] { Choose(slot); }), Missing(PickHeight), 0);
        if (DemoSaveImport::Available()) AddSmallButton(card, "slots.demo.import", [this, slot] { Show(Mode::Demo, slot); });
        if (!restoreReady) return;
        AddDeleteGap(card);
        AddRestoreEntry(card, slot);
    } else {
        AddNote(card, save.newer ? "slots.newer" : "slots.broken");
        AddSpacer(card);
        // A save from a newer game gets its note and no button, so it can't be deleted from this
        // card.
        if (save.newer) return;
        // The backup goes into the first empty slot and not into this one, so the damaged save
        // stays until the player deletes it. With no empty slot, only deleting is offered.
        if (restoreReady && firstEmpty > 0) {
            AddRestoreEntry(card, firstEmpty);
            AddDeleteGap(card);
        }
        AddDelete(card, slot);
    }
}

void SaveSlotPanel::AddSummary(Node* card, const SaveSlots::SlotSummaryData& save) {
    const TextRole fine = UiFonts::Fine();
    if (const std::string reach = ReachName(save); !reach.empty())
        AddLine(card, reach, TextRole::Body, KitchenStripController::JamColor, {TextRole::Small, fine});
    // A damaged save may hold a negative count, which is shown as 0.
    const int ascensions = std::max(0, save.totalAscensions);
    // Two transcendences without an ascension name only the first, two with five ascensions name
    // both, and none at all names the ascensions even if they are 0.
    const std::string cycles = save.transcend.count < 1 ? Loc::F("slots.ascensions", ascensions)
                             : ascensions < 1           ? Loc::F("slots.transcend_only", save.transcend.count)
                                                        : Loc::F("slots.transcend_ascensions", save.transcend.count, ascensions);
    const std::string playtime = Loc::F("slots.playtime", UiKit::Clock(std::max(0.0, save.totalPlaytimeSeconds)));
    // Both lines are made without smaller sizes of their own, because FitTogether then picks one
    // size for the two.
    Label* const lines[] = {AddLine(card, cycles, TextRole::Small, UiKit::BodyInk, {}), AddLine(card, playtime, TextRole::Small, UiKit::BodyInk, {})};
    WindowParts::FitTogether(lines, LineWidth, {TextRole::Small, fine});
    if (IsPossible(save.lastSavedUtcTicks)) AddLine(card, Loc::F("slots.saved", SavedAt(save.lastSavedUtcTicks)), fine, UiKit::DimInk, {});
}

void SaveSlotPanel::AddNote(Node* card, const char* key) { AddLine(card, Loc::T(key), TextRole::Small, UiKit::DimInk, {UiFonts::Fine()}); }

// A golden mark for those who came home, on the card's upper edge.
void SaveSlotPanel::StampEnding(Node* card) {
    Image* stamp = UiKit::MakePlate(card, "EndingStamp", PixelSprites::Pill(), UiKit::GoldInk);
    // Takes the stamp out of the card's column, so that it can hang at the upper right corner
    // without pushing the lines down.
    stamp->GetNode().Add<LayoutElement>()->ignore = true;
    Label* text = UiKit::MakeText(&stamp->GetNode(), Loc::T("slots.ending"), UiFonts::Fine(), TextAnchor::MiddleCenter, UiKit::LabelOnSkin);
    text->GetNode().Stretch();
    UiKit::Hang(stamp->GetNode(), {1, 1}, {-18, 18}, {UiMotion::Snap(text->PreferredWidth() + 30), 42});
}

Button* SaveSlotPanel::AddPick(Node* card, const char* key, std::function<void()> onClick) {
    Button* button = UiKit::MakeButton(card, Loc::T(key), std::move(onClick), UiKit::ButtonKind::Primary);
    WindowParts::Prefer(button->GetNode(), PickHeight);
    return button;
}

void SaveSlotPanel::AddDelete(Node* card, int slot) {
    ConfirmButton* button = ConfirmButton::Create(card, "slots.delete", UiKit::ButtonKind::Danger, TextRole::Small, [this, slot] {
        SaveSlots::Delete(slot);
        Refresh();
    });
    WindowParts::Prefer(button->GetNode(), SmallHeight);
    Widen(button->GetNode().Get<Button>(), MissingAbove(SmallHeight), PadBottom);
    // The button's text differs between asking and resting, so both changes measure it again; its
    // height may change with it.
    button->OnAsked.Add(this, [this, button] { FitDelete(button); });
    button->OnDisarmed.Add(this, [this, button] { FitDelete(button); });
}

void SaveSlotPanel::FitDelete(ConfirmButton* button) {
    FitSmallText(button->GetNode(), button->Text());
    // A higher button can make its card higher, so the cards are fitted again, but only while the
    // panel is active.
    if (GetNode().Active()) FitCards();
}

// --- Taking over a save of the demo ---

void SaveSlotPanel::FillDemo(Node* card, int slot) {
    // Here `slot` counts the demo's saves, while `target` is the slot of this game that receives
    // the chosen one.
    const SaveSlots::Summary save = DemoSaveImport::Read(slot);
    if (save) AddSummary(card, *save.data);
    else AddNote(card, save.broken ? "slots.broken" : "slots.empty");
    AddSpacer(card);
    if (save)
        AddPick(card, "slots.demo.pick", [this, slot] {
            // Success leads back to the slots. After a failure the cards are filled again and the
            // player stays in this mode.
            if (DemoSaveImport::ImportInto(slot, target)) return Show(Mode::Slots);
            Refresh();
            ShowToast(Loc::T("slots.demo.failed"));
        });
}

// --- Bringing back a backup, on phones ---

// Whether there is anything to bring back, and where to.
void SaveSlotPanel::ScanRestore() {
    // Both are reset before the early return, so outside the slots' own mode, or away from phones,
    // no card offers a backup.
    restoreReady = false;
    firstEmpty = 0;
    if (mode != Mode::Slots || !Platform::IsMobile()) return;
    // Runs downwards so that the lowest empty slot is written last: with 2 and 3 empty, it becomes
    // 3 and then 2. It stays 0 if all are taken.
    for (int slot = SaveSlots::Count; slot >= 1; --slot)
        if (!SaveSlots::Exists(slot)) firstEmpty = slot;
    // One readable copy is enough, so the search ends at the first.
    for (int slot = 1; slot <= SaveSlots::Count && !restoreReady; ++slot)
        for (const std::string& path : SaveSlots::CopiesOf(slot, false))
            if ((restoreReady = bool(SaveSlots::ReadCopy(path)))) break;
}

void SaveSlotPanel::AddRestoreEntry(Node* card, int slot) {
    Widen(AddSmallButton(card, "slots.restore", [this, slot] { Show(Mode::Backups, slot); }), MissingAbove(SmallHeight), PadBottom);
}

void SaveSlotPanel::FillCopy(Node* card, int slot) {
    // Slots count from 1, the array from 0.
    const SlotCopies& own = copies[std::size_t(slot - 1)];
    if (!own.Shown()) {
        AddNote(card, "slots.empty");
        return AddSpacer(card);
    }
    AddSummary(card, *own.Shown());
    if (own.Shown()->endingSeen) StampEnding(card);
    AddSpacer(card);
    AddSteps(card, slot);
    // The pick button also takes presses above its edge, so the arrows are kept clear of that
    // strip and a small gap. The layout's spacing on both sides already counts towards it.
    AddGap(card, "StepGap", std::max(0.f, UiScale::MmCanvas(PressGapMm) + MissingAbove(PickHeight) - 2 * Spacing));
    // The path is read when the button is pressed, so it is that of the copy then shown. `own` is
    // held by reference, so `copies` must stay in place as long as the card exists.
    Button* pick = AddPick(card, "slots.restore.pick", [this, &own] {
        if (SaveSlots::RestoreCopy(own.Path(), target)) Show(Mode::Slots);
        else ShowToast(Loc::T("slots.restore.failed"));
    });
    UiKit::FitLine(pick->GetNode().InChildren<Label>(true), ButtonTextWidth, {TextRole::Body, TextRole::Small});
    Widen(pick, MissingAbove(PickHeight), PadBottom);
}

// An arrow to older copies at the left, one to newer ones at the right.
void SaveSlotPanel::AddSteps(Node* card, int slot) {
    SlotCopies& own = copies[std::size_t(slot - 1)];
    // With a single copy there is nowhere to step, and the card goes without the row.
    if (!own.MayStep(1) && !own.MayStep(-1)) return;
    Node* row = &WindowParts::Row(card, "Steps", 0)->GetNode();
    WindowParts::Prefer(*row, StepHeight);
    const auto add = [&](int way) {
        if (!own.MayStep(way)) return;
        Button* button = WindowParts::ArrowButton(row, way > 0 ? "Older" : "Newer", way > 0, {StepWidth, StepHeight});
        // The step comes first, as the rebuilt card shows whichever copy is then current. Its
        // lines may differ in height, so all cards are fitted afterwards.
        button->OnClick.Add(button, [this, &own, way, slot] {
            own.Step(way);
            RebuildCard(slot);
            FitCards();
        });
        // Grows upwards and sideways, half of the missing width on either side, but not down
        // towards the pick button.
        Widen(button, Missing(StepHeight), 0, Missing(StepWidth) / 2);
    };
    add(1);
    // Stands between the two, so that a lone arrow still keeps to its own side.
    WindowParts::Spacer(row);
    add(-1);
}

} // namespace Marrowvane
