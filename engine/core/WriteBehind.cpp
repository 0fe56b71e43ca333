/*
 * Runs queued writes one at a time on a job. Put files a write under its name and starts Work only
 * when none is running; Work empties the map and then wakes whoever waits.
 */
#include "engine/core/WriteBehind.h"

#include "engine/core/Jobs.h"
#include "engine/core/Log.h"

#include <chrono>
#include <utility>

namespace Engine {

void WriteBehind::Put(const std::string& name, std::function<void()> write) {
    {
        std::lock_guard lock(gate);
        waiting[name] = std::move(write);
        // Work clears this flag under the same lock that finds the map empty, so no write slips
        // between.
        if (std::exchange(working, true)) return;
    }
    Jobs::Run([this] { Work(); });
}

void WriteBehind::Work() {
    for (;;) {
        std::function<void()> write;
        {
            std::lock_guard lock(gate);
            if (waiting.empty()) {
                working = false;
                becameIdle.notify_all();
                return;
            }
            write = std::move(waiting.extract(waiting.begin()).mapped());
        }
        // A throw mustn't leave the loop: working would stay true and Wait would never return.
        try {
            write();
        } catch (const std::exception& error) {
            Log::Exception(error);
        }
    }
}

bool WriteBehind::Idle() {
    std::lock_guard lock(gate);
    return !working;
}

bool WriteBehind::WaitFor(int milliseconds) {
    std::unique_lock lock(gate);
    return becameIdle.wait_for(lock, std::chrono::milliseconds(milliseconds), [this] { return !working; });
}

} // namespace Engine
