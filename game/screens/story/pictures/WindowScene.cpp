/*
 * Takes the window in the room's drawing apart and puts it together again in motion. The
 * constructor sorts the pixels by colour into a sky, six groups and the bars, after filling in
 * what each group would otherwise leave bare when it moves. Draw stacks these layers on a canvas
 * of its own, each group shifted by its own slow wave, with birds between the sun and the city.
 * The canvas cuts off whatever reaches beyond the window before it is copied to the target.
 */
#include "story/pictures/WindowScene.h"

#include <span>
#include <string_view>
#include <vector>

namespace Marrowvane {
namespace {

// The bar's column leaves two panes of 17 columns each, 0 to 16 and 18 to 34.
constexpr int Mullion = 17, Transom = 27;  // the column and the row of the window's bars

enum class Pane { Both, Left, Right };
struct Group {
    std::initializer_list<int> colors;
    int body;  // what is below its outline
    double period, phase;
    Pane pane = Pane::Both;
};
// The order is the order of drawing, from back to front. The second and third groups have the same
// colours and are told apart only by their pane. There must be GroupCount entries, and the sun
// must stay at index Sun.
const Group Groups[] = {
    {{0xf7f6ca, 0xe4e2a7}, 0xe4e2a7, 66, 0.4},  // the sun
    {{0xaf4f9e, 0xc562b3}, 0xaf4f9e, 42, 0.1, Pane::Left},
    {{0xaf4f9e, 0xc562b3}, 0xaf4f9e, 55, 2.4, Pane::Right},
    {{0x5e356a, 0x70447d}, 0x5e356a, 63, 4.3},
    {{0x472c58, 0x614075}, 0x472c58, 70, 1.6},
    {{0x201f2a, 0x545268, 0x262532, 0x6b678b, 0x3f3c54}, 0x201f2a, 78, 3.2},
};
constexpr int Sun = 0, SunRows = 6;

// Red, green and blue as one number, written as in the table above; opacity is left out.
int Key(const Px& picture, int x, int y) {
    const std::uint8_t* c = &picture.D[picture.At(x, y)];
    return c[0] << 16 | c[1] << 8 | c[2];
}
void Paint(Px& picture, int x, int y, int color) {
    std::uint8_t* c = &picture.D[picture.At(x, y)];
    c[0] = std::uint8_t(color >> 16);
    c[1] = std::uint8_t(color >> 8);
    c[2] = std::uint8_t(color);
    c[3] = 255;
}

// Returns -1 for a colour that belongs to no group, which the callers treat as sky. Colours must
// match exactly, so a drawing that was scaled smoothly or recoloured would lose its groups.
int GroupAt(const Px& pane, int x, int y) {
    const int key = Key(pane, x, y);
    for (int i = 0; i < int(std::size(Groups)); ++i) {
        const Group& group = Groups[i];
        if ((group.pane == Pane::Left && x >= Mullion) || (group.pane == Pane::Right && x < Mullion)) continue;
        if (std::find(group.colors.begin(), group.colors.end(), key) != group.colors.end()) return i;
    }
    return -1;
}

} // namespace

WindowScene::WindowScene(const Px& room) {
    const Px pane = room.Crop(WX, WY, CW, CH);
    groups.fill(Px(CW, CH));
    // The fills come first and the drawing's own pixels go over them; the other way round the
    // fills would wipe out the windows and edges of the houses.
    FillSky(pane);
    FillBodies(pane);
    for (int y = 0; y < CH; ++y)
        for (int x = 0; x < CW; ++x) {
            const int group = GroupAt(pane, x, y);
            // The bars are asked for first, so a pixel on them never goes to a group, whatever its
            // colour.
            Px& to = y == Transom || x == Mullion ? frame : group < 0 ? sky : groups[std::size_t(group)];
            Paint(to, x, y, Key(pane, x, y));
        }
}

// Each row of a pane in the colour that most of its sky has, so that nothing is bare when the city moves.
void WindowScene::FillSky(const Px& pane) {
    // The last sky colour of each pane. A row without any sky, such as the one behind the bar,
    // takes over the colour from the row above.
    int current[] = {0x7c83fc, 0x7c83fc};
    for (int y = 0; y < CH; ++y)
        for (int side = 0; side < 2; ++side) {
            const int left = side * (Mullion + 1);
            std::vector<std::pair<int, int>> counts;  // colours in the order in which they are met
            for (int x = left; x < left + Mullion && y != Transom; ++x) {
                if (GroupAt(pane, x, y) >= 0) continue;
                const int key = Key(pane, x, y);
                const auto known = std::find_if(counts.begin(), counts.end(), [&](const auto& count) { return count.first == key; });
                if (known == counts.end()) counts.push_back({key, 1});
                else ++known->second;
            }
            // Of equally frequent colours the first wins, which is the one met furthest left.
            const auto most = std::max_element(counts.begin(), counts.end(), [](const auto& a, const auto& b) { return a.second < b.second; });
            if (most != counts.end()) current[side] = most->first;
            for (int x = left; x < left + Mullion; ++x) Paint(sky, x, y, current[side]);
        }
}

// In each column a group is filled from its topmost pixel to the bottom, so that it goes on behind
// the groups in front of it. The sun gets 6 rows at most. A column without the group ends with top
// at CH and stays empty.
void WindowScene::FillBodies(const Px& pane) {
    for (int i = 0; i < GroupCount; ++i)
        for (int x = 0; x < CW; ++x) {
            if (x == Mullion) continue;
            int top = 0;
            while (top < CH && (top == Transom || GroupAt(pane, x, top) != i)) ++top;
            for (int y = top; y < (i == Sun ? std::min(CH, top + SunRows) : CH); ++y) Paint(groups[std::size_t(i)], x, y, Groups[i].body);
        }
}

void WindowScene::Draw(Px& to, int x, int y, double clock) {
    constexpr double width = 2 * CW, height = 2 * CH;
    canvas.Clear();
    Cv::Draw(canvas, sky, {0, 0, width, height});
    for (int i = 0; i < GroupCount; ++i) {
        const Px& picture = groups[std::size_t(i)];
        // The rounded wave gives -1, 0 or 1 canvas pixel, half a pixel of the drawing. At clock 0
        // the fourth group has sin(4.3), about -0.92, and so stands one higher.
        const int offset = Js::RoundI(std::sin(clock * Js::Tau / Groups[i].period + Groups[i].phase));
        Cv::Draw(canvas, picture, {0, double(offset), width, height});
        // A group that moves up would bare the canvas's last row, so its own lowest row is
        // stretched over it.
        if (offset < 0) Cv::Draw(canvas, picture, {0, CH - 1, CW, 1}, {0, height + offset, width, double(-offset)});
        if (i == Sun) DrawBirds(canvas, BirdsAt(clock));
    }
    Cv::Draw(canvas, frame, {0, 0, width, height});
    Cv::Draw(to, canvas, x, y);
}

// --- Birds ---

WindowScene::Flock WindowScene::BirdsAt(double clock) {
    // Times are seconds within a cycle of 160. The flights don't overlap, which is why the loop
    // may stop at the first that is under way. More than four birds would not fit the flock or the
    // formation.
    struct Flight { double at, duration, y, rise; int direction, count; };
    constexpr Flight flights[] = {{8, 8.5, 11, -2, 1, 3}, {62, 8, 18, -4, -1, 2}, {117, 9, 9, 3, 1, 4}};
    constexpr double cycle = 160;
    constexpr int formation[] = {0, 4, -3, 6}, wings[] = {0, 1, 2, 1}, gliding = 1;
    const double t = Js::Wrap(clock, cycle);
    Flock flock;
    for (const Flight& flight : flights) {
        const double since = t - flight.at, progress = since / flight.duration;
        if (since < 0 || since >= flight.duration) continue;
        for (int j = 0; j < flight.count; ++j) {
            // Birds follow each other 9 pixels apart. The first starts at -6 and the last ends at
            // 85 whatever the count, so the whole flock enters and leaves out of sight. Flying
            // left, 65 - way mirrors this.
            const double way = progress * (9 * flight.count + 82) - 6 - 9 * j;
            const int x = Js::RoundI(flight.direction > 0 ? way : 65 - way);
            // A bird is 5 wide, so at -4 its last column still shows.
            if (x < -4 || x > 2 * CW - 1) continue;
            const int y = Js::RoundI(0.6 * std::sin(1.8 * since + j) + progress * flight.rise + flight.y + formation[j]);
            // In each 1.8 seconds the wings beat for 0.64, four steps of 0.16, and then glide.
            // Each bird is 0.24 ahead of the one before, so they don't beat together.
            const double beat = std::fmod(since + 0.24 * j, 1.8);
            flock.birds[flock.count++] = {x, y, beat < 0.64 ? wings[int(beat / 0.16)] : gliding};
        }
        break;
    }
    return flock;
}

// Birds are drawn in canvas pixels, so they are half as coarse as the doubled city.
void WindowScene::DrawBirds(Px& to, const Flock& flock) {
    constexpr std::string_view frames[][3] = {{"#...#", ".#.#.", "..#.."}, {".....", "##.##", "..#.."}, {"..#..", ".#.#.", "#...#"}};
    for (const Bird& bird : std::span(flock.birds).first(flock.count))
        for (int row = 0; row < 3; ++row)
            for (int column = 0; column < 5; ++column)
                if (frames[bird.frame][row][std::size_t(column)] == '#') Cv::Fill(to, bird.x + column, bird.y + row, 1, 1, Js::Hex("#101014"));
}

} // namespace Marrowvane
