#include "engine/core/Routine.h"

#include "engine/core/Lifecycle.h"
#include "engine/core/Time.h"

#include <algorithm>

namespace Engine {
namespace {

// A routine under way, with the one that it waits for, and so on; the innermost of them goes on next.
struct Running {
    std::uint64_t id;
    Component* owner;
    Routine routine;
    Routine::Handle innermost;
    std::int64_t waitsSince = 0;  // the frame
    double due = 0;               // on the clock that it waits for
    bool inCall = false, ended = false;
};
std::vector<Running> all;  // grows and stays in place while any of them runs
std::uint64_t lastId = 0;

void End(std::size_t index) {
    all[index].ended = true;
    if (!all[index].inCall) Routine ending = std::move(all[index].routine);  // runs the destructors of its variables
}

void StartWaiting(Running& running) {
    const Wait& wait = running.innermost.promise().wait;
    running.waitsSince = Time::Frame();
    running.due = (wait.kind == Wait::Kind::GameTime ? Time::Now() : Time::Real()) + wait.seconds;
}

// Lets a routine go on up to its next wait.
void GoOn(std::size_t index) {
    while (!all[index].ended) {
        const Routine::Handle handle = all[index].innermost;
        all[index].inCall = true;
        handle.resume();  // may start and end others
        Running& running = all[index];
        running.inCall = false;

        if (running.ended) return End(index);
        if (const auto inner = std::exchange(handle.promise().inner, {})) {
            running.innermost = inner;
        } else if (!handle.done()) {
            return StartWaiting(running);
        } else if (handle.promise().outer) {
            running.innermost = handle.promise().outer;  // takes over the inner one's error, too
        } else {
            const std::exception_ptr error = handle.promise().error;
            End(index);
            if (error) Lifecycle::Guard([&] { std::rethrow_exception(error); });
        }
    }
}

bool MayGoOn(Running& running) {
    const Wait& wait = running.innermost.promise().wait;
    if (running.waitsSince == Time::Frame()) return false;
    switch (wait.kind) {
    case Wait::Kind::NextFrame: return true;
    case Wait::Kind::GameTime: return Time::Now() >= running.due;
    case Wait::Kind::RealTime: return Time::Real() >= running.due;
    case Wait::Kind::Until: return Time::Real() >= running.due || wait.condition();
    case Wait::Kind::EndOfFrame: return false;
    }
    return false;
}

std::size_t Place(std::uint64_t id) {
    return std::size_t(std::find_if(all.begin(), all.end(), [&](const Running& r) { return r.id == id; }) - all.begin());
}

template <class Ready> void ResumeThose(const Ready& ready) {
    for (std::size_t i = 0; i < all.size(); ++i) {
        if (all[i].ended || all[i].owner->DestroyCalled()) continue;
        bool goesOn = false, failed = true;
        all[i].inCall = true;
        Lifecycle::Guard([&] {
            goesOn = ready(all[i]);  // what it asks may start and end others, and this one, too
            failed = false;
        });
        all[i].inCall = false;
        if (failed || all[i].ended) End(i);
        else if (goesOn) GoOn(i);
    }
    std::erase_if(all, [](const Running& running) { return running.ended; });
}

} // namespace

bool RoutineHandle::Running() const {
    const std::size_t place = Place(id);
    return place < all.size() && !all[place].ended;
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (!node->Active() || DestroyCalled()) {
        Log::Warning("{} can't start a routine: \"{}\" isn't active", TypeName(), node->name);
        return {};
    }
    const Routine::Handle handle = routine.GetHandle();
    if (!handle) return {};
    const RoutineHandle started{++lastId};
    hasRoutines = true;
    all.push_back({started.id, this, std::move(routine), handle});
    GoOn(all.size() - 1);
    return started;
}

void Component::StopRoutine(RoutineHandle handle) {
    if (const std::size_t place = Place(handle.id); place < all.size()) End(place);
}

void Component::StopAllRoutines() {
    if (hasRoutines) Routines::StopAll(*this);
}

void Routines::Resume() { ResumeThose(MayGoOn); }

void Routines::ResumeEndOfFrame() {
    ResumeThose([](Running& running) { return running.innermost.promise().wait.kind == Wait::Kind::EndOfFrame; });
}

void Routines::StopAll(Component& owner) {
    owner.hasRoutines = false;
    for (std::size_t i = 0; i < all.size(); ++i)
        if (all[i].owner == &owner && !all[i].ended) End(i);
}

void Routines::Clear() {
    for (std::size_t i = 0; i < all.size(); ++i) End(i);
    all.clear();
}

} // namespace Engine
