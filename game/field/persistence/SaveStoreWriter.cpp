// The writer in the background, the copies in memory, and the store's health.

#include "engine/core/Frame.h"
#include "engine/core/Preferences.h"
#include "engine/core/Scene.h"
#include "engine/core/WriteBehind.h"
#include "persistence/SaveStoreParts.h"

#include <mutex>

namespace Marrowvane {

using namespace Saving;

namespace {

// What became of a text that was written beside the game.
struct Result {
    std::string key, text, error;
    bool hasMirror = false, mirrored = false;  // else the main thread writes the mirror, or there is none
};
std::mutex gate;  // guards the list
std::vector<Result> finished;

WriteBehind& Writer() {
    static WriteBehind& writer = *new WriteBehind;
    return writer;
}

void Finish(Result result) {
    std::lock_guard lock(gate);
    finished.push_back(std::move(result));
}

void NoteFailure(const std::string& key, const std::string& error) {
    static std::int64_t loggedAt = 0;
    constexpr std::int64_t LogEveryMs = 60000;
    const bool wasFailing = std::exchange(state.lastWriteFailed, true);
    const std::int64_t now = Time::Milliseconds();
    ++state.failuresSinceLog;
    if (!wasFailing || now - loggedAt >= LogEveryMs) {
        const std::string since = wasFailing ? fmt::format("(앞 기록 뒤 {}번)", state.failuresSinceLog) : "";
        Log::Error("[SaveStore] {} 쓰기 실패{}: {}", key, since, error);
        loggedAt = now;
        state.failuresSinceLog = 0;
    }
    if (!wasFailing) SaveStore::WriteHealthChanged(true);
}

void NoteSuccess(const std::string& key) {
    // While a copy waits in memory, the store isn't well again.
    if (!state.lastWriteFailed || !state.memoryCopies.empty()) return;
    state.lastWriteFailed = false;
    state.failuresSinceLog = 0;
    Log::Info("[SaveStore] {} — 다시 파일에 쓴다(실패 뒤 첫 성공)", key);
    SaveStore::WriteHealthChanged(false);
}

// Only while nothing is on its way: an older text must never follow a newer one.
void RetryMemoryCopies() {
    if (!Writer().Idle()) return;
    Pump();
    const auto copies = state.memoryCopies;
    for (const auto& [key, text] : copies) SaveStore::Queue(key, text);
}

void EveryFrame() {
    Pump();
    const double now = Time::Real();
    if (state.memoryCopies.empty()) state.triedAt = now;
    if (now - state.triedAt < WriteBehind::RetrySeconds) return;
    state.triedAt = now;
    RetryMemoryCopies();
}

void AtTheEnd() {
    SaveStore::Drain();
    RetryMemoryCopies();
    SaveStore::Drain();
}

} // namespace

void SaveStore::Boot() {
    Frame::Drawn.Add(EveryFrame);
    Application::OnPaused.Add([](bool) { RetryMemoryCopies(); });  // a phone may end what it put away
    Application::OnQuitting.Add(AtTheEnd);
}

// A text that neither the file nor a mirror took stays in memory, serves its key and is written again later.
void Saving::Settle(const std::string& key, std::string_view text, bool fileHasIt, bool mirrorHasIt, const std::string& error) {
    if (fileHasIt) Written(key);
    if (fileHasIt || mirrorHasIt) {
        state.served[key] = fileHasIt ? Source::File : Source::Mirror;
        if (state.memoryCopies.erase(key)) Log::Info("[SaveStore] {} — 파일에 닿아 메모리 사본을 놓는다", key);
        NoteSuccess(key);
    } else {
        state.served[key] = Source::Mirror;
        state.memoryCopies[key] = text;
        NoteFailure(key, error);
    }
}

void SaveStore::Queue(const std::string& key, std::string text) {
    // The rules for places that hold more than an older text belong to the main thread.
    if (state.unreadable.contains(key) || state.losers.contains(key)) {
        Set(key, text);
        return;
    }
    const MirrorPlace mirror = MirrorOn() && MirrorInFiles() ? MirrorFiles(key) : MirrorPlace{};
    Writer().Put(key, [key, path = PathFor(key), mirror, text = std::move(text)] {
        Result result{key, text, WriteAtomic(path, text).error};
        result.hasMirror = !mirror.text.empty();
        result.mirrored = result.hasMirror && WriteMirror(mirror, key, text, result.error.empty());
        Finish(std::move(result));
    });
}

void Saving::Pump() {
    std::vector<Result> results;
    {
        std::lock_guard lock(gate);
        results.swap(finished);
    }
    for (const Result& result : results) {
        const bool fileHasIt = result.error.empty();
        if (!fileHasIt && SaveStore::MirrorOn()) Log::Error("[SaveStore] {} 쓰기 실패: {}", result.key, result.error);
        const bool mirrorHasIt = result.hasMirror ? result.mirrored : MirrorPut(result.key, result.text, fileHasIt);
        Settle(result.key, result.text, fileHasIt, mirrorHasIt, result.error);
    }
    if (!results.empty()) Preferences::Flush();
}

void SaveStore::Drain() {
    constexpr int SliceMs = 10000;
    for (int waited = SliceMs; !Writer().WaitFor(SliceMs); waited += SliceMs)
        Log::Error("[SaveStore] 다른 스레드의 쓰기가 {}ms째 안 끝났다 — 끝날 때까지 기다린다(디스크 멈춤?)", waited);
    Pump();
}

bool SaveStore::LastWriteFailed() { return state.lastWriteFailed; }
bool SaveStore::InMemoryOnly(const std::string& key) { return state.memoryCopies.contains(key); }

void SaveStore::ResetStatics() {
    Drain();
    state = {};
}

} // namespace Marrowvane
