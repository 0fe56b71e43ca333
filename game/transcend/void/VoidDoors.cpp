// The doors into challenge runs: their cards, what they say, and the way through.

#include "game/transcend/stage/TranscendStage.h"
#include "game/transcend/void/TranscendVoid.h"
#include "game/ui/kit/UiKit.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;

} // namespace

// The chosen state needs an open door, while cleared is looked up regardless of that. Ready is
// what remains: open, neither chosen nor cleared. A door with ready set is one that sways and
// still waits to be picked.
TranscendVoid::DoorState TranscendVoid::StateOf(const DoorDef& door) {
    const bool open = door.Open(), chosen = open && System::NextDoorId() == door.Id, cleared = System::IsCleared(door.Id);
    return {open, chosen, cleared, open && !chosen && !cleared};
}

// --- Words ---

std::string TranscendVoid::Clock(double seconds) { return UiKit::Clock(Round(seconds)); }

std::string TranscendVoid::DoorAppears(const DoorDef& door) {
    // NeedDepth counts from 1, so 1 reads the first entry of DepthLevels. A number beyond the
    // table is cut to its last entry, and anything below 1 gives 0 without touching the table.
    const int depth = door.NeedDepth >= 1 ? Board::DepthLevels[std::size_t(std::min(door.NeedDepth, int(Board::DepthLevels.size())) - 1)] : 0;
    return Loc::F(fmt::format("void.door.{}.appear", door.Id), depth);
}

std::string TranscendVoid::AfterDoor(const TrunkDef& node) {
    // A node whose Door matches no door gets an empty string.
    const DoorDef* door = Board::DoorById(node.Door);
    return door ? Loc::F("void.node.after_door", door->Roman) : std::string();
}

std::string TranscendVoid::DoorBrief(const DoorDef& door) {
    std::string brief = DoorRule(door);
    // The second rule is optional, so its key is looked up before it is asked for. Lines are
    // joined by a break in front of each addition, which leaves none at the end.
    if (Loc::Has(fmt::format("void.door.{}.rule2", door.Id))) brief += "\n" + DoorText(door, "rule2");
    brief += "\n" + Loc::F("void.card.goal_level_line", door.GoalLevel);
    brief += "\n" + Loc::F("void.card.reward_line", DoorText(door, "reward_fx"));
    // A clear time outranks the best result, so at most one record line is added. With no record,
    // or with neither number above zero, the brief ends at the reward.
    const DoorRecord* record = System::RecordOf(door.Id);
    if (record && record->clear > 0) brief += "\n" + Loc::F("void.card.record_clear", Clock(record->clear));
    else if (record && record->best >= 1) brief += "\n" + Loc::F("void.card.record_best", record->best);
    return brief;
}

// --- The cards ---

void TranscendVoid::DrawCard(int i, float k) {
    const DoorDef& door = Board::Doors[std::size_t(i)];
    const DoorState state = StateOf(door);
    TexelRect r = CardPic(i);
    // UpdateCard adds the same sway to its texts. The two must stay alike, or the words would
    // drift off the card.
    r.x += state.ready ? Sway() : 0;
    const bool bright = state.ready || state.chosen || state.cleared || Hovered(VoidKey::Door, door.Id);
    Fill(r, TT::Ink, k);
    Frame(r, !state.open ? TT::Deep : bright ? TT::Paper : TT::Mid, !state.open, k);
    // These marks are plotted solid, not through Fill, so they wait until the card has fully
    // appeared.
    if (k >= 1 && state.chosen) {
        screen->Rect(r.x + 2, r.y + 2, 3, 3, TT::Paper);
        screen->Rect(r.Right() - 5, r.y + 2, 3, 3, TT::Paper);
    }
    // An open door has a solid light bar here, on which UpdateCard writes in ink; a closed one has
    // just a dashed outline. A change of its place has to be matched by RewardLine there.
    const TexelRect reward{r.x + 5, r.y + 19, r.width - 10, 15};
    if (state.open) Fill(reward, TT::Paper, k);
    else Frame(reward, TT::Deep, true, k);
}

void TranscendVoid::UpdateCards() {
    // The labels outlive a frame and lie above the canvas, so they have to be hidden when the
    // cards aren't drawn: on phones without the drawer, on the desktop when folded and not opened.
    if (touch ? !layout.Drawer : Folded() && !leftOpen) return HideTexts("card.");
    for (int i = 0; i < int(Board::Doors.size()); ++i) UpdateCard(i);
}

void TranscendVoid::UpdateCard(int i) {
    const DoorDef& door = Board::Doors[std::size_t(i)];
    const DoorState state = StateOf(door);
    const TexelRect r = CardPic(i);
    // The left edge is a place on the canvas, sway included, but right is a distance from that
    // edge. Hence right goes through at() like any other offset and also serves as a limit for
    // widths.
    const int x = r.x + (state.ready ? Sway() : 0), right = r.width - 6;
    const Color32 tone = state.open ? TT::Paper : TT::Deep;
    const auto text = [&](std::string_view name, TextRole role, TextAnchor anchor = TextAnchor::UpperLeft) { return Text(fmt::format("card.{}.{}", i, name), role, anchor); };
    const auto at = [&](float dx, int dy) { return Vec2{float(x) + dx, float(r.y + dy)}; };
    constexpr int NameLine = 16, RewardLine = 31;
    // Fonts of different size need different tops to stand on the same line, so each gets its own.
    // The reward reuses them, moved down by RewardLine - NameLine, which is 15 texels.
    const int title = VoidShapes::TopFor(TextRole::Title, NameLine), large = VoidShapes::TopFor(TextRole::Body, NameLine), small = VoidShapes::TopFor(UiFonts::Fine(), NameLine);
    // This measures by really setting the text, so the label keeps the words afterwards. The
    // heading below relies on that when it reads its own text back.
    const auto written = [](Label* label, const std::string& words) { return label->SetText(words), WidthOf(label); };

    Label* roman = text("roman", TextRole::Title);
    Set(roman, door.Roman, tone, at(6, title));
    // The numeral starts at 6, so 11 plus its width leaves 5 texels before the name.
    const float nameX = 11 + WidthOf(roman);

    // Where name and status have no room together, an open door's name gets smaller, then the status shorter. The name of a
    // closed one isn't told anyway.
    const DoorRecord* record = System::RecordOf(door.Id);
    const bool timed = state.cleared && record && record->clear > 0;
    // Chosen comes before cleared here. An open door that is cleared but has no time, and isn't
    // chosen, ends up with an empty status.
    std::string status = !state.open ? DoorAppears(door) : state.chosen ? Loc::T("void.card.next") : timed ? Loc::F("void.card.cleared", Clock(record->clear))
                       : state.ready ? Loc::T("void.card.ready") : std::string();
    const std::string called = state.open ? DoorName(door) : Veiled(door) ? "???" : "?";
    Label *statusText = text("status", TextRole::Caption, TextAnchor::UpperRight), *name = text("name", TextRole::Body), *smallName = text("nameSmall", TextRole::Caption);
    // Room runs from the name to the status, less a gap of 6. Measure is used so that the status
    // label isn't written before its final wording is known.
    const float room = float(right) - nameX - 6 - statusText->Measure(status).x / VoidShapes::U;
    const bool fits = written(name, called) <= room, shrinks = !fits && state.open;
    if (shrinks && written(smallName, called) > room) status = timed ? Clock(record->clear) : "";
    Set(statusText, status, state.open ? TT::Paper : TT::Mid, at(float(right), small));
    Set(name, called, tone, at(nameX, large), fits);
    // At most one of the two name labels is on. A closed door's question marks are never shrunk,
    // so without room both stay hidden.
    Set(smallName, called, tone, at(nameX, small), shrinks);

    // The reward as large as it fits, with its heading where that has room.
    Label *heading = text("reward", TextRole::Caption), *largeReward = text("rewardLarge", TextRole::Body), *smallReward = text("rewardSmall", TextRole::Caption);
    const Color32 rewardTone = state.open ? TT::Ink : TT::Deep;
    const std::string reward = Veiled(door) ? "???" : DoorReward(door);
    // The heading starts at 9, so 13 leaves 4 texels behind it, and 29 is the least. A heading
    // 20.3 wide puts the reward at 21 + 13 = 34, one 12 wide at 29 instead of 25.
    const float beside = std::max(29.f, std::ceil(written(heading, Loc::T("void.card.reward"))) + 13);
    const bool fitsLarge = written(largeReward, reward) + beside <= float(right), fitsSmall = smallReward->Measure(reward).x / VoidShapes::U + beside <= float(right);
    Set(heading, heading->GetText(), rewardTone, at(9, small + RewardLine - NameLine), fitsLarge || fitsSmall);
    Set(largeReward, reward, rewardTone, at(beside, large + RewardLine - NameLine), fitsLarge);
    // If even the small font has no room beside the heading, the heading is hidden, and the reward
    // starts at 9 in its place and is passed through Fitted for the remaining width.
    Set(smallReward, fitsSmall ? reward : Fitted(smallReward, reward, float(right - 9)), rewardTone, at(fitsSmall ? beside : 9, small + RewardLine - NameLine), !fitsLarge);
}

// --- What a door says ---

VoidPopup::Content TranscendVoid::DoorPanel(const DoorDef& door) const {
    const DoorState state = StateOf(door);
    const bool veiled = Veiled(door);
    VoidPopup::Content told;
    told.Title(state.open ? DoorLabel(door) : Loc::F("void.door.label", door.Roman, veiled ? "???" : "?"));
    if (state.open) {
        told.Add(DoorRule(door));
        if (Loc::Has(fmt::format("void.door.{}.rule2", door.Id))) told.Add(DoorText(door, "rule2"));
    } else {
        told.Add(Loc::F("void.card.appear_line", DoorAppears(door)), TT::Mid);
    }
    // The count before adding is the index of the line that comes next. The same holds for reward
    // and hint, so each must be taken right before its own line is added.
    told.goal = int(told.lines.size());
    told.Add(Loc::T("void.card.goal_level"), TT::Mid);
    told.Title(veiled ? "???" : fmt::format("L{}", door.GoalLevel));
    told.reward = int(told.lines.size());
    told.band = state.open;
    told.Add(Loc::T("void.card.reward"), state.open ? TT::Deep : TT::Mid);
    told.Add(veiled ? "???" : DoorText(door, "reward_fx"), state.open ? TT::Ink : TT::Mid);
    // The hint is shown just where a tap can lead on: PickDoor likewise turns away doors that are
    // closed or cleared.
    if (touch && !Peek && state.open && !state.cleared) {
        told.hint = int(told.lines.size());
        told.Add(Loc::T("void.door.tap_again"));
    }
    return told;
}

// --- The way through ---

void TranscendVoid::PickDoor(std::string_view id) {
    const DoorDef* door = Board::DoorById(id);
    // An unknown, closed or cleared door is ignored without a sound or a dialog.
    if (!door || !door->Open() || System::IsCleared(door->Id)) return;
    Say("transcend_pick");
    // The reminder about dust stays empty unless something in the shop can be paid. The callback
    // keeps the pointer to the door, so the door has to outlive the dialog.
    AskFirst({Loc::F("void.door.confirm_title", DoorLabel(*door)), Loc::T("void.door.confirm"), Loc::T("void.door.confirm_quit"),
              System::AnyShopAffordable() ? Loc::T("void.dust.confirm") : std::string(), [this, door] { EnterDoor(*door); }, [this] { AfterDialog(); }});
}

void TranscendVoid::EnterDoor(const DoorDef& door) {
    AfterDialog();
    // Asked again, because the dialog stood between the pick and this call.
    if (!door.Open() || System::IsCleared(door.Id)) return;
    // A door that is already the next one isn't picked twice. If picking fails, nothing is saved
    // and the ceremony isn't told; otherwise the choice is saved before OnDoorEnter runs.
    if (System::NextDoorId() != door.Id && !System::PickNextDoor(door.Id)) return;
    Persist();
    if (OnDoorEnter) OnDoorEnter();
}

// Dust that could still be spent is easily forgotten.
void TranscendVoid::AskAboutDust() {
    Say("transcend_pick");
    // The first answer leaves through the origin. The second stays and, if the view is magnified,
    // resets the zoom.
    AskFirst({Loc::T("void.dust.confirm_title"), Loc::T("void.dust.confirm"), Loc::T("void.dust.confirm_note"), {},
              [this] {
                  AfterDialog();
                  if (OnOriginLeave) OnOriginLeave();
              },
              [this] {
                  AfterDialog();
                  if (TextScale() > 1) ResetZoom();
              }});
}

void TranscendVoid::AskFirst(VoidConfirm::Question question) {
    // A running hold, a drag and the hover all end before the dialog opens, so that a press begun
    // earlier can't go on beneath it.
    StopHold();
    dragging = false;
    LookAway();
    confirm.Ask(std::move(question), Room());
}

void TranscendVoid::AfterDialog() {
    // What was hovered before the dialog no longer counts, and the texts are marked to be written
    // anew.
    hover = {};
    TextsDirty = true;
}

} // namespace Marrowvane
