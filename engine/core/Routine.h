#pragma once
// Things that take several frames, written as one function.
//
//     Routine Farewell() {
//         co_await Seconds(0.5);
//         co_await Until([&] { return pieces.empty(); });
//         co_await OtherRoutine();
//     }
//
// Routines resume once a frame, after all updates and before late updates. They end with their owner, when its node is
// deactivated, or by their handle. An error ends only that routine and is logged.

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <limits>
#include <type_traits>
#include <utility>

namespace Engine {

struct RoutineHandle {
    std::uint64_t id = 0;
    bool Running() const;
};

// What a routine waits for.
struct Wait {
    enum class Kind { NextFrame, GameTime, RealTime, Until, EndOfFrame } kind = Kind::NextFrame;
    double seconds = 0;                // for Until: the longest wait, in real time
    std::function<bool()> condition{};
};
inline Wait NextFrame() { return {}; }
inline Wait Seconds(double gameSeconds) { return {Wait::Kind::GameTime, gameSeconds}; }
inline Wait RealSeconds(double seconds) { return {Wait::Kind::RealTime, seconds}; }
// GCC 12 destroys a lambda twice that is written inside a co_await. One that captures more than plain values and references
// therefore needs a name: auto loaded = [load] { return load->done; }; co_await Until(loaded);
template <class Condition> Wait Until(Condition&& condition, double atMost = std::numeric_limits<double>::infinity()) {
    static_assert(std::is_lvalue_reference_v<Condition> || std::is_trivially_destructible_v<Condition>, "give this condition a name first");
    return {Wait::Kind::Until, atMost, std::forward<Condition>(condition)};
}
inline Wait EndOfFrame() { return {Wait::Kind::EndOfFrame}; }

class Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    Routine() = default;
    explicit Routine(Handle handle) : handle(handle) {}
    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, {})) {}
    Routine& operator=(Routine&& other) noexcept { std::swap(handle, other.handle); return *this; }
    ~Routine() { if (handle) handle.destroy(); }

    Handle GetHandle() const { return handle; }

private:
    Handle handle;
};

// What the compiler asks of a function that returns a Routine.
struct Routine::promise_type {
    Wait wait;
    Handle inner{}, outer{};  // a routine that this one begins to wait for, and the one that waits for it
    std::exception_ptr error;

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    std::suspend_always await_transform(Wait next) { wait = std::move(next); return {}; }

    struct Inner {
        Routine routine;
        bool await_ready() const noexcept { return !routine.GetHandle(); }
        void await_suspend(Handle outer) const noexcept {
            outer.promise().inner = routine.GetHandle();
            routine.GetHandle().promise().outer = outer;
        }
        void await_resume() const {
            if (routine.GetHandle() && routine.GetHandle().promise().error) std::rethrow_exception(routine.GetHandle().promise().error);
        }
    };
    Inner await_transform(Routine&& routine) { return {std::move(routine)}; }
};

} // namespace Engine
