#pragma once
// Counts what a program takes from the heap. For one source file of each bench.

#include <atomic>
#include <cstdint>
#include <cstdlib>
#include <new>

static std::atomic<std::int64_t> allocations{0};

[[gnu::noinline]] void* operator new(std::size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
