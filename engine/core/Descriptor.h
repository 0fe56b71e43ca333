/*
 * Gives a file descriptor a single owner; −1 stands for none, as after a failed open, a move or
 * Close.
 */
#pragma once
// An open file or folder of the system, closed with its owner.

#include <string>
#include <utility>

#include <fcntl.h>
#include <unistd.h>

namespace Engine::Files {

class Descriptor {
public:
    Descriptor() = default;
    Descriptor(const std::string& path, int flags) : fd(open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
    Descriptor(Descriptor&& other) noexcept : fd(std::exchange(other.fd, -1)) {}
    // The swap hands the old descriptor to the other side, which closes it when it ends: for a
    // temporary, at the end of the statement.
    Descriptor& operator=(Descriptor&& other) noexcept {
        std::swap(fd, other.fd);
        return *this;
    }
    ~Descriptor() { Close(); }
    bool Close() { return fd < 0 || close(std::exchange(fd, -1)) == 0; }
    explicit operator bool() const { return fd >= 0; }
    operator int() const { return fd; }
private:
    int fd = -1;
};

} // namespace Engine::Files
