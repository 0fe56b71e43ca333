#pragma once
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <string>

namespace Engine {

// Writes to the disk beside the game, one thing after the other. Of several writes under one name that still wait, only the
// newest is carried out.
class WriteBehind {
public:
    static constexpr double RetrySeconds = 10;  // after which its users ask again for what a disk didn't take

    void Put(const std::string& name, std::function<void()> write);  // returns at once
    bool Idle();
    bool WaitFor(int milliseconds);  // until it is idle; false when that took too long
    void Wait() { while (!WaitFor(1000)) {} }

private:
    void Work();

    std::mutex gate;  // never held while a disk works
    std::condition_variable becameIdle;
    std::map<std::string, std::function<void()>> waiting;
    bool working = false;
};

} // namespace Engine
