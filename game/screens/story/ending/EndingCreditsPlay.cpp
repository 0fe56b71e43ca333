/*
 * Builds the scene in layers and steps its parts each frame, passing state between them: the heap
 * learns where the head is, and the hamster learns of landings, catches and the topple. Begin has
 * to come before the play moves, though the name hops without it. Tick lets the piles rise, then
 * waits until the name has scrolled up far enough before the hamster appears. From then on
 * TickLoad leads the load from falling basket to swaying heap according to the hamster's state.
 */
#include "story/ending/EndingCreditsPlay.h"

#include "kit/UiKit.h"
#include "kit/UiMotion.h"

namespace Marrowvane {
namespace {

using State = CreditsHamster::State;

constexpr int BackRows = 48, FrontRows = 30;
constexpr float RiseSeconds = 0.7f, RisePixels = 48;
constexpr float AppearsAt = 41;  // when the middle of the name is so far above the lower edge
constexpr float SweatsFrom = 0.5f;
constexpr struct { float speed, phase; } Hops[] = {{1.2f, 1.7f}, {1.5f, 3.1f}, {1.1f, 4.4f}};

} // namespace

EndingCreditsPlay::EndingCreditsPlay(Node* root, Node* credits) {
    backdropGroup = AddGroup(root, "Credits Backdrop");
    // Takes the place of the credits among the siblings and so is drawn behind them, while the
    // play, added last, lies in front.
    backdropGroup->GetNode().SetSiblingIndex(credits->SiblingIndex());
    backdrop.Build(stage, &backdropGroup->GetNode());
    group = AddGroup(root, "Credits Play");
    // The fruit is checked first, because building the piles picks from that list at random and
    // needs at least one.
    ready = !stage.fruits.empty() && BuildPlay(&group->GetNode());
    if (!ready) Log::Warning("[Ending] 크레딧 놀이 그림이 비었다(과일 · 달리기 시트)");
}

// The nodes go here, before the stage is destroyed as a member along with the textures and sprites
// they show.
EndingCreditsPlay::~EndingCreditsPlay() {
    for (const auto& part : {backdropGroup, group})
        if (part) DestroyNow(&part->GetNode());
}

// From back to front.
bool EndingCreditsPlay::BuildPlay(Node* layer) {
    // Creation order is drawing order: the front pile hides the feet of the scene and whatever
    // sinks, and the gauge comes after it to stay visible.
    stage.AddPile(layer, "Pile Back", CreditsStage::Back, BackRows);
    sign.Build(stage, layer);
    chips.Build(stage, layer);
    if (!hamster.Build(stage, layer, chips)) return false;
    hamster.BuildExclaim(layer);
    sweat.Build(stage, layer);
    heap.BuildBasket(stage, layer);
    heap.BuildRain(layer);
    stage.AddPile(layer, "Pile Front", CreditsStage::Front, FrontRows);
    sign.BuildGauge(layer);
    return true;
}

CanvasGroup* EndingCreditsPlay::AddGroup(Node* root, const char* name) {
    Node* node = Node::CreateRect(name, root);
    node->Stretch();
    auto* added = node->Add<CanvasGroup>();
    added->interactable = added->blocksPointers = false;
    node->SetActive(false);
    return added;
}

void EndingCreditsPlay::SetBackdropAlpha(float alpha) {
    backdropGroup->SetAlpha(alpha);
    backdropGroup->GetNode().SetActive(alpha > 0);
}

// --- The name ---

float EndingCreditsPlay::BuildLogo(Node* column, float y) {
    const auto& parts = stage.art.titleParts;
    // The parts make up the name together, so one missing part leaves it out and the column
    // continues at the same height.
    if (std::ranges::any_of(parts, [](const auto& part) { return !part; })) return y;
    const Vec2 size = Vec2{parts[0]->PixelRect().width, parts[0]->PixelRect().height} * stage.unit;
    Node* whole = Node::CreateRect("Logo", column);
    UiKit::Hang(*whole, {0.5f, 1}, {0, -y}, size);
    for (std::size_t i = 0; i < parts.size(); ++i) {
        Image* part = UiKit::MakeImage(whole, "Part", parts[i], Color::White());
        part->takesPointers = false;
        UiKit::Hang(part->GetNode(), {0, 1}, {}, size);
        logo[i] = &part->GetNode();
    }
    logoMiddle = (y + size.y) / 2;
    return y + size.y;
}

void EndingCreditsPlay::TickLogo(float dt) {
    logoClock += dt;
    for (std::size_t i = 0; i < logo.size(); ++i) {
        // Rounding leaves just -1, 0 or 1 pixel: a sine of 0.6 gives 1, one of 0.3 gives 0. The
        // differing speeds keep the parts from hopping in step.
        const int hop = UiMotion::Reduced() ? 0 : CreditsStage::Px(std::sin(Hops[i].phase + Hops[i].speed * logoClock));
        if (logo[i]) logo[i]->SetAnchoredPosition({0, float(hop) * stage.unit});
    }
}

// --- The play ---

void EndingCreditsPlay::Begin() {
    if (!ready || started) return;
    started = true;
    group->GetNode().SetActive(true);
    // A step of no time puts the group at its starting depth at once, so it does not flash at its
    // final height.
    Tick(0, false, 0);
}

void EndingCreditsPlay::Tick(float dt, bool rains, float creditsY) {
    TickLogo(dt);
    if (!started) return;
    risen += dt;
    const float below = 1 - Clamp01(risen / RiseSeconds);
    group->GetNode().SetAnchoredPosition({0, -float(CreditsStage::Px(below * below * RisePixels)) * stage.unit});
    chips.Tick(dt);
    if (hamster.Now() == State::Hidden) {
        if (below > 0 || creditsY - logoMiddle < AppearsAt * stage.unit) return;
        hamster.Appear();
    }
    hamster.Tick(dt);
    TickLoad(dt, rains && below <= 0);
    heap.StepFlying(dt);
    sweat.Tick(dt);
    // Compared after StepRain, so several catches in one frame give a single nudge.
    const int caught = heap.Caught();
    heap.StepRain(dt, hamster.Now() == State::Ready);
    if (heap.Caught() > caught) hamster.Squash(-3.5f);
    sign.Tick(dt, hamster);
}

// From the basket's fall to the heap's.
void EndingCreditsPlay::TickLoad(float dt, bool rains) {
    if (!hamster.Carries()) return sweat.Rest();
    if (hamster.Now() == State::Basket) {
        if (heap.StepBasket(dt, hamster.Head())) {
            // Changed before Carry below, which then sets the basket on the head in the very frame
            // in which it lands.
            hamster.Wait(State::Ready);
            hamster.Squash(-9);
            stage.art.Play(EndingCreditsArt::Sound::BasketLands, 0.45f);
            heap.DelayRain();
        }
    }
    heap.Carry(dt, hamster.Head(), hamster.Now() != State::Basket);

    const float fill = heap.Fill();
    if (hamster.Now() == State::Wobble && heap.StepWobble(dt)) {
        heap.Topple(hamster.Head().x);
        hamster.ThrowOff();
        // The heap is empty and the basket in the air, so nothing is left to sweat under or rain
        // on.
        return;
    }
    if (hamster.Now() == State::Ready && fill >= 1) {
        hamster.Wait(State::Wobble);
        heap.BeginWobble();
    }
    // The last value falls from 0.55 at half full to 0.22 at full, and is 0.1 during the wobble.
    if (fill >= SweatsFrom) sweat.Emit(dt, hamster.Head(), hamster.Now() == State::Wobble ? 0.1f : 0.55f - 0.33f * Clamp01(2 * (fill - 0.5f)));
    else sweat.Rest();
    if (rains && hamster.Now() == State::Ready) heap.Rain(dt, hamster.X());
}

} // namespace Marrowvane
