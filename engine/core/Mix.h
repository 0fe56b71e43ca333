#pragma once
// One number for all that decides how something looks: another one after every change.

#include <cstdint>
#include <cstring>
#include <span>

namespace Engine {

class Mix {
public:
    void Add(std::uint64_t number) { sum = (sum ^ number) * 0x9e3779b97f4a7c15u, sum ^= sum >> 32; }
    template <class T> void AddAll(std::span<const T> list) {
        static_assert(sizeof(T) % 4 == 0);
        const auto* bytes = reinterpret_cast<const char*>(list.data());
        std::size_t left = list.size_bytes();
        for (std::uint64_t eight; left >= 8; left -= 8, bytes += 8) std::memcpy(&eight, bytes, 8), Add(eight);
        if (std::uint32_t four; left) std::memcpy(&four, bytes, 4), Add(four);
    }
    template <class T> void AddFields(const T& value) { AddAll(std::span<const T>(&value, 1)); }
    std::uint64_t Sum() const { return sum; }

private:
    std::uint64_t sum = 1;
};

} // namespace Engine
