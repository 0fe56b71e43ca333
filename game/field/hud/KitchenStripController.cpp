/*
 * Stacks the pot, the shelf and the boons' place in one column, and shows how far the jam reaches
 * towards the next goal. Changes of points or of the tree run Refresh, which fetches the goal's
 * cost; RefreshPending then works out what an ascension would leave, and Update repeats that part
 * on a timer. The bar above the pot and the caption below it are both drawn from these numbers.
 * Update also lays the column out again when the strip's height changes. The scene's references
 * must be set before the component is created and enabled.
 */
#include "hud/KitchenStripController.h"

#include "engine/core/Assets.h"
#include "hud/PotAscend.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionAdvice.h"
#include "run/AscensionSystem.h"
#include "run/JamMath.h"
#include "run/LevelController.h"
#include "text/Loc.h"
#include "text/NumberFormat.h"

namespace Marrowvane {

namespace {

constexpr float Headroom = 48, BlockGap = 18, LeastGap = 6, Margin = 24, LeastMargin = 15, CaptionGap = 6;  // the frame is 12 wide
constexpr float WayHeight = 24, WayRim = 3;
constexpr Color WayInk{0.1f, 0.06f, 0.07f};

// Two lines: in most languages the fruit's offer is longer than the strip is wide.
float CaptionHeight() { return 2 * UiFonts::LineHeight(TextRole::Caption); }
constexpr Vec2 JamIconTexels{14, 16};
constexpr double PendingInterval = 0.25;

// Writes only what differs, and keeps the node's own x.
void Place(Node& node, float scale, float y) {
    if (node.LocalScale().x != scale) node.SetLocalScale(scale);
    if (const Vec2 at{node.AnchoredPosition().x, y}; at != node.AnchoredPosition()) node.SetAnchoredPosition(at);
}

} // namespace

void KitchenStripController::Created() {
    // Comes first because it creates `targetText`, to which the pot's target is attached below.
    BuildParts();
    auto* ascend = GetNode().Add<PotAscend>();
    ascend->Init(ascension, skillTree, jamPot, pictures);
    targetText->GetNode().Add<PotAscend::Target>()->owner = ascend;
    // Insets can change while the strip keeps its height, which the check in Update would not
    // notice.
    if (hostCanvas) UiScale::InsetsChanged.Add(this, &KitchenStripController::LayOut);
}

// Above the pot the way to the next goal, below it what the fruit would add.
void KitchenStripController::BuildParts() {
    // Height of the jar over the counter's top: with artHeight 300 it is 48 + 300 − 225 = 123.
    // LayOut uses the same sum with its sign turned as `potTop`, so the two must change together
    // or the jar leaves the room reserved for it.
    jamTop = Headroom + artHeight - PotHeight;
    const Vec2 icon = JamIconTexels * UiMotion::Texel;
    jamIcon = UiKit::MakeImage(jamCounter, "JamIcon", Assets::Load<Sprite>("UI/jamjar_mid"), Color::White());
    UiKit::Hang(jamIcon->GetNode(), {0, 1}, {0, jamTop}, icon);
    const float left = icon.x + 2 * UiMotion::Texel;
    way = UiKit::MakeImage(jamCounter, "JamWay", PixelSprites::Solid(), WayInk);
    UiKit::Hang(way->GetNode(), {0, 1}, {left, jamTop - (icon.y - WayHeight) / 2}, {jamPot->Size().x - left, WayHeight});
    promised = UiKit::MakeImage(&way->GetNode(), "Promised", PixelSprites::Solid(), JamColor.WithAlpha(0.4f));
    held = UiKit::MakeImage(&way->GetNode(), "Held", PixelSprites::Solid(), JamColor);
    // Both fills start at the same left edge, and the promised amount includes the held one, so
    // what shows of it is the part beyond.
    for (const auto& fill : {promised, held}) UiKit::Hang(fill->GetNode(), {0, 0}, {WayRim, WayRim}, {0, WayHeight - 2 * WayRim});

    targetText = UiKit::MakeText(jamPot, {}, TextRole::Caption, TextAnchor::UpperCenter, JamColor);
    Node& node = targetText->GetNode();
    node.name = "TargetText";
    node.SetAnchors({0, 1}, {1, 1});
    node.SetPivot({0.5f, 1});
    node.SetSizeDelta({0, CaptionHeight()});
    node.SetAnchoredPosition({0, -PotHeight - CaptionGap});
    targetText->SetWrap(true);
    targetText->SetEnabled(false);
}

void KitchenStripController::Enabled() {
    ascension->OnPointsChanged.Add(this, &KitchenStripController::Refresh);
    skillTree->OnTreeChanged.Add(this, &KitchenStripController::Refresh);
    // Catches up with whatever changed while nobody was listening.
    Refresh();
}

void KitchenStripController::Disabled() {
    ascension->OnPointsChanged.Remove(this, &KitchenStripController::Refresh);
    skillTree->OnTreeChanged.Remove(this, &KitchenStripController::Refresh);
}

void KitchenStripController::Update() {
    // `fittedHeight` starts at −1, so the first Update lays out.
    if (!Approximately(GetNode().Size().y, fittedHeight)) LayOut();
    PlaceCaption();
    const double now = Time::Real();
    if (now >= pendingAt) {
        pendingAt = now + PendingInterval;
        RefreshPending();
    }
    // With enough for the next goal, and nothing better to do, the jar above the pot is restless.
    const bool up = full && signalOn && !UiMotion::Reduced() && std::sin(4 * now) > 0;
    // The sine repeats every 2π / 4 ≈ 1.57 seconds, so the jar stands one texel higher for about
    // 0.79 seconds and then rests as long. The position is written just when it flips.
    if (const Vec2 at{jamIcon->GetNode().AnchoredPosition().x, jamTop + (up ? UiMotion::Texel : 0)}; at != jamIcon->GetNode().AnchoredPosition()) {
        jamIcon->GetNode().SetAnchoredPosition(at);
    }
}

// From top to bottom: the pot, the shelf, the boons. What doesn't fit shrinks as a whole.
void KitchenStripController::LayOut() {
    fittedHeight = GetNode().Size().y;
    // `potTop` is negative where pot art and jar rise above the pot's node; subtracting it makes
    // the block as high as all of them with the caption.
    const float potTop = PotHeight - artHeight - Headroom, block = PotHeight + CaptionGap + CaptionHeight() - potTop;
    const float room = fittedHeight - UiScale::StripTop() - UiScale::StripBottom();
    float content = block + ShelfHeight + TrayHeight + 2 * BlockGap, margin = Margin, gap = BlockGap;
    if (hostCanvas) {
        // On a canvas of its own the strip gives up space in steps: margins first, then gaps, then
        // scale. With content 1000 and room 1036 the margin is 18 and nothing else gives. With
        // room 1020 the margin stops at 15, and the 10 units still missing come out of the two
        // gaps, down to LeastGap at the least.
        margin = Clamp((room - content) / 2, LeastMargin, Margin);
        const float over = content + 2 * margin - room;
        if (over > 0) {
            gap = std::max(LeastGap, BlockGap - UiMotion::SnapUp(over / 2));
            content -= 2 * (BlockGap - gap);
        }
    }
    // Whatever is still too high shrinks evenly: content 1000 in 848 with margins of 24 gives 800
    // / 1000 = 0.8. The floor of 0.3 also keeps the scale positive where there is hardly any room.
    fitScale = content > room - 2 * margin ? std::max(0.3f, (room - 2 * margin) / content) : 1;

    float top = std::floor(UiScale::StripTop() + (room - content * fitScale) / 2);
    if (hostCanvas) top = UiMotion::SnapDown(top);
    const float shelfTop = Round((block + gap) * fitScale + top);
    // The pot is placed downwards from the strip's upper edge, the shelf and the boons upwards
    // from its lower edge, hence the subtractions from `fittedHeight` below.
    Place(*jamPot, fitScale, -Round(top - fitScale * potTop));
    Place(*shelf, fitScale, fittedHeight - (ShelfHeight * fitScale + shelfTop));
    // Kept even if no tray node is found, because TrayBottom() reports it.
    trayBottom = Round(fittedHeight - (TrayHeight * fitScale + (ShelfHeight + gap) * fitScale + shelfTop));
    if (Node* tray = GetNode().Find(TrayName)) Place(*tray, fitScale, trayBottom);
}

// The next goal, and how far the jam goes towards it.
void KitchenStripController::Refresh() {
    const TreeNodeDef* goal = skillTree->NextKeyNode();
    target = goal ? skillTree->GetCost(goal) : CheapestNextNodeCost();
    // No preview of nought or more equals −1, so RefreshPending writes the caption anew even if
    // its numbers are the same.
    shownWall = -1;
    RefreshPending();
}

std::int64_t KitchenStripController::CheapestNextNodeCost() const {
    // Zero stands for none found yet. If it is still zero at the end, nothing is left to buy, and
    // ShowWay hides the jar and the bar.
    std::int64_t cheapest = 0;
    for (const TreeNodeDef* node : skillTree->Nodes()) {
        if (!skillTree->IsUnlocked(node) || skillTree->GetLevel(*node) >= node->maxLevel) continue;
        const std::int64_t cost = skillTree->GetCost(node);
        if (cheapest == 0 || cost < cheapest) cheapest = cost;
    }
    return cheapest;
}

void KitchenStripController::ShowWay() {
    const bool shown = target > 0;
    jamIcon->SetEnabled(shown);
    way->GetNode().SetActive(shown);
    if (!shown) return;
    const float room = way->GetNode().Size().x - 2 * WayRim;
    const auto fill = [&](Image& part, std::int64_t jam) {
        // Rounded down, so the bar doesn't show more than the jam covers: 100 of 400 fills a
        // quarter of the room or slightly less. ShowWay has already returned for a target of zero,
        // so the division is sound.
        const float width = UiMotion::SnapDown(room * Clamp01(float(double(jam) / double(target))));
        if (part.GetNode().SizeDelta().x != width) part.GetNode().SetSizeDelta({width, WayHeight - 2 * WayRim});
    };
    fill(*held, ascension->Jam());
    fill(*promised, ifAscend);
}

// The words below the stove make room for a frame around it; where there is none, they wait until it has gone.
void KitchenStripController::PlaceCaption() {
    constexpr float frame = 21;
    const bool framed = Moment::Is(Moment::PotFramed);
    const float y = -PotHeight - CaptionGap - (framed ? frame : 0);
    Node& node = targetText->GetNode();
    if (node.AnchoredPosition().y != y) node.SetAnchoredPosition({0, y});
    // Lower edge of the words themselves, in world units; the node's own rectangle is two lines
    // high whatever the text.
    const auto end = [&] { return node.WorldRect().Top() - targetText->PreferredHeight(node.Size().x) * node.WorldScale().y; };
    // Hidden through alpha, because RefreshPending owns the enabled state.
    targetText->SetRenderAlpha(framed && end() < shelf->WorldRect().Top() ? 0 : 1);
}

void KitchenStripController::RefreshPending() {
    // While the action is held back the half eaten fruit counts as nothing: the caption and the
    // signal go, but jam held or in flight still counts towards the goal.
    const std::int64_t wall = PotAscend::HoldAction ? 0 : ascension->WallJamPreview();
    ifAscend = JamMath::Add(JamMath::Add(ascension->Jam(), ascension->JamInFlight()), wall);
    const LevelController* level = LevelController::Instance;
    // Rounded down and stopped at 99, so a fruit that is not yet finished doesn't read 100%: 0.999
    // gives 99.
    const int percent = wall >= 1 && level ? Clamp(FloorToInt(double(level->WallFraction()) * 100), 0, 99) : 0;
    full = target > 0 && ifAscend >= target;
    // The last answer goes back in as an argument. Without at least one jam to gain the advice
    // isn't asked, and the signal is off.
    signalOn = wall >= 1 && AscensionAdvice::Given(signalOn);
    // Runs before the early return below, since held jam can change while the caption stays the
    // same.
    ShowWay();
    if (wall == shownWall && percent == shownPercent && signalOn == shownSignal) return;
    shownWall = wall;
    shownPercent = percent;
    shownSignal = signalOn;
    targetText->SetEnabled(wall >= 1);
    if (wall < 1) return;
    const std::string jam = NumberFormat::Short(double(wall));
    const std::string text = signalOn ? Loc::T("hud.wall_jam.signal") : Loc::F("hud.wall_jam.preview", jam, percent);
    targetText->SetText(text);
    targetText->takesPointers = signalOn;  // "Ascend!" looks like a button, and answers like the pot
    // Two lines have room above the shelf: a long number stands there without its unit.
    const std::size_t end = text.find('\n');
    // Keeps the first line and replaces the second by the bare amount, such as "+1.23M". A text
    // without a line break is left as it is.
    if (end != text.npos && targetText->LineCount(targetText->GetNode().Size().x) > 2) targetText->SetText(text.substr(0, end) + "\n+" + jam);
}

} // namespace Marrowvane
