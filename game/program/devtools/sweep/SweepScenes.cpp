// What fills the whole screen: the tree between two runs, the void, the ceremonies, the way home and the ending.

#include "devtools/sweep/Sweep.h"

#include "engine/device/Input.h"
#include "ascension/ceremony/AscensionCeremony.h"
#include "ascension/tree/SkillTreeNodeView.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "ascension/tree/TreeCamera.h"
#include "ascension/tree/TreeSelection.h"
#include "hud/PotAscend.h"
#include "persistence/SaveData.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeDef.h"
#include "progression/VoidPerks.h"
#include "relics/RelicCeremony.h"
#include "story/HomewardDirector.h"
#include "story/ending/EndingSequence.h"
#include "story/overlay/StoryPictureOverlay.h"
#include "story/overlay/StoryRecord.h"
#include "transcend/TranscendCeremony.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/TranscendVoid.h"

namespace Marrowvane {
namespace {

// Drives the game through its full-screen scenes and has the sweep look at chosen moments. Each
// scene changes a copy of the full save or opens the plain game, starts something through the
// game's own singletons or through fed input, lets time pass, and calls Look. The singletons are
// used only after the scene is open, since they belong to the running game. OfScenes ties each of
// these functions to a name and to the node names that the checks treat specially.
SaveData BetweenRuns() {
    SaveData save = Sweep::Everything();
    save.ascensionAwaitingReentry = true;
    return save;
}

// Looks every now and then until it has come to its end.
void Follow(Sweep& sweep, double every, double atMost, bool (*over)()) {
    // The end is tested before each wait, so a thing that is already over gets no look, and one
    // that ends during a wait still gets the look after it. With 1 and 40 there are at most 40
    // looks.
    for (double waited = 0; waited < atMost && !over(); waited += every) {
        Sweep::Rest(every);
        sweep.Look();
    }
}

// --- Between two runs ---

void ShowTree(Sweep& sweep) {
    sweep.Open("SampleScene", BetweenRuns());
    Sweep::Rest(2);
    sweep.Look();
    SkillTreeWindow& window = *SkillTreeWindow::Instance;
    for (const auto& node : window.Views()) {
        if (!node || !node->GetNode().Active()) continue;
        window.camera->JumpTo(node->GetNode());
        Sweep::Rest(0.4);
        window.selection->ShowSelection(node);
        Sweep::Rest(0.2);
        sweep.Look(node->GetNode().name);
        // Closes the dialog at once, so that the next node's look doesn't begin with this one's
        // still open.
        window.selection->HideDialogNow();
    }
}

// One of the two nodes that it needs is missing; the jam for it is there.
void ShowLockedNode(Sweep& sweep) {
    SaveData save = BetweenRuns();
    save.treeLevels = {{"circle", 1}, {"merge", 1}, {"honey", 1}, {"garden", 1}, {"honey_time", 4}};  // it is the next goal
    sweep.Open("SampleScene", save);
    Sweep::Rest(2);
    SkillTreeWindow& window = *SkillTreeWindow::Instance;
    // The tree must have a view with this id, as the result is used without a test for the end.
    const auto node = std::ranges::find(window.Views(), "flip", [](const auto& view) { return view->Def().id; });
    window.camera->JumpTo((*node)->GetNode());
    Sweep::Rest(0.4);
    window.selection->ShowSelection(*node);
    Sweep::Rest(0.2);
    sweep.Look();
}

// In the second cycle a button buys what was bought before.
void ShowRetrace(Sweep& sweep) {
    SaveData save = BetweenRuns();
    save.transcend.count = 1;
    // The path needs one real node: treeLevels holds every node of the tree here, so its first
    // entry will do.
    save.transcend.lastPath = {save.treeLevels.front().id};
    sweep.Open("SampleScene", save);
    Sweep::Rest(2);
    sweep.Look();
}

void ShowAscension(Sweep& sweep) {
    sweep.OpenGame();
    PotAscend::Instance->StartAscension();
    // A plain function pointer is wanted, so what is passed here can't capture anything.
    Follow(sweep, 0.8, 20, [] { return !AscensionCeremony::Active(); });
    Sweep::Rest(0.5);
    sweep.Look("banner");
}

void ShowRelicCeremonies(Sweep& sweep) {
    sweep.OpenGame();
    for (const RelicDef& relic : RelicSystem::Instance->Defs()) {
        RelicSystem::Instance->Grant(relic.id, 0);
        Sweep::Rest(1.3);
        sweep.Look(relic.id);
        // Ends this ceremony before the next relic is granted, so that each look shows its own
        // relic.
        RelicCeremony::Instance->CompleteNow();
    }
}

// --- The void ---

bool InVoid() { return TranscendCeremony::Now() == TranscendCeremony::Mode::Void; }
// Can be called only once the ceremony and its stage exist, as after OpenVoid or after the arrival
// in ShowTranscend.
TranscendVoid& Void() { return *TranscendCeremony::Instance->Stage()->Void(); }

// The save comes by value, so both flags are set on a copy and the shared full save stays as it
// is.
void OpenVoid(Sweep& sweep, SaveData save) {
    save.ascensionAwaitingReentry = save.transcend.inVoid = true;
    sweep.Open("SampleScene", save);
    // Plays in small steps and stops as soon as the void is there, after 100 steps at the latest;
    // the rest that follows lets it settle.
    for (int i = 0; i < 100 && !InVoid(); ++i) Sweep::Play(0.1);
    Sweep::Rest(3);
}

void PointInVoid(Vec2 texel) {
    const TranscendStage& stage = *TranscendCeremony::Instance->Stage();
    // Texels count from the top and the mouse from the bottom, so the height is turned over. With
    // 4 pixels to a texel on a screen 1080 high, texel 100,50 becomes 400,880.
    Input::Feed::MoveMouse({texel.x * stage.Px(), float(Screen::Height()) - texel.y * stage.Px()});
    Sweep::Rest(0.1);
}

// What the player reads about everything that can be pointed at, or tapped on a phone.
void ShowVoid(Sweep& sweep) {
    using Board = TranscendBoard;
    OpenVoid(sweep, Sweep::Everything());
    sweep.Look();

    std::vector<VoidKey> keys{{VoidKey::Homeward}, {VoidKey::CycleLine}, {VoidKey::Dust}, {VoidKey::Stars}};
    for (const auto& node : Board::Trunk) keys.push_back({VoidKey::Trunk, node.id});
    for (const auto& branch : Board::Branches) keys.push_back({VoidKey::Branch, branch.id});
    for (const auto& item : VoidPerks::Shop) keys.push_back({VoidKey::Item, item.id});
    for (const auto& door : Board::Doors) keys.push_back({VoidKey::Door, door.id});
    // Stays last, because its question would otherwise stand over the looks at the other keys.
    keys.push_back({VoidKey::Origin});  // asks whether to leave
    const VoidMap& map = Void().Map();
    for (const VoidKey key : keys) {
        const bool door = key.kind == VoidKey::Door;
        // With a mouse, a folded map is pointed at on its left strip for doors and on its right
        // tab for shop items before the thing itself. The place is asked for only afterwards, so
        // it's that of the map as it then stands.
        if (!map.touch && map.Folded() && (door || key.kind == VoidKey::Item)) PointInVoid(door ? map.LeftStrip().Middle() : map.RightTab().Middle());
        // A door's chip is found by its position in the table: the third door gives 2, so its chip
        // is FirstDoorChip + 2. DoorById must therefore point into Board::Doors itself.
        const TexelRect place =
            map.touch && door ? map.layout.ChipPic(VoidTouchLayout::FirstDoorChip + int(Board::DoorById(key.id) - Board::Doors.data()))
                              : Void().PlaceOf(key);
        PointInVoid(place.Middle());
        if (map.touch || key.kind == VoidKey::Origin) Sweep::Press();
        Sweep::Rest(0.3);
        sweep.Look(key.id);
    }
}

// After the first transcend: nearly everything is still closed, and a star is explained.
void ShowFirstVoid(Sweep& sweep) {
    SaveData save = Sweep::Everything();
    // Only the transcend part goes back to its defaults; tree, relics and the rest stay full.
    save.transcend = {};
    save.transcend.count = save.transcend.stars = 1;
    save.transcend.dust = 8.8e3;
    OpenVoid(sweep, save);
    sweep.Look();
}

void ShowPeek(Sweep& sweep) {
    sweep.Open("SampleScene", BetweenRuns());
    Sweep::Rest(1);
    TranscendCeremony::OpenPeek();
    Sweep::Rest(1);
    sweep.Look();
}

// Into the void, and back to the next cycle's tree.
void ShowTranscend(Sweep& sweep) {
    sweep.Open("SampleScene", BetweenRuns());
    Sweep::Rest(1);
    Input::Feed::MoveMouse(Screen::Size() / 2);
    // The button goes down before the hold begins and stays down until the mode is no longer Hold,
    // for 100 short rests at most. Only then is it let go.
    Input::Feed::Button(0, true);
    Sweep::Rest(0.05);
    TranscendCeremony::Instance->BeginHold(&SkillTreeWindow::Instance->GetNode());
    for (int i = 0; i < 100 && TranscendCeremony::Now() == TranscendCeremony::Mode::Hold; ++i) Sweep::Rest(0.05);
    Input::Feed::Button(0, false);
    // The same test that OpenVoid waits on; leaving through the origin below needs the void to be
    // there.
    Follow(sweep, 1, 40, InVoid);
    sweep.Look("arrived");
    Void().OnOriginLeave();
    Follow(sweep, 0.8, 20, [] { return !TranscendCeremony::Active(); });
    sweep.Look("back");
}

// --- The story ---

void ShowPictures(Sweep& sweep) {
    sweep.OpenGame();
    for (int picture = 1; picture <= StoryRecord::Pictures; ++picture) {
        StoryPictureOverlay::View(picture, nullptr, {});
        Sweep::Rest(2);
        sweep.Look(std::to_string(picture));
        // One full press, down and then up, so that the key isn't still held when the next picture
        // opens.
        for (const bool down : {true, false}) {
            Input::Feed::Press(Key::Space, down);
            Sweep::Rest(0.5);
        }
        Sweep::Rest(1);
    }
}

// From the seed at the end of the road to the last fork.
void ShowWayHome(Sweep& sweep) {
    using Phase = HomewardDirector::Phase;
    SaveData save = Sweep::Everything();
    save.transcend.activeDoor = TranscendBoard::HomewardDoor;
    save.transcend.homeward = 1;
    // The seed and the current level are set to the same index, so the run opens right at the
    // seed.
    save.transcend.homewardSeed = save.levelIndex = HomewardDirector::SeedIndex();
    sweep.Open("SampleScene", save);
    sweep.Look("seed");
    for (int i = 0; i < 100 && HomewardDirector::Now() != Phase::Invite; ++i) Sweep::Play(0.2);
    Sweep::Play(5);
    sweep.Look("invitation");
    PotAscend::HoldAction();
    for (double waited = 0; waited < 30 && HomewardDirector::Now() == Phase::Pouch; waited += 2) {
        Sweep::Play(2);
        sweep.Look("pouch");
    }
    // Stops when the way home is over or the ending takes the screen, and after 25 looks at the
    // latest.
    for (double waited = 0; waited < 200 && HomewardDirector::Now() != Phase::Off && !EndingSequence::Playing(); waited += 8) {
        Sweep::Play(8);
        sweep.Look("return");
    }
}

void ShowEnding(Sweep& sweep) {
    sweep.OpenGame();
    EndingSequence::Play(false, {}, {}, false);
    for (int look = 0; look < 7; ++look) {
        Sweep::Rest(2);
        sweep.Look();
    }
}

void ShowCredits(Sweep& sweep) {
    sweep.OpenGame();
    EndingSequence::Play(false, {}, {}, false);
    for (int look = 0; look < 6; ++look) {
        // The looks fall at 14, 20, 26, 32, 38 and 44, so they begin where the last of
        // ShowEnding's seven looks, at 14, leaves off.
        Sweep::Rest(look == 0 ? 14 : 6);
        sweep.Look();
    }
}

} // namespace

// Look::Under matches these node names, and a match holds for everything beneath the node too. A
// name that ends in a dot matches by its beginning, so "card." takes in "card.x", while "Popup"
// must be the whole name. Entries that stop early leave the remaining fields at their defaults.
std::vector<SweepView> SweepViews::OfScenes() {
    using enum SweepView::Where;
    return {
        {"tree", ShowTree, {"NodeDialog"}, {}, Everywhere, {"NodeDialog", "GlossaryPanel"}},
        {"treelocked", ShowLockedNode, {"NodeDialog"}, {}, Everywhere, {"NodeDialog", "GlossaryPanel"}},
        {"retrace", ShowRetrace},
        {"ascension", ShowAscension, {"Banner"}},  // over the tree
        {"relicceremony", ShowRelicCeremonies},
        {"void", ShowVoid, {"Popup", "VoidConfirm", "Glossary"}, {}, Everywhere, {"Popup", "Glossary", "VoidConfirm", "card.", "shop."}},
        {"firstvoid", ShowFirstVoid, {"StarGuide"}},
        {"peek", ShowPeek},
        {"transcend", ShowTranscend, {"Popup", "Glossary"}, {}, Everywhere, {"Popup", "Glossary", "NodeDialog", "hud.gain.stars", "Settle."}},
        {"pictures", ShowPictures},
        {"wayhome", ShowWayHome, {}, {}, Everywhere, {"BossTag"}},  // levels pass quickly
        {"ending", ShowEnding},
        {"credits", ShowCredits, {}, {"Credits"}},
    };
}

} // namespace Marrowvane
