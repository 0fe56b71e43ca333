#pragma once
#include <algorithm>
#include <memory>
#include <utility>

namespace Engine::Gpu {

// What is filled anew all the time: it grows, and keeps its room.
template <class T> class Pile {
public:
    T* begin() const { return room.get(); }
    T* end() const { return next; }
    std::size_t Size() const { return std::size_t(next - begin()); }
    void Clear() { next = begin(); }
    T& Next() {  // room for one more, which counts once it is taken
        if (next == limit) [[unlikely]] Grow(1);
        return *next;
    }
    void Take() { ++next; }
    T* Take(std::size_t count) {
        if (std::size_t(limit - next) < count) Grow(count);
        return std::exchange(next, next + count);
    }
private:
    [[gnu::noinline]] void Grow(std::size_t by) {
        const std::size_t size = Size(), more = std::max(2 * size, size + by + 256);
        auto larger = std::make_unique<T[]>(more);
        std::copy(begin(), next, larger.get());
        room = std::move(larger);
        next = begin() + size;
        limit = begin() + more;
    }
    std::unique_ptr<T[]> room;
    T *next = nullptr, *limit = nullptr;
};

} // namespace Engine::Gpu
