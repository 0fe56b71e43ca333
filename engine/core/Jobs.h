#pragma once
// Work on several processors.

#include <atomic>
#include <functional>
#include <memory>

namespace Engine::Jobs {

// Runs the work for ranges [from, to) of at most `batch` items and returns when all is done. The caller works too, so it
// may be used inside a task. The same items give the same result on any number of processors.
void For(int items, int batch, const std::function<void(int from, int to)>& work);

// Work that goes on beside the game. It co-owns its data and may outlive whoever asked.
struct Task {
    std::atomic<bool> finished{false};  // set after all the work's writes
    std::atomic<bool> failed{false};
};
std::shared_ptr<const Task> Run(std::function<void()> work);
// Waits for every task; called at the end of the program.
void FinishAll();

// 0: everything runs on the caller's thread, tasks at once. Tests compare both.
void SetThreads(int threads);

} // namespace Engine::Jobs
