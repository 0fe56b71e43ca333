/*
 * Plays chosen moments of the game with prepared saves on small phone and desktop screens, and
 * measures how much each of them flashes. The words of the selection fill lists of moments, saves
 * and devices, and every combination of these is played by itself from a restarted game. A play
 * writes its save, loads the scene, lets it settle, and only then has FlashMeter watch while
 * scripted events and a simulated hand drive the frames. The selection has to be made before the
 * run, as empty lists play nothing. Results are kept and also handed out one by one as they come.
 */
#include "devtools/flashes/FlashTour.h"

#include "engine/core/Files.h"
#include "engine/core/Frame.h"
#include "engine/core/Jobs.h"
#include "engine/core/Preferences.h"
#include "engine/core/Random.h"
#include "engine/core/Records.h"
#include "engine/core/Scene.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Window.h"
#include "Scenes.h"
#include "devtools/ScriptedMoments.h"
#include "devtools/sweep/Sweep.h"
#include "persistence/SaveData.h"
#include "persistence/SaveSlots.h"
#include "persistence/SaveStore.h"
#include "platform/GameSettings.h"
#include "progression/SkillTreeDef.h"
#include "progression/TranscendBoard.h"
#include "run/CutleryTable.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "run/RunSystems.h"
#include "story/HomewardDirector.h"

#include <charconv>
#include <cstdio>

#include <fmt/format.h>

namespace Marrowvane {
namespace {

// The scene runs this long before the meter starts, so what loading shows doesn't count as part of
// the moment.
constexpr double LoadingSeconds = 1;

// --- Saves, from the first day on ---

// The third run of the first cycle: level 50 was reached, and the cheapest 180 ranks of the tree are bought.
SaveData Early() {
    constexpr int Ranks = 180, MostOfOne = 10;
    SaveData save = Sweep::Everything();
    std::vector<const TreeNodeDef*> nodes;
    for (const TreeNodeDef& node : SkillTreeDef::Shared().nodes)
        if (node.trunk.empty()) nodes.push_back(&node);
    // Sorted by the price of the first rank only; nodes without prices count as 0 and come first,
    // and equal ones keep the order of the tree.
    std::ranges::stable_sort(nodes, {}, [](const TreeNodeDef* node) { return node->costPerRank.empty() ? 0 : node->costPerRank.front(); });
    save.treeLevels.clear();
    int left = Ranks;
    for (const TreeNodeDef* node : nodes) {
        // No node gets more than 10 ranks, so the 180 spread over at least 18 nodes. When none are
        // left this gives 0, and the remaining nodes get no entry.
        const int ranks = std::min({left, node->maxLevel, MostOfOne});
        if (ranks > 0) save.treeLevels.push_back({node->id, ranks});
        left -= ranks;
    }
    save.transcend = {};
    save.relics.clear();
    save.boons.clear();
    save.boonCutlery.clear();
    save.cutleryCounts.clear();
    save.runUpgrades.clear();
    save.gold = 0;
    save.totalAscensions = 2;
    save.levelIndex = 0;
    // Indices start at 0: 49 is level 50.
    save.bestLevelIndex = save.highestLevelIndex = 49;
    save.endingSeen = false;
    return save;
}

// After the seventh transcend: 75 of each tool, and the road just begun.
SaveData Late() {
    SaveData save = Sweep::Everything();
    save.transcend.count = 7;
    for (auto& tier : save.cutleryCounts) tier.level = 75;
    save.levelIndex = 0;
    return save;
}

// Far behind the ending: 100 of each tool hop on a bright fruit that withstands them.
SaveData Beyond() {
    SaveData save = Sweep::Everything();
    for (auto& tier : save.cutleryCounts) tier.level = 100;
    save.levelIndex = save.bestLevelIndex = save.highestLevelIndex = 415;
    return save;
}

// A default save in which nothing is owned. Its tips count as seen because that list is taken from
// the full save.
SaveData New() {
    SaveData save;
    save.version = SaveData::CurrentVersion;
    save.seenTips = Sweep::Everything().seenTips;
    return save;
}

// --- The hand ---

// To and fro over the whole field, as fast as a busy player does it.
void SweepField(double time) {
    if (!Camera::Main()) return;
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    // A triangle wave between 1 and 0 with a period of 1: 0 gives 1, 0.25 gives 0.5, 0.5 gives 0,
    // and 0.75 gives 0.5 again.
    const auto swing = [](double t) { return float(std::abs(2 * (t - std::floor(t)) - 1)); };
    // Across and back 1.3 times a second, but up and down only once in about 3.2 seconds, so the
    // strokes move on over the field.
    const Vec2 at{Lerp(field.Left(), field.Right(), swing(time * 1.3)), Lerp(field.Bottom(), field.Top(), swing(time * 0.31))};
    Input::Feed::MoveMouse(Camera::Main()->WorldToScreen(at));
    // The button is never let go here; Input::Reset before the next play and at the end of Run
    // deals with it.
    Input::Feed::Button(0, true);
}

} // namespace

// --- What is played ---

struct FlashTour::Moment {
    std::string_view name, brings;  // see ScriptedMoments
    double seconds;
    bool sweeping = false;
    void (*arrange)(SaveData& save) = nullptr;
    bool rushing = false;  // one fruit after the other falls, ever faster, whatever the tables make of the save
    bool lasting = false;  // only a blow now and then counts: who has everything would be through at once
};

const std::vector<FlashTour::Moment>& FlashTour::Moments() {
    static const auto betweenRuns = [](SaveData& save) { save.ascensionAwaitingReentry = true; };
    // The list is static because a tour keeps pointers to its entries. Functions in it must not
    // capture anything, since arrange is a plain function pointer.
    static const std::vector<Moment> moments{
        {"play", {}, 5, true},
        {"nextrun", "run", 5, true, betweenRuns},
        {"rush", {}, 5, false, [](SaveData& save) { save.levelIndex = 0; }, true},
        {"ascension", "ascension", 14},
        {"transcend", "transcend", 12, false, betweenRuns},
        {"fromvoid", "way back", 10, false, [](SaveData& save) { save.ascensionAwaitingReentry = save.transcend.inVoid = true; }},
        {"door", "door", 16},
        {"picture1", "picture", 8}, {"picture2", "picture 2", 8}, {"picture3", "planets", 8}, {"picture4", "picture 4", 8},
        {"crepe", "crepe", 14, true, nullptr, false, true},
        {"honey", "honey", 12, true},
        {"boss", "boss", 5, true},
        {"sword", "flip", 8, true},
        {"legend", "legend", 8},
        {"relic", "relic", 6},
        {"wayhome", {}, 22, true, [](SaveData& save) {
            // The seed of the way home and the level index must get the same value, hence the
            // double assignment below.
            save.transcend.activeDoor = TranscendBoard::HomewardDoor;
            save.transcend.homeward = 2;
            save.transcend.homewardSeed = save.levelIndex = HomewardDirector::SeedIndex();
        }},
        {"ending", "ending", 30},
    };
    return moments;
}

// A function instead of a finished save: each play gets its own copy, which the moment may then
// rearrange.
struct FlashTour::Save { std::string_view name; SaveData (*make)(); };
const std::vector<FlashTour::Save>& FlashTour::Saves() {
    static const std::vector<Save> saves{{"new", New}, {"early", Early}, {"late", Late}, {"everything", [] { return Sweep::Everything(); }},
                                         {"beyond", Beyond}};
    return saves;
}

// Returns at the first unknown word; what the words before it chose stays chosen. A moment or save
// named twice is played twice. A number too large for the seed leaves the seed as it was.
std::string FlashTour::Choose(std::string_view selection) {
    for (const std::string_view word : Text::Split(selection, ' ')) {
        if (word.empty() || word == "all") continue;
        const auto moment = std::ranges::find(Moments(), word, &Moment::name);
        const auto save = std::ranges::find(Saves(), word, &Save::name);
        if (moment != Moments().end()) moments.push_back(&*moment);
        else if (save != Saves().end()) saves.push_back(&*save);
        else if (word == "phone" || word == "desktop") phones.push_back(word == "phone");
        else if (word == "off") reduced = false;
        else if (std::ranges::all_of(word, [](char c) { return c >= '0' && c <= '9'; })) std::from_chars(word.data(), word.data() + word.size(), seed);
        else if (word.find('/') != word.npos) pictures = Files::FullPath(std::string(word));
        else return std::string(word);
    }
    // Each list is filled up by itself, so "late" alone means all moments on both devices with
    // that one save. An empty selection gives 19 moments, 5 saves and 2 devices: 190 plays.
    if (moments.empty()) for (const Moment& one : Moments()) moments.push_back(&one);
    if (saves.empty()) for (const Save& one : Saves()) saves.push_back(&one);
    if (phones.empty()) phones = {true, false};
    return {};
}

const std::vector<FlashTour::Finding>& FlashTour::Run() {
    const DeviceProfile before = Device::Profile();
    // Only a window that was opened here is closed at the end; one that the caller had open stays.
    const bool opens = !Window::IsOpen();
    if (opens) Window::Open("", 0, 0, false, true);
    // Has to come before the loops, as its restart would undo what a play has already set up.
    Sweep::Everything();  // starts the game anew for itself
    for (const bool phone : phones)
        for (const Save* save : saves)
            for (const Moment* moment : moments) {
                findings.push_back(Play(*moment, *save, phone));
                if (onFinding) onFinding(findings.back());
            }
    Input::Reset();
    // The former profile goes back before the restart, so that the game starts again on the device
    // it had.
    Device::EditProfile() = before;
    Frame::Restart();
    if (opens) Window::Close();
    return findings;
}

FlashTour::Finding FlashTour::Play(const Moment& moment, const Save& save, bool phone) const {
    // The assignment yields the live profile itself, so the lines below change the device in use
    // and not a copy. All of it must be set before Frame::Restart.
    DeviceProfile& device = Device::EditProfile() = DeviceProfile::Of(phone ? DeviceForm::Phone : DeviceForm::Desktop);
    // At both widths the meter's spacing of samples comes to 1, so it reads every pixel.
    device.width = phone ? 800 : 960;  // small pictures are soon looked through
    device.height = phone ? 360 : 540;
    device.density = phone ? 135 : 96;
    device.modes = {{device.width, device.height, 60}};
    Input::Reset();
    Frame::Restart();
    Preferences::DeleteAll();
    // The same seed before each play makes its chance independent of what was played before it.
    Random::Seed(seed);
    // These must follow DeleteAll, which would otherwise wipe them again.
    Preferences::SetText("settings.language", "en");  // the first start asks for all of this
    GameSettings::SetPhotoNoticeSeen(true);
    GameSettings::SetTierPickerSeen(true);
    GameSettings::SetReduceFlashing(reduced);

    SaveData data = save.make();
    // The moment has the last word on the save, and the result must be in the store before the
    // scene is loaded.
    if (moment.arrange) moment.arrange(data);
    std::string text;
    WriteRecord(text, data);
    SaveStore::Set(SaveSlots::CurrentKey(), text);
    Picture::DrawOnlyCaptures(true);
    Scenes::Load(GameplayScene);
    // Fast strokes and falling fruit get the finer step: 5 seconds of "play" are about 300 frames,
    // 14 seconds of "ascension" about 420.
    const double step = moment.sweeping || moment.rushing ? 1 / 60.0 : 1 / 30.0;  // ceremonies take their time
    const auto withstand = [&](int frame) {
        constexpr int FramesABlow = 80;
        LevelController* level = LevelController::Instance;
        if (!moment.lasting || !level) return;
        // Damage is unlocked just for the fruit and locked again before the frame is stepped. At
        // 60 frames a second that is one blow in 1.33 seconds, so 10 of them in the 14 seconds of
        // "crepe".
        if (frame % FramesABlow == 0) {
            level->damageLocked = false;
            ScriptedMoments::Bring("fruit");
        }
        level->damageLocked = true;
    };
    for (double t = 0; t < LoadingSeconds; t += step) {
        Frame::Step(step);
        // 1 is no multiple of 80, so loading only locks the damage and brings no blow. It follows
        // the step because the controller may not exist before.
        withstand(1);
    }

    const std::string where = fmt::format("{} {} {}", moment.name, save.name, phone ? "phone" : "desktop");
    // Watching starts before the event is brought, so that its very first frame is seen too.
    FlashMeter::Watch();
    if (!moment.brings.empty()) ScriptedMoments::Bring(moment.brings);
    double nextFalls = 0;
    for (int frame = 0; frame < int(moment.seconds / step); ++frame) {
        const double time = frame * step;
        // Counted from 1, as 0 would be a multiple of 80 and bring a blow at once.
        withstand(frame + 1);
        if (moment.sweeping) SweepField(time);
        if (moment.rushing && time >= nextFalls) {
            constexpr double Slowest = 0.4, Fastest = 0.05;  // seconds between two
            ScriptedMoments::Bring("fruit");
            // The pause shrinks evenly with time: 0.4 seconds at first, 0.225 halfway, close to
            // 0.05 at the end. The first fruit falls in the first frame.
            nextFalls = time + Lerp(Slowest, Fastest, time / moment.seconds);
        }
        // The callback refers to the loop's own frame number, so it has to run before the loop
        // goes on to the next frame.
        if (!pictures.empty())
            Picture::Capture([&](int width, int height, std::span<const Color32> pixels) {
                Picture::SavePng(fmt::format("{}/{} {:04}.png", pictures, where, frame), width, height, pixels);
            });
        Frame::Step(step);
    }
    return {where, FlashMeter::Watched()};
}

// --- As a tool ---

int FlashTour::Tell(std::string_view selection) {
    // Lives until Tell returns and so spans all plays, which delete the preferences and write to
    // the current save slot.
    const Files::OwnData data;
    Jobs::SetTasksAtOnce(true);
    FlashTour tour;
    if (const std::string unknown = tour.Choose(selection); !unknown.empty()) {
        fmt::print(stderr, "\"{}\" is no moment, save or device. Moments:", unknown);
        for (const Moment& one : Moments()) fmt::print(stderr, " {}", one.name);
        fmt::print(stderr, "\n");
        return -1;
    }
    if (!tour.pictures.empty()) Files::MakeFolder(tour.pictures);
    int restless = 0;
    tour.onFinding = [&](const Finding& finding) {  // at once: all of it takes long
        const auto& [where, reading] = finding;
        // Six turns are still calm, but a share of exactly a quarter is not. A play from which no
        // picture came counts as restless too.
        restless += !reading.Calm();
        fmt::print("{} {:<28} {:2} turns, {:3.0f} % of the screen with more than {}, at {:.1f} s\n", reading.Calm() ? " " : "!", where, reading.turns,
                   reading.share * 100, FlashMeter::MostTurns, reading.at);
        std::fflush(stdout);
    };
    tour.Run();
    fmt::print("{} of {} flash too much\n", restless, tour.findings.size());
    return restless ? 1 : 0;
}

} // namespace Marrowvane
