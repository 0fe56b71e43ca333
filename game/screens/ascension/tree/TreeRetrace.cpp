/*
 * Buys tree nodes without single clicks, following TranscendSystem::LastPath and falling back to
 * the cheapest node. Between runs it works in the open window, started by the button or, after a
 * short delay, by the automatic setting, and it speeds up as it goes. During a run UpdateFlow buys
 * in small portions, even with the window shut. UpdateRetrace drives both, and NextOf picks each
 * node. BuildRetraceButton must come before UpdateRetrace, which paints the borders of the button
 * and the switch.
 */
#include "ascension/tree/TreeRetrace.h"

#include "ascension/ceremony/AscensionCeremony.h"
#include "ascension/tree/SkillTreeNodeView.h"
#include "ascension/tree/TreeCamera.h"
#include "ascension/tree/TreeHeader.h"
#include "ascension/tree/TreeTouch.h"
#include "audio/AudioPool.h"
#include "kit/AutoSwitch.h"
#include "kit/RunningBorder.h"
#include "kit/UiKit.h"
#include "persistence/PlayLog.h"
#include "platform/Moment.h"
#include "platform/Platform.h"
#include "platform/TimeDirector.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidDoors.h"
#include "run/AscensionSystem.h"
#include "text/Loc.h"
#include "transcend/TranscendCeremony.h"

namespace Marrowvane {

namespace {

constexpr Color RetraceColor{0.42f, 0.62f, 0.66f};
// The rate grows by a factor of e every 1.1 seconds and reaches 240 after about 3.3.
constexpr float StartRate = 12.5f, MaxRate = 240, RampSeconds = 1.1f;  // purchases a second
constexpr int MaxPerFrame = 6, FlowMaxPerTick = 6;
constexpr double SoundGap = 1 / 28.0, AutoTreeDelay = 0.45, FlowTick = 0.1;

// Marks purchases as not the player's own.
class AutomaticPurchases {
public:
    // Never switches an outer mark off: with on false the flag keeps its value, and the end of the
    // scope brings back what was there before.
    explicit AutomaticPurchases(bool on) : before(std::exchange(PlayLog::AutoPurchasing, on || PlayLog::AutoPurchasing)) {}
    ~AutomaticPurchases() { PlayLog::AutoPurchasing = before; }
private:
    bool before;
};

// A press on the switch isn't one on the panel behind it.
class PressOwner final : public Component {
public:
    void PointerDown(PointerEvent&) override {}
};

} // namespace

// --- The button, and the switch that replaces it ---

void TreeRetrace::BuildRetraceButton() {
    button = TreeHeader::MakeButton(window->panelRoot, "RetraceButton", RetraceColor, Loc::T("tree.retrace"));
    UiKit::OnSwitch(button, [this] { OnRetraceClicked(); });
    buttonText = button->GetNode().InChildren<Label>(true);
    TreeHeader::PutIntoBar(button->GetNode(), {210, 78});
    border = RunningBorder::Attach(&button->GetNode());
    button->GetNode().SetActive(false);

    const auto choose = [this](bool on) {
        TranscendSystem::SetAutoTree(on);
        // Switching it on allows an automatic retrace again in the same visit, even if it has had
        // its turn.
        if (on) ResetAutoTree();
    };
    autoTreeSwitch = AutoSwitch::Create(window->panelRoot, "AutoTreeSwitch", Loc::T("tree.auto"), TextRole::Heading, {258, 78},
                                        [] { return TranscendSystem::State.autoTree; }, choose);
    Node& node = autoTreeSwitch->GetNode();
    TreeHeader::PutIntoBar(node, {258, 78});
    if (window->touch) node.Add<PressOwner>();
    node.SetActive(false);
}

Node* TreeRetrace::Switch() const { return autoTreeSwitch ? &autoTreeSwitch->GetNode() : nullptr; }

void TreeRetrace::RefreshRetraceButton() {
    if (!button) return;
    const bool home = VoidDoors::Homeward(), byItself = TranscendSystem::AutoTreeUnlocked() && !home;
    // The button gives way to the switch once that is unlocked, and without a path there is
    // nothing to retrace.
    button->GetNode().SetActive(window->RunAwaited() && TranscendSystem::RetraceUnlocked() && !byItself && !TranscendSystem::LastPath().empty() && !home);
    buttonText->SetText(Loc::T(retracing ? "tree.retrace.stop" : "tree.retrace"));
    autoTreeSwitch->GetNode().SetActive(byItself);
    // What is visible in the row may have changed, so the places and the title's room are worked
    // out again.
    FitTitle();
}

void TreeRetrace::FitTitle() {
    Label* title = window->titleText;
    if (!title) return;
    const float room = window->touch ? window->touch->TouchTitleRoom() : window->header->LineUp();
    title->GetNode().SetSize(Node::Axis::Horizontal, std::max(room, 0.f));
    // Spares measuring at up to four sizes while room and words stay the same.
    if (fittedRoom == room && fittedTitle == title->GetText()) return;
    fittedRoom = room;
    fittedTitle = title->GetText();
    for (const TextRole role : {TextRole::Title, TextRole::Heading, TextRole::Body, TextRole::Small}) {
        UiFonts::Apply(title, role);
        if (title->PreferredWidth() <= room) break;
    }
    title->SetEnabled(title->PreferredWidth() <= room);  // the narrowest windows have none
}

void TreeRetrace::OnRetraceClicked() { retracing ? StopRetrace() : StartRetrace(false); }

// --- What can be bought ---

bool TreeRetrace::PathUsable(const TreeNodeDef& node) const {
    const SkillTreeSystem& tree = *window->skillTree;
    // A TranscendUnlock node is left out, so neither the path nor the fallback picks it.
    return node.effect != TreeEffect::TranscendUnlock && tree.GetLevel(node) < node.maxLevel && tree.IsUnlocked(&node);
}

const TreeNodeDef* TreeRetrace::CheapestUsable() const {
    const TreeNodeDef* cheapest = nullptr;
    std::int64_t least = window->Jam();
    for (const TreeNodeDef* node : window->skillTree->Nodes()) {
        const std::int64_t cost = window->skillTree->GetCost(node);
        // least starts at the jam in hand, so it also rules out what is too dear. With 50 jam and
        // costs of 70, 50, 30 and 30, the second is taken, then the third; the fourth ties and
        // loses. The test for cheapest lets a node count that costs exactly all the jam.
        if (cost > least || (cheapest && cost == least) || !PathUsable(*node)) continue;
        least = cost;
        cheapest = node;
    }
    return cheapest;
}

// The next one of the path, or else the cheapest.
const TreeNodeDef* TreeRetrace::NextOf(RetraceWalker& path) const {
    const SkillTreeSystem& tree = *window->skillTree;
    const std::string* id = path.Next([&](const std::string& at) { return tree.GetLevel(at); },
                                      [&](const std::string& at) { const TreeNodeDef* node = tree.Find(at); return node && PathUsable(*node); },
                                      [&](const std::string& at) { return window->Jam() >= tree.GetCost(tree.Find(at)); });
    return id ? tree.Find(*id) : CheapestUsable();
}

// Asking for the cheapest is enough: if a usable node can be paid for, there is a cheapest one.
bool TreeRetrace::RetraceWouldBuy() const { return window->RunAwaited() && window->skillTree && CheapestUsable(); }

// --- Between runs ---

void TreeRetrace::StartRetrace(bool byItself) {
    if (!window->RunAwaited() || !window->skillTree) return;
    walker.emplace(TranscendSystem::LastPath());
    automatic = byItself;
    retracing = true;
    startedAt = Time::Real();
    budget = 1;  // the first purchase comes at once
    window->camera->StartFollow();
    RefreshRetraceButton();
}

void TreeRetrace::StopRetrace() {
    // UpdateRetrace calls this each frame while the window is shut, so it does nothing unless a
    // retrace is running.
    if (!std::exchange(retracing, false)) return;
    automatic = false;
    RefreshRetraceButton();
}

void TreeRetrace::ResetAutoTree() {
    autoTreeDone = false;
    autoTreeAt.reset();
}

void TreeRetrace::UpdateRetrace() {
    UpdateFlow();
    const bool open = window->Shown() && !window->Closing() && window->RunAwaited();
    // Stopping comes before the rate is worked out, so the borders come to rest in the same frame.
    if (!open || TranscendCeremony::Covering()) StopRetrace();
    const float rate = retracing ? std::min(MaxRate, StartRate * std::exp(float(Time::Real() - startedAt) / RampSeconds)) : 0;
    PaintRetraceBorders(rate);
    if (!open) return;
    if (automatic && !TranscendSystem::AutoTree()) StopRetrace();
    UpdateAutoStart();
    if (retracing && !TranscendCeremony::Active()) BuyAhead(rate);
}

void TreeRetrace::UpdateAutoStart() {
    const bool busy = TranscendCeremony::Active() || AscensionCeremony::Active();
    if (!TranscendSystem::AutoTree() || autoTreeDone || retracing || busy) return;
    const double now = Time::Real();
    if (!autoTreeAt) autoTreeAt = now + AutoTreeDelay;
    if (now < *autoTreeAt) return;
    // Set even if there is nothing to buy: there is one try until ResetAutoTree.
    autoTreeDone = true;
    autoTreeAt.reset();
    if (RetraceWouldBuy()) StartRetrace(true);
}

void TreeRetrace::BuyAhead(float rate) {
    // Fractions carry over. At 60 frames a second the start rate adds about 0.21, so a purchase
    // comes every fifth frame or so, and the top rate adds 4. The cap of 6 keeps a long frame from
    // piling up purchases.
    budget = std::min(budget + rate * Time::RealDelta(), float(MaxPerFrame));
    bool finished = false;
    int bought = 0;
    {
        const AutomaticPurchases marked(automatic && Platform::IsMobile());
        const SkillTreeWindow::Batch batch(*window);
        while (budget >= 1 && bought < MaxPerFrame && !finished) {
            const TreeNodeDef* node = NextOf(*walker);
            finished = !node || !window->Buy(*window->Views()[std::size_t(node->index)], false);
            if (finished) break;
            ++bought;
            budget -= 1;
        }
    }
    const double now = Time::Real();
    if (bought > 0 && now >= nextSoundAt && AudioPool::Instance) {
        nextSoundAt = now + SoundGap;
        // On a logarithmic scale a rate of 12.5 gives 0, about 55 gives 0.5 and 240 gives 1.
        AudioPool::Instance->PlayRetraceStep(std::log(rate / StartRate) / std::log(MaxRate / StartRate));
    }
    if (finished) StopRetrace();
}

void TreeRetrace::PaintRetraceBorders(float rate) {
    // The speed is 1 at the start rate and reaches its limit of 8 at a rate of 200.
    const float speed = rate > 0 ? std::min(8.f, std::pow(rate / StartRate, 0.75f)) : 1;
    border->Running = retracing;
    border->SpeedScale = speed;
    if (RunningBorder* around = autoTreeSwitch->Border()) {
        around->Running = retracing && automatic;
        around->SpeedScale = speed;
    }
}

// --- During a run ---

void TreeRetrace::UpdateFlow() {
    const double now = Time::Real();
    if (!TranscendSystem::FlowingTree() || !window->ascension || !window->skillTree || window->RunAwaited() || TimeDirector::IsPaused()
        || TranscendCeremony::Active() || Moment::Is(Moment::TestRoom) || now < flowAt) return;
    // Not moved on while one of the conditions holds it up, so buying resumes without a further
    // wait once the last tick is over.
    flowAt = now + FlowTick;
    // A new ascension count starts the path over; within a run the walker keeps its place between
    // ticks.
    if (const int run = window->ascension->TotalAscensions(); !flowWalker || flowRun != run) {
        flowWalker.emplace(TranscendSystem::LastPath());
        flowRun = run;
    }
    int bought = 0;
    {
        const AutomaticPurchases marked(Platform::IsMobile());
        const SkillTreeWindow::Batch batch(*window);
        // Ends when nothing can be bought, a purchase fails or six are done, which makes about 60
        // a second at most.
        for (const TreeNodeDef* node = NextOf(*flowWalker); node && window->skillTree->TryPurchase(node->id); node = NextOf(*flowWalker))
            if (++bought == FlowMaxPerTick) break;
    }
    if (bought == 0 || !window->openButton) return;
    if (!flowBorder) flowBorder = RunningBorder::Attach(&window->openButton->GetNode());
    flowBorder->Pulse(0.8f);
}

} // namespace Marrowvane
