/*
 * Runs one visit: it records the run, puts a preview fruit in its place and brings the recorded
 * values back at the end. Begin settles the garden before it records, suspends saving, gathers
 * what the road offers and builds the panel last. The controls change fruit, surface and boss and
 * then call ShowFruit, which makes a fresh preview from the three. End goes the other way: panel,
 * look, field, run, and saving is allowed again only after the run is restored.
 */
#include "devtools/testroom/TestVisit.h"

#include "engine/canvas/Canvas.h"
#include "engine/device/Input.h"
#include "engine/sound/Sound.h"
#include "ascension/ceremony/AscensionCeremony.h"
#include "ascension/tree/SkillTreeWindow.h"
#include "audio/AudioPool.h"
#include "cutlery/CutleryInstance.h"
#include "devtools/testroom/TestRoom.h"
#include "garden/GardenFieldFx.h"
#include "garden/GardenView.h"
#include "kit/UiKit.h"
#include "landing/LandingResolver.h"
#include "landing/LandingSpecials.h"
#include "persistence/SaveSystem.h"
#include "pickups/PickupSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/TranscendSystem.h"
#include "progression/VoidDoors.h"
#include "relics/RelicCeremony.h"
#include "run/AscensionSystem.h"
#include "run/EconomyManager.h"
#include "run/JamMath.h"
#include "run/UpgradeSystem.h"
#include "surfaces/ErosionMask.h"
#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {
namespace {

constexpr double FruitHp = 20000, RefreshSeconds = 0.25;
constexpr float ThrowsPerSecond = 1.5f;  // of each piece

// Skips null and what is already in the list, so the first appearance decides the place of an
// item.
template <class T> void AddNew(std::vector<T*>& list, T* item) {
    if (item && std::ranges::find(list, item) == list.end()) list.push_back(item);
}

// Seeds and whatever else is on its way belong to the run.
void SettleGarden() {
    if (PickupSystem::Instance) PickupSystem::Instance->DiscardSeeds();
    if (GardenView::Instance) GardenView::Instance->ClearTransient();
}

} // namespace

// --- Coming and going ---

void TestVisit::Begin() {
    SettleGarden();
    KeepRun();
    SaveSystem::Suspended = true;
    CollectData();
    voice = room.GetNode().GetOrAdd<SoundSource>();

    const LevelDef* level = LevelController::Instance->CurrentLevel();
    // A run that stands on no level begins with the first entry of the road, or with null when the
    // road gave none.
    fruit = level ? level->fruit : fruits.empty() ? nullptr : fruits[0];
    surface = level ? level->surface : surfaces.empty() ? nullptr : surfaces[0];
    boss = level && level->isBoss;
    ShowFruit();
    if (Canvas* host = UiKit::FindMainCanvas()) {
        // The way out leads through the room, not straight to End, so that the room lets go of its
        // visit as well.
        panel.Open(*host, [this] { room.Exit(); });
        AddControls();
    }
}

void TestVisit::AddControls() {
    AddFruitControls();
    AddCutleryControls();
    AddShadowControls();
    AddGardenControls();
    AddRelicControls();
    AddWoundControls();
    AddTierControls();
    AddErosionControls();
    AddTextureControls();
    AddSoundControls();
    panel.Refresh();
}

void TestVisit::End() {
    panel.Close();
    if (SurfaceRenderer* look = SurfaceRenderer::Instance) look->rindOverride = look->fleshOverride = nullptr;
    SurfaceTier::SetOverride({});
    SurfaceTier::ClearDarkOverride();
    SurfaceTier::SetKnob({1, 1, 1, 1});
    Garden::DebugTimeScale = 1;
    // Must come before RestoreRun: whatever clearing the field still pays out is then overwritten
    // by the loaded totals.
    ClearField();
    RestoreRun();
    if (ErosionMask::Instance) ErosionMask::Instance->Clear();
    SaveSystem::Suspended = false;
}

void TestVisit::ClearField() {
    SettleGarden();
    if (PickupSystem* pickups = PickupSystem::Instance) {
        pickups->DiscardGold();
        pickups->FlushJam();
    }
    if (GardenFieldFx::Instance) GardenFieldFx::Instance->ClearNow();
    if (LandingSpecials::Instance) LandingSpecials::Instance->ClearNow();
    if (RelicCeremony::Instance) RelicCeremony::Instance->CompleteNow();
}

void TestVisit::KeepRun() {
    before.transcend = TranscendSystem::State;
    before.doorGoal = VoidDoors::GoalReached;
    before.doorAnnounce = VoidDoors::AnnouncePending;
    // A system that is absent leaves its snapshot empty, and RestoreRun then passes over it.
    if (RelicSystem::Instance) before.relics = RelicSystem::Instance->Capture();
    if (Garden::Instance) before.garden = Garden::Instance->Capture();
    if (BoonSystem::Instance) before.boons = BoonSystem::Instance->Capture();
    if (CutlerySpawner::Instance) before.cutlery = CutlerySpawner::Instance->Capture();
    if (SkillTreeSystem::Instance) before.tree = SkillTreeSystem::Instance->SavedLevels();
    if (const UpgradeSystem* upgrades = UpgradeSystem::Instance) {
        before.counts = upgrades->SaveCounts();
        before.upgrades = upgrades->SaveUpgrades();
    }
    before.landingGold = LandingResolver::PendingLandingGold;
    before.level = LevelController::Instance->LevelIndex();
    before.bestLevel = LevelController::Instance->BestLevelIndex();
    before.hp = LevelController::Instance->ProgressHp();
    const PickupSystem* pickups = PickupSystem::Instance;
    // Gold still in flight counts as owned, because the pickups on the field are discarded at the
    // end. With 100 owned and 5 flying, 105 is kept. Jam is counted the same way below.
    before.gold = EconomyManager::Instance->Gold() + (pickups ? pickups->GoldInFlight() : 0);
    const AscensionSystem& ascension = *AscensionSystem::Instance;
    before.jam = JamMath::Add(ascension.Jam(), ascension.JamInFlight());
    before.awaiting = ascension.AwaitingReentry();
    before.ascensions = ascension.TotalAscensions();
}

// End can also be reached from the room's Destroyed, when other systems may be gone already, so
// each one is checked again here. The order matters: the tree goes before the upgrades because it
// opens what the shop sells, and the tree window is matched to the recorded state last.
void TestVisit::RestoreRun() {
    TranscendSystem::Import(before.transcend);  // forgets what is pending
    VoidDoors::GoalReached = before.doorGoal;
    VoidDoors::AnnouncePending = before.doorAnnounce;
    if (LevelController* level = LevelController::Instance) {
        level->EndPreview(before.level, before.hp);
        // EndPreview is given no best level, so a changed one needs this full load.
        if (level->BestLevelIndex() != before.bestLevel) level->LoadState(before.level, before.hp, before.bestLevel);  // a run was played here
    }
    if (EconomyManager::Instance) EconomyManager::Instance->LoadGold(before.gold);
    if (AscensionSystem::Instance) AscensionSystem::Instance->LoadState(before.jam, before.awaiting, before.ascensions);
    if (SkillTreeSystem::Instance) SkillTreeSystem::Instance->LoadLevels(before.tree);  // it opens what the shop sells
    if (RelicSystem::Instance && before.relics) RelicSystem::Instance->Restore(*before.relics);
    if (Garden::Instance && before.garden) Garden::Instance->Restore(*before.garden);
    if (UpgradeSystem::Instance) UpgradeSystem::Instance->LoadLevels(before.counts, before.upgrades);
    if (CutlerySpawner::Instance && before.cutlery) CutlerySpawner::Instance->Restore(*before.cutlery);
    if (BoonSystem::Instance && before.boons) BoonSystem::Instance->Restore(*before.boons);
    LandingResolver::PendingLandingGold = before.landingGold;
    // A run that ended here has opened the tree; between two runs it must be open.
    if (SkillTreeWindow* tree = SkillTreeWindow::Instance; tree && tree->Shown() != before.awaiting) before.awaiting ? tree->Open() : tree->Close();
}

void TestVisit::CollectData() {
    const LevelTable* road = LevelController::Instance->Table();
    if (!road) return;
    for (const LevelDef& level : road->levels) {
        AddNew(fruits, level.fruit);
        AddNew(surfaces, level.surface);
    }
    // Clips come from the kits of the surfaces gathered above, so this loop has to follow the
    // first. A clip that several kits share is listed once.
    for (const SurfaceDef* def : surfaces)
        if (const LandKit* kit = AudioPool::Instance ? AudioPool::Instance->KitOf(def) : nullptr)
            for (const auto* sounds : {&kit->impacts, &kit->kills})
                for (const LandKit::Sound& sound : *sounds) AddNew(clips, sound.clip.Get());
    // Sorted by name, the order does not hang on the order of the levels.
    std::ranges::sort(clips, {}, [](const Clip* clip) { return clip->name; });
}

void TestVisit::ShowFruit() {
    static LevelDef shown;  // outlives the visit: it may still be torn away then
    // The same object serves each preview, so it is emptied first; otherwise a field not set below
    // could carry over.
    shown = {};
    shown.fruit = fruit;
    shown.surface = surface;
    shown.isBoss = boss;
    shown.maxHp = FruitHp;
    shown.ascensionReward = 0;
    SurfaceRenderer* look = SurfaceRenderer::Instance;
    // Overrides chosen for the fruit before are dropped, so that the new one shows its own rind
    // and flesh.
    if (look) look->rindOverride = look->fleshOverride = nullptr;
    LevelController::Instance->BeginPreview(shown, FruitHp);
    // Mask and wipe are dealt with after BeginPreview, so that nothing the change of fruit sets
    // going stays on the new one.
    if (ErosionMask::Instance) ErosionMask::Instance->Clear();
    if (look) look->CancelWipe();
}

// --- Every frame ---

void TestVisit::ReadKeys() {
    if (!panel.IsOpen()) return;
    if (Input::Down(Key::H)) panel.Show(!panel.Shown());
    // Takes the digit from the main row or the keypad, counting up from the key for zero; both
    // rows of key codes must therefore be consecutive.
    const auto pressed = [](int digit) { return Input::Down(Key(int(Key::Digit0) + digit)) || Input::Down(Key(int(Key::Keypad0) + digit)); };
    for (const SurfaceTierId tier : {SurfaceTierId::A, SurfaceTierId::B, SurfaceTierId::C}) {
        // Tiers count from zero and keys from one: A is 0 and answers to key 1, C is 2 and answers
        // to key 3.
        if (!pressed(int(tier) + 1)) continue;
        SurfaceTier::SetOverride(tier);
        panel.Refresh();
    }
    if (pressed(4)) {
        SurfaceTier::SetDark(!SurfaceTier::Dark());
        panel.Refresh();
    }
}

void TestVisit::Step() {
    const auto& pieces = CutleryInstance::Active;
    // The chance per frame grows with the length of the frame: at 60 frames a second it is 1.5 /
    // 60 = 0.025 for each piece, which comes to 1.5 tries a second on average. The size is read
    // anew each time round, so the index stays in range if a hop changes the list.
    for (std::size_t i = 0; throwing && i < pieces.size(); ++i)
        if (Random::Value() < ThrowsPerSecond * Time::Delta()) pieces[i]->TryHop(HopSource::Manual);
    // PlayAscension took the panel away; it returns in the first frame in which the ceremony is no
    // longer active. The room keeps calling Step during a ceremony, and leaves out only ReadKeys.
    if (offStage && !AscensionCeremony::Active()) {
        offStage = false;
        panel.LeaveStage(false);
    }
    // Also covers a visit that found no canvas: without a panel Shown is false, and hp was never
    // set.
    if (!panel.Shown()) return;
    hp->SetText(HpWords());
    // The hit points above follow every frame, the rest of the panel only every quarter of a
    // second.
    if (Time::Real() < nextRefresh) return;
    nextRefresh = Time::Real() + RefreshSeconds;
    panel.Refresh();
}

} // namespace Marrowvane
