// The writer in the background, the copies in memory, and the store's health.

#include "engine/core/Jobs.h"
#include "engine/core/Preferences.h"
#include "engine/core/Scene.h"
#include "game/persistence/SaveStoreParts.h"

#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>

namespace Marrowvane {

using namespace Saving;

namespace {

// A text on its way to the disk. It carries all that the writer needs: the tables belong to the main thread.
struct Job {
    std::string key, path, text;
    MirrorPlace mirror;  // empty: the main thread writes the mirror, or there is none
};
struct Result {
    std::string key, text, error;
    bool hasMirror = false, mirrored = false;
};

std::mutex gate;  // guards all of these, and is never held while a disk works
std::condition_variable becameIdle;
std::map<std::string, Job> queued;  // at most one waits for each key
std::vector<Result> finished;
bool writing = false;

Result WriteOne(Job&& job) {
    Result result{std::move(job.key), std::move(job.text), {}};
    result.error = WriteAtomic(job.path, result.text).error;
    result.hasMirror = !job.mirror.text.empty();
    result.mirrored = result.hasMirror && WriteMirror(job.mirror, result.key, result.text, result.error.empty());
    return result;
}

void WriteLoop() {
    for (;;) {
        Job job;
        {
            std::lock_guard lock(gate);
            if (queued.empty()) {
                writing = false;
                becameIdle.notify_all();
                return;
            }
            job = std::move(queued.begin()->second);
            queued.erase(queued.begin());
        }
        Result result{job.key, job.text, {}};
        try {
            result = WriteOne(std::move(job));
        } catch (const std::exception& error) {
            // The text isn't lost: the main thread hears of it as of any failed write.
            Log::Error("[SaveStore] 쓰기 스레드 예외: {}", error.what());
            result.error = error.what();
        }
        std::lock_guard lock(gate);
        finished.push_back(std::move(result));
    }
}

void RaiseHealth(bool failing) { SaveStore::WriteHealthChanged(failing); }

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
    SaveStore::WriteFailed(key);
    if (!wasFailing) RaiseHealth(true);
}

void NoteSuccess(const std::string& key) {
    // While a copy waits in memory, the store isn't well again.
    if (!state.lastWriteFailed || !state.memoryCopies.empty()) return;
    state.lastWriteFailed = false;
    state.failuresSinceLog = 0;
    Log::Info("[SaveStore] {} — 다시 파일에 쓴다(실패 뒤 첫 성공)", key);
    RaiseHealth(false);
}

} // namespace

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
    // The rules for unreadable files belong to the main thread.
    if (state.unreadable.contains(key)) {
        Set(key, text);
        return;
    }
    static const bool hooked = [] {
        Application::OnQuitting.Add(&SaveStore::Drain);
        return true;
    }();
    (void)hooked;
    Job job{key, PathFor(key), std::move(text), {}};
    if (MirrorOn() && MirrorInFiles()) job.mirror = MirrorFiles(key);
    {
        std::lock_guard lock(gate);
        queued[key] = std::move(job);
        if (std::exchange(writing, true)) return;
    }
    Jobs::Run(WriteLoop);
}

void SaveStore::Pump() {
    std::vector<Result> results;
    {
        std::lock_guard lock(gate);
        results.swap(finished);
    }
    for (const Result& result : results) {
        const bool fileHasIt = result.error.empty();
        if (!fileHasIt && MirrorOn()) Log::Error("[SaveStore] {} 쓰기 실패: {}", result.key, result.error);
        const bool mirrorHasIt = result.hasMirror ? result.mirrored : MirrorPut(result.key, result.text, fileHasIt);
        Settle(result.key, result.text, fileHasIt, mirrorHasIt, result.error);
    }
    if (!results.empty()) Preferences::Flush();
}

void SaveStore::Drain() {
    constexpr int SliceMs = 10000;
    {
        std::unique_lock lock(gate);
        for (int waited = SliceMs; !becameIdle.wait_for(lock, std::chrono::milliseconds(SliceMs), [] { return !writing; }); waited += SliceMs)
            Log::Error("[SaveStore] 다른 스레드의 쓰기가 {}ms째 안 끝났다 — 끝날 때까지 기다린다(디스크 멈춤?)", waited);
    }
    Pump();
}

bool SaveStore::LastWriteFailed() { return state.lastWriteFailed; }
bool SaveStore::HasMemoryCopies() { return !state.memoryCopies.empty(); }
bool SaveStore::InMemoryOnly(const std::string& key) { return state.memoryCopies.contains(key); }

int SaveStore::RetryMemoryCopies(const std::string& skipKey) {
    const auto copies = state.memoryCopies;
    int count = 0;
    for (const auto& [key, text] : copies) {
        if (key == skipKey) continue;
        Queue(key, text);
        ++count;
    }
    return count;
}

void SaveStore::ResetStatics() {
    Drain();
    state = {};
}

} // namespace Marrowvane
