#pragma once
// What the program tells its developers.

#include <exception>
#include <string>
#include <string_view>
#include <vector>

#include <fmt/core.h>

namespace Engine {

struct Log {
    enum class Level { Info, Warning, Error };

    template <class... Args> static void Info(fmt::format_string<Args...> text, Args&&... args) {
        Write(Level::Info, fmt::format(text, std::forward<Args>(args)...));
    }
    template <class... Args> static void Warning(fmt::format_string<Args...> text, Args&&... args) {
        Write(Level::Warning, fmt::format(text, std::forward<Args>(args)...));
    }
    template <class... Args> static void Error(fmt::format_string<Args...> text, Args&&... args) {
        Write(Level::Error, fmt::format(text, std::forward<Args>(args)...));
    }
    static void Exception(const std::exception& error);
    static void Write(Level level, std::string_view text);  // from any thread

    // Tests read what was logged while a capture stands; nothing of it is printed.
    struct Line { Level level; std::string text; };
    class Capture {
    public:
        Capture();
        ~Capture();
        std::vector<Line> lines;
        bool Has(std::string_view part) const;
        int Count(Level level) const;
    private:
        Capture* outer;
    };
};

} // namespace Engine
