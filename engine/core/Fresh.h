#pragma once

#include <utility>

namespace Engine {

// A static value that is back at its first one whenever the program starts anew, as it does before each test.
class AnyFresh {
public:
    static void ResetAll() {
        for (AnyFresh* each = newest; each; each = each->next) each->Reset();
    }
    AnyFresh(const AnyFresh&) = delete;

protected:
    AnyFresh() : next(std::exchange(newest, this)) {}
    virtual void Reset() = 0;

private:
    static inline AnyFresh* newest = nullptr;
    AnyFresh* next;
};

template <class T> class Fresh final : AnyFresh {
public:
    explicit Fresh(T first = {}) : first(first), now(std::move(first)) {}
    operator const T&() const { return now; }
    const T& operator=(T value) { return now = std::move(value); }
    const T& operator+=(const T& more) { return now += more; }
    const T& operator++() { return ++now; }
    T& Value() { return now; }

private:
    void Reset() override { now = first; }
    const T first;
    T now;
};

} // namespace Engine
