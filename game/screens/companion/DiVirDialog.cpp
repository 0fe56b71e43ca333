/*
 * Runs a single speech bubble from request to end. Talk and Tip hand their request to Begin, which
 * stores it over whatever was there; ShowLine then sizes the bubble for the whole text and
 * restarts the typing. Each frame Update decides whether the bubble closes, hides or types on, and
 * LateUpdate places it by its anchor. Close ends both kinds and calls a talk's onDone after its
 * last line, while a tip's callback comes from Listen once its reading time has passed in sight.
 * Placement works in canvas units, so screen pixels are divided by the canvas scale first.
 */
#include "companion/DiVirDialog.h"

#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "audio/AudioPool.h"
#include "boons/BoonTip.h"
#include "companion/Attention.h"
#include "companion/HamsterCompanion.h"
#include "companion/TutorialSpot.h"
#include "hud/HudTip.h"
#include "kit/KeepClear.h"
#include "kit/PixelSprites.h"
#include "kit/Reading.h"
#include "kit/UiKit.h"
#include "platform/Moment.h"
#include "run/AscensionSystem.h"
#include "text/Loc.h"

namespace Marrowvane {

namespace {

constexpr float MaxTextWidth = 660, CharsPerSecond = 40, Gap = 6, ScreenMargin = 12;
constexpr Vec2 TailSize{21, 12};
constexpr float TailMargin = 18;  // from the bubble's ends
constexpr float PortraitSize = 84, FaceSize = 192, RoomForMore = 45;
constexpr Padding Inner{18, 18, 12, 12};
constexpr Color MoreColor{1, 0.93f, 0.78f, 0.9f};

bool Unloading(const Node* anchor) { return anchor && !anchor->GetScene()->Loaded(); }

Rect Scaled(const Rect& rect, float by) { return {rect.x * by, rect.y * by, rect.width * by, rect.height * by}; }
// The lower bound counts more.
float Within(float value, float low, float high) { return value < low ? low : std::min(value, high); }
float ToTexel(float units) { return Round(units / UiMotion::Texel) * UiMotion::Texel; }

} // namespace

// --- Asking for it ---

DiVirDialog& DiVirDialog::Ensure() {
    // Created sets Instance while the component is being added; the next line depends on that.
    if (!Instance) Node::CreateRect("DiVirDialog")->Add<DiVirDialog>();
    return *Instance;
}

// Takes the place of whatever is open. Once the hamster has departed, onDone runs at once, so that
// what waits for the talk goes on; if the anchor's scene is unloading, nothing is shown and onDone
// isn't called.
void DiVirDialog::Talk(Node* anchor, std::vector<std::string> keys, std::function<void()> onDone, bool portrait) {
    if (HamsterCompanion::Departed()) {
        if (onDone) onDone();
    } else if (!Unloading(anchor)) {
        Ensure().Begin({anchor, std::move(keys), true, 0, std::move(onDone), {.portrait = portrait}});
    }
}

// Refused while a talk is open, but it replaces another tip, whose callback is then dropped
// uncalled. It stays for the longer of the two times: 3 seconds asked for a text that takes 5 to
// read make 5.
bool DiVirDialog::Tip(Node* anchor, std::string_view key, float seconds, TipLook look, std::function<void()> heard) {
    if (HamsterCompanion::Departed() || Unloading(anchor) || Talking()) return false;
    const float reading = Hearing::Seconds(Loc::T(key));
    Ensure().Begin({anchor, {std::string(key)}, false, std::max(seconds, reading), std::move(heard), look});
    Instance->hearing = Hearing(reading);
    return true;
}

void DiVirDialog::Hide() {
    if (Visible()) Instance->Close(false);
}

// The callback of what was open is overwritten without a call. The flags have to be set before
// Cover, which reads talking to decide about presses.
void DiVirDialog::Begin(Showing showing) {
    anchor = showing.anchor;
    lines = std::move(showing.keys);
    line = 0;
    onDone = std::move(showing.onDone);
    open = true;
    talking = showing.talk;
    overCover = showing.look.overCover;
    topic = showing.look.topic;
    restedAt = 0;
    hideAt = talking ? Time::LongAgo : Time::Real() + double(showing.seconds);

    Sprite* face = HamsterCompanion::Instance ? HamsterCompanion::Instance->FaceSprite() : nullptr;
    usePortrait = (showing.look.portrait || !anchor) && face;
    portrait->SetSprite(face);
    portraitHolder->SetActive(usePortrait);
    // A talk keeps 45 units free at its right end for the arrow that announces another line; a tip
    // has no arrow and needs only 18.
    layout->padding.right = talking ? RoomForMore : Inner.right;
    layout->Changed();

    Cover(false);
    GetNode().MoveToFront();
    ShowLine();
}

// The state is reset before done runs, because done may start the next talk at once, and resetting
// afterwards would close that one. A tip's callback is dropped here if it hasn't run yet.
void DiVirDialog::Close(bool finished) {
    const auto done = std::exchange(onDone, nullptr);
    const bool tell = talking && finished && done;
    open = overCover = talking = false;
    hideAt = Time::LongAgo;
    Cover(true);
    if (tell) done();
}

// --- A line ---

void DiVirDialog::ShowLine() {
    const std::string& text = Loc::T(lines[line]);
    LastShownAt = Time::Real();
    body->SetText(text);
    length = body->CharacterCount();
    // Short text gets its own width plus one unit, longer text is held at 660 and wraps: 200 gives
    // 201, 900 gives 660.
    textSize->preferredWidth = std::min(body->PreferredWidth(MaxTextWidth) + 1, MaxTextWidth);
    textSize->Changed();
    Layout::Now(bubble);
    revealStart = Time::Real();
    // No count equals -1, so the first Reveal can't take its early way out and leave the whole
    // text visible.
    shown = -1;
    more->SetActive(false);
    Reveal();
    PutInPlace();
    if (AudioPool::Instance) AudioPool::Instance->PlayHamsterTalk();
}

void DiVirDialog::Reveal() {
    // Typing goes by the clock and not by frames: half a second after the start 20 characters are
    // due, and a line that was hidden for a while has caught up when it returns.
    const int count = UiMotion::Off() ? length : std::min(length, FloorToInt((Time::Real() - revealStart) * double(CharsPerSecond)));
    if (count == shown) return;
    shown = count;
    body->SetVisibleCharacters(count < length ? count : -1);
    if (talking && count == length) more->SetActive(line + 1 < lines.size());
}

void DiVirDialog::Advance() {
    if (!talking) return;
    if (shown < length) {
        // The first press only finishes the typing: with the start moved this far back, the next
        // Reveal finds the whole line due. The press after that goes on to the next line.
        revealStart = -1000;
        return;
    }
    if (AudioPool::Instance) AudioPool::Instance->RequestClick();
    if (line + 1 == lines.size()) return Close(true);
    ++line;
    ShowLine();
}

// --- A frame ---

void DiVirDialog::Update() {
    if (!open) return;
    if (anchor.WasSet() && !anchor) return Close(false);
    const bool covered = overCover ? Moment::OverTree() : BoonTip::IsCovered(), waits = !talking && GivesWay();
    // Time spent waiting isn't taken from the tip: its end moves on by as much as the frame took.
    if (waits) hideAt += double(Time::RealDelta());
    // A tip goes with its moment, and gives way to a window and to the explanation that the player has just asked for.
    if (!talking && (covered || topic.Over() || HudTip::Speaks() || (Time::Real() >= hideAt && hearing.Done()))) return Close(false);
    // Equal means that the bubble is shown though it should hide, or hidden though it should show;
    // only then is anything switched.
    if ((covered || waits) == bubble->ActiveSelf()) Cover(covered || waits);
    if (covered || waits) return;
    Reveal();
    if (!talking) Listen();
    if (talking && (Input::Down(Key::Space) || Input::Down(Key::Return))) Advance();
}

// To a banner; and in the tree to cards, until the pointer rests: else it would flicker while somebody looks at many nodes.
bool DiVirDialog::GivesWay() {
    constexpr double rest = 0.5;
    constexpr float still = 4;  // pixels
    if (!overCover) return Attention::Banner();
    const Vec2 pointer = Input::MousePosition(), moved = pointer - std::exchange(pointerAt, pointer);
    const bool hidden = Time::Real() < restedAt;
    // A card on the bubble hides it; after that, moving more than 4 pixels in a frame keeps it
    // hidden. If the card leaves at 10.0 and the pointer stops at 10.3, the bubble is back at
    // 10.8.
    if (SkillTreeWindow::CardLiesOn(bubble->WorldRect()) || (hidden && moved.Length() > still)) restedAt = Time::Real() + rest;
    return Time::Real() < restedAt;
}

void DiVirDialog::Listen() {
    if (hearing.Done()) return;
    hearing.Seen(Time::RealDelta());
    // The callback is moved out before it is called, so it runs once and may itself begin another
    // line without destroying the function that is running.
    if (const auto heard = hearing.Done() ? std::exchange(onDone, nullptr) : nullptr) heard();
}

void DiVirDialog::LateUpdate() {
    if (!SpeechVisible()) return;
    if (usePortrait && HamsterCompanion::Instance) portrait->SetSprite(HamsterCompanion::Instance->FaceSprite());
    PutInPlace();
}

// Only an open talk that nothing hides takes presses.
void DiVirDialog::Cover(bool covered) {
    bubble->SetActive(!covered);
    clickCatcher->SetActive(!covered && talking);
    canvas->takesPointers = !covered && talking;
}

// --- Where it stands ---
// In canvas units from the lower left corner of the screen.

void DiVirDialog::PutInPlace() {
    const Rect box = AnchorBox();
    const Vec2 size = bubble->Size();
    const Place place = Choose(box, size);
    const Vec2 at{Round(place.at.x), Round(place.at.y)};
    bubble->SetAnchoredPosition(at);

    for (Node* tail : {tailDown.Get(), tailUp.Get(), tailLeft.Get()}) tail->SetActive(tail == place.tail);
    if (!place.tail) return;
    if (place.tail == tailLeft) {
        const float along = Within(box.Centre().y - at.y, TailMargin, size.y - TailMargin);
        return place.tail->SetAnchoredPosition({UiMotion::Texel, ToTexel(along)});
    }
    // Measured from the bubble's middle, where these tails are anchored. A bubble 300 wide allows
    // -132 to 132, so a speaker 200 to the right gets the tail at 132.
    const float along = Within(box.Centre().x - at.x, TailMargin - size.x / 2, size.x / 2 - TailMargin);
    place.tail->SetAnchoredPosition({ToTexel(along), place.tail == tailDown ? UiMotion::Texel : -UiMotion::Texel});
}

Rect DiVirDialog::AnchorBox() const {
    if (!anchor || !anchor->Active()) return {GetNode().Size().x / 2, ScreenMargin, 0, 0};
    Rect box = anchor->WorldRect();
    if (const Rect frame = TutorialSpot::Hole(); box.Overlaps(frame))  // the whole frame is what it speaks of
        box = Rect::FromEdges(std::min(box.Left(), frame.Left()), std::min(box.Bottom(), frame.Bottom()),
                              std::max(box.Right(), frame.Right()), std::max(box.Top(), frame.Top()));
    return Scaled(box, 1 / canvas->ScaleFactor());
}

// Of the screen, without the strips that a device keeps for itself.
Rect DiVirDialog::Room() const { return Scaled(Screen::SafeArea(), 1 / canvas->ScaleFactor()).Grown(-ScreenMargin); }

// Above whoever speaks; where there is no room, beside, and where that neither fits, below. Nobody's words stand near the lower edge.
DiVirDialog::Place DiVirDialog::Choose(const Rect& box, Vec2 size) const {
    constexpr float away = Gap + TailSize.y;
    const Rect room = Room();
    // If the bubble is wider than the room, the lower bound wins and its left end stays in sight.
    const float centre = Within(box.Centre().x, room.Left() + size.x / 2, room.Right() - size.x / 2);
    if (!anchor.WasSet()) return {{centre, ClearFromBelow({centre - size.x / 2, room.Bottom(), size.x, size.y})}};
    const Rect above{centre - size.x / 2, box.Top() + away, size.x, size.y};
    if (above.Top() <= room.Top() && !Hidden(above)) return {{centre, above.y}, tailDown};
    const float left = box.Right() + away;
    // Beside means to the right only; without room there the bubble goes below, its tail on the
    // upper edge.
    if (left + size.x > room.Right()) return {{centre, ClearFromAbove({centre - size.x / 2, box.Bottom() - away - size.y, size.x, size.y})}, tailUp};
    const float bottom = Within(box.Centre().y - size.y / 2, room.Bottom(), room.Top() - size.y);
    return {{left + size.x / 2, ClearFromAbove({left, bottom, size.x, size.y})}, tailLeft};
}

// What the bubble would hide there.
std::optional<Rect> DiVirDialog::Hidden(const Rect& place, bool vitalOnly) const {
    const float scale = canvas->ScaleFactor();
    const auto hidden = KeepClear::Under(Scaled(place, scale), overCover ? KeepClear::Where::Window : KeepClear::Where::Field, vitalOnly);
    return hidden ? std::optional(Scaled(*hidden, 1 / scale)) : std::nullopt;
}

// Sinks below one obstacle after another: one whose lower edge is at 300 puts a bubble 80 high at
// 214. The room's lower edge has the last word, even if something is covered there.
float DiVirDialog::ClearFromAbove(Rect place) const {
    while (const auto hidden = Hidden(place)) place.y = hidden->Bottom() - Gap - place.height;
    return std::max(Room().Bottom(), place.y);
}

// Where the lower half is full, only what matters most stays free.
float DiVirDialog::ClearFromBelow(const Rect& place) const {
    const auto raised = [&](bool vitalOnly) {
        Rect at = place;
        while (const auto hidden = Hidden(at, vitalOnly)) at.y = hidden->Top() + Gap;
        return at;
    };
    const Rect free = raised(false);
    // On a canvas 720 high a bubble of 100 may rise to 260; if it would end higher, the climb
    // starts again from the first place and heeds only vital things.
    return free.Top() <= GetNode().Size().y / 2 ? free.y : raised(true).y;
}

// --- Building ---

void DiVirDialog::Created() {
    if (Instance) return Destroy(&GetNode());
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &DiVirDialog::CloseTip);
    canvas = UiKit::MakeOverlayCanvas(&GetNode(), SortingOrder, true);
    Build();
    Cover(true);
}

void DiVirDialog::Build() {
    Image* catcher = UiKit::MakeImage(&GetNode(), "ClickCatcher", nullptr, {0, 0, 0, 0.001f});
    catcher->takesPointers = true;
    clickCatcher = &catcher->GetNode();
    clickCatcher->Stretch();
    clickCatcher->Add<PressCatcher>()->onPress = [this] { Advance(); };

    Image* plate = UiKit::MakePlate(&GetNode(), "Bubble", PixelSprites::PlateFlat(), UiKit::TipPlate);
    bubble = &plate->GetNode();
    bubble->SetAnchor({0, 0});
    bubble->SetPivot({0.5f, 0});
    layout = bubble->Add<LinearLayout>();
    layout->direction = LinearLayout::Direction::Row;
    layout->padding = Inner;
    layout->spacing = 12;
    layout->align = TextAnchor::MiddleLeft;
    auto* fit = bubble->Add<FitToContent>();
    fit->width = fit->height = true;

    BuildPortrait();
    body = UiKit::MakeText(bubble, {}, UiFonts::Read(TextRole::Body), TextAnchor::MiddleLeft, Color::White());
    body->SetWrap(true);
    textSize = body->GetNode().GetOrAdd<LayoutElement>();

    more = AddTail("More", PixelSprites::ArrowDown(), MoreColor);
    UiKit::Hang(*more, {1, 0}, {-6, 6}, PixelSprites::ArrowDown()->PixelRect().Size() * UiMotion::Texel);

    const auto tail = [&](const char* name, Sprite* sprite, Vec2 anchorPoint, Vec2 pivot) {
        Node* node = AddTail(name, sprite, UiKit::TipPlate);
        node->SetAnchor(anchorPoint);
        node->SetPivot(pivot);
        node->SetSizeDelta(TailSize);
        return node;
    };
    tailDown = tail("TailDown", PixelSprites::TailDown(), {0.5f, 0}, {0.5f, 1});
    tailUp = tail("TailUp", PixelSprites::TailUp(), {0.5f, 1}, {0.5f, 0});
    tailLeft = tail("TailLeft", PixelSprites::TailDown(), {0, 0}, {0.5f, 1});
    tailLeft->SetLocalAngle(-90);
}

// The middle of the hamster's cell, cut to a square.
void DiVirDialog::BuildPortrait() {
    portraitHolder = Node::CreateRect("Portrait", bubble);
    portraitHolder->Add<RectClip>();
    auto* size = portraitHolder->Add<LayoutElement>();
    size->minWidth = size->minHeight = size->preferredWidth = size->preferredHeight = PortraitSize;
    portrait = UiKit::MakeImage(portraitHolder, "Face", nullptr, Color::White());
    // The face is larger than its holder, which clips it: 54 of the 192 units go on each side and
    // 84 remain.
    portrait->GetNode().SetSizeDelta({FaceSize, FaceSize});
}

// A picture on the bubble's edge, beside its layout.
Node* DiVirDialog::AddTail(const char* name, Sprite* sprite, Color color) {
    Node& node = UiKit::MakeImage(bubble, name, sprite, color)->GetNode();
    // The row layout must skip it, or it would take a place beside the text and widen the bubble.
    node.Add<LayoutElement>()->ignore = true;
    node.SetActive(false);
    return &node;
}

} // namespace Marrowvane
