/*
 * Fits the pot, the shelf and the tray into the strip's height and keeps the jam texts around the
 * pot up to date. Refresh runs on enabling and whenever the ascension points or the skill tree
 * report a change: it picks the goal and rewrites the line above the pot. Update polls what an
 * ascension would add, through RefreshPending, at most four times a second, and lays out again
 * when the height changes. The target that Refresh sets feeds both the line above the pot and the
 * test for having enough.
 */
#include "game/ui/hud/KitchenStripController.h"

#include "engine/core/Assets.h"
#include "game/companion/HamsterCompanion.h"
#include "game/progression/SkillTreeSystem.h"
#include "game/run/AscensionSystem.h"
#include "game/run/JamMath.h"
#include "game/run/LevelController.h"
#include "game/ui/hud/PotAscend.h"
#include "game/ui/kit/UiKit.h"
#include "game/ui/kit/UiMotion.h"
#include "game/ui/kit/UiScale.h"
#include "game/ui/text/Loc.h"
#include "game/ui/text/NumberFormat.h"

namespace Marrowvane {

namespace {

constexpr float Headroom = 48, BlockGap = 18, LeastGap = 6, Margin = 12, CaptionGap = 6;

// Two lines: in most languages the fruit's offer is longer than the strip is wide.
float CaptionHeight() { return 2 * UiFonts::LineHeight(TextRole::Caption); }
constexpr Vec2 JamIconTexels{14, 16};
constexpr double PendingInterval = 0.25, LeastSecondsOnLevel = 20, SignalOffRatio = 0.8;

float DownToTexel(float units) { return std::floor(units / UiMotion::Texel) * UiMotion::Texel; }

// Writes only what differs, so a layout that comes out the same leaves the node untouched. x is
// kept.
void Place(Node& node, float scale, float y) {
    if (node.LocalScale().x != scale) node.SetLocalScale(scale);
    if (const Vec2 at{node.AnchoredPosition().x, y}; at != node.AnchoredPosition()) node.SetAnchoredPosition(at);
}

} // namespace

void KitchenStripController::Created() {
    // Refresh writes to these texts, so they have to be made before it first runs.
    BuildTexts();
    GetNode().Add<PotAscend>()->Init(ascension, skillTree, jamPot);
    if (hostCanvas) UiScale::InsetsChanged.Add(this, &KitchenStripController::LayOut);
}

// Above the pot what is in it, below it what the fruit would add.
void KitchenStripController::BuildTexts() {
    const auto line = [&](const char* name, TextRole role, float y, float height) {
        Label* text = UiKit::MakeText(jamPot, {}, role, TextAnchor::MiddleCenter, JamColor);
        Node& node = text->GetNode();
        node.name = name;
        node.SetAnchors({0, 1}, {1, 1});
        node.SetPivot({0.5f, 1});
        node.SetSizeDelta({0, height});
        node.SetAnchoredPosition({0, y});
        return text;
    };
    // The line's lower edge ends up one art height above the pot's bottom. With a pot of 200 and
    // art of 120, jamTop is -32 and the line runs from 32 to 80 below the pot's top.
    jamTop = Headroom + HamsterCompanion::ArtTexels.y * UiMotion::Texel - PotHeight;
    jamText = line("JamText", TextRole::Heading, jamTop, Headroom);
    jamText->SetAnchor(TextAnchor::UpperLeft);
    // ShowJam places the text by its left edge, so it gives up the stretched anchors it got from
    // line.
    jamText->GetNode().SetAnchor({0, 1});
    jamText->GetNode().SetPivot({0, 1});
    jamIcon = UiKit::MakeImage(jamPot, "JamIcon", Assets::Load<Sprite>("UI/jamjar_mid"), Color::White());
    jamIcon->GetNode().SetAnchor({0, 1});
    jamIcon->GetNode().SetPivot({0, 1});
    jamIcon->GetNode().SetSizeDelta(JamIconTexels * UiMotion::Texel);
    targetText = line("TargetText", TextRole::Caption, -PotHeight - CaptionGap, CaptionHeight());
    targetText->SetAnchor(TextAnchor::UpperCenter);
    targetText->SetWrap(true);
    targetText->SetEnabled(false);
}

void KitchenStripController::Enabled() {
    ascension->OnPointsChanged.Add(this, &KitchenStripController::Refresh);
    skillTree->OnTreeChanged.Add(this, &KitchenStripController::Refresh);
    // Catches up with whatever changed while nothing was subscribed.
    Refresh();
}

void KitchenStripController::Disabled() {
    ascension->OnPointsChanged.Remove(this, &KitchenStripController::Refresh);
    skillTree->OnTreeChanged.Remove(this, &KitchenStripController::Refresh);
}

void KitchenStripController::Update() {
    if (!Approximately(GetNode().Size().y, fittedHeight)) LayOut();
    PlaceCaption();
    const double now = Time::Real();
    if (now >= pendingAt) {
        pendingAt = now + PendingInterval;
        RefreshPending();
    }
    // With enough for the next goal the jar above the pot is restless.
    const bool up = full && !UiMotion::Reduced() && std::sin(4 * now) > 0;
    // The sine of 4 times the seconds has a period of 1.57 seconds, so the jar is up for about
    // 0.79 and down for as long. Only y changes here; x belongs to ShowJam.
    if (const Vec2 at{jamIcon->GetNode().AnchoredPosition().x, jamTop + (up ? UiMotion::Texel : 0)}; at != jamIcon->GetNode().AnchoredPosition()) jamIcon->GetNode().SetAnchoredPosition(at);
}

// From top to bottom: the pot, the shelf, the boons. What doesn't fit shrinks as a whole.
void KitchenStripController::LayOut() {
    fittedHeight = GetNode().Size().y;
    // potTop is jamTop negated: the part of the pot's node above the jam line. block runs from
    // that line down to the caption's foot.
    const float potTop = PotHeight - HamsterCompanion::ArtTexels.y * UiMotion::Texel - Headroom, block = PotHeight + CaptionGap + CaptionHeight() - potTop;
    const float room = fittedHeight - UiScale::StripTop() - UiScale::StripBottom();
    float content = block + ShelfHeight + TrayHeight + 2 * BlockGap, margin = Margin, gap = BlockGap;
    if (hostCanvas) {
        // The margins give way first, then the gaps, then the scale. With content 10 taller than
        // the room the margin is 0 and each gap loses 5, rounded up to whole texels, but keeps at
        // least 6.
        margin = Clamp((room - content) / 2, 0.f, Margin);
        const float over = content + 2 * margin - room;
        if (over > 0) {
            gap = std::max(LeastGap, BlockGap - std::ceil(over / 2 / UiMotion::Texel) * UiMotion::Texel);
            content -= 2 * (BlockGap - gap);
        }
    }
    // Shrinks what is still too tall, but to no less than 0.3.
    fitScale = content > room - 2 * margin ? std::max(0.3f, (room - 2 * margin) / content) : 1;

    // Centres the content between the insets; top counts down from the strip's upper edge.
    float top = std::floor(UiScale::StripTop() + (room - content * fitScale) / 2);
    if (hostCanvas) top = DownToTexel(top);
    const float shelfTop = Round((block + gap) * fitScale + top);
    // The pot's node begins potTop above the jam line, so it moves up by that much, scaled.
    Place(*jamPot, fitScale, -Round(top - fitScale * potTop));
    // Shelf and tray are placed by their lower edges, counted up from the strip's bottom, so
    // distances from the top are turned round.
    Place(*shelf, fitScale, fittedHeight - (ShelfHeight * fitScale + shelfTop));
    trayBottom = Round(fittedHeight - (TrayHeight * fitScale + (ShelfHeight + gap) * fitScale + shelfTop));
    if (Node* tray = GetNode().Find(TrayName)) Place(*tray, fitScale, trayBottom);
}

// The next goal, and how far the jam goes towards it.
void KitchenStripController::Refresh() {
    const TreeNodeDef* goal = skillTree->NextKeyNode();
    target = goal ? skillTree->GetCost(goal) : CheapestNextNodeCost();
    // -1 marks the shown caption as stale, so that RefreshPending doesn't stop at its comparison.
    shownWall = -1;
    ShowJam();
    RefreshPending();
}

// The lowest cost among nodes that are unlocked and below their top level: 30, 12 and 20 give 12.
// Zero means there is none, and ShowJam then leaves the goal out.
std::int64_t KitchenStripController::CheapestNextNodeCost() const {
    std::int64_t cheapest = 0;
    for (const TreeNodeDef* node : skillTree->Nodes()) {
        if (!skillTree->IsUnlocked(node) || skillTree->GetLevel(*node) >= node->maxLevel) continue;
        const std::int64_t cost = skillTree->GetCost(node);
        if (cheapest == 0 || cost < cheapest) cheapest = cost;
    }
    return cheapest;
}

void KitchenStripController::ShowJam() {
    const std::string jam = NumberFormat::Short(double(ascension->Jam()));
    const float icon = (JamIconTexels.x + 2) * UiMotion::Texel;
    jamText->SetText(target > 0 ? jam + " / " + NumberFormat::Short(double(target)) : jam);
    // Where the goal doesn't fit beside the icon the jam stands alone; the centring then measures
    // the shorter text.
    if (icon + jamText->PreferredWidth() > jamPot->Size().x) jamText->SetText(jam);
    // The icon and the text are centred together.
    const float left = UiMotion::Snap((jamPot->Size().x - icon - jamText->PreferredWidth()) / 2);
    jamIcon->GetNode().SetAnchoredPosition({left, jamTop});
    jamText->GetNode().SetAnchoredPosition({left + icon, jamTop});
}

// The words below the stove make room for a frame around it.
void KitchenStripController::PlaceCaption() {
    constexpr float frame = 21;
    const float y = -PotHeight - CaptionGap - (PotAscend::Instance && PotAscend::Instance->Framed() ? frame : 0);
    if (Node& node = targetText->GetNode(); node.AnchoredPosition().y != y) node.SetAnchoredPosition({0, y});
}

void KitchenStripController::RefreshPending() {
    // What there would be after ascending: the jam owned, the jam still in flight and the wall's
    // share. While HoldAction is set the wall counts as zero, which hides the caption.
    const std::int64_t wall = PotAscend::HoldAction ? 0 : ascension->WallJamPreview(), ifAscend = JamMath::Add(JamMath::Add(ascension->Jam(), ascension->JamInFlight()), wall);
    const LevelController* level = LevelController::Instance;
    // Capped at 99, so a fraction of 0.999 reads 99 and the caption never claims 100.
    const int percent = wall >= 1 && level ? Clamp(FloorToInt(double(level->WallFraction()) * 100), 0, 99) : 0;
    // Settled before the early return, because Update reads full each frame even when the caption
    // stays the same.
    full = target > 0 && ifAscend >= target;
    signalOn = wall >= 1 && SignalWanted(level, ifAscend);
    if (wall == shownWall && percent == shownPercent && signalOn == shownSignal) return;
    shownWall = wall;
    shownPercent = percent;
    shownSignal = signalOn;
    targetText->SetEnabled(wall >= 1);
    if (wall < 1) return;
    const std::string jam = NumberFormat::Short(double(wall));
    targetText->SetText(signalOn ? Loc::F("hud.wall_jam.signal", jam) : Loc::F("hud.wall_jam.preview", jam, percent));
}

// To stay would take long, and the jam at hand buys something.
bool KitchenStripController::SignalWanted(const LevelController* level, std::int64_t ifAscend) const {
    if (!level || ascension->AwaitingReentry() || level->InPreview() || level->SecondsOnLevel() < LeastSecondsOnLevel) return false;
    const double eaten = double(level->WallFraction());
    // A quarter eaten in 60 seconds leaves 0.75 * 60 / 0.25 = 180 seconds at that pace. With
    // nothing eaten, infinity leaves the decision to the other estimate.
    const double byPace = eaten > 0 ? (1 - eaten) * level->SecondsOnLevel() / eaten : std::numeric_limits<double>::infinity();
    // Once on, the signal holds down to 0.8 of the limit, so it doesn't flicker: with a limit of
    // 100 seconds it comes on above 100 and goes off at 80.
    const double threshold = double(ascendSignalSeconds) * (signalOn ? SignalOffRatio : 1);
    // Taking the shorter estimate means that both must be over the threshold.
    return std::min(level->SecondsToKillEstimate(), byPace) > threshold && skillTree->HasAffordableNode(ifAscend);
}

} // namespace Marrowvane
