/*
 * Turns a stream of screen pictures into the worst flashing that occurred in them. A picture is
 * first reduced to a grid of mean luminances; then single squares and overlapping quarters each
 * feed that grid into their own histories of turns, and the highest results stay in one reading.
 * Watch and Watched share one meter, which asks for pictures whenever input is polled between the
 * two calls.
 */
#include "devtools/flashes/FlashMeter.h"

#include "engine/core/Frame.h"
#include "engine/core/Maths.h"
#include "engine/picture/Drawing.h"

#include <array>

namespace Marrowvane {

int FlashMeter::Light::Turns(double now, float luminance) {
    // The extremes count from the last turn, so slow changes add up and a reversal is measured
    // from its peak: after 0.30, 0.45 and 0.60, a fall to 0.48 is a turn.
    lowest = std::min(lowest, luminance);
    highest = std::max(highest, luminance);
    const bool up = way <= 0 && luminance - lowest >= Turn, down = way >= 0 && highest - luminance >= Turn;
    if (up || down) {
        way = up ? 1 : -1;
        lowest = highest = luminance;
        turns.push_back(now);
    }
    while (!turns.empty() && now - turns.front() > 1) turns.pop_front();
    return int(turns.size());
}

void FlashMeter::See(double now, int width, int height, std::span<const Color32> pixels) {
    if (began < 0) began = now;
    Measure(width, height, pixels);
    const float share = ShareOfSquares(now);
    const int turns = TurnsOfQuarters(now);
    ++worst.pictures;
    if (turns <= worst.turns && share <= worst.share) return;
    // The two maxima may come from different pictures; the time is that of the last picture that
    // raised either.
    worst.turns = std::max(turns, worst.turns);
    worst.share = std::max(share, worst.share);
    worst.at = now - began;
}

void FlashMeter::Measure(int width, int height, std::span<const Color32> pixels) {
    static const std::array<float, 256> linear = [] {
        std::array<float, 256> table{};
        for (std::size_t i = 0; i < table.size(); ++i) table[i] = float(SrgbToLinear(double(i) / 255));
        return table;
    }();
    // At 960 by 540, 22.5 rows become 23. With fewer than two, a quarter, half as high as the
    // grid, would have no rows.
    rows = std::max(2, (height * Columns + width / 2) / width);
    const auto count = std::size_t(rows * Columns);
    luminance.assign(count, 0);
    squares.resize(count);
    std::vector<int> seen(count);
    const int every = std::max(1, width / Columns / 20);  // fewer pixels would flicker by themselves
    for (int y = 0; y < height; y += every)
        for (int x = 0; x < width; x += every) {
            const Color32 pixel = pixels[std::size_t(y) * std::size_t(width) + std::size_t(x)];
            const auto square = std::size_t(y * rows / height * Columns + x * Columns / width);
            luminance[square] += Luminance(Color{linear[pixel.r], linear[pixel.g], linear[pixel.b]});
            ++seen[square];
        }
    for (std::size_t i = 0; i < count; ++i) luminance[i] /= float(std::max(seen[i], 1));
}

float FlashMeter::ShareOfSquares(double now) {
    int restless = 0;
    for (std::size_t i = 0; i < squares.size(); ++i) restless += squares[i].Turns(now, luminance[i]) > MostTurns;
    return float(restless) / float(squares.size());
}

int FlashMeter::TurnsOfQuarters(double now) {
    int most = 0;
    std::size_t quarter = 0;
    // The order is the same for each picture, so a quarter finds its history by its index. With 23
    // rows, quarters of 11 by 20 squares start at 4 heights and 6 columns: 24 in all.
    for (int bottom = 0; bottom <= rows - rows / 2; bottom += Shift)
        for (int left = 0; left <= Columns / 2; left += Shift) {
            float sum = 0;
            for (int row = bottom; row < bottom + rows / 2; ++row)
                for (int column = left; column < left + Columns / 2; ++column) sum += luminance[std::size_t(row * Columns + column)];
            if (quarter == quarters.size()) quarters.emplace_back();
            most = std::max(most, quarters[quarter++].Turns(now, sum / float(rows / 2 * Columns / 2)));
        }
    return most;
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
    // Removing it first keeps a second Watch from asking twice.
    Frame::PollInput.Remove(AskForPicture);
    Frame::PollInput.Add(AskForPicture);
}

FlashMeter::Reading FlashMeter::Watched() {
    Frame::PollInput.Remove(AskForPicture);
    return watcher.Worst();
}

} // namespace Marrowvane
