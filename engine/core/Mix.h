/*
 * Folds numbers and raw bytes into a running 64-bit hash, in which the order of the calls counts.
 */
#pragma once
// One number for all that decides how something looks: another one after every change.

#include <cstdint>
#include <cstring>
#include <span>

namespace Engine {

class Mix {
public:
    void Add(std::uint64_t number) {
        // The factor is odd, so from the same sum two different numbers never give the same
        // result.
        sum = (sum ^ number) * 0x9e3779b97f4a7c15u;
        sum ^= sum >> 32;
    }
    template <class T> void AddAll(std::span<const T> list) {
        static_assert(sizeof(T) % 4 == 0);
        const auto* bytes = reinterpret_cast<const char*>(list.data());
        std::size_t left = list.size_bytes();
        for (; left >= 8; left -= 8, bytes += 8) Add(Read<std::uint64_t>(bytes));
        // Twelve bytes, for example, make one step of 8 and this one of 4.
        if (left) Add(Read<std::uint32_t>(bytes));
    }
    template <class T> void AddFields(const T& value) { AddAll(std::span<const T>(&value, 1)); }
    std::uint64_t Sum() const { return sum; }

private:
    template <class Number> static Number Read(const char* bytes) {
        Number number;
        std::memcpy(&number, bytes, sizeof number);
        return number;
    }

    // Not 0, because adding 0 to that would leave it 0.
    std::uint64_t sum = 1;
};

} // namespace Engine
