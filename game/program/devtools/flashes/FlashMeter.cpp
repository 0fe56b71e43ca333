#include "devtools/flashes/FlashMeter.h"

#include "engine/core/Frame.h"
#include "engine/picture/Drawing.h"

namespace Marrowvane {

int FlashMeter::Light::Turns(double now, float brightness) {
    lowest = std::min(lowest, brightness);
    highest = std::max(highest, brightness);
    const bool up = way <= 0 && brightness - lowest >= Turn, down = way >= 0 && highest - brightness >= Turn;
    if (up || down) {
        way = up ? 1 : -1;
        lowest = highest = brightness;
        turns.push_back(now);
    }
    while (!turns.empty() && now - turns.front() > 1) turns.pop_front();
    return int(turns.size());
}

void FlashMeter::See(double now, int width, int height, std::span<const Color32> pixels) {
    constexpr int Every = 3;  // pixels are plenty
    if (began < 0) began = now;
    std::array<double, Parts> sums{};
    std::array<int, Parts> counts{};
    for (int y = 0; y < height; y += Every)
        for (int x = 0; x < width; x += Every) {
            const auto part = std::size_t(y * Rows / height * Columns + x * Columns / width);
            sums[part] += double(Luminance(pixels[std::size_t(y) * std::size_t(width) + std::size_t(x)])) / 255;
            ++counts[part];
        }

    int restless = 0, turns = 0;
    for (std::size_t i = 0; i < Parts; ++i) {
        sums[i] /= std::max(counts[i], 1);
        restless += parts[i].Turns(now, float(sums[i])) > MostTurns;
    }
    for (int quarter = 0; quarter < Across * Down; ++quarter) {
        const int left = quarter % Across * Shift, bottom = quarter / Across * Shift;
        double sum = 0;
        for (int row = bottom; row < bottom + Rows / 2; ++row)
            for (int column = left; column < left + Columns / 2; ++column) sum += sums[std::size_t(row * Columns + column)];
        turns = std::max(turns, quarters[std::size_t(quarter)].Turns(now, float(sum * 4 / Parts)));
    }

    ++worst.pictures;
    const float share = float(restless) / Parts;
    if (turns <= worst.turns && share <= worst.share) return;
    worst.turns = std::max(turns, worst.turns);
    worst.share = std::max(share, worst.share);
    worst.at = now - began;
}

// --- Watching ---

namespace {

FlashMeter watcher;
void AskForPicture() {
    Picture::Capture([](int width, int height, std::span<const Color32> pixels) { watcher.See(Time::Real(), width, height, pixels); });
}

} // namespace

void FlashMeter::Watch() {
    watcher = {};
    Frame::PollInput.Remove(AskForPicture);
    Frame::PollInput.Add(AskForPicture);
}

FlashMeter::Reading FlashMeter::Watched() {
    Frame::PollInput.Remove(AskForPicture);
    return watcher.Worst();
}

} // namespace Marrowvane
