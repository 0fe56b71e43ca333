/*
 * Sends each line either to the innermost capture or, if none stands, through spdlog to the error
 * stream. One mutex guards the choice and the captured lines.
 */
#include "engine/core/Log.h"

#include <algorithm>
#include <mutex>
#include <utility>

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

namespace Engine {
namespace {

std::recursive_mutex mutex;
// The innermost capture; the others hang behind it through outer. They must end in reverse order,
// or this would point to one that is gone.
Log::Capture* capturing = nullptr;

spdlog::logger& Console() {
    static const auto logger = [] {
        auto made = spdlog::stderr_color_mt("marrowvane");
        made->set_pattern("%^%L%$ %H:%M:%S %v");
        // Warnings and errors are flushed at once; plain information may wait in the buffer.
        made->flush_on(spdlog::level::warn);
        return made;
    }();
    return *logger;
}

} // namespace

void Log::Write(Level level, std::string_view text) {
    std::scoped_lock lock(mutex);
    if (capturing) {
        capturing->lines.push_back({level, std::string(text)});
        return;
    }
    // Indexed by Level, so the order must match that enum.
    static constexpr spdlog::level::level_enum levels[] = {spdlog::level::info, spdlog::level::warn, spdlog::level::err};
    Console().log(levels[int(level)], spdlog::string_view_t(text.data(), text.size()));
}

void Log::Exception(const std::exception& error) { Write(Level::Error, error.what()); }

Log::Capture::Capture() {
    std::scoped_lock lock(mutex);
    outer = std::exchange(capturing, this);
}

Log::Capture::~Capture() {
    std::scoped_lock lock(mutex);
    capturing = outer;
}

bool Log::Capture::Has(std::string_view part) const {
    std::scoped_lock lock(mutex);
    return std::any_of(lines.begin(), lines.end(), [&](const Line& line) { return line.text.find(part) != std::string::npos; });
}

int Log::Capture::Count(Level level) const {
    std::scoped_lock lock(mutex);
    return int(std::count_if(lines.begin(), lines.end(), [&](const Line& line) { return line.level == level; }));
}

} // namespace Engine
