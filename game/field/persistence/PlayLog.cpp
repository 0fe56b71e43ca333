/*
 * Fills the play log from three sides: static calls from the game, listeners on runs, money,
 * levels and purchases, and a sample about once a second in Update. What happens in a run goes to
 * the record at current; when the run ends, its index passes to shopping, and buys before the next
 * run are credited to it. Hops wait in a static array until FoldHops adds them to the run. Created
 * loads the file, and Start then ties it to the loaded save before a run begins. Changes set
 * dirty, and Update writes the file from time to time.
 */
#include "persistence/PlayLog.h"

#include "engine/core/Files.h"
#include "engine/core/Jobs.h"
#include "engine/core/Scene.h"
#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "engine/sound/Sound.h"
#include "cutlery/CutleryInstance.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "persistence/SaveSlots.h"
#include "persistence/SaveSystem.h"
#include "platform/AudioMute.h"
#include "platform/GameSettings.h"
#include "platform/Platform.h"
#include "platform/TimeDirector.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/EconomyManager.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "run/UpgradeSystem.h"

#include <thread>

namespace Marrowvane {

namespace {

constexpr double SampleInterval = 1, SaveInterval = 15;  // seconds of real time
constexpr float PointerMoved = 3;                        // pixels between two samples
constexpr std::size_t RunsWithKills = 10, MostKills = 2000;  // whose single kills are kept, and how many of each

// Where each count goes.
using Figure = int PlayLogRun::*;
struct FeatureField {
    PlayLog::Feature feature;
    Figure count;
};
using enum PlayLog::Feature;
// Count uses the feature's value as the index of its row, so the rows must keep the enum's order.
constexpr FeatureField FeatureFields[] = {
    {HoneySpawned, &PlayLogRun::honeySpawned}, {HoneyCaught, &PlayLogRun::honeyCaught}, {FlipSummoned, &PlayLogRun::flipSummoned},
    {FlipHit, &PlayLogRun::flipHits}, {CrepeOpened, &PlayLogRun::crepeOpened}, {CrepeEntered, &PlayLogRun::crepeEntered},
    {RiftOpened, &PlayLogRun::riftOpened}, {RiftClicked, &PlayLogRun::riftClicked}, {ForkPlunged, &PlayLogRun::forkPlunged},
    {GrabSlammed, &PlayLogRun::grabSlams}, {MagnetPlaced, &PlayLogRun::magnetPlaced}, {TailHops, &PlayLogRun::tailHops},
};
static_assert(Enum::InOrder(FeatureFields, &FeatureField::feature), "a feature without its row, or in another's place");

struct HopField {
    HopSource source;
    Figure count;
};
// A source's value is also its place in hops; the finger hops take the one place after the last
// source.
constexpr HopField HopFields[] = {
    {HopSource::Manual, &PlayLogRun::manualHops}, {HopSource::Auto, &PlayLogRun::autoHops}, {HopSource::Minion, &PlayLogRun::minionHops},
    {HopSource::Chain, &PlayLogRun::chainHops}, {HopSource::CursorStand, &PlayLogRun::standCursorHops},
    {HopSource::CursorDrift, &PlayLogRun::driftCursorHops},
};
static_assert(Enum::InOrder(HopFields, &HopField::source), "a source without its row, or in another's place");

std::string TimeOfDay() { return Time::FormatTicks(Time::LocalTicks(), "yyyy-MM-dd HH:mm:ss"); }

std::string DeviceLine() {
    return fmt::format("{} {}x{} dpi {}", Device::Profile().model, Screen::Width(), Screen::Height(), RoundToInt(Screen::Density()));
}
std::string AudioLine() {
    const Listener::Output output = Listener::Facts();
    return fmt::format("master {:.2f} music {:.2f} sfx {:.2f} asmr {:d} muted {:d} route {:d} speaker {} rate {} dsp {}", GameSettings::MasterVolume(),
                       GameSettings::MusicVolume(), GameSettings::SfxVolume(), GameSettings::AsmrMode(), GameSettings::Muted(), AudioMute::RouteHeld(),
                       output.speakers, output.rate, output.buffer);
}

std::int64_t Jam() { return AscensionSystem::Instance ? AscensionSystem::Instance->Jam() : 0; }
double Gold() { return EconomyManager::Instance ? EconomyManager::Instance->Gold() : 0; }

// Means over all samples: this one joins `samples` earlier ones.
void Join(double& mean, double samples, double value) { mean = (samples * mean + value) / (samples + 1); }

} // namespace

// --- What the game tells ---

void PlayLog::CountHop(std::size_t counter) {
    if (Instance) ++hops[counter];
}

void PlayLog::Count(Feature feature) {
    if (!Instance || !Instance->Current()) return;
    ++(Instance->Current()->*FeatureFields[std::size_t(feature)].count);
    Instance->dirty = true;
}

void PlayLog::RecordEvent(std::string_view key, float value) {
    if (!Instance || key.empty()) return;
    const PlayLogRun* run = Instance->Current();
    // Between runs an event gets run 0 and -1 seconds, which no real run has: run numbers start at
    // 1.
    Instance->data.events.push_back({std::string(key), run ? run->runNo : 0, Instance->data.totalPlaySeconds, run ? float(run->activeSeconds) : -1, value});
    Instance->dirty = true;
}

void PlayLog::RecordNextFrame(std::string_view key) {
    if (!Instance) return;
    Instance->frameKey = key;
    Instance->frameAsked = Time::Frame();
}

void PlayLog::RecordNodeView(std::string_view id) {
    // Views count only between runs, and each node once for the run that ended last.
    if (!Instance || Instance->Current() || !Instance->Shopping() || id.empty()) return;
    std::vector<std::string>& viewed = Instance->Shopping()->nodesViewedAfter;
    if (std::find(viewed.begin(), viewed.end(), id) != viewed.end()) return;
    viewed.emplace_back(id);
    Instance->dirty = true;
}

void PlayLog::RecordBoon(std::string_view id) {
    if (!Instance || !Instance->Current() || id.empty()) return;
    Instance->Current()->boons.emplace_back(id);
    Instance->dirty = true;
}

// --- The log's life ---

std::string PlayLog::FilePath() { return SaveSlots::PlayLogPath(); }

void PlayLog::Created() {
    Instance = this;
    data = PlayLogFile::Load(FilePath());
    Open();
}

void PlayLog::Open() {
    ++data.sessions;
    data.gameVersion = Application::Version();
    if (Platform::IsMobile()) {
        data.device = DeviceLine();
        data.audio = AudioLine();
    }
    if (data.startedAt.empty()) data.startedAt = TimeOfDay();
    dirty = true;
}

// The save is loaded by now, and tells whose log this is to be: the slot may have had another game before.
void PlayLog::FollowGame() {
    const SaveSystem* save = SaveSystem::Instance;
    if (!save || save->ReadOnly()) return;
    const std::string& game = save->LineageId();
    const bool found = Files::Exists(FilePath());
    // A log that names no game yet is taken as this one's; one that names another is archived
    // before this game's own is looked for.
    if (!found || (!data.lineageId.empty() && data.lineageId != game)) {
        if (found) SaveSlots::ArchivePlayLog(FilePath());
        const bool takenUp = !SaveSystem::LoadedFresh() && SaveSlots::TakeUpPlayLog(game);
        // If a file was archived or taken up, what Created loaded is out of date and is read
        // again. With neither, the empty log opened in Created stands.
        if (found || takenUp) {
            data = PlayLogFile::Load(FilePath());
            Open();
        }
    }
    data.lineageId = game;
}

void PlayLog::Start() {
    // This may replace the whole log, so it comes before BeginPlay, which keeps indexes into its
    // runs.
    FollowGame();
    Listen();
    BeginPlay();
    lastPointer = PointerSource::ScreenPosition();
    sampleAt = saveAt = Time::Real();
}

void PlayLog::Listen() {
    AscensionSystem::OnRunReset.Add(this, &PlayLog::OnRunReset);
    AscensionSystem::OnEnterGame.Add(this, &PlayLog::OnEnterGame);
    if (AscensionSystem::Instance) AscensionSystem::Instance->OnPointsChanged.Add(this, &PlayLog::OnJamChanged);
    if (EconomyManager::Instance) EconomyManager::Instance->OnGoldChanged.Add(this, &PlayLog::OnGoldChanged);
    if (LevelController::Instance) LevelController::Instance->OnLevelKilled.Add(this, &PlayLog::OnLevelKilled);
    if (SkillTreeSystem::Instance) SkillTreeSystem::Instance->OnTreeChanged.Add(this, &PlayLog::OnTreeChanged);
    // Elsewhere than on mobile, single buys are not counted; nodes bought between runs are still
    // listed by OnTreeChanged.
    if (!Platform::IsMobile()) return;
    if (UpgradeSystem::Instance) UpgradeSystem::Instance->OnUpgradesChanged.Add(this, &PlayLog::OnUpgradesChanged);
    SkillTreeSystem::Purchased.Add(this, &PlayLog::OnNodePurchased);
}

// In the middle of a run, or between two.
void PlayLog::BeginPlay() {
    lastJam = Jam();
    lastGold = Gold();
    upgradeLevels = UpgradeLevels();
    SnapshotTree();
    // A save left between two runs goes on with the last run of the log; with no runs, 0 - 1 gives
    // None.
    if (AscensionSystem::Instance && !AscensionSystem::Instance->AwaitingReentry()) BeginRun();
    else shopping = int(data.runs.size()) - 1;
}

void PlayLog::BeginRun() {
    PlayLogRun run;
    run.runNo = AscensionSystem::Instance ? AddSat(AscensionSystem::Instance->TotalAscensions(), 1) : 1;
    run.cycle = TranscendSystem::Count();
    run.startedAt = TimeOfDay();
    run.startPlaySeconds = data.totalPlaySeconds;
    run.startLevel = run.reachedLevel = LevelController::Instance ? LevelController::Instance->LevelIndex() : 0;
    lastJam = Jam();
    lastGold = Gold();
    hops.fill(0);
    // Taken before the push, when the size is the index that the new run will get. An index stays
    // good when the vector moves its runs; a pointer would not.
    current = int(data.runs.size());
    data.runs.push_back(std::move(run));
    TrimKills();
    dirty = true;
}

// Days behind the table's end bring hundreds of thousands.
void PlayLog::TrimKills() {
    for (std::size_t i = 0; i < data.runs.size(); ++i) {
        // With 12 runs, those at 0 and 1 keep no single kills and those at 2 to 11 up to 2000
        // each.
        const std::size_t most = i + RunsWithKills < data.runs.size() ? 0 : MostKills;
        const auto keepLatest = [most](auto& list) {
            if (list.size() > most) list.erase(list.begin(), list.end() - std::ptrdiff_t(most));
        };
        keepLatest(data.runs[i].killLevels);
        keepLatest(data.runs[i].killSeconds);
    }
}

void PlayLog::Update() {
    const double dt = TimeDirector::PlayedSeconds(), now = Time::Real();
    const bool paused = TimeDirector::IsPaused();
    // Paused time counts in this total and in the run's duration, but not in activeSeconds, by
    // which kills are timed.
    data.totalPlaySeconds += dt;
    if (paused) data.totalPausedSeconds += dt;
    if (PlayLogRun* run = Current()) {
        run->durationSeconds += dt;
        if (!paused) run->activeSeconds += dt;
    } else if (PlayLogRun* last = Shopping(); last && last->ended) {
        // BeginPlay may have picked up a run that never ended, as when the game closed in the
        // middle of it; that one gets no shop time.
        last->shopSeconds += dt;
    }
    // Asked in frame 100, this waits for 101, whose delta is the length of frame 100. The exchange
    // empties the key, so it is recorded once.
    if (!frameKey.empty() && frameAsked < Time::Frame()) RecordEvent(std::exchange(frameKey, {}), Time::RealDelta() * 1000);

    if (now - sampleAt >= SampleInterval) {
        sampleAt = now;
        const Vec2 pointer = PointerSource::ScreenPosition();
        // The last position moves on even when no sample is taken, so a sample after a pause does
        // not count all the travel during it.
        const bool moved = (pointer - std::exchange(lastPointer, pointer)).SqrLength() >= PointerMoved * PointerMoved;
        if (Current() && !paused) TakeSample(moved);
    }
    // While an earlier write is still running, SaveBeside returns at once, and this asks again
    // each frame until it is done.
    if (dirty && now - saveAt >= SaveInterval) SaveBeside();
}

// Hops between runs belong to none.
void PlayLog::FoldHops() {
    if (PlayLogRun* run = Current()) {
        const auto add = [&](Figure to, std::size_t counter) { run->*to = AddSat(run->*to, hops[counter]); };
        for (const HopField& field : HopFields) add(field.count, std::size_t(field.source));
        add(&PlayLogRun::fingerHops, FingerHops);
    }
    // Emptied whether or not there was a run: what was added must not be added twice.
    hops.fill(0);
}

void PlayLog::TakeSample(bool pointerMoved) {
    FoldHops();
    // Update calls this only during a run, so there is one to refer to.
    PlayLogRun& run = *Current();
    const auto& pieces = CutleryInstance::Active;
    const auto flying = std::count_if(pieces.begin(), pieces.end(), [](const CutleryInstance* piece) { return !piece->IsGrounded(); });
    const Camera* camera = Camera::Main();
    const bool overField = camera && PlayfieldBounds::PlayfieldRect.Contains(camera->ScreenToWorld(lastPointer));
    // All means are joined before samples is raised, since it is the weight of the old mean: 0.5
    // over 3 samples, joined by 1, gives (1.5 + 1) / 4 = 0.625.
    Join(run.airborneShare, run.samples, pieces.empty() ? 0 : double(flying) / double(pieces.size()));
    Join(run.avgCutlery, run.samples, double(pieces.size()));
    Join(run.cursorActiveShare, run.samples, pointerMoved && overField);
    if (TouchBrushes::Active()) {
        Join(run.touchShare, run.samples, TouchBrushes::LiveBrushCount() > 0);
        Join(run.twoFingerShare, run.samples, TouchBrushes::LiveBrushCount() >= 2);
        run.mmPerUnit = TouchBrushes::MmPerUnit();
        run.touchTune = TouchBrushes::Tune.Summary();
    }
    ++run.samples;
    run.cutleryPeak = std::max(run.cutleryPeak, int(pieces.size()));
    dirty = true;
}

void PlayLog::Freshen() {
    FoldHops();
    if (PlayLogRun* run = Current()) run->manualShare = ManualShare(*run);
    data.lastSavedAt = TimeOfDay();
    if (Platform::IsMobile()) data.audio = AudioLine();
    dirty = false;
    saveAt = Time::Real();  // a disk that failed gets the same time to recover
}

// Waits for a write begun by SaveBeside, or its older copy could land on top of this one. The
// write then happens on the calling thread, as it must when the game is about to pause or quit; if
// it fails, dirty stays set.
void PlayLog::Save() {
    while (writing && !writing->finished) std::this_thread::yield();
    Freshen();
    dirty = !PlayLogFile::Save(FilePath(), data);
}

// After a thousand runs a write takes longer than a frame. One that fails is made up for by the next.
void PlayLog::SaveBeside() {
    if (writing && !writing->finished) return;
    Freshen();
    // The job gets its own copy of the log, because the game goes on changing data while it is
    // written.
    writing = Jobs::Run([path = FilePath(), log = data] { PlayLogFile::Save(path, log); });
}

void PlayLog::StartOver() {
    // Written first, so the file that is put aside holds everything up to now.
    Save();
    PlayLogFile::PutAside(FilePath());
    // The lineage is kept, so the new log still belongs to this game. The indexes must be reset
    // with it, as they point into runs that are gone.
    data = {.lineageId = data.lineageId};
    current = shopping = None;
    Open();
    BeginPlay();
    Save();
}

void PlayLog::ResetStatics() {
    AutoPurchasing = false;
    hops.fill(0);
}

// --- What happens in a run ---

// The wall's jam is paid, and nothing is reset yet.
void PlayLog::OnRunReset() {
    if (!Current()) return;
    // Must come before current is given up below: without a run, the waiting hops would be
    // dropped.
    FoldHops();
    PlayLogRun& run = *Current();
    run.ended = true;
    run.jamAtEnd = Jam();
    run.wallJam = AscensionSystem::Instance ? AscensionSystem::Instance->LastWallJam() : 0;
    run.manualShare = ManualShare(run);
    if (const LevelController* level = LevelController::Instance; level && !level->InPreview()) {
        run.ascendLevel = level->LevelIndex();
        run.ascendHpLeft = float(level->HpFraction());
    }
    // With 300 active seconds and the last kill at 280 this gives 20; without a kill, the whole
    // run. TrimKills drops from the front, so the back is still the latest kill.
    run.ascendSecondsOnLevel = float(run.activeSeconds) - (run.killSeconds.empty() ? 0 : run.killSeconds.back());
    shopping = std::exchange(current, None);
    SnapshotTree();
    SaveBeside();
}

void PlayLog::OnEnterGame() {
    // Ended with 500 and entering with 120 gives 380 spent.
    if (PlayLogRun* run = Shopping(); run && AscensionSystem::Instance) run->jamSpentAfter = AddSat(run->jamAtEnd, -Jam());
    BeginRun();
}

void PlayLog::OnJamChanged() {
    const std::int64_t jam = Jam();
    // Only rises are earned, but lastJam follows every change: from 100 to 40 to 70 earns 30.
    if (PlayLogRun* run = Current(); run && jam > lastJam) run->jamEarned = AddSat(run->jamEarned, jam - lastJam);
    lastJam = jam;
}

void PlayLog::OnGoldChanged(double gold) {
    // Marks the frame for IsShopBuy, which wants gold spent and levels raised in the same one.
    // Equal gold counts too: a price of 1 is lost in a double of 1e17. Gold that is being restored
    // is no purchase.
    if (gold <= lastGold && !EconomyManager::Instance->Restoring()) spendFrame = Time::Frame();
    if (PlayLogRun* run = Current()) {
        run->goldEarned = Finite(run->goldEarned + std::max(0.0, gold - lastGold));
        run->goldPeak = std::max(run->goldPeak, gold);
    }
    lastGold = gold;
}

void PlayLog::OnLevelKilled() {
    const LevelController* level = LevelController::Instance;
    PlayLogRun* run = Current();
    if (!run || !level || level->InPreview()) return;
    ++run->kills;
    run->reachedLevel = std::max(run->reachedLevel, level->LevelIndex());
    run->killLevels.push_back(level->LevelIndex());
    run->killSeconds.push_back(float(run->activeSeconds));
    // Trimmed only at twice the limit: the list falls from 4001 to 2000, and the next 2000 kills
    // need no trimming. Both lists grow and shrink together, so equal indexes stay the same kill.
    if (run->killSeconds.size() > 2 * MostKills) TrimKills();
}

// --- What is bought ---

void PlayLog::SnapshotTree() {
    treeLevels.clear();
    if (SkillTreeSystem* tree = SkillTreeSystem::Instance)
        for (const TreeNodeDef* node : tree->Nodes()) treeLevels.push_back(tree->GetLevel(*node));
}

void PlayLog::OnTreeChanged() {
    // The old levels are moved out before the snapshot refills the vector; the two are then
    // compared node by node.
    const std::vector<int> before = std::move(treeLevels);
    SnapshotTree();
    PlayLogRun* run = Shopping();
    if (!run) return;
    const auto& nodes = SkillTreeSystem::Instance->Nodes();
    // A node that went from 1 to 3 is listed twice, as its id with :2 and with :3.
    for (std::size_t i = 0; i < treeLevels.size(); ++i)
        for (int rank = i < before.size() ? before[i] : 0; rank < treeLevels[i]; ++rank) {
            run->nodesAfter.push_back(nodes[i]->id + ":" + std::to_string(rank + 1));
            ++run->nodesBoughtAfter;
            dirty = true;
        }
}

std::int64_t PlayLog::UpgradeLevels() const {
    const UpgradeSystem* upgrades = UpgradeSystem::Instance;
    std::int64_t sum = 0;
    if (upgrades && upgrades->Table())
        for (const CutleryDef& def : upgrades->Table()->tiers)
            for (int track = 0; track < UpgradeSystem::TrackCount; ++track) sum += upgrades->GetLevel(UpgradeSystem::Track(track), &def);
    return sum;
}

void PlayLog::OnUpgradesChanged() {
    // Exchanged before any return, so the baseline also follows a reset: 40 to 0 is no buy, and
    // the next 0 to 1 is one. A jump of 10 levels in one change counts as a single buy.
    const std::int64_t before = std::exchange(upgradeLevels, UpgradeLevels());
    PlayLogRun* run = Current();
    if (!run || !IsShopBuy(before, upgradeLevels, spendFrame, Time::Frame())) return;
    ++run->shopBuys;
    if (AutoPurchasing) ++run->autoShopBuys;
    dirty = true;
}

void PlayLog::OnNodePurchased(const TreeNodeDef&, int) {
    // Unlike the list in OnTreeChanged, this count goes to the run being played if there is one.
    PlayLogRun* run = Current() ? Current() : Shopping();
    if (!run) return;
    ++run->treeBuys;
    if (AutoPurchasing) ++run->autoTreeBuys;
    dirty = true;
}

} // namespace Marrowvane
