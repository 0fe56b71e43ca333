#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Marrowvane {

// Something that happened in play.
struct PlayLogEvent {
    std::string key;
    int run = 0;       // 0: between runs
    double at = 0;     // seconds of the whole log
    float runAt = -1;  // active seconds of the run
    float value = 0;
    void Fields(auto& f) { f("key", key), f("run", run), f("at", at), f("runAt", runAt), f("value", value); }
};

// One run and the shopping after it, or what was played of it from one start of the game to the next. Times are seconds of real time, shares 0 to 1.
struct PlayLogRun {
    int runNo = 0, cycle = 0;
    std::string startedAt;
    double startPlaySeconds = 0, durationSeconds = 0, activeSeconds = 0;
    int startLevel = 0, reachedLevel = 0, kills = 0;
    std::int64_t jamEarned = 0, wallJam = 0;
    std::vector<std::string> boons;
    double goldEarned = 0, goldPeak = 0;
    int cutleryPeak = 0;
    double avgCutlery = 0, samples = 0, airborneShare = 0, cursorActiveShare = 0;
    int manualHops = 0, autoHops = 0, minionHops = 0, chainHops = 0;
    double manualShare = 0;
    std::int64_t jamAtEnd = 0, jamSpentAfter = 0;
    int nodesBoughtAfter = 0;
    std::vector<std::string> nodesAfter;
    double shopSeconds = 0;
    std::vector<int> killLevels;
    std::vector<float> killSeconds;
    int ascendLevel = -1;
    float ascendHpLeft = -1, ascendSecondsOnLevel = -1;
    int honeySpawned = 0, honeyCaught = 0, flipSummoned = 0, flipHits = 0, crepeOpened = 0, crepeEntered = 0, riftOpened = 0,
        riftClicked = 0, forkPlunged = 0, grabSlams = 0, magnetPlaced = 0, tailHops = 0;
    double touchShare = 0, twoFingerShare = 0;
    float mmPerUnit = 0;
    std::string touchTune;
    int fingerHops = 0, standCursorHops = 0, driftCursorHops = 0, shopBuys = 0, autoShopBuys = 0, treeBuys = 0, autoTreeBuys = 0;
    std::vector<std::string> nodesViewedAfter;
    bool ended = false;

    void Fields(auto& f) {
        f("runNo", runNo), f("cycle", cycle), f("startedAt", startedAt), f("startPlaySeconds", startPlaySeconds);
        f("durationSeconds", durationSeconds), f("activeSeconds", activeSeconds), f("startLevel", startLevel), f("reachedLevel", reachedLevel);
        f("kills", kills), f("jamEarned", jamEarned), f("wallJam", wallJam), f("boons", boons), f("goldEarned", goldEarned);
        f("goldPeak", goldPeak), f("cutleryPeak", cutleryPeak), f("avgCutlery", avgCutlery), f("samples", samples);
        f("airborneShare", airborneShare), f("cursorActiveShare", cursorActiveShare), f("manualHops", manualHops), f("autoHops", autoHops);
        f("minionHops", minionHops), f("chainHops", chainHops), f("manualShare", manualShare), f("jamAtEnd", jamAtEnd);
        f("jamSpentAfter", jamSpentAfter), f("nodesBoughtAfter", nodesBoughtAfter), f("nodesAfter", nodesAfter), f("shopSeconds", shopSeconds);
        f("killLevels", killLevels), f("killSeconds", killSeconds), f("ascendLevel", ascendLevel), f("ascendHpLeft", ascendHpLeft);
        f("ascendSecondsOnLevel", ascendSecondsOnLevel), f("honeySpawned", honeySpawned), f("honeyCaught", honeyCaught);
        f("flipSummoned", flipSummoned), f("flipHits", flipHits), f("crepeOpened", crepeOpened), f("crepeEntered", crepeEntered);
        f("riftOpened", riftOpened), f("riftClicked", riftClicked), f("forkPlunged", forkPlunged), f("grabSlams", grabSlams);
        f("magnetPlaced", magnetPlaced), f("tailHops", tailHops), f("touchShare", touchShare), f("twoFingerShare", twoFingerShare);
        f("mmPerUnit", mmPerUnit), f("touchTune", touchTune), f("fingerHops", fingerHops), f("standCursorHops", standCursorHops);
        f("driftCursorHops", driftCursorHops), f("shopBuys", shopBuys), f("autoShopBuys", autoShopBuys), f("treeBuys", treeBuys);
        f("autoTreeBuys", autoTreeBuys), f("nodesViewedAfter", nodesViewedAfter), f("ended", ended);
    }
};

// The play statistics of one slot. They never leave this computer, and no rule reads them.
struct PlayLogData {
    static constexpr int CurrentVersion = 2;

    int version = CurrentVersion;
    std::string lineageId;  // of the game that it tells of. Older logs have none: they belong to the game in their slot
    std::string startedAt, lastSavedAt, gameVersion, device, audio;
    int sessions = 0;
    double totalPlaySeconds = 0, totalPausedSeconds = 0;
    std::vector<PlayLogRun> runs;
    std::vector<PlayLogEvent> events;

    void Fields(auto& f) {
        f("version", version), f("lineageId", lineageId), f("startedAt", startedAt), f("lastSavedAt", lastSavedAt), f("gameVersion", gameVersion), f("device", device);
        f("audio", audio), f("sessions", sessions), f("totalPlaySeconds", totalPlaySeconds), f("totalPausedSeconds", totalPausedSeconds);
        f("runs", runs), f("events", events);
    }
};

struct PlayLogFile {
    static std::optional<PlayLogData> Read(const std::string& path, std::string& error);
    // A file that can't be read is moved aside, and a new log begins.
    static PlayLogData Load(const std::string& path);
    static bool Save(const std::string& path, const PlayLogData& log);
    static void PutAside(const std::string& path);
};

} // namespace Marrowvane
